#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

// The account keeps its records in lists, where a member tells them apart. Servers may send null among them.

template <class T, class Is>
Ptr<T> FirstRecord(const List<Ptr<T>>& records, Is is) {
    for (const Ptr<T>& record : records)
        if (record && is(*record)) return record;
    return nullptr;
}

/// The first whose `key` is `value`; null when there is none.
template <class T, class Owner, class Key, class Value>
Ptr<T> FindRecord(const List<Ptr<T>>& records, Key Owner::* key, const Value& value) {
    for (const Ptr<T>& record : records)
        if (record && (*record).*key == value) return record;
    return nullptr;
}

/// Takes the first one out.
template <class T, class Owner, class Key, class Value>
bool RemoveRecord(List<Ptr<T>>& records, Key Owner::* key, const Value& value) {
    for (auto at = records.begin(); at != records.end(); ++at) {
        if (!*at || !((**at).*key == value)) continue;
        records.erase(at);
        return true;
    }
    return false;
}

/// In the place of the one with the same key, or at the end.
template <class T, class Owner, class Key>
void PutRecord(List<Ptr<T>>& records, Key Owner::* key, const Ptr<T>& fresh) {
    for (Ptr<T>& record : records) {
        if (!record || !((*record).*key == (*fresh).*key)) continue;
        record = fresh;
        return;
    }
    records.push_back(fresh);
}

}  // namespace game
