/*
 * Lets the player pick a language and shows each pick in the labels right away. Init fills the
 * list and marks the initial language, a selection is stored and previewed, and Confirm turns it
 * into a result. On closing, CheckWhenClose takes the preview back unless the result is Yes.
 */
#include "screens/startup/UISelectLanguagePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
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
    // The callback is made before Show has returned the popup, so both share a holder that is
    // filled afterwards. If it is empty when the callback runs, the initial language is the
    // answer.
    const auto popup = std::make_shared<Ref<UISelectLanguagePopup>>();
    *popup = Show(initial, false, [popup, initial, chosen](UIPopupResult) { chosen(*popup ? (*popup)->selected : initial); });
}

void UISelectLanguagePopup::Init(SystemLanguageId initialLanguage, bool canCancel) {
    initial = selected = initialLanguage;
    cancelable = canCancel;
    if (btnClose) btnClose->SetActive(cancelable);
    if (!cancelable) outsideTouchResult = UIPopupResult::None;
    if (!listLanguage) return;
    const List<SystemLanguageId> languages = StringResourceManager::Languages();
    // A language that is not in the list could not be marked, so the default takes its place, also
    // for the comparison in Confirm.
    if (!languages.Contains(initial)) initial = selected = SystemLanguageUtil::DefaultSystemLanguage;
    listLanguage->SetSourceList(languages).Renew();
    listLanguage->SelectAndFocus([this](UILanguageListElem& element) { return element.Source() == initial; });
}

void UISelectLanguagePopup::OnSelectedLanguageListElem(UILanguageListElem& element) {
    selected = element.Source();
    StringResourceManager::Preview(selected);
    Localizer::RefreshAllLabels();
}

void UISelectLanguagePopup::SpeakAsBefore() {
    StringResourceManager::Reload();
    Localizer::RefreshAllLabels();
}

void UISelectLanguagePopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    // This also covers Confirm with an unchanged choice, where other languages may have been
    // previewed in between.
    if (result != UIPopupResult::Yes) SpeakAsBefore();
    answer(true);
}

// An unchanged choice counts as Close only if the popup can be cancelled; otherwise it is Yes, as
// the player has then settled on that language.
void UISelectLanguagePopup::Confirm() { CloseWithResult(cancelable && selected == initial ? UIPopupResult::Close : UIPopupResult::Yes); }

}  // namespace game
