#include "ui/UINicknamePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"

namespace game {

MEMBERS(UINicknamePopup, inputId)

UINicknamePopup* UINicknamePopup::Show(bool canNo, UIPopupCallback callback) {
    UINicknamePopup* popup = UIPopupBase::Show<UINicknamePopup>("Ui/Popup/NicknamePopup", std::move(callback));
    if (popup) popup->_canNo = canNo;
    return popup;
}

void UINicknamePopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(_canNo);
    const String name = inputId ? inputId->Text() : String();
    if (name.empty() || name == inputId->Placeholder()) return answer(false);
    _nickname = name;
    answer(true);
}

}  // namespace game
