#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/MissionRecords.h"

namespace game {

struct AdventureCoreData;
struct Deal;
struct KillDesc;
struct StageData;
struct TeamSchema;
struct WorldPointData;

/// How a battle at a point of the world map ended.
struct AdventureBattleResult {
    int32_t rank;  // a bit for each goal of the stage; 0: lost
    List<String> survivorIds;
    List<int32_t> heroRaces;
    List<Ptr<KillDesc>> kills;
};

struct AdventureBattle {
    /// The stage that is fought there. Null: none of that number.
    static const StageData* StageAt(const WorldPointData& point, int32_t stageId);
    /// A battle of a hero's story.
    static bool IsOfStory(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid);
    /// One whose story has been told to its end before. It costs nothing, and counts for nothing.
    static bool IsStoryReplay(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid);
    /// Energy.
    static int32_t GetEnergyCost(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid, const StageData& stage);
    /// The answer brings the point's record, and `rewards`. `isPerfectNow`: it is the first time with all goals.
    static Deal End(TeamSchema& team, const AdventureCoreData& story, const WorldPointData& point, const StageData& stage,
                    const AdventureBattleResult& result, const GameResources& rewards, bool isPerfectNow, int64_t now);
};

}  // namespace game
