#pragma once

#include "account/adventure/Quest.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIModelViewer;
class UIRewardGenList;

/// Somebody asks for a favour.
class UIQuestAcceptancePopup : public UIPopupBase {
    COMPONENT(UIQuestAcceptancePopup, UIPopupBase)
public:
    /// Yes: he agrees.
    static void Show(const Quest& quest, UIPopupCallback callback);

private:
    void Init(const Quest& quest);

    Ref<UILabel> labelName, labelDesc;
    Ref<UIModelViewer> host;  // who asks
    Ref<UIRewardGenList> rewardsList;
};

}  // namespace game
