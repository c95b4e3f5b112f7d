// Popups of the games with others, of houses and their wars, and of missions.

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/guild/GuildApi.h"
#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GameType.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "screens/boss/UIWorldBossRankingListPopup.h"
#include "screens/boss/UIWorldBossSupplyListPopup.h"
#include "screens/chess/UIChessGotcha.h"
#include "screens/chess/UIChessLeaguePopups.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "screens/duel/DominionPopups.h"
#include "screens/duel/DuelRoomView.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/guild/GuildWeeklyPopups.h"
#include "screens/guild/UIGuildInfoPopup.h"
#include "screens/guild/UIGuildInvitePopup.h"
#include "screens/guild/UIGuildMemberInfo.h"
#include "screens/guild/UIGuildNoticeEditPopup.h"
#include "screens/guild/UIGuildRankingPopup.h"
#include "screens/guild/UIGuildSquareInfo.h"
#include "screens/guildwar/GuildWarFortressRequests.h"
#include "screens/guildwar/GuildWarPopups.h"
#include "screens/guildwar/UIBattleGuildWarOffense.h"
#include "screens/guildwar/UIGuildWarRankingListPopup.h"
#include "screens/guildwar/UIGuildWarTowerBuyPopup.h"
#include "screens/manor/ManorPopups.h"
#include "screens/manor/UIBattleManorDefense.h"
#include "screens/minigame/UIMiniGameRankingListPopup.h"
#include "screens/mission/ExpeditionPopups.h"
#include "screens/mission/UIMissionCntChargePopup.h"
#include "screens/parts/guild/UIGuildMarkInfo.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/pvp/FlagPvpPopups.h"
#include "screens/pvp/SurvivalPvpPopups.h"
#include "screens/pvp/UIBattleSurvivalPvp.h"
#include "screens/pvp/UIFlagPvpOppEntryInfoPopup.h"
#include "screens/pvp/UIFlagPvpRankingPopup.h"
#include "screens/pvp/UIFlagPvpStatPopup.h"
#include "screens/raid/RaidPopups.h"
#include "screens/room/UIArenaInvitePopup.h"
#include "screens/room/UIArenaMatchingPopups.h"
#include "screens/room/UIArenaSelectedHeroInfoPopup.h"
#include "screens/room/UIArenaTipPopup.h"
#include "screens/room/UIRoomExitPopup.h"
#include "screens/yard/UIArenaGameListPopup.h"
#include "screens/yard/UIChangePlazaChannelPopup.h"
#include "server/AskServer.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Makes a table entry from a class: its name as text and the address of its Show, as in
// {"UIArenaTipPopup", &UIArenaTipPopup::Show}. Default arguments are lost through such a pointer,
// so a Show that relies on them, or needs values chosen for it, is wrapped in a lambda or a helper
// instead.
#define TRIAL(C) {#C, &C::Show}

/// A squad that has its road, or one that can set out on it now.
Ptr<ExpeditionSchema> Expedition() {
    const auto known = ExpeditionUtil::FindExpeditions(Team(), ExpeditionType::NormalMission, Now());
    // Throwing NotHere says that the account lacks what the popup is about, and keeps front() from
    // being called on an empty list.
    if (known.empty()) throw NotHere("no squad has a road of its own yet");
    return known.front();
}
Ptr<ExpeditionSchema> ReadyExpedition() {
    // The time is read once, so that the search, the state and the check for obstacles all judge
    // the squads at the same moment.
    const int64_t now = Now();
    // Both tests have to pass: the state must be Ready, and WhyNot must come back with no reason
    // against it. The first squad that passes is taken, in the order in which they were found.
    for (const auto& one : ExpeditionUtil::FindExpeditions(Team(), ExpeditionType::NormalMission, now))
        if (ExpeditionUtil::GetExpeditionState(Team(), *one, now) == ExpeditionState::Ready && !ExpeditionUtil::WhyNot(Team(), *one, now))
            return one;
    throw NotHere("no squad can set out now");
}

/// Who plays since today has no place of yesterday yet.
template <class Popup, class Request>
void ShowYesterday(typename Request::RequestData data) {
    // Popup and Request are named by the caller, which is why the table can give the request's
    // data as a plain braced list. The answer must have an entry with a rewardRank, and
    // Popup::Show must take that entry and a callback. Nothing is shown until the server has
    // answered.
    AskServer<Request>(std::move(data), [](const auto& answer) {
        // A rank of 0 means that there is no reward to show; the alert then opens in place of the
        // popup, so that the trial still ends with something on the screen.
        if (answer.entry->rewardRank > 0) Popup::Show(answer.entry, nullptr);
        else UIAlert::Show("No prize of yesterday waits");
    });
}

// Makes up to three units from the first mercenary rows of the table, in the order of the rows.
// Just the type is set and the other fields keep their defaults, so these units belong to no fort.
// The hire result popup takes the front one and therefore needs at least one such row.
List<Ptr<GuildWarFortressUnitSchema>> HiredHands() {
    List<Ptr<GuildWarFortressUnitSchema>> hands = Empty;
    for (const auto& row : GuildWarRows().units)
        if (row->category == int32_t(GuildFortressUnitCategoryType::Mercenary) && hands.size() < 3) {
            hands.push_back(std::make_shared<GuildWarFortressUnitSchema>());
            hands.back()->type = row->type;
        }
    return hands;
}
void ShowHiredHands() {
    // Checked before the request goes out, so a company without a house gets NotHere at once. With
    // a house, the popup opens later, when the fortress has arrived.
    if (!Team().guild) throw NotHere("hands are hired for a house's forts");
    AskForTomorrowsFortress(Team()._id, [](const auto& param) { UIGuildWarMercenaryPopup::Show(param->_fortress); });
}
void ShowBattles(FlagPvpType type) {
    List<Ptr<FlagPvpRecordSchema>> battles = Empty;
    for (int i = 0; i < 5; ++i) {
        battles.push_back(Samples::MadeUp<FlagPvpRecordSchema>());
        // Mixes both results: battles 0, 2 and 3 are won, 1 and 4 are lost. The same five then
        // fill both lists of the popup.
        battles.back()->win = i % 3 != 1;
    }
    UIFlagPvpRecordPopup::Show(battles, battles, type);
}

// The token is built here and not fetched, so the popup can be seen while no raid is being played.
// It holds a type, a boss and a time of creation that lies before now, but no address of a game.
void ShowRaidWithout() {
    const auto token = std::make_shared<Arena_GameToken>();
    token->type = GameType::Make(GameCategoryType::Raid, 1, 1);
    token->randBoss = 10002;
    token->createdTime = Now() - 95'000;
    UIArenaAskJoingPlayingGamePopup::Show(token, nullptr);
}

/// As the yard proposes a ranked game.
void ShowProposal() {
    // Show takes no argument, so the proposal is put on the yard's connection before it is called.
    // This replaces whatever MatchingInfo was there. If the yard cannot be reached, the callback
    // returns and no popup opens.
    NS_Lobby::Connect([](NS_Lobby* yard, Arena::ResultCode) {
        if (!yard) return;
        yard->MatchingInfo = std::make_shared<Arena_MatchingInfo>();
        yard->MatchingInfo->type = GameType::DominionRank;
        yard->MatchingInfo->expireTime = 30;
        // Six places that nobody has filled in: the entries keep their default value.
        yard->MatchingInfo->entries.resize(6);
        UIArenaMatchingNotifyPopup::Show();
    });
}

/// As the servers have it: "enlist" makes a place among the others.
void ShowRound() {
    // The ranking is shown from the entry in the answer and not from the local team, so the popup
    // opens only when the server has replied.
    AskServer<GameRequest::EnterFlagPvp>({int32_t(FlagPvpType::Normal)},
                                         [](const auto& answer) { UIFlagPvpRankingPopup::Show(answer.entry); });
}
void ShowDoors() {
    AskServer<GameRequest::EnterSurvivalPvp>({},
                                             [](const auto& answer) { UISurvivalPvpRankingPopup::Show(answer.entry, answer.prevRank); });
}
void ShowBestScore() {
    // The rank is the company's own present one; only the mode is chosen here, so no new best
    // score has to be reached first.
    AskServer<GameRequest::EnterSurvivalPvp>({}, [](const auto& answer) {
        UISurvivalPvpNewRankPopup::Show(answer.entry->rank, UISurvivalPvpNewRankPopup::Mode::ResetBestScore, nullptr);
    });
}

/// Of the own house, and not the player.
String SomebodyElse() {
    const Ptr<GuildSchema>& house = Team().guild;
    // Goes from the last member to the first. The test compares before it counts down, so three
    // members give 2, 1 and 0, and without a house or members the body never runs. A member counts
    // only if GetPosition gives more than 0.
    for (size_t i = house ? house->members.size() : 0; i-- > 0;)
        if (house->members[i]->teamId != Team()._id && GuildApi::GetPosition(house.get(), house->members[i]->teamId.View()) > 0)
            return house->members[i]->teamId;
    // Nobody else was found: the player's own id is returned, so callers get the id of a company
    // that exists, though the popup then shows the player.
    return Team()._id;
}
void ShowPositions() {
    const Ptr<GuildSchema>& house = Team().guild;
    // Without a house this returns quietly and no popup opens, unlike ShowHiredHands, which
    // throws.
    if (!house) return;
    // The lambda keeps its own copy of the pointer, not the reference into the team, because the
    // answer comes after this function has returned. Names come from the answer, positions from
    // the house held here.
    AskServer<GameRequest::GetGuildElemTeams>({house->_id, {SomebodyElse()}}, [house](const auto& answer) {
        for (const auto& team : answer.teams)
            UIGuildMemberSelectPopup::ShowPositions(house, team->name, GuildApi::GetPosition(house.get(), team->_id.View()), nullptr);
    });
}

// Each entry pairs the name by which it is asked for with the function that opens it. The plus
// before a lambda turns it into a plain function pointer, which works only while it captures
// nothing. Some functions take an argument, such as a race or a league type. What needs an
// account, a house or a free squad looks it up when it is called, not when the table is built.
const PopupTrial trials[] = {
    TRIAL(UIArenaGameListFilterPopup),
    {"UIArenaGameListPopup", +[] { UIArenaGameListPopup::Show(); }},
    TRIAL(UIArenaInvitationListPopup),
    TRIAL(UIArenaInvitePopup),
    {"UIArenaMatchingNotifyPopup", &ShowProposal},
    TRIAL(UIArenaMatchingWaitingPopup),
    TRIAL(UIArenaNetworkModeSelectPopup),
    TRIAL(UIArenaPvERoomExitPopup),
    {"UIArenaSelectedHeroInfoPopup", +[] { UIArenaSelectedHeroInfoPopup::Show(SomebodyElse()); }},
    TRIAL(UIArenaTipPopup),
    TRIAL(UIBattleSelectWaveClearRewardPopup),
    TRIAL(UIBattleUsedWaveClearRewardPopup),
    TRIAL(UIChangePlazaChannelPopup),
    TRIAL(UIChessActorStrongWeakPopup),
    TRIAL(UIChessGotchaChanceInfoPopup),
    TRIAL(UIChessRankingPopup),
    TRIAL(UIChessRewardPopup),
    TRIAL(UIDominionModeSelectPopup),
    TRIAL(UIDominionNoticePopup),
    TRIAL(UIDominionRoomExitPopup),
    TRIAL(UIDominionTierPopup),
    TRIAL(UIDuelRoomExitPopup),
    TRIAL(UIExpeditionInfoPopup),
    TRIAL(UIFlagPvpAssignTierPopup),
    TRIAL(UIFlagPvpRewardPopup),
    TRIAL(UIFlagPvpStatFilterPopup),
    TRIAL(UIGuildAchievementPopup),
    TRIAL(UIGuildChallengeAchievementPopup),
    TRIAL(UIGuildInvitePopup),
    TRIAL(UIGuildMarkSelectPopup),
    TRIAL(UIGuildMemberFilterPopup),
    TRIAL(UIGuildNoticeEditPopup),
    TRIAL(UIGuildRankingPopup),
    TRIAL(UIGuildSquarePreviewPopup),
    TRIAL(UIGuildWarRankingListPopup),
    TRIAL(UIGuildWarRewardPopup),
    TRIAL(UIGuildWarTowerBuyPopup),
    TRIAL(UIManorDefenseRankingListPopup),
    TRIAL(UIManorDefenseRulePopup),
    TRIAL(UIMiniGameRankingListPopup),
    TRIAL(UIMissionCntChargePopup),
    TRIAL(UISurvivalPvpAttrTagRotationInfoPopup),
    TRIAL(UISurvivalPvpEntryPopup),
    TRIAL(UISurvivalPvpExitPopup),
    TRIAL(UISurvivalPvpRewardPopup),
    TRIAL(UIWorldBossRankingListPopup),
    TRIAL(UIWorldBossSeasonSelectPopup),
    TRIAL(UIWorldBossSupplyListPopup),
    {"UIArenaAskJoingPlayingGamePopup", &ShowRaidWithout},
    {"UIChessActorCardHighlightPopup",
     +[](int32_t race) {
    UIChessActorCardHighlightPopup::Show(*GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, 1, race), [] {});
}},
    {"UIChessGotchaCardRewardPopup",
     +[] { UIChessGotchaCardRewardPopup::Show(*ChessRows().FindChessGotchaData(2), 3, TrialWords::Pieces()); }},
    {"UIChessActorLevelUpResultPopup", +[](int32_t race) { UIChessActorLevelUpResultPopup::Show(race, 3, 4, nullptr); }},
    {"UIDuelAnswerPopup", +[] { UIDuelAnswerPopup::Show(SomebodyElse(), nullptr); }},
    {"UIExpeditionAllStartPopup", +[] { UIExpeditionAllStartPopup::Show({ReadyExpedition()}, nullptr); }},
    {"UIExpeditionSquadInfoPopup", +[] { UIExpeditionSquadInfoPopup::Show(Expedition(), nullptr); }},
    {"UIExpeditionStartPopup", +[] { UIExpeditionStartPopup::Show(ReadyExpedition(), nullptr); }},
    {"UIFlagPvpGetRewardPopup", +[] { ShowYesterday<UIFlagPvpGetRewardPopup, GameRequest::EnterFlagPvp>({int32_t(FlagPvpType::Normal)}); }},
    {"UISurvivalPvpGetRewardPopup", +[] { ShowYesterday<UISurvivalPvpGetRewardPopup, GameRequest::EnterSurvivalPvp>({}); }},
    {"UISurvivalPvpNewRankPopup", &ShowBestScore},
    {"UIFlagPvpRankingPopup", &ShowRound},
    {"UISurvivalPvpRankingPopup", &ShowDoors},
    {"UIFlagPvpRecordPopup", &ShowBattles},
    {"UIFlagPvpOppEntryInfoPopup", &UIFlagPvpOppEntryInfoPopup::ShowFromRanking},
    {"FlagPvpSquadView",
     +[] {
    const auto param = std::make_shared<SquadViewParam>();
    // The view opens on the first attack squad of the normal league. The list is indexed without a
    // check, so it must have at least one entry.
    param->initialSquadIdx = FlagPvpDeals::AttackSquadsOf(Team(), int32_t(FlagPvpType::Normal))[0];
    ViewLoader::Instance().Push(ViewType::FlagPvpSquadView, param, Unasked());
}},
    {"GuildMgrView", +[] { Ways::guildMgr(); }},  // which asks first how the house stands
    {"UIGuildRankRewardPopup", +[] { Ways::guildRankReward(); }},
    {"UIGuildInfoPopup", +[] { UIGuildInfoPopup::ShowOf(Team().guildId); }},
    {"UIGuildMemberSelectPopup", &ShowPositions},
    {"UIHunterLevelUpPopup", +[] { UIHunterLevelUpPopup::Show(Team().GetRaid()->hunterLv + 1, true, nullptr); }},
    {"UIGuildWarMercenaryHireResultPopup", +[] { UIGuildWarMercenaryHireResultPopup::Show(HiredHands().front()); }},
    {"UIGuildWarMercenaryPopup", &ShowHiredHands},
    {"UIGuildWarMercenarySummonPopup",
     +[] { UIGuildWarMercenarySummonPopup::Show(HiredHands(), [](const String&) { return true; }, [](UIPopupResult) {}); }},
};

}  // namespace
}  // namespace game
