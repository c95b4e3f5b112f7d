/*
 * Gives buttons plain methods that open popups, options and the mailbox. Most hand the call
 * straight on; the game notices are fetched first.
 */
#include "screens/menu/UIPopupOpener.h"

#include "account/social/MailSchemaUtil.h"
#include "engine/object/Members.h"
#include "screens/parts/menu/Ways.h"
#include "screens/social/GameNoticeUtil.h"
#include "screens/social/UIGameNoticePopup.h"
#include "text/Localizer.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIPopupOpener)
METHODS(UIPopupOpener, ShowNoticePopup, ShowContentsLockedNoticePopup, ShowContentsLockedNoticeAlert, ShowOptionPopup, ShowGameNoticePopup,
        ShowMailBox)

void UIPopupOpener::ShowNoticePopup(const String& message) { UINoticePopup::Show(message); }
void UIPopupOpener::ShowContentsLockedNoticePopup() { UINoticePopup::Show(Localizer::LT("code.uipopupopener.1")); }
void UIPopupOpener::ShowContentsLockedNoticeAlert() { SayNotOpenYet(); }
void UIPopupOpener::ShowOptionPopup() { Ways::options(); }
void UIPopupOpener::ShowMailBox() { Ways::mailBox(MailSchemaType::TeamMail); }

// The popup opens only when the sync answers, and it gets the list even if that is empty. Closing
// it calls onRead, so whoever listens there learns that the notices were seen.
void UIPopupOpener::ShowGameNoticePopup() {
    GameNoticeUtil::SyncGameNotices([](const List<Ptr<GameNoticeSchema>>& notices) {
        UIGameNoticePopup::Show(notices, [](UIPopupResult) { GameNoticeUtil::onRead()(); });
    });
}

}  // namespace game
