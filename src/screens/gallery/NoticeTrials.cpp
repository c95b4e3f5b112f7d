// What comes by itself while somebody plays: notices of the operator, of friends, of the company's own luck.

#include "account/social/ChatMessage.h"
#include "account/social/GameNotice.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "engine/text/Format.h"
#include "screens/chat/UIChatNotification.h"
#include "screens/economy/UIWandererShopOpenAlert.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/guild/GuildWeeklyPopups.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/inn/AlchemyPopups.h"
#include "screens/inn/UIInnRelationInfo.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/social/BroadcastNotices.h"
#include "screens/startup/UIPushAgreementAlert.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

/// The operator has something to say, and takes back what he has said before.
void Tell(SDK::GameNotice::Kind kind) {
    // Both notice trials come through here and differ only in the kind they pass. The notice is
    // handed over in a list of one, since Receive takes several at once.
    const auto notice = std::make_shared<SDK::GameNotice>();
    notice->_id = Global::CreateObjectId();  // never seen before
    notice->type = kind;
    notice->msg = Localizer::LT("ui.gallery.notice");
    notice->active = true;
    BroadcastNotices::Instance().Receive({notice});
}
// The message is put together by hand and given straight to UIChatNotification. Its room is held
// by a pointer, so a ChatRoom has to be made before the room type can be written.
void ShowWord() {
    ChatMessage said;
    said.room = std::make_shared<ChatRoom>();
    said.room->roomType = ChatRoomType::Channel;
    said.userId = "somebody";
    said.nickname = Format("{0}#4", Samples::CompanyName(0));
    said.message = Localizer::LT("ui.gallery.said");
    said.timestamp = Now();
    UIChatNotification::Tell(said);
}

// The plus before a lambda makes it a plain function pointer, the same kind of thing as &ShowWord,
// which works only as long as the lambda captures nothing. What stands inside a lambda runs when
// the trial is called and not when this table is built; so the alchemy rows are read late, and
// there must be at least one, since front() needs it.
const PopupTrial trials[] = {
    {"UIAlert", +[] { UIAlert::Refuse("code.raidroomview.6"); }},
    {"UIRewardAlert",
     +[] { UIRewardAlert::Show(Localizer::LTFormat("ui.reward.ofkew", Localizer::LT("GameResourceName_140") + " +30"), false); }},
    {"UINoticeAlert", +[] { Tell(SDK::GameNotice::Scrolling); }},
    {"UINoticeAlertOnce", +[] { Tell(SDK::GameNotice::Once); }},
    {"UIChatNotification", &ShowWord},
    {"UIWandererShopOpenAlert",
     +[] {
    // The shop is announced with a time that never comes before the alert is shown; the answer
    // given to the alert is ignored.
    UIWandererShopOpenAlert::Push(TimeUtil::Never);
    UIWandererShopOpenAlert::Show([](bool) {});
}},
    {"UIAwakeningOpenAlert", &UIAwakeningOpenAlert::Show},
    {"UIBattlePowerChangeNotice", +[] { UIBattlePowerChangeNotice::Show(1638, 1986); }},
    {"UIGuildMemberWeeklyAchievementAlert", +[] { UIGuildMemberWeeklyAchievementAlert::Show(300); }},
    {"UIAlchemyAlert", +[] { UIAlchemyAlert::Show(*ItemRows().alchemyDatas.front()); }},
    {"UIInnRelationAlert", &UIInnRelationAlert::Show},
    {"UIPushAgreementAlert", &UIPushAgreementAlert::Show},
};

}  // namespace
}  // namespace game
