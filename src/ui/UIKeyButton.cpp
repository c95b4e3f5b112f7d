/*
 * Passes a click of the button on this object on, with the component's own key.
 */
#include "ui/UIKeyButton.h"

#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"

namespace game {

MEMBERS(UIKeyButton, key, OnClick)

void UIKeyButton::OnStart() {
    if (UIButton* button = Object().Get<UIButton>()) button->OnClick.Add(this, [this] { OnClick(key); });
}

}  // namespace game
