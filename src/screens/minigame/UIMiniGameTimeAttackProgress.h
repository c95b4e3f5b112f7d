#pragma once

#include "battle/show/effect/ShakeManager.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UIWidget;
}  // namespace engine

namespace game {

/// The time that a game still gives: a gauge that empties, and in the last minute a clock that grows restless.
class UIMiniGameTimeAttackProgress : public Component {
    COMPONENT(UIMiniGameTimeAttackProgress, Component)
public:
    /// Null without a template.
    static UIMiniGameTimeAttackProgress* Show(GameObject& parent, float duration);
    /// `progress` 0: all of `duration` is left, 1: nothing.
    void SetProgress(float progress, float duration);
    void Hide() { Object().SetActive(false); }

private:
    void Flicker();

    Ref<GameObject> clock;  // slides along x, from `range.y` to `range.x`
    Ref<UIWidget> icon;     // what it stands in shakes
    Vec2 range;
    Ref<UIProgressBar> progressGauge;
    Ref<UILabel> labelRemainTime;
    Ptr<ShakeConfig> shakeConfig;
    Color flickerColor{1, 1, 1, 1};
    bool _flickers = false;
    int32_t _seconds = -1;  // that the label shows
};

}  // namespace game
