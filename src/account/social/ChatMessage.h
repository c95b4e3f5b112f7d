#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace game {

/// `All` and `Shout` are only places where messages are filed; no room is one.
enum class ChatRoomType : int32_t { System, Channel, Private, Guild, Custom, All, Shout = 100 };
enum class TypingStatus : int32_t { None, Typing };

struct ChatMember {
    String teamId, nickname;
    TypingStatus typingStatus = TypingStatus::None;
};

/// The same object from joining until the room is left or lost.
struct ChatRoom {
    ChatRoomType roomType = ChatRoomType::System;
    String roomId;       // of a custom room "kind:..."
    int32_t roomNo = 0;  // of a channel
    List<Ptr<ChatMember>> members = Empty;

    Ptr<ChatMember> GetMemberByTeamId(std::string_view teamId) const {
        for (const Ptr<ChatMember>& member : members)
            if (member->teamId == teamId) return member;
        return nullptr;
    }
};

/// One message as it has come in, or as the client itself has made it.
struct ChatMessage {
    enum class Type : int32_t { System, Broadcast, Whisper, Direct };
    Type type = Type::Broadcast;
    Ptr<ChatRoom> room;
    String userId, nickname, message;  // the sender's team
    int64_t timestamp = 0;
    List<String> extras;                    // "shout", "notification" ...
    List<ChatRoomType> targetCategories{};  // of a system message: where it is read; none: in the channel

    bool HasExtra(std::string_view extra) const { return extras.Contains(String(extra)); }
    /// Whether the text may colour itself. What players type never may.
    bool SupportBBCode() const { return type == Type::System || HasExtra("notification"); }
};

struct ChatTyping {
    Ptr<ChatRoom> room;
    String userId, nickname;
    TypingStatus typingStatus = TypingStatus::None;
    int64_t timestamp = 0;
};

}  // namespace game
