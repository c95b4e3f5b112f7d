#pragma once

#include "core/Game.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/List.h"

namespace engine {
class GameObject;
}

namespace game {

struct BackgroundSoundTableBase {
    /// What music and ambience are chosen by: a screen, a battle, an area, a result. The numbers stand in tables.
    enum class CategoryType : int32_t {
        None = 0,
        // clang-format off
        AdventureBattle_1 = 1, AdventureBattle_2, AdventureBattle_3, AdventureBattle_4, AdventureBattle_5, AdventureBattle_6, AdventureBattle_7,
        AdventureBattle_8, AdventureBattle_9, AdventureBattle_10, AdventureBattle_11, AdventureBattle_12, AdventureBattle_13, AdventureBattle_14,
        AdventureBattle_15, AdventureBattle_16, AdventureBattle_17, AdventureBattle_18, AdventureBattle_19, AdventureBattle_20, AdventureBattle_21,
        AdventureSubBattle_3 = 30, AdventureSubBattle_4, AdventureSubBattle_7, AdventureSubBattle_8, AdventureSubBattle_6, AdventureSubBattle_2,
        Pvp = 100, Arena, OldArena, Raid, IntroTutorial, Infinity, AdventMission, NormalMission, Awakening, Dominion, Raid_Dungeon, ManorDefense,
        WorldBoss_Phase1, WorldBoss_Phase2, WorldBoss_Phase3, SurvivalPvp_Phase1, SurvivalPvp_Phase2, GuildWarOffense,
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
        AdventureBattle_11_111010 = 650, AdventureBattle_11_111020, AdventureBattle_10_Variation1, HeroTheme_Base = 700, Default = 9999,
        // clang-format on
    };
};

/// Which music belongs to a category. Sub type -1 is any.
class IMusicTable {
public:
    using CategoryType = BackgroundSoundTableBase::CategoryType;
    virtual ~IMusicTable() = default;
    /// The clip to play next in the category, after `current` (which may be null). Null: none.
    virtual Ptr<AudioClip> GetSound(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) = 0;
    virtual float GetVolume(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) = 0;
    virtual bool IsLoopSound(CategoryType type, int32_t subType) = 0;  // another clip follows when one ends
    virtual bool IsNonMusic(CategoryType type, int32_t subType) = 0;
    virtual bool LoopsCurOne(CategoryType, int32_t) { return false; }  // the clip that follows is the same again
};

/// Which ambience belongs to a category: one without a place, and objects with sounds at places.
class IAmbienceTable {
public:
    using CategoryType = BackgroundSoundTableBase::CategoryType;
    virtual ~IAmbienceTable() = default;
    virtual Ptr<AudioClip> GetSound(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) = 0;
    virtual float GetVolume(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) = 0;
    virtual bool IsLoopSound(CategoryType type, int32_t subType) = 0;
    virtual List<GameObject*> Get3DAmbience(CategoryType type) = 0;  // new ones, which are the caller's
};

/// The tables that the background sound is chosen from. Until somebody brings them in they are empty, and what plays goes on.
struct BackgroundSoundTables {
    static IMusicTable& Music();
    static IAmbienceTable& Ambience();
    static inline Ptr<IMusicTable> music;
    static inline Ptr<IAmbienceTable> ambience;
};

}  // namespace game
