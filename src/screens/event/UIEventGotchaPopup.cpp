/*
 * Sells the draws of one event gotcha: it shows the price and the time left, and offers one draw
 * or several at once. Show fills the popup from the row, then starts the countdown and calls
 * Refresh, which works out again what depends on the clock and on the team's means. Both draw
 * buttons end in Draw, and a finished draw leads back to Refresh. The later methods read _data
 * unchecked, so it has to be set before they run.
 */
#include "screens/event/UIEventGotchaPopup.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/CostList.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/UIMessageTooltip.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIEventGotchaPopup, labelName, labelDesc, labelMultipleGotchaCnt, labelEventGotchaRemainedTime, texBg, rewardDescTooltipTarget,
        rewardDescTooltipOffset, costList, switcherCanOpen)
METHODS(UIEventGotchaPopup, OnOpenBtnClicked, OnMultipleOpenBtnClicked, OnRewardDescBtnClicked, ShowChanceInfoPopup, ShowLocations)

namespace {

// The price of all draws together must be payable, not that of each alone: a cost of 10 for 3
// draws is asked as 30.
bool CanPay(const GotchaData& draw, int32_t times) {
    const auto costs = GameResourceDataUtil::GetMultipliedResources(draw.costs, times);
    return GameResourceDataUtil::GetNotAppliableGameResources(costs, Team(), Now()).empty();
}

}  // namespace

int32_t UIEventGotchaPopup::GetMultipleGotchaCnt(const GotchaData& draw) {
    // Goes down from the table's maximum and stops at 2 without testing it. With a maximum of 10
    // and means for 7, the tries at 10, 9 and 8 fail and 7 is returned; with means for 1 the
    // answer is still 2.
    int32_t count = GotchaRows().maxMultipleGotchaCnt;
    while (count > 2 && !CanPay(draw, count)) --count;
    // Matters only when the table's maximum is below 2, as the loop never goes under that.
    return std::max(2, count);
}

void UIEventGotchaPopup::Show(int32_t gotchaId, Func<void()> drawn, UIPopupCallback callback) {
    const GotchaData* data = RowOf::Gotcha(gotchaId);
    // An id without a row opens nothing, and the callback is then not handed on either.
    auto* popup = data ? UIPopupBase::Show<UIEventGotchaPopup>("Ui/Popup/Gotcha/EventGotchaPopup", std::move(callback)) : nullptr;
    if (!popup) return;
    popup->_data = data;
    popup->_openCallback = std::move(drawn);
    popup->labelName->SetText(GotchaDescTool::BuildEventName(GotchaID(gotchaId)));
    popup->labelDesc->SetText(GotchaDescTool::BuildEventDesc2(GotchaID(gotchaId)));
    UINetPicture::Show(popup->texBg, data->eventPopupBannerUrl);
    popup->WatchTime();
    popup->Refresh();
}

void UIEventGotchaPopup::WatchTime() {
    const int64_t left = _data->endPickableTime - Now();
    if (left <= 0) return;
    TimeEventSystem::Attach(Object())
        .SetTimeout("EventGotchaRemainedTime", TimeEventPriority::Medium, left)
        .SetOnUpdate([this](int64_t time) {
        labelEventGotchaRemainedTime->SetText(Localizer::LTFormat("code.uieventgotchapopup.4", TimeFormatter::GetRemainTimeString(time)));
    }).SetOnTime([this](int64_t) {
        labelEventGotchaRemainedTime->SetText(Localizer::LT("code.uispecialdailyrewardpopup.8"));  // it's over
        // Needed for the open switch: the end has been reached, so Refresh now turns it off.
        Refresh();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UIEventGotchaPopup::Refresh() {
    HideRewardDescTooltip();
    ListCosts(costList, _data->costs);
    const int64_t now = Now();
    // The start belongs to the time of sale, the end does not. Means are judged for a single draw
    // here.
    switcherCanOpen->Switch(_data->startPickableTime <= now && now < _data->endPickableTime && CanPay(*_data, 1));
    labelMultipleGotchaCnt->SetText(Localizer::LTFormat("code.uieventgotchapopup.3", GetMultipleGotchaCnt(*_data)));
}

void UIEventGotchaPopup::OnMultipleOpenBtnClicked() { Draw(GetMultipleGotchaCnt(*_data)); }
void UIEventGotchaPopup::Draw(int32_t count) {
    HideRewardDescTooltip();
    EventGotchaSequence::Run(_data, count, {this, [this](bool isDone) {
        // A draw that didn't come about changes nothing, and the caller doesn't hear of it.
        if (!isDone) return;
        if (_openCallback) _openCallback();
        Refresh();
    }});
}

void UIEventGotchaPopup::ShowChanceInfoPopup() {
    HideRewardDescTooltip();
    UIGotchaChanceInfoPopup::Show(_data->gotchaId, nullptr);
}

void UIEventGotchaPopup::ShowLocations() {
    HideRewardDescTooltip();
    // Only the first cost is looked up, so there must be one.
    if (_data->costs.empty()) return;
    // The popup may be gone by the time this answer comes, hence the Ref and its test.
    UIGameResourceLocationInfoPopup::Show(_data->costs[0], nullptr, [self = Ref<UIEventGotchaPopup>(this)](UIPopupResult) {
        if (self) self->Refresh();  // some may have been bought on the spot
    });
}

/// The second touch puts it away.
void UIEventGotchaPopup::OnRewardDescBtnClicked() {
    if (_msgTooltip) return HideRewardDescTooltip();
    const auto beside = std::make_shared<UITooltipParam>();
    beside->showPosPivot = Pivot::Center;
    beside->tooltipPivot = Pivot::BottomLeft;
    beside->offset = rewardDescTooltipOffset;
    const auto id = GotchaID(_data->gotchaId);
    _msgTooltip =
        UIMessageTooltip::Show(*rewardDescTooltipTarget, GotchaDescTool::BuildEventName(id), GotchaDescTool::BuildEventDesc(id), beside);
}
void UIEventGotchaPopup::HideRewardDescTooltip() {
    // The field is emptied before the tooltip goes, so a second call finds nothing to do.
    if (const auto tooltip = std::exchange(_msgTooltip, nullptr)) UITooltipBase::Destroy(tooltip->Object());
}
void UIEventGotchaPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    HideRewardDescTooltip();
    answer(true);
}

}  // namespace game
