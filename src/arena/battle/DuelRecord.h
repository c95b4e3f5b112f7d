#pragma once

namespace game {

class NetworkService;

struct DuelRecord {
    /// No round is left that could change it: the last one's mark is seen, and the report follows.
    static bool IsDecided(const NetworkService& line);
    /// Brings the account's up to date after a duel. The servers have counted it, also for whoever has given up, and only they know whether
    /// today's has begun anew.
    static void Update();
};

}  // namespace game
