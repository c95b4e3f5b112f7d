#pragma once

#include "data/MissionRecords.h"

namespace game {

enum class MissionState : int32_t { WaitOpen = 1, Open, WaitCoolTime, Locked };
const EnumType* EnumNames(const MissionState*);

struct MissionUtil {
    /// Null when the data no longer have the mission.
    static const MissionData* DataOf(const MissionSchema& mission);
    /// As of now. A locked mission stays locked on the days on which it is closed; one without battles left is open.
    static MissionState GetMissionState(const MissionSchema& mission);
};

}  // namespace game
