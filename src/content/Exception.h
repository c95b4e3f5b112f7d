#pragma once

#include <concepts>
#include <exception>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace engine {
class Routine;
}

namespace game {

/// What went wrong, kept and handed on; an empty one is success. Its class says what kind of failure it is.
class Exception {
public:
    Exception() = default;
    Exception(std::nullptr_t) {}
    template <std::derived_from<std::exception> E>
    Exception(E failure) : Exception(std::make_exception_ptr(std::move(failure))) {}
    /// The one being handled; for catch blocks.
    static Exception Current() { return Exception(std::current_exception()); }
    static Exception Of(std::exception_ptr failure) { return failure ? Exception(std::move(failure)) : Exception(); }

    explicit operator bool() const { return what != nullptr; }
    const char* Message() const { return what ? what->what() : ""; }
    /// Null when it is of another kind.
    template <class E>
    const E* As() const {
        return dynamic_cast<const E*>(what);
    }
    /// "WebException"
    String TypeName() const;
    [[noreturn]] void Throw() const { std::rethrow_exception(held); }

private:
    explicit Exception(std::exception_ptr failure);
    std::exception_ptr held;
    const std::exception* what = nullptr;  // lives in `held`
};

/// Starts work that belongs to no object, and says at its end how it went. Work without waits ends inside this call.
void StartAndReport(Routine work, Func<void(const Exception&)> callback);

}  // namespace game
