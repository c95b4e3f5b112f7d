/*
 * Judges from a room's present state, and where needed its mode's rule, what somebody may do;
 * nothing here changes the room. Showing out and adding bots both rest on the same two checks, who
 * the host is and whether the room is still open to change, so altering either check alters both.
 * A negative maxSubActorNum in the rule switches the count of places from entries to heroes.
 */
#include "arena/net/RoomRights.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/ResultCode.h"
#include "arena/net/ArenaExtensions.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"

namespace game::RoomRights {

using Arena::ResultCode;

// States compare as numbers: everything up to and including Prepare lies before the battle.
static bool IsPreparing(const Arena_GameInfo& room) { return room.state <= int32_t(Arena::GameState::Prepare); }
/// Two who duel have come for each other; whom the league has brought together stays. A raid is always somebody's own, also alone.
static bool IsOpenToChange(const Arena_GameInfo& room) {
    const GameCategoryType category = GameType::GetCategory(room.type);
    const bool isOwn = room.isCustom || category == GameCategoryType::Raid || GameType::IsWorldBoss(room.type);
    // Being somebody's own isn't enough: a custom duel passes isOwn and is still closed by its
    // category.
    return IsPreparing(room) && isOwn && category != GameCategoryType::Duel;
}

bool IsHost(const Arena_GameInfo& room, std::string_view me) {
    return me == (GameType::IsWorldBoss(room.type) ? room.creatorId : room.master);
}
bool MayShowOut(const Arena_GameInfo& room, std::string_view me, std::string_view whom) {
    return IsHost(room, me) && IsOpenToChange(room) && whom != me && ArenaExtensions::FindEntry(&room, whom);
}
bool KeepsOut(const Arena_GameInfo& room) { return GameType::GetCategory(room.type) != GameCategoryType::Dominion; }
bool MayAddBots(const Arena_GameInfo& room, std::string_view me) { return IsHost(room, me) && IsOpenToChange(room); }
// Goes by the creator even where IsHost goes by the master.
bool MayChangeTerms(const Arena_GameInfo& room, std::string_view me) { return room.creatorId == me && IsPreparing(room); }
const Arena_GameEntryInfo* AwaitedBy(const Arena_GameInfo& room, std::string_view me) {
    if (!room.isCustom || room.creatorId != me) return nullptr;
    for (const auto& entry : room.entries)
        if (entry->id != me && !entry->isBot && !entry->isReady) return entry.get();
    return nullptr;
}

ResultCode MayJoin(const Arena_GameInfo& room, const ArenaRule& rule, const ActorSchema& hero, int32_t teamFlag,
                   std::string_view previous) {
    constexpr int32_t FullPower = 15;
    const RaceData* race = hero.CachedRaceData();
    if (!race) return ResultCode::NoActor;
    if (ActorSchemaUtil::CalcBattlePower(hero, 0, FullPower) < room.reqBattlePower) return ResultCode::LessThanRequiredBattlePower;
    for (const auto& entry : room.entries)
        for (const auto& other : ArenaExtensions::GetAllActors(*entry)) {
            // The hero to be replaced is skipped, or he would bar a successor of his own role.
            if (entry->teamFlag != teamFlag || other->_id == previous) continue;
            const RaceData* otherRace = other->CachedRaceData();
            // The very same hero is refused even where the rule lets a race come twice.
            if (other->_id == hero._id || (!rule.allowSameHero && other->race == hero.race)) return ResultCode::SameHeroSelected;
            if (!rule.allowSameRole && otherRace && otherRace->roleType == race->roleType) return ResultCode::SameRoleSelected;
        }
    return ResultCode::Ok;
}

int32_t FreePlaces(const Arena_GameInfo& room, const ArenaRule& rule) {
    int32_t free = rule.maxEntryNum;
    // With maxEntryNum 10 and a negative maxSubActorNum, entries of 3 heroes and of none leave 10
    // - 3 - 1 = 6; otherwise the same two leave 8.
    for (const auto& entry : room.entries) free -= rule.maxSubActorNum < 0 ? std::max(1, ArenaExtensions::GetActorCount(*entry)) : 1;
    return free;
}

bool HasRoomFor(const Arena_GameInfo& room, const ArenaRule& rule, const Arena_GameEntryInfo& entry) {
    if (!entry.actorInfo) return true;
    // A cap of 2 admits another while one stands there; a cap of 0 admits none.
    if (rule.maxSubActorNum >= 0) return int32_t(entry.subActorInfos.size()) < rule.maxSubActorNum;
    return IsHost(room, entry.id) && FreePlaces(room, rule) > 0;
}

}  // namespace game::RoomRights
