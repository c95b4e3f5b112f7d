#pragma once

#include "engine/scene/SceneCamera.h"

namespace engine {

class UIPanel;

/// Shows the models and effects below its object among the widgets, straight on and in their true size: what is one unit of the
/// world wide covers 360 units of the interface. They are clipped with the panel above the object.
class UISolids : public Component {
    COMPONENT(UISolids, Component)
public:
    /// Its place among the panels. UIPanel::DrawingOrder() + 100 is between that panel and the next; -1: above the panel it belongs to.
    int32_t drawingOrder = -1;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UISystem;
    int Order() const;
    /// Brings `view` up to date: what stands within this part of the world, seen from the front.
    const SceneView& See(Renderer& renderer, const Rect& part);

    const UIPanel* panel = nullptr;  // the nearest above, as of the last frame
    std::vector<Drawable*> found;    // kept for their memory
    SceneItems items;
    SceneView view;
};

}  // namespace engine
