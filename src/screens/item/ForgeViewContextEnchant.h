#pragma once

#include "screens/item/ForgeView.h"
#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemCompareInfo.h"

namespace engine {
class UISlider;
class UISprite;
}  // namespace engine

namespace game {

class UIProgressBarFiller;

/// Feeds one thing with others, or with a number of whetstones. What would come of it is seen before anything is given away.
///
/// Gear, runes, el-stones and pets are fed alike: each has a mode of its own, which differs by the tabs of what it takes.
class ForgeViewContextEnchant : public ForgeViewContext {
    COMPONENT(ForgeViewContextEnchant, ForgeViewContext)
public:
    static constexpr int32_t MaxMaterials = 20;

    void OnAccountChanged() override;

    void OnEnchant();
    void ShowFilterPopup();
    void OnChangeMaterialListFilterTab(const String& tab);
    void OnSelectedMaterial(UIItemAllInOneListElem& elem);
    void OnUnselectedMaterial(UIItemAllInOneListElem& elem);
    void OnSelectedEnchantStone(UIItemListElem& elem);
    void OnChangedCountValue();
    void AddedEnchantStoneBtn() { SetStoneCount(stoneCount + 1); }
    void SubtractEnchantStoneBtn() { SetStoneCount(stoneCount - 1); }
    /// Where there are more of the chosen one.
    void FindStone();
    /// So many stones bring the thing to that level, or to the top one of its rarity.
    static int32_t CountStonesTo(int32_t level, const ItemSchema& item, int32_t expOfStone);

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;
    /// It has gained a level: it is seen how, and then what has become of it.
    virtual void ShowEnchanted(const Ptr<ItemSchema>& before, const List<Ptr<ItemSchema>>& materials);

    Ptr<ItemSchema> _targetEquip, _afterTargetEquip;  // the player's own, and a copy as it would be

private:
    String& StartupId() const;
    bool UsesStones() const { return filter->EquipType() == "EnchantStone"; }
    int32_t StoneKind() const;
    void RenewForEnchantMode();
    void RenewMaterials();
    void RenewAndKeep();
    void Enchant();
    /// The kind that is to be chosen; 0: the first that there is.
    void RenewStones(int32_t wantedType = 0);
    /// Nobody wears it, and the thing takes it.
    List<Ptr<ItemSchema>> Food() const;
    void SetStoneCount(int32_t count);
    void ShowStoneCount();
    /// What is chosen flies to the thing that it will feed.
    void Fly(const GameObject& from, const ItemSchema& item);
    List<Ptr<ItemSchema>> Materials() const;
    /// What it would become, and what that costs.
    void RefreshPreview(bool isInstant);

    Ref<UITabString> tabMaterialList;
    Ref<UIItemAllInOneInfo> infoBeforeTargetEquip, infoAfterTargetEquip;
    Ref<UIItemCompareInfo> compareInfo;  // what it would do better
    Ref<UIProgressBarFiller> barFillerExp;
    Ref<UILabel> labelEnchantCostGold, labelEmptyMaterialMsg, labelGainedExp;
    Ptr<UISwitcherByBool> switcherHasEnchantMaterialEquip, switcherIsMaxLevel, switcherCanEnchantExcludeCost, switcherCanEnchantByCost,
        switcherCanEnchant, isSwitcherShowEnchantStoneList;
    Ptr<UISwitcherByBool> switcherIsFromCart;  // what it takes: no boss leaves side glass
    List<Ref<UISprite>> flyingThings;          // so many at a time
    Ref<GameObject> targetEquipObj;
    Ref<UIItemAllInOneList> listMaterialEquip;
    Ref<UILabel> labelSelectedMaterialNum;
    Ref<UIItemList> listMaterialEnchantStone;
    Ref<UISlider> sliderEnchantStoneAmount;
    Ref<UILabel> labelUseEnchantStoneCount;

    Ptr<EquipFilterContext> filter;
    Ptr<ItemSchema> stone;
    int32_t stoneCount = 0, mostStones = 0;
    size_t flights = 0;
    bool isRenewing = false;  // many selections end at once: the preview waits until all have
};

// Each is opened by its own name, and drawn by its own layout.
class ForgeViewContextRuneEnchant : public ForgeViewContextEnchant {
    COMPONENT(ForgeViewContextRuneEnchant, ForgeViewContextEnchant)
};
class ForgeViewContextElStoneEnchant : public ForgeViewContextEnchant {
    COMPONENT(ForgeViewContextElStoneEnchant, ForgeViewContextEnchant)
};
class ForgeViewContextPetEnchant : public ForgeViewContextEnchant {
    COMPONENT(ForgeViewContextPetEnchant, ForgeViewContextEnchant)
protected:
    void ShowEnchanted(const Ptr<ItemSchema>& before, const List<Ptr<ItemSchema>>& materials) override;
};

}  // namespace game
