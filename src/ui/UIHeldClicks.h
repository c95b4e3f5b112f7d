#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

/// Clicks again and again while a finger lies on it, faster with time: for buttons that count by one.
class UIHeldClicks : public Component {
    COMPONENT(UIHeldClicks, Component)
protected:
    void OnStart() override;

private:
    Routine Repeat();
    RoutineHandle repeating;
};

}  // namespace game
