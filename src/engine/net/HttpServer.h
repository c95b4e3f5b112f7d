#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Func.h"

namespace engine {

struct HttpCall {
    std::string method, path, body;
    std::vector<std::pair<std::string, std::string>> headers;

    std::string_view Header(std::string_view name) const;  // in any case; empty when absent
};

/// What can go wrong on the way back, for whoever wants to see how a client takes it.
enum class HttpFault : uint8_t {
    None,
    LoseAnswer,   // the call has had its effect, and the connection closes without an answer
    StallBody,    // half of the body, then silence
    CloseInBody,  // half of the body, then the end
    WrongLength,  // announces one byte more than it sends
    NoLength,     // a valid answer whose end is the connection's
    Chunked,      // a valid answer in pieces that each bring their length
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::string type = "application/json";
    std::vector<std::pair<std::string, std::string>> headers{};
    HttpFault fault = HttpFault::None;
};

/// A small server for this machine only (it listens on the loopback address): for the sandbox and for tests.
class HttpServer {
public:
    /// Whoever goes beyond them loses his connection.
    struct Limits {
        size_t body = 64 << 20;  // bytes of a call
        int patienceMs = 60000;  // in which he says nothing, or reads nothing
        bool isOneByOne = true;  // else the handler is called for several at a time, and says itself who waits
    };
    /// `port` 0 takes a free one. The handler is called from the server's threads. Throws when the port is taken.
    HttpServer(int port, Func<HttpAnswer(const HttpCall&)> handler, Limits limits);
    HttpServer(int port, Func<HttpAnswer(const HttpCall&)> handler) : HttpServer(port, std::move(handler), Limits()) {}
    /// Lets the call that is being handled finish.
    ~HttpServer();
    int Port() const;

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
};

}  // namespace engine
