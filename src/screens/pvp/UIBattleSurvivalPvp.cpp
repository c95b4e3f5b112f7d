/*
 * Keeps the survival battle's panel in step with the run. Init hooks handlers to the run's events;
 * some show their news at once, others only store a value, such as the score's new goal, the start
 * of the time-out or the callback that opens the next door, and OnUpdate works these off frame by
 * frame. A stored door passes through UpdateWait, which lets a short breath go by, stops time,
 * counts down and leaves the opening to EndWait. The exit popup cuts across that wait: both stop
 * time through StandStill, and _isLeaving holds the countdown while the popup is up. The panel
 * counts in unscaled seconds, since it has to move while the battle stands still.
 */
#include "screens/pvp/UIBattleSurvivalPvp.h"

#include <algorithm>
#include <cmath>

#include "account/modes/SurvivalPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/GameMode_SurvivalPvp.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UISurvivalPvpExitPopup, labelBreak, labelBattleExitCnt, switcherCanExit)
METHODS(UISurvivalPvpExitPopup, OnClickExitBtn, OnClickGameEndBtn)
MEMBERS(UIBattleSurvivalPvp, labelCurCycle, labelBattlePoint, labelGoldAmount, labelChestCnt, labelTimeoutCountdown, labelNextCycle,
        labelWaitForNextCycle, labelRemainedBattleExitCnt, labelBonusScore, waitNextCycleProgressBar, sprGoldFlash, sprChestFlash,
        notification, spawnAlarm, buffList, waitForNextCycleObj, rootGains, rootTimeout)
METHODS(UIBattleSurvivalPvp, OnClickStartBattleBtn, OnClickForceExitBtn)

namespace {

// Null when the battle is of another mode, so Init, OnUpdate and the popup callbacks test it
// before they go on. The smaller helpers count on that test having been made.
GameMode_SurvivalPvp* Mode() { return Stage::CurrentMode().As<GameMode_SurvivalPvp>(); }
const SurvivalPvpData& Rows() { return *StageRows().survivalPvpData; }
SurvivalPvpBattle* Run() { return Stage::Instance()->Battle()->As<SurvivalPvpBattle>(); }
// Held at zero, so a run with 4 exits against a limit of 3 shows 0 left and not -1.
int32_t BreaksLeft() { return std::max(0, Rows().maxBattleExitCnt - Run()->exitCnt); }

/// What a leader's company says of itself, after he has brought somebody down.
void Boast(IActor& leader, const String& words) {
    SpeechBalloonParam balloon;
    balloon.bgType = SpeechBalloonBgType::Battle;
    balloon.speaker = &leader;
    balloon.msg = TeamDescTool::GetLocalizedDesc(words);  // whoever never wrote any has some of the game's
    balloon.stayDuration = 2.5f;
    // The last argument decides how the words reach the label: as plain text, so nothing in them
    // is taken for markup.
    SpeechBalloonManager::Instance().Show(balloon, nullptr, [](UILabel& label, const String& text) { label.SetPlainText(text); });
}

}  // namespace

// ---- the way out ----

void UISurvivalPvpExitPopup::Show(int32_t remainedExitCnt, int32_t totalExitCnt, UIPopupCallback callback) {
    // The callback goes to the popup base, which hands it the result the popup closes with; the
    // fields below are set only if a popup really came up.
    auto* popup = UIPopupBase::Show<UISurvivalPvpExitPopup>("Ui/Popup/SurvivalPvpExitPopup", std::move(callback));
    if (!popup) return;
    popup->_remainedExitCnt = remainedExitCnt;
    Switch(popup->switcherCanExit, remainedExitCnt > 0);
    const Ptr<SurvivalPvpEntrySchema>& entry = Team().survivalPvpEntry;
    // The percentage one more break would cost: 100 points are run through the penalty formula
    // with the count raised by one, and what is missing afterwards is the share. If 90 come back,
    // the text says 10. Without an entry the break counts as the first.
    const int32_t share = 100 - StageRows().CalcScoreWithPenalty(100, entry ? entry->penaltyCnt + 1 : 1);
    Write(popup->labelBreak,
          Localizer::LTFormat("ui.survival.break", share, TimeFormatter::GetSpecifiedTimeString(SurvivalPvpDeals::WeekLeft(Now()), 1)));
    Write(popup->labelBattleExitCnt, Localizer::LTFormat("code.uisurvivalpvpexitpopup.1", remainedExitCnt, totalExitCnt));
}
void UISurvivalPvpExitPopup::OnClickExitBtn() {
    // With no break left the popup stays open after the refusal, so the player can still end the
    // run or close it.
    if (_remainedExitCnt > 0) CloseWithResult(TakesBreak);
    else UIAlert::Refuse("code.uisurvivalpvpexitpopup.2");
}

void UIBattleSurvivalPvp::OnClickForceExitBtn() {
    // A second click, or an ExitWanted event while the popup is up, ends here, so there is one
    // popup at a time.
    if (std::exchange(_isLeaving, true)) return;
    StandStill(true);
    UISurvivalPvpExitPopup::Show(BreaksLeft(), Rows().maxBattleExitCnt, [self = Ref<UIBattleSurvivalPvp>(this)](UIPopupResult result) {
        // The panel or the mode may be gone by the time the popup answers; then there is nothing
        // left to resume.
        if (!self || !Mode()) return;
        // _isLeaving stays true on this path, which keeps UpdateWait from going on with the
        // countdown.
        if (result == UISurvivalPvpExitPopup::TakesBreak) return Run()->TakeBreak();  // on the way out no door opens
        self->_isLeaving = false;
        if (result == UISurvivalPvpExitPopup::EndsRun) {
            // The stored door is dropped before the end is forced, so UpdateWait finds nothing to
            // open. It also makes the StandStill below let time run again.
            self->_open = nullptr;
            Show(self->waitForNextCycleObj, false);
            Mode()->Context().SetForceEndTrue();
        }
        // Time goes on unless the popup was opened over a visible wait panel. In that case the
        // countdown resumes where it stopped and the battle must stay frozen.
        self->StandStill(self->_open && self->waitForNextCycleObj && self->waitForNextCycleObj->IsActive());
    });
}

// ---- what the run tells ----

void UIBattleSurvivalPvp::Init(const BattleSubUi&) {
    GameMode_SurvivalPvp* mode = Mode();
    if (!mode) return;
    SurvivalPvpContext& run = mode->Context();
    // Init may run again on the same run, so the old handlers of this panel are removed before the
    // new one is added; otherwise each event would be answered twice.
    const auto hear = [this](auto& event, auto handler) {  // once, however often the screen shows its panels anew
        event.RemoveAllOf(this);
        event.Add(this, std::move(handler));
    };
    hear(run.ScoreChanged, [this](int32_t from, int32_t to, bool isBonusScore) { ShowScore(Earned(from), Earned(to), isBonusScore); });
    hear(run.CycleChanged, [this](int32_t cycle) {
        // The score is weighed before and after ShowCycle, because ShowCycle moves _door and
        // Earned depends on it. Passing the first door of a run that skipped some can raise the
        // shown score though the run's own score has not changed, and that jump is shown as a
        // bonus.
        const int32_t score = Mode()->Context().Score(), before = Earned(score);
        ShowCycle(cycle);
        if (const int32_t now = Earned(score); now != before) ShowScore(before, now, true);
    });
    hear(run.TimeOutBegan, [this](float start) { _timeOutStart = start; });
    hear(run.BuffsChanged, [this] { ShowBuffs(); });
    hear(run.HideWanted, [this] { HideAll(); });
    hear(run.Boasted, [](IActor& leader, const String& words) { Boast(leader, words); });
    // The kill notice and the arrival alarm give way to each other: a notice that was really shown
    // hides the alarm, and an arrival hides the notice.
    hear(run.Fell, [this](IActor& actor, IActor* killer, int32_t buff) {
        if (notification && notification->ShowKill(actor, killer, buff) && spawnAlarm) spawnAlarm->HideImmediately();  // it hangs there
    });
    hear(run.Arrives, [this](const SurvivalPvpContext::SpawnCtx& alarm) {
        if (notification) notification->HideImmediately();
        if (spawnAlarm) spawnAlarm->ShowAlarm(alarm);
        if (alarm.type == SurvivalPvpWorldBossType::GameOver) BackgroundSoundManager::Instance().OnSurvivalPvpPhaseChanged(true);
    });
    hear(run.ChangeWanted, [this](IActor& fallen) { ChooseSomebody(fallen); });
    // Handing the player the group he already controls makes no change of group; it serves to
    // refresh what is built from its members.
    hear(run.Changed, [](IActor&) {  // the list of heroes and the skills' buttons are of those who stand there now
        PlayerController& player = PlayerController::Instance();
        player.ControlGroupChanged(player.ControlGroup().get());
    });
    // Nothing opens yet. The callback is kept, and -1 in _waited marks the breath that UpdateWait
    // lets pass before the wait panel appears. The music is turned back only if the second phase
    // is playing.
    hear(run.WaitWanted, [this](Func<void()> open) {
        if (spawnAlarm) spawnAlarm->HideWorldBossCountdown();
        BackgroundSoundManager& music = BackgroundSoundManager::Instance();
        if (music.CurCategoryType() == SoundCategory::SurvivalPvp_Phase2) music.OnSurvivalPvpPhaseChanged(false);
        _open = std::move(open);
        _waited = -1;
    });
    hear(run.ExitWanted, [this] { OnClickForceExitBtn(); });
    // The cycle comes before the score, since Earned reads the _door that ShowCycle sets.
    ShowCycle(run.CurCycle());
    ShowScore(Earned(run.Score()), Earned(run.Score()), false);
    // When Init runs again in the middle of a wait, the panel stays as it is.
    if (!_open) Show(waitForNextCycleObj, false);
    Show(rootTimeout, false);
    ShowGains();
    ShowBuffs();
}

void UIBattleSurvivalPvp::ShowCycle(int32_t cycle) {
    _door = cycle;
    for (const auto& label : {labelCurCycle, labelNextCycle}) Write(label, Localizer::LTFormat("code.uibattlesurvivalpvp.3", cycle));
}
/// What doors bring that were skipped counts once the first one is won.
int32_t UIBattleSurvivalPvp::Earned(int32_t score) const {
    const Ptr<SurvivalPvpEntrySchema>& entry = Team().survivalPvpEntry;
    // With an initial cycle of 5, a score of 500 and 300 of it for skipped doors, the panel shows
    // 200 while _door is 5 and 500 from door 6 on. Without an entry the score is shown as it is.
    return entry && _door <= entry->initialCycle ? score - StageRows().GetBonusScoreSkipableCycle(entry->initialCycle) : score;
}
void UIBattleSurvivalPvp::ShowScore(int32_t from, int32_t to, bool isBonusScore) {
    constexpr float Bonus = 1.5f, Plain = 0.2f;
    const bool isFirst = _score.shown < 0;
    // Elapsed starts at zero again, while the shown number is carried over so OnUpdate can tell
    // whether the label needs writing. A bonus takes 1.5 seconds to count up, a plain gain 0.2.
    _score = {.from = from, .to = to, .shown = _score.shown, .seconds = isBonusScore ? Bonus : Plain};
    // The first score after the panel appears is a starting value and not a gain, so nothing rises
    // for it.
    if (isBonusScore && !isFirst && to > from) ShowBonus(to - from);
}
/// It rises over the score, and is gone.
void UIBattleSurvivalPvp::ShowBonus(int32_t amount) {
    constexpr float Rises = 12, Lasts = 2;
    if (!labelBonusScore) return;
    // The resting place is taken once, before any tween has moved the label. Read anew each time,
    // a bonus that interrupts another would start from the raised place and climb higher.
    if (!_bonusPlace) _bonusPlace = labelBonusScore->Object().LocalPosition();
    labelBonusScore->SetText(Format("+{0:N0}", amount));
    labelBonusScore->Object().SetActive(true);
    TweenOptions options{.seconds = Lasts, .clock = TweenClock::Unscaled};
    options.done = [label = labelBonusScore] { Show(label ? Ref<GameObject>(&label->Object()) : nullptr, false); };
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Cancel(_bonus);
    _bonus = tweens.Run(this, 0, 1, options, [this](float share) {
        // Fully visible for the first half, then fading: at a share of 0.75 the alpha is 0.5, at 1
        // it is 0.
        labelBonusScore->SetAlpha(std::min(1.0f, 2 * (1 - share)));
        labelBonusScore->Object().SetLocalPosition(*_bonusPlace + Vec3{0, Rises * share, 0});
    });
}
void UIBattleSurvivalPvp::ShowGains() {
    const SurvivalPvpContext& run = Mode()->Context();
    // Called every frame, so it leaves at once when neither count has changed. Both start at -1,
    // which no real count equals, so the first call writes the labels.
    if (_gold == run.BonusGold && _chests == run.BonusChestCount()) return;
    const bool isFirst = _gold < 0;
    // The old counts come back from the exchange and are needed below, to flash only for what has
    // grown.
    const int32_t gold = std::exchange(_gold, run.BonusGold), chests = std::exchange(_chests, run.BonusChestCount());
    Write(labelGoldAmount, Format("{0:N0}", _gold));
    Write(labelChestCnt, Format("{0:N0}", _chests));
    Show(rootGains, _gold > 0 || _chests > 0);
    if (!isFirst && _gold > gold) Flash(sprGoldFlash);
    if (!isFirst && _chests > chests) Flash(sprChestFlash);
}
/// Coins that come one upon the other are one flash.
void UIBattleSurvivalPvp::Flash(const Ref<UISprite>& light) {
    constexpr float Lasts = 0.6f;
    Tweens& tweens = GetWorld().GetTweens();
    // The tween belongs to the light itself, so gold and chests are held back each by its own
    // running flash and not by the other's.
    if (!light || tweens.IsAnyRunning(light.Get())) return;
    light->Object().SetActive(true);
    TweenOptions options{.seconds = Lasts, .ease = Ease::InQuad, .clock = TweenClock::Unscaled};
    options.done = [light] { light->Object().SetActive(false); };
    tweens.Run(light.Get(), 1, 0, options, [light](float alpha) { light->SetAlpha(alpha); });
}

void UIBattleSurvivalPvp::ShowBuffs() {
    if (buffList) buffList->SetSourceList(Mode()->Context().BuffValList()).Renew();
}
void UIBattleSurvivalPvp::HideAll() {
    // Either notice may be missing; the list then holds a null and the loop passes over it.
    for (UIAlertBase* notice : {static_cast<UIAlertBase*>(notification.Get()), static_cast<UIAlertBase*>(spawnAlarm.Get())})
        if (notice) notice->HideImmediately();
    if (spawnAlarm) spawnAlarm->HideWorldBossCountdown();
    // The next ShowTimeOut reads this as no countdown and hides its panel.
    _timeOutStart = -1;
}

// ---- somebody comes in ----

void UIBattleSurvivalPvp::ChooseSomebody(IActor& fallen) {
    // Makes a test for one state. The popup asks it three ways: those alive count as assigned, the
    // dead can't be used and are told why, and only those not yet assigned pass the check for
    // being chosen.
    const auto stateIs = [](SurvivalPvpActorStateType type) {
        return [type](const Ptr<ActorSchema>& hero) { return hero && Mode() && Mode()->Context().GetActorStateType(hero->_id) == type; };
    };
    UIActorSelectionPopup::ShowParam param;
    param.type = UIActorSelectionPopup::Type::SurvivalPvp;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    param.actors = Team().actors;
    param.assignedStateDelegate = stateIs(SurvivalPvpActorStateType::Alive);
    param.cantUseStateDelegate = stateIs(SurvivalPvpActorStateType::Dead);
    param.whyCantUse = [](const ActorSchema&) { return Localizer::LT("code.uisquadsetup.2"); };
    param.checkSelectCallback = stateIs(SurvivalPvpActorStateType::NotAssigned);
    param.selectCallback = [who = Ref<IActor>(&fallen)](const Ptr<ActorSchema>& hero, const String&) {
        // The popup can outlive the fallen actor or the battle, so both are tested again when the
        // choice is made.
        return who && hero && Mode() && Mode()->ChangeActor(*who, hero);
    };
    const auto* popup = UIActorSelectionPopup::Show(std::move(param), nullptr);
    if (popup) TimeController::Instance().SetTimeScaleFor(*popup, TimeLayerType::BreakInto, 0);  // and no longer than it is there
}

void UIBattleSurvivalPvp::ShowTimeOut() {
    const GameMode_SurvivalPvp& mode = *Mode();
    const ActorGroup* group = Stage::PlayerGroup();
    // With a limit of 10 seconds, a start at 50 and a play time of 53.5, 6.5 are left and the
    // label reads 6. A negative start means no countdown is running.
    const float left = _timeOutStart < 0 ? -1 : Rows().timeOutSecOnMyActorsDead - (mode.PlayTime() - _timeOutStart);
    const bool isShown = left >= 0 && group && group->LiveActorCount() == 0 && mode.CanChangeDeadActor();
    if (rootTimeout && rootTimeout->IsActive() != isShown) rootTimeout->SetActive(isShown);
    // Once somebody stands again, nobody can be changed or the time has run out, the start is
    // forgotten; the panel comes back only after another TimeOutBegan.
    if (!isShown) _timeOutStart = -1;
    else if (std::exchange(_second, int(left)) != int(left))
        Write(labelTimeoutCountdown, Localizer::LTFormat("code.uibattlesurvivalpvp.1", _second));
}

// ---- between two doors: time stands, and it is no pause ----

void UIBattleSurvivalPvp::StandStill(bool stands) {
    TimeController::Instance().SetTimeScaleFor(*this, TimeLayerType::System, stands ? 0.0f : 1.0f);
}
void UIBattleSurvivalPvp::UpdateWait(float seconds) {
    constexpr float Breath = 0.6f;
    // A kill notice plays to its end first, and the time it takes is not counted against the wait.
    if (!_open || _isLeaving || (notification && notification->IsPlayingAnim())) return;
    const bool rests = PlayerController::Instance().ControlState() == ControlState::Paused;
    if (rests || UIPopupBase::GetLastPopup()) return;  // no door opens behind his back, nor while he chooses who comes in
    if (_waited < 0) {
        // From -1 up to 0 in steps of seconds / 0.6, so the breath lasts 0.6 seconds whatever the
        // frame rate. The block below then runs once for each wait.
        if ((_waited += seconds / Breath) < 0) return;
        _waited = 0;
        // No whole second equals -1, so the label is written on the first frame of the countdown.
        _waitSecond = -1;
        Write(labelRemainedBattleExitCnt, Localizer::LTFormat("code.uibattlesurvivalpvp.2", BreaksLeft(), Rows().maxBattleExitCnt));
        Show(waitForNextCycleObj, true);
        StandStill(true);
        Mode()->Context().CreditTimeScore();
    }
    _waited += seconds;
    const float left = Rows().syncWaitTime - _waited;
    if (left <= 0) return EndWait();
    if (waitNextCycleProgressBar) waitNextCycleProgressBar->Set(left / Rows().syncWaitTime);
    // Rounded up for the eye: 4.3 seconds left reads 5, and the last second reads 1 and not 0.
    if (std::exchange(_waitSecond, int(left)) != int(left)) Write(labelWaitForNextCycle, String(std::to_string(int(left) + 1)));
}
void UIBattleSurvivalPvp::EndWait() {
    Show(waitForNextCycleObj, false);
    StandStill(false);
    // The door is taken out before it is called, so a new wait stored during the call is not wiped
    // out afterwards. Time already runs again by then.
    if (const Func<void()> open = std::exchange(_open, nullptr)) open();
}
void UIBattleSurvivalPvp::OnClickStartBattleBtn() {
    // Until the breath is over the wait has not begun, and a click does nothing.
    if (!_open || _waited < 0 || _isLeaving) return;
    PlayerController::Instance().SetControlState(ControlState::Playing);  // whoever rested goes on by it, too
    EndWait();
}

void UIBattleSurvivalPvp::OnUpdate() {
    if (!Mode()) return;
    const float seconds = GetWorld().Clock().unscaledDelta;
    // Stops at the full duration, so the share never passes 1 and the count ends exactly on its
    // goal.
    _score.elapsed = std::min(_score.elapsed + seconds, _score.seconds);
    const float share = _score.seconds > 0 ? _score.elapsed / _score.seconds : 1;
    // Halfway from 100 to 300 this gives 200. The label is written only when the rounded number
    // changes.
    const int32_t now = _score.from + int32_t(std::lround(double(_score.to - _score.from) * share));
    if (std::exchange(_score.shown, now) != now) Write(labelBattlePoint, Format("{0:N0}", now));
    if (spawnAlarm) spawnAlarm->Count(Mode()->Context());
    ShowGains();
    ShowTimeOut();
    if (!Mode()->IsEnded()) UpdateWait(seconds);
}

}  // namespace game
