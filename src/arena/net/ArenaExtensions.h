#pragma once

#include <vector>

#include <string_view>

#include "data/ArenaGameRecords.h"
#include "data/GameType.h"

namespace Arena::Protocol {
class GameRecord;
class PlayerRecord;
}  // namespace Arena::Protocol

namespace game {

enum class BattleContentsType : int32_t;
enum class BattleType : int32_t;
enum class GameModeType : int32_t;
enum class SpawnType : int32_t;
struct ArenaRule;
struct RaceData;

namespace Arena {

enum class GameState : int32_t { None, Prepare, Ready, Start, Play, Destroy };
/// How a game's end is told, client only: its boss is dead, or it is over.
enum class ExGameState : int32_t { None, WaitForEnd, End };
enum class GameResultState : int32_t { Defeat, Victory, Draw };
enum class NetActorType : int32_t { Hero, Npc, Boss, FakeBoss, Guardian, Minion, Chest };

}  // namespace Arena

/// Questions about a room on a live server and about who is in it. A room may be absent: then nobody is there.
namespace ArenaExtensions {

// ---- entries ----

/// The main hero, then the others.
List<Ptr<ActorSchema>> GetAllActors(const Arena_GameEntryInfo& entry);
/// None without a main hero.
int32_t GetActorCount(const Arena_GameEntryInfo& entry);
bool IsInEntry(const Arena_GameEntryInfo& entry, std::string_view actorId);
bool IsInEntry(const Arena_GameInfo* gameInfo, std::string_view actorId);

List<Ptr<Arena_GameEntryInfo>> GetEntries(const Arena_GameInfo* gameInfo, int32_t teamFlag);
List<Ptr<Arena_GameEntryInfo>> GetBotEntryList(const Arena_GameInfo* gameInfo);
Arena_GameEntryInfo* FindEntry(const Arena_GameInfo* gameInfo, std::string_view teamId);
Arena_GameEntryInfo* FindEntryWithTeam(const Arena_GameInfo* gameInfo, std::string_view teamId, int32_t flag);
/// INT32_MAX when there is none: who isn't listed stands last.
int32_t FindEntryIndex(const Arena_GameInfo* gameInfo, std::string_view teamId);
bool RemoveEntry(Arena_GameInfo* gameInfo, std::string_view teamId);
int32_t GetAllActorCount(const Arena_GameInfo* gameInfo);
int32_t GetTeamMemberCount(const Arena_GameInfo* gameInfo, int32_t teamFlag);

/// By the full power of every hero that an entry fields.
int32_t CalcBattlePower(const Arena_GameEntryInfo& entry);
int32_t CalcTotalBattlePower(const Arena_GameInfo* gameInfo, int32_t teamFlag);

/// In a battle: whoever has left it, isn't heard, or has yet to load his way back.
bool IsAway(const Arena_GameEntryInfo& entry);

/// Whether `me` speaks for the actors of `ownerId`: each for its own; for monsters (nobody's: empty, or the nil id), bots and those who
/// are away the room's creator or, without him, its master. Clients and servers ask the same question.
bool IsCommandedBy(const Arena_GameInfo& gameInfo, std::string_view me, std::string_view ownerId);

// ---- which heroes may come ----

bool IsSelected(const Arena_GameInfo* gameInfo, const ActorSchema& actor);
bool IsSameHeroSelected(const Arena_GameInfo* gameInfo, int32_t teamFlag, int32_t raceType);
bool IsSameRoleSelected(const Arena_GameInfo* gameInfo, int32_t teamFlag, int32_t roleType);
/// `equipPresetIdx`: what he would wear there. The room asks for power in that, and the list of heroes shows it.
bool IsSelectable(const Arena_GameInfo* gameInfo, const ActorSchema& actor, int32_t equipPresetIdx);
bool IsBannedRace(const ArenaRule& rule, const RaceData& race);
/// 0 where no boss is fought.
int32_t GetBossRaceType(const Arena_GameInfo* gameInfo);

// ---- of the player who is signed in ----

/// 0 when he isn't in the room.
int32_t GetMyTeamFlag(const Arena_GameInfo* gameInfo);
int32_t GetOpponentTeamFlag(const Arena_GameInfo* gameInfo);
bool CanInvite(const Arena_GameInfo* gameInfo);
/// What he pays for other players' heroes.
int32_t GetTotalUserBotGoldCost(const Arena_GameInfo* gameInfo);

// ---- what was counted ----

/// Null when the record has none of him.
::Arena::Protocol::PlayerRecord* Find(::Arena::Protocol::GameRecord& record, const String& id);
::Arena::Protocol::PlayerRecord& Create(::Arena::Protocol::GameRecord& record, const String& id);
/// What has been counted of each company.
struct PlayerCounts {
    String teamId;
    int32_t kill = 0, death = 0, assist = 0;
};
std::vector<PlayerCounts> GetCounts(const ::Arena::Protocol::GameRecord& record);
void IncKill(::Arena::Protocol::GameRecord* record, const String& id);
void IncAssist(::Arena::Protocol::GameRecord* record, const String& id);
void IncDeath(::Arena::Protocol::GameRecord* record, const String& id);

// ---- what a category is called elsewhere ----

BattleType ToBattleType(GameCategoryType category);
GameModeType ToModeType(GameCategoryType category);
BattleContentsType ToContentsType(GameCategoryType category);
/// The equipment with which heroes are judged, and that in which they fight.
int32_t ToEquipPresetIdx(GameCategoryType category);
int32_t ToRealEquipPresetIdx(GameCategoryType category);
Arena::NetActorType ToNetActorType(SpawnType spawnType);

}  // namespace ArenaExtensions
}  // namespace game
