/*
 * Describes the minigame records field by field for the record engine and fills in the nested
 * records that must exist from the start. Each RECORD list names the fields of one struct, and
 * RECORD_OF also names its base, whose fields stay in the base's own list. HOLDS names the enum
 * behind a field that is stored as int32_t; fields declared with an enum type are listed plainly.
 * The constructors stand here because make_shared needs complete types, which the header doesn't
 * have yet where the structs are declared.
 */
#include "data/MinigameRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// The four bounds at the end repeat the numbers of Food_101, Food_312, Material_01 and
// Material_12, so 25, for one, goes by both Food_312 and Food_End.
RECORD_ENUM(CookingRecipeType, Food_101, Food_102, Food_103, Food_104, Food_105, Food_201, Food_202, Food_203, Food_204, Food_205, Food_206,
            Food_207, Food_208, Food_301, Food_302, Food_303, Food_304, Food_305, Food_306, Food_307, Food_308, Food_309, Food_310,
            Food_311, Food_312, Material_01, Material_02, Material_03, Material_04, Material_05, Material_06, Material_07, Material_08,
            Material_09, Material_10, Material_11, Material_12, Food_Start, Food_End, Material_Start, Material_End)
RECORD_ENUM(EllaDefenseActionType, Attack, Defense, CounterAttack)
RECORD_ENUM(MiniGameType, None, MobDivision, EllaDefense, CookingRecipe, KnifeHit)
RECORD_ENUM(MobDivisionKindType, Yellow, Blue, Dark)

MiniGameBalanceData::MiniGameBalanceData()
    : mobDivision(std::make_shared<MobDivisionData>()),
      ellaDefense(std::make_shared<EllaDefenseData>()),
      cookingRecipe(std::make_shared<CookingRecipeData>()),
      knifeHit(std::make_shared<KnifeHitData>()) {}
RECORD_OF(MiniGameBalanceData, BalanceData, curMiniGameType, mobDivision, ellaDefense, cookingRecipe, knifeHit)
RECORD(MiniGameData, HOLDS(miniGameType, MiniGameType), miniGamePlan, maxChallengeCnt, rankResetPlan, rankRewards, dailyJoinRewards,
       imageUrl)
MobDivisionData::MobDivisionData() : scoreData(std::make_shared<MobDivisionScoreData>()) {}
RECORD_OF(MobDivisionData, MiniGameData, playTime, timeScale, moveSpeed, targetDatas, scoreData)
RECORD_OF(EllaDefenseData, MiniGameData, mobRaceType, mobMaxHp, ellaMaxHp, maxRepeatNum, actionDatas, scoreDatas)
CookingRecipeData::CookingRecipeData() : scoreData(std::make_shared<CookingRecipeScoreData>()) {}
// The constructor above has already made scoreData, so a fresh record has no null there.
// EllaDefenseData needs no such constructor, since its scores are a list.
RECORD_OF(CookingRecipeData, MiniGameData, playTime, recipeDatas, scoreData)
KnifeHitData::KnifeHitData() : scoreData(std::make_shared<KnifeHitScoreData>()) {}
RECORD_OF(KnifeHitData, MiniGameData, playTime, knifeForce, roundDatas, scoreData)
RECORD(MiniGameSchema, _id, teamId, HOLDS(type, MiniGameType), challengeCnt, challengeCntResetTime, isJoinRewardGained)
RECORD(MobDivisionTargetData, type, race)
RECORD(MobDivisionScoreData, successValue, comboBonusRate, minComboNum, maxComboNum)
RECORD(EllaDefenseActionData, type, speeds, targetHpRate, damage)
RECORD(EllaDefenseScoreData, type, minScore, maxScore, accuracyRates)
RECORD(CookingRecipeFoodData, foodType, materialTypes, maxNum)
RECORD(CookingRecipeScoreData, materialScore, foodScore, comboDefaultScore, comboIncrementScore, maxComboNum, timeScore)
RECORD(KnifeHitRoundData, roundNum, setDatas)
RECORD(KnifeHitScoreData, knifeScore, itemScore, timeScore)
RECORD(KnifeHitSetData, knifeCnt, rotSpeed, rotChangeDataList, bonusItemAngles, obstacleItemAngles)

}  // namespace game
