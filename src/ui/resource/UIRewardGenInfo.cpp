#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIRewardGenInfo, specialRankObjectiveObj, limitedRaidRewardObj)
MEMBERS(UIRewardGenListElem)
MEMBERS(UIRewardGenList)

void UIRewardGenInfo::OnRefresh() {
    if (!Source()) return;
    Draw(ResourceLook::Of(*Source()), *ResourceLook::ExampleOf(*Source()));
    const auto tag = GameResourceTag(Source()->tag);
    if (specialRankObjectiveObj) specialRankObjectiveObj->SetActive(tag == GameResourceTag::PerfectRank);
    if (limitedRaidRewardObj) limitedRaidRewardObj->SetActive(tag == GameResourceTag::LimitedRaidReward);
}

}  // namespace game
