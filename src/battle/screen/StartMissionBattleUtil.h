#pragma once

#include "battle/screen/BattleViewParam.h"

namespace game {

struct MissionSchema;

/// Ways from a mission into its battle.
struct StartMissionBattleUtil {
    /// Asks the server, and goes into the battle when it agrees. A refusal changes nothing.
    static void StartMission(const StageData& stageData, const Ptr<MissionSchema>& missionSchema, int32_t squadIdx, bool doContinuousBattle,
                             const Ptr<BattleViewOutput>& battleViewOutput, bool isAdvent);
    /// The easiest battle against waves that is open today: where the road leads while there is no map to choose on. False: none is.
    static bool StartOpenMission();
};

}  // namespace game
