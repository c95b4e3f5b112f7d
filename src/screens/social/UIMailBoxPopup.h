#pragma once

#include "engine/base/Hook.h"
#include "screens/social/UIMailInfo.h"
#include "ui/UIPopupBase.h"

namespace game {

struct MailBoxUtil {
    /// Asks what has come since the last time. `callback` gets all of the team's letters, or null when the server couldn't be asked.
    static void SyncMailBox(Func<void(const List<Ptr<MailSchema>>&)> callback);
    /// Notices first, then what is unread, then what is new.
    static void DefaultSorter(List<Ptr<MailSchema>>& mails);
    /// Whether the player's position in his house lets him open its letters. Told by the houses; without them it doesn't.
    static inline Hook<bool()> mayConfirmGuildMail{"MailBoxUtil::mayConfirmGuildMail", "houses"};
};

/// The team's letters, or those to its house.
class UIMailBoxPopup : public UIPopupBase {
    COMPONENT(UIMailBoxPopup, UIPopupBase)
public:
    static UIMailBoxPopup* Show(MailSchemaType mailSchemaType, UIPopupCallback callback);
    void RefreshMailList();

    void MailOpen(UIMailListElem& elem);
    void OnConfirmAll();
    void NoticeHasNotMail();

private:
    void ShowMails();

    Ref<UIMailList> mailList;
    Ref<GameObject> allConfirmOnBtn, allConfirmOffBtn, notHaveMailNotice;
    Ref<UILabel> labelMailCount;
    Ptr<UISwitcherByBool> switcherIsHouse;
    MailSchemaType _mailSchemaType{};
};

/// One letter, opened.
class UIMailPopup : public UIPopupBase {
    COMPONENT(UIMailPopup, UIPopupBase)
public:
    static UIMailPopup* Show(const Ptr<MailSchema>& mail, UIPopupCallback callback);
    void OnConfirm();

private:
    void Init(const Ptr<MailSchema>& mail);
    Ref<UIMailInfo> mailInfo;
};

}  // namespace game
