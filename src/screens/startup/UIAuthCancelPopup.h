#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// Shown while another company signs the player in. After a while the player may stop waiting.
class UIAuthCancelPopup : public UIPopupBase {
    COMPONENT(UIAuthCancelPopup, UIPopupBase)
public:
    static UIAuthCancelPopup* Show(UIPopupCallback callback) {
        return ShowFromResource<UIAuthCancelPopup>("_Prefab/AuthCancelPopup", std::move(callback));
    }
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override { answer(result == UIPopupResult::Close || isTimeout); }

protected:
    void OnUpdate() override;

private:
    float timeout = 5, labelAnimationPeriod = 0.4f;  // seconds
    Ptr<UISwitcherByBool> switcherTimeout;
    Ref<UILabel> labelInProgress, labelCancel;

    float elapsedTime = 0;
    bool isTimeout = false;
};

}  // namespace game
