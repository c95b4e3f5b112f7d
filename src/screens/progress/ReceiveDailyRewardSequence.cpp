#include "screens/progress/ReceiveDailyRewardSequence.h"

#include "account/progress/DailyRewardUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "screens/progress/UIRewardPopup.h"
#include "server/requests/AccountRequests.h"

namespace game {

void ReceiveDailyRewardSequence::Run(ResultCallback callback) {
    std::make_shared<ReceiveDailyRewardSequence>()->RunSequence(std::move(callback));
}

void ReceiveDailyRewardSequence::PreCheck(ResultCallback report) {
    if (DailyRewardUtil::CanGetTodayReward(Session::Instance().Team(), TimeUtil::GetCurrentServerTick())) report(true);
    else Refuse(report, "Error_Event_NothingToTake");
}

void ReceiveDailyRewardSequence::Execute(ResultCallback report) {
    Send<GameRequest::ReceiveDailyReward>(
        report, {}, [](const auto&, int64_t now) { return DailyRewardUtil::ReceiveTodayReward(Session::Instance().Team(), now); },
        [report](const auto& answer, const auto&) {
            UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, answer.gotchaRewardsList, {}, [report] { report(true); });
        });
}

}  // namespace game
