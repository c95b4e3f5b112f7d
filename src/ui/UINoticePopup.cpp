/*
 * Opens a plain notice and writes its texts. The overloads with texts build on the one without:
 * the popup is made first, from the template that suits the current view, and Set writes its
 * labels afterwards.
 */
#include "ui/UINoticePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/UILabelLocalString.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UINoticePopup, labelTitle, labelMessage)

UINoticePopup* UINoticePopup::Show(UIPopupCallback callback) {
    return ViewLoader::IsBeforeContent() ? ShowFromResource<UINoticePopup>("_Prefab/LoginNoticePopup", std::move(callback))
                                         : UIPopupBase::Show<UINoticePopup>("Ui/Popup/NoticePopup", std::move(callback));
}
UINoticePopup* UINoticePopup::Show(const String& message, UIPopupCallback callback) { return Show(nullptr, message, std::move(callback)); }
UINoticePopup* UINoticePopup::Show(const String& title, const String& message, UIPopupCallback callback) {
    UINoticePopup* popup = Show(std::move(callback));
    // A popup that couldn't be opened comes back as null, and its caller gets that null, too.
    if (popup) popup->Set(title, message);
    return popup;
}

void UINoticePopup::Set(const String& title, const String& message) {
    if (labelTitle && !title.empty()) UILabelLocalString::Replace(*labelTitle, title);
    if (labelMessage && !message.empty()) UILabelLocalString::Replace(*labelMessage, message);
    // Comes last, because the layout depends on which of the two labels have text by now.
    UIMessagePopup::UseRoomOfBoth(labelTitle, labelMessage);
}

}  // namespace game
