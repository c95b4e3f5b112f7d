#pragma once

#include "account/social/ChatMessage.h"

namespace game {

/// What the chat's panel shows, and where what is written there goes.
struct UIChatSource {
    enum class Mode : int32_t { ChatChannel, ChatGuild, ChatPrivate, ChatCustom, RoomPrivate, ChatAll, ChatShout };
    Mode mode = Mode::ChatChannel;

    ChatRoomType RecvRoomType() const;  // also names the tab
    ChatRoomType SendRoomType() const;
    static const char* TabOf(ChatRoomType category);
    /// By the name of its tab; the channel for whatever is none.
    static UIChatSource OfTab(std::string_view name);
};

}  // namespace game
