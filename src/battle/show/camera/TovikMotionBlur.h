#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// Lays every frame of the camera beside it over those before.
class TovikMotionBlur : public Component {
    COMPONENT(TovikMotionBlur, Component)
public:
    float blurAmount = 0;  // what stays of the frames before; never more than 0.92

    /// The next frame shows another place, or others in it: what was before isn't in it.
    void Cut() { isCut = true; }

protected:
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    bool isCut = false;
};

}  // namespace game
