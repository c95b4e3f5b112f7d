#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/ui/UIWidget.h"

namespace engine {
class SceneCamera;
class UICamera;
}  // namespace engine

namespace game {

/// Rows of dots that fly from one figure to another and end in a tip, over the stage behind a screen.
class UIAimLines : public UIWidget {
    COMPONENT(UIAimLines, UIWidget)
public:
    struct Line {
        Vec3 from, to;  // in the world
        Color color;
        bool isLarge = false;
        bool operator==(const Line&) const = default;
    };
    /// Lines that are there already aren't drawn anew.
    void Show(std::vector<Line> shown, SceneCamera* seenBy);

    static void AddDot(UIQuads& quads, Vec2 middle, float radius, Color color);

protected:
    void Prepare() override;
    void Draw(UIQuads& quads) override;

private:
    Vec2 Seen(Vec3 place) const;

    std::vector<Line> lines;
    Ref<SceneCamera> gameCamera;
    Ref<UICamera> uiCamera;
    Vec2 drawnAt;  // the first line's start: it moves with the window
};

}  // namespace game
