/*
 * Brings two companies together and leads them through the draft up to the game. TryMatch logs a
 * team in, settles what is left of its earlier lines and puts it in the waiting list, from which
 * PairUp takes pairs and Begin makes a match. From StartPick on, Pick checks each choice and
 * Confirm books it, until the last order is done and MakeGame takes over. Leaving during this time
 * goes through LeaveDraft, which destroys the match. Seats hold raw pointers to matches, so they
 * have to be removed before their match is.
 */
#include <algorithm>

#include "chess/net/ChessMatch.h"

// Before a duel: the search for somebody to play with, and the choice of pieces in turns.

namespace game {

using enum ArenaPacketId;
using Code = Arena::ResultCode;
namespace wire = ::Arena::Protocol;

namespace {

// Side 0 gets 1, 2, 3 and side 1 gets 1001, 1002, 1003, so ids don't meet as long as a company has
// at most 1000 pieces.
constexpr int32_t IdsOfB = 1000;  // pieces to choose from are numbered by side

int32_t TierOf(int32_t race) {
    const ChessRaceData* data = ChessRows().FindChessRaceData(race);
    // An unknown race counts as tier 0.
    return data ? data->tier : 0;
}

}  // namespace

// ---- the search ----

Code ChessServer::TryMatch(Connection from, const wire::ChessTryMatchMsg& msg) {
    const String teamId = msg.teamid(), token = msg.token();
    Ptr<Company> company = _host.LogIn(teamId, token);
    if (!company) return Code::Auth;

    // Has to come before Forget, which drops the record of a team that leaves a draft by signing
    // in again.
    if (const auto deserter = _deserters.find(teamId); deserter != _deserters.end()) {
        // With the same token only his line was down. A new one means that he had got up.
        if (deserter->second.token != token && !MatchOf(teamId)) _host.Decided(deserter->second.loss);
        _deserters.erase(deserter);
    }
    Forget(teamId);
    // Forget has ended any draft of this team, so a match found now is past the choice of pieces.
    // The client gets the address and the game's id again and isn't put in the waiting list.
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
    // Runs backwards because LeaveDraft removes the match from _matches, which shifts only those
    // already visited.
    for (size_t i = _matches.size(); i-- > 0;) {
        Match& match = *_matches[i];
        // Only matches up to the Pick phase are given up; a duel that is under way stays and can
        // be rejoined.
        for (int32_t side = 0; side < 2 && match.phase <= Phase::Pick; ++side) {
            if (match.sides[side].company->teamId != teamId) continue;
            // LeaveDraft frees only the other side's seat, so this side's has to go here.
            _seats.erase(match.sides[side].line);
            match.sides[side].line = Nobody;
            LeaveDraft(match, side);
            // LeaveDraft has just recorded a desertion, but the team is back, so it isn't held
            // against it.
            _deserters.erase(teamId);
            // The match no longer exists after LeaveDraft; without the break, the loop condition
            // would read freed memory.
            break;
        }
    }
}

/// Those who are nearest to each other. Who has waited long enough gets a company that the host makes.
void ChessServer::PairUp() {
    while (_waiting.size() >= 2) {
        size_t first = 0, second = 1;
        int32_t least = INT32_MAX;
        // Compares all pairs by lp: of 1000, 1300 and 1350 the last two go together, being 50
        // apart. On equal distance the pair found first stays, which favours those who have waited
        // longer.
        for (size_t i = 0; i < _waiting.size(); ++i)
            for (size_t j = i + 1; j < _waiting.size(); ++j)
                if (const int32_t apart = std::abs(_waiting[i].company->lp - _waiting[j].company->lp); apart < least) {
                    least = apart;
                    first = i;
                    second = j;
                }
        // Copies, because the entries are erased before Begin uses them.
        const Waiting a = _waiting[first], b = _waiting[second];
        // The later index goes first; the other way round it would point one entry too far.
        _waiting.erase(_waiting.begin() + ptrdiff_t(second));
        _waiting.erase(_waiting.begin() + ptrdiff_t(first));
        Begin(a, b);
    }
    if (_waiting.empty()) return;
    // At most one is left after the loop above.
    const Waiting alone = _waiting.front();
    // From aiMatchLpCriteria upwards another patience applies before a made rival steps in.
    const double patience = alone.company->lp >= ChessRows().aiMatchLpCriteria ? _settings.patienceOfTheBest : _settings.patience;
    if (_now - alone.since < patience) return;
    Ptr<Company> rival = _host.MakeRival(*alone.company);
    // The team stays in the list, so the next PairUp tries again.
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
        // A copy for this match, so the ids and attributes written below don't touch the company
        // that was passed in.
        made.company = std::make_shared<Company>(*both[side]);
        made.isAi = ChessGameUtil::IsAiTeamId(made.company->teamId);
        int32_t id = side * IdsOfB;
        for (ChessGameActor& piece : made.company->pieces) {
            piece.id = ++id;
            // The attribute comes from the race data; a piece of unknown race keeps the one it
            // had.
            if (const ChessRaceData* race = ChessRows().FindChessRaceData(piece.race)) piece.attr = race->attr;
        }
    }
    return match;
}

// Skips search and draft: every piece of both companies is picked, and the game is made at once.
String ChessServer::SetTable(const Company& a, const Company& b, int32_t seed) {
    Match& match = AddMatch(a, b);
    for (Side& side : match.sides)
        for (const ChessGameActor& piece : side.company->pieces) side.picks.push_back(piece.id);
    MakeGame(match);
    // Set after MakeGame, so the caller's seed is the one that stands in the match.
    match.seed = seed;
    return match.gameId;
}

void ChessServer::Begin(Waiting first, Waiting second) {
    // Draws the sides by lot, but only between two who both have a line; against a made rival the
    // waiting team stays side 0.
    if (second.line != Nobody && _random.Next(2) == 1) std::swap(first, second);
    Match& match = AddMatch(*first.company, *second.company);
    const Waiting* both[] = {&first, &second};
    for (int32_t side = 0; side < 2; ++side) {
        match.sides[side].token = both[side]->token;
        match.sides[side].line = both[side]->line;
        // A made rival has no line and so gets no seat. The pointer stays good while _matches
        // grows, since each match has its own allocation.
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

Code ChessServer::Pick(Seat& seat, const wire::ChessConfirmPickMsg& msg, bool isFinal) {
    Match& match = *seat.match;
    const int32_t side = match.Chooses();
    Side& chooser = match.sides[side];
    // The message must name the side whose turn it is. It has to come from that side's own seat,
    // except for an AI side, whose choice the other seat may send.
    if (chooser.company->teamId != msg.teamid() || (side != seat.side && !chooser.isAi)) return Code::Error;

    const List<int32_t> picks(msg.picks().begin(), msg.picks().end());
    // The number of pieces due in this order, or fewer when fewer are left: with two due and one
    // left, it is 1.
    const size_t most = StrongestLeft(match).size();
    // Each id must belong to the chooser, appear once in the message and not have been taken in an
    // earlier order.
    for (size_t i = 0; i < picks.size(); ++i) {
        const bool isThere =
            std::ranges::any_of(chooser.company->pieces, [&](const ChessGameActor& piece) { return piece.id == picks[i]; });
        const bool isTwice = std::find(picks.begin(), picks.begin() + ptrdiff_t(i), picks[i]) != picks.begin() + ptrdiff_t(i);
        if (!isThere || isTwice || chooser.picks.Contains(picks[i])) return Code::Error;
    }
    // A provisional choice may be incomplete, a final one must have the exact number.
    if (picks.size() > most || (isFinal && picks.size() != most)) return Code::Error;
    if (isFinal) {
        // What is sent for an AI side isn't taken on trust: a choice weaker than the best is
        // replaced by it.
        Confirm(match, chooser.isAi && !AreStrongest(match, picks) ? StrongestLeft(match) : picks);
    } else {
        wire::ChessChangePickNotifyMsg told;
        told.set_teamid(msg.teamid());
        *told.mutable_picks() = msg.picks();
        // A provisional choice is only passed on; nothing is stored in the match, so it can change
        // as often as one likes.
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
    // With six entries in pickNumByOrder, the choice at order 5 raises it to 6 and ends the draft.
    if (++match.order < int32_t(ChessRows().pickNumByOrder.size())) return StartPick(match);
    Tell(match, NET_CHESS_PICK_COMPLETED_NOTIFY, wire::ChessPickCompletedNotifyMsg());
    MakeGame(match);
}

/// What the side whose turn it is takes when it doesn't choose.
List<int32_t> ChessServer::StrongestLeft(const Match& match) const {
    const Side& chooser = match.sides[match.Chooses()];
    List<ChessGameActor> left = Empty;
    for (const ChessGameActor& piece : chooser.company->pieces)
        if (!chooser.picks.Contains(piece.id)) left.push_back(piece);
    // Tier goes before level, so tier 3 at level 1 beats tier 2 at level 9. The sort is stable:
    // equal pieces keep the company's order, and repeated calls give the same answer.
    std::stable_sort(left.begin(), left.end(), [](const ChessGameActor& a, const ChessGameActor& b) {
        return TierOf(a.race) != TierOf(b.race) ? TierOf(a.race) > TierOf(b.race) : a.level > b.level;
    });
    List<int32_t> picks = Empty;
    for (const ChessGameActor& piece : left)
        if (int32_t(picks.size()) < ChessRows().GetPickNumByOrder(match.order)) picks.push_back(piece.id);
    return picks;
}

bool ChessServer::AreStrongest(const Match& match, const List<int32_t>& picks) const {
    // Compares tiers and levels instead of ids, so one of two equally strong pieces is as good as
    // the other. Sorting makes the order of choice irrelevant.
    const auto strengths = [&](const List<int32_t>& chosen) {
        std::vector<std::pair<int32_t, int32_t>> all;
        for (const ChessGameActor& piece : match.sides[match.Chooses()].company->pieces)
            if (chosen.Contains(piece.id)) all.emplace_back(TierOf(piece.race), piece.level);
        std::ranges::sort(all);
        return all;
    };
    return strengths(picks) == strengths(StrongestLeft(match));
}

void ChessServer::Desert(const Match& match, int32_t side) {
    const Side &gone = match.sides[side], &other = match.sides[1 - side];
    // Everything is copied out, because the record outlives the match. It carries the deadline and
    // the loss, marked as not fought, for TryMatch to report when the team returns with a new
    // token.
    _deserters[gone.company->teamId] = {
        gone.token,
        _now + DeserterPatience,
        {.teamId = gone.company->teamId, .ownLp = gone.company->lp, .rivalLp = other.company->lp, .isFought = false}};
}

/// For the other one the search begins anew.
void ChessServer::LeaveDraft(Match& match, int32_t side) {
    // The record and the message both need the match, so they come before it is removed.
    Desert(match, side);
    Tell(match, NET_CHESS_PICK_CANCELLED_NOTIFY, wire::ChessPickCancelledNotifyMsg());
    _seats.erase(match.sides[1 - side].line);
    // Destroys the match; the reference the caller passed in is dead from here on.
    std::erase_if(_matches, [&match](const auto& each) { return each.get() == &match; });
}

}  // namespace game
