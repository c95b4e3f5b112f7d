/*
 * Runs the inn screen: it picks the tab group and sub-screen to open, locks those still closed,
 * and matches greeting, place and camera to the sub-screen in view. The table in CornerOf ties
 * each sub-screen's name to all of these. OnStartup takes its wishes from the view param and
 * OnCleanup writes the current sub-screen back, so the same visit can be resumed. Work left for an
 * errand is kept outside the view and taken up by a later visit. Timers refresh the notifiers when
 * a guest can be approached again.
 */
#include "screens/inn/InnView.h"

#include <algorithm>

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/progress/UIUnlockInfo.h"
#include "showcase/UIModelViewer.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"
#include "ui/UINpcSpeech.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM_NAMED(InnViewParam::TabMenuType, "TabMenuType", None, ActorScout, SpecialQuest, AlchemyAndCook, StoryQuest)
RECORD_IN(InnView, TabConfig, tabMenuType, tab)
MEMBERS(InnView, tabConfigs, switcherByTabMenu, interactionUnlockInfo, relationUnlockInfo, specialQuestUnlockInfo, alchemyUnlockInfo,
        cookUnlockInfo, modelViewer, npcSpeech, switcherUseModelViewer)
METHODS(InnView, OnChangeTab, OnClickModel, ShowLockedTab)
MEMBERS(InnViewContext)

namespace {

using Group = InnViewParam::TabMenuType;
using Greeting = InnDialogueTable::NpcDialogueType;

ScreenTitle Title(const ScreenState& state) {
    // There is no default case: None and numbers outside the enum both reach the general title
    // below.
    switch (Group(state.tab)) {
        case Group::ActorScout:
            return "code.uitopbar.25";
        case Group::SpecialQuest:
            return "code.uitopbar.52";
        case Group::AlchemyAndCook:
            return "code.uitopbar.53";
        case Group::StoryQuest:
            return "code.uitopbar.55";
        case Group::None:
            break;
    }
    return "code.uitopbar.31";
}
const Screen<InnView> screen({.title = Title, .music = SoundCategory::InnView});

/// What differs from one sub-screen to the next. An unknown one is like the last.
struct Corner {
    // The same name serves as the startup mode, the tab's source and the context's name, and
    // HasContext appends it to the prefab path. Renaming one means renaming them all.
    const char* name;
    Group group;
    Greeting greeting;
    // What must be unlocked before this sub-screen opens. StoryQuest shares its condition with
    // SpecialQuest.
    UnlockId unlock;
    const char* place = "stage-inn";  // in the house, and from where one looks at it
    int32_t camera = 1;
};
// The table is static, so the returned reference stays valid. The fallback is found by position,
// so its row must remain last: "Cook" gives the bar with camera 0, an unknown name gives the
// normal greeting, no group and camera 1.
const Corner& CornerOf(const String& name) {
    static const Corner corners[] = {
        {"Interaction", Group::ActorScout, Greeting::Interaction, UnlockId::Inn, "stage-inn", 2},
        {"Relation", Group::ActorScout, Greeting::Meeting, UnlockId::Inn, "stage-inn", 2},
        {"SpecialQuest", Group::SpecialQuest, Greeting::SpecialQuest, UnlockId::SpecialQuest},
        {"StoryQuest", Group::StoryQuest, Greeting::StoryQuest, UnlockId::SpecialQuest},
        {"Alchemy", Group::AlchemyAndCook, Greeting::Alchemy, UnlockId::Alchemy, "stage-kettles", 0},
        {"Cook", Group::AlchemyAndCook, Greeting::Cook, UnlockId::Meal, "stage-bar", 0},
        {"", Group::None, Greeting::Normal, UnlockId::None},
    };
    const auto* row = std::ranges::find_if(corners, [&name](const Corner& one) { return name == one.name; });
    return row == std::end(corners) ? corners[std::size(corners) - 1] : *row;
}

ViewBackgroundManager& Stage() { return ViewBackgroundManager::Instance(); }

/// Who has gone for something, and what he left.
struct Errand {
    // An errand counts only for the team that set out; TakeUpWork drops one that belongs to
    // another.
    String team;
    // Shares the param of the visit that was left instead of copying it, which also lets
    // TakeUpWork recognise that visit by its address.
    Ptr<InnViewParam> work;
};
Errand& LastErrand() {
    static PerWorld<Errand> errand;
    return *errand;
}

/// Back steps lead to the work itself. But whoever has fought on the way comes in by the door: history has dropped his visit.
void TakeUpWork(InnViewParam& visit) {
    // A tab group set outright wins over the one that follows from the mode.
    const auto group = visit.startupTabMenuType != Group::None ? visit.startupTabMenuType : CornerOf(visit.startupMode).group;
    if (group != Group::AlchemyAndCook) return;
    // The player has stepped back into the visit he left. Its param still holds the work, so the
    // errand is done with and mustn't turn up in a later visit.
    if (LastErrand().work.get() == &visit) LastErrand() = {};
    const bool isWanted =
        visit.alchemyContextParam.startupAlchemyGameResourceType != -1 || visit.cookContextParam.startupCraftItemType != -1;
    // A visit that asks for something definite keeps its own wish (-1 stands for none), and the
    // errand waits for another time.
    if (isWanted) return;
    // Emptied before it is checked, so an errand is taken up once at most.
    const Errand errand = std::exchange(LastErrand(), {});
    if (!errand.work || errand.team != Team()._id) return;
    // Meals are cooked at a guest's table, too, and he may have left from there.
    visit.startupMode = errand.work->cookContextParam.startupCraftItemType != -1 ? "Cook" : "Alchemy";
    // Only the mode and the work are carried over; a tab group set by the caller stays as it is.
    visit.startupMaterialType = errand.work->startupMaterialType;
    visit.alchemyContextParam = errand.work->alchemyContextParam;
    visit.cookContextParam = errand.work->cookContextParam;
}

}  // namespace

InnView::TabMenuType InnView::GetTabMenuTypeByContextName(const String& name) { return CornerOf(name).group; }
bool InnView::HasContext(const String& name) { return UILoader::LoadPrefab("Ui/Prefab/View/InnView/InnViewContext" + name) != nullptr; }
// A null string means open, and LockTabs relies on that.
String InnView::WhyClosed(const String& contextName) { return Ways::WhyClosed(HasContext(contextName), CornerOf(contextName).unlock); }

// Depends on curTabMenuType, so it is of use only once OnStartup has set that. Gives null when no
// tab is configured for the group.
UITabString* InnView::FindCurTab() const {
    for (const auto& config : tabConfigs)
        if (config && config->tabMenuType == curTabMenuType) return config->tab.Get();
    return nullptr;
}
String InnView::CurMode() const {
    const UITabString* tab = FindCurTab();
    return tab ? tab->Source() : String(Empty);
}

void InnView::Select(const String& contextName) {
    if (UITabString* tab = FindCurTab()) tab->SetSourceOnly(contextName);
}

// ---- the visit ----

void InnView::GoForThings() {
    // Of several inn visits on the stack the last one in its order is kept. With none there, an
    // earlier errand stays.
    for (const auto& entry : ViewLoader::Instance().ViewStack())
        if (entry->viewType == game::ViewType::InnView)
            LastErrand() = {Team()._id, std::dynamic_pointer_cast<InnViewParam>(entry->viewParam)};
}

void InnView::OnStartup() {
    InnViewParam& param = *Param();
    // Has to come before the mode is taken out of the param, because it may put another one in.
    TakeUpWork(param);
    const String mode = std::exchange(param.startupMode, Empty);
    curTabMenuType = param.startupTabMenuType != TabMenuType::None ? param.startupTabMenuType : GetTabMenuTypeByContextName(mode);
    // The background may be ready only after the view has gone, hence the weak check. ShowPlace
    // does nothing during the change, so this call makes up for what was asked meanwhile.
    Stage().ChangeBackground("Inn", [view = Ref<InnView>(this)] {
        if (view && view->IsStarted()) view->ShowPlace(view->CurMode());
    });
    // The switcher is driven by the enum's registered names, so its cases must match those in
    // RECORD_ENUM_NAMED.
    if (switcherByTabMenu) switcherByTabMenu->Switch(String(EnumNames(&curTabMenuType)->NameOf(int32_t(curTabMenuType))));
    // LockTabs runs before Init as its argument, so the locks are set by the time the tab is given
    // its first sub-screen.
    if (UITabString* tab = FindCurTab()) tab->Init(LockTabs(mode));

    const std::pair<const Ref<UIUnlockInfo>&, UnlockId> locks[] = {{interactionUnlockInfo, UnlockId::Inn},
                                                                   {relationUnlockInfo, UnlockId::Inn},
                                                                   {specialQuestUnlockInfo, UnlockId::SpecialQuest},
                                                                   {alchemyUnlockInfo, UnlockId::Alchemy},
                                                                   {cookUnlockInfo, UnlockId::Meal}};
    for (const auto& [info, content] : locks)
        if (info) info->SetSource(std::make_shared<UIUnlockInfoSource>(UIUnlockInfoSource{int32_t(content)}));
    SetTimeEventSystem();
}

/// Gives the sub-screen to begin with: another when the wanted one can't be opened.
String InnView::LockTabs(const String& wanted) {
    // Holds the first open sub-screen until the wanted one proves open, too. With Interaction and
    // Relation open and Relation wanted, it goes from the one to the other; were Relation locked,
    // Interaction would stay. If all are locked, the player hears why the wanted one is closed and
    // the result is empty.
    String first;
    // OnStartup calls this only after FindCurTab has found a tab, so the loop uses it unchecked.
    for (const auto& config : contextConfigs)
        if (auto* tab = FindCurTab()->GetTabConfigBySource(config->name)) {
            tab->isLocked = !WhyClosed(config->name).IsNull();
            if (!tab->isLocked && (first.empty() || config->name == wanted)) first = config->name;
        }
    if (first.empty()) ShowLockedTab(wanted);
    return first;
}
void InnView::ShowLockedTab(const String& tab) { UIAlert::Show(WhyClosed(tab)); }

void InnView::OnCleanup() {
    // OnStartup took the mode out of the param; this puts the current one back for a return to the
    // same visit.
    Param()->startupMode = CurMode();
    // No timer of this visit should go off once the view is closed.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

void InnView::CheckWhenBack(Func<void(bool)> callback) {
    // The context takes over the duty to answer; without one, the way back is free at once.
    if (auto* context = GetCurrentViewContext<InnViewContext>()) context->OnViewCheckWhenBack(std::move(callback));
    else callback(true);
}

// ---- its corners ----

void InnView::OnContextEntered(ViewContext& context) {
    RefreshModelViewerState();
    const auto* corner = dynamic_cast<const InnViewContext*>(&context);
    // A context of another type counts as having guests and so keeps its own greeting.
    const bool isAlone = corner && !corner->HasGuests();  // of whom should she tell?
    const Greeting greeting = isAlone ? Greeting::Normal : CornerOf(context.GetName()).greeting;
    if (npcSpeech) npcSpeech->Begin(Localizer::LT(InnDialogueTable::Instance().GetNpcKey(greeting)));
    ShowPlace(context.GetName());
}
void InnView::OnContextExited(ViewContext& context) {
    if (context.GetName() == "SpecialQuest") SetTimeEventSystem();  // a quest may have brought a guest, or taken him along
}

void InnView::ShowPlace(const String& contextName) {
    const Corner& corner = CornerOf(contextName);
    // While the background changes there is no stage to turn yet; the callback in OnStartup calls
    // again when it is done.
    if (ViewBackground* stage = Stage().IsChanging() ? nullptr : Stage().Current()) stage->ShowPlace(corner.place, corner.camera);
}

void InnView::RefreshModelViewerState() {
    const auto* context = GetCurrentViewContext<InnViewContext>();
    if (context && switcherUseModelViewer) switcherUseModelViewer->Switch(context->UseModelViewer());
}

void InnView::OnChangeTab(const String&) { PlayModelAction1(); }
void InnView::ForcePlayModelAction(const String& stateName) {
    const Character* host = modelViewer ? modelViewer->GetCharacter() : nullptr;
    // Only a host at rest is disturbed. During another action the wish is dropped, not queued.
    if (host && AnimationStateUtility::IsStayState(host->AnimationSystem().CurState())) modelViewer->ChangeCharacterState(stateName);
}

// ---- when guests have time again ----

void InnView::SetTimeEventSystem() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // This runs again after SpecialQuest. Timer names contain the guest's index, which shifts as
    // guests come and go, so old timers must go first.
    times.Clear();
    const InnBalanceData* rules = BalanceManager::GetInnBalanceData();
    const Ptr<InnSchema>& inn = Team().inn;
    if (!rules || !inn) return;
    const int64_t now = Now();
    for (size_t i = 0; i < inn->relations.size(); ++i) {
        const InnRelationSchema& guest = *inn->relations[i];
        const InnRelationData* data = rules->FindRelationData(guest.race);
        if (!data) continue;
        for (const auto& way : data->interactionDatas) {
            // With the last talk at 1000 and a delay of 600, ready is 1600. At 1200 a waiting
            // guest gets a timer of 400. If his count is used up and the next reset starts at
            // 5000, the later moment wins and the timer is 3800.
            const int64_t ready = guest.GetLastInteractionTime(way->type) + way->delay;
            int64_t due = 0;
            if (guest.IsInteractionCntMax(way->type, now))
                due = std::max(ready, PlanSchemaUtil::GetNextTimeRangeOfPlan(rules->interactionCntResetPlan.get(), now).start);
            else if (guest.IsInteractionInWaitTime(way->type, now)) due = ready;
            // Also catches the 0 of an interaction that is neither used up nor waiting: it needs
            // no timer.
            if (due <= now) continue;
            // Index and type together keep the timers of different guests and interactions apart.
            // Each fires once, and the notifiers then work out their state afresh.
            times.SetTimeout(Format("Interaction_{0}_{1}", i, way->type), TimeEventPriority::VeryHigh, due - now).SetOnTime([](int64_t) {
                NotifierManager::Instance().InvalidateAll();
                return TimeEventOnTimeResult::StopRunning;
            });
        }
    }
}

}  // namespace game
