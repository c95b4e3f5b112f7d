#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// Whom a hero goes for when he fights by himself: an AITargetTacticsType.
class UITargetTacticsListElem : public UIInfo<int32_t> {
    COMPONENT(UITargetTacticsListElem, UIInfo<int32_t>)
public:
    /// The sprite that stands for it where words have no room.
    static const char* SignOf(int32_t tactics);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    Ref<UISprite> sprSign;
};
class UITargetTacticsList : public UIList<UITargetTacticsListElem, int32_t> {
    COMPONENT(UITargetTacticsList, UIList<UITargetTacticsListElem, int32_t>)
public:
    /// All that the league knows, with one of them chosen; none when it is something else.
    void ShowChosen(int32_t tactics);
};

}  // namespace game
