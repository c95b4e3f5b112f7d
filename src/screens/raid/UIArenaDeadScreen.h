#pragma once

#include "battle/rules/actor/IActor.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// The player's hero has fallen among others: how long he may still be mended, and what that costs. The battle goes on behind it.
class UIArenaDeadScreen : public Component {
    COMPONENT(UIArenaDeadScreen, Component)
public:
    static constexpr const char* Path = "Ui/Prefab/Arena/UIArenaDeadScreen";
    /// In place of the one that is there.
    static void Show(IActor& fallen);
    static void Hide();

    void RequestRevive();
    void Retire();
    /// Out of the way, and back.
    void Slide();

protected:
    void OnUpdate() override;

private:
    void Init(IActor& fallen);

    Ref<UILabel> labelActorName, labelCountdown, labelReviveCrystal, labelFreeReviveCount, labelCrystalReviveCount;
    Ptr<UISwitcherByInt> btnRevive;  // 0: he gets up by himself, 1: for free, 2: for a price
    Ptr<UISwitcherByBool> switcherByIsLast;
    List<Ref<GameObject>> uiToHideWhenSlide;

    Ref<IActor> _actor;
    int64_t end = 0;  // client time until which he may be mended
    bool mayChoose = false, isAside = false;
    int32_t shown = -1;
};

}  // namespace game
