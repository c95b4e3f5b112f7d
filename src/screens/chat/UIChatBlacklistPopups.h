#pragma once

#include "account/social/ChatBlacklistData.h"
#include "screens/chat/UIWhomPopup.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}  // namespace engine

namespace game {

/// Somebody whose words the player doesn't read.
class UIChatBlackListElem : public UIInfo<ChatBlacklistUser> {
    COMPONENT(UIChatBlackListElem, UIInfo<ChatBlacklistUser>)
    LAYOUT_ASKS((None, Name), (Always))
public:
    void OnEvent_ClickRemove();
    Func<void(const ChatBlacklistUser&)> onRemove;

protected:
    void OnRefresh() override;
};
class UIChatBlackList : public UIList<UIChatBlackListElem, ChatBlacklistUser> {
    COMPONENT(UIChatBlackList, UIList<UIChatBlackListElem, ChatBlacklistUser>)
};

class UIChatBlacklistManagePopup : public UIPopupBase {
    COMPONENT(UIChatBlacklistManagePopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void OnEvent_AddClick();

private:
    void Refresh();
    void Remove(const ChatBlacklistUser& user);
    Ref<UIChatBlackList> chatBlackList;
    Ref<UILabel> labelCount;
    Ref<GameObject> objNobody;
};

/// Blocks a company by its name, with or without its number.
class UIChatBlacklistAddPopup : public UIWhomPopup {
    COMPONENT(UIChatBlacklistAddPopup, UIWhomPopup)
public:
    static void Show(UIPopupCallback callback);
    /// Nothing of what that company says or has said is seen from then on.
    static void Block(const String& teamId, const String& name);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;
};

}  // namespace game
