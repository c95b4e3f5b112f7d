#pragma once

#include "data/ForgeRecords.h"
#include "screens/item/ForgeView.h"
#include "screens/item/UIItemMixResultInfo.h"
#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// Several things are given away, and something else comes of them: materials of gear and runes, or one better charm, pet or piece of lamp
/// glass of several. Modes differ by what they take, how many, and what becomes of it.
class ForgeViewContextPick : public ForgeViewContext {
    COMPONENT(ForgeViewContextPick, ForgeViewContext)
public:
    void ChangeFilter(const String& tab);
    void ShowFilterPopup();
    void OnSelectedMaterial(UIItemAllInOneListElem& elem);
    void OnUnselectedMaterial(UIItemAllInOneListElem& elem);
    /// Does it.
    void Go();
    void OnAccountChanged() override;

protected:
    void ResetPrivateVariables() override {
        order = nullptr;
        isRenewing = false;
    }
    void OnEnter() override;

    virtual String& StartupId() const { return Param()->prevContextEquipId; }
    virtual bool Takes(const ItemSchema&) const { return false; }
    /// Where nobody has many, whoever misses one sees that it is locked.
    virtual bool ShowsLocked() const { return false; }
    /// So many at most; 0 while nothing says so yet.
    virtual int32_t Most(const List<Ptr<ItemSchema>>&) const { return 0; }
    virtual bool IsEnough(const List<Ptr<ItemSchema>>& chosen) const { return !chosen.empty(); }
    /// Whether a thing may join those that were chosen. Tells the player why not.
    virtual bool CanJoin(const ItemSchema&, const List<Ptr<ItemSchema>>&) const { return true; }
    virtual GameResources CostsOf(const List<Ptr<ItemSchema>>&) const { return Empty; }
    virtual GameResources Preview(const List<Ptr<ItemSchema>>&) const { return Empty; }
    /// What it will be, where that isn't known to the letter: its kind, and its level.
    virtual std::pair<String, String> Promise(const List<Ptr<ItemSchema>>&) const { return {}; }
    virtual void Run(const List<Ptr<ItemSchema>>&) {}
    /// The choice has changed.
    virtual void ShowChoice(const List<Ptr<ItemSchema>>&) {}
    static void Alert(const char* key);
    String Filter() const { return tabFilter ? tabFilter->Source() : String(Empty); }
    void Renew();
    void RenewAndKeep();

private:
    List<Ptr<ItemSchema>> Things() const;
    /// Of what it takes, heroes wear some, or it is locked.
    bool AreInUse() const;
    void SayWhyEmpty();
    List<Ptr<ItemSchema>> Chosen() const;
    void Refresh();

    Ref<UITabString> tabFilter;
    Ref<UIItemAllInOneList> listMaterials;
    Ref<UIGameResourceList> listRewards;
    Ref<UILabel> labelGoldCost, labelSelectedMaterialNum, labelRewardKind, labelRewardLevel, labelNoMaterials;
    Ref<UIItemInfo> selectedItemTooltip;
    Ptr<UISwitcherByBool> switcherByHasMaterials, switcherHasSelectedMat, switcherCanGo;
    Ptr<UISwitcherByString> switcherBySource;
    Ptr<EquipFilterContext> order;
    bool isRenewing = false;
};

/// Takes apart what nobody wears.
class ForgeViewContextDisassemble : public ForgeViewContextPick {
    COMPONENT(ForgeViewContextDisassemble, ForgeViewContextPick)
public:
    static constexpr int32_t MaxSelectableMatsNum = 10;

protected:
    String& StartupId() const override { return Param()->disassembleContextParam.startupMaterialId; }
    bool Takes(const ItemSchema& item) const override;
    int32_t Most(const List<Ptr<ItemSchema>>&) const override { return MaxSelectableMatsNum; }
    GameResources CostsOf(const List<Ptr<ItemSchema>>& chosen) const override;
    GameResources Preview(const List<Ptr<ItemSchema>>& chosen) const override;
    void Run(const List<Ptr<ItemSchema>>& chosen) override;

private:
    void TakeApart(const List<Ptr<ItemSchema>>& chosen);
};
class ForgeViewContextRuneDisassemble : public ForgeViewContextDisassemble {
    COMPONENT(ForgeViewContextRuneDisassemble, ForgeViewContextDisassemble)
protected:
    String& StartupId() const override { return Param()->runeDisassembleContextParam.startupMaterialId; }
};

/// Makes one of several. The first that is chosen says of which rarity the others have to be.
class ForgeViewContextMix : public ForgeViewContextPick {
    COMPONENT(ForgeViewContextMix, ForgeViewContextPick)
protected:
    String& StartupId() const override { return Param()->mixContextParam.startupMaterialEquipId; }
    bool Takes(const ItemSchema& item) const override;
    bool ShowsLocked() const override { return true; }
    int32_t Most(const List<Ptr<ItemSchema>>& chosen) const override;
    bool IsEnough(const List<Ptr<ItemSchema>>& chosen) const override { return !chosen.empty() && int32_t(chosen.size()) == Most(chosen); }
    bool CanJoin(const ItemSchema& item, const List<Ptr<ItemSchema>>& chosen) const override;
    GameResources CostsOf(const List<Ptr<ItemSchema>>& chosen) const override;
    std::pair<String, String> Promise(const List<Ptr<ItemSchema>>& chosen) const override;
    void Run(const List<Ptr<ItemSchema>>& chosen) override;
    void ShowChoice(const List<Ptr<ItemSchema>>& chosen) override;
    /// 0 charms, 1 lamp glass, 2 pets.
    virtual int32_t MixKind() const { return 0; }

private:
    void Mix(const List<Ptr<ItemSchema>>& chosen);
    Ref<UIItemMixResultInfo> infoResult;
    Ref<UIEffectItemMixSelect> selectEffect;
    size_t chosenBefore = 0;
};
class ForgeViewContextElStoneMix : public ForgeViewContextMix {
    COMPONENT(ForgeViewContextElStoneMix, ForgeViewContextMix)
protected:
    String& StartupId() const override { return Param()->elStoneMixContextParam.startupMaterialElStoneId; }
    int32_t MixKind() const override { return 1; }
};
class ForgeViewContextPetMix : public ForgeViewContextMix {
    COMPONENT(ForgeViewContextPetMix, ForgeViewContextMix)
protected:
    String& StartupId() const override { return Param()->petMixContextParam.startupMaterialPetId; }
    int32_t MixKind() const override { return 2; }
};

}  // namespace game
