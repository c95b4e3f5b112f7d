#pragma once

#include "engine/ui/UIWidget.h"

namespace engine {

/// Darkens everything around its rectangle, in the widget's colour: what a guide points at stays light. The hole goes where the
/// object goes.
class UIShade : public UIWidget {
    COMPONENT(UIShade, UIWidget)
protected:
    void Draw(UIQuads& quads) override;

private:
    bool round = true;    // an ellipse that touches the rectangle's sides, else the rectangle
    float softness = 24;  // units from the hole's edge to full darkness
    float reach = 3000;   // units from the middle; more than any window has
};

}  // namespace engine
