#pragma once

#include "ui/UIAlert.h"

namespace game {

/// That something has come, told in passing where a popup would be too much.
class UIRewardAlert : public UIAlertBase {
    COMPONENT(UIRewardAlert, UIAlertBase)
public:
    static void Show(const String& text, bool useSound);
    static void Close();
    void SetText(const String& text);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<UILabel> label;
};

}  // namespace game
