/*
 * Ties the hero, race and food types to the record system: each macro names a type and the members
 * or enumerators that belong to it. Three constructors also live here, and they allocate nested
 * parts: making a RaceData makes its RaceData_AICommonData, which in turn makes three Tuple2f,
 * while ActorBalanceData makes its experience table and rating data. Those pointers are therefore
 * set before any field is filled in, unlike other Ptr members such as awakeningData. A member
 * added in the header joins the record only when it is named here too.
 */
#include "data/HeroRecords.h"

#include "data/ExpRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"

namespace game {

// These lists give names, not numbers; the values come from the header, where some enums have
// gaps, such as Special at 101. An entry in parentheses pairs an enumerator with a text that
// differs from it: Infinity goes with "__Infinity". An enumerator added in the header needs its
// name here as well.
RECORD_ENUM(AIPatternStateType, None, Idle, DefaultAttack, MoveAround, Skill1, Skill2, Skill3, Skill4, Skill5, Skill6, Skill7, Skill8,
            Skill9, Skill10, Skill11, Random, JumpIfSkillNotReady, JumpIfSkillGrad1StepNotReady, JumpIfTargetDistOver, JumpIfTargetDistIn,
            JumpIfNoTarget)
RECORD_ENUM(ActorAttrType, Rage, Friendship, Monster)
RECORD_ENUM(ActorAwakeningConditionType, CompleteQuest, CompleteAchievement)
RECORD_ENUM(ConsumableFoodType, A, B, C, D, E, F)
RECORD_ENUM(CostumeCondType, AwkLevel, Grade, Quest, Achievement)
RECORD_ENUM(EnchantSuccessType, None, Normal, Great)
RECORD_ENUM(FoodCategoryType, None, Bread, Noodle, Drink, Grilled, Soup, Special)
RECORD_ENUM(RaceContentsFilter, None, NoCollection, NoTraining, NoAwakening, NoAvailable, Duel, Dominion, Raid, Adventure,
            (Infinity, "__Infinity"), (Explorer, "__Explorer"), WorldBoss, FlagPvp, Mission, Repeat, ActorCard, (Soul, "__Soul"),
            AllSyncBattle, AllAsyncBattle, AllBattle, AllBattleNoFlagPvp)

ActorBalanceData::ActorBalanceData()
    : expTableData(std::make_shared<ExpTableData>()), actorRatingData(std::make_shared<ActorRatingData>()) {}
// BalanceData is named as the base record. The private index is left out because it is a cache,
// not balance data of its own.
RECORD_OF(ActorBalanceData, BalanceData, raceDataMap, baseValPerGrade, incAbilPerEnchantLevel, incAbilPerAwakeningLevel, incValPerLevel,
          expTableData, maxLevelByAwkLevel, maxAwakeningLevel, evolutionDatas, enchantDatas, enchantSuccessData, unlockDatas,
          roleTypeDataMap, actorAwakeningTempleDatas, hpRatioToFallbackByAggression, actorBattlePowerRankingPostDelay,
          maxActorRuneCostLevel, actorRuneCostLevelDatas, actorRatingData, maxStarHireCnt, starHireCntResetDelay)
RECORD_OF(FoodBalanceData, BalanceData, actorFoodDatas, abilitySyncPoints, maxSatiety, HOLDS(foodCategoryMap, FoodCategoryType))
RaceData::RaceData() : aiCommonData(std::make_shared<RaceData_AICommonData>()) {}
// HOLDS names the enum whose values a plain int32_t member carries; the member itself stays a
// number, as roleType and tag do. The cache skillsById is not listed. The attack and target
// tactics need no HOLDS because they already have enum types.
RECORD(RaceData, type, grade, HOLDS(roleType, ActorRoleType), HOLDS(tag, RaceTag), aiType, HOLDS(contentsFilter, RaceContentsFilter),
       collectionOrder, HOLDS(positionType, ActorPositionType), HOLDS(itemMatchingTag, ItemMatchingTag), bornStrWeight, bornStmWeight,
       bornIntWeight, bornResWeight, normalAtkHpFactor, normalAtkAtkFactor, normalAtkPhyDefFactor, normalAtkMagDefFactor, skillAtkHpFactor,
       skillAtkAtkFactor, skillAtkPhyDefFactor, skillAtkMagDefFactor, HOLDS(damageType, DamageType), actorSkillList, awkDefaultSkillList,
       modelName, fixedMaxHp, ignoreHeal, ignoreDamageAnim, hasCCImmune, hasPhyDmgImmune, hasMagDmgImmune, hasAbnormalImmune, cantBeTarget,
       sensorbleRange, maxLife, aiAggressionTactics, aiTargetTactics, aiPatternStateList, aiCommonData, aiInterestedStackTypes,
       aiFlagPvpAggressionTactics, aiFlagPvpTargetTactics, costumeDatas, attrDatas, awakeningData, sideKickRaceTypes, overrideModelRaceType,
       overrideModelName)
RECORD(ActorEvolutionData, grade, costDatas)
RECORD(ActorEnchantData, enchantTimes, maxEnchantLevel, increaseExp, reqCardNum, expTable, costs)
RECORD(ActorEnchantSuccessData, chance, HOLDS(successType, EnchantSuccessType), expRate)
RECORD(ActorUnlockData, startGrade, reqCardAmount, exchangeAmount, costs)
RECORD(RoleTypeData, maxAbilDatas)
RECORD(ActorAwakeningTempleData, roleType, reqActorCardAmountsByLevel, costsByLevel)
RECORD(ActorRuneCostLevelData, roleType, level, maxRuneCost, levelUpCosts)
RECORD(ActorRatingData, setResetPlan, reqActorGrade, defaultRating, minimumCount)
RECORD(ActorFoodData, race, maxAbilAmounts, consumableFoodDatas, successAnim, failAnim)
RECORD_NAMED(RaceData_SkillData, "RaceData.SkillData", skillType, level)
RECORD_NAMED(RaceData_AIPatternStateData, "RaceData.AIPatternStateData", type, duration, execGradSkillSequentially, cancelSkill,
             stackConstraint, targetType, directionType, minNormalizedDist, maxNormalizedDist)
RaceData_AICommonData::RaceData_AICommonData()
    : idleTime(std::make_shared<Tuple2f>()), defaultAttackTime(std::make_shared<Tuple2f>()), moveAroundTime(std::make_shared<Tuple2f>()) {}
// The quoted name has a dot, which a C++ identifier can't contain, so the struct uses an
// underscore in its place. As the constructor above allocates all three times, a non-null pointer
// doesn't show that a row gave them; isSet is a separate field that starts out false.
RECORD_NAMED(RaceData_AICommonData, "RaceData.AICommonData", isSet, idleTime, defaultAttackTime, moveAroundTime)
RECORD_NAMED(RaceData_CostumeData, "RaceData.CostumeData", costumeType, modelNameSuffix, materialNameSuffix, isLiveData, condDatas,
             customTacticsName)
RECORD(ActorAttrData, HOLDS(attrType, ActorAttrType), refSkillType, maxLevel, defaultLevel, costsByLevel, reqAidsByLevel,
       bornAbilityIncValueByLevel, abilityDatas)
RECORD(ActorAwakeningData, condsByLevel, levelNamesByLevel, HOLDS_NULL(stageIdAndCustomLayoutsByLevel))
RECORD(ActorEvolutionCostData, roleType, costs)
RECORD(MaxBaseAbilityData, maxHp, maxAtk, maxPhyDef, maxMagDef)
RECORD(ConsumableFoodData, HOLDS(type, ConsumableFoodType), costs, successChanceDatas, incSatietyRange,
       HOLDS(abilityType, ActorAbilityType), incAbilityRange)
RECORD_NAMED(RaceData_CostumeCondData, "RaceData.CostumeCondData", HOLDS(condType, CostumeCondType), awkLevel, grade, questName, aid)
RECORD(ActorAttrAbilityData, HOLDS(abilityType, ActorAbilityType), valueTable)
RECORD(ActorAwakeningConditionData, HOLDS(condType, ActorAwakeningConditionType), questName, aid)
RECORD(ConsumableFoodSuccessChanceData, abilRate, chance)

}  // namespace game
