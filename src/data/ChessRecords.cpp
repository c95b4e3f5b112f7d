/*
 * Gives the record layer the names of the chess enums and the field lists of the chess records
 * that ChessRecords.h declares. The enums come first, then the records, with the balance data
 * ahead of the rows it holds. The lists carry names only, while types, default values and enum
 * numbers stay in the header, so a new field or enumerator has to be entered in both places. One
 * name list has a reader in the chess rules: GetChanceCalcMethod asks the enum type of
 * ChessSkillAction for a name when it reports an action that it does not support.
 */
#include "data/ChessRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Each list repeats its enum's names in the header's order but without the numbers, so a gap
// cannot be seen here: Damage1 follows Skill3 directly, though the header sets them to 5 and 3.
// The range markers, such as GoodEffectBegin or PriorityA_End, are listed like ordinary values.
// Three of the record lists further down differ from the plain form: ChessBalanceData also names
// its base BalanceData, ticketType is tied to ChessActorRewardTicketType although the field itself
// is an int32_t, and ChessAiPresetData_Unit goes by the dotted name "ChessAiPresetData.Unit".
RECORD_ENUM(ChessAbilityType, Hp, Attack, Defense, AttackSpeed, EffectHit, EffectRes, CriticalHit, CriticalRes, CriticalDmg)
RECORD_ENUM(ChessActorRewardTicketType, Actor, ActorCard)
RECORD_ENUM(ChessAnimatorState, Stay1, Skill1, Skill2, Skill3, Damage1, Die1, Run1, Max, Invalid)
RECORD_ENUM(ChessAttr, None, Water, Fire, Earth, Light, Dark)
RECORD_ENUM(ChessEffect, None, EnhanceBegin, GoodEffectBegin, IncATK, IncDEF, IncATKSpd, IncCR, Recovery, Immunity, Invincibility, Endure,
            Reflect, Counter, Guard, Vampiric, Threat, ShieldBegin, Shield, ShieldOfTargetHp, ShieldOfInvokerHp, ShieldEnd, GoodEffectEnd,
            BadEffectBegin, DecATK, DecDEF, DecATKSpd, DecCR, Unrecoverable, Taunt, Stun, Freeze, Sleep, Brand, Oblivion, Silence,
            ContinuousDamage, Bomb, BlockGoodEffects, BadEffectEnd, SuperEffectBegin, SuperInvincibility, SuperEffectEnd, EnhanceEnd,
            BuffBegin, MaxHP, ATK, DEF, ATKSpd, EffectHit, EffectRes, CriticalHit, CriticalRes, CriticalDmg, BuffEnd, ImmuneBegin,
            StunImmune, FreezeImmune, SleepImmune, UnrecoverableImmune, ContinuousDamageImmune, BadEffectImmune, CCImmune, CRImmune,
            ImmuneEnd, AnyGood, AnyBad, AnySuper)
RECORD_ENUM(ChessGotchaUnitType, None, ChessActor, ChessActorCard, ChessToken)
RECORD_ENUM(ChessOp, None, GT, E, NE, LT, LTE, GTE)
RECORD_ENUM(ChessSkillAction, None, PriorityA_Begin, RemoveRecovery, RemoveGoodEffect, DecGoodEffectKeepTime, StealGoodEffect, RemoveAllCC,
            RemoveBadEffect, DecBadEffectKeepTime, RemoveSuperEffect, PriorityA_End, PriorityB_Begin, AddEffect, PriorityB_End,
            PriorityC_Begin, AbsorbActionGauge, DecActionGauge, IncCooltime, MaximizeCooltime, IncBadEffectKeepTime, IncActionGauge,
            DecCooltime, ResetCooltime, IncGoodEffectKeepTime, NoCooltime, PriorityC_End, PriorityD_Begin, AtkEnhance_BreakMaxHp,
            AtkEnhance_IgnoreDmgReduction, AtkEnhance_IgnoreDeathResist, AtkEnhance_AttrAdvantage, AtkEnhance_Vampiric, AtkEnhance_Critical,
            AtkEnhance_Silent, AtkEnhance_BlockCounterAttack, AtkEnhance_DecDmgByEnemyGoodEffect, PriorityD_End, PriorityE_Begin, Attack,
            AttackByTargetMaxHp, VampiricAttack, Recovery, StealHp, Resurrection, PriorityE_End)
RECORD_ENUM(ChessSkillTarget, None, Self, Enemy, Friend, AllEnemy, AllFriend, TriggerInvoker, Selected)
RECORD_ENUM(ChessSkillTargetFilter, None, Dontcare, Died, ExcludeSelf, ExcludeResurrecting, AnyGoodEffect, AnyBadEffect)
RECORD_ENUM(ChessSkillTargetSorter, None, LowestHp)
RECORD_ENUM(ChessSkillTrigger, None, SelectTarget, SelectTargeted, Damage, CriDamage, Attack, CriAttack, Heal, Shield, Die, AllyDie,
            AllyLeaderDie, AllyNonLeaderDie, AllyAllNonLeaderDie, EnemyDie, EnemyLeaderDie, EnemyNonLeaderDie, EnemyAllNonLeaderDie,
            StackAdd, AnyGoodEffectAdded, TurnStart, Create)
RECORD_ENUM(ChessStack, None)

RECORD_OF(ChessBalanceData, BalanceData, readyDuration, turnDuration, autoSkillDelay, battleTimeOutDuration, pickNumByOrder,
          aiMatchLpCriteria, aiPresets, aiAutoSkillMinDelay, aiAutoSkillMaxDelay, lpFormulaDatas, leagueTierDatas, challengerLp,
          challengerRank, dailyPlan, dailyPenaltyBattleCnt, dailyPenaltyLpLoss, seasonPlan, seasonPrepareDuration,
          seasonLeagueTierDownDatas, seasonLeagueTierDownMinimumLp, seasonRewardDatas, freeCoinChargeInterval,
          freeCoinChargeAmountPerInterval, maxFreeCoinChargeAmount, freeCoinRewardByWin, freeCoinRewardByLose, gotchaDatas,
          crystalPerOneChessPaidCoin, actorRewardTicketDatas, raceDatas, skillDatas, abilityDistsByLevel, actionGuageFactor,
          maxEffectHitRate, defaultCriticalHitRate, minCriticalHitRate, maxCriticalHitRate, defaultCriticalDmg, counterStrongAttr,
          counterWeakAttr, defRateFormula1, defRateFormula2, defRateFormula3, maxDefRate, maxHpBreakableRate, initialActorDatas,
          maxChessActorLevel, reqCardNumByLevel, reqChessTokenByLevel)
RECORD(ChessAiPresetData, units)
RECORD(ChessLpFormulaData, belowLp, minDeltaLp, maxDeltaLp, minWinLp, maxWinLp, minLoseLp, maxLoseLp, loseLpWeight)
RECORD(ChessLeagueTierData, leagueTier, degree, upLp, dnLp, resetLp)
RECORD(ChessSeasonLeagueTierDownData, leagueTiers, battleCnt, winRate, keepLp)
RECORD(ChessSeasonRewardData, leagueTier, degree, upperRank, lowerRank, rewardGens)
RECORD(ChessGotchaData, id, cost, basicUnitDatas, bonusUnitDatas, minFallbackChessToken, maxFallbackChessToken, imageUrl)
RECORD(ChessActorRewardTicketData, costItemType, HOLDS(ticketType, ChessActorRewardTicketType), unitDatas, rewardAmount, substituteReward,
       canSelectReward)
RECORD(ChessRaceData, race, modelName, orgRace, tier, attr, hp, attack, defense, attackSpeed, effectHit, effectRes, criticalHit,
       criticalRes, criticalDmg, skill1, skill2, skill3, skill4, leaderSkill)
RECORD(ChessSkillData, type, animState, move, target, targetFilter, targetFilterCond, actionDatas)
RECORD(ChessActorSchema, race, level, cardNum)
RECORD(ChessSchema, teamId, actors, lastFreeCoinChargeTime, chargedFreeCoin)
RECORD_NAMED(ChessAiPresetData_Unit, "ChessAiPresetData.Unit", race, level)
RECORD(ChessGotchaUnitData, chance, type, minVal, maxVal)
RECORD(ChessActorRewardTicketUnitData, race, level, chance)
RECORD(ChessSkillActionData, id, groupId, global, cooltime, trigger, target, targetFilter, targetSorter, action, keepTime, chance,
       cSelfStack, cSelfStackAmt, cSelfStackOp, cTargetStack, cTargetStackAmt, cTargetStackOp, cSelfEffect, cSelfEffectAmt, cSelfEffectOp,
       cTargetEffect, cTargetEffectAmt, cTargetEffectOp, cSelfHpRate, cSelfHpOp, cTargetHpRate, cTargetHpOp, vStack, vEffect,
       vCoefficient01, vCoefficient02, vCoefficient03, vCoefficient04)

}  // namespace game
