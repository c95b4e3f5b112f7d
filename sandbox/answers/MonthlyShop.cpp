// The monthly shop: its slots are filled anew for free, for an advert or for a price, and each sells one thing.

#include "account/economy/MonthlyShopUtil.h"
#include "account/economy/ShopDeals.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "sandbox/Payment.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

using Util = MonthlyShopUtil;

// Answers the monthly shop's requests: a refresh that begins a new month, a purchase from a slot,
// and three ways to put another product into a slot. Each works on the team's one
// MonthlyShopSchema, checks against the server's clock, and refuses by throwing. The three resets
// share Reset, which is handed the counter and the limit check of its kind and leaves the storing
// to ShopDeals::FillSlot. The reset by advert needs startAd first, since it compares the slot
// number posted there. An unknown slot is refused in DataOf, so its callers need no null check.
const MonthlyShopSlotData& DataOf(int32_t slotId) {
    const Ptr<MonthlyShopData>& shop = ItemRows().monthlyShopData;
    const MonthlyShopSlotData* slot = shop ? shop->FindSlotDataById(slotId) : nullptr;
    if (!slot) throw Refusal("Shop_Gone");
    return *slot;
}
const Answers<GameRequest::RefreshMonthlyShop> refresh([](Caller& caller, const auto&, auto& answer) {
    MonthlyShopSchema& shop = *caller.Team().monthlyShop;
    const int64_t now = caller.Now();
    // The verdict is in the answer before the early return, so whoever asks too soon gets a plain
    // false, not a refusal.
    answer.refreshed = Util::ShouldRefresh(shop.lastRefreshTime, now);
    if (!answer.refreshed) return;
    ShopDeals::BeginMonth(shop, now);
});

const Answers<GameRequest::BuyMonthlyShopProduct> buy([](Caller& caller, const auto& sent, auto& answer) {
    // An unknown slot is refused right here; an unknown cost only gives null, which is tested
    // further down.
    const MonthlyShopSlotSelectiveCostData* cost = DataOf(sent.slotId).FindSelectiveCostDataByCostId(sent.costId);
    MonthlyShopSchema& shop = *caller.Team().monthlyShop;
    const Ptr<MonthlyShopSlotSchema> slot = shop.FindSlotById(sent.slotId);
    const int64_t now = caller.Now();
    // A slot never filled has no record and counts as sold out. The null tests stand first because
    // the stock is read through the slot.
    if (!cost || !slot || slot->product->stock < 1) throw Refusal("Shop_SoldOut");
    // The offer can be out of date in two ways: the slot's own time is up, or the whole shop is
    // due for a refresh. Neither is renewed here.
    if (Util::IsExpiredSlot(sent.slotId, slot->lastResetTime, now) || Util::ShouldRefresh(shop.lastRefreshTime, now))
        throw Refusal("Shop_Changed");
    // A copy, because the slot shares its product by pointer: a stock of 0 written there would
    // empty the shelf before BuyFromSlot is asked.
    const Ptr<GameResourceData> product = Clone(slot->product);
    product->stock = 0;
    answer.rewards = {product};
    Agree(caller, answer, ShopDeals::BuyFromSlot(*slot, sent.costId));
});

// ---- a new product for a slot ----

using CanReset = bool (*)(int32_t slotId, int32_t used, int64_t lastResetTime, int64_t now);

// Amount and stock don't count, so two heaps of gold look alike whatever their size. Items of one
// type differ if their rarity does. Where either side has no item, the resource type alone
// decides.
bool LooksLike(const GameResourceData& a, const GameResourceData& b) {
    return a.type == b.type && (!a.item || !b.item || (a.item->type == b.item->type && a.item->rarity == b.item->rarity));
}

template <class Answer>
void Reset(Caller& caller, int32_t slotId, int32_t MonthlyShopSlotSchema::* counter, CanReset canReset, Answer& answer) {
    const MonthlyShopSlotData& data = DataOf(slotId);
    MonthlyShopSchema& shop = *caller.Team().monthlyShop;
    const int64_t now = caller.Now();
    const Ptr<MonthlyShopSlotSchema> slot = shop.FindSlotById(slotId);  // null: the first one is always free to come
    // A slot whose product is sold can't be swapped by any of the three ways. Without a slot
    // record neither the stock nor the limit is looked at.
    if (slot && (slot->product->stock < 1 || !canReset(slotId, (*slot).*counter, slot->lastResetTime, now)))
        throw Refusal("Shop_NoResetLeft");
    MersenneTwister random(NewSeed());
    // All draws go on with the one generator; a new one from the same seed would repeat the first
    // draw.
    const auto draw = [&] { return Util::GenerateRandomProduct(data, now, random); };
    answer.newProduct = draw();
    constexpr int MoreDraws = 20;  // whoever swaps a thing wants another, if the shelf knows any
    // Stops at the first product that looks different, so there are at most 1 + 20 = 21 draws. If
    // all look alike, the last one stays.
    for (int i = 0; i < MoreDraws && slot && answer.newProduct && LooksLike(*slot->product, *answer.newProduct); ++i)
        answer.newProduct = draw();
    answer.newCostDisRates = Util::GenerateRandomCostDisRates(data, random);
    if (!answer.newProduct) throw Refusal("Shop_SoldOut");  // nothing has a chance
    ShopDeals::FillSlot(shop, slotId, counter, answer.newProduct, answer.newCostDisRates, now);
}

const Answers<GameRequest::ResetMonthlyShopSlotByFree> resetByFree([](Caller& caller, const auto& sent, auto& answer) {
    Reset(caller, sent.slotId, &MonthlyShopSlotSchema::resetCntByFree, Util::CanResetSlotByFree, answer);
});
const Answers<GameRequest::ResetMonthlyShopSlotByCost> resetByCost([](Caller& caller, const auto& sent, auto& answer) {
    Reset(caller, sent.slotId, &MonthlyShopSlotSchema::resetCntByCost, Util::CanResetSlotByCost, answer);
    // Comes after Reset, so a slot without resets left is refused before its price is handed over.
    Agree(caller, answer, {AnalyticsActionType::ResetMonthlyShopSlotByCost, DataOf(sent.slotId).resetCosts});
});

// Whether the advert was seen to its end only the client knows. It has to have begun one for each reset.
constexpr const char* Advert = "advert for the monthly shop";  // the slot for which it runs
const Answers<GameRequest::StartWatchingMonthlyShopSlotAd> startAd([](Caller& caller, const auto& sent, auto&) {
    // Called only for its refusal of an unknown slot; the row itself isn't needed.
    DataOf(sent.slotId);
    caller.GetAccounts().Post(Advert, caller.Team()._id, Format("{0}", sent.slotId));
});
const Answers<GameRequest::ResetMonthlyShopSlotByAd> resetByAd([](Caller& caller, const auto& sent, auto& answer) {
    // An advert begun for slot 3 doesn't open slot 4: the posted text has to be this slot's
    // number.
    if (caller.GetAccounts().Posted(Advert).ValueOf(caller.Team()._id) != Format("{0}", sent.slotId)) throw Refusal("Shop_NoAdWatched");
    Reset(caller, sent.slotId, &MonthlyShopSlotSchema::resetCntByAd, Util::CanResetSlotByAd, answer);
    answer.shouldIncreaseCnt = true;
    // Only after Reset has gone through: a refusal there throws past this line, and the advert
    // still counts for another try.
    caller.GetAccounts().Post(Advert, caller.Team()._id, Empty);
});

}  // namespace
}  // namespace game
