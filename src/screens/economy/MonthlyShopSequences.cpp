/*
 * Carries the monthly shop's flows: buying from a shelf, beginning a new month, and exchanging
 * what lies on a shelf. PreCheck turns down what cannot go through, Ask puts the question,
 * PostCheck looks at the shelf again, and Execute sends the request and writes the answer into the
 * team's records through ShopDeals. Each step gives its verdict to a report callback. The flows
 * hold on to ids and look the slot up anew at each step, because the records can change between
 * them; only the product that was asked about is kept, for comparison.
 */
#include "screens/economy/MonthlyShopSequences.h"

#include "account/economy/MonthlyShopUtil.h"
#include "account/economy/ShopDeals.h"
#include "account/hero/ThingUse.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "platform/FirebaseHelper.h"
#include "platform/GoogleAdMob.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "text/GameResourceDescTool.h"
#include "ui/resource/ResourceLook.h"

namespace game {
namespace {

using Util = MonthlyShopUtil;
using Way = ResetMonthlyShopSlotSequence::Way;

// Borrowed from the team and null while it has no monthly shop, so a caller that has not already
// found a slot must test it.
MonthlyShopSchema* Shop() { return Team().monthlyShop.get(); }
Ptr<MonthlyShopSlotSchema> SlotOf(int32_t slotId) { return Shop() ? Shop()->FindSlotById(slotId) : nullptr; }
const MonthlyShopSlotData* DataOf(int32_t slotId) {
    const Ptr<MonthlyShopData>& shop = ItemRows().monthlyShopData;
    return shop ? shop->FindSlotDataById(slotId) : nullptr;
}
String NameOf(const GameResourceData& cost) { return GameResourceDescTool::BuildName(GameResourceType(cost.type)); }

/// What differs between the three ways to a new product.
constexpr struct {
    const char *soldOut, *noneLeft;
    // A pointer to the member lets one piece of code serve all three ways: PreCheck reads the
    // slot's count through it, and SendReset hands it to FillSlot. The rows are picked by the
    // number of Way, so they must stay in the order Free, Advert, Cost.
    int32_t MonthlyShopSlotSchema::* counter;
    bool (*canReset)(int32_t slotId, int32_t used, int64_t lastResetTime, int64_t now);
} ways[] = {
    {"code.resetmonthlyshopslotbyfreesequence.1", "code.resetmonthlyshopslotbyfreesequence.2", &MonthlyShopSlotSchema::resetCntByFree,
     Util::CanResetSlotByFree},
    {"code.resetmonthlyshopslotbyadsequence.1", "code.resetmonthlyshopslotbyadsequence.2", &MonthlyShopSlotSchema::resetCntByAd,
     Util::CanResetSlotByAd},
    {"code.resetmonthlyshopslotbycostsequence.1", "code.resetmonthlyshopslotbycostsequence.2", &MonthlyShopSlotSchema::resetCntByCost,
     Util::CanResetSlotByCost},
};

}  // namespace

// ---- buying ----

void BuyMonthlyShopProductSequence::Run(int32_t slotId, int32_t costId, ResultCallback callback) {
    StartFlow<BuyMonthlyShopProductSequence>(std::move(callback), slotId, costId);
}
// The price is worked out anew on each call from the shelf's data and the slot's own discount for
// this cost id. It is null when the data, the cost or the slot is missing.
Ptr<GameResourceData> BuyMonthlyShopProductSequence::Cost() const {
    const MonthlyShopSlotData* data = DataOf(_slotId);
    const MonthlyShopSlotSelectiveCostData* cost = data ? data->FindSelectiveCostDataByCostId(_costId) : nullptr;
    const Ptr<MonthlyShopSlotSchema> slot = SlotOf(_slotId);
    return cost && slot ? Util::MakeDiscountedCost(*cost, slot->GetDiscountRateByCostId(_costId)) : nullptr;
}
void BuyMonthlyShopProductSequence::PreCheck(ResultCallback report) {
    const Ptr<MonthlyShopSlotSchema> slot = SlotOf(_slotId);
    if (!slot || !slot->product) return report(false);
    if (Util::IsExpiredSlot(_slotId, slot->lastResetTime, Now())) return Refuse(report, "code.buymonthlyshopproductsequence.2");
    if (slot->product->stock < 1) return Refuse(report, "code.buymonthlyshopproductsequence.3");
    // Shop() needs no test here, since a slot was found in it. Once a new month is due, nothing
    // more is sold from the old shelves; RefreshMonthlyShopSequence starts on the same condition.
    if (Util::ShouldRefresh(Shop()->lastRefreshTime, Now())) return Refuse(report, "code.buymonthlyshopproductsequence.4");
    const Ptr<GameResourceData> cost = Cost();
    if (!cost) return report(false);
    CheckResources(report, {cost, slot->product}, GameResourceNotAppliablePopupUtil::RewardOption::OnlyMoveView);
}
void BuyMonthlyShopProductSequence::Ask(ResultCallback report) {
    // Neither the slot nor the cost is tested here: PreCheck has to have found both. The product
    // is kept in _asked, so that PostCheck can tell whether it is still the one the question
    // named.
    const Ptr<GameResourceData> cost = Cost(), product = _asked = SlotOf(_slotId)->product;
    const String use = product->item ? GearUse::WordsForBuyer(*product->item) : String(Empty);
    Question(report, "code.buymonthlyshopproductsequence.1", NameOf(*cost), GameResourceDescTool::Point(cost->point),
             ResourceLook::Of(*product).name, use.empty() ? use : String(use + "\n"));
}
/// The shelf may have been filled anew while he thought about it.
void BuyMonthlyShopProductSequence::PostCheck(ResultCallback report) {
    const Ptr<MonthlyShopSlotSchema> slot = SlotOf(_slotId);
    // The pointers are compared, not the contents, so a shelf refilled with an equal product is
    // refused as well.
    if (slot && slot->product == _asked) report(true);
    else Refuse(report, "code.buyshopproductsequence.1");
}
void BuyMonthlyShopProductSequence::Execute(ResultCallback report) {
    // The ids are copied into the function and the slot is looked up when the answer is there, so
    // no pointer into the records is held while the server is asked.
    Send<GameRequest::BuyMonthlyShopProduct>(report, {_slotId, _costId}, [slotId = _slotId, costId = _costId](const auto&, int64_t) {
        return ShopDeals::BuyFromSlot(*SlotOf(slotId), costId);
    }, [report](const auto& answer, const auto&) {
        // The flow reports success at once and does not wait for the reward popups to be closed.
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, [] {});
        report(true);
    });
}

// ---- a new month ----

void RefreshMonthlyShopSequence::Run(ResultCallback callback) { StartFlow<RefreshMonthlyShopSequence>(std::move(callback)); }
// When no new month is due, the flow ends here without a word to the player.
void RefreshMonthlyShopSequence::PreCheck(ResultCallback report) { report(Shop() && Util::ShouldRefresh(Shop()->lastRefreshTime, Now())); }
void RefreshMonthlyShopSequence::Execute(ResultCallback report) {
    Send<GameRequest::RefreshMonthlyShop>(report, {}, [](const auto& answer, int64_t now) {
        // The server has the last word: if it did not refresh, the records stay as they are and
        // the flow reports false.
        if (answer.refreshed) ShopDeals::BeginMonth(*Shop(), now);
        return Deal();
    }, [report](const auto& answer, const auto&) { report(answer.refreshed); });
}

// ---- something else ----

void ResetMonthlyShopSlotSequence::PreCheck(ResultCallback report) {
    const auto& way = ways[size_t(_way)];
    // A shelf without a slot record skips both tests, for it has neither stock nor a count to go
    // by.
    if (const Ptr<MonthlyShopSlotSchema> slot = SlotOf(_slotId)) {
        if (!slot->product || slot->product->stock < 1) return Refuse(report, way.soldOut);
        if (!way.canReset(_slotId, (*slot).*way.counter, slot->lastResetTime, Now())) return Refuse(report, way.noneLeft);
    }
    // The other two ways take no resources, so they are done before any price is looked up.
    if (_way != Way::Cost) return report(true);
    const MonthlyShopSlotData* data = DataOf(_slotId);
    if (!data) return report(false);
    CheckResources(report, data->resetCosts);
}

void ResetMonthlyShopSlotSequence::Ask(ResultCallback report) {
    if (_way == Way::Advert) return WatchAdvert(report);
    const MonthlyShopSlotData* data = DataOf(_slotId);
    // Free must be tested before data is read, because PreCheck makes sure of the data for Cost
    // alone. With no price there is nothing to ask.
    if (_way == Way::Free || data->resetCosts.empty()) return report(true);
    // Set on this path only. The free and advert ways leave it null, and PostCheck lets them
    // through by that.
    if (const Ptr<MonthlyShopSlotSchema> slot = SlotOf(_slotId)) _asked = slot->product;
    const GameResourceData& cost = *data->resetCosts[0];
    Question(report, "code.resetmonthlyshopslotbycostsequence.3", NameOf(cost), GameResourceDescTool::Point(cost.point));
}

/// While he thought about the price, a new day may have brought free exchanges, or the shelf something else.
void ResetMonthlyShopSlotSequence::PostCheck(ResultCallback report) {
    const Ptr<MonthlyShopSlotSchema> slot = _asked ? SlotOf(_slotId) : nullptr;
    if (!slot) return report(true);
    if (slot->product != _asked) return Refuse(report, "code.buyshopproductsequence.1");
    // Execute picks its request by _way, so changing it here turns the paid exchange into a free
    // one: the request by cost is never sent, and the Deal that comes back is empty.
    if (Util::CanResetSlotByFree(_slotId, slot->resetCntByFree, slot->lastResetTime, Now())) _way = Way::Free;
    report(true);
}

void ResetMonthlyShopSlotSequence::WatchAdvert(const ResultCallback& report) {
    // The shared pointer keeps this sequence alive until the question is answered. After a yes the
    // server is told first, then the advert runs, and whether it was watched becomes the verdict;
    // a no or a failed request ends in false.
    const auto self = std::static_pointer_cast<ResetMonthlyShopSlotSequence>(shared_from_this());
    const ResultCallback agreed = [self, report](bool isYes) {
        if (!isYes) return report(false);
        AskServer<GameRequest::StartWatchingMonthlyShopSlotAd>({self->_slotId}, [report] {
            const Ptr<AdmobAdUnit>& unit = ItemRows().monthlyShopData->admobAdUnit;
            SDK::GoogleAdMob::Instance().ShowRewardedAd(unit ? unit->aos : String(Empty), [report](bool isWatched) {
                if (isWatched) FirebaseHelper::WatchAd("reset_monthly_shopslot");
                report(isWatched);
            });
        }, [report] { report(false); });
    };
    Question(agreed, "code.resetmonthlyshopslotbyadsequence.3");
}

template <class R>
void ResetMonthlyShopSlotSequence::SendReset(const ResultCallback& report) {
    Send<R>(report, {_slotId}, [slotId = _slotId, way = _way](const auto& answer, int64_t now) {
        auto counter = ways[size_t(way)].counter;
        // Decided while compiling: only an answer type that has this field is asked about it. If
        // it says no, the counter becomes null, and the shelf is filled all the same but without a
        // count to raise.
        if constexpr (requires { answer.shouldIncreaseCnt; })
            if (!answer.shouldIncreaseCnt) counter = nullptr;
        ShopDeals::FillSlot(*Shop(), slotId, counter, answer.newProduct, answer.newCostDisRates, now);
        return way == Way::Cost ? Deal{AnalyticsActionType::ResetMonthlyShopSlotByCost, DataOf(slotId)->resetCosts} : Deal();
    });
}

void ResetMonthlyShopSlotSequence::Execute(ResultCallback report) {
    if (_onPreExcute) _onPreExcute();
    // Read only now, since PostCheck may have changed Cost to Free.
    switch (_way) {
        case Way::Free:
            return SendReset<GameRequest::ResetMonthlyShopSlotByFree>(report);
        case Way::Advert:
            return SendReset<GameRequest::ResetMonthlyShopSlotByAd>(report);
        case Way::Cost:
            return SendReset<GameRequest::ResetMonthlyShopSlotByCost>(report);
    }
}

}  // namespace game
