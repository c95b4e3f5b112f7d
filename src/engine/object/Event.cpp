/*
 * Keeps the handlers of an event and calls those that may hear it. Add enters a handler with its
 * owner and the world it was added in; Remove, RemoveAllOf and Clear just set ids to 0, and
 * State::Tidy drops such entries. Tell raises depth while it walks the list, which holds Tidy
 * back, so indices stay valid whatever the handlers do to the list.
 */
#include "engine/object/Event.h"

#include <algorithm>
#include <atomic>
#include <utility>
#include <vector>

namespace engine {

struct EventHandlers::State {
    std::vector<Entry> entries;
    std::atomic<bool> isForAll = false;  // somebody hears what is told in no world
    uint32_t lastId = 0;
    int depth = 0;

    void Tidy() {
        // Some Tell is still walking the entries, perhaps several nested ones; the outermost
        // tidies when it is done.
        if (depth) return;
        const auto isOver = [](const Entry& e) { return !e.id || (e.owned && !e.owner); };
        const auto first = std::ranges::find_if(entries, isOver);
        if (first == entries.end()) return;
        std::vector<Entry> over;  // a handler may hold the last of somebody who leaves this event, too: he finds the list in order
        auto to = first;
        for (auto entry = first; entry != entries.end(); ++entry)
            if (isOver(*entry)) over.push_back(std::move(*entry));
            else *to++ = std::move(*entry);
        entries.erase(to, entries.end());
    }
};

Subscription EventHandlers::Add(Ref<Living> owner, bool owned, FuncTarget::Held handler) {
    if (!state) state = std::make_shared<State>();
    if (!WorldValues::Place()) state->isForAll = true;
    if (state->entries.size() == state->entries.capacity()) state->Tidy();  // what is seldom told would keep all who ever listened
    // Ids start at 1, because 0 marks an entry as removed.
    state->entries.push_back({std::move(handler), owner, WorldValues::Place(), ++state->lastId, owned});
    return {state->lastId};
}

void EventHandlers::Remove(Subscription subscription) {
    if (!state || !subscription.id) return;
    for (Entry& entry : state->entries)
        if (entry.id == subscription.id) entry.id = 0;
    state->Tidy();
}

void EventHandlers::RemoveAllOf(const Living* owner) {
    if (!state) return;
    for (Entry& entry : state->entries)
        if (entry.owned && entry.owner == Ref<Living>(const_cast<Living*>(owner))) entry.id = 0;
    state->Tidy();
}

void EventHandlers::Clear() {
    if (!state) return;
    for (Entry& entry : state->entries) entry.id = 0;
    state->Tidy();
}

bool EventHandlers::IsEmpty() const {
    if (state)
        for (const Entry& entry : state->entries)
            if (entry.id && (!entry.owned || entry.owner)) return false;
    return true;
}

void EventHandlers::Tell(void (*call)(FuncTarget&, void*), void* arguments) const {
    if (!state || (!WorldValues::Place() && !state->isForAll) || state->entries.empty()) return;  // servers leave clients' lists alone
    // A handler may destroy the event, and state with it; this copy keeps the list alive until the
    // walk ends.
    const std::shared_ptr<State> kept = state;
    ++kept->depth;
    // The count is taken once, so handlers added meanwhile wait for the next Tell. An index
    // survives the vector's growth, where an iterator would not.
    for (size_t i = 0, count = kept->entries.size(); i < count; ++i) {
        const Entry& entry = kept->entries[i];
        if (!entry.id || (entry.world && entry.world != WorldValues::Place())) continue;
        if (entry.owned) {
            const Living* owner = entry.owner.Get();
            if (!owner || owner->IsDying()) continue;
        }
        const FuncTarget::Held handler = entry.handler;  // the list may grow during the call
        if (handler.Get()) Guarded("event handler", [&] { call(*handler.Get(), arguments); });
    }
    --kept->depth;
    kept->Tidy();
}

}  // namespace engine
