/*
 * Finds a mission's data row and works out its state from the lock, then the mission's days and
 * hours, then the cool time; the first that applies decides.
 */
#include "screens/mission/MissionUtil.h"

#include "account/adventure/MissionSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/RowOf.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(MissionState, WaitOpen, Open, WaitCoolTime, Locked)

const MissionData* MissionUtil::DataOf(const MissionSchema& mission) { return RowOf::Mission(mission.type); }

MissionState MissionUtil::GetMissionState(const MissionSchema& mission) {
    const int64_t now = Now();
    if (MissionSchemaUtil::IsMissionLocked(MissionType(mission.type), Team())) return MissionState::Locked;
    if (!mission.IsMissionDay(now) || mission.IsWaitForPlayableTimeRange(now)) return MissionState::WaitOpen;
    // Reached only inside open hours, so a cool time running on a closed day reads as WaitOpen.
    return mission.GetRemainedTime() > 0 ? MissionState::WaitCoolTime : MissionState::Open;
}

}  // namespace game
