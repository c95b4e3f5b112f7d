/*
 * Compares the four numbers with the sprite's border on every update and sets it only when they
 * differ, so animated values take effect.
 */
#include "ui/CustomSpriteBorder.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(CustomSpriteBorder, borderLeft, borderRight, borderTop, borderBottom)

void CustomSpriteBorder::OnEnable() { _sprite = Object().Get<UISprite>(); }

void CustomSpriteBorder::OnUpdate() {
    if (!_sprite || !_sprite->HasPicture()) return;
    // The order is left, bottom, right, top, not that of the fields.
    const Vec4 border{float(borderLeft), float(borderBottom), float(borderRight), float(borderTop)};
    if (!(_sprite->CustomBorder() == border)) _sprite->SetCustomBorder(border);
}

}  // namespace game
