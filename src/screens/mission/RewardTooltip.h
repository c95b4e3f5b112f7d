#pragma once

#include "ui/UITooltipOpener.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

/// What a reward is, in full, beside its tile.
class UIRewardGenInfoTooltip : public UITooltipBase {
    COMPONENT(UIRewardGenInfoTooltip, UITooltipBase)
public:
    void Show(UIRewardGenInfo& info);

private:
    Ref<UIRewardGenInfo> rewardGenInfo;
};

class UIRewardTooltipOpener : public UITooltipOpener {
    COMPONENT(UIRewardTooltipOpener, UITooltipOpener)
public:
    void ShowRewardGenInfoTooltip(UIRewardGenInfo& info);
};

}  // namespace game
