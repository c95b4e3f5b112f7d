/*
 * Matchmaking in two stages: a waiting line in order of arrival, and proposals to which each
 * person named in them must agree. Wait puts somebody in the line, Step moves people from its
 * front into a proposal, and Answer gathers their consent until LiveRooms can open the room. One
 * refusal, a lost connection or the end of the time cancels a proposal for everybody in it. Line
 * and proposals have no lock, as they belong to the live thread.
 */
#include "sandbox/live/Matches.h"

#include <algorithm>

#include "account/modes/ArenaRule.h"
#include "arena/net/Messages.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "sandbox/live/Rooms.h"

namespace game {
namespace {

using namespace Arena;
using enum ArenaPacketId;

constexpr int64_t TimeToAnswer = 10;  // seconds
constexpr int64_t Grace = 7;          // for the question and its answer, which may take three seconds each

}  // namespace

// ---- the line ----

ResultCode LiveMatches::Wait(const LivePeerPtr& peer, int32_t gameType) {
    const auto rules = ArenaRows().GetMatchmakingRuleList();
    // Step makes proposals only for the types in this same list, so somebody waiting for another
    // type would stand in the line forever.
    if (std::none_of(rules.begin(), rules.end(), [gameType](const auto& rule) { return rule.gameType == gameType; }))
        return ResultCode::NoWaitingLine;
    const LiveRooms::Room* last = server.Part<LiveRooms>().FindOf(peer->teamId);
    // A room that is still being prepared and has no entry of his doesn't hold him back. A battle
    // to which FindOf still leads him does, and so does a room in which he has his entry.
    const bool hasLeft =
        last && last->game->State() <= GameState::Prepare && !ArenaExtensions::FindEntry(&last->game->Info(), peer->teamId);
    if (last && !hasLeft) return ResultCode::HasToken;  // his friends' room keeps a place for him, but doesn't keep him
    // Taken out first, so that a team stands in the line once. Asking again costs him his place
    // and starts his waiting time anew.
    StopWaiting(peer);
    line.push_back({peer, gameType, server.Now()});
    return ResultCode::Ok;
}
bool LiveMatches::StopWaiting(const LivePeerPtr& peer) {
    // The team counts as well as the connection, so what an older connection of his left in the
    // line goes, too.
    return std::erase_if(line, [&peer](const Waiting& one) { return one.peer == peer || one.peer->teamId == peer->teamId; }) > 0;
}
int32_t LiveMatches::CountWaiting(int32_t gameType) const {
    return int32_t(
        std::count_if(line.begin(), line.end(), [gameType](const Waiting& one) { return gameType == 0 || one.gameType == gameType; }));
}
void LiveMatches::OnLeft(const LivePeerPtr& peer) {
    std::erase_if(line, [&peer](const Waiting& one) { return one.peer == peer; });  // he may wait by another line already
    // Cancels his proposal for the others as well. If he has none, the result is simply dropped.
    Answer(peer, false);
}

// ---- proposals ----

void LiveMatches::Step(int64_t now) {
    for (const auto& rule : ArenaRows().GetMatchmakingRuleList()) {
        // New people are appended and removal keeps the order, so the first of a type is the one
        // who has waited longest.
        const auto first = std::find_if(line.begin(), line.end(), [&rule](const Waiting& one) { return one.gameType == rule.gameType; });
        if (first == line.end()) continue;
        // With maxEntryNum 6, eight people give a proposal for six at once, and two stay for a
        // later step. Two people alone get theirs when the first has waited for
        // useBotMatchingTime.
        const int32_t count = CountWaiting(rule.gameType);
        // Whoever has waited for long plays with those who are there; heroes without a player fill the sides.
        if (count >= rule.maxEntryNum || now - first->since >= rule.useBotMatchingTime)
            Propose(rule.gameType, size_t(std::min(count, rule.maxEntryNum)), now);
    }
    for (Match& match : matches)
        if (match.end < now) Cancel(match);
    // Proposals are removed only here. Answer and Cancel merely empty them, so neither shifts the
    // vector under a loop that is going over it.
    std::erase_if(matches, [](const Match& match) { return match.people.empty(); });
}

void LiveMatches::Propose(int32_t gameType, size_t count, int64_t now) {
    // Kept for (10 + 7) * 1000 = 17,000 ms, while people are told 10 seconds.
    Match& match = matches.emplace_back(Match{Global::CreateObjectId(), gameType, now + (TimeToAnswer + Grace) * 1000, {}});
    // Choosing and removing are one pass: the connection is copied into the proposal before `true`
    // has it erased from the line. Once `count` people are taken, the others stay.
    std::erase_if(line, [&](const Waiting& one) {
        if (one.gameType != gameType || match.people.size() >= count) return false;
        match.people.emplace_back(one.peer, false);
        return true;
    });
    Protocol::MatchingCreatedNotifyMsg message;
    auto& info = *message.mutable_info();
    info.set_id(match.id);
    info.set_type(gameType);
    info.set_expiretime(TimeToAnswer);
    for (const auto& [peer, agreed] : match.people) info.add_entries()->set_id(peer->teamId);
    for (const auto& [peer, agreed] : match.people) peer->Send(NET_LOBBY_MATCHING_CREATED, message);
}

ResultCode LiveMatches::Answer(const LivePeerPtr& peer, bool accepts) {
    for (Match& match : matches) {
        // Found by connection, not by team: a new connection can't answer for the old one.
        const auto own = std::find_if(match.people.begin(), match.people.end(), [&peer](const auto& one) { return one.first == peer; });
        if (own == match.people.end()) continue;
        if (!accepts) {
            Cancel(match);
            return ResultCode::Ok;
        }
        // A repeated yes gets Ok without new notices, and can't open the room twice.
        if (std::exchange(own->second, true)) return ResultCode::Ok;
        for (const auto& [other, agreed] : match.people) other->Send(NET_LOBBY_MATCHING_ACCEPTED, Protocol::MatchingAcceptNotifyMsg());
        if (!std::all_of(match.people.begin(), match.people.end(), [](const auto& one) { return one.second; })) return ResultCode::Ok;
        List<String> teams;
        for (const auto& [other, agreed] : match.people) teams.push_back(other->teamId);
        // False when the rooms are full, for instance. Then all are told of a cancellation, and
        // nobody is put back in the line.
        const bool isOpen = server.Part<LiveRooms>().OpenMatched(match.gameType, teams);
        // Emptied in either case, so that a later answer finds no proposal and the next Step
        // sweeps it out.
        const auto people = std::exchange(match.people, {});
        for (const auto& [other, agreed] : people) {
            if (isOpen) other->Send(NET_LOBBY_MATCHING_SUCCEED, Protocol::MatchingSuccessNotifyMsg());
            else other->Send(NET_LOBBY_MATCHING_CANCELED, Protocol::MatchingCancelNotifyMsg());
        }
        return ResultCode::Ok;
    }
    return ResultCode::NoMatchingInfo;
}

// Those who had agreed are dropped as well: whoever still wants to play has to ask for the line
// again.
void LiveMatches::Cancel(Match& match) {
    for (const auto& [peer, agreed] : std::exchange(match.people, {}))
        peer->Send(NET_LOBBY_MATCHING_CANCELED, Protocol::MatchingCancelNotifyMsg());
}

// ---- what is asked ----

namespace {

const LiveAnswers<Protocol::StartMatchmakingMsg> start(NET_LOBBY_START_MATCH_MAKING_REQUEST, [](const LiveCaller& caller,
                                                                                                const auto& sent) {
    caller.Answer(caller.server.Part<LiveMatches>().Wait(caller.peer, sent.gametype()));
});
const LiveAnswers<Protocol::StopMatchmakingMsg> stop(NET_LOBBY_STOP_MATCH_MAKING_REQUEST, [](const LiveCaller& caller, const auto&) {
    // Whoever has been moved into a proposal is no longer in the line: he hears NoWaitingLine, and
    // the proposal stands.
    caller.Answer(caller.server.Part<LiveMatches>().StopWaiting(caller.peer) ? ResultCode::Ok : ResultCode::NoWaitingLine);
});
const LiveAnswers<Protocol::AcceptMatchingMsg> accept(NET_LOBBY_ACCEPT_MATCHING_REQUEST, [](const LiveCaller& caller, const auto&) {
    // The argument is worked out before the reply is sent, so the notices from within Answer go
    // out ahead of it.
    caller.Answer(caller.server.Part<LiveMatches>().Answer(caller.peer, true));
});
const LiveAnswers<Protocol::RejectMatchingMsg> reject(NET_LOBBY_REJECT_MATCHING_REQUEST, [](const LiveCaller& caller, const auto&) {
    caller.Answer(caller.server.Part<LiveMatches>().Answer(caller.peer, false));
});
const LiveAnswers<Protocol::GetWaitingLineCountMsg> count(NET_LOBBY_GET_WAITING_LINE_COUNT_REQUEST,
                                                          [](const LiveCaller& caller, const auto& sent) {
                                                              Protocol::GetWaitingLineCountAckMsg answer;
                                                              // Counts the line only, without those who already
                                                              // have a proposal.
                                                              answer.set_count(caller.server.Part<LiveMatches>().CountWaiting(sent.type()));
                                                              caller.Answer(ResultCode::Ok, answer);
                                                          });

}  // namespace
}  // namespace game
