#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace engine {
class UITexture;
}

namespace game {

/// Beside a hero's face: fits it into its frame. The middle of the picture fills `innerSize`, and around it as much more shows as the
/// picture has in a frame of `outerSize`. Fitted anew when a size changes.
class PortraitBorderHelper : public Component {
    COMPONENT(PortraitBorderHelper, Component)
public:
    /// For whoever has just set a picture: fits it if there is a helper beside it.
    static void Apply(UITexture& texture, int32_t raceType);
    void Refresh(int32_t raceType);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void ClampSizes();

    String configName = "Default";  // whose offsets PortraitBorderConfigTable gives
    Vec2 outerSize, innerSize;
    Vec2 _prevOuterSize, _prevInnerSize;
    int32_t _lastRaceType = 0;
};

}  // namespace game
