#pragma once

#include "engine/object/Routine.h"
#include "ui/UIAlert.h"

namespace game {

/// That something has come, told in passing where a popup would be too much.
class UIRewardAlert : public UIAlertBase {
    COMPONENT(UIRewardAlert, UIAlertBase)
public:
    static void Show(const String& text, bool useSound);
    static void Close();
    void SetText(const String& text);
    /// Somebody speaks, a scene plays or a lesson is given: what comes by itself waits. Under the shade nobody could read it.
    static bool IsStageTaken();
    static bool IsShowing();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine ShowWhenFree(String text);

    Ref<UILabel> label;
    RoutineHandle waiting;
};

}  // namespace game
