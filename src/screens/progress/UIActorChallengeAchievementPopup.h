#pragma once

#include "screens/progress/UIAchievementInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UIGrid;
}

namespace game {

class UIModelViewer;

/// What one hero has set himself to do, and the rewards for having done much of it.
class UIActorChallengeAchievementPopup : public UIPopupBase {
    COMPONENT(UIActorChallengeAchievementPopup, UIPopupBase)
public:
    static void Show(int32_t race, UIPopupCallback callback);
    void OnChangeTab(const String& tab);
    void OnPrevPage() { Turn(-1); }
    void OnNextPage() { Turn(1); }

    /// Between one of those rewards and the next.
    struct ElemChain {
        Ref<GameObject> go, stateInProgress, stateWaitForComplete, stateCompleted;
        static const RecordType Type;
    };

private:
    void Init(int32_t race);
    void Refresh();
    void RefreshChain();
    void RenewList();
    void Turn(int32_t offset);

    Ref<UILabel> labelTitle, labelCompletedCount, labelPage;
    Ref<UITabString> tabMenu;
    Ref<UIModelViewer> modelViewer;
    Ref<UIAchievementList> listAchievement, listCompleteAchievement;  // the second counts how many of the first are done
    List<Ptr<ElemChain>> chains;
    Ref<UIGrid> chainGrid;
    Ptr<UISwitcherByBool> switcherHasAchievement, switcherIsCompleteTab, switcherHasPages, switcherHasPrevPage, switcherHasNextPage;
    int32_t race = 0;
};

}  // namespace game
