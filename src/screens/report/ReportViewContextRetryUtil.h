#pragma once

#include "core/Game.h"

namespace game {

struct MissionData;
struct MissionSchema;
struct ReportViewParam;

/// Into the same battle once more. False: something stands in the way, and the player has been told what.
struct ReportViewContextRetryUtil {
    /// While battles begin again by themselves, the next rested squad takes its turn.
    static bool RetryMissionStage(const ReportViewParam& param, const Ptr<MissionSchema>& missionSchema, const MissionData& missionData,
                                  int32_t missionDegree);
};

}  // namespace game
