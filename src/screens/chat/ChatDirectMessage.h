#pragma once

#include "account/social/ChatMessage.h"
#include "engine/base/Hook.h"
#include "engine/object/Event.h"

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
        GameCalledOff,  // by the servers: a room to which the player was invited takes nobody any more
        FriendInvitation,
        FriendAccepted,
        FriendParted,  // nobody is told, but the list is right
        HouseKnock,    // to those who may open the door
        HouseInvitation,
        HouseAnswer,    // to whoever has knocked
        HouseNewcomer,  // to all who live there: somebody came in by an invitation, or an open door
        HouseKeys,      // to whoever has got other keys there, or none: the house itself tells him
        FriendChanged   // has another name or shows another hero: nobody is told, but the list is right
    };
    /// The text to send by Chat::SendDirectMessage. `accepted` is only told by an answer.
    static String MakeJson(MessageType type, bool accepted = false);
    static void Send(MessageType type, const List<String>& teamIds, bool accepted = false);
    /// To a game that waits for them. The player hears when somebody isn't there to read it.
    static void Invite(MessageType type, const List<String>& teamIds);
    static void BroadcastToGuildMembers(MessageType type, const GuildSchema& guild, const String& callerTeamId);

    struct Processor {
        static void OnChatMessage(const ChatMessage& message);
    };

    /// Of the five kinds about doors and keys, for pages that show them. The player has been told.
    static inline Event<MessageType> atDoor;
    /// Of the three kinds about its yard and its board: somebody else with keys has changed them.
    static inline Event<MessageType> inYard;

    // ---- whoever keeps the player's invitations hears of them ----
    static inline Hook<void(const String& hostId)> invited{"ChatDirectMessage::invited", "arena games"};
    /// Who it was that has called off his challenge; empty: it was another game, or the player had answered it already.
    static inline Hook<String(const String& gameId)> calledOff{"ChatDirectMessage::calledOff", "arena games"};
};

}  // namespace game
