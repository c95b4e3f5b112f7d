#pragma once

#include <algorithm>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {

/// Who wants something kept as it is. Each counts once, and no longer than it lives, however it ends.
class Holders {
public:
    /// False when it held already.
    bool Add(const Living& holder) {
        const Ref<Living> added = const_cast<Living*>(&holder);
        if (std::find(holders.begin(), holders.end(), added) != holders.end()) return false;
        holders.push_back(added);
        return true;
    }
    bool Remove(const Living& holder) { return std::erase(holders, Ref<Living>(const_cast<Living*>(&holder))) > 0; }
    /// Forgets those who have ended, and says how many did.
    size_t Tidy() {
        return std::erase_if(holders, [](const Ref<Living>& holder) { return !holder || holder->IsDying(); });
    }
    bool IsEmpty() const { return holders.empty(); }

private:
    std::vector<Ref<Living>> holders;
};

}  // namespace engine
