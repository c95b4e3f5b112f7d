#pragma once

#include <memory>
#include <string>

#include <boost/asio/buffer.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/websocket/teardown.hpp>

#include "engine/base/Func.h"

namespace engine {

/// TCP, plain or encrypted. Whoever waits for it loses its type here: that way the WebSocket above is compiled once, not twice.
///
/// The names in lower case are those that the libraries call.
class SocketStream {
public:
    using Error = boost::system::error_code;
    using Socket = boost::asio::ip::tcp::socket;
    using Done = Func<void(Error, size_t)>;

    explicit SocketStream(Socket socket);
    ~SocketStream();

    /// `done` has to keep this stream alive. An encrypted connection checks the certificate.
    void Connect(const std::string& host, const std::string& port, bool isSafe, Func<void(Error)> done);
    /// Ends it at once, whatever is on its way.
    void Cut();

    using executor_type = Socket::executor_type;
    executor_type get_executor() { return socket.get_executor(); }

    template <class Buffers, class F>
    void async_read_some(const Buffers& buffers, F&& done) {
        boost::asio::mutable_buffer first;
        for (auto at = boost::asio::buffer_sequence_begin(buffers); at != boost::asio::buffer_sequence_end(buffers) && !first.size(); ++at)
            first = *at;
        Read(first, std::forward<F>(done));
    }
    template <class Buffers, class F>
    void async_write_some(const Buffers& buffers, F&& done) {
        // A message's head and text go out in one piece.
        sending.resize(std::min(boost::asio::buffer_size(buffers), MaxPiece));
        boost::asio::buffer_copy(boost::asio::buffer(sending), buffers);
        Write(std::forward<F>(done));
    }

    friend void beast_close_socket(SocketStream& stream) { stream.Cut(); }
    /// After the farewells of both sides.
    template <class F>
    friend void async_teardown(boost::beast::role_type, SocketStream& stream, F&& done) {
        stream.Cut();
        stream.Write([done = std::forward<F>(done)](Error, size_t) mutable { done(Error()); });
    }

private:
    static constexpr size_t MaxPiece = 64 << 10;
    struct Cipher;

    void Read(boost::asio::mutable_buffer into, Done done);
    void Write(Done done);

    Socket socket;
    std::unique_ptr<Cipher> cipher;  // absent for a plain connection
    std::string sending;
    bool isCut = false;
};

}  // namespace engine
