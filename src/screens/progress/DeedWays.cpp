#include "screens/progress/DeedWays.h"

#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/inn/InnViewParam.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {

/// Guests and festivals have pages of their own.
static std::string_view WayToMissions(int32_t set) {
    return set == int32_t(MissionSetType::Advent)  ? "ClickAdventMission"
           : set == int32_t(MissionSetType::Event) ? "ClickEventMission"
                                                   : "ClickNormalMission";
}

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
            return "ClickAdventure";
        case MissionBattleCount:
        case MissionClear: {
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
        case TotalActorGradeCount:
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
        case GotchaPick:
            return "ClickGotcha";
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
        default:
            return {};
    }
}

/// The tab of the heroes' page, which begins with its first one while that is closed.
static const char* HeroTabOf(AchievementType deed) {
    using enum AchievementType;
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

namespace {

struct Lamp {
    int32_t uid = 0;  // 0: none that the company can reach
    bool burns = false;
};

bool NamesWhoOrWhere(const AchievementData& deed) {
    return deed.type == int32_t(AchievementType::MonsterKillCount) || deed.type == int32_t(AchievementType::TotalStarInAreaCount);
}
bool CountsFor(const AchievementData& deed, const WorldPointData& lamp, const WorldPointSchema& own, const StageData& stage) {
    if (deed.type == int32_t(AchievementType::TotalStarInAreaCount))
        return lamp.areaId == deed.cond->areaId && own.GetRank(0) != StageRank::GetPerfectRank(stage);
    const auto comesIn = [&deed](const auto& units) {
        return std::ranges::find(units, deed.cond->raceType, &SpawnUnitData::raceType) != units.end();
    };
    return comesIn(stage.enemies) || comesIn(stage.bosses);
}

/// The furthest of those that burn, or else the next dark one.
Lamp LampFor(const AchievementData& deed) {
    const TeamSchema& team = Team();
    const AdventureSchema* road = team.adventure.get();
    Lamp best;
    if (!road || !road->GetWorldData()) return best;
    for (const auto& own : road->points) {
        const WorldPointData* lamp = road->GetWorldData()->GetWorldPointData(own->pointUid);
        const StageData* stage =
            lamp && lamp->pointType == WorldPointType::Field && !lamp->isSubPoint ? RowOf::Stage(lamp->stageId) : nullptr;
        if (!stage || !CountsFor(deed, *lamp, *own, *stage) || !road->CanEnterToPoint(&team, lamp->uid)) continue;
        const bool burns = road->IsOrderCleared(lamp->areaId, lamp->openOrder);
        if (burns || best.uid == 0) best = {lamp->uid, burns};
    }
    return best;
}

}  // namespace

String DeedWays::WhyClosed(const AchievementData& deed) {
    const std::string_view way = WayOf(deed);
    return way.empty() ? String() : UIQuickWays::WhyClosed(way);
}

std::string_view DeedWays::Of(const AchievementData& deed) {
    if (NamesWhoOrWhere(deed) && LampFor(deed).uid == 0) return {};
    const std::string_view way = WayOf(deed);
    return UIQuickWays::WhyClosed(way).IsNull() ? way : std::string_view();
}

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
        const Lamp lamp = NamesWhoOrWhere(deed) ? LampFor(deed) : Lamp{AnyLamp};
        if (lamp.burns) return UILocationUtil::CheckAndMoveToLocation({.type = UILocationType::Adventure, .id = lamp.uid}, {});
        *fightsAt = lamp.uid;
    }
    if (way == "ClickGrowth") {
        const auto page = std::make_shared<HeroViewParam>();
        if (Team().FindActorByRaceType(deed.cond->raceType)) page->startupActorRaceType = deed.cond->raceType;
        return OpenAt(ViewType::HeroView, HeroTabOf(type), page);
    }
    if (way == "ClickShop" && !deed.cond->shopTypes.empty())
        return OpenAt<ShopViewParam>(ViewType::ShopView, EnumNames(static_cast<const ShopType*>(nullptr))->NameOf(deed.cond->shopTypes[0]));
    if (way == "ClickAlchemyAndCook" && (type == TotalCookCount || type == CookCount))
        return OpenAt<InnViewParam>(ViewType::InnView, "Cook");
    if (way == "ClickSmith" && type == EquipUpgradeCount) return OpenAt<ForgeViewParam>(ViewType::ForgeView, "Upgrade");
    if (way == "ClickEquipForge" && type == TotalItemDisassembleCount) return OpenAt<ForgeViewParam>(ViewType::ForgeView, "Disassemble");
    if (!way.empty()) ways.GetType().FindMethod(way)->call(ways, {});
}

}  // namespace game
