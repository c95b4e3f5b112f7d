/*
 * Estimates the battle power a battle asks for. Stages start from the lowest enemy level, raids
 * from a race's birth weights and a level, world bosses from a level alone. The result for one
 * unit is then scaled by team size, weight or factor, and the estimates of whole battles end in
 * GetFlooredRecommendBP.
 */
#include "account/team/SuggestedTeamBattlePowerCalculator.h"

#include "account/team/SquadSchemaUtil.h"
#include "core/Numbers.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"

namespace game {

using Calculator = SuggestedTeamBattlePowerCalculator;

int32_t Calculator::GetFlooredRecommendBP(float recommendBP) {
    // 250 gives 200 and 350 gives 400. Zero and negative input is raised to 100 before the
    // division.
    return Saturated(int64_t(RoundHalfToEven(double(std::max(recommendBP, 100.0f)) / 100)) * 100);
}

int32_t Calculator::CalcSpawnUnitBattlePower(const StageData& stage) {
    int32_t lowest = INT32_MAX;
    bool heroesOnly = true;
    for (const Ptr<SpawnUnitData>& enemy : stage.enemies) {
        lowest = std::min(lowest, enemy->level ? enemy->level->x : 0);
        heroesOnly &= enemy->raceType < 1000;
    }
    // A base level set in the stage replaces the lowest one found, and also gives a result when
    // the stage lists no enemies.
    if (stage.baseEnemyLevelForSuggestedBP != 0) lowest = stage.baseEnemyLevelForSuggestedBP;
    if (lowest == INT32_MAX) return 0;  // nobody to fight
    const bool weak = !heroesOnly || stage.stageType == StageType::Solo;
    // At level 10 a stage of heroes only gives 325 + 65 * 9 = 910, any other 225 + 45 * 9 = 630.
    return Saturated((weak ? 225 : 325) + (weak ? 45 : 65) * (int64_t(lowest) - 1));
}

int32_t Calculator::Calc(int32_t squadIdx, const StageData& stage) {
    if (stage.suggestedBattlePower > 0) return stage.suggestedBattlePower;
    return GetFlooredRecommendBP(float(CalcSpawnUnitBattlePower(stage)) * float(SquadSchemaUtil::GetMaxActorNumInSquad(squadIdx, &stage)) *
                                 GetWeightByStageType(stage.stageId, int32_t(stage.stageType)));
}
int32_t Calculator::Calc(const StageData& stage) {
    return GetFlooredRecommendBP(float(CalcSpawnUnitBattlePower(stage)) * GetWeightByStageType(stage.stageId, int32_t(stage.stageType)));
}

int32_t Calculator::CalcForRaid(int32_t squadNum, int32_t mobLevel, int32_t raceType) {
    const RaceData* race = RowOf::Race(raceType);
    if (!race) {
        LogWarning("no race data. type:" + std::to_string(raceType));
        return 0;
    }
    const float mean = (race->bornIntWeight + race->bornResWeight + race->bornStmWeight + race->bornStrWeight) * 0.25f;
    const float one = mean * 50 + float(mobLevel - 1) * (mean * 10);
    // Two squads count as 2 * 0.6 = 1.2 times one, so the second adds only a fifth.
    return GetFlooredRecommendBP(squadNum < 2 ? one : float(squadNum) * 0.6f * one);
}

int32_t Calculator::CalcForWorldBoss(int32_t squadNum, int32_t subActorNum, int32_t mobLevel, int32_t, float factor) {
    const float one = float(int64_t(mobLevel) * 65 + 260);
    // With two squads or more every member counts: 2 squads with 4 companions each make 10 times
    // the value of one. A single squad is taken as one hero.
    return GetFlooredRecommendBP((squadNum >= 2 ? float(squadNum * (int64_t(subActorNum) + 1)) * one : one) * factor);
}

}  // namespace game
