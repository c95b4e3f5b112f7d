/*
 * Answers questions about a room by walking its entries, each with a main hero and further ones. A
 * null room goes through EntriesOf and becomes an empty list, so the searches need no check of
 * their own; entries and heroes may be null as well and are tested where they are read. The rules
 * on who may come are built on the same walk, through AnyActor. Two further groups stand apart:
 * counters kept in a protobuf record, with one row for each id, and a table that translates a game
 * category into the terms used elsewhere.
 */
#include "arena/net/ArenaExtensions.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaRule.h"
#include "arena.pb.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/Rows.h"
#include "data/StageRecords.h"
#include "data/WorldBossRecords.h"

namespace game {
namespace {

constexpr int32_t FullPower = 15;  // what preset 0 lends counts, too

// Hands out a reference, so the empty list for a null room is static and outlives the call.
const List<Ptr<Arena_GameEntryInfo>>& EntriesOf(const Arena_GameInfo* gameInfo) {
    static const List<Ptr<Arena_GameEntryInfo>> none;
    return gameInfo ? gameInfo->entries : none;
}

/// Whether some hero of the room, or of one side, is so.
template <class Is>
bool AnyActor(const Arena_GameInfo* gameInfo, int32_t teamFlag, Is is) {
    for (const auto& entry : EntriesOf(gameInfo)) {
        // A negative flag turns the test of sides off: -1 looks at every entry, while 1 skips
        // those whose flag is 0 or 2.
        if (!entry || (teamFlag >= 0 && entry->teamFlag != teamFlag)) continue;
        if (entry->actorInfo && is(*entry->actorInfo)) return true;
        // The other heroes are asked even when the entry has no main hero.
        for (const auto& actor : entry->subActorInfos)
            if (actor && is(*actor)) return true;
    }
    return false;
}
// Only AnyActor reads this as every side. GetEntries compares flags exactly and would look for
// entries whose flag is -1.
constexpr int32_t AnyTeam = -1;

// Heroes without race data all get role 0, and so count as having the same role as one another.
int32_t RoleOf(const ActorSchema& actor) {
    const RaceData* race = actor.CachedRaceData();
    return race ? race->roleType : 0;
}

/// What a category is called by the rest of the game.
struct Names {
    GameCategoryType category;
    BattleType battle;
    GameModeType mode;
    BattleContentsType contents;
    // The two agree for Dominion and Duel (2 and 2) and differ for Raid and WorldBoss (0 and 1).
    int32_t equipPreset, realEquipPreset;
};
// The columns follow the order of the fields in Names. A category needs one row, as the search
// stops at the first; without a row ToBattleType and ToModeType give None, while the functions
// that go through Need throw.
constexpr Names names[] = {
    {GameCategoryType::Dominion, BattleType::Dominion, GameModeType::Dominion, BattleContentsType::Dominion, 2, 2},
    {GameCategoryType::Raid, BattleType::Raid, GameModeType::Raid, BattleContentsType::Raid, 0, 1},
    {GameCategoryType::Duel, BattleType::PvP, GameModeType::Duel, BattleContentsType::Duel, 2, 2},
    {GameCategoryType::WorldBoss, BattleType::WorldBoss, GameModeType::WorldBoss, BattleContentsType::WorldBoss, 0, 1},
};
const Names* NamesOf(GameCategoryType category) {
    for (const Names& row : names)
        if (row.category == category) return &row;
    return nullptr;
}
// Throws instead of falling back to a default, because a preset of 0 is a real one in the table
// and would hide the missing row.
const Names& Need(GameCategoryType category) {
    if (const Names* row = NamesOf(category)) return *row;
    throw std::invalid_argument("no arena game has the category " + std::to_string(int32_t(category)));
}

}  // namespace

namespace ArenaExtensions {

// ---- entries ----

List<Ptr<ActorSchema>> GetAllActors(const Arena_GameEntryInfo& entry) {
    // Null pointers among the other heroes are passed on, so callers test each one, as
    // CalcBattlePower does.
    List<Ptr<ActorSchema>> actors = Empty;
    if (entry.actorInfo) actors.push_back(entry.actorInfo);
    actors.insert(actors.end(), entry.subActorInfos.begin(), entry.subActorInfos.end());
    return actors;
}
// The main hero decides: with him and three others it is 4, without him 0, whatever else the entry
// lists.
int32_t GetActorCount(const Arena_GameEntryInfo& entry) { return entry.actorInfo ? 1 + int32_t(entry.subActorInfos.size()) : 0; }
bool IsInEntry(const Arena_GameEntryInfo& entry, std::string_view actorId) {
    if (entry.actorInfo && entry.actorInfo->_id == actorId) return true;
    return FindRow(entry.subActorInfos, &ActorSchema::_id, actorId) != nullptr;
}
bool IsInEntry(const Arena_GameInfo* gameInfo, std::string_view actorId) {
    // The lambda holds only a view of the id, which is enough because AnyActor is done with it
    // before this returns.
    return AnyActor(gameInfo, AnyTeam, [actorId](const ActorSchema& actor) { return actor._id == actorId; });
}

// The list is a new one, but its entries are those of the room: a change to an entry shows there,
// a change to the list doesn't. It holds no null entries, on which CalcTotalBattlePower relies.
List<Ptr<Arena_GameEntryInfo>> GetEntries(const Arena_GameInfo* gameInfo, int32_t teamFlag) {
    List<Ptr<Arena_GameEntryInfo>> found = Empty;
    for (const auto& entry : EntriesOf(gameInfo))
        if (entry && entry->teamFlag == teamFlag) found.push_back(entry);
    return found;
}
List<Ptr<Arena_GameEntryInfo>> GetBotEntryList(const Arena_GameInfo* gameInfo) {
    List<Ptr<Arena_GameEntryInfo>> found = Empty;
    for (const auto& entry : EntriesOf(gameInfo))
        if (entry && entry->isBot) found.push_back(entry);
    return found;
}
// The room keeps ownership. The pointer is for use at once, not for keeping beyond a change to the
// entries.
Arena_GameEntryInfo* FindEntry(const Arena_GameInfo* gameInfo, std::string_view teamId) {
    for (const auto& entry : EntriesOf(gameInfo))
        if (entry && entry->id == teamId) return entry.get();
    return nullptr;
}
Arena_GameEntryInfo* FindEntryWithTeam(const Arena_GameInfo* gameInfo, std::string_view teamId, int32_t flag) {
    for (const auto& entry : EntriesOf(gameInfo))
        if (entry && entry->id == teamId && entry->teamFlag == flag) return entry.get();
    return nullptr;
}
// Null entries are skipped but still take up an index, so the result fits the room's own list, as
// RemoveEntry needs.
int32_t FindEntryIndex(const Arena_GameInfo* gameInfo, std::string_view teamId) {
    const auto& entries = EntriesOf(gameInfo);
    for (size_t i = 0; i < entries.size(); ++i)
        if (entries[i] && entries[i]->id == teamId) return int32_t(i);
    return INT32_MAX;
}
bool RemoveEntry(Arena_GameInfo* gameInfo, std::string_view teamId) {
    const int32_t index = FindEntryIndex(gameInfo, teamId);
    // Also the way out for a null room, whose search finds nothing; only past this line may
    // `gameInfo` be dereferenced.
    if (index == INT32_MAX) return false;
    // Later entries move up by one, so indices found before this call no longer hold.
    gameInfo->entries.erase(gameInfo->entries.begin() + index);
    return true;
}
int32_t GetAllActorCount(const Arena_GameInfo* gameInfo) {
    int32_t sum = 0;
    for (const auto& entry : EntriesOf(gameInfo))
        if (entry) sum += GetActorCount(*entry);
    return sum;
}
// Counts entries, not heroes: an entry that fields four heroes is still one member.
int32_t GetTeamMemberCount(const Arena_GameInfo* gameInfo, int32_t teamFlag) { return int32_t(GetEntries(gameInfo, teamFlag).size()); }

int32_t CalcBattlePower(const Arena_GameEntryInfo& entry) {
    int32_t sum = 0;
    // Every hero is taken with preset 0, whereas IsSelectable lets its caller choose the preset.
    for (const auto& actor : GetAllActors(entry))
        if (actor) sum += ActorSchemaUtil::CalcBattlePower(*actor, 0, FullPower);
    return sum;
}
int32_t CalcTotalBattlePower(const Arena_GameInfo* gameInfo, int32_t teamFlag) {
    int32_t sum = 0;
    for (const auto& entry : GetEntries(gameInfo, teamFlag)) sum += CalcBattlePower(*entry);
    return sum;
}

// A bot is never away. A connected player at 99 still is, and at 100 no longer.
bool IsAway(const Arena_GameEntryInfo& entry) { return !entry.isBot && (!entry.isConnecting || entry.loadingProgress < 100); }

bool IsCommandedBy(const Arena_GameInfo& gameInfo, std::string_view me, std::string_view ownerId) {
    const Arena_GameEntryInfo* owner = FindEntry(&gameInfo, ownerId);
    // Led by someone else: a bot, or a player who is neither connected nor entered. An owner
    // without an entry isn't led in this sense, which matters for the two steps below.
    const bool isLed = owner && (owner->isBot || (!owner->isConnecting && !owner->isEntered));
    if (isLed) {
        const Arena_GameEntryInfo* creator = FindEntry(&gameInfo, gameInfo.creatorId);
        // While the creator is connected he alone speaks for a led owner. This returns at once so
        // that the master doesn't answer yes as well and two clients command the same actor.
        if (creator && creator->isConnecting) return me == gameInfo.creatorId;
    }
    // Reached when the owner isn't led or no creator is connected. For a bot whose creator has
    // dropped out, the master gets yes; for an owner with no entry he gets it too; for a player
    // who is present only that player does.
    return ownerId == me || (me == gameInfo.master && (!owner || isLed));
}

// ---- which heroes may come ----

bool IsSelected(const Arena_GameInfo* gameInfo, const ActorSchema& actor) { return IsInEntry(gameInfo, actor._id); }
// Compares the race, so another player's hero of the same kind counts. IsSelected compares ids and
// finds only that very hero.
bool IsSameHeroSelected(const Arena_GameInfo* gameInfo, int32_t teamFlag, int32_t raceType) {
    return AnyActor(gameInfo, teamFlag, [raceType](const ActorSchema& actor) { return actor.race == raceType; });
}
bool IsSameRoleSelected(const Arena_GameInfo* gameInfo, int32_t teamFlag, int32_t roleType) {
    return AnyActor(gameInfo, teamFlag, [roleType](const ActorSchema& actor) { return RoleOf(actor) == roleType; });
}

bool IsSelectable(const Arena_GameInfo* gameInfo, const ActorSchema& actor, int32_t equipPresetIdx) {
    // The null test must come first, as the required power is read from the room. Power equal to
    // the requirement is enough: 1000 passes where 1000 is asked, 999 doesn't.
    if (!gameInfo || ActorSchemaUtil::CalcBattlePower(actor, equipPresetIdx, FullPower) < gameInfo->reqBattlePower) return false;
    // Both start as false, the strict case, and are filled in by the call below.
    bool allowSameHero = false, allowSameRole = false;
    ArenaRows().GetHeroAllowRule(gameInfo->type, allowSameHero, allowSameRole);
    // Same hero and same role are looked for on every side, not just on one. That this very hero
    // is already in the room rules him out even where the rule allows doubles.
    return (allowSameHero || !IsSameHeroSelected(gameInfo, AnyTeam, actor.race)) &&
           (allowSameRole || !IsSameRoleSelected(gameInfo, AnyTeam, RoleOf(actor))) && !IsSelected(gameInfo, actor);
}

bool IsBannedRace(const ArenaRule& rule, const RaceData& race) {
    const SquadConstraint* limits = rule.squadConstraint.get();
    if (!limits) return false;
    // A list names those who may come, or those who may not.
    const auto isOut = [](const List<int32_t>& list, bool excludes, int32_t type) {
        // With the list {1, 2}, excluding puts type 1 out and keeps 3; not excluding keeps 1 and
        // puts 3 out. An empty list puts nobody out in either mode.
        return !list.empty() && list.Contains(type) == excludes;
    };
    // One failed limit is enough. For the tag and the damage type, 0 means no limit, and both name
    // who may come. Damage types are compared as bits: a filter of 3 admits 2, since they share a
    // bit, and puts out 4.
    return isOut(limits->roleTypesFilter, limits->useRoleTypesFilterToExclude, race.roleType) ||
           isOut(limits->raceTypesFilter, limits->useRaceTypesFilterToExclude, race.type) ||
           (limits->raceTagFilter != 0 && !race.HasTag(limits->raceTagFilter)) ||
           (limits->damageTypeFilter != 0 && (race.damageType & limits->damageTypeFilter) == 0);
}

int32_t GetBossRaceType(const Arena_GameInfo* gameInfo) {
    if (!gameInfo) return 0;
    // A raid's boss is stored in the room itself; a world boss has to be looked up in the rule for
    // its type.
    if (GameType::IsRaid(gameInfo->type)) return gameInfo->randBoss;
    if (!GameType::IsWorldBoss(gameInfo->type)) return 0;
    const auto rule = ArenaRows().GetRule(gameInfo->type, -1, -1);
    return rule ? rule->GetBossRaceType() : 0;
}

// ---- what was counted ----

using ::Arena::Protocol::GameRecord;
using ::Arena::Protocol::PlayerRecord;

// The pointer leads into the record, so a change through it changes the record, and it ends with
// that row.
PlayerRecord* Find(GameRecord& record, const String& id) {
    for (PlayerRecord& player : *record.mutable_players())
        if (player.id() == id) return &player;
    return nullptr;
}
PlayerRecord& Create(GameRecord& record, const String& id) {
    // Looking first keeps ids unique. A second row for an id would never be found again, as Find
    // stops at the first.
    if (PlayerRecord* player = Find(record, id)) return *player;
    // Protobuf starts the new row's numbers at their defaults, so the counters need no setting
    // here.
    PlayerRecord& player = *record.add_players();
    player.set_id(id);
    return player;
}
// Copies the values, so the result stays as it was when the record counts on.
std::vector<PlayerCounts> GetCounts(const ::Arena::Protocol::GameRecord& record) {
    std::vector<PlayerCounts> counts;
    for (const auto& player : record.players()) counts.push_back({player.id(), player.kill(), player.death(), player.assist()});
    return counts;
}
// The first kill of an id that has no row yet creates the row and leaves it at 1. A null record
// means that nothing is counted.
void IncKill(GameRecord* record, const String& id) {
    if (!record) return;
    PlayerRecord& player = Create(*record, id);
    player.set_kill(player.kill() + 1);
}
// May be the first thing counted of a player, so it creates the row just as IncKill does.
void IncAssist(GameRecord* record, const String& id) {
    if (!record) return;
    PlayerRecord& player = Create(*record, id);
    player.set_assist(player.assist() + 1);
}
// Goes through Create as well, so a player who has only died still appears in GetCounts, with 0
// kills.
void IncDeath(GameRecord* record, const String& id) {
    if (!record) return;
    PlayerRecord& player = Create(*record, id);
    player.set_death(player.death() + 1);
}

// ---- what a category is called elsewhere ----

BattleType ToBattleType(GameCategoryType category) {
    const Names* row = NamesOf(category);
    return row ? row->battle : BattleType::None;
}
GameModeType ToModeType(GameCategoryType category) {
    const Names* row = NamesOf(category);
    return row ? row->mode : GameModeType::None;
}
// Throws std::invalid_argument for a category without a row, as do both preset functions.
BattleContentsType ToContentsType(GameCategoryType category) { return Need(category).contents; }
int32_t ToEquipPresetIdx(GameCategoryType category) { return Need(category).equipPreset; }
int32_t ToRealEquipPresetIdx(GameCategoryType category) { return Need(category).realEquipPreset; }

// Only bosses, fake bosses and chests keep a type of their own; every other spawn becomes an Npc.
// Hero, Guardian and Minion never come from here.
Arena::NetActorType ToNetActorType(SpawnType spawnType) {
    switch (spawnType) {
        case SpawnType::Boss:
            return Arena::NetActorType::Boss;
        case SpawnType::FakeBoss:
            return Arena::NetActorType::FakeBoss;
        case SpawnType::Chest:
            return Arena::NetActorType::Chest;
        default:
            return Arena::NetActorType::Npc;
    }
}

}  // namespace ArenaExtensions
}  // namespace game
