/*
 * Gives the causes in AnalyticsActionType their names for the record system, so that a cause can
 * be told by name; the numbers stand in the header.
 */
#include "account/economy/AnalyticsActionType.h"

#include "engine/record/Record.h"

namespace game {

// The names run in the order of the enum's numbers, from None upwards, so a new one goes where its
// number belongs. Only names stand here: a server's number can't be read off from a name's place,
// since the numbers have wide gaps. The third name, for one, has number 3, but the fourth has 100.
// Spell a name just as in the enum. Statistics know a cause by that spelling, so renaming one
// splits its figures in two, even though its number stays the same.
RECORD_ENUM(AnalyticsActionType, None, CompleteAchievement, GetDailyAchievementEventReward, EnchantActor, EvolveActor, LevelUpActor,
            LevelUpActorRuneCostLevel, UseActorGrowTicket, EndAdventureBattle, EndMissionBattle, ChargeMissionBattleCnt,
            EndAdventMissionBattle, EndEventMissionBattle, GetNormalFlagPvpReward, ResetFlagPvpOpponents, GetSurvivalPvpReward,
            StartExpedition, GetExpeditionReward, StartDominion, EndDominion, StartRaid, EndRaid, GetRaidOfficeReward,
            CreateArenaReviveTicket, StartWorldBoss, EndWorldBoss, SearchRaid, BuyPaidRaidTicket, SweepRaid, LevelUpActorAttr,
            OpenAwakeningTemple, LevelUpActorAwakeningLevel, ExtendBagSize, DisassembleItems, CraftEquipment, MixItem, UpgradeItem,
            EnchantItem, CraftMeal, CraftAlchemy, LevelUpItemAwakeningLevel, TryItemOpChangeSpecial, TryItemOpChangeNormal, ChargeItemOpDur,
            EnchantItemPotential, ChargeItemPotenEncDur, GetCashShopAccumEventReward, ReceiveDailyReward, UseGotchaTicket, Gotcha,
            EventGotcha, CreateGuild, SetGuildName, ExtendGuildSquareExpireTime, ExtendGuildOrnamentExpireTime, ExtendGuildMarkExpireTime,
            InteractionWithInnActor, ScoutInnActor, CreateInnRelation, SellItem, BuyShopProduct, ResetShop, ChargeGotchaCoin, ChargePetCoin,
            ResetMonthlyShopSlotByCost, BuyMonthlyShopProduct, ChargeChessPaidCoin, LevelUpActorSkill, CompleteSpecialQuest,
            CompleteSpecialQuestPack, GetMiniGameDailyJoinRewards, EndManorDefenseBattle, BuyManorDefenseMercenary,
            UpgradeManorDefenseMercenary, ChatShoutPaid, ReceiveFriendCommonReward, StartAlchemy, GetAlchemyReward, ImmediateAlchemy,
            ReceiveSpecialDailyReward, ReceiveSpecialGrowReward, ReceiveJumpingEventReward, ChangeTeamName, EatFood, EndGuildWarOffense,
            GetGuildWarOccupyReward, LevelUpChessActor, EndChessBattle, GotchaChess, UseChessActorRewardTicket, GetSeasonPassReward,
            BuySeasonPassPt)

}  // namespace game
