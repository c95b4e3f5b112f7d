/*
 * Chooses a lesson when a view, popup, quest or reward gives occasion, runs it and cleans up
 * behind it. Occasions go through TryStart, or through TryStartDelayed and some frames of waiting,
 * to Begin. UpdateCurTutorialInternal then steps the tree until it ends, and
 * ClearCurTutorialAndDelayedTutorial puts everything back. One lesson runs at a time: _curTutorial
 * points at it, and run, a number raised at each beginning and end, lets what was opened in an
 * earlier lesson be recognised as stale. The input block follows from that state and is brought in
 * line by SettleInput, which must be called after each change.
 */
#include "screens/lesson/TutorialManager.h"

#include <algorithm>

#include "account/adventure/QuestData.h"
#include "account/adventure/QuestManager.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/NetworkService.h"
#include "battle/show/speech/Speech.h"
#include "content/ContentFiles.h"
#include "core/TimeUtil.h"
#include "data/RowOf.h"
#include "engine/app/Driver.h"
#include "engine/base/Guard.h"
#include "engine/base/Hook.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "screens/lesson/TutorialActions.h"
#include "screens/lesson/UIGuide.h"
#include "screens/lesson/UITutorialDialog.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(TutorialManager)

// ---- the lessons ----

void TutorialManager::Init() {
    // Subscribes once, however often it is called. The flag also opens Reload, which does nothing
    // before it is set.
    if (std::exchange(_inited, true)) return;
    ViewLoader& loader = ViewLoader::Instance();
    // Switched off from here until OnAfterStartupView switches it on again, while the old view
    // goes and the new one comes.
    loader.onBeforeCleanupView.Add(this, [this](ViewBase&) { SetEnabled(false); });
    loader.onBeforeStartupView.Add(this, [this](ViewBase& view) { OnBeforeStartupView(view); });
    loader.onAfterStartupView.Add(this, [this](ViewBase& view) { OnAfterStartupView(view); });
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase& popup) { InvokeEvent(ReqEventType::ShowPopup, popup.Object().Name()); });
    UIPopupBase::onClosePopup().Add(this, [this](UIPopupBase& popup) { InvokeEvent(ReqEventType::ClosePopup, popup.Object().Name()); });
    // Given under the popup's name as if it had just closed, but only when the last of the unlock
    // popups is gone, so a lesson doesn't begin between two of them.
    UIUnlockPopup::onAllClosed().Add(this, [this] { TryStart(TutorialStartCondType::OnClosePopup, "UIUnlockPopup"); });
    CompleteAchievementSequence::onRewarded().Add(
        this, [this](int32_t aid) { TryStart(TutorialStartCondType::OnGotAchievementReward, std::to_string(aid)); });
    // While the player is asked whether to try again the lesson pauses, so its block doesn't lie
    // over the question.
    GameClient::Instance().RetryAsked.Add(this, [this](bool asks) { asks ? PauseCurTutorial() : ResumeCurTutorial(); });
    GameClient::Instance().DisconnectPrepared.Add(this, [this] { ClearCurTutorialAndDelayedTutorial(); });
    AdventureSyncController::SyncBlockEntered().Add(this, [this] { SetDelayedTutorial(nullptr); });
    AdventureMainSystem::Instance().AddEventHandler(*this);
    Reload();
}

void TutorialManager::OnDestroy() {
    // The adventure may be gone already when the game shuts down. Instance is called only after
    // HasInstance has said that there is one.
    if (AdventureMainSystem::HasInstance()) AdventureMainSystem::Instance().RemoveEventHandler(*this);
}

/// One that can't be read costs itself alone.
void TutorialManager::Reload() {
    if (!_inited) return;
    // Has to come before the list is emptied: _curTutorial and _delayedTutorial point at lessons
    // in it.
    ClearCurTutorialAndDelayedTutorial();
    _tutorials.clear();
    const Ptr<const Json> lessons = ContentFiles::ReadJson(TurorialResourcePath);
    if (!lessons) return;
    for (const Json& lesson : *lessons)
        Guarded(("lesson " + std::string(lesson["id"].Text("without id"))).c_str(),
                [&] { _tutorials.push_back(TutorialData::Create(lesson)); });
    // GetStartableTutorial takes the first that fits, so this order decides between lessons with
    // the same occasion: the lower team level wins.
    Sort(_tutorials, [](const auto& a, const auto& b) { return TutorialSorter::GetWeight(*a) < TutorialSorter::GetWeight(*b); });
}

int32_t TutorialSorter::GetWeight(const TutorialData& tutorial) {
    // Lessons that ask for levels 5 and 12 come in that order, and one that asks for no level
    // keeps INT32_MAX and stands last. The conditions are searched before the steps, and the first
    // readable level ends the search. An unreadable one gives 0 unless a readable one follows.
    int32_t weight = INT32_MAX;
    tutorial.ForEachAction([&weight](Tutorial::Action& action) {
        const auto* cond = dynamic_cast<const Tutorial::Condition*>(&action);
        if (!cond || cond->condType != Tutorial::CondType::CurTeamLevel) return false;
        const std::optional<int32_t> level = Tutorial::NumberIn(cond->condVar.View());
        weight = level.value_or(0);
        return level.has_value();
    });
    return weight;
}

// Null for an id without a lesson, which a team may well have in its list of cleared ones; callers
// have to test.
TutorialData* TutorialManager::FindTutorialData(int32_t id) const {
    for (const auto& tutorial : _tutorials)
        if (int32_t(tutorial->id) == id) return tutorial.get();
    return nullptr;
}

// ---- how much is enough ----

/// What leads into the first fight, and home for the first time, isn't felt as a lesson.
static bool CountsToday(const TutorialData& tutorial) {
    using enum TutorialId;
    constexpr TutorialId Opening[] = {Guide_OpenWorld_Automatic, Guide_OpenWorld_StageEntry, Tutorial_CampEnter};
    // Counts when one of its steps leads the player's hand, unless he already knows what it
    // teaches or it is one of the opening lessons.
    return tutorial.LeadsHand() && std::ranges::find(Opening, tutorial.id) == std::end(Opening);
}
static bool WaitsForTomorrow(const TutorialData& tutorial) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    // Without save data nothing is held back. Nor is a lesson that doesn't count, even when
    // today's share is used up.
    return seen && !seen->HasLessonLeftToday() && CountsToday(tutorial);
}

/// Whoever comes back from a fight wants to go on. Lessons that have one occasion only don't wait.
bool TutorialManager::WaitsForNextFight(TutorialStartCondType startCondType, const String& startCondVar) const {
    using enum TutorialStartCondType;
    // Set by Begin when a lesson starts on the adventure page and cleared when a battle begins.
    // Between the two, lessons for entering that page or for its popups are held back.
    if (!taughtOnRoad) return false;
    // Compares the beginning only, since OnBeforeStartupView also asks with "AdventureView.Back".
    if (startCondType == OnEnterView) return startCondVar.View().starts_with(NameOf(ViewType::AdventureView));
    return (startCondType == OnShowPopup || startCondType == OnClosePopup) &&
           ViewLoader::Instance().CurrentViewType() == ViewType::AdventureView;
}

/// Runes are Orrela's, and neither glass nor pets lie on Rivetta's anvil.
static bool IsAwayFromAnvil(const ForgeViewParam& visit) {
    constexpr std::string_view OfOthers[] = {"Rune", "ElStone", "Pet"};
    return std::ranges::any_of(OfOthers, [&](std::string_view thing) { return visit.startupMode.View().starts_with(thing); });
}

/// Whoever comes back to a page is on his way out; whoever has come for a certain hero, or brings something new to put on, does that first;
/// whoever comes to his camp for another evening hears where the story stands. The lesson waits for the next visit.
bool TutorialManager::IsAtSomething(const ViewBase& view) {
    // Keeps the new depth before any return, so the next view compares with the right one. After a
    // stack of 3, a stack of 2 means that the player has come back.
    const size_t before = std::exchange(depth, ViewLoader::Instance().ViewStack().size());
    if (view.ViewType() == ViewType::CampView)
        return EnterMainViewsUtil::IsFirstArrival() && Team().IsClearedTutorial(int32_t(TutorialId::Tutorial_CampEnter));
    const auto* heroes = ViewLoader::Instance().GetViewParam<HeroViewParam>(view.ViewType());
    const ItemContext anything;
    // A race of -1 says that the page was opened for no hero in particular.
    const bool isForOneHero = heroes && heroes->startupActorRaceType != -1;
    const auto* forge = ViewLoader::Instance().GetViewParam<ForgeViewParam>(view.ViewType());
    return depth < before || isForOneHero || (forge && IsAwayFromAnvil(*forge)) ||
           (heroes && heroes->startupMode == "Equip" && NotifierManager::Check({NotifierType::EquipNew}, &anything) > 0);
}

// ---- beginning ----

TutorialData* TutorialManager::GetStartableTutorial(TutorialStartCondType startCondType, const String& startCondVar) const {
    for (const auto& tutorial : _tutorials)
        if (!WaitsForTomorrow(*tutorial) && tutorial->CanStart(Team(), startCondType, startCondVar)) return tutorial.get();
    return nullptr;
}

bool TutorialManager::TryStart(TutorialStartCondType startCondType, const String& startCondVar) {
    // Tested before a lesson is looked for, because asking conditions can have effects, such as
    // using up the told defeat.
    if (*_suppressStartTutorial || _curTutorial || WaitsForNextFight(startCondType, startCondVar)) return false;
    TutorialData* chosen = GetStartableTutorial(startCondType, startCondVar);
    if (!chosen || !Begin(*chosen)) return false;
    // The share of today is taken only once the lesson has really begun.
    if (TeamSaveData* seen = Session::Instance().TeamSaveData(); seen && CountsToday(*chosen)) seen->TakeLessonOfToday();
    return true;
}

bool TutorialManager::Begin(TutorialData& tutorial) {
    if (_curTutorial) return false;
    // Before anything steps the lesson: this makes its nodes new and chooses between action and
    // inPassing.
    tutorial.Rearm();
    _curTutorial = &tutorial;
    // The first lessons lead from one to the next, into the first fight.
    if (ViewLoader::Instance().CurrentViewType() == ViewType::AdventureView)
        taughtOnRoad = Team().IsClearedTutorial(int32_t(TutorialId::Guide_OpenWorld_StageEntry));
    // From here on an InputRelease that was opened in an earlier lesson no longer counts.
    ++run;
    SettleInput();
    // A repetitive lesson isn't reported as cleared, so CanStart lets it begin again.
    if (tutorial.repetitive) return true;
    const int32_t id = int32_t(tutorial.id);
    // Reported at the beginning, not at the end: a lesson that is cut off doesn't come again, and
    // TryRecoveryTutorialRewards makes up for rewards it still owed. The team's own list follows
    // with the answer.
    AskServer<GameRequest::CompleteTutorial>({id}, [id](const auto&) {
        if (List<int32_t>& done = Team().tutorials; !done.Contains(id)) done.push_back(id);
    });
    return true;
}

bool TutorialManager::TryStartDelayed(TutorialStartCondType startCondType, const String& startCondVar, int32_t delayFrames,
                                      int64_t delayMillis) {
    if (*_suppressStartTutorial || WaitsForNextFight(startCondType, startCondVar)) return false;
    bool* defeat = Tutorials::defeatToExplain ? Tutorials::defeatToExplain() : nullptr;
    const bool isDefeated = defeat && *defeat;
    // Looks ahead, so that nothing is scheduled for no reason. StartLater asks again through
    // TryStart, and that second answer decides which lesson begins.
    _delayedTutorial = GetStartableTutorial(startCondType, startCondVar);
    if (defeat) *defeat = isDefeated;  // asking has used it up, and it is asked again when the lesson begins
    if (!_delayedTutorial) return false;
    // The routine is started on this object and outlasts the call; StartLater takes its text by
    // value for that reason.
    GetWorld().Start(Object(), StartLater(startCondType, startCondVar, delayFrames, delayMillis));
    return true;
}

Routine TutorialManager::StartLater(TutorialStartCondType startCondType, String startCondVar, int32_t delayFrames, int64_t delayMillis) {
    const int64_t start = TimeUtil::GetCurrentClientTick();
    co_await NextFrame();
    for (int32_t frames = 1;; ++frames) {
        co_await NextFrame();
        // Both limits must be reached. With 1 frame and 0 milliseconds the loop ends after its
        // first wait, so the lesson begins two frames after the start.
        if (frames >= delayFrames && TimeUtil::GetCurrentClientTick() - start >= delayMillis) break;
    }
    // Whoever has set _delayedTutorial to null in the meantime, such as a change of view, has
    // called the start off.
    if (std::exchange(_delayedTutorial, nullptr)) TryStart(startCondType, startCondVar);
}

void TutorialManager::OnBeforeStartupView(const ViewBase& view) {
    _delayedTutorial = nullptr;
    // Asked for each view, even where the answer isn't used, because it also records the depth of
    // the stack for the next time.
    const bool isAtSomething = IsAtSomething(view);
    if (view.ViewType() == ViewType::BattleView) {
        taughtOnRoad = false;
        // A listener means that a step is waiting for an event, and such a lesson goes on into the
        // fight.
        if (eventListener.IsEmpty()) ClearCurTutorialAndDelayedTutorial();  // nobody is taught in a fight what was begun elsewhere
    }
    if (view.ViewType() == ViewType::LoginView) {  // the next sign-in has lessons of its own
        ClearCurTutorialAndDelayedTutorial();
        Object().Destroy();
    } else if (view.ViewType() == ViewType::AdventureView) {
        // Whoever sets out wants to get to his lamp. What can wait comes when he is back from it: "AdventureView.Back".
        const String name = NameOf(view.ViewType());
        // The plain occasion comes first. The one for coming back is tried only if that has
        // scheduled nothing.
        if (!TryStartDelayed(TutorialStartCondType::OnEnterView, name, 1, 0) && isAtSomething)
            TryStartDelayed(TutorialStartCondType::OnEnterView, name + ".Back", 1, 0);
    } else if (!isAtSomething) {
        TryStart(TutorialStartCondType::OnEnterView, NameOf(view.ViewType()));
    }
}
void TutorialManager::OnAfterStartupView(const ViewBase& view) {
    SetEnabled(true);
    // Told after the new view has started, so a step that waited for it can go on in the same
    // call.
    InvokeEvent(ReqEventType::EnterView, NameOf(view.ViewType()));
}

/// A quest that pays begins its lesson when what it paid has been seen.
void TutorialManager::OnQuestEvent(AdventureEventType eventType, int32_t questId) {
    if (eventType != AdventureEventType::OnCompleteQuest) return;
    const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestById(questId);
    if (!quest) return;
    const String name = quest->Data().name;
    const auto start = [this, name] { TryStart(TutorialStartCondType::OnCompleteQuest, name); };
    // No reward to be shown, so there is no popup to wait for and the lesson can start at once.
    if (!RowOf::Achievement(quest->Data().rewardAchievementId)) return start();
    // The handler has to remove itself, but its subscription is known only after Add has returned.
    // The shared pointer lets it read the value that is filled in afterwards.
    const auto waiting = std::make_shared<Subscription>();
    *waiting = UIPopupBase::onClosePopup().Add(this, [start, waiting](UIPopupBase&) {
        // Comes off at the first popup that closes, whichever it is, so later ones don't start the
        // lesson again.
        UIPopupBase::onClosePopup().Remove(*waiting);
        start();
    });
}

// ---- running ----

void TutorialManager::InvokeEvent(ReqEventType eventType, const String& eventVar) {
    // Without listeners no step is waiting. Otherwise the lesson is updated straight away, so a
    // step that got its event finishes now and not at the next update.
    if (eventListener.IsEmpty()) return;
    eventListener(eventType, eventVar);
    UpdateCurTutorialInternal();
}

/// The story, whoever joins, a new level and what has opened have a moment of their own: they would hide what a lesson points at, and the
/// lesson would keep them from being closed. So would all else that lies over it.
bool TutorialManager::HasToWait() {
    if (SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing()) return true;
    UIPopupBase* popup = UIPopupBase::GetLastPopup();
    // For these the lesson waits at once, without the delay that other popups get below.
    // GetLastPopup may return null, which dynamic_cast passes through.
    if (dynamic_cast<UIActorRewardPopup*>(popup) || dynamic_cast<UIUnlockPopup*>(popup) || dynamic_cast<UITeamLevelUpPopup*>(popup) ||
        dynamic_cast<UIUnifiedEventPopup*>(popup))  // whoever played at a stall comes back to it
        return true;
    constexpr double Slides = 0.6, Patience = 6;  // seconds
    const UIGuide* guide = UIGuideManager::CurGuide();
    const double now = GetWorld().Clock().unscaledTime;
    const bool isBusy = ViewLoader::Instance().IsLoading() || GameClient::Instance().HasAnyRequest();  // nobody can touch anything
    // Moves the start forward as long as the guide can be reached or there is a reason why nothing
    // can be touched, so now - coveredSince is how long the guide has been covered without a
    // break.
    if (!guide || guide->IsTelling() || isBusy || !guide->IsCovered()) coveredSince = now;
    // Covered from second 10 on, the lesson goes on until 10.6, which lets a sliding popup pass,
    // and then waits. Under a popup it waits as long as that stays. Without one, the guide is
    // given up after second 16.
    if (popup || now - coveredSince <= Patience) return now - coveredSince > Slides;
    LogWarning("a lesson points at " + guide->Target()->Name() + ", which nobody can touch");
    coveredSince = now;
    UIGuideManager::DestroyCurGuide();  // and its step ends
    return false;
}
void TutorialManager::GiveWay() {
    const bool waits = _curTutorial && HasToWait();
    if (waits && !_isPaused) {
        // Marks the pause as made here. One made for another reason, such as the question about
        // trying again, leaves the mark unset and isn't ended below.
        givesWay = true;
        PauseCurTutorial();
    } else if (!waits && std::exchange(givesWay, false)) {
        ResumeCurTutorial();
    }
}

void TutorialManager::UpdateCurTutorialInternal() {
    GiveWay();
    if (!_curTutorial || _isPaused) return;
    stepsAgain = true;
    // A step can get back here from inside its own Update, for instance by opening a popup that
    // InvokeEvent reports. The inner call leaves stepsAgain set and returns, and the loop below
    // makes another round, so Update never runs inside itself.
    if (isStepping) return;  // a step has told of itself: the next one follows it
    isStepping = true;
    while (std::exchange(stepsAgain, false) && _curTutorial && !_isPaused) {
        const uint32_t now = run;
        Tutorial::Action& steps = _curTutorial->Steps();
        // A step that throws ends the lesson, just as success or failure of the whole tree does.
        const bool goesOn = Guarded("lesson", [&] { steps.Update(); }) && steps.Status() == Tutorial::ActionStatus::Running;
        // The number of the run tells whether the step itself has ended this lesson, and perhaps
        // begun another. That one must not be cleared along with it.
        if (!goesOn && now == run) ClearCurTutorialAndDelayedTutorial();
    }
    isStepping = false;
}

void TutorialManager::EndAll() {
    if (HasInstance()) Instance().ClearCurTutorialAndDelayedTutorial();
}
void TutorialManager::ClearCurTutorialAndDelayedTutorial() {
    // Dropped even when no lesson runs, so this also calls off one that is about to begin.
    _delayedTutorial = nullptr;
    if (!_curTutorial) return;
    // Has to come while _curTutorial is still set, since resuming does nothing without it. It
    // makes up for an onPause and leaves _isPaused false for the next lesson.
    ResumeCurTutorial();
    _curTutorial = nullptr;
    // Together with the zero below: releases still open belong to the old number, so closing them
    // later won't take the count below zero.
    ++run;
    releases = 0;
    SettleInput();
    // Steps that were cut off while waiting would otherwise stay subscribed, and
    // OnBeforeStartupView would take them for a lesson in progress.
    eventListener.Clear();
    UIGuideManager::DestroyCurGuide();
    if (UITutorialDialog::HasInstance()) UITutorialDialog::Instance()->End();
}

void TutorialManager::PauseCurTutorial() {
    // A second pause does nothing, so onPause and onResume alternate. One resume is enough,
    // however many have asked for the pause.
    if (!_curTutorial || std::exchange(_isPaused, true)) return;
    onPause();
    SettleInput();
}
void TutorialManager::ResumeCurTutorial() {
    if (!_curTutorial || !std::exchange(_isPaused, false)) return;
    SettleInput();
    onResume();
}

/// The lesson's own block, less what is released: nothing of it is left after the lesson, nor while it pauses.
void TutorialManager::SettleInput() {
    // Works out how many blocks there should be and moves blocks there step by step, so calling it
    // again changes nothing. A running lesson wants 1, with one release open 0, and while it
    // pauses or after it 0.
    const int32_t wanted = _curTutorial && !_isPaused ? 1 - releases : 0;
    for (; blocks < wanted; ++blocks) UIBlockerManager::Block();
    for (; blocks > wanted; --blocks) UIBlockerManager::Unblock();
}

void InputRelease::Open() {
    if (!TutorialManager::HasInstance()) return;
    TutorialManager& manager = TutorialManager::Instance();
    // Opening twice in the same lesson counts once. One left open from an earlier lesson has
    // another number and may open anew.
    if (!manager.CurTutorial() || run == manager.run) return;
    run = manager.run;
    ++manager.releases;
    manager.SettleInput();
}
void InputRelease::Close() {
    const uint32_t opened = std::exchange(run, 0);
    // 0 means that it wasn't open. If the lesson has changed since, its releases were already set
    // to zero, and counting down would take away from the next lesson.
    if (!opened || !TutorialManager::HasInstance() || TutorialManager::Instance().run != opened) return;
    --TutorialManager::Instance().releases;
    TutorialManager::Instance().SettleInput();
}

// ---- what lessons give ----

void TutorialManager::SkipCurTutorial() {
    if (!_curTutorial || !_curTutorial->skippable) return UIAlert::Refuse("code.tutorialmanager.2");
    // Gathered while the lesson is still there; clearing sets _curTutorial to null.
    List<int32_t> rewards = Empty, small = Empty;
    List<String> refreshed = Empty;
    _curTutorial->ForEachAction([&](Tutorial::Action& action) {
        if (const auto* reward = dynamic_cast<const Tutorial::Reward*>(&action)) {
            rewards.push_back(reward->rewardAchievementId);
            if (reward->IsToldInALine()) small.push_back(reward->rewardAchievementId);
        }
        if (const auto* refresh = dynamic_cast<const Tutorial::Refresh*>(&action)) refreshed.push_back(refresh->target);
        // False keeps the search going through the whole tree, so steps already done are found as
        // well. TakeRewards leaves out what the team has received.
        return false;
    });
    // Ends the lesson before anything is handed out, so neither its block nor its guide lies over
    // the rewards.
    ClearCurTutorialAndDelayedTutorial();
    Tutorial::ShowOwnTabs();
    GetWorld().Start(Object(), TakeRewards(rewards, small, refreshed, false));
}

// Takes the rewards one after the other and waits for each answer. The lists come by value,
// because the routine outlives the locals of whoever starts it.
Routine TutorialManager::TakeRewards(List<int32_t> achievementIds, List<int32_t> small, List<String> refreshTargets, bool goesOn) {
    for (const int32_t id : achievementIds) {
        if (Team().IsCompletedAchievement(id)) continue;
        const bool isSmall = small.Contains(id);
        // One line of reward at a time: the next waits until the last has gone.
        if (isSmall) co_await Until([] { return !UIRewardAlert::IsShowing(); });
        // Shared between the routine and the callback, and empty until the answer is there. So
        // "not yet" differs from a refusal.
        const auto answer = std::make_shared<std::optional<bool>>();
        CompleteAchievementSequence::RunById(id, [answer](bool done) { *answer = done; },
                                             {.showsRewards = !isSmall, .reason = Localizer::LT("ui.reward.kept")});
        co_await Until([answer] { return answer->has_value(); });
        // After skipping, a refusal ends the routine, refreshes included. When old rewards are
        // made up for, goesOn is true and the next one gets its turn.
        if (!**answer && !goesOn) co_return;
    }
    for (const String& target : refreshTargets) {
        Tutorial::Refresh::RefreshTarget(target);
        // One target per frame, so the work isn't done all at once.
        co_await NextFrame();
    }
}

bool TutorialManager::TryRecoveryTutorialRewards(TeamSchema& team) {
    List<int32_t> owed = Empty;
    // A lesson is entered here when it begins, so one that was cut off is in the list while its
    // rewards may still be missing. Ids without a lesson are passed over.
    for (const int32_t id : team.tutorials)
        if (const TutorialData* tutorial = FindTutorialData(id))
            tutorial->ForEachAction([&](Tutorial::Action& action) {
                const auto* reward = dynamic_cast<const Tutorial::Reward*>(&action);
                if (!reward || team.IsCompletedAchievement(reward->rewardAchievementId)) return false;
                const int32_t id = reward->rewardAchievementId;
                // Two lessons may name the same reward; it is asked for once.
                if (!owed.Contains(id) && !recovered.Contains(id)) owed.push_back(id);  // what was refused before is refused again
                return false;
            });
    if (owed.empty()) return false;
    // Whoever leaves before Kew has finished hears him again at the next place.
    const auto take = [this, owed] {
        // Noted before the server is asked, so a refused reward isn't asked for again as long as
        // this manager lives.
        recovered.insert(recovered.end(), owed.begin(), owed.end());
        GetWorld().Start(Object(), TakeRewards(owed, {}, {}, true));
    };
    SpeechParam speech;
    speech.race = RozoAndPetUtil::RozoRaceType;
    speech.costume = RozoAndPetUtil::RozoCostumeType();
    speech.localKey = "code.tutorialmanager.1";
    speech.waitForInput = true;
    // If the speech can't be shown its callback won't come, so the rewards are taken right away.
    if (!SpeechManager::Instance().Show(speech, [take](Speech&) { take(); })) take();
    return true;
}

// ---- where lessons join the game ----

namespace {

// Signing in creates the manager and sets it up. On the way back to the login page it destroys
// itself, so the next sign-in gets a new one.
const PlayService service(PlayService::Tutorials, [](const Ptr<TeamSchema>&, const LoginContext&) { TutorialManager::Instance().Init(); });

/// `lessons`: from now on the script is taught like anybody else.
const DriverStep lessons("lessons", [](const std::vector<std::string>&) {
    TutorialManager::SetSuppressStartTutorial(false);
    return true;
});

// Fills the hooks through which other parts reach the lessons. Those that ask or end something
// test HasInstance first, so a mere question doesn't create a manager.
const Fills joins([] {
    Tutorials::hasRunningOrDelayed = [] {
        return TutorialManager::HasInstance() && TutorialManager::Instance().HasRunningOrDelayedTutorial();
    };
    NetworkService::yardLost = [] { TutorialManager::EndAll(); };
    Tutorials::tryRecoverRewards = [](TeamSchema& team) {
        return TutorialManager::HasInstance() && TutorialManager::Instance().TryRecoveryTutorialRewards(team);
    };
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::Tutorial, [] {
        // False leaves the back key to others. While a lesson runs or is about to begin the key is
        // used up here: it moves an open dialog on and otherwise does nothing, so nobody leaves
        // the page in the middle of a lesson.
        if (!Tutorials::HasRunningOrDelayedTutorial()) return false;
        if (UITutorialDialog::HasInstance() && UITutorialDialog::Instance()->IsShowing()) UITutorialDialog::Instance()->Next();
        return true;
    });
});

}  // namespace
}  // namespace game
