#pragma once

#include <atomic>

#include "content/Exception.h"
#include "engine/object/Routine.h"

namespace game {

/// Runs file work again when it failed in a way that may pass: a folder that isn't there yet, an access refused for the moment.
///
/// Six attempts, a second apart. What fails for good is thrown as it is.
class FileExceptionHandler {
public:
    static constexpr int RetryFileExceptionCnt = 5;
    static constexpr int RetryFileExceptionDelayInMs = 1000;
    static constexpr float RetryFileExceptionDelayInSec = 1.0f;

    /// Sleeps between the attempts: for worker threads. No further attempt once `aborted`.
    static void InThread(const Func<void()>& work, const std::atomic<bool>& aborted);
    /// Lets frames pass between them: `co_await FileExceptionHandler::InCoroutine(...)`. Without a failure there is no wait.
    static Routine InCoroutine(Func<void()> work);

    static bool ShouldRetryWithException(const Exception& exception);
    static bool IsDiskFullException(const Exception& exception);
};

}  // namespace game
