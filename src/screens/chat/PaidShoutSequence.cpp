/*
 * Sells a single shout. Ask shows the price, PostCheck looks at the resources, and Execute fetches
 * a token, sends the shout and pays with that token. The token stays in given until it is paid,
 * beyond the life of the sequence, so a later one can settle what an earlier one left open. While
 * isAsking is set, HandleError answers yes, because a refused payment is then an expected answer.
 */
#include "screens/chat/PaidShoutSequence.h"

#include "account/social/ShoutDeals.h"
#include "account/team/PerCompany.h"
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

namespace {

/// For the last shout, until it is paid.
struct Token {
    int64_t tick = 0;
    String token = Empty;
};
// An empty token means that nothing is owed.
const PerCompany<Token> given;

}  // namespace

void UIChatPaidShoutPopup::Show(UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIChatPaidShoutPopup>("Ui/Popup/Chat/ChatPaidShoutPopup", std::move(callback));
    const auto& cost = BalanceManager::Get<ChatBalanceData>()->paidShoutCost;
    // Shows the first cost alone; with none the label stays as it is.
    if (popup && !cost.empty()) Write(popup->labelCost, Format("{0:N0}", cost[0]->point));
}

void PaidShoutSequence::Offer(const String& msg, const String& extras, Func<void(bool)> callback) {
    // Must be a shared_ptr, as the steps call shared_from_this. Nobody keeps it here: the
    // callbacks that hold self keep it alive between the answers.
    std::make_shared<PaidShoutSequence>(msg, extras)->RunSequence(ResultCallback([callback](bool isOut) { callback(isOut); }));
}

void PaidShoutSequence::Ask(ResultCallback report) {
    UIChatPaidShoutPopup::Show([report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
void PaidShoutSequence::PostCheck(ResultCallback report) { CheckResources(report, BalanceManager::Get<ChatBalanceData>()->paidShoutCost); }

/// The servers take no other shout before one that is out is paid, and its answer may have got lost with the chat's line.
void PaidShoutSequence::Execute(ResultCallback report) {
    const auto self = std::static_pointer_cast<PaidShoutSequence>(shared_from_this());
    if (given->token.empty()) return Shout(report);
    isAsking = true;
    // The result of the old payment is not looked at, but it may have used up resources. So
    // PostCheck runs once more before a new shout goes out.
    Pay([self, report](bool) { self->PostCheck([self, report](bool canPay) { canPay ? self->Shout(report) : report(false); }); });
}

void PaidShoutSequence::Shout(const ResultCallback& report) {
    // Execute may have set it for the old payment. From here on errors are no longer expected.
    isAsking = false;
    // The same tick goes with the token request, the shout and the payment, so it is taken once
    // and kept next to the token.
    const int64_t tick = Now();
    const auto self = std::static_pointer_cast<PaidShoutSequence>(shared_from_this());
    AskServer<GameRequest::GetChatPaidShoutToken>({tick}, [self, report, tick](const auto& answer) {
        *given = {tick, answer.token};
        const auto waits = std::make_shared<ProgressBlock>(Empty);  // a second one on top of it would put him out of the game
        // The callback holds waits, so the block stays up until the chat has answered and the
        // callback is let go.
        SDK::Chat::SendShoutMessage(self->msg, self->extras, tick, answer.token, [self, report, waits](bool isOut) {
            if (isOut) return self->Pay(report);
            // No answer doesn't prove that the shout isn't out, so the payment decides: if it is
            // accepted, the shout counts as done, otherwise the player is told that it failed.
            self->isAsking = true;
            self->Pay([report](bool isPaid) { isPaid ? report(true) : Refuse(report, "code.uichatcontextmsg.1"); });
        });
    }, [report] { report(false); });
}

void PaidShoutSequence::Pay(const ResultCallback& report) {
    Send<GameRequest::UseChatPaidShoutToken>(report, {given->tick, given->token}, [](const auto&, int64_t) {
        // Reached with the answer to the payment. Only here is the token cleared, so until then
        // the next Execute tries to pay it first.
        UIChatContextMsg::MarkShout();
        *given = {};
        return ShoutDeals::Pay(*Team().chat);
    });
}

}  // namespace game
