#include "screens/startup/UISelectLanguagePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UILanguageListElem, labelNameOn, labelNameOff)
MEMBERS(UILanguageList)
MEMBERS(UISelectLanguagePopup, btnClose, listLanguage)
METHODS(UISelectLanguagePopup, OnSelectedLanguageListElem, Confirm)

void UILanguageListElem::OnRefresh() {
    const String name = SystemLanguageUtil::GetLanguageNameBySystemLanguage(Source());
    for (const Ref<UILabel>& label : {labelNameOn, labelNameOff})
        if (label) label->SetText(name);
}

UISelectLanguagePopup* UISelectLanguagePopup::Show(SystemLanguageId initial, bool cancelable, UIPopupCallback callback) {
    UISelectLanguagePopup* popup = ViewLoader::IsBeforeContent()
                                       ? ShowFromResource<UISelectLanguagePopup>("_Prefab/LoginSelectLanguagePopup", std::move(callback))
                                       : UIPopupBase::Show<UISelectLanguagePopup>("Ui/Popup/SelectLanguagePopup", std::move(callback));
    if (popup) popup->Init(initial, cancelable);
    return popup;
}

void UISelectLanguagePopup::Choose(SystemLanguageId initial, Func<void(SystemLanguageId)> chosen) {
    const auto popup = std::make_shared<Ref<UISelectLanguagePopup>>();
    *popup = Show(initial, false, [popup, initial, chosen](UIPopupResult) { chosen(*popup ? (*popup)->selected : initial); });
}

void UISelectLanguagePopup::Init(SystemLanguageId initialLanguage, bool canCancel) {
    initial = selected = initialLanguage;
    cancelable = canCancel;
    if (btnClose) btnClose->SetActive(cancelable);
    if (!cancelable) outsideTouchResult = UIPopupResult::None;
    if (!listLanguage) return;
    const auto languages = SystemLanguageUtil::SupportedSystemLanguages();
    listLanguage->SetSourceList(List<SystemLanguageId>(languages.begin(), languages.end())).Renew();
    listLanguage->SelectAndFocus([this](UILanguageListElem& element) { return element.Source() == initial; });
}

void UISelectLanguagePopup::Confirm() { CloseWithResult(cancelable && selected == initial ? UIPopupResult::Close : UIPopupResult::Yes); }

}  // namespace game
