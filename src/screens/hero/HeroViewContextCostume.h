#pragma once

#include "screens/hero/HeroView.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

/// What hangs in the hero's wardrobe, tried on at once.
class HeroViewContextCostume : public HeroViewContext {
    COMPONENT(HeroViewContextCostume, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    void OnChangeCostume();
    void OnBuyCostume() { BuyCostume(true); }
    /// As tall as the screen is wide.
    void ChangeOrientationPortrait();

protected:
    void OnStartup() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void TryOn();
    void ShowOffer();
    void BuyCostume(bool checkTime);
    void OpenPurchase();

    Ref<UICostumeWardrobe> wardrobe;
    Ref<UIGameResourceInfo> infoPrice;
    Ptr<UISwitcherByBool> switcherIsWorn, switcherIsOwned, switcherBuyButton;
};

}  // namespace game
