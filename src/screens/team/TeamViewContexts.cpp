/*
 * Fills the hero page and the two wardrobe pages of the team screen. On the hero page, choices run
 * downwards: a selected role fills the hero list and selects a hero, who is then drawn along with
 * his rank, fetched from the server if it isn't cached. The wardrobe pages share a base that lists
 * the looks and shows the one tried on, while the subclasses supply the races, the worn look and
 * the sequence that sends a change. Remembered choices pass through the view's param and are
 * cleared when used, so the order of reading them matters.
 */
#include "screens/team/TeamViewContexts.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/CostumeManager.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/team/TeamSequences.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/HeroRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(TeamViewContextHero, listActorRole, listActor, infoSelectedActor, labelActorRank, modelViewer, switcherIsRanked)
METHODS(TeamViewContextHero, OnSelectedActorRole, OnSelectedActor, ShowRanking)
MEMBERS(TeamViewContextRozoAndPetBase, listActorCostume, modelViewer, labelName, labelDesc, switcherIsWorn, switcherIsOwned,
        switcherCanBeGot, actorCostumeInfo)
METHODS(TeamViewContextRozoAndPetBase, OnSelectedCostume, OnChangeCostume, OnBuyCostume)
MEMBERS(TeamViewContextRozo)
MEMBERS(TeamViewContextPet)

namespace {

void Say(const Ref<UILabel>& label, const String& text) { Write(label, text); }
// Rests on a newly made ActorSchema having NilId as its id, since HeroesByRole makes one for each
// race the team lacks.
bool IsOwned(const Ptr<ActorSchema>& hero) { return hero->_id != NilId; }

/// All who can travel, by what they do; roles without anybody are left out.
List<Ptr<UIActorRoleInfoSource>> HeroesByRole() {
    List<Ptr<UIActorRoleInfoSource>> roles = Empty;
    for (const auto role : {ActorRoleType::Warrior, ActorRoleType::Supporter, ActorRoleType::Specialist, ActorRoleType::Assassin,
                            ActorRoleType::ProtectProp}) {
        const auto group = std::make_shared<UIActorRoleInfoSource>();
        group->actorRoleType = int32_t(role);
        for (const auto& [type, race] : ActorRows().raceDataMap) {
            // These tests come before the team is searched, so a hero of an excluded race isn't
            // listed even if the team has him.
            if (race->roleType != int32_t(role) || !race->IsHero() || race->HasTag(int32_t(RaceTag::Dummy)) ||
                race->contentsFilter & int32_t(RaceContentsFilter::NoAvailable))
                continue;
            // A race the team lacks gets a schema that carries nothing but the race, so that he
            // can be listed. It is never added to the team, and owned doesn't count him.
            Ptr<ActorSchema> hero = Team().FindActorByRaceType(type);
            group->owned += hero != nullptr;
            if (!hero) {
                hero = std::make_shared<ActorSchema>();
                hero->race = type;
            }
            group->actors.push_back(hero);
        }
        // Owned heroes come first, then greater power, then the lower race number. Owned races 7
        // and 3, both with power 500, and an unowned race 1 are listed as 3, 7, 1.
        // OnSelectedActorRole relies on the owned ones being in front.
        Sort(group->actors, [](const Ptr<ActorSchema>& a, const Ptr<ActorSchema>& b) {
            if (IsOwned(a) != IsOwned(b)) return IsOwned(a);
            const int32_t first = IsOwned(a) ? HeroPower::Of(*a) : 0, second = IsOwned(b) ? HeroPower::Of(*b) : 0;
            return first != second ? first > second : a->race < b->race;
        });
        if (!group->actors.empty()) roles.push_back(group);
    }
    return roles;
}

}  // namespace

// ---- heroes ----

void TeamViewContextHero::OnEnter() {
    // Forgets the hero of the visit before; otherwise OnExit and ShowRanking would still use him
    // if nobody gets selected this time.
    chosen = nullptr;
    listActorRole->selectionValidator = [](UIActorRoleListElem& element) {
        // A role whose heroes are all unowned stays in the list but can't be chosen.
        const bool hasAny = element.Source()->owned > 0;
        if (!hasAny)
            UIAlert::Show(
                Format(Localizer::LT("code.teamviewcontextbasic.1"), ActorDescTool::BuildRoleName(element.Source()->actorRoleType)));
        return hasAny;
    };
    listActor->selectionValidator = [](UIActorListElem& element) {
        if (!IsOwned(element.Source())) UIAlert::Refuse("code.teamviewcontextbasic.2");
        return IsOwned(element.Source());
    };
    const List<Ptr<UIActorRoleInfoSource>> roles = HeroesByRole();
    listActorRole->SetSourceList(roles).Renew();
    // The remembered race is only read here, not cleared, because OnSelectedActorRole needs it to
    // find the hero within the role. If it is 0, or he isn't owned, no role matches and one with
    // an owned hero is selected instead.
    const auto has = [race = Param()->startupHero](const Ptr<UIActorRoleInfoSource>& role) {
        return std::ranges::any_of(role->actors, [race](const auto& hero) { return hero->race == race && IsOwned(hero); });
    };
    const auto seen = std::ranges::find_if(roles, has);
    listActorRole->Select(
        [&](UIActorRoleListElem& element) { return seen != roles.end() ? element.Source() == *seen : element.Source()->owned > 0; });
}
void TeamViewContextHero::OnExit() {
    if (chosen) Param()->startupHero = chosen->race;
}

void TeamViewContextHero::OnSelectedActorRole(UIActorRoleListElem& element) {
    listActor->SetSourceList(element.Source()->actors).Renew();
    // Cleared on first use, so that roles chosen later don't look for him again.
    const int32_t seen = std::exchange(Param()->startupHero, 0);
    if (seen) listActor->SelectAndFocus([seen](UIActorListElem& hero) { return hero.Source()->race == seen; });
    // Reached with nothing selected when no hero was remembered or he isn't in this role. Index 0
    // is an owned hero, since the validator lets through only roles that have one and the sort
    // puts those first.
    if (listActor->SelectedElems().empty()) listActor->SelectIndex(0);
}

void TeamViewContextHero::OnSelectedActor(UIActorListElem& element) {
    // Must be set before ShowRank and LearnRank, which both work on chosen. The first draws at
    // once what the cache holds, the second fetches what is missing and draws again.
    chosen = element.Source();
    infoSelectedActor->SetSource(chosen, UIActorInfoParam::Own());
    if (modelViewer) modelViewer->SetActorRaceType(chosen->race, chosen->costume).Refresh();
    ShowRank();
    LearnRank();
}

/// He may turn on to the next hero meanwhile: then that one's is asked for next, and not those of all he has passed.
void TeamViewContextHero::LearnRank() {
    // One request runs at a time. If the player goes from race 5 to 6 and 7 while 5 is being asked
    // for, the calls for 6 and 7 return here; the answer for 5 then leads to a request for 7, and
    // 6 is skipped.
    if (isAsking || _cachedActorRanks.Find(chosen->race)) return;
    isAsking = true;
    const GameClient::Glance glance;
    AskServer<GameRequest::GetActorBattlePowerRankingPaged>(this, {chosen->race, false, -1},
                                                            [this, race = chosen->race](const auto& answer) {
        // Has to be cleared before LearnRank is called below, or that call would return at once. A
        // failure clears it too but doesn't ask again; the next selection does.
        isAsking = false;
        // Stored under the race that was asked for, since chosen may be another hero by now.
        // ShowRank then draws whoever is chosen.
        _cachedActorRanks[race] = answer.myRank;
        ShowRank();
        LearnRank();
    }, [this] { isAsking = false; });
}

void TeamViewContextHero::ShowRank() {
    const int32_t rank = _cachedActorRanks.ValueOf(chosen->race);
    // Rank 0 is written as a dash, and the switcher shows him as unranked. This is also what is
    // drawn while the answer is still awaited.
    Say(labelActorRank, Format(Localizer::LT("code.teamviewcontextbasic.3"), rank == 0 ? String("-") : Format("{0:N0}", rank)));
    Switch(switcherIsRanked, rank != 0);
}

/// Where he can be entered for it.
void TeamViewContextHero::ShowRanking() {
    if (!chosen) return;
    const auto param = std::make_shared<CollectionViewParam>();
    param->startupMode = "HeroRanking";
    param->startupActorRaceType = chosen->race;
    ViewLoader::Instance().Push(ViewType::CollectionView, param);
}

// ---- the companion ----

void TeamViewContextRozoAndPetBase::OnEnter() {
    const Ptr<ActorSchema> worn = CreateInitialActorSchema();
    List<Ptr<UIActorCostumeInfoSource>> costumes = Empty;
    for (const int32_t type : Races()) {
        const RaceData* race = RowOf::Race(type);
        const auto add = [&](int32_t costume) { costumes.push_back(UIActorCostumeInfoSource::Of(type, costume)); };
        // The plain look, costume 0, is listed whether or not the data has it or marks it live.
        // Entries 1 (live) and 2 (not live) give 0 and 1; entries 0 (not live) and 1 (live) give
        // the same.
        if (std::ranges::none_of(race->costumeDatas, [](const auto& data) { return data->costumeType == 0; })) add(0);
        for (const auto& data : race->costumeDatas)
            if (data->isLiveData || data->costumeType == 0) add(data->costumeType);
    }
    listActorCostume->SetSourceList(costumes).Renew();
    // A look remembered from before wins over the worn one, and is cleared so that the next visit
    // starts from what is worn. Race and costume are joined into one number, so one comparison
    // covers both.
    const int32_t remembered = std::exchange(StartupCostumeType(), -1);
    const int32_t wanted = remembered != -1 ? remembered : RaceTypeUtil::BuildRaceAndCostumeType(worn->race, worn->costume);
    listActorCostume->SelectAndFocus([wanted](UIActorCostumeListElem& element) {
        return RaceTypeUtil::BuildRaceAndCostumeType(element.Source()->raceType, element.Source()->costumeType) == wanted;
    });
}

void TeamViewContextRozoAndPetBase::OnSelectedCostume(UIActorCostumeListElem& element) {
    // A schema of its own, so trying something on changes nothing in the team until
    // OnChangeCostume.
    tried = std::make_shared<ActorSchema>();
    tried->race = element.Source()->raceType;
    tried->costume = element.Source()->costumeType;
    if (modelViewer) modelViewer->SetActorRaceType(tried->race, tried->costume).Refresh();
    Refresh();
}

void TeamViewContextRozoAndPetBase::Refresh() {
    if (!tried) return;
    // Read anew each time, because this also runs after a change has been made.
    const Ptr<ActorSchema> worn = CreateInitialActorSchema();
    Say(labelName,
        tried->costume == 0 ? ActorDescTool::GetActorName(tried->race) : ActorDescTool::GetCostumeName(tried->race, tried->costume));
    Say(labelDesc,
        tried->costume == 0 ? ActorDescTool::BuildActorDesc(tried->race) : ActorDescTool::GetCostumeDesc(tried->race, tried->costume));
    if (actorCostumeInfo) actorCostumeInfo->SetSource(UIActorCostumeInfoSource::Of(tried->race, tried->costume));
    const bool isWorn = worn->race == tried->race && worn->costume == tried->costume;
    const bool isOwned = CostumeManager::IsWearable(Team(), RaceTypeUtil::BuildRaceAndCostumeType(tried->race, tried->costume), true);
    // The three are set independently. An unowned costume 3 can be got; an unowned plain look is
    // neither owned nor to be got.
    Switch(switcherIsWorn, isWorn);
    Switch(switcherIsOwned, isOwned);
    Switch(switcherCanBeGot, !isOwned && tried->costume != 0);  // a plain look's number is also that of a thing
}

void TeamViewContextRozoAndPetBase::OnChangeCostume() {
    if (!tried) return;
    // The answer may come after the page is gone, hence the check. The whole list is redrawn
    // because the look worn before is affected as well as the new one.
    TryChangeCostume(*tried, [self = Ref(this)](bool done) {
        if (!self || !done) return;
        self->Refresh();
        self->listActorCostume->RefreshAllElems();
    });
}

void TeamViewContextRozoAndPetBase::OnBuyCostume() {
    if (!tried) return;
    const auto costume = std::make_shared<GameResourceData>();
    costume->type = int32_t(GameResourceType::Costume);
    costume->raceAndCostume = RaceTypeUtil::BuildRaceAndCostumeType(tried->race, tried->costume);
    // Kept before the popup opens, since the player may go to another view from there; OnEnter
    // then selects this look again instead of the worn one.
    StartupCostumeType() = costume->raceAndCostume;
    UIGameResourceLocationInfoPopup::Show(costume, nullptr, [self = Ref(this)](UIPopupResult) {
        // Entering again rebuilds the list and uses up the remembered look. While another view is
        // loading this is left out, so the look stays in the param for the return.
        if (self && !ViewLoader::Instance().IsLoading()) self->OnEnter();  // it may hang on its hook by now
    });
}

Ptr<ActorSchema> TeamViewContextRozo::CreateInitialActorSchema() const { return RozoAndPetUtil::CreateRozoActorSchema(); }
List<int32_t> TeamViewContextRozo::Races() const {
    // Without a row for the race the list is empty, because OnEnter uses each row without checking
    // it.
    return RowOf::Race(RozoAndPetUtil::RozoRaceType) ? List<int32_t>{RozoAndPetUtil::RozoRaceType} : List<int32_t>(Empty);
}
// The race is fixed, so the costume alone is sent; a pet needs both numbers.
void TeamViewContextRozo::TryChangeCostume(const ActorSchema& wanted, Func<void(bool)> done) {
    ChangeRozoCostumeSequence::Run(wanted.costume, done);
}

Ptr<ActorSchema> TeamViewContextPet::CreateInitialActorSchema() const { return RozoAndPetUtil::CreatePetActorSchema(); }
List<int32_t> TeamViewContextPet::Races() const {
    List<int32_t> races = Empty;
    for (const auto& [type, race] : ActorRows().raceDataMap)
        if (race->HasTag(int32_t(RaceTag::RozoPet))) races.push_back(type);
    return races;
}
void TeamViewContextPet::TryChangeCostume(const ActorSchema& wanted, Func<void(bool)> done) {
    ChangeRozoPetSequence::Run(wanted.race, wanted.costume, done);
}

}  // namespace game
