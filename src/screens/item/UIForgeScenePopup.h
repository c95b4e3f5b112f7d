#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "engine/object/Routine.h"
#include "ui/FadedPanels.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISprite;
class UIWidget;
}  // namespace engine

namespace game {

class ForgeView;
class UIEffectItemUpgradeResult;
enum class UISoundType : int32_t;

/// What is seen between a button of the forge and its result: the panels step aside, the thing hangs in the light, and whoever works here
/// strikes it until it shines. Under three seconds.
///
/// One run owns all that it changes. Whoever leaves in the middle finds panels, figures and touches as they were.
class UIForgeScenePopup : public UIPopupBase {
    COMPONENT(UIForgeScenePopup, UIPopupBase)
public:
    /// `result` opens in the flash at the end; at once when there is nothing to be seen. Never when the forge was left before. What goes
    /// into the thing is seen to.
    static void Play(ForgeView& view, const Ptr<ItemSchema>& item, UISoundType sound, Func<void()> result,
                     const GameResources& costs = Empty);

protected:
    void OnDestroy() override;

private:
    Routine Run(UISoundType sound);

    Ref<UISprite> sprThing;
    Ref<UIWidget> flash;
    Ref<UIEffectItemUpgradeResult> upgradeEffect;
    FadedPanels panels;
    Ref<ForgeView> view;
};

}  // namespace game
