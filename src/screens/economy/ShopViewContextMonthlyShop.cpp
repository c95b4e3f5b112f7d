/*
 * Runs a shop tab of slots, each with one product that can be bought at one or two prices or
 * swapped for another for free, by an ad or at a cost. On entry it draws the slots the account
 * already holds, asks for a refresh, and then fills empty slots one request at a time. Button
 * presses on a slot go up to the tab, which runs a sequence. On success these paths meet in
 * RenewSlotList: it builds the sources from Team().monthlyShop, redraws the list and sets the
 * timers, and the timers lead back to it.
 */
#include "screens/economy/ShopViewContextMonthlyShop.h"

#include <algorithm>
#include <cmath>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/MonthlyShopUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/economy/MonthlyShopSequences.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIMonthlyShopSlotListElem, infoItem, infoFirstCost, infoFirstOfTwo, infoSecondCost, infoResetCost, labelName, labelExpireTime,
        labelFirstDiscount, labelFirstOfTwoDiscount, labelSecondDiscount, labelFreeResetLeft, labelResetLeft, switcherHasProduct,
        switcherHasChoice, switcherCanResetByFree, switcherCanResetByAd, switcherCanResetByCost, switcherCanPayFirst, switcherCanPaySecond,
        switcherCanPayReset)
METHODS(UIMonthlyShopSlotListElem, OnResetByFreeBtnClicked, OnResetByAdBtnClicked, OnResetByCostBtnClicked, OnBuyWithFirstCostBtnClicked,
        OnBuyWithSecondCostBtnClicked, ShowItem)
MEMBERS(UIMonthlyShopSlotList)
MEMBERS(ShopViewContextMonthlyShop, listSlot, labelMonthlyShopRefreshTime)

namespace {

constexpr double ShortestTurn = 0.6;  // seconds

// May be null. RenewSlotList then builds no sources, and the slot code below reaches for Shop()
// only once Source() is there.
const MonthlyShopData* Shop() { return ItemRows().monthlyShopData.get(); }
bool CanPay(const Ptr<GameResourceData>& cost) { return GameResourceDataUtil::CanPayCost(cost, Team(), Now()); }
/// As it is today; null: there is no such choice.
Ptr<GameResourceData> PriceOf(const MonthlyShopSlotSchema& slot, const MonthlyShopSlotData& data, int32_t costId) {
    const MonthlyShopSlotSelectiveCostData* cost = data.FindSelectiveCostDataByCostId(costId);
    return cost ? MonthlyShopUtil::MakeDiscountedCost(*cost, slot.GetDiscountRateByCostId(costId)) : nullptr;
}

}  // namespace

// ---- a shelf ----

void UIMonthlyShopSlotListElem::OnRefresh() {
    const MonthlyShopSlotData* data = Source() ? Shop()->FindSlotDataById(Source()->slot->slotId) : nullptr;
    if (!data) return;
    const MonthlyShopSlotSchema& slot = *Source()->slot;
    // What is sold out leaves a shelf that waits for the month, whatever time the thing had.
    const bool isSoldOut = slot.product && slot.product->stock < 1;
    // A product in stock whose time is up counts as gone: the name falls back to that of the slot.
    // With stock 0 the product stays on show under the SoldOut tag.
    const bool isThere = isSoldOut || (slot.product && !MonthlyShopUtil::IsExpiredSlot(slot.slotId, slot.lastResetTime, Now()));
    Switch(switcherHasProduct, isThere);
    if (isThere && infoItem) infoItem->SetSource(slot.product);
    Write(labelName, !isThere             ? Localizer::LT(Format("MonthlyShopSlotName_{0}", slot.slotId))
                     : slot.product->item ? ItemDescTool::GetItemName(slot.product->item->type)
                                          : GameResourceDescTool::BuildName(GameResourceType(slot.product->type)));
    SetTagActive("SoldOut", isSoldOut);
    SetTagActive("OnSale", !isSoldOut);

    // Hides a price that does not exist and blanks its discount text. With a rate of 30 on 500
    // points, info shows the reduced cost while the text is given the full 500 and the 30; at rate
    // 0 the text is empty.
    const auto price = [&](int32_t costId, const Ref<UIGameResourceInfo>& info, const Ref<UILabel>& discount, const char* told) {
        const Ptr<GameResourceData> now = PriceOf(slot, *data, costId);
        const int32_t rate = slot.GetDiscountRateByCostId(costId);
        if (info) info->Object().SetActive(now != nullptr);
        if (info && now) info->SetSource(now);
        const bool isLess = now && rate > 0;
        Write(discount, isLess ? Localizer::LTFormat(told, data->FindSelectiveCostDataByCostId(costId)->cost->point, rate) : String(Empty));
    };
    // Cost 0 fills two sets of parts, since it may stand alone or beside cost 1; switcherHasChoice
    // is set by whether cost 1 exists.
    price(0, infoFirstCost, labelFirstDiscount, "ui.shelf.was");
    price(0, infoFirstOfTwo, labelFirstOfTwoDiscount, "ui.shelf.wasoftwo");
    price(1, infoSecondCost, labelSecondDiscount, "ui.shelf.wasoftwo");
    ShowWhatCanBePaid();
    Switch(switcherHasChoice, data->FindSelectiveCostDataByCostId(1) != nullptr);

    // The counts of a period that is over are nothing.
    const bool isNewPeriod = MonthlyShopUtil::ShouldResetSlotResetCount(slot.slotId, slot.lastResetTime, Now());
    // With 3 allowed and 3 used, 0 are left in the same period and 3 in a new one. The stored
    // counts are not changed here, merely read as 0.
    const int32_t free = data->maxResetCountByFree - (isNewPeriod ? 0 : slot.resetCntByFree);
    const int32_t paid = data->maxResetCountByCost - (isNewPeriod ? 0 : slot.resetCntByCost);
    // Free swaps come first: ad and paid swaps appear once none is left, and those two can appear
    // together. A slot without a product offers the free swap even at a count of 0, and a sold-out
    // one offers none.
    Switch(switcherCanResetByFree, !isSoldOut && (free > 0 || !slot.product));
    const int32_t byAd = data->maxResetCountByAd - (isNewPeriod ? 0 : slot.resetCntByAd);
    const Ptr<AdmobAdUnit>& advert = Shop()->admobAdUnit;
    Switch(switcherCanResetByAd, !isSoldOut && slot.product && free <= 0 && byAd > 0 && advert && !advert->aos.empty());
    Switch(switcherCanResetByCost, !isSoldOut && slot.product && free <= 0 && paid > 0);
    const String period = ShopDescTool::BuildPeriod(data->resetCountResetPlan.get());
    Write(labelFreeResetLeft, Localizer::LTFormat("ui.shelf.freeswaps", std::max(0, free)));
    Write(labelResetLeft, Localizer::LTFormat("ui.shelf.swaps", std::max(0, paid), period));
    if (infoResetCost && !data->resetCosts.empty()) infoResetCost->SetSource(data->resetCosts[0]);
    // SetTimes writes the time left through its timers; a slot that gets no timeout stays blank.
    Write(labelExpireTime, Empty);
}

// Touches nothing but the three pay switches, so it can run on each account change without
// redrawing the slot or its timers. A price that does not exist counts as unpayable, while an
// empty list of reset costs counts as payable.
void UIMonthlyShopSlotListElem::ShowWhatCanBePaid() {
    const MonthlyShopSlotData* data = Source() ? Shop()->FindSlotDataById(Source()->slot->slotId) : nullptr;
    if (!data) return;
    const auto canPay = [&](int32_t costId) {
        const Ptr<GameResourceData> cost = PriceOf(*Source()->slot, *data, costId);
        return cost && CanPay(cost);
    };
    Switch(switcherCanPayFirst, canPay(0));
    Switch(switcherCanPaySecond, canPay(1));
    Switch(switcherCanPayReset, data->resetCosts.empty() || CanPay(data->resetCosts[0]));
}

void UIMonthlyShopSlotListElem::ShowItem() {
    if (Source()) UIItemSheetPopup::ShowThing(Source()->slot->product);
}
void UIMonthlyShopSlotListElem::SetExpireTimeLabel(const String& text) { Write(labelExpireTime, text); }

void UIMonthlyShopSlotListElem::PlayEquipResetAnim() {
    ForceStopEquipResetAnim();
    _equipResetAnimStartTime = GetWorld().Clock().time;
    // The cosine takes the x scale from 1 through 0 to -1 and back in 0.4 seconds, which looks
    // like the item turning about its upright axis.
    GetWorld().GetTweens().Run(this, 0, 2 * Pi, {.seconds = 0.4f, .times = 0}, [this](float angle) {
        if (infoItem) infoItem->Object().SetLocalScale({std::cos(angle), 1, 1});
    });
}
void UIMonthlyShopSlotListElem::ForceStopEquipResetAnim() {
    // After() registers under the same owner, so this also drops a callback that
    // ReserveStopEquipResetAnim still has waiting.
    GetWorld().GetTweens().CancelAllOf(this);
    if (infoItem) infoItem->Object().SetLocalScale(1);
}
void UIMonthlyShopSlotListElem::ReserveStopEquipResetAnim(Func<void()> callback) {
    // An answer that comes 0.25 seconds into the turn waits another 0.35; one that comes after 0.9
    // gives -0.3, which is raised to 0.
    const double left = ShortestTurn - (GetWorld().Clock().time - _equipResetAnimStartTime);
    GetWorld().GetTweens().After(this, float(std::max(0.0, left)), [this, callback] {
        ForceStopEquipResetAnim();
        callback();
    });
}

// FORWARD(OnResetByFree) makes OnResetByFreeBtnClicked, which calls OnResetByFree on the tab. The
// tab is looked up at each click, and a click without a tab or a source does nothing.
#define FORWARD(Name)                                                                                                      \
    void UIMonthlyShopSlotListElem::Name##BtnClicked() {                                                                   \
        if (auto* shelves = Object().GetInParent<ShopViewContextMonthlyShop>(); shelves && Source()) shelves->Name(*this); \
    }
FORWARD(OnResetByFree)
FORWARD(OnResetByAd)
FORWARD(OnResetByCost)
FORWARD(OnBuyWithFirstCost)
FORWARD(OnBuyWithSecondCost)
#undef FORWARD

// ---- all shelves ----

void ShopViewContextMonthlyShop::OnEnter() {
    ViewBackgroundManager::Instance().ChangeBackground("ShopInn", [] {
        const auto keeper = std::make_shared<ActorSchema>();
        keeper->race = Keeper::Posset;
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        stage.ClearActors();
        stage.CreateActor(0, keeper, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    });
    RenewSlotList();
    RequestRefreshMonthlyShop();
    // Only the pay switches follow a change of money. The callback holds this tab, so OnExit has
    // to remove it again.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) {  // money that is bought at the purse, or comes by letter
        for (UIMonthlyShopSlotListElem* shelf : listSlot ? listSlot->ContElems() : List<UIMonthlyShopSlotListElem*>(Empty))
            if (shelf) shelf->ShowWhatCanBePaid();
    });
}
void ShopViewContextMonthlyShop::OnExit() {
    AccountChanges::Instance().Told.RemoveAllOf(this);
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Instance().ClearActors();
}

void ShopViewContextMonthlyShop::RenewSlotList() {
    if (!listSlot || !Shop()) return;
    List<Ptr<UIMonthlyShopSlotInfoSource>> sources = Empty;
    const Ptr<MonthlyShopSchema>& own = Team().monthlyShop;
    for (size_t i = 0; i < Shop()->slotDatas.size(); ++i) {
        // Slot ids are taken to run from 0 to the size of the table less one. An id the account
        // lacks gets a passing slot with only its id, which is drawn as empty and is not written
        // to the account.
        Ptr<MonthlyShopSlotSchema> slot = own ? own->FindSlotById(int32_t(i)) : nullptr;
        if (!slot) {
            slot = std::make_shared<MonthlyShopSlotSchema>();
            slot->slotId = int32_t(i);
        }
        sources.push_back(std::make_shared<UIMonthlyShopSlotInfoSource>(UIMonthlyShopSlotInfoSource{slot}));
    }
    listSlot->SetSourceList(sources).Renew();
    // Has to follow Renew, because SetTimes reads the sources of the list's elements.
    SetTimes();
}

void ShopViewContextMonthlyShop::SetTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Starting over keeps timers of products that have since been swapped or sold from firing.
    times.Clear();
    // The timer that fired ends here, since RenewSlotList has set new ones. FillShelves then
    // replaces a product whose time ran out, if a free swap remains.
    const auto renew = [this](int64_t) {
        RenewSlotList();
        FillShelves();
        return TimeEventOnTimeResult::StopRunning;
    };
    times.SetPlanStartTime("MonthlyShopRefresh", TimeEventPriority::VeryHigh, Shop()->monthlyPlan)
        .SetOnUpdate([this](int64_t left) {
        Write(labelMonthlyShopRefreshTime,
              Localizer::LTFormat("code.shopviewcontextmonthlyshop.1", TimeFormatter::GetRemainTimeString(left)));
    }).SetOnTime([this](int64_t) {
        RequestRefreshMonthlyShop();
        return TimeEventOnTimeResult::StopRunning;
    });
    for (UIMonthlyShopSlotListElem* elem : listSlot->ContElems()) {
        if (!elem || !elem->Source() || !elem->Source()->slot->product) continue;
        const MonthlyShopSlotSchema& slot = *elem->Source()->slot;
        const MonthlyShopSlotData* data = Shop()->FindSlotDataById(slot.slotId);
        // With lastResetTime 1000, expireTime 600 and now 1450, 150 are left. Sold-out slots get
        // no timeout, in step with OnRefresh, which keeps them whatever their time.
        const int64_t left = data ? slot.lastResetTime + data->expireTime - Now() : 0;
        if (left > 0 && slot.product->stock > 0)
            times.SetTimeout(Format("MonthlyShopSlotTimeout_{0}", slot.slotId), TimeEventPriority::High, left)
                .SetOnUpdate([elem = Ref<UIMonthlyShopSlotListElem>(elem)](int64_t remaining) {
                if (elem)
                    elem->SetExpireTimeLabel(
                        Localizer::LTFormat("code.shopviewcontextmonthlyshop.2", TimeFormatter::GetRemainTimeString(remaining)));
            }).SetOnTime(renew);
        // Set for sold-out slots as well. The redraw at the start of the new period is what brings
        // the shown swap counts back to full.
        if (data && data->resetCountResetPlan)
            times.SetPlanStartTime(Format("MonthlyShopSlotResetCount_{0}", slot.slotId), TimeEventPriority::High, data->resetCountResetPlan)
                .SetOnTime(renew);
    }
}

void ShopViewContextMonthlyShop::RequestRefreshMonthlyShop() {
    RefreshMonthlyShopSequence::Run({this, [this](bool done) {
        const ByItself happens;
        if (done) RenewSlotList();
        FillShelves();
    }});
}

/// A shelf is empty at first, and when its time is up. What comes then is free: nobody has to ask for it.
void ShopViewContextMonthlyShop::FillShelves() {
    const Ptr<MonthlyShopSchema>& own = Team().monthlyShop;
    // One request per call: the loop leaves at the first empty slot, and a success starts it
    // again. With slots 1 and 3 empty, 1 is asked for, then 3, then nothing is found and the chain
    // ends. A failure ends it too, or the same slot would be asked for again and again.
    for (int32_t i = 0; Shop() && i < int32_t(Shop()->slotDatas.size()); ++i) {
        const Ptr<MonthlyShopSlotSchema> slot = own ? own->FindSlotById(i) : nullptr;
        // A sold-out product is not empty here, nor is one whose time is up with no free swap
        // left; that one is left to the ad and paid swaps.
        const bool isEmpty =
            !slot || (slot->product && slot->product->stock > 0 && MonthlyShopUtil::IsExpiredSlot(i, slot->lastResetTime, Now()) &&
                      MonthlyShopUtil::CanResetSlotByFree(i, slot->resetCntByFree, slot->lastResetTime, Now()));
        if (!isEmpty) continue;
        return ResetMonthlyShopSlotByFreeSequence::Run(i, [] {}, {this, [this](bool done) {
            if (!done) return;
            const ByItself happens;
            RenewSlotList();
            FillShelves();
        }});
    }
}

void ShopViewContextMonthlyShop::Buy(const UIMonthlyShopSlotListElem& info, int32_t costId) {
    BuyMonthlyShopProductSequence::Run(info.Source()->slot->slotId, costId, {this, [this](bool done) {
        if (!done) return;
        UISoundTable::PlaySound(UISoundType::Gold);
        const ByItself happens;  // whoever buys on goes on where he was
        RenewSlotList();
    }});
}
template <class Sequence>
void ShopViewContextMonthlyShop::Reset(UIMonthlyShopSlotListElem& info) {
    // The element can disappear while the sequence runs, so the callbacks hold it by a Ref they
    // can test.
    const Ref<UIMonthlyShopSlotListElem> shelf = &info;
    const auto turn = [shelf] {
        if (shelf) shelf->PlayEquipResetAnim();
    };
    Sequence::Run(info.Source()->slot->slotId, turn, {this, [this, shelf](bool done) {
        if (!shelf) return;
        const ByItself happens;
        if (!done) {  // the first of two touches may have changed it
            shelf->ForceStopEquipResetAnim();
            return RenewSlotList();
        }
        shelf->ReserveStopEquipResetAnim([tab = Ref<ShopViewContextMonthlyShop>(this)] {
            const ByItself happens;
            // The wait may outlast the visit; redrawing then would set timers that OnExit has
            // already cleared.
            if (tab && tab->Object().IsActive()) tab->RenewSlotList();
        });
    }});
}

void ShopViewContextMonthlyShop::OnResetByFree(UIMonthlyShopSlotListElem& info) { Reset<ResetMonthlyShopSlotByFreeSequence>(info); }
void ShopViewContextMonthlyShop::OnResetByAd(UIMonthlyShopSlotListElem& info) { Reset<ResetMonthlyShopSlotByAdSequence>(info); }
void ShopViewContextMonthlyShop::OnResetByCost(UIMonthlyShopSlotListElem& info) { Reset<ResetMonthlyShopSlotByCostSequence>(info); }

}  // namespace game
