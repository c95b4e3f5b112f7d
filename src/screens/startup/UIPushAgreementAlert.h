#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

/// Tells for a few seconds, above everything, on which day the player has agreed.
class UIPushAgreementAlert : public Component {
    COMPONENT(UIPushAgreementAlert, Component)
public:
    static void Show();

private:
    static constexpr int Order = 20000;  // above every popup
    Ref<UILabel> label;
    float duration = 4;
};

}  // namespace game
