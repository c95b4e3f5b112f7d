/*
 * Runs a duel on the server once the picks are made. MakeGame numbers the pieces, GameReady seats
 * each player on a new line, and SelectSkill and UseSkill then take choices and tell both players.
 * match.phase says what may be asked, from Init through Ready, Battle and Closing to Over. PlayOn
 * drives the world to the next choice or to Closing, and Finish makes it Over. Seed, teams and
 * match.uses hold the whole history, so Announce can bring a returning player up to date.
 */
#include <algorithm>
#include <cmath>

#include "chess/battle/ChessBattleSkillSelector.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "chess/net/ChessMatch.h"
#include "data/ChessSkillDataExtensions.h"
#include "engine/base/Log.h"

// The duel itself, from the table to the end.

namespace game {

using enum ArenaPacketId;
using Code = Arena::ResultCode;
namespace wire = ::Arena::Protocol;

// ---- the table ----

/// From now on the players come by lines of their own.
void ChessServer::MakeGame(Match& match) {
    match.phase = Phase::Init;
    match.since = _now;
    match.seed = _random.Next();
    int32_t id = 0;
    for (int32_t i = 0; i < 2; ++i) {
        Side& side = match.sides[i];
        // The seat goes first, because the next line clears side.line, which is its key.
        _seats.erase(side.line);
        side.draftLine = std::exchange(side.line, Nobody);
        const Company& company = *side.company;
        ChessGameTeam team{i + 1, company.teamId, company.teamName, Empty, company.lp, company.rank, company.leagueTier, true};
        for (const int32_t pick : side.picks)
            for (ChessGameActor piece : company.pieces)
                if (piece.id == pick) {
                    // piece is a copy, so the company keeps its own id. Ids run on across both
                    // sides, as two companies may own pieces of the same id: picks {7, 3} and {7,
                    // 5} become 1, 2 and 3, 4. The order of the picks is the order of the team.
                    piece.id = ++id;
                    team.gameActors.push_back(piece);
                }
        match.teams.push_back(std::move(team));
    }
}

Code ChessServer::GameReady(Connection from, const wire::ChessGameReadyMsg& msg) {
    const auto found = std::ranges::find_if(_matches, [&](const auto& match) { return match->gameId == msg.gameid(); });
    if (msg.serverguid() != _settings.guid || found == _matches.end() || (*found)->phase < Phase::Init) return Code::NoGame;
    Match& match = **found;
    int32_t side = 0;
    while (side < 2 && match.sides[side].company->teamId != msg.teamid()) ++side;
    if (side == 2) return Code::NoEntry;
    Side& comer = match.sides[side];
    const Seat* seat = SeatOf(from);
    // Only a line already seated in this match may answer for an AI, so the rival's own ready must
    // come first. The AI's side gets no line here, which lets RightToPlay hand its pieces to the
    // rival.
    if (comer.isAi) return seat && seat->match == &match ? Code::Ok : Code::Auth;  // whoever plays it has come already
    if (!_host.LogIn(msg.teamid(), msg.token())) return Code::Auth;

    if (comer.line == from) return Code::Ok;
    if (comer.line != Nobody) _seats.erase(comer.line);  // an older line that nobody has seen go
    comer.line = from;
    _seats[from] = {&match, side};
    _deserters.erase(msg.teamid());  // it was only his line
    match.teams[size_t(side)].isDisconnected = false;
    if (match.phase == Phase::Over) {
        Announce(match, side, ChessGameStep::Over);
        TellEnd(match, side);
        return Code::Ok;
    }
    // exchange marks the side ready and tells whether it was so before. Whoever was ready and
    // returns after Init is just brought up to date; in Init he falls through and hears the
    // remaining time again.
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
    // While the rival isn't ready the wait starts afresh; the second to come gets what is left.
    // With initTimeOut 30 and 12.4 gone, ceil(17.6) tells him 18.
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

// Sends one side everything it needs to build the world with BuildChessWorld and then feed it the
// uses in order. Without a line nothing is sent, and GameReady makes up for it later.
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
    // Cut off at turnDuration, as an owner may be long overdue: 47 gone of 30 is told as 30.
    if (step == ChessGameStep::Battle) msg.set_timeoutelapsed(std::min(int32_t(_now - match.turnSince), ChessRows().turnDuration));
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
    // All that counts within one turn starts over: the clock RightToPlay reads, the refusals in
    // UseSkill and the grace in IsAwaited.
    match.turnSince = _now;
    match.refusedPasses = 0;
    match.overdueSince = -1;
    if (result != ChessBattleWorld::AdvanceResult::Done) return;
    match.phase = Phase::Closing;
    match.since = _now;
}

// The log is searched first: after a use the world has moved on, and a repeated message would look
// like a wrong one. Callers answer IsLate with Ok and HasNot with Error.
ChessServer::Right ChessServer::RightToPlay(const Match& match, int32_t side, int32_t gameActorId, int32_t turn) const {
    const auto isIt = [&](const ChessGameUseSkillRecord& use) { return use.gameActorId == gameActorId && use.turn == turn; };
    if (std::ranges::any_of(match.uses, isIt)) return Right::IsLate;
    const ChessBattleActor* actor = match.phase == Phase::Battle ? match.world->FindBattleActorById(match.world->ActorIdInTurn()) : nullptr;
    if (!actor || actor->ExternalId() != gameActorId || actor->Turn() != turn) return Right::HasNot;
    const int32_t owner = match.SideOfActor(gameActorId);
    // The owner may choose throughout his turn. The rival may at once if the owner has no line,
    // otherwise from turnDuration on: of 30, 29.9 gives HasNot and 30 gives Has.
    if (owner == side || match.sides[owner].line == Nobody) return Right::Has;
    return _now - match.turnSince >= ChessRows().turnDuration ? Right::Has : Right::HasNot;
}

/// His clock began when he heard of his turn, and what he has chosen in its last seconds is still on its way.
bool ChessServer::IsAwaited(Match& match, int32_t side) const {
    // The rival's first claim starts these six seconds, not the end of the turn: a claim at 31
    // sets overdueSince to 31, one at 36 must still wait, one at 37 goes through. An owner without
    // a line is not waited for.
    constexpr double SlowLine = 6;
    if (match.sides[side].line == Nobody) return false;
    if (match.overdueSince < 0) match.overdueSince = _now;
    return _now - match.overdueSince < SlowLine;
}

// Type 0 is a pass and must name no targets. RightToPlay has to be asked first: it proves that the
// piece is in the world, and the pointer below is used without a test.
bool ChessServer::IsAllowed(Match& match, const ChessGameUseSkillRecord& use) const {
    if (use.skillType == 0) return use.targetGameActorIds.empty();
    ChessBattleActor& actor = *match.world->FindBattleActorByExternalId(use.gameActorId);
    const ChessSkillData* skill = ChessRows().FindChessSkillData(use.skillType);
    if (!skill || !std::ranges::any_of(actor.Skills(), [&](int32_t own) { return own == use.skillType; }) ||
        !actor.CanUseSkill(use.skillType))
        return false;
    std::vector<ChessBattleActor*> possible;
    ChessBattleTargetFinder::FindPossibleTargets(*match.world, actor, *skill, possible);
    // With 5 and 6 possible, {6} passes and {5, 7} fails because of 7; none or three are refused
    // before the ids are compared.
    if (use.targetGameActorIds.empty() || use.targetGameActorIds.size() > possible.size()) return false;
    return std::ranges::all_of(use.targetGameActorIds, [&](int32_t id) {
        return std::ranges::any_of(possible, [id](const ChessBattleActor* each) { return each->ExternalId() == id; });
    });
}

// The selector names targets by the world's own ids, while records carry external ones. If no
// target is left, skillType stays as passed, so a pass remains a pass.
ChessGameUseSkillRecord ChessServer::ChooseFor(Match& match, const ChessGameUseSkillRecord& passed) {
    const auto choice = ChessBattleSkillSelector::SelectSkill(*match.world, *match.world->FindBattleActorByExternalId(passed.gameActorId));
    ChessGameUseSkillRecord use = passed;
    for (const int32_t id : choice.targetIds)
        if (const ChessBattleActor* target = match.world->FindBattleActorById(id)) use.targetGameActorIds.push_back(target->ExternalId());
    if (!use.targetGameActorIds.empty()) use.skillType = choice.skillType;
    return use;
}

Code ChessServer::SelectSkill(Seat& seat, const wire::ChessSelectSkillMsg& msg) {
    const Match& match = *seat.match;
    const Right right = RightToPlay(match, seat.side, msg.gameactorid(), msg.turn());
    if (right != Right::Has) return right == Right::IsLate ? Code::Ok : Code::Error;
    wire::ChessSelectSkillNotifyMsg told;
    told.set_clientid(seat.side + 1);
    told.set_gameactorid(msg.gameactorid());
    told.set_turn(msg.turn());
    told.set_skilltype(msg.skilltype());
    Tell(match, NET_CHESS_SELECT_SKILL_NOTIFY, told);
    return Code::Ok;
}

Code ChessServer::UseSkill(Seat& seat, const wire::ChessUseSkillMsg& msg) {
    Match& match = *seat.match;
    const Right right = RightToPlay(match, seat.side, msg.gameactorid(), msg.turn());
    if (right != Right::Has) return right == Right::IsLate ? Code::Ok : Code::Error;
    const int32_t owner = match.SideOfActor(msg.gameactorid());
    // Ok doesn't mean the use was taken: nothing is logged and the turn stays open, so the owner's
    // own choice can still arrive.
    if (owner != seat.side && IsAwaited(match, owner)) return Code::Ok;  // he is asked again
    ChessGameUseSkillRecord use{msg.gameactorid(), msg.turn(), msg.skilltype(),
                                List<int32_t>(msg.targetgameactorids().begin(), msg.targetgameactorids().end())};
    if (!IsAllowed(match, use)) return Code::Error;
    if (use.skillType == 0 && owner != seat.side) {  // whoever plays for another may not let him stand idle
        constexpr int32_t MostRefusals = 2;
        const ChessGameUseSkillRecord better = ChooseFor(match, use);
        // While the selector finds a skill, the first two passes get Error and the third is
        // replaced by its choice, so a stubborn client can't hold up the duel. If it finds none,
        // the pass goes through at once.
        if (better.skillType != 0 && ++match.refusedPasses <= MostRefusals) return Code::Error;
        use = better;
    }
    wire::ChessUseSkillNotifyMsg told;
    told.set_clientid(seat.side + 1);
    told.set_gameactorid(use.gameActorId);
    told.set_turn(use.turn);
    told.set_skilltype(use.skillType);
    for (const int32_t target : use.targetGameActorIds) told.add_targetgameactorids(target);
    match.uses.push_back(use);
    // Told before PlayOn, which may end the duel: the last use must reach the players ahead of the
    // over step. ReserveUse comes before it too, so that the world has the use when it advances.
    Tell(match, NET_CHESS_USE_SKILL_NOTIFY, told);
    ReserveUse(*match.world, use);
    PlayOn(match);
    return Code::Ok;
}

// ---- the end ----

Code ChessServer::BattleResult(Seat& seat) {
    Match& match = *seat.match;
    if (match.phase == Phase::Over) return Code::Ok;
    if (match.phase != Phase::Closing) return Code::Error;  // no victory but the one that was played here
    match.sides[seat.side].hasReported = true;
    if (match.firstReport < 0) match.firstReport = _now;
    Step(match);
    return Code::Ok;
}

Code ChessServer::GiveUp(Seat& seat) {
    if (seat.match->phase != Phase::Battle) return seat.match->phase > Phase::Battle ? Code::Ok : Code::Error;
    Finish(*seat.match, 1 - seat.side, ChessNetClient::OverReason_BattleGiveUp);
    return Code::Ok;
}

// winner is a side, 0 or 1, or -1 for nobody. Without a world there was no fight, and Decided
// isn't called.
void ChessServer::Finish(Match& match, int32_t winner, const char* reason, bool changesLp) {
    match.phase = Phase::Over;
    match.since = _now;
    match.winner = winner;
    match.reason = reason;
    const bool isFought = match.world != nullptr;
    int32_t kills[2] = {0, 0};
    // A death counts for the other side, whoever caused it: a dead piece of client 1 adds to
    // kills[1], one of client 2 to kills[0].
    if (isFought)
        for (const ChessBattleEvent& event : match.world->Events())
            if (event.type == ChessBattleEventType::Died)
                if (const ChessBattleActor* dead = match.world->FindBattleActorById(event.targetId)) ++kills[2 - dead->ClientId()];
    for (int32_t side = 0; side < 2; ++side) {
        const Company &own = *match.sides[side].company, &rival = *match.sides[1 - side].company;
        if (isFought && !match.sides[side].isAi)
            _host.Decided({own.teamId, side == winner, kills[side], own.lp, rival.lp, changesLp && winner >= 0});
        // After a fight, a player without a line keeps knowsEnd as it was, until GameReady seats
        // him again and calls TellEnd.
        if (match.sides[side].isAi || !isFought) match.sides[side].knowsEnd = true;
        if (match.sides[side].line != Nobody) TellEnd(match, side);
    }
}

void ChessServer::TellEnd(Match& match, int32_t side) {
    wire::ChessOverStepNotifyMsg msg;
    // Sides become client ids: winner 0 gives 1 and 2, winner 1 gives 2 and 1. With -1 neither
    // field is set and both read as 0.
    if (match.winner >= 0) {
        msg.set_winclientid(match.winner + 1);
        msg.set_loseclientid(2 - match.winner);
    }
    msg.set_overreason(match.reason);
    match.sides[side].knowsEnd = true;
    _host.Send(match.sides[side].line, NET_CHESS_OVER_STEP_NOTIFY, msg.SerializeAsString());
}

// ---- what people show ----

static wire::ShowEmoticonNotifyMsg Shown(int32_t side, int32_t type) {
    wire::ShowEmoticonNotifyMsg told;
    told.set_id(side + 1);
    told.set_type(type);
    return told;
}
// The id comes from the seat and not from the message, so a player can show things for his own
// side alone.
Code ChessServer::ShowEmoticon(Seat& seat, const wire::ShowEmoticonMsg& msg) {
    Tell(*seat.match, NET_ACTOR_SHOW_EMOTICON_NOTIFY, Shown(seat.side, msg.type()));
    return Code::Ok;
}
// A medal goes out in an emoticon's message, yet ChessNetClient reads it as ShowMedalNotifyMsg, so
// both types must keep the same numbers and types for their fields.
Code ChessServer::ShowMedal(Seat& seat, const wire::ShowEmoticonMsg& msg) {
    Tell(*seat.match, NET_ACTOR_SHOW_MEDAL_NOTIFY, Shown(seat.side, msg.type()));
    return Code::Ok;
}

}  // namespace game
