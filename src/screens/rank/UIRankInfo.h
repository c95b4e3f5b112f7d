#pragma once

#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UIRewardGenList;

/// A row of a ranking: whoever stands there, his score and his place. `RankDataSchemaUtil` works out names and places beforehand.
class UIRankDataInfo : public UIInfo<RankDataSchema> {
    COMPONENT(UIRankDataInfo, UIInfo<RankDataSchema>)
    LAYOUT_ASKS((None, Name = 100, Score, Rank), (Always, IsMyRank = 10, IsNotMyRank))
protected:
    void OnRefresh() override;
};

class UIRankDataListElem : public UIRankDataInfo {
    COMPONENT(UIRankDataListElem, UIRankDataInfo)
public:
    using UIRankDataInfo::SetSourceOnly;
    UISource<RankDataSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIRankDataInfo::SetSourceOnly(source, param);
    }
};
class UIRankDataList : public UIList<UIRankDataListElem, RankDataSchema> {
    COMPONENT(UIRankDataList, UIList<UIRankDataListElem, RankDataSchema>)
};

/// Where the player stands, so that his row can be marked.
struct UIRankRewardInfoParam : UIParam {
    int32_t rank = 0, total = 0;
};

/// What some places of a ranking are given: "No. 4 to 10".
class UIRankRewardInfo : public UIInfo<RankRewardData> {
    COMPONENT(UIRankRewardInfo, UIInfo<RankRewardData>)
    LAYOUT_ASKS((None, RankRewardRange, Rank = 10), (Always, IfInRank, IfHasRewards = 10))
public:
    static String BuildRange(const RankRewardData& row);

protected:
    void OnRefresh() override;

private:
    Ref<UIRewardGenList> rewardGenList;
};

class UIRankRewardListElem : public UIRankRewardInfo {
    COMPONENT(UIRankRewardListElem, UIRankRewardInfo)
public:
    using UIRankRewardInfo::SetSourceOnly;
    UISource<RankRewardData>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIRankRewardInfo::SetSourceOnly(source, param);
    }
};
class UIRankRewardList : public UIList<UIRankRewardListElem, RankRewardData> {
    COMPONENT(UIRankRewardList, UIList<UIRankRewardListElem, RankRewardData>)
public:
    /// Marks the row that pays for this place: of several that hold it only the first does. Place 0: none.
    void ShowFor(const List<Ptr<RankRewardData>>& rows, int32_t rank, int32_t total);
};

/// How a place has changed over time: points joined by lines, the best at the top. Lines stand at their left point and are as wide as a
/// sprite below them.
struct UIRankGraphUtil {
    /// `rankAt` says 0 where there was none; the line has a gap there. `refreshEntry` hears of every index.
    static void Refresh(const List<Ref<GameObject>>& trendRankPoints, const List<Ref<GameObject>>& trendRankLines,
                        int32_t maxTrendRankPoints, float trendRankGraphRadius, const Func<int32_t(int32_t index)>& rankAt,
                        const Func<void(int32_t index, int32_t rank)>& refreshEntry);
};

}  // namespace game
