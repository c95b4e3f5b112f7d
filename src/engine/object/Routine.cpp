/*
 * Drives coroutines that wait across frames and ends them along with their owners. Start wraps a
 * routine in a run and resumes it at once up to its first wait; from then on Step asks the runs
 * whether their wait is over and resumes those that are due. The awaiting hooks only write into
 * the run: a wait is copied into it, an awaited routine goes onto its stack, and Resume's loop
 * decides what goes on next. A run that is ended while it executes is freed only when that loop is
 * left.
 */
#include "engine/object/Routine.h"

#include "engine/base/Guard.h"
#include "engine/object/RoutineFailure.h"
#include "engine/object/World.h"

namespace engine {

/// One started routine with those it waits for: a stack whose top runs.
class RoutineRun {
public:
    std::vector<Routine::Handle> stack;  // the first belongs to this run, the others to the one below them
    RoutineWait wait;
    Ref<Living> owner;
    Ref<GameObject> object;
    const WorldClock* clock = nullptr;
    bool owned = false, running = false, ended = false;

    explicit RoutineRun(Routine routine) {
        stack.push_back(std::exchange(routine.handle, nullptr));
        stack.back().promise().run = this;
    }
    ~RoutineRun() { Free(); }

    void Free() {
        // Destroying the first destroys those that it waits for, since it holds their Routine.
        if (stack.empty()) return;
        // The stack is emptied first: destroying the frame runs its scope guards, and one that
        // stops this same routine comes back into Free, which must find nothing left to destroy.
        const Routine::Handle first = stack.front();
        stack.clear();
        first.destroy();
    }

    bool IsDue(RoutineWait::Kind moment) {
        switch (wait.kind) {
            case RoutineWait::Kind::None:
                return true;
            case RoutineWait::Kind::Scaled:
                return moment == RoutineWait::Kind::Frame && clock->time >= wait.until;
            case RoutineWait::Kind::Unscaled:
                return moment == RoutineWait::Kind::Frame && clock->unscaledTime >= wait.until;
            case RoutineWait::Kind::Condition: {
                bool holds = false;
                // A condition that throws ends the run and counts as not met, so callers look at
                // ended as well: Step then calls Free, and Resume frees at its own end.
                if (moment == RoutineWait::Kind::Frame && !Guarded("routine's condition", [&] { holds = wait.condition(); })) ended = true;
                return holds;
            }
            default:
                return wait.kind == moment;
        }
    }

    // Runs to the next wait. A loop, not symmetric transfer: a chain of a thousand finished routines must not eat the stack.
    void Resume() {
        running = true;
        while (!stack.empty()) {
            wait = {};
            const Routine::Handle top = stack.back();
            top.resume();
            if (stack.back() != top) continue;  // it awaits another, which goes first
            if (!top.done()) {
                // Up to here until held a span: 2 seconds asked for at time 10 become 12, which
                // IsDue compares with the clock.
                if (wait.kind == RoutineWait::Kind::Scaled) wait.until += clock->time;
                if (wait.kind == RoutineWait::Kind::Unscaled) wait.until += clock->unscaledTime;
                if (wait.kind == RoutineWait::Kind::Condition && !ended && IsDue(RoutineWait::Kind::Frame)) continue;
                break;
            }
            if (stack.size() == 1) {
                if (const std::exception_ptr error = top.promise().error) {
                    Guarded("routine", [&] { std::rethrow_exception(error); });
                    // The run still counts as running here, so a listener that stops it can't
                    // destroy the frame under this loop.
                    if (Living* waiting = owner.Get(); waiting && !waiting->IsDying()) RoutineFailed()(*waiting, error);
                }
                ended = true;
                break;
            }
            stack.pop_back();
        }
        running = false;
        if (ended) Free();
    }

    void End() {
        ended = true;
        if (!running) Free();
    }
};

Event<Living&, const std::exception_ptr&>& RoutineFailed() {
    static Event<Living&, const std::exception_ptr&> event;
    return event;
}

void Routine::await_suspend(Handle waiting) {
    RoutineRun* run = waiting.promise().run;
    handle.promise().run = run;
    run->stack.push_back(handle);
}

void RoutineWait::await_suspend(Routine::Handle waiting) { waiting.promise().run->wait = *this; }

bool RoutineHandle::IsRunning() const {
    const auto r = run.lock();
    return r && !r->ended;
}

void RoutineHandle::Stop() {
    if (const auto r = run.lock()) r->End();
}

Routines::Routines() = default;
Routines::~Routines() { EndAll(); }

RoutineHandle Routines::Start(const WorldClock& clock, Ref<Living> owner, GameObject* object, Routine routine) {
    const auto run = std::make_shared<RoutineRun>(std::move(routine));
    run->owner = owner;
    run->owned = owner.IsSet();
    run->object = object;
    run->clock = &clock;
    runs.push_back(run);
    run->Resume();
    RoutineHandle handle;
    handle.run = run;
    return handle;
}

void Routines::Step(const WorldClock&, RoutineWait::Kind moment) {
    ++stepping;
    for (size_t i = 0, count = runs.size(); i < count; ++i) {  // those started meanwhile wait for the next time
        // Holds the run while it executes, since a routine may start others and make the vector
        // move.
        const std::shared_ptr<RoutineRun> run = runs[i];
        if (run->ended || run->running) continue;
        // Without owned, a routine started for nobody would look the same as one whose owner is
        // gone.
        if (run->owned && (!run->owner || run->owner->IsDying())) run->End();
        else if (run->IsDue(moment)) run->Resume();
        else if (run->ended) run->Free();
    }
    // Left to the outermost Step, since an outer one still counts through runs by index.
    if (--stepping == 0) std::erase_if(runs, [](const auto& run) { return run->ended && !run->running; });
}

void Routines::EndAllOf(const GameObject& object) {
    for (size_t i = 0; i < runs.size(); ++i)
        if (const auto run = runs[i]; run->object == &object) run->End();
}

void Routines::EndAllOf(const Living& owner) {
    for (size_t i = 0; i < runs.size(); ++i)
        if (const auto run = runs[i]; run->owner == &owner) run->End();
}

void Routines::EndAll() {
    for (size_t i = 0; i < runs.size(); ++i) std::shared_ptr<RoutineRun>(runs[i])->End();
    runs.clear();
}

}  // namespace engine
