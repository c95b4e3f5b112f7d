#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/record/Type.h"

namespace engine {
class UIWidget;
}

namespace game {

/// A stick under a finger. One of type Move leads the hero; those of type Skill are handed their touches by a skill's button.
class VirtualJoyStick : public Component {
    COMPONENT(VirtualJoyStick, Component)
public:
    enum class JoyStickType : int32_t { Move, Skill };
    enum class JoyStickAxisType : int32_t { Dynamic, Static };  // Dynamic: its base follows a finger that goes too far

    /// The first there is; null when none.
    static VirtualJoyStick* GetJoyStick(JoyStickType type);

    void OnPressIndirect(bool pressed);
    void Reset();
    void Cancel();
    /// Reads from now on as if it had been pushed this far the other way.
    void MoveBasePos(Vec2 offset);

    Vec2 StickPosition() const { return stickPosition; }  // length 1: as far as it goes
    float PressTime() const { return pressTime; }
    float Range() const { return range; }
    float DistanceFromArea() const;  // from where it was pressed
    /// Along the ground, as the battle's camera sees it. Zero while it stands in the middle.
    Vec3 GetWorldDirection() const;

    Event<> Canceled;
    Event<Vec2, float> Unpressed;  // the stick's position, and the seconds since the press

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void Begin(int finger, Vec2 position);
    void TakeUp();
    void Place();

    JoyStickType type = JoyStickType::Move;
    JoyStickAxisType axisType = JoyStickAxisType::Dynamic;
    Ref<GameObject> area, stick;
    float range = 100, deadZone = 4;  // units

    static inline PerWorld<std::vector<VirtualJoyStick*>> all;
    int touchId = -100;
    bool inDeadZone = true;
    Vec2 base, pressStart, finger, stickPosition;
    float pressTime = 0;
    Vec3 seenAt;  // in the last frame
};
const EnumType* EnumNames(const VirtualJoyStick::JoyStickType*);
const EnumType* EnumNames(const VirtualJoyStick::JoyStickAxisType*);

/// What is seen of a finger that leads a hero by dragging: where it came down, where it is, and a line between if the template has one.
class UIDragControlState : public Component {
    COMPONENT(UIDragControlState, Component)
public:
    /// Null when there is no template for it. `position` in shares of the window.
    static UIDragControlState* Show(Vec2 position);
    void Drag(Vec2 position);
    void Hide();

private:
    Ref<GameObject> point, pointTarget, lineAnchor;
    Ref<UIWidget> line;
    float lineStartOffset = 0, lineEndOffset = 0;
    Vec2 start;
};

}  // namespace game
