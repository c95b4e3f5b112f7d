#pragma once

#include "data/MissionRecords.h"
#include "data/TeamRecords.h"

namespace game {

enum class MissionState : int32_t { WaitOpen = 1, Open, WaitCoolTime, Locked };
const EnumType* EnumNames(const MissionState*);

struct MissionUtil {
    /// Null when the data no longer have the mission.
    static const MissionData* DataOf(const MissionSchema& mission);
    /// As of now. A locked mission stays locked on the days on which it is closed; one without battles left is open.
    static MissionState GetMissionState(const MissionSchema& mission);
    /// Where several squads fight one after the other, each has a place of its own, from 0.
    static constexpr int32_t MultiSquadIdx(int32_t missionType, int32_t place) {
        return SquadSchema::MissionMultiSqudIdx_Begin + missionType * 10 + place;
    }
};

}  // namespace game
