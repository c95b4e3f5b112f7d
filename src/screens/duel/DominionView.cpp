/*
 * Shows how the player stands in the dominion league and brings him into a game, new or
 * interrupted. OnStartup draws what the session already knows; Enter then fetches the standing,
 * goes on to the ranking list or to registering, and connects to the lobby, here called the yard.
 * Listen registers for the events of the search, and a found match leads through a token to the
 * arena connection and the room. The standing lives in the session's DominionSchema and is
 * overwritten by answers, while the view keeps the rank and whether it awaits the end of a game.
 */
#include "screens/duel/DominionView.h"

#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "arena/battle/StartArenaBattleUtil.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/MatchingCommands.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/duel/DominionEnd.h"
#include "screens/duel/DominionPopups.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/rank/AsksAgain.h"
#include "screens/report/ArenaReports.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/UIArenaMatchingPopups.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(DominionView, texTierMark, labelTierName, labelRank, labelLp, labelWinningStreak, labelPenalty, objPromotionState,
        btnStarMatchMaking, stateWaitingLeagueInfo, switcherNewGame, switcherWinningStreak, promotionSeriesList, rankingList,
        heroProficiencyInfos)
METHODS(DominionView, StartGame, Reconnect)

using Arena::ResultCode;
const Screen<DominionView> screen({.title = "code.uitopbar.20", .music = ScreenMusic(SoundCategory::DominionView, 1), .keepsLines = true});

static NS_Lobby* Yard() { return NetworkServiceManager::Find<NS_Lobby>(); }
// The team must have its dominion schema before this view opens, since it is dereferenced
// untested.
static DominionSchema& League() { return *Team().dominion; }

void DominionView::OnStartup() {
    // Below 0 until the first answer, which makes RefreshLeagueInfo write Error_Requesting in
    // place of a rank.
    _rank = -1;
    awaitsEnd = false;
    ViewBackgroundManager::Instance().ChangeBackground("Dominion");
    Switch(switcherNewGame, true);
    SDK::Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
    Refresh();
    ArenaReportRewardParam::CheckUnfinished(Here([this](bool) { Enter(); }));
}
void DominionView::OnCleanup() {
    ViewBackgroundManager::Leave();
    if (awaitsEnd && ArenaManager::HasInstance()) {  // elsewhere he is offered the way back, too
        const GameClient::Glance glance;
        ArenaManager::Instance().CheckPlayingGame();
    }
    if (NS_Lobby* yard = Yard()) StopListening(*yard);
}
void DominionView::CheckWhenBack(Func<void(bool)> callback) {
    const NS_Lobby* yard = Yard();
    // A running search keeps the player here; without a connected yard he may leave. The callback
    // is called either way, with false to stay.
    const bool searches = yard && yard->IsConnected() && yard->MatchMakingGameType > 0;
    if (searches) UIAlert::Refuse("code.dominionview.1");
    callback(!searches);
}

// ---- how one stands ----

void DominionView::Enter() {
    Refresh();
    AskServer<GameRequest::EnterDominionView>(this, {}, [this](const auto& answer) {
        DominionSchema& league = League();
        // leagueId has to be taken over before the choice below: if it is empty the player is
        // registered first, otherwise its ranking list is asked for.
        TakeStanding(answer);
        league.winningStreak = answer.winningStreak;
        league.promotionSeries = answer.promotionSeries;
        league.demotionSeries = answer.demotionSeries;
        league.recentGames = answer.recentGames;
        Refresh();
        league.leagueId.empty() ? RegisterLeague() : RequestRankingList();
        ConnectToYard();
    }, AsksAgain(*this, [this] { Enter(); }));
}
// Serves the two answers that carry these five fields, in Enter and in AskForLeague. Streak and
// series aren't among them, so Enter copies those itself.
template <class Answer>
void DominionView::TakeStanding(const Answer& answer) {
    DominionSchema& league = League();
    league.lp = answer.lp;
    league.leagueId = answer.leagueId;
    league.mmr = answer.mmr;
    league.tier = answer.tier;
    _rank = answer.rank;
}

void DominionView::Refresh() {
    const DominionSchema& league = League();
    const int32_t streak = league.winningStreak;
    // The sign decides: 3 turns the switch on and is written with the first text, -3 leaves it off
    // and is written as 3 with the other text, and 0 leaves the label blank.
    Switch(switcherWinningStreak, streak > 0);
    Write(labelWinningStreak,
          streak == 0 ? String(Empty) : Localizer::LTFormat(streak > 0 ? "code.dominionview.4" : "code.dominionview.5", std::abs(streak)));
    Show(objPromotionState, !league.promotionSeries.empty());
    if (promotionSeriesList) promotionSeriesList->SetSourceList(league.promotionSeries).Renew();
    Show(btnStarMatchMaking, true);
    RefreshLeagueInfo();
    if (!heroProficiencyInfos) return;
    constexpr size_t Shown = 5;
    List<Ptr<ActorSchema>> heroes = Team().actors;
    Sort(heroes, [](const auto& a, const auto& b) { return a->proficiency > b->proficiency; });
    List<Ptr<UIDominionHeroResultListSource>> rows = Empty;
    // Highest proficiency first, then at most five rows: of eight heroes the last three are
    // dropped, while three heroes make three rows.
    for (const auto& hero : heroes)
        if (rows.size() < Shown)
            rows.push_back(std::make_shared<UIDominionHeroResultListSource>(
                UIDominionHeroResultListSource{hero->race, hero->costume, hero->proficiency}));
    heroProficiencyInfos->SetSourceList(rows).Renew();
}
// Separate from Refresh, which shows the search button again: AskForLeague can call this during a
// search without bringing the button back.
void DominionView::RefreshLeagueInfo() {
    if (texTierMark) texTierMark->SetPicture(DominionTierTextureTable::Instance().GetTexture(League().tier));
    std::string lamp(ArenaDescTool::GetTierName(League().tier).View());
    // Only the last space becomes a no-break one, so the line can't end right before the last
    // word; a name without a space stays as it is.
    if (const size_t last = lamp.rfind(' '); last != std::string::npos) lamp.replace(last, 1, "\u00A0");  // its number isn't left alone
    Write(labelTierName, String(lamp));
    Write(labelLp, Localizer::LTFormat("Fixed_Points", League().lp));
    Write(labelRank, _rank > 0 ? Localizer::LTFormat("code.dominionview.3", _rank)
                               : Localizer::LT(_rank < 0 ? "Error_Requesting" : "code.dominionview.9"));
}

/// Whoever is new finds out soon who is near.
void DominionView::RegisterLeague() {
    AskServer<GameRequest::RegisterDominionLeague>(this, {}, [this] { AskForLeague(1); });
}
/// In so many seconds, and then each minute until there is one.
void DominionView::AskForLeague(float wait) {
    constexpr float Minute = 60;
    GetWorld().GetTweens().After(this, wait, Here([this] {
        AskServer<GameRequest::GetDominionLeagueInfo>(this, {}, [this](const auto& answer) {
            TakeStanding(answer);
            RefreshLeagueInfo();
            // The next timer is set only after an answer, so the questions don't overlap. The
            // chain ends with the first leagueId that isn't empty.
            League().leagueId.empty() ? AskForLeague(Minute) : RequestRankingList();
        });
    }),
                                 TweenClock::Unscaled);
}
void DominionView::RequestRankingList() {
    Show(stateWaitingLeagueInfo, true);
    AskServer<GameRequest::GetDominionRankingList>(this, {League().leagueId}, [this](const auto& answer) {
        Show(stateWaitingLeagueInfo, false);
        // The ranking carries team ids, and the names come from the teams sent along. They are
        // filled in before the list gets its rows; a rank whose team isn't found keeps the
        // teamName it came with.
        for (const auto& rank : answer.list)
            if (const Ptr<TeamSchema> team = FindRecord(answer.teams, &TeamSchema::_id, rank->teamId)) rank->teamName = team->name;
        if (!rankingList) return;
        rankingList->SetSourceList(answer.list).Renew();
        rankingList->Focus([](UIDominionRankingListElem& row) { return row.Source()->teamId == Team()._id; });
    }, AsksAgain(*this, [this] { RequestRankingList(); }));
}

// ---- the way to a game ----

void DominionView::ConnectToYard() {
    if (NS_Lobby* yard = Yard(); yard && yard->IsConnected()) return Listen(*yard);
    NS_Lobby::Connect(Here([this](NS_Lobby* yard, ResultCode) {
        if (yard) Listen(*yard);  // without one the league can be looked at all the same
    }));
}
void DominionView::StopListening(NS_Lobby& yard) {
    yard.GetCommand<ArenaNet::StartMatchMaking>().Unregister(this);
    yard.GetCommand<ArenaNet::StopMatchMaking>().Unregister(this);
    yard.GetResponse<ArenaNet::OnMatchingSuccess>().Unregister(this);
    yard.GetResponse<ArenaNet::OnMatchingCancel>().Unregister(this);
}
void DominionView::Listen(NS_Lobby& yard) {
    // Enter leads here again after HearEnd, so the old handlers go first; otherwise one event
    // could be handled twice.
    StopListening(yard);  // he has heard of a game that ended meanwhile, and looks at the league anew
    // This class doesn't send the command that starts a search. The button follows the commands
    // instead: hidden at the start, back after a stop or a cancel.
    yard.GetCommand<ArenaNet::StartMatchMaking>().Register(this, [this] {
        Show(btnStarMatchMaking, false);
        UIArenaMatchingWaitingPopup::Show();
    });
    yard.GetCommand<ArenaNet::StopMatchMaking>().Register(this, [this] { Show(btnStarMatchMaking, true); });
    yard.GetResponse<ArenaNet::OnMatchingCancel>().Register(this, [this](const auto&) {
        UIAlert::Refuse("code.dominionview.8");
        Show(btnStarMatchMaking, true);
    });
    yard.GetResponse<ArenaNet::OnMatchingSuccess>().Register(this, [this](const auto&) { EnterRoom(); });
    CheckToken();
    CheckPenalty();
}
/// Whoever still has a place in a game goes back there before he looks for another.
void DominionView::CheckToken() {
    Show(btnStarMatchMaking, true);
    if (NS_Lobby* yard = Yard())
        yard->GetCommand<ArenaNet::GetToken>().Request(Here([this](const Ptr<Arena_GameToken>& token) {
            Switch(switcherNewGame, !token);
            // Only the first token found starts the chain of timers. CheckToken runs again after a
            // failed connection, and without the exchange each run would add a chain of its own.
            if (token && !std::exchange(awaitsEnd, true)) AwaitEnd();
        }));
}
/// The others go on without him: once they have done, he hears it here, and what has become of his lamp.
void DominionView::AwaitEnd() {
    constexpr float Pause = 10;  // seconds between two questions
    GetWorld().GetTweens().After(this, Pause, Here([this] {
        NS_Lobby* yard = Yard();
        // Without a yard nobody can be asked; clearing the mark lets a later CheckToken start the
        // waiting again.
        if (!yard) return void(awaitsEnd = false);
        yard->GetCommand<ArenaNet::GetToken>().Request(Here([this](const Ptr<Arena_GameToken>& token) { token ? AwaitEnd() : HearEnd(); }));
    }),
                                 TweenClock::Unscaled);
}
void DominionView::HearEnd() {
    // Both the timer and Reconnect may find the game over. Whoever comes first clears the mark and
    // goes on to Enter; the other returns here.
    if (!std::exchange(awaitsEnd, false)) return;  // has been told
    const GameClient::Glance glance;
    ArenaReportRewardParam::CheckUnfinished(Here([this](bool) { Enter(); }));
}

/// Looking for a game asks again, so nobody waits for this answer.
void DominionView::CheckPenalty() {
    const GameClient::Glance glance;
    AskServer<GameRequest::CheckDominionPenalty>(this, {}, [this](const auto& answer) {
        League().escapePenaltyTime = answer.escapePenaltyTime;
        ShowPenalty();
        // With a penalty until 1000 and Now() at 940 the timer runs for 60; from 1000 on none is
        // set. The label has been written before that, so an old text goes away too.
        const int64_t left = answer.escapePenaltyTime - Now();
        if (left <= 0) return;
        TimeEventSystem::Attach(Object()).SetTimeout("penalty", TimeEventPriority::Medium, left).SetOnUpdate([this](int64_t) {
            ShowPenalty();
        });
    });
}
void DominionView::ShowPenalty() {
    const int32_t wait = DominionEnd::SecondsToWait();
    Write(labelPenalty, wait > 0 ? Localizer::LTFormat("code.uidominionmodeselectpopup.3", wait) : String(Empty));
}

void DominionView::EnterRoom() {
    // The success event is only the signal; where to connect stands in the token, which is asked
    // for here. A yard must exist, as it does when its own handler calls this.
    Yard()->GetCommand<ArenaNet::GetToken>().Request(Here([this](const Ptr<Arena_GameToken>& token) {
        if (!token)
            return (void)UIMessagePopup::Show(Localizer::LT("code.dominionview.10"), [](auto) { ViewLoader::Instance().BackToPrev(); });
        NS_Arena::ConnectByToken(token->ip, token->port, Here([this](NS_Arena* arena, ResultCode result) {
            if (arena) return ViewLoader::Instance().Push(ViewType::DominionRoomView);
            ArenaUtil::TellWhy("code.dominionview.7", result);
            // The place may outlast a failed connection: CheckToken brings the button back and, if
            // there is a token, turns the switch away from a new game.
            CheckToken();
        }));
    }));
}

void DominionView::StartGame() {
    if (const NS_Lobby* yard = Yard(); yard && yard->IsConnected()) return UIDominionModeSelectPopup::Show();
    ArenaUtil::TellWhy("code.uidominionmodeselectpopup.1", ResultCode::CantConnect);
    ConnectToYard();  // for the next time
}
void DominionView::Reconnect() {
    // One way out for three failures: no yard, no token, no arena connection. The callbacks hold a
    // copy, as they may run after Reconnect has returned. HearEnd acts only if an end was still
    // awaited, and then the standing is fetched anew.
    const auto refuse = [this] {
        UIAlert::Refuse("code.dominionview.2");
        Switch(switcherNewGame, true);
        HearEnd();
    };
    NS_Lobby* yard = Yard();
    if (!yard) return refuse();
    yard->GetCommand<ArenaNet::GetToken>().Request(Here([this, refuse](const Ptr<Arena_GameToken>& token) {
        if (!token) return refuse();
        NS_Arena::ConnectByToken(token->ip, token->port, Here([refuse](NS_Arena* arena, ResultCode) {
            if (!arena) return refuse();
            // Past Prepare the room is skipped and the player goes straight into the battle.
            if (arena->GameState() > Arena::GameState::Prepare) return StartArenaBattleUtil::ComeBack(*arena);
            ViewLoader::Instance().Push(ViewType::DominionRoomView);
        }));
    }));
}

}  // namespace game
