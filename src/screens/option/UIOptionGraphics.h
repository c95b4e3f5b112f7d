#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIToggle;
}

namespace game {

/// The options' page about the picture. Every change is seen at once.
class UIOptionGraphics : public Component {
    COMPONENT(UIOptionGraphics, Component)
public:
    void ToggleRealTimeShadow();
    void ToggleSimplifyEffect();
    void ToggleBloom();
    void ToggleBlur();
    // By the member's name.
    void ChangeResolution(const String& name);
    void ChangeTextureQuality(const String& name);
    void ChangeFrameLimit(const String& name);
    void UsePreset();
    void Invalidate();

protected:
    void OnStart() override;

private:
    Ref<UIToggle> toggleRealTimeShadow, toggleSimplifyEffect, toggleBloom, toggleBlur;
    Ptr<UISwitcherByString> switcherByFrameLimit, switcherByResolution, switcherByTextureQuality;
};

}  // namespace game
