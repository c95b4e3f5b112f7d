#pragma once

#include "engine/base/Func.h"

namespace engine {

/// What every hook can be asked, whatever its signature.
class HookBase {
public:
    HookBase(const HookBase&) = delete;
    HookBase& operator=(const HookBase&) = delete;

    const char* const name;
    const char* const waitsFor;  // the feature that fills it
    virtual bool IsFilled() const = 0;

    static const HookBase* First() { return first; }
    const HookBase* Next() const { return next; }

protected:
    HookBase(const char* name, const char* waitsFor) : name(name), waitsFor(waitsFor), next(first) { first = this; }
    ~HookBase() = default;

private:
    static inline const HookBase* first = nullptr;
    const HookBase* next;
};

/// A question or an order to a feature that stands higher up, or doesn't exist yet: it fills the hook when the program starts. Until then
/// callers go by a neutral answer, which nobody notices; `client --hooks` therefore lists the empty ones.
///
///     static inline Hook<bool()> isHeld{"TimeEventSystem::isHeld", "battles"};
///
/// Lives as long as the program. What may well stay empty for ever is a plain Func.
template <class Signature>
class Hook final : public Func<Signature>, public HookBase {
public:
    Hook(const char* name, const char* waitsFor) : HookBase(name, waitsFor) {}
    using Func<Signature>::operator=;
    bool IsFilled() const override { return bool(*this); }
};

/// Fills hooks when the program starts. A feature has one in the file that knows what to fill them with:
///
///     const Fills ways([] { Ways::raid = [] { ArenaUtil::MoveToRaidViewFromNonArenaViews(); }; });
struct Fills {
    explicit Fills(void (*fill)()) { fill(); }
};

}  // namespace engine
