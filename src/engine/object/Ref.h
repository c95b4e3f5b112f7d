#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>

namespace engine {

/// Whatever may be destroyed while others hold on to it: objects and components. Used by the main thread only.
class Living {
public:
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living();

    /// Marked for destruction: still usable until the frame's end, but found by no look-up.
    bool IsDying() const { return dying; }

protected:
    Living();
    bool dying = false;

private:
    template <class T>
    friend class Ref;
    uint32_t slot;
};

/// Thrown by use through a reference whose object is gone. The callback that did it ends; the game goes on.
class AbsentReference : public std::logic_error {
public:
    AbsentReference() : std::logic_error("use of an object that no longer exists") {}
};

namespace detail {
extern uint32_t* lifeGenerations;  // by slot; raised when the slot's object is gone
[[noreturn]] void ThrowAbsent();
}  // namespace detail

/// Refers to an object or component, by its class, a base or an interface, and reads as absent once that is gone.
///
/// Two references to one destroyed object stay equal.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        const Living* living;
        if constexpr (std::is_base_of_v<Living, T>) living = target;
        else living = dynamic_cast<const Living*>(target);  // an interface
        object = target;
        slot = living->slot;
        generation = detail::lifeGenerations[slot];
    }
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : object(other.object), slot(other.slot), generation(other.generation) {}

    /// Null when absent.
    T* Get() const { return object && detail::lifeGenerations[slot] == generation ? object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target) [[unlikely]]
            detail::ThrowAbsent();
        return *target;
    }
    /// Was ever set, whether or not the object still exists.
    bool IsSet() const { return object != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.slot == b.slot && a.generation == b.generation; }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    template <class U>
    friend class Ref;
    T* object = nullptr;
    uint32_t slot = 0, generation = 0;
};

}  // namespace engine
