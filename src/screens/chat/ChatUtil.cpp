/*
 * Answers the questions that chat windows, speech balloons and notifications share: which room a
 * category means, which message belongs into which view, who is blocked, and how typed lines and
 * room ids are taken apart. The functions keep nothing themselves and read the chat's rooms and
 * the session's data. The chat block is the exception: CheckChatBlockState writes it into the
 * TeamCache, from where ShowChatBlockInfoPopup reads it. The popup therefore shows what the last
 * check has stored.
 */
#include "screens/chat/ChatUtil.h"

#include "account/social/ChatBlacklistData.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "screens/startup/UIBlockInfoPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/AccountRequests.h"
#include "text/Localizer.h"

namespace game {

using SDK::Chat;

// Name "Ann" with number "12" gives "Ann#12". Connecting and renaming both go through here, so
// others see the same form either way.
static String OwnNickname() { return Format("{0}#{1}", Team().name, Team().nameNo); }

void ChatUtil::TryConnect() {
    const TeamSchema& team = Team();
    // Does nothing when connected, so it may be called whenever a chat opens. Name and number must
    // both be there, or the nickname would be half empty.
    if (Chat::IsConnected() || !Session::Instance().IsOnlineMode || team.name.empty() || team.nameNo.empty()) return;
    Chat::Connect(team._id, OwnNickname());
}
void ChatUtil::TellChannel(const String& type, const String& extras) {
    const Ptr<ChatRoom> channel = Chat::GetFirstOnlineRoom(ChatRoomType::Channel);
    // Type and extras carry the content, the text itself is just "()". Without an online channel
    // nothing is sent.
    if (channel) Chat::SendNotificationMessageToRoom(channel->roomType, channel->roomId, type, "()", nullptr, extras);
}
void ChatUtil::TellOwnName() {
    if (Chat::IsConnected()) Chat::ChangeNickname(OwnNickname());
}

bool ChatUtil::IsBefore(const Ptr<ChatMessage>& a, const Ptr<ChatMessage>& b) {
    // A strict order, fit for sorting: with equal times the sender decides, and two messages of
    // one sender at the same time are neither before the other.
    return a->timestamp != b->timestamp ? a->timestamp < b->timestamp : a->userId.View() < b->userId.View();
}

bool ChatUtil::IsPrivateMsg(const ChatMessage& msg, const String& roomId, bool containSystem) {
    // With containSystem, system messages pass whatever roomId is. The message must have a room,
    // as it is read without a check.
    return (containSystem && msg.room->roomType == ChatRoomType::System) || msg.room->roomId == roomId;
}
List<Ptr<ChatMessage>> ChatUtil::FilterPrivateMsgs(const List<Ptr<ChatMessage>>& privateMsgs, const String& roomId, bool containSystem) {
    List<Ptr<ChatMessage>> own = Empty;
    for (const Ptr<ChatMessage>& msg : privateMsgs)
        if (IsPrivateMsg(*msg, roomId, containSystem)) own.push_back(msg);
    return own;
}

// One rule for online and joined rooms: ofType lists the rooms of a type, first gives the first of
// them. Just Private looks at privateRoomId. All and Shout have no room of their own and stand for
// the channel's. Null means that no such room is there or that the category, like System, has
// none.
template <class OfType, class First>
static Ptr<ChatRoom> FindRoom(ChatRoomType category, const String& privateRoomId, OfType ofType, First first) {
    switch (category) {
        case ChatRoomType::Private:
            for (const Ptr<ChatRoom>& room : ofType(category))
                if (room->roomId == privateRoomId) return room;
            return nullptr;
        case ChatRoomType::Channel:
        case ChatRoomType::All:
        case ChatRoomType::Shout:
            return first(ChatRoomType::Channel);
        case ChatRoomType::Guild:
        case ChatRoomType::Custom:
            return first(category);
        default:
            return nullptr;
    }
}
Ptr<ChatRoom> ChatUtil::FindCurrOnlineRoom(ChatRoomType category, const String& privateRoomId) {
    return FindRoom(category, privateRoomId, Chat::GetOnlineRooms, Chat::GetFirstOnlineRoom);
}
Ptr<ChatRoom> ChatUtil::FindCurrJoinedRoom(ChatRoomType category, const String& privateRoomId) {
    return FindRoom(category, privateRoomId, Chat::GetJoinedRooms, Chat::GetFirstJoinedRoom);
}

bool ChatUtil::CanAddMsg(ChatRoomType category, const String& privateRoomId, const ChatMessage& msg) {
    const ChatRoomType type = msg.room->roomType;
    if (type == ChatRoomType::System) return true;
    // Asks with the message's own type and room, not with the view's: All itself would find
    // nothing but the channel, and a guild message would be left out.
    if (category == ChatRoomType::All) return FindCurrOnlineRoom(type, msg.room->roomId) != nullptr;
    // Shouts also appear in the Custom view, though they come from another room. This has to stand
    // before the comparison of room ids, which would turn them away.
    if (category == ChatRoomType::Custom && msg.HasExtra("shout")) return true;
    // Having the extra is not enough for the Shout view: the message must also come from the
    // channel's room, which is compared below.
    if (category == ChatRoomType::Shout && !msg.HasExtra("shout")) return false;
    const Ptr<ChatRoom> room = FindCurrOnlineRoom(category, privateRoomId);
    return room && room->roomId == msg.room->roomId;
}

bool ChatUtil::IsChatBlacklistTeam(const String& teamId) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    // Without saved data nobody counts as blocked.
    return save && save->GetChatBlacklistData().IsChatBlacklistTeam(teamId.View());
}

bool ChatUtil::MayInvite(const String& teamId, bool isHousemate) {
    return isHousemate || !GameOptionManager::Instance().NotifyInvitationFromOnlyFriend() || Team().FindFriend(teamId.View());
}

List<Ptr<ChatRoom>> ChatUtil::RoomsOfNotes() {
    Chat::Rooms rooms = Chat::GetJoinedRooms(ChatRoomType::Private);
    std::erase_if(
        rooms, [](const Ptr<ChatRoom>& room) { return IsChatBlacklistTeam(Chat::GetPrivateRoomTargetTeamId(room->roomId, Team()._id)); });
    return rooms;
}

bool ChatUtil::IsValidChatMsgForConsumer(ChatMsgConsumerType consumer, const ChatMessage& message) {
    // Comes before the blacklist, so direct messages pass even from blocked senders. A consumer
    // that doesn't want them has to sort them out first, as ChatTypingManager does.
    if (message.type == ChatMessage::Type::Direct) return true;
    if (IsChatBlacklistTeam(message.userId)) return false;
    switch (consumer) {
        case ChatMsgConsumerType::ChatUI:
            return true;
        case ChatMsgConsumerType::ChatSpeech:
            // Lines from the history were said earlier and don't get a balloon now. The player's
            // own words do, unlike for notifications.
            return !message.HasExtra("history") && !message.HasExtra("notification");
        case ChatMsgConsumerType::ChatNotification:  // nobody needs to be told what he says himself
            return message.userId != Team()._id && !message.HasExtra("history");
    }
    return false;
}

// Calls back at once while the last question is younger than the interval, otherwise when the
// server has answered. If there is no cache any more by then, the callback is not called.
void ChatUtil::CheckChatBlockState(Func<void(bool)> callback) {
    TeamCache* cache = Session::Instance().TeamCache();
    if (!cache) return callback(false);
    const int64_t now = Now();
    if (now - cache->ChatBlockCheckTime < BalanceManager::Get<ChatBalanceData>()->blockCheckInterval)
        return callback(cache->ChatBlockState && now < cache->ChatBlockEndTime);
    // Noted before the answer is there: calls in the meantime get the old state instead of asking
    // again.
    cache->ChatBlockCheckTime = now;
    const auto take = [callback](const GameRequest::GetBlockInfo::ResponseData& told) {
        // Fetched anew, as the session may have changed while the question was out.
        TeamCache* asked = Session::Instance().TeamCache();
        if (!asked) return;
        const int64_t at = GameClient::Instance().LastTimestamp();
        // The start belongs to the block, the end doesn't: one from 100 to 200 holds at 100 and at
        // 199, but not at 200. An empty reason means no block.
        asked->ChatBlockState = !told.blockReason.empty() && at >= told.blockStartTime && at < told.blockEndTime;
        if (asked->ChatBlockState) {
            asked->ChatBlockName = told.blockName;
            asked->ChatBlockReason = told.blockReason;
            asked->ChatBlockStartTime = told.blockStartTime;
            asked->ChatBlockEndTime = told.blockEndTime;
        }
        callback(asked->ChatBlockState);
    };
    AskServer<GameRequest::GetBlockInfo>({int32_t(GameRequest::BlockType::ChatBlock)}, take, [take] {
        // An empty answer has no reason, so take stores false and calls back with it.
        take({});  // nobody is kept silent by a lost answer
        return true;
    });
}
void ChatUtil::ShowChatBlockInfoPopup() {
    const TeamCache* cache = Session::Instance().TeamCache();
    if (cache)
        UIBlockInfoPopup::Show(cache->ChatBlockName, cache->ChatBlockStartTime, cache->ChatBlockEndTime, cache->ChatBlockReason, nullptr,
                               Localizer::LT("code.chatutil.1"), Localizer::LT("commonstring.word.answertype_ok"));
}

String ChatUtil::FixChatInputText(const String& text) {
    // Null stays null, while a text of nothing but blanks becomes an empty line.
    if (text.IsNull()) return nullptr;
    std::string line;
    // Breaks and tabs are dropped, not replaced: "a\nb" becomes "ab". Going by bytes does no harm
    // to UTF-8, whose longer characters don't contain these values.
    for (const char c : text)
        if (c != '\t' && c != '\n' && c != '\r') line += c;
    // Cuts one blank as a whole, since the two special ones take several bytes in UTF-8. The loop
    // below goes on until none of the three fits, so mixed blanks go in any order, and those
    // inside the line stay.
    const auto endsWith = [&](std::string_view blank) {
        if (!line.ends_with(blank)) return false;
        line.resize(line.size() - blank.size());
        return true;
    };
    while (endsWith(" ") || endsWith("\u00A0") || endsWith("\u3000")) continue;
    return line;
}

String ChatUtil::MakeCustomChannelRoomId(const String& identifier, const List<String>& values) {
    std::string id(identifier.View());
    // "raid" with "GAME" and "3" gives "raid:GAME:3". A value must not contain a colon, or
    // GetCustomChannelInfo would split it.
    for (const String& value : values) id.append(":").append(value.View());
    return id;
}
ChatUtil::CustomChannelInfo ChatUtil::GetCustomChannelInfo(const String& roomId) {
    CustomChannelInfo info;
    std::string_view rest = roomId.View();
    // Takes four parts at most: "raid:GAME:3" leaves value3 as it was made, and of "a:b:c:d:e" the
    // "e" is lost.
    for (String* part : {&info.identifier, &info.value1, &info.value2, &info.value3}) {
        const size_t end = rest.find(':');
        *part = rest.substr(0, end);
        if (end == std::string_view::npos) break;
        rest.remove_prefix(end + 1);
    }
    return info;
}
String ChatUtil::ValueInExtras(const List<String>& extras, std::string_view key) {
    // The first match counts. The "=" must follow right after the key, so "equip" doesn't find
    // "equip-id=5", while "equip-id" gives "5". The size is compared before that character is
    // read.
    for (const String& extra : extras)
        if (extra.starts_with(key) && extra.size() > key.size() && extra[key.size()] == '=') return extra.View().substr(key.size() + 1);
    return nullptr;
}

}  // namespace game
