#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Func.h"
#include "engine/json/Json.h"

namespace engine {

/// One argument of an event on its way out.
struct SocketArg {
    std::string data;  // JSON text, or the bytes themselves
    bool isBytes = false;

    static SocketArg Null() { return {"null"}; }
    static SocketArg Int(int64_t value) { return {std::to_string(value)}; }
    static SocketArg Text(std::string_view text) { return {JsonWriter().Text(text).Take()}; }
    static SocketArg Bytes(std::string bytes) { return {std::move(bytes), true}; }
};
using SocketArgs = std::vector<SocketArg>;

/// What has arrived: an event, an acknowledgement, or one of the protocol's own notices.
struct SocketPacket {
    enum class Type : uint8_t { Connect, Disconnect, Event, Ack, Error, BinaryEvent, BinaryAck };

    Type type = Type::Event;
    std::string space;  // a namespace that isn't the default one
    std::string name;   // of an event; a number as its digits
    std::vector<std::string> attachments;
    int64_t id = -1;  // under which the other side wants it acknowledged

    /// The arguments, without the event's name.
    size_t Count() const { return list ? list->size() - std::min(first, list->size()) : 0; }
    const Json& Arg(size_t index) const { return (*list)[index + first]; }
    /// The bytes that travelled in this place; null for any other argument.
    const std::string* Bytes(size_t index) const;

    /// Reads one text message, attachments apart. `waiting` says how many binary ones belong to it. False when it is none.
    bool Read(std::string_view text, size_t& waiting);
    /// The text message; bytes go into `attachments`, to be sent after it. An acknowledgement has no name.
    static std::string Write(Type type, std::string_view name, int64_t id, SocketArgs args, std::vector<std::string>& attachments);

    Ptr<const Json> list;
    size_t first = 0;  // where the arguments begin
};

/// One end of a Socket.IO connection (packets of revision 4, over Engine.IO 3 and WebSocket alone, in the default namespace).
///
/// May be used from any thread. What arrives is called on the network's thread, one call at a time.
class SocketPeer {
public:
    using Answered = Func<void(const SocketPacket&)>;

    virtual ~SocketPeer() = default;
    virtual bool IsOpen() const = 0;
    /// `answered` hears the other side's acknowledgement; never, when the connection ends before it.
    virtual void Emit(std::string_view name, SocketArgs args, Answered answered = {}) = 0;
    virtual void Acknowledge(int64_t id, SocketArgs args) = 0;
    /// A server knows who this is: his connection may last.
    virtual void LetIn() = 0;
    /// Ends the connection in good order. Nothing is called any more once this has returned, also not that it has ended.
    virtual void Close() = 0;
    /// The same without a word: to the other side the connection was lost.
    virtual void BreakOff() = 0;
    /// The other side has ended the connection in good order. One that was lost ends without a word.
    virtual bool HasSaidGoodbye() const = 0;
};

struct SocketHandlers {
    Func<void()> opened;
    Func<void()> closed;                        // by the other side, or by the network
    Func<void(const std::string& why)> failed;  // it never opened
    Func<void(const SocketPacket&)> event;
};

/// Connects to "http://host:port/socket.io/" (https: with the certificate checked). Never connects again by itself.
/// It closes with its last holder: whatever the handlers refer to has to live as long as he, and no longer.
std::shared_ptr<SocketPeer> ConnectSocket(const std::string& url, SocketHandlers handlers, int timeoutMs = 10000);

/// The other side, on this machine only: for the sandbox and for tests.
///
/// It serves WebSocket alone: clients that would begin by polling have to be told `transports: ["websocket"]`.
class SocketServer {
public:
    struct Handlers {
        Func<void(const std::shared_ptr<SocketPeer>&)> opened;
        Func<void(const std::shared_ptr<SocketPeer>&)> closed;
        Func<void(const std::shared_ptr<SocketPeer>&, const SocketPacket&)> event;
    };
    /// `port` 0 takes a free one. Handlers are called on the server's own thread. Throws when the port is taken.
    /// Whoever sends a packet of more than `mostBytes`, or attaches more to it, loses his connection. So does whoever hasn't been let in
    /// after so many milliseconds; 0: nobody has to be.
    SocketServer(int port, Handlers handlers, size_t mostBytes = 4 << 20, int patienceMs = 0);
    ~SocketServer();
    int Port() const;

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
};

}  // namespace engine
