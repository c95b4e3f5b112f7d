/*
 * Lists the player's private conversations, lets him leave several at once and begins new ones.
 * `Refresh` fills both the ordinary list and the one for choosing what to remove from the same
 * sorted rooms, and carries the choice over. A new conversation goes from a name to an id by way
 * of the server, then from the id to a room, which is joined if need be and opened in the chat.
 * The answer to the popup's closing is passed along that whole chain, so it stays open until a
 * partner has been found.
 */
#include "screens/chat/UIChatContextRoom.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "server/AskServer.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/ProgressBlock.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIChatContextRoom, listChatRoom, listRemoveChatRoom, labelSelectedRemoveRoom, switcherRemoveRoom, switcherNoRooms,
        switcherHasRemoveRooms)
METHODS(UIChatContextRoom, ChangeStateToRemoveRoom, ChangeStateToManageRoom, RefreshRemoveRoomList, RemoveRooms, CreateRoom)
MEMBERS(UIChatCreateRoomPopup)

using SDK::Chat;

// ---- the list ----

void UIChatContextRoom::Refresh() {
    List<Ptr<ChatRoom>> rooms = ChatUtil::RoomsOfNotes();
    // Rooms are sorted by their last line, newest first. One without a line gets the largest time
    // and so comes before one that was written in a moment ago; equal times keep their order.
    const auto timeOf = [](const Ptr<ChatRoom>& room) {
        const Ptr<ChatMessage> last = UIChatRoomListElem::LastOf(*room);
        return last ? last->timestamp : std::numeric_limits<int64_t>::max();  // just begun: first
    };
    std::stable_sort(rooms.begin(), rooms.end(), [&](const auto& a, const auto& b) { return timeOf(a) > timeOf(b); });
    // Must be read before the lists are renewed, since afterwards the selected elements may show
    // other rooms.
    const List<String> chosen = isPuttingAway ? Chosen() : List<String>(Empty);  // a note may come meanwhile
    for (const auto& list : {listChatRoom, listRemoveChatRoom})
        if (list) list->SetSourceList(rooms).Renew();
    Switch(switcherNoRooms, rooms.empty());
    // With the last room gone there is nothing left to choose, so the removing state ends by
    // itself.
    isPuttingAway = isPuttingAway && !rooms.empty();
    Switch(switcherRemoveRoom, isPuttingAway);
    if (!isPuttingAway) return;
    // Chosen again by room id, not by position, because a new note can move a room up.
    listRemoveChatRoom->Select([&chosen](UIChatRoomListElem& elem) { return chosen.Contains(elem.Source()->roomId); });
    ShowChosen();
}

void UIChatContextRoom::ChangeStateToRemoveRoom() {
    isPuttingAway = true;
    // A choice from an earlier round must not be removed along with the new one.
    listRemoveChatRoom->UnselectAll();
    Switch(switcherRemoveRoom, true);
    ShowChosen();
}
void UIChatContextRoom::ChangeStateToManageRoom() {
    isPuttingAway = false;
    Switch(switcherRemoveRoom, false);
}

List<String> UIChatContextRoom::Chosen() const {
    List<String> rooms = Empty;
    for (const UIChatRoomListElem* elem : listRemoveChatRoom->SelectedElems()) rooms.push_back(elem->Source()->roomId);
    return rooms;
}

void UIChatContextRoom::ShowChosen() {
    const size_t chosen = Chosen().size();
    Switch(switcherHasRemoveRooms, chosen > 0);
    Write(labelSelectedRemoveRoom, Localizer::LTFormat("code.uichatcontextroom.1", chosen));
}

void UIChatContextRoom::RemoveRooms() {
    // The ids are copied before any room is left. The removing state ends first too, so that
    // `Refresh` doesn't try to restore this choice.
    const List<String> rooms = Chosen();
    ChangeStateToManageRoom();
    for (const String& room : rooms) Chat::LeaveFromRoom(ChatRoomType::Private, room);
    Refresh();
}

void UIChatContextRoom::CreateRoom() {
    if (!Chat::GetFirstOnlineRoom(ChatRoomType::Channel)) return UIAlert::Refuse("code.uichatcontextmsg.2");
    UIChatCreateRoomPopup::Show();
}

// ---- somebody new ----

namespace {

/// Two taps are one question. The same name or number may be asked for again after a second.
bool IsAskedTwice(const String& whom) {
    constexpr int64_t Pause = 1000;
    static PerWorld<std::vector<std::pair<String, int64_t>>> asked;
    const int64_t now = TimeUtil::GetCurrentClientTick();
    // Entries go after more than a second, or when the clock was set back behind them. Asked at
    // 5000, the same name is refused at 5600 and free again at 6001; the refusal doesn't lengthen
    // the wait.
    std::erase_if(*asked, [now](const auto& each) { return now - each.second > Pause || now < each.second; });
    const bool isKnown = std::ranges::any_of(*asked, [&](const auto& each) { return each.first == whom; });
    // The message is shown here, so callers need only answer false.
    if (isKnown) UIAlert::Refuse("code.uichatcreateroompopup.5");
    else asked->emplace_back(whom, now);
    return isKnown;
}

void Refuse(const Func<void(bool)>& callback, const char* key) {
    UIAlert::Refuse(key);
    callback(false);
}

}  // namespace

void UIChatCreateRoomPopup::Show() { UIPopupBase::Show<UIChatCreateRoomPopup>("Ui/Popup/CreateChatRoomPopup"); }

void UIChatCreateRoomPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    CreateOrJoin1On1RoomByTeamName(Name(), answer);  // until he has found somebody, he may try another name
}

void UIChatCreateRoomPopup::CreateOrJoin1On1RoomByTeamName(const String& name, Func<void(bool)> callback) {
    if (!Chat::GetFirstOnlineRoom(ChatRoomType::Channel)) return Refuse(callback, "code.uichatcontextmsg.2");
    if (name.empty() || name == Team().name) return Refuse(callback, "code.uichatcreateroompopup.1");
    // Names and ids go through the same check, but as separate entries, so the id found for this
    // name can still pass in the next step.
    if (IsAskedTwice(name)) return callback(false);
    AskServer<GameRequest::GetTeamIdByName>({name}, [callback](const auto& found) {
        if (found._id.empty()) UINoticePopup::Show(Localizer::LT("code.uichatcreateroompopup.2"), [callback](auto) { callback(false); });
        else if (found._id == Team()._id) Refuse(callback, "code.uichatcreateroompopup.1");
        else CreateOrJoin1On1RoomByTeamId(found._id, callback);
    }, [callback] { callback(false); });
}

void UIChatCreateRoomPopup::CreateOrJoin1On1RoomByTeamId(const String& teamId, Func<void(bool)> callback) {
    if (!Chat::GetFirstOnlineRoom(ChatRoomType::Channel)) return Refuse(callback, "code.uichatcontextmsg.2");
    const String roomId = Chat::GetPrivateRoomId(Team()._id, teamId);
    const auto open = [roomId, callback] {
        // The popup is answered first and the conversation opened after it. Without an open chat
        // the room is joined but not shown.
        callback(true);
        if (UIChat* chat = UIChat::Instance()) chat->WriteTo(roomId);
    };
    const Chat::Rooms joined = Chat::GetJoinedRooms(ChatRoomType::Private);
    // A conversation already joined needs no question to the server, so it opens even if the other
    // side is offline.
    if (std::ranges::any_of(joined, [&](const auto& room) { return room->roomId == roomId; })) return open();
    if (IsAskedTwice(teamId)) return callback(false);
    const auto waits = std::make_shared<ProgressBlock>(Empty);  // else it would open over whatever page he is on by then
    Chat::GetUserInfos({teamId}, [teamId, open, callback, waits](const List<SDK::GetUserInfosElement>* infos) {
        // No answer, an unknown company and one that is offline are refused alike: a new
        // conversation needs somebody who is online.
        if (!infos || infos->empty() || !(*infos)[0].online) return Refuse(callback, "code.uichatcreateroompopup.4");
        // Joined before `open`, which expects the room to be there.
        Chat::JoinToPrivateRoom(Team()._id, teamId, (*infos)[0].nickname, true);
        open();
    });
}

}  // namespace game
