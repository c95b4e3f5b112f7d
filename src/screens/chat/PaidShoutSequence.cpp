#include "screens/chat/PaidShoutSequence.h"

#include "account/social/ShoutDeals.h"
#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/UIChatContextMsg.h"
#include "screens/chat/UIChatPaidShoutPopup.h"
#include "server/AskServer.h"
#include "server/requests/ChatRequests.h"
#include "ui/OptionalParts.h"
#include "ui/ProgressBlock.h"

namespace game {

MEMBERS(UIChatPaidShoutPopup, labelCost)

void UIChatPaidShoutPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChatPaidShoutPopup>("Ui/Popup/Chat/ChatPaidShoutPopup", std::move(callback));
    const auto& cost = BalanceManager::Get<ChatBalanceData>()->paidShoutCost;
    if (popup && !cost.empty()) Write(popup->labelCost, Format("{0:N0}", cost[0]->point));
}

void PaidShoutSequence::Offer(const String& msg, const String& extras, Func<void(bool)> callback) {
    std::make_shared<PaidShoutSequence>(msg, extras)->RunSequence(ResultCallback([callback](bool isOut) { callback(isOut); }));
}

void PaidShoutSequence::Ask(ResultCallback report) {
    UIChatPaidShoutPopup::Show([report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
void PaidShoutSequence::PostCheck(ResultCallback report) { CheckResources(report, BalanceManager::Get<ChatBalanceData>()->paidShoutCost); }

void PaidShoutSequence::Execute(ResultCallback report) {
    const int64_t tick = Now();
    const auto self = std::static_pointer_cast<PaidShoutSequence>(shared_from_this());
    AskServer<GameRequest::GetChatPaidShoutToken>({tick}, [self, report, tick](const auto& answer) {
        const String token = answer.token;
        const auto waits = std::make_shared<ProgressBlock>(Empty);  // a second one on top of it would put him out of the game
        SDK::Chat::SendShoutMessage(self->msg, self->extras, tick, token, [self, report, tick, token, waits](bool isOut) {
            if (isOut) self->Pay(report, tick, token);
            else Refuse(report, "code.uichatcontextmsg.1");  // and nothing is paid
        });
    }, [report] { report(false); });
}

void PaidShoutSequence::Pay(const ResultCallback& report, int64_t tick, const String& token) {
    UIChatContextMsg::MarkShout();
    Send<GameRequest::UseChatPaidShoutToken>(report, {tick, token}, [](const auto&, int64_t) { return ShoutDeals::Pay(*Team().chat); });
}

}  // namespace game
