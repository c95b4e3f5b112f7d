#include "chess/net/ChessServer.h"

#include <arena.pb.h>

#include <algorithm>
#include <cmath>

#include "chess/battle/ChessBattleSkillSelector.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "chess/net/ChessNetClient.h"
#include "data/BalanceManager.h"
#include "data/ChessSkillDataExtensions.h"
#include "engine/base/Log.h"

namespace game {

using enum ArenaPacketId;
using Code = Arena::ResultCode;
namespace wire = ::Arena::Protocol;

namespace {

constexpr int32_t IdsOfB = 1000;         // pieces to choose from are numbered by side
constexpr double PickGrace = 4;          // the client confirms by itself when its time is over
constexpr double ReportPatience = 10;    // after the first player has seen the end
constexpr double PlaybackPatience = 60;  // when nobody says that he has
constexpr double EndKept = 300;          // for whoever was away
constexpr double DeserterPatience = 15;

const ChessBalanceData& Rows() { return *BalanceManager::GetChessBalanceData(); }
int32_t TierOf(int32_t race) {
    const ChessRaceData* data = Rows().FindChessRaceData(race);
    return data ? data->tier : 0;
}
template <class Wire>
void Write(const List<ChessGameActor>& actors, Wire* into) {
    for (const ChessGameActor& actor : actors) {
        auto* written = into->Add();
        written->set_id(actor.id);
        written->set_race(actor.race);
        written->set_level(actor.level);
        written->set_attr(int32_t(actor.attr));
    }
}
template <class Message>
bool Read(std::string_view text, Message& message) {
    return message.ParseFromArray(text.data(), int(text.size()));
}

}  // namespace

struct ChessServer::Match {
    String gameId;
    Side sides[2];
    Phase phase = Phase::Prepare;
    double since = 0;  // the phase, or the turn of choosing
    int32_t order = 0;

    int32_t seed = 0;
    List<ChessGameTeam> teams = Empty;
    std::unique_ptr<ChessBattleWorld> world;
    List<ChessGameUseSkillRecord> uses = Empty;
    double began = 0, turnSince = 0;
    int32_t refusedPasses = 0;  // in this turn
    double firstReport = -1;
    int32_t winner = -1;  // side
    const char* reason = ChessNetClient::OverReason_None;

    int32_t Chooses() const { return order % 2; }
    int32_t SideOfActor(int32_t gameActorId) const {
        for (int32_t side = 0; side < int32_t(teams.size()); ++side)
            if (teams[size_t(side)].FindGameActor(gameActorId)) return side;
        return -1;
    }
};

ChessServer::ChessServer(Host& host, Settings settings, int32_t seed) : _host(host), _settings(std::move(settings)), _random(seed) {}
ChessServer::~ChessServer() = default;

ChessServer::Seat* ChessServer::SeatOf(Connection connection) {
    const auto found = _seats.find(connection);
    return found == _seats.end() ? nullptr : &found->second;
}

ChessServer::Match* ChessServer::MatchOf(const String& teamId) const {
    for (const auto& match : _matches)
        for (const Side& side : match->sides)
            if (side.company->teamId == teamId && (match->phase != Phase::Over || !side.knowsEnd)) return match.get();
    return nullptr;
}

template <class Message>
void ChessServer::Tell(const Match& match, ArenaPacketId id, const Message& message) const {
    const std::string text = message.SerializeAsString();
    for (const Side& side : match.sides)
        if (side.line != Nobody) _host.Send(side.line, id, text);
}

Code ChessServer::Receive(Connection from, ArenaPacketId id, std::string_view message) {
    switch (id) {
        case NET_PING:
            return Code::Ok;
        case NET_CHESS_TRY_MATCH_REQUEST:
            return TryMatch(from, message);
        case NET_CHESS_CHANGE_PICK_REQUEST:
            return Pick(from, message, false);
        case NET_CHESS_CONFIRM_PICK_REQUEST:
            return Pick(from, message, true);
        case NET_CHESS_GAME_READY_REQUEST:
            return GameReady(from, message);
        case NET_CHESS_SELECT_SKILL_REQUEST:
            return SelectSkill(from, message);
        case NET_CHESS_USE_SKILL_REQUEST:
            return UseSkill(from, message);
        case NET_CHESS_BATTLE_RESULT_REQUEST:
            return BattleResult(from);
        case NET_CHESS_GIVEUP_REQUEST:
            return GiveUp(from);
        case NET_ACTOR_SHOW_EMOTICON_REQUEST:
        case NET_ACTOR_SHOW_MEDAL_REQUEST:
            return ShowEmotion(from, id, message);
        default:
            return Code::Error;
    }
}

void ChessServer::Closed(Connection connection) {
    std::erase_if(_waiting, [connection](const Waiting& waiting) { return waiting.line == connection; });
    const Seat* seat = SeatOf(connection);
    if (!seat) return;
    Match& match = *seat->match;
    const int32_t side = seat->side;
    _seats.erase(connection);
    match.sides[side].line = Nobody;
    if (match.phase <= Phase::Pick) return LeaveDraft(match, side);
    if (match.phase == Phase::Over || match.teams.empty()) return;
    match.teams[size_t(side)].isDisconnected = true;
    wire::ChessGameTeamDisconnectedNotifyMsg msg;
    msg.set_clientid(side + 1);
    Tell(match, NET_CHESS_GAME_TEAM_DISCONNECTED_NOTIFY, msg);
}

// ---- the search ----

Code ChessServer::TryMatch(Connection from, std::string_view message) {
    wire::ChessTryMatchMsg msg;
    if (!Read(message, msg)) return Code::Decode;
    const String teamId = msg.teamid(), token = msg.token();
    Ptr<Company> company = _host.LogIn(teamId, token);
    if (!company) return Code::Auth;

    if (const auto deserter = _deserters.find(teamId); deserter != _deserters.end()) {
        // With the same token only his line was down. A new one means that he had got up.
        if (deserter->second.token != token) _host.Decided(deserter->second.loss);
        _deserters.erase(deserter);
    }
    Forget(teamId);
    if (const Match* match = MatchOf(teamId)) {
        wire::ChessMatchReconnectedNotifyMsg again;
        again.set_serverguid(_settings.guid);
        again.set_serverip(_settings.ip);
        again.set_serverport(_settings.port);
        again.set_gameid(match->gameId);
        again.set_ateamid(match->sides[0].company->teamId);
        again.set_bteamid(match->sides[1].company->teamId);
        _host.Send(from, NET_CHESS_MATCH_RECONNECTED_NOTIFY, again.SerializeAsString());
        return Code::Ok;
    }
    _waiting.push_back({from, std::move(company), token, _now});
    PairUp();
    return Code::Ok;
}

/// The team sits down anew: whatever it waited for, or was choosing for, on an older line is over.
void ChessServer::Forget(const String& teamId) {
    std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.company->teamId == teamId; });
    for (size_t i = _matches.size(); i-- > 0;) {
        Match& match = *_matches[i];
        for (int32_t side = 0; side < 2 && match.phase <= Phase::Pick; ++side) {
            if (match.sides[side].company->teamId != teamId) continue;
            _seats.erase(match.sides[side].line);
            match.sides[side].line = Nobody;
            LeaveDraft(match, side);
            _deserters.erase(teamId);
            break;
        }
    }
}

/// Those who are nearest to each other. Who has waited long enough gets a company that the host makes.
void ChessServer::PairUp() {
    while (_waiting.size() >= 2) {
        size_t first = 0, second = 1;
        int32_t least = INT32_MAX;
        for (size_t i = 0; i < _waiting.size(); ++i)
            for (size_t j = i + 1; j < _waiting.size(); ++j)
                if (const int32_t apart = std::abs(_waiting[i].company->lp - _waiting[j].company->lp); apart < least) {
                    least = apart;
                    first = i;
                    second = j;
                }
        const Waiting a = _waiting[first], b = _waiting[second];
        _waiting.erase(_waiting.begin() + ptrdiff_t(second));
        _waiting.erase(_waiting.begin() + ptrdiff_t(first));
        Begin(a, b);
    }
    if (_waiting.empty()) return;
    const Waiting alone = _waiting.front();
    const double patience = alone.company->lp >= Rows().aiMatchLpCriteria ? _settings.patienceOfTheBest : _settings.patience;
    if (_now - alone.since < patience) return;
    Ptr<Company> rival = _host.MakeRival(*alone.company);
    if (!rival) return;
    _waiting.clear();
    Begin(alone, {Nobody, std::move(rival), Empty, _now});
}

ChessServer::Match& ChessServer::AddMatch(const Company& a, const Company& b) {
    Match& match = *_matches.emplace_back(std::make_unique<Match>());
    match.gameId = _settings.guid + "-" + std::to_string(++_lastGame);
    match.since = _now;
    const Company* both[] = {&a, &b};
    for (int32_t side = 0; side < 2; ++side) {
        Side& made = match.sides[side];
        made.company = std::make_shared<Company>(*both[side]);
        made.isAi = ChessGameUtil::IsAiTeamId(made.company->teamId);
        int32_t id = side * IdsOfB;
        for (ChessGameActor& piece : made.company->pieces) {
            piece.id = ++id;
            if (const ChessRaceData* race = Rows().FindChessRaceData(piece.race)) piece.attr = race->attr;
        }
    }
    return match;
}

String ChessServer::SetTable(const Company& a, const Company& b, int32_t seed) {
    Match& match = AddMatch(a, b);
    for (Side& side : match.sides)
        for (const ChessGameActor& piece : side.company->pieces) side.picks.push_back(piece.id);
    MakeGame(match);
    match.seed = seed;
    return match.gameId;
}

void ChessServer::Begin(Waiting first, Waiting second) {
    if (second.line != Nobody && _random.Next(2) == 1) std::swap(first, second);
    Match& match = AddMatch(*first.company, *second.company);
    const Waiting* both[] = {&first, &second};
    for (int32_t side = 0; side < 2; ++side) {
        match.sides[side].token = both[side]->token;
        match.sides[side].line = both[side]->line;
        if (both[side]->line != Nobody) _seats[both[side]->line] = {&match, side};
    }
    const Company &a = *match.sides[0].company, &b = *match.sides[1].company;
    wire::ChessMatchCreatedNotifyMsg created;
    created.set_serverguid(_settings.guid);
    created.set_serverip(_settings.ip);
    created.set_serverport(_settings.port);
    created.set_gameid(match.gameId);
    created.set_ateamid(a.teamId);
    created.set_bteamid(b.teamId);
    Tell(match, NET_CHESS_MATCH_CREATED_NOTIFY, created);

    wire::ChessReadyPickNotifyMsg ready;
    ready.set_ateamid(a.teamId);
    ready.set_bteamid(b.teamId);
    ready.set_ateamname(a.teamName);
    ready.set_bteamname(b.teamName);
    Write(a.pieces, ready.mutable_ateampickactors());
    Write(b.pieces, ready.mutable_bteampickactors());
    ready.set_ateamlp(a.lp);
    ready.set_bteamlp(b.lp);
    ready.set_ateamrank(a.rank);
    ready.set_bteamrank(b.rank);
    ready.set_ateamleaguetier(a.leagueTier);
    ready.set_bteamleaguetier(b.leagueTier);
    Tell(match, NET_CHESS_READY_PICK_NOTIFY, ready);
}

// ---- the draft ----

void ChessServer::StartPick(Match& match) {
    match.phase = Phase::Pick;
    match.since = _now;
    wire::ChessStartPickNotifyMsg msg;
    msg.set_curteamid(match.sides[match.Chooses()].company->teamId);
    msg.set_curorder(match.order);
    Tell(match, NET_CHESS_START_PICK_NOTIFY, msg);
}

Code ChessServer::Pick(Connection from, std::string_view message, bool isFinal) {
    wire::ChessConfirmPickMsg msg;  // both have the same fields
    const Seat* seat = SeatOf(from);
    if (!Read(message, msg)) return Code::Decode;
    if (!seat || seat->match->phase != Phase::Pick) return Code::Error;
    Match& match = *seat->match;
    const int32_t side = match.Chooses();
    Side& chooser = match.sides[side];
    if (chooser.company->teamId != msg.teamid() || (side != seat->side && !chooser.isAi)) return Code::Error;

    const List<int32_t> picks(msg.picks().begin(), msg.picks().end());
    const size_t most = StrongestLeft(match).size();
    for (size_t i = 0; i < picks.size(); ++i) {
        const bool isThere =
            std::ranges::any_of(chooser.company->pieces, [&](const ChessGameActor& piece) { return piece.id == picks[i]; });
        const bool isTwice = std::find(picks.begin(), picks.begin() + ptrdiff_t(i), picks[i]) != picks.begin() + ptrdiff_t(i);
        if (!isThere || isTwice || chooser.picks.Contains(picks[i])) return Code::Error;
    }
    if (picks.size() > most || (isFinal && picks.size() != most)) return Code::Error;
    if (isFinal) {
        Confirm(match, chooser.isAi && !AreStrongest(match, picks) ? StrongestLeft(match) : picks);
    } else {
        wire::ChessChangePickNotifyMsg told;
        told.set_teamid(msg.teamid());
        *told.mutable_picks() = msg.picks();
        Tell(match, NET_CHESS_CHANGE_PICK_NOTIFY, told);
    }
    return Code::Ok;
}

void ChessServer::Confirm(Match& match, const List<int32_t>& picks) {
    Side& chooser = match.sides[match.Chooses()];
    wire::ChessConfirmPickNotifyMsg told;
    told.set_teamid(chooser.company->teamId);
    for (const int32_t pick : picks) {
        chooser.picks.push_back(pick);
        told.add_picks(pick);
    }
    Tell(match, NET_CHESS_CONFIRM_PICK_NOTIFY, told);
    if (++match.order < int32_t(Rows().pickNumByOrder.size())) return StartPick(match);
    Tell(match, NET_CHESS_PICK_COMPLETED_NOTIFY, wire::ChessPickCompletedNotifyMsg());
    MakeGame(match);
}

/// What the side whose turn it is takes when it doesn't choose.
List<int32_t> ChessServer::StrongestLeft(const Match& match) const {
    const Side& chooser = match.sides[match.Chooses()];
    List<ChessGameActor> left = Empty;
    for (const ChessGameActor& piece : chooser.company->pieces)
        if (!chooser.picks.Contains(piece.id)) left.push_back(piece);
    std::stable_sort(left.begin(), left.end(), [](const ChessGameActor& a, const ChessGameActor& b) {
        return TierOf(a.race) != TierOf(b.race) ? TierOf(a.race) > TierOf(b.race) : a.level > b.level;
    });
    List<int32_t> picks = Empty;
    for (const ChessGameActor& piece : left)
        if (int32_t(picks.size()) < Rows().GetPickNumByOrder(match.order)) picks.push_back(piece.id);
    return picks;
}

bool ChessServer::AreStrongest(const Match& match, const List<int32_t>& picks) const {
    const auto strengths = [&](const List<int32_t>& chosen) {
        std::vector<std::pair<int32_t, int32_t>> all;
        for (const ChessGameActor& piece : match.sides[match.Chooses()].company->pieces)
            if (chosen.Contains(piece.id)) all.emplace_back(TierOf(piece.race), piece.level);
        std::ranges::sort(all);
        return all;
    };
    return strengths(picks) == strengths(StrongestLeft(match));
}

/// For the other one the search begins anew.
void ChessServer::LeaveDraft(Match& match, int32_t side) {
    const Side &gone = match.sides[side], &other = match.sides[1 - side];
    _deserters[gone.company->teamId] = {
        gone.token,
        _now + DeserterPatience,
        {.teamId = gone.company->teamId, .ownLp = gone.company->lp, .rivalLp = other.company->lp, .isFought = false}};
    Tell(match, NET_CHESS_PICK_CANCELLED_NOTIFY, wire::ChessPickCancelledNotifyMsg());
    _seats.erase(other.line);
    std::erase_if(_matches, [&match](const auto& each) { return each.get() == &match; });
}

// ---- the table ----

/// From now on the players come by lines of their own.
void ChessServer::MakeGame(Match& match) {
    match.phase = Phase::Init;
    match.since = _now;
    match.seed = _random.Next();
    int32_t id = 0;
    for (int32_t i = 0; i < 2; ++i) {
        Side& side = match.sides[i];
        _seats.erase(side.line);
        side.line = Nobody;
        const Company& company = *side.company;
        ChessGameTeam team{i + 1, company.teamId, company.teamName, Empty, company.lp, company.rank, company.leagueTier, true};
        for (const int32_t pick : side.picks)
            for (ChessGameActor piece : company.pieces)
                if (piece.id == pick) {
                    piece.id = ++id;
                    team.gameActors.push_back(piece);
                }
        match.teams.push_back(std::move(team));
    }
}

Code ChessServer::GameReady(Connection from, std::string_view message) {
    wire::ChessGameReadyMsg msg;
    if (!Read(message, msg)) return Code::Decode;
    const auto found = std::ranges::find_if(_matches, [&](const auto& match) { return match->gameId == msg.gameid(); });
    if (msg.serverguid() != _settings.guid || found == _matches.end() || (*found)->phase < Phase::Init) return Code::NoGame;
    Match& match = **found;
    int32_t side = 0;
    while (side < 2 && match.sides[side].company->teamId != msg.teamid()) ++side;
    if (side == 2) return Code::NoEntry;
    Side& comer = match.sides[side];
    const Seat* seat = SeatOf(from);
    if (comer.isAi) return seat && seat->match == &match ? Code::Ok : Code::Auth;  // whoever plays it has come already
    if (!_host.LogIn(msg.teamid(), msg.token())) return Code::Auth;

    if (comer.line == from) return Code::Ok;
    if (comer.line != Nobody) _seats.erase(comer.line);  // an older line that nobody has seen go
    comer.line = from;
    _seats[from] = {&match, side};
    match.teams[size_t(side)].isDisconnected = false;
    if (match.phase == Phase::Over) {
        Announce(match, side, ChessGameStep::Over);
        TellEnd(match, side);
        return Code::Ok;
    }
    if (std::exchange(comer.isReady, true) && match.phase > Phase::Init) {
        const int32_t rival = 1 - side;
        if (match.sides[rival].line != Nobody) {
            wire::ChessGameTeamReconnectedNotifyMsg back;
            back.set_clientid(side + 1);
            _host.Send(match.sides[rival].line, NET_CHESS_GAME_TEAM_RECONNECTED_NOTIFY, back.SerializeAsString());
        }
        Announce(match, side, match.phase == Phase::Ready ? ChessGameStep::Ready : ChessGameStep::Battle);
        return Code::Ok;
    }
    const bool isFirst = !match.sides[1 - side].isReady;
    if (isFirst) match.since = _now;
    wire::ChessInitStepNotifyMsg init;
    init.set_timeout(int32_t(std::ceil(_settings.initTimeOut - (_now - match.since))));
    _host.Send(from, NET_CHESS_INIT_STEP_NOTIFY, init.SerializeAsString());
    if (!std::ranges::all_of(match.sides, [](const Side& each) { return each.isAi || each.isReady; })) return Code::Ok;
    match.phase = Phase::Ready;
    match.since = _now;
    for (int32_t each = 0; each < 2; ++each) Announce(match, each, ChessGameStep::Ready);
    return Code::Ok;
}

void ChessServer::Announce(const Match& match, int32_t side, ChessGameStep step) const {
    if (match.sides[side].line == Nobody) return;
    wire::ChessReadyStepNotifyMsg msg;
    msg.set_randseed(match.seed);
    msg.set_step(int32_t(step));
    for (const ChessGameTeam& team : match.teams) {
        auto* written = msg.add_gameteams();
        written->set_clientid(team.clientId);
        written->set_teamid(team.teamId);
        written->set_teamname(team.teamName);
        Write(team.gameActors, written->mutable_gameactors());
        written->set_lp(team.lp);
        written->set_rank(team.rank);
        written->set_leaguetier(team.leagueTier);
        written->set_isdisconnected(team.isDisconnected);
    }
    for (const ChessGameUseSkillRecord& use : match.uses) {
        auto* written = msg.add_useskillrecords();
        written->set_gameactorid(use.gameActorId);
        written->set_turn(use.turn);
        written->set_skilltype(use.skillType);
        for (const int32_t target : use.targetGameActorIds) written->add_targetgameactorids(target);
    }
    if (step == ChessGameStep::Battle) msg.set_timeoutelapsed(std::min(int32_t(_now - match.turnSince), Rows().turnDuration));
    _host.Send(match.sides[side].line, NET_CHESS_READY_STEP_NOTIFY, msg.SerializeAsString());
}

// ---- turns ----

/// To the next choice, or to the end.
void ChessServer::PlayOn(Match& match) {
    auto result = ChessBattleWorld::AdvanceResult::Processing;
    try {
        while (result == ChessBattleWorld::AdvanceResult::Processing) result = match.world->Advance();
    } catch (const std::exception& error) {
        LogError(std::string("a duel can't go on: ") + error.what());
        return Finish(match, -1, ChessNetClient::OverReason_BattleDraw, false);
    }
    match.turnSince = _now;
    match.refusedPasses = 0;
    if (result != ChessBattleWorld::AdvanceResult::Done) return;
    match.phase = Phase::Closing;
    match.since = _now;
}

ChessServer::Right ChessServer::RightToPlay(const Match& match, int32_t side, int32_t gameActorId, int32_t turn) const {
    const auto isIt = [&](const ChessGameUseSkillRecord& use) { return use.gameActorId == gameActorId && use.turn == turn; };
    if (std::ranges::any_of(match.uses, isIt)) return Right::IsLate;
    const ChessBattleActor* actor = match.phase == Phase::Battle ? match.world->FindBattleActorById(match.world->ActorIdInTurn()) : nullptr;
    if (!actor || actor->ExternalId() != gameActorId || actor->Turn() != turn) return Right::HasNot;
    const int32_t owner = match.SideOfActor(gameActorId);
    if (owner == side || match.sides[owner].line == Nobody) return Right::Has;
    return _now - match.turnSince >= Rows().turnDuration ? Right::Has : Right::HasNot;
}

bool ChessServer::IsAllowed(Match& match, const ChessGameUseSkillRecord& use) const {
    if (use.skillType == 0) return use.targetGameActorIds.empty();
    ChessBattleActor& actor = *match.world->FindBattleActorByExternalId(use.gameActorId);
    const ChessSkillData* skill = Rows().FindChessSkillData(use.skillType);
    if (!skill || !std::ranges::any_of(actor.Skills(), [&](int32_t own) { return own == use.skillType; }) ||
        !actor.CanUseSkill(use.skillType))
        return false;
    std::vector<ChessBattleActor*> possible;
    ChessBattleTargetFinder::FindPossibleTargets(*match.world, actor, *skill, possible);
    if (use.targetGameActorIds.empty() || use.targetGameActorIds.size() > possible.size()) return false;
    return std::ranges::all_of(use.targetGameActorIds, [&](int32_t id) {
        return std::ranges::any_of(possible, [id](const ChessBattleActor* each) { return each->ExternalId() == id; });
    });
}

ChessGameUseSkillRecord ChessServer::ChooseFor(Match& match, const ChessGameUseSkillRecord& passed) {
    const auto choice = ChessBattleSkillSelector::SelectSkill(*match.world, *match.world->FindBattleActorByExternalId(passed.gameActorId));
    ChessGameUseSkillRecord use = passed;
    for (const int32_t id : choice.targetIds)
        if (const ChessBattleActor* target = match.world->FindBattleActorById(id)) use.targetGameActorIds.push_back(target->ExternalId());
    if (!use.targetGameActorIds.empty()) use.skillType = choice.skillType;
    return use;
}

Code ChessServer::SelectSkill(Connection from, std::string_view message) {
    wire::ChessSelectSkillMsg msg;
    const Seat* seat = SeatOf(from);
    if (!Read(message, msg)) return Code::Decode;
    if (!seat) return Code::NoGame;
    const Match& match = *seat->match;
    const Right right = RightToPlay(match, seat->side, msg.gameactorid(), msg.turn());
    if (right != Right::Has) return right == Right::IsLate ? Code::Ok : Code::Error;
    wire::ChessSelectSkillNotifyMsg told;
    told.set_clientid(seat->side + 1);
    told.set_gameactorid(msg.gameactorid());
    told.set_turn(msg.turn());
    told.set_skilltype(msg.skilltype());
    Tell(match, NET_CHESS_SELECT_SKILL_NOTIFY, told);
    return Code::Ok;
}

Code ChessServer::UseSkill(Connection from, std::string_view message) {
    wire::ChessUseSkillMsg msg;
    const Seat* seat = SeatOf(from);
    if (!Read(message, msg)) return Code::Decode;
    if (!seat) return Code::NoGame;
    Match& match = *seat->match;
    const Right right = RightToPlay(match, seat->side, msg.gameactorid(), msg.turn());
    if (right != Right::Has) return right == Right::IsLate ? Code::Ok : Code::Error;
    ChessGameUseSkillRecord use{msg.gameactorid(), msg.turn(), msg.skilltype(),
                                List<int32_t>(msg.targetgameactorids().begin(), msg.targetgameactorids().end())};
    if (!IsAllowed(match, use)) return Code::Error;
    if (use.skillType == 0 && match.SideOfActor(use.gameActorId) != seat->side) {  // whoever plays for another may not let him stand idle
        constexpr int32_t MostRefusals = 2;
        const ChessGameUseSkillRecord better = ChooseFor(match, use);
        if (better.skillType != 0 && ++match.refusedPasses <= MostRefusals) return Code::Error;
        use = better;
    }
    wire::ChessUseSkillNotifyMsg told;
    told.set_clientid(seat->side + 1);
    told.set_gameactorid(use.gameActorId);
    told.set_turn(use.turn);
    told.set_skilltype(use.skillType);
    for (const int32_t target : use.targetGameActorIds) told.add_targetgameactorids(target);
    match.uses.push_back(use);
    Tell(match, NET_CHESS_USE_SKILL_NOTIFY, told);
    ReserveUse(*match.world, use);
    PlayOn(match);
    return Code::Ok;
}

// ---- the end ----

Code ChessServer::BattleResult(Connection from) {
    const Seat* seat = SeatOf(from);
    if (!seat) return Code::NoGame;
    Match& match = *seat->match;
    if (match.phase == Phase::Over) return Code::Ok;
    if (match.phase != Phase::Closing) return Code::Error;  // no victory but the one that was played here
    match.sides[seat->side].hasReported = true;
    if (match.firstReport < 0) match.firstReport = _now;
    Step(match);
    return Code::Ok;
}

Code ChessServer::GiveUp(Connection from) {
    const Seat* seat = SeatOf(from);
    if (!seat) return Code::NoGame;
    if (seat->match->phase != Phase::Battle) return seat->match->phase > Phase::Battle ? Code::Ok : Code::Error;
    Finish(*seat->match, 1 - seat->side, ChessNetClient::OverReason_BattleGiveUp);
    return Code::Ok;
}

void ChessServer::Finish(Match& match, int32_t winner, const char* reason, bool changesLp) {
    match.phase = Phase::Over;
    match.since = _now;
    match.winner = winner;
    match.reason = reason;
    const bool isFought = match.world != nullptr;
    int32_t kills[2] = {0, 0};
    if (isFought)
        for (const ChessBattleEvent& event : match.world->Events())
            if (event.type == ChessBattleEventType::Died)
                if (const ChessBattleActor* dead = match.world->FindBattleActorById(event.targetId)) ++kills[2 - dead->ClientId()];
    for (int32_t side = 0; side < 2; ++side) {
        const Company &own = *match.sides[side].company, &rival = *match.sides[1 - side].company;
        if (isFought && !match.sides[side].isAi)
            _host.Decided({own.teamId, side == winner, kills[side], own.lp, rival.lp, changesLp && winner >= 0});
        if (match.sides[side].isAi || !isFought) match.sides[side].knowsEnd = true;
        if (match.sides[side].line != Nobody) TellEnd(match, side);
    }
}

void ChessServer::TellEnd(Match& match, int32_t side) {
    wire::ChessOverStepNotifyMsg msg;
    if (match.winner >= 0) {
        msg.set_winclientid(match.winner + 1);
        msg.set_loseclientid(2 - match.winner);
    }
    msg.set_overreason(match.reason);
    match.sides[side].knowsEnd = true;
    _host.Send(match.sides[side].line, NET_CHESS_OVER_STEP_NOTIFY, msg.SerializeAsString());
}

Code ChessServer::ShowEmotion(Connection from, ArenaPacketId id, std::string_view message) {
    wire::ShowEmoticonMsg msg;
    const Seat* seat = SeatOf(from);
    if (!Read(message, msg)) return Code::Decode;
    if (!seat || seat->match->phase < Phase::Init) return Code::NoGame;
    wire::ShowEmoticonNotifyMsg told;
    told.set_id(seat->side + 1);
    told.set_type(msg.type());
    Tell(*seat->match, id == NET_ACTOR_SHOW_MEDAL_REQUEST ? NET_ACTOR_SHOW_MEDAL_NOTIFY : NET_ACTOR_SHOW_EMOTICON_NOTIFY, told);
    return Code::Ok;
}

// ---- time ----

void ChessServer::Advance(double seconds) {
    _now += seconds;
    PairUp();
    for (size_t i = 0; i < _matches.size(); ++i) Step(*_matches[i]);
    std::erase_if(_matches, [this](const auto& match) {
        if (match->phase != Phase::Over || _now - match->since < EndKept) return false;
        for (const Side& side : match->sides) _seats.erase(side.line);
        return true;
    });
    for (auto at = _deserters.begin(); at != _deserters.end();) {
        if (_now < at->second.until) {
            ++at;
            continue;
        }
        const Outcome loss = at->second.loss;
        at = _deserters.erase(at);
        _host.Decided(loss);
    }
}

void ChessServer::Step(Match& match) {
    const double passed = _now - match.since;
    switch (match.phase) {
        case Phase::Prepare:  // a turn that is announced while clients still count down would never be played for a made company
            if (passed >= Rows().readyDuration + 1) StartPick(match);
            break;
        case Phase::Pick:
            if (passed >= Rows().turnDuration + PickGrace) Confirm(match, StrongestLeft(match));
            break;
        case Phase::Init: {
            const bool hasAnybody = match.sides[0].isReady || match.sides[1].isReady;
            if (passed >= _settings.initTimeOut + (hasAnybody ? 0 : Rows().readyDuration + 10))
                Finish(match, -1, ChessNetClient::OverReason_InitTimeOut, false);
            break;
        }
        case Phase::Ready:
            if (passed < Rows().readyDuration + 1) break;
            match.phase = Phase::Battle;
            match.began = _now;
            match.world = BuildChessWorld(match.seed, match.teams);
            Tell(match, NET_CHESS_BATTLE_STEP_NOTIFY, wire::ChessBattleStepNotifyMsg());
            PlayOn(match);
            break;
        case Phase::Battle:
            if (_now - match.began < Rows().battleTimeOutDuration) break;
            if (const int32_t winner = WinnerOf(*match.world); winner > 0)
                Finish(match, winner - 1, ChessNetClient::OverReason_BattleTimeout);
            else Finish(match, -1, ChessNetClient::OverReason_BattleDraw, false);
            break;
        case Phase::Closing: {
            const bool allKnow = std::ranges::all_of(match.sides, [](const Side& side) { return side.isAi || side.hasReported; });
            const bool isLate = (match.firstReport >= 0 && _now - match.firstReport >= ReportPatience) || passed >= PlaybackPatience;
            if (!allKnow && !isLate) break;
            if (const int32_t winner = WinnerOf(*match.world); winner > 0) Finish(match, winner - 1, ChessNetClient::OverReason_BattleDone);
            else Finish(match, -1, ChessNetClient::OverReason_BattleDraw, false);
            break;
        }
        case Phase::Over:
            break;
    }
}

}  // namespace game
