/*
 * Answers questions about heroes from the race and growth tables: which races match, what an
 * enchant or evolution costs, how strong a hero is and how likely food is to work. Plain lookups
 * go straight to the tables, while the hero list and the searches by model name are kept in an
 * index built from raceDataMap and dropped when a race is added. The ability total joins a race's
 * weights with the tables per grade and level, then asks each attribute that the hero has no entry
 * for whether it is unlocked. That question goes back through BalanceManager to the actor and
 * skill tables.
 */
#include <algorithm>

#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/SkillRecords.h"
#include "engine/base/LetterCase.h"

// Heroes and monsters: their races and how heroes grow.

namespace game {

// Holds what is derived from raceDataMap. The hero list is filled when the index is made, while
// byModel is mutable because lookups add to it through the const reference that Index() returns.
struct ActorIndex {
    List<int32_t> heroes = Empty;
    mutable Dict<String, List<const RaceData*>> byModel;  // grows with the names that are asked for
};

const ActorIndex& ActorBalanceData::Index() const {
    return index.Get([this] {
        ActorIndex made;
        for (const auto& [type, race] : raceDataMap)
            if (race && race->IsHero() && !race->HasTag(int32_t(RaceTag::Dummy))) made.heroes.push_back(race->type);
        return made;
    });
}

// ---- races ----

const RaceData* ActorBalanceData::FindRaceData(int32_t raceType) const { return FindRow(raceDataMap, raceType); }

// Matches on modelName come before those on overrideModelName, since the outer loop goes over the
// two names. A search without a match is remembered too, as an empty list. The pointers belong to
// raceDataMap, so the list must not outlive its rows.
const List<const RaceData*>& ActorBalanceData::FindRaceDatasByModelName(std::string_view modelName) const {
    auto& known = Index().byModel;
    if (const List<const RaceData*>* found = known.Find(modelName)) return *found;
    List<const RaceData*> races = Empty;
    for (const String RaceData::* name : {&RaceData::modelName, &RaceData::overrideModelName})
        for (const auto& [type, race] : raceDataMap)
            if (race && SameIgnoringCase(((*race).*name).View(), modelName)) races.push_back(race.get());
    return known[modelName] = std::move(races);
}

// An unknown race gives empty names, and an unknown costume gives the plain model without a
// material.
ActorBalanceData::CostumeNames ActorBalanceData::GetCostumeData(int32_t raceType, int32_t costumeType) const {
    const RaceData* race = FindRaceData(raceType);
    if (!race) return {};
    CostumeNames names{race->overrideModelName.empty() ? race->modelName : race->overrideModelName, Empty};
    const RaceData_CostumeData* costume = race->FindCostumeData(costumeType);
    if (costume && !costume->modelNameSuffix.empty()) names.model = names.model + "_" + costume->modelNameSuffix;
    // Must come after the model's own suffix, because the material name is built on the finished
    // model name. Model "Knight" with suffixes "A" and "Red" gives "Knight_A" and "Knight_A_Red".
    if (costume && !costume->materialNameSuffix.empty()) names.material = names.model + "_" + costume->materialNameSuffix;
    return names;
}
String ActorBalanceData::GetCostumeTacticsAnimName(int32_t raceType, int32_t costumeType) const {
    const RaceData* race = FindRaceData(raceType);
    const RaceData_CostumeData* costume = race ? race->FindCostumeData(costumeType) : nullptr;
    return costume ? costume->customTacticsName : String(Empty);
}

const List<int32_t>& ActorBalanceData::CachedHeroRaceType() const { return Index().heroes; }
// Counts heroes tagged Dummy as well, so the result can be larger than the size of
// CachedHeroRaceType().
int32_t ActorBalanceData::GetHeroActorCount() const {
    int32_t count = 0;
    for (const auto& [type, race] : raceDataMap) count += race && race->IsHero();
    return count;
}
// The filter is a set of bits and one shared bit is enough: filter 6 takes a race with 2 or 4. A
// filter of 0 matches nothing.
List<const RaceData*> ActorBalanceData::GetRaceListByContentsFilter(int32_t filter) const {
    List<const RaceData*> races = Empty;
    for (const auto& [type, race] : raceDataMap)
        if (race && (race->contentsFilter & filter) != 0) races.push_back(race.get());
    return races;
}

void ActorBalanceData::AddRaceData(int32_t raceType, Ptr<RaceData> data) {
    // The type is written before the move, as data no longer owns the row afterwards.
    data->type = raceType;
    raceDataMap.Add(raceType, std::move(data));
    // The hero list and the remembered name searches were made from the old map, so without this
    // they would miss the new race.
    index.Drop();
}
void ActorBalanceData::AddRoleTypeData(int32_t roleType, Ptr<RoleTypeData> data) { roleTypeDataMap.Add(roleType, std::move(data)); }

// ---- growth ----

int32_t ActorBalanceData::GetMaxLevel(int32_t awkLevel) const { return ValueNear(maxLevelByAwkLevel, awkLevel); }
// Grades count from 1 and rows from 0. Widening to 64 bits first keeps the subtraction from
// overflowing at the lowest int32_t.
const ActorEnchantData* ActorBalanceData::GetEnchantData(int32_t grade) const { return RowAt(enchantDatas, int64_t(grade) - 1); }
const List<Ptr<GameResourceData>>* ActorBalanceData::GetEnchantCosts(int32_t grade) const {
    const ActorEnchantData* row = GetEnchantData(grade);
    return row ? &row->costs : nullptr;
}
int32_t ActorBalanceData::GetActorMaxEnchantLevel(int32_t grade) const {
    const ActorEnchantData* row = GetEnchantData(grade);
    return row ? row->maxEnchantLevel : 0;
}

// How many enchants, each worth increaseExp, lead from the current level and experience to the
// grade's maximum enchant level. The test for a positive increaseExp also prevents a division by
// zero.
int32_t ActorBalanceData::CalcRemainedEnchantTimes(int32_t grade, int32_t curLevel, int32_t curExp) const {
    const ActorEnchantData* row = GetEnchantData(grade);
    if (!row || !row->expTable || row->increaseExp <= 0) return 0;
    const int64_t need = int64_t(row->expTable->CalcTotalExp(row->maxEnchantLevel)) - row->expTable->CalcAccumulatedExp(curLevel, curExp);
    // Rounds up, since a partly used enchant still has to be done: a need of 250 at 100 each gives
    // 2 + 1 = 3.
    return Saturated(need / row->increaseExp + (need % row->increaseExp > 0));
}

const ActorEvolutionData* ActorBalanceData::GetEvolutionData(int32_t grade) const {
    return FindRow(evolutionDatas, &ActorEvolutionData::grade, grade);
}
const List<Ptr<GameResourceData>>* ActorBalanceData::GetEvolutionCosts(int32_t grade, int32_t roleType) const {
    const ActorEvolutionData* row = GetEvolutionData(grade);
    const ActorEvolutionCostData* costs = row ? FindRow(row->costDatas, &ActorEvolutionCostData::roleType, roleType) : nullptr;
    return costs ? &costs->costs : nullptr;
}
const ActorUnlockData* ActorBalanceData::GetActorUnlockData(int32_t startGrade) const {
    return FindRow(unlockDatas, &ActorUnlockData::startGrade, startGrade);
}
const RoleTypeData* ActorBalanceData::FindRoleTypeData(int32_t roleType) const { return FindRow(roleTypeDataMap, roleType); }
const ActorAwakeningTempleData* ActorBalanceData::FindActorAwakeningTempleData(int32_t roleType) const {
    return FindRow(actorAwakeningTempleDatas, &ActorAwakeningTempleData::roleType, roleType);
}
const ActorRuneCostLevelData* ActorBalanceData::FindActorRuneCostLevelData(int32_t roleType, int32_t costLevel) const {
    for (const Ptr<ActorRuneCostLevelData>& row : actorRuneCostLevelDatas)
        if (row->roleType == roleType && row->level == costLevel) return row.get();
    return nullptr;
}

// The weights are stored in tenths, so 15 becomes 1.5; dividing by a float keeps the fraction.
// Abilities other than these four weigh 0, which makes the whole total in CalcTotalBornAbility 0.
float ActorBalanceData::GetBornWeight(const RaceData& data, ActorAbilityType abilityType) {
    switch (abilityType) {
        case ActorAbilityType::Stm:
            return data.bornStmWeight / 10.0f;
        case ActorAbilityType::Str:
            return data.bornStrWeight / 10.0f;
        case ActorAbilityType::Int:
            return data.bornIntWeight / 10.0f;
        case ActorAbilityType::Res:
            return data.bornResWeight / 10.0f;
        default:
            return 0;
    }
}

float ActorBalanceData::CalcTotalBornAbility(ActorAbilityType abilityType, const ActorSchema& actor) const {
    const RaceData* race = FindRaceData(actor.race);
    if (!race) return 0;
    const float weight = GetBornWeight(*race, abilityType);
    const float base = ValueNear(baseValPerGrade, int64_t(actor.grade) - 1);
    const float awakening = actor.awkLevel >= 1 ? ValueNear(incAbilPerAwakeningLevel, int64_t(actor.awkLevel) - 1) : 0;
    const float enchant = actor.encLevel >= 1 ? ValueNear(incAbilPerEnchantLevel, int64_t(actor.encLevel) - 1) : 0;
    // Awakening and enchanting each add a share of the base and don't multiply one another; level
    // 1 adds nothing. With weight 1.5, base 100, shares 0.2 and 0.1, 4 per level and level 11 this
    // is 1.5 * 130 + 1.5 * 40 = 255.
    float total = weight * ((base + base * awakening) + base * enchant) + weight * (incValPerLevel * float(int64_t(actor.level) - 1));
    for (const Ptr<ActorAttrData>& row : race->attrDatas) {
        const ActorAttrSchema* own = FindRow(actor.attrs, &ActorAttrSchema::type, row->attrType);
        // The hero's own entry wins, even at level 0. Without one, an unlocked attribute counts at
        // its default level and a locked one adds nothing.
        const int32_t level = own ? own->level : row->IsUnlocked(actor.race, actor.grade, actor.level) ? row->defaultLevel : 0;
        if (level > 0) total += weight * (float(level) * row->bornAbilityIncValueByLevel);
    }
    return total;
}

float ActorBalanceData::GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType aggression) const {
    return float(PairValue(hpRatioToFallbackByAggression, int32_t(aggression))) / 100.0f;
}

// The referenced skill only supplies a skillId. The race's own skill with that id decides, by
// grade and level, so one attribute row can serve races with different skills. A missing table,
// skill or slot means locked.
bool ActorAttrData::IsUnlocked(int32_t race, int32_t grade, int32_t level) const {
    if (refSkillType == 0) return true;
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    if (!actors || !skills) return false;
    const SkillData* skill = skills->FindSkillData(refSkillType);
    const RaceData* raceData = skill ? actors->FindRaceData(race) : nullptr;
    const RaceData_SkillData* slot = raceData ? raceData->FindActorSkill(skill->skillId) : nullptr;
    const SkillData* ofRace = slot ? skills->FindSkillData(slot->skillType) : nullptr;
    return ofRace && ofRace->IsUnlocked(0, grade, level);
}
template <class T>
static const List<T>& ListAt(const List<List<T>>& lists, int64_t index) {
    // Static, so that the reference returned for an index outside the list stays valid after the
    // call.
    static const List<T> none;
    const List<T>* found = lists.At(index);
    return found ? *found : none;
}
const List<Ptr<GameResourceData>>& ActorAttrData::GetCosts(int32_t level) const { return ListAt(costsByLevel, int64_t(level) - 1); }
const List<int32_t>& ActorAttrData::GetReqAids(int32_t level) const { return ListAt(reqAidsByLevel, int64_t(level) - 1); }

// The lists are indexed by awkLevel itself, without subtracting 1. Both need an entry there, with
// an empty name and no stage, so a level past the end gives false.
bool ActorAwakeningData::CanLevelUpAwkLevelWithoutBattle(int32_t awkLevel) const {
    const String* name = levelNamesByLevel.At(awkLevel);
    const Ptr<Tuple2>* stage = stageIdAndCustomLayoutsByLevel.At(awkLevel);
    return name && stage && name->empty() && !*stage;
}
bool ActorAwakeningData::HasStageId(int32_t stageId) const {
    return std::ranges::any_of(stageIdAndCustomLayoutsByLevel, [stageId](const auto& stage) { return stage && stage->x == stageId; });
}

const ConsumableFoodData* ActorFoodData::FindConsumableFoodData(int32_t consumableFoodType) const {
    return FindRow(consumableFoodDatas, &ConsumableFoodData::type, consumableFoodType);
}
int32_t ActorFoodData::GetMaxAbilAmount(int32_t abilType) const { return PairValue(maxAbilAmounts, abilType); }
// Each ability type is listed once, in the order of its first food.
List<int32_t> ActorFoodData::GetAllAbilityTypes() const {
    List<int32_t> types = Empty;
    for (const Ptr<ConsumableFoodData>& food : consumableFoodDatas)
        if (!types.Contains(food->abilityType)) types.push_back(food->abilityType);
    return types;
}
// Takes the first row whose abilRate is above the rate, so the rows need to be in ascending order.
// With rows at 50 and 100, a rate of exactly 50 already takes the second.
int32_t ConsumableFoodData::GetChanceByRate(float rate) const {
    for (const Ptr<ConsumableFoodSuccessChanceData>& row : successChanceDatas)
        if (row && row->abilRate > rate) return row->chance;
    // A rate that no row exceeds gets the last row's chance; an empty list gives 0.
    const ConsumableFoodSuccessChanceData* last = RowAt(successChanceDatas, int64_t(successChanceDatas.size()) - 1);
    return last ? last->chance : 0;
}

const ActorFoodData* FoodBalanceData::FindActorFoodData(int32_t race) const { return FindRow(actorFoodDatas, &ActorFoodData::race, race); }

}  // namespace game
