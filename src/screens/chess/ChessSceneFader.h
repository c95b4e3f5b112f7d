#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"

namespace engine {
class UIWidget;
}

namespace game {

/// Darkens the whole table for a moment: before a duel, and between its last blow and what it was worth.
class ChessSceneFader : public Component {
    COMPONENT(ChessSceneFader, Component)
public:
    /// 0 is at once.
    void FadeIn(float seconds) { Fade(1, 0, seconds); }
    void FadeOut(float seconds) { Fade(0, 1, seconds); }

private:
    void Fade(float from, float to, float seconds);
    Ref<UIWidget> fadeTarget;
    TweenHandle _fade;
};

}  // namespace game
