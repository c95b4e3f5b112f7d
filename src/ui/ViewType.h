#pragma once

#include <cstdint>
#include <string_view>

#include "core/Game.h"

namespace engine {
struct EnumType;
}

namespace game {

/// Every screen has one number; the numbers are stored and must stay. Back, NoView and Changing name no screen.
///
/// Nobody adds to this list: a new screen says its number where it is declared (Screen.h), and others name it by ViewNamed.
enum class ViewType : int32_t {
    Back = -1,
    NoView = 0,
    Changing = 1,
    NullView = 2,
    PatchView = 3,
    LoginView = 100,
    CampView = 200,
    HeroView = 201,
    AdventureView = 202,
    ShopView = 204,
    BagView = 206,
    GotchaPickView = 207,
    FlagPvpView = 209,
    WorldBossView = 210,
    ForgeView = 211,
    SquadView = 213,
    FlagPvpSquadView = 214,
    AchievementView = 217,
    FriendView = 218,
    CollectionView = 219,
    WorldBossRoomView = 220,
    RaidView = 222,
    RaidRoomView = 223,
    GuildJoinView = 224,
    TeamView = 225,
    FlagPvpMatchingView = 227,
    NormalMissionView = 228,
    NormalMissionEntryView = 229,
    AdventMissionView = 231,
    DominionView = 232,
    DominionRoomView = 233,
    InnView = 234,
    InnInteractionView = 235,
    InnInteractionEventView = 236,
    PlazaView = 237,
    RaidOfficeView = 238,
    PackageShopView = 240,
    DuelRoomView = 241,
    CutsceneCollectionView = 242,
    PortraitModelView = 243,
    GuildSquareView = 244,
    GuildMgrView = 245,
    GuildSquareMgrView = 246,
    EquipCollectionView = 247,
    SurvivalPvpView = 248,
    ManorTowerLayoutView = 250,
    ManorDefenseView = 251,
    ManorDefenseMercenarySlotView = 252,
    ExpeditionView = 253,
    TournamentView = 260,
    TournamentSimView = 261,
    TournamentMatchingView = 262,
    GuildWarMainView = 270,
    GuildWarMgrView = 271,
    GuildWarOffenseView = 272,
    GuildWarDefenseView = 273,
    GuildWarFortressView = 274,
    BattleView = 300,
    ReportView = 301,
    RaidFinaleView = 302,
    MobDivisionView = 600,
    EllaDefenseView = 601,
    CookingRecipeView = 602,
    KnifeHitView = 603,
    IntroVideo1View = 700,
    ChessMainView = 800,
    ChessBattleView = 801,
    ChessMgrView = 802,
    ChessMatchingView = 803,
    ChessShopView = 804,
};
const EnumType* EnumNames(const ViewType*);
const char* NameOf(ViewType type);
/// By its class: ViewNamed("LanternLogView"). Throws std::logic_error when there is no such screen.
ViewType ViewNamed(std::string_view name);
/// While the program starts, for a screen that isn't in the list above. Throws std::logic_error when another one has the number or name.
void AddViewType(int32_t number, const char* name);

}  // namespace game
