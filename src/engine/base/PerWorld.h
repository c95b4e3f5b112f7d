#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

class World;
template <class T>
class Ref;

/// The PerWorld variables of one world.
class WorldValues {
public:
    /// Which of the values: a number that is given at first use.
    using Slot = std::atomic<uint32_t>;

    /// Without a world: those of the process.
    explicit WorldValues(World* owner) : world(owner) {}
    ~WorldValues();
    WorldValues(const WorldValues&) = delete;

    /// Of the world that this thread is in; the process's where it is in none.
    static WorldValues& Here() { return current ? *current : OfProcess(); }
    static WorldValues& OfProcess();
    /// Where this thread is; null for in no world.
    static WorldValues* Place() { return current; }

    /// This thread is in this world from now on, but for scopes. When it ends, the thread is where it was before.
    void Enter();

    /// As long as it lives, this thread is in another world, or in none.
    class Scope {
    public:
        explicit Scope(WorldValues* there) : before(std::exchange(current, there)) {}
        ~Scope() { current = before; }
        Scope(const Scope&) = delete;

    private:
        WorldValues* before;
    };

    void* Find(const Slot& slot) const { return values[slot.load(std::memory_order_relaxed)].load(std::memory_order_acquire); }
    /// What is there, or else what `make` makes of `context`.
    void* Make(Slot& slot, void* (*make)(void* context), void* context, void (*end)(void* value));
    void End(const Slot& slot);
    void EndAll();  // the latest first

private:
    struct Kept {
        uint32_t slot;
        void (*end)(void* value);
    };
    void End(Kept which);
    void EndLatest();
    void Leave();

    static constexpr uint32_t Most = 512;
    static constinit thread_local WorldValues* current;

    friend class World;
    World* const world;
    std::atomic<void*> values[Most] = {};  // never moves: threads that work for the world ask for what is there. The first stays empty
    std::vector<Kept> kept;                // in the order in which they were made
    WorldValues* outer = nullptr;          // entered before this one, and not ended yet
};

/// A variable of which each world has its own: what would be a global if a process had one client only, or one battle.
///
///     static inline PerWorld<Ref<HudRoot>> instance;    // then as a Ref: instance = this; if (instance) instance->Refresh();
///     static PerWorld<std::vector<Row>> rows;           // then as a pointer that is never null: rows->clear();
///
/// Which world that is, World::Scope says. Each value is made at first use and ends with its world.
template <class T>
class PerWorld {
public:
    constexpr PerWorld() = default;
    PerWorld(const PerWorld&) = delete;

    /// Null while this world has none.
    T* Find() const { return static_cast<T*>(WorldValues::Here().Find(slot)); }
    T& operator*() const {
        return Get([] { return std::make_unique<T>(); });
    }
    T* operator->() const { return &**this; }
    /// For what isn't made without arguments: `make` returns a unique_ptr.
    template <class Make>
    T& Get(Make&& make) const {
        return GetIn(WorldValues::Here(), make);
    }
    template <class Make>
    T& GetIn(WorldValues& world, Make&& make) const {
        if (void* found = world.Find(slot)) return *static_cast<T*>(found);
        return *static_cast<T*>(world.Make(slot, [](void* how) -> void* {
            return (*static_cast<std::remove_reference_t<Make>*>(how))().release();
        }, const_cast<void*>(static_cast<const void*>(&make)), [](void* value) { delete static_cast<T*>(value); }));
    }
    /// The next use makes a new one.
    void End() const { WorldValues::Here().End(slot); }

private:
    mutable WorldValues::Slot slot = 0;
};

template <class T>
class PerWorld<Ref<T>> {
public:
    constexpr PerWorld() = default;
    PerWorld(const PerWorld&) = delete;

    const PerWorld& operator=(const Ref<T>& target) const {
        Own() = target;
        return *this;
    }
    T* Get() const {
        const Held* found = held.Find();
        return found ? found->ref.Get() : nullptr;
    }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &*Own(); }
    T& operator*() const { return *Own(); }
    operator const Ref<T>&() const { return Own(); }
    friend bool operator==(const PerWorld& a, const T* b) { return a.Get() == b; }

private:
    struct Held {
        Ref<T> ref;
    };
    Ref<T>& Own() const { return held->ref; }
    PerWorld<Held> held;
};

}  // namespace engine
