#pragma once

#include "data/RewardRecords.h"
#include "screens/parts/hero/UIActorCostumeConditionInfo.h"

namespace engine {
class UITexture;
}

namespace game {

struct ShopRewardGroupData;

struct UIActorCostumeInfoSource {
    int32_t raceType = 0, costumeType = 0;
    bool isLocked = false;

    /// For the player's own company.
    static Ptr<UIActorCostumeInfoSource> Of(int32_t raceType, int32_t costumeType);
};
struct UIActorCostumeInfoParam : UIParam {
    Ptr<ActorSchema> orgActorSchema;  // who would wear it
};

/// A costume: its picture, what it takes to have it, and how long it is sold.
class UIActorCostumeInfo : public UIInfo<UIActorCostumeInfoSource> {
    COMPONENT(UIActorCostumeInfo, UIInfo<UIActorCostumeInfoSource>)
    LAYOUT_ASKS((None, Name = 10, Desc = 12, ShopPrice = 20, ShopPriceExcludingDiscount, BuyableDate = 30, DiscountDate = 40, DiscountRate),
                (Always, IfIsLocked = 10, IfIsUsed = 30, IfIsNotUsed, HasCostume = 40, ShowBuyButton = 50, IfHasDiscountRate = 60,
                 IfHasNotDiscountRate, IfHasTimeRange = 70, IfHasNotTimeRange, CanUnlockByCondition = 80, CanNotUnlockByCondition,
                 HasDesc = 90, HasNotDesc))
public:
    /// What is paid now.
    static int32_t GetPrice(const ShopRewardGroupData* group, const RewardGenData* reward, int64_t timestamp);
    /// A discount without both ends holds at any time.
    static bool IsValidDiscountTimeRange(const ShopRewardGroupData* group, int64_t timestamp);
    /// False without both ends.
    static bool IsInSaleTime(const ShopRewardGroupData* group, int64_t timestamp);

protected:
    void OnRefresh() override;

private:
    friend class UICostumeWardrobe;
    FormatValue ValueOf(LabelFormatterValueType type) const;
    bool Holds(LabelFormatterConditionType type) const;

    Ref<UITexture> texCostumeImage;
    Ref<UIActorCostumeConditionList> conditionList;
    Ref<UILabel> labelBuyableRange, labelRemainedDiscountTime;
};

/// One of them, by its tag "Unlocked", "Locked", "InBuyableTime" or "InDiscountTime".
class UIActorCostumeListElem : public UIActorCostumeInfo {
    COMPONENT(UIActorCostumeListElem, UIActorCostumeInfo)
protected:
    void OnRefresh() override;
};
class UIActorCostumeList : public UIList<UIActorCostumeListElem, UIActorCostumeInfoSource> {
    COMPONENT(UIActorCostumeList, UIList<UIActorCostumeListElem, UIActorCostumeInfoSource>)
};

/// All costumes of one hero, and one of them tried on. The hero's own page and the collection show the same.
class UICostumeWardrobe : public Component {
    COMPONENT(UICostumeWardrobe, Component)
public:
    /// `costumeType` -1: what he wears.
    void Show(const Ptr<ActorSchema>& hero, int32_t costumeType);
    void Clear();
    /// After he has put it on.
    void Refresh();
    void OnSelectedActorCostume(UIActorCostumeListElem& element);
    /// Where it can be got.
    void ShowWhere();
    /// In full size, from where one can go on to his others, in the order of the data. `lookedAt` hears which one that is.
    void LookCloser(const Func<void(int32_t)>& lookedAt) const;
    /// His own first, then those that are earned, then those for sale by how much they are praised.
    static void Sort(List<Ptr<UIActorCostumeInfoSource>>& costumes);

    Ptr<UIActorCostumeInfoSource> Chosen() const { return chosen; }
    /// The hero in the chosen costume; null without one.
    Ptr<ActorSchema> TriedOn() const;
    Event<> ChosenEvent;
    Event<> TimeIsUpEvent;  // a sale or a discount is over

private:
    void Dress();
    void ShowTimes();

    Ref<UIActorCostumeList> listActorCostume;
    Ref<UIActorCostumeInfo> actorCostumeInfo;
    Ptr<ActorSchema> hero;
    Ptr<UIActorCostumeInfoSource> chosen;
};

}  // namespace game
