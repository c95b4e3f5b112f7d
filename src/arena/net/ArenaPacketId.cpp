/*
 * Turns packet ids into their decimal event names and back, through one table generated from the
 * list in the header. An unknown number throws on the way out, while an unreadable name gives
 * UNKNOWN on the way in.
 */
#include "arena/net/ArenaPacketId.h"

#include <charconv>
#include <stdexcept>
#include <unordered_map>

namespace game::ArenaExtensions {
namespace {

const std::unordered_map<int32_t, std::string>& Names() {
    // Built on first use and kept, so ConvertToString can return references into it. UNKNOWN is in
    // it, too, as "-1".
    static const std::unordered_map<int32_t, std::string> names = {
#define ARENA_PACKET(name, number) {number, #number},
        ARENA_PACKET_IDS(ARENA_PACKET)
#undef ARENA_PACKET
    };
    return names;
}

}  // namespace

const std::string& ConvertToString(ArenaPacketId packetId) {
    const auto found = Names().find(int32_t(packetId));
    if (found == Names().end()) throw std::out_of_range("no packet has the number " + std::to_string(int32_t(packetId)));
    return found->second;
}

ArenaPacketId ToPacketId(std::string_view eventName) {
    int32_t number = 0;
    const char* end = eventName.data() + eventName.size();
    const auto result = std::from_chars(eventName.data(), end, number);
    // The whole name must be a number: "200x" stops before its end and is refused. A number that
    // parses must also be on the list, so "3" gives UNKNOWN.
    const bool isPacket = result.ec == std::errc() && result.ptr == end && Names().contains(number);
    return isPacket ? ArenaPacketId(number) : ArenaPacketId::UNKNOWN;
}

}  // namespace game::ArenaExtensions
