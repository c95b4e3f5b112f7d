#include "ui/UIMessagePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "text/UILabelLocalString.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIMessagePopup, labelTitle, labelMessage, labelYes, labelYes2, labelNo, switcherIsOneButton)

UIMessagePopup* UIMessagePopup::Show(UIPopupCallback callback) {
    if (ViewLoader::IsBeforeContent()) return ShowFromResource<UIMessagePopup>("_Prefab/LoginMessagePopup", std::move(callback));
    return UIPopupBase::Show<UIMessagePopup>("Ui/Popup/MessagePopup", std::move(callback));
}

UIMessagePopup* UIMessagePopup::Show(const String& message, UIPopupCallback callback) {
    return Show(nullptr, message, nullptr, nullptr, std::move(callback));
}
UIMessagePopup* UIMessagePopup::Show(const String& title, const String& message, UIPopupCallback callback) {
    return Show(title, message, nullptr, nullptr, std::move(callback));
}
UIMessagePopup* UIMessagePopup::Show(const String& title, const String& message, const String& yes, const String& no,
                                     UIPopupCallback callback) {
    UIMessagePopup* popup = Show(std::move(callback));
    if (popup) popup->Set(title, message, yes, no, false);
    return popup;
}
UIMessagePopup* UIMessagePopup::ShowButtonSwapped(const String& title, const String& message, const String& yes, const String& no,
                                                  UIPopupCallback callback) {
    UIMessagePopup* popup = Show(std::move(callback));
    if (popup) popup->Set(title, message, yes, no, true);
    return popup;
}

void UIMessagePopup::SetMessage(const String& message) {
    if (labelMessage) UILabelLocalString::Replace(*labelMessage, message);
}

void UIMessagePopup::UseRoomOfTitle(const Ref<UILabel>& title, const Ref<UILabel>& message) {
    if (!title || !message || !title->Text().empty()) return;
    const auto top = [](const UILabel& label) { return label.Object().LocalPosition().y + label.LocalRect().y + label.LocalRect().height; };
    message->Object().SetLocalPosition(message->Object().LocalPosition() + Vec3{0, (top(*title) - top(*message)) / 2, 0});
}

void UIMessagePopup::Set(const String& title, const String& message, const String& yes, const String& no, bool buttonSwapped) {
    const auto set = [](const Ref<UILabel>& label, const String& text) {
        if (label && !text.empty()) UILabelLocalString::Replace(*label, text);
    };
    set(labelTitle, title);
    set(labelMessage, message);
    UseRoomOfTitle(labelTitle, labelMessage);
    const bool one = no.empty();
    set(one ? labelYes : labelYes2, yes);
    if (!one && !(no == OwnNo)) set(labelNo, no);
    if (switcherIsOneButton) switcherIsOneButton->Switch(one);
    if (one || !buttonSwapped || !labelYes2 || !labelNo) return;
    UIGrid* grid = labelYes2->Object().GetInParent<UIGrid>();
    UIButton *first = labelNo->Object().GetInParent<UIButton>(), *second = labelYes2->Object().GetInParent<UIButton>();
    if (!grid || !first || !second) return;
    grid->sorting = UISorting::Name;
    first->Object().SetName("0_NO");
    second->Object().SetName("1_YES");
    grid->Reposition();
}

}  // namespace game
