#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Event.h"
#include "engine/object/Tween.h"

namespace game {

/// Moves a panel between where it hides and where it is shown: bars, menus, banners.
class UISlide : public Component {
    COMPONENT(UISlide, Component)
public:
    enum class UISlideState : int32_t { BeforeInit, ShowInInit, HideInInit, Show, Hide };

    /// Shows or hides. `finishCallback` hears once when the panel has arrived, or when the next slide interrupts this one.
    void BeginSlide(bool slideIn, Func<void()> finishCallback = nullptr, Func<void()> slidingCallback = nullptr);
    /// Jumps there.
    void BeginSlideForce(bool slideIn);
    /// From the next slide on.
    void SetPace(float seconds, Ease ease) { duration = seconds, tweenType = ease; }
    /// Where it is, or is on its way to.
    bool SlideIn() const { return _slideIn; }
    UISlideState State() const { return _state; }

    Event<> OnSlideInBeginEvent, OnSlideInFinishEvent, OnSlideOutBeginEvent, OnSlideOutFinishEvent;

protected:
    void OnStart() override;

private:
    void Init();
    void UpdateState();
    void Move(Vec3 goal, float delay, Ease ease, Func<void()> arrived);
    void Finish();

    Ref<GameObject> target;  // what moves; without it, its own object
    Vec3 from, to;           // hidden and shown, below its parent
    float slideInDelay = 0, slideOutDelay = 0, duration = 0.2f;
    bool dontHide = false;  // stays active while hidden
    bool _slideIn = false;  // the template's value chooses how it starts
    bool ignoreTimeScale = true;
    Ease tweenType = Ease::OutCubic, hideTweenType = Ease::None;

    UISlideState _state = UISlideState::BeforeInit;
    Func<void()> _finishCallback, _slidingCallback;
};

}  // namespace game
