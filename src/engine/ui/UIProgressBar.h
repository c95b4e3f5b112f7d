#pragma once

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/ui/UISprite.h"

namespace engine {

class UILabel;

/// A gauge from 0 to 1: fills its front picture, and may write the value.
class UIProgressBar : public Component {
    COMPONENT(UIProgressBar, Component)
public:
    float Value() const { return value; }
    void Set(float newValue);
    Event<float> Changed;
    UISprite* Front() const { return front.Get(); }

protected:
    void OnStart() override;
    virtual void Show();

    Ref<UISprite> front;
    bool stretches = false;  // the front picture becomes longer, ends and all, instead of being cut off
    float value = 0;

private:
    int fullWidth = 0;
};

/// A gauge that a finger sets.
class UISlider : public UIProgressBar {
    COMPONENT(UISlider, UIProgressBar)
public:
    int32_t steps = 0;  // 0: any value
    Event<> DragFinished;

protected:
    void OnEnable() override;
    void Show() override;

private:
    void FollowTouch();
    Ref<GameObject> thumb;
    Ref<UIWidget> track;  // what the thumb runs along; without it the front picture
};

}  // namespace engine
