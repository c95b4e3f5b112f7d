/*
 * Three exchanges with the server: tickets used, a piece levelled up, paid coin charged. The
 * static starters hand their arguments to a flow, whose steps each end by calling report. For
 * tickets, Ask must settle _idx before Execute sends it. Costs and the deal given to Send come
 * from the same ChessDeals functions, so that what is checked and what is booked can't drift
 * apart.
 */
#include "screens/chess/ChessSequences.h"

#include "account/item/ItemDescTool.h"
#include "account/modes/ChessDeals.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/TeamRecords.h"
#include "screens/chess/UIChessTicketPopups.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/requests/ChessRequests.h"
#include "server/requests/ShopRequests.h"
#include "ui/ViewLoader.h"

namespace game {

void UseChessActorRewardTicketSequence::Run(int32_t itemType, int32_t count, ResultCallback callback) {
    StartFlow<UseChessActorRewardTicketSequence>(std::move(callback), itemType, count);
}
void UseChessActorRewardTicketSequence::RunDeffered(int32_t itemType, int32_t count, DefferedExecutionResultCallback callback) {
    StartFlow<UseChessActorRewardTicketSequence>(std::move(callback), itemType, count);
}

void UseChessActorRewardTicketSequence::PreCheck(ResultCallback report) {
    // A deferred ticket comes with another request, so its cost can't be held against what the
    // team owns now.
    if (DefferedExecution()) report(true);
    else CheckResources(report, ChessDeals::UseTicket(_itemType, _count).costs);
}

void UseChessActorRewardTicketSequence::Ask(ResultCallback report) {
    const ChessActorRewardTicketData* ticket = ChessRows().FindChessActorRewardTicketData(_itemType);
    // A ticket without a row ends with false. One that leaves no choice passes with true, and _idx
    // stays -1.
    if (!ticket || !ticket->canSelectReward) return report(ticket != nullptr);
    const auto self = std::static_pointer_cast<UseChessActorRewardTicketSequence>(shared_from_this());
    // The popup answers later, so the callback holds self to keep the sequence and its _idx alive.
    // Closing it without a choice gives no index and reports false.
    UIChessActorSelectionRewardTicketPopup::Choose(_itemType, DefferedExecution(), [self, report](std::optional<int32_t> idx) {
        if (idx) self->_idx = *idx;
        report(idx.has_value());
    });
}

void UseChessActorRewardTicketSequence::Execute(ResultCallback report) {
    const auto self = std::static_pointer_cast<UseChessActorRewardTicketSequence>(shared_from_this());
    Send<GameRequest::UseChessActorRewardTicket>(report, {_itemType, _idx, _count}, [this](const auto&, int64_t) {
        return ChessDeals::UseTicket(_itemType, _count);
    }, [self, report](const auto& answer, const auto&) {
        const ChessActorRewardTicketData* ticket = ChessRows().FindChessActorRewardTicketData(self->_itemType);
        if (!ticket->canSelectReward)
            return UIChessActorRandomRewardTicketPopup::Show(self->_itemType, answer.rewards, [report](UIPopupResult) { report(true); });
        UIRewardPopup::Show(ItemDescTool::GetItemName(self->_itemType), answer.rewards, [self, report](UIPopupResult) {
            report(true);
            // Asked after report(true), so that a change of view begun by the callback also ends
            // the chain. The next run takes the same count and the same report, which is therefore
            // called once more for each round; its own PreCheck tests the costs again.
            const bool mayGoOn = !self->DefferedExecution() && !ViewLoader::Instance().IsLoading();
            if (mayGoOn && Team().CountItemByItemType(self->_itemType) > 0) Run(self->_itemType, self->_count, report);
        });
    });
}

void LevelUpChessActorSequence::Run(int32_t race, int32_t incLevel, ResultCallback callback) {
    StartFlow<LevelUpChessActorSequence>(std::move(callback), race, incLevel);
}
void LevelUpChessActorSequence::Execute(ResultCallback report) {
    // The deal depends on the state of the team, so it is worked out inside the lambda, from the
    // team as it is when Send asks.
    Send<GameRequest::LevelUpChessActor>(report, {_race, _incLevel},
                                         [this](const auto&, int64_t) { return ChessDeals::LevelUp(Team(), _race, _incLevel); });
}

void ChargeChessPaidCoinSequence::Run(int32_t id, int32_t amount, ResultCallback callback) {
    StartFlow<ChargeChessPaidCoinSequence>(std::move(callback), id, amount);
}
// The amount alone decides the costs; _id goes only into the request.
void ChargeChessPaidCoinSequence::PreCheck(ResultCallback report) { CheckResources(report, ChessDeals::ChargePaidCoin(_amount).costs); }
void ChargeChessPaidCoinSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChargeChessPaidCoin>(report, {_id, _amount},
                                           [this](const auto&, int64_t) { return ChessDeals::ChargePaidCoin(_amount); });
}

}  // namespace game
