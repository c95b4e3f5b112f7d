#pragma once

#include "core/Game.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

/// Leads into another channel of the yard, by its number.
class UIChangePlazaChannelPopup : public UIPopupBase {
    COMPONENT(UIChangePlazaChannelPopup, UIPopupBase)
public:
    static void Show();
    void Change();

private:
    void Init();
    bool CheckValidChannel() const;
    int32_t GetChannelId() const;  // 0: what is written is no number

    Ref<UIInput> inputTargetChannel;
    Ref<UILabel> labelCurrentServer, labelCurrentChannel;
    Ptr<UISwitcherByBool> switcherChangeBtn;
};

}  // namespace game
