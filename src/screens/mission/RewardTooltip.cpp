#include "screens/mission/RewardTooltip.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIRewardGenInfoTooltip, rewardGenInfo)
MEMBERS(UIRewardTooltipOpener)
METHODS(UIRewardTooltipOpener, ShowRewardGenInfoTooltip)

void UIRewardGenInfoTooltip::Show(UIRewardGenInfo& info) {
    rewardGenInfo->SetSource(info.Source());
    SetTarget(info.Object());
}

void UIRewardTooltipOpener::ShowRewardGenInfoTooltip(UIRewardGenInfo& info) {
    HideAllTootips();
    if (auto* tooltip = Open<UIRewardGenInfoTooltip>()) tooltip->Show(info);
}

}  // namespace game
