#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class UICamera;
struct EnumType;
}  // namespace engine

namespace game {

/// Screens are laid out for 1280 by 720. On wider windows this moves an object outwards, or stretches it, to use the room.
///
/// "Safe" sides stop before the round corners and cameras of phones, "Max" ones go on to the picture's edge.
class WideScreenAlignedObject : public Component {
    COMPONENT(WideScreenAlignedObject, Component)
public:
    enum class Side : int32_t {
        LeftSafe,
        RightSafe,
        StretchWidgetMax,
        StretchWidgetSafe,
        StretchRotatedWidgetMax,  // of widgets that lie on their side
        StretchRotatedWidgetSafe,
        LeftMax,
        RightMax,
    };
    Side side = Side::LeftSafe;

    /// How much wider than the layout a camera's picture is, for a side; negative when it is narrower.
    static float ExtraWidth(Side side, Vec2 cameraSize);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void Invalidate(bool force);

    Ref<UICamera> _cam;
    Vec3 _startLocalPosition;
    int _startWidth = -1;
    float _lastExtra = 0;
};
const EnumType* EnumNames(const WideScreenAlignedObject::Side*);

}  // namespace game
