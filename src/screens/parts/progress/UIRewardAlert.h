#pragma once

#include "engine/object/Routine.h"
#include "ui/UIAlert.h"
#include "ui/UISwitcher.h"

namespace game {

/// That something has come, told in passing where a popup would be too much. Whoever gives it may say a sentence with it, or without any
/// gift.
class UIRewardAlert : public UIAlertBase {
    COMPONENT(UIRewardAlert, UIAlertBase)
public:
    static void Show(const String& text, bool useSound);
    static void Say(const String& words, const String& gift);
    static void Close();
    void SetText(const String& text, const String& words = Empty);
    /// Somebody speaks, a scene plays or a lesson is given: what comes by itself waits. Under the shade nobody could read it.
    static bool IsStageTaken();
    static bool IsShowing();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    static void ShowSoon(const String& text, const String& words);
    Routine ShowWhenFree(String text, String words);

    Ref<UILabel> label, labelWords, labelGift;
    Ptr<UISwitcherByBool> switcherIsSaid;
    RoutineHandle waiting;
};

}  // namespace game
