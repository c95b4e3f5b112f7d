#pragma once

#include "screens/adventure/packs/UISpecialQuestPackInfo.h"
#include "screens/inn/InnView.h"

namespace game {

/// The inn's board. What can be taken now hangs in front; a touch on another paper brings that one there.
class InnViewContextSpecialQuest : public InnViewContext {
    COMPONENT(InnViewContextSpecialQuest, InnViewContext)
public:
    bool UseModelViewer() const override { return false; }  // the papers need the wall
    /// "Daily" or "Battle".
    void OnTab(const String& category);
    void OnSpecialQuestPackSelected(UISpecialQuestPackListElem& element);
    void OpenFrontPack();

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void EnterInternal();
    void RefreshQuestPackListAndCountLabel();
    void ShowFront(int32_t packType);
    void ShowSpecialQuestPackPopup(int32_t packType);
    void SetTimeEventSystem();
    int32_t MatrixId() const;

    Ref<UISpecialQuestPackList> questPackList;
    Ref<UISpecialQuestPackInfo> infoFront;
    Ref<UILabel> totalQuestPackCountLabel, remainedResetTimeLabel, remainedCompletesCountLabel;
    Ref<UITabString> tabFilter;
    Ptr<UISwitcherByBool> switcherHasQuestPack;
    int32_t frontPack = 0, frontPackOfOthers = 0;  // which hangs on the tab that is shut. 0: the first of the list
};

}  // namespace game
