/*
 * Moves caption and sign together by half the width left over, rounded to whole units. `shift`
 * holds what is already applied, so only the difference is added: words 20 narrower than `width`
 * give 10.
 */
#include "ui/UISignedCaption.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"

namespace game {

MEMBERS(UISignedCaption, sign, width)

void UISignedCaption::OnLateUpdate() {
    const UILabel* label = Object().Get<UILabel>();
    if (!label || !sign) return;
    const float wanted = std::round((width - label->PrintedSize().x) / 2);
    if (wanted == shift) return;
    for (GameObject* part : {&Object(), sign.Get()}) part->SetLocalPosition(part->LocalPosition() + Vec3{wanted - shift, 0, 0});
    shift = wanted;
}

}  // namespace game
