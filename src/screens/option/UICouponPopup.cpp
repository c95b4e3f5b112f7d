/*
 * The player types a code here and sends it to the server. Show and OnTyped set a switcher by
 * whether there is a code at all, and Confirm refuses an empty one before it asks. When the server
 * has taken the code, the mailbox is synced and a notice is shown.
 */
#include "screens/option/UICouponPopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "screens/social/UIMailBoxPopup.h"
#include "server/AskServer.h"
#include "server/requests/AccountRequests.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UICouponPopup, inputCode, switcherHasCode)
METHODS(UICouponPopup, Confirm, OnTyped)

UICouponPopup* UICouponPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UICouponPopup>("Ui/Popup/CouponPopup", std::move(callback));
    if (popup) popup->OnTyped();
    return popup;
}

// Spaces around the code do not count: a field that holds only spaces gives an empty code, which
// Confirm refuses.
String UICouponPopup::Code() const { return inputCode ? StringUtil::Trimmed(inputCode->Text()) : String(Empty); }
void UICouponPopup::OnTyped() { Switch(switcherHasCode, !Code().empty()); }

void UICouponPopup::Confirm() {
    const String code = Code();
    if (code.empty()) return UIAlert::Refuse("code.uicouponpopup.1");
    AskServer<GameRequest::UseCoupon>({code}, [self = Ref<UICouponPopup>(this)](const auto&) {
        // The answer may come when the popup is gone, so only the field depends on it; the sync
        // and the notice follow either way.
        if (self) self->inputCode->SetText(Empty);
        MailBoxUtil::SyncMailBox([](const auto&) {});  // the box lights up
        UINoticePopup::Show(Localizer::LT("code.uicouponpopup.2"));
    });
}

}  // namespace game
