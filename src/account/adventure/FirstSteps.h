#pragma once

namespace game {

struct TeamSchema;

/// A company learns to walk before events begin for it, and before their wall covers its way home.
struct FirstSteps {
    static bool AreDone(const TeamSchema& team);
};

}  // namespace game
