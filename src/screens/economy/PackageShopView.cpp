/*
 * Shows the packages sold for money, page by page, with one of them large in the info panel. A tab
 * sets the page, on the heroes' page a second tab sets the role, and both end in Invalidate, which
 * filters the products, settles which one is chosen and passes it to ShowChosen. Purchases,
 * account changes and a timer for the next change of sale lead back to Invalidate too. The view's
 * parameter carries the wanted type, product and role in, and on leaving takes the last choice
 * back out.
 */
#include "screens/economy/PackageShopView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "screens/economy/BuyCashShopProductSequence.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(PackageShopView, tabType, tabActorRoleType, cashShopProductList, infoChosen, switcherIsListEmpty, switcherHasRoles,
        switcherHasThanks, labelShopEvent)
METHODS(PackageShopView, OnChangeType, OnChangeActorRoleType, OnCashShopProductListElemSelected, Buy, OnSpecialShop, OnThanks)

static const Screen<PackageShopView> screen({.title = "code.uitopbar.36", .hasPurses = false});

namespace {

using enum CashShopProductType;
using Util = CashShopProductSchemaUtil;

/// What hangs together. Heaps of Amber and Thimbles are sold behind their purses.
const struct Page {
    // The name is also the source of the tab that opens the page, so the two must be spelled
    // alike.
    const char* name;
    std::initializer_list<CashShopProductType> types;
} pages[] = {
    {"Special", {Special, Starter, Promotion, Smith, Material, Equip, Rune, Enchant, Refine, Craft, ActorCard, Repurchase}},
    {"Daily", {Daily, Grow01, Grow02}},
    {"ActorGrow", {ActorGrow, AwkActor}},
    {"SeasonPass", {SeasonPass, Event01, Event02, Event03}},
};

const Page& PageOf(std::string_view name) {
    const auto* page = std::ranges::find_if(pages, [&](const Page& one) { return name == one.name; });
    // An unknown name falls back to the first page, and so does a type that no page lists, such as
    // Crystal.
    return page == std::end(pages) ? pages[0] : *page;
}
const Page& PageOf(CashShopProductType type) {
    const auto* page = std::ranges::find_if(pages, [&](const Page& one) { return std::ranges::find(one.types, type) != one.types.end(); });
    return page == std::end(pages) ? pages[0] : *page;
}
List<const CashShopProductData*> ProductsOf(const Page& page) {
    List<const CashShopProductData*> products = Empty;
    for (const CashShopProductType type : page.types) {
        if (type == Repurchase && !Team().isCashShopBlocked) continue;  // there is nothing in it: it pays what was taken back
        for (const auto* product : ItemRows().FindAllCashShopProductDataByType(type)) products.push_back(product);
    }
    return products;
}
bool CanBuy(const CashShopProductData& product) {
    return Util::GetSaleState(product.productId.View(), Team(), Now()) == CashShopSaleState::Ok;
}

/// For which hero a package is: whose cards come first in it.
int32_t RaceOf(const CashShopProductData& product) {
    // The first reward with a condition decides. Failing that, the first hero card does, and 0
    // means that the package is for no hero in particular.
    for (const auto& sub : product.subRewards)
        if (sub->condData) return sub->condData->race;
    for (const auto& reward : product.rewardGens)
        if (reward->item && ItemTypeUtil::IsActorCard(reward->item->itemType))
            return ItemTypeUtil::ActorCardTypeToRaceType(reward->item->itemType);
    return 0;
}

/// What customers get these days for all that they have bought; null: nothing.
Ptr<UIUnifiedEventInfoSource> Thanks() {
    for (const auto& event : UnifiedEventKind::Running(Now()))
        if (event->eventType == UIUnifiedEventInfoSource::EventType::CashShopAccumEvent) return event;
    return nullptr;
}

bool HasFirstBuyBonus(const CashShopProductData& product) {
    const auto own = FindRecord(Team().cashShopProducts, &CashShopProductSchema::productId, product.productId);
    // The type is tested first, so this is false for everything but Crystal. A product never
    // bought is asked about with a last time of 0.
    return product.type == Crystal && Util::HasFirstBuyBonus(product.productId.View(), Now(), own ? own->lastFirstBuyTime : 0);
}

/// What comes on top of purchases just now.
String ShopEvent() {
    const auto& products = ItemRows().cashShopProductDatas;
    // The first purchase bonus outranks the other one: while any product still has it, the mileage
    // time is not even looked for.
    if (std::ranges::any_of(products, [](const auto& product) { return HasFirstBuyBonus(*product); }))
        return Localizer::LT("ui.packages.moreamber");
    int64_t left = 0;
    // The longest time left wins: with 0, 300 and 120 the text speaks of 300. If all are 0, the
    // label stays empty.
    for (const auto& product : products) left = std::max(left, Util::GetMileageBonusTime(product->productId.View(), Now()));
    return left > 0 ? Localizer::LTFormat("code.uicashshopproductpopup.3", TimeFormatter::GetSpecifiedTimeString(left, 1)) : String(Empty);
}

const Fills marks([] {
    // Ways gets a function and not a finished result, so the marks are worked out anew whenever it
    // is called.
    Ways::shopMarks = [] {
        Ways::ShopMarks marks;
        for (const auto& product : ItemRows().cashShopProductDatas) {
            if (HasFirstBuyBonus(*product)) marks.firstBuyBonus = true;
            if (Util::HasMileageBonus(product->productId.View(), Now())) marks.mileageBonus = true;
        }
        return marks;
    };
});

}  // namespace

void PackageShopView::OnStartup() {
    // The page has to be empty before the first tab is set, because OnChangeType begins with
    // RememberSeen, which would otherwise mark a page as seen that nobody has looked at.
    page = role = Empty;
    chosen = nullptr;
    const String first = PageOf(Param()->startupType).name;
    SetBadges();
    if (cashShopProductList)
        cashShopProductList->customSorter = [](List<const CashShopProductData*>& products) {
            // What can be bought comes before what cannot. Two products of the same standing
            // compare as equal, which keeps this a valid order for sorting.
            engine::Sort(products, [](const auto* a, const auto* b) { return CanBuy(*a) && !CanBuy(*b); });
        };
    if (tabType) tabType->Init(first);
    else OnChangeType(first);
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {  // packages are sold at the purse, too
        // While this object lives, Invalidate knows that the player did not ask for the change,
        // and leaves the list where it was scrolled to.
        const ByItself happens;
        if (parts & uint32_t(AccountPart::Records)) Invalidate();
    });
}
void PackageShopView::OnCleanup() {
    // The listener holds a bare pointer to this view, so it must go before the view does.
    AccountChanges::Instance().Told.RemoveAllOf(this);
    RememberSeen();
    if (!chosen) return;
    Param()->startupType = chosen->type;  // whoever comes back finds it hanging there
    Param()->startupProductId = chosen->productId;
    Param()->startupRole = role;
}

/// Each tab tells of what hangs behind it.
void PackageShopView::SetBadges() const {
    for (const Page& one : pages) {
        const auto* tab = tabType ? tabType->GetTabConfigBySource(one.name) : nullptr;
        // A tab without an object or a badge is skipped, and the other tabs still get theirs.
        auto* badge = tab && tab->gameObject ? tab->gameObject->GetInChildren<UICashShopProductContextNotifier>(true) : nullptr;
        if (!badge) continue;
        const auto context = std::make_shared<CashShopProductContext>();
        context->productTypes = one.types;
        badge->SetContext(context);
    }
}

/// Their badges stay dark until the next period.
void PackageShopView::RememberSeen() const {
    if (page.empty()) return;
    // This goes over all products of the page, including those that the role or the sale time kept
    // out of the list.
    for (const auto* product : ProductsOf(PageOf(page.View())))
        Session::Instance().TeamSaveData()->SetLatestCashShopProductTimestamp(product->productId, Now());
    // Comes after the times are stored, so that a new count already finds them.
    NotifierManager::Instance().Invalidate({NotifierType::CashShopProduct});
}

void PackageShopView::OnChangeType(const String& tab) {
    // Must run while page still names the old tab, for it is the page being left that has been
    // seen.
    RememberSeen();
    page = tab;
    // The wanted role is used up by the first page opened; later ones start from "All".
    role = std::exchange(Param()->startupRole, "All");
    chosen = nullptr;
    const bool hasRoles = page == "ActorGrow";
    Switch(switcherHasRoles, hasRoles);
    Switch(switcherHasThanks, !hasRoles && Thanks());  // they share a place
    // The role tab reports back through OnChangeActorRoleType, which fills the list, so Invalidate
    // is called here only when there is no such tab to set.
    if (hasRoles && tabActorRoleType) tabActorRoleType->Init(role);
    else Invalidate();
}
void PackageShopView::OnChangeActorRoleType(const String& tab) {
    role = tab;
    Invalidate();
}

bool PackageShopView::IsForRole(const CashShopProductData& product) const {
    if (page != "ActorGrow" || role == "All") return true;
    const RaceData* hero = RowOf::Race(RaceOf(product));
    int32_t wanted = 0;
    EnumNames(static_cast<const ActorRoleType*>(nullptr))->Parse(role.View(), wanted);
    // Under a certain role, a package whose hero cannot be found is left out; it shows under
    // "All".
    return hero && int32_t(hero->roleType) == wanted;
}

void PackageShopView::Invalidate() {
    List<const CashShopProductData*> shown = Empty;
    for (const auto* product : ProductsOf(PageOf(page.View()))) {
        const std::string_view id = product->productId.View();
        if (!Util::IsProductPreparing(id, Now()) && !Util::IsProductExpired(id, Now()) && IsForRole(*product)) shown.push_back(product);
    }
    // Must come before chosen is used below, so that the panel does not keep a package that is no
    // longer listed.
    if (!shown.Contains(chosen)) chosen = nullptr;  // its festival is over
    WaitForNextSale();
    Write(labelShopEvent, ShopEvent());
    Switch(switcherIsListEmpty, shown.empty());
    if (!cashShopProductList) return;
    cashShopProductList->SetSourceList(shown).Renew();
    // Leaves before the first source is read, which an empty list does not have. The wanted
    // product is not used up yet and can still be found by a later call.
    if (shown.empty()) return ShowChosen(nullptr);
    // A wanted product counts once and goes before the one chosen so far. If it is not among those
    // shown, the choice stays, or else falls to the first of the sorted list.
    const String wanted = std::exchange(Param()->startupProductId, Empty);
    const CashShopProductData* first = chosen ? chosen : cashShopProductList->FilteredSources()[0];
    for (const auto* product : shown)
        if (product->productId == wanted) first = product;
    cashShopProductList->Select([first](UICashShopProductListElem& elem) { return elem.Source() == first; });
    if (!ByItself::Happens()) cashShopProductList->Focus([first](UICashShopProductListElem& elem) { return elem.Source() == first; });
    ShowChosen(first);
}

/// Festivals change while one looks.
void PackageShopView::WaitForNextSale() {
    // The timer takes a span, not a moment: with now at 1000 and the next change at 1600 it waits
    // 600. Invalidate sets it anew each time, so the timer itself may stop after one run.
    const int64_t next = Util::GetNextChange(Now()) - Now();
    TimeEventSystem::Attach(Object()).SetTimeout("NextSale", TimeEventPriority::Low, next).SetOnTime([this](int64_t) {
        if (IsStarted()) Invalidate();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void PackageShopView::ShowChosen(const CashShopProductData* product) {
    chosen = product;
    if (infoChosen) infoChosen->Object().SetActive(product != nullptr);
    if (product && infoChosen) infoChosen->SetSource(product);
}
void PackageShopView::OnCashShopProductListElemSelected(UICashShopProductListElem& elem) {
    // Selecting what is already shown does nothing, so the panel is not filled a second time.
    if (elem.Source() && elem.Source() != chosen) ShowChosen(elem.Source());
}

void PackageShopView::Buy() {
    if (!chosen || !UICashShopProductPopup::IsShopOpen(chosen->type)) return;
    BuyCashShopProductSequence::Run(chosen->productId, {this, [this](bool isBought) {
        if (!isBought) return;
        // Sound and refresh belong to a finished purchase; a broken-off one leaves the view
        // untouched.
        UISoundTable::PlaySound(UISoundType::Gold);
        const ByItself happens;  // the next one hangs where it was
        Invalidate();
    }});
}

void PackageShopView::OnThanks() {
    // Looked up again at the press, since the event may have ended after the button was shown.
    if (const auto event = Thanks()) Ways::unifiedEvent(int32_t(event->eventType), event->subType);
}

void PackageShopView::OnSpecialShop() {
    // The view may be closed before the other shop calls back, so it is held by a Ref and tested
    // first.
    Ways::specialShop("Crystal", [view = Ref<PackageShopView>(this)] {
        if (view && view->IsStarted()) view->Invalidate();
    });
}

}  // namespace game
