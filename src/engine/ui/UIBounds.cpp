/*
 * Measures what the widgets of an object tree cover, in the space of another object: BoundsOf
 * inverts that object's matrix once, and AddWidgets grows one UIBounds by every counted widget's
 * four corners.
 */
#include "engine/ui/UIBounds.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/ui/UIWidget.h"

namespace engine {
namespace {

void AddWidgets(const GameObject& object, const Mat4& into, bool withInactive, UIBounds& bounds) {
    // Returns before the children, so the whole branch is left out. A disabled widget below is
    // skipped alone.
    if (object.IsDying() || (!withInactive && !object.IsActive())) return;
    for (const auto& component : object.Components()) {
        const auto* widget = dynamic_cast<const UIWidget*>(component.get());
        if (!widget || !widget->Enabled() || widget->IsDying()) continue;
        Vec3 corners[4];
        widget->WorldCorners(corners);
        for (const Vec3& corner : corners) {
            const Vec3 p = into.Point(corner);
            bounds.Add({p.x, p.y});
        }
    }
    for (const auto& child : object.Children()) AddWidgets(*child, into, withInactive, bounds);
}

}  // namespace

void UIBounds::Add(Vec2 p) {
    // The first point replaces min and max, or their starting values would count as a point.
    min = empty ? p : Vec2{std::min(min.x, p.x), std::min(min.y, p.y)};
    max = empty ? p : Vec2{std::max(max.x, p.x), std::max(max.y, p.y)};
    empty = false;
}

UIBounds BoundsOf(const GameObject& object, const GameObject& relativeTo, bool withInactive) {
    UIBounds bounds;
    AddWidgets(object, relativeTo.WorldMatrix().Inverted(), withInactive, bounds);
    return bounds;
}

}  // namespace engine
