/*
 * Moves the active children of a row together, 6 units apart, in their order.
 */
#include "ui/TabRow.h"

#include <optional>

#include "engine/object/GameObject.h"
#include "engine/ui/UIWidget.h"

namespace game {

void CloseRanks(const GameObject& row) {
    constexpr float Gap = 6;
    std::optional<float> left;
    for (const auto& child : row.Children()) {
        if (!child->widget) continue;
        Vec3 place = child->LocalPosition();
        const Rect shape = child->widget->LocalRect();
        // Taken from the first child with a widget even if that one is hidden, so the row's left
        // edge stays put.
        if (!left) left = place.x + shape.x;
        if (!child->ActiveSelf()) continue;
        place.x = *left - shape.x;
        child->SetLocalPosition(place);
        *left += shape.width + Gap;
    }
}

}  // namespace game
