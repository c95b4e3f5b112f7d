#include "screens/progress/DeedWays.h"

#include "data/AchievementRecords.h"
#include "engine/object/Members.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {

static std::string_view WayOf(AchievementType deed) {
    using enum AchievementType;
    switch (deed) {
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
        case MissionClear:
        case TotalMissionBattleCount:
        case TotalMissionSetClearCount:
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
        case TotalItemDisassembleCount:
            return "ClickSmith";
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

std::string_view DeedWays::Of(const AchievementData& deed) {
    const std::string_view way = WayOf(AchievementType(deed.type));
    return UIQuickWays::WhyClosed(way).IsNull() ? way : std::string_view();
}

void DeedWays::Go(UIQuickWays& ways, const AchievementData& deed) {
    const std::string_view way = Of(deed);
    if (way == "ClickAdventure") *WantsToFight = true;
    if (way == "ClickGrowth") {
        const auto page = std::make_shared<HeroViewParam>();
        page->startupMode = HeroTabOf(AchievementType(deed.type));
        return ViewLoader::Instance().Push(ViewType::HeroView, page);
    }
    if (!way.empty()) ways.GetType().FindMethod(way)->call(ways, {});
}

}  // namespace game
