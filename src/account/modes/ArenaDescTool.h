#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

namespace Arena {
enum class ResultCode : int32_t;
}
struct Arena_GameEntryInfo;
struct Arena_GameInfo;
struct Arena_GameToken;
struct RaidRequirementData;
struct SquadConstraint;
struct WorldBossDifficultyData;

/// The words about games that several play together: raids, world bosses, duels, dominions.
struct ArenaDescTool {
    static String GetGameName(const Arena_GameInfo& gameInfo);
    static String GetGameName(const Arena_GameToken& token);
    static String GetGameName(int32_t type, int32_t randBoss);
    static String GetCategoryName(int32_t gameType);
    static String GetWorldBossName(int32_t gameType);
    static String GetWorldBossDifficultyTypeName(int32_t difficultyType);
    static String GetWorldBossDifficultyName(int32_t worldBossType, int32_t difficulty);
    static String GetRaidRankName(int32_t rank);
    static String GetRaidRequirement(const RaidRequirementData& requirement);
    static String GetTierName(int32_t tier);
    static String BuildBotName(const Arena_GameEntryInfo& info);
    /// Who is sent home: of one company, the player's own among them, several may stand there.
    static String BuildNameWithHero(const Arena_GameEntryInfo& info);
    /// What to expect of a raid.
    static String GetRaidHashTags(int32_t type, int32_t degree, int32_t bossType, int32_t randSeed);
    /// The boss of its first step; 0: none.
    static int32_t GetBossRaceType(const WorldBossDifficultyData& difficulty);

    // ---- a ranked raid's result in one number: how hard it was, and how long it took ----
    static String GetPlayTimeFromLapTime(int32_t lapTime);
    static String GetDifficultyFromLapTime(int32_t lapTime);

    /// Adds who may come and who may not.
    static void GetSquardConstraint(const SquadConstraint* squadConstraint, List<String>& filterStrList, List<String>& bannedStrList);
    static String BuildSquadConstraintDesc(const List<String>& filterStrList, const List<String>& bannedStrList);

    /// Empty for Ok.
    static String BuildErrorMsg(Arena::ResultCode code);
};

}  // namespace game
