#pragma once

#include "core/Game.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UITexture;
struct TextureAsset;
}  // namespace engine

namespace game {

/// Pictures and words about what a great boss does, one after the other.
class UIArenaTipPopup : public UIPopupBase {
    COMPONENT(UIArenaTipPopup, UIPopupBase)
public:
    static void Show(int32_t gameType);
    void MovePrev() { Turn(-1); }
    void MoveNext() { Turn(1); }

private:
    struct Tip {
        String text, image;
    };
    void Init(int32_t gameType);
    void Turn(int32_t step);
    void SetTip(int32_t tipNo);

    Ref<UILabel> labelText;
    Ref<UITexture> texImage;
    Ptr<UISwitcherByBool> switcherByHasTip, switcherByHasPrevTip, switcherByHasNextTip;
    List<Tip> _tips = Empty;
    int32_t _curTipNo = -1;
};

}  // namespace game
