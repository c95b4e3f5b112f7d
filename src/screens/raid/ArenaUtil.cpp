#include "screens/raid/ArenaUtil.h"

#include "data/ArenaRecords.h"
#include "data/RewardRecords.h"

namespace game {

List<Ptr<RewardGenData>> ArenaUtil::GetVisibleRewards(const RaidCardDegreeData& degree) {
    List<Ptr<RewardGenData>> visible = Empty;
    for (const auto& reward : degree.rewards)
        if (reward->type != int32_t(GameResourceType::HunterExp) && reward->type != int32_t(GameResourceType::GuildExp))
            visible.push_back(reward);
    return visible;
}

}  // namespace game
