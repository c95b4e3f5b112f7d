#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

namespace engine {

template <class Signature>
class Func;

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
    Func(F&& f) : target(std::make_shared<Holder<std::decay_t<F>>>(std::forward<F>(f))) {}

    explicit operator bool() const { return target != nullptr; }
    R operator()(Args... args) const {
        const std::shared_ptr<Target> kept = target;  // the call may replace this very Func
        return kept->Call(std::forward<Args>(args)...);
    }

    /// Same captured callable, so a copy can be found again.
    friend bool operator==(const Func& a, const Func& b) { return a.target == b.target; }

private:
    struct Target {
        virtual ~Target() = default;
        virtual R Call(Args... args) = 0;
    };
    template <class F>
    struct Holder final : Target {
        F f;
        explicit Holder(F&& value) : f(std::move(value)) {}
        explicit Holder(const F& value) : f(value) {}
        R Call(Args... args) override { return static_cast<R>(f(std::forward<Args>(args)...)); }
    };
    std::shared_ptr<Target> target;
};

}  // namespace engine
