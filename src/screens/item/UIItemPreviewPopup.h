#pragma once

#include "screens/item/UIItemCraftBuffOpGroupInfo.h"
#include "screens/parts/item/UIItemInfo.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISlider;
}

namespace game {

/// What a thing that isn't there yet can do. A piece of the collection can be looked at on every level, and with every potential.
class UIItemPreviewPopup : public UIPopupBase {
    COMPONENT(UIItemPreviewPopup, UIPopupBase)
public:
    /// As it may come out of the forge.
    static void ShowCraft(const Ptr<ItemSchema>& item, int32_t minPoten, int32_t maxPoten);
    /// `heroBonus` 0: nobody's.
    static void ShowCollected(int32_t itemType, int32_t heroBonus);
    /// Where potential rates and sliders meet: nothing is weaker than 30 %.
    static float RateAt(float slider) { return slider * 0.7f + 0.3f; }
    static int32_t LevelAt(float slider, int32_t maxLevel);

    // ---- the buttons ----
    void LowerLevel() { SetLevel(item->level - 1); }
    void RaiseLevel() { SetLevel(item->level + 1); }
    void SlideLevel();
    void LowerPotential() { SetPotential(rate - 0.01f); }
    void RaisePotential() { SetPotential(rate + 0.01f); }
    void SlidePotential();
    void ShowHeroes();
    void FindIt();

private:
    static UIItemPreviewPopup* Open(const Ptr<ItemSchema>& item);
    void SetLevel(int32_t level);
    void SetPotential(float newRate);
    void RefreshItemDetail();

    Ref<UIItemInfo> infoItem;
    Ref<UIItemCraftBuffOpGroupInfo> infoCraftBuffOpGroup, infoCraft;  // the second has the room that sliders take of the first
    Ref<UISlider> sliderEquipLevel, sliderEquipPoten;
    Ref<UILabel> labelEquipLevel, labelEquipPotenRate, labelEquipPotenRank;
    Ptr<UISwitcherByBool> switcherCanChange, switcherByPotenFixed, switcherHasHeroes;

    Ptr<ItemSchema> item;
    Ptr<UIItemCraftBuffOpGroupParam> about;
    float rate = 1;
    bool isRefreshing = false;  // sliders that are set tell, too
};

}  // namespace game
