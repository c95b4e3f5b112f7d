#pragma once

#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Tween.h"

namespace engine {

struct EnumType;

/// A movement that a template holds: of place, size, turn or clearness. Plays when it is switched on, and again by code.
class UITween : public Component {
    COMPONENT(UITween, Component)
public:
    enum class Property : int32_t { Position, Scale, Turn, Alpha };  // alpha: x alone; of the panel here, else of the widget
    enum class Repeat : int32_t { Once, Again, ThereAndBack };

    Property property = Property::Scale;
    Vec3 from{1, 1, 1}, to{1, 1, 1};  // below the parent; turns in degrees
    float seconds = 0.3f, delay = 0;
    Ease ease = Ease::Linear;
    Ptr<Curve> curve;
    Repeat repeat = Repeat::Once;
    bool unscaled = true;
    bool playOnEnable = true;

    void PlayForward() { Play(1); }  // from where it is
    void PlayBackward() { Play(0); }
    void PlayFromStart();
    void ResetToStart();
    Event<> Finished;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Play(float goal);
    void Show(float newShare);
    float share = 0;
    TweenHandle running;
};

const EnumType* EnumNames(const UITween::Property*);
const EnumType* EnumNames(const UITween::Repeat*);

}  // namespace engine
