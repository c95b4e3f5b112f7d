#pragma once

#include "account/economy/AccountEvents.h"
#include "account/economy/GameResourceDataUtil.h"

namespace game {

struct ChessActorSchema;
struct GameResourceApplyParam;

/// How one hero's, item's or the team's experience changed.
struct GameResourceApplyExpResult {
    String _id;
    int32_t oldLevel = 0, oldExp = 0, newLevel = 0, newExp = 0;
    int32_t incExp = 0;
};

/// What reward screens show of the levels gained.
struct GameResourceApplyResult {
    bool isApplied = true;  // false: the list can't be followed, and nothing was changed
    GameResourceApplyExpResult teamExp, hunterExp, cookExp, alcExp;
    List<GameResourceApplyExpResult> heroExps = Empty, itemExps = Empty, actorEnchantExps = Empty;
    List<AchievementStep> achievementSteps = Empty;  // what it counts for

    // Null when it got none.
    const GameResourceApplyExpResult* GetHeroExpResult(std::string_view actorId) const { return Find(heroExps, actorId); }
    const GameResourceApplyExpResult* GetItemExpResult(std::string_view itemId) const { return Find(itemExps, itemId); }
    const GameResourceApplyExpResult* GetActorEnchantExpResult(std::string_view actorId) const { return Find(actorEnchantExps, actorId); }

private:
    static const GameResourceApplyExpResult* Find(const List<GameResourceApplyExpResult>& results, std::string_view id) {
        for (const auto& result : results)
            if (result._id == id) return &result;
        return nullptr;
    }
};

namespace GameRequest {

/// Pays and gives. Whoever applies an answer does so by ApplyAnswer, which also counts for achievements.
class GameRequestUtil {
public:
    /// All of the list or, when it can't be followed to its end, nothing.
    ///
    /// `actorIds` and `itemIds` say who gets hero, enchant and item experience. `applyParam` comes with the answer: the energy, and the ids
    /// that the server gave to new heroes and items. The two last ask for each new or repeated hero to be shown.
    static GameResourceApplyResult ApplyGameResources(AnalyticsActionType actionType, const GameResources& datas, TeamSchema& team,
                                                      int64_t timestamp, const List<String>& actorIds = {},
                                                      const List<String>& itemIds = {}, const GameResourceApplyParam* applyParam = nullptr,
                                                      bool pushActorReward = false, bool pushActorCardReward = false);
    static GameResourceApplyResult ApplyGameResource(AnalyticsActionType actionType, const Ptr<GameResourceData>& data, TeamSchema& team,
                                                     int64_t timestamp, const List<String>& actorIds = {}, const List<String>& itemIds = {},
                                                     const GameResourceApplyParam* applyParam = nullptr, bool pushActorReward = false,
                                                     bool pushActorCardReward = false) {
        return ApplyGameResources(actionType, {data}, team, timestamp, actorIds, itemIds, applyParam, pushActorReward, pushActorCardReward);
    }

    /// What each gacha of the list gave: the server sends only the seed from which it drew. `raceTypes` and `heroCandidates` may be null.
    static List<GameResources> MakeGotchaRewardsList(const GameResources& resources, int32_t startRandSeed, const List<int32_t>* raceTypes,
                                                     const List<int32_t>* heroCandidates);
    static List<GameResources> MakeChessActorGotchaRewardsList(const GameResources& resources, int32_t startRandSeed,
                                                               const List<Ptr<ChessActorSchema>>& chessActors);
    /// What a server sends along: ids for what is new, and the energy afterwards.
    static GameResourceApplyParam MakeApplyParam(const GameResources& resources, const TeamSchema& team, int64_t timestamp);
    /// The same for the account that is signed in, for playing without a server.
    static GameResourceApplyParam MakeMockApplyParam(const GameResources& resources);
};

}  // namespace GameRequest
}  // namespace game
