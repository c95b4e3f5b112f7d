/*
 * Downloads over HTTP into a file, into memory or as headers alone. Start sends the request with a
 * DownloadState as its receiver; OnHead, OnBody and OnEnd then run on the network's thread, while
 * callers look at the same state through a Download. A failure in these callbacks is kept in the
 * state's exception for the caller to find. File downloads also stand in one table, so that
 * callers with the same destPath share a transfer; its lock guards the table and the count of
 * users.
 */
#include "content/HttpFileDownloader.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <mutex>
#include <system_error>
#include <utility>
#include <vector>

#include "engine/base/LetterCase.h"
#include "engine/net/Http.h"
#include "engine/text/Format.h"

namespace game {
namespace {

constexpr int64_t LongestUnlisted = 64 << 20;  // bytes of lists, banners and terms, whose length nobody promised

enum class StreamType { None, File, Memory };

// Reads errno, so call it straight after the system call that failed.
// FileExceptionHandler::ShouldRetryWithException accepts such an error unless the disk is full.
[[noreturn]] void Fail(const char* what, const String& path) {
    throw std::system_error(errno, std::generic_category(), std::string(what) + " " + path);
}

/// Receives on the network's thread. File work is tried once there, since all other transfers wait meanwhile: what may pass
/// is left to the next attempt at the whole download.
struct DownloadState : HttpReceiver {
    const StreamType streamType;
    const String url, destPath;
    const int64_t requiredLength;
    std::shared_ptr<HttpTransfer> transfer;
    int users = 0;  // under the lock of the downloads' table

    // The network thread's until the transfer is done.
    Exception exception;
    std::string bytes;
    int file = -1;

    DownloadState(StreamType type, const String& u, const String& dest, int64_t required)
        : streamType(type), url(u), destPath(dest), requiredLength(required) {}
    ~DownloadState() override { Close(); }

    String TempPath() const { return destPath + "._"; }
    void Close() {
        if (file >= 0) ::close(file);
        file = -1;
    }

    /// Keeps the first failure.
    template <class F>
    bool Try(F&& step) {
        // After a failure each later step is skipped and gives false, so OnEnd can neither hide
        // the first cause nor rename a file that missed a part.
        if (exception) return false;
        try {
            step();
        } catch (...) {
            exception = Exception::Current();
        }
        return !exception;
    }

    bool OnHead(const HttpTransfer& answer) override {
        return Try([&] {
            using Status = WebException::Status;
            if (answer.Status() != 200)
                throw WebException(Status::ProtocolError, Format("The remote server returned an error: ({0}) {1}", answer.Status(),
                                                                 HttpStatusName(answer.Status())));
            // Redirects are followed, so the final address is checked before a byte is stored.
            if (!HttpFileDownloader::IsSamePlace(url, answer.FinalUrl())) throw HttpFileDownloaderRedirectException(answer.FinalUrl());
            if (streamType == StreamType::None) return;
            // Without a positive length OnEnd would have nothing to compare the file with.
            if (answer.Length() <= 0) throw WebException(Status::UnknownError, "Content-Length is zero");
            if (requiredLength != 0 && answer.Length() != requiredLength)
                throw WebException(Status::UnknownError, "Content-Length is different from required length");
            // Up to 67,108,864 bytes pass, one more is refused, and this before memory is reserved
            // for them.
            if (requiredLength == 0 && answer.Length() > LongestUnlisted)
                throw WebException(Status::UnknownError, "Content-Length is too large");
            if (streamType == StreamType::Memory) {
                bytes.reserve(size_t(answer.Length()));
                return;
            }
            std::filesystem::create_directories(std::filesystem::path(destPath.c_str()).parent_path());
            // O_TRUNC throws away what a broken attempt left under the temporary name. destPath
            // itself isn't touched before OnEnd.
            file = ::open(TempPath().c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
            if (file < 0) Fail("can't create", TempPath());
        });
    }

    bool OnBody(std::string_view part) override {
        return Try([&] {
            if (streamType == StreamType::Memory) bytes += part;
            // write may take less than it is offered: if it takes 4,096 of 10,000 bytes, the loop
            // goes on with the last 5,904. After EINTR nothing was taken and the same bytes are
            // offered again.
            while (streamType == StreamType::File && !part.empty()) {
                const ssize_t put = ::write(file, part.data(), part.size());
                if (put < 0 && errno != EINTR) Fail("can't write", TempPath());
                if (put > 0) part.remove_prefix(size_t(put));
            }
        });
    }

    void OnEnd(const HttpTransfer& answer) override {
        Try([&] { ThrowFailureOf(answer); });
        if (streamType == StreamType::File)
            Try([&] {
                struct stat facts{};
                if (::fstat(file, &facts) != 0) Fail("can't read", TempPath());
                if (facts.st_size != answer.Length()) throw HttpFileDownloaderDifferentFileLengthException(facts.st_size, answer.Length());
                // file becomes -1 first, so that Close() doesn't close the descriptor a second
                // time when close reports an error. That error counts, as it may be the first news
                // of a write that failed.
                if (const int closing = std::exchange(file, -1); ::close(closing) != 0) Fail("can't write", TempPath());
                // The temporary file lies in the same folder, so rename swaps it in as one step: a
                // reader of destPath finds the old file or the whole new one.
                if (::rename(TempPath().c_str(), destPath.c_str()) != 0) Fail("can't replace", destPath);
            });
        Close();
    }

    static void ThrowFailureOf(const HttpTransfer& answer) {
        using Status = WebException::Status;
        const auto web = [&](Status status) { throw WebException(status, answer.Error()); };
        switch (answer.Failure()) {
            case HttpFailure::None:
                return;
            case HttpFailure::Aborted:
                throw HttpFileDownloaderAbortException();
            case HttpFailure::ShortBody:
                throw HttpFileDownloaderDifferentContentLengthException(answer.Received(), answer.Length());
            case HttpFailure::UnknownHost:
                return web(Status::NameResolutionFailure);
            case HttpFailure::NoConnection:
                return web(Status::ConnectFailure);
            case HttpFailure::NotTrusted:
                return web(Status::TrustFailure);
            case HttpFailure::TimedOut:
                return web(Status::Timeout);
            case HttpFailure::Broken:
                return web(Status::ReceiveFailure);
            default:
                return web(Status::UnknownError);
        }
    }
};

/// Files being written.
struct Downloads {
    std::mutex lock;
    std::vector<Ptr<DownloadState>> running;

    static Downloads& Instance() {
        static Downloads downloads;
        return downloads;
    }
};

/// What one of those who wait for a download holds.
class Download : public IDownloadResult {
public:
    explicit Download(Ptr<DownloadState> s) : state(std::move(s)) {}

    bool IsDone() const override { return aborted || state->transfer->IsDone(); }
    // state->exception is the network thread's until the transfer is done, so ask IsDone first.
    // After an abort this holder gets its own exception, which others sharing the state don't see.
    const Exception& GetException() const override { return aborted ? aborted : state->exception; }
    const String& Url() const override { return state->url; }
    int64_t DownloadedLength() const override { return state->transfer->Received(); }
    int64_t ContentsLength() const override {
        return state->streamType == StreamType::None ? 0 : std::max<int64_t>(0, state->transfer->Length());
    }
    const std::string& Bytes() const override { return state->bytes; }
    std::string_view Header(std::string_view name) const override { return state->transfer->Header(name); }

    void Abort() override {
        // A second call stops here, so each holder gives back its place in users only once. With
        // two holders, the first one's Abort takes users from 2 to 1 and the transfer runs on; the
        // other's ends it.
        if (IsDone()) return;
        aborted = HttpFileDownloaderAbortException();
        const std::lock_guard guard(Downloads::Instance().lock);
        if (--state->users == 0) state->transfer->Abort();  // nobody else waits for it
    }

private:
    Ptr<DownloadState> state;
    Exception aborted;
};

Ptr<DownloadState> Start(StreamType type, const String& url, const String& destPath, int64_t requiredLength) {
    auto state = std::make_shared<DownloadState>(type, url, destPath, requiredLength);
    state->users = 1;
    HttpRequest request;
    request.method = type == StreamType::None ? HttpRequest::Method::Head : HttpRequest::Method::Get;
    request.url = url;
    request.connectTimeout = HttpFileDownloader::Timeout;
    // No limit here, so a long download that keeps moving isn't cut off; idleTimeout is for one
    // that has stalled.
    request.readTimeout = INFINITY;
    request.idleTimeout = HttpFileDownloader::IdleTimeout;
    request.followRedirects = true;
    request.maxLength = 0;  // the receiver weighs what is announced
    request.receiver = state;
    state->transfer = SendHttp(std::move(request));
    return state;
}

struct Address {
    std::string host, path;  // lower-case

    // Scheme, port, query and fragment are dropped: "Host:443/A/b?x" gives host "host" and path
    // "/a/b", and a bare "Host" gets the path "/". The query goes before the slash is looked for,
    // since it may hold slashes of its own.
    explicit Address(std::string_view url) {
        const size_t scheme = url.find("://");
        if (scheme != url.npos) url.remove_prefix(scheme + 3);
        url = url.substr(0, url.find_first_of("?#"));
        const size_t slash = std::min(url.find('/'), url.size());
        host = Lower(url.substr(0, slash));
        host = host.substr(0, host.rfind(':'));
        path = Lower(slash == url.size() ? "/" : url.substr(slash));
    }
};

}  // namespace

DifferentLengthException::DifferentLengthException(int64_t current, int64_t required)
    : std::runtime_error(Format("{0:N0} != {1:N0}", current, required)) {}

bool HttpFileDownloader::IsSamePlace(std::string_view first, std::string_view last) {
    const Address asked(first), ended(last);
    // On the same host a change of scheme, port, letter case or query doesn't matter, but another
    // path does.
    if (asked.host == ended.host) return asked.path == ended.path;
    // A mirror names the whole address that it stands for.
    return ended.path.find("login") == std::string::npos && ended.path.find(Lower(first)) != std::string::npos;
}

Ptr<IDownloadResult> HttpFileDownloader::DownloadToFile(const String& url, const String& destPath, int64_t requiredLength) {
    Downloads& downloads = Downloads::Instance();
    // Held through the search and Start, so that two callers can't both begin a download to the
    // same destPath.
    const std::lock_guard guard(downloads.lock);
    // Finished and abandoned entries leave the table here; a Download that still holds such a
    // state keeps it alive.
    std::erase_if(downloads.running, [](const auto& state) { return state->users == 0 || state->transfer->IsDone(); });
    for (const Ptr<DownloadState>& state : downloads.running)
        if (state->destPath == destPath) {
            ++state->users;
            return std::make_shared<Download>(state);
        }
    return std::make_shared<Download>(downloads.running.emplace_back(Start(StreamType::File, url, destPath, requiredLength)));
}

Ptr<IDownloadResult> HttpFileDownloader::DownloadToBuffer(const String& url, int64_t requiredLength) {
    // Not in the table, so each call has a transfer of its own, which its one holder's Abort ends.
    return std::make_shared<Download>(Start(StreamType::Memory, url, Empty, requiredLength));
}

Ptr<IDownloadResult> HttpFileDownloader::DownloadHeaderOnly(const String& url) {
    return std::make_shared<Download>(Start(StreamType::None, url, Empty, 0));
}

}  // namespace game
