/*
 * Lets clients play against a duel server in the same process. They share a ChessHomeTable, which
 * owns the server, acts as its host and collects its letters. Requests go straight into the
 * server, but errors and letters wait for the client's next Update. One line at a time holds the
 * table's clock and moves the server on.
 */
#include "chess/net/ChessVirtualClient.h"

#include <algorithm>
#include <utility>

#include "chess/net/ChessOnlineClient.h"

namespace game {

// With Address as its ip, the server sends clients on to a place that MakeChessClient turns into a
// virtual client again.
ChessHomeTable::ChessHomeTable(int32_t seed) : _server(*this, {.guid = Address, .ip = Address}, seed) {}

std::shared_ptr<ChessHomeTable> ChessHomeTable::Open(int32_t seed) {
    auto table = std::make_shared<ChessHomeTable>(seed);
    *current = table;
    return table;
}

void ChessHomeTable::Send(ChessServer::Connection to, ArenaPacketId id, std::string message) {
    // Only stored, so no listener is called while the server is still at work.
    _post.push_back({to, id, std::move(message)});
}
Ptr<ChessServer::Company> ChessHomeTable::LogIn(const String& teamId, const String&) {
    const auto* company = companies.Find(teamId);
    // An unknown team gets a company with nothing but its id, never null.
    return std::make_shared<ChessServer::Company>(company ? *company : ChessServer::Company{.teamId = teamId});
}
Ptr<ChessServer::Company> ChessHomeTable::MakeRival(const ChessServer::Company&) {
    return rival.pieces.empty() ? nullptr : std::make_shared<ChessServer::Company>(rival);
}

void ChessVirtualClient::Connect(const String&, int32_t, Func<void(bool)> callback) {
    Shutdown();
    // Answered by the next Update, not from within this call.
    _connected = std::move(callback);
    if (_table) _line = ++_table->_lastLine;
    if (_table && _table->_clock == 0) _table->_clock = _line;
}
void ChessVirtualClient::Leave() {
    if (!_table || _line == 0) return;
    // A free clock is taken by the next client that updates; otherwise time would stand still for
    // those who stay.
    if (_table->_clock == _line) _table->_clock = 0;
    _table->_server.Closed(std::exchange(_line, 0));
}
void ChessVirtualClient::Disconnect() {
    // Must be read before Leave, which sets `_line` to 0.
    _isLost = _line != 0;
    Leave();
}
void ChessVirtualClient::Shutdown() {
    ChessNetClient::Shutdown();
    Leave();
    _errors.clear();
    _isLost = false;
    _connected = nullptr;
}

void ChessVirtualClient::Send(ArenaPacketId id, std::string message) {
    const auto code = _table && _line != 0 ? _table->_server.Receive(_line, id, message) : Arena::ResultCode::CantConnect;
    if (code != Arena::ResultCode::Ok) _errors.push_back(int32_t(code));
}

void ChessVirtualClient::Update(float dt) {
    // Returns at once, since the callback may end this client.
    if (const auto connected = std::exchange(_connected, nullptr)) return connected(_table != nullptr);
    if (std::exchange(_isLost, false)) return TellDisconnected();
    const auto table = _table;  // a listener may end this client
    if (!table || _line == 0) return;
    if (table->_clock == 0) table->_clock = _line;
    // Two clients with a dt of 0.02 each move the server on by 0.02, not 0.04.
    if (table->_clock == _line) table->_server.Advance(dt);
    for (const int32_t error : std::exchange(_errors, {})) TellError(error);
    std::vector<ChessHomeTable::Letter> letters;
    // Taken out before any is told: a listener's request may add letters to the post, which then
    // wait for the next Update.
    std::erase_if(table->_post, [&](ChessHomeTable::Letter& letter) {
        if (letter.to != _line) return false;
        letters.push_back(std::move(letter));
        return true;
    });
    const std::weak_ptr<int> alive = _alive;
    const auto line = _line;
    for (const auto& letter : letters) {
        Hear(letter.id, letter.message);
        // `alive` is asked first, because `_line` can't be read once this client is gone.
        if (alive.expired() || _line != line) return;  // what came after belongs to a line that is no more
    }
}

std::unique_ptr<ChessNetClient> MakeChessClient(const String& ip) {
    if (ip == ChessHomeTable::Address) return std::make_unique<ChessVirtualClient>(ChessHomeTable::Current());
    return std::make_unique<ChessOnlineClient>();
}

}  // namespace game
