#pragma once

#include "data/ForgeRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UIItemCraftContextNotifier;
class UIItemInfo;

/// Something that can be made: what it is, and what is still to be learned for it.
class UIItemCraftInfo : public UIInfo<const ItemCraftData> {
    COMPONENT(UIItemCraftInfo, UIInfo<const ItemCraftData>)
    LAYOUT_ASKS((None, UnlockCond, UnlockHint, RamainedCraftCount = 10, MaxCraftCount), (Always, IfIsUnlocked, IfIsLocked, IfIsLimited))
public:
    /// "Kitchen level 4"; empty: it can be made.
    static String WhatIsMissing(const ItemCraftData& recipe);
    /// Whether it could be made at once, of what lies in the bag.
    static bool IsReady(const ItemCraftData& recipe);

protected:
    void OnRefresh() override;

private:
    Ref<UIItemInfo> infoItem;
    Ref<UIItemCraftContextNotifier> notifier;
};

class UIItemCraftListElem : public UIItemCraftInfo {
    COMPONENT(UIItemCraftListElem, UIItemCraftInfo)
};
class UIItemCraftList : public UIList<UIItemCraftListElem, const ItemCraftData> {
    COMPONENT(UIItemCraftList, UIList<UIItemCraftListElem, const ItemCraftData>)
};

struct UIItemCraftListSorter {
    using Sorter = Func<void(List<const ItemCraftData*>&)>;
    /// What the cook knows comes first, and of the rest what she will know next.
    static const Sorter& CookSorter();
};

}  // namespace game
