#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

struct RaceData_CostumeCondData;

/// One thing that a costume waits for.
struct UIActorCostumeConditionInfoSource {
    const RaceData_CostumeCondData* condData = nullptr;  // null: worn from the start
    int32_t raceType = 0;
};
class UIActorCostumeConditionListElem : public UIInfo<UIActorCostumeConditionInfoSource> {
    COMPONENT(UIActorCostumeConditionListElem, UIInfo<UIActorCostumeConditionInfoSource>)
public:
    static String Words(const RaceData_CostumeCondData& cond);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelDesc;
    Ptr<UISwitcherByBool> switcherIsSatisfied;
};
class UIActorCostumeConditionList : public UIList<UIActorCostumeConditionListElem, UIActorCostumeConditionInfoSource> {
    COMPONENT(UIActorCostumeConditionList, UIList<UIActorCostumeConditionListElem, UIActorCostumeConditionInfoSource>)
public:
    /// All that this costume waits for; nothing where it isn't earned.
    void ListFor(int32_t raceType, int32_t costumeType);
};

}  // namespace game
