#pragma once

namespace game {

class IActor;
class NetworkService;

/// What the player sees of his own heroes' fate in a live battle: the same after a blow, on his return into the battle, and when a line
/// was mended.
struct OwnFate {
    /// One of his lies there. When it was the last, the picture turns grey around him, and the player decides whether he comes back; who
    /// can't, only watches.
    static void Fell(NetworkService& service, IActor& hero);
    /// The colours come back, and the camera is his.
    static void Stands(IActor& hero);
    /// Everybody was made anew: as his heroes are now.
    static void Show(NetworkService& service);
};

}  // namespace game
