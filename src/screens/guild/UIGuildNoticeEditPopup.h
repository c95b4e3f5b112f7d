#pragma once

#include "screens/guild/HouseWords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

/// The notice of the player's house. Whoever may writes another one.
class UIGuildNoticeEditPopup : public UIPopupBase {
    COMPONENT(UIGuildNoticeEditPopup, UIPopupBase)
public:
    /// The callback hears Ok when another notice hangs there now, whatever button has closed the popup.
    static void Show(UIPopupCallback callback);
    static bool MayWrite();
    void OnEvent_NoticeChange();
    void OnEvent_ViewEditClick();
    void OnEvent_EditCancelClick();
    void OnEvent_EditSaveClick();

    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;

private:
    void Init();
    void Refresh();
    bool HasOtherWords() const;
    void ShowNotice();
    void Send(const String& notice);

    Ref<UIInput> editModeInput;
    Ref<UILabel> viewModeLabel;
    Ref<GameObject> viewModeObj, editModeObj, saveActiveObj, saveInactiveObj;
    Ptr<UISwitcherByBool> switcherMayWrite;
    HouseWords words{HouseWords::Notice};
    bool _isEditMode = false;
    String _replaced;  // what hung there when the player began to write
    Ptr<bool> _isChanged = std::make_shared<bool>(false);
};

}  // namespace game
