/*
 * Finds the menu way that leads to where an achievement is done, tells why that place may still be
 * closed, and takes the player there. WayOf turns the deed's type into a method name; WhyClosed
 * tests the menu's way first and then the lamp, tab, counter or mission behind it; Of gives the
 * name only while WhyClosed is null. Go begins with Of, opens the fitting page itself where the
 * menu would lead to another tab, and otherwise calls the method of that name on UIQuickWays. For
 * fights it may also leave a lamp in fightsAt.
 */
#include "screens/progress/DeedWays.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/adventure/WorldMap.h"
#include "account/hero/ActorGrowth.h"
#include "account/modes/StageRank.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/GotchaRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/inn/InnViewParam.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {

/// Guests and festivals have pages of their own.
static std::string_view WayToMissions(int32_t set) {
    // Every set but these two falls to the normal list, so a new kind of set with its own page
    // needs a branch here.
    return set == int32_t(MissionSetType::Advent)  ? "ClickAdventMission"
           : set == int32_t(MissionSetType::Event) ? "ClickEventMission"
                                                   : "ClickNormalMission";
}

// Go looks the returned name up among the methods of UIQuickWays, so each string must match one
// exactly, and renaming a method there means changing it here. A type without a case gives an
// empty view, which the callers read as no place at all.
static std::string_view WayOf(const AchievementData& deed) {
    using enum AchievementType;
    switch (AchievementType(deed.type)) {
        case NormalBattleCount:
        case HardBattleCount:
        case WorldPointClear:
        case WorldPointPerfectClear:
        case MonsterKillCount:
        case TotalStarInAreaCount:
        case TotalMonsterKillCount:
        case NormalMonsterKillCount:
        case EliteMonsterKillCount:
        case TotalAdventureBattleCount:
        case TotalSubAreaRepeatStageClearCount:
        case UsedEnergyCount:
        case TeamLevel:
            return "ClickAdventure";
        case MissionBattleCount:
        case MissionClear: {
            // A missing row is passed on as set 0 instead of being dereferenced.
            const MissionData* mission = RowOf::Mission(deed.cond->missionType);
            return WayToMissions(mission ? mission->setType : 0);
        }
        case TotalMissionSetClearCount:
            return WayToMissions(deed.cond->setType);
        case TotalMissionBattleCount:
            return "ClickNormalMission";
        case ManorDefensePerfectClearCount:
            return "ClickManorDefense";
        case NormalFlagPvpChallengeCount:
        case NormalFlagPvpVictoryCount:
            return "ClickFlagPvpNormal";
        case GrandFlagPvpChallengeCount:
        case GrandFlagPvpVictoryCount:
            return "ClickFlagPvpGrand";
        case TotalRaidVictoryCount:
            return "ClickRaid";
        case WorldBossVictoryCount:
        case TotalWorldBossVictoryCount:
            return "ClickWorldBoss";
        case TotalChessChallengeCount:
        case TotalChessVictoryCount:
        case TotalChessActorKillCount:
            return "ClickChessMain";
        case UsedChessFreeCoinCount:
        case UsedChessPaidCoinCount:
            return "ClickChessShop";
        case LevelUpChessActorCount:
            return "ClickChessMgr";
        case TotalActorGradeCount:  // each has one star: who lacks heroes meets them at the inn
            // A condition of grade 3 leads to growth, one of grade 1 to the scouting of new
            // heroes.
            return deed.cond->grade > 1 ? "ClickGrowth" : "ClickActorScout";
        case ActorEnchantCount:
        case ActorLevel:
        case ActorLevelUpCount:
        case UsedExpPotionCount:
        case ActorSkillLevelUpCount:
        case ActorGrade:
        case ActorAwakeningLevel:
        case ActorAttrLevel:
        case TotalActorAwakeningLevelCount:
        case TotalActorAttrLevelCount:
        case AllPassiveSkillLevelCount:
        case AllActiveSkillLevelCount:
            return "ClickGrowth";
        case EquipEnchantCount:
        case EquipUpgradeCount:
        case EquipRefineCount:
            return "ClickSmith";
        case TotalItemDisassembleCount:
        case TotalEquipCraftCount:
            return "ClickEquipForge";
        case GotchaPick: {  // a festival's cards hang beside its list
            // Only the first id decides the way, also when the deed names several. An empty list
            // is tested before the index is used and leads to ClickGotcha, while cards with an
            // event title give no way.
            const GotchaData* cards = deed.cond->gotchaIds.empty() ? nullptr : RowOf::Gotcha(deed.cond->gotchaIds[0]);
            return cards && !cards->eventTitle.empty() ? "" : "ClickGotcha";
        }
        case BuyAtShopCount:
        case ShopBuyCost:
            return "ClickShop";
        case ActorHiredCount:
            return "ClickActorScout";
        case TotalSpecialQuestCompleteCount:
        case SpecialQuestCompleteCount:
            return "ClickSpecialQuest";
        case TotalAlchemyCount:
        case AlchemyCount:
        case TotalCookCount:
        case CookCount:
            return "ClickAlchemyAndCook";
        case TotalFriendCount:
            return "ClickFriend";
        case GuildMemberWeeklyAchievementScoreAmount:  // a house earns it by its people's raids
            // Read anew at each call, so the way changes as soon as the company joins or leaves a
            // guild.
            return Team().guildId.empty() ? "ClickGuild" : "ClickRaid";
        default:
            return {};
    }
}

// Cooking and alchemy share one way, yet differ in what unlocks them and in the tab to open;
// WhyClosed and Go tell them apart by this.
static bool IsCooked(const AchievementData& deed) {
    return deed.type == int32_t(AchievementType::TotalCookCount) || deed.type == int32_t(AchievementType::CookCount);
}

/// The tab of the heroes' page.
static const char* HeroTabOf(AchievementType deed) {
    using enum AchievementType;
    // WhyNotThere asks whether this tab is open and Go opens it, so both must get it from here. A
    // type that WayOf newly sends to ClickGrowth needs a case here too, or it ends on Basic.
    switch (deed) {
        case ActorLevel:
        case ActorLevelUpCount:
        case UsedExpPotionCount:
            return "LevelUp";
        case ActorEnchantCount:
            return "Enchant";
        case ActorGrade:
        case TotalActorGradeCount:
            return "Evolution";
        case ActorSkillLevelUpCount:
        case AllPassiveSkillLevelCount:
        case AllActiveSkillLevelCount:
            return "Skill";
        case ActorAwakeningLevel:
        case TotalActorAwakeningLevelCount:
            return "Awakening";
        case ActorAttrLevel:
        case TotalActorAttrLevelCount:
            return "Attribute";
        default:
            return "Basic";
    }
}

/// Whether it counts when he grows.
static bool CountsOn(const ActorSchema& hero, const AchievementData& deed) {
    using enum AchievementType;
    // Go hands this to the heroes' page as its startupNeeds. Types without a case accept every
    // hero.
    switch (AchievementType(deed.type)) {
        case ActorLevelUpCount:
            return ActorGrowth::HasPolishFor(hero, Team());
        case UsedExpPotionCount:
            return hero.level < hero.MaxLevel();
        case ActorEnchantCount:
            // Negated, as ToLevelUpSkill is below: an empty answer is what lets the hero count.
            return !ActorGrowth::ToEnchant(hero);
        case TotalActorGradeCount:
            // With grade 3 asked for, a hero of grade 2 still counts, while one of grade 3 has
            // done his part already.
            return hero.grade < deed.cond->grade;
        case TotalActorAwakeningLevelCount:
            return hero.awkLevel < deed.cond->level;
        case ActorSkillLevelUpCount:
            // Goes through the skills of his race and not through his own records, which would
            // miss those not yet raised. One skill that has a row, isn't of the character and can
            // be raised is enough.
            return std::ranges::any_of(hero.CachedRaceData()->actorSkillList, [&hero](const auto& row) {  // most have no record yet
                const SkillData* skill = RowOf::Skill(row->skillType);
                return skill && !ActorGrowth::IsOfCharacter(*skill) && !ActorGrowth::ToLevelUpSkill(hero, skill->skillId, 1);
            });
        default:
            return true;
    }
}

namespace {

// What LampsFor finds for one deed. The lamps in burn keep the order of the road's points, and
// ToFightAt depends on that order. Lamps that are fought out are in neither burn nor dark, so
// IsAnyThere can be false while areFoughtOut is true.
struct Lamps {
    std::vector<const WorldPointData*> burn;  // on the way, the furthest last
    int32_t dark = 0;                         // the next one's uid; 0: none that the company can reach
    bool areFoughtOut = false;                // those that burn, for today
    bool IsAnyThere() const { return !burn.empty() || dark != 0; }
    /// The furthest that isn't too much for the company as it is now, or else the first.
    const WorldPointData* ToFightAt() const {
        // Searches from the back. If A, B and C burn and C is too much, B is returned; if none of
        // them is within reach, A is. Null comes back only when none burns.
        const auto fit = std::find_if(burn.rbegin(), burn.rend(), [](const auto* lamp) { return DarkLamp::IsWithinReach(*lamp); });
        return fit != burn.rend() ? *fit : burn.empty() ? nullptr : burn.front();
    }
};

// Deeds that only some lamps can serve, because of a race, an area's stars or a sub-area stage.
// For these WhyNotThere refuses when no lamp is left, and Go looks for one in any case.
bool NamesWhoOrWhere(const AchievementData& deed) {
    using enum AchievementType;
    const auto type = AchievementType(deed.type);
    return type == MonsterKillCount || type == TotalStarInAreaCount || type == TotalSubAreaRepeatStageClearCount;
}
// Its condition gives area and order, so Go fetches the lamp directly and has no need of LampsFor.
bool IsOfOneLamp(const AchievementData& deed) {
    using enum AchievementType;
    return AchievementType(deed.type) == WorldPointClear || AchievementType(deed.type) == WorldPointPerfectClear;
}
/// Fights that were won before count, too.
bool CountsAnywhere(const AchievementData& deed) { return !NamesWhoOrWhere(deed) && !IsOfOneLamp(deed); }
// The order of the tests matters: once both area types and the general deeds are dealt with, only
// MonsterKillCount is left for the search by race, as LampsFor isn't called for deeds of one lamp.
bool CountsFor(const AchievementData& deed, const WorldPointData& lamp, const WorldPointSchema& own, const StageData& stage) {
    // A lamp that already has the perfect rank can add no star, so it is passed over even in the
    // right area.
    if (deed.type == int32_t(AchievementType::TotalStarInAreaCount))
        return lamp.areaId == deed.cond->areaId && own.GetRank(0) != StageRank::GetPerfectRank(stage);
    if (deed.type == int32_t(AchievementType::TotalSubAreaRepeatStageClearCount)) return AdventureCoreUtil::IsSubAreaStage(stage.stageId);
    if (CountsAnywhere(deed)) return true;
    const auto comesIn = [&deed](const auto& units) {
        return std::ranges::find(units, deed.cond->raceType, &SpawnUnitData::raceType) != units.end();
    };
    return comesIn(stage.enemies) || comesIn(stage.bosses);
}

// Without an adventure or its world data the result stays empty, which reads as no lamp found.
Lamps LampsFor(const AchievementData& deed) {
    const TeamSchema& team = Team();
    const AdventureSchema* road = team.adventure.get();
    Lamps found;
    if (!road || !road->GetWorldData()) return found;
    for (const auto& own : road->points) {
        const WorldPointData* lamp = road->GetWorldData()->GetWorldPointData(own->pointUid);
        // Stage stays null for a point without data, one that is no field, a sub point or one
        // whose stage has no row, so the single test below skips them all.
        const StageData* stage =
            lamp && lamp->pointType == WorldPointType::Field && !lamp->isSubPoint ? RowOf::Stage(lamp->stageId) : nullptr;
        if (!stage || !CountsFor(deed, *lamp, *own, *stage)) continue;
        const bool burns = road->IsOrderCleared(lamp->areaId, lamp->openOrder);
        // Tested before the lamp is sorted in, so that nobody is sent where no battle is left
        // today. If the only two lamps that fit both burn and have none left, burn stays empty and
        // areFoughtOut is true, which chooses the notice in WhyNotThere.
        if (WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*road, *own, Now()) < 1) {
            found.areFoughtOut |= burns;
            continue;
        }
        // Of the dark ones only the first that passes is kept: at team level 10 a lamp that asks
        // for 12 is skipped, and a later one that asks for 9 can still be taken.
        if (burns) found.burn.push_back(lamp);
        else if (found.dark == 0 && team.level >= lamp->reqTeamLevel && DarkLamp::IsToldNow(*lamp)) found.dark = lamp->uid;
    }
    return found;
}

/// A page may be open before the tab, the counter or the stage that the deed is about.
String WhyNotThere(const AchievementData& deed, std::string_view way) {
    if (NamesWhoOrWhere(deed)) {
        const Lamps lamps = LampsFor(deed);
        // A null String means open. The callers test IsNull, so an empty text must not be returned
        // in its place.
        return lamps.IsAnyThere() ? String()
                                  : Localizer::LT(lamps.areFoughtOut ? "code.uiachievementlocationinfo.5" : "code.uilocationutil.1");
    }
    if (way == "ClickGrowth") return Ways::WhyClosed(true, HeroViewParam::contentOf(HeroTabOf(AchievementType(deed.type))));
    // Looks only at the first shop, the same one whose tab Go opens. A counter can be unlocked and
    // still have a reason of its own; if that is empty it is turned into null.
    if (way == "ClickShop" && !deed.cond->shopTypes.empty()) {
        const LocationContext counter = UILocationUtil::GetLocationContext({.type = UILocationType::Shop, .id = deed.cond->shopTypes[0]});
        if (!counter.isUnlocked) return Ways::WhyClosed(true, counter.unlockId);
        return counter.whyNot.empty() ? String() : counter.whyNot;
    }
    // Only normal missions are tested for a lock. A deed without a mission row counts as open
    // here.
    const MissionData* mission = way == "ClickNormalMission" ? RowOf::Mission(deed.cond->missionType) : nullptr;
    const bool isLocked = mission && MissionSchemaUtil::IsMissionLocked(MissionType(mission->missionType), Team());
    return isLocked ? UnlockDescTool::BuildQuestLockNotice(mission->questName) : String();
}

}  // namespace

String DeedWays::WhyClosed(const AchievementData& deed) {
    const std::string_view way = WayOf(deed);
    if (way.empty()) return String();
    // Returns before the menu is asked, so for cooking the unlock of meals alone decides.
    if (IsCooked(deed)) return Ways::WhyClosed(true, UnlockId::Meal);  // later than the kettles beside it
    // The menu's own reason goes first, and the walk over the lamps is made only when the way
    // itself is open.
    const String why = UIQuickWays::WhyClosed(way);
    return why.IsNull() ? WhyNotThere(deed, way) : why;
}

std::string_view DeedWays::Of(const AchievementData& deed) { return WhyClosed(deed).IsNull() ? WayOf(deed) : std::string_view(); }

// The default page serves calls that name the Page type; Go passes its own one for heroes, with
// more fields filled in. The tab is written over whatever startupMode held.
template <class Page>
static void OpenAt(ViewType view, const char* tab, const Ptr<Page>& page = std::make_shared<Page>()) {
    page->startupMode = tab;
    ViewLoader::Instance().Push(view, page);
}

/// To the tab on which it is done, where the menu's way leads to another one.
void DeedWays::Go(UIQuickWays& ways, const AchievementData& deed) {
    using enum AchievementType;
    const std::string_view way = Of(deed);
    const auto type = AchievementType(deed.type);
    if (way == "ClickAdventure") {
        // While all that is dark is too much, or nothing is, one goes where it was won.
        const bool isNamed = NamesWhoOrWhere(deed) || (CountsAnywhere(deed) && !DarkLamp::IsAnyWithinReach());
        // Stays empty for a deed of one lamp, and for a general deed while a dark lamp is within
        // reach; the search below then finds nothing and the choice falls to fightsAt.
        const Lamps lamps = isNamed ? LampsFor(deed) : Lamps();
        // A burning lamp is gone to at once, and fightsAt is left as it was.
        if (const WorldPointData* lamp = lamps.ToFightAt())
            return UILocationUtil::CheckAndMoveToLocation({.type = UILocationType::Adventure, .id = lamp->uid}, {});
        // The deed's own lamp goes first, then the dark one that was found, then AnyLamp: with no
        // lamp of its own and dark at 42, fightsAt becomes 42. There is no return here, because
        // the last line must still call ClickAdventure.
        const WorldPointData* its =
            IsOfOneLamp(deed) ? AdventureContextHelper::GetAreaWorldPoint(deed.cond->areaId, deed.cond->order) : nullptr;
        *fightsAt = its ? its->uid : lamps.dark != 0 ? lamps.dark : AnyLamp;
    }
    if (way == "ClickGrowth") {
        const auto page = std::make_shared<HeroViewParam>();
        // A hero whom the company lacks isn't named to the page.
        if (Team().FindActorByRaceType(deed.cond->raceType)) page->startupActorRaceType = deed.cond->raceType;
        page->startupSkill = HeroViewParam::AnyThatGrows;
        // Holds the deed by reference, so the record must live for as long as the page may ask.
        page->startupNeeds = [&deed](const ActorSchema& hero) { return CountsOn(hero, deed); };
        return OpenAt(ViewType::HeroView, HeroTabOf(type), page);
    }
    // Without a row for its mission the deed goes on to the last line and opens the menu's general
    // list.
    if (way == "ClickNormalMission" && RowOf::Mission(deed.cond->missionType)) {
        const auto page = std::make_shared<NormalMissionEntryViewParam>();
        page->missionSchema = Team().GetMission(deed.cond->missionType);
        return ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, page);
    }
    if (way == "ClickShop" && !deed.cond->shopTypes.empty())
        return OpenAt<ShopViewParam>(ViewType::ShopView, EnumNames(static_cast<const ShopType*>(nullptr))->NameOf(deed.cond->shopTypes[0]));
    if (IsCooked(deed)) return OpenAt<InnViewParam>(ViewType::InnView, "Cook");
    // Only upgrading, and taking apart below, need a tab of their own; the other deeds of the
    // smith and the forge keep the menu's way.
    if (way == "ClickSmith" && type == EquipUpgradeCount) return OpenAt<ForgeViewParam>(ViewType::ForgeView, "Upgrade");
    if (way == "ClickEquipForge" && type == TotalItemDisassembleCount) return OpenAt<ForgeViewParam>(ViewType::ForgeView, "Disassemble");
    if (!way.empty()) ways.GetType().FindMethod(way)->call(ways, {});
}

}  // namespace game
