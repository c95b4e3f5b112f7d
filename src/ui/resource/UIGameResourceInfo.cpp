/*
 * Draws one cost, reward or product on a tile and keeps a cost's colour in step with what the
 * player owns. A refresh draws the record first, then tests whether it can be paid, then fills in
 * the shop's details if the screen named a shop, and last answers what the layout asks. Goods are
 * looked up by the resource's tag, which serves as the product id. The helpers read Source()
 * without a test of their own, so they rely on OnRefresh having returned early when there is none.
 */
#include "ui/resource/UIGameResourceInfo.h"

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/resource/PriceLook.h"

namespace game {

MEMBERS(UIGameResourceInfo, priceInfo, shopPriceExcludingDiscountInfo, specialRankObjectiveObj, effectTexture, rewardGlowTexture,
        labelUnlockCond, labelBuyableRange, labelRemainedDiscountTime, labelFormatters, switchers)
MAY_LACK(UIGameResourceInfo)

namespace {

/// What goods wait for. Those that wait for a raid don't say so.
String UnlockCondition(const ShopRewardGroupUnlockCond& condition) {
    // A kind without a case gives an empty text, and ShowGoods writes that too, which blanks the
    // label.
    switch (ShopRewardGroupUnlockCondType(condition.condType)) {
        case ShopRewardGroupUnlockCondType::ClearAreaId:
            return Localizer::LTFormat("code.uigameresourceinfo.2", StageDescTool::BuildWorldAreaName(condition.areaId));
        case ShopRewardGroupUnlockCondType::HasActor:
            return Localizer::LT("code.uigameresourceinfo.3");
        case ShopRewardGroupUnlockCondType::GuildLevel:
            return Localizer::LTFormat("code.uigameresourceinfo.5", condition.level);
        case ShopRewardGroupUnlockCondType::GuildWarRank:
            return Localizer::LTFormat("code.uigameresourceinfo.14", condition.rank);
        default:
            return Empty;
    }
}

// A zero at either end means that no period is set, and general words replace the dates. Otherwise
// both days are written as month and day without the year: 5 March to 12 March puts "3.5" and
// "3.12" into the range text. The end goes through LastDay first, because what is shown is a day
// and not the moment at which the discount stops.
String DiscountDays(const ShopRewardGroupData& group) {
    if (group.discountStartTime == 0 || group.discountEndTime == 0) return Localizer::LT("code.uiactorcostumeinfo.3");
    const DateTime from = TimeUtil::GetServerDateTime(group.discountStartTime);
    const DateTime to = TimeUtil::GetServerDateTime(TimeFormatter::LastDay(group.discountEndTime));
    return Localizer::LTFormat("ui.range", Format("{0}.{1}", from.Month(), from.DayOfMonth()),
                               Format("{0}.{1}", to.Month(), to.DayOfMonth()));
}

}  // namespace

void UIGameResourceInfo::OnRefresh() {
    // Without a source nothing is redrawn, and a listener added by an earlier refresh stays. That
    // is why the listener below asks for Source() again before it draws.
    if (!Source()) return;
    const GameResourceData& resource = *Source();
    Draw(ResourceLook::Of(resource), resource);
    ShowWhetherPayable();
    // Purses also fill while it is seen: by a letter, or by what is bought over the page.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    // The old listener is removed before this test, so repeated refreshes leave one and not many,
    // and a tile that now shows a reward keeps none from the cost it showed before.
    if (resource.op == int32_t(GameResourceOpType::Cost))
        AccountChanges::Instance().Told.Add(this, [this](uint32_t) {
            if (Source()) ShowWhetherPayable();
        });
    // Options() may be dereferenced here: ShopData() gives null whenever there are no options.
    if (const game::ShopData* shop = ShopData()) ShowGoods(*Options(), *shop);
    Show(effectTexture, false);
    Show(rewardGlowTexture, false);
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); }, holds);
    Show(specialRankObjectiveObj, resource.tag == int32_t(GameResourceTag::PerfectRank));
}

// `payable` does two jobs: its presence says that the amount is drawn as unpaid, and its value is
// the colour to go back to. Both must change together with the label's colour.
void UIGameResourceInfo::ShowWhetherPayable() {
    if (!labelAmount) return;
    // Only a cost is checked against the team. Anything else counts as payable, which also gives a
    // reused tile its own colour back after an unpaid cost.
    const bool lacks = Source()->op == int32_t(GameResourceOpType::Cost) && !GameResourceDataUtil::CanPayCost(Source(), Team(), Now());
    ShowOnButton(lacks);
    // Nothing to do if the label already shows the right state. Without this, a second call while
    // the money still lacks would save the unpaid colour as the label's own, and a third state,
    // payable with nothing saved, would read an empty optional. The button is told before this
    // line, so it hears of every call.
    if (lacks == payable.has_value()) return;
    if (lacks) payable = labelAmount->GetColor();
    labelAmount->SetColor(lacks ? UnpaidColor(*payable) : *payable);
    if (!lacks) payable.reset();
}

void UIGameResourceInfo::ShowOnButton(bool lacks) { PaleButtonAround(Object(), lacks, isPaled); }

// ---- goods ----

const game::ShopData* UIGameResourceInfo::ShopData() const {
    // Null if the screen gave no options, if the item tables aren't there, or if no shop is found
    // for the type. Callers have to test for it.
    const ItemBalanceData* items = Options() ? BalanceManager::GetItemBalanceData() : nullptr;
    return items ? items->FindShopData(Options()->shopType) : nullptr;
}

// The stock is read from the team's own copy of the shop, not from the record on the tile. An
// unknown shop or product gives 0, which callers can't tell from sold out.
int32_t UIGameResourceInfo::GetRemainedShopProductNum() const {
    const Ptr<ShopSchema> shop = Options() ? Team().FindShopByShopType(Options()->shopType) : nullptr;
    const Ptr<GameResourceData> product = shop ? shop->GetProductByProductId(Source()->tag) : nullptr;
    return product ? product->stock : 0;
}

// Prices are asked for `buyCnt` pieces at the present time, with or without the discount. Only the
// first of the merged prices is used. With none, an empty record is returned instead of null, so
// callers can write to the result without a test.
Ptr<GameResourceData> UIGameResourceInfo::PriceOf(const UIGameResourceInfoParam& param, const game::ShopData& shop,
                                                  bool excludeDiscount) const {
    const GameResources merged = ShopSchemaUtil::GetPrices(shop, Source()->tag, Source()->stock, param.buyCnt, Now(), excludeDiscount);
    return merged.empty() ? std::make_shared<GameResourceData>() : merged[0];  // free
}

void UIGameResourceInfo::ShowGoods(const UIGameResourceInfoParam& param, const game::ShopData& shop) {
    if (priceInfo) priceInfo->SetSource(PriceOf(param, shop, false));
    if (shopPriceExcludingDiscountInfo) {
        const Ptr<GameResourceData> before = PriceOf(param, shop, true);
        // With this op the nested tile fails the test for Cost in ShowWhetherPayable, so its
        // amount keeps its own colour however little the player has.
        before->op = int32_t(GameResourceOpType::Nothing);  // nobody has to pay that much
        shopPriceExcludingDiscountInfo->SetSource(before);
    }
    Write(labelRemainedDiscountTime, Empty);  // until somebody counts down
    const ShopRewardGroupData* group = shop.FindGroupDataByProductId(Source()->tag);
    // A product without a choice name keeps the name that the tile already has.
    if (const String name = ShopDescTool::BuildChoiceName(param.shopType, Source()->tag); !name.empty()) SetName(name);
    // Written even when there is no condition, so a reused tile doesn't keep the words of the
    // product before.
    if (labelUnlockCond) labelUnlockCond->SetText(group && group->unlockCond ? UnlockCondition(*group->unlockCond) : String(Empty));
}

void UIGameResourceInfo::SetRemainedDiscountTimeString(int64_t remainedTime) {
    if (labelRemainedDiscountTime)
        labelRemainedDiscountTime->SetText(
            Localizer::LTFormat("code.uigameresourceinfo.10", TimeFormatter::GetRemainTimeString(remainedTime)));
}
// This, SetRemainedBuyableTimeString and SetBuyableUnlimitedString write to the same label, so the
// last call wins. ShowGoods doesn't reset it, unlike the label for the discount's time.
void UIGameResourceInfo::SetBuyableRangeString(int64_t startTime, int64_t endTime) {
    Write(labelBuyableRange, TimeFormatter::GetRangeDateString(startTime, endTime));
}
void UIGameResourceInfo::SetRemainedBuyableTimeString(int64_t remainedTime) {
    if (labelBuyableRange)
        labelBuyableRange->SetText(Localizer::LTFormat("code.uigameresourceinfo.10", TimeFormatter::GetRemainTimeString(remainedTime)));
}
void UIGameResourceInfo::SetBuyableUnlimitedString() { Write(labelBuyableRange, Localizer::LT("code.uigameresourceinfo.11")); }

// ---- what templates ask for ----

FormatValue UIGameResourceInfo::LabelFormatterValueProvider(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const GameResourceData& resource = *Source();
    const game::ShopData* shop = ShopData();
    const ShopRewardGroupData* group = shop ? shop->FindGroupDataByProductId(resource.tag) : nullptr;
    // A case that has no answer breaks out and ends at the empty text below, as Point does for a
    // resource that isn't counted in points.
    switch (value) {
        case Point:
            if (GameResourceDataUtil::IsPointType(resource.type)) return resource.point;
            break;
        case LabelFormatterValueType::RequiredPoint:
            // `using enum` brings in an enumerator of the same name that hides the member here, so
            // `this->` is needed to reach the number set by the screen. The same holds for
            // RequiredAmount and ShopOpName.
            return this->RequiredPoint;
        case RemainedShopProductNum:
            return GetRemainedShopProductNum();
        case Amount:
            if (resource.item) return resource.item->count;
            break;
        case LabelFormatterValueType::RequiredAmount:
            return this->RequiredAmount;
        case BuyableDate:
            // Two different blanks: an unknown product gives no text, while a known one without
            // both a start and an end gives the words for no set period.
            if (!group) break;
            if (group->startTime != 0 && group->endTime != 0) return TimeFormatter::GetRangeDateString(group->startTime, group->endTime);
            return Localizer::LT("code.uiactorcostumeinfo.3");
        case LabelFormatterValueType::ShopOpName:
            return this->ShopOpName();
        case DiscountDate:
            if (group) return DiscountDays(*group);
            break;
        case DiscountRate:
            // The rate comes straight from the group, whether or not the discount runs now.
            // IfHasDiscountRate is the question that looks at the time.
            return group ? group->discountRate : 0;
        case None:
            break;
    }
    return String(Empty);
}

/// The trait for which somebody buys it.
String UIGameResourceInfo::ShopOpName() const {
    const Ptr<ItemSchema>& item = Source()->item;
    // Only a resource of type Item that carries an item and has a row in the tables gets past the
    // next test. All others get the general text.
    const ItemData* data = Source()->type == int32_t(GameResourceType::Item) && item ? item->CachedItemData() : nullptr;
    const String none = Localizer::LT("code.uigameresourceinfo.6");
    if (!data) return none;
    const auto whetherOwned = [](bool owned) { return Localizer::LT(owned ? "code.uigameresourceinfo.12" : "code.uigameresourceinfo.13"); };
    // For emoticons and treasures an empty stock counts as owned. An emoticon also counts if the
    // team holds one of its type, wherever it came from.
    const bool isSoldOut = GetRemainedShopProductNum() < 1;
    switch (ItemKindType(data->kindType)) {
        case ItemKindType::Emoticon:
            return whetherOwned(isSoldOut || Team().FindItemByItemType(item->type));
        case ItemKindType::Treasure:
            return whetherOwned(isSoldOut);
        case ItemKindType::RuneMain: {
            const ItemRuneBonusData* bonus = ItemRows().FindRuneBonusData(data->runeBonusType);
            return bonus && bonus->runeOp ? SkillDescTool::BuildSkillName(bonus->runeOp->skillType, true) : none;
        }
        case ItemKindType::NormalWeapon:
        case ItemKindType::Accessory:
        case ItemKindType::RuneSub: {
            const game::ShopData* shop = ShopData();
            // Here the product comes from the options and not from the tag. With -1, its default,
            // or with a product that the shop doesn't know, the answer is a dash.
            const int32_t product = Options() ? Options()->shopProductId : -1;
            const ShopRewardGroupData* group = shop && product != -1 ? shop->FindGroupDataByProductId(product) : nullptr;
            if (!group) return "-";
            return Localizer::LT(group->canSelectEquipOps ? "code.uigameresourceinfo.8" : "code.uigameresourceinfo.9");
        }
        case ItemKindType::ExcWeapon:
            return Localizer::LTFormat("code.uigameresourceinfo.7", ActorDescTool::GetActorName(data->exclusiveRaceType));
        default:
            // A set is named after its first bonus type only. The test for an empty list has to
            // stand before the index.
            return ItemTypeUtil::IsEquipment(item->type) && !data->setBonusTypes.empty()
                       ? ItemDescTool::BuildItemSetName(data->setBonusTypes[0])
                       : none;
    }
}

bool UIGameResourceInfo::LabelFormatterConditionChecker(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    constexpr int32_t Unlimited = ShopSchemaUtil::InfinityStockThreshold;
    const GameResourceData& resource = *Source();
    // Without a shop this is false, so IfHasNotDiscountRate holds for things that aren't sold at
    // all.
    const auto isDiscounted = [&] {
        const game::ShopData* shop = ShopData();
        return shop && shop->IsValidDiscountTimeRange(resource.tag, Now());
    };
    switch (condition) {
        case Always:
            return true;
        case IfHasEnoughPoint:
            return resource.point >= RequiredPoint;
        case IfHasNotEnoughPoint:
            return resource.point < RequiredPoint;
        case IfHasRemainedShopProductNum:
            // Stock falls into three ranges: below 1, from 1 up to the threshold, and above it. A
            // stock equal to the threshold still counts as a number that can run out.
            return GetRemainedShopProductNum() >= 1 && GetRemainedShopProductNum() <= Unlimited;
        case IfHasNotRemainedShopProductNum:
            return GetRemainedShopProductNum() < 1;
        case IfHasInfinityShopProductNum:
            return GetRemainedShopProductNum() > Unlimited;
        case IfHasEnoughAmount:
            // Without an item both amount questions are answered with no, so one isn't the
            // opposite of the other. The two point questions are opposites.
            return resource.item && resource.item->count >= RequiredAmount;
        case IfHasNotEnoughAmount:
            return resource.item && resource.item->count < RequiredAmount;
        case IfHasDiscountRate:
            return isDiscounted();
        case IfHasNotDiscountRate:
            return !isDiscounted();
        case IfEquipmentTypeExceptTreasure: {
            const int32_t type = resource.item ? resource.item->type : 0;
            // Both ranges include their ends: 19999 passes, 20000 doesn't, 21000 does. A resource
            // without an item counts as type 0 and falls outside.
            return (type >= 2 && type <= 19999) || (type >= 21000 && type <= 24998);
        }
        case IfIsRozoSupportAccumReward:
            return resource.tag == int32_t(GameResourceTag::RozoBonusReward);
        case IfHasItemPickTag:
            return resource.tag == int32_t(GameResourceTag::ItemPick);
    }
    return false;
}

}  // namespace game
