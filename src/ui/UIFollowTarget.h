#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
class UICamera;
}  // namespace engine

namespace game {

/// Keeps an object of the interface over one of the world: marks, speech balloons, gauges. Its children are hidden while the target
/// can't be seen.
class UIFollowTarget : public Component {
    COMPONENT(UIFollowTarget, Component)
public:
    /// Puts the object below `parent`; the caller then sets its target.
    static UIFollowTarget& Attach(GameObject& object, GameObject& parent, float widthOffset = 0, float heightOffset = 0);
    /// Now. False when it is hidden or has no place.
    bool UpdatePosition();

    Ref<GameObject> target;
    Ref<SceneCamera> gameCamera;  // without them: those that see the target's layer, and this object's
    Ref<UICamera> uiCamera;
    bool disableIfInvisible = true;
    bool clampInViewport = true;          // when it isn't hidden outside the window, it stays at its edge
    Vec2 viewportMin, viewportMax{1, 1};  // the window, in shares of the game camera's picture from its lower left corner
    float zDepth = 0;
    float widthOffset = 0, heightOffset = 0;  // in the world: to the camera's right, and up
    Func<float()> getHeightDelegate;          // in place of the target's own height

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    bool Show(bool visible);
    bool mIsVisible = false;
};

}  // namespace game
