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

static List<Ptr<RewardGenData>> OfSpecialQuest(const Quest& quest) {
    SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (!inn) return Empty;
    inn->RefreshSimple();
    for (const SpecialQuestManager::RunningPack& pack : inn->RunningQuestPacks()) {
        const auto at = std::ranges::find(pack.schema->gids, quest.Group().Data().groupId);
        if (at == pack.schema->gids.end()) continue;
        if (SpecialQuestSchemaUtil::IsPlayedAgain(*pack.data, *pack.schema)) return Empty;
        if (pack.data->questPackTrait & int32_t(SpecialQuestPackTrait::OneWayFlow)) {
            const SpecialQuestRewardData* step = pack.data->GetQuestStepReward(quest.Data().name);
            return step ? step->rewardGens : List<Ptr<RewardGenData>>(Empty);
        }
        const int32_t index = pack.schema->rewardIdxs.ValueAt(at - pack.schema->gids.begin(), -1);
        const Ptr<SpecialQuestRewardData> reward = index < 0 ? nullptr : pack.data->questRewardCandidates.ValueAt(index);
        return reward ? reward->rewardGens : List<Ptr<RewardGenData>>(Empty);
    }
    return Empty;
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
    if (const StageData* battle = BattleOfQuest(quest)) return UIStageInfo::ConvertRewardGenList(battle->rewardGens);
    if (quest.Group().Data().type == QuestGroupData_Type::SpecialQuest) return OfSpecialQuest(quest);
    const AchievementData* reward = RowOf::Achievement(quest.Data().rewardAchievementId);
    return reward ? reward->rewardGens : List<Ptr<RewardGenData>>(Empty);
}

}  // namespace game
