#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UISprite;
}

namespace game {

/// Stretches the sprite beside it by another border than its picture has. Animations may change it at any time.
class CustomSpriteBorder : public Component {
    COMPONENT(CustomSpriteBorder, Component)
protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    int32_t borderLeft = 0, borderRight = 0, borderTop = 0, borderBottom = 0;  // all 0: the picture's own
    Ref<UISprite> _sprite;
};

}  // namespace game
