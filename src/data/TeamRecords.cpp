/*
 * Describes the company, its balance data and the smaller records around it, such as squads,
 * mails, friends and chat, to the record system. Each macro names a type and the members that
 * belong to it, so a new field has to be added to its list as well as to its struct. Some members
 * carry a mark in brackets, CompiledOnly or JsonOnly, which sets them apart from the rest and has
 * to stay with them. A feature that wants to keep data with a company can declare a TeamPart
 * instead of growing the TeamSchema list.
 */
#include "data/TeamRecords.h"

#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/InnRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "engine/record/Record.h"

namespace game {

// These names have to match the enumerators of ContinentType. None is written out as a value of
// its own, next to Etc for the rest.
RECORD_ENUM(ContinentType, None, Asia, Europe, Africa, America, Etc)

TeamBalanceData::TeamBalanceData()
    : expTableData(std::make_shared<ExpTableData>()),
      cookExpTableData(std::make_shared<ExpTableData>()),
      alcExpTableData(std::make_shared<ExpTableData>()),
      initialTeamData(std::make_shared<TeamSchema>()) {}
// The constructor above makes three separate ExpTableData records, for team, cooking and alc
// levels, so filling one leaves the others alone, and initialTeamData is never null in a new
// object. In the TeamSchema list below, &TeamParts::Declared() brings in the parts that features
// declare. Declared() makes its type on first use, so its address can be taken here whether or not
// a feature has declared a part yet; the order in which files start up doesn't matter. In
// SquadSlotSchema, HOLDS ties both AI tactics to their enums.
RECORD_OF(TeamBalanceData, BalanceData, maxLevel, expTableData, maxCookLevel, cookExpTableData, maxAlcLevel, alcExpTableData,
          maxEnergyIncPerLevel, maxEnergyBase, maxEnergyLimit, rechargeEnergyTime, energyRechargeAmountByLevelUp, minTeamNameLengthNarrow,
          maxTeamNameLengthNarrow, minTeamNameLengthWide, maxTeamNameLengthWide, minTeamDescLength, maxTeamDescLength,
          teamNameChangeCrystalCost, defaultMaxActorNumInSquad, minActorNumInSquads, maxActorNumInSquads, soloHighMissionDegree,
          initialTeamData, maxFriendIncLevelSpan, maxFriendIncLevelAmt, maxFriendBase, maxFriendLimit, friendshipSendResetPlan,
          rewardGensForFriendship, maxFriendCommonRewardCount, getFriendCommonRewardDelay, maxInviterNum,
          recommendFriendLowerRaidDegreeRange, recommendFriendUpperRaidDegreeRange, recommendFriendActiveTimeDuration, recommendFriendNum,
          recommendFriendRefreshInterval, removeFriendDelay, autoRemoveFriendDelay, dailyLoginResetPlan, teamCreateNumResetPlan,
          maxTeamCreateNum, pointMaxAmountDatas, teamCampDatas, teamPlazaDatas, defaultTeamDescKeys, countryDatas)
RECORD_TABLE(TeamSchema, "TeamSchema", &TeamParts::Declared(), _id, createdTime, deletedAt, nameChangeCnt, name, nameNo, desc, country,
             lastActiveTime, progress, isAI, repActorId, repPetId, curRozoCos, curRozoPet, level, exp, cookLevel, cookExp, alcLevel, alcExp,
             energy, lastEnergyTime, gold, crystal, mileage, honor, guildCoin, bossCoin, raidCoin, costumeCoin, gloryCoin, gotchaCoin,
             petCoin, chessFreeCoin, chessPaidCoin, chessToken, actors, squads, items, mails, guildMails, gameNotices, missionSets,
             missions, expeditions, achievementSets, achievementConts, forceUnlocks, adventure, raid, shops, monthlyShop, friends, inviters,
             tutorials, flagPvpEntries, survivalPvpEntry, dailyRewardCnt, dailyRewardTime, dailyLoginTime, gotchas, inn, bagExtendCnts,
             crafts, alchemies, support, specialQuestPacks, specialQuestMatrices, costumes, cashShopProducts, guildId, guildApplId,
             guildInv, guildJoinAllowTime, duel, dominion, spDailyRewards, spGrowRewards, cashShopAccumEvent, miniGames,
             lastActorRankPostTime, hideActorRankDetail, oldHelpCnt, guild, guildSquares, guildShops, manorDefense, chat, worldBossEntries,
             isCashShopBlocked, huntersNotebooks, (cashShopAgreementState, CompiledOnly), medals, gotchaPicks, friendCommonRewardRewards,
             chess, seasonPasses, jumpingEvents, dailyAchievementEvents)
RECORD(TeamPointMaxAmountData, pointType, maxAmount)
RECORD(TeamCampData, startTime, endTime, sceneName, bgmPath)
RECORD(TeamPlazaData, startTime, endTime, sceneName)
RECORD(CountryData, code, name, continent)
RECORD(SquadSchema, _id, teamId, idx, slots, breakIntoSlots, active)
RECORD(MailSchema, _id, teamId, guildId, sender, title, msg, locals, tag, expire, rewardGens, subRewards, (analyticsActionType, JsonOnly))
RECORD(GameNoticeSchema, _id, order, state, open, title, msg, locals, startDate, endDate, lastUpdateTime, lastNotifyTime)
RECORD(FriendSchema, id, time, lastFriendshipSendTime)
RECORD(BagExtendSchema, bagId, cnt)
RECORD(ChatSchema, teamId, freeShoutTicketCount, freeShoutTicketChargeStartTime, paidShoutToken, paidShoutStep)
RECORD(FriendCommonRewardRewardSchema, id, friendId, gameType, expireTime)
RECORD(SquadSlotSchema, actorId, isControlActor, HOLDS(aiAggressionTactics, AIAggressionTacticsType),
       HOLDS(aiTargetTactics, AITargetTacticsType), xy)

}  // namespace game
