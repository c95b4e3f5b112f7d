#pragma once

#include "account/social/ChatMessage.h"

namespace game {

struct GuildSchema;

/// What clients tell each other through the chat, without the players' doing: invitations, and changes in the house.
struct ChatDirectMessage {
    enum class MessageType : int32_t {
        RaidInvitation,
        DuelInvitation,
        GuildSquareChange,
        GuildOrnamentChange,
        GuildNoticeChange,
        DuelInvitationAnswer,
        DuelCalledOff  // before it was answered
    };
    /// The text to send by Chat::SendDirectMessage. `accepted` is only told by an answer.
    static String MakeJson(MessageType type, bool accepted = false);
    static void BroadcastToGuildMembers(MessageType type, const GuildSchema& guild, const String& callerTeamId);

    struct Processor {
        static void OnChatMessage(const ChatMessage& message);
    };
};

}  // namespace game
