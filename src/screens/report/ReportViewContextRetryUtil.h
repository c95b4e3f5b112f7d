#pragma once

#include "core/Game.h"

namespace game {

struct MissionData;
struct MissionSchema;
struct ReportViewParam;
struct WorldPointData;
struct WorldPointSchema;

/// Into the same battle once more. False: something stands in the way, and the player has been told what.
struct ReportViewContextRetryUtil {
    /// Some places see only so many battles a day.
    static bool HasAdventureTries(const ReportViewParam& param, const WorldPointSchema& pointSchema, const WorldPointData& pointData);
    static bool RetryAdventureStage(const ReportViewParam& param, const WorldPointSchema& pointSchema, const WorldPointData& pointData);
    /// While battles begin again by themselves, the next rested squad takes its turn.
    static bool RetryMissionStage(const ReportViewParam& param, const Ptr<MissionSchema>& missionSchema, const MissionData& missionData,
                                  int32_t missionDegree);
};

}  // namespace game
