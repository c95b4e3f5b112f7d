/*
 * Gives the skill enums and records of SkillRecords.h their run-time names, with one macro entry
 * per type. An enum entry lists its enumerators and a record entry its fields; RECORD_OF also
 * names the record it derives from. A macro can't look into an enum or a struct by itself, so the
 * lists are kept by hand: a field or enumerator added to the header stays unknown here until it is
 * added as well. The SkillData constructor is the one function body spelled out, and it creates
 * two sub-records so that a fresh SkillData doesn't hold null in their place.
 */
#include "data/SkillRecords.h"

#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Only names stand here, not numbers: that MonsterStackBegin jumps to 10000, or that TargetType
// starts at -1, is said in the header alone. The NAMED entries further down pass a second, dotted
// name such as "SkillConstraint.LoopType", since a C++ identifier can't contain the dot and the
// enum itself is called SkillConstraint_LoopType. HitPriortyType is spelled the same way in the
// type and in its dotted string, so a respelling has to be made in the header, in the entry and
// wherever the name is looked up.
RECORD_ENUM(ActorStackType, None, HeroKillStack, MonsterKillStack, CommonBossMarking, CommonBossStack, CommonHeroMarking, CommonHeroStack,
            CommonShieldStack, CommonConquerorStack, CommonSkillPowerStack, CommonDefPowerStack, CommonProtectStack, CommonTalismanStack,
            CommonShudderStack, CommonGritInvokeStack, CommonGritMaintainStack, HealMarking_Begin, HealMarking, HealMarking_End,
            DmgAddMarking_Begin, DmgAddMarking, DmgAddMarking_End, FocusedNormalHitAtkRateMarking, FocusedNormalHitHpToAtkRateMarking,
            DinMarking, DinEquipStack, DinSpecialStack, HalvardMarking, HalvardEquipStack, KaelMarking, KaelEquipStack, PenhallowMarking,
            GraceStack, GraceMarking, GraceEquipStack, JoronStack1, JoronStack2, JoronEquipStack, RichardMarking, RichardEquipStack,
            LillyStack, LillyMarking, SeluviaStack, SeluviaMarking, CorvaneStack, CorvaneMarking, CorvaneEquipStack, GwenMarking,
            GwenEquipStack, JuliaStack, JuliaMarking, BelthaneStack, ClaireMarking, BrannocMarking, BrannocEquipStack, IriStack, IriMarking,
            IriEquipStack, AquaStack, AquaMarking, AquaSummonStack, MavrokStack, MavrokMarking, AntheaMarking, DuskLordMarking,
            BertrandMarking, JadeStack_Default, JadeStack_Ult, JadeEquipStack, OcasterStack, OcasterMarking, DiceStack, WynmoorStack,
            MarlockStack, MarlockEquipStack, YsolenneStack, YsolenneMarking, IsoldeMarking, MurdocEquipStack, IreneStack_Ult, IreneMarking,
            IreneEquipStack, DanverryMarking, DanverryEquipStack, EdwardMarking, MarkStack_Default, MarkMarking, MonsterStackBegin,
            EmberfiendStack, EmberfiendStack_Flame, AgaresStack_Vomit, AgaresStack_Jump, AgaresStack_Breath, AgaresStack_Push,
            AgaresStack_Thorn, DevildogMarking)
RECORD_ENUM(AddDamageConditionType, None, HpIsUnder, HpIsOver, MaxHP, Stack, AccumPerStack, Distance, StackAndMaxHP, UsableShield)
RECORD_ENUM(AmountType, POINT, PERCENT)
RECORD_ENUM(AwkSkillCategoryType, Survival, Revenge, Recover, DefBoost, AtkBoost, Support, Permanent)
RECORD_ENUM(BuffFlag, None, DontRenewUniqueBuff)
RECORD_ENUM(ConditionInvokerType, Caster, Skill)
RECORD_ENUM(ConditionKeepType, OnTime, OnAttack, OnDamaged, OnGradation, OnSummon, OnStackExists, OnInvokerAlive)
RECORD_ENUM(DamageCalcType, Default, PerMaxHp)
RECORD_ENUM(GlobalBuffTargetType, MyTeam, OtherTeam, All)
RECORD_ENUM_NAMED(SkillConstraint_ConditionType, "SkillConstraint.ConditionType", Always, HpRate, MpRate, RpRate, AnyHit, AnyPureHit,
                  AnyHitToElite, NormalHit, CriticalHit, AnySkillHit, SkillHit, AnyDamaged, AnyPureDamaged, NormalDamaged, SkillDamaged,
                  CriticalDamaged, PhysDamaged, MagicDamaged, NotAnyDamagedTime, ConsumeNormalHit, Evaded, AnyKill, NormalKill, EliteKill,
                  HeroKill, FriendDead, GroupMemberDead, GiveAnyCC, GivePureCC, GotAnyCC, GotPureCC, AnySkillUsed, SkillUsed, AnySkillDone,
                  SkillDone, GiveAnySkillHeal, GiveActiveSkillHeal, Summon, Started, Uptime, DistanceToMaster, CurAnimationState)
RECORD_ENUM_NAMED(SkillConstraint_HitPriortyType, "SkillConstraint.HitPriortyType", Nearest, Random, LowHpRate, Attacker, HitTarget,
                  CCTarget, AnySkillHealTarget, ActiveSkillHealTarget, AnyDamaged, PhysDamaged, MagicDamaged, SummonedSlave)
RECORD_ENUM_NAMED(SkillConstraint_LoopType, "SkillConstraint.LoopType", CondCnt)
RECORD_ENUM_NAMED(SkillConstraint_OperationType, "SkillConstraint.OperationType", LessThan, LessThanAndEqualTo, GreaterThan,
                  GreaterThanAndEqualTo, EqualTo, NotEqualTo, True, False)
RECORD_ENUM_NAMED(SkillConstraint_SelfCooltimeUpdateCondType, "SkillConstraint.SelfCooltimeUpdateCondType", None, IfHasNotCondition,
                  IfHasNotStack)
RECORD_ENUM(SkillDrainType, Hp, Mp)
RECORD_ENUM(SkillGradationType, Default, Combo, Slave, StackRepeatCombo, StackRepeatComboWithMaxCombo, FollowSkillId_Start, FollowUltimate,
            FollowSkill1, FollowSkill2)
RECORD_ENUM(SkillKeepType, OnTime, OnAttack, OnDamaged, OnGradation, OnSummon, OnStackExists)
RECORD_ENUM(SkillRequireStackOpType, LessThan, LessThanAndEqualTo, GreaterThan, GreaterThanAndEqualTo, EqualTo, NotEqualTo)
RECORD_ENUM(SkillTagType, Damage, Heal, Buff, Debuff, Magic, CC, Abnormal, Summon, DefaultSlot, UltimateSlot, PassiveSlot, SpecialSlot,
            Auto, Forced, StartWithCooltime, OnlyPvE, Friendship, Rage, Equip, Awaken, Deactivate)
RECORD_ENUM(TargetTagType, None, Warrior, Supporter, Specialist, Assassin, All)
RECORD_ENUM(TargetType, None, Enemy, Friend, FriendAndSelf, Self, All, EnemyAndFriend, CurTarget, FriendButNoSlave, FriendAndSelfButNoSlave,
            SameSpawnGroup, MySlave, MyMaster)

RECORD_OF(SkillBalanceData, BalanceData, skillDataMap, healMarkingDataMap, dmgAddMarkingDataMap, actorSkillLevelupCostDatas,
          awkSkillUnlockDatas, awkSkillCategoryDatas, airborneDuration, airborneHeight, autoUseCondOp_ignoreTrapOnDamaged,
          autoUseCondOp_ignoreTrapOnCCAdded)
SkillData::SkillData()
    : passiveOpGroup(std::make_shared<SkillPassiveOpGroup>()), rpRechargeConstraint(std::make_shared<SkillConstraint>()) {}
// HOLDS pairs a plain int32_t field with the enum its numbers come from, which the field's own C++
// type doesn't tell. Fields already declared as an enum, such as cond in SkillConstraint, are
// listed bare. The tag field is a mask, so its value may be a sum such as 5, Damage 1 plus Buff 4,
// that equals no single SkillTagType. In the RECORD_OF entries below, only a record's own fields
// are listed: SkillRemoveBuffOpData names three, and gradationIdx and the stack requirement come
// from its base, SkillOpData.
RECORD(SkillData, type, HOLDS(tag, SkillTagType), animationTypes, cooldown, maxLevel, mpCost, HOLDS(gradationType, SkillGradationType),
       maxGradation, gradationTimeOut, chargeTime, opGroups, passiveOpGroup, skillTimeConditions, skillId,
       HOLDS(readyTimeStackType, ActorStackType), readyTimeStackCount, showStackCount, checkTargetStack,
       HOLDS(requireStackType, ActorStackType), requireStackCount, requireStackMaxCount, requireStackCheckOp, exclusiveGradation,
       autoUseConstraints, rpRechargeConstraint, rpRechargeAmount, aiMoveType, aiMoveHpRatioIgnoringEscapeMove, aiUseConstraints,
       unlockConditions)
RECORD(HealMarkingData, healRate)
RECORD(DmgAddMarkingData, dmgAddRate)
RECORD(SkillLevelUpCostData, reqActorCardNum, costs)
RECORD(AwkSkillUnlockData, sid, reqAwkLevel, isFixed)
RECORD(AwkSkillCategoryData, HOLDS(type, AwkSkillCategoryType), skillTypes)
RECORD(SkillOpDataGroup, damageOp, addBuffOp, removeBuffOp, healOp, drainOp, addConditionOp, removeConditionOp, summonOp, addStackOp,
       removeStackOp, reduceCooldownOp, addGlobalBuffOp)
RECORD(SkillPassiveOpGroup, stackChargeOp)
RECORD(SkillConstraint, opIdx, gradationIdx, HOLDS(reqSelfStackType, ActorStackType), reqSelfStackCount, condTarget, condTargetTag,
       condRange, cond, condOp, condCompareValue, dontCheckCooltime, useHit, useCondTargetsToHit, hitTarget, hitTargetTag, hitRange,
       hitPriorityType, maxHitTargetNo, useLoop, loopType, useSelfCooltime, selfCooltime, startWithSelfCooltime,
       HOLDS(selfCooltimeUpdateCondType, SkillConstraint_SelfCooltimeUpdateCondType), selfCooltimeUpdateCondValue)
RECORD(SkillOpData, gradationIdx, requireStackCheckTarget, HOLDS(requireStackType, ActorStackType), requireStackCount,
       HOLDS(requireStackOp, SkillRequireStackOpType), HOLDS(requireTargetType, TargetType))
RECORD_OF(SkillDamageOpData, SkillOpData, HOLDS(damageType, DamageType), applyCritical, damageWeight, damageInc, addDamageCheckTarget,
          HOLDS(addDamageConditionType, AddDamageConditionType), addDamageCondition, addDamageWeight, HOLDS(damageCalcType, DamageCalcType),
          addDamageParam1, killBonusStacks, killBonusDrains)
RECORD_OF(SkillAddBuffOpData, SkillOpData, HOLDS(reqStackType, ActorStackType), reqStackCnt, HOLDS(abilityType, ActorAbilityType),
          fixAmount, amountInc, HOLDS(refStackType, ActorStackType), amountIncByStack, amountIncByLvPerStack, maxStackCount,
          HOLDS(refAbilityType, ActorAbilityType), amountIncRateByAbility, refInitialAbility, refItemAbility, refSkillAbility,
          HOLDS(keepType, SkillKeepType), keepTime, keepTimeInc, keepGradationIdx, HOLDS(keepStackType, ActorStackType), uniqueBuffId,
          HOLDS(buffFlag, BuffFlag))
RECORD_OF(SkillRemoveBuffOpData, SkillOpData, HOLDS(abilityType, ActorAbilityType), uniqueBuffId, checkInvoker)
RECORD_OF(SkillHealOpData, SkillOpData, HOLDS(amountType, AmountType), amount, amountInc, HOLDS(refStackType, ActorStackType),
          amountIncByStack, amountIncByLvPerStack, maxStackCount)
RECORD_OF(SkillDrainOpData, SkillOpData, HOLDS(drainType, SkillDrainType), HOLDS(amountType, AmountType), amount, giveToMaster)
RECORD_OF(SkillAddConditionOpData, SkillOpData, HOLDS(invokerType, ConditionInvokerType), HOLDS(type, ActorConditionType), chance,
          chanceInc, HOLDS(keepType, ConditionKeepType), keepTime, keepGradationIdx, val, valInc, HOLDS(finishStackType, ActorStackType),
          finishStackDuration, finishStackAddCount, finishStackMaxCount)
RECORD_OF(SkillRemoveConditionOpData, SkillOpData, HOLDS(type, ActorConditionType), toSelf)
RECORD_OF(SkillSummonOpData, SkillOpData, raceType, level, bpWeight, duration, HOLDS(stackType, ActorStackType), count, maxSummonCount)
RECORD_OF(SkillAddStackOpData, SkillOpData, stackCheckTarget, HOLDS(stackType, ActorStackType), stackTag, minAddCount, maxAddCount,
          maxCount, duration)
RECORD_OF(SkillRemoveStackOpData, SkillOpData, stackCheckTarget, HOLDS(stackType, ActorStackType), count)
RECORD_OF(SkillReduceCooldownOpData, SkillOpData, targetSkill, amount)
RECORD_OF(SkillAddGlobalBuffOpData, SkillOpData, HOLDS(targetType, GlobalBuffTargetType), HOLDS(abilityType, ActorAbilityType), amount)
RECORD(SkillPassiveOpDataStackCharge, HOLDS(type, ActorStackType), maxCount, addCount, interval, duration)
RECORD(KillBonusStack, HOLDS(stackType, ActorStackType), duration, addCount, maxCount)
RECORD(KillBonusDrain, HOLDS(drainType, SkillDrainType), HOLDS(amountType, AmountType), amount)

}  // namespace game
