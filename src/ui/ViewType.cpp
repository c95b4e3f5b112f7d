#include "ui/ViewType.h"

#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ViewType, Back, NoView, Changing, NullView, PatchView, LoginView, CampView, HeroView, AdventureView, ShopView, BagView,
            GotchaPickView, FlagPvpView, WorldBossView, ForgeView, SquadView, FlagPvpSquadView, AchievementView, FriendView, CollectionView,
            WorldBossRoomView, RaidView, RaidRoomView, GuildJoinView, TeamView, FlagPvpMatchingView, NormalMissionView,
            NormalMissionEntryView, AdventMissionView, DominionView, DominionRoomView, InnView, InnInteractionView, InnInteractionEventView,
            PlazaView, RaidOfficeView, PackageShopView, DuelRoomView, CutsceneCollectionView, PortraitModelView, GuildSquareView,
            GuildMgrView, GuildSquareMgrView, EquipCollectionView, SurvivalPvpView, ManorTowerLayoutView, ManorDefenseView,
            ManorDefenseMercenarySlotView, ExpeditionView, TournamentView, TournamentSimView, TournamentMatchingView, GuildWarMainView,
            GuildWarMgrView, GuildWarOffenseView, GuildWarDefenseView, GuildWarFortressView, BattleView, ReportView, RaidFinaleView,
            MobDivisionView, EllaDefenseView, CookingRecipeView, KnifeHitView, IntroVideo1View, ChessMainView, ChessBattleView,
            ChessMgrView, ChessMatchingView, ChessShopView)

const char* NameOf(ViewType type) {
    const char* name = EnumNames(static_cast<const ViewType*>(nullptr))->NameOf(int32_t(type));
    return name ? name : "";
}

}  // namespace game
