/*
 * Keeps one table slot of function pointers for each kind of event and answers questions about
 * events by looking their kind up there. A slot is filled by constructing a `UnifiedEventKind`;
 * until its `running` is set, `Find` treats the kind as absent. `Running` turns the filled slots
 * into a list of events, `NewToday` picks one out of such a list, and `Sort` orders a list by
 * rewards, badges and kind.
 */
#include "screens/event/UnifiedEvents.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/notifier/NotifierContexts.h"

namespace game {

using EventType = UIUnifiedEventInfoSource::EventType;

namespace {

// The last enumerator sets the size: it is 14, so there are 15 slots. A kind added behind it has
// to take its place here, or its slot would lie outside the array.
constexpr size_t KindCount = size_t(EventType::DailyAchievementEvent) + 1;
// The array is a local static, made on first use. Kinds register from static objects in other
// source files, and C++ doesn't say which file's statics are built first.
std::array<UnifiedEventKind::Facts, KindCount>& Kinds() {
    static std::array<UnifiedEventKind::Facts, KindCount> kinds;
    return kinds;
}

/// Promotions stand as their rows do, whatever they promote.
int32_t PlaceOfPromo(int32_t id) {
    // An id without a row gets the number of rows as its place, and so stands behind every known
    // promotion.
    const auto& rows = PromoRows().promoDatas;
    return int32_t(std::ranges::find(rows, id, &PromoData::id) - rows.begin());
}

// Tuples compare from the left and false comes before true, so each "not" puts its opposite in
// front. A lit, unfinished JumpingEvent starts (false, false, false) and beats a lit, unfinished
// SeasonPass with (false, false, true). The promo types all count as Costume here, so that their
// rows alone order them among each other.
auto PlaceOf(const UIUnifiedEventInfoSource& event) {
    UnifiedEventContext badge;
    badge.unifiedEvents = {Global::MakeLong(int32_t(event.eventType), event.subType)};
    const bool isLit = NotifierManager::Check({NotifierType::UnifiedEvent}, &badge) > 0;
    const auto isNo = [&event](EventType type) { return event.eventType != type; };
    return std::tuple(event.IsCompleteAllReward(), !isLit, isNo(EventType::JumpingEvent), isNo(EventType::SeasonPass),
                      isNo(EventType::DailyAchievementEvent), event.IsPromoType() ? EventType::Costume : event.eventType,
                      event.IsPromoType() ? PlaceOfPromo(event.subType) : event.subType);
}

}  // namespace

UnifiedEventKind::UnifiedEventKind(EventType type, const Facts& facts) { Kinds()[size_t(type)] = facts; }

const UnifiedEventKind::Facts* UnifiedEventKind::Find(EventType type) {
    if (type < EventType() || size_t(type) >= KindCount) return nullptr;
    const Facts& facts = Kinds()[size_t(type)];
    return facts.running ? &facts : nullptr;
}

bool UIUnifiedEventInfoSource::CanGetReward(int64_t curServerTick) const {
    const auto* kind = UnifiedEventKind::Find(eventType);
    return kind && kind->canGetReward && kind->canGetReward(subType, curServerTick);
}
bool UIUnifiedEventInfoSource::IsCompleteAllReward() const {
    const auto* kind = UnifiedEventKind::Find(eventType);
    return kind && kind->isCompleteAllReward && kind->isCompleteAllReward(subType);
}

UnifiedEvents UnifiedEventKind::Running(int64_t now) {
    UnifiedEvents events = Empty;
    for (size_t type = 0; type < KindCount; ++type)
        if (const Facts* kind = Find(EventType(type)))
            for (const int32_t which : kind->running(now))
                events.push_back(std::make_shared<UIUnifiedEventInfoSource>(UIUnifiedEventInfoSource{EventType(type), which}));
    return events;
}

/// A game before a list of gifts.
Ptr<UIUnifiedEventInfoSource> UnifiedEventKind::NewToday(int64_t now) {
    const int64_t morning = PlanSchemaUtil::GetPeriodStart(TeamRows().dailyLoginResetPlan, now);
    Ptr<UIUnifiedEventInfoSource> newest;
    for (const auto& event : Running(now)) {
        // `Find` can't be null here, since `Running` lists only kinds that it has found.
        const Facts& kind = *Find(event->eventType);
        if (!kind.begun || kind.begun(event->subType) < morning) continue;
        if (Session::Instance().TeamSaveData()->GetUnifiedEventCheckTime(int32_t(event->eventType), event->subType) > 0) continue;
        // The first match stays unless a mini game comes along; of several mini games the last one
        // wins.
        if (!newest || event->eventType == EventType::MiniGameEvent) newest = event;
    }
    return newest;
}

/// Badges walk through half of the account: each event is asked once, not in every comparison.
void UnifiedEventKind::Sort(UnifiedEvents& events) {
    using Place = decltype(PlaceOf(*events[0]));
    std::vector<std::pair<Place, Ptr<UIUnifiedEventInfoSource>>> placed;
    for (const auto& event : events) placed.emplace_back(PlaceOf(*event), event);
    // Only the places are compared, never the pointers. Events with equal places keep the order
    // they came in.
    std::ranges::stable_sort(placed, {}, [](const auto& one) { return one.first; });
    std::ranges::transform(placed, events.begin(), [](const auto& one) { return one.second; });
}

}  // namespace game
