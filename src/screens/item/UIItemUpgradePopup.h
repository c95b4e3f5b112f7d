#pragma once

#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemCompareInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// What a thing was, and what has become of it.
class UIItemUpgradePopup : public UIPopupBase {
    COMPONENT(UIItemUpgradePopup, UIPopupBase)
public:
    /// Null when it can't open; the callback then hears Close.
    static UIItemUpgradePopup* Show(const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem, UIPopupCallback callback = nullptr);

    enum class Rose : uint8_t { Level, Rarity, Awakening, Potential };
    /// The greatest thing that has changed.
    static Rose WhatRose(const ItemSchema& oldItem, const ItemSchema& newItem);

private:
    void ShowOption(Rose what, const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem);
    /// False: the trait itself reads better than before.
    bool ShowPotential(const ItemBuffOpResultData& option, const ItemSchema& oldItem, const ItemSchema& newItem);

    Ref<GameObject> maxLevelEffectTarget;  // seen when it has grown as far as it can
    Ref<UIItemAllInOneInfo> oldItemInfo, newItemInfo;
    Ptr<UISwitcherByString> switcherByWhat;
    Ref<UIItemCompareInfo> compareInfo;       // all that a level has brought
    Ref<UIItemBuffOpCompareInfo> infoOption;  // the one that is new, or better
    Ref<GameObject> rootPotential;            // in its place, where it is better by less than one sees
    Ref<UILabel> labelPotentialOf, labelPotentialBefore, labelPotentialAfter;
};

}  // namespace game
