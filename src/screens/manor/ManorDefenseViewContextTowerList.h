#pragma once

#include "screens/manor/ManorDefenseView.h"
#include "screens/manor/TowerWidgets.h"

namespace game {

/// All towers that there are, to look at.
class ManorDefenseViewContextTowerList : public ManorDefenseViewContext {
    COMPONENT(ManorDefenseViewContextTowerList, ManorDefenseViewContext)
public:
    void OnSelectedTowerListElem(UITowerListElem& elem);
    void PlaceTowers();

protected:
    void OnEnter() override;

private:
    Ref<UITowerInfo> towerInfo;
    Ref<UITowerList> towerList;
};

}  // namespace game
