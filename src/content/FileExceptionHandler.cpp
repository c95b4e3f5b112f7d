/*
 * Runs a piece of file work up to six times, on a blocked thread or in a coroutine, and lets
 * ShouldRetryWithException decide from the exception's type whether another attempt is worth it.
 */
#include "content/FileExceptionHandler.h"

#include <chrono>
#include <system_error>
#include <thread>

#include "content/HttpFileDownloader.h"

namespace game {

bool FileExceptionHandler::IsDiskFullException(const Exception& exception) {
    const auto* error = exception.As<std::system_error>();
    // The quota error is compared by number because std::errc has no name for it.
    return error && (error->code() == std::errc::no_space_on_device || error->code().value() == EDQUOT);
}

bool FileExceptionHandler::ShouldRetryWithException(const Exception& exception) {
    if (exception.As<HttpFileDownloaderDifferentFileLengthException>()) return true;
    return exception.As<std::system_error>() && !IsDiskFullException(exception);
}

void FileExceptionHandler::InThread(const Func<void()>& work, const std::atomic<bool>& aborted) {
    for (int retried = 0;; ++retried) {
        try {
            return work();
        } catch (...) {
            // retried is 5 on the sixth attempt, so that failure is rethrown without another wait.
            if (retried == RetryFileExceptionCnt || aborted || !ShouldRetryWithException(Exception::Current())) throw;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(RetryFileExceptionDelayInMs));
    }
}

// work is taken by value: the coroutine lives on after the call and needs its own copy.
Routine FileExceptionHandler::InCoroutine(Func<void()> work) {
    for (int retried = 0;; ++retried) {
        try {
            work();
            co_return;
        } catch (...) {
            if (retried == RetryFileExceptionCnt || !ShouldRetryWithException(Exception::Current())) throw;
        }
        // Outside the handler, since C++ forbids co_await in a catch block.
        co_await Seconds(RetryFileExceptionDelayInSec);
    }
}

}  // namespace game
