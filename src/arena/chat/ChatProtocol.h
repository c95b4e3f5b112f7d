#pragma once

#include "account/social/ChatMessage.h"
#include "engine/json/Json.h"

namespace game {

class Crypto;

/// What client and server of the chat say to each other. Each event has one argument, an envelope: {"body": "..."}.
struct ChatEvents {
    static constexpr const char *chatReject = "chat/reject", *chatEnter = "chat/enter", *chatLeave = "chat/leave",
                                *chatUsers = "chat/users", *chatLogs = "chat/logs", *chatNick = "chat/nick", *chatBmsg = "chat/bmsg",
                                *chatWmsg = "chat/wmsg", *chatTyping = "chat/typing", *chatNotices = "chat/notices",
                                *chatDirect = "chat/direct", *chatDirectCb = "chat/direct_cb", *chatShout = "chat/shout",
                                *chatShoutCb = "chat/shout_cb", *chatInvite = "chat/invite", *chatUserinfos = "chat/userinfos",
                                *chatUserinfosCb = "chat/userinfos_cb", *chatPing = "chat/ping", *chatPvpRankTops = "chat/pvpRankTops",
                                *chatSurvivalPvpRankTops = "chat/survivalPvpRankTops";
    /// What servers say.
    static constexpr const char* Told[] = {chatReject, chatEnter,   chatLeave,  chatUsers,       chatLogs,        chatNick,
                                           chatBmsg,   chatWmsg,    chatTyping, chatNotices,     chatDirect,      chatDirectCb,
                                           chatShout,  chatShoutCb, chatInvite, chatUserinfosCb, chatPvpRankTops, chatSurvivalPvpRankTops};
};

/// Somebody in a room, as both sides describe him.
struct ChatUserData {
    String user, nick;
    static ChatUserData Read(const Json& json) { return {json["user"].Text(), json["nick"].Text()}; }
    void Write(JsonWriter& to, std::string_view room) const;
};

/// The payload, closed with the key of whoever speaks: a player's with his session's, the server's with the room's.
struct ChatEnvelope {
    static String Close(const Crypto& key, const std::string& payload);
    /// Null for whatever doesn't open, or is no object.
    static Ptr<const Json> Open(const Crypto& key, const Json& envelope);
    /// Of a question at the desk, which has no envelope: the game's session, "SID/ID", proves who asks.
    static constexpr const char* SessionHeader = "Session";
};

/// The two ids of a private room, in an order that both know.
struct ChatPrivateRoom {
    static constexpr std::string_view separator = "_(*private*)_";
    static String IdOf(const String& one, const String& other);
    /// Null when it is no private room.
    static String OtherOf(const String& roomId, const String& own);
    /// Whether this team may be there at all.
    static bool IsOf(const String& roomId, const String& teamId);
};

/// "shout;equip;equip-id=5"
struct ChatExtras {
    static constexpr char delimiter = ';';
    static List<String> Split(std::string_view text);  // null when there is nothing
    static String Join(const List<String>& extras);
};

}  // namespace game
