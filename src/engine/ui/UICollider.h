#pragma once

#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {

/// Makes an object touchable, and tells what is done to it.
///
/// With a widget on the same object it is picked at that widget's depth and may take its size; without one it lies
/// below every widget of its panel, which is how a touch beside a popup is noticed.
class UICollider : public Component {
    COMPONENT(UICollider, Component)
public:
    Vec2 center, size{100, 100};
    bool fitsWidget = true;

    Event<bool> Pressed;  // true: down, false: up; every down gets its up
    Event<> Clicked;      // up over the same object, without a drag between
    Event<> LongPressed;
    Event<Vec2> Dragged;  // units since the last call; goes to the object that was pressed
    Event<> DragEnded;
    Event<float> Scrolled;  // wheel
    Event<float> Pinched;   // change of the distance between two fingers, in units
    Event<bool> Hovered;

    Rect LocalRect() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
