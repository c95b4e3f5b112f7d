/*
 * Numbers the situations that sound is chosen for, in bands that each open with an explicit value
 * and count up from there. Because tables store the numbers, a new name belongs at the end of its
 * band, where it moves no other.
 */
#pragma once

#include <cstdint>

namespace game {

/// What music and ambience are chosen by: a screen, a battle, an area, a result. The numbers stand in tables.
enum class SoundCategory : int32_t {
    None = 0,
    // clang-format off
    AdventureBattle_1 = 1, AdventureBattle_2, AdventureBattle_3, AdventureBattle_4, AdventureBattle_5, AdventureBattle_6, AdventureBattle_7,
    // Up to AdventureBattle_21 the number equals the suffix. The Adventure_ names further down run
    // in parallel from 400, so Adventure_8 is 407.
    AdventureBattle_8, AdventureBattle_9, AdventureBattle_10, AdventureBattle_11, AdventureBattle_12, AdventureBattle_13, AdventureBattle_14,
    AdventureBattle_15, AdventureBattle_16, AdventureBattle_17, AdventureBattle_18, AdventureBattle_19, AdventureBattle_20, AdventureBattle_21,
    // The suffix doesn't follow the number here: _3 is 30, _7 is 32 and _2 is 35. The
    // AdventureSub_ names keep the same order from 450, exactly 420 higher. Sorting either list by
    // suffix would break this.
    AdventureSubBattle_3 = 30, AdventureSubBattle_4, AdventureSubBattle_7, AdventureSubBattle_8, AdventureSubBattle_6, AdventureSubBattle_2,
    Pvp = 100, Arena, OldArena, Raid, IntroTutorial, Infinity, AdventMission, NormalMission, Awakening, Dominion, Raid_Dungeon, ManorDefense,
    WorldBoss_Phase1, WorldBoss_Phase2, WorldBoss_Phase3, SurvivalPvp_Phase1, SurvivalPvp_Phase2, GuildWarOffense,
    // Deprecated and the NotUsed names hold their places: with Deprecated as 203, ShopView stays
    // 204. Removing one would shift the rest of the band.
    CampView = 200, WorldBossView, LoginView, Deprecated, ShopView, NotUsed, CollectionView, AdventMissionView, ExplorerView, DominionView,
    DominionRoomViewContextPrepare, DominionRoomViewContextEnter, RaidView, RaidRoomViewContextPrepare, RaidRoomViewContextEnter, InnView, HeroView,
    PlazaView, NotUsed7, FlagPvpView, GuildSquareView, DuelRoomView, ManorDefenseView, NotUsed2, NotUsed3, LoginViewSeason2, NotUsed4,
    NotUsed5, ForgeViewSmith, ForgeViewAstrologer, SurvivalPvpView, LoginViewSeason3, GuildWarFortressView, GuildWarMainView, GuildWarMgrView,
    ForgeViewRozo, ChessMainView, ChessMatchingView, ChessBattleView, ChessShopView,
    SurviveAlone = 300, SpawnBoss, BattleLose, BattleWinType1, BattleWinType2, BattleWinType3, BattleLoseOfFlagPvp, BattleWinDominion,
    BattleLoseDominion, ReportViewSurvivalPvp, ChessBattleWin, ChessBattleLose,
    Adventure_1 = 400, Adventure_2, Adventure_3, Adventure_4, Adventure_5, Adventure_6, Adventure_7, Adventure_8, Adventure_9, Adventure_10,
    Adventure_11, Adventure_12, Adventure_13, Adventure_14, Adventure_15, Adventure_16, Adventure_17, Adventure_18, Adventure_19, Adventure_20,
    Adventure_21,
    AdventureSub_3 = 450, AdventureSub_4, AdventureSub_7, AdventureSub_8, AdventureSub_6, AdventureSub_2,
    MiniGame_MobDivision = 500, StoryStageBoss = 550, Advent_Event008 = 600, Advent_Event009, Advent_Event010,
    // These are numbered from 650, apart from the battles they are named after, so
    // AdventureBattle_10_Variation1 is 652.
    AdventureBattle_11_111010 = 650, AdventureBattle_11_111020, AdventureBattle_10_Variation1, HeroTheme_Base = 700, Default = 9999,
    // clang-format on
};

}  // namespace game
