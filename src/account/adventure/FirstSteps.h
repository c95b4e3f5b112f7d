#pragma once

#include <cstdint>

namespace game {

struct TeamSchema;

/// A company learns to walk before events begin for it, and before their wall covers its way home.
struct FirstSteps {
    static bool AreDone(const TeamSchema& team);
    static int64_t CountLamps(const TeamSchema& team);  // that burn
};

}  // namespace game
