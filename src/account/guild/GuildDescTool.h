/*
 * Declares the helpers that put guild and guild war records into words. They are static and hold
 * no state. The records are just forward declared, which is enough for references and pointers;
 * whoever needs their fields includes the record headers.
 */
#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct GuildWarDefenseFortressSchema;
struct GuildWarOffenseFortressSchema;
struct TeamSchema;

struct GuildDescTool {
    static String BuildGuildMemberPrivilegeClassName(int32_t privilegeClass);
    // Out of range gives a marker text, not an empty one.
    static String BuildGuildMemberPositionName(int32_t position);
    static String BuildGuildSquareName(int32_t guildSquareType);
    static String BuildGuildSquareDesc(int32_t guildSquareType);
    static String BuildGuildSquarePlaceDesc(int32_t guildSquareType);
    static String BuildGuidMarkName(int32_t guildMarkType);
    static String BuildGuidMarkDesc(int32_t guildMarkType);
    static String BuildGuidOrnamentName(int32_t guildOrnamentType);
    static String BuildGuidOrnamentDesc(int32_t guildOrnamentType);
};

/// Fortresses of a guild war. The enemy's are unknown before their first attack.
struct GuildWarDescTool {
    static String BuildTypeName(const GuildWarOffenseFortressSchema& fortress);
    static String BuildTypeName(const GuildWarDefenseFortressSchema& fortress);
    // The team may be null: a general text then stands for its name.
    static String BuildFortressName(const GuildWarOffenseFortressSchema& fortress, const TeamSchema* team);
    static String BuildFortressName(const GuildWarDefenseFortressSchema& fortress, const TeamSchema* team);
    // Empty if the balance data has no such season or type.
    static String BuildIconName(int32_t season, int32_t type);
    static String BuildIconName(int32_t season, const GuildWarOffenseFortressSchema& fortress);
};

}  // namespace game
