#pragma once

#include "core/Game.h"
#include "engine/ui/UIWidget.h"

namespace game {

/// Dots that lead from one's own company in the bracket to its leader in the middle. None while the list has scrolled it away.
class UIBracketWay : public UIWidget {
    COMPONENT(UIBracketWay, UIWidget)
public:
    Ref<GameObject> from;
    Ref<GameObject> leftEnd, rightEnd;  // of a way that comes from that side

protected:
    void Prepare() override;
    void Draw(UIQuads& quads) override;

private:
    Vec2 start, end;
    bool isSeen = false;
};

}  // namespace game
