#pragma once

#include <mutex>
#include <vector>

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

/// Brings work from other threads onto the main thread, which alone may touch the game.
///
/// The frame loop runs what was posted, once a frame and in the order of posting. What an action posts runs one frame later.
class MainThreadWorker {
public:
    /// Belongs to the thread that makes it.
    MainThreadWorker();
    /// The client's own. The main thread asks for it, and gives it to whatever thread will post.
    static MainThreadWorker& Instance();

    /// From any thread. An action that fails is logged, and those behind it run.
    void Queue(Func<void()> work);
    bool InMainThread() const;

    /// Once a frame. When the frames end, what still waits is never run.
    void RunPending();

private:
    const void* mainThread;
    std::mutex lock;
    std::vector<Func<void()>> mainThreadWorks;  // posted; under the lock
    std::vector<Func<void()>> tempWorks;        // being run
};

}  // namespace game
