#pragma once

#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Shows the panels whose layers it sees, straight on, 720 units high (720 wide when the window stands upright).
class UICamera : public Component {
    COMPONENT(UICamera, Component)
public:
    int order = 0;              // later ones are drawn above and touched first
    int32_t mask = 1 << 8;      // bits by layer
    Rect viewport{0, 0, 1, 1};  // share of the window, y down
    Key cancelKey = Key::Escape, cancelKey2 = Key::Back;
    bool blurs = false;  // what lies below it is blurred: behind popups
    float blurRadius = 6;

    bool Sees(int layer) const { return mask >> layer & 1; }
    /// Units that fit into the viewport.
    Vec2 Size() const;
    /// Shares of the viewport (0,0 upper left) and places in the world, at the camera's distance.
    Vec3 ToWorld(Vec2 share) const;
    Vec2 FromWorld(Vec3 place) const;
    void SetWindowSize(Vec2 pixels) { windowSize = pixels; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec2 windowSize{1280, 720};
};

/// The top of an interface: scales units to the world's size.
class UIRoot : public Component {
    COMPONENT(UIRoot, Component)
protected:
    void OnCreate() override;
};

}  // namespace engine
