/*
 * Builds the shop's pages out of point groups and cash packages, keeps their stock and clocks
 * current, and hands a chosen one to its purchase. Opening fetches the running events first and
 * stores them in the team cache, where prices, bonuses and the banner look them up. The current
 * page number then decides what is gathered: a negative one has no shop of its own and lives on
 * cash products alone. A page is drawn from what the team already knows, and drawn again once
 * outdated shops have been renewed by the server. Each drawing ends by setting timers, which lead
 * back to the next drawing. A smaller popup for adverts shares the list, its filter and its order.
 */
#include "screens/economy/UISpecialShopPopup.h"

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/LiveEventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "platform/GoogleAdMob.h"
#include "screens/economy/BuyCashShopProductSequence.h"
#include "screens/economy/ShopSequences.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "screens/parts/menu/UIMoney.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UISpecialShopProductListElem, sprMainIcon, texPoster, infoPrice, labelAmount, labelBonus, labelName, labelStock, labelPrice,
        labelRemainedNextResetTime, labelRemainedBuyableTime, rootBonus)
MEMBERS(UISpecialShopProductList)
MEMBERS(UISpecialShopPopup, tabProductType, listShopProduct, labelMoreOil, texEventBanner, switcherIsRepurchaseMode,
        switcherCashShopEventBanner)
METHODS(UISpecialShopPopup, OnChangeProductTab, OnProductSelected)
MEMBERS(UIAdmobShopPopup, listShopProduct)
METHODS(UIAdmobShopPopup, OnProductSelected)

namespace {

using Product = UISpecialShopProductInfoSource;

// Fills a hook, so that other screens can open this popup without knowing its class. They learn
// that it closed, not with which result, and may pass nothing to be called.
const Fills wayIn([] {
    Ways::specialShop = [](const String& product, Func<void()> closed) {
        UISpecialShopPopup::Show(product, [closed](UIPopupResult) {
            if (closed) closed();
        });
    };
});

/// What a heap gives, and how much of that is on top: of itself, and while an event runs.
struct Heap {
    // Both are points, not percent. With 1000 of its own, 100 shown on top and a 20% event on a
    // product of 1100 points, the bonus is 100 + 20 * (1100 - 100) / 100 = 300.
    int32_t amount = 0, bonus = 0;
    String eventEnd = Empty;   // its last day
    String eventLeft = Empty;  // how many more it covers, of all heaps together
    explicit Heap(const Product& source) {
        const int32_t shown = source.shopRewardGroupData->dispBonusAmount;
        amount = ShopSchemaUtil::GetOriginalPointAmount(source.shopType, source.product->tag);
        bonus = shown;
        const auto& events = Session::Instance().TeamCache()->ShopEvents();
        const Ptr<ShopSchema> shop = Team().FindShopByShopType(source.shopType);
        // Stands for no limit. If the count comes back as this same number, no line about
        // remaining uses is written.
        constexpr int32_t Any = INT32_MAX;
        const ShopSchemaUtil::EventUse use = ShopSchemaUtil::HasEvent(source.shopType, shop.get(), events, Any, Now());
        if (!use.hasEvent) return;
        if (use.eventApplicableCnt != Any) eventLeft = Localizer::LTFormat("ui.market.extraleft", use.eventApplicableCnt);
        // The rate applies to the points without the shown bonus, so that one bonus doesn't earn
        // another. The product is taken in 64 bits, since points times rate could pass the 32-bit
        // range, and the division drops fractions.
        bonus += int32_t(int64_t(ShopSchemaUtil::GetEventBonusRate(source.shopType, events)) * (source.product->point - shown) / 100);
        const PlanTimeRangeSchema range = ShopSchemaUtil::GetLastTimeRangeOfEvent(source.shopType, events, Now());
        // The end is exclusive, so one is taken off before the day is read: an event that ends at
        // midnight as the 8th begins has the 7th as its last day.
        const DateTime::Day last = TimeUtil::GetServerDateTime(range.end - 1).GetDay();
        eventEnd = Localizer::LTFormat("code.uishoprewardgroupinfo.3", last.month, last.day);
    }
};

// For cash products only, as it reads their record without a test. Four states count: no purchases
// left, a daily or growth reward that still runs, and a growth reward bought before. Any other
// state leaves the product on sale.
bool IsExhausted(const Product& source) {
    using enum CashShopSaleState;
    const auto state = CashShopProductSchemaUtil::GetSaleState(source.cashShopProductData->productId.View(), Team(), Now());
    return state == NotEnoughBuyCnt || state == NotEndDailyReward || state == NotEndGrowReward || state == AlreadyBoughtGrowReward;
}

// A group with either time at 0 is not bound to a period. Otherwise the start counts and the end
// doesn't: from 100 to 200 it is shown at 100 and gone at 200. The answer holds for this moment
// only, which is why SetTimes renews the list when a period ends.
bool IsShown(const Ptr<Product>& source) {
    if (source->type == Product::ProductType::ShopRewardGroup) {
        const ShopRewardGroupData& group = *source->shopRewardGroupData;
        return group.startTime == 0 || group.endTime == 0 || (group.startTime <= Now() && Now() < group.endTime);
    }
    const std::string_view id = source->cashShopProductData->productId.View();
    return !CashShopProductSchemaUtil::IsProductPreparing(id, Now()) && !CashShopProductSchemaUtil::IsProductExpired(id, Now());
}

/// Packages that can be bought stand before all else, others last. Of the heaps, what other counters sell for their own money comes first,
/// then what is sold for a time.
std::tuple<int, int, int> OrderOf(const Product& source) {
    // The first number decides before the others are looked at: -1 for a package on sale, 0 for
    // plain cash products and heaps, 1 for an exhausted package.
    if (source.type == Product::ProductType::CashShopProduct)
        return {source.specialShopPackageProductData ? (IsExhausted(source) ? 1 : -1) : 0, 0, 0};
    const ShopRewardGroupData& group = *source.shopRewardGroupData;
    const bool isForATime = group.startTime != 0 && group.endTime != 0;
    // The priority is negated because smaller tuples come first: of two lasting heaps with
    // priorities 5 and 3, (0, 2, -5) stands before (0, 2, -3).
    return {0, source.shopType == int32_t(ShopType::Honor) ? 0 : isForATime ? 1 : 2, -group.dispPriority};
}

}  // namespace

// Gives a list its filter and its order. Neither function captures anything, so they don't depend
// on the popup that set them.
static void Arrange(UISpecialShopProductList& list) {
    using Sources = List<Ptr<Product>>;
    list.customFilter = [](const Sources& all) {
        Sources shown = Empty;
        std::ranges::copy_if(all, std::back_inserter(shown), IsShown);
        return shown;
    };
    list.customSorter = [](Sources& all) { engine::Sort(all, [](const auto& a, const auto& b) { return OrderOf(*a) < OrderOf(*b); }); };
}
// Appends the packages of one kind. The type of the source stays at its default; only AddGroups
// sets another.
static void AddPackagesOf(SpecialShopPackageProductType kind, List<Ptr<Product>>& sources) {
    for (const auto& package : ItemRows().specialShopPackageProductDatas) {
        if (!package || package->type != int32_t(kind)) continue;
        const auto source = std::make_shared<Product>();
        source->cashShopProductData = ItemRows().FindCashShopProductData(package->cashShopProductId.View());
        source->specialShopPackageProductData = package;
        // A package whose cash product can't be found is left out, because drawing, sorting and
        // buying read that record without asking.
        if (source->cashShopProductData) sources.push_back(source);
    }
}

Event<>& UISpecialShopPopup::OnBuyProduct() {
    // Made at the first call, so whoever subscribes while the program starts finds it ready,
    // whatever the order in which files are initialised. All popups share this one event.
    static Event<> event;
    return event;
}

// ---- a heap ----

void UISpecialShopProductListElem::OnRefresh() {
    if (!Source()) return;
    // An element may have shown other goods before. ShowGroup and ShowPackage fill only the labels
    // that apply, so anything not emptied here would stay from the last ones.
    Write(labelBonus, Empty);
    Write(labelStock, Empty);
    Write(labelPrice, Empty);
    Write(labelRemainedNextResetTime, Empty);
    Write(labelRemainedBuyableTime, Empty);
    Show(rootBonus, false);
    const bool isGroup = Source()->type == Product::ProductType::ShopRewardGroup;
    if (infoPrice) infoPrice->Object().SetActive(isGroup);
    if (sprMainIcon) sprMainIcon->Object().SetActive(isGroup);
    UINetPicture::Show(texPoster, isGroup ? String(Empty) : Source()->cashShopProductData->bannerImageUrl);
    isGroup ? ShowGroup() : ShowPackage();
}

void UISpecialShopProductListElem::ShowGroup() {
    const Product& source = *Source();
    // The shop that the heap comes from, which on a page with borrowed groups need not be the
    // page's own.
    const ShopData* shop = ItemRows().FindShopData(source.shopType);
    const Heap heap(source);
    if (sprMainIcon) {  // the dearer, the larger
        const float place = float(ShopData::GetGroupIdx(source.product->tag)), most = shop ? float(shop->groups.size()) : 1;
        sprMainIcon->SetSprite(source.shopRewardGroupData->iconSpriteName);
        // Runs up to full size within the heap's own shop: of four groups the first gets 0.6 + 0.4
        // * 1 / 4 = 0.7 and the last 1.0.
        sprMainIcon->Object().SetLocalScale(0.6f + 0.4f * (place + 1) / most);
    }
    Write(labelName, Localizer::LT(Format("ShopRewardGroupName_{0}", source.shopRewardGroupData->groupKey)));
    Write(labelAmount, GameResourceDescTool::Point(heap.amount + heap.bonus, GameResourceDescOption::Locale));
    // Whole percent, rounded down: 100 on top of 300 gives +33%. A heap without an amount of its
    // own shows 0 rather than dividing by zero, and 64 bits keep a bonus above some 21 million
    // from overflowing when multiplied by 100.
    if (heap.bonus > 0) Write(labelBonus, Format("+{0}%", heap.amount > 0 ? int64_t(heap.bonus) * 100 / heap.amount : 0));
    Show(rootBonus, heap.bonus > 0);
    Write(labelRemainedBuyableTime, heap.eventEnd);  // what is itself sold for a time counts down to its own end
    const RewardGenData* gen = shop ? shop->GetRewardGenDataByProductId(source.product->tag) : nullptr;
    if (gen) {
        const String stock = Localizer::LTFormat("code.uishoprewardgroupinfo.1", source.product->stock, gen->stock,
                                                 ShopDescTool::BuildPeriod(source.shopType));
        Write(labelStock, heap.eventLeft.empty() ? stock : Format("{0}\n{1}", stock, heap.eventLeft));
    }
    // The price is looked up by the stock that is left and by the time, so it has to be written
    // again after a purchase.
    if (shop && infoPrice) infoPrice->SetSource(shop->GetPriceByProductId(source.product->tag, source.product->stock, Now()));
    // SetTimes tests for the same limit when it picks the goods that show the time until the next
    // reset. Keep the two alike.
    SetSoldOut(source.product->stock < 1);
}

void UISpecialShopProductListElem::ShowPackage() {
    const Product& source = *Source();
    const CashShopProductData& data = *source.cashShopProductData;
    const auto& package = source.specialShopPackageProductData;
    Write(labelName, Localizer::LT(data.dispName));
    int64_t amount = 0, stamps = 0;
    // Mileage is added up, while of the other points only the largest single reward counts:
    // rewards of 500 and 50 with mileage of 10 and 5 give an amount of 500 and 15 stamps.
    for (const auto& reward : UICashShopProductInfo::RewardsNow(data)) {
        if (!reward || !reward->point) continue;
        if (reward->type == int32_t(GameResourceType::Mileage)) stamps += reward->point->max;
        else amount = std::max<int64_t>(amount, reward->point->max);
    }
    const int32_t bonus = UICashShopProductInfo::AmberBonusRate(data);
    if (bonus > 0) Write(labelBonus, Format("+{0}%", bonus));
    Show(rootBonus, bonus > 0);
    // A package brings its own words for the amount; a plain cash product shows the number found
    // above.
    Write(labelAmount,
          package ? Localizer::LT(package->dispAmount) : GameResourceDescTool::Point(int32_t(amount), GameResourceDescOption::Locale));
    if (package) Write(labelStock, Localizer::LTFormat(package->dispDesc, data.dailyRewardDuration));
    else if (data.hasDailyReward) Write(labelStock, Localizer::LTFormat("ui.market.fordays", data.dailyRewardDuration));
    else {
        const String first = UICashShopProductInfo::FirstBuyWords(data, UICashShopProductInfo::Length::Note);
        const String more = stamps > 0 ? Localizer::LTFormat("ui.market.andstamps", stamps) : String(Empty);
        // With both notes present they take a line each, stamps first. Otherwise at least one is
        // empty, and joining them yields the other without a stray line break.
        Write(labelStock, first.empty() || more.empty() ? first + more : Format("{0}\n{1}", more, first));
    }
    Write(labelPrice, BuyCashShopProductSequence::PriceOf(data));
    // SetTimes never overwrites this with a countdown: cash products carry no shop product, and it
    // passes over sources without one.
    Write(labelRemainedNextResetTime, Localizer::LT("ui.market.bought"));
    SetSoldOut(IsExhausted(source));
}

// Both tags are set each time, so that an element used again can't keep the state of its former
// goods.
void UISpecialShopProductListElem::SetSoldOut(bool isSoldOut) {
    SetTagActive("SoldOut", isSoldOut);
    SetTagActive("OnSale", !isSoldOut);
}

void UISpecialShopProductListElem::SetRemainedNextResetTimeLabel(const String& time) {
    Write(labelRemainedNextResetTime, Localizer::LTFormat("code.uishoprewardgroupinfo.2", time));
}
void UISpecialShopProductListElem::SetRemainedBuyableTimeLabel(const String& time) {
    Write(labelRemainedBuyableTime, Localizer::LTFormat("code.uishoprewardgroupinfo.4", time));
}

// ---- the popup ----

/// Who can wait needs no heap. It goes on above a battle's report, where whoever has run out of oil looks at it.
static Routine CountDownToMoreOil(Ref<UILabel> label) {
    // Looks once a second and ends when the label is gone, or at once if the template has none.
    for (; label; co_await UnscaledSeconds(1)) {
        const int64_t left = Team().GetRemainedEnergyTime(Now());  // 0: the can is full
        Write(label, left > 0 ? Localizer::LTFormat("ui.market.moreoil", TimeFormatter::GetMinAndSecString(left)) : String(Empty));
    }
}

void UISpecialShopPopup::Show(const String& productType, UIPopupCallback callback) {
    // Only this page is refused to a blocked team. The others open and are turned into the
    // repurchase page by Init.
    if (productType == "CostumeCoin" && Team().isCashShopBlocked) {
        UIAlert::Refuse("code.uispecialshoppopup.1");
        return callback(UIPopupResult::Close);
    }
    AskServer<GameRequest::GetShopEvents>({}, [productType, callback](const auto& answer) {
        // Has to be stored before Init, which draws the first page and its banner from the cache.
        Session::Instance().TeamCache()->SetShopEvents(answer.shopEvents);
        if (auto* popup = UIPopupBase::Show<UISpecialShopPopup>("Ui/Popup/CashShop/SpecialShopPopup", callback)) popup->Init(productType);
    }, [callback] { callback(UIPopupResult::Close); });
}

void UISpecialShopPopup::Init(const String& productType) {
    if (listShopProduct) Arrange(*listShopProduct);
    GetWorld().Start(*this, CountDownToMoreOil(labelMoreOil));
    // Who took money back can only pay it again.
    const bool isBlocked = Team().isCashShopBlocked;
    Switch(switcherIsRepurchaseMode, isBlocked);
    RefreshBanner();
    // The page that was asked for is ignored here and the tabs are never set up, so the team stays
    // on this one page.
    if (isBlocked) {
        _curShopType = Repurchase;
        return Refresh();
    }
    const String page = productType.empty() ? String("Crystal") : productType;
    if (tabProductType) tabProductType->Init(page);
    else OnChangeProductTab(page);
}

// Any name that isn't listed leads to the crystal page, which is also how "Crystal" itself gets
// there.
void UISpecialShopPopup::OnChangeProductTab(const String& tab) {
    _curShopType = tab == "Gold"          ? int32_t(ShopType::Gold)
                   : tab == "Energy"      ? int32_t(ShopType::Energy)
                   : tab == "CostumeCoin" ? int32_t(Costume)
                                          : int32_t(Crystal);
    Refresh();
}

void UISpecialShopPopup::Refresh() {
    // Drawn at once from what is known, so that the page needn't wait for the server. If a request
    // fails, this drawing stays.
    RenewShopRewardGroup();
    if (_curShopType < 0) return;
    // The page's own shop, and those from which it borrows.
    List<int32_t> old = Empty;
    // Several borrowed rows may name the same shop; it is collected once and so asked for once.
    const auto check = [&old](int32_t type) {
        const Ptr<ShopSchema> shop = Team().FindShopByShopType(type);
        if (ShopSchemaUtil::DoesShopNeedRefresh(type, shop.get(), Now()) && !old.Contains(type)) old.push_back(type);
    };
    check(_curShopType);
    for (const auto* row : ItemRows().FindSpecialShopExtendProductDatas(_curShopType)) check(row->orgShopType);
    if (!old.empty())
        RequestRefreshShops(old, {this, [this](bool done) {
            if (done) RenewShopRewardGroup();
        }});
}

/// One after the other.
void UISpecialShopPopup::RequestRefreshShops(List<int32_t> shopTypes, OwnedCallback<bool> callback) {
    // Works from the back of the list: with shops 1 and 2 it asks for 2, then for 1. The list must
    // hold at least one, which Refresh has checked.
    const int32_t type = shopTypes.back();
    shopTypes.pop_back();
    AskServer<GameRequest::RefreshShop>({Empty, type}, [shopTypes, callback](const auto& answer) {
        // Each shop is stored before the next is asked for. The callback hears true only after the
        // last one; a failure ends the chain with false and leaves the rest unasked.
        Team().SetShop(answer.newShop);
        shopTypes.empty() ? callback(true) : RequestRefreshShops(shopTypes, callback);
    }, [callback] { callback(false); });
}

// Gathers everything anew from the team's shops and the tables, without asking the server. That
// makes it enough after a purchase or when an offer begins or ends, but not when a shop gets new
// stock.
void UISpecialShopPopup::RenewShopRewardGroup() {
    List<Source> sources = Empty;
    if (_curShopType >= 0) AddGroups(sources);
    AddPackages(sources);
    if (listShopProduct) listShopProduct->SetSourceList(sources).Renew();
    // Comes last, because it walks the elements that the renewed list shows.
    SetTimes();
}

void UISpecialShopPopup::AddGroups(List<Source>& sources) const {
    const auto add = [&sources](int32_t shopType, int32_t groupIdx) {
        const ShopData* data = ItemRows().FindShopData(shopType);
        const Ptr<ShopSchema> shop = Team().FindShopByShopType(shopType);
        const int32_t id = ShopData::MakeProductId(groupIdx, 0, 0);
        const Ptr<GameResourceData> product = shop && groupIdx >= 0 ? shop->GetProductByProductId(id) : nullptr;
        // Passes over a group that the tables don't know or that the team's shop doesn't hold at
        // present.
        if (!data || !product) return;
        const auto source = std::make_shared<Product>();
        source->type = Product::ProductType::ShopRewardGroup;
        source->shopRewardGroupData = data->FindGroupDataByProductId(id);
        // A borrowed group keeps the shop it came from. Stock, price and purchase all go by this
        // number, so the page's own must not be put here.
        source->shopType = shopType;
        source->product = product;
        sources.push_back(source);
    };
    if (const ShopData* data = ItemRows().FindShopData(_curShopType))
        for (size_t i = 0; i < data->groups.size(); ++i) add(_curShopType, int32_t(i));
    for (const auto* row : ItemRows().FindSpecialShopExtendProductDatas(_curShopType))
        if (const ShopData* data = ItemRows().FindShopData(row->orgShopType))
            add(row->orgShopType, data->FindShopRewardGroupIdx(row->orgGroupKey.View()));
}

void UISpecialShopPopup::AddPackages(List<Source>& sources) const {
    using Kind = SpecialShopPackageProductType;
    // Which cash products and packages belong to which page. The type is read for negative pages
    // only, so the last two rows leave it blank.
    const struct {
        int32_t page;
        CashShopProductType type;
        Kind packages;
    } pages[] = {
        {Crystal, CashShopProductType::Crystal, Kind::Crystal},
        {Costume, CashShopProductType::CostumeCoin, Kind::CostumeCoin},
        {Repurchase, CashShopProductType::Repurchase, Kind::Repurchase},
        {int32_t(ShopType::Energy), {}, Kind::Energy},
        {int32_t(ShopType::Gold), {}, Kind::Gold},
    };
    for (const auto& page : pages) {
        if (page.page != _curShopType) continue;
        // A page without a shop lists every cash product of its type before its packages; one with
        // a shop adds just the packages.
        if (page.page < 0)
            for (const auto* data : ItemRows().FindAllCashShopProductDataByType(page.type)) {
                const auto source = std::make_shared<Product>();
                source->cashShopProductData = data;
                sources.push_back(source);
            }
        AddPackagesOf(page.packages, sources);
    }
}

/// What runs now, as a strip beside the tabs.
void UISpecialShopPopup::RefreshBanner() {
    const int64_t now = Now();
    // The first running event decides, and the planned banner is asked about only when none runs.
    // In both cases the end is no longer part of the period. An empty path turns the strip off.
    const auto path = [now]() -> String {
        for (const auto& event : Session::Instance().TeamCache()->ShopEvents())
            if (event && event->startDate <= now && now < event->endDate) return event->bannerUrl;
        const PlanSchema* plan = ItemRows().cashShopBannerPlan.get();
        if (!plan) return Empty;
        const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, now);
        return range.start <= now && now < range.end ? ItemRows().cashShopBannerUrl : String(Empty);
    }();
    UINetPicture::Show(texEventBanner, path);
    Switch(switcherCashShopEventBanner, !path.empty());
}

/// Set anew after each renewal: elements are used again for other goods. Each time is told at once, too: whoever buys oil after a battle
/// sees this above its report, where time events rest.
void UISpecialShopPopup::SetTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Timers of the last drawing would write to elements that may hold other goods by now.
    times.Clear();
    // Seconds until cash products next change: a change at 1000 seen at 940 gives 60. The renewal
    // calls SetTimes again, which sets the timer after that, so this one may stop.
    const int64_t next = CashShopProductSchemaUtil::GetNextChange(Now()) - Now();
    times.SetTimeout("NextSale", TimeEventPriority::Low, next).SetOnTime([this](int64_t) {
        RenewShopRewardGroup();
        return TimeEventOnTimeResult::StopRunning;
    });
    // A page without a shop needs only the timer above, for it has neither timed heaps nor a
    // reset.
    if (_curShopType < 0 || !listShopProduct) return;
    for (UISpecialShopProductListElem* elem : listShopProduct->ContElems()) {
        const ShopRewardGroupData* group = elem && elem->Source() ? elem->Source()->shopRewardGroupData : nullptr;
        // Also skips an end of 0, which lies in the past. Whatever remains has a positive time
        // left.
        if (!group || group->startTime == 0 || group->endTime <= Now()) continue;
        // Keeps a Ref and tests it, since the element may be gone by the time the timer speaks.
        const auto tell = [kept = Ref(elem)](int64_t left) {
            if (kept) kept->SetRemainedBuyableTimeLabel(TimeFormatter::GetRemainTimeString(left));
        };
        const int64_t left = group->endTime - Now();
        tell(left);
        times.SetTimeout(Format("ShopRewardGroupBuyableTime_{0}", group->groupKey), TimeEventPriority::High, left)
            .SetOnUpdate(tell)
            .SetOnTime([this](int64_t) {
            RenewShopRewardGroup();
            return TimeEventOnTimeResult::StopRunning;
        });
    }
    const ShopData* data = ItemRows().FindShopData(_curShopType);
    const Ptr<PlanSchema> plan = data && data->resetData ? data->resetData->refreshPlan : nullptr;
    if (!plan) return;
    const auto tell = [this](int64_t left) {
        // Goes through the elements at each update instead of remembering some, so the time lands
        // on whichever goods have run out by then.
        for (UISpecialShopProductListElem* elem : listShopProduct->ContElems())
            if (elem && elem->Source() && elem->Source()->product && elem->Source()->product->stock < 1)
                elem->SetRemainedNextResetTimeLabel(TimeFormatter::GetRemainTimeString(left));
    };
    tell(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), Now()).start - Now());
    times.SetPlanStartTime("ShopRewardGroupNextReset", TimeEventPriority::VeryHigh, plan).SetOnUpdate(tell).SetOnTime([this](int64_t) {
        // A reset brings new stock, which only the server can tell. Hence the full Refresh here,
        // where the timers above just draw again.
        Refresh();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UISpecialShopPopup::OnProductSelected(UISpecialShopProductListElem& elem) {
    const Source source = elem.Source();
    // Both ways to buy end here. A purchase that was broken off changes nothing.
    const OwnedCallback<bool> bought{this, [this](bool isBought) {
        if (!isBought) return;
        const ByItself happens;
        RenewShopRewardGroup();
        UISoundTable::PlaySound(UISoundType::Gold);
        // The first call fetches the shared event, the second raises it. Listeners are told after
        // the list has been renewed.
        OnBuyProduct()();
    }};
    if (source->type == Product::ProductType::CashShopProduct)  // its own page says what is in it, and sells it
        return UICashShopProductPopup::Show(source->cashShopProductData->productId,
                                            [bought](UIPopupResult result) { bought(result == UIPopupResult::Yes); });
    BuyShopProductSequence::Run(Team().FindShopByShopType(source->shopType), source->product, bought);
}

// ---- adverts ----

bool UIAdmobShopPopup::HasOffers(GameResourceType type) {
    if (!claim) return false;
    return std::ranges::any_of(ItemRows().specialShopPackageProductDatas, [type](const auto& package) {
        const CashShopProductData* data = package ? ItemRows().FindCashShopProductData(package->cashShopProductId.View()) : nullptr;
        const bool isMeant = type == GameResourceType::None || (package && package->resourceType == int32_t(type));
        return isMeant && data && data->type == CashShopProductType::Ad &&
               CashShopProductSchemaUtil::GetSaleState(data->productId.View(), Team(), Now()) == CashShopSaleState::Ok;
    });
}

void UIAdmobShopPopup::Show(UIPopupCallback callback) {
    if (Team().isCashShopBlocked) return UIAlert::Refuse("code.uispecialshoppopup.1");
    AskServer<GameRequest::GetShopEvents>({}, [callback](const auto& answer) {
        Session::Instance().TeamCache()->SetShopEvents(answer.shopEvents);
        if (auto* popup = UIPopupBase::Show<UIAdmobShopPopup>("Ui/Popup/CashShop/AdmobShopPopup", callback)) popup->Init();
    });
}
// Serves for the first filling and again after each advert, so it must stay fit to be called more
// than once.
void UIAdmobShopPopup::Init() {
    if (!listShopProduct) return;
    Arrange(*listShopProduct);
    List<Ptr<Product>> sources = Empty;
    AddPackagesOf(SpecialShopPackageProductType::Admob, sources);
    listShopProduct->SetSourceList(sources).Renew();
}

void UIAdmobShopPopup::OnProductSelected(UISpecialShopProductListElem& elem) {
    const CashShopProductData* product = elem.Source()->cashShopProductData;
    // Doesn't look at the outcome: the list is filled anew even when the advert was not watched to
    // its end.
    const OwnedCallback<bool> claimed{this, [this](bool) {
        const ByItself happens;
        Init();
    }};
    UIMessagePopup::Show(Empty, Localizer::LT("code.uispecialshoppopup.2"), Empty, UIMessagePopup::OwnNo,
                         [product, claimed](UIPopupResult result) {
        if (result != UIPopupResult::Yes) return;
        SDK::GoogleAdMob::Instance().ShowRewardedAd(product->admobAdUnit ? product->admobAdUnit->aos : String(Empty),
                                                    [product, claimed](bool isWatched) {
            // The reward is claimed only after the advert reports that it was watched. The hook is
            // tested again, as it could be empty.
            if (isWatched && claim) claim(product->productId, claimed);
            else claimed(false);
        });
    });
}

/// Menus lead here while there is something.
const Fills advertsWay([] {
    // Decided on each arrival in the main views. Without offers the way is cleared, so one from an
    // earlier arrival doesn't linger; in between it stays as it was set.
    EnterMainViewsUtil::onEntered().Add([](const EnterMainViewsUtil::Arrival&) {
        if (UIAdmobShopPopup::HasOffers()) Ways::adverts = [] { UIAdmobShopPopup::Show(nullptr); };
        else Ways::adverts = nullptr;
    });
});

}  // namespace game
