/*
 * Describes the state of a guild war as plain records: a guild's day with the fortresses it
 * defends and attacks, a team's entries against other guilds, and the layout a team has set up in
 * its own fortress. The day record owns its fortress entries, and each attacked fortress owns the
 * records of the attacks on it. Teams and guilds are referred to by string id, not by pointer.
 */
#pragma once

#include "core/RecordBasics.h"

namespace game {

// Stating the underlying type lets GetUnitCount take the enum by value without the header that
// lists its enumerators.
enum class GuildFortressUnitCategoryType : int32_t;
struct ActorSchema;
struct GuildWarSeasonData;
struct TeamSchema;

struct GuildWarOffenseRecordSchema {
    String teamId;
    int64_t time = 0;
    int32_t score = 0;
    static const RecordType Type;
};

struct GuildWarDefenseFortressSchema {
    int32_t type = 0;
    String teamId;
    int32_t defCount = 0;
    float totalDef = 0;
    int32_t hp = 0;
    static const RecordType Type;
};

struct GuildWarOffenseFortressSchema {
    int32_t type = 0;
    int32_t hp = 0;
    String teamId;
    String guildId;
    // IsHidden depends on this list alone, so adding the first record is what reveals the
    // fortress.
    List<Ptr<GuildWarOffenseRecordSchema>> records = Empty;
    List<String> rewarded = Empty;
    /// Nobody knows it before the first attack.
    bool IsHidden() const { return records.empty(); }

    static const RecordType Type;
};

struct GuildWarDailySchema {
    String guildId;
    int32_t season = 0;
    int32_t day = 0;
    // Ids only; the fortresses of these guilds are in offForts, each with its own guildId.
    List<String> opponents = Empty;
    List<Ptr<GuildWarDefenseFortressSchema>> defForts = Empty;
    List<Ptr<GuildWarOffenseFortressSchema>> offForts = Empty;
    /// Of all its attacks, or of those on one guild.
    int32_t GetTotalOffenseScore(const String& targetGuildId = nullptr) const;
    const GuildWarSeasonData* CachedSeasonData() const;

    static const RecordType Type;
};

struct GuildWarEntryStateGuildSchema {
    String guildId;
    int32_t battleCnt = 0;
    List<int32_t> fortressesInCombat = Empty;
    List<int32_t> fortressesTried = Empty;
    static const RecordType Type;
};

struct GuildWarEntryStateSchema {
    String teamId;
    bool refuseAssign = false;
    int64_t resetTime = 0;
    List<Ptr<GuildWarEntryStateGuildSchema>> guilds = Empty;
    /// An attack that is under way may always go on.
    bool HasRemainedBattleCount(int32_t season, std::string_view guildId, int32_t type) const;
    int32_t GetBattleCount(std::string_view guildId) const;
    bool IsTried(std::string_view guildId, int32_t type) const;
    bool IsInCombat(std::string_view guildId, int32_t type) const;

    static const RecordType Type;
};

struct GuildWarFortressUnitSchema {
    String id;
    int32_t type = 0;
    static const RecordType Type;
};

struct GuildWarFortressUnitLocationSchema {
    String id;
    float x = 0;
    float z = 0;
    float angle = 0;
    static const RecordType Type;
};

struct GuildWarFortressHeroLocationSchema {
    String id;
    float x = 0;
    float z = 0;
    static const RecordType Type;
};

struct GuildWarFortressSchema {
    String teamId;
    int32_t season = 0;
    int32_t day = 0;
    int32_t bp = 0;
    int32_t mercHireCount = 0;
    List<Ptr<GuildWarFortressUnitSchema>> units = Empty;
    List<Ptr<GuildWarFortressUnitLocationSchema>> unitLocations = Empty;
    // GuildWarBalanceData::IsAssignable compares the number of these entries with the required
    // heroes, so a hero listed twice would count twice.
    List<Ptr<GuildWarFortressHeroLocationSchema>> heroLocations = Empty;
    Ptr<TeamSchema> team;  // the owner's, from the same answer; doesn't travel
    Ptr<ActorSchema> FindActor(std::string_view id) const;
    Ptr<GuildWarFortressUnitSchema> FindUnit(std::string_view id) const;
    int32_t GetUnitCount(GuildFortressUnitCategoryType category) const;

    static const RecordType Type;
};

}  // namespace game
