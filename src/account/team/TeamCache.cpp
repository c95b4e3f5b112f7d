/*
 * Holds what was fetched for the signed-in account and answers from it while it is fresh enough.
 * The lists of inviters and recommended teams are checked against the friends in the shared team
 * record. Counts of shop currency are filled at the first question, and the equipment collection
 * is kept sorted for binary search.
 */
#include "account/team/TeamCache.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/MinigameRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"

namespace game {

static int64_t RecommendationInterval() {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    // With an interval of 0 the list counts as old at each check.
    return data ? data->recommendFriendRefreshInterval : 0;
}

TeamCache::TeamCache(Ptr<TeamSchema> team) : RecommendedFriendTeamsCache(RecommendationInterval()), _teamSchema(std::move(team)) {}

void TeamCache::RemoveAllInvalidCachedInviterTeamSchemas() {
    // This lowers the remembered server count along with the list, so that the shorter list
    // doesn't look out of step and cause another fetch.
    InviterTeamsCache.RemoveAllDatas([this](const TeamSchema& team) { return _teamSchema->FindFriend(team._id) != nullptr; });
}
void TeamCache::RemoveAllInvalidCachedRecommendedFriendTeamSchemas() {
    RecommendedFriendTeamsCache.RemoveAllDatas([this](const TeamSchema& team) { return _teamSchema->FindFriend(team._id) != nullptr; });
}

void TeamCache::ClearFlagPvpOpponentsCache() {
    LastFlagPvpOpponentRefreshTime = 0;
    FlagPvpOpponentsCache = nullptr;
}
void TeamCache::ClearFlagPvpTopRankingCache() {
    LastFlagPvpTopRankingRefreshTime = 0;
    FlagPvpTopRankingCache = nullptr;
}

void TeamCache::SetShopEvents(const List<Ptr<ShopEventSchema>>& shopEvents) {
    // The old list isn't cleared first, so a shop missing from the new one keeps its event.
    for (const auto& event : shopEvents)
        if (event) PutRecord(_shopEvents, &ShopEventSchema::shopType, event);
}

int32_t TeamCache::GetCachedEventShopCostCount(int32_t itemType) {
    // Once stored, a count no longer follows the team's items. After a change it has to be
    // updated, set or cleared.
    if (!_cachedEventShopCostCountMap.Contains(itemType)) UpdateCachedEventShopCostCount(itemType);
    return _cachedEventShopCostCountMap.ValueOf(itemType);
}
void TeamCache::UpdateCachedEventShopCostCount(int32_t itemType) {
    const auto stack = FindRecord(_teamSchema->items, &ItemSchema::type, itemType);
    SetCachedEventShopCostCount(itemType, stack ? stack->count : 0);
}

void TeamCache::InitEquipCollection(const List<int32_t>& itemTypes) {
    _equipCollection = List<int32_t>(itemTypes.begin(), itemTypes.end());
    std::sort(_equipCollection.begin(), _equipCollection.end());
}
void TeamCache::AddEquipCollection(int32_t itemType) {
    // Before the collection is loaded an addition is dropped; otherwise a list of one type would
    // pass for the whole collection.
    if (!IsEquipCollectionValid()) return;
    const auto at = std::lower_bound(_equipCollection.begin(), _equipCollection.end(), itemType);
    // The insertion point keeps the order that the search relies on: 20 goes between 10 and 30,
    // and a second 20 is ignored.
    if (at == _equipCollection.end() || *at != itemType) _equipCollection.insert(at, itemType);
}

void TeamCache::SetCachedMiniGameRank(int32_t type, int32_t totalRank, int32_t myRank, int32_t myScore, int64_t now) {
    _cachedMiniGameRankMap[type] = {totalRank, myRank, myScore, now};
}
const TeamCache::CachedMiniGameRank* TeamCache::FindCachedMiniGameRank(int32_t type, int64_t now) const {
    const CachedMiniGameRank* known = _cachedMiniGameRankMap.Find(type);
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    const MiniGameData* game = games ? games->GetMiniGameData(MiniGameType(type)) : nullptr;
    // A rank of exactly ten minutes is still good.
    if (!known || !game || known->cachedTime + 600000 < now) return nullptr;
    const auto periodOf = [game](int64_t tick) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(game->miniGamePlan.get(), tick).start; };
    // Both times must fall into a period with the same start, so a rank one minute old is refused
    // if a new period has begun since.
    return periodOf(known->cachedTime) == periodOf(now) ? known : nullptr;
}

}  // namespace game
