// What can be had now: shelves, draws of a festival, and places where a thing is found.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/MonthlyShopUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/ShopUtil.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/notifier/NotifierContexts.h"

namespace game {
namespace {

/// Shelves that can be filled anew for nothing.
const Notifies<MonthlyShopSlotContext> shelves(NotifierType::MonthlyShopSlot, [](const MonthlyShopSlotContext& context) {
    const auto& data = ItemRows().monthlyShopData;
    // A locked shop shows no mark, however many shelves could be filled.
    if (!data || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::GotchaShop))) return 0;
    int32_t count = 0;
    for (int32_t id = 0; id < int32_t(data->slotDatas.size()); ++id) {
        const int32_t most = data->slotDatas[size_t(id)]->maxResetCountByFree;
        // Slots without free refills never count. An empty slotIds asks about all slots, otherwise
        // only the listed ones are looked at.
        if (most < 1 || !(context.slotIds.empty() || context.slotIds.Contains(id))) continue;
        const Ptr<MonthlyShopSlotSchema> own = Team().monthlyShop ? Team().monthlyShop->FindSlotById(id) : nullptr;
        // A slot that the team has no record of counts at once. One with a record needs a free
        // refill left, and its product must not be sold out: stock 0 isn't counted, while a slot
        // with no product is.
        count += !own || ((!own->product || own->product->stock > 0) &&
                          MonthlyShopUtil::CanResetSlotByFree(id, own->resetCntByFree, own->lastResetTime, Now()));
    }
    return count;
}, [] {
    // The plans by which the reset counts start anew: the number above can change when one comes
    // due, without the player doing anything.
    List<Ptr<PlanSchema>> plans;
    if (const auto& data = ItemRows().monthlyShopData)
        for (const auto& slot : data->slotDatas)
            if (slot->resetCountResetPlan) plans.push_back(slot->resetCountResetPlan);
    return plans;
});

/// The dress maker has other goods than when the player last looked.
const Notifies<NullContext> costumes(NotifierType::NewCostume, [](const NullContext&) {
    const ShopData* shop = ItemRows().FindShopData(int32_t(ShopType::Costume));
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    // None means that the shop has no lock, so UnlockDescTool isn't asked about it.
    const int32_t unlock = ShopUtil::GetUnlockId(int32_t(ShopType::Costume));
    if (unlock != int32_t(UnlockId::None) && !UnlockDescTool::IsUnlocked(unlock)) return 0;
    // Compares the number of groups with the number last seen, in both directions: 12 now against
    // 9 seen gives 3, and so does 9 against 12.
    return shop && seen ? std::abs(int32_t(shop->groups.size()) - seen->CheckedCostumeCount()) : 0;
});

/// Slips with which something can be drawn now.
const Notifies<EventGotchaContext> slips(NotifierType::EventGotcha, [](const EventGotchaContext& context) {
    const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
    List<int32_t> usable = Empty;
    if (gotchas)
        for (const auto& gotcha : gotchas->gotchas) {
            // The start belongs to the time of the draw, the end doesn't. A draw without costs is
            // skipped, as it needs no slip, and so is one whose costs the team can't pay in full.
            if (Now() < gotcha->startPickableTime || Now() >= gotcha->endPickableTime || gotcha->costs.empty() ||
                !GameResourceDataUtil::CanPayCosts(gotcha->costs, Team(), Now()))
                continue;
            // One entry for each cost, so a slip that serves two draws stands here twice.
            for (const auto& cost : gotcha->costs)
                if (cost->item && ItemTypeUtil::IsEventGotchaMat(cost->item->type)) usable.push_back(cost->item->type);
        }
    // Without a filter the entries are counted, with one the asked types. If slip A serves two
    // payable draws, the first way gives 2, and asking for A alone gives 1.
    if (context.costItemTypes.empty()) return int32_t(usable.size());
    return int32_t(std::ranges::count_if(context.costItemTypes, [&](int32_t type) { return usable.Contains(type); }));
});

// ---- places ----

bool CanGetAt(const Ptr<UILocationInfoSource>& place) { return place && UILocationUtil::GetLocationContext(*place).canGetNow; }

// A mark and not a number: one place where the thing can be got now is enough for 1.
const Notifies<ItemContext> places(NotifierType::ItemLocation, [](const ItemContext& context) {
    return context.item && std::ranges::any_of(UILocationFinder::FindLocationsByItemType(context.item->type), CanGetAt) ? 1 : 0;
});
// Shares its notifier type with the one above, but is asked with a single place instead of an
// item.
const Notifies<ItemLocationContext> place(NotifierType::ItemLocation,
                                          [](const ItemLocationContext& context) { return CanGetAt(context.locationSource) ? 1 : 0; });

}  // namespace
}  // namespace game
