#pragma once

#include "ui/UITooltipOpener.h"
#include "ui/resource/UIGameResourceInfo.h"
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

/// The same of a cost or of what has been won.
class UIGameResourceInfoTooltip : public UITooltipBase {
    COMPONENT(UIGameResourceInfoTooltip, UITooltipBase)
public:
    void Show(UIGameResourceInfo& info);

private:
    Ref<UIGameResourceInfo> gameResourceInfo;
};

/// On a tile: a touch tells what lies there. Where a touch chooses it, a long one does.
class UITouchTooltip : public UITooltipOpener {
    COMPONENT(UITouchTooltip, UITooltipOpener)
protected:
    void OnStart() override;

private:
    void Tell();
};

class UIRewardTooltipOpener : public UITooltipOpener {
    COMPONENT(UIRewardTooltipOpener, UITooltipOpener)
public:
    void ShowRewardGenInfoTooltip(UIRewardGenInfo& info);
};

}  // namespace game
