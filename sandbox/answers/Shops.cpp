// The market. What a client says of prices, stock and times is only compared with what the server knows.

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/economy/ShopDeals.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildDeals.h"
#include "account/hero/CostumeManager.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/LiveEventRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

// Answers the market's requests: shops are refreshed, opened, reset and bought from, and items
// exchanged. Each handler for a shop finds its data row and the team's own ShopSchema, takes the
// time once and throws a Refusal where something doesn't fit. Among them only refreshShop makes a
// missing record; the others need it to be there. A purchase goes through Check, MakeGoods, the
// event bonus and DrawGotchas, in this order, before ShopDeals::Buy books it. This DataOf only
// looks up the row; the one that takes a caller asks for a guild first.
const ShopData& DataOf(int32_t shopType) {
    const ShopData* data = RowOf::Shop(shopType);
    if (!data) throw Refusal("Shop_Gone");
    return *data;
}
/// The pub is the house's: all who live there see the same shelf.
const ShopData& DataOf(Caller& caller, int32_t shopType) {
    if (ShopSchemaUtil::IsGuildShop(shopType) && !caller.Team().guild) throw Refusal("Guild_NotMember");
    return DataOf(shopType);
}
// May be null: refreshShop then makes the shop, while RecordOf refuses.
Ptr<ShopSchema> Find(Caller& caller, int32_t shopType) { return caller.Team().FindShopByShopType(shopType); }
ShopSchema& RecordOf(Caller& caller, int32_t shopType) {
    const Ptr<ShopSchema> shop = Find(caller, shopType);
    if (!shop) throw Refusal("Shop_Gone");
    return *shop;
}

GameResources RandomProducts(const ShopData& data) {
    MersenneTwister random(NewSeed());
    return data.RandomProducts(random);
}
// Products and time belong together. Check compares the time with the client's, so new products
// under the old time would be sold to someone who still sees the old shelf.
void Fill(ShopSchema& shop, const ShopData& data, int64_t now) {
    shop.products = RandomProducts(data);
    shop.lastRefreshTime = now;
}

const Answers<GameRequest::GetShopEvents> getShopEvents([](Caller&, const auto&, auto&) {});  // none but those in the data

const Answers<GameRequest::RefreshShop> refreshShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(caller, sent.shopType);
    const int64_t now = caller.Now();
    Ptr<ShopSchema> shop = Find(caller, sent.shopType);
    // A shop the team never had goes in as null; the answer decides whether it is made below.
    answer.refreshed = ShopSchemaUtil::DoesShopNeedRefresh(sent.shopType, shop.get(), now);
    if (answer.refreshed) {
        if (!shop) {
            shop = std::make_shared<ShopSchema>();
            shop->teamId = caller.Team()._id;
            shop->type = sent.shopType;
            if (ShopSchemaUtil::IsGuildShop(sent.shopType)) shop->guildId = caller.Team().guildId;
            // The same record is shared from here on, so what Fill writes next also reaches the
            // team.
            caller.Team().SetShop(shop);
        }
        Fill(*shop, data, now);
    }
    // Sent in either case: without a refresh the client gets the shelf as it stands.
    answer.newShop = shop;
});

/// The client has thrown the dice for it.
const Answers<GameRequest::OpenShop> openShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(caller, sent.shopType);
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = caller.Now();
    const int32_t opened = shop.CalcOpenCnt(now);
    // Each pointer is tested on the way, so true also means that there is openData; the next line
    // reads openCnt only then.
    const bool isRandom = data.openData && data.openData->cond && data.openData->cond->condType == int32_t(ShopOpenCondType::Random);
    if (!isRandom || opened >= data.openData->openCnt || ShopSchemaUtil::IsShopOpened(&shop, now)) throw Refusal("Shop_NotOpenable");
    Fill(shop, data, now);
    shop.lastOpenTime = now;
    // Counts on from what CalcOpenCnt gave for now, not from the stored number: if that is 3 but
    // the calculation says 0, it becomes 1, not 4.
    shop.openCnt = opened + 1;
    answer.newShop = Find(caller, sent.shopType);
});

const Answers<GameRequest::ResetShop> resetShop([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(caller, sent.shopType);
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = caller.Now();
    const int32_t used = shop.CalcResetCnt(now);
    // A limit of -1 means none. With a limit of 3, the resets after 0, 1 and 2 used ones pass and
    // the next is refused. resetData is read only once CanResetManually has agreed.
    if (!data.CanResetManually() || (data.resetData->manuallyResetCnt != -1 && used >= data.resetData->manuallyResetCnt))
        throw Refusal("Shop_NoResetLeft");
    answer.products = RandomProducts(data);
    // Gets the very products that are in the answer, so client and server have the same shelf.
    Agree(caller, answer, ShopDeals::Reset(shop, answer.products, now));
});

// ---- purchases ----

using Purchase = GameRequest::BuyShopProduct::RequestData;

bool IsGotcha(const GameResourceData& product) { return product.type == int32_t(GameResourceType::Gotcha); }

// Changes nothing and throws at the first thing that doesn't fit, so the order decides which
// refusal the player sees. The product may be null; it is tested before anything reads it.
void Check(Caller& caller, const Purchase& sent, const ShopData& data, const ShopSchema& shop, const GameResourceData* product,
           int64_t now) {
    if (!ShopSchemaUtil::IsShopOpened(&shop, now)) throw Refusal("Shop_Closed");
    // All three times must be the ones the client knows. If one differs, the shelf was filled,
    // opened or reset since, and the same product id could mean something else.
    if (!product || ShopSchemaUtil::DoesShopNeedRefresh(sent.shopType, &shop, now) || sent.lastResetTime != shop.lastResetTime ||
        sent.lastRefreshTime != shop.lastRefreshTime || sent.lastOpenTime != shop.lastOpenTime)
        throw Refusal("Shop_Changed");
    // At least 1, for MakeGoods and the bonus rely on it: a count of 0 would leave no first reward
    // to add to.
    if (sent.buyCnt < 1 || sent.buyCnt > product->stock)
        throw Refusal(ShopSchemaUtil::IsGuildShop(sent.shopType) ? "Guild_Changed" : "Shop_SoldOut");
    // Added in 64 bits, so that a huge count can't wrap round and slip under the limit. With 8
    // bought of 10, 2 more pass and 3 don't; -1 means no limit.
    if (data.maxTotalBuyCnt != -1 && int64_t(shop.CalcTotalBuyCnt(now)) + sent.buyCnt > data.maxTotalBuyCnt) throw Refusal("Shop_SoldOut");
    if (sent.buyCnt > GuildDeals::RoomFor(caller.Team().guild.get(), *product)) throw Refusal("Guild_Changed");  // somebody else has got it
    if (!data.IsValidTimeRange(sent.productId, now)) throw Refusal("Shop_NotOnSale");
    // Refuses both ways: a discount that has ended, and one that has begun without the client
    // knowing.
    if (sent.isDiscountFlag != data.IsValidDiscountTimeRange(sent.productId, now)) throw Refusal("Shop_Changed");
    if (!data.IsUnlockedProduct(sent.productId, caller.Team())) {
        const ShopRewardGroupData* group = data.FindGroupDataByProductId(sent.productId);
        // Only picks the message; the product is refused in any case.
        const bool asksForRank =
            group && group->unlockCond && group->unlockCond->condType == int32_t(ShopRewardGroupUnlockCondType::GuildWarRank);
        throw Refusal(asksForRank ? "Shop_OutOfGuildWarRank" : "Shop_Locked");
    }
    // A costume the team can wear already counts as sold out, even with stock left.
    if (product->type == int32_t(GameResourceType::Costume) && CostumeManager::IsWearable(caller.Team(), product->raceAndCostume, true))
        throw Refusal("Shop_SoldOut");
}

/// Rolled for the purchase. Where the buyer may choose, it suits his hero.
Ptr<GameResourceData> MakeEquipment(const Purchase& sent, const ShopData& data, MersenneTwister& random) {
    const RewardGenData& gen = *data.GetRewardGenDataByProductId(sent.productId);
    // Lives out here and not in the block below, because the wishes keep a pointer to it until the
    // equipment is made.
    const List<int32_t> heroes{sent.selectedRaceType};
    RewardMaker::Param wishes;
    if (data.CanSelectEquipOps(sent.productId)) {
        const ItemData* item = RowOf::Item(gen.item->itemType);
        // 0 means no wish. Any other bonus has to be one that the item's row lists; without a row
        // none is accepted.
        if (sent.selectedHeroBonusType != 0 && !(item && item->heroBonusTypes.Contains(sent.selectedHeroBonusType)))
            throw Refusal("Shop_NoHeroChosen");
        wishes.fixedHeroBonusType = sent.selectedHeroBonusType;
        if (sent.selectedRaceType != 0) wishes.fixedHeroes = &heroes;
    }
    const Ptr<GameResourceData> made = RewardMaker::MakeGameResource(gen, wishes, random);
    // The piece takes the place of the cleared copy in MakeGoods, so its tag is cleared as well.
    made->tag = 0;
    return made;
}

/// What is handed over.
GameResources MakeGoods(const Purchase& sent, const ShopData& data, const GameResourceData& product) {
    // Tag, stock and perhaps the item's type are changed below; the shelf's own product must keep
    // them.
    const Ptr<GameResourceData> one = Clone(product);
    one->tag = one->stock = 0;
    const bool isWildcard = one->item && one->item->type == ItemTypeUtil::ActorCard_Wildcard;
    // Where a choice is offered, a gotcha can't do without a hero, while other goods can: a race
    // of 0 passes for them, and one that was sent is checked.
    const bool isForHero = data.CanSelectEquipOps(sent.productId) && (IsGotcha(*one) || sent.selectedRaceType != 0);
    if ((isWildcard || isForHero) && !CashShopProductSchemaUtil::DoesSupportActorRaceTypeForActorCardWildCard(sent.selectedRaceType))
        throw Refusal("Shop_NoHeroChosen");
    // Nobody owns a wildcard as such: before it is multiplied, it becomes the card of the chosen
    // hero.
    if (isWildcard) one->item->type = ItemTypeUtil::ToActorCardType(sent.selectedRaceType);

    const bool isEquipment = one->item && ItemTypeUtil::IsEquipment(one->item->type);
    // Plain goods are multiplied in one go. Equipment and gotchas go on to the loop and are handed
    // over singly: 3 bought make 3 entries.
    if (!isEquipment && !IsGotcha(*one)) return GameResourceDataUtil::GetMultipliedResources({one}, sent.buyCnt);
    GameResources goods = Empty;
    MersenneTwister random(NewSeed());
    // Only shops with random equipment roll each piece anew, all from one generator. Elsewhere
    // each entry is a copy of its own, so that changing one leaves the others alone.
    for (int32_t i = 0; i < sent.buyCnt; ++i)
        goods.push_back(isEquipment && ShopTypeUtil::HasRandomEquipmentReward(sent.shopType) ? MakeEquipment(sent, data, random)
                                                                                             : Clone(one));
    return goods;
}

const Answers<GameRequest::BuyShopProduct> buyProduct([](Caller& caller, const auto& sent, auto& answer) {
    const ShopData& data = DataOf(caller, sent.shopType);
    if (ShopSchemaUtil::IsGuildShop(sent.shopType)) HouseToChange(caller, sent.guildId, "GuildShop");
    ShopSchema& shop = RecordOf(caller, sent.shopType);
    const int64_t now = caller.Now();
    const Ptr<GameResourceData> product = shop.GetProductByProductId(sent.productId);
    // Must come before the product is used: it refuses a null one, so the lines below needn't ask.
    Check(caller, sent, data, shop, product.get(), now);

    answer.rewards = MakeGoods(sent, data, *product);
    // The bonus goes once to the first reward, not to each piece. The sum is made in 64 bits and
    // then held to the range of the field.
    if (const int32_t bonus = ShopSchemaUtil::GetEventBonus(shop, sent.productId, {}, sent.buyCnt, now); bonus > 0)
        answer.rewards[0]->point = Saturated(int64_t(answer.rewards[0]->point) + bonus);
    // Drawn from the finished rewards. Where the product offers no choice, 0 is passed, whatever
    // hero the client has sent.
    answer.gotchaRewardsList = DrawGotchas(answer.rewards, data.CanSelectEquipOps(sent.productId) ? sent.selectedRaceType : 0);
    Agree(caller, answer, ShopDeals::Buy(shop, sent.productId, sent.buyCnt, answer.rewards, {}, now));
});

const Answers<GameRequest::Exchange> exchange([](Caller& caller, const auto& sent, auto& answer) {
    const ItemExchangeData* data = ItemRows().FindExchangeData(sent.exchangeId);
    if (!data || !data->rewardGen) throw Refusal("Shop_Gone");
    // The count becomes the length of a list below; a negative one would turn into a huge size
    // there.
    if (sent.count < 1 || sent.count > 1000) throw Refusal("InvalidResources");
    MersenneTwister random(NewSeed());
    // The same row repeated: a count of 3 asks for its reward three times.
    const List<Ptr<RewardGenData>> gens(std::vector(size_t(sent.count), data->rewardGen));
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(gens, nullptr, random);
    // The price grows with the count: costs of 20 and a count of 3 make 60.
    Agree(caller, answer, {AnalyticsActionType::None, GameResourceDataUtil::GetMultipliedResources(data->costs, sent.count)});
});

}  // namespace
}  // namespace game
