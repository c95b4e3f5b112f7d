#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// The words about squads and how they are told to fight.
struct SquadDescTool {
    static String BuildSquadName(int32_t squadIdx);
    static String BuildSquadSubName(int32_t squadIdx);  // only the stages of leagues have one
    static String BuildSquadAIAggressionName(int32_t aggression);
    static String BuildSquadAIAggressionDesc(int32_t aggression);
    static String BuildSquadAITargetName(int32_t target);
    static String BuildSquadAITargetDesc(int32_t target);
    static String BuildSquadAIOptionName(int32_t option);
    static String BuildSquadConstraintDesc(int32_t squadIdx);
    static String BuildSquadConstraintSimpleDesc(int32_t squadIdx);
    static String BuildReqRaceForRewardConstraintDesc(int32_t raceType);
    /// How long somebody is still out on the road, in at most so many units. Never nothing: it is told until they are home.
    static String BuildTimeAway(int64_t left, int units = 2);
};

struct TeamDescTool {
    static String BuildTeamLevelName(int32_t level, const String& name);
    static String BuildTurn(int32_t turn);
    static String BuildSquadBattlePower(int32_t battlePower);
    /// Descriptions that the game gave are read in the reader's language, players' own as they wrote them.
    static String GetLocalizedDesc(const String& desc);
};

}  // namespace game
