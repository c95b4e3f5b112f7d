/*
 * Keeps the table of screen names and numbers, and translates between the two. It starts with the
 * screens of the enumeration and grows by AddViewType, which has to run before a new screen is
 * looked up by name. Both lists behind it are built at their first use, so registration works even
 * while other static objects are still being set up.
 */
#include "ui/ViewType.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/record/Record.h"

namespace game {
namespace {

std::vector<EnumType::Name>& Names() {
    using Enumeration = ViewType;
    // A value that is added to the enumeration has to be added here as well, or ViewNamed won't
    // find it.
    static std::vector<EnumType::Name> names = {ENGINE_FOR_EACH(
        RECORD_ENUM_NAME, Back, NoView, Changing, NullView, PatchView, LoginView, CampView, HeroView, AdventureView, ShopView, BagView,
        GotchaPickView, FlagPvpView, WorldBossView, ForgeView, SquadView, FlagPvpSquadView, AchievementView, FriendView, CollectionView,
        WorldBossRoomView, RaidView, RaidRoomView, GuildJoinView, TeamView, FlagPvpMatchingView, NormalMissionView, NormalMissionEntryView,
        AdventMissionView, DominionView, DominionRoomView, InnView, InnInteractionView, InnInteractionEventView, PlazaView, RaidOfficeView,
        PackageShopView, DuelRoomView, CutsceneCollectionView, PortraitModelView, GuildSquareView, GuildMgrView, GuildSquareMgrView,
        EquipCollectionView, SurvivalPvpView, ManorTowerLayoutView, ManorDefenseView, ManorDefenseMercenarySlotView, ExpeditionView,
        TournamentView, TournamentSimView, TournamentMatchingView, GuildWarMainView, GuildWarMgrView, GuildWarOffenseView,
        GuildWarDefenseView, GuildWarFortressView, BattleView, ReportView, RaidFinaleView, MobDivisionView, EllaDefenseView,
        CookingRecipeView, KnifeHitView, IntroVideo1View, ChessMainView, ChessBattleView, ChessMgrView, ChessMatchingView, ChessShopView)};
    return names;
}

EnumType& Known() {
    static EnumType known{"ViewType", Names()};
    return known;
}

}  // namespace

const EnumType* EnumNames(const ViewType*) { return &Known(); }

const char* NameOf(ViewType type) {
    const char* name = Known().NameOf(int32_t(type));
    // Callers get an empty string rather than null, so that they can build a std::string from it.
    return name ? name : "";
}

ViewType ViewNamed(std::string_view name) {
    for (const EnumType::Name& known : Known().names)
        if (name == known.name) return ViewType(known.value);
    throw std::logic_error("there is no screen " + std::string(name) + ": a new one says its .number where it is declared");
}

void AddViewType(int32_t number, const char* name) {
    // Number and name must both be new: 300 is refused for any name, because BattleView has it,
    // and "BattleView" is refused for any number. The check comes before the change, so a refused
    // screen leaves the table as it was.
    for (const EnumType::Name& known : Known().names)
        if (known.value == number || std::string_view(known.name) == name)
            throw std::logic_error(std::string(name) + " can't have the number " + std::to_string(number) + ": " + known.name + " has " +
                                   std::to_string(known.value));
    // The list grows first and is then assigned to the record that lookups read; without the
    // second step the new screen would not be found.
    Names().push_back({name, number});
    Known().names = Names();
}

}  // namespace game
