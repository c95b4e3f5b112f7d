#include "chess/net/ChessOnlineClient.h"

#include <utility>

#include "core/MainThreadWorker.h"
#include "core/TimeUtil.h"

namespace game {

void ChessOnlineClient::Post(const std::shared_ptr<Line>& line, Func<void(ChessOnlineClient&, Line&)> work) {
    line->mainThread.Queue([line, work] {
        if (line->owner) work(*line->owner, *line);
    });
}

void ChessOnlineClient::Connect(const String& ip, int32_t port, Func<void(bool)> callback) {
    Shutdown();
    const auto line = _line = std::make_shared<Line>();
    line->owner = this;
    line->connected = std::move(callback);
    const std::weak_ptr<Line> weak = line;  // the line holds these
    const auto post = [weak](Func<void(ChessOnlineClient&, Line&)> work) {
        if (const auto still = weak.lock()) Post(still, std::move(work));
    };
    line->network.Open(
        ip, port,
        [post] {
            post([](ChessOnlineClient& self, Line& stands) {
                stands.hasStood = true;
                self._pingTimer = PingInterval;
                self.Answer(true);
            });
        },
        [post] {
            post([](ChessOnlineClient& self, Line& lost) {
                if (lost.hasStood) self.TellDisconnected();
                else self.Answer(false);
            });
        },
        [post] { post([](ChessOnlineClient& self, Line&) { self.Answer(false); }); });
    for (const ArenaPacketId id : Notices())
        line->network.On(ArenaExtensions::ConvertToString(id), [post, id](const engine::SocketPacket& packet) {
            if (const std::string* data = PacketHelper::GetData(packet))
                post([id, message = *data](ChessOnlineClient& self, Line&) { self.Hear(id, message); });
        });
}

void ChessOnlineClient::Answer(bool success) {
    if (const auto connected = std::exchange(_line->connected, nullptr)) connected(success);
}

void ChessOnlineClient::Disconnect() {
    if (_line) _line->network.Disconnect();
}

void ChessOnlineClient::Shutdown() {
    ChessNetClient::Shutdown();
    _pingTimer = 0;
    _latency = 0;
    const auto line = std::exchange(_line, nullptr);
    if (!line) return;
    line->owner = nullptr;
    line->network.Shutdown();
}

void ChessOnlineClient::Send(ArenaPacketId id, std::string message) {
    const auto line = _line;
    if (!line || !line->network.IsConnected()) {
        const int32_t code = int32_t(Arena::ResultCode::CantConnect);
        if (line) Post(line, [](ChessOnlineClient& self, Line&) { self.TellError(code); });
        return;
    }
    const std::weak_ptr<Line> weak = line;
    line->network.EmitAck(ArenaExtensions::ConvertToString(id),
                          [weak](const engine::SocketPacket& packet) {
                              const int32_t code = int32_t(PacketHelper::GetResultCode(&packet));
                              const auto still = code ? weak.lock() : nullptr;
                              if (still) Post(still, [code](ChessOnlineClient& self, Line&) { self.TellError(code); });
                          },
                          {engine::SocketArg::Bytes(std::move(message))});
}

void ChessOnlineClient::Update(float dt) {
    if (!_line || !_line->network.IsConnected() || _pingTimer <= 0) return;
    _pingTimer -= dt;
    if (_pingTimer > 0) return;
    const int64_t sent = TimeUtil::GetCurrentClientTick();
    const std::weak_ptr<Line> weak = _line;
    _line->network.EmitAck(ArenaExtensions::ConvertToString(ArenaPacketId::NET_PING),
                           [weak, sent](const engine::SocketPacket&) {
                               const int32_t latency = int32_t(TimeUtil::GetCurrentClientTick() - sent);
                               if (const auto still = weak.lock())
                                   Post(still, [latency](ChessOnlineClient& self, Line&) {
                                       self._pingTimer = PingInterval;
                                       self._latency = latency;
                                   });
                           },
                           {engine::SocketArg::Int(_latency)});
}

}  // namespace game
