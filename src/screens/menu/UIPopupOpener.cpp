#include "screens/menu/UIPopupOpener.h"

#include "account/social/MailSchemaUtil.h"
#include "engine/object/Members.h"
#include "screens/menu/Ways.h"
#include "screens/social/GameNoticeUtil.h"
#include "screens/social/UIGameNoticePopup.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIPopupOpener)
METHODS(UIPopupOpener, ShowNoticePopup, ShowContentsLockedNoticePopup, ShowContentsLockedNoticeAlert, ShowOptionPopup, ShowGameNoticePopup,
        ShowMailBox)

static String LockedText() { return Localizer::LT("code.uipopupopener.1"); }

void UIPopupOpener::ShowNoticePopup(const String& message) { UINoticePopup::Show(message); }
void UIPopupOpener::ShowContentsLockedNoticePopup() { UINoticePopup::Show(LockedText()); }
void UIPopupOpener::ShowContentsLockedNoticeAlert() { SayNotOpenYet(); }
void SayNotOpenYet() { UIAlert::Show(LockedText()); }
void UIPopupOpener::ShowOptionPopup() { Ways::options(); }
void UIPopupOpener::ShowMailBox() { Ways::mailBox(MailSchemaType::TeamMail); }

bool Ways::IsGuildAvailable() {
    if (!isGuildAvailable) SayNotOpenYet();
    return isGuildAvailable && isGuildAvailable();
}

void UIPopupOpener::ShowGameNoticePopup() {
    GameNoticeUtil::SyncGameNotices([](const List<Ptr<GameNoticeSchema>>& notices) {
        UIGameNoticePopup::Show(notices, [](UIPopupResult) { GameNoticeUtil::onRead()(); });
    });
}

}  // namespace game
