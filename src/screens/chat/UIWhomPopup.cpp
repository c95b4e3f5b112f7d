/*
 * Takes the typed text before the first '#', trimmed, as the name ("Ann#12" gives "Ann"), and sets
 * the switcher by whether any is left.
 */
#include "screens/chat/UIWhomPopup.h"

#include "engine/ui/UIInput.h"
#include "text/StringUtil.h"

namespace game {

MEMBERS(UIWhomPopup, input, switcherHasName)
METHODS(UIWhomPopup, OnTyped)

void UIWhomPopup::OnStart() {
    UIPopupBase::OnStart();
    OnTyped();
}
String UIWhomPopup::Name() const { return StringUtil::Trimmed(input->Text().View().substr(0, input->Text().find('#'))); }
void UIWhomPopup::OnTyped() { Switch(switcherHasName, !Name().empty()); }

}  // namespace game
