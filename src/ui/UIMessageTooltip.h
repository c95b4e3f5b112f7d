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

protected:
    /// It goes with what it tells about, whatever has closed that.
    void OnUpdate() override;

private:
    Ref<UILabel> labelTitle, labelMsg;
    Ref<GameObject> _target;
};

}  // namespace game
