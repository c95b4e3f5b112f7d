#pragma once

#include "core/SystemLanguageUtil.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// A language by its own name.
class UILanguageListElem : public UIInfo<SystemLanguageId> {
    COMPONENT(UILanguageListElem, UIInfo<SystemLanguageId>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelNameOn, labelNameOff;  // chosen, and not
};
class UILanguageList : public UIList<UILanguageListElem, SystemLanguageId> {
    COMPONENT(UILanguageList, UIList<UILanguageListElem, SystemLanguageId>)
};

/// The player's choice of a language, asked in the one that is about to be chosen.
class UISelectLanguagePopup : public UIPopupBase {
    COMPONENT(UISelectLanguagePopup, UIPopupBase)
public:
    /// Closes with Yes once another language is chosen. What can't be cancelled always brings one.
    static UISelectLanguagePopup* Show(SystemLanguageId initial, bool cancelable, UIPopupCallback callback);
    /// For the first start: no way round it.
    static void Choose(SystemLanguageId initial, Func<void(SystemLanguageId)> chosen);

    SystemLanguageId SelectedLanguage() const { return selected; }
    void OnSelectedLanguageListElem(UILanguageListElem& element);
    void Confirm();
    /// The player's own language again, when he has thought better of it.
    static void SpeakAsBefore();

protected:
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    void Init(SystemLanguageId initial, bool cancelable);

    Ref<GameObject> btnClose;
    Ref<UILanguageList> listLanguage;
    bool cancelable = true;
    SystemLanguageId initial{}, selected{};
};

}  // namespace game
