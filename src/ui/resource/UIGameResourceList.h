#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "ui/UIList.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

class UIGameResourceListElem : public UIGameResourceInfo {
    COMPONENT(UIGameResourceListElem, UIGameResourceInfo)
public:
    using UIGameResourceInfo::SetSourceOnly;
    UISource<GameResourceData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIGameResourceInfo::SetSourceOnly(source, param);
    }
};

/// Costs or rewards, one panel each: `listReward->SetSourceList(rewards).Renew()`. In a layout: {"list": "listReward", "entry":
/// "ResourceEntry"}.
class UIGameResourceList : public UIList<UIGameResourceListElem, GameResourceData> {
    COMPONENT(UIGameResourceList, UIList<UIGameResourceListElem, GameResourceData>)
};

/// The orders of such lists. Each asks one question after the other until two things differ.
class UIGameResourceListSorter {
public:
    using Sorter = Func<void(GameResources&)>;
    using Comparison = int (*)(const GameResourceData& a, const GameResourceData& b);  // below 0: a comes first

    static const Sorter& ReportViewRewardSorter();
    static const Sorter& ShopCostumeProductSorter();
    static const Sorter& ShopMileageProductSorter();
    static const Sorter& ShopGuildPubProductSorter();
    static int Compare(const GameResourceData& a, const GameResourceData& b, std::span<const Comparison> comparisons);
    /// 0 for what should be bought now, 4 for what can't be.
    static int32_t GetCostumeShopSortPriority(const GameResourceData& costume);
};

}  // namespace game
