#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/notifier/UINotifier.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

class UIModelViewer;

struct CashShopProductContext : NotifierContextBase {
    List<CashShopProductType> productTypes;
    List<String> productIds;  // counts where there are no types
};
class UICashShopProductContextNotifier : public UINotifierEx<CashShopProductContext> {
    COMPONENT(UICashShopProductContextNotifier, UINotifierEx<CashShopProductContext>)
};

struct UICashShopProductInfoParam : UIParam {
    int32_t actorCardRaceType = 0;  // the hero whom the buyer has chosen; 0: none
};

/// One step of a package that goes on giving as the company grows.
struct UICashShopGrowStep {
    String productId;
    int32_t idx = 0;
};
class UICashShopGrowStepListElem : public UIInfo<UICashShopGrowStep> {
    COMPONENT(UICashShopGrowStepListElem, UIInfo<UICashShopGrowStep>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelCond;
    Ref<UIRewardGenInfo> infoReward;  // large, where it is all
    Ref<UIRewardGenList> listRewards;
};
class UICashShopGrowStepList : public UIList<UICashShopGrowStepListElem, UICashShopGrowStep> {
    COMPONENT(UICashShopGrowStepList, UIList<UICashShopGrowStepListElem, UICashShopGrowStep>)
};

/// What is sold for money: its poster, what is in it by now, and how the company stands with it.
class UICashShopProductInfo : public UIInfo<const CashShopProductData> {
    COMPONENT(UICashShopProductInfo, UIInfo<const CashShopProductData>)
    LAYOUT_ASKS((None, Name = 100, Desc1, Desc2, Desc3, Price, Desc4, Desc5, LimitType = 110, RemainedBuyCnt, MaxBuyCnt,
                 RemainedDailyRewardTime = 120, DailyRewardDuration = 130, DefaultBonusRate = 140, FirstBuyBonusRate, TotalBonusRate,
                 RawCrystalAmount, BonusCrystalAmount, TotalGrowRewardCnt = 151, CompletedGrowRewardCnt, ProductBanner1_EndTime = 205,
                 EndDate_Year = 230, EndDate_Month, EndDate_Day),
                (Always, IsAwkActorType, HasBonus = 10, HasNotBonus, HasFirstBuyBonus = 15, HasNotFirstBuyBonus, IsLimitedBuyCnt = 20,
                 IsNotLimitedBuyCnt, SoldOut = 30, NotSoldOut, HasRemainedDailyReward = 40, HasNotRemainedDailyReward, IsNormalReward = 50,
                 IsDailyReward, IsGrowReward, Preparing = 60, OnSale, Expired, IsBlockedInGroup = 70, IsNotBlockedInGroup,
                 HasEventBonus = 80, BoughtOnceBefore = 100, HasActorCardWildCard = 110, IsInProgress = 120,
                 IsNotInProgressAndSoldOut = 130, IsRepurcahseProduct = 140, HasSubReward = 150, HasBuyableTimeRange = 160,
                 HasNotBuyableTimeRange, IsBuyable = 200, IsNotBuyable, IsSeasonPass))
public:
    /// What a buyer gets at once, with all bonuses of this moment. Of a package for somebody who may or may not have a hero: what it is for
    /// this company.
    static List<Ptr<RewardGenData>> RewardsNow(const CashShopProductData& product);
    /// How much more Amber that is than the product's own, in percent: always, and with the first purchase of a month.
    static int32_t AmberBonusRate(const CashShopProductData& product);
    /// That the first purchase of each month brings more Amber, or when one does again. Empty where none does.
    enum class Length { Note, Sentence };
    static String FirstBuyWords(const CashShopProductData& product, Length length);

protected:
    void OnRefresh() override;

private:
    void ShowRewards();
    /// Of a package that is for one hero: he himself, awake, and what is in it for companies that stand otherwise with him.
    void ShowHero();
    /// What the pass opens, and for how long.
    void ShowSeason();
    void ShowDaysLeft();
    void ShowGroup();
    void SetTimes();
    void ShowWords();
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    void RefreshGroup();

    Ref<UITexture> texBanner;
    Ref<UISprite> sprIcon;
    Ref<UIRewardGenList> rewardGenList, dailyRewardGenList, seasonRewardList, otherRewardGenList;
    Ref<UIModelViewer> awkActorModelViewer;
    Ptr<UISwitcherByBool> switcherHasActor;
    Ref<UICashShopGrowStepList> growRewardList;
    Ref<UILabel> labelDDay, labelSeason, labelGroup, labelDaily;
    Ref<GameObject> rootDDay;
    Ref<UICashShopProductContextNotifier> notifier;
};

class UICashShopProductListElem : public UICashShopProductInfo {
    COMPONENT(UICashShopProductListElem, UICashShopProductInfo)
};
class UICashShopProductList : public UIList<UICashShopProductListElem, const CashShopProductData> {
    COMPONENT(UICashShopProductList, UIList<UICashShopProductListElem, const CashShopProductData>)
};

/// One package by itself, with its price. Closes with Yes when it was bought.
class UICashShopProductPopup : public UIPopupBase {
    COMPONENT(UICashShopProductPopup, UIPopupBase)
public:
    static void Show(const String& productId, UIPopupCallback callback);
    /// Tells the player why, when this company can't buy with money.
    static bool IsShopOpen(CashShopProductType type);
    void Buy();

private:
    void Init(const CashShopProductData& product);
    void RefreshInfos();

    Ref<UICashShopProductInfo> productInfoCommon;
    Ref<UILabel> labelReqTeamLevel, labelFirstBuy, labelRemainedEventTime;
    const CashShopProductData* _cashShopProductData = nullptr;
};

}  // namespace game
