// Popups of the games with others, of houses and their wars, and of missions.

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/chess/UIChessGotcha.h"
#include "screens/chess/UIChessLeaguePopups.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "screens/duel/DominionPopups.h"
#include "screens/duel/DuelRoomView.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/guild/GuildWeeklyPopups.h"
#include "screens/guild/UIGuildInfoPopup.h"
#include "screens/guild/UIGuildInvitePopup.h"
#include "screens/guild/UIGuildMarkInfo.h"
#include "screens/guild/UIGuildMemberInfo.h"
#include "screens/guild/UIGuildNoticeEditPopup.h"
#include "screens/guild/UIGuildRankingPopup.h"
#include "screens/guild/UIGuildSquareInfo.h"
#include "screens/guildwar/GuildWarPopups.h"
#include "screens/guildwar/UIBattleGuildWarOffense.h"
#include "screens/guildwar/UIGuildWarRankingListPopup.h"
#include "screens/guildwar/UIGuildWarTowerBuyPopup.h"
#include "screens/manor/ManorPopups.h"
#include "screens/manor/UIBattleManorDefense.h"
#include "screens/minigame/UIMiniGameRankingListPopup.h"
#include "screens/mission/ExpeditionPopups.h"
#include "screens/mission/UIMissionCntChargePopup.h"
#include "screens/pvp/FlagPvpPopups.h"
#include "screens/pvp/SurvivalPvpPopups.h"
#include "screens/pvp/UIBattleSurvivalPvp.h"
#include "screens/pvp/UIFlagPvpOppEntryInfoPopup.h"
#include "screens/pvp/UIFlagPvpRankingPopup.h"
#include "screens/pvp/UIFlagPvpStatPopup.h"
#include "screens/raid/RaidPopups.h"
#include "screens/raid/UIArenaGameListPopup.h"
#include "screens/raid/UIArenaMatchingPopups.h"
#include "screens/raid/UIArenaSelectedHeroInfoPopup.h"
#include "screens/raid/UIArenaTipPopup.h"
#include "screens/raid/UIChangePlazaChannelPopup.h"
#include "screens/raid/UIWorldBossRankingListPopup.h"
#include "screens/raid/UIWorldBossSupplyListPopup.h"
#include "screens/room/UIArenaInvitePopup.h"
#include "screens/room/UIRoomExitPopup.h"

namespace game {
namespace {

#define TRIAL(C) {#C, &C::Show}

const PopupTrial trials[] = {
    TRIAL(UIArenaAskJoingPlayingGamePopup),
    TRIAL(UIArenaGameListFilterPopup),
    TRIAL(UIArenaGameListPopup),
    TRIAL(UIArenaInvitationListPopup),
    TRIAL(UIArenaInvitePopup),
    TRIAL(UIArenaMatchingNotifyPopup),
    TRIAL(UIArenaMatchingWaitingPopup),
    TRIAL(UIArenaNetworkModeSelectPopup),
    TRIAL(UIArenaPvERoomExitPopup),
    TRIAL(UIArenaSelectedHeroInfoPopup),
    TRIAL(UIArenaTipPopup),
    TRIAL(UIBattleSelectWaveClearRewardPopup),
    TRIAL(UIBattleUsedWaveClearRewardPopup),
    TRIAL(UIChangePlazaChannelPopup),
    TRIAL(UIChessActorCardHighlightPopup),
    TRIAL(UIChessActorLevelUpResultPopup),
    TRIAL(UIChessActorStrongWeakPopup),
    TRIAL(UIChessGotchaCardRewardPopup),
    TRIAL(UIChessGotchaChanceInfoPopup),
    TRIAL(UIChessRankingPopup),
    TRIAL(UIChessRewardPopup),
    TRIAL(UIDominionModeSelectPopup),
    TRIAL(UIDominionNoticePopup),
    TRIAL(UIDominionRoomExitPopup),
    TRIAL(UIDominionTierPopup),
    TRIAL(UIDuelAnswerPopup),
    TRIAL(UIDuelRoomExitPopup),
    TRIAL(UIExpeditionAllStartPopup),
    TRIAL(UIExpeditionInfoPopup),
    TRIAL(UIExpeditionSquadInfoPopup),
    TRIAL(UIExpeditionStartPopup),
    TRIAL(UIFlagPvpAssignTierPopup),
    TRIAL(UIFlagPvpGetRewardPopup),
    TRIAL(UIFlagPvpRankingPopup),
    TRIAL(UIFlagPvpRecordPopup),
    TRIAL(UIFlagPvpRewardPopup),
    TRIAL(UIFlagPvpStatFilterPopup),
    TRIAL(UIGuildAchievementPopup),
    TRIAL(UIGuildChallengeAchievementPopup),
    TRIAL(UIGuildInfoPopup),
    TRIAL(UIGuildInvitePopup),
    TRIAL(UIGuildMarkSelectPopup),
    TRIAL(UIGuildMemberFilterPopup),
    TRIAL(UIGuildNoticeEditPopup),
    TRIAL(UIGuildRankRewardPopup),
    TRIAL(UIGuildRankingPopup),
    TRIAL(UIGuildSquarePreviewPopup),
    TRIAL(UIGuildWarMercenaryHireResultPopup),
    TRIAL(UIGuildWarMercenaryPopup),
    TRIAL(UIGuildWarMercenarySummonPopup),
    TRIAL(UIGuildWarRankingListPopup),
    TRIAL(UIGuildWarRewardPopup),
    TRIAL(UIGuildWarTowerBuyPopup),
    TRIAL(UIHunterLevelUpPopup),
    TRIAL(UIManorDefenseRankingListPopup),
    TRIAL(UIManorDefenseRulePopup),
    TRIAL(UIMiniGameRankingListPopup),
    TRIAL(UIMissionCntChargePopup),
    TRIAL(UISurvivalPvpAttrTagRotationInfoPopup),
    TRIAL(UISurvivalPvpEntryPopup),
    TRIAL(UISurvivalPvpExitPopup),
    TRIAL(UISurvivalPvpGetRewardPopup),
    TRIAL(UISurvivalPvpNewRankPopup),
    TRIAL(UISurvivalPvpRankingPopup),
    TRIAL(UISurvivalPvpRewardPopup),
    TRIAL(UIWorldBossRankingListPopup),
    TRIAL(UIWorldBossSeasonSelectPopup),
    TRIAL(UIWorldBossSupplyListPopup),
    {"UIFlagPvpOppEntryInfoPopup", &UIFlagPvpOppEntryInfoPopup::ShowFromRanking},
    {"UIGuildMemberSelectPopup", +[] { UIGuildMemberSelectPopup::ShowPositions(Session::Instance().Team().guild, 1, nullptr); }},
};

}  // namespace
}  // namespace game
