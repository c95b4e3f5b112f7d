#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

/// A connection to a server of sockets that speaks, and never reads what it is told.
class DeafLine {
public:
    explicit DeafLine(int port) : handle(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        constexpr int Least = 1;  // the system takes some thousand bytes
        setsockopt(handle, SOL_SOCKET, SO_RCVBUF, &Least, sizeof Least);
        const sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        if (connect(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
            !Write("GET /socket.io/?EIO=3&transport=websocket HTTP/1.1\r\nHost: here\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                   "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n"))
            throw std::runtime_error("no connection");
    }
    ~DeafLine() { close(handle); }
    DeafLine(const DeafLine&) = delete;
    DeafLine& operator=(const DeafLine&) = delete;

    /// An event with one argument, as JSON. False once the server has hung up.
    bool Say(std::string_view event, std::string_view argument) {
        const std::string text = "42[\"" + std::string(event) + "\"," + std::string(argument) + "]";
        std::string frame = "\x81";
        const size_t size = text.size();
        if (size < 126) frame += char(0x80 | size);
        else frame += {char(0x80 | 126), char(size >> 8), char(size)};
        frame.append(4, '\0');  // a mask that changes nothing
        return Write(frame + text);
    }

private:
    bool Write(std::string_view bytes) { return send(handle, bytes.data(), bytes.size(), MSG_NOSIGNAL) == ssize_t(bytes.size()); }
    const int handle;
};

}  // namespace game
