/*
 * Measures what is really drawn below an object. In walks the children through Look, which adds
 * the corners of each picture and each printed text to the bounds, in the group's units, and keeps
 * the highest alpha among the labels that say something.
 */
#include "ui/SeenParts.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/ui/UILabel.h"

namespace game {
namespace {

void Look(const GameObject& object, const GameObject* except, const Mat4& into, SeenParts& seen) {
    // An inactive object hides its whole branch. A disabled widget below drops only itself; its
    // children are still visited.
    if (&object == except || !object.IsActive()) return;
    if (const UIWidget* widget = object.widget; widget && widget->Enabled()) {
        const auto* label = dynamic_cast<const UILabel*>(widget);
        const Rect place = label ? PrintedPlace(*label) : widget->LocalRect();
        if (label && !label->Text().empty()) seen.alpha = std::max(seen.alpha, label->Alpha());
        // An empty label adds nothing, or its place would widen the bounds.
        if (!label || !label->Text().empty())
            for (const Vec2 corner : {Vec2{place.x, place.y}, Vec2{place.x + place.width, place.y + place.height}}) {
                const Vec3 p = into.Point(object.WorldMatrix().Point({corner.x, corner.y, 0}));
                seen.Add({p.x, p.y});
            }
    }
    for (const auto& child : object.Children()) Look(*child, except, into, seen);
}

}  // namespace

Rect PrintedPlace(const UILabel& label) {
    const Rect whole = label.LocalRect();
    const Vec2 size = label.PrintedSize();
    const TextAlignment side = label.Options().alignment;
    const float spare = whole.width - size.x;
    // A text 80 wide in a label of 200 leaves 120 spare: it starts 120 further right when
    // right-aligned, 60 when centred.
    return {whole.x + (side == TextAlignment::Right    ? spare
                       : side == TextAlignment::Center ? spare / 2
                                                       : 0),
            label.TextOrigin().y - size.y, size.x, size.y};
}

SeenParts SeenParts::In(const GameObject& group, const GameObject* except) {
    SeenParts seen;
    const Mat4 into = group.WorldMatrix().Inverted();
    for (const auto& child : group.Children()) Look(*child, except, into, seen);
    return seen;
}

}  // namespace game
