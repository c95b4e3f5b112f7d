/*
 * Leads a stall's game from the entry to the result. OnStartup prepares it and starts Run, which
 * passes through the guide and "ready, go" before the mode starts; from then on OnUpdate feeds it
 * time until Finish starts End. End turns time that is left into points and calls Tell, and the
 * server's answer comes back through OnAnswer, which starts Result. The flags _isOver,
 * _standByResultRequest and _isExitGame each let their step happen once, because the end of the
 * play and the way out can overlap.
 */
#include "screens/minigame/MiniGameView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/modes/MiniGameDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/effect/UIEffectSequence.h"
#include "core/Reply.h"
#include "core/TimeController.h"
#include "core/TimeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/app/Application.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UITween.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/minigame/UIMiniGameTimeAttackProgress.h"
#include "screens/progress/UIAchievementAlert.h"
#include "showcase/UIEffectSpawner.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINumberCounter.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(MiniGameView, switcherByState, switcherGameOverState, slidesByEntryState, slidesByPlayingState, slidesByResultState, slideGuide,
        objSubGuides, tweenGuideNext, rootTimeAttackProgress, rootVictoryEffect, rootDefeatEffect, objNewRank, victoryEffectPrefabPath,
        defeatEffectPrefabPath, labelCurScore, numberCounter, effectSpawner, switcherIsGameClear, labelResultName, labelResultSpeech,
        labelRankByResult, labelHighestScoreByResult, labelCurScoreByResult, labelMaxComboByResult, switcherCanPlayAgain)
MAY_LACK(MiniGameView, switcherGameOverState, objSubGuides, numberCounter, labelMaxComboByResult)
METHODS(MiniGameView, ExitGame, PlayAgain)

namespace {

void SetActive(const Ref<GameObject>& object, bool on) { Show(object, on); }

}  // namespace

void MiniGameView::ResetPrivateVariables() {
    _mode = nullptr;
    _isOver = _isWon = _standByResultRequest = _isRefused = _isExitGame = _isAway = false;
    _costsTry = 0;
}

void MiniGameView::Slide(const List<Ref<UISlide>>& slides, bool in) {
    for (const Ref<UISlide>& slide : slides)
        if (slide) slide->BeginSlide(in);
}
void MiniGameView::Block(bool on) { on ? UIBlockerManager::HoldFor(*this) : UIBlockerManager::ReleaseFor(*this); }

void MiniGameView::Splash(std::string_view key, const Ref<GameObject>& place) {
    GameObject* effect = effectSpawner && place ? effectSpawner->Spawn(key, *place) : nullptr;
    // Without a spawner, a place or an effect for the key, the splash is left out and the game
    // goes on.
    if (!effect) return;
    constexpr float Lasts = 2;
    // Moved from the place to the spawner, so that it no longer depends on an object that may move
    // on or go away.
    effect->SetParent(&effectSpawner->Object());
    GetWorld().GetTweens().After(effect, Lasts, [effect = Ref<GameObject>(effect)] { effect->Destroy(); }, TweenClock::Unscaled);
}

void MiniGameView::RefreshScore() {
    if (!_isOver) Write(labelCurScore, FormatValue(Score()).Text("#,##0"));
}

// ---- the way to the play ----

void MiniGameView::OnStartup() {
    UIAchievementAlert::Suppress(*this);  // nothing slides over what he has to hit in time
    // Removing first leaves one listener, however often the view starts.
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::Background) _isAway = true;
        if (event.kind == InputEvent::Kind::Foreground) _isAway = false;
    });
    Switch(switcherByState, "Entry");
    Switch(switcherGameOverState, "");
    SetActive(objNewRank, false);
    // Whoever plays once more begins among what the last play has left.
    for (const auto* slides : {&slidesByEntryState, &slidesByPlayingState, &slidesByResultState})
        for (const Ref<UISlide>& slide : *slides)
            if (slide) slide->BeginSlideForce(false);
    // Without rules _mode stays null: OnUpdate then passes no time, and CheckWhenBack lets the
    // player out at once.
    if (!Prepare()) return;
    _mode = NewMode();
    // Init has to come before the gauge, since it reads the duration. A game whose duration is 0
    // gets no gauge.
    _mode->Init();
    if (rootTimeAttackProgress && _mode->TimeAttackDuration() > 0)
        _timeAttackProgress = UIMiniGameTimeAttackProgress::Show(*rootTimeAttackProgress, _mode->TimeAttackDuration());
    RefreshScore();
    GetWorld().Start(*this, Run());
}

Routine MiniGameView::Enter() { co_return; }
Routine MiniGameView::Open() { co_return; }

Routine MiniGameView::Run() {
    constexpr float Moves = 0.5f;
    // Input is held from here until the play begins, except while Guide waits for a press.
    Block(true);
    co_await Enter();
    co_await Guide();
    Block(true);
    Slide(slidesByEntryState, false);
    co_await UnscaledSeconds(Moves);
    Switch(switcherByState, "Playing");
    Slide(slidesByPlayingState, true);
    co_await Open();
    co_await UnscaledSeconds(Moves);
    const Done ready;
    // The sequence gets the same Done that is awaited next, so the mode can't start before it has
    // reported its end.
    UIEffectSequence::PlayReadyGo(Object(), ready);
    co_await ready;
    Block(false);
    // OnUpdate passes no time before this. Begin comes second, so that a game finds its mode
    // already running.
    _mode->Start();
    Begin();
}

// Runs before Guide makes the pointers visible, so they don't jump in sight. With no touch to
// suggest, they stay where they are.
void MiniGameView::ShowGuide() {
    const GameObject* asked = NextTouch();
    for (const Ref<GameObject>& pointer : objSubGuides)
        if (pointer && asked) pointer->SetPosition(asked->Position());
}

Routine MiniGameView::Guide() {
    constexpr float UntilPointers = 1, UntilNext = 1;
    Slide(slidesByEntryState, true);
    if (slideGuide) slideGuide->BeginSlide(true);
    ShowGuide();
    co_await UnscaledSeconds(UntilPointers);
    for (const Ref<GameObject>& pointer : objSubGuides) SetActive(pointer, true);
    co_await UnscaledSeconds(UntilNext);
    if (tweenGuideNext) {
        tweenGuideNext->Object().SetActive(true);
        tweenGuideNext->PlayForward();
    }
    // Only now can a press get through; Run holds input again as soon as the guide is done.
    Block(false);

    // Any press goes on, but not one on a question that lies over the guide, nor on the way out where that is open.
    const bool canLeave = CourseOf().asksBeforeStart;
    co_await Until([canLeave, &ui = GetWorld().Service<UISystem>()] {
        const auto leaves = [](const UITouch& touch) { return touch.down && touch.pressed && touch.pressed->Object().Get<UIButton>(); };
        return ui.WentDownThisFrame() && !UIPopupBase::GetLastPopup() && !(canLeave && std::ranges::any_of(ui.Touches(), leaves));
    });

    UISoundTable::PlaySound(UISoundType::ClickDetail);
    for (const Ref<GameObject>& pointer : objSubGuides) SetActive(pointer, false);
    if (tweenGuideNext) tweenGuideNext->Object().SetActive(false);
    if (slideGuide) slideGuide->BeginSlide(false);
}

// ---- the play and its end ----

void MiniGameView::OnUpdate() {
    ViewBase::OnUpdate();
    // _isOver is asked as well, because a game with endsWithAnswer keeps its mode running until
    // the answer is there.
    if (!_mode || !_mode->IsRunning() || _isOver) return;
    // Whoever has put the game away finds it as the back key leaves it: nothing runs, and he is asked.
    if (_isAway && UIPopupBase::Popups().empty()) return CheckWhenBack([](bool) {});
    const float seconds = GetWorld().Clock().delta;
    _mode->Update(seconds);
    if (_timeAttackProgress) _timeAttackProgress->SetProgress(_mode->Progress(), _mode->TimeAttackDuration());
    Play(seconds);
    // Play may have called Finish in this very frame, and that outcome stands even if the time has
    // run out with it. A duration of 0 means no limit, so such a game doesn't end here.
    if (!_isOver && _mode->TimeAttackDuration() > 0 && _mode->RemainTime() <= 0) Finish(CourseOf().endsByTime);
}

void MiniGameView::Finish(bool isWon) {
    if (_isOver) return;
    // Has to come before _isOver is set, as RefreshScore writes nothing afterwards. End counts up
    // from the score shown here.
    RefreshScore();
    _isOver = true;
    _isWon = isWon;
    Halt();
    // With endsWithAnswer, OnAnswer ends the mode instead, and until then CheckWhenBack still asks
    // before it lets anyone go.
    if (!CourseOf().endsWithAnswer) _mode->End();
    GetWorld().Start(*this, End(isWon));
}

Routine MiniGameView::End(bool isWon) {
    const Course course = CourseOf();
    // Time becomes points only after a win. A defeat, a win by time and a game without a limit all
    // have 0 here and take the other branch.
    const float left = isWon ? _mode->RemainTime() : 0;
    if (left > 0) {
        constexpr float Breath = 1, UntilResult = 0.7f;
        Switch(switcherGameOverState, "TimeBonus");
        UISoundTable::PlaySound(UISoundType::MiniGame_CookingRecipe_TimeBonus);
        // Read before AddTimeScore raises the score, because the counter needs both ends.
        const int32_t before = Score();
        AddTimeScore(left);  // who leaves now has it, too
        co_await UnscaledSeconds(Breath);
        // More time takes longer to count, up to a cap. With the defaults of 1 and 1, 0.4 seconds
        // left are counted in 0.4 seconds, and 12 seconds left in 1.
        const float lasts = std::min(course.bonusLasts, course.bonusPerSecond * left);
        if (numberCounter) {
            numberCounter->sequences = {{.start = before, .end = Score(), .max = -1, .format = "{0:#,##0}", .duration = lasts}};
            numberCounter->Reset();
            numberCounter->Play();
        }
        // The gauge fills up in the same time as the counter runs. It takes the duration as a
        // copy, so the tween doesn't need _mode, which OnCleanup drops.
        if (_timeAttackProgress)
            GetWorld().GetTweens().Run(
                _timeAttackProgress.Get(), _mode->Progress(), 1, {.seconds = lasts, .clock = TweenClock::Unscaled},
                [gauge = _timeAttackProgress, whole = _mode->TimeAttackDuration()](float share) { gauge->SetProgress(share, whole); });
        co_await UnscaledSeconds(lasts + UntilResult);
    } else {
        // Only a clock that has run out is announced; a play lost with time to spare goes on
        // without a sign.
        if (_mode->TimeAttackDuration() > 0 && _mode->RemainTime() <= 0) {
            Switch(switcherGameOverState, "TimeOver");
            UISoundTable::PlaySound(UISoundType::MiniGame_CookingRecipe_TimeOver);
        }
        co_await UnscaledSeconds(course.timeOverLasts);
    }
    Tell();
}

void MiniGameView::NoteGoingOn(int32_t game) {
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetStallsGameGoingOn(game);
}

void MiniGameView::Tell() {
    // End and Leave both come here. The first one sends the score, and the other finds the flag
    // set.
    if (std::exchange(_standByResultRequest, true)) return;
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    // Kept before the note is cleared, so that SendEnd can put it back if the server refuses with
    // SpecifiedError.
    _costsTry = saved ? saved->StallsGameGoingOn() : 0;
    NoteGoingOn(0);
    TellServer();
}

void MiniGameView::OnAnswer(int32_t bestScore, int32_t oldRank, int32_t newRank) {
    // An answer that arrives on the way out must not start the result.
    if (_isExitGame) return;
    // Finish has left the mode running in games with endsWithAnswer; for the others this is
    // already done.
    if (!_mode->IsEnded) _mode->End();
    const auto write = [](const Ref<UILabel>& label, const String& text) { Write(label, text); };
    write(labelResultName, MiniGameUtil::GetMiniGameTitle(Param()->miniGameType));
    write(labelRankByResult,
          newRank < 1 ? Localizer::LT("code.mobdivisionview.2") : Localizer::LTFormat("code.mobdivisionview.3", newRank));
    write(labelHighestScoreByResult, FormatValue(bestScore).Text("#,##0"));
    write(labelCurScoreByResult, FormatValue(Score()).Text("#,##0"));
    // The smaller number is the better rank: from 12 to 9 is new, from 9 to 9 isn't. A newRank of
    // 0, as a play with the seed 0 gets, isn't either.
    GetWorld().Start(*this, Result(newRank >= 1 && newRank < oldRank));
}

Routine MiniGameView::Result(bool isNewRank) {
    constexpr float Moves = 0.5f, UntilEffect = 0.3f;
    Clear();
    Slide(slidesByPlayingState, false);
    co_await UnscaledSeconds(Moves);
    Switch(switcherGameOverState, "");
    Switch(switcherByState, "Result");
    Switch(switcherIsGameClear, _isWon);
    // The unused argument lets one lambda serve both the direct call and the Told event.
    const auto lookAgain = [this](uint32_t = 0) { Switch(switcherCanPlayAgain, CanPlayAgain()); };
    lookAgain();
    AccountChanges::Instance().Told.RemoveAllOf(this);
    AccountChanges::Instance().Told.Add(this, lookAgain);  // midnight brings new tries
    SetActive(objNewRank, isNewRank);
    ShowResult(_isWon);
    co_await UnscaledSeconds(UntilEffect);
    UISoundTable::PlaySound(_isWon ? UISoundType::Victory : UISoundType::Defeat);
    if (const Ref<GameObject>& root = _isWon ? rootVictoryEffect : rootDefeatEffect)
        UIEffectUtil::AttachEffect(_isWon ? victoryEffectPrefabPath : defeatEffectPrefabPath, *root, root->Layer());
    auto sound = UISoundType::MiniGame_MobDivision_Slide_1;
    for (const Ref<UISlide>& slide : slidesByResultState) {
        if (!slide) continue;
        // The exchange gives out the first sound once and the second from then on. Empty entries
        // are skipped before it, so they don't use up the first.
        UISoundTable::PlaySound(std::exchange(sound, UISoundType::MiniGame_MobDivision_Slide_2));
        slide->BeginSlide(true);
        co_await UnscaledSeconds(Moves);
    }
}

// ---- home ----

void MiniGameView::ExitGame() { ViewLoader::Instance().BackToPrev(); }

bool MiniGameView::CanPlayAgain() const {
    const int32_t type = int32_t(Param()->miniGameType);
    const int64_t now = Now();
    const MiniGameData* game = MiniGameDeals::FindData(type);
    MiniGameSchema& own = MiniGameDeals::RecordOf(Team(), type);
    // Has to come before ToStart, which would otherwise judge by a record not yet brought up to
    // the present. So this question can change the record, although the method is const.
    own.ResetByTime(now);
    return game && MiniGameDeals::ToStart(*game, Team(), own, now) == MiniGameDeals::Obstacle::None;
}
void MiniGameView::PlayAgain() {
    // Asked again at the press, because the button may show an older state and StartMiniGame
    // itself doesn't check the tries.
    if (CanPlayAgain()) MiniGameUtil::StartMiniGame(Param()->miniGameType);
}

void MiniGameView::CheckWhenBack(Func<void(bool)> callback) {
    if (!_mode) return callback(true);  // there is nothing to play
    // Refused without a question: either the leaving is already under way, or the game hasn't
    // begun and gives no way out before it does.
    if (_isExitGame || (!CourseOf().asksBeforeStart && !_mode->IsStarted)) return callback(false);
    // The way back leads past whatever lies between: not this step, but one of its own.
    const auto leave = [self = Ref<MiniGameView>(this), callback] {
        // The callback gets its answer first. The view is held by a Ref and checked after it, as
        // it may be gone by the time the question is answered.
        callback(false);
        if (self) self->Leave();
    };
    // An ended play has nothing left to lose. After a refusal no answer will come to end the mode,
    // so asking would go on for good.
    if (_mode->IsEnded || _isRefused) return leave();
    const int32_t type = int32_t(Param()->miniGameType);
    const MiniGameData* game = MiniGameDeals::FindData(type);
    const bool isFree = game && MiniGameDeals::TriesLeft(*game, MiniGameDeals::RecordOf(Team(), type)) < 0;
    const auto hold = [self = Ref<MiniGameView>(this)](bool on) {
        if (self) TimeController::Instance().SetTimeScaleFor(*self, TimeLayerType::System, on ? 0.0f : 1.0f);
    };
    hold(true);  // nobody loses while he thinks about it
    // The first text is for a play that is over but not yet answered, the second for a game
    // without a limit, the third for one that costs a try.
    const char* question = _isOver ? "ui.stalls.leaveend" : isFree ? "ui.stalls.leave" : "code.mobdivisionview.1";
    UIMessagePopup::Show(Empty, Localizer::LT(question), Empty, UIMessagePopup::OwnNo, [leave, hold, callback](UIPopupResult result) {
        // Let go on either answer and before leaving, so that the time doesn't stay at 0.
        hold(false);
        result == UIPopupResult::Yes ? leave() : callback(false);
    });
}

void MiniGameView::Leave() {
    // Set before Tell, because SendEnd answers a play with the seed 0 at once, and OnAnswer must
    // then already see that the player is leaving.
    if (std::exchange(_isExitGame, true)) return;
    // After the end the score is still sent, unless End has done so. During the play only the note
    // is cleared, so a try given up on purpose isn't reported at home as lost.
    _isOver ? Tell() : NoteGoingOn(0);  // what was played counts, seen to the end or not
    auto home = game::ViewType::NoView;
    ViewLoader& loader = ViewLoader::Instance();
    // True goes on to the view below, false stops, so the uppermost of the three is taken. With
    // camp, plaza and game on the stack, the way leads to the plaza.
    loader.TraverseStackFromTopToBottom([&home](game::ViewType type, const Ptr<ViewParam>&) {
        if (type != game::ViewType::CampView && type != game::ViewType::AdventureView && type != game::ViewType::PlazaView) return true;
        home = type;
        return false;
    });
    // With none of the three on the stack, a single step back has to do.
    home == game::ViewType::NoView ? loader.BackToPrev(Unasked()) : loader.BackTo(home, Unasked());
}

void MiniGameView::OnCleanup() {
    AccountChanges::Instance().Told.RemoveAllOf(this);
    UIAchievementAlert::Unsuppress(*this);
    Application::Instance()->SystemEvent.RemoveAllOf(this);
    // The view can close while Run still holds the input, and nobody else would let it go.
    Block(false);
    if (_timeAttackProgress) _timeAttackProgress->Object().Destroy();
    // Takes away the victory or defeat effect that Result has attached, so that a next play
    // doesn't begin with it.
    for (const Ref<GameObject>& root : {rootVictoryEffect, rootDefeatEffect})
        for (size_t i = 0; root && i < root->Children().size(); ++i) root->Children()[i]->Destroy();
    // Dropped here rather than with the view, since the destructor of a mode may have work to do:
    // that of MiniGameMode_MobDivision sets the speed back to 1.
    _mode = nullptr;
}

}  // namespace game
