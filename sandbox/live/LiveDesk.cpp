#include "sandbox/live/LiveDesk.h"

namespace game {

void LiveDesk::SetToken(const String& teamId, Ptr<const Arena_GameToken> token) {
    const std::lock_guard guard(lock);
    if (token) tokens[teamId] = std::move(token);
    else tokens.erase(teamId);
}
Ptr<const Arena_GameToken> LiveDesk::Token(const String& teamId) const {
    const std::lock_guard guard(lock);
    const auto found = tokens.find(teamId);
    return found == tokens.end() ? nullptr : found->second;
}

void LiveDesk::SetRoom(const String& gameId, Ptr<const Arena_GameInfo> room) {
    const std::lock_guard guard(lock);
    if (room) {
        rooms[gameId] = std::move(room);
    } else if (rooms.erase(gameId) > 0) {
        std::erase_if(invitations, [&gameId](const auto& one) { return one.second == gameId; });
    }
}
Ptr<const Arena_GameInfo> LiveDesk::Room(const String& gameId) const {
    const std::lock_guard guard(lock);
    const auto found = rooms.find(gameId);
    return found == rooms.end() ? nullptr : found->second;
}
void LiveDesk::Invite(const String& teamId, const String& gameId) {
    const std::lock_guard guard(lock);
    if (rooms.contains(gameId)) invitations.emplace(teamId, gameId);
}
List<Ptr<Arena_GameInfo>> LiveDesk::InvitationsOf(const String& teamId) const {
    const std::lock_guard guard(lock);
    List<Ptr<Arena_GameInfo>> all = Empty;
    for (const auto& [team, game] : invitations)
        if (team == teamId) all.push_back(std::make_shared<Arena_GameInfo>(*rooms.at(game)));
    return all;
}

void LiveDesk::AddTicket(const String& teamId, const String& gameId, int32_t deathCount) {
    const std::lock_guard guard(lock);
    tickets.emplace(teamId, gameId, deathCount);
}
bool LiveDesk::HasTicket(const String& teamId, const String& gameId, int32_t deathCount) const {
    const std::lock_guard guard(lock);
    return tickets.contains({teamId, gameId, deathCount});
}
bool LiveDesk::UseTicket(const String& teamId, const String& gameId, int32_t deathCount) {
    const std::lock_guard guard(lock);
    return tickets.erase({teamId, gameId, deathCount}) > 0;
}

void LiveDesk::Join(const String& teamId) {
    const std::lock_guard guard(lock);
    joined.insert(teamId);
}
bool LiveDesk::TakeJoin(const String& teamId) {
    const std::lock_guard guard(lock);
    return joined.erase(teamId) > 0;
}

/// What is there for a team, which is then gone.
template <class T>
static std::optional<T> TakeFrom(std::map<String, T>& all, const String& teamId) {
    const auto found = all.find(teamId);
    if (found == all.end()) return std::nullopt;
    std::optional<T> taken = std::move(found->second);
    all.erase(found);
    return taken;
}

void LiveDesk::SetStart(const String& teamId, const LiveStart& start) {
    const std::lock_guard guard(lock);
    starts[teamId] = start;
}
std::optional<LiveStart> LiveDesk::TakeStart(const String& teamId) {
    const std::lock_guard guard(lock);
    return TakeFrom(starts, teamId);
}

void LiveDesk::SetResult(const String& teamId, LiveResult result) {
    const std::lock_guard guard(lock);
    results[teamId] = std::move(result);
}
std::optional<LiveResult> LiveDesk::TakeResult(const String& teamId) {
    const std::lock_guard guard(lock);
    return TakeFrom(results, teamId);
}

}  // namespace game
