/*
 * Builds the coloured pieces of a chat line from a message. The room's type and the extras of the
 * message choose a colour in TeamNameColor and MessageColor; the Get functions hand out that
 * colour, and the Build functions write it in brackets before the words, so both agree. Nicknames
 * are escaped here, and so are messages that may not bring their own markup.
 */
#include "account/social/ChatDescTool.h"

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "text/Localizer.h"

namespace game {
namespace {

using enum ColorType;

// A message without a room counts as a system message. In the cases for other rooms msg.room is
// therefore set and can be used without a check.
ChatRoomType RoomOf(const ChatMessage& msg) { return msg.room ? msg.room->roomType : ChatRoomType::System; }
bool IsShout(const ChatMessage& msg) { return msg.HasExtra("shout"); }
/// The game tells it in somebody's name, and it should be noticed.
bool IsNotification(const ChatMessage& msg) { return msg.HasExtra("notification") && !msg.HasExtra("user-style"); }

String Header(const char* key, ColorType color) { return Format(Localizer::LT(key), ColorTable::GetColorHexRGB(color)); }
String Notice(ColorType color) { return Header("Fixed_NoticeTag", color); }

// Goes by what stands before the colon: both "raid:5" and "raid-lobby:5" give the raid's header.
// "plaza" is compared only when there was no "-lobby" to cut off. For other kinds the result is
// null, and the line gets no header.
const char* CustomHeader(std::string_view roomId) {
    std::string_view kind = roomId.substr(0, roomId.find(':'));
    if (kind.ends_with("-lobby")) kind.remove_suffix(6);
    else if (kind == "plaza") return "code.chatdesctool.8";
    return kind == "raid"        ? "code.chatdesctool.9"
           : kind == "dominion"  ? "code.chatdesctool.10"
           : kind == "duel"      ? "code.chatdesctool.11"
           : kind == "worldboss" ? "code.chatdesctool.12"
                                 : nullptr;
}

// A shout changes the name's colour only in a channel; elsewhere the room decides, and in a guild
// also whether it is a notification.
ColorType TeamNameColor(const ChatMessage& msg) {
    const bool isNotification = IsNotification(msg);
    switch (RoomOf(msg)) {
        case ChatRoomType::System:
            return Chat_SystemMessage;
        case ChatRoomType::Private:
            return Chat_PrivateMessage;
        case ChatRoomType::Guild:
            return isNotification ? Chat_GuildAwakenMessage : Chat_GuildMessage;
        case ChatRoomType::Custom:
            return Chat_CustomMessage;
        case ChatRoomType::Channel:
            if (IsShout(msg)) return isNotification ? Chat_AwakenShoutTeamName : Chat_ShoutTeamName;
            return isNotification ? Chat_AwakenMessage : Chat_PublicMessage;
        default:
            return Chat_PublicMessage;
    }
}

// The order matters: system messages and notifications in a channel or guild are settled before
// shouts, and shouts before the player's own messages. A notification in a private or custom room
// gets no colour of its own and goes on to the later checks.
ColorType MessageColor(const ChatMessage& msg) {
    const ChatRoomType room = RoomOf(msg);
    if (room == ChatRoomType::System) return Chat_SystemMessage;
    if (IsNotification(msg)) {
        if (room == ChatRoomType::Channel) return IsShout(msg) ? Chat_AwakenShoutMessage : Chat_AwakenMessage;
        if (room == ChatRoomType::Guild) return Chat_GuildAwakenMessage;
    }
    if (IsShout(msg)) return Chat_ShoutMessage;
    return msg.userId == Team()._id ? Chat_MyMessage : Chat_NormalMessage;
}

}  // namespace

String ChatDescTool::BuildChatHeader(const ChatMessage& msg) {
    // Asks for the extra itself and not IsNotification, so a notification with "user-style" still
    // gets the notice tag, while its name and text take the colours of ordinary messages.
    const bool isNotice = msg.HasExtra("notification");
    switch (RoomOf(msg)) {
        case ChatRoomType::System:
            return Header("code.chatdesctool.1", Chat_SystemMessage);
        case ChatRoomType::Channel:
            return isNotice ? Notice(Chat_AwakenMessage) : Header("code.chatdesctool.5", Chat_PublicMessage);
        case ChatRoomType::Private:
            return Header("code.chatdesctool.6", Chat_PrivateMessage);
        case ChatRoomType::Guild:
            return isNotice ? Notice(Chat_GuildAwakenMessage) : Header("code.chatdesctool.7", Chat_GuildMessage);
        case ChatRoomType::Custom: {
            const char* key = CustomHeader(msg.room->roomId.View());
            return key ? Header(key, Chat_CustomMessage) : String(Empty);
        }
        default:
            return Empty;
    }
}

Color ChatDescTool::GetChatTeamNameColor(const ChatMessage& msg) { return ColorTable::GetColor(TeamNameColor(msg)); }
String ChatDescTool::BuildChatTeamName(const ChatMessage& msg) {
    // Empty without even a colour tag, as a system message has no sender to show.
    if (RoomOf(msg) == ChatRoomType::System) return Empty;
    return Format("[{0}]{1}", ColorTable::GetColorHexRGB(TeamNameColor(msg)), EscapeMarkup(msg.nickname.View()));
}

Color ChatDescTool::GetChatMessageColor(const ChatMessage& msg) { return ColorTable::GetColor(MessageColor(msg)); }
String ChatDescTool::BuildChatMessage(const ChatMessage& msg, const Func<String(const String&)>& msgTextConverter) {
    // The converter runs before the escaping, so markup it adds survives only in messages that may
    // colour themselves.
    const String text = msgTextConverter ? msgTextConverter(msg.message) : msg.message;
    return Format("[{0}]{1}", ColorTable::GetColorHexRGB(MessageColor(msg)), msg.SupportBBCode() ? text : EscapeMarkup(text.View()));
}

String ChatDescTool::BuildChatTime(const ChatMessage& msg) {
    const DateTime time = TimeUtil::ConvertTickToDateTimeLocal(msg.timestamp);
    return Format("[{0}]{1:00}:{2:00}", ColorTable::GetColorHexRGB(Chat_Time), time.Hour(), time.Minute());
}

}  // namespace game
