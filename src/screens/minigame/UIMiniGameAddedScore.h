#pragma once

#include "engine/object/Component.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIWidget;
}  // namespace engine

namespace game {

/// Points just won: they rise where they were won, and fade.
class UIMiniGameAddedScore : public Component {
    COMPONENT(UIMiniGameAddedScore, Component)
public:
    /// `accuracy`: "Perfect", "Good", "Miss", or nothing.
    static void Create(GameObject& place, int32_t added, const char* accuracy = "");

private:
    void Rise();
    Ref<UIWidget> rootAlphaWidget;
    Ref<UILabel> labelScore;
    Ptr<UISwitcherByString> switcherAccuracy;
};

}  // namespace game
