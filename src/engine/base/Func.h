#pragma once

#include <atomic>
#include <cstddef>
#include <type_traits>
#include <utility>

namespace engine {

template <class Signature>
class Func;
template <class... Args>
class Event;

/// What a Func calls, kept as long as anybody holds it. Not a template: so a new signature costs the compiler next to nothing.
class FuncTarget {
public:
    virtual ~FuncTarget() = default;

    class Held {
    public:
        Held() = default;
        explicit Held(FuncTarget* made) : target(made) {}
        Held(const Held& other) : target(other.target) {
            if (target) target->holders.fetch_add(1, std::memory_order_relaxed);
        }
        Held(Held&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
        Held& operator=(Held other) noexcept {
            std::swap(target, other.target);
            return *this;
        }
        ~Held() {
            if (target && target->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete target;
        }
        FuncTarget* Get() const { return target; }

    private:
        FuncTarget* target = nullptr;
    };

private:
    std::atomic<int> holders{1};
};

/// A callable held by value, which may be absent. Copies share what they captured.
///
/// Stands in for std::function, whose header costs more than most of ours together.
template <class R, class... Args>
class Func<R(Args...)> {
public:
    Func() = default;
    Func(std::nullptr_t) {}
    template <class F>
        requires(!std::is_same_v<std::decay_t<F>, Func> && std::is_invocable_r_v<R, std::decay_t<F>&, Args...>)
    Func(F&& f) : target(new Holder<std::decay_t<F>>(std::forward<F>(f))) {}

    explicit operator bool() const { return target.Get() != nullptr; }
    R operator()(Args... args) const {
        const FuncTarget::Held kept = target;  // the call may replace this very Func
        return static_cast<Target*>(kept.Get())->Call(std::forward<Args>(args)...);
    }

    /// Same captured callable, so a copy can be found again.
    friend bool operator==(const Func& a, const Func& b) { return a.target.Get() == b.target.Get(); }

private:
    template <class... Told>
    friend class Event;

    struct Target : FuncTarget {
        virtual R Call(Args... args) = 0;
    };
    template <class F>
    struct Holder final : Target {
        F f;
        explicit Holder(F&& value) : f(std::move(value)) {}
        explicit Holder(const F& value) : f(value) {}
        R Call(Args... args) override { return static_cast<R>(f(std::forward<Args>(args)...)); }
    };
    FuncTarget::Held target;
};

}  // namespace engine
