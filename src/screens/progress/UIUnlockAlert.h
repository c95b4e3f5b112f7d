#pragma once

#include "engine/object/Routine.h"
#include "ui/UIAlert.h"

namespace game {

/// Tells of opened contents in passing, one after the other.
class UIUnlockAlert : public UIAlertBase {
    COMPONENT(UIUnlockAlert, UIAlertBase)
public:
    static void Push(int32_t id);
    static void Show();
    static void Close();
    void StopShowOneByOne();
    void SetText(const String& text);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine ShowOneByOne();
    Ref<UILabel> label;
    RoutineHandle _showOneByOneCoroutine;
};

}  // namespace game
