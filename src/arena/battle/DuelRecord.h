#pragma once

namespace game {

struct DuelRecord {
    /// Brings the account's up to date after a duel. The servers have counted it, also for whoever has given up, and only they know whether
    /// today's has begun anew.
    static void Update();
};

}  // namespace game
