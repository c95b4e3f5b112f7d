/*
 * Runs three kinds of popup: a reminder to collect, a notice before repeated battles and a request
 * for a store review. The reminder and the request first ask saved data whether they may appear;
 * if not, they call the callback at once, so that the caller's flow goes on. The player's answers
 * go back into that data and decide whether a later call shows anything.
 */
#include "screens/parts/menu/UIContentsNoticePopup.h"

#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "core/GlobalSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/NotificationRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {
// The name becomes the end of a text key in `CheckAndShow`, so a new or renamed value needs a text
// to match.
RECORD_ENUM_NAMED(UIContentsNoticePopup::ContentsType, "ContentsType", Alchemy)
MEMBERS(UIContentsNoticePopup, labelMsg)
METHODS(UIContentsNoticePopup, MoveContents)

bool UIContentsNoticePopup::CheckContents(ContentsType type) {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    const NotificationBalanceData* data = BalanceManager::GetNotificationBalanceData();
    if (type != ContentsType::Alchemy || !save || !data || !UnlockDescTool::IsUnlocked(UnlockId::Alchemy)) return false;
    const int64_t now = Now();
    // The time is the one that a Yes in `CheckAndShow` stores: with an interval of 100 and 60 gone
    // by since, nothing is shown.
    if (!save->ShouldShowContentsNoticePopup(int32_t(type)) ||
        now - save->GetContentsNoticeTime(int32_t(type)) < data->contentsNoticeInterval)
        return false;
    const TeamSchema& team = Team();
    // Slots can be null. One filled slot with a reward ready is enough.
    for (const auto& slot : team.alchemies)
        if (slot && team.GetAlchemyRewardCount(slot->slotIdx, now) > 0) return true;
    return false;
}

void UIContentsNoticePopup::CheckAndShow(ContentsType type, Func<void()> callback) {
    if (!CheckContents(type)) {
        if (callback) callback();
        return;
    }
    auto* popup = UIPopupBase::Show<UIContentsNoticePopup>("Ui/Popup/ContentsNoticePopup", [type, callback](UIPopupResult result) {
        if (TeamSaveData* save = Session::Instance().TeamSaveData()) {
            // Yes starts the interval anew, while every other result silences this type for today.
            // The save is looked up again because this runs later, once the popup has its result.
            if (result == UIPopupResult::Yes) save->SetContentsNoticeTime(int32_t(type), Now());
            else save->DisableContentsNoticePopupToday(int32_t(type));
        }
        if (callback) callback();
    });
    if (!popup) return;
    popup->_type = type;
    // For Alchemy the key is `ContentsNoticePopup_Alchemy`.
    const char* name = EnumNames(&type)->NameOf(int32_t(type));
    Write(popup->labelMsg, Localizer::LT(std::string("ContentsNoticePopup_") + name));
}

void UIContentsNoticePopup::MoveContents() {
    if (openContents) openContents(_type);
    else UIAlert::Refuse("code.uicontentsnoticepopup.1");
    // Answers Yes even if no way was set, so the interval starts in that case too.
    Yes();
}

// ---- repeated battles ----

MEMBERS(UIContinuousBattleNoticePopup)

void UIContinuousBattleNoticePopup::ShowCommonPopup(UIPopupCallback callback) {
    // Both variants share one class and differ in their layout; the answer goes straight to the
    // caller.
    UIPopupBase::Show<UIContinuousBattleNoticePopup>("Ui/Popup/ContinuousBattleNoticePopup", std::move(callback));
}
void UIContinuousBattleNoticePopup::ShowAdventurePopup(UIPopupCallback callback) {
    UIPopupBase::Show<UIContinuousBattleNoticePopup>("Ui/Popup/AdventureContinuousBattleNoticePopup", std::move(callback));
}

// ---- the store ----

MEMBERS(UIWriteToStoreReviewPopup)
METHODS(UIWriteToStoreReviewPopup, OnClickWriteReviewButton, OnClickNextTimeButton, OnClickNotWriteButton)

void UIWriteToStoreReviewPopup::Show(UIPopupCallback callback) {
    // 0 and 1 still ask; from `NeverAgain` on, the caller gets Close without seeing a popup.
    const int32_t asked = GlobalSaveData::Instance().SuggestToWriteReview();
    if (asked >= NeverAgain) {
        if (callback) callback(UIPopupResult::Close);
        return;
    }
    auto* popup = UIPopupBase::Show<UIWriteToStoreReviewPopup>("Ui/Popup/WriteToStoreReviewPopup", std::move(callback));
    if (popup) popup->cachedSuggestToWriteReview = asked;
}

void UIWriteToStoreReviewPopup::OnClickWriteReviewButton() {
    GlobalSaveData::Instance().SetSuggestToWriteReview(NeverAgain);
    if (const CdnRegionConfig* region = CdnConfigManager::Instance().SelectedRegionConfig()) OpenAddress(region->market_url);
    Ok();
}
void UIWriteToStoreReviewPopup::OnClickNextTimeButton() {
    // Goes on from the count read when the popup was shown: the first delay makes 0 into 1, the
    // second makes 1 into 2, which equals `NeverAgain`.
    GlobalSaveData::Instance().SetSuggestToWriteReview(cachedSuggestToWriteReview + 1);
    Close();
}
void UIWriteToStoreReviewPopup::OnClickNotWriteButton() {
    GlobalSaveData::Instance().SetSuggestToWriteReview(NeverAgain);
    Close();
}

}  // namespace game
