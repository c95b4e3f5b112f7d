#pragma once

#include <stdexcept>

#include "content/Exception.h"
#include "engine/base/Ptr.h"

namespace game {

/// One download on its way, to look at once a frame. What it brings is final once it is done.
class IDownloadResult {
public:
    virtual ~IDownloadResult() = default;
    virtual bool IsDone() const = 0;
    virtual const Exception& GetException() const = 0;  // empty: all is well
    virtual const String& Url() const = 0;
    virtual int64_t DownloadedLength() const = 0;
    virtual int64_t ContentsLength() const = 0;  // 0 until known
    virtual const std::string& Bytes() const = 0;
    virtual std::string_view Header(std::string_view name) const = 0;
    virtual void Abort() = 0;
};

/// Fetches one file of the content network, and lets nothing half or foreign pass for it.
///
/// A good answer has status 200, comes from the address that was asked, and has the announced length, which is also the expected one
/// where the caller expects any. Each call returns at once; every failure, even of a bad address, is told by the result.
class HttpFileDownloader {
public:
    static constexpr float Timeout = 100;     // seconds until the answer begins
    static constexpr float IdleTimeout = 30;  // seconds without a byte of it

    /// The old file stays until the new one is complete. Who asks for a file that is already being written joins that download.
    static Ptr<IDownloadResult> DownloadToFile(const String& url, const String& destPath, int64_t requiredLength);
    static Ptr<IDownloadResult> DownloadToBuffer(const String& url, int64_t requiredLength);
    static Ptr<IDownloadResult> DownloadHeaderOnly(const String& url);

    /// Whether an answer from `last` may stand for what was asked at `first`. Sign-in pages of public networks may not.
    static bool IsSamePlace(std::string_view first, std::string_view last);
};

/// The network's or the server's fault.
class WebException : public std::runtime_error {
public:
    enum class Status { NameResolutionFailure, ConnectFailure, TrustFailure, Timeout, ReceiveFailure, ProtocolError, UnknownError };
    WebException(Status s, const std::string& message) : std::runtime_error(message), status(s) {}
    Status status;
};

class HttpFileDownloaderAbortException : public std::runtime_error {
public:
    HttpFileDownloaderAbortException() : std::runtime_error("Aborted") {}
};

/// Its message is the address where the request ended.
class HttpFileDownloaderRedirectException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Two lengths that should be one: "1,233 != 1,234".
class DifferentLengthException : public std::runtime_error {
public:
    DifferentLengthException(int64_t current, int64_t required);
};
class HttpFileDownloaderDifferentContentLengthException : public DifferentLengthException {
    using DifferentLengthException::DifferentLengthException;
};
class HttpFileDownloaderDifferentFileLengthException : public DifferentLengthException {
    using DifferentLengthException::DifferentLengthException;
};

}  // namespace game
