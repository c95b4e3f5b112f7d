/*
 * Fits a plate to the words around it and centres what stands on a button. Both measure afresh
 * through SeenParts in each late update, and also when enabled, so the first picture is right
 * already.
 */
#include "ui/UIWordsPlate.h"

#include <cmath>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIWidget.h"
#include "ui/SeenParts.h"

namespace game {

MEMBERS(UIWordsPlate)
MEMBERS(UIMiddledButton)

void UIWordsPlate::OnLateUpdate() {
    constexpr Vec2 Air{10, 3};
    UIWidget* plate = Object().Get<UIWidget>();
    if (!plate) return;
    const SeenParts words = SeenParts::In(*Object().Parent(), &Object());
    plate->SetAlpha(words.alpha);  // words that fade take it along
    if (words.alpha <= 0) return;
    // Words of 100 by 20 get a plate of 120 by 26.
    const Vec2 middle = words.Center(), size = words.Size() + Air * 2;
    plate->SetSize(int(std::ceil(size.x)), int(std::ceil(size.y)));
    if (const Vec3 place{middle.x, middle.y, 0}; !(Object().LocalPosition() == place)) Object().SetLocalPosition(place);
}

void UIMiddledButton::OnLateUpdate() {
    const SeenParts seen = SeenParts::In(Object());
    // Rounded, so that less than half a unit aside moves nothing and the parts do not creep.
    const float aside = seen.empty ? 0 : std::round(seen.Center().x);
    if (aside == 0) return;
    for (const auto& part : Object().Children()) part->SetLocalPosition(part->LocalPosition() - Vec3{aside, 0, 0});
}

}  // namespace game
