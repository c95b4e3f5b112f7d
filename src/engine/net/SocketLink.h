#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

#include <boost/asio/ip/tcp.hpp>

#include "engine/base/Func.h"

namespace engine {

/// The WebSocket beneath a peer. All of it runs on the network's thread.
struct SocketLink {
    Func<void(bool isBytes, std::string_view message)> received;
    Func<void(const std::string& why)> ended;                                                  // once, also when it never began
    size_t unsent = 0;                                                                         // memory that waits to be sent
    std::shared_ptr<std::atomic<size_t>> together = std::make_shared<std::atomic<size_t>>(0);  // of all lines that count there

    virtual ~SocketLink() = default;
    virtual void Send(std::string message, bool isBytes) = 0;
    /// Once what was sent is out, or after some seconds.
    virtual void Close() = 0;
    virtual void Cut() = 0;

    /// What is sent before it stands waits for it.
    static std::shared_ptr<SocketLink> Connect(boost::asio::io_context& io, const std::string& url);
    /// `opened` doesn't hear of those that want something else. A message of more than `mostBytes` ends it.
    static void Accept(boost::asio::ip::tcp::socket socket, size_t mostBytes, Func<void(const std::shared_ptr<SocketLink>&)> opened);
};

}  // namespace engine
