#pragma once

#include "engine/base/Func.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"
#include "engine/render/Quads.h"

namespace engine {

/// Shows the panels whose layers it sees, straight on, 720 units high (720 wide when the window stands upright).
class UICamera : public Component {
    COMPONENT(UICamera, Component)
public:
    int order = 0;              // later ones are drawn above and touched first
    int32_t mask = 1 << 8;      // bits by layer
    Rect viewport{0, 0, 1, 1};  // share of the window, y down
    float aspect = 0;           // width by height that always shows, in the middle of the viewport; 0: all of the viewport
    Key cancelKey = Key::Escape, cancelKey2 = Key::Back;
    bool blurs = false;  // what lies below it is blurred: behind popups
    float blurRadius = 6;
    /// Draws into a picture for others to show, on nothing, and is never touched. 0: the window.
    Target target;
    /// Called after the camera has drawn, with all that its target shows so far: to keep or change it.
    Func<void(Renderer& renderer, Target picture)> imageHook;

    bool Sees(int layer) const { return mask >> layer & 1; }
    /// Where its picture lies: the viewport, without what the aspect leaves free.
    Rect Place() const;
    /// Units that fit into its place.
    Vec2 Size() const;
    /// Shares of its place (0,0 upper left) and places in the world, at the camera's distance.
    Vec3 ToWorld(Vec2 share) const;
    Vec2 FromWorld(Vec3 place) const;
    /// The same in shares of the window.
    Vec3 Under(Vec2 windowShare) const;
    Vec2 InWindow(Vec3 place) const;
    void SetTargetSize(Vec2 pixels) { targetSize = pixels; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec2 targetSize{1280, 720};
};

/// The top of an interface: scales units to the world's size.
class UIRoot : public Component {
    COMPONENT(UIRoot, Component)
protected:
    void OnCreate() override;
};

}  // namespace engine
