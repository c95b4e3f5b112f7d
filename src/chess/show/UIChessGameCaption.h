#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"

namespace engine {
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

/// A few words that flash over the board: somebody strikes back, somebody can't move. They go on time, however slow the duel runs.
class UIChessGameCaption : public Component {
    COMPONENT(UIChessGameCaption, Component)
public:
    static void Show(const String& text);
    static void Close();

protected:
    void OnCreate() override;

private:
    void HideImmediately();
    Ref<UIPanel> alphaPanel;
    float duration = 1.2f;
    Ref<UILabel> label;
    TweenHandle _alphaDesc;
};

}  // namespace game
