#pragma once

#include <atomic>
#include <mutex>

#include "engine/base/Ptr.h"

namespace game {

/// What is worked out from a record's own rows, on first use, which may come from several threads at once. It goes with the record; a copy
/// works out its own.
template <class T>
class Cached {
public:
    Cached() = default;
    Cached(const Cached&) {}
    Cached& operator=(const Cached&) {
        Drop();
        return *this;
    }

    template <class Make>
    const T& Get(Make make) const {
        if (const T* known = made.load(std::memory_order_acquire)) return *known;
        auto fresh = std::make_shared<T>(make());
        const std::lock_guard lock(making);
        if (!value) {
            value = std::move(fresh);
            made.store(value.get(), std::memory_order_release);
        }
        return *value;
    }
    /// Only where nobody else reads the record.
    void Drop() {
        made = nullptr;
        value.reset();
    }

private:
    static inline std::mutex making;
    mutable std::shared_ptr<T> value;
    mutable std::atomic<const T*> made = nullptr;
};

}  // namespace game
