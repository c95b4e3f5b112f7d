#pragma once

#include <vector>

#include "engine/ui/UIWidget.h"

namespace engine {

/// Owns the widgets below it, down to the next panel: one place in the drawing order, one alpha, one clipping region.
class UIPanel : public Component {
    COMPONENT(UIPanel, Component)
public:
    int Depth() const { return depth; }
    void SetDepth(int value);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }

    bool Clips() const { return clips; }
    void SetClips(bool value) { clips = value; }
    /// Centre and size of the region, in units below this object, without the scroll offset.
    Vec2 ClipCenter() const { return clipCenter; }
    Vec2 ClipSize() const { return clipSize; }
    void SetClip(Vec2 center, Vec2 size);
    /// Moves with the content while it scrolls, against the object's own movement.
    Vec2 ClipOffset() const { return clipOffset; }
    void SetClipOffset(Vec2 value) { clipOffset = value; }
    Vec2 ClipSoftness() const { return clipSoftness; }
    /// The region as it clips now, as a rectangle below this object. Without clipping: the whole screen.
    Rect ClipRect() const;
    void WorldCorners(Vec3 (&corners)[4]) const;  // 0 lower left, 1 upper left, 2 upper right, 3 lower right
    bool IsVisible(Vec3 worldPoint) const;
    bool IsVisible(const UIWidget& widget) const;  // any part of it

    /// Its place among all panels of its camera, so that effects can stand between two: they take this plus 100.
    int DrawingOrder() const { return drawingOrder; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UISystem;
    friend class UIWidget;
    int depth = 0, sortingOrder = 0;
    float alpha = 1;
    bool clips = false;
    Vec2 clipCenter, clipSize{400, 400}, clipOffset, clipSoftness;
    int drawingOrder = 0;
    std::vector<UIWidget*> widgets;  // in drawing order; made anew when the tree changes
};

}  // namespace engine
