/*
 * Chooses the units for one spawn from a stage's records, the spawn type and the constraints of
 * the layout. GetSpawnUnitDatas takes one of three ways: a chest is built on the spot, bosses,
 * fake bosses and defense targets are drawn from lists of their own, and normal or wave spawns go
 * through the spawn sets. HasUnits takes the same branches without drawing, so a change to one
 * belongs in the other. Draws go through BattleRandom.
 */
#include "battle/rules/stage/StageUnits.h"

#include <algorithm>
#include <stdexcept>

#include "battle/rules/actor/BattleTime.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"

namespace game {
namespace {

using Units = List<Ptr<SpawnUnitData>>;
using Constraints = List<ConstraintInfo>;

/// The last one of its kind counts.
const ConstraintInfo* Find(const Constraints& constraints, SpawnSetConstraintType type) {
    // Searching from the back makes a later constraint override an earlier one. The pointer leads
    // into the caller's list and is good only while that list stays unchanged.
    const auto found = std::find_if(constraints.rbegin(), constraints.rend(), [type](const auto& one) { return one.type == type; });
    return found == constraints.rend() ? nullptr : &*found;
}
int32_t ValueOf(const Constraints& constraints, SpawnSetConstraintType type, int32_t otherwise) {
    // The fallback stands in only for a missing constraint; one that is there with the value 0
    // still gives 0.
    const ConstraintInfo* found = Find(constraints, type);
    return found ? found->intValue : otherwise;
}

/// The set that the constraints name. False: they leave it to luck.
bool FindNamed(const StageData& stage, const Constraints& constraints, const SpawnSetData*& set) {
    // A name wins over an id; an empty name or the id -1 counts as not given. True with a null set
    // means that a set was asked for and not found, which callers treat differently from false.
    const ConstraintInfo* name = Find(constraints, SpawnSetConstraintType::SpawnSetName);
    const int32_t id = ValueOf(constraints, SpawnSetConstraintType::SpawnSetId, -1);
    if (name && !name->strValue.empty()) set = StageUnits::GetSpawnSetDataBySetName(stage, name->strValue);
    else if (id != -1) set = StageUnits::GetSpawnSetDataBySetId(stage, id);
    else return false;
    return true;
}

void Append(const StageData& stage, const SpawnSetData& set, Units& units) {
    // A negative index becomes huge as size_t, so one comparison rejects both ends. With three
    // enemies, the indices {0, 0, 7} add the first enemy twice and skip the 7.
    for (const int32_t index : set.unitIdxs)
        if (size_t(index) < stage.enemies.size() && stage.enemies[size_t(index)]) units.push_back(stage.enemies[size_t(index)]);
}

/// Those outside the sets, of whom one is drawn.
const Units* Others(const StageData& stage, SpawnType type) {
    // Null also for a defense target on a stage without defenseData. Callers then go on to
    // ComesFromSets, which refuses that type, so nobody comes.
    switch (type) {
        case SpawnType::Boss:
            return &stage.bosses;
        case SpawnType::FakeBoss:
            return &stage.fakeBosses;
        case SpawnType::DefenseTarget:
            return stage.defenseData ? &stage.defenseData->targets : nullptr;
        default:
            return nullptr;
    }
}
constexpr bool ComesFromSets(SpawnType type) { return type == SpawnType::Normal || type == SpawnType::Wave; }

}  // namespace

const SpawnSetData* StageUnits::GetSpawnSetDataBySetId(const StageData& stage, int32_t setId) {
    for (const auto& set : stage.spawnSets)
        if (set->setId == setId) return set.get();
    return nullptr;
}
const SpawnSetData* StageUnits::GetSpawnSetDataBySetName(const StageData& stage, const String& setName) {
    // An empty name finds nothing, not even a set whose own name is empty.
    for (const auto& set : stage.spawnSets)
        if (!setName.empty() && set->setName == setName) return set.get();
    return nullptr;
}
const SpawnSetData* StageUnits::GetRandomSpawnSetData(const StageData& stage) {
    // Size is passed as the upper end, so this relies on Range leaving that end out.
    return stage.spawnSets.empty() ? nullptr : stage.spawnSets[size_t(BattleRandom::Range(0, int32_t(stage.spawnSets.size())))].get();
}

Units StageUnits::GetSpawnUnitList(const Units& from, const Constraints& constraints, int32_t count) {
    // The role is a bit mask, and -1 lets everyone through. A mask of 6 takes role types 2 and 4
    // but not 1. A unit without a race row fits only when no role is asked for.
    const int32_t role = ValueOf(constraints, SpawnSetConstraintType::Role, -1);
    Units fitting = Empty, drawn = Empty;
    for (const auto& unit : from) {
        const RaceData* race = unit ? RowOf::Race(unit->raceType) : nullptr;
        if (unit && (role == -1 || (race && int32_t(race->roleType) & role))) fitting.push_back(unit);
    }
    // Has to come before the loop, which would otherwise index into an empty list.
    if (fitting.empty()) return drawn;
    // NumEnemies replaces the caller's count, and zero or less draws nobody. The same unit can be
    // drawn repeatedly, and the entries are shared with the stage's records, not copies.
    for (int32_t left = ValueOf(constraints, SpawnSetConstraintType::NumEnemies, count); left > 0; --left)
        drawn.push_back(fitting[size_t(BattleRandom::Range(0, int32_t(fitting.size())))]);
    return drawn;
}

Units StageUnits::GetSpawnUnitDatas(const StageData& stage, SpawnType spawnType, ChestType chestType, const Constraints& constraints) {
    Units units = Empty;
    if (spawnType == SpawnType::Chest) {
        const auto chest = std::make_shared<SpawnUnitData>();
        chest->raceType = ChestUtil::GetChestActorRaceTypeFromChestType(chestType);
        chest->level = std::make_shared<Tuple2>(Tuple2{1, 1});
        units.push_back(chest);
        return units;
    }
    if (const Units* others = Others(stage, spawnType)) return GetSpawnUnitList(*others, constraints, 1);
    if (!ComesFromSets(spawnType)) return units;

    const SpawnSetData* set = nullptr;
    // For a named set NumEnemies counts repetitions of the whole set: a set of three units with
    // NumEnemies 2 gives six. A set that is missing is only logged and gives an empty list.
    if (FindNamed(stage, constraints, set)) {
        if (!set) LogWarning("stage " + std::to_string(stage.stageId) + " lacks a spawn set that its layout asks for");
        for (int32_t left = ValueOf(constraints, SpawnSetConstraintType::NumEnemies, 1); set && left > 0; --left)
            Append(stage, *set, units);
        return units;
    }
    // Drawn even when constraints follow, because its size is then the default count. If the drawn
    // set lists four indices and only a role is constrained, four units of that role are drawn
    // from all enemies of the stage, not from the set.
    set = GetRandomSpawnSetData(stage);
    if (!set) throw std::runtime_error("no spawnSet. stageID:" + std::to_string(stage.stageId));
    if (!constraints.empty()) return GetSpawnUnitList(stage.enemies, constraints, int32_t(set->unitIdxs.size()));
    Append(stage, *set, units);
    return units;
}

bool StageUnits::HasUnits(const StageData& stage, SpawnType spawnType, const Constraints& constraints) {
    if (spawnType == SpawnType::Chest) return true;
    if (const Units* others = Others(stage, spawnType)) return !others->empty();
    const SpawnSetData* set = nullptr;
    // Asks only whether a set exists. Indices that lead nowhere or a role that nobody has can
    // still leave the spawn empty.
    return ComesFromSets(spawnType) && (FindNamed(stage, constraints, set) ? set != nullptr : !stage.spawnSets.empty());
}

bool ChestUtil::IsRare(const GameResourceData& reward) {
    if (GameResourceType(reward.type) != GameResourceType::Item || !reward.item)
        return GameResourceType(reward.type) == GameResourceType::Crystal;
    // Grade 0 on the reward defers to the item's own data; any other grade on the reward wins.
    // With 0 on the reward and 2 in the data the result is rare, with 1 in the data it is not.
    const ItemData* data = reward.item->grade == 0 ? reward.item->CachedItemData() : nullptr;
    return (data ? data->grade : reward.item->grade) > 1;
}

}  // namespace game
