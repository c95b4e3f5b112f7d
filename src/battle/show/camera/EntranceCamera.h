#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace game {

class IActor;

/// Carries the camera through a great foe's entrance when his figure has no bone for it: low before him, from his feet up to his hat. He
/// stands right of the middle; his name has the left.
class EntranceCamera : public Component {
    COMPONENT(EntranceCamera, Component)
public:
    /// From now on, before this one.
    static GameObject& Before(IActor& actor);

protected:
    void OnLateUpdate() override;

private:
    Ref<IActor> body;
    Vec3 way;  // from him to the one who looks
    float time = 0;
};

}  // namespace game
