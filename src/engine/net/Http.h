#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/String.h"

namespace engine {

class HttpTransfer;

/// Takes an answer as it arrives, on the thread that serves all transfers: it must be quick and may not touch the game.
class HttpReceiver {
public:
    virtual ~HttpReceiver() = default;
    /// Status, headers, length and final address are known. False refuses the rest.
    virtual bool OnHead(const HttpTransfer&) { return true; }
    /// At most 65,536 bytes of the body. False ends the transfer.
    virtual bool OnBody(std::string_view bytes) = 0;
    /// Nothing more will come, for whatever reason. Whoever waits for the transfer sees it done only after this.
    virtual void OnEnd(const HttpTransfer&) {}
};

struct HttpRequest {
    enum class Method : uint8_t { Get, Head, Post };

    Method method = Method::Get;
    String url;
    std::string body;
    std::vector<std::pair<String, String>> headers;
    float connectTimeout = 30;  // seconds until the answer begins: look-up, connecting, sending and waiting
    float readTimeout = 30;     // seconds from then on for all of the body; may be infinite
    float idleTimeout = 0;      // seconds without a byte of the body; 0: any
    bool followRedirects = false;
    int64_t maxLength = 1 << 20;             // a longer body is refused: who expects more says so; 0: any
    std::shared_ptr<HttpReceiver> receiver;  // takes the body; without one the transfer collects it
};

enum class HttpFailure : uint8_t {
    None,
    BadRequest,   // never sent: the address can't be used
    UnknownHost,  // or no network to ask for it
    NoConnection,
    NotTrusted,  // no safe connection: certificate or protocol
    TimedOut,
    ShortBody,  // the connection ended before the announced length
    TooLong,
    Refused,  // by the receiver
    Broken,   // anything else on the way
    Aborted
};

/// A request on its way, to look at once a frame. All network work happens on a thread of its own.
///
/// Everything but the counters is final, and may be read, once IsDone() says so. Any answer of a server is a success here, whatever
/// its status. Dropping the last reference lets the transfer run on unheard; Abort ends it.
class HttpTransfer {
public:
    bool IsDone() const { return done.load(std::memory_order_acquire); }
    int64_t Received() const { return received.load(std::memory_order_relaxed); }
    int64_t Length() const { return length.load(std::memory_order_relaxed); }  // -1 until known

    int Status() const { return status; }  // 0: no answer came
    HttpFailure Failure() const { return failure; }
    const String& Error() const { return error; }  // empty without a failure
    const std::string& Body() const { return body; }
    /// By name in any case; the last one when a server repeats it.
    std::string_view Header(std::string_view name) const;
    const String& Url() const { return url; }
    /// Where the request ended when it was sent elsewhere; the address as it was asked for otherwise.
    const String& FinalUrl() const { return finalUrl; }

    void Abort();

private:
    friend class HttpWorker;
    friend std::shared_ptr<HttpTransfer> SendHttp(HttpRequest request);
    std::atomic<bool> done{false}, aborted{false};
    std::atomic<int64_t> received{0}, length{-1};
    int status = 0;
    HttpFailure failure = HttpFailure::None;
    String error, url, finalUrl;
    std::string body;
    std::vector<std::pair<std::string, std::string>> answerHeaders;
};

/// No cookies, no proxy, no cache; connections are kept for the next request. Certificates are checked.
std::shared_ptr<HttpTransfer> SendHttp(HttpRequest request);

/// "NotFound" for 404. A status without a name gives its number.
String HttpStatusName(int status);

/// A text as one segment of an address.
String EscapeForUrl(std::string_view text);

}  // namespace engine
