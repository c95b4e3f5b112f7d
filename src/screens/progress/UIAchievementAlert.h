#pragma once

#include "engine/object/Routine.h"
#include "ui/UIAlert.h"

namespace game {

class UIAchievementInfo;

/// Tells in passing what the player has achieved, one after the other, once nothing else lies over his screen.
class UIAchievementAlert : public UIAlertBase {
    COMPONENT(UIAchievementAlert, UIAlertBase)
public:
    static void Push(int32_t aid);
    /// At once, whatever lies over the screen.
    static void Show(int32_t aid);
    static void Close();
    /// While somebody holds them back, alerts wait.
    static void Suppress(const Living& holder);
    static void Unsuppress(const Living& holder);
    static void ClearAllPendedAchievements();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    Routine ShowOneByOne();
    void Tell(int32_t aid);
    void FitSheet();
    void Interrupt();  // it comes once more if nobody can have read it
    int32_t told = 0;  // just now
    double toldAt = 0;
    Ref<UILabel> labelAchievementName, labelAchievementSetName, labelAchievementDesc;
    Ref<UIAchievementInfo> infoAchievement;  // with what it brings
    int fullHeight = 0;                      // of the sheet, with two lines of what was to be done
};

}  // namespace game
