#pragma once

#include <utility>

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"

namespace game {

/// A variable that begins anew with another company: what one player of a device has chosen is nothing for the next.
///
///     static PerCompany<Dict<int32_t, int32_t>> lastChoices;    // then as a pointer that is never null: lastChoices->Find(draw)
template <class T>
class PerCompany {
public:
    T& operator*() const {
        auto& [company, value] = *own;
        if (std::exchange(company, Team()._id) != Team()._id) value = T();
        return value;
    }
    T* operator->() const { return &**this; }

private:
    PerWorld<std::pair<String, T>> own;
};

}  // namespace game
