/*
 * Runs the page of a single hero: a sliding list of heroes, a strip of tabs in groups, panels of
 * numbers and the figure on the stage. Startup sets up stage and filter, picks the hero and the
 * tab to begin with, and entering the first tab fills the list. A selection in the list then goes
 * through OnSelectedActor to the figure, the panels and the open tab. Changes of the account
 * arrive by a subscription and refresh the same parts. What is open is written to the page's Param
 * at cleanup and taken out again at the next startup, so most startup fields are used once and
 * then emptied.
 */
#include "screens/hero/HeroView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/hero/ThingUse.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIScrollView.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(HeroView, listActor, tabMode, infoBasic, infoDetail, actorDetailPopup, actorFilterPopup, tabScrollView, slideActorList, tabGroup,
        switcherVisibleActorDetailPopup, switcherVisibleUi, switcherActorInfoByDepth, switcherOthersCanGrow, dragSensitivity)
METHODS(HeroView, OnSelectedActor, SelectNextActor, SelectPrevActor, OpenActorFilterPopup, CloseActorFilterPopup, OpenActorDetailPopup,
        CloseActorDetailPopup, OnToggleZoom, OnTouch, OnDrag, OnPinch, ShowLockedTab, OnChangeGroup)
MEMBERS(HeroViewContext)
METHODS(HeroViewContext, ShowWhere)

static const Screen<HeroView> screen({.title = "code.uitopbar.29", .music = SoundCategory::HeroView, .keepsLines = true});

namespace {

/// What differs from tab to tab. An unknown one is like the first.
struct Tab {
    // Has to equal the name of the tab's view context, because OnContextEntered looks the entry up
    // by that name.
    const char* name;
    const char* group;  // thirteen are too many for one strip
    // None means the tab needs no unlock, and IsClosed then answers false without asking further.
    UnlockId unlock = UnlockId::None;
    // FindWhoNeedsIt reads these too: a tab without badges counts every hero who needs it as able
    // to grow now, so the choice falls to the later ranks.
    List<NotifierType> badges = Empty;  // that the cards of the list show
    int32_t infoDepth = 0;              // how much of the hero's numbers stands beside the figure
    // Where this is false, touches go to the tab itself instead of the camera; see OnTouch.
    bool showsFigure = true;
};
// The reference points into a static table, so callers may keep it. An empty name finds no entry
// and gets the first one as well.
const Tab& TabOf(const String& name) {
    using enum NotifierType;
    // The first entry doubles as the fallback for unknown names, so it should stay one that needs
    // no unlock. Fields left out at the end of a row take the defaults of Tab.
    static const Tab tabs[] = {
        {"Basic", "Hero", UnlockId::None, {AchievementActorChallenge}, 1},
        {"LevelUp", "Growth", UnlockId::ActorLevelUp, Empty, 2},
        {"Enchant", "Growth", UnlockId::ActorEnchant, {ActorEnchantable}, 2},
        {"Evolution", "Growth", UnlockId::ActorEvolve, {ActorEvolvable}, 2},
        {"Skill", "Hero", UnlockId::ActorSkill, {ActorSkillLevelUp, ActorAwkSkill}, 0, false},
        {"Equip", "Gear", UnlockId::Equip, Empty, 3},
        {"Rune", "Gear", UnlockId::Rune, Empty, -1},
        {"ElStone", "Gear", UnlockId::ElStone, Empty, -1},
        {"Pet", "Gear", UnlockId::Pet, Empty, -1},
        {"Attribute", "Hero", UnlockId::ActorAttr, {ActorAttributeLevelUp}, 0},
        {"Awakening", "Growth", UnlockId::ActorAwaken, {ActorAwakening}, 0},
        {"Food", "Gear", UnlockId::Meal, Empty, 0},
        {"Costume", "Hero", UnlockId::None, Empty, 1},
    };
    for (const Tab& tab : tabs)
        if (name == tab.name) return tab;
    return tabs[0];
}

// Lends HeroViewParam a way to ask which unlock guards a tab, so that the table above stays the
// single place where this is written down.
const Fills contents([] { HeroViewParam::contentOf = [](const String& tab) { return TabOf(tab).unlock; }; });

bool IsClosed(const Tab& tab) { return tab.unlock != UnlockId::None && !UnlockDescTool::IsUnlocked(int32_t(tab.unlock)); }

ViewBackgroundManager& Stage() { return ViewBackgroundManager::Instance(); }

/// Who can grow there now goes first, then whom the player has left, then the strongest. -1: nobody needs it.
int32_t FindWhoNeedsIt(const TeamSchema& team, const Func<bool(const ActorSchema&)>& needsIt, const Tab& tab, int32_t left) {
    // Tuples compare from left to right: a hero with (true, false, 5000) goes before one with
    // (false, true, 9000), since battle power decides only when both flags are equal.
    std::tuple<bool, bool, int32_t> most;
    int32_t race = -1;
    for (const Ptr<ActorSchema>& hero : team.actors) {
        if (!needsIt(*hero)) continue;
        ActorContext him;
        him.actor = hero;
        // The test for empty badges comes first, so the notifiers are not asked about a tab that
        // has none.
        const std::tuple own(tab.badges.empty() || NotifierManager::Check(tab.badges, &him) > 0, hero->race == left,
                             team.CalcBattlePowerByActorIds({hero->_id}, int32_t(EquipPresetIdx::Default)));
        // The check for -1 takes the first candidate whatever his rank, even one that equals the
        // empty tuple. After that a tie leaves the earlier hero in place.
        if (race == -1 || own > most) most = own, race = hero->race;
    }
    return race;
}

/// The page begins with whom the player has left there. Whoever has brought something comes to put it on: then with whom it suits best.
void ChooseWhoIsFirst(HeroViewParam& page) {
    // GearUse::Of runs for at most this many things, however full the bag is.
    constexpr size_t Latest = 6;
    const bool isForGear = page.startupMode == "Equip";
    // A hero who is already named stands. OnCleanup names one on the way out, so coming back with
    // the same Param skips the whole choice.
    if (page.startupActorRaceType != -1) return;
    const TeamSchema& team = Team();
    // A hero remembered from another team must not be taken over, hence the comparison of team
    // ids.
    const bool hasLeftSomebody = HeroView::lastShown->teamId == team._id;
    if (hasLeftSomebody) page.startupActorRaceType = HeroView::lastShown->race;
    // Taken out of the Param, so the same need doesn't choose again at a later startup. If nobody
    // needs it, the hero who was left stays, or -1 where there is none.
    if (const auto needsIt = std::exchange(page.startupNeeds, nullptr)) {
        const int32_t race = FindWhoNeedsIt(team, needsIt, TabOf(page.startupMode), page.startupActorRaceType);
        if (race != -1) page.startupActorRaceType = race;
        return;
    }
    // Somebody who was left stays on all tabs but Equip. On Equip, and wherever nobody was left,
    // gear may still choose the hero, provided Equip is unlocked.
    if ((hasLeftSomebody && !isForGear) || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::Equip))) return;
    List<Ptr<ItemSchema>> things = Empty;
    // With nobody left and Equip asked for, any plain gear counts. In the other cases that reach
    // this line a thing has to be new.
    for (const Ptr<ItemSchema>& item : team.items)
        if (IsPlainGear(item->type) && ((isForGear && !hasLeftSomebody) || item->IsNew())) things.push_back(item);
    // Newest first, so that the cut below drops the oldest.
    std::ranges::stable_sort(things, std::greater(), [](const Ptr<ItemSchema>& item) { return item->createdTime(); });
    if (things.size() > Latest) things.resize(Latest);
    // Starting from 0 demands a real gain, and a tie goes to the newer thing: with gains of 120,
    // 300 and 300 the second one decides. If nothing helps, the choice made above stays.
    int32_t most = 0;
    for (const Ptr<ItemSchema>& thing : things) {
        const GearUse use = GearUse::Of(*thing, team);
        if (!use.hero || use.gain <= most) continue;
        most = use.gain;
        page.startupActorRaceType = use.hero->race;
        // The thing is left with the Equip tab's own startup data, so hero and thing are chosen as
        // a pair and have to be changed together.
        page.gear["Equip"].startupUnequippedItemId = thing->_id;
    }
}

// Value 0 and value 1 are the two ends of the blend; `atOnce` is set while the page is starting
// and not when tabs change.
void BlendBackdrop(float value, bool atOnce) { Stage().ChangeBgMatBlendVlaue(value, atOnce, "LevelUp", "Enchant"); }

}  // namespace

// Forgets pointers without destroying anything; the camera controller's object is destroyed in
// OnCleanup.
void HeroView::ResetPrivateVariables() {
    actorFilterContext = nullptr;
    dontCloseFilterPopup = isActiveBackgroundCharacter = false;
    viewBackgroundActorSchema = nullptr;
    viewBackgroundCharacter = nullptr;
    viewActorCameraController = nullptr;
    curPresetIdx = 0;
    equipPresetApplyFlag = 15;
    // -1 stands for no hero, as in the Param's race field.
    listedFrom = -1;
}

// Null as long as no tab is open, so callers have to check it.
HeroViewContext* HeroView::CurrentTab() const { return GetCurrentViewContext<HeroViewContext>(); }
String HeroView::GetTargetViewContextName() const { return tabMode ? tabMode->Source() : String(Empty); }

// ---- coming and going ----

void HeroView::OnStartup() {
    // The order matters down to the end: stage and ChooseWhoIsFirst both read startupMode, which
    // is emptied further below, and the locks must be set before any group of tabs is laid out.
    SetupStage();
    SetupFilter();
    if (slideActorList) slideActorList->BeginSlideForce(false);
    if (tabGroup) tabGroup->Object().SetActive(true);  // whoever has left from the list comes back to a page
    Switch(switcherVisibleActorDetailPopup, false);
    Switch(switcherVisibleUi, true);
    LockTabs();
    // The comparison is for equality: news of Seen alone is passed over, but Seen together with
    // another part still refreshes everything. New heroes are listed first, so the refreshes after
    // that work on the full list.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {
        if (parts == uint32_t(AccountPart::Seen)) return;
        WelcomeNewHeroes();
        RefreshSelectedActorRelatedInfos();
        AimDots();
        if (HeroViewContext* tab = CurrentTab()) tab->OnAccountChanged();
    });
    ChooseWhoIsFirst(*Param());
    // A closed tab gives way to Basic, which needs no unlock: a wish for Rune before Rune has
    // opened ends at Basic.
    const String wanted = std::exchange(Param()->startupMode, Empty), mode = IsClosed(TabOf(wanted)) ? String("Basic") : wanted;
    if (tabGroup) {
        // While this is set, OnChangeGroup returns at once. Otherwise setting the group could lead
        // to its first open tab instead of the one that is wanted.
        isFollowing = true;
        tabGroup->Init(TabOf(mode).group);
        isFollowing = false;
    }
    if (tabMode) tabMode->Init(mode);
    FocusTabByContextName(mode);
}

void HeroView::SetupStage() {
    Stage().ChangeBackground("Hero");
    ViewActorCameraControllerCreatorParam param;
    param.dragSensitivity = dragSensitivity;
    param.canControlPitch = true;
    param.pitchThreshold = 20;
    param.pitchZoomRate = 0.85f;
    // The name is asked for at the moment of zooming, so it follows whichever tab is open then.
    // The view is held by a Ref and tested, and a plain name serves when the view or the tab is
    // missing.
    param.getCameraZoomOutConfigNameFunc = [view = Ref<HeroView>(this)] {
        const HeroViewContext* tab = view ? view->CurrentTab() : nullptr;
        return tab ? tab->GetCameraZoomOutConfigName() : String("HeroView");
    };
    param.getCameraZoomInConfigNameFunc = [view = Ref<HeroView>(this)] {
        const HeroViewContext* tab = view ? view->CurrentTab() : nullptr;
        return tab ? tab->GetCameraZoomInConfigName() : String("HeroViewZoomIn");
    };
    viewActorCameraController = &ViewActorCameraController::Create(param);
    BlendBackdrop(Param()->startupMode == "Enchant" ? 1 : 0, true);
}

/// A tab whose content is still closed says so when it is touched.
void HeroView::LockTabs() {
    if (!tabMode) return;
    // OpenTab, ShowGroup and OnChangeGroup go by isLocked instead of asking for the unlock again,
    // so they see the state as it was when this last ran.
    for (const auto& config : contextConfigs)
        if (auto* tab = tabMode->GetTabConfigBySource(config->name)) tab->isLocked = IsClosed(TabOf(config->name));
}
void HeroView::ShowLockedTab(const String& tab) { UIAlert::Show(UnlockDescTool::BuildLockNotice(int32_t(TabOf(tab).unlock))); }

/// What is open is remembered for the way back.
void HeroView::OnCleanup() {
    // Goes first, so that no account change reaches the page while it is being taken apart.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    if (tabMode) Param()->startupMode = tabMode->Source();
    // Has to be read before the list is cleared below, as the selection lives in the list.
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    Param()->startupActorRaceType = hero ? hero->race : -1;
    Param()->startupActorFilterContext = actorFilterContext;
    // The filter context outlives the page inside the Param, but this predicate captures the page.
    // SetupFilter puts a new one in.
    if (actorFilterContext) actorFilterContext->actorRoleValidityPredicate = nullptr;
    if (listActor) {
        // These hooks belong to this visit, and the post processor captures the page, so they are
        // cut before the list is emptied.
        listActor->customFilter = nullptr;
        listActor->customSorter = nullptr;
        listActor->postProcessor = nullptr;
        listActor->Clear();
    }
    CloseActorDetailPopup();
    ViewBackgroundManager::Leave();
    if (viewActorCameraController) viewActorCameraController->Object().Destroy();
}

// Peels off one layer with each call: the detail popup, then the list, then whatever the tab holds
// open. The callback hears false as long as something was closed or the tab objects, and true once
// nothing is in the way.
void HeroView::CheckWhenBack(Func<void(bool)> callback) {
    if (actorDetailPopup && actorDetailPopup->Object().IsActive()) {  // as in squads
        CloseActorDetailPopup();
        return callback(false);
    }
    if (slideActorList && slideActorList->SlideIn()) {  // it covers whatever the tab has open
        CloseActorFilterPopup();
        return callback(false);
    }
    if (HeroViewContext* tab = CurrentTab(); tab && !tab->OnWhenBackCallback()) return callback(false);
    callback(true);
}

// ---- tabs ----

void HeroView::OnContextEntered(ViewContext& context) {
    const Tab& tab = TabOf(context.GetName());
    Switch(switcherActorInfoByDepth, tab.infoDepth);
    if (listActor) {
        // Set before the list is filled, so that the first elements get it as well. It is replaced
        // on every change of tab, because the badges differ.
        listActor->postProcessor = [this, badges = tab.badges](UIActorListElem& element) {
            element.SetParamOnly(UIActorInfoParam::Own(curPresetIdx, equipPresetApplyFlag));
            element.ResetTags();
            // Whoever touches the face that is chosen already wants to see him, too.
            UICollider& face = element.Object().GetOrAdd<UICollider>();
            // This runs again for the same element on each change of tab. Without the removal the
            // handlers would pile up on one face.
            face.Clicked.RemoveAllOf(this);
            face.Clicked.Add(this, [this] {
                if (slideActorList && slideActorList->SlideIn()) CloseActorFilterPopup();
            });
            if (!element.notifier) return;
            element.notifier->types = badges;
            const auto about = std::make_shared<ActorContext>();
            about->actor = element.Source();
            element.notifier->SetContext(about);
        };
        // The first tab fills the list and selects a hero. Later tabs find it filled and just go
        // over its elements again, which keeps selection and order.
        if (listActor->Sources().empty()) {
            listActor->SetSourceList(GetActorListSources());
            RenewAndRecoverySelectedActor();
        } else {
            listActor->PostProcessAllElems();
            listActor->RefreshAllElems();
        }
    }
    FocusTabByContextName(context.GetName());
    AimDots();
    // Comes after the list is filled, because the figure is made for the selected hero. During
    // that first selection the figure is still switched off, so OnSelectedActor leaves it alone
    // and it is made here, without its appearance.
    ActiveBackgroundCharacter(tab.showsFigure);
    BlendBackdrop(context.GetName() == "Evolution" ? 1 : 0, false);
    CloseActorDetailPopup();
    HeroViewContext* page = CurrentTab();
    // Taken out so that it opens once. ShowPlacesOf sets it again if the player leaves from there,
    // which brings the popup back on return.
    if (const int32_t sought = std::exchange(Param()->startupMatType, 0); sought != 0 && page) page->ShowPlacesOf(sought);
}

// Zoom and rotation belong to the tab that is being left; the next one may name other camera
// settings.
void HeroView::OnContextExited(ViewContext&) {
    if (!viewActorCameraController) return;
    viewActorCameraController->ZoomOut();
    viewActorCameraController->ResetRotate();
    CloseActorDetailPopup();
}

bool HeroView::FocusTabByContextName(const String& ctxName) {
    const auto* tab = tabMode ? tabMode->GetTabConfigBySource(ctxName) : nullptr;
    if (!tab || !tab->gameObject || !tabScrollView) return false;
    const String group = TabOf(ctxName).group;
    isFollowing = true;
    if (tabGroup) tabGroup->SetSourceOnly(group);
    isFollowing = false;
    // Tabs are moved and hidden here, so the old bounds no longer hold. They have to be
    // invalidated before the tab is measured and centred.
    ShowGroup(group);
    tabScrollView->InvalidateBounds();
    const UIBounds place = BoundsOf(*tab->gameObject, tabScrollView->Object());
    tabScrollView->CenterOn(place.Center());
    return true;
}

/// A dot calls to a tab when more heroes can grow there than when the player last looked. Else it is about the hero who is shown, and a dot
/// on the list's button tells of the others.
void HeroView::AimDots() {
    const HeroViewContext* page = CurrentTab();
    // Without a tab, saved data or a selected hero there is nothing to compare, and the dots stay
    // as they were.
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    const auto him = std::make_shared<ActorContext>(), all = std::make_shared<ActorContext>();
    him->actor = SelectedActorSchema();
    if (!page || !saved || !him->actor) return;
    const Tab& open = TabOf(page->GetName());
    bool canOthersGrow = false;
    const auto aim = [&](const UITabString& tabs, const String& name) {
        const auto* tab = tabs.GetTabConfigBySource(name);
        auto* dot = tab && tab->gameObject ? tab->gameObject->GetInChildren<UIActorContextNotifier>(true) : nullptr;
        if (!dot) return;
        // Tabs and groups share these keys, so a group must not bear the name of a tab, or the two
        // would overwrite each other's count.
        const String key = "HeroView" + name;
        const bool isHere = name == open.name || name == open.group;
        const int32_t waiting = NotifierManager::Check(dot->types, all.get()), seen = saved->SeenWaiting(key);
        // The remembered count rises only where the player is, but falls everywhere. With 2 seen
        // and 5 waiting, a tab elsewhere calls; opening it stores 5. If the count then drops to 4,
        // 4 is stored, so the next rise to 5 calls again.
        if (waiting != seen && (isHere || waiting < seen)) saved->SetSeenWaiting(key, waiting);
        dot->SetContext(isHere || waiting <= seen ? him : all);
        // Looks at the open tab's own dot, not at its group: with 3 waiting in all and 1 of them
        // from the shown hero, others can grow.
        canOthersGrow |= name == open.name && waiting > NotifierManager::Check(dot->types, him.get());
    };
    for (const auto& config : contextConfigs) {
        if (tabMode) aim(*tabMode, config->name);
        // A group comes up once for each of its tabs. Going over it again changes nothing, since
        // the stored count already fits after the first time.
        if (tabGroup) aim(*tabGroup, TabOf(config->name).group);
    }
    Switch(switcherOthersCanGrow, canOthersGrow);
}

// An unknown name is ignored, while a locked tab gives its notice and the open tab stays.
void HeroView::OpenTab(const String& name) {
    const auto* tab = tabMode ? tabMode->GetTabConfigBySource(name) : nullptr;
    if (!tab) return;
    if (tab->isLocked) return ShowLockedTab(name);
    tabMode->SetSourceOnly(name);
}

/// The tabs of other groups make room, and so do those of what hasn't opened yet, unless the group has no others.
void HeroView::ShowGroup(const String& group) {
    if (!tabGroup) return;
    // If every tab of the group is locked this is false, and the locked ones are shown after all,
    // so that touching them can tell what is missing.
    const bool isOpen = std::ranges::any_of(contextConfigs, [&](const auto& config) {
        const auto* tab = tabMode->GetTabConfigBySource(config->name);
        return tab && !tab->isLocked && group == TabOf(config->name).group;
    });
    constexpr float Gap = 4;
    float left = 0;
    bool isFirst = true;
    for (const auto& config : contextConfigs) {
        const auto* tab = tabMode->GetTabConfigBySource(config->name);
        const UIWidget* widget = tab && tab->gameObject ? tab->gameObject->Get<UIWidget>() : nullptr;
        if (!widget) continue;
        // Positions are taken as the middle of each tab. With a left edge of 0, a first tab 100
        // wide sits at 50, the edge moves to 104, and a next one 80 wide sits at 144.
        const float width = float(widget->Width());
        const Vec3 place = tab->gameObject->LocalPosition();
        // Read from the first tab even if it is hidden afterwards. It is either left in place or
        // put back on the same edge, so repeated calls don't make the strip drift.
        if (std::exchange(isFirst, false)) left = place.x - width / 2;  // it never leaves the edge
        const bool isSeen = group == TabOf(config->name).group && (!tab->isLocked || !isOpen);
        tab->gameObject->SetActive(isSeen);
        if (!isSeen) continue;
        tab->gameObject->SetLocalPosition({left + width / 2, place.y, place.z});
        left += width + Gap;
    }
}

/// Leads to the first tab of the group that is open.
void HeroView::OnChangeGroup(const String& group) {
    // Set while the code itself adjusts the group to a tab; going on would replace that tab with
    // the first one of its group.
    if (isFollowing) return;
    ShowGroup(group);
    // If all tabs of the group are locked, none is selected and the open content stays, while the
    // strip already shows the locked ones.
    for (const auto& config : contextConfigs) {
        const auto* tab = tabMode->GetTabConfigBySource(config->name);
        if (tab && !tab->isLocked && group == TabOf(config->name).group) return void(tabMode->SetSourceOnly(config->name));
    }
}

// ---- the list ----

List<Ptr<ActorSchema>> HeroView::GetActorListSources() const {
    List<Ptr<ActorSchema>> heroes = Empty;
    // Entries without a hero or without race data are left out along with enemies, so users of
    // this list needn't check for them.
    for (const auto& hero : Team().actors)
        if (const RaceData* race = hero ? hero->CachedRaceData() : nullptr; race && !race->IsEnemy()) heroes.push_back(hero);
    return heroes;
}

/// Letters that are opened over the page bring some.
void HeroView::WelcomeNewHeroes() {
    // An empty list means that no tab has filled it yet; OnContextEntered will do so with the
    // heroes of that moment.
    if (!listActor || listActor->Sources().empty()) return;
    const List<Ptr<ActorSchema>> heroes = GetActorListSources();
    if (listActor->Sources().size() == heroes.size()) return;
    listActor->SetSourceList(heroes);
    // Restoring the selection runs through OnSelectedActor, which would otherwise take it for the
    // player's choice and slide the list away.
    dontCloseFilterPopup = true;
    RenewAndRecoverySelectedActor();
    dontCloseFilterPopup = false;
}

void HeroView::SetupFilter() {
    // The filter of the last visit is taken over if there is one. Else the list begins with a
    // default one, sorted by power.
    actorFilterContext = std::exchange(Param()->startupActorFilterContext, nullptr);
    if (!actorFilterContext) {
        actorFilterContext = std::make_shared<ActorFilterContext>();
        actorFilterContext->sorterType = "Power";
        actorFilterContext->raceContentsFilter = int32_t(RaceContentsFilter::AllBattle) | int32_t(RaceContentsFilter::NoTraining);
    }
    // Set on every startup, also on a filter taken over, because OnCleanup removes it.
    actorFilterContext->actorRoleValidityPredicate = [this](const String& role) { return CheckIfExistActorByRoleType(role); };
    if (!listActor) return;
    UIActorFilterPopup::Apply(*actorFilterContext, *listActor);
    if (actorFilterPopup)
        actorFilterPopup->Set(actorFilterContext, [this](bool canRenew) {
            if (!actorFilterContext) return;
            actorFilterContext->isAscending = actorFilterContext->sorterType == "Name";  // the best first, but names from A on
            UIActorFilterPopup::Apply(*actorFilterContext, *listActor);
            if (!canRenew) return;
            // Goes back to the hero who was shown when the list was opened. If a filter hides him,
            // the first one listed stands in, and once the filter lets him through again he is
            // selected again.
            Param()->startupActorRaceType = listedFrom;
            dontCloseFilterPopup = true;
            RenewAndRecoverySelectedActor();
            dontCloseFilterPopup = false;
        });
}

bool HeroView::CheckIfExistActorByRoleType(const String& role) const {
    return UIActorFilterPopup::HasRole(*actorFilterContext, role, GetActorListSources());
}

void HeroView::RenewAndRecoverySelectedActor() {
    // Remembered before Renew, which rebuilds the elements. A hero named in the Param goes before
    // him, and if neither is listed the first one is taken.
    const Ptr<ActorSchema> before = SelectedActorSchema();
    const int32_t wanted = std::exchange(Param()->startupActorRaceType, -1);
    const int32_t race = wanted != -1 ? wanted : before ? before->race : -1;
    listActor->Renew();
    const auto isHim = [race](UIActorListElem& element) { return element.Source()->race == race; };
    const auto elements = listActor->ContElems();
    // A filter can leave nobody, and the panels would then go on showing a hero who isn't listed.
    if (infoDetail) infoDetail->Object().SetActive(!elements.empty());
    if (infoBasic && elements.empty()) infoBasic->Object().SetActive(false);
    // Lets OnSelectedActor see that the same hero has merely been listed again, so the figure
    // doesn't appear anew and the tab isn't told. It is cleared below, so a later touch on him
    // counts as a selection.
    listedAnew = before;
    if (std::ranges::any_of(elements, [&](UIActorListElem* element) { return element && isHim(*element); }))
        listActor->SelectAndFocus(isHim);
    else if (!elements.empty()) listActor->SelectIndex(0);
    listedAnew = nullptr;
}

Ptr<ActorSchema> HeroView::SelectedActorSchema() const { return listActor ? listActor->Source() : nullptr; }

// Takes the first in the order of the list who has reached the level, not the lowest such hero.
// False leaves the selection as it was.
bool HeroView::SelectActorByLevel(int32_t level) {
    const auto isGrown = [level](UIActorListElem* element) { return element && element->Source()->level >= level; };
    const auto elements = listActor->ContElems();
    const auto found = std::ranges::find_if(elements, isGrown);
    if (found == elements.end()) return false;
    listActor->SelectIndex(int(found - elements.begin()));
    return true;
}
// Rank is optional: a hero without one is out of the question. The smallest wins, and among equals
// the one listed first. If nobody has a rank, the selection stays and the answer is false.
bool HeroView::SelectLowest(const Func<Rank(const ActorSchema&)>& rank) {
    const auto elements = listActor->ContElems();
    auto lowest = elements.end();
    Rank least;
    for (auto each = elements.begin(); each != elements.end(); ++each) {
        const Rank own = *each && (*each)->Source() ? rank(*(*each)->Source()) : std::nullopt;
        if (!own || (least && *least <= *own)) continue;
        least = own;
        lowest = each;
    }
    if (least) listActor->SelectIndex(int(lowest - elements.begin()));
    return least.has_value();
}
bool HeroView::SelectLeastPractised() {
    // Looks among the members of squad 0: lowest level, then least experience, then the hero under
    // control, whose 0 sorts before 1. At level 12 a hero with 20 experience goes before one with
    // 50.
    return SelectLowest([squad = Team().GetSquad(0)](const ActorSchema& hero) -> Rank {
        if (!squad || !squad->FindSquadSlotByActorId(hero._id.View())) return std::nullopt;
        return std::tuple(hero.level, hero.exp, int32_t(!squad->IsControlActor(hero._id.View())));
    });
}
bool HeroView::SelectActorByRace(int32_t race) {
    // One fixed rank for all who match turns the search for the lowest into a search for the
    // first.
    return SelectLowest([race](const ActorSchema& hero) { return hero.race == race ? Rank(std::tuple(0, 0, 0)) : std::nullopt; });
}
bool HeroView::SelectWhoHasCards() {
    // Wants whoever can be refined now, then members of squad 0, then the largest pile of cards.
    // Flags are turned round and the count is negated because the smallest wins: 30 cards give
    // -30, which goes before -10.
    return SelectLowest([squad = Team().GetSquad(0)](const ActorSchema& hero) -> Rank {
        const Ptr<ItemSchema> cards = Team().FindItemByItemType(ItemTypeUtil::ToActorCardType(hero.race));
        if (!cards || cards->count < 1) return std::nullopt;
        ActorContext him;
        him.actor = Team().FindActor(hero._id);
        const bool canBeRefined = NotifierManager::Check({NotifierType::ActorEnchantable}, &him) > 0;
        const bool goesAlong = squad && squad->FindSquadSlotByActorId(hero._id.View());
        return std::tuple(int32_t(!canBeRefined), int32_t(!goesAlong), -int32_t(cards->count));
    });
}
bool HeroView::SelectWhoIsRefined() {
    // A hero counts once his enchant level has reached the limit of his grade while a higher grade
    // still exists. Squad members go first, then the lower grade.
    return SelectLowest([squad = Team().GetSquad(0)](const ActorSchema& hero) -> Rank {
        const bool isRefined =
            hero.grade < ActorBalanceData::GetActorMaxGrade() && hero.encLevel >= ActorRows().GetActorMaxEnchantLevel(hero.grade);
        if (!isRefined) return std::nullopt;
        return std::tuple(int32_t(!squad || !squad->FindSquadSlotByActorId(hero._id.View())), hero.grade, 0);
    });
}
void HeroView::SelectNextActor() {
    if (HasOthers()) listActor->SelectNext();
}
void HeroView::SelectPrevActor() {
    if (HasOthers()) listActor->SelectPrev();
}
/// Whoever has looked for the one hero of his kind may have forgotten that the list shows only that.
bool HeroView::HasOthers() const {
    const bool hasOthers = listActor->ContElems().size() > 1;
    if (!hasOthers) UIAlert::Refuse("ui.hero.onelisted");
    return hasOthers;
}

void HeroView::OnSelectedActor(UIActorListElem& element) {
    const Ptr<ActorSchema> hero = element.Source();
    HeroViewContext* tab = CurrentTab();
    *lastShown = {Team()._id, hero->race};
    // False when RenewAndRecoverySelectedActor selects the same hero again; the panels and dots
    // below are still brought up to date.
    const bool isAnother = hero != listedAnew;
    // The figure changes before the tab hears of the hero. The other way round, clearing the stage
    // would also remove whatever the tab had just put on him.
    if (isActiveBackgroundCharacter && isAnother) ChangeBackgroundActor(hero, !tab || tab->ShowAppearAnim(), false);
    Show(infoBasic, hero);
    AimDots();
    // Told before the detail panel is filled, because a tab may change the preset by
    // SetCurPresetIdx, and the panel reads that preset.
    if (tab && isAnother) tab->OnSelectedActor(hero);
    if (tab) Show(infoDetail, hero);
    if (!dontCloseFilterPopup && slideActorList && slideActorList->SlideIn()) {
        UISoundTable::PlaySound(UISoundType::ClickCloseTab);
        CloseActorFilterPopup();
    }
    RefreshDetailPopup();
}

void HeroView::Show(const Ref<UIActorInfo>& panel, const Ptr<ActorSchema>& hero) const {
    if (panel) panel->SetSource(hero, UIActorInfoParam::Own(curPresetIdx, equipPresetApplyFlag));
}

// With `suppressRefresh` the panels take the new preset but go on showing the old numbers until
// somebody refreshes them. The list is not sorted again here; OpenActorFilterPopup makes up for
// that.
void HeroView::SetCurPresetIdx(int32_t presetIdx, int32_t applyFlag, bool suppressRefresh) {
    curPresetIdx = presetIdx;
    equipPresetApplyFlag = applyFlag;
    for (UIActorListElem* element : listActor->ContElems()) {
        if (!element) continue;
        element->SetParamOnly(UIActorInfoParam::Own(presetIdx, applyFlag));
        // Sorted by power, the faces are redrawn at once for the new preset; under other orders
        // they just keep it for their next refresh.
        if (actorFilterContext && actorFilterContext->sorterType == "Power") element->Refresh();
    }
    for (const auto& panel : {infoBasic, infoDetail}) {
        if (!panel) continue;
        panel->SetParamOnly(UIActorInfoParam::Own(presetIdx, applyFlag));
        if (!suppressRefresh) panel->Refresh();
    }
    if (!suppressRefresh) RefreshDetailPopup();
}

void HeroView::RefreshSelectedActorRelatedInfos() {
    if (listActor) listActor->RefreshSelectedElems();
    for (const auto& panel : {infoBasic, infoDetail})
        if (panel) panel->Refresh();
    RefreshDetailPopup();
}

void HeroView::OpenActorFilterPopup() {
    // Sorts a copy and renews only if the order differs. This has to come before the list slides
    // in, since the selection it restores would otherwise slide it out again.
    if (listActor && actorFilterContext) {  // on his page somebody may have grown past others
        List<Ptr<ActorSchema>> order = listActor->FilteredSources();
        const UIActorListSorter::Sorter sort = UIActorFilterPopup::Sorter(*actorFilterContext);
        sort(order);
        if (order != listActor->FilteredSources()) RenewAndRecoverySelectedActor();
    }
    // Read after a possible renewal and before any filter is touched: it is the hero to whom the
    // filter callback returns.
    listedFrom = SelectedActorSchema() ? SelectedActorSchema()->race : -1;
    CloseActorDetailPopup();  // it would lie over the faces
    SlideList(true);
    if (listActor && SelectedActorSchema())
        listActor->Focus([hero = SelectedActorSchema()](UIActorListElem& element) { return element.Source() == hero; });
}
void HeroView::CloseActorFilterPopup() { SlideList(false); }

/// The tabs of the hero's page stand in the bar above, over which the list can't slide.
void HeroView::SlideList(bool isOpen) {
    if (slideActorList) slideActorList->BeginSlide(isOpen);
    if (tabGroup) tabGroup->Object().SetActive(!isOpen);
}

void HeroView::OpenActorDetailPopup() {
    if (!actorDetailPopup || !SelectedActorSchema()) return;
    // The popup has to be visible first, because RefreshDetailPopup below does nothing for an
    // inactive one.
    Switch(switcherVisibleActorDetailPopup, true);
    actorDetailPopup->OnHideBtnPressed = [this] { CloseActorDetailPopup(); };
    actorDetailPopup->InitTabMode("All");
    RefreshDetailPopup();
}
/// It stays open beside the hero while he puts something on.
void HeroView::RefreshDetailPopup() {
    if (!actorDetailPopup || !actorDetailPopup->Object().IsActive()) return;
    actorDetailPopup->SetActorInfoParamOnly(UIActorInfoParam::Own(curPresetIdx, equipPresetApplyFlag));
    actorDetailPopup->Refresh(SelectedActorSchema());
}
void HeroView::CloseActorDetailPopup() { Switch(switcherVisibleActorDetailPopup, false); }

// ---- the figure ----

void HeroView::ChangeBackgroundActor(const Ptr<ActorSchema>& hero, bool showAppear, bool force) {
    // The same hero isn't built twice unless `force` asks for it. If the last attempt gave no
    // figure, the missing character lets the next call try again.
    if (!hero || (hero == viewBackgroundActorSchema && viewBackgroundCharacter && !force)) return;
    Stage().ClearActors();
    viewBackgroundActorSchema = hero;
    // The figure wears the default preset, whatever curPresetIdx says.
    viewBackgroundCharacter = Stage().CreateActor(0, hero, showAppear, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    if (!viewBackgroundCharacter) return;
    // A figure may be made while a tab without one is open; it then stays hidden until
    // ActiveBackgroundCharacter shows it.
    viewBackgroundCharacter->Object().SetActive(isActiveBackgroundCharacter);
    if (viewActorCameraController) viewActorCameraController->ChangeActor(*viewBackgroundCharacter);
    const HeroViewContext* tab = CurrentTab();
    if (tab && showAppear && tab->UseActorSelectVoice())
        ActorVoiceTable::Instance().PlayActorVoice(hero->race, ActorVoiceType::SelectActorDefault);
}

void HeroView::ActiveBackgroundCharacter(bool active) {
    if (active == isActiveBackgroundCharacter) return;
    // Set before the figure is made, because ChangeBackgroundActor reads it to decide whether the
    // new figure is visible.
    isActiveBackgroundCharacter = active;
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    // A tab may have him try something on already.
    const bool isHim = viewBackgroundCharacter && hero && viewBackgroundActorSchema && viewBackgroundActorSchema->race == hero->race;
    if (active && hero && !isHim) return ChangeBackgroundActor(hero, false, false);
    if (viewBackgroundCharacter) viewBackgroundCharacter->Object().SetActive(active);
}

void HeroView::SetUiVisible(bool visible) { Switch(switcherVisibleUi, visible); }

void HeroView::OnToggleZoom() {
    if (viewActorCameraController) viewActorCameraController->OnToggleZoom();
}
void HeroView::OnTouch(bool isDown) {
    // Where no figure stands the tab gets the touch, once, on release. Otherwise the camera gets
    // both press and release.
    if (HeroViewContext* tab = CurrentTab(); tab && !isActiveBackgroundCharacter && !isDown) tab->OnTouchPlace();
    if (!viewActorCameraController || !isActiveBackgroundCharacter) return;
    if (isDown) viewActorCameraController->OnTouchEnter();
    else viewActorCameraController->OnTouchExit();
}
void HeroView::OnDrag(Vec2 delta) {
    if (viewActorCameraController && isActiveBackgroundCharacter) viewActorCameraController->OnDrag(delta);
}
void HeroView::OnPinch(float delta) {
    if (viewActorCameraController && isActiveBackgroundCharacter) viewActorCameraController->OnZoom(delta);
}

bool HeroViewContext::IsLeaving() { return ViewLoader::Instance().IsLoading(); }
static Routine FlareUp(Func<GameObject*()> place) {
    constexpr int32_t Drawn = 2;  // frames: the account tells what has changed at the end of the first
    // The place is asked for after the wait, not before, so that it names the object as it stands
    // once the page has been redrawn. If there is none by then, nothing is shown.
    for (int32_t frame = 0; frame < Drawn; ++frame) co_await NextFrame();
    GameObject* grown = place();
    if (!grown) co_return;
    UIEffectUtil::AttachEffect("Effect/Ui/StarBurst", *grown, grown->Layer());
    UIEffectUtil::PushMotion(*grown, 1.4f, 0.35f, Ease::OutBack);
}
void HeroViewContext::Celebrate(Func<GameObject*()> place) { GetWorld().Start(*this, FlareUp(std::move(place))); }
void HeroViewContext::ShowWhere(UIGameResourceListElem& element) {
    if (element.Source() && element.Source()->item) ShowPlacesOf(element.Source()->item->type);
}
void HeroViewContext::ShowPlacesOf(int32_t itemType) {
    // Captures the Param and not the tab, because the answer can come while the page is being
    // left. Leaving notes the item, so OnContextEntered opens its places again; closing without
    // leaving clears the note.
    UIGameResourceLocationInfoPopup::ShowItem(itemType,
                                              [param = Param(), itemType](bool leaves) { param->startupMatType = leaves ? itemType : 0; });
}

}  // namespace game
