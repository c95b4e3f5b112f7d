/*
 * Runs a download until it succeeds, fails for good or is aborted, and tells early whether the
 * device has a network at all. Run and Abort share _abort and the current result: Run looks at the
 * flag between its waits, and Abort also passes the wish on to the result under way.
 */
#include "content/WebExceptionHandler.h"

#include <ifaddrs.h>
#include <net/if.h>

#include "content/FileExceptionHandler.h"

namespace game {

bool WebExceptionHandler::ShouldRetryWithException(const Exception& exception) {
    // An unknown host name isn't tried again; what is no web error is judged by the rules for
    // files.
    if (const auto* web = exception.As<WebException>()) return web->status != WebException::Status::NameResolutionFailure;
    return FileExceptionHandler::ShouldRetryWithException(exception);
}

Routine WebExceptionHandler::CoroutineHandler::Run() {
    for (int retried = 0;; ++retried) {
        if (_abort) throw HttpFileDownloaderAbortException();
        // A delegate that gives null costs no attempt; only finished downloads that failed are
        // counted.
        while (!(_downloadResult = _downloadDelegate())) {
            co_await NextFrame();
            if (_abort) throw HttpFileDownloaderAbortException();
        }
        co_await Until([result = _downloadResult] { return result->IsDone(); });
        const Exception& exception = _downloadResult->GetException();
        if (!exception) co_return;
        // The count starts at 0, so with a limit of 5 the sixth failure is thrown.
        if (_abort || retried == RetryWebExceptionCnt || !ShouldRetryWithException(exception)) exception.Throw();
        // In short steps, so that nobody who gives up has to wait. In real time: a paused game still downloads.
        for (int i = 0; i < 10 && !_abort; ++i) co_await UnscaledSeconds(RetryWebExceptionDelay / 10);
    }
}

void WebExceptionHandler::CoroutineHandler::Abort() {
    _abort = true;
    if (_downloadResult) _downloadResult->Abort();
}

void InternetNotRechableException::Check(std::string_view url) {
    // With "://" in front, only the host matches, not a "localhost" further on in the path.
    for (const char* here : {"://127.", "://localhost", "://[::1]"})
        if (url.find(here) != url.npos) return;
    ifaddrs* all = nullptr;
    // If the interfaces can't be listed, a network is assumed and the request itself will show.
    if (getifaddrs(&all) != 0) return;
    bool found = false;
    for (const ifaddrs* i = all; i; i = i->ifa_next)
        found |= i->ifa_addr && (i->ifa_flags & IFF_RUNNING) && !(i->ifa_flags & IFF_LOOPBACK) &&
                 (i->ifa_addr->sa_family == AF_INET || i->ifa_addr->sa_family == AF_INET6);
    // Freed before the throw, which would otherwise leak the list.
    freeifaddrs(all);
    if (!found) throw InternetNotRechableException();
}

}  // namespace game
