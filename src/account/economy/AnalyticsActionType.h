/*
 * Numbers the causes for which an account's resources change and declares the access to their
 * names. Because the underlying type is fixed, any int32_t from a server can be held, even one
 * that has no name here, so a switch over causes needs a way out for unknown numbers.
 */
#pragma once

#include <cstdint>

#include "core/Game.h"

namespace engine {
// Declared but not defined, since a pointer is all that is needed below; whoever includes this
// header is spared the record system.
struct EnumType;
}

namespace game {

/// Why an account's resources change. Statistics tell causes by these names, servers and mails by the numbers: a new cause gets its
/// server's number here and its name in the .cpp.
enum class AnalyticsActionType : int32_t {
    // Has the value 0, so a cause that is zero-initialised reads as None.
    None,
    // Each number from here on is written out, so that adding or removing a line never shifts the
    // others. Don't renumber to close gaps: the servers would take one cause for another.
    CompleteAchievement = 1,
    GetDailyAchievementEventReward = 3,
    EnchantActor = 100,
    EvolveActor = 102,
    LevelUpActor = 103,
    LevelUpActorRuneCostLevel = 104,
    UseActorGrowTicket = 105,
    EndMissionBattle = 301,
    ChargeMissionBattleCnt = 302,
    GetNormalFlagPvpReward = 601,
    ResetFlagPvpOpponents = 604,
    GetSurvivalPvpReward = 655,
    StartExpedition = 660,
    GetExpeditionReward = 661,
    StartDominion = 700,
    StartRaid = 702,
    CreateArenaReviveTicket = 706,
    StartWorldBoss = 707,
    LevelUpActorAttr = 800,
    OpenAwakeningTemple = 900,
    LevelUpActorAwakeningLevel = 901,
    ExtendBagSize = 1000,
    DisassembleItems = 1001,
    CraftEquipment = 1002,
    MixItem = 1003,
    UpgradeItem = 1005,
    EnchantItem = 1006,
    CraftMeal = 1007,
    CraftAlchemy = 1008,
    LevelUpItemAwakeningLevel = 1009,
    TryItemOpChangeSpecial = 1010,
    TryItemOpChangeNormal = 1011,
    ChargeItemOpDur = 1013,
    EnchantItemPotential = 1014,
    ChargeItemPotenEncDur = 1015,
    GetCashShopAccumEventReward = 1220,
    ReceiveDailyReward = 1300,
    UseGotchaTicket = 1400,
    Gotcha = 1401,
    EventGotcha = 1402,
    CreateGuild = 1500,
    SetGuildName = 1510,
    ExtendGuildSquareExpireTime = 1550,
    ExtendGuildOrnamentExpireTime = 1551,
    ExtendGuildMarkExpireTime = 1552,
    InteractionWithInnActor = 1600,
    ScoutInnActor = 1601,
    CreateInnRelation = 1602,
    SellItem = 1902,
    BuyShopProduct = 1903,
    ResetShop = 1904,
    ChargeGotchaCoin = 1908,
    ChargePetCoin = 1909,
    ResetMonthlyShopSlotByCost = 1912,
    BuyMonthlyShopProduct = 1913,
    ChargeChessPaidCoin = 1914,
    LevelUpActorSkill = 2003,
    CompleteSpecialQuest = 2100,
    // SpecialQuestSchemaUtil::Complete starts its Deal with this cause, for a repeated story too.
    CompleteSpecialQuestPack = 2101,
    GetMiniGameDailyJoinRewards = 2411,
    BuyManorDefenseMercenary = 2504,
    UpgradeManorDefenseMercenary = 2505,
    ChatShoutPaid = 2600,
    ReceiveFriendCommonReward = 2702,
    StartAlchemy = 2800,
    GetAlchemyReward = 2801,
    ImmediateAlchemy = 2802,
    ReceiveSpecialDailyReward = 3000,
    ReceiveSpecialGrowReward = 3100,
    ReceiveJumpingEventReward = 3200,
    EatFood = 5000,
    EndGuildWarOffense = 6021,
    GetGuildWarOccupyReward = 6030,
    LevelUpChessActor = 7000,
    EndChessBattle = 7001,
    GotchaChess = 7003,
    UseChessActorRewardTicket = 7004,
    GetSeasonPassReward = 8000,
    BuySeasonPassPt = 8001,
};
// The pointer's type picks the right overload among the enums.
const EnumType* EnumNames(const AnalyticsActionType*);

}  // namespace game
