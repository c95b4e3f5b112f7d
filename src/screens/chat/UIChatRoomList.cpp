/*
 * Fills one row of the list of private rooms with the other player's name, the last message, its
 * time and the number of unread ones. The name and the last message are looked up in the Private
 * list of UIChatMsgManager on each refresh, so the row keeps no copy. The unread count comes from
 * the team's save data.
 */
#include "screens/chat/UIChatRoomList.h"

#include "account/social/ChatDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/chat/UIChatNotification.h"
#include "text/Localizer.h"
#include "ui/TextPages.h"

namespace game {

MEMBERS(UIChatRoomListElem, labelFormatters, switchers)
MEMBERS(UIChatRoomList)

String UIChatRoomListElem::NameOf(const ChatRoom& room) {
    const Ptr<ChatMember> other = room.GetMemberByTeamId(SDK::Chat::GetPrivateRoomTargetTeamId(room.roomId, Team()._id).View());
    if (other && !other->nickname.empty()) return other->nickname;
    // The list runs from the oldest, so the first line with a nickname gives it. The player's own
    // lines are passed over, as they would give his own name.
    for (const Ptr<ChatMessage>& msg : UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Private))  // he has gone, his words haven't
        if (msg->room->roomId == room.roomId && msg->userId != Team()._id && !msg->nickname.empty()) return msg->nickname;
    return Localizer::LT("code.uichatroomlistelem.1");
}

Ptr<ChatMessage> UIChatRoomListElem::LastOf(const ChatRoom& room) {
    const auto& all = UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Private);
    // Searched from the end for the newest. The test comes before the step down, so an empty list
    // ends at once and the unsigned index never goes below 0 inside the loop.
    for (size_t i = all.size(); i-- > 0;)
        if (all[i]->room->roomId == room.roomId) return all[i];
    return nullptr;
}

/// All of it is one touch away.
static String BeginningOf(const ChatMessage& note) {
    // Plain text is cut first and escaped afterwards; the other way round, the cut could split an
    // escape. Text with markup is cut at a place found by TextPages instead, and gets its dots
    // only if something was left off.
    if (!note.SupportBBCode()) return EscapeMarkup(UIChatNotification::ConvertChatMessageForce(note.message).View());
    const size_t end = TextPages::PlaceOf(note.message.View(), UIChatNotification::MAX_DISPLAY_LENGTH);
    return end < note.message.size() ? String(note.message.substr(0, end).append("...")) : note.message;
}

void UIChatRoomListElem::OnRefresh() {
    if (!Source()) return;
    const ChatRoom& room = *Source();
    const Ptr<ChatMessage> last = LastOf(room);
    TeamSaveData* save = Session::Instance().TeamSaveData();
    const int32_t unread = save ? save->GetNewChatMessage(room.roomId) : 0;
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        using enum LabelFormatterValueType;
        // Returned apart because it is a number, while the choices below are strings. Without a
        // last message, LastMessage and Time stay empty.
        if (value == UnreadCount) return unread;
        return value == Name                  ? EscapeMarkup(NameOf(room).View())
               : value == LastMessage && last ? BeginningOf(*last)
               : value == Time && last        ? ChatDescTool::BuildChatTime(*last)
                                              : String(Empty);
    }, [&](LabelFormatterConditionType condition) {
        using enum LabelFormatterConditionType;
        // Conditions other than HasUnread and IsOnline hold for every row.
        return condition == HasUnread ? unread > 0 : condition != IsOnline || SDK::Chat::IsRoomOnline(room.roomType, room.roomId);
    });
}

}  // namespace game
