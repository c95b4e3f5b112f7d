#pragma once

#include "account/item/TraitLimits.h"
#include "screens/item/ForgeView.h"
#include "screens/item/UIItemDurChargePopup.h"
#include "screens/lesson/TutorialTypes.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// Refines one thing: it awakens with the help of a twin, one of its options becomes stronger, or turns into another.
class ForgeViewContextRefine : public ForgeViewContext {
    COMPONENT(ForgeViewContextRefine, ForgeViewContext)
public:
    void OnBuffOpSelected(UIItemBuffOpListElem& elem);
    /// One more of the same kind, which goes into it.
    void ChooseTwin();
    void Go();
    /// Mends what tries have worn out.
    void OnChargeBtn();
    void FindMaterial(UIGameResourceListElem& elem);
    /// All that the thing can do.
    void OnEquipInfoBtn();
    /// How this mode works.
    void OnDescBtn();
    void OnAccountChanged() override;

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;

    /// What the next try takes.
    struct Step {
        bool isPossible = false;
        GameResources costs = Empty;
        bool needsTwin = false, needsSameHeroes = false;
        int32_t chance = 1000;     // in thousandths
        int32_t withTwin = -1;     // the same with the twin that is chosen, where that is told beside it
        bool isKnown = true;       // that and the gain: they may depend on the twin
        String gain = Empty;       // what comes of it, or of a failure; where it says how far one is, it is told without a try, too
        bool isPotential = false;  // that is told as potential: it grows by less than its number shows
    };
    /// What is explained the first time that something can be done here.
    virtual TutorialStartCondType Lesson() const { return {}; }
    virtual String& StartupId() const { return Param()->prevContextEquipId; }
    virtual Step Next() const { return {}; }
    virtual void Run() {}
    virtual UIItemDurChargePopup::Wear Wear() const { return UIItemDurChargePopup::Wear::ByOptionChanges; }
    /// What a try takes of its durability, in words.
    virtual String WhatItWears() const { return Empty; }
    /// What the chosen option can turn into.
    virtual List<Ptr<ItemBuffOpResultData>> Candidates() const { return Empty; }
    virtual bool ChoosesOption() const { return true; }
    virtual bool IsOffered(int32_t /*position*/) const { return true; }
    virtual bool CanChoose(int32_t /*position*/) const { return true; }
    /// Why an option can't be chosen.
    virtual String Refusal(int32_t /*position*/) const { return Empty; }
    /// Whether anything can be tried, and what is said where nothing can.
    virtual void ShowLimits() {}
    /// After a try, once it was seen what came of it.
    void Refresh();
    /// `twin` went into it, if any did. `consolation` is said when it isn't better.
    void ShowOutcome(const Ptr<ItemSchema>& before, const Ptr<ItemSchema>& twin, bool isBetter, UISoundType tune,
                     const String& consolation);

    Ptr<ItemSchema> _item, _selectedMat;
    int32_t position = -1;  // of the chosen option
    bool isAtWork = false;  // the page tells nothing before the work does

private:
    void RefreshStep();
    void ListCandidates();
    /// What is said of this mode: "ui.forge.about.Awakening".
    String Words(const char* topic) const;

    Ref<UIItemInfo> itemInfo, infoTwin;
    Ref<UIItemBuffOpList> buffOpList, candidateBuffOpList;
    Ref<UIGameResourceList> costList;
    Ref<UILabel> goldCostLabel, successRateLabel, gainLabel, reqDurDescLabel;
    Ptr<UISwitcherByBool> canDoSwitcher, reqSameItemCostSwitcher, switcherHasTwin, switcherHasCandidates, switcherCanMend;
    List<int32_t> shownOps = Empty;  // that the thing had when they were listed
    bool isRenewing = false;
};

class ForgeViewContextAwakening : public ForgeViewContextRefine {
    COMPONENT(ForgeViewContextAwakening, ForgeViewContextRefine)
protected:
    TutorialStartCondType Lesson() const override { return TutorialStartCondType::SpecialCond_ItemAwakening; }
    String& StartupId() const override { return Param()->awakeningContextParam.startupEquipId; }
    Step Next() const override;
    void Run() override;
    bool ChoosesOption() const override { return false; }
    void ShowLimits() override;

private:
    Ptr<UISwitcherByBool> canAwakeningSwitcher;
};
class ForgeViewContextRuneAwakening : public ForgeViewContextAwakening {
    COMPONENT(ForgeViewContextRuneAwakening, ForgeViewContextAwakening)
protected:
    String& StartupId() const override { return Param()->runeAwakeningContextParam.startupEquipId; }
};

class ForgeViewContextPotenEnchant : public ForgeViewContextRefine {
    COMPONENT(ForgeViewContextPotenEnchant, ForgeViewContextRefine)
protected:
    TutorialStartCondType Lesson() const override { return TutorialStartCondType::SpecialCond_PotenEnchant; }
    String& StartupId() const override { return Param()->potenEnchantContextParam.startupPotentialEquipId; }
    Step Next() const override;
    void Run() override;
    UIItemDurChargePopup::Wear Wear() const override { return UIItemDurChargePopup::Wear::ByPotential; }
    bool CanChoose(int32_t position) const override;
    String Refusal(int32_t position) const override;
    String WhatItWears() const override;
    void ShowLimits() override;

private:
    /// The lowest in which the option can go on.
    int32_t RarityFor(int32_t position) const;

    Ptr<UISwitcherByBool> hasNotEnchantableOpSwitcher;
    Ref<UILabel> labelWhyNot, labelGainName;
};
class ForgeViewContextRunePotenEnchant : public ForgeViewContextPotenEnchant {
    COMPONENT(ForgeViewContextRunePotenEnchant, ForgeViewContextPotenEnchant)
protected:
    String& StartupId() const override { return Param()->runePotenEnchantContextParam.startupPotentialEquipId; }
};

class ForgeViewContextOpChange : public ForgeViewContextRefine {
    COMPONENT(ForgeViewContextOpChange, ForgeViewContextRefine)
protected:
    TutorialStartCondType Lesson() const override { return TutorialStartCondType::SpecialCond_OpChange; }
    String& StartupId() const override { return Param()->opChangeContextParam.startupOpChangeEquipId; }
    Step Next() const override;
    void Run() override;
    List<Ptr<ItemBuffOpResultData>> Candidates() const override;
    bool IsOffered(int32_t position) const override;
    bool CanChoose(int32_t position) const override;
    String Refusal(int32_t position) const override;
    String WhatItWears() const override;
    void ShowLimits() override;

private:
    /// Worn out, or the last change waits: nothing can be tried just now. None: something can be.
    TraitLimit Limit() const;

    Ptr<UISwitcherByBool> canChangeSwitcher, switcherHasOptions;
};
class ForgeViewContextRuneOpChange : public ForgeViewContextOpChange {
    COMPONENT(ForgeViewContextRuneOpChange, ForgeViewContextOpChange)
protected:
    String& StartupId() const override { return Param()->runeOpChangeContextParam.startupOpChangeEquipId; }
};

}  // namespace game
