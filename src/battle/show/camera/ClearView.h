#pragma once

#include "engine/base/Hook.h"
#include "engine/base/Math.h"

namespace engine {
class SceneCamera;
}

namespace game {

class IActor;

/// Lists and buttons lie over the edges of a battle's picture. Whoever fights below them pushes it aside, gently, and has it show
/// more, until he is seen.
class ClearView {
public:
    /// How far a place of the world has to go in the picture to be seen beside them: right and up, as shares of it.
    static inline Hook<Vec2(Vec3)> wayIntoSight{"ClearView::wayIntoSight", "battle hud"};

    /// `middle` is whom the picture shows.
    void Update(const SceneCamera& eye, const IActor& middle, float seconds);
    /// From where it would look otherwise.
    Vec3 Aside() const { return _aside; }
    float Wide() const { return _wide; }

private:
    float _right = 0, _nearer = 0;  // units, as whoever looks sees it
    float _wide = 1;
    Vec3 _aside;
};

}  // namespace game
