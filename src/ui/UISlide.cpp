/*
 * Moves the target between two local positions with one tween at a time. BeginSlide ends the
 * previous request through Finish, stores the new callbacks and lets UpdateState start the move;
 * on arrival Finish runs again and the matching event fires. Init puts the target at its starting
 * place, at OnStart or at the first BeginSlide, whichever comes first.
 */
#include "ui/UISlide.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

MEMBERS(UISlide, target, from, to, slideInDelay, slideOutDelay, duration, dontHide, _slideIn, ignoreTimeScale, tweenType, hideTweenType,
        OnSlideInBeginEvent, OnSlideInFinishEvent, OnSlideOutBeginEvent, OnSlideOutFinishEvent)

void UISlide::OnStart() {
    if (_state == UISlideState::BeforeInit) Init();
}

void UISlide::Init() {
    if (!target) target = &Object();
    // A tween still running would pull the target away from the place set below, as when
    // BeginSlideForce comes in mid-slide.
    GetWorld().GetTweens().CancelAllOf(target.Get());
    _state = _slideIn ? UISlideState::ShowInInit : UISlideState::HideInInit;
    target->SetLocalPosition(_slideIn ? to : from);
    target->SetActive(_slideIn || dontHide);
}

void UISlide::BeginSlide(bool slideIn, Func<void()> finishCallback, Func<void()> slidingCallback) {
    if (_state == UISlideState::BeforeInit) Init();
    // Already there or on the way: the callback runs at once, even if the panel is still moving,
    // and the running slide keeps its own callbacks.
    if (slideIn == _slideIn) {
        if (finishCallback) finishCallback();
        return;
    }
    // Must come before the new callback is stored, or the earlier caller would never hear.
    Finish();
    _finishCallback = std::move(finishCallback);
    _slidingCallback = std::move(slidingCallback);
    _slideIn = slideIn;
    UpdateState();
}

void UISlide::BeginSlideForce(bool slideIn) {
    _slideIn = slideIn;
    Init();
}

void UISlide::Finish() {
    // Emptied before the call, so a callback that begins another slide isn't called again by it.
    if (const Func<void()> callback = std::exchange(_finishCallback, nullptr)) callback();
}

void UISlide::UpdateState() {
    if (!target) return;
    if (_slideIn) {
        _state = UISlideState::Show;
        target->SetActive(true);
        OnSlideInBeginEvent();
        Move(to, slideInDelay, tweenType, [this] {
            Finish();
            OnSlideInFinishEvent();
        });
    } else {
        _state = UISlideState::Hide;
        OnSlideOutBeginEvent();
        // Ease::None stands for no choice of its own: hiding then uses the ease of showing.
        Move(from, slideOutDelay, hideTweenType == Ease::None ? tweenType : hideTweenType, [this] {
            Finish();
            // Whoever was told may have called it back already.
            if (_state == UISlideState::Hide) target->SetActive(dontHide);
            OnSlideOutFinishEvent();
        });
    }
}

void UISlide::Move(Vec3 goal, float delay, Ease ease, Func<void()> arrived) {
    Tweens& tweens = GetWorld().GetTweens();
    tweens.CancelAllOf(target.Get());
    // Starts from where the target is now, so a slide turned round half-way doesn't jump; it still
    // takes the full duration.
    const Vec3 start = target->LocalPosition();
    tweens.Run(target.Get(), 0, 1,
               {.seconds = duration,
                .delay = delay,
                .ease = ease,
                .clock = ignoreTimeScale ? TweenClock::Unscaled : TweenClock::Scaled,
                .done =
                    [self = Ref<UISlide>(this), arrived = std::move(arrived)] {
        // The tween belongs to the target, which can be another object and outlive this component.
        if (self) arrived();
    }},
               [self = Ref<UISlide>(this), start, goal](float share) {
        if (!self) return;
        self->target->SetLocalPosition(start + (goal - start) * share);
        if (self->_slidingCallback) self->_slidingCallback();
    });
}

}  // namespace game
