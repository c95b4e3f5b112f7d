#pragma once

namespace game {

class NetworkService;

/// What no server knows of the player's heroes: how far their skills have loaded, and what they have gathered. They go with a broken line,
/// and go on where they were once it is mended.
struct OwnProgress {
    /// The line has broken, and takes along all whom it has brought.
    static void Keep(const NetworkService& service);
    static void GiveBack();
    static void Forget();
};

}  // namespace game
