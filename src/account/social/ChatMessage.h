#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace game {

/// `All` and `Shout` are only places where messages are filed; no room is one.
enum class ChatRoomType : int32_t { System, Channel, Private, Guild, Custom, All, Shout = 100 };

struct ChatRoom {
    ChatRoomType roomType = ChatRoomType::System;
    String roomId;  // of a custom room "kind:..."
};

/// One message as it has come in, or as the client itself has made it.
struct ChatMessage {
    enum class Type : int32_t { System, Broadcast, Whisper, Direct };
    Type type = Type::Broadcast;
    Ptr<ChatRoom> room;
    String userId, nickname, message;  // the sender's team
    int64_t timestamp = 0;
    List<String> extras;  // "shout", "notification" ...

    bool HasExtra(std::string_view extra) const { return extras.Contains(String(extra)); }
    /// Whether the text may colour itself. What players type never may.
    bool SupportBBCode() const { return type == Type::System || HasExtra("notification"); }
};

}  // namespace game
