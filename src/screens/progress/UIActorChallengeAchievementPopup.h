#pragma once

#include "screens/progress/UIAchievementInfo.h"
#include "ui/UIPopupBase.h"

namespace game {

class UIModelViewer;

/// What one hero has set himself to do, and the rewards for having done much of it.
class UIActorChallengeAchievementPopup : public UIPopupBase {
    COMPONENT(UIActorChallengeAchievementPopup, UIPopupBase)
public:
    static void Show(int32_t race, UIPopupCallback callback);

private:
    void Init(int32_t race);
    void Refresh();

    Ref<UILabel> labelTitle, labelCompletedCount;
    Ref<UIModelViewer> modelViewer;
    Ref<UIAchievementList> listAchievement, listCompleteAchievement;  // the second counts how many of the first are done
    int32_t race = 0;
};

}  // namespace game
