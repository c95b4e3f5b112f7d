/*
 * Holds what the live server and the game server must know of each other's games: places, open
 * rooms, invitations, hired heroes and tickets. One mutex guards it all, and each method takes it
 * for itself, so none may call another while it holds it. Answers are copies or shared pointers to
 * const data, which stay valid after the lock is gone. Rooms and invitations are tied together:
 * closing a room ends the invitations to it.
 */
#include "sandbox/live/LiveDesk.h"

#include "engine/record/Record.h"

namespace game {

RECORD_IN(LiveResult, Hero, id, race, kill, death, assist, damageDealt, maxDamageDealt, damageTaken)
RECORD(LiveResult, room, state, score, playTime, isAbsent, heroes)
RECORD(LiveStart, gameId, gameType, isSolo, isHelper, time, race, might)

void LiveDesk::SetToken(const String& teamId, Ptr<const Arena_GameToken> token) {
    const std::lock_guard guard(lock);
    // A team has one place at most, and the newest replaces the one before. The token must not be
    // null, for the other methods read its gameId unasked.
    tokens[teamId] = std::move(token);
}
void LiveDesk::DropToken(const String& teamId, const String& gameId) {
    const std::lock_guard guard(lock);
    // A team that went from one game to another before the first let go of it keeps its new place.
    if (const auto found = tokens.find(teamId); found != tokens.end() && found->second->gameId == gameId) tokens.erase(found);
}
Ptr<const Arena_GameToken> LiveDesk::Token(const String& teamId) const {
    const std::lock_guard guard(lock);
    const auto found = tokens.find(teamId);
    return found == tokens.end() ? nullptr : found->second;
}
std::vector<String> LiveDesk::TeamsIn(const String& gameId) const {
    const std::lock_guard guard(lock);
    std::vector<String> teams;
    for (const auto& [teamId, token] : tokens)
        if (token->gameId == gameId) teams.push_back(teamId);
    return teams;
}

void LiveDesk::SetRoom(const String& gameId, Ptr<const Arena_GameInfo> room) {
    const std::lock_guard guard(lock);
    if (room) return void(rooms[gameId] = std::move(room));
    // The room is taken out but still held, because its creator's id is needed below. Closing it a
    // second time finds nothing and calls nobody off.
    const auto closed = rooms.extract(gameId);
    if (!closed) return;
    std::erase_if(invitations, [&](const auto& one) {
        if (one.second != gameId) return false;
        // Whoever has a place in this game has come and isn't called off. His token must therefore
        // be set before the room closes.
        const auto token = tokens.find(one.first);
        const bool hasCome = token != tokens.end() && token->second->gameId == gameId;
        if (!hasCome) calledOff.push_back({one.first, closed.mapped()->creatorId, gameId});
        return true;
    });
}
Ptr<const Arena_GameInfo> LiveDesk::Room(const String& gameId) const {
    const std::lock_guard guard(lock);
    const auto found = rooms.find(gameId);
    return found == rooms.end() ? nullptr : found->second;
}
void LiveDesk::Invite(const String& teamId, const String& gameId) {
    const std::lock_guard guard(lock);
    // No invitation without a room: InvitationsOf relies on this when it looks the room up with
    // at(). Being asked twice leaves one invitation.
    if (rooms.contains(gameId)) invitations.emplace(teamId, gameId);
}
bool LiveDesk::IsInvited(const String& teamId, const String& gameId) const {
    const std::lock_guard guard(lock);
    return invitations.contains({teamId, gameId});
}
List<Ptr<Arena_GameInfo>> LiveDesk::InvitationsOf(const String& teamId) const {
    const std::lock_guard guard(lock);
    List<Ptr<Arena_GameInfo>> all = Empty;
    // Each room is copied, so the caller may change the fields of his own without touching the
    // shared one.
    for (const auto& [team, game] : invitations)
        if (team == teamId) all.push_back(std::make_shared<Arena_GameInfo>(*rooms.at(game)));
    return all;
}

std::vector<LiveDesk::CalledOff> LiveDesk::TakeCalledOff() {
    const std::lock_guard guard(lock);
    // The list is emptied in the same step, so each of them is reported once.
    return std::exchange(calledOff, {});
}

void LiveDesk::SetHired(const String& gameId, const String& hostId, std::vector<HiredHero> heroes) {
    const std::lock_guard guard(lock);
    Company& company = hired[gameId];
    company.hostId = hostId;
    // The paid ids are left alone: a hero who was paid, left the room and came back needn't be
    // paid again.
    company.heroes = std::move(heroes);
}
std::vector<HiredHero> LiveDesk::HiredBy(const String& teamId, const String& gameId) const {
    const std::lock_guard guard(lock);
    const auto found = hired.find(gameId);
    if (found == hired.end() || found->second.hostId != teamId) return {};
    std::vector<HiredHero> heroes = found->second.heroes;
    // The flag is worked out anew from the paid ids; whatever SetHired was given in it doesn't
    // count.
    for (HiredHero& hero : heroes) hero.isPaid = found->second.paid.contains(hero.id);
    return heroes;
}
void LiveDesk::SetPaid(const String& gameId, const std::vector<HiredHero>& heroes) {
    const std::lock_guard guard(lock);
    // For a game without hired heroes the payment leaves no mark.
    if (const auto found = hired.find(gameId); found != hired.end())
        for (const HiredHero& hero : heroes) found->second.paid.insert(hero.id);
}
void LiveDesk::Forget(const String& gameId) {
    const std::lock_guard guard(lock);
    // The marks of ended sales go together with the hired heroes and who was paid.
    hired.erase(gameId);
    std::erase_if(stayDown, [&gameId](const auto& fall) { return std::get<1>(fall) == gameId; });
}

bool LiveDesk::SellsTicket(const String& teamId, const String& gameId, int32_t deathCount) const {
    const std::lock_guard guard(lock);
    const auto place = tokens.find(teamId);
    // The fall is part of the key: ending the sale for fall 2 says nothing about fall 3.
    return place != tokens.end() && place->second->gameId == gameId && !stayDown.contains({teamId, gameId, deathCount});
}
void LiveDesk::EndSale(const String& teamId, const String& gameId, int32_t deathCount) {
    const std::lock_guard guard(lock);
    stayDown.emplace(teamId, gameId, deathCount);
}
void LiveDesk::AddTicket(const String& teamId, const String& gameId, int32_t deathCount) {
    const std::lock_guard guard(lock);
    // Bought twice for the same fall, it is still one ticket.
    tickets.emplace(teamId, gameId, deathCount);
}
bool LiveDesk::HasTicket(const String& teamId, const String& gameId, int32_t deathCount) const {
    const std::lock_guard guard(lock);
    return tickets.contains({teamId, gameId, deathCount});
}
bool LiveDesk::UseTicket(const String& teamId, const String& gameId, int32_t deathCount) {
    const std::lock_guard guard(lock);
    // Looking and taking happen under one lock, so of two who ask at once only one gets true.
    // HasTicket followed by this call gives no such promise.
    return tickets.erase({teamId, gameId, deathCount}) > 0;
}

void LiveDesk::Join(const String& teamId) {
    const std::lock_guard guard(lock);
    joined.insert(teamId);
}
bool LiveDesk::TakeJoin(const String& teamId) {
    const std::lock_guard guard(lock);
    // Several joins before the question count as one.
    return joined.erase(teamId) > 0;
}

}  // namespace game
