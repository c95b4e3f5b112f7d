/*
 * Downloads files and pictures by way of a copy on disk. A copy confirmed recently is used without
 * asking the server; an older one is kept if the server's ETag still matches; otherwise the file
 * is downloaded anew. Pictures go through the same routine and are then decoded, with further
 * attempts when the content is no usable picture. The handler returned to the caller is shared
 * with the routine: it carries the abort flags one way and the results the other.
 * CdnTextureMemoryCacher puts a map of decoded pictures in front of this.
 */
#include "content/CdnCacheFileDownloader.h"

#include <charconv>
#include <filesystem>

#include "content/FileExceptionHandler.h"
#include "content/HttpFileDownloader.h"
#include "core/AppPath.h"
#include "core/FileUtil.h"
#include "core/TimeUtil.h"
#include "engine/app/Application.h"
#include "engine/base/Pixels.h"
#include "engine/base/Zip.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// `running` is the request that Abort passes the wish on to; between requests only the flag tells
// the routine.
struct HandlerImpl : CdnCacheFileDownloader::IHandler {
    bool _abort = false, _noCallback = false;
    Ptr<IDownloadResult> running;
    std::string bytes;
    Ptr<const Pixels> picture;

    void Abort() override {
        _abort = true;
        if (running) running->Abort();
    }
    void AbortWithoutCallback() override {
        // Set first, so that the callback stays silent even if the abort ends the routine at once.
        _noCallback = true;
        Abort();
    }
    void ThrowIfAborted() const {
        if (_abort) throw HttpFileDownloaderAbortException();
    }
};

/// Beside each copy: when it was last found to be current, and the mark by which the server knows its content. Two lines.
struct Meta {
    int64_t confirmed = 0;
    std::string etag;

    // With the lines "900" and "abc", `first` is 3 and `second` is 7 in a text of 8 characters, so
    // the mark has 7 - 3 - 1 = 3 characters. A missing file, a single line or anything after the
    // second line leaves both members at their defaults, which IsUsable refuses.
    explicit Meta(const String& path) {
        const std::string text = ReadFile(path).value_or("");
        const size_t first = text.find('\n'), second = text.find('\n', first + 1);
        if (first == text.npos || (second != text.npos && second + 1 != text.size())) return;
        std::from_chars(text.data(), text.data() + first, confirmed);
        etag = text.substr(first + 1, second - first - 1);
    }
    bool IsUsable() const { return confirmed > 0 && !etag.empty(); }
    /// A time that is still to come says that the clock was moved, and nothing else.
    bool IsFresh(int64_t now) const { return confirmed <= now && confirmed > now - CdnCacheFileDownloader::CacheRefreshDelay; }

    static Routine Save(String path, std::string etag) {
        return FileExceptionHandler::InCoroutine(
            [=] { WriteFileAtomically(path, std::to_string(TimeUtil::GetCurrentClientTick()) + "\n" + etag + "\n"); });
    }
};

/// Leaves the file's content in `handler->bytes`.
Routine StartDownload(String url, Ptr<HandlerImpl> handler) {
    // Gives the caller time to receive the handler: the callback can't come before DownloadBytes
    // or DownloadTexture has returned, and an immediate Abort is seen before any work is done.
    co_await NextFrame();
    handler->ThrowIfAborted();
    const String path = CdnCacheFileDownloader::CachePath(url), metaPath = path + ".meta";
    co_await FileExceptionHandler::InCoroutine([=] { fs::create_directories(fs::path(path.c_str()).parent_path()); });

    const auto copy = std::make_shared<std::optional<std::string>>();
    std::optional<Meta> meta;
    try {
        co_await FileExceptionHandler::InCoroutine([=] { *copy = ReadFile(path); });
        if (*copy) meta.emplace(metaPath);
    } catch (const std::exception&) {  // as if there were none
    }
    if (meta && meta->IsUsable()) {
        bool isCurrent = meta->IsFresh(TimeUtil::GetCurrentClientTick());
        if (!isCurrent) {
            const auto head = handler->running = HttpFileDownloader::DownloadHeaderOnly(url);
            co_await Until([head] { return head->IsDone(); });
            // Without this, an aborted header request would look like a failed one and lead on to
            // the full download.
            handler->ThrowIfAborted();
            // A failed header request counts as "not current", so the whole file is then asked
            // for.
            isCurrent = !head->GetException() && head->Header("ETag") == meta->etag;
            // Renews the time, so that the next calls within CacheRefreshDelay need no request.
            if (isCurrent) co_await Meta::Save(metaPath, meta->etag);
        }
        if (isCurrent) {
            handler->bytes = std::move(**copy);
            co_return;
        }
    }

    const auto file = handler->running = HttpFileDownloader::DownloadToFile(url, path, 0);
    co_await Until([file] { return file->IsDone(); });
    if (file->GetException()) file->GetException().Throw();
    co_await FileExceptionHandler::InCoroutine([=] { handler->bytes = ReadFile(path).value(); });
    // Without an ETag there is nothing to compare later, so no mark is saved.
    if (const std::string etag(file->Header("ETag")); !etag.empty()) {
        try {
            co_await Meta::Save(metaPath, etag);
        } catch (const std::exception&) {  // it is only asked for again sooner
        }
    }
}

/// The sign that stands for "no picture" on some servers.
bool IsPlaceholder(const Pixels& picture) { return picture.width == 8 && picture.height == 8; }

// Makes up to RetryCnt + 1 attempts: the count is compared only after an attempt has failed.
// Errors thrown by StartDownload, and empty content, end it at once without another attempt.
Routine StartTexture(String url, Ptr<HandlerImpl> handler) {
    for (int retried = 0;; ++retried) {
        co_await StartDownload(url, handler);
        if (handler->bytes.empty()) throw WebException(WebException::Status::UnknownError, "No data downloaded.");
        auto picture =
            std::make_shared<Pixels>(DecodePicture(reinterpret_cast<const uint8_t*>(handler->bytes.data()), handler->bytes.size()));
        if (picture->width > 0 && !IsPlaceholder(*picture)) {
            handler->picture = std::move(picture);
            co_return;
        }
        const String path = CdnCacheFileDownloader::CachePath(url);
        // StartDownload takes a missing copy as a reason to download, whatever the meta file says.
        // The removal also comes before the last throw, so that a later call isn't served the bad
        // copy.
        co_await FileExceptionHandler::InCoroutine([=] { fs::remove(path.c_str()); });
        if (retried == CdnCacheFileDownloader::RetryCnt) throw WebException(WebException::Status::UnknownError, "Data corrupted.");
    }
}

}  // namespace

String CdnCacheFileDownloader::CachePath(const String& url) {
    // The search starts behind "://", so that its slashes aren't taken for the start of the path.
    const size_t scheme = url.find("://"), start = scheme == url.npos ? url.npos : url.find('/', scheme + 3);
    // A path "/a/b.png?v=2" becomes "a/b.png" once the leading slash is gone too. Neither host nor
    // query is kept, so addresses that differ only in these share one copy.
    std::string path = start == url.npos ? "" : url.substr(start, url.find_first_of("?#") - start);
    path.erase(0, path.find_first_not_of('/'));
    if (!IsSafeRelativePath(path)) throw std::invalid_argument("not an address of a file: " + url);
    return AppPath::temporaryCachePath() + "/cdncache/" + path;
}

Ptr<CdnCacheFileDownloader::IHandler> CdnCacheFileDownloader::DownloadBytes(
    const String& url, Func<void(const Exception&, const std::string& bytes)> callback) {
    const auto handler = std::make_shared<HandlerImpl>();
    StartAndReport(StartDownload(url, handler), [=](const Exception& exception) {
        if (!handler->_noCallback) callback(exception, exception ? std::string() : handler->bytes);
    });
    return handler;
}

Ptr<CdnCacheFileDownloader::IHandler> CdnCacheFileDownloader::DownloadTexture(
    const String& url, Func<void(const Exception&, const Ptr<const Pixels>&)> callback) {
    const auto handler = std::make_shared<HandlerImpl>();
    StartAndReport(StartTexture(url, handler), [=](const Exception& exception) {
        // `picture` is set only on success, so the callback gets null along with an exception.
        if (!handler->_noCallback) callback(exception, handler->picture);
    });
    return handler;
}

CdnTextureMemoryCacher& CdnTextureMemoryCacher::Instance() { return Application::Instance()->GetWorld().Service<CdnTextureMemoryCacher>(); }

Ptr<CdnCacheFileDownloader::IHandler> CdnTextureMemoryCacher::DownloadTexture(
    const String& url, Func<void(const Exception&, const Ptr<const Pixels>&)> callback) {
    if (const auto* known = _cachedTextureMap.Find(url)) {
        // Held by a Ptr of its own, because the callback may change the map and `known` points
        // into it.
        const Ptr<const Pixels> picture = *known;
        callback({}, picture);
        // The callback has already run, and no routine knows this handler, so aborting it has no
        // effect.
        return std::make_shared<HandlerImpl>();
    }
    return CdnCacheFileDownloader::DownloadTexture(url,
                                                   [this, url, callback](const Exception& exception, const Ptr<const Pixels>& picture) {
        // Failures aren't remembered; the next call for the address tries again. The lambda keeps
        // `this`, so the cacher has to outlive the download.
        if (!exception && picture) _cachedTextureMap[url] = picture;
        callback(exception, picture);
    });
}

}  // namespace game
