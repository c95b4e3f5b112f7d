#pragma once

#include "account/economy/Deal.h"

namespace game {

class MersenneTwister;
struct AlchemyData;
struct AlchemySchema;
struct ItemCraftCondData;

/// How a kettle stands at a moment.
struct KettleState {
    enum class Phase : int32_t { Locked, Empty, Idle, Boiling, Done };  // Idle: it has a recipe, and waits for a light
    Phase phase = Phase::Empty;
    int32_t ready = 0;      // batches that can be taken out, also while others boil
    int64_t batchLeft = 0;  // milliseconds of the batch that boils,
    int64_t left = 0;       // and of all
    float share = 0;        // how far that batch is

    /// One millisecond longer: a batch is done only after its last one.
    int64_t UntilDone() const { return batchLeft + 1; }
};

/// The inn's kettles: each brews one recipe, as often as it was told, while heroes stand by it and stir. For each step there is a question,
/// whether anything but the price stands in its way, and the step itself, as in ActorGrowth.
class AlchemyDeals {
public:
    /// The key of the words that tell why not. Null: nothing stands in the way.
    using Obstacle = const char*;

    static const AlchemyData* RecipeOf(const AlchemySchema* kettle);  // null: it has none
    /// It brews, and isn't done with all.
    static bool IsBrewing(const TeamSchema& team, int32_t slotIdx, int64_t now);
    static KettleState StateOf(const TeamSchema& team, int32_t slotIdx, int64_t now);
    /// Empty: the company knows enough for it.
    static const ItemCraftCondData* WhyLocked(const AlchemyData& recipe, const TeamSchema& team);
    static int32_t CountFree(const AlchemyData& recipe, const TeamSchema& team);  // kettles that may take it, too
    static GameResources GetCosts(const AlchemyData& recipe, int32_t tryCnt);
    /// What one batch makes. `rate` as below.
    static int32_t GetAmount(const AlchemyData& recipe, int32_t rate);
    static List<Ptr<RewardGenData>> GetProducts(const AlchemyData& recipe, int32_t rate);  // in its amounts
    /// What the heroes add now: those who have begun it, otherwise those who would.
    static int32_t GetBonus(const TeamSchema& team, int32_t slotIdx, int64_t now);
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
    struct Seat {
        int32_t actorSlotIdx;
        String actorId;  // NilId: it is left free
    };
    /// Who would add the most, for each place of its recipe. Empty: nobody has time.
    static List<Seat> ChooseActors(const TeamSchema& team, int32_t slotIdx);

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
