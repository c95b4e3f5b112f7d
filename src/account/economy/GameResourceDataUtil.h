#pragma once

#include "data/RewardRecords.h"

namespace game {

class MersenneTwister;
struct TeamSchema;

using GameResources = List<Ptr<GameResourceData>>;

/// Costs and rewards: making them, adding them up, and whether an account can pay and hold them.
///
/// All of them are one record, whatever they are. Lists may be null and hold null; none of these changes its lists. Sums are made in
/// 64 bits and end at the largest int32.
class GameResourceDataUtil {
public:
    // ---- kinds ----
    static bool IsPointType(int32_t type);  // counted in `point`
    static bool IsExpType(int32_t type);
    static constexpr bool IsGuildPointType(int32_t type) { return type == int32_t(GameResourceType::GCoin); }

    // ---- making one ----
    static Ptr<GameResourceData> MakePoint(GameResourceType type, GameResourceOpType op, int32_t point, int32_t raceType = 0,
                                           int32_t level = 0);
    static Ptr<GameResourceData> MakePointReward(GameResourceType type, int32_t point, int32_t raceType = 0, int32_t level = 0);
    static Ptr<GameResourceData> MakePointCost(GameResourceType type, int32_t point, int32_t raceType = 0);
    static Ptr<GameResourceData> MakeActor(int32_t raceType, int32_t grade, GameResourceOpType op);
    static Ptr<GameResourceData> MakeActorReward(int32_t raceType, int32_t grade) {
        return MakeActor(raceType, grade, GameResourceOpType::Reward);
    }
    /// Without an item when the data don't know the type.
    static Ptr<GameResourceData> MakeMaterial(int32_t itemType, GameResourceOpType op, int32_t amount);
    static Ptr<GameResourceData> MakeMaterialReward(int32_t itemType, int32_t amount) {
        return MakeMaterial(itemType, GameResourceOpType::Reward, amount);
    }
    static Ptr<GameResourceData> MakeMaterialCost(int32_t itemType, int32_t amount) {
        return MakeMaterial(itemType, GameResourceOpType::Cost, amount);
    }
    /// Holds that very item.
    static Ptr<GameResourceData> MakeItem(const Ptr<ItemSchema>& item, GameResourceOpType op);
    static Ptr<GameResourceData> MakeItemReward(const Ptr<ItemSchema>& item) { return MakeItem(item, GameResourceOpType::Reward); }
    static Ptr<GameResourceData> MakeItemCost(const Ptr<ItemSchema>& item) { return MakeItem(item, GameResourceOpType::Cost); }
    static Ptr<GameResourceData> MakeGotcha(int32_t gotchaId, GameResourceOpType op);

    // ---- lists ----
    static GameResources GetCosts(const GameResources& resources);
    static GameResources GetRewards(const GameResources& resources);
    static int32_t GetTotalPointCost(const GameResources& resources, GameResourceType type);
    static int32_t GetTotalPointReward(const GameResources& resources, GameResourceType type);
    static List<int32_t> GetPointCosts(const GameResources& resources, GameResourceType type);
    static List<int32_t> GetPointRewards(const GameResources& resources, GameResourceType type);
    /// Copies of the items that are paid or won; stackable ones of a type as one.
    static List<Ptr<ItemSchema>> GetItemCosts(const GameResources& resources);
    static List<Ptr<ItemSchema>> GetItemRewards(const GameResources& resources);
    static GameResources GetItemCostsToGameResource(const GameResources& resources);
    static GameResources GetGotchaCosts(const GameResources& resources);
    static GameResources GetGotchaRewards(const GameResources& resources);
    /// Each kind once, in the place of its first; heroes and equipment stay single. All copies.
    static GameResources MergeGameResources(const GameResources& resources);
    static GameResources GetMultipliedResources(const GameResources& resources, int32_t factor);
    /// By how much the record changes the count of its item.
    static int32_t ChangedAmount(const GameResourceData& resource, int32_t times);

    // ---- what an account can pay ----
    /// One cost for each thing that is lacking, with the amount that is. Throws when a gacha is to be paid.
    static GameResources GetRequiredCosts(const GameResources& costs, const TeamSchema& team, int64_t serverTick);
    static Ptr<GameResourceData> GetRequiredCost(const Ptr<GameResourceData>& cost, const TeamSchema& team, int64_t serverTick);
    static bool CanPayCosts(const GameResources& costs, const TeamSchema& team, int64_t serverTick) {
        return GetRequiredCosts(costs, team, serverTick).empty();
    }
    static bool CanPayCost(const Ptr<GameResourceData>& cost, const TeamSchema& team, int64_t serverTick) {
        return !GetRequiredCost(cost, team, serverTick);
    }

    // ---- what it can hold ----
    /// Rewards that don't fit. What begins below a limit may pass it.
    static GameResources GetOverflowRewards(const GameResources& rewards, const TeamSchema& team);
    static bool CanApplyRewards(const GameResources& rewards, const TeamSchema& team) { return GetOverflowRewards(rewards, team).empty(); }
    static bool CanApplyGameResources(const GameResources& resources, const TeamSchema& team, int64_t serverTick) {
        return CanPayCosts(GetCosts(resources), team, serverTick) && CanApplyRewards(GetRewards(resources), team);
    }
    /// What is lacking, then what doesn't fit.
    static GameResources GetNotAppliableGameResources(const GameResources& resources, const TeamSchema& team, int64_t serverTick);
    static Ptr<GameResourceData> GetNotAppliableGameResource(const Ptr<GameResourceData>& resource, const TeamSchema& team,
                                                             int64_t serverTick);
};

/// Builds a list of costs and rewards: GameResourceDataSet().AddPointCost(Gold, 500).AddActorReward(race, 3).ToList().
class GameResourceDataSet {
public:
    GameResources& ToList() { return gameResources; }  // the set's own

    GameResourceDataSet& Add(const GameResources& resources) {
        gameResources.insert(gameResources.end(), resources.begin(), resources.end());
        return *this;
    }
    GameResourceDataSet& Add(const List<GameResources>& lists) {
        for (const GameResources& list : lists) Add(list);
        return *this;
    }
    GameResourceDataSet& Add(const Ptr<GameResourceData>& resource) {
        gameResources.push_back(resource);
        return *this;
    }
    GameResourceDataSet& AddPointReward(GameResourceType type, int32_t point) {
        return Add(GameResourceDataUtil::MakePointReward(type, point));
    }
    GameResourceDataSet& AddPointCost(GameResourceType type, int32_t point) {
        return Add(GameResourceDataUtil::MakePointCost(type, point));
    }
    GameResourceDataSet& AddActorReward(int32_t raceType, int32_t grade) {
        return Add(GameResourceDataUtil::MakeActorReward(raceType, grade));
    }
    GameResourceDataSet& MakeMaterialReward(int32_t itemType, int32_t amount) {
        return Add(GameResourceDataUtil::MakeMaterialReward(itemType, amount));
    }
    GameResourceDataSet& MakeMaterialCost(int32_t itemType, int32_t amount) {
        return Add(GameResourceDataUtil::MakeMaterialCost(itemType, amount));
    }
    GameResourceDataSet& MakeItemReward(const Ptr<ItemSchema>& item) { return Add(GameResourceDataUtil::MakeItemReward(item)); }
    GameResourceDataSet& MakeItemCost(const Ptr<ItemSchema>& item) { return Add(GameResourceDataUtil::MakeItemCost(item)); }

private:
    GameResources gameResources = Empty;
};

}  // namespace game
