#pragma once

#include "engine/base/Ptr.h"

namespace game {

/// What is worked out from a record's own rows, on first use. It goes with the record; a copy works out its own.
template <class T>
class Cached {
public:
    Cached() = default;
    Cached(const Cached&) {}
    Cached& operator=(const Cached&) {
        value.reset();
        return *this;
    }

    template <class Make>
    const T& Get(Make make) const {
        if (!value) value = std::make_shared<T>(make());
        return *value;
    }
    void Drop() { value.reset(); }

private:
    mutable std::shared_ptr<T> value;
};

}  // namespace game
