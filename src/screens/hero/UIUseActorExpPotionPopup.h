#pragma once

#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UISlider;
}

namespace game {

class UIActorInfo;
class UIProgressBarFiller;

/// How many jars of Polish at once, and what the hero would be after them. It changes nothing: who has opened it does.
class UIUseActorExpPotionPopup : public UIPopupBase {
    COMPONENT(UIUseActorExpPotionPopup, UIPopupBase)
public:
    using UseItemsCallback = Func<void(const Ptr<ItemSchema>& potion, int32_t count)>;
    static void Show(const Ptr<ActorSchema>& hero, const List<Ptr<ItemSchema>>& potions, int32_t selectedIndex, UseItemsCallback useItems,
                     UIPopupCallback callback);

    void OnSelectedItem(UIItemListElem& element);
    void OnAddedPotionBtn() { Choose(_usePotionCount + 1); }
    void OnSubtractPotionBtn() { Choose(_usePotionCount - 1); }
    void OnChangeCountValue();
    void OnUseItems();

    /// How many jars there is room for: those of the stock, or as many as lead to the highest level.
    static int32_t CountUsable(const ActorSchema& hero, int32_t expPerPotion, int32_t stock);
    /// The hero after so many.
    static Ptr<ActorSchema> After(const ActorSchema& hero, int32_t expPerPotion, int32_t count);

private:
    void Choose(int32_t count);
    void SetSlider();

    Ref<UITexture> texPortrait;
    Ref<UILabel> labelTitle, labelMaxLevel, labelBeforeLevel, labelAfterLevel, labelGain, labelRemainedStock;
    Ref<UISlider> sliderAmount;
    Ref<UIProgressBarFiller> barExp;
    Ref<UIItemList> itemList;
    Ref<UIActorInfo> actorInfo;

    Ptr<ActorSchema> hero, shown;
    Ptr<ItemSchema> potion;  // null once it was handed over
    int32_t _usePotionCount = 1, _maxPotionsAvailableCount = 1;
    UseItemsCallback _useItemsCallback;
    bool isSettingSlider = false;
};

}  // namespace game
