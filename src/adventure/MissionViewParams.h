/*
 * Parameter records for opening the mission and expedition pages, with defaults for whatever the
 * opener leaves out.
 */
#pragma once

#include "ui/ViewParam.h"

namespace game {

enum class MissionSetType : int32_t;
struct MissionSchema;

struct NormalMissionEntryViewParam : ViewParam {
    Ptr<MissionSchema> missionSchema;
    int32_t selectedHigherDegree = 0, selectedLowerDegree = 0;
};

struct AdventMissionViewParam : ViewParam {
    // The enumerators aren't declared here, so the starting value is given as a number.
    MissionSetType selectedMissionSetType{1};
    int32_t selectedMissionType = 0, selectedDegree = 0;
};

struct ExpeditionViewParam : ViewParam {
    int64_t startupExpeditionUid = 0;
};

}  // namespace game
