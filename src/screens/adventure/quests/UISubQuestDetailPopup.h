#pragma once

#include "account/adventure/Entity.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIModelViewer;
class UIQuestObjectiveList;
class UIRewardGenList;
class UISubQuestUnlockConditionList;

/// One quest in all its parts: who asks, what for, how far it has come or what it waits for, and what it brings.
class UISubQuestDetailInfo : public Component {
    COMPONENT(UISubQuestDetailInfo, Component)
public:
    void Show(Quest& quest);
    void Hide();
    /// Walks there, when the player agrees to where that is.
    void Move() { Go(nullptr); }
    void Go(const Func<void()>& setOut);  // hears once he has agreed

private:
    void ShowLists();

    Ref<UILabel> labelTitle, labelDesc;
    Ref<UITexture> texBackground;
    Ref<UIModelViewer> host;
    Ref<GameObject> lamp;  // stands there where nobody asks
    Ref<UIQuestObjectiveList> objectiveList;
    Ref<UISubQuestUnlockConditionList> unlockConditionList;
    Ref<GameObject> stateUnlocked;  // in place of both while nobody has said yes to it
    Ref<UILabel> labelWhere;
    Ref<UIRewardGenList> rewardList;
    Ref<GameObject> rewardHeading;
    UISwitcherByBool btnMoveSwitcher;         // on: it isn't locked
    UISwitcherByBool switcherCanWalk;         // the touch would be heard
    UISwitcherByBool switherRewardListEmpty;  // on: the chapter pays, not this step

    Quest* _quest = nullptr;
};

class UISubQuestDetailPopup : public UIPopupBase {
    COMPONENT(UISubQuestDetailPopup, UIPopupBase)
public:
    /// Null when it can't be shown.
    static UISubQuestDetailPopup* Show(Quest& quest, UIPopupCallback callback = nullptr);

private:
    Ref<UISubQuestDetailInfo> info;
};

struct QuestBookViewUtil {
    /// Asks whether to go all the way to the quest's field. For a locked one the callback never hears.
    static void ShowMoveToWorldQuestDestPopup(const Quest& quest, const Ptr<Entity>& entity, UIPopupCallback callback);
};

}  // namespace game
