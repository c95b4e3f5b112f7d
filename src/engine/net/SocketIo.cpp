#include "engine/net/SocketIo.h"

#include <atomic>
#include <thread>

#include <boost/asio/post.hpp>

#include "engine/base/Guard.h"
#include "engine/net/Handles.h"
#include "engine/net/SocketSession.h"

namespace engine {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

/// One thread for all connections of the client. It never ends: a connection may outlive every static object.
const std::shared_ptr<asio::io_context>& Network() {
    static const auto& io = *new std::shared_ptr<asio::io_context>([] {
        const auto context = std::make_shared<asio::io_context>(1);
        std::thread([context] {
            const auto work = asio::make_work_guard(*context);
            context->run();
        }).detach();
        return context;
    }());
    return io;
}

}  // namespace

std::shared_ptr<SocketPeer> ConnectSocket(const std::string& url, SocketHandlers handlers, int timeoutMs) {
    const auto peer = std::make_shared<SocketSession>(Network(), false);
    peer->handlers = std::move(handlers);
    asio::post(*Network(), [peer, url, timeoutMs] {
        peer->Attach(SocketLink::Connect(*Network(), url));
        peer->ExpectOpen(std::chrono::milliseconds(timeoutMs));
    });
    return {static_cast<SocketPeer*>(peer.get()), [peer](SocketPeer*) { peer->Close(); }};
}

struct SocketServer::Impl {
    std::shared_ptr<asio::io_context> io = std::make_shared<asio::io_context>(1);
    tcp::acceptor acceptor{*io};
    asio::steady_timer pause{*io};
    Handlers handlers;
    std::unordered_map<uint64_t, std::shared_ptr<SocketSession>> peers;
    uint64_t nextSession = 1;
    size_t mostBytes = 0;
    int patienceMs = 0;
    std::thread thread;
    const int most = int(MostConnections());
    /// Held by each connection, from its first word to its last.
    using Place = std::shared_ptr<void>;
    const std::shared_ptr<std::atomic<int>> taken = std::make_shared<std::atomic<int>>(0);
    const std::shared_ptr<std::atomic<size_t>> unsent = std::make_shared<std::atomic<size_t>>(0);

    void Accept() {
        if (*taken >= most) return AcceptLater();
        acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (error == asio::error::operation_aborted) return;
            if (error) return AcceptLater();
            ++*taken;
            const Place place(nullptr, [taken = taken](void*) { --*taken; });
            SocketLink::Accept(std::move(socket), mostBytes, [this, place](const auto& link) { Welcome(link, place); });
            Accept();
        });
    }
    /// Out of file handles, as a rule.
    void AcceptLater() {
        pause.expires_after(std::chrono::milliseconds(100));
        pause.async_wait([this](error_code error) {
            if (!error) Accept();
        });
    }
    /// However many don't read: together they get no more memory than this, and whoever has most of it goes first.
    void ShareMemory() {
        constexpr size_t MostTogether = 64 << 20;
        while (*unsent > MostTogether) {
            size_t waits = 0;  // the rest goes with lines that have ended
            std::shared_ptr<SocketSession> fullest;
            for (const auto& [session, peer] : peers) {
                waits += peer->Unsent();
                if (!fullest || peer->Unsent() > fullest->Unsent()) fullest = peer;
            }
            if (waits <= MostTogether) return;
            fullest->GiveUp();
        }
    }
    void Welcome(const std::shared_ptr<SocketLink>& link, const Place& place) {
        if (!acceptor.is_open()) return;
        const uint64_t session = nextSession++;
        const auto peer = std::make_shared<SocketSession>(io, true, mostBytes);
        peers.emplace(session, peer);
        peer->handlers = {
            .opened =
                [this, raw = peer.get()] {
            if (handlers.opened) handlers.opened(raw->shared_from_this());
        },
            .closed =
                [this, raw = peer.get()] {
            if (handlers.closed) handlers.closed(raw->shared_from_this());
        },
            .failed = {},
            .event =
                [this, raw = peer.get()](const SocketPacket& packet) {
            if (handlers.event) handlers.event(raw->shared_from_this(), packet);
        },
        };
        peer->gone = [this, session, place] { peers.erase(session); };
        peer->sent = [this] { ShareMemory(); };
        link->together = unsent;  // nothing has been sent yet
        peer->Attach(link);
        peer->Greet(session);
        if (patienceMs > 0) peer->ExpectKnown(std::chrono::milliseconds(patienceMs));
    }
    void Stop() {
        acceptor.close();
        for (const auto& [session, peer] : std::exchange(peers, {})) peer->Cut();  // somebody may still hold one
        io->stop();
    }
};

SocketServer::SocketServer(int port, Handlers handlers, size_t mostBytes, int patienceMs) : impl(std::make_unique<Impl>()) {
    impl->mostBytes = mostBytes;
    impl->patienceMs = patienceMs;
    impl->handlers = std::move(handlers);
    const tcp::endpoint place(asio::ip::address_v4::loopback(), uint16_t(port));
    impl->acceptor.open(place.protocol());
    impl->acceptor.set_option(tcp::acceptor::reuse_address(true));
    impl->acceptor.bind(place);
    impl->acceptor.listen();
    impl->Accept();
    // Whatever goes wrong with one of them, the others are served.
    impl->thread = std::thread([this] {
        while (!Guarded("a connection", [this] { impl->io->run(); })) {
        }
    });
}

SocketServer::~SocketServer() {
    asio::post(*impl->io, [this] { impl->Stop(); });
    impl->thread.join();
    // What was still to be sent keeps its peer, and the peer the queue in which it waits: neither would ever go.
    impl->io->restart();
    while (!Guarded("a connection's end", [this] { impl->io->poll(); })) {
    }
}

int SocketServer::Port() const { return impl->acceptor.local_endpoint().port(); }

}  // namespace engine
