#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
}

namespace game {

/// Whom a hero goes for when he fights by himself: an AITargetTacticsType.
class UITargetTacticsListElem : public UIInfo<int32_t> {
    COMPONENT(UITargetTacticsListElem, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
};
class UITargetTacticsList : public UIList<UITargetTacticsListElem, int32_t> {
    COMPONENT(UITargetTacticsList, UIList<UITargetTacticsListElem, int32_t>)
};

}  // namespace game
