#pragma once

#include "account/economy/GameResourceDataUtil.h"

namespace game {

/// Turns the reward generators of the game's data into rewards. All luck comes from the caller's generator, in a fixed order: whoever
/// begins with the same seed gets the same rewards.
class RewardMaker {
public:
    /// For whom and how equipment is made. The races are those of the heroes who are to use it.
    struct Param {
        const List<int32_t>* raceTypes = nullptr;
        int32_t fixedHeroBonusType = 0;
        const List<int32_t>* fixedHeroes = nullptr;
        bool distribute = false;
        String processId;
    };

    /// One reward, without asking for its chance. Null for a generator of nothing.
    static Ptr<GameResourceData> MakeGameResource(const RewardGenData& rewardGen, const Param& param, MersenneTwister& random);
    static GameResources MakeGameResourcesFromAllRewardGenDatas(const List<Ptr<RewardGenData>>& rewardGens, const Param& param,
                                                                MersenneTwister& random);
    static GameResources MakeGameResourcesFromAllRewardGenDatas(const List<Ptr<RewardGenData>>& rewardGens, const List<int32_t>* raceTypes,
                                                                MersenneTwister& random, bool distribute, const String& processId) {
        return MakeGameResourcesFromAllRewardGenDatas(rewardGens, {raceTypes, 0, nullptr, distribute, processId}, random);
    }
    /// The most that each can give: whether it would fit.
    static GameResources MakeMaxGameResourcesFromRewardGenDatas(const List<Ptr<RewardGenData>>& rewardGens);

    /// The lottery: each generator by its chance in thousandths. Of a group no more than its number wins, the rarest first.
    /// Winners follow what `output` holds.
    static void MakeGameResourcesFromRewardGenDatas(const List<Ptr<RewardGenData>>& rewardGens, const List<int32_t>* raceTypes,
                                                    MersenneTwister& random, GameResources& output);
    static GameResources MakeGameResourcesFromRewardGenDatas(const List<Ptr<RewardGenData>>& rewardGens, const List<int32_t>* raceTypes,
                                                             MersenneTwister& random) {
        GameResources output = Empty;
        MakeGameResourcesFromRewardGenDatas(rewardGens, raceTypes, random, output);
        return output;
    }
};

}  // namespace game
