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
public:
    enum class LabelFormatterConditionType : int32_t { Always, IfIsUnlocked, IfIsLocked };
    enum class LabelFormatterValueType : int32_t { None, UnlockCond };
    using LabelFormatter = LabelFormatterBase<LabelFormatterValueType, LabelFormatterConditionType>;
    using Switcher = SwitcherBase<LabelFormatterConditionType>;

protected:
    void OnRefresh() override;

private:
    Ref<UIItemInfo> infoItem;
    Ref<UIItemCraftContextNotifier> notifier;
    List<Ptr<LabelFormatter>> labelFormatters;
    List<Ptr<Switcher>> switchers;
};
const EnumType* EnumNames(const UIItemCraftInfo::LabelFormatterConditionType*);
const EnumType* EnumNames(const UIItemCraftInfo::LabelFormatterValueType*);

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
