/*
 * Runs a visit to the shops: chooses a row of tabs by the startup mode, locks and arranges them,
 * and keeps the counter in front of the player up to date. Entering a counter, a change in the
 * account and most timers lead to Refresh, which shows what the team holds or first asks the
 * server for new goods. The answer goes into the team and is shown from there. One flag lets a
 * single request be under way at a time. Timers are cleared when a request starts and set again
 * when it ends, because their times come from the shops it may have replaced.
 */
#include "screens/economy/ShopView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/economy/ShopUtil.h"
#include "screens/progress/UIUnlockInfo.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_IN(ShopView, UnlockConfig, unlockId, unlockInfo)
MEMBERS(ShopView, shopTypes, tabMenuShop, tabMenuGotcha, unlockConfigs, switcherEventShopOpened, wayToDraws, wayToShops)
METHODS(ShopView, OnChangeTab, OnClickModel, ShowLockedTab)
MEMBERS(ShopViewContext, listProduct, labelRemainedRefreshTime, labelEndTime, labelRemainedOpenCnt, labelRemainedBuyCnt, switcherIsOpen,
        switcherCanOpen)
MAY_LACK(ShopViewContext, listProduct, labelRemainedRefreshTime, labelEndTime, labelRemainedOpenCnt, switcherIsOpen)

namespace {

ScreenTitle Title(const ScreenState& state) {
    // The view may be opened without a parameter, and then it has the common title.
    const auto* param = state.Param<ShopViewParam>();
    return param && param->startupMode == "GuildPub" ? "code.uitopbar.37" : "code.uitopbar.4";
}
const Screen<ShopView> screen({.title = Title, .music = SoundCategory::ShopView, .hasPurses = false});

bool IsRandom(const ShopData& data) {
    return data.openData && data.openData->cond && data.openData->cond->condType == int32_t(ShopOpenCondType::Random);
}
/// What a counter waits for. They go by the names of their shops; the others are Orrela's.
int32_t UnlockOf(const String& mode) {
    int32_t shopType = 0;
    // A mode that isn't the name of a shop type falls to the unlock of the draws.
    return EnumNames(static_cast<const ShopType*>(nullptr))->Parse(mode, shopType) ? ShopUtil::GetUnlockId(shopType)
                                                                                   : int32_t(UnlockId::GotchaShop);
}
bool IsAmong(const String& mode, std::initializer_list<const char*> modes) {
    return std::ranges::any_of(modes, [&mode](const char* one) { return mode == one; });
}

/// Barro comes and goes. Somebody is always at the others.
bool IsAway(const String& mode) {
    const auto barro = Team().FindShopByShopType(int32_t(ShopType::Wanderer));
    return mode == "Wanderer" && !ShopSchemaUtil::IsShopOpened(barro.get(), Now());
}
/// Somebody who has none of what a counter takes has nothing to do there yet.
bool HasMoneyFor(const String& mode) {
    int32_t shopType = 0;
    const ShopData* shop = EnumNames(static_cast<const ShopType*>(nullptr))->Parse(mode, shopType) ? RowOf::Shop(shopType) : nullptr;
    // A counter that is no shop has no prices to compare, so it isn't put back for an empty purse.
    if (!shop) return true;
    const TeamSchema& team = Team();
    // Tells a shop where everything is free from one whose prices the player can't begin to pay:
    // the first counts as affordable, the second doesn't.
    bool asksForAny = false;
    for (const auto& group : shop->groups)  // each festival has its own
        for (const auto& table : group->productCandidateTables)
            for (const auto& product : table->products)
                if (const Ptr<GameResourceData>& price = product->price) {
                    asksForAny = true;
                    // Any amount will do, not the full price: with a price of 300, a purse holding
                    // 1 is enough. Prices in items are counted in the bag, the others as points.
                    if (price->item ? team.CountItemByItemType(price->item->type) > 0
                                    : team.GetGameResourcePoint(GameResourceType(price->type)) > 0)
                        return true;
                }
    return !asksForAny;
}
/// Counters for purses that are still empty stand behind the others, and those that are shut behind them.
void Arrange(const UITabString& row, const List<Ptr<ViewContextConfig>>& counters) {
    std::vector<std::pair<int, GameObject*>> tabs;
    // The rank is 2 for a locked tab, 1 for one whose purses are empty and 0 for the rest. Tabs
    // that have no object in the row are left out.
    for (const auto& counter : counters)
        if (const auto* tab = row.GetTabConfigBySource(counter->name); tab && tab->gameObject)
            tabs.emplace_back(tab->isLocked ? 2 : HasMoneyFor(counter->name) ? 0 : 1, tab->gameObject.Get());
    // The position is the middle of a tab: at 250 with a width of 100 its left edge is 200. Tabs
    // of different widths can therefore be set side by side by their edges.
    const auto leftOf = [](const GameObject& tab) { return tab.LocalPosition().x - float(tab.widget->Width()) / 2; };
    // First by place, so that the first two tell where the row begins and how wide the gap is.
    std::ranges::sort(tabs, {}, [&](const auto& tab) { return leftOf(*tab.second); });
    if (tabs.size() < 2) return;
    float x = leftOf(*tabs[0].second);
    // With the first tab from 0 to 100 and the second beginning at 110, the gap is 10; it is then
    // used between all tabs.
    const float gap = leftOf(*tabs[1].second) - x - float(tabs[0].second->widget->Width());
    // Has to be a stable sort: tabs of the same rank keep the order from left to right that they
    // had.
    std::ranges::stable_sort(tabs, {}, [](const auto& tab) { return tab.first; });
    for (const auto& [rank, tab] : tabs) {
        // Sets the tabs anew from the old left edge. With widths 100 and 80 and a gap of 10, the
        // edges are 0 and 110, and the middles 50 and 150.
        const auto width = float(tab->widget->Width());
        tab->SetLocalPosition({x + width / 2, tab->LocalPosition().y, tab->LocalPosition().z});
        x += width + gap;
    }
}

}  // namespace

Ptr<ShopSchema> ShopView::FindShopByShopType(int32_t shopType) { return Team().FindShopByShopType(shopType); }
// May be null, so callers test it before they use it.
ShopViewContext* ShopView::CurContext() const { return GetCurrentViewContext<ShopViewContext>(); }

// ---- the visit ----

void ShopView::ResetPrivateVariables() {
    _tabMenu = nullptr;
    // -1 means that no counter has been entered yet; KeepLatestSeen writes nothing for it.
    _prevShopType = _curShopType = -1;
    _canRequestRefreshShop = true;
}

void ShopView::OnStartup() {
    String mode = Param()->startupMode;
    _tabMenu = mode == "GuildPub"                                                                     ? nullptr  // it stands alone
               : IsAmong(mode, {"SpecialGotcha", "PetGotcha", "HonorGotcha", "Glory", "MonthlyShop"}) ? tabMenuGotcha
                                                                                                      : tabMenuShop;
    // The row that isn't used is hidden, and without a tab menu both are.
    for (const auto& group : {tabMenuShop, tabMenuGotcha})
        if (group) group->Object().SetActive(group == _tabMenu);
    Show(wayToDraws, _tabMenu && _tabMenu == tabMenuShop);
    Show(wayToShops, _tabMenu && _tabMenu == tabMenuGotcha && UnlockDescTool::IsUnlocked(int32_t(UnlockId::WandererShop)));
    if (const ShopData* event = RowOf::Shop(int32_t(ShopType::Event)); event && switcherEventShopOpened) {
        // The event's sign is lit from the start of its plan up to its end, which itself no longer
        // counts.
        const PlanSchema* plan = event->resetData ? event->resetData->refreshPlan.get() : nullptr;
        switcherEventShopOpened->Switch(plan && plan->startDate <= Now() && Now() < plan->endDate);
    }
    // Has to come before the tabs are locked, so that LockTabs is asked for a counter with
    // somebody at it.
    if (IsAway(mode)) mode = "Honor";
    if (_tabMenu) {
        // The order matters: LockTabs sets the locks that Arrange ranks by, and gives the tab that
        // Init opens.
        const String first = LockTabs(mode);
        Arrange(*_tabMenu, contextConfigs);
        _tabMenu->Init(first);
    }
    for (const auto& config : unlockConfigs)
        if (config && config->unlockInfo) {
            const auto source = std::make_shared<UIUnlockInfoSource>();
            source->id = config->unlockId;
            config->unlockInfo->SetSource(source);
        }
    SetTimeEventSystem();
    // Hears of changes until OnCleanup takes it out again; without that, a change would call into
    // a view that has been left.
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) { LookForArrival(); });
}

/// Barro's cart may come while somebody waits at its place, and others of the house buy at its pub.
void ShopView::LookForArrival() {
    const Ptr<ShopSchema> shop = FindShopByShopType(_curShopType);
    // Others of the house can change its shop without a new opening. The team then holds another
    // shop object than the one shown, and that is the sign here.
    const bool hasSharedNews = ShopSchemaUtil::IsGuildShop(_curShopType) && shop != _shown;
    // While a request is under way its answer will draw the counter anyway. Otherwise there must
    // be news: another opening time, or another object for a shop of the house.
    if (!shop || !_canRequestRefreshShop || (shop->lastOpenTime == _shownOpening && !hasSharedNews)) return;
    Session::Instance().TeamSaveData()->SetShopEntried(_curShopType, shop->lastOpenTime);  // seen: no badge calls for it later
    // The closing time follows from the opening, so the timers of the earlier opening must go.
    SetTimeEventSystem();
    Refresh();
}

/// Gives the counter to begin with: another when the wanted one is still closed, one with somebody at it if there is any.
String ShopView::LockTabs(const String& wanted) {
    String first;
    for (const auto& config : contextConfigs)
        if (auto* tab = _tabMenu->GetTabConfigBySource(config->name)) {
            tab->isLocked = !UnlockDescTool::IsUnlocked(UnlockOf(config->name));
            // The first open tab is taken, then replaced while the one taken is away, and the
            // wanted one goes before all. If the tabs are an absent Wanderer, Honor and Raid, a
            // locked wish ends at Honor, and the wish for Raid at Raid. With all tabs locked the
            // name stays empty.
            if (!tab->isLocked && (first.empty() || IsAway(first) || config->name == wanted)) first = config->name;
        }
    return first;
}
void ShopView::ShowLockedTab(const String& tab) { UIAlert::Show(UnlockDescTool::BuildLockNotice(UnlockOf(tab))); }

void ShopView::OnCleanup() {
    // Remembers the tab in the parameter, so a startup with the same parameter begins at the
    // counter that was left.
    if (_tabMenu) Param()->startupMode = _tabMenu->Source();
    AccountChanges::Instance().Told.RemoveAllOf(this);
    TimeEventSystem::Attach(Object()).Clear();
    // At this point the previous type is the counter still in front of the player, so this one
    // gets its time too.
    KeepLatestSeen();
    ViewBackgroundManager::Leave();
}

void ShopView::OnContextEntered(ViewContext&) {
    const ShopViewContext* context = CurContext();
    if (!context) return;
    // Set before KeepLatestSeen, which stamps the previous type and then takes over this one.
    // Going from Honor to Raid stamps Honor and remembers Raid, which is stamped on the next
    // change or on leaving.
    _curShopType = context->ShopType();
    KeepLatestSeen();
    // Notes the opening that the player has now seen, if the team has the shop already.
    if (const Ptr<ShopSchema> shop = FindShopByShopType(_curShopType))
        Session::Instance().TeamSaveData()->SetShopEntried(_curShopType, shop->lastOpenTime);
    Refresh();
}

/// Until when the player has seen the counter that he leaves: its badge counts from there.
void ShopView::KeepLatestSeen() {
    TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (_prevShopType != -1 && seen) {
        seen->SetLatestShopTimestamp(_prevShopType, Now());
        // For costumes the number of groups is kept as well, so that later ones can be told from
        // those he has seen.
        if (const ShopData* data = RowOf::Shop(_prevShopType); data && _prevShopType == int32_t(ShopType::Costume))
            seen->SetCheckedCostumeCount(int32_t(data->groups.size()));
    }
    _prevShopType = _curShopType;
}

// Without tabs the startup mode itself names the counter.
String ShopView::GetTargetViewContextName() const { return _tabMenu ? _tabMenu->Source() : Param()->startupMode; }

void ShopView::OnChangeTab(const String& tab) {
    if (_tabMenu && _tabMenu->Source() != tab) _tabMenu->SetSourceOnly(tab);
}
void ShopView::OnClickModel() {
    if (ShopViewContext* context = CurContext())
        context->ForcePlayModelAction(context->ShopType() == int32_t(ShopType::Mileage) ? "action1" : "action2");
}

// ---- the goods ----

/// They are of an earlier period, or the player hasn't been here yet and may.
bool ShopView::MustAsk(const ShopData& data, const ShopSchema* shop) const {
    // With a shop, the plan decides: if the period began at 1000, goods from 900 are old and those
    // from 1000 are not. A shop without such a plan isn't asked for again here.
    if (shop) return data.CanRefreshByPlan() && shop->lastRefreshTime < PlanSchemaUtil::GetPeriodStart(data.resetData->refreshPlan, Now());
    // No shop and no conditions: the first visit may fetch it. With conditions, one completed
    // quest is enough.
    if (data.forceOpenConds.empty()) return true;
    return std::ranges::any_of(data.forceOpenConds, [](const auto& cond) {
        return cond->forceOpenCondType == int32_t(ShopForceOpenCondType::CompleteQuest) &&
               ShopOpenManager::IsQuestCompleted(cond->questName);
    });
}

void ShopView::Refresh(bool mayAsk) {
    const ShopData* data = RowOf::Shop(_curShopType);
    const Ptr<ShopSchema> shop = FindShopByShopType(_curShopType);
    // Noted before a request may go out, so LookForArrival compares with what the team held at
    // this moment.
    _shown = shop;
    _shownOpening = shop ? shop->lastOpenTime : 0;
    // An answer that leaves them old isn't asked for again until the next visit.
    if (data && mayAsk && MustAsk(*data, shop.get())) return RequestRefreshShop(_curShopType);
    ShowCurrent(data, shop.get());
}

void ShopView::ShowCurrent(const ShopData* data, const ShopSchema* shop) {
    if (ShopViewContext* context = CurContext()) {
        context->Refresh();
        // Both limits are 0 where the row has none. With 3 openings allowed and 1 used, the label
        // gets 2 and 3; a shop that the team doesn't have yet counts as unused.
        const int32_t opens = data && data->openData ? data->openData->openCnt : 0, buys = data ? data->maxTotalBuyCnt : 0;
        context->SetLabelRemainedOpenCnt(Localizer::LTFormat("code.shopview.1", opens - (shop ? shop->CalcOpenCnt(Now()) : 0), opens));
        context->SetLabelRemainedBuyCnt(Localizer::LTFormat("code.shopview.2", buys - (shop ? shop->CalcTotalBuyCnt(Now()) : 0), buys));
        context->SetLabelRemainedTime(ShopDescTool::BuildRemaindTime(_curShopType, Now()));
    }
}

void ShopView::RequestRefreshShop(int32_t shopType) {
    // Taken and cleared in one step: a second call during a request does nothing, and the answer
    // sets it free again, whether it went well or not.
    if (!std::exchange(_canRequestRefreshShop, false)) return;
    // Otherwise a timer could fire on the old times while the answer is awaited.
    TimeEventSystem::Attach(Object()).Clear();
    const auto show = [view = Ref<ShopView>(this), shopType](bool isOk) {
        // The answer may come when the view has gone or been closed; then the shop is in the team,
        // but nothing is drawn.
        if (!view || !view->IsStarted()) return;
        // Freed before the Refresh below, which may need to ask for the goods of another counter.
        view->_canRequestRefreshShop = true;
        view->SetTimeEventSystem();
        if (shopType != view->_curShopType) return view->Refresh();  // the player has gone on to another counter meanwhile
        // Draws without asking again. Should the server's goods still look old, another request
        // here would go round in a circle.
        if (isOk) return view->Refresh(false);
        UIAlert::Refuse("code.shopview.3");
        if (ShopViewContext* context = view->CurContext()) context->ShowNothing();
    };
    AskServer<GameRequest::RefreshShop>({Team().guildId, shopType}, [show](const auto& answer) {
        Team().SetShop(answer.newShop);
        show(true);
    }, [show] { show(false); });
}

// ---- the times ----

void ShopView::SetTimeEventSystem() {
    // Cleared first, because this is also called when a shop has got new times in the middle of a
    // visit.
    TimeEventSystem::Attach(Object()).Clear();
    // Times are set for all counters of the view, not just the current one. Each handler therefore
    // tests which counter is in front.
    for (const int32_t type : shopTypes) {
        const Ptr<ShopSchema> shop = FindShopByShopType(type);
        const ShopData* data = RowOf::Shop(type);
        if (shop && data) SetTimes(*data, *shop);
    }
}

void ShopView::SetTimes(const ShopData& data, const ShopSchema& shop) {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    const int32_t type = data.shopType;
    const auto count = [this, type](int64_t) {
        if (ShopViewContext* context = CurContext(); context && _curShopType == type)
            context->SetLabelRemainedTime(ShopDescTool::BuildRemaindTime(type, Now()));
    };
    // Stops after asking, for the request clears the timers and its answer sets them again. For
    // another counter it keeps running.
    const auto renew = [this, type](int64_t) {
        if (_curShopType != type) return TimeEventOnTimeResult::KeepRunning;  // brought up to date when the player comes to it
        RequestRefreshShop(type);
        return TimeEventOnTimeResult::StopRunning;
    };
    // For times at which the goods stay the same and the state changes: it draws again from what
    // the team holds and asks nobody.
    const auto look = [this, type](int64_t) {
        if (_curShopType != type) return TimeEventOnTimeResult::KeepRunning;  // that midnight is the others', too
        Refresh(false);
        return TimeEventOnTimeResult::StopRunning;
    };
    // The type is part of the name, so the timers of two counters don't take each other's place:
    // type 3 gives RefreshShop_3.
    const auto name = [type](const char* what) { return Format(what, type); };
    if (data.CanRefreshByPlan())
        times.SetPlanStartTime(name("RefreshShop_{0}"), TimeEventPriority::VeryHigh, data.resetData->refreshPlan)
            .SetOnUpdate(count)
            .SetOnTime(renew);
    // Opened at 1000 for 500 and seen at 1200, the timer runs 301, so the shop is already closed
    // when the counter is drawn again.
    if (IsRandom(data)) {
        // It is open to the end of that millisecond.
        times.SetTimeout(name("CloseShop_{0}"), TimeEventPriority::VeryHigh, shop.lastOpenTime + data.openData->openTime - Now() + 1)
            .SetOnUpdate(count)
            .SetOnTime(look);
        // The count of openings starts again with this plan, and the label with the remaining ones
        // must follow.
        if (data.openData->openCntResetPlan)
            times.SetPlanStartTime(name("ResetShop_{0}"), TimeEventPriority::VeryHigh, data.openData->openCntResetPlan).SetOnTime(look);
    }
    // A plan that doesn't repeat ends for good, so its counter shows the time left until then.
    // Once the end has passed, no timer is set.
    const PlanSchema* plan = data.resetData ? data.resetData->refreshPlan.get() : nullptr;
    if (plan && plan->repeatType == int32_t(PlanRepeatType::None) && plan->endDate > Now())
        times.SetTimeout(name("ShopEndTime_{0}"), TimeEventPriority::VeryHigh, plan->endDate - Now())
            .SetOnUpdate([this, type](int64_t) {
            if (ShopViewContext* context = CurContext(); context && _curShopType == type)
                context->SetLabelEndTime(ShopDescTool::BuildRemaindTime(type, Now()));
        }).SetOnTime(look);
}

// ---- a counter ----

void ShopViewContext::Refresh() {
    const Ptr<ShopSchema> shop = ShopView::FindShopByShopType(ShopType());
    const ShopData* data = RowOf::Shop(ShopType());
    const int64_t now = Now();
    Switch(switcherIsOpen, shop && ShopSchemaUtil::IsShopOpened(shop.get(), now));
    // A shop that the team doesn't have yet counts as one that can open. Otherwise some of its
    // openings must be left: 2 of 3 used is enough, 3 of 3 isn't.
    if (switcherCanOpen) switcherCanOpen->Switch(!shop || (data && data->openData && shop->CalcOpenCnt(now) < data->openData->openCnt));
    // Comes last, so the counter's own part finds both switches set.
    OnRefresh();
}
void ShopViewContext::ShowNothing() {
    Refresh();  // its keeper has something to say all the same
    // Must follow Refresh, which may have switched the counter to open and filled it; the other
    // way round, the old goods would come back.
    Switch(switcherIsOpen, false);
    OnClear();
}

}  // namespace game
