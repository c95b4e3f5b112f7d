/*
 * Shows the week's tournament and leads the player from signing up to the bracket and its replays.
 * On startup the view waits out the moment the servers need, asks for the tournament and keeps the
 * answer in its param, which also carries the chosen tab, the last watched game and the wish to
 * register across visits. Refresh then draws all of it from that param, sets a timer for the next
 * turn and, while games are being fought, looks again every five seconds. Much of the code takes
 * the match list to be in the order of its rounds, so that its last entry belongs to the latest
 * round.
 */
#include "screens/pvp/TournamentView.h"

#include <algorithm>
#include <utility>

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/pvp/TournamentMatchingView.h"
#include "screens/pvp/UIBracketWay.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/ProgressBlock.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(TournamentViewMatchWidget, winner, labelTeamNameA, labelTeamNameB, labelWinner, switcherTeamA, switcherTeamB, switcherWinner,
        switcherWayOn)
METHODS(TournamentViewMatchWidget, Replay)
MEMBERS(TournamentViewMatchList)
MEMBERS(TournamentView, switcherByState, switcherHasOwnGame, switcherHasWinners, labelRemainTime, labelBattlePower, labelNextRoundName,
        labelNextGames, labelOwnWay, tabRound, listLeft, listRight, way)
METHODS(TournamentView, MoveToSquadView, OnChangeRoundTab, TellWhenRoundIs, WatchOwnGame)

namespace {

const Screen<TournamentView> screen(
    {.title = "code.uibattlerecordpopup.2", .music = SoundCategory::FlagPvpView, .hasPurses = false, .fillsWideWindows = false});

const TournamentData& Rules() { return *StageRows().tournamentData; }
// Rounds count from 0, and the shift gives the number of games in one. With 16 entries round 0 has
// 16 >> 1 = 8 games, and round 3 has 16 >> 4 = 1, which is the final.
bool IsFinal(int32_t round) { return Rules().maxEntryNum >> (round + 1) == 1; }
bool IsOurs(const String& teamId) { return teamId == Team()._id; }

}  // namespace

// ---- one game ----

void TournamentViewMatchWidget::OnRefresh() {
    const TournamentMatchSchema& match = *Source();
    // Serves both sides and the winner's place. An empty winner means that the game is still open;
    // only a winner with another id makes a side lost.
    const auto show = [](const Ref<UILabel>& label, const Ptr<UISwitcherByString>& switcher, const String& id, const String& name,
                         const String& winner) {
        if (label) label->SetPlainText(name);
        const bool isOpen = winner.empty(), isLost = !isOpen && winner != id;
        // Our own side goes first: it reads "Ours" whether the game is open or won, and only a
        // defeat changes that to "OursLost".
        Switch(switcher, IsOurs(id) ? isLost ? "OursLost" : "Ours" : isOpen ? "Open" : isLost ? "Lost" : "Won");
    };
    show(labelTeamNameA, switcherTeamA, match.teamIdA, match.teamNameA, match.winTeamId);
    show(labelTeamNameB, switcherTeamB, match.teamIdB, match.teamNameB, match.winTeamId);
    const String& best = match.winTeamId;
    // The winner's id is handed in as side and as winner, so this place can't come out lost. An id
    // that isn't that of side A is taken for side B.
    if (!best.empty()) show(labelWinner, switcherWinner, best, best == match.teamIdA ? match.teamNameA : match.teamNameB, best);
    else if (switcherWinner) switcherWinner->Switch("Open");
    // Games 0 and 1, 2 and 3 and so on feed the same next game, so an even order looks down for
    // its rival and an odd one up. With 16 entries the shift gives 2 in round 2 and 1 in round 3:
    // from the semi-finals on there is no neighbour on the same side to point at.
    Switch(switcherWayOn, Rules().maxEntryNum >> (match.round + 1) <= 2 ? "None" : match.order % 2 == 0 ? "Down" : "Up");
}
GameObject* TournamentViewMatchWidget::OwnVictory() const { return IsOurs(Source()->winTeamId) ? winner.Get() : nullptr; }

// Static, because the widget's own touch and the view's button for our latest game both end here.
// The latter may bring null, which is answered with the same refusal as a game whose squads can't
// be found.
void TournamentViewMatchWidget::Watch(const Ptr<TournamentMatchSchema>& match) {
    if (!match) return UIAlert::Refuse("code.tournamentviewmatchwidget.1");
    AskServer<GameRequest::GetTournamentMatchEntries>({match->_id}, [match](const auto& answer) {
        // Builds one side from the server's answer: the entry is found by team, the squad within
        // it by the index the match names. If either is missing, the side stays empty, and its
        // null team is what the check further down looks for.
        const auto sideOf = [&](const String& id, const String& name, int32_t level, bool isAI, int32_t squadIdx) -> FlagPvpBattle::Side {
            const Ptr<TournamentEntrySchema> entry = FindRecord(answer.entries, &TournamentEntrySchema::teamId, id);
            const Ptr<SquadSchema> squad = entry ? FindRecord(entry->squads, &SquadSchema::idx, squadIdx) : nullptr;
            if (!squad) return {};
            // A team made up for this battle alone. It gets the actors, squads and items of the
            // entry, so the session's own team is left untouched even when one side is ours.
            const auto team = std::make_shared<TeamSchema>();
            team->_id = id;
            team->name = name;
            team->level = level;
            team->isAI = isAI;
            team->SetupServerBulkDatas({.actors = entry->actors, .squads = entry->squads, .items = entry->items});
            const auto place = std::make_shared<FlagPvpEntrySchema>();
            place->teamId = id;
            return {team, place, {squad}};
        };
        const auto param = std::make_shared<TournamentMatchingViewParam>();
        param->matchSchema = match;
        param->a = sideOf(match->teamIdA, match->teamNameA, match->teamLevelA, match->teamIsAIA, match->squadIdxA);
        param->b = sideOf(match->teamIdB, match->teamNameB, match->teamLevelB, match->teamIsAIB, match->squadIdxB);
        // Both sides must be whole before anything is pushed; one missing squad is enough to
        // refuse.
        if (!param->a.team || !param->b.team) return UIAlert::Refuse("code.tournamentviewmatchwidget.1");
        // Noted in the bracket's param and not in its view, so that ShowGames can bring this game
        // into focus when the player comes back. There may be no such param, hence the check.
        if (auto* bracket = ViewLoader::Instance().GetViewParam<TournamentViewParam>(ViewType::TournamentView))
            bracket->lastWatched = match->_id;
        ViewLoader::Instance().Push(ViewType::TournamentMatchingView, param);
    });
}

// ---- the week ----

void TournamentView::OnStartup() {
    // Stands until the first answer has been drawn by Refresh, which picks the real state. The
    // lists are emptied for the same reason.
    if (switcherByState) switcherByState->Switch("Waiting");
    for (const auto& list : {listLeft, listRight})
        if (list) list->Clear();
    // The background may be ready only after the view has gone, so the callback holds a Ref and
    // asks whether the view is still started. ShowLeader does nothing during the change, which is
    // why it is called from here as well as from Refresh.
    ViewBackgroundManager::Instance().ChangeBackground("Squad", [self = Ref<TournamentView>(this)] {
        ViewBackground* stage = ViewBackgroundManager::Instance().Current();
        if (stage) stage->ShowPlace("stage-boards");  // whoever has chosen a squad left the grid there
        if (self && self->IsStarted()) self->ShowLeader();
    });
    RefreshState();
}
void TournamentView::OnCleanup() {
    // The timer's callbacks hold a bare this, so they have to go before the view does.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

/// Its day on the player's calendar: in America that is Saturday.
static String NextSignUp() {
    // The day's number is added to that of Sunday: a day numbered 6 gives "code.plandesctool.10".
    constexpr int32_t Sunday = 4;  // the number of its words; the other days follow
    const int64_t opens = PlanSchemaUtil::GetNextTimeRangeOfPlan(Rules().openPlan.get(), Now()).start;
    return Localizer::LT(Format("code.plandesctool.{0}", Sunday + TimeUtil::ConvertTickToDateTimeLocal(opens).DayOfWeek()));
}

/// Whoever isn't in the bracket has no place on its stage.
void TournamentView::ShowLeader() {
    constexpr int32_t InTheMiddle = 2;  // of the picture: whoever leads a squad leaves room for a panel
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    // Figures can't be placed while the stage changes; the callback from OnStartup comes back here
    // once that is done.
    if (stage.IsChanging()) return;
    // Each refresh passes here, and without this the leader would be set up a second time beside
    // himself.
    stage.ClearActors();
    const auto& matches = Param()->tournamentMatchSchemas;
    const auto isIn = [](const auto& match) { return IsOurs(match->teamIdA) || IsOurs(match->teamIdB); };
    // Overwritten by each later match of ours, so what remains is the furthest round we reached.
    Ptr<TournamentMatchSchema> last;
    for (const auto& match : matches)
        if (isIn(match)) last = match;
    const bool isDecided = last && !last->winTeamId.empty(), isOut = isDecided && !IsOurs(last->winTeamId),
               isFinal = last && IsFinal(last->round);
    // No matches yet: no words. None of ours among them: we don't play, and the next sign-up is
    // named. Lost: the words get the number of teams that were left in that round, with 16 entries
    // and a defeat in round 1 that is 16 >> 1 = 8. A won final has words of its own; a won earlier
    // game or an open one means that we are still in.
    Write(labelOwnWay, matches.empty() ? String(Empty)
                       : !last         ? Localizer::LTFormat("ui.league.wedonotplay", NextSignUp())
                       : isOut         ? Localizer::LTFormat("ui.league.weareout", Rules().maxEntryNum >> last->round, NextSignUp())
                                       : Localizer::LT(isDecided && isFinal ? "ui.league.wewon" : "ui.league.wearein"));
    const TeamSchema& team = Team();
    // Before there is a bracket the leader stands there for everyone; afterwards only for a team
    // that is in it, even if it has lost since.
    const Ptr<ActorSchema> leader = matches.empty() || last ? team.FindActor(team.repActorId) : nullptr;
    // ShowGames reads this to decide whether the final may take the middle of the stage.
    hasLeader = leader != nullptr;
    if (leader) stage.CreateActor(InTheMiddle, leader, false, TeamFlagType::None, 0);
}

// Runs at startup and whenever the timer strikes. It looks at the state known so far, which is
// Close on a first visit, and a state that doesn't wait goes straight to the server.
void TournamentView::RefreshState() {
    constexpr int64_t AtMidnight = 5000, AtCurtain = 3000;
    const int64_t now = Now();
    const auto& last = Param()->tournamentSchema;
    const auto state = last ? TournamentState(last->state) : TournamentState::Close;
    const bool isReady = state == TournamentState::Ready,
               waits = isReady || state == TournamentState::Open || state == TournamentState::Simulate;
    // The plan whose start would have ended the known state: the evening's games for Ready, the
    // turn of the day for the others.
    const PlanSchema* plan = (isReady ? Rules().dailySimulatePlan : Rules().dailyReadyPlan).get();
    const int64_t ready = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, now).start + (isReady ? AtCurtain : AtMidnight);
    // Only a start that has just passed makes the view wait. Two seconds after midnight 5000 -
    // 2000 = 3000 ms are left, so it asks after 3 s; an hour later it asks at once. The wait is
    // cut to 5 s at most.
    if (waits && now < ready) GetWorld().Start(*this, WaitAndEnter(float(std::min(ready - now, AtMidnight)) / 1000));
    else RequestEnterTournament();
}
Routine TournamentView::WaitAndEnter(float seconds) {
    {
        // The inner braces end the block when the wait is over, before the request goes out.
        const ProgressBlock block(Localizer::LT("code.tournamentview.1"));
        co_await UnscaledSeconds(seconds);
    }
    RequestEnterTournament();
}

/// Tonight's games are being fought. Until something has come of them, whoever reads the others goes on where he is.
Routine TournamentView::LookAgainSoon() {
    // Unscaled, so the pause lasts five real seconds whatever the speed of the game's time.
    co_await UnscaledSeconds(5);
    // Declared after the pause so that it covers the request alone and not the five seconds before
    // it.
    const GameClient::Glance glance;
    if (IsStarted()) RequestEnterTournament(true);
}

/// What the players see change.
static std::pair<int32_t, ptrdiff_t> HowFarItIs(const TournamentViewParam& param) {
    // The state and the number of decided games. When tonight's results arrive, the pair goes
    // from, say, Simulate with 8 to Simulate with 12, and the difference is what calls for a
    // redraw.
    return {param.tournamentSchema ? param.tournamentSchema->state : int32_t(TournamentState::Close),
            std::ranges::count_if(param.tournamentMatchSchemas, [](const auto& match) { return !match->winTeamId.empty(); })};
}
void TournamentView::RequestEnterTournament(bool looksAgain) {
    // The param is held by the callback itself, so the answer is kept even if the view has closed
    // meanwhile; the view is only touched after the check further down.
    AskServer<GameRequest::EnterTournament>({}, [self = Ref<TournamentView>(this), param = Param(), looksAgain](const auto& answer) {
        // Has to be taken before the lines below overwrite what it counts.
        const auto before = HowFarItIs(*param);
        param->tournamentSchema = answer.tour;
        param->tournamentMatchSchemas = answer.matches;
        param->tournamentMyEntrySchema = answer.myEntry;
        // Name, level and whether it is an AI are copied from the answer's teams into each match,
        // since the widgets and the replay read them there. A team that isn't in the answer leaves
        // its match's fields as they are.
        for (const auto& match : answer.matches) {
            if (const Ptr<TeamSchema> a = FindRecord(answer.teams, &TeamSchema::_id, match->teamIdA))
                std::tie(match->teamNameA, match->teamLevelA, match->teamIsAIA) = std::tie(a->name, a->level, a->isAI);
            if (const Ptr<TeamSchema> b = FindRecord(answer.teams, &TeamSchema::_id, match->teamIdB))
                std::tie(match->teamNameB, match->teamLevelB, match->teamIsAIB) = std::tie(b->name, b->level, b->isAI);
        }
        if (!self || !self->IsStarted()) return;
        // A repeated look that finds nothing new starts the next pause and leaves tab and lists
        // alone. The chain ends with the first change, and Refresh begins another if games are
        // still being fought.
        if (looksAgain && HowFarItIs(*param) == before) self->GetWorld().Start(*self, self->LookAgainSoon());
        else self->Refresh();
    });
}

void TournamentView::Refresh() {
    const auto& entry = Param()->tournamentMyEntrySchema;
    const auto state = Param()->tournamentSchema ? TournamentState(Param()->tournamentSchema->state) : TournamentState::Close;
    // Ready, Simulate and Done all share the bracket; only an open sign-up asks whether we have an
    // entry.
    const char* shown = state == TournamentState::Open    ? entry ? "Registered" : "Register"
                        : state == TournamentState::Close ? "Close"
                                                          : "Round";
    Switch(switcherByState, shown);
    Write(labelBattlePower, entry ? Format("{0:N0}", entry->battlePower) : String("-"));

    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // The timer is set anew on each refresh, because the plan it waits for depends on the state.
    times.Clear();
    // Lets the first update through, whatever time remains.
    secondsLeft = -1;
    const bool isReady = state == TournamentState::Ready;  // for the evening; all else changes at midnight
    times.SetPlanStartTime("Next", TimeEventPriority::VeryHigh, isReady ? Rules().dailySimulatePlan : Rules().dailyReadyPlan)
        .SetOnUpdate([this, isReady](int64_t remaining) {
        // Updates come more often than the text changes. With 59 told, 59100 ms still give 59 and
        // are dropped, while 58900 ms give 58 and are written.
        if (secondsLeft >= 0 && remaining / 1000 >= secondsLeft) return;  // told, or already that of the next day
        secondsLeft = remaining / 1000;
        const String left = TimeFormatter::GetRemainTimeString(remaining);
        Write(labelRemainTime, Localizer::LTFormat("code.tournamentviewcontextregister.1", left));
        const auto& games = Param()->tournamentMatchSchemas;
        const bool isFinal = !games.empty() && IsFinal(games.back()->round);
        // Before the evening's games the countdown is also what comes next, so these words are
        // renewed with every second told.
        if (isReady) TellWhatIsNext(Localizer::LTFormat(isFinal ? "ui.league.nextfinal" : "ui.league.nextgames", left));
    }).SetOnTime([this](int64_t) { return RefreshState(), TimeEventOnTimeResult::StopRunning; });

    const bool isPlaying = state == TournamentState::Simulate;
    // Ready is left out, as the timer above supplies its words; elsewhere this wipes those of the
    // state before.
    if (state != TournamentState::Ready) TellWhatIsNext(isPlaying ? Localizer::LT("ui.league.playing") : String());
    if (isPlaying) GetWorld().Start(*this, LookAgainSoon());
    // Once all is done the last match is the final, and its winner's name takes the place of the
    // announcement.
    if (state == TournamentState::Done && !Param()->tournamentMatchSchemas.empty()) {
        const TournamentMatchSchema& last = *Param()->tournamentMatchSchemas.back();
        TellWhatIsNext(last.winTeamId == last.teamIdA ? last.teamNameA : last.teamNameB);
    }

    const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchema::TournamentSquadIdx);
    // The wish is cleared as it is read, before the squad is even looked at. RequestRegister ends
    // in another Refresh, and a wish still set would register again without end.
    const bool hasChosen = std::exchange(Param()->registerEntryAutomatically, false) && squad && !SquadSchemaUtil::IsEmptySquad(*squad);
    // Nothing more is drawn here, since the answer brings a new Refresh. An entry that exists
    // already doesn't hold this back, so a changed squad is sent too.
    if (state == TournamentState::Open && hasChosen) return RequestRegister();
    // The player has picked a squad, but sign-up closed while he did.
    if (hasChosen) UIAlert::Refuse("ui.league.toolate");
    Switch(switcherHasOwnGame, OwnGame() != nullptr);
    // Comes before ShowRound, whose lists need to know whether a leader stands in the middle.
    ShowLeader();
    if (Param()->tournamentMatchSchemas.empty()) return;
    // The round of the last decided match; it stays 0 while there is none.
    decided = 0;
    for (const auto& match : Param()->tournamentMatchSchemas)
        if (!match->winTeamId.empty()) decided = match->round;
    const int32_t latest = Param()->tournamentMatchSchemas.back()->round;
    // A remembered tab may point past the bracket, for instance when a new week has begun: tab 3
    // with a latest round of 1 shows round 1.
    const int32_t round = Param()->startupRoundTabID < 0 ? decided : std::min(Param()->startupRoundTabID, latest);
    if (tabRound) {
        // Rounds that have no games yet are locked. The loop ends at the first index without a
        // tab.
        for (int32_t i = 0; UITabConfig<int32_t>* tab = tabRound->GetTabConfigBySource(i); ++i) tab->isLocked = i > latest;
        tabRound->Init(round);
    }
    ShowRound(round);
}

// ---- signing up ----

void TournamentView::MoveToSquadView() {
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = SquadSchema::TournamentSquadIdx;
    param->canUnsetControlActor = true;
    // Consumed by the first Refresh after the return. Leaving the squad empty withdraws the wish,
    // for Refresh doesn't register an empty one.
    Param()->registerEntryAutomatically = true;
    ViewLoader::Instance().Push(ViewType::FlagPvpSquadView, param);
}
void TournamentView::RequestRegister() {
    AskServer<GameRequest::RegisterTournamentEntry>({}, [self = Ref<TournamentView>(this), param = Param()](const auto& answer) {
        // The new entry turns "Register" into "Registered" in the Refresh that follows.
        param->tournamentMyEntrySchema = answer.myEntry;
        if (self && self->IsStarted()) self->Refresh();
    });
}

// ---- the bracket ----

/// Whoever looks at the latest games that are over sees tonight's as soon as they are.
void TournamentView::OnChangeRoundTab(int32_t round) {
    // Storing -1 rather than the number lets the view move on: with round 1 decided, a touch on
    // tab 1 stores -1, and once round 2 is decided Refresh shows that. Tab 0 is stored as 0 and
    // stays.
    Param()->startupRoundTabID = round == decided ? -1 : round;
    ShowRound(round);
}
/// One round an evening.
void TournamentView::TellWhenRoundIs(int32_t round) {
    // Needs a tournament and at least one match, both of which are read without a check.
    constexpr int64_t Day = 24 * 60 * 60 * 1000;
    // While tonight's are played, the next ones are tomorrow's.
    const bool isPlaying = TournamentState(Param()->tournamentSchema->state) == TournamentState::Simulate;
    // Evenings to add to the next start of the games. If round 2 is the latest and still to be
    // played tonight, round 3 gives 3 - 2 - 0 = 1, a day later. If round 2 is being played or
    // decided, the next start is already that of round 3: 3 - 2 - 1 = 0.
    const int32_t latest = Param()->tournamentMatchSchemas.back()->round, wait = round - latest - (isPlaying || decided == latest ? 1 : 0);
    const int64_t nextGames = PlanSchemaUtil::GetNextTimeRangeOfPlan(Rules().dailySimulatePlan.get(), Now()).start;
    UIAlert::Refuse("ui.league.beginsin", TimeFormatter::GetSpecifiedTimeString(nextGames + wait * Day - Now(), 2));
}
void TournamentView::ShowRound(int32_t round) {
    // Set first, because the words, the lists and the place of the final all go by it.
    shownRound = round;
    // The same words again, as their form depends on the round shown and on decided, which Refresh
    // counts only after it has told them.
    TellWhatIsNext(next);
    List<Ptr<TournamentMatchSchema>> games = Empty;
    for (const auto& match : Param()->tournamentMatchSchemas)
        if (match->round == round) games.push_back(match);
    Write(labelNextRoundName,
          games.empty() ? Localizer::LT("code.tournamentviewmatchwidget.1") : TournamentDescTool::BuildNextRoundName(round + 1));
    Switch(switcherHasWinners, std::ranges::any_of(games, [](const auto& match) { return !match->winTeamId.empty(); }));
    // An odd game goes to the left: 8 games split into 4 and 4, while the final gives (1 + 1) / 2
    // = 1 on the left and none on the right.
    const auto half = ptrdiff_t((games.size() + 1) / 2);
    // The lists only set this when they meet a victory of ours, so without the reset the way would
    // still start from a game of the round shown before.
    if (way) way->from = nullptr;
    ShowGames(listLeft, {games.begin(), games.begin() + half});
    ShowGames(listRight, {games.begin() + half, games.end()});
}
/// What comes next stands beside the last games that are over, for one sees these first. Older ones wait for nothing.
void TournamentView::TellWhatIsNext(const String& words) {
    next = words;
    const auto& matches = Param()->tournamentMatchSchemas;
    // With round 1 decided and round 2 to come, tab 1 reads "over" with the next words behind it,
    // tab 0 only "over", and tab 2 the words alone. Empty words leave the label empty on every
    // tab.
    const bool isOver = !words.empty() && !matches.empty() && shownRound <= decided && shownRound < matches.back()->round;
    String told = isOver ? Localizer::LT("ui.league.over") : words;
    if (isOver && shownRound == decided) told += " · " + words;
    if (labelNextGames) labelNextGames->SetPlainText(told);
}
void TournamentView::ShowGames(const Ref<TournamentViewMatchList>& list, List<Ptr<TournamentMatchSchema>> games) {
    if (!list) return;
    // Set before the list gets its games, so that it is in place when the widgets are made ready.
    list->postProcessor = [this](TournamentViewMatchWidget& game) {
        if (way && game.OwnVictory()) way->from = game.OwnVictory();
    };
    constexpr int64_t AtOnce = 4;
    constexpr float Height = 128, ToTheMiddle = 406;
    // Picks the entry of moved, as each list remembers its own shift.
    const bool isRight = list.Get() == listRight.Get();
    // The last games stand in the middle of their side, the final in that of the stage, unless our leader does.
    const Vec3 by{IsFinal(shownRound) && !hasLeader ? ToTheMiddle : 0,
                  -float(std::max<int64_t>(AtOnce - int64_t(games.size()), 0)) * Height / 2, 0};
    // Takes back the last shift while adding the new one, or the list would wander further with
    // each tab. Two games give (4 - 2) * 128 / 2 = 128 downwards; going on to a round with four
    // gives 0, and the list returns by those 128.
    list->Object().SetLocalPosition(list->Object().LocalPosition() + by - std::exchange(moved[isRight], by));
    // Asked before the games are moved into the list, which leaves nothing here to search.
    const bool wasHere = FindRecord(games, &TournamentMatchSchema::_id, Param()->lastWatched) != nullptr;
    list->SetSourceList(std::move(games)).Renew();
    // The game last watched has precedence; only if it isn't in this half does the list look for
    // one of ours.
    list->Focus([this, wasHere](TournamentViewMatchWidget& game) {
        const TournamentMatchSchema& match = *game.Source();
        return wasHere ? match._id == Param()->lastWatched : IsOurs(match.teamIdA) || IsOurs(match.teamIdB);
    });
}

/// The latest that has been decided.
Ptr<TournamentMatchSchema> TournamentView::OwnGame() const {
    Ptr<TournamentMatchSchema> own;
    // Later rounds overwrite earlier ones, and an open game is passed over since there is nothing
    // to replay yet. The result is null until a game of ours is decided.
    for (const auto& match : Param()->tournamentMatchSchemas)
        if (!match->winTeamId.empty() && (IsOurs(match->teamIdA) || IsOurs(match->teamIdB))) own = match;
    return own;
}
void TournamentView::WatchOwnGame() { TournamentViewMatchWidget::Watch(OwnGame()); }

}  // namespace game
