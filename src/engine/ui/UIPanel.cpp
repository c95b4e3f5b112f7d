/*
 * Holds a panel's place in the drawing order and works out the region it shows. Depth and sorting
 * order only mark the order in UISystem as stale; nothing is sorted here. ClipRect is the base of
 * the rest: corners and visibility tests are derived from it. A panel is known to UISystem and to
 * its own object while it is enabled.
 */
#include "engine/ui/UIPanel.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UIPanel, depth, sortingOrder, alpha, clips, clipCenter, clipSize, clipSoftness)

void UIPanel::SetDepth(int value) {
    depth = value;
    GetWorld().Service<UISystem>().orderStale = true;
}
void UIPanel::SetSortingOrder(int value) {
    sortingOrder = value;
    GetWorld().Service<UISystem>().orderStale = true;
}
void UIPanel::SetClip(Vec2 center, Vec2 size) {
    clipCenter = center;
    clipSize = size;
}

Rect UIPanel::ClipRect() const {
    if (clips) {
        // With a size of 400 by 400 around 0 and an offset of -50 in y, the region runs from -250
        // to 150.
        const Vec2 center = clipCenter + clipOffset;
        return {center.x - clipSize.x / 2, center.y - clipSize.y / 2, clipSize.x, clipSize.y};
    }
    UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!camera) return {-640, -360, 1280, 720};
    const Mat4 inverse = Object().WorldMatrix().Inverted();
    // Two opposite corners of the window, given in shares, are brought below this object. min and
    // abs make a proper rectangle whichever corner comes out lower.
    const Vec3 a = inverse.Point(camera->ToWorld({0, 1})), b = inverse.Point(camera->ToWorld({1, 0}));
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

void UIPanel::WorldCorners(Vec3 (&corners)[4]) const {
    const Rect r = ClipRect();
    const Mat4& m = Object().WorldMatrix();
    corners[0] = m.Point({r.x, r.y, 0});
    corners[1] = m.Point({r.x, r.y + r.height, 0});
    corners[2] = m.Point({r.x + r.width, r.y + r.height, 0});
    corners[3] = m.Point({r.x + r.width, r.y, 0});
}

bool UIPanel::IsVisible(Vec3 worldPoint) const {
    const Vec3 p = Object().WorldMatrix().Inverted().Point(worldPoint);
    return ClipRect().Contains({p.x, p.y});
}

bool UIPanel::IsVisible(const UIWidget& widget) const {
    Vec3 mine[4], its[4];
    WorldCorners(mine);
    widget.WorldCorners(its);
    // Compares lower left with upper right in world x and y, so it is exact while neither is
    // turned. Edges that only touch don't count as seen.
    return its[2].x > mine[0].x && its[0].x < mine[2].x && its[2].y > mine[0].y && its[0].y < mine[2].y;
}

void UIPanel::OnEnable() {
    GetWorld().Service<UISystem>().panels.push_back(this);
    Object().panel = this;
}

void UIPanel::OnDisable() {
    std::erase(GetWorld().Service<UISystem>().panels, this);
    // Another panel may have taken this place meanwhile; its entry must stay.
    if (Object().panel == this) Object().panel = nullptr;
}

}  // namespace engine
