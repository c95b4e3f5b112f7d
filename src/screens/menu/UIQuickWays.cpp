/*
 * Decides whether a named way leads anywhere now, gives the reason when it doesn't, and takes the
 * player there. The Goals table ties a method's name to a screen or a test, and to the content
 * that unlocks it; WhyClosed, IsAwaited and LeadsSomewhere read it. The Click methods push a view
 * with its startup param or call a function of Ways, mostly without looking at locks, since
 * UIQuickWay asks WhyClosed beforehand. Table and methods are joined only by the name as text, so
 * renaming a Click method means changing its row too.
 */
#include "screens/menu/UIQuickWays.h"

#include <algorithm>
#include <utility>

#include "account/guild/GuildWarHours.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/EventRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/record/Type.h"
#include "screens/inn/InnView.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "screens/progress/AchievementViewParam.h"
#include "screens/startup/UIAccessTermsPopup.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

// The class has no fields, so it makes no difference which instance a button is bound to.
MEMBERS(UIQuickWays)
METHODS(UIQuickWays, ClickAdventure, ClickCamp, ClickGuild, ClickRaidLobby, ClickGrowth, ClickEquip, ClickBag, ClickSmith, ClickEquipForge,
        ClickRuneForge, ClickElStoneForge, ClickPetForge, ClickCollection, ClickEquipCollection, ClickRuneCollection,
        ClickElStoneCollection, ClickPetCollection, ClickAchievement, ClickAttendance, ClickUnifiedEventReward, ClickAdmobShopPopup,
        ClickFriend, ClickTeam, ClickExpedition, ClickNormalMission, ClickAdventMission, ClickEventMission, ClickManorDefense,
        ClickFlagPvpNormal, ClickFlagPvpGrand, ClickSurvivalPvp, ClickTournament, ClickWorldBoss, ClickRaidOffice, ClickRaid,
        ClickChessMain, ClickChessMgr, ClickChessShop, ClickGotcha, ClickPetShop, ClickShop, ClickMarket, ClickWanderer, ClickPackage,
        ClickSpecialShop, ClickCommercialLaw, ClickActorScout, ClickSpecialQuest, ClickStoryQuest, ClickAlchemyAndCook, ClickCook,
        ClickGuildMgr, ClickGuildSquareMgr, ClickGuildRanking, ClickGuildRankReward, ClickGuildMemberWeeklyAchievement,
        ClickGuildAchievement, ClickGuildWar, ClickGuildWarMgr, ClickGuildWarFortress)

namespace {

void Push(ViewType view, Ptr<ViewParam> param = nullptr) { ViewLoader::Instance().Push(view, std::move(param)); }

// Mode and tab reach the view just as the caller gives them, and nothing here derives one from the
// other: ClickElStoneForge passes "ElStoneMix" with 7, ClickRuneForge "RuneCraft" with 3. Whoever
// changes one of a pair has to look at the other.
void PushForge(const char* mode, int32_t tab) {
    const auto param = std::make_shared<ForgeViewParam>();
    param->startupMode = mode;
    param->startupTabMenuType = tab;
    Push(ViewType::ForgeView, param);
}
void PushInn(const char* mode) {
    const auto param = std::make_shared<InnViewParam>();
    param->startupMode = mode;
    Push(ViewType::InnView, param);
}
void PushBook(EquipCollectionViewParam::MainViewType which) {
    const auto param = std::make_shared<EquipCollectionViewParam>();
    param->mainViewType = which;
    Push(ViewType::EquipCollectionView, param);
}
// Cards, pets and the wanderer's goods all live in one ShopView, and only the mode tells it where
// to begin.
void PushShop(const char* mode) {
    const auto param = std::make_shared<ShopViewParam>();
    param->startupMode = mode;
    Push(ViewType::ShopView, param);
}
// Advent and event missions share one view, so the set has to be named here; the view's type alone
// doesn't tell them apart.
void PushMissions(MissionSetType set) {
    const auto param = std::make_shared<AdventMissionViewParam>();
    param->selectedMissionSetType = set;
    param->beginsWithWhatSuits = true;
    Push(ViewType::AdventMissionView, param);
}

void PushLeague(FlagPvpType type) {
    const auto param = std::make_shared<FlagPvpViewParam>();
    param->type = type;
    Push(ViewType::FlagPvpView, param);
}

// The way is a template argument, which makes each IsSet<...> a plain function without captures:
// that is what the isThere pointer of a constexpr row can hold. A way named here needs static
// storage. IsOpen is asked at each call, so a way that opens later is noticed.
template <auto& way>
bool IsSet() {
    return way.IsOpen();
}

// The season is only looked up once the unified event's way is open; both must hold.
bool IsInSeason() { return IsSet<Ways::unifiedEvent>() && SeasonPassUtil::FindSeasonOf(Team(), Now()); }

/// The house war counts its results after midnight, and closes early before the next one.
bool IsWarOpen() { return GuildWarHours::At(Now()).IsOpen(); }
/// Nobody can prepare for a tomorrow that a season no longer has.
bool HasWarTomorrow() {
    // The clock is read once for both questions, so midnight can't fall between them.
    const GuildWarHours hours = GuildWarHours::At(Now());
    return hours.IsOpen() && !hours.IsLastDay();
}
// Asked only after a test has failed. If the war is open even so, it was HasWarTomorrow that
// failed, on the season's last day, and the text is the Closing one. If the war is shut, either
// test fails and the text is the Preparing one.
String WhyNoWar() { return Localizer::LT(IsWarOpen() ? "Error_GuildWar_Closing" : "Error_GuildWar_Preparing"); }

/// Barro comes and goes: his cart is no door that a level opens.
String WhyNoCart() { return UILocationUtil::GetLocationContext({.type = UILocationType::Shop, .id = int32_t(ShopType::Wanderer)}).whyNot; }

/// Where each method leads: to a screen, or to what another feature opens. Those that aren't listed always lead somewhere.
struct Goal {
    // Compared as exact text. WhyClosed stops at the first match, so a second row for the same
    // method would never be read there.
    std::string_view method;
    // Read only while isThere is null; rows with a test of their own pass {} here.
    ViewType view = ViewType::NoView;
    // What has to be unlocked, which is a separate matter from whether the way exists. Rows may
    // share one: ClickRaidLobby, ClickRaidOffice and ClickRaid all name Raid.
    UnlockId content = UnlockId::None;
    // Takes the place of the loader's CanShow when it is set. It is called anew for each question,
    // so its answer may change while the game runs.
    bool (*isThere)() = nullptr;
    // Used only once the content is unlocked; until then the lock is the reason given.
    String (*whyNot)() = nullptr;  // not there
};
// There is a row for each method and not for each screen, because one screen can stand behind
// several locks: ClickGrowth and ClickEquip both lead to HeroView, but only ClickEquip waits for
// Equip. A new row also changes what IsAwaited and LeadsSomewhere answer for its content.
constexpr Goal Goals[] = {
    {"ClickAdventure", ViewType::AdventureView},
    {"ClickGuild", {}, UnlockId::Guild, IsSet<Ways::guild>},
    {"ClickRaidLobby", {}, UnlockId::Raid, IsSet<Ways::plaza>},
    {"ClickGrowth", ViewType::HeroView},
    {"ClickEquip", ViewType::HeroView, UnlockId::Equip},
    {"ClickBag", ViewType::BagView},
    {"ClickSmith", ViewType::ForgeView, UnlockId::EquipEnchant},
    {"ClickEquipForge", ViewType::ForgeView, UnlockId::EquipCraft},
    {"ClickRuneForge", ViewType::ForgeView, UnlockId::Rune},
    {"ClickElStoneForge", ViewType::ForgeView, UnlockId::ElStone},
    {"ClickPetForge", ViewType::ForgeView, UnlockId::Pet},
    {"ClickCollection", ViewType::CollectionView},
    {"ClickEquipCollection", ViewType::EquipCollectionView, UnlockId::Equip},
    {"ClickRuneCollection", ViewType::EquipCollectionView, UnlockId::Rune},
    {"ClickElStoneCollection", ViewType::EquipCollectionView, UnlockId::ElStone},
    {"ClickPetCollection", ViewType::EquipCollectionView, UnlockId::Pet},
    {"ClickAchievement", ViewType::AchievementView, UnlockId::Achievement},
    {"ClickAttendance", {}, UnlockId::DailyReward, IsSet<Ways::dailyReward>},
    {"ClickUnifiedEventReward", {}, {}, IsSet<Ways::unifiedEvents>},
    {"ClickAdmobShopPopup", {}, {}, IsSet<Ways::adverts>},
    {"ClickFriend", ViewType::FriendView},
    {"ClickTeam", ViewType::TeamView},
    {"ClickExpedition", ViewType::ExpeditionView, UnlockId::Expedition},
    {"ClickNormalMission", ViewType::NormalMissionView, UnlockId::Mission},
    {"ClickAdventMission", ViewType::AdventMissionView, UnlockId::AdventMission},
    {"ClickEventMission", ViewType::AdventMissionView},
    {"ClickManorDefense", ViewType::ManorDefenseView, UnlockId::ManorDefense},
    {"ClickFlagPvpNormal", ViewType::FlagPvpView, UnlockId::FlagPvpNormal},
    {"ClickFlagPvpGrand", ViewType::FlagPvpView, UnlockId::FlagPvpGrand},
    {"ClickSurvivalPvp", ViewType::SurvivalPvpView, UnlockId::SurvivalPvp},
    {"ClickTournament", ViewType::TournamentView, UnlockId::FlagPvpNormal},
    {"ClickWorldBoss", {}, UnlockId::WorldBoss, IsSet<Ways::worldBoss>},
    {"ClickRaidOffice", {}, UnlockId::Raid, IsSet<Ways::raidOffice>},
    {"ClickRaid", {}, UnlockId::Raid, IsSet<Ways::raid>},
    {"ClickChessMain", ViewType::ChessMainView, UnlockId::Chess},
    {"ClickChessMgr", ViewType::ChessMgrView, UnlockId::Chess},
    {"ClickChessShop", ViewType::ChessShopView, UnlockId::Chess},
    {"ClickGotcha", ViewType::ShopView, UnlockId::GotchaShop},
    {"ClickPetShop", ViewType::ShopView, UnlockId::GotchaShop},
    {"ClickShop", ViewType::ShopView},
    {"ClickMarket", ViewType::ShopView},
    {"ClickWanderer", {}, {}, [] { return WhyNoCart().empty(); }, WhyNoCart},
    {"ClickPackage", ViewType::PackageShopView},
    {"ClickSpecialShop", {}, {}, IsSet<Ways::specialShop>},
    {"ClickActorScout", {}, UnlockId::Inn, [] { return InnView::HasContext("Interaction"); }},
    {"ClickSpecialQuest", {}, UnlockId::SpecialQuest, [] { return InnView::HasContext("SpecialQuest"); }},
    {"ClickStoryQuest", {}, UnlockId::SpecialQuest, [] { return InnView::HasContext("StoryQuest"); }},
    {"ClickAlchemyAndCook", {}, UnlockId::Alchemy, [] { return InnView::HasContext("Alchemy"); }},
    {"ClickCook", {}, UnlockId::Meal, [] { return InnView::HasContext("Cook"); }},
    {"ClickGuildMgr", {}, {}, IsSet<Ways::guildMgr>},
    {"ClickGuildSquareMgr", {}, {}, IsSet<Ways::guildSquareMgr>},
    {"ClickGuildRanking", {}, {}, IsSet<Ways::guildRanking>},
    {"ClickGuildRankReward", {}, {}, IsSet<Ways::guildRankReward>},
    {"ClickGuildMemberWeeklyAchievement", {}, {}, IsSet<Ways::guildMemberWeeklyAchievement>},
    {"ClickGuildAchievement", {}, {}, IsSet<Ways::guildAchievement>},
    {"ClickGuildWar", {}, UnlockId::Guild, IsWarOpen, WhyNoWar},
    {"ClickGuildWarMgr", {}, UnlockId::Guild, HasWarTomorrow, WhyNoWar},
    {"ClickGuildWarFortress", {}, UnlockId::Guild, HasWarTomorrow, WhyNoWar},
    // The purses'.
    {"OnBuyEnergy", {}, {}, IsSet<Ways::specialShop>},
    {"OnBuyGold", {}, {}, IsSet<Ways::specialShop>},
    {"OnBuyCrystal", {}, {}, IsSet<Ways::specialShop>},
    // The menu's own.
    {"ClickMail", {}, {}, IsSet<Ways::mailBox>},
    {"ClickSeasonPass", {}, {}, IsInSeason, Ways::WhyNoSeasonPass},
    {"ClickGuildInfo", {}, {}, IsSet<Ways::guildInfo>},
    {"ClickGuildShop", {}, {}, IsSet<Ways::guildShop>},
    {"ClickGuildMail", {}, {}, IsSet<Ways::guildMail>},
};

// Says nothing about locks: a way can be there while its content is still locked, and the callers
// that care ask for that separately.
bool IsThere(const Goal& goal) { return goal.isThere ? goal.isThere() : ViewLoader::Instance().CanShow(goal.view); }

}  // namespace

// Takes a method's name or a screen's. The table is searched first; only a name without a row is
// tried as a ViewType, which lets a layout name a screen directly.
String UIQuickWays::WhyClosed(std::string_view way) {
    for (const Goal& goal : Goals) {
        if (goal.method != way) continue;
        const bool isUnlocked = UnlockDescTool::IsUnlocked(int32_t(goal.content));
        // A row's own reason is given only if the content is unlocked and the way isn't there.
        // With Guild unlocked and the war shut, ClickGuildWar answers with WhyNoWar; with Guild
        // still locked, Ways::WhyClosed gets both facts and the answer is left to it. It is asked
        // as well when the way is there, since the lock alone may close it.
        return goal.whyNot && isUnlocked && !IsThere(goal) ? goal.whyNot() : Ways::WhyClosed(IsThere(goal), goal.content);
    }
    // A screen named directly has no content to wait for, so CanShow alone decides.
    if (int32_t view = 0; EnumTypeOf<ViewType>()->Parse(way, view))
        return Ways::WhyClosed(ViewLoader::Instance().CanShow(ViewType(view)), UnlockId::None);
    // A name that is neither a row nor a screen counts as open. ClickCommercialLaw, for one, has
    // no row, so a misspelt name would look open as well.
    return nullptr;
}

// Needs a row that leads somewhere at this moment. For content without any row it says false,
// where LeadsSomewhere says true, so the two can't stand in for each other.
bool UIQuickWays::IsAwaited(UnlockId content) {
    return std::ranges::any_of(Goals, [=](const Goal& goal) { return goal.content == content && IsThere(goal); });
}

// Begins with all that the rise in level unlocks and strikes out what the player couldn't find. An
// id stays if any one of three things holds: it may have a popup, a row that is there waits for
// it, or it is Dominion, which the table doesn't list. As IsThere is asked now, the same rise can
// give another list at another time.
List<int32_t> UIQuickWays::DoorsOpenedBetween(int32_t level, int32_t newLevel) {
    List<int32_t> doors = UnlockManager::GetNewUnlocksByTeamLevel(level, newLevel);
    std::erase_if(doors, [](int32_t id) {
        const bool isInTheYard = UnlockId(id) == UnlockId::Dominion;  // not in the menu
        return !UnlockIdUtil::CanPushToPopup(id) && !IsAwaited(UnlockId(id)) && !isInTheYard;
    });
    return doors;
}

// One row that is there is enough: Raid leads somewhere as soon as the plaza, the raid office or
// the raid itself is open. False needs at least one row and all of them shut. Content without a
// row gives true, as nothing in the table speaks against it.
bool UIQuickWays::LeadsSomewhere(UnlockId content) {
    bool isListed = false;
    for (const Goal& goal : Goals) {
        if (goal.content != content) continue;
        if (IsThere(goal)) return true;
        // Reached only after a row has failed, so at the end it means that the content is listed
        // and none of its rows is there.
        isListed = true;
    }
    return !isListed;
}

// ---- base screens ----

String UIQuickWays::WhyStay(std::string_view way) {
    // Kept apart from Goals, whose rows for ClickGuild and ClickRaidLobby hold a test and no view
    // to compare with.
    constexpr std::pair<std::string_view, ViewType> bases[] = {{"ClickAdventure", ViewType::AdventureView},
                                                               {"ClickCamp", ViewType::CampView},
                                                               {"ClickGuild", ViewType::GuildSquareView},
                                                               {"ClickRaidLobby", ViewType::PlazaView}};
    // Name and current screen have to match as a pair: ClickGuild on GuildSquareView is here,
    // ClickGuild on CampView is not. A way outside these four is never here.
    const bool isHere = std::ranges::find(bases, std::pair(way, ViewLoader::Instance().CurrentViewType())) != std::end(bases);
    // The default String has to be a null one, as callers ask IsNull and don't look at the text.
    return isHere ? Localizer::LT("code.uiquickmenu.1") : String();
}
// Not a mere question: when the player is already there, it also shows the alert. Ask it once for
// each tap.
bool UIQuickWays::IsElsewhere(std::string_view way) {
    const String here = WhyStay(way);
    if (!here.IsNull()) UIAlert::Show(here);
    return here.IsNull();
}

void UIQuickWays::ClickAdventure() {
    // The check comes before the sound and the load, so a tap on the way to the current screen
    // brings the alert and nothing else. The text passed must be the method's own name, which is
    // the key in WhyStay.
    if (!IsElsewhere("ClickAdventure")) return;
    UISoundTable::PlaySound(UISoundType::ClickAdvanture);
    UIQuickMenu::LoadBaseView(ViewType::AdventureView, nullptr);
}
void UIQuickWays::ClickCamp() {
    if (IsElsewhere("ClickCamp")) UIQuickMenu::LoadBaseView(ViewType::CampView, nullptr);
}
void UIQuickWays::ClickGuild() {
    if (IsElsewhere("ClickGuild")) Ways::guild();
}
void UIQuickWays::ClickRaidLobby() {
    if (IsElsewhere("ClickRaidLobby")) Ways::plaza();
}

// ---- heroes and things ----

void UIQuickWays::ClickGrowth() { Push(ViewType::HeroView); }
// Only the startup mode sets it apart from ClickGrowth, which pushes the same HeroView without a
// param.
void UIQuickWays::ClickEquip() {
    const auto param = std::make_shared<HeroViewParam>();
    param->startupMode = "Equip";
    Push(ViewType::HeroView, param);
}
void UIQuickWays::ClickBag() { Push(ViewType::BagView); }
void UIQuickWays::ClickSmith() { PushForge("Enchant", 2); }
void UIQuickWays::ClickEquipForge() { PushForge("Exclusive", 1); }
void UIQuickWays::ClickRuneForge() { PushForge("RuneCraft", 3); }
void UIQuickWays::ClickElStoneForge() { PushForge("ElStoneMix", 7); }
void UIQuickWays::ClickPetForge() { PushForge("PetMix", 8); }
void UIQuickWays::ClickCollection() { Push(ViewType::CollectionView); }
void UIQuickWays::ClickEquipCollection() { PushBook(EquipCollectionViewParam::MainViewType::EquipCollectionView); }
void UIQuickWays::ClickRuneCollection() { PushBook(EquipCollectionViewParam::MainViewType::RuneCollectionView); }
void UIQuickWays::ClickElStoneCollection() { PushBook(EquipCollectionViewParam::MainViewType::ElStoneCollectionView); }
void UIQuickWays::ClickPetCollection() { PushBook(EquipCollectionViewParam::MainViewType::PetCollectionView); }

// ---- what is on ----

void UIQuickWays::ClickAchievement() { Push(ViewType::AchievementView, std::make_shared<AchievementViewParam>()); }
// Calls the same object of Ways that the row tests through IsSet, so the test and the deed speak
// of one way. The other methods that only call Ways rely on this too; changing the target here
// means changing the row.
void UIQuickWays::ClickAttendance() { Ways::dailyReward(); }
void UIQuickWays::ClickUnifiedEventReward() { Ways::unifiedEvents(); }
void UIQuickWays::ClickAdmobShopPopup() { Ways::adverts(); }
void UIQuickWays::ClickFriend() { Push(ViewType::FriendView); }
void UIQuickWays::ClickTeam() { Push(ViewType::TeamView); }

// ---- battles ----

void UIQuickWays::ClickExpedition() { Push(ViewType::ExpeditionView, std::make_shared<ExpeditionViewParam>()); }
void UIQuickWays::ClickNormalMission() { Push(ViewType::NormalMissionView); }
void UIQuickWays::ClickAdventMission() { PushMissions(MissionSetType::Advent); }
void UIQuickWays::ClickEventMission() { PushMissions(MissionSetType::Event); }
void UIQuickWays::ClickManorDefense() { Push(ViewType::ManorDefenseView); }
void UIQuickWays::ClickFlagPvpNormal() { PushLeague(FlagPvpType::Normal); }
void UIQuickWays::ClickFlagPvpGrand() { PushLeague(FlagPvpType::Grand); }
void UIQuickWays::ClickSurvivalPvp() { Push(ViewType::SurvivalPvpView); }
void UIQuickWays::ClickTournament() { Push(ViewType::TournamentView); }
void UIQuickWays::ClickWorldBoss() { Ways::worldBoss(); }
void UIQuickWays::ClickRaidOffice() { Ways::raidOffice(); }
void UIQuickWays::ClickRaid() { Ways::raid(); }
void UIQuickWays::ClickChessMain() { Push(ViewType::ChessMainView); }
void UIQuickWays::ClickChessMgr() { Push(ViewType::ChessMgrView); }
void UIQuickWays::ClickChessShop() { Push(ViewType::ChessShopView); }

// ---- market and inn ----

void UIQuickWays::ClickGotcha() { PushShop("SpecialGotcha"); }
void UIQuickWays::ClickPetShop() { PushShop("PetGotcha"); }
/// Before Barro has found a company, there is nothing on the shelves that it could pay for.
void UIQuickWays::ClickShop() { PushShop(UnlockDescTool::IsUnlocked(int32_t(UnlockId::WandererShop)) ? "Wanderer" : "SpecialGotcha"); }
/// The camp's own door. Its dot tells of free cards: then it leads to them.
void UIQuickWays::ClickMarket() {
    const GotchaContext all;
    // Any free card leads to ClickGotcha. With none it is ClickShop, which can still begin at
    // "SpecialGotcha" while WandererShop is locked.
    NotifierManager::Check({NotifierType::GotchaFreePick}, &all) > 0 ? ClickGotcha() : ClickShop();
}
/// For what nobody else sells.
void UIQuickWays::ClickWanderer() { PushShop("Wanderer"); }
void UIQuickWays::ClickPackage() { Push(ViewType::PackageShopView); }
void UIQuickWays::ClickSpecialShop() { Ways::specialShop("Crystal", nullptr); }
void UIQuickWays::ClickCommercialLaw() { UIAccessTermsPopup::Show(true, nullptr); }
// The mode has to be the very text that the method's row gives to InnView::HasContext. With
// another, the button would be judged by one page of the inn and open a different one. This holds
// for all five ways into the inn.
void UIQuickWays::ClickActorScout() { PushInn("Interaction"); }
void UIQuickWays::ClickSpecialQuest() { PushInn("SpecialQuest"); }
void UIQuickWays::ClickStoryQuest() { PushInn("StoryQuest"); }
void UIQuickWays::ClickAlchemyAndCook() { PushInn("Alchemy"); }
void UIQuickWays::ClickCook() { PushInn("Cook"); }

// ---- house ----

void UIQuickWays::ClickGuildMgr() { Ways::guildMgr(); }
void UIQuickWays::ClickGuildSquareMgr() { Ways::guildSquareMgr(); }
void UIQuickWays::ClickGuildRanking() { Ways::guildRanking(); }
void UIQuickWays::ClickGuildRankReward() { Ways::guildRankReward(); }
void UIQuickWays::ClickGuildMemberWeeklyAchievement() { Ways::guildMemberWeeklyAchievement(); }
void UIQuickWays::ClickGuildAchievement() { Ways::guildAchievement(); }
/// A page may have stood open since before midnight.
static void GoToWar(bool isThere, const decltype(Ways::guildWar)& way) {
    // The caller works out isThere at the tap, so a button that was open when its page was enabled
    // can still be refused here, with the reason that fits the present hour.
    if (isThere) way();
    else UIAlert::Show(WhyNoWar());
}
// The war itself can be entered on the season's last day; the manager and the fortress can't,
// since they ask HasWarTomorrow. These tests repeat those of the rows in Goals and have to change
// together with them.
void UIQuickWays::ClickGuildWar() { GoToWar(IsWarOpen(), Ways::guildWar); }
void UIQuickWays::ClickGuildWarMgr() { GoToWar(HasWarTomorrow(), Ways::guildWarMgr); }
void UIQuickWays::ClickGuildWarFortress() { GoToWar(HasWarTomorrow(), Ways::guildWarFortress); }

}  // namespace game
