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

    Subscription Add(Handler handler) { return AddEntry(Ref<Living>(), std::move(handler), false); }
    Subscription Add(const Living* owner, Handler handler) {
        return AddEntry(Ref<Living>(const_cast<Living*>(owner)), std::move(handler), true);
    }

    void Remove(Subscription subscription) {
        if (!state || !subscription.id) return;
        for (Entry& entry : state->entries)
            if (entry.id == subscription.id) entry.id = 0;
        state->Tidy();
    }
    void RemoveAllOf(const Living* owner) {
        if (!state) return;
        for (Entry& entry : state->entries)
            if (entry.owned && entry.owner == Ref<Living>(const_cast<Living*>(owner))) entry.id = 0;
        state->Tidy();
    }
    void Clear() {
        if (!state) return;
        for (Entry& entry : state->entries) entry.id = 0;
        state->Tidy();
    }

    bool IsEmpty() const {
        if (state)
            for (const Entry& entry : state->entries)
                if (entry.id && (!entry.owned || entry.owner)) return false;
        return true;
    }

    void operator()(Args... args) const {
        if (!state || state->entries.empty()) return;
        const std::shared_ptr<State> kept = state;
        ++kept->depth;
        for (size_t i = 0, count = kept->entries.size(); i < count; ++i) {
            const Entry& entry = kept->entries[i];
            if (!entry.id || (entry.world && entry.world != WorldValues::Place())) continue;
            if (entry.owned) {
                const Living* owner = entry.owner.Get();
                if (!owner || owner->IsDying()) continue;
            }
            const Handler handler = entry.handler;  // the list may grow during the call
            Guarded("event handler", [&] { handler(args...); });
        }
        --kept->depth;
        kept->Tidy();
    }

private:
    struct Entry {
        Handler handler;
        Ref<Living> owner;
        const void* world;  // null: all of them
        uint32_t id;
        bool owned;
    };
    struct State {
        std::vector<Entry> entries;
        uint32_t lastId = 0;
        int depth = 0;

        void Tidy() {
            if (depth) return;
            std::erase_if(entries, [](const Entry& e) { return !e.id || (e.owned && !e.owner); });
        }
    };

    Subscription AddEntry(Ref<Living> owner, Handler handler, bool owned) {
        if (!state) state = std::make_shared<State>();
        state->entries.push_back({std::move(handler), owner, WorldValues::Place(), ++state->lastId, owned});
        return {state->lastId};
    }

    std::shared_ptr<State> state;
};

}  // namespace engine
