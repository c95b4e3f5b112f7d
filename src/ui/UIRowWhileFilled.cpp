/*
 * Hides the row by the alpha of its widget alone; its object stays active, so the check can go on
 * and show the row again once a label gets text.
 */
#include "ui/UIRowWhileFilled.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"

namespace game {

MEMBERS(UIRowWhileFilled, values)

void UIRowWhileFilled::OnLateUpdate() {
    bool isFilled = false;
    for (const Ref<UILabel>& value : values) isFilled |= value && !value->Text().empty();
    if (UIWidget* row = Object().Get<UIWidget>()) row->SetAlpha(isFilled ? 1 : 0);
}

}  // namespace game
