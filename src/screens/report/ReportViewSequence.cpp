/*
 * Plays the steps of a report page by a clock that OnUpdate moves on. Startup resets the steps and
 * prepares the slides, entering hides what later steps reveal, and from then on a step runs in the
 * frame in which the clock passes its time. At each of these three stages the page's handler is
 * asked first, and a true answer leaves nothing to do here. The clock halts while the page has
 * paused it or while a Wait() is still open. Until OnStartupViewContext has given a context, no
 * step runs at all.
 */
#include "screens/report/ReportViewSequence.h"

#include <utility>

#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollView.h"
#include "screens/economy/UIWandererShopOpenAlert.h"
#include "screens/progress/UIAchievementAlert.h"
#include "screens/report/ReportView.h"
#include "screens/report/UIActorBattleReportList.h"
#include "ui/UINumberCounter.h"
#include "ui/UISlide.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

RECORD_ENUM_NAMED(ReportViewSequence::SequenceType, "SequenceType", SlideIn, GridAnim, FadeIn, ClearGradeAnim, TeamExpAnim, ActorExpAnim,
                  RewardAnim, ClearTextAnim, HunterExpAnim, DominionLpAnim, DominionRecentGameAnim, FlagPvpRankAnim, SurvivalPvpScoreAnim,
                  DominionPreNotice, DominionPostNotice, OpenAchievementAlert, OpenWandererShopAlert, OpenRaidBossAlert,
                  SurvivalPvpNewRankPopup, MakeBackable)
RECORD_IN(ReportViewSequence, SequenceConfig, time, type, target, duration, interval, tweenType, forMainQuest, forSubQuest, showChestAnim,
          pauseWhile, soundType)
MAY_LACK(ReportViewSequence.SequenceConfig, target)
MEMBERS(ReportViewSequence, startDelay, sequenceTimeScale, sequences)

namespace {

// A step may lack its target, so null is answered instead of reading through it. Callers test the
// pointer, and a step without its component does nothing.
template <class T>
T* On(const Ref<GameObject>& target) {
    return target ? target->Get<T>() : nullptr;
}

}  // namespace

void ReportViewSequence::OnStartupViewContext(ReportViewContext& context, IReportViewSequenceHandler* handler) {
    _viewContext = &context;
    _handler = handler;
    _paused = false;
    waits = 0;
    // The clock starts below zero: with a delay of 0.5 a step at time 0 runs after half a second.
    // The delay is scaled like the rest, so at a time scale of 2 it lasts a quarter of a second.
    _elapsed = -startDelay;
    for (const auto& step : sequences) {
        step->done = false;  // the screen is used again
        if (_handler && _handler->PreInit(*step)) continue;
        auto* slide = step->type == SequenceType::SlideIn ? On<UISlide>(step->target) : nullptr;
        if (slide) slide->BeginSlideForce(false);
    }
}

// A page can be closed before the step that lets the alerts out, and they would then stay
// suppressed. So they are released here too, whether or not a step has done it.
void ReportViewSequence::OnDisable() { UIAchievementAlert::Unsuppress(*this); }

void ReportViewSequence::OnEnterViewContext() {
    UIAchievementAlert::Suppress(*this);  // until their step
    // What a step will reveal is hidden before the clock gets there, else it would be seen, vanish
    // and come again. A true answer from PostInit leaves that to the page.
    for (const auto& step : sequences) {
        if (_handler && _handler->PostInit(*step)) continue;
        if (step->type == SequenceType::FadeIn)
            if (auto* widget = On<UIWidget>(step->target)) widget->SetAlpha(0);
        if (step->type == SequenceType::GridAnim)
            if (auto* grid = On<UIGrid>(step->target)) InitGridAnim(*grid);
        if (step->type == SequenceType::RewardAnim)
            if (auto* rewards = On<UIGameResourceList>(step->target))
                for (UIGameResourceListElem* element : rewards->ContElems())
                    if (element) element->Object().SetActive(false);
    }
}

void ReportViewSequence::SetShowChest(bool shows) {
    for (const auto& step : sequences)
        if (step->type == SequenceType::RewardAnim) step->showChestAnim = shows;
}

Func<void()> ReportViewSequence::Wait() {
    ++waits;
    // The function may be copied, so the flag is shared: however often the copies are called, the
    // count sinks by one. With two waits open, calling the first one twice leaves 1, and the clock
    // still stands. The Ref is tested because the call may come after the sequence is gone.
    return [self = Ref<ReportViewSequence>(this), over = std::make_shared<bool>(false)] {
        if (self && !std::exchange(*over, true)) --self->waits;
    };
}
// Wait() is evaluated as an argument, so the clock is held from this call on and not from the
// timer's end.
void ReportViewSequence::PauseWhile(float seconds) { GetWorld().GetTweens().After(this, seconds, Wait()); }

void ReportViewSequence::OnUpdate() {
    const float delta = GetWorld().Clock().delta;
    // This stands before the return below: while rewards are revealed a wait holds the clock, and
    // the list must scroll all the same.
    if (_rewardList) FollowRewards(delta);
    if (_paused || waits > 0 || !_viewContext) return;
    const float before = _elapsed;
    _elapsed += delta * sequenceTimeScale;
    for (const auto& step : sequences) {
        // A step is due when its time lies from the old clock reading up to, but not including,
        // the new one. Going from 0.48 to 0.52, a step at 0.5 runs and one at 0.52 is left for the
        // next frame, so none is skipped between frames. A pause begun in this loop doesn't stop
        // the other steps of the same frame.
        if (step->done || step->time < before || step->time >= _elapsed) continue;
        step->done = true;
        float processed = 0;
        if (!_handler || !_handler->RunSequence(*step, processed)) processed = Run(*step);
        if (processed > 0 && step->pauseWhile) PauseWhile(processed);
    }
}

// The result is the time that a step with pauseWhile holds the clock. It is 0 where the target is
// missing, where the type is left to the page, and where the step holds the clock by a Wait() of
// its own.
float ReportViewSequence::Run(const SequenceConfig& step) {
    switch (step.type) {
        case SequenceType::SlideIn:
            if (step.soundType) UISoundTable::PlaySound(UISoundType(step.soundType));
            if (auto* slide = On<UISlide>(step.target)) {
                slide->SetPace(step.duration, step.tweenType);
                slide->BeginSlide(true);
                return step.duration;
            }
            break;
        case SequenceType::GridAnim:
            if (auto* grid = On<UIGrid>(step.target)) return PlayGridAnim(*grid, step.duration, step.interval);
            break;
        case SequenceType::FadeIn:
            if (auto* widget = On<UIWidget>(step.target)) {
                GetWorld().GetTweens().Run(widget, 0, 1, {.seconds = step.duration, .ease = step.tweenType},
                                           [widget](float alpha) { widget->SetAlpha(alpha); });
                return step.duration;
            }
            break;
        case SequenceType::TeamExpAnim:
            // PlayTeamExp returns nothing, so the comma hands on the duration. A popup for a new
            // level holds the clock by itself, beyond this time.
            if (auto* counter = On<UINumberCounter>(step.target)) return PlayTeamExp(*counter, step.duration), step.duration;
            break;
        case SequenceType::ActorExpAnim:
            if (auto* heroes = On<UIActorBattleReportList>(step.target)) {
                _viewContext->PlayActorExpAnim(*heroes, step.duration);
                return step.duration;
            }
            break;
        case SequenceType::RewardAnim:
            if (auto* rewards = On<UIGameResourceList>(step.target)) PlayRewards(*rewards, step);
            break;
        case SequenceType::OpenAchievementAlert:
            UIAchievementAlert::Unsuppress(*this);
            break;
        case SequenceType::MakeBackable:
            // Repeated here for layouts that have no OpenAchievementAlert step.
            UIAchievementAlert::Unsuppress(*this);
            _viewContext->View()->MakeBackable();
            break;
        case SequenceType::OpenWandererShopAlert:
            UIWandererShopOpenAlert::Show([read = Wait()](bool) { read(); });
            break;
        default:
            break;
    }
    return 0;
}

/// The new level is told where the gauge runs over.
void ReportViewSequence::PlayTeamExp(UINumberCounter& counter, float duration) {
    _viewContext->PlayTeamLevelUpAnim(counter, duration, [this, &counter](int stage, Func<void()> goOn) {
        if (Team().level >= TeamRows().maxLevel) {
            if (counter.progressBar) counter.progressBar->Set(1);
            if (counter.label) counter.label->SetText("MAX");
        }
        // Only stage 0 asks for the popup; at later ones the count goes on at once. The count is
        // continued by goOn after the popup, when the clock's wait has been given back.
        if (stage > 0) return goOn();
        _viewContext->CheckAndShowLevelUpPopup(0, [goOn, goesOn = Wait()] {
            goesOn();
            goOn();
        });
    });
}

static UIScrollView* ScrollOf(UIGameResourceList& rewards) {
    const auto& elements = rewards.ContElems();
    return elements.empty() || !elements[0] ? nullptr : elements[0]->Object().GetInParent<UIScrollView>();
}

void ReportViewSequence::PlayRewards(UIGameResourceList& rewards, const SequenceConfig& step) {
    // While this is set OnUpdate scrolls after the rewards. The end of the animation clears it and
    // gives back the wait taken here, which is why Run needs no duration for this step.
    _rewardList = &rewards;
    _viewContext->PlayRewardAnim(rewards, step.interval, step.duration, step.showChestAnim, [this, goesOn = Wait()] {
        // The best of it came first, and is read first.
        const Ref<UIGameResourceList> shown = std::exchange(_rewardList, nullptr);
        if (UIScrollView* scroll = shown ? ScrollOf(*shown) : nullptr) scroll->ResetPosition();
        goesOn();
    });
}

/// While things fall in they are larger than their places.
static bool HaveRoom(UIGameResourceList& rewards, const UIScrollView& scroll) {
    // The first element is read unchecked: FollowRewards comes here only after ScrollOf has found
    // the scroll view through it.
    const auto& elements = rewards.ContElems();
    const auto placeOf = [](const auto& element) { return element->Object().LocalPosition().y; };
    float lowest = placeOf(elements[0]);
    for (const auto& element : elements)
        if (element && element->Object().IsActive()) lowest = std::min(lowest, placeOf(element));
    const UIWidget* tile = elements[0]->Object().widget;
    // Places sink with y. Rows at 0, -110 and -220 with tiles 100 high need 220 + 100 = 320, which
    // a clip of 320 just holds. Without a tile to measure the answer is no, and the scroll view's
    // own bounds decide.
    return tile && placeOf(elements[0]) - lowest + float(tile->Height()) <= scroll.Object().Get<UIPanel>()->ClipSize().y;
}

/// What appears stays in sight.
void ReportViewSequence::FollowRewards(float seconds) {
    constexpr float SmoothTime = 0.1f;
    UIScrollView* scroll = ScrollOf(*_rewardList);
    if (!scroll || HaveRoom(*_rewardList, *scroll)) return;
    // Elements appear and change their size during the animation, so bounds measured in an earlier
    // frame no longer hold.
    scroll->InvalidateBounds();
    if (scroll->Fits()) return;
    const float place = SmoothDamp(scroll->DragAmount().y, 1, _scrollBarVelocity, SmoothTime, 1e6f, seconds);
    scroll->SetDragAmount(place, place);
}

// ---- grids ----

void ReportViewSequence::InitGridAnim(UIGrid& grid) {
    for (const auto& child : grid.Object().Children()) child->SetActive(false);
}

float ReportViewSequence::PlayGridAnim(UIGrid& grid, float duration, float interval) {
    constexpr float Way = 500;
    Tweens& tweens = grid.GetWorld().GetTweens();
    int32_t index = 0;
    for (const auto& child : grid.Object().Children()) {
        GameObject* object = child.get();
        // The present place is taken as the goal. The grid must therefore be laid out before, and
        // a second call during the movement would take a place on the way for the goal.
        const Vec3 goal = object->LocalPosition();
        object->SetLocalPosition({goal.x - Way, goal.y, goal.z});
        object->SetActive(true);
        const float delay = float(index++) * interval;
        tweens.Move(*object, goal, {.seconds = duration, .delay = delay, .ease = Ease::OutCubic});
        if (UIWidget* widget = object->widget)
            tweens.Run(widget, 0, 1, {.seconds = duration, .delay = delay, .ease = Ease::InCubic},
                       [widget](float a) { widget->SetAlpha(a); });
    }
    // The last child's delay and its own movement: four children at an interval of 0.1 and a
    // duration of 0.5 take 3 * 0.1 + 0.5 = 0.8 seconds.
    return float(index - 1) * interval + duration;
}

}  // namespace game
