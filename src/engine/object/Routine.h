#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Func.h"
#include "engine/object/Ref.h"

namespace engine {

class GameObject;
struct WorldClock;
class RoutineRun;

/// Work that waits across frames:
///
///     Routine CampView::ShowHeroes() {
///         for (int i = 0; i < 5; ++i) {
///             PlaceHero(i);
///             co_await Seconds(0.1f);
///         }
///     }
///
/// Takes values and Refs, never references or captures: both dangle after the first wait. `this` is safe when it owns
/// the routine. A routine that is never started or awaited does nothing.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        RoutineRun* run = nullptr;
        std::exception_ptr error;
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (handle) handle.destroy();
    }

    // Awaiting a routine runs it to its end first; its failure goes on into the one that waits.
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle waiting);
    void await_resume() const {
        if (handle.promise().error) std::rethrow_exception(handle.promise().error);
    }

private:
    friend class RoutineRun;
    friend class Routines;
    explicit Routine(Handle h) : handle(h) {}
    Handle handle;
};

/// What a routine can wait for.
struct RoutineWait {
    enum class Kind : uint8_t { None, Frame, Scaled, Unscaled, Condition, FrameEnd, Physics };
    Kind kind = Kind::None;
    double until = 0;  // for times: first the span, then the moment
    Func<bool()> condition;

    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Handle waiting);
    void await_resume() const noexcept {}
};
inline RoutineWait NextFrame() { return {RoutineWait::Kind::Frame, 0, {}}; }
inline RoutineWait Seconds(float s) { return {RoutineWait::Kind::Scaled, s, {}}; }
inline RoutineWait UnscaledSeconds(float s) { return {RoutineWait::Kind::Unscaled, s, {}}; }
/// Tested at once, then every frame.
inline RoutineWait Until(Func<bool()> condition) { return {RoutineWait::Kind::Condition, 0, std::move(condition)}; }
inline RoutineWait FrameEnd() { return {RoutineWait::Kind::FrameEnd, 0, {}}; }
inline RoutineWait NextPhysicsStep() { return {RoutineWait::Kind::Physics, 0, {}}; }

/// A started routine, to ask after or to end. Holding it keeps nothing alive.
class RoutineHandle {
public:
    bool IsRunning() const;
    /// Its scope guards run inside this call. A routine that ends itself runs on to its next wait.
    void Stop();

private:
    friend class Routines;
    std::weak_ptr<RoutineRun> run;
};

/// The routines of one world.
class Routines {
public:
    Routines();
    ~Routines();
    RoutineHandle Start(const WorldClock& clock, Ref<Living> owner, GameObject* object, Routine routine);
    void Step(const WorldClock& clock, RoutineWait::Kind moment);
    void EndAllOf(const GameObject& object);
    void EndAllOf(const Living& owner);
    void EndAll();

private:
    std::vector<std::shared_ptr<RoutineRun>> runs;
    int stepping = 0;
};

}  // namespace engine
