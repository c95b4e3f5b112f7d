/*
 * Shows another company in a popup: its roles, the heroes of the chosen role, and one hero in
 * detail. Init fills the caches and sets the list callbacks first; choosing a role then fills the
 * hero list, and choosing a hero leads to Look, which asks the server for his record the first
 * time and draws from memory afterwards. Whether a hero is owned is decided by the race-to-id
 * cache alone, so he may be owned while only a placeholder of him is at hand. Loaded heroes are
 * added to the TeamSchema that the caller handed in, so whoever shares it gets them too.
 */
#include "screens/friend/UIFriendTeamInfoPopup.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "engine/base/Sort.h"
#include "engine/ui/UILabel.h"
#include "screens/hero/UIActorRankingDetailPopup.h"
#include "screens/parts/flow/RequestSequence.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorListSorter.h"
#include "screens/parts/team/UITeamInfo.h"
#include "server/AskServer.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"

namespace game {

MEMBERS(UIFriendTeamInfoPopup, infoTeam, infoActor, modelViewer, labelActorRank, labelChallengeAchievementProgress, listActorRole,
        listActor, switcherByActordetailPopup, switcherShowsGear)
METHODS(UIFriendTeamInfoPopup, OnSelectedActorRole, OnSelectedActor, ShowRankDetailPopup)

// ---- asking ----

void RequestGetFriendTeamInfoUtil::Request(const String& friendTeamId, Func<void(bool, const Answer&)> callback) {
    AskServer<GameRequest::GetFriendTeamInfo>({friendTeamId}, [callback](const Answer& answer) {
        // The guild comes beside the team in the answer and is hung onto it here, so a caller
        // needs only the team. An answer without a team counts as a failure, just like a failed
        // request: false and null.
        if (answer->team && answer->guild) answer->team->guild = answer->guild;
        callback(answer->team != nullptr, answer->team ? answer : nullptr);
    }, [callback] { callback(false, nullptr); });
}
void RequestGetFriendActorInfoUtil::Request(const String& friendTeamId, int32_t raceType, Func<void(bool, const Answer&)> callback) {
    AskServer<GameRequest::GetFriendActorInfo>({friendTeamId, raceType}, [callback](const Answer& answer) {
        if (!answer->actor) return callback(false, nullptr);
        // Dresses the hero before the callback sees him. An item is put on once for each of its
        // slot entries, with that entry's preset, so one item can serve several presets; a null
        // item counts as having no slots.
        for (const auto& item : answer->items)
            for (const auto& slot : item ? item->slots : List<Ptr<ItemSlotSchema>>(Empty))
                ActorSchemaUtil::SetEquipItemToActor(*answer->actor, slot->slot, item, nullptr, slot->preset);
        callback(true, answer);
    }, [callback] { callback(false, nullptr); });
}

// ---- the company ----

UIFriendTeamInfoPopup* UIFriendTeamInfoPopup::Show(const Ptr<TeamSchema>& team, const List<String>& actorIds,
                                                   const List<int32_t>& raceTypes, int32_t repActorRaceType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIFriendTeamInfoPopup>("Ui/Popup/FriendTeamInfoPopup", std::move(callback));
    if (popup) popup->Init(team, actorIds, raceTypes, repActorRaceType);
    return popup;
}

void UIFriendTeamInfoPopup::Init(const Ptr<TeamSchema>& team, const List<String>& actorIds, const List<int32_t>& raceTypes,
                                 int32_t repActorRaceType) {
    _team = team;
    // The two lists run side by side. A race without an id gets the null id but still counts as
    // owned, since HasActor looks only for the key: races {3, 7} with ids {"a"} give 3 -> "a" and
    // 7 -> the null id, and both can be chosen. Ids beyond the last race are ignored.
    for (size_t i = 0; i < raceTypes.size(); ++i)
        _cachedActorIdsByRaceType[raceTypes[i]] = i < actorIds.size() ? actorIds[i] : String(Global::NullObjectId);
    listActor->selectionValidator = [this](UIActorListElem& element) {
        const bool owned = HasActor(element.Source()->race);
        if (!owned) UIAlert::Refuse("code.uifriendteaminfopopup.2");
        return owned;
    };
    listActor->postProcessor = [this](UIActorListElem& element) {
        // Whoever has been looked up is more than a face from then on.
        if (const Ptr<ActorSchema> hero = _team->FindActorByRaceType(element.Source()->race)) element.SetSourceOnly(hero, Theirs());
        element.SetTagActive("CantUse", !HasActor(element.Source()->race));
        element.RefreshTags();
    };
    if (infoTeam) infoTeam->SetSource(team);
    Switch(switcherShowsGear, UIActorRankingDetailPopup::MayOpen(*team));
    // Has to come before InitActorRoleList, which builds its role entries from the cache filled
    // here.
    GatherHeroes();
    const Ptr<RaceData>* race = ActorRows().raceDataMap.Find(repActorRaceType);
    InitActorRoleList(race ? (*race)->roleType : 0);
    // Comes last because the hero can be found only once his role's heroes are in listActor, and
    // OnSelectedActorRole puts them there.
    if (HasActor(repActorRaceType)) listActor->Select([=](UIActorListElem& element) { return element.Source()->race == repActorRaceType; });
}

Ptr<UIActorInfoParam> UIFriendTeamInfoPopup::Theirs() const {
    const auto theirs = std::make_shared<UIActorInfoParam>();
    theirs->teamSchema = _team;
    return theirs;
}

// Stands in for a hero whose record isn't loaded, with just enough to list him: team, race and id.
// The id is the null one for a hero the company lacks.
Ptr<ActorSchema> UIFriendTeamInfoPopup::Placeholder(int32_t raceType) const {
    const auto hero = std::make_shared<ActorSchema>();
    hero->teamId = _team->_id;
    hero->race = raceType;
    const String* own = _cachedActorIdsByRaceType.Find(raceType);
    hero->_id = own ? *own : String(Global::NullObjectId);
    return hero;
}

/// Everybody who can be met, by his part. Those whom the player knows come first: he can compare.
void UIFriendTeamInfoPopup::GatherHeroes() {
    struct Known {
        bool isOwn = false;
        int32_t power = 0;
    };
    // The player's own heroes by race, noted once so that the sort below needn't work out a hero's
    // power at each comparison.
    Dict<int32_t, Known> known;
    for (const auto& [type, race] : ActorRows().raceDataMap) {
        if (!race->IsHero() || race->HasTag(int32_t(RaceTag::Dummy)) || race->contentsFilter & int32_t(RaceContentsFilter::NoAvailable))
            continue;
        const Ptr<ActorSchema> theirs = _team->FindActorByRaceType(type), own = Team().FindActorByRaceType(type);
        _cachedActorsByRoleType[race->roleType].push_back(theirs ? theirs : Placeholder(type));
        if (own) known[type] = {true, HeroPower::Of(*own)};
    }
    for (auto& [role, heroes] : _cachedActorsByRoleType)
        Sort(heroes, [&](const auto& a, const auto& b) {
            const Known x = known.ValueOf(a->race), y = known.ValueOf(b->race);
            // The smaller tuple comes first, hence the negations: own before not own, then the
            // higher power, then the lower race so that the order is fixed. If the player has race
            // 5 at power 900 and race 2 at 400 but not race 1, the order is 5, 2, 1.
            return std::tuple(!x.isOwn, -x.power, a->race) < std::tuple(!y.isOwn, -y.power, b->race);
        });
}

void UIFriendTeamInfoPopup::InitActorRoleList(int32_t selectRoleType) {
    List<Ptr<UIActorRoleInfoSource>> roles = Empty;
    for (const auto role : {ActorRoleType::Warrior, ActorRoleType::Supporter, ActorRoleType::Specialist, ActorRoleType::Assassin}) {
        const auto* heroes = _cachedActorsByRoleType.Find(int32_t(role));
        // A role without heroes gets no entry at all, while one whose heroes are all lacking is
        // listed with owned = 0 and refused by the validator below.
        if (!heroes) continue;
        const auto owned = std::ranges::count_if(*heroes, [this](const auto& hero) { return HasActor(hero->race); });
        roles.push_back(std::make_shared<UIActorRoleInfoSource>(UIActorRoleInfoSource{int32_t(role), *heroes, int32_t(owned)}));
    }
    listActorRole->selectionValidator = [](UIActorRoleListElem& element) {
        if (element.Source()->owned > 0) return true;
        UIAlert::Refuse("code.uifriendteaminfopopup.1", ActorDescTool::BuildRoleName(element.Source()->actorRoleType));
        return false;
    };
    listActorRole->SetSourceList(roles).Renew();
    listActorRole->Select([selectRoleType](UIActorRoleListElem& element) { return element.Source()->actorRoleType == selectRoleType; });
}

void UIFriendTeamInfoPopup::OnSelectedActorRole(UIActorRoleListElem& element) {
    listActor->customSorter = UIActorListSorter::TeamViewSorter({});
    listActor->SetSourceList(element.Source()->actors).Renew();
    // Picks the shown hero again if he belongs to this role; in other roles the test matches
    // nobody. The capture is a copy of the pointer, so the test doesn't depend on _selectedActor
    // while the selection runs.
    listActor->Select([shown = _selectedActor](UIActorListElem& hero) { return shown && hero.Source()->race == shown->race; });
}
void UIFriendTeamInfoPopup::OnSelectedActor(UIActorListElem& element) {
    if (HasActor(element.Source()->race)) Look(element.Source()->race);
}

// ---- one of them ----

void UIFriendTeamInfoPopup::Look(int32_t raceType) {
    // Noted before asking, so that a late answer can tell whether its hero is still the one to
    // show. If race 3 is chosen and then 7, the answer for 3 is stored but not drawn, and 7 is
    // drawn when its own answer comes.
    wanted = raceType;
    if (!_seen.Contains(raceType)) {
        UIBlockerManager::HoldFor(*this);
        return RequestGetFriendActorInfoUtil::Request(
            _team->_id, raceType, [self = Ref<UIFriendTeamInfoPopup>(this), raceType](bool success, const auto& answer) {
            if (!self) return;
            // Released before success is looked at, so a failed request doesn't leave the popup
            // blocked. Nothing is noted in _seen then, and choosing the hero again asks again.
            UIBlockerManager::ReleaseFor(*self);
            if (!success) return;
            // Both the entry in _seen and the hero in _team must be there before Look is called
            // again: without the first it would ask once more, without the second it would find
            // nobody to draw.
            self->_seen[raceType] = {answer->actorRank, answer->challengeProgress};
            self->_team->AddActor(answer->actor);
            if (self->wanted == raceType) self->Look(raceType);
        });
    }
    const Seen seen = _seen.ValueOf(raceType);
    _selectedActor = _team->FindActorByRaceType(raceType);
    if (!_selectedActor) return;
    // The post-processor swaps the placeholder for the loaded record, so it has to run before the
    // elements are redrawn.
    listActor->PostProcessAllElems();
    listActor->RefreshAllElems();
    if (infoActor) infoActor->SetSource(_selectedActor, Theirs());
    if (modelViewer) modelViewer->SetActorRaceType(raceType, _selectedActor->costume).Refresh();
    // A rank below 1 means unranked and gets a text of its own; rank 12 is written into the second
    // text as 12.
    if (labelActorRank)
        labelActorRank->SetText(seen.rank < 1 ? Localizer::LT("code.uifriendactorinfopopup.1")
                                              : Localizer::LTFormat("code.uifriendactorinfopopup.2", seen.rank));
    Write(labelChallengeAchievementProgress, Format("{0}%", seen.challengeProgress));
}

void UIFriendTeamInfoPopup::ShowRankDetailPopup() {
    if (!_selectedActor) return;
    if (!UIActorRankingDetailPopup::MayOpen(*_team)) return UIAlert::Refuse("code.uifriendteaminfopopup.3");
    Switch(switcherByActordetailPopup, true);
    // _selectedActor is set only in Look, after his race is in _seen, so the rank passed here is
    // the one the server told. The switcher goes back once the ranking popup has closed.
    UIActorRankingDetailPopup::Show(*_team, _seen.ValueOf(_selectedActor->race).rank, _selectedActor,
                                    OwnedCallback<UIPopupResult>{this, [this](UIPopupResult) {
        if (switcherByActordetailPopup) switcherByActordetailPopup->Switch(false);
    }});
}

}  // namespace game
