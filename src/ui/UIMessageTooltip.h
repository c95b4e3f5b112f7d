#pragma once

#include "ui/UITooltipBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// A title and a few words beside something.
class UIMessageTooltip : public UITooltipBase {
    COMPONENT(UIMessageTooltip, UITooltipBase)
public:
    static UIMessageTooltip* Show(GameObject& target, const String& title, const String& msg, const Ptr<UITooltipParam>& option);
    void SetSource(const String& title, const String& msg);

private:
    Ref<UILabel> labelTitle, labelMsg;
};

}  // namespace game
