#include "screens/chat/UIWhomPopup.h"

#include "engine/ui/UIInput.h"

namespace game {

MEMBERS(UIWhomPopup, input, switcherHasName)
METHODS(UIWhomPopup, OnTyped)

void UIWhomPopup::OnStart() {
    UIPopupBase::OnStart();
    OnTyped();
}
void UIWhomPopup::OnTyped() { Switch(switcherHasName, !input->Text().empty()); }

}  // namespace game
