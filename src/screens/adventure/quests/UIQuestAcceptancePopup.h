#pragma once

#include "account/adventure/Quest.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;
class UIQuestObjectiveList;
class UIRewardGenList;

/// Somebody asks for a favour.
class UIQuestAcceptancePopup : public UIPopupBase {
    COMPONENT(UIQuestAcceptancePopup, UIPopupBase)
public:
    /// Yes: he agrees.
    static void Show(Quest& quest, UIPopupCallback callback);

private:
    void Init(Quest& quest);

    Ref<UILabel> labelName, labelDesc, labelPlace;
    Ref<UIModelViewer> host;  // who asks
    Ref<UIQuestObjectiveList> objectiveList;
    Ref<UIRewardGenList> rewardsList;
    Ref<GameObject> rewardHeading;
    UISwitcherByBool switcherRewardListEmpty;  // on: the chapter pays, not this step
};

}  // namespace game
