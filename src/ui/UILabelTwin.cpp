#include "ui/UILabelTwin.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"

namespace game {

MEMBERS(UILabelTwin, of)

void UILabelTwin::OnLateUpdate() {
    UILabel* label = Object().Get<UILabel>();
    if (label && of && label->Text() != of->Text()) label->SetText(of->Text());
}

}  // namespace game
