// What waits at the counters, and at Orrela's table.

#include <algorithm>

#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaIDUtil.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/economy/ShopUtil.h"
#include "screens/parts/notifier/NotifierContexts.h"

namespace game {
namespace {

/// New goods since the player last looked, or a shop that has just opened.
bool IsNew(int32_t shopType) {
    // These shops leave before any lookup, so the count passes over them even when a context names
    // them outright.
    if (shopType == int32_t(ShopType::Dev) || ShopSchemaUtil::IsGuildShop(shopType)) return false;
    const bool isForPets = shopType == int32_t(ShopType::PetGotcha);  // it can be looked at before there are any
    const int32_t unlock = isForPets ? int32_t(UnlockId::Pet) : ShopUtil::GetUnlockId(shopType);
    const ShopData* data = RowOf::Shop(shopType);
    if (!data || (unlock != int32_t(UnlockId::None) && !UnlockDescTool::IsUnlocked(unlock))) return false;
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(shopType);
    // A shop the team has no record of yet is tested with a last opening time of 0.
    if (!ShopSchemaUtil::IsShopOpened(shopType, shop ? shop->lastOpenTime : 0, Now())) return false;
    const TeamSaveData& seen = *Session::Instance().TeamSaveData();
    // The last look is held against the start of the running period: with a start of 1000, a look
    // at 900 makes the goods new, one at 1000 does not. CanRefreshByPlan() stands first so that
    // resetData is not read for a shop without a plan.
    if (data->CanRefreshByPlan() &&
        seen.GetLatestShopTimestamp(shopType) < PlanSchemaUtil::GetPeriodStart(data->resetData->refreshPlan, Now()))
        return true;
    // A visit is remembered together with the opening time, so a shop that opens again under
    // another lastOpenTime counts as not yet entered.
    return !shop || !seen.GetShopEntried(shopType, shop->lastOpenTime);
}

/// The counters of the market: not the heaps of money behind the purses.
List<int32_t> Counters() {
    List<int32_t> types = Empty;
    // This leans on the order of the enum: a type numbered at or above Gold is left out.
    for (const auto& shop : ItemRows().shopDatas)
        if (shop->shopType < int32_t(ShopType::Gold)) types.push_back(shop->shopType);
    return types;
}
List<int32_t> OrrelasDraws() {
    List<int32_t> ids = Empty;
    for (const auto& group : GotchaRows().specialGotchaGroups) ids.insert(ids.end(), group->gotchaIds.begin(), group->gotchaIds.end());
    return ids;
}

const Notifies<ShopContext> goods(NotifierType::Shop, [](const ShopContext& context) {
    return int32_t(std::ranges::count_if(context.shopTypes.empty() ? Counters() : context.shopTypes, IsNew));
}, [] {
    List<Ptr<PlanSchema>> plans;
    if (const ItemBalanceData* items = BalanceManager::GetItemBalanceData())
        for (const auto& shop : items->shopDatas)
            if (shop->shopType != int32_t(ShopType::Dev) && shop->CanRefreshByPlan()) plans.push_back(shop->resetData->refreshPlan);
    return plans;
});

bool IsFree(int32_t gotchaId) { return GotchaLastPickTimeUpdater::IsFreePickableNow(Team().gotchas, gotchaId, Now()); }

const Notifies<GotchaContext> freeCards(NotifierType::GotchaFreePick, [](const GotchaContext& context) {
    if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::GotchaShop))) return 0;
    int32_t count = 0;
    for (const int32_t id : context.gotchaIds.empty() ? OrrelasDraws() : context.gotchaIds) {
        // An id that is its own set id may stand for a whole set, and then each free member
        // counts: a set of three with two free adds 2. Without such a set the id is tested as a
        // single draw and adds 0 or 1.
        const auto* set = GotchaIDUtil::GetSetId(id) == id ? GotchaRows().FindGotchaSetByName(id) : nullptr;
        if (!set) count += IsFree(id);
        else count += int32_t(std::ranges::count_if(*set, [](const GotchaData* gotcha) { return IsFree(gotcha->gotchaId); }));
    }
    return count;
});

const Notifies<GotchaContext> wishes(NotifierType::GotchaItemPick, [](const GotchaContext& context) {
    int32_t count = 0;
    // Unlike the free cards, an empty context has no list to fall back on and gives 0.
    for (const int32_t id : context.gotchaIds) {
        const Ptr<GotchaItemPickSchema> own = Team().FindGotchaItemPick(GotchaIDUtil::GetItemPickId(id));
        // One filled unit is enough to take the draw out of the count. A record without units
        // counts like a missing one, since all_of is true for an empty list.
        count += !own || std::ranges::all_of(own->units, [](const auto& unit) { return unit->IsEmpty(); });
    }
    return count;
});

}  // namespace
}  // namespace game
