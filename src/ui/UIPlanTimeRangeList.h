#pragma once

#include "data/PlanRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UIToggle;
}  // namespace engine

namespace game {

/// Opening hours: from when to when by the servers' clock, and whether it is just that time.
class UIPlanTimeRangeInfo : public UIInfo<PlanTimeRangeSchema> {
    COMPONENT(UIPlanTimeRangeInfo, UIInfo<PlanTimeRangeSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelTimeRangeOn, labelTimeRangeOff;  // the same words in two looks
    Ref<UIToggle> toggleTimeRange;
};
class UIPlanTimeRangeListElem : public UIPlanTimeRangeInfo {
    COMPONENT(UIPlanTimeRangeListElem, UIPlanTimeRangeInfo)
};
class UIPlanTimeRangeList : public UIList<UIPlanTimeRangeListElem, PlanTimeRangeSchema> {
    COMPONENT(UIPlanTimeRangeList, UIList<UIPlanTimeRangeListElem, PlanTimeRangeSchema>)
};

}  // namespace game
