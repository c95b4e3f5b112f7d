#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Routine.h"

namespace engine {
class UICollider;
struct RecordType;
}  // namespace engine

namespace game {

/// Tells of a click one frame later, and of a double tap once: for what opens or closes screens.
class UIButtonVantorEvent : public Component {
    COMPONENT(UIButtonVantorEvent, Component)
public:
    Event<GameObject&> onClick;

protected:
    void OnStart() override;
    void OnDisable() override { _isInvoking = false; }

private:
    Routine Invoke();
    bool _isInvoking = false;
};

/// Whoever has pressed it has slid off since, or something has come over it: what goes on while it is held waits until he is back.
bool IsFingerElsewhere(const engine::UICollider& pressed);

/// Tells again and again while it is held, faster with time.
class UIRepeatButtonVantorEvent : public Component {
    COMPONENT(UIRepeatButtonVantorEvent, Component)
public:
    struct IntervalConfig {
        int32_t afterCnt = 0;  // from so many times on
        float interval = 0;    // seconds to the next; 0: no more until it is pressed again
        static const RecordType Type;
    };
    Event<GameObject&> onPress, onPressEnd;
    /// Ends it though the finger still lies there: also from inside `onPress`.
    void StopPressEvent() { Press(false); }
    /// From inside `onPress`: the next time comes so many seconds later.
    void Rest(float seconds) { _rest = seconds; }

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    void Press(bool down);
    Routine Repeat();
    float IntervalAfter(int count) const;

    float pressEventInterval = 0;  // without configs
    List<IntervalConfig> intervalConfigs;
    int32_t soundType = 0;  // as UIButton::playSound knows it; 0: none
    bool _isPressed = false;
    float _rest = 0;
    RoutineHandle repeating;
};

}  // namespace game
