#pragma once

#include "core/RecordBasics.h"
#include "engine/base/Func.h"
#include "engine/base/Hook.h"
#include "engine/object/Component.h"

namespace game {

struct PlanSchema;

/// What an event's handler answers: whether the events below it still get their turn in this pass.
enum class TimeEventOnTimeResult : int32_t { KeepRunning, StopRunning };

enum class TimeEventPriority : int32_t { VeryLow = 1000, Low = 2000, Medium = 3000, High = 4000, VeryHigh = 5000 };

/// Tells a screen when a schedule starts or ends or a span is over, and meanwhile how long it will take:
///
///     TimeEventSystem::Attach(Object())
///         .SetPlanStartTime("reset", TimeEventPriority::High, data.resetPlan)
///         .SetOnUpdate([this](int64_t remaining) { labelReset->SetText(TimeFormatter::GetRemainTimeString(remaining)); })
///         .SetOnTime([this](int64_t) { return Refresh(), TimeEventOnTimeResult::StopRunning; });
///
/// All times are server times. Events are passed every half to whole second while their object is active, and one frame
/// after one was set; not during battles, and what happened meanwhile comes due once after them. Within a pass, what
/// handlers add or clear counts from the next pass on, and a removed event is called no more.
class TimeEventSystem : public Component {
    COMPONENT(TimeEventSystem, Component)
public:
    class TimeEventDesc {
    public:
        /// Milliseconds until it comes due, in every pass.
        TimeEventDesc& SetOnUpdate(Func<void(int64_t remaining)> handler);
        /// The tick at which it came due, which may lie a little back.
        TimeEventDesc& SetOnTime(Func<TimeEventOnTimeResult(int64_t dueTick)> handler);

    private:
        friend class TimeEventSystem;
        enum class Kind : uint8_t { PlanStart, PlanEnd, Timeout };
        struct State {
            bool due;
            int64_t dueTick, remaining;
        };
        State At(int64_t lastTick, int64_t tick) const;

        String _name;
        TimeEventPriority _priority = TimeEventPriority::Medium;
        Kind kind = Kind::Timeout;
        bool removed = false;
        Ptr<PlanSchema> _planSchema;
        int64_t _startTick = 0, _timeout = 0;
        Func<void(int64_t)> _onUpdate;
        Func<TimeEventOnTimeResult(int64_t)> _onTime;
    };

    /// The object's own, added when it has none. Ends with the object.
    static TimeEventSystem& Attach(GameObject& object);

    // An event replaces the one of the same name.

    /// Comes due whenever a range of the plan starts, or ends.
    TimeEventDesc& SetPlanStartTime(const String& name, TimeEventPriority priority, Ptr<PlanSchema> plan);
    TimeEventDesc& SetPlanEndTime(const String& name, TimeEventPriority priority, Ptr<PlanSchema> plan);
    /// Comes due once, so many milliseconds from now, and is gone. 0 or less never comes due.
    TimeEventDesc& SetTimeout(const String& name, TimeEventPriority priority, int64_t timeout);

    void Clear();
    void RemoveEventByName(std::string_view name);

    /// Set by whoever knows the current screen: true while battles and their reports are shown.
    static inline Hook<bool()> IsHeld{"TimeEventSystem::IsHeld", "battles"};

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    TimeEventDesc& Set(const String& name, TimeEventPriority priority, TimeEventDesc::Kind kind);
    void Put(Ptr<TimeEventDesc> event);
    void DoUpdate();

    std::vector<Ptr<TimeEventDesc>> _events;         // highest priority first
    std::vector<Ptr<TimeEventDesc>> _pendingEvents;  // set during a pass; null: all before it were cleared
    bool _isUpdating = false;
    int64_t _lastServerTick = 0;       // of the last pass; 0: none since the last Clear
    float interval = 0.5f, delay = 0;  // seconds
};

}  // namespace game
