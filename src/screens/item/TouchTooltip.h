#pragma once

#include "ui/UITooltipOpener.h"
#include "ui/resource/UIGameResourceInfo.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

/// What a reward is, in full, beside its tile.
class UIRewardGenInfoTooltip : public UITooltipBase {
    COMPONENT(UIRewardGenInfoTooltip, UITooltipBase)
public:
    void SetSource(const Ptr<RewardGenData>& reward);

private:
    Ref<UIRewardGenInfo> rewardGenInfo;
    Ref<UILabel> labelHowMany;  // in full: on a tile there is no room for a range
};

/// The same of a cost or of what has been won, and where there is more.
class UIGameResourceInfoTooltip : public UITooltipBase {
    COMPONENT(UIGameResourceInfoTooltip, UITooltipBase)
public:
    void SetSource(const Ptr<GameResourceData>& resource);

private:
    Ref<UIGameResourceInfo> gameResourceInfo;
    Ref<UILabel> labelWhere;
    Ref<GameObject> rootWhere;  // around it
};

/// On a tile or a face, {"UITouchTooltip": {}} in a layout: a touch tells who or what that is. Where a touch chooses it, a long one does.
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
