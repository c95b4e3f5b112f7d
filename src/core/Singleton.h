#pragma once

#include "core/Game.h"
#include "engine/object/World.h"

namespace game {

/// A component that exists at most once in a world, on a hidden object of its own whose name begins with a tilde. Made at first use.
///
///     class ViewLoader : public Component, public Singleton<ViewLoader> { ... static constexpr const char* ObjectName = "~ViewLoader"; };
template <class T>
class Singleton {
public:
    /// Of the world that this thread is in: each client has its own.
    static T& Instance() {
        if (T* found = current.Get(); found && !found->IsDying()) return *found;
        World& world = World::Here();
        GameObject& object = world.Create(T::ObjectName);
        if constexpr (requires { T::DiesWithItsScene; }) (void)object;
        else world.Keep(object);
        T& made = object.Add<T>();
        current = &made;
        return made;
    }
    /// Tests for it without making it.
    static bool HasInstance() {
        const T* found = current.Get();
        return found && !found->IsDying();
    }

private:
    static inline PerWorld<Ref<T>> current;
};

}  // namespace game
