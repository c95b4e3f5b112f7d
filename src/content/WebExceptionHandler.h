#pragma once

#include "content/HttpFileDownloader.h"
#include "engine/object/Routine.h"

namespace game {

/// Downloads again what failed on its way: six attempts, three seconds apart.
///
///     const auto web = WebExceptionHandler::InCoroutine([=] { return HttpFileDownloader::DownloadToBuffer(url, 0); });
///     co_await web->Run();
///     use(web->DownloadResult()->Bytes());
class WebExceptionHandler {
public:
    static constexpr int RetryWebExceptionCnt = 5;
    static constexpr float RetryWebExceptionDelay = 3.0f;

    class CoroutineHandler {
    public:
        /// While `start` gives nothing it is asked again in each frame.
        explicit CoroutineHandler(Func<Ptr<IDownloadResult>()> start) : _downloadDelegate(std::move(start)) {}
        /// Waits for a good answer; what fails for good is thrown.
        Routine Run();
        /// Run then ends with HttpFileDownloaderAbortException.
        void Abort();
        /// Of the attempt that runs, or ran last. Null before the first.
        const Ptr<IDownloadResult>& DownloadResult() const { return _downloadResult; }

    private:
        Func<Ptr<IDownloadResult>()> _downloadDelegate;
        Ptr<IDownloadResult> _downloadResult;
        bool _abort = false;
    };

    static Ptr<CoroutineHandler> InCoroutine(Func<Ptr<IDownloadResult>()> start) {
        return std::make_shared<CoroutineHandler>(std::move(start));
    }
    static bool ShouldRetryWithException(const Exception& exception);
};

class InternetNotRechableException : public std::runtime_error {
public:
    InternetNotRechableException() : std::runtime_error("Not rechable.") {}
    /// Throws itself when this device has no network that could lead to `url`. Servers on this machine need none.
    static void Check(std::string_view url);
};

}  // namespace game
