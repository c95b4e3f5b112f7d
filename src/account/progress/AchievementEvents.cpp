/*
 * Turns what happens in the game into lists of achievement updaters. Each function only builds and
 * returns its list; progress changes later, when the updaters are run over the stored progress.
 * Where a type adds up, the amount sent is an increase; where it keeps the highest, it is the
 * value reached. That is why a hero's grade is sent twice, as one count for each grade and as the
 * grade itself. AddKills serves both kinds of won battle.
 */
#include "account/progress/AchievementEvents.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/modes/StageRank.h"
#include "data/AdventureRecords.h"
#include "data/BattleStatRecords.h"
#include "data/MissionRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;
using Updaters = AchievementEvents::Updaters;

// A hero counts for its own grade and for each one below: beginning at grade 3 gives counts for 1,
// 2 and 3, then one updater with the grade reached for its race.
Updaters AchievementEvents::OfNewTeam(const List<Ptr<ActorSchema>>& heroes) {
    Updaters updaters = Empty;
    for (const Ptr<ActorSchema>& hero : heroes) {
        if (!hero) continue;
        for (int32_t grade = 1; grade <= hero->grade; ++grade) updaters.push_back(Updater::CreateTotalActorGradeCount(grade));
        updaters.push_back(Updater::CreateActorGrade(hero->race, hero->grade));
    }
    return updaters;
}

// Expects the hero as it is after the raise, and the old values from before it. From grade 2 to 4
// it counts 3 and 4, and 2 isn't counted again.
Updaters AchievementEvents::OfHeroRaised(const ActorSchema& hero, int32_t oldGrade, int32_t oldAwkLevel) {
    Updaters updaters = Empty;
    for (int32_t grade = oldGrade + 1; grade <= hero.grade; ++grade) updaters.push_back(Updater::CreateTotalActorGradeCount(grade));
    // Sent even if only the other value has moved: RuleOf keeps the highest for both of these
    // types, so a repeated value changes nothing.
    updaters.push_back(Updater::CreateActorGrade(hero.race, hero.grade));
    updaters.push_back(Updater::CreateActorAwakeningLevel(hero.race, hero.awkLevel));
    for (int32_t level = oldAwkLevel + 1; level <= hero.awkLevel; ++level)
        updaters.push_back(Updater::CreateTotalActorAwakeningLevelCount(level));
    return updaters;
}

Updaters AchievementEvents::OfArrival(bool isNewDay, int32_t friendCount) {
    // The friend count is the whole number and not an increase, since its rule keeps the highest.
    Updaters updaters{Updater::CreateLoginCount(1), Updater::CreateTotalFriendCount(friendCount)};
    if (isNewDay) updaters.push_back(Updater::CreateTotalLoginCount());
    return updaters;
}

/// Whom the heroes have beaten, for each of them and for all.
static void AddKills(Updaters& updaters, const List<Ptr<KillDesc>>& kills, const List<int32_t>& heroRaces) {
    int32_t normal = 0, elite = 0;
    for (const Ptr<KillDesc>& kill : kills) {
        // Counts below one are left out, so that no kill can take progress away.
        if (!kill || kill->count < 1) continue;
        (kill->isElite ? elite : normal) += kill->count;
        updaters.push_back(Updater::CreateMonsterKillCount(kill->raceType, kill->count));
        // Each hero gets the full count: 3 beaten by a team of 4 gives four updaters of 3, while
        // the totals below grow by 3 once.
        for (const int32_t race : heroRaces) updaters.push_back(Updater::CreateMonsterKillCountForActor(race, kill->raceType, kill->count));
    }
    updaters.push_back(Updater::CreateTotalMonsterKillCount(normal + elite));
    updaters.push_back(Updater::CreateNormalMonsterKillCount(normal));
    updaters.push_back(Updater::CreateEliteMonsterKillCount(elite));
}

Updaters AchievementEvents::OfMissionWon(const MissionData& mission, int32_t degree, const List<Ptr<KillDesc>>& kills,
                                         const List<int32_t>& heroRaces) {
    Updaters updaters{Updater::CreateMissionBattleCount(mission.missionType, 1),
                      Updater::CreateMissionClear(mission.missionType, degree, 1), Updater::CreateTotalMissionBattleCount(),
                      Updater::CreateTotalMissionSetClearCount(mission.setType)};
    for (const int32_t race : heroRaces) updaters.push_back(Updater::CreateMissionClearCountForActor(race, mission.missionType, degree));
    AddKills(updaters, kills, heroRaces);
    return updaters;
}

Updaters AchievementEvents::OfAdventureWon(const WorldPointData& point, const StageData& stage, int32_t rank,
                                           const List<Ptr<KillDesc>>& kills, const List<int32_t>& heroRaces, bool isPerfectNow) {
    Updaters updaters;
    AddKills(updaters, kills, heroRaces);
    // Away from the field only the beaten monsters count; everything below is for field points.
    if (point.pointType != WorldPointType::Field) return updaters;
    const int32_t area = point.areaId, order = point.openOrder;
    if (isPerfectNow && !point.isSubPoint) updaters.push_back(Updater::CreateTotalStarInAreaCount(area, 1));
    updaters.push_back(Updater::CreateTotalAdventureBattleCount());
    const bool isHard = StageBalanceData::GetAdventureStageDegree(stage.stageId) != 0;
    updaters.push_back(isHard ? Updater::CreateHardBattleCount(1) : Updater::CreateNormalBattleCountCmd(1));
    updaters.push_back(Updater::CreateWorldPointClear(area, order, 1));
    for (const int32_t race : heroRaces) updaters.push_back(Updater::CreateAdventureClearCountForActor(race, area, order));
    // A battle at the perfect rank counts each time, and so does the one that brings the last
    // star, whatever its own rank.
    if (isPerfectNow || rank == StageRank::GetPerfectRank(stage)) updaters.push_back(Updater::CreateWorldPointPerfectClear(area, order, 1));
    if (AdventureCoreUtil::IsSubAreaStage(stage.stageId) && point.maxDailyBattleCnt > 0)
        updaters.push_back(Updater::CreateTotalSubAreaRepeatStageClearCount());
    return updaters;
}

Updaters AchievementEvents::OfExpedition(const MissionData& mission, int32_t degree, int32_t repeatCnt, const List<int32_t>& heroRaces) {
    Updaters updaters = Empty;
    // One round for each battle, while the two types after the loop take repeatCnt as their
    // amount. With 3 battles and 2 heroes that makes 3 * (1 + 2 + 1) + 2 = 14 updaters.
    for (int32_t i = 0; i < repeatCnt; ++i) {
        updaters.push_back(Updater::CreateTotalMissionBattleCount());
        for (const int32_t race : heroRaces)
            updaters.push_back(Updater::CreateMissionClearCountForActor(race, mission.missionType, degree));
        updaters.push_back(Updater::CreateTotalMissionSetClearCount(mission.setType));
    }
    updaters.push_back(Updater::CreateMissionBattleCount(mission.missionType, repeatCnt));
    updaters.push_back(Updater::CreateMissionClear(mission.missionType, degree, repeatCnt));
    return updaters;
}

Updaters AchievementEvents::OfSpecialQuestPackCompleted(int32_t questPackType) {
    return {Updater::CreateTotalSpecialQuestCompleteCount(), Updater::CreateSpecialQuestCompleteCount(questPackType)};
}

Updaters AchievementEvents::OfCraft(ItemCraftType craftType, int32_t itemType, int32_t count) {
    switch (craftType) {
        case ItemCraftType::Meal:
            return {Updater::CreateTotalCookCount(count), Updater::CreateCookCount(itemType, count)};
        case ItemCraftType::Alchemy:
            return {Updater::CreateTotalAlchemyCount(count), Updater::CreateAlchemyCount(itemType, count)};
        // Whatever is neither a meal nor alchemy counts as equipment, and its item type is not
        // told.
        default:
            return {Updater::CreateTotalEquipCraftCount(count)};
    }
}

Updaters AchievementEvents::OfPurchase(int32_t shopType, int32_t buyCount, const GameResources& prices, const GameResources& rewards) {
    Updaters updaters{Updater::CreateBuyAtShopCount(shopType, buyCount)};
    if (!prices.empty() && prices[0]) updaters.push_back(Updater::CreateShopBuyCost(prices[0]->type, prices[0]->point));
    // Purchases are counted here, not the points they bring: buying a pack of 50 points twice adds
    // 2.
    if (!rewards.empty() && rewards[0] && GameResourceDataUtil::IsPointType(rewards[0]->type))
        updaters.push_back(Updater::CreatePointBuyCount(rewards[0]->type, buyCount));
    return updaters;
}

}  // namespace game
