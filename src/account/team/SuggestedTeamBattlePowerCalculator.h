#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

struct StageData;

/// What battle power a team should have: shown beside its own wherever one sets out.
class SuggestedTeamBattlePowerCalculator {
public:
    /// A number set by hand in the stage counts as it is.
    static int32_t Calc(int32_t squadIdx, const StageData& stage);
    /// For a hero's awakening, with all who come along.
    static int32_t Calc(const StageData& stage);
    static int32_t CalcForRaid(int32_t squadNum, int32_t mobLevel, int32_t raceType);
    static int32_t CalcForWorldBoss(int32_t squadNum, int32_t subActorNum, int32_t mobLevel, int32_t raceType, float factor);

    static int32_t CalcSpawnUnitBattlePower(const StageData& stage);
    /// How hard a stage is among those of its level. The story's rules, which know what a stage's id says, give it.
    static float GetWeightByStageType(int32_t stageId, int32_t stageType);
    /// To the nearest hundred, halves to the even one; at least 100.
    static int32_t GetFlooredRecommendBP(float recommendBP);
};

}  // namespace game
