// The market. What a client says of prices, stock and times is only compared with what the server knows.

#include <algorithm>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MessageRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "economy/CashShopProductSchemaUtil.h"
#include "economy/RewardMaker.h"
#include "economy/ShopSchemaUtil.h"
#include "economy/ShopUtil.h"
#include "engine/record/Copy.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

const ShopData& DataOf(int32_t shopType) {
    const ShopData* data = BalanceManager::GetItemBalanceData()->FindShopData(shopType);
    if (!data) throw Refusal("Shop_NotFound");
    if (ShopSchemaUtil::IsGuildShop(shopType)) throw Refusal("Guild_NotMember");  // nobody here has a guild
    return *data;
}
Ptr<ShopSchema> Find(Caller& caller, int32_t shopType) { return FindRecord(caller.State().shops, &ShopSchema::type, shopType); }
ShopSchema& RecordOf(Caller& caller, int32_t shopType) {
    const Ptr<ShopSchema> shop = Find(caller, shopType);
    if (!shop) throw Refusal("Shop_NotFound");
    return *shop;
}

void Fill(ShopSchema& shop, const ShopData& data, int64_t now) {
    MersenneTwister random;
    shop.products = data.RandomProducts(random);
    shop.lastRefreshTime = now;
}

const Answers<GameRequest::GetShopEvents> getShopEvents([](Caller&, const auto&, auto&) {});  // none but those in the data

const Answers<GameRequest::RefreshShop> refreshShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(sent.shopType);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    Ptr<ShopSchema> shop = Find(caller, sent.shopType);
    answer.refreshed = ShopSchemaUtil::DoesShopNeedRefresh(sent.shopType, shop.get(), now);
    if (answer.refreshed) {
        if (!shop) {
            shop = std::make_shared<ShopSchema>();
            shop->teamId = caller.Team()._id;
            shop->type = sent.shopType;
            caller.State().shops.push_back(shop);
        }
        Fill(*shop, data, now);
        caller.Changed();
    }
    answer.newShop = shop;
});

/// The client has thrown the dice for it.
const Answers<GameRequest::OpenShop> openShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(sent.shopType);
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const int32_t opened = shop.CalcOpenCnt(now);
    const bool isRandom = data.openData && data.openData->cond && data.openData->cond->condType == int32_t(ShopOpenCondType::Random);
    if (!isRandom || opened >= data.openData->openCnt || ShopSchemaUtil::IsShopOpened(&shop, now)) throw Refusal("Shop_NotOpenable");
    Fill(shop, data, now);
    shop.lastOpenTime = now;
    shop.openCnt = opened + 1;
    answer.newShop = Find(caller, sent.shopType);
    caller.Changed();
});

const Answers<GameRequest::ResetShop> resetShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(sent.shopType);
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const int32_t used = shop.CalcResetCnt(now);
    if (!data.CanResetManually() || (data.resetData->manuallyResetCnt != -1 && used >= data.resetData->manuallyResetCnt))
        throw Refusal("Shop_NoResetLeft");
    Pay(caller, AnalyticsActionType::ResetShop, {data.GetManuallyResetCost(used)});
    Fill(shop, data, now);
    shop.resetCnt = used + 1;
    if (data.CanResetCntResetByPlan()) shop.lastResetTime = PlanSchemaUtil::GetPeriodStart(data.resetData->manuallyResetCntResetPlan, now);
    shop.totalBuyCnt = 0;
    shop.lastTotalBuyCntChangeTime = now;
    answer.products = shop.products;
});

// ---- purchases ----

using Purchase = GameRequest::BuyShopProduct::RequestData;

void Check(Caller& caller, const Purchase& sent, const ShopData& data, const ShopSchema& shop, const GameResourceData* product,
           int64_t now) {
    if (!ShopSchemaUtil::IsShopOpened(&shop, now)) throw Refusal("Shop_Closed");
    if (!product || ShopSchemaUtil::DoesShopNeedRefresh(sent.shopType, &shop, now) || sent.lastResetTime != shop.lastResetTime ||
        sent.lastRefreshTime != shop.lastRefreshTime || sent.lastOpenTime != shop.lastOpenTime)
        throw Refusal("Shop_Changed");
    if (sent.buyCnt < 1 || sent.buyCnt > product->stock) throw Refusal("Shop_SoldOut");
    if (data.maxTotalBuyCnt != -1 && int64_t(shop.CalcTotalBuyCnt(now)) + sent.buyCnt > data.maxTotalBuyCnt) throw Refusal("Shop_SoldOut");
    if (!data.IsValidTimeRange(sent.productId, now)) throw Refusal("Shop_NotOnSale");
    if (sent.isDiscountFlag != data.IsValidDiscountTimeRange(sent.productId, now)) throw Refusal("Shop_Changed");
    if (!data.IsUnlockedProduct(sent.productId, *WholeTeam(caller))) throw Refusal("Shop_Locked");
    if (product->type == int32_t(GameResourceType::Costume) && caller.Team().costumes.Contains(product->raceAndCostume))
        throw Refusal("Shop_SoldOut");
}

bool IsHero(int32_t raceType) { return CashShopProductSchemaUtil::DoesSupportActorRaceTypeForActorCardWildCard(raceType); }

/// What is handed over. Cards and some equipment are made as the buyer wants them.
GameResources MakeGoods(const Purchase& sent, const ShopData& data, const GameResourceData& product) {
    const Ptr<GameResourceData> one = Clone(product);
    one->tag = one->stock = 0;
    if (!one->item || !ItemTypeUtil::IsEquipment(one->item->type)) {
        if (one->item && one->item->type == ItemTypeUtil::ActorCard_Wildcard) {
            if (!IsHero(sent.selectedRaceType)) throw Refusal("Shop_NoHeroChosen");
            one->item->type = ItemTypeUtil::ToActorCardType(sent.selectedRaceType);
        }
        if (one->item || GameResourceDataUtil::IsPointType(one->type))
            return GameResourceDataUtil::GetMultipliedResources({one}, sent.buyCnt);
    }
    GameResources goods = Empty;
    const bool canChoose = data.CanSelectEquipOps(sent.productId);
    if (canChoose && sent.selectedRaceType != 0 && !IsHero(sent.selectedRaceType)) throw Refusal("Shop_NoHeroChosen");
    const List<int32_t> heroes{sent.selectedRaceType};
    MersenneTwister random;
    for (int32_t i = 0; i < sent.buyCnt; ++i) {
        if (!one->item || !ShopTypeUtil::HasRandomEquipmentReward(sent.shopType)) {
            goods.push_back(Clone(one));
            continue;
        }
        RewardMaker::Param wishes;
        if (canChoose) wishes.fixedHeroBonusType = sent.selectedHeroBonusType;
        if (canChoose && sent.selectedRaceType != 0) wishes.fixedHeroes = &heroes;
        goods.push_back(RewardMaker::MakeGameResource(*data.GetRewardGenDataByProductId(sent.productId), wishes, random));
        goods.back()->tag = 0;
    }
    return goods;
}

/// Gold and energy are more while their event runs, for so many pieces.
void AddEventBonus(const Purchase& sent, ShopSchema& shop, GameResources& goods, int64_t now) {
    const ShopSchemaUtil::EventUse use = ShopSchemaUtil::HasEvent(sent.shopType, &shop, {}, sent.buyCnt, now);
    if (!use.hasEvent) return;
    shop.eventBuyCnt = use.eventBuyCnt + use.eventApplicableCnt;
    shop.lastEventResetTime = use.lastEventResetTime;
    if (sent.shopType != int32_t(ShopType::Gold) && sent.shopType != int32_t(ShopType::Energy)) return;
    const int64_t bonus = int64_t(ShopSchemaUtil::GetEventBonusRate(sent.shopType, {})) *
                          ShopSchemaUtil::GetOriginalPointAmount(sent.shopType, sent.productId) / 100;
    goods[0]->point = Saturated(goods[0]->point + bonus * use.eventApplicableCnt);
}

const Answers<GameRequest::BuyShopProduct> buyProduct([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(sent.shopType);
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const Ptr<GameResourceData> product = shop.GetProductByProductId(sent.productId);
    Check(caller, sent, data, shop, product.get(), now);

    const GameResources prices = ShopSchemaUtil::GetPrices(data, sent.productId, product->stock, sent.buyCnt, now);
    answer.rewards = MakeGoods(sent, data, *product);
    AddEventBonus(sent, shop, answer.rewards, now);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    answer.applyParam = Pay(caller, AnalyticsActionType::BuyShopProduct,
                            GameResourceDataSet().Add(prices).Add(answer.rewards).Add(answer.gotchaRewardsList).ToList());
    product->stock -= sent.buyCnt;
    if (data.maxTotalBuyCnt != -1) {
        shop.totalBuyCnt = shop.CalcTotalBuyCnt(now) + sent.buyCnt;
        shop.lastTotalBuyCntChangeTime = now;
    }
    Count(caller, AchievementEvents::OfPurchase(sent.shopType, sent.buyCnt, prices, answer.rewards));
});

}  // namespace
}  // namespace game
