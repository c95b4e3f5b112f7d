/*
 * Carries a player's messages over a LiveLine and hands what comes back to the base client, which
 * tells the listeners. Connect must come first: it ends the former line, opens a new one and
 * registers a handler for each id of Notices(). While the opening has no answer `_connected` is
 * set, and so a loss goes to the callback, later to the listeners.
 */
#include "chess/net/ChessOnlineClient.h"

#include <utility>

#include "core/TimeUtil.h"

namespace game {

using engine::SocketPacket;

void ChessOnlineClient::Connect(const String& ip, int32_t port, Func<void(bool)> callback) {
    Shutdown();
    _connected = std::move(callback);
    _line = std::make_unique<LiveLine>();
    _line->Open(ip, port, {.opened = [this] { Answer(true); }, .lost = [this] {
        _connected ? Answer(false) : TellDisconnected();
    }, .failed = [this] { Answer(false); }});
    for (const ArenaPacketId id : Notices())
        _line->Hear(ArenaExtensions::ConvertToString(id), [this, id](const SocketPacket& packet) -> LiveLine::Work {
            const std::string* data = PacketHelper::GetData(packet);
            if (!data) return {};
            // The work keeps its own copy of the bytes and so doesn't depend on the packet.
            return [this, id, message = *data] { Hear(id, message); };
        });
}

void ChessOnlineClient::Answer(bool success) {
    // Emptied before the call: a second answer finds nothing, and the callback may connect anew.
    if (const auto connected = std::exchange(_connected, nullptr)) connected(success);
}

void ChessOnlineClient::Disconnect() {
    if (_line) _line->Disconnect();
}

void ChessOnlineClient::Shutdown() {
    ChessNetClient::Shutdown();
    _connected = nullptr;
    _line = nullptr;
}

void ChessOnlineClient::Send(ArenaPacketId id, std::string message) {
    if (!_line) return;
    if (!_line->IsOpen()) return _line->Later([this] { TellError(int32_t(Arena::ResultCode::CantConnect)); });
    _line->Ask(ArenaExtensions::ConvertToString(id), {engine::SocketArg::Bytes(std::move(message))},
               [this](const SocketPacket& packet) -> LiveLine::Work {
        const auto code = int32_t(PacketHelper::GetResultCode(&packet));
        // Success stays silent; only another code becomes an error.
        if (code == 0) return {};
        return [this, code] { TellError(code); };
    });
}

void ChessOnlineClient::Update(float) {
    constexpr float Pause = 0.25f;  // between an answer and the next ping
    if (!_line || _connected || !_line->IsOpen()) return;
    _line->Ping(TimeUtil::GetCurrentClientTick(), Pause);
    // It may belong to a network that the telephone has left. The duel's clock doesn't wait until that is noticed.
    constexpr int64_t Patience = 8000;  // ms
    // Exactly 8000 ms are still borne, 8001 aren't.
    if (_line->Silence() > Patience) _line->Disconnect();
}

}  // namespace game
