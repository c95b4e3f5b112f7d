/*
 * Asks for a nickname: OnTyped switches the look by whether there is one, and CheckWhenClose
 * decides whether an answer may close the popup.
 */
#include "ui/UINicknamePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UINicknamePopup, inputId, switcherHasName)
METHODS(UINicknamePopup, OnTyped)

UINicknamePopup* UINicknamePopup::Show(bool canNo, UIPopupCallback callback) {
    UINicknamePopup* popup = UIPopupBase::Show<UINicknamePopup>("Ui/Popup/NicknamePopup", std::move(callback));
    if (!popup) return nullptr;
    popup->_canNo = canNo;
    popup->OnTyped();
    return popup;
}

void UINicknamePopup::OnTyped() { Switch(switcherHasName, !Typed().empty()); }
// A field that shows its placeholder counts as empty, so the hint isn't taken for a name.
String UINicknamePopup::Typed() const { return inputId && inputId->Text() != inputId->Placeholder() ? inputId->Text() : String(Empty); }

void UINicknamePopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(_canNo);
    // Stored before the answer, so that the callback can already read it through Nickname.
    _nickname = Typed();
    answer(!_nickname.empty());
}

}  // namespace game
