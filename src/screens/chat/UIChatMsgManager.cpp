/*
 * Keeps what is said in the chat in lists sorted by time, one for each category, and passes the
 * chat's events on to the screens. OnMessage sifts what arrives, AddMessage spreads it over the
 * lists, and MsgAdded tells the listeners. Joining or leaving a room first tidies the lists and
 * then raises its event, so that listeners find them in order. Create enters the manager as a
 * listener and OnDestroy takes it out again.
 */
#include "screens/chat/UIChatMsgManager.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/chat/ChatUtil.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIChatMsgManager)

void UIChatMsgManager::Create() {
    // Registered together with the first instance, so calling Create again doesn't register it
    // twice.
    if (!HasInstance()) SDK::Chat::AddEventListener(&Instance());
}
void UIChatMsgManager::DestroyManager() {
    if (HasInstance()) Instance().Object().Destroy();
}
void UIChatMsgManager::OnDestroy() { SDK::Chat::RemoveEventListener(this); }

void UIChatMsgManager::OnUpdate() {
    // Real time, so the connection is looked after even while the game is slowed or paused. The
    // count begins at 1, which makes the first update try at once, then about once a second.
    sinceLook += GetWorld().Clock().unscaledDelta;
    if (sinceLook < 1) return;
    sinceLook = 0;
    ChatUtil::TryConnect();
}

const UIChatMsgManager::Messages& UIChatMsgManager::GetMsgList(ChatRoomType category) const {
    // Asking for an unused category returns this shared empty list and adds no entry to the map.
    static const Messages none = Empty;
    const auto found = _msgDict.find(category);
    return found == _msgDict.end() ? none : found->second;
}
void UIChatMsgManager::ClearMessage(ChatRoomType category) { _msgDict[category].clear(); }

bool UIChatMsgManager::AddMessageWithCategory(ChatRoomType category, const Ptr<ChatMessage>& msg) {
    Messages& list = _msgDict[category];
    if (list.size() >= MaxChatMessage) list.erase(list.begin());
    // Finds the first message that isn't before the new one. If the new one isn't before that
    // either, the two are equal and it is refused. A late message goes to its place in time, not
    // to the end.
    const auto place = std::lower_bound(list.begin(), list.end(), msg, ChatUtil::IsBefore);
    if (place != list.end() && !ChatUtil::IsBefore(msg, *place)) return false;
    list.insert(place, msg);
    return true;
}

void UIChatMsgManager::AddMessage(const Ptr<ChatMessage>& msg) {
    const bool isNewInAll = AddMessageWithCategory(ChatRoomType::All, msg);
    bool isShoutRefused = false, isRoomRefused = false;
    if (msg->HasExtra("shout"))
        isShoutRefused = !AddMessageWithCategory(ChatRoomType::Shout, msg) || !AddMessageWithCategory(ChatRoomType::Custom, msg);
    // A system line goes where its targets say, or to Channel if it names none. Each target is
    // tried even after one has refused, since |= doesn't stop early.
    if (msg->room->roomType != ChatRoomType::System) isRoomRefused = !AddMessageWithCategory(msg->room->roomType, msg);
    else if (msg->targetCategories.empty()) isRoomRefused = !AddMessageWithCategory(ChatRoomType::Channel, msg);
    else
        for (const ChatRoomType category : msg->targetCategories) isRoomRefused |= !AddMessageWithCategory(category, msg);
    // A line with "history" is announced even if All has it already, as long as its room's lists
    // took it. Other lines must be new in All too, and a shout also in the shout lists.
    if (!isRoomRefused && ((isNewInAll && !isShoutRefused) || msg->HasExtra("history"))) MsgAdded(msg);
}

void UIChatMsgManager::OnMessage(const Ptr<ChatMessage>& message) {
    if (message->type == ChatMessage::Type::Direct) return ChatDirectMessage::Processor::OnChatMessage(*message);
    if (!ChatUtil::IsValidChatMsgForConsumer(ChatMsgConsumerType::ChatUI, *message)) return;
    // Lists refuse equal messages, so the time is moved on before the line is stored. If 100 and
    // 101 are taken by system lines, a new one at 100 becomes 102.
    if (message->type == ChatMessage::Type::System)  // two within one moment are still two
        for (const Messages& all = GetMsgList(ChatRoomType::All);
             !all.empty() && std::any_of(all.rbegin(), all.rend(), [&](const auto& each) {
            return each->type == ChatMessage::Type::System && each->timestamp == message->timestamp;
        });)
            ++message->timestamp;
    AddMessage(message);
}

/// What was said in the channel, in the house or on the yard that the player has left for another.
void UIChatMsgManager::ForgetOthers(ChatRoomType category, const ChatRoom& joined) {
    // Rooms are told apart by number for channels, by id for guilds and by value2 for plazas.
    // Entering channel 3 drops the lines of channel 2 but leaves those of the guild. Joining a
    // private room forgets nothing.
    const bool isChannel = joined.roomType == ChatRoomType::Channel, isHouse = joined.roomType == ChatRoomType::Guild;
    const ChatUtil::CustomChannelInfo own = ChatUtil::GetCustomChannelInfo(joined.roomId);
    if (!isChannel && !isHouse && own.identifier != "plaza") return;
    std::erase_if(_msgDict[category], [&](const Ptr<ChatMessage>& msg) {
        const ChatRoom& room = *msg->room;
        if (room.roomType != joined.roomType) return false;
        if (isChannel) return room.roomNo != joined.roomNo;
        if (isHouse) return room.roomId != joined.roomId;
        const ChatUtil::CustomChannelInfo info = ChatUtil::GetCustomChannelInfo(room.roomId);
        return info.identifier == "plaza" && info.value2 != own.value2;
    });
}

void UIChatMsgManager::OnJoinedToRoom(const Ptr<ChatRoom>& room) {
    ForgetOthers(ChatRoomType::All, *room);
    ForgetOthers(room->roomType, *room);
    if (room->roomType == ChatRoomType::Custom) {
        // Shouts belong in the Custom list too, so those missing are merged in by time. The same
        // lookup as in AddMessageWithCategory keeps out those already there. The list may grow too
        // long meanwhile and is cut once at the end: of 1030 lines, the oldest 30 go.
        Messages& custom = _msgDict[ChatRoomType::Custom];
        for (const Ptr<ChatMessage>& shout : GetMsgList(ChatRoomType::Shout)) {
            const auto place = std::lower_bound(custom.begin(), custom.end(), shout, ChatUtil::IsBefore);
            if (place == custom.end() || ChatUtil::IsBefore(shout, *place)) custom.insert(place, shout);
        }
        if (custom.size() > MaxChatMessage) custom.erase(custom.begin(), custom.end() - std::ptrdiff_t(MaxChatMessage));
    }
    JoinedToRoom(room);
}
void UIChatMsgManager::OnLeaveRoom(const Ptr<ChatRoom>& room) {
    // The room's id is compared with the guild the player has now. Losing the connection to his
    // own guild's room therefore keeps its lines.
    if (room->roomType == ChatRoomType::Guild && room->roomId != Team().guildId)  // he has moved out: a lost line leads back there
        for (const ChatRoomType category : {ChatRoomType::All, ChatRoomType::Guild})
            std::erase_if(_msgDict[category], [&room](const Ptr<ChatMessage>& msg) {
                return msg->room->roomType == room->roomType && msg->room->roomId == room->roomId;
            });
    LeaveRoom(room);
}

static void SayWhoMoves(const ChatRoom& room, const ChatMember& member, const char* key) {
    // Comings and goings become a line of text in private rooms only; the events are raised for
    // other rooms as well.
    if (room.roomType == ChatRoomType::Private)
        SDK::Chat::SendSelfSystemMessage(Localizer::LTFormat(key, EscapeMarkup(member.nickname.View())), {ChatRoomType::Private});
}
void UIChatMsgManager::OnOtherMemberJoinedToRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) {
    SayWhoMoves(*room, *member, "code.uichatmsgmanager.6");
    OtherMemberJoinedToRoom(room, member);
}
void UIChatMsgManager::OnOtherMemberLeftFromRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) {
    SayWhoMoves(*room, *member, "code.uichatmsgmanager.8");
    OtherMemberLeftFromRoom(room, member);
}
void UIChatMsgManager::OnGameNotices(const List<Ptr<SDK::GameNotice>>& notices) { GameNotices(notices); }

bool UIChatMsgManager::OnBackKey() {
    // Listeners get the arguments by reference and set Consumed. If nobody does, the result is
    // false and the key is free for another use.
    BackKeyEventArgs args;
    BackKey(args);
    return args.Consumed;
}

}  // namespace game
