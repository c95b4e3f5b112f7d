#pragma once

#include "ui/UIList.h"
#include "ui/resource/UIResourceInfo.h"

namespace game {

/// A kind of thing that may be won, with how much of it.
class UIRewardGenInfo : public UIResourceInfo<RewardGenData> {
    COMPONENT(UIRewardGenInfo, UIResourceInfo<RewardGenData>)
protected:
    void OnRefresh() override;

private:
    Ref<GameObject> specialRankObjectiveObj, limitedRaidRewardObj;  // marks of rewards for a perfect battle, and for a raid's few
    Ref<GameObject> perhaps;                                        // of those that don't always come
};

class UIRewardGenListElem : public UIRewardGenInfo {
    COMPONENT(UIRewardGenListElem, UIRewardGenInfo)
public:
    using UIRewardGenInfo::SetSourceOnly;
    UISource<RewardGenData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIRewardGenInfo::SetSourceOnly(source, param);
    }
};
class UIRewardGenList : public UIList<UIRewardGenListElem, RewardGenData> {
    COMPONENT(UIRewardGenList, UIList<UIRewardGenListElem, RewardGenData>)
protected:
    /// Of a group only some come: each of it is shown with its share of the chance.
    List<Value> DoFilter(const List<Value>& rewards) override;
};

/// What only a perfect battle gives comes first, then money, then things; equipment last, and the rarest of it first.
struct UIRewardGenListSorter {
    static void DefaultSorter(List<Ptr<RewardGenData>>& rewards);
};

}  // namespace game
