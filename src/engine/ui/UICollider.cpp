/*
 * Gives the rectangle in which an object takes touches, and keeps the collider in the UISystem's
 * list from OnEnable until OnDisable erases it.
 */
#include "engine/ui/UICollider.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UICollider, center, size, fitsWidget, Pressed, Clicked, LongPressed, Dragged, DragEnded, Scrolled, Pinched, Hovered)

Rect UICollider::LocalRect() const {
    if (fitsWidget && Object().widget) return Object().widget->LocalRect();
    // From centre to corner: centre 0 and size 100 begin at -50.
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

void UICollider::OnEnable() { GetWorld().Service<UISystem>().colliders.push_back(this); }
void UICollider::OnDisable() { std::erase(GetWorld().Service<UISystem>().colliders, this); }

}  // namespace engine
