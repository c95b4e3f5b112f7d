/*
 * Shows the running events as a list beside the page of the chosen one, and decides on arrival
 * whether the popup opens by itself. Hang puts up the list and selects an entry; the selection
 * goes through OnEventElemSelected to ChangeContext, which fetches the page from PageOf, quiets
 * the previous one and calls Init. Pages stay in _loadedContexts, and _curContext is the one in
 * view. Arrivals and the end of an event lead to ChangeNotices, which hangs the list anew, while
 * account changes only update the gift marks and the current page.
 */
#include "screens/event/UIUnifiedEventPopup.h"

#include <algorithm>
#include <utility>

#include "account/adventure/FirstSteps.h"
#include "account/economy/AccountChanges.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/MinigameRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/base/Hook.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/PopupReturns.h"
#include "ui/UILoader.h"
#include "ui/UINetPicture.h"
#include "ui/ViewLoader.h"

namespace game {

using EventType = UIUnifiedEventInfoSource::EventType;

MEMBERS(UIUnifiedEventListElem, labelName, texImage, unifiedEventNotifier, switcherHasGift)
MEMBERS(UIUnifiedEventList)
MEMBERS(UIUnifiedEventPopupContext, texImage, labelName, labelDesc, labelRewardNum, labelExpireTimeout, rootExpireTimeout)
MAY_LACK(UIUnifiedEventPopupContext, labelRewardNum, labelExpireTimeout, rootExpireTimeout)
MEMBERS(UIUnifiedEventPopup, listEvent, contextRoot, rootNothing)
METHODS(UIUnifiedEventPopup, OnEventElemSelected)

namespace {

// Kind and subtype packed into one number. The save data, the badges and the tab list all know an
// event by this key, so they must keep using the same packing.
int64_t KeyOf(const UIUnifiedEventInfoSource& event) { return Global::MakeLong(int32_t(event.eventType), event.subType); }

/// The answer to an arrival in the camp tells what has begun with it.
bool HasBegunWith(const EnterMainViewsUtil::Answer& answer, const UIUnifiedEventInfoSource& event) {
    // Each list of the answer has its own record type and its own id field, so the field is passed
    // as a member pointer. The kind is compared as well, since equal ids under two kinds are
    // different events.
    const auto has = [&event](EventType type, const auto& records, auto key) {
        return event.eventType == type && std::ranges::any_of(records, [&](const auto& record) { return (*record).*key == event.subType; });
    };
    // A kind that isn't asked about here is never taken for new.
    return has(EventType::SpecialDailyReward, answer.newSpDailyRewards, &SpecialDailyRewardSchema::type) ||
           has(EventType::SpecialGrowReward, answer.newSpGrowRewards, &SpecialGrowRewardSchema::type) ||
           has(EventType::SeasonPass, answer.newSeasonPasses, &SeasonPassSchema::type) ||
           has(EventType::JumpingEvent, answer.newJumpingEvents, &JumpingEventSchema::type) ||
           has(EventType::DailyAchievementEvent, answer.newDailyAchievementEvents, &DailyAchievementEventSchema::setType);
}

const EnterMainViewsUtil::Greets greeting(EnterMainViewsUtil::Greeting::UnifiedEvents,
                                          [](const EnterMainViewsUtil::Answer& answer, Func<void(bool)> done) {
                                              // Every way out has to call done, or whoever waits
                                              // for this greeting would go on waiting.
                                              if (!FirstSteps::AreDone(Team())) return done(true);
                                              UnifiedEvents old = UnifiedEventKind::Running(Now());
                                              // What remains was already running before this
                                              // arrival. CheckAndShow calls for such an event only
                                              // if it has a reward, while a new one may call
                                              // without.
                                              std::erase_if(old, [&answer](const auto& event) { return HasBegunWith(answer, *event); });
                                              UIUnifiedEventPopup::CheckAndShow(old, [done] { done(true); });
                                          });

/// The stalls, the season's lamps and the list of each day call nobody to the wall. What waits there is a gift all the same.
bool HasGift(const UIUnifiedEventInfoSource& event) {
    SeasonPassContext season;
    season.seasonPassTypes = {event.subType};
    DailyAchievementEventContext list;
    list.setTypes = {event.subType};
    switch (event.eventType) {
        case EventType::MiniGameEvent: {
            const Ptr<MiniGameSchema> own = Team().FindMiniGameSchema(event.subType);
            // The record is brought up to the present before it is asked, so that the answer is
            // for today. Without a record there is no gift.
            if (own) own->ResetByTime(Now());
            return own && own->CanGetDailyJoinRewards() == MiniGameSchema::CanGetDailyJoinRewardResultType::Ok;
        }
        case EventType::SeasonPass:
            return NotifierManager::Check({NotifierType::SeasonPass}, &season) > 0;
        case EventType::DailyAchievementEvent:
            return NotifierManager::Check({NotifierType::DailyAchievementEvent}, &list) > 0;
        default:
            return event.CanGetReward(Now());
    }
}

/// Where a gift can be taken, or a stall stands that nobody has tried; null: nowhere.
Ptr<UIUnifiedEventInfoSource> WhereSomethingWaits() {
    UnifiedEvents events = UnifiedEventKind::Running(Now());
    UnifiedEventKind::Sort(events);
    const auto isNewStall = [](const auto& event) {
        MiniGameContext stall;
        stall.miniGameTypes = {event->subType};
        return event->eventType == EventType::MiniGameEvent && NotifierManager::Check({NotifierType::MiniGame}, &stall) > 0;
    };
    const auto hasGift = [](const auto& event) { return event->eventType != EventType::SeasonPass && HasGift(*event); };
    // Two passes: a gift anywhere in the list goes before an untried stall, even one that is
    // sorted higher. Within a pass the sorted order decides.
    auto first = std::ranges::find_if(events, hasGift);  // the season has a door of its own
    if (first == events.end()) first = std::ranges::find_if(events, isNewStall);
    // Null still opens the popup; Hang then selects the first entry.
    return first == events.end() ? nullptr : *first;
}

const Fills joins([] {
    Ways::unifiedEvents = [] { UIUnifiedEventPopup::Show(WhereSomethingWaits(), nullptr); };
    Ways::unifiedEvent = [](int32_t type, int32_t subType) {
        // The event may no longer be running. Hang finds no match then and selects the first entry
        // instead.
        UIUnifiedEventPopup::Show(std::make_shared<UIUnifiedEventInfoSource>(UIUnifiedEventInfoSource{EventType(type), subType}), nullptr);
    };
    Ways::hasUnifiedEvents = [] { return !UnifiedEventKind::Running(Now()).empty(); };
    Ways::unifiedEventTabs = [] {
        List<int64_t> tabs = Empty;
        for (const auto& event : UnifiedEventKind::Running(Now())) tabs.push_back(KeyOf(*event));
        return tabs;
    };
});

}  // namespace

// ---- notices ----

void UIUnifiedEventListElem::OnRefresh() {
    const auto* kind = Source() ? UnifiedEventKind::Find(Source()->eventType) : nullptr;
    if (!kind) return;
    labelName->SetText(kind->name(Source()->subType));
    UINetPicture::Show(texImage, kind->picture(Source()->subType));
    const auto badge = std::make_shared<UnifiedEventContext>();
    // One key only, so the badge speaks for this event and not for the whole list.
    badge->unifiedEvents = {KeyOf(*Source())};
    unifiedEventNotifier->types = {NotifierType::UnifiedEvent};
    unifiedEventNotifier->SetContext(badge);
    ShowGift();
}

void UIUnifiedEventListElem::ShowGift() {
    // Kept apart from OnRefresh so that an account change can update the mark without setting name
    // and picture again.
    if (Source()) Switch(switcherHasGift, HasGift(*Source()));
}

// ---- a page ----

void UIUnifiedEventPopupContext::Init(UIUnifiedEventPopup& host, const Ptr<UIUnifiedEventInfoSource>& event) {
    // These two come first: SubType, CountDown and the page's own OnInit depend on them. Init can
    // run again on a page already in use, so each step must replace what stood there.
    popup = &host;
    source = event;
    const UnifiedEventKind::Facts& kind = *UnifiedEventKind::Find(event->eventType);
    Write(labelName, kind.name(SubType()));
    // A kind without a description clears the label.
    Write(labelDesc, kind.desc ? kind.desc(SubType()) : String(Empty));
    UINetPicture::Show(texImage, kind.picture(SubType()));
    CountDown();
    // Last, so that a derived page finds its source, its texts and the countdown in place.
    OnInit();
}

// Stops the timers on the page's object. The page itself is kept, so it needs Init again before it
// is shown.
void UIUnifiedEventPopupContext::Cleanup() { TimeEventSystem::Attach(Object()).Clear(); }

void UIUnifiedEventPopupContext::CountDown() {
    // 3650 days in milliseconds, about ten years. An end that far off is treated like none, and
    // the countdown stays hidden.
    constexpr int64_t FarAway = 3650 * 86400000LL;  // some plans have no end but that of the calendar
    const UnifiedEventKind::Facts& kind = *UnifiedEventKind::Find(source->eventType);
    const int64_t end = kind.end ? kind.end(SubType()) : 0, left = end - Now();
    // An end that has passed still counts as known, since left is merely negative then.
    const bool isKnown = end != 0 && left < FarAway;
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // CountDown runs with every Init, so the earlier timer has to go first.
    times.Clear();
    Show(rootExpireTimeout, isKnown);
    // A page without the label gets no timer, and so no OnOver from here.
    if (!isKnown || !labelExpireTimeout) return;
    // At least 1, so an event that is already over takes the same path: the closing text, then
    // OnOver.
    times.SetTimeout("ExpireTimeout", TimeEventPriority::Medium, std::max<int64_t>(1, left))
        .SetOnUpdate([this](int64_t remaining) {
        labelExpireTimeout->SetText(Localizer::LTFormat("code.uispecialdailyrewardpopup.7", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        labelExpireTimeout->SetText(Localizer::LT("code.uispecialdailyrewardpopup.8"));
        OnOver();
        return TimeEventOnTimeResult::StopRunning;
    });
}

void UIUnifiedEventPopupContext::ShowGiftsTaken(int32_t taken, int32_t all) {
    Write(labelRewardNum, Localizer::LTFormat("code.uispecialgrowrewardpopup.1", taken, all));
}

void UIUnifiedEventPopupContext::ComeBackHere() const {
    const auto& stack = ViewLoader::Instance().ViewStack();
    // The wish to return is left with the topmost screen. Without a screen, or one without
    // parameters, nothing is reserved.
    if (!stack.empty() && stack.back()->viewParam) ComeBackHereWith(*stack.back()->viewParam);
}
void UIUnifiedEventPopupContext::ComeBackHereWith(ViewParam& screen) const {
    // Only the two numbers are captured, because the page may be gone when the screen starts
    // again.
    screen.ReserveStartupAction([type = int32_t(source->eventType), subType = SubType()](ViewBase&) { Ways::unifiedEvent(type, subType); });
}

// ---- the wall ----

UIUnifiedEventPopup* UIUnifiedEventPopup::Show(const Ptr<UIUnifiedEventInfoSource>& target, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIUnifiedEventPopup>("Ui/Popup/UnifiedEvent/UnifiedEventPopup", std::move(callback));
    if (!popup) return nullptr;
    popup->Init(target);
    EnterMainViewsUtil::onEntered().Add(popup, [popup](const EnterMainViewsUtil::Arrival&) { popup->ChangeNotices(); });
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) {  // what is bought on one page earns gifts on another
        for (UIUnifiedEventListElem* notice : popup->listEvent->ContElems()) notice->ShowGift();
        // Only the page in view needs to hear this. The others go through Init when they are next
        // chosen.
        if (popup->_curContext) popup->_curContext->OnAccountChanged();
    });
    // Whoever leaves for another screen gets the event of the current page noted in the
    // parameters, so that he returns to that page and not to the first.
    ReturnAfterErrands(*popup, [popup](ViewParam& left) {
        if (popup->_curContext) popup->_curContext->ComeBackHereWith(left);
    });
    return popup;
}

/// Whoever has put off what waits there is left alone with it until tomorrow.
void UIUnifiedEventPopup::CheckAndShow(const UnifiedEvents& oldSources, Func<void()> callback) {
    const int64_t now = Now();
    UnifiedEvents events = UnifiedEventKind::Running(now);
    UnifiedEventKind::Sort(events);
    TeamSaveData& save = *Session::Instance().TeamSaveData();
    Ptr<UIUnifiedEventInfoSource> calls;
    for (const auto& event : events) {
        const bool isOld = std::ranges::any_of(oldSources, [&event](const auto& old) { return *old == *event; });
        // An old event needs a reward to call; a new one calls without. Either is skipped if the
        // save data says it may not call, as after a call earlier the same day.
        if ((!event->CanGetReward(now) && isOld) || !save.MayEventCall(KeyOf(*event))) continue;
        // Done for each event that could call, not just the one shown. If three qualify, the first
        // opens the popup and the other two are silent for today as well.
        save.DisableEventCallToday(KeyOf(*event));
        if (!calls) calls = event;
    }
    // With nothing to show the callback runs at once; otherwise it waits until the popup closes.
    if (!calls) return callback();
    Show(calls, [callback](UIPopupResult) { callback(); });
}

void UIUnifiedEventPopup::Init(const Ptr<UIUnifiedEventInfoSource>& target) {
    UnifiedEvents events = UnifiedEventKind::Running(Now());
    UnifiedEventKind::Sort(events);
    Hang(events, target);
}

void UIUnifiedEventPopup::Hang(const UnifiedEvents& events, const Ptr<UIUnifiedEventInfoSource>& target) {
    rootNothing->SetActive(events.empty());
    listEvent->SetSourceList(events).Renew();
    // Compared by value, as the target may be a different object from the one in the list. A
    // target that no longer runs gives way to the first entry.
    const bool hasTarget = target && std::ranges::any_of(events, [&target](const auto& event) { return *event == *target; });
    if (hasTarget) listEvent->SelectAndFocus([&target](UIUnifiedEventListElem& elem) { return *elem.Source() == *target; });
    else listEvent->SelectIndex(0);

    const int64_t now = Now();
    int64_t nextEnd = 0;
    for (const auto& event : events) {
        const auto& kind = *UnifiedEventKind::Find(event->eventType);
        const int64_t end = kind.end ? kind.end(event->subType) : 0;
        // Finds the nearest end still ahead; 0 means none so far. With ends in 5 hours, in 2 hours
        // and an hour ago, the timer is set for 2 hours.
        if (end > now && (nextEnd == 0 || end < nextEnd)) nextEnd = end;
    }
    if (nextEnd == 0) return;
    // ChangeNotices comes back to Hang, which sets the timer for the end after this one. An ended
    // event kept in the list can't set it off again, because only ends later than now count.
    TimeEventSystem::Attach(Object()).SetTimeout("OneEnds", TimeEventPriority::Low, nextEnd - now).SetOnTime([this](int64_t) {
        ChangeNotices();
        return TimeEventOnTimeResult::StopRunning;
    });
}

/// Midnight ends one festival and begins the next, also for whoever stands before the wall. What the servers begin comes a moment later.
void UIUnifiedEventPopup::ChangeNotices() {
    UnifiedEvents events = UnifiedEventKind::Running(Now());
    UnifiedEventKind::Sort(events);
    Ptr<UIUnifiedEventInfoSource> target = _curContext ? _curContext->Source() : nullptr;
    const auto runs = [&events](const auto& fits) { return std::ranges::find_if(events, fits); };
    // Asks whether the event in view has dropped out of those running. Without a page in view
    // there is no target, and Hang starts from the first entry.
    if (target && runs([&](const auto& event) { return *event == *target; }) == events.end()) {
        // Where he would have fought or drawn he sees what runs now. Elsewhere he reads that it is over: what he has earned comes by
        // letter.
        const auto next = runs([&](const auto& event) { return event->eventType == target->eventType; });
        // The ended event goes back to the end of the list, and its page stays, if nothing of its
        // kind runs or its kind has a canGetReward. Otherwise the player is moved to the running
        // event of the same kind.
        if (next == events.end() || UnifiedEventKind::Find(target->eventType)->canGetReward) events.push_back(target);
        else target = *next;
    } else if (target) {
        // Has to be done here: when Hang selects the same event again, ChangeContext returns early
        // and the page would keep its old contents.
        _curContext->Init(*this, target);  // the stall is the next festival's
    }
    Hang(events, target);
}

void UIUnifiedEventPopup::OnEventElemSelected(UIUnifiedEventListElem& elem) { ChangeContext(elem.Source()); }

/// A page is made when its tab is first chosen, and kept.
UIUnifiedEventPopupContext* UIUnifiedEventPopup::PageOf(const Ptr<UIUnifiedEventInfoSource>& source) {
    // A page is recognised by its source, so each event has its own page, even two of one kind.
    for (const auto& page : _loadedContexts)
        if (page && *page->Source() == *source) return page.Get();
    const auto* kind = UnifiedEventKind::Find(source->eventType);
    const auto prefab = kind ? UILoader::LoadPopupPrefab(kind->page) : nullptr;
    if (!prefab) return nullptr;
    GameObject& object = prefab->Instantiate(GetWorld(), contextRoot.Get());
    if (auto* touch = object.Get<UICollider>()) touch->SetEnabled(false);  // as large as the window: it would lie over the way out
    VantorHelper::SetLayer(object, LayerPopup);
    auto* page = object.Get<UIUnifiedEventPopupContext>();
    // The new page has no source until Init. ChangeContext calls that straight away, and it must,
    // because the search above reads the source of every page kept. A prefab without a page
    // component is destroyed again and null is returned.
    if (page) _loadedContexts.push_back(page);
    else object.Destroy();
    return page;
}

void UIUnifiedEventPopup::ChangeContext(const Ptr<UIUnifiedEventInfoSource>& source) {
    // Selecting the event in view again must not start its page over.
    if (_curContext && *_curContext->Source() == *source) return;
    UIUnifiedEventPopupContext* page = PageOf(source);
    // If no page can be made, the previous one stays in view with its timers running.
    if (!page) return;
    if (_curContext) {
        // A hidden page is kept, so its timers must be stopped, or it would go on counting and
        // could call OnOver out of sight.
        _curContext->Cleanup();
        _curContext->Object().SetActive(false);
    }
    _curContext = page;
    page->Object().SetActive(true);
    page->Init(*this, source);

    // Notes when this event was last looked at, under its kind and subtype.
    if (TeamSaveData* save = Session::Instance().TeamSaveData())
        save->SetUnifiedEventCheckTime(int32_t(source->eventType), source->subType, Now());
    RefreshDepth();
}

void UIUnifiedEventPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    if (_curContext) _curContext->Cleanup();
    // Emptied so that an account change or an arrival told during closing finds no page to work
    // on. Closing is never refused.
    _curContext = nullptr;
    answer(true);
}

}  // namespace game
