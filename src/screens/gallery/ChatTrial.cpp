#include <cstdlib>

#include "arena/chat/Chat.h"
#include "engine/app/Driver.h"
#include "screens/chat/ChatUtil.h"

namespace game {
namespace {

/// chatroom NAME [TIMES]: the player talks there with whoever has gone there, too. More than once: in and out within a frame, and in again.
/// Without a name he leaves it.
const DriverStep chatRoom("chatroom", [](const std::vector<std::string>& words) {
    using SDK::Chat;
    if (!Chat::GetFirstOnlineRoom(ChatRoomType::Channel)) return false;
    if (words.size() < 2) {
        Chat::LeaveFromRoomOfType(ChatRoomType::Custom);
        return true;
    }
    const String room = ChatUtil::MakeCustomChannelRoomId("trial", {String(words[1])});
    for (int times = words.size() > 2 ? std::atoi(words[2].c_str()) : 1; times > 0; --times) {
        Chat::JoinToCustomRoom(ChatRoomType::Custom, room, true, true);
        if (times > 1) Chat::LeaveFromRoom(ChatRoomType::Custom, room);
    }
    return true;
});

}  // namespace
}  // namespace game
