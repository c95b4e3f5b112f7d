#pragma once

#include <optional>

#include "ui/resource/UIResourceInfo.h"

namespace game {

struct ShopData;

/// What a screen tells of a thing beside the record.
struct UIGameResourceInfoParam : UIParam {
    int32_t shopType = 0;        // the shop that sells it: the resource's tag is the product's id
    int32_t shopProductId = -1;  // for the words about its options
    int32_t requiredQuantity = 0;
    int32_t buyCnt = 1;  // the price of so many is shown
    int32_t minEquipmentPoten = -1, maxEquipmentPoten = -1;
};

/// One cost or reward of any kind: picture, amount, name. Of a shop's goods also the price, what they wait for, and how long they are
/// sold.
///
///     infoPrice->SetSource(GameResourceDataUtil::MakePointCost(GameResourceType::Gold, 500));
///
/// A cost that the player can't pay is red.
class UIGameResourceInfo : public UIResourceInfo<GameResourceData> {
    COMPONENT(UIGameResourceInfo, UIResourceInfo<GameResourceData>)
    LAYOUT_ASKS((None, Point, RequiredPoint, RemainedShopProductNum, Amount, RequiredAmount, BuyableDate, ShopOpName, DiscountDate,
                 DiscountRate),
                (Always, IfHasEnoughPoint, IfHasNotEnoughPoint, IfHasRemainedShopProductNum, IfHasNotRemainedShopProductNum,
                 IfHasEnoughAmount, IfHasNotEnoughAmount, IfHasInfinityShopProductNum, IfHasDiscountRate = 10, IfHasNotDiscountRate,
                 IfEquipmentTypeExceptTreasure = 15, IfIsRozoSupportAccumReward, IfHasItemPickTag = 20))
public:
    int32_t RequiredPoint = 0, RequiredAmount = 0;  // what the screen asks for; drawn with the next refresh

    const game::ShopData* ShopData() const;  // null without a shop
    int32_t GetRemainedShopProductNum() const;

    // Of goods, as time goes by.
    void SetRemainedDiscountTimeString(int64_t remainedTime);
    void SetBuyableRangeString(int64_t startTime, int64_t endTime);
    void SetRemainedBuyableTimeString(int64_t remainedTime);
    void SetBuyableUnlimitedString();

    /// Reward screens light it up: with a UIEffectTexture on it. Every refresh puts it out.
    GameObject* RewardGlowTexture() const { return rewardGlowTexture.Get(); }

protected:
    void OnRefresh() override;

private:
    void ShowWhetherPayable();
    void ShowOnButton(bool lacks);
    void ShowGoods(const UIGameResourceInfoParam& param, const game::ShopData& shop);
    Ptr<GameResourceData> PriceOf(const UIGameResourceInfoParam& param, const game::ShopData& shop, bool excludeDiscount) const;
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType value) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType condition) const;
    String ShopOpName() const;
    const UIGameResourceInfoParam* Options() const { return GetParamAs<UIGameResourceInfoParam>(); }

    Ref<UIGameResourceInfo> priceInfo, shopPriceExcludingDiscountInfo;
    Ref<GameObject> specialRankObjectiveObj;
    Ref<GameObject> effectTexture, rewardGlowTexture;
    Ref<UILabel> labelUnlockCond, labelBuyableRange, labelRemainedDiscountTime;
    std::optional<Color> payable;  // the amount's own colour, while another shows that it can't be paid
    bool isPaled = false;          // the button around
};

}  // namespace game
