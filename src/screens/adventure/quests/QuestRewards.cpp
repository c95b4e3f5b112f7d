/*
 * Finds what a quest pays and which battle it leads to. RewardsOfQuest sends special quests to the
 * running pack that holds their group, and pays the others from their achievement, followed by the
 * loot of their battle. PackOf refreshes the manager before it searches, so its result depends on
 * the packs running at that moment. An empty list can mean no pay at all or pay by the chapter,
 * and IsPaidByChapter tells the two apart.
 */
#include "screens/adventure/quests/QuestRewards.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/UIStageInfo.h"

namespace game {

/// The accepted pack to which it belongs. Its `data` is null when there is none.
static SpecialQuestManager::RunningPack PackOf(const Quest& quest) {
    SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (!inn || quest.Group().Data().type != QuestGroupData_Type::SpecialQuest) return {};
    inn->RefreshSimple();
    const auto& packs = inn->RunningQuestPacks();
    const auto pack =
        std::ranges::find_if(packs, [&](const auto& each) { return each.schema->gids.Contains(quest.Group().Data().groupId); });
    return pack == packs.end() ? SpecialQuestManager::RunningPack{} : *pack;
}
static bool IsToldInSteps(const SpecialQuestPackData& pack) { return pack.questPackTrait & int32_t(SpecialQuestPackTrait::OneWayFlow); }

static List<Ptr<RewardGenData>> OfSpecialQuest(const Quest& quest) {
    const SpecialQuestManager::RunningPack pack = PackOf(quest);
    // The null test has to come first, since an empty RunningPack has no data to dereference. A
    // pack that is played again pays nothing.
    if (!pack.data || SpecialQuestSchemaUtil::IsPlayedAgain(*pack.data, *pack.schema)) return Empty;
    if (IsToldInSteps(*pack.data)) {
        const SpecialQuestRewardData* step = pack.data->GetQuestStepReward(quest.Data().name);
        return step ? step->rewardGens : List<Ptr<RewardGenData>>(Empty);
    }
    // gids and rewardIdxs run in parallel: a group that stands third in gids reads rewardIdxs at
    // 2, and a value of 5 there picks candidate 5. PackOf chose this pack because gids holds the
    // group, so the search finds it. A missing index becomes -1, which means no reward.
    const auto at = std::ranges::find(pack.schema->gids, quest.Group().Data().groupId);
    const int32_t index = pack.schema->rewardIdxs.ValueAt(at - pack.schema->gids.begin(), -1);
    const Ptr<SpecialQuestRewardData> reward = index < 0 ? nullptr : pack.data->questRewardCandidates.ValueAt(index);
    return reward ? reward->rewardGens : List<Ptr<RewardGenData>>(Empty);
}

const StageData* BattleOfQuest(const Quest& quest) {
    const AdventureMainSystem& story = quest.MainSystem();
    for (const WorldPointRelation& relation : story.RelationManager().GetWorldPointRelation(quest))
        if (const WorldPointData* point = story.GetWorldPointData(relation.worldPointUid);
            point && point->pointType == WorldPointType::Field)
            return RowOf::Stage(point->stageId);
    return nullptr;
}

List<Ptr<RewardGenData>> RewardsOfQuest(const Quest& quest) {
    if (quest.Group().Data().type == QuestGroupData_Type::SpecialQuest) return OfSpecialQuest(quest);
    const AchievementData* reward = RowOf::Achievement(quest.Data().rewardAchievementId);
    List<Ptr<RewardGenData>> rewards = reward ? reward->rewardGens : List<Ptr<RewardGenData>>(Empty);
    if (const StageData* battle = BattleOfQuest(quest)) {
        const auto loot = UIStageInfo::ConvertRewardGenList(battle->rewardGens);
        rewards.insert(rewards.end(), loot.begin(), loot.end());
    }
    return rewards;
}

bool IsPaidByChapter(const Quest& quest) {
    const SpecialQuestManager::RunningPack pack = PackOf(quest);
    // A replay has to be ruled out here, because its reward list is empty too and would otherwise
    // look like a step that the chapter pays.
    return pack.data && IsToldInSteps(*pack.data) && !SpecialQuestSchemaUtil::IsPlayedAgain(*pack.data, *pack.schema) &&
           RewardsOfQuest(quest).empty();
}

}  // namespace game
