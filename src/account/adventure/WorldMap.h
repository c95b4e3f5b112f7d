#pragma once

#include "data/AdventureRecords.h"

namespace game {

struct AdventureCoreData;

struct WorldDataDefines {
    static constexpr int32_t FirstNormalAreaId = 0, LastNormalAreaId = 59;
};

class WorldSchemaBaseUtil {
public:
    static bool IsWorldPointCleared(const WorldPointSchema* point);
    static bool IsWorldPointCleared(const WorldPointData& data, int32_t rank) { return data.IsAdventurePoint() && rank != 0; }
    /// The largest number where the point has no limit, 0 for a point that the world doesn't have.
    static int32_t GetRemainedDailyBattleCnt(const WorldSchemaBase& world, const WorldPointSchema& point, int64_t currentServerTick);
};

class WorldProcessor {
public:
    /// The world map that a story's points make.
    static Ptr<WorldData> CreateWorldData(const List<Ptr<WorldPointData>>& points);
    /// A record for each point of its world, behind those that are there.
    static void SetupPoints(WorldSchemaBase& world);
    /// As everybody begins: in the first area, with one companion. Throws when the story has no place to begin.
    static Ptr<AdventureSchema> CreateNewAdventure(const AdventureCoreData& story);
};

}  // namespace game
