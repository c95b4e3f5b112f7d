#pragma once

#include "account/economy/Deal.h"

namespace game {

class MersenneTwister;
struct ActorFoodData;
struct TeamSchema;

enum class CanEatResultType : int32_t { OK, Err, MaxSatiety, SyncPointLimit, NotMaxSatiety };

/// What heroes gain by eating.
///
/// All abilities of a hero climb one ladder of sync points, shares of what each can reach: none gets past the next rung before the others
/// are there. The rungs that all have passed are the hero's gourmet level.
class FoodDataUtil {
public:
    static CanEatResultType CanEat(const ActorSchema& hero, int32_t consumableFoodType);
    /// The rung to which the amount leads next; the last one at the end.
    static int32_t CalcSyncPointIdx(int32_t race, int32_t abilityType, int32_t amount);
    /// Of the weakest ability. The gourmet level is one more.
    static int32_t CalcMinSyncPointIdx(const ActorSchema& hero);
    /// What the ability may reach before that rung is passed.
    static int32_t CalcAbilityCap(const ActorFoodData& data, int32_t abilityType, int32_t syncPointIdx);
    static bool IsMaxAllAmounts(const ActorSchema& hero);
    /// Nothing is wasted on whoever has nothing left to gain, not even a digestive.
    static bool IsWorthEating(const ActorSchema& hero, int32_t consumableFoodType) {
        return !IsMaxAllAmounts(hero) && CanEat(hero, consumableFoodType) == CanEatResultType::OK;
    }
    /// Some dishes are no hero's, awake or not: they are for selling.
    static bool IsEaten(int32_t dishType);
    /// Who of the company would eat such a dish: best somebody whom it helps now. Null: nobody who is awake likes it.
    static Ptr<ActorSchema> FindEater(const TeamSchema& team, int32_t dishType);

    /// The least and the most that a meal which he likes gives him now, and by how much it fills him. Where he can't eat it yet, what it
    /// would give later.
    static Tuple2 GetGain(const ActorSchema& hero, int32_t consumableFoodType);
    static Tuple2 GetFilling(const ActorSchema& hero, int32_t consumableFoodType);
    /// One meal: what the ability gains, and by how much satiety changes. Nothing for food that the hero doesn't know.
    static Tuple2 GetRandomIncAmountAndSatietyByEat(const ActorSchema& hero, int32_t consumableFoodType, MersenneTwister& random);
    /// The hero has eaten what it may eat.
    static Deal Eat(ActorSchema& hero, int32_t consumableFoodType, int32_t incAmount, int32_t incSatiety);
};

}  // namespace game
