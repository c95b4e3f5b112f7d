/*
 * Works out whether a hero may eat a food, how much an ability and satiety would change, and
 * applies the meal. Each ability's amount is turned into a rung of the shared sync points, and the
 * lowest rung among them sets the cap for all. A meal needs the calls in order: CanEat judges,
 * GetRandomIncAmountAndSatietyByEat draws and trims the gains, and Eat writes them to the hero
 * without checking again. The price is handed back in a Deal, not paid here.
 */
#include "account/hero/FoodDataUtil.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {

namespace {

const ActorFoodData* RowsOf(int32_t race) { return FoodRows().FindActorFoodData(race); }
int32_t LastIdx() { return int32_t(FoodRows().abilitySyncPoints.size()) - 1; }

bool IsServedWith(const ConsumableFoodData& food, int32_t dishType) {
    return std::ranges::any_of(food.costs, [dishType](const auto& cost) { return cost->item && cost->item->type == dishType; });
}

int32_t AmountOf(const ActorSchema& hero, int32_t abilityType) {
    const Ptr<FoodAbilitySchema> own = hero.FindFoodAbil(abilityType);
    return own ? own->amount : 0;
}

/// Until the others have to catch up.
int32_t RoomFor(const ActorSchema& hero, const ActorFoodData& data, const ConsumableFoodData& food) {
    // With sync points 0.2, 0.5 and 1, an ability at 20 of 100 is on rung 1. If another has 5 of
    // 50 it is still on rung 0, so the first one's cap is 20 and its room 0.
    const int32_t cap = FoodDataUtil::CalcAbilityCap(data, food.abilityType, FoodDataUtil::CalcMinSyncPointIdx(hero));
    return std::max(0, cap - AmountOf(hero, food.abilityType));  // nobody unlearns by eating
}

/// All of it where there is no room now.
Tuple2 Within(int32_t room, const Tuple2& range) { return room > 0 ? Tuple2{std::min(range.x, room), std::min(range.y, room)} : range; }

}  // namespace

int32_t FoodDataUtil::CalcSyncPointIdx(int32_t race, int32_t abilityType, int32_t amount) {
    const ActorFoodData* data = RowsOf(race);
    if (!data) return 0;
    // An ability that can't grow counts as finished, so it never holds back the others.
    if (data->GetMaxAbilAmount(abilityType) < 1) return LastIdx();
    // Strictly above: whoever has exactly a rung's cap is already on the next. Of 100, with a
    // first point of 0.2, 19 gives rung 0 and 20 gives rung 1.
    for (int32_t i = 0; i <= LastIdx(); ++i)
        if (CalcAbilityCap(*data, abilityType, i) > amount) return i;  // who has eaten all he can has passed, however it was rounded
    return LastIdx();
}

int32_t FoodDataUtil::CalcMinSyncPointIdx(const ActorSchema& hero) {
    const ActorFoodData* data = RowsOf(hero.race);
    if (!data) return 0;
    int32_t lowest = LastIdx();
    for (const int32_t type : data->GetAllAbilityTypes())
        lowest = std::min(lowest, CalcSyncPointIdx(hero.race, type, AmountOf(hero, type)));
    return lowest;
}

int32_t FoodDataUtil::CalcAbilityCap(const ActorFoodData& data, int32_t abilityType, int32_t syncPointIdx) {
    // Ties go to the even number: 25 at a point of 0.5 is 12.5 and gives 12. Every cap is made
    // here, so the rungs and the room left are measured with the same rounding.
    return RoundHalfToEven(double(float(data.GetMaxAbilAmount(abilityType)) * FoodRows().abilitySyncPoints.ValueAt(syncPointIdx)));
}

bool FoodDataUtil::IsMaxAllAmounts(const ActorSchema& hero) {
    const ActorFoodData* data = RowsOf(hero.race);
    if (!data) return false;
    for (const int32_t type : data->GetAllAbilityTypes())
        if (AmountOf(hero, type) != data->GetMaxAbilAmount(type)) return false;
    return true;
}

CanEatResultType FoodDataUtil::CanEat(const ActorSchema& hero, int32_t consumableFoodType) {
    using enum CanEatResultType;
    const ActorFoodData* data = RowsOf(hero.race);
    const ConsumableFoodData* food = data ? data->FindConsumableFoodData(consumableFoodType) : nullptr;
    if (!food || !food->incSatietyRange || !food->incAbilityRange) return Err;
    const Tuple2& filling = *food->incSatietyRange;
    const int32_t full = FoodRows().maxSatiety;
    if (hero.satiety < full && filling.x == -full) return NotMaxSatiety;  // medicine for who has eaten too much
    if (filling.x >= 1 && hero.satiety >= full && filling.y > 0) return MaxSatiety;
    // Food whose ability range starts below 1 skips the cap, so a digestive isn't refused because
    // of a sync point.
    if (food->incAbilityRange->x < 1) return OK;
    const int32_t cap = CalcAbilityCap(*data, food->abilityType, CalcMinSyncPointIdx(hero));
    return AmountOf(hero, food->abilityType) < cap ? OK : SyncPointLimit;
}

bool FoodDataUtil::IsEaten(int32_t dishType) {
    return std::ranges::any_of(FoodRows().actorFoodDatas, [dishType](const auto& hero) {
        return std::ranges::any_of(hero->consumableFoodDatas, [dishType](const auto& food) { return IsServedWith(*food, dishType); });
    });
}

Ptr<ActorSchema> FoodDataUtil::FindEater(const TeamSchema& team, int32_t dishType) {
    Ptr<ActorSchema> eater;
    // Only awakened heroes count. The first whom the dish helps now ends the search; until then
    // the first who likes it is remembered.
    for (const auto& hero : team.actors) {
        const ActorFoodData* data = hero->awkLevel > 0 ? RowsOf(hero->race) : nullptr;
        if (!data) continue;
        for (const auto& food : data->consumableFoodDatas) {
            if (!IsServedWith(*food, dishType)) continue;
            if (IsWorthEating(*hero, food->type)) return hero;
            if (!eater) eater = hero;
        }
    }
    return eater;
}

// Both ends are trimmed to the room: 3 to 8 with room for 5 becomes 3 to 5. With no room at all it
// stays 3 to 8.
Tuple2 FoodDataUtil::GetGain(const ActorSchema& hero, int32_t consumableFoodType) {
    const ActorFoodData* data = RowsOf(hero.race);
    const ConsumableFoodData* food = data ? data->FindConsumableFoodData(consumableFoodType) : nullptr;
    return food && food->incAbilityRange ? Within(RoomFor(hero, *data, *food), *food->incAbilityRange) : Tuple2();
}
Tuple2 FoodDataUtil::GetFilling(const ActorSchema& hero, int32_t consumableFoodType) {
    const ActorFoodData* data = RowsOf(hero.race);
    const ConsumableFoodData* food = data ? data->FindConsumableFoodData(consumableFoodType) : nullptr;
    return food && food->incSatietyRange ? Within(FoodRows().maxSatiety - hero.satiety, *food->incSatietyRange) : Tuple2();
}

Tuple2 FoodDataUtil::GetRandomIncAmountAndSatietyByEat(const ActorSchema& hero, int32_t consumableFoodType, MersenneTwister& random) {
    const ActorFoodData* data = RowsOf(hero.race);
    const ConsumableFoodData* food = data ? data->FindConsumableFoodData(consumableFoodType) : nullptr;
    Tuple2 gained;
    if (!food || !food->incSatietyRange || !food->incAbilityRange) return gained;
    const int32_t amount = AmountOf(hero, food->abilityType);
    const float rate = float(amount) / float(data->GetMaxAbilAmount(food->abilityType));
    // The chance is drawn first, the ability's gain only if that succeeds, and satiety last.
    // Another order would give other results from the same state of the generator.
    if (random.Next(1, 1000) <= food->GetChanceByRate(rate)) gained.x = random.Next(food->incAbilityRange->x, food->incAbilityRange->y);
    gained.y = random.Next(food->incSatietyRange->x, food->incSatietyRange->y);

    gained.x = std::min(gained.x, RoomFor(hero, *data, *food));
    gained.y = std::min(gained.y, FoodRows().maxSatiety - hero.satiety);
    // What lowers satiety stops at 0: with 30 left, a draw of -100 becomes -30.
    if (gained.y < 0) gained.y = std::max(gained.y, -hero.satiety);
    return gained;
}

Deal FoodDataUtil::Eat(ActorSchema& hero, int32_t consumableFoodType, int32_t incAmount, int32_t incSatiety) {
    // Dereferenced without a check: the hero must know this food, which CanEat tells by any answer
    // but Err.
    const ConsumableFoodData& food = *RowsOf(hero.race)->FindConsumableFoodData(consumableFoodType);
    Ptr<FoodAbilitySchema> ability = hero.FindFoodAbil(food.abilityType);
    if (!ability) hero.foodAbils.push_back(ability = std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{food.abilityType}));
    ability->amount += incAmount;
    hero.satiety += incSatiety;
    return {AnalyticsActionType::EatFood, food.costs};
}

}  // namespace game
