#pragma once

#include "screens/parts/item/UIItemList.h"
#include "screens/parts/team/TeamWidgets.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UIInput;
}

namespace game {

class UIModelViewer;

/// A new name for the company.
class UIChangeTeamNamePopup : public UIPopupBase {
    COMPONENT(UIChangeTeamNamePopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void OnTyped();
    void Enter();
    void Change();

private:
    Ref<UILabel> labelDesc, labelCost;
    Ref<UIInput> inputName;
    Ptr<UISwitcherByBool> siwtcherIsFree, switcherIsNew;
};

/// What others read of the company.
class UIChangeTeamDescPopup : public UIPopupBase {
    COMPONENT(UIChangeTeamDescPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void Change();
    /// A touch beside it may be a slip; "Not now" is none.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    bool HasOtherWords() const;
    Ref<UIInput> inputDesc;
};

/// Where the company comes from.
class UIChangeTeamCountryPopup : public UIPopupBase {
    COMPONENT(UIChangeTeamCountryPopup, UIPopupBase)
public:
    static void Show(const String& initialCountry, UIPopupCallback callback);
    /// "All", or the name of a ContinentType.
    void OnContinentSelected(const String& continent);
    void OnCountrySelected(UICountryListElem&) { RefreshChoice(); }
    void Confirm();

private:
    void RefreshChoice();

    String _country;
    Ptr<UISwitcherByBool> switcherIsNew;
    Ref<UITabString> tabContinents;
    Ref<UICountryList> listCountries;
};

/// The road so far.
class UITeamRecordPopup : public UIPopupBase {
    COMPONENT(UITeamRecordPopup, UIPopupBase)
public:
    static void Show();
    /// The quest that the company works on; empty: none.
    static String GetAdventureProgressString();

private:
    Ref<UILabel> labelDesc;
    Ref<UITeamRecordList> listTeamRecord;
};

/// Which pet stands beside the company's hero: any that the player has, also those that walk with a hero.
class UIPetSelectionPopup : public UIPopupBase {
    COMPONENT(UIPetSelectionPopup, UIPopupBase)
public:
    /// The callback hears what was chosen; null: none.
    static void Show(const String& selectTargetId, Func<void(UIPopupResult, const Ptr<ItemSchema>&)> callback);
    void OnSelectItem(UIItemListElem& element);
    void OnUnselectItem(UIItemListElem& element);

private:
    void Init(const String& selectTargetId);

    Ref<UIItemList> listItem;
    Ref<UILabel> labelName, labelDesc;
    Ref<UIModelViewer> modelViewer;
    Ptr<UISwitcherByBool> switcherHasPetItem, switcherHasSelectedPet;
    Ptr<ItemSchema> _selectedItem;
};

}  // namespace game
