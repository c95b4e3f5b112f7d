#pragma once

#include <vector>

#include "engine/ui/UISprite.h"

namespace game {

/// The road that nobody has lit yet: a row of dots on the map.
class UIAdventureMapRoad : public UISprite {
    COMPONENT(UIAdventureMapRoad, UISprite)
public:
    /// From point to point, in units below this widget.
    void Show(const std::vector<Vec2>& way);

protected:
    void Draw(UIQuads& quads) override;

private:
    std::vector<Vec2> dots;
};

}  // namespace game
