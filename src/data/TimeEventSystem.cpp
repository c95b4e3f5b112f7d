/*
 * Keeps named events ordered by priority and, in passes spaced by a countdown, finds out which
 * came due between the last pass and this one. The setters go through Set, which hands back the
 * new event so that its handlers can be chained on. DoUpdate asks At for each event's state and
 * calls the handlers. While it loops, the event list must stay as it is, so additions and clears
 * wait in the pending list and are replayed in order afterwards.
 */
#include "data/TimeEventSystem.h"

#include <algorithm>

#include "core/ByItself.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "engine/base/Guard.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(TimeEventSystem)

TimeEventSystem::TimeEventDesc& TimeEventSystem::TimeEventDesc::SetOnUpdate(Func<void(int64_t)> handler) {
    _onUpdate = std::move(handler);
    return *this;
}
TimeEventSystem::TimeEventDesc& TimeEventSystem::TimeEventDesc::SetOnTime(Func<TimeEventOnTimeResult(int64_t)> handler) {
    _onTime = std::move(handler);
    return *this;
}

// The span excludes lastTick and includes tick, so that passes in a row neither miss a moment nor
// count it twice: with passes at 1000 and 2000, a start at 2000 is due in the second and not again
// in the third.
TimeEventSystem::TimeEventDesc::State TimeEventSystem::TimeEventDesc::At(int64_t lastTick, int64_t tick) const {
    const auto passed = [&](int64_t moment) { return lastTick < moment && moment <= tick; };
    const auto until = [&](int64_t moment) { return std::max<int64_t>(moment - tick, 0); };
    const PlanSchema* const plan = _planSchema.get();
    switch (kind) {
        case Kind::PlanStart: {
            const int64_t start = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, tick).start;
            return {passed(start), start, until(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan, tick).start)};
        }
        case Kind::PlanEnd: {
            int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, tick).end;
            if (!passed(end)) end = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, lastTick).end;  // the next range has begun already
            return {passed(end), end, until(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan, lastTick).end)};
        }
        case Kind::Timeout:
            break;
    }
    // Compared by subtraction, since adding a huge timeout to the start could overflow. Otherwise,
    // from 5000 with a timeout of 3000, tick 7400 leaves 600, and tick 8100 is due with 8000 as
    // its moment.
    if (_timeout <= 0 || _timeout > TimeUtil::Never - _startTick) return {false, 0, _timeout <= 0 ? 0 : TimeUtil::Never};
    const int64_t end = _startTick + _timeout;
    return {end <= tick, end, until(end)};
}

TimeEventSystem& TimeEventSystem::Attach(GameObject& object) { return object.GetOrAdd<TimeEventSystem>(); }

// Differs between components, so that those created together don't all run their passes in the
// same frame.
void TimeEventSystem::OnCreate() { interval = 0.5f + 0.5f * MersenneTwister::Instance().NextFloat(); }

TimeEventSystem::TimeEventDesc& TimeEventSystem::SetPlanStartTime(const String& name, TimeEventPriority priority, Ptr<PlanSchema> plan) {
    TimeEventDesc& event = Set(name, priority, TimeEventDesc::Kind::PlanStart);
    event._planSchema = std::move(plan);
    return event;
}
TimeEventSystem::TimeEventDesc& TimeEventSystem::SetPlanEndTime(const String& name, TimeEventPriority priority, Ptr<PlanSchema> plan) {
    TimeEventDesc& event = Set(name, priority, TimeEventDesc::Kind::PlanEnd);
    event._planSchema = std::move(plan);
    return event;
}
TimeEventSystem::TimeEventDesc& TimeEventSystem::SetTimeout(const String& name, TimeEventPriority priority, int64_t timeout) {
    const int64_t now = Now();
    // Opens the span now if no pass has, so that a plan's start before the first pass still
    // counts. An existing value stays, or moments since the last pass would be lost.
    if (!_lastServerTick) _lastServerTick = now;
    TimeEventDesc& event = Set(name, priority, TimeEventDesc::Kind::Timeout);
    event._startTick = now;  // the last pass may be long ago: hidden screens have none
    event._timeout = timeout;
    return event;
}

TimeEventSystem::TimeEventDesc& TimeEventSystem::Set(const String& name, TimeEventPriority priority, TimeEventDesc::Kind kind) {
    const auto event = std::make_shared<TimeEventDesc>();
    event->_name = name;
    event->_priority = priority;
    event->kind = kind;
    if (_isUpdating) _pendingEvents.push_back(event);
    else Put(event);
    // Outside a pass, this lets the next OnUpdate run one instead of waiting out the interval.
    delay = 0;
    return *event;
}

// Goes in before the first event of lower priority, so equals keep the order in which they were
// set: 3000 added to 4000, 3000, 2000 lands just before 2000.
void TimeEventSystem::Put(Ptr<TimeEventDesc> event) {
    std::erase_if(_events, [&](const auto& e) { return e->_name == event->_name; });
    const auto below = std::find_if(_events.begin(), _events.end(), [&](const auto& e) { return e->_priority < event->_priority; });
    _events.insert(below, std::move(event));
}

void TimeEventSystem::Clear() {
    _lastServerTick = 0;
    // The null keeps its place among the additions: A, null, B leaves only B.
    if (_isUpdating) _pendingEvents.push_back(nullptr);
    else _events.clear();
}

void TimeEventSystem::RemoveEventByName(std::string_view name) {
    // During a pass events are only marked, as erasing would break the loop in DoUpdate.
    for (const auto& event : _events)
        if (event->_name == name) event->removed = true;
    std::erase_if(_pendingEvents, [&](const auto& e) { return e && e->_name == name; });
    if (!_isUpdating) std::erase_if(_events, [](const auto& e) { return e->removed; });
}

void TimeEventSystem::OnUpdate() {
    delay -= GetWorld().Clock().unscaledDelta;
    if (delay > 0) return;
    DoUpdate();
    delay = interval;
}

void TimeEventSystem::DoUpdate() {
    // Leaves before the last tick moves, so the first pass afterwards spans the whole time held.
    if (IsHeld && IsHeld()) return;
    const int64_t tick = Now();
    const int64_t lastTick = _lastServerTick ? _lastServerTick : tick;
    // Stored before any handler runs, so that a Clear from one keeps its 0.
    _lastServerTick = tick;

    const ByItself happens;
    _isUpdating = true;  // from here on handlers change only the pending list
    for (const auto& event : _events) {
        if (event->removed) continue;
        const TimeEventDesc::State state = event->At(lastTick, tick);
        if (event->_onUpdate) Guarded("update of a time event", [&] { event->_onUpdate(state.remaining); });
        if (IsDying()) break;  // the screen has closed itself
        // Looks at the mark again, because the update handler may have removed its own event.
        if (!state.due || event->removed) continue;

        if (event->kind == TimeEventDesc::Kind::Timeout) event->removed = true;
        auto answer = TimeEventOnTimeResult::KeepRunning;
        if (event->_onTime) Guarded("time event", [&] { answer = event->_onTime(state.dueTick); });
        if (IsDying() || answer == TimeEventOnTimeResult::StopRunning) break;
    }
    _isUpdating = false;

    std::erase_if(_events, [](const auto& e) { return e->removed; });
    for (auto& event : _pendingEvents) {
        if (event) Put(std::move(event));
        else _events.clear();
    }
    _pendingEvents.clear();
}

}  // namespace game
