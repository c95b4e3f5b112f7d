/*
 * Describes the guild, guild square and guild war records to the record system, and holds the
 * constructors that create nested records. The RECORD lines name the fields of the structs in the
 * header; HOLDS ties a number to its enum, and HOLDS_AMOUNTS does so for lists of buff values. The
 * constructors stand here because make_shared needs the full type, while the header only declares
 * the nested types in advance. In GuildSchema, the twelve fields that repeat another field's name
 * with a leading underscore are marked CompiledOnly, and lastSeasonGuildWarRank is not listed at
 * all, so it is no part of the record.
 */
#include "data/GuildRecords.h"

#include "data/ExpRecords.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Record.h"

namespace game {

// Only names are given; the numbers come from the header, where several enums have gaps.
// GuildGroup, for example, follows Member in this list but is 7, not 5. An entry added to an enum
// needs its name added here too.
RECORD_ENUM(GuildFortressUnitCategoryType, Hero, Tower, Mercenary, Max)
RECORD_ENUM(GuildFortressUnitSensorType, None, Sector, Rect)
RECORD_ENUM(GuildMarkType, None, Mark_001, Mark_002, Mark_003, Mark_004, Mark_005, Mark_006, Mark_007, Mark_008, Mark_009, Mark_010,
            Mark_011, Mark_012, Mark_013, Mark_014, Mark_015, Mark_016, Mark_017, Mark_018, Mark_019, Mark_020, Mark_021, Mark_022,
            Mark_023)
RECORD_ENUM(GuildMemberPosition, None, Private, Sergeant3, Sergeant2, Sergeant1, Captain2, Captain1, General, Commander2, Commander1)
RECORD_ENUM(GuildMemberPrivilegeTarget, None, Master, ViceMaster, AdminGroup, Member, GuildGroup, Unguilded, All)
RECORD_ENUM(GuildOpenType, Open, HalfOpen, Closed)
RECORD_ENUM(GuildOrnamentType, None, Ornament_1001, Ornament_1002, Ornament_1003, Ornament_1004, Ornament_1005, Ornament_1006,
            Ornament_1007, Ornament_1008, Ornament_1009, Ornament_1010, Ornament_1011, Ornament_1012, Ornament_1013, Ornament_1014,
            Ornament_1015, Ornament_1016, Ornament_1017, Ornament_1018, Ornament_2001, Ornament_2002, Ornament_2003, Ornament_2004,
            Ornament_2005, Ornament_2006, Ornament_2007, Ornament_2008, Ornament_2009, Ornament_3001, Ornament_3002, Ornament_3003,
            Ornament_3004, Ornament_3005, Ornament_3006, Ornament_3007, Ornament_3008, Ornament_3009, Ornament_3010, Ornament_3011,
            Ornament_3012, Ornament_3013, Ornament_3014)
RECORD_ENUM(GuildSquareType, None, Desert_1, Desert_2, Desert_3, Mountain_1, Mountain_2, Mountain_3, Forest_1, Forest_2, Forest_3, Castle_1,
            Castle_2, Aqua_1, Tree_1)

GuildBalanceData::GuildBalanceData()
    : createGuildBalanceData(std::make_shared<GuildCreateBalanceData>()),
      rejoinGuildBalanceData(std::make_shared<GuildRejoinBalanceData>()),
      expTableData(std::make_shared<AccExpTableData>()) {}
// The constructor above fills createGuildBalanceData, rejoinGuildBalanceData and expTableData, so
// a fresh object has default records there instead of null pointers. A further nested record that
// readers use without a null check would have to be created in the same place.
RECORD_OF(GuildBalanceData, BalanceData, createGuildBalanceData, rejoinGuildBalanceData, renameGuildCosts, renameGuildCooldown,
          masterMaxAllowAbsenceTime, maxLevel, expTableData, memberNumBase, memberNumPerLevel, maxRecommendGuildNum, maxApplicantNum,
          maxInvitationNum, maxMemberCountByPositionEquations, commandPermissions, descPresetLocalizeKeys, activeGuildMarks,
          defaultGuildMarks, activeGuildSquares, defaultGuildSquares, activeGuildOrnaments, maxOrnamentStackableCnt, guildMarkDatas,
          guildSquareDatas, guildOrnamentDatas, defaultGuildDescKeys)
GuildWarBalanceData::GuildWarBalanceData() : squadConstraint(std::make_shared<SquadConstraint>()) {}
// Of the nested records, squadConstraint exists from the start, while resetPlan stays null until
// something sets it. The numbers in extraBuffOps are not plain enum values: they are described by
// ActorAbilityType together with ExtraBuffOpUtil::MakeOpVal, and GuildWarTimeBuffData describes
// its own list in the same way, so both have to change together.
RECORD_OF(GuildWarBalanceData, BalanceData, resetPlan, preparingDurationAfterReset, preparingDurationBeforeReset, reqHeroCountForDefense,
          reqFortressCountForDefense, maxMercenarySlot, mercenaryFreeHireCount, offenseIntermissionDuration, offenseTimeoutPerArea,
          emptyFortressHp, emptyFortressAttackScore, offenseTryScore, clearTimeScore, mercenarySummonCooltime, maxHeroUseCount,
          mercenaryHireCosts, squadConstraint, offenseRewardGens, occupyRewardDatas,
          HOLDS_AMOUNTS(extraBuffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal), damageWeight, shieldWeight, timeBuffDatas,
          decreaseHpRateAfterBattle, seasons, units, opponentNumUpper, opponentNumLower, opponentSearchRange, rankRewardDatas,
          higherRankRewardDatas, guildRankRewardDatas)
RECORD(GuildCreateBalanceData, costs, requiredTeamLevel, cooldown, minDescLength, maxDescLength, minNoticeLength, maxNoticeLength)
RECORD(GuildRejoinBalanceData, bannedMemberRejoinTargetGuildCooldown, bannedMemberRejoinNormalGuildCooldown,
       leavedMemberRejoinTargetGuildCooldown, leavedMemberRejoinNormalGuildCooldown)
RECORD(GuildMaxMemberCountByPositionEquationData, HOLDS(position, GuildMemberPosition), levelOffset, mulOperand, addOperand)
RECORD(GuildCommandPermissionData, command, HOLDS(masterAllowTargets, GuildMemberPrivilegeTarget),
       HOLDS(viceMasterAllowTargets, GuildMemberPrivilegeTarget), HOLDS(memberAllowTargets, GuildMemberPrivilegeTarget),
       HOLDS(unguildedAllowTargets, GuildMemberPrivilegeTarget))
RECORD(GuildMarkData, HOLDS(type, GuildMarkType), extendCost, extendDuration)
RECORD(GuildSquareData, HOLDS(type, GuildSquareType), sceneName, extendCost, extendDuration)
RECORD(GuildOrnamentData, HOLDS(type, GuildOrnamentType), extendCost, extendDuration)
RECORD(GuildWarOccupyRewardData, types, rankRewardDatas)
RECORD(GuildWarTimeBuffData, areaId, time, HOLDS_AMOUNTS(extraBuffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal))
RECORD(GuildWarSeasonData, season, seasonOpenPlan, levelName, maxBattleCount, retriable, fortresses, populations)
GuildFortressUnitData::GuildFortressUnitData() : sensor(std::make_shared<GuildFortressUnitSensorData>()) {}
// The constructor above provides a sensor whose type is None, so a unit without sensor data still
// has a record to read. Here type is a plain number and category is the enum. The same goes for
// the marks, squares and ornaments further down: the balance rows tie type to an enum, while the
// entries a guild owns list it as a bare number.
RECORD(GuildFortressUnitData, type, HOLDS(category, GuildFortressUnitCategoryType), star, raceType, level, grade, cellWidth, cellHeight,
       angleConstraint, population, costs, sensor)
RECORD(GuildInvitationSchema, guildId, timestamp)
RECORD(GuildSchema, _id, deletedAt, HOLDS(openType, GuildOpenType), name, renamedAt, desc, notice, gcoin, mark, marks, square, squares,
       ornaments, accumExp, achievementSets, achievements, joinReqTeamLv, joinReqActorGrade, joinReqActorGradeCnt, creatorId, masterId,
       viceMasterIds, members, appls, leavers, posIds1, posIds2, posIds3, posIds4, posIds5, posIds6, posIds7, posIds8, posIds9, raidStats,
       (_viceMasterIds, CompiledOnly), (_members, CompiledOnly), (_posIds1, CompiledOnly), (_posIds2, CompiledOnly),
       (_posIds3, CompiledOnly), (_posIds4, CompiledOnly), (_posIds5, CompiledOnly), (_posIds6, CompiledOnly), (_posIds7, CompiledOnly),
       (_posIds8, CompiledOnly), (_posIds9, CompiledOnly), (_raidStats, CompiledOnly))
RECORD(GuildSquareSchema, guildId, HOLDS(type, GuildSquareType), places)
RECORD(GuildFortressData, type, hp, sprType, areaClearScores, maxGainableScore)
RECORD(GuildFortressUnitSensorData, HOLDS(type, GuildFortressUnitSensorType), sectorAngle, sectorRadius, forwardOffset, rectWidth,
       rectHeight)
RECORD(GuildMarkSchema, type, cnt, expireTime)
RECORD(GuildSqrSchema, type, expireTime)
RECORD(GuildOrnamentSchema, type, cnt, expireTime)
RECORD(GuildMemberSchema, teamId, timestamp)
RECORD(GuildApplicantSchema, teamId, timestamp)
RECORD(GuildLeaverSchema, teamId, timestamp, banned, rejoinAllowTime)
RECORD(GuildRaidStatSchema, type, successCnt)
RECORD(GuildSquarePlaceSchema, id, HOLDS(type, GuildOrnamentType), rot)

}  // namespace game
