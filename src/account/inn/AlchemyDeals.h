#pragma once

#include "account/economy/Deal.h"

namespace game {

class MersenneTwister;
struct AlchemyData;
struct AlchemySchema;

/// The inn's kettles: each brews one recipe, as often as it was told, while heroes stand by it and stir. For each step there is a question,
/// whether anything but the price stands in its way, and the step itself, as in ActorGrowth.
class AlchemyDeals {
public:
    /// The key of the words that tell why not. Null: nothing stands in the way.
    using Obstacle = const char*;

    static const AlchemyData* RecipeOf(const AlchemySchema* kettle);  // null: it has none
    /// It brews, and isn't done with all.
    static bool IsBrewing(const TeamSchema& team, int32_t slotIdx, int64_t now);
    static GameResources GetCosts(const AlchemyData& recipe, int32_t tryCnt);
    /// Of so many batches. `rate`: what the heroes add, in percent. A card for any hero is one of theirs.
    static GameResources GetRewards(const AlchemyData& recipe, int32_t rate, int32_t count, const List<int32_t>& raceTypes,
                                    MersenneTwister& random);
    /// Of all that is done in a kettle now.
    static GameResources GetRewards(const TeamSchema& team, int32_t slotIdx, int64_t now, MersenneTwister& random);

    // ---- recipe ----
    static Obstacle ToChangeRecipe(const TeamSchema& team, int32_t slotIdx, int32_t gameResourceType, int32_t itemType, int64_t now);
    static void ChangeRecipe(TeamSchema& team, int32_t slotIdx, int32_t gameResourceType, int32_t itemType);
    static Obstacle ToRemoveRecipe(const TeamSchema& team, int32_t slotIdx, int64_t now);
    static void RemoveRecipe(TeamSchema& team, int32_t slotIdx);

    // ---- who stirs: a hero stands at one kettle only. Without a hero the place gets free ----
    static Obstacle ToChangeActor(const TeamSchema& team, int32_t slotIdx, int32_t actorSlotIdx, const String& actorId, int64_t now);
    static void ChangeActor(TeamSchema& team, int32_t slotIdx, int32_t actorSlotIdx, const String& actorId);

    // ---- brewing ----
    static Obstacle ToStart(const TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t now);
    static Deal Start(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t startTime);
    /// For all that isn't done yet. Empty: there is nothing to hurry.
    static GameResources GetImmediateCosts(const TeamSchema& team, int32_t slotIdx, int64_t now);
    static Deal Finish(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int32_t immediateCnt, const GameResources& costs);
    /// What was done is taken; `tryCnt` batches are left, the first of which began at `startTime`. What came is told by the answer.
    static Deal Collect(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t startTime);
};

}  // namespace game
