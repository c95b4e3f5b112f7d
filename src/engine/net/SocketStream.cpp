/*
 * Opens a TCP connection, encrypts it if asked, and from then on sends reads and writes through
 * whichever layer is there. Connect goes step by step through name lookup, connection and
 * handshake, and the first error goes straight to `done`. The presence of `cipher` is what Read
 * and Write choose by.
 */
#include "engine/net/SocketStream.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>

namespace engine {

namespace asio = boost::asio;
using asio::ip::tcp;

struct SocketStream::Cipher {
    // Only refers to the socket, which therefore has to outlive it.
    asio::ssl::stream<tcp::socket&> stream;

    Cipher(tcp::socket& socket, const std::string& host) : stream(socket, Trust()) {
        // The first call tells the server which host is meant, so that it can pick its
        // certificate; the second makes verification fail if the certificate is for another host.
        SSL_set_tlsext_host_name(stream.native_handle(), host.c_str());
        SSL_set1_host(stream.native_handle(), host.c_str());
    }
    static asio::ssl::context& Trust() {
        static asio::ssl::context trust = [] {
            asio::ssl::context context(asio::ssl::context::tls_client);
            context.set_default_verify_paths();
            context.set_verify_mode(asio::ssl::verify_peer);
            return context;
        }();
        return trust;
    }
};

SocketStream::SocketStream(Socket socket) : socket(std::move(socket)) {}
SocketStream::~SocketStream() = default;

void SocketStream::Connect(const std::string& host, const std::string& port, bool isSafe, Func<void(Error)> done) {
    const auto resolver = std::make_shared<tcp::resolver>(socket.get_executor());
    resolver->async_resolve(host, port, [=, this, keep = resolver](Error error, const tcp::resolver::results_type& places) {
        // Closing the socket doesn't stop the lookup, and connecting would open the socket again.
        // The flag carries the Cut across.
        if (!error && isCut) error = asio::error::operation_aborted;
        if (error) return done(error);
        asio::async_connect(socket, places, [=, this](Error error, const tcp::endpoint&) {
            if (!error) socket.set_option(tcp::no_delay(true), error);
            if (error || !isSafe) return done(error);
            cipher = std::make_unique<Cipher>(socket, host);
            cipher->stream.async_handshake(asio::ssl::stream_base::client, done);
        });
    });
}

void SocketStream::Cut() {
    isCut = true;
    Error ignored;
    socket.close(ignored);
}

void SocketStream::Read(asio::mutable_buffer into, Done done) {
    if (cipher) cipher->stream.async_read_some(into, std::move(done));
    else socket.async_read_some(into, std::move(done));
}

void SocketStream::Write(Done done) {
    // The operation reads from `sending` until it is done, so one write has to end before the next
    // begins.
    if (cipher) cipher->stream.async_write_some(asio::buffer(sending), std::move(done));
    else socket.async_write_some(asio::buffer(sending), std::move(done));
}

}  // namespace engine
