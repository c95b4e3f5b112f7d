#pragma once

#include "data/ForgeRecords.h"
#include "screens/item/ForgeView.h"
#include "screens/item/UIItemCraftInfo.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// Makes a thing by its recipe: first a shelf of what could be made, then the one thing, and what it takes.
///
/// Heroes' own weapons, weapons, clothes, jewels and runes are made alike, each in a mode of its own name.
class ForgeViewContextCraft : public ForgeViewContext {
    COMPONENT(ForgeViewContextCraft, ForgeViewContext)
public:
    enum class ModeType : int32_t { Select, Craft };
    String GetCurModeName() const { return _curMode == ModeType::Craft ? "Craft" : "Select"; }
    bool ChangeSelectMode() override;
    void OnViewBackgroundChanged() override;
    void OnAccountChanged() override;

    void OnSelectedEquipment(UIItemListElem& elem);
    void OnChangeEquipFilterTab(const String& tab);
    void OnChangeSubFilter(const String& key);
    /// Some things can do more for one hero. Whose it will be may be chosen, for a price.
    void OnSelectedHeroRace();
    void OnForgetHero() { ChooseHero(0); }
    /// Some recipes make one of several things, of which the player chooses.
    void OnSelectedTarget(UIItemListElem& elem);
    /// All that it may turn out to do.
    void LookCloser();
    void OnSelectedMaterial(UIGameResourceListElem& elem);
    void OnUnselectedMaterial(UIGameResourceListElem& elem);
    /// Goes where the chosen material can be got.
    void FindMaterial();
    void OnCraftExclusiveItem();
    /// How it is made, and what comes out.
    void PlayCraftEffect(const Ptr<ItemSchema>& item, Func<void()> seen);

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnCleanup() override;

private:
    /// What the parameter keeps for this mode.
    struct Kept {
        int32_t &target, &material, &focus;
        String& customItem;
    };
    Kept KeptForMe() const;
    void Make();
    const ItemCraftData* Recipe() const;
    /// A hero is paid with his cards. Where those are lacking and the recipe also sells the bonus that only he has, with that.
    ItemCraftData::Choice Choice() const;
    GameResources Costs() const;
    void ShowRecipes();
    void RenewEquipmentList();
    void ShowHint();
    void ShowTarget(int32_t itemType);
    void ChooseHero(int32_t race);
    void RenewMaterialList();
    void MarkEmptyPlace();
    void SelectMaterial(int32_t itemType);
    /// What is missing is what the player asks about next: where it can be got.
    void SelectMissingMaterial();
    int32_t SelectedMaterialType() const;

    Ptr<UISwitcherByString> switcherMode;
    Ref<UIItemList> listEquipments, listTarget;
    Ref<UITabString> tabRarityFilter, tabSubFilter;
    Ref<UIItemInfo> infoTargetEquipment;
    Ref<UIGameResourceList> listMaterial;
    Ref<UIItemCraftInfo> infoRecipe;
    Ref<UILabel> labelGoldCost;
    Ref<UIItemAllInOneInfo> infoTooltip;
    Ptr<UISwitcherByBool> switcherHasRecipe, switcherHasReady, switcherIsSelectedMaterial, switcherCanCraft, switcherCanSelectHero,
        switcherHasHero;
    Ref<UITexture> textureSelectedActorPort;
    Ref<UILabel> labelSelectedActorRaceName;

    ModeType _curMode = ModeType::Select;
    Ptr<ItemSchema> _targetEquipment;  // as it may turn out
    Ptr<ItemSchema> _customItemCost;   // the player's own, which goes into it
    Ref<UIGameResourceListElem> _selectedMatElem;
    int32_t _selectedRaceType = 0;  // for whom it is made; 0: chance decides
};

class ForgeViewContextExclusive : public ForgeViewContextCraft {
    COMPONENT(ForgeViewContextExclusive, ForgeViewContextCraft)
};
class ForgeViewContextRare : public ForgeViewContextCraft {
    COMPONENT(ForgeViewContextRare, ForgeViewContextCraft)
};
class ForgeViewContextRuneCraft : public ForgeViewContextCraft {
    COMPONENT(ForgeViewContextRuneCraft, ForgeViewContextCraft)
};

}  // namespace game
