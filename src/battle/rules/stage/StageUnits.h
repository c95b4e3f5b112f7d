#pragma once

#include "data/LayoutRecords.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

struct GameResourceData;
struct SpawnSetData;
struct SpawnUnitData;
struct StageData;

/// Who may come on a stage: its sets, its bosses, whom one guards there. Where luck decides, the battle's own does.
struct StageUnits {
    /// Null: the stage has no such set. Of two alike the first.
    static const SpawnSetData* GetSpawnSetDataBySetId(const StageData& stage, int32_t setId);
    static const SpawnSetData* GetSpawnSetDataBySetName(const StageData& stage, const String& setName);
    static const SpawnSetData* GetRandomSpawnSetData(const StageData& stage);

    /// One spawn of a point of that type. Throws where a set is to be drawn from a stage without sets.
    static List<Ptr<SpawnUnitData>> GetSpawnUnitDatas(const StageData& stage, SpawnType spawnType, ChestType chestType,
                                                      const List<ConstraintInfo>& constraints);
    /// So many of them, each drawn anew; a constraint may name their number and their role.
    static List<Ptr<SpawnUnitData>> GetSpawnUnitList(const List<Ptr<SpawnUnitData>>& from, const List<ConstraintInfo>& constraints,
                                                     int32_t count);
    /// Without asking luck: whether anybody could come at all.
    static bool HasUnits(const StageData& stage, SpawnType spawnType, const List<ConstraintInfo>& constraints);
};

/// A chest stands on the stage as an actor of its own race.
struct ChestUtil {
    static constexpr int32_t NormalChestRace = 20003, RareChestRace = 20002;
    static constexpr int32_t GetChestActorRaceTypeFromChestType(ChestType type) {
        return type == ChestType::Rare ? RareChestRace : NormalChestRace;
    }
    static constexpr ChestType GetChestTypeFromChestActorRaceType(int32_t race) {
        return race == RareChestRace ? ChestType::Rare : ChestType::Normal;
    }
    /// What comes in the better chest: amber, and equipment above the plainest.
    static bool IsRare(const GameResourceData& reward);
};

}  // namespace game
