#include "account/modes/ArenaDeals.h"

#include "core/Global.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "engine/record/Copy.h"

namespace game {

Deal ArenaDeals::Start(int32_t gameType, bool isHelper, const List<Hired>& hired) {
    const ArenaBalanceData& arena = *BalanceManager::GetArenaBalanceData();
    Deal deal;
    switch (GameType::GetCategory(gameType)) {
        case GameCategoryType::Dominion:
            deal.cause = AnalyticsActionType::StartDominion;
            break;
        case GameCategoryType::Raid:
            deal.cause = AnalyticsActionType::StartRaid;
            break;
        case GameCategoryType::WorldBoss:
            deal.cause = AnalyticsActionType::StartWorldBoss;
            break;
        default:
            break;
    }
    if (!isHelper) deal.costs = arena.GetCosts(gameType);
    for (const Hired& hero : hired) {
        if (Global::IsMyHeroBotTeamId(hero.teamId)) continue;
        if (const GameResourceData* cost = arena.GetUserBotCost(gameType, hero.grade, hero.awkLevel, hero.isFriend))
            deal.costs.push_back(Clone(*cost));
    }
    return deal;
}

Deal ArenaDeals::Revive(int32_t gameType) {
    Deal deal;
    deal.cause = AnalyticsActionType::CreateArenaReviveTicket;
    if (const auto cost = BalanceManager::GetArenaBalanceData()->CreateReviveCost(gameType)) deal.costs.push_back(cost);
    return deal;
}

}  // namespace game
