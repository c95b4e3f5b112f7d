#include "account/modes/ChessDeals.h"

#include <algorithm>

#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/RecordLists.h"

namespace game {
namespace {

using TicketType = ChessActorRewardTicketType;

/// 0 or less: no card of his is of any use.
int32_t MissingCards(const ChessActorSchema& actor) {
    return BalanceManager::GetChessBalanceData()->GetReqCardNumForMaxLevel(actor.level) - actor.cardNum;
}

bool IsSelectable(const ChessActorRewardTicketUnitData& unit, TicketType type, const List<Ptr<ChessActorSchema>>& actors) {
    const Ptr<ChessActorSchema> own = FindRecord(actors, &ChessActorSchema::race, unit.race);
    return type == TicketType::Actor ? !own : own && MissingCards(*own) > 0;
}

}  // namespace

Deal ChessDeals::ChargePaidCoin(int32_t amount) {
    const int32_t price = Saturated(int64_t(amount) * BalanceManager::GetChessBalanceData()->crystalPerOneChessPaidCoin);
    return {AnalyticsActionType::ChargeChessPaidCoin,
            {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, price),
             GameResourceDataUtil::MakePointReward(GameResourceType::ChessPaidCoin, amount)}};
}
Deal ChessDeals::UseTicket(int32_t itemType, int32_t count) {
    return {AnalyticsActionType::UseChessActorRewardTicket, {GameResourceDataUtil::MakeMaterialCost(itemType, count)}};
}

GameResources ChessDeals::SelectRewards(const ChessActorRewardTicketData& ticket, int32_t idx, int32_t count, MersenneTwister& random,
                                        List<Ptr<ChessActorSchema>>& actors) {
    const auto type = TicketType(ticket.ticketType);
    const auto& units = ticket.unitDatas;
    GameResources rewards = Empty;
    for (int32_t i = 0; i < count; ++i) {
        List<int32_t> chances = Empty;
        bool isAnyLeft = false;
        for (const auto& unit : units) {
            const bool isLeft = IsSelectable(*unit, type, actors);
            chances.push_back(isLeft ? unit->chance : 0);
            isAnyLeft = isAnyLeft || isLeft;
        }
        if (!isAnyLeft) {
            if (ticket.substituteReward) rewards.push_back(RewardMaker::MakeGameResource(*ticket.substituteReward, {}, random));
            continue;
        }
        const int32_t chosen = ticket.canSelectReward ? idx : GotchaSelector::SelectIndex(random, chances);
        if (chosen < 0 || chosen >= int32_t(units.size())) return nullptr;

        const ChessActorRewardTicketUnitData& unit = *units[size_t(chosen)];
        const Ptr<ChessActorSchema> own = FindRecord(actors, &ChessActorSchema::race, unit.race);
        const int32_t cards = type == TicketType::Actor ? 0 : own ? std::min(ticket.rewardAmount, MissingCards(*own)) : ticket.rewardAmount;
        const auto reward = GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, cards);
        reward->chessActorCardRace = unit.race;
        reward->chessActorLevel = unit.level;
        rewards.push_back(reward);
        if (own) own->cardNum += cards;
        else
            actors.push_back(
                std::make_shared<ChessActorSchema>(ChessActorSchema{.race = unit.race, .level = unit.level, .cardNum = cards}));
    }
    return rewards;
}

}  // namespace game
