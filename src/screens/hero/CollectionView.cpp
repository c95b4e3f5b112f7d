/*
 * Shows the heroes as sample records made on startup, and hands the one chosen in the list to the
 * open page and, while it is open, to the popup with his numbers. Startup fills the list, applies
 * the filter, chooses a hero and starts the tab last; cleanup writes the tab and the hero back
 * into the same view parameter, so the next opening begins there. Pages change the very record
 * that stands in the list, and then ask the view to redraw what lies beside them.
 */
#include "screens/hero/CollectionView.h"

#include <algorithm>

#include "account/hero/SkillSchemaUtil.h"
#include "account/team/Session.h"
#include "battle/show/intro/IntroTutorial.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "showcase/UIModelViewer.h"
#include "sound/BackgroundSoundManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(CollectionView, listActor, tabMode, actorFilterPopup, actorDetailPopup, switcherVisibleActorDetailPopup, switcherLacksSomebody)
METHODS(CollectionView, OnSelectedActor, ShowScenes, MoveToIntroTutorial, OpenActorDetailPopup, CloseActorDetailPopup)
MEMBERS(CollectionViewContext, infoActor, modelViewer, listSkill)
MAY_LACK(CollectionViewContext, infoActor, modelViewer)

static const Screen<CollectionView> screen({.title = "code.uitopbar.5", .music = SoundCategory::CollectionView});

// ---- the book ----

void CollectionView::ShowScenes() { ViewLoader::Instance().Push(game::ViewType::CutsceneCollectionView); }
void CollectionView::MoveToIntroTutorial() { IntroTutorial::OfferTale(); }

/// As good as he can become without waking. Pages may change him: he is never the company's own record.
static Ptr<ActorSchema> MakeSample(const RaceData& race, const ActorBalanceData& rules) {
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race.type;
    // The company's own record lends nothing but its id. An id left at NilId marks a hero who
    // isn't in the company, and both the switcher in OnStartup and the costume page go by it.
    if (const Ptr<ActorSchema> own = Team().FindActorByRaceType(race.type)) hero->_id = own->_id;
    hero->grade = ActorBalanceData::GetActorMaxGrade();
    // The order matters: the refining limit is asked for by grade, and MaxLevel() is asked of the
    // hero himself, so grade and refinement have to be in place before the level.
    hero->encLevel = rules.GetActorMaxEnchantLevel(hero->grade);
    hero->level = hero->MaxLevel();
    for (const auto& entry : race.actorSkillList) {
        const SkillData* skill = RowOf::Skill(entry->skillType);
        // A skill that an attribute refers to is left out, because the attributes below carry its
        // level. So is one that can't be raised: with maxLevel 1 it is skipped, with 5 it goes in
        // at level 1.
        const bool isOfAttribute =
            std::ranges::any_of(race.attrDatas, [&](const auto& attr) { return attr->refSkillType == entry->skillType; });
        if (skill && skill->maxLevel > 1 && !isOfAttribute) hero->skills.push_back(SkillSchemaUtil::CreateSkillSchema(skill->skillId, 1));
    }
    for (const auto& data : race.attrDatas) {
        const auto attr = std::make_shared<ActorAttrSchema>();
        attr->type = data->attrType;
        attr->level = data->defaultLevel;
        hero->attrs.push_back(attr);
    }
    return hero;
}

void CollectionView::OnStartup() {
    const ActorBalanceData* rules = BalanceManager::GetActorBalanceData();
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const int32_t race : rules ? rules->CachedHeroRaceType() : List<int32_t>(Empty)) {
        const RaceData* data = rules->FindRaceData(race);
        // A race without a row, or with the NoCollection bit set, gets no sample.
        if (data && !(data->contentsFilter & int32_t(RaceContentsFilter::NoCollection))) heroes.push_back(MakeSample(*data, *rules));
    }
    Switch(switcherVisibleActorDetailPopup, false);
    Switch(switcherLacksSomebody, std::ranges::any_of(heroes, [](const auto& hero) { return hero->_id == NilId; }));
    if (listActor) {
        listActor->SetSourceList(heroes);
        SetupFilter();
        listActor->Renew();
        // The filter is applied and the list renewed before anybody is chosen, so the search runs
        // over what is really listed. The wanted race is used up by this: -1 stays behind, which
        // is also what OnCleanup writes when nobody was chosen.
        const int32_t race = std::exchange(Param()->startupActorRaceType, -1);
        SelectHero([race](UIActorListElem& element) { return element.Source()->race == race; });
    }
    const String mode = std::exchange(Param()->startupMode, Empty);
    // Comes after the choice, since OnContextEntered gives a page nothing while no hero is chosen.
    if (tabMode) tabMode->Init(mode.empty() ? String("HeroStory") : mode);
}

void CollectionView::SetupFilter() {
    // The filter lives in the view parameter, so the player's settings outlast the screen. The
    // defaults below are written just when there is none yet.
    Ptr<ActorFilterContext> filter = Param()->startupActorFilterContext;
    if (!filter) {
        filter = Param()->startupActorFilterContext = std::make_shared<ActorFilterContext>();
        filter->raceContentsFilter =
            int32_t(RaceContentsFilter::AllBattle) | int32_t(RaceContentsFilter::NoCollection) | int32_t(RaceContentsFilter::NoAvailable);
        filter->isCollectionView = filter->isAscending = true;
    }
    UIActorFilterPopup::Apply(*filter, *listActor);
    if (!actorFilterPopup) return;
    actorFilterPopup->Set(filter, [this, filter](bool canRenew) {
        UIActorFilterPopup::Apply(*filter, *listActor);
        if (!canRenew) return;
        // While the list is built anew, OnSelectedActor ignores this hero, and his page keeps what
        // is being tried out. If the filter has dropped him, SelectHero takes the first one, who
        // isn't ignored, and the page changes to him. The mark must be cleared afterwards, or
        // choosing him later would do nothing.
        const Ptr<ActorSchema> before = listedAnew = SelectedActorSchema();
        listActor->Renew();
        SelectHero([&](UIActorListElem& element) { return element.Source() == before; });
        listedAnew = nullptr;
    });
}

/// The first of all where he isn't among them.
void CollectionView::SelectHero(const Func<bool(UIActorListElem&)>& wanted) {
    listActor->SelectAndFocus(wanted);
    if (!SelectedActorSchema()) listActor->SelectIndex(0);
}

void CollectionView::OnCleanup() {
    if (tabMode) Param()->startupMode = tabMode->Source();
    // Read before the list is cleared, as the choice is kept by the list itself.
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    Param()->startupActorRaceType = hero ? hero->race : -1;
    if (listActor) {
        listActor->customFilter = nullptr;
        listActor->customSorter = nullptr;
        listActor->Clear();
    }
}

/// Back closes all numbers first, as on a hero's own page.
void CollectionView::CheckWhenBack(Func<void(bool)> callback) {
    // Noted before closing, because closing changes the answer: with the popup open it closes and
    // the callback gets false, otherwise the callback gets true.
    const bool isCovered = actorDetailPopup && actorDetailPopup->Object().IsActive();
    if (isCovered) CloseActorDetailPopup();
    callback(!isCovered);
}

static void PlayTuneOf(const ActorSchema& hero) {
    if (BackgroundSoundManager::HasInstance()) BackgroundSoundManager::Instance().OnActorSelectedByCollectionView(hero.race);
}
void CollectionView::OnContextEntered(ViewContext& context) {
    CloseActorDetailPopup();
    auto* page = dynamic_cast<CollectionViewContext*>(&context);
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    if (!page || !hero) return;
    page->OnSelectedActor(hero);
    PlayTuneOf(*hero);  // the screen's own music has begun since he was chosen
}
void CollectionView::OnSelectedActor(UIActorListElem& element) {
    if (element.Source() == listedAnew) return;
    // With no such page open the hero just stays chosen in the list, and OnContextEntered hands
    // him over later.
    if (auto* page = GetCurrentViewContext<CollectionViewContext>()) page->OnSelectedActor(element.Source());
    PlayTuneOf(*element.Source());
    RefreshDetailPopup();
}

// Must not hand the hero to the page again: the growth page calls this from within its own
// OnSelectedActor, and the two would call each other without end.
void CollectionView::RefreshSelectedActorRelatedInfos() {
    if (listActor) listActor->RefreshSelectedElems();
    RefreshDetailPopup();
}
/// The list and the hero's stars can be touched beside it.
void CollectionView::RefreshDetailPopup() {
    if (actorDetailPopup && actorDetailPopup->Object().IsActive()) actorDetailPopup->Refresh(SelectedActorSchema());
}

void CollectionView::OpenActorDetailPopup() {
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    if (!actorDetailPopup || !hero) return;
    Switch(switcherVisibleActorDetailPopup, true);
    actorDetailPopup->OnHideBtnPressed = [this] { CloseActorDetailPopup(); };
    actorDetailPopup->InitTabMode("All");
    actorDetailPopup->Refresh(hero);
}
void CollectionView::CloseActorDetailPopup() { Switch(switcherVisibleActorDetailPopup, false); }

void CollectionViewContext::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // The costume and growth pages call this first and then fill their own parts. A page may do
    // without any of these three.
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    if (modelViewer) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
    if (listSkill) listSkill->SetSourceListFromActorSchema(hero);
}

}  // namespace game
