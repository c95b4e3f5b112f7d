#pragma once

#include <cstdint>

namespace game {

/// How a scene with actors is played; `Custom` and `None` only choose a layout.
enum class GameModeType : int32_t {
    Custom = -2,
    None,
    Normal,
    Escort,
    Conquest,
    Defense,
    Solo,
    Survival,
    Reflect,
    FlagPvpNormal = 100,
    FlagPvpGrand,
    Explorer = 200,
    ExplorerBossOnly,
    ManorDefense = 220,
    ManorDefenseTowerLayout,
    SurvivalPvp = 230,
    GuildWarOffense = 240,
    GuildFortressLayout,
    AdventureField = 400,
    Plaza = 410,
    GuildSquare = 420,
    Infinity = 500,
    Dominion = 1000,
    Duel,
    Raid,
    WorldBoss,
    ArenaModeEnd = 2000,
    Cutscene,
    IntroTutorial = 3000,
    BattleTest = 9998,
    ActionEditor
};

/// Against whom one fights.
enum class BattleType : int32_t { None = -1, Normal, PvP, Raid, Infinity, WorldBoss, Dominion, ManorDefense };

}  // namespace game
