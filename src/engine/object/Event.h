#pragma once

#include <memory>
#include <vector>

#include "engine/base/Func.h"
#include "engine/base/Guard.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Ref.h"

namespace engine {

/// What Add gives, to take a handler away again.
struct Subscription {
    uint32_t id = 0;
};

/// What an Event keeps, whatever it tells: its handlers, and who of them hears.
class EventHandlers {
public:
    Subscription Add(Ref<Living> owner, bool owned, FuncTarget::Held handler);
    void Remove(Subscription subscription);
    void RemoveAllOf(const Living* owner);
    void Clear();
    bool IsEmpty() const;

    /// `call` runs each handler that hears what is told now.
    void Tell(void (*call)(FuncTarget& handler, void* arguments), void* arguments) const;

private:
    struct Entry {
        FuncTarget::Held handler;
        Ref<Living> owner;
        const void* world;  // null: all of them
        uint32_t id;
        bool owned;
    };
    struct State;
    std::shared_ptr<State> state;
};

/// Tells many. Handlers run in the order in which they were added, each under its own guard.
///
/// Adding and removing inside a call is safe: new handlers run from the next call on, removed ones no more.
/// A handler added with an owner ends with it. The event may be destroyed inside its own call.
///
/// Events that are told to whoever likes to hear are one for the whole process: a handler added in a world hears only what is told in it,
/// never of another client's account. Handlers of static objects, added before there is any world, hear everything.
template <class... Args>
class Event {
public:
    using Handler = Func<void(Args...)>;

    Subscription Add(Handler handler) { return handlers.Add(Ref<Living>(), false, std::move(handler).target); }
    Subscription Add(const Living* owner, Handler handler) {
        return handlers.Add(Ref<Living>(const_cast<Living*>(owner)), true, std::move(handler).target);
    }

    void Remove(Subscription subscription) { handlers.Remove(subscription); }
    void RemoveAllOf(const Living* owner) { handlers.RemoveAllOf(owner); }
    void Clear() { handlers.Clear(); }
    bool IsEmpty() const { return handlers.IsEmpty(); }

    void operator()(Args... args) const {
        const auto call = [&](FuncTarget& handler) { static_cast<typename Handler::Target&>(handler).Call(args...); };
        handlers.Tell([](FuncTarget& handler, void* arguments) { (*static_cast<decltype(call)*>(arguments))(handler); },
                      const_cast<void*>(static_cast<const void*>(&call)));
    }

private:
    EventHandlers handlers;
};

}  // namespace engine
