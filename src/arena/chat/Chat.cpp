/*
 * Stands between the game and the chat service: static calls are passed on to the one service
 * object. Most of them ask for the active service and do nothing, or return an empty answer, while
 * there is none. Room messages meet in Say, whether written by a player or sent as a notification.
 * Requests with an answer go through Ask, and their callbacks also hear of it when no service is
 * active.
 */
#include "arena/chat/Chat.h"

#include "arena/chat/ChatImpl_Pelworth.h"
#include "arena/chat/WordScreen.h"

namespace game::SDK {
namespace {

using Service = ChatImpl_Pelworth;

// A room without a node counts as neither joined nor online. The node is tested first because the
// online test goes through it.
bool Fits(const Service::Room& each, ChatRoomType type, bool online) {
    return each.node && (type == ChatRoomType::All || each.room->roomType == type) && (!online || each.node->IsOnline());
}
Chat::Rooms RoomsOf(ChatRoomType type, bool online) {
    Chat::Rooms rooms = Empty;
    if (const Service* service = Service::Active())
        for (const Service::Room& each : service->Rooms())
            if (Fits(each, type, online)) rooms.push_back(each.room);
    return rooms;
}
// Takes the first fit in the service's own order, without collecting the others as RoomsOf does.
Ptr<ChatRoom> FirstRoomOf(ChatRoomType type, bool online) {
    if (const Service* service = Service::Active())
        for (const Service::Room& each : service->Rooms())
            if (Fits(each, type, online)) return each.room;
    return nullptr;
}

/// Lines can't be broken in a chat, whichever way somebody tries.
String WithoutBreaks(const String& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // A written-out break is a backslash followed by n. The extra step skips the backslash and
        // the loop's own step the n, so "hi\nyou" typed that way becomes "hiyou". A backslash at
        // the very end is kept, as nothing follows it.
        if (text[i] == '\\' && i + 1 < text.size() && text[i + 1] == 'n') ++i;
        else if (text[i] != '\n' && text[i] != '\r') plain += text[i];
    }
    return plain;
}

// True only if the message was handed to a room's node. The text arrives here already filtered, so
// one that consisted of nothing but line breaks is empty by now and is not sent.
bool Say(ChatRoomType type, const String& roomId, const String& msg, const String& tarUser, const String& extras) {
    Service* service = Service::Active();
    if (!service || msg.empty()) return false;
    if (type == ChatRoomType::System) {
        // System messages stay with this player; nothing goes to a room, hence the false.
        service->SendSelfSystemMessage(msg, {});
        return false;
    }
    const Service::NodePtr node = service->GetRoomNode(type, roomId);
    // Asked last, after the cases that send nothing to a room. If the node refuses, the message is
    // dropped and not kept for later.
    if (!node->TakeBreath()) return false;
    JsonWriter out;
    out.BeginObject().Name("room").Text(node->room.View()).Name("user").Text(service->Self().user.View());
    out.Name("msg").Text(msg.View()).Name("extras").Text(extras.View());
    // Null decides here, not emptiness: a null target makes it a message to the room, while an
    // empty one still goes out as a message to a single user.
    if (!tarUser.IsNull()) out.Name("target").Text(tarUser.View());
    node->Emit(tarUser.IsNull() ? ChatEvents::chatBmsg : ChatEvents::chatWmsg, out.EndObject().Take());
    return true;
}

// Writes one named list into an object that the caller has already begun; with no ids the list is
// empty.
void WriteTargets(JsonWriter& out, const List<String>& teamIds) {
    out.Name("tarUserIds").BeginList();
    for (const String& each : teamIds) out.Text(each.View());
    out.EndList();
}

// Turns a reply keyed by user id into a list. The two element types differ in one bool, so its
// member pointer and its name in the reply are passed in. For `online`, {"t1": {"nick": "Fox",
// "online": true}} gives one element with userId t1, nickname Fox and online true. Without a
// callback there is no handler at all, which callers must test for.
template <class Element>
Service::Answered ForEachTeam(bool Element::* flag, const char* name, Func<void(const List<Element>*)> callback) {
    if (!callback) return nullptr;
    return [=](const Json* results) {
        // Null tells the callback that there was no answer, as opposed to an empty list.
        if (!results) return callback(nullptr);
        List<Element> elements = Empty;
        for (const Json& each : *results) {
            Element element;
            element.userId = each.Name();
            element.nickname = each["nick"].Text();
            element.*flag = each[name].Bool();
            elements.push_back(element);
        }
        callback(&elements);
    };
}

}  // namespace

void Chat::Init() { Service::Instance().Reset(); }
void Chat::AddEventListener(IChatEventListener* listener) { Service::Instance().AddListener(listener); }
// A listener may go after the service has; then there is nothing to take it out of.
void Chat::RemoveEventListener(IChatEventListener* listener) {
    if (Service::HasInstance()) Service::Instance().RemoveListener(listener);
}
void Chat::SetHostAddress(const String& host, int32_t port) { Service::Instance().SetHostAddress(host, port); }
bool Chat::IsConnected() { return Service::Active() != nullptr; }
void Chat::Connect(const String& teamId, const String& nickname) { Service::Instance().Connect(teamId, nickname); }
void Chat::ChangeNickname(const String& nickname) {
    if (Service* service = Service::Active()) service->Nick(nickname);
}
void Chat::Disconnect() {
    if (Service* service = Service::Active()) service->Disconnect();
}

String Chat::GetPrivateRoomId(const String& myTeamId, const String& targetTeamId) { return ChatPrivateRoom::IdOf(myTeamId, targetTeamId); }
String Chat::GetPrivateRoomTargetTeamId(const String& roomId, const String& myTeamId) { return ChatPrivateRoom::OtherOf(roomId, myTeamId); }

bool Chat::IsRoomOnline(ChatRoomType type, const String& roomId) { return GetRoomConnStatus(type, roomId) == ConnStatus::Online; }
// An empty id together with Channel means whichever channel the player is in. While one is still
// being looked for, that is LobbyRequest; otherwise the first joined one is asked about by its id.
ConnStatus Chat::GetRoomConnStatus(ChatRoomType type, const String& roomId) {
    Service* service = Service::Active();
    if (!service) return ConnStatus::Offline;
    if (type == ChatRoomType::Channel && roomId.empty()) {
        if (service->IsLookingForChannel()) return ConnStatus::LobbyRequest;
        const Ptr<ChatRoom> room = GetFirstJoinedRoom(type);
        // The inner call gets past this branch only because it names a room, so a joined channel
        // must have an id that isn't empty.
        return room ? GetRoomConnStatus(type, room->roomId) : ConnStatus::Offline;
    }
    const Service::Room* room = service->Find(type, roomId);
    // The node's step is cast as it is, so the numbers of both enums have to agree. A room without
    // a node is Offline.
    return room && room->node ? ConnStatus(room->node->GetStep()) : ConnStatus::Offline;
}
Chat::Rooms Chat::GetJoinedRooms(ChatRoomType type) { return RoomsOf(type, false); }
Chat::Rooms Chat::GetOnlineRooms(ChatRoomType type) { return RoomsOf(type, true); }
Ptr<ChatRoom> Chat::GetFirstJoinedRoom(ChatRoomType type) { return FirstRoomOf(type, false); }
Ptr<ChatRoom> Chat::GetFirstOnlineRoom(ChatRoomType type) { return FirstRoomOf(type, true); }

void Chat::ChangeChannel(int32_t newChannel) {
    if (Service* service = Service::Active()) service->ChangeChannel(newChannel);
}
void Chat::JoinToPrivateRoom(const String& myTeamId, const String& targetTeamId, const String& opponentNick, bool explicitCreate) {
    if (Service* service = Service::Active())
        service->JoinToPrivateRoom(GetPrivateRoomId(myTeamId, targetTeamId), opponentNick, explicitCreate);
}
void Chat::JoinToCustomRoom(ChatRoomType type, const String& roomId, bool uniqueRoomType, bool autoReconnect) {
    Service* service = Service::Active();
    // Rests on the order of ChatRoomType: Guild and the types before it are silently ignored.
    if (service && type > ChatRoomType::Guild)
        service->Join(type, roomId, uniqueRoomType, autoReconnect ? Service::RoomKeepType::Auto : Service::RoomKeepType::Once);
}
void Chat::LeaveFromRoom(ChatRoomType type, const String& roomId) {
    if (Service* service = Service::Active()) service->LeaveFromRoom(type, roomId);
}
void Chat::LeaveFromRoomOfType(ChatRoomType type) {
    if (Service* service = Service::Active()) service->LeaveFromRoomOfType(type);
}
const List<Ptr<GameNotice>>& Chat::GetGameNotices() {
    // Static, so that the returned reference stays valid when there is no service to own a list.
    static const List<Ptr<GameNotice>> none = Empty;
    const Service* service = Service::Active();
    return service ? service->GameNotices() : none;
}

void Chat::SendSelfSystemMessage(const String& msg, const List<ChatRoomType>& targetCategories) {
    if (Service* service = Service::Active()) service->SendSelfSystemMessage(msg, targetCategories);
}
bool Chat::SendMessageToRoom(ChatRoomType type, const String& roomId, const String& msg, const String& tarUser, const String& extras) {
    // Breaks go first, so that a word split by one is whole again when the filter sees it.
    return Say(type, roomId, FilterBannedWords(WithoutBreaks(msg)), tarUser, extras);
}
// The text is sent as given, without the filter and the removal of breaks that players' messages
// get. Only the extras are reworked, so that they carry the mark and this type. With type b, the
// entries shout and notificationType=a become shout, notification and notificationType=b.
bool Chat::SendNotificationMessageToRoom(ChatRoomType type, const String& roomId, const String& notificationType, const String& msg,
                                         const String& tarUser, const String& extras) {
    List<String> all = ChatExtras::Split(extras.View());
    if (!all.Contains("notification")) all.push_back("notification");
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i].find("notificationType") != std::string::npos) {
            // Takes out the first entry that names a type and stops, since erasing shifts the
            // later indices. The plain "notification" mark doesn't contain the searched text and
            // so survives.
            all.erase(all.begin() + std::ptrdiff_t(i));
            break;
        }
    all.push_back("notificationType=" + notificationType);
    return Say(type, roomId, msg, tarUser, ChatExtras::Join(all));
}
// Hands the message to the local service only; nothing is sent to a room.
void Chat::PropagateNotificationMessage(const Ptr<ChatMessage>& chatMsg) {
    if (Service* service = Service::Active()) service->OnNotificationMessage(chatMsg);
}
// Unlike Say, this doesn't ask the node for TakeBreath, so typing signals aren't held back by it.
// Any status but Typing goes out as "None".
void Chat::SendTypingStatusToRoom(ChatRoomType type, const String& roomId, TypingStatus status) {
    Service* service = Service::Active();
    if (!service) return;
    const Service::NodePtr node = service->GetRoomNode(type, roomId);
    JsonWriter out;
    out.BeginObject().Name("room").Text(node->room.View()).Name("user").Text(service->Self().user.View());
    node->Emit(ChatEvents::chatTyping, out.Name("status").Text(status == TypingStatus::Typing ? "Typing" : "None").EndObject().Take());
}

void Chat::SendDirectMessage(const String& msg, const List<String>& tarUserIds,
                             Func<void(const List<SendDirectMessageElement>*)> callback) {
    // Made before the service is looked up, because both outcomes need it: Ask keeps it for the
    // reply, and without a service it is called at once with null.
    const auto answered = ForEachTeam(&SendDirectMessageElement::result, "result", callback);
    // The writer captures by reference, so Ask has to run it before returning. The answer handler
    // holds copies and may come later.
    if (Service* service = Service::Active())
        service->Ask(ChatEvents::chatDirect, [&](JsonWriter& out) {
            out.Name("msg").Text(msg.View());
            WriteTargets(out, tarUserIds);
        }, answered);
    else if (answered) answered(nullptr);
}
// Works as SendDirectMessage does, with only the ids in the request and `online` read from the
// reply.
void Chat::GetUserInfos(const List<String>& tarUserIds, Func<void(const List<GetUserInfosElement>*)> callback) {
    const auto answered = ForEachTeam(&GetUserInfosElement::online, "online", callback);
    if (Service* service = Service::Active())
        service->Ask(ChatEvents::chatUserinfos, [&](JsonWriter& out) { WriteTargets(out, tarUserIds); }, answered);
    else if (answered) answered(nullptr);
}
// The callback is optional and gets a plain yes or no. No service and no reply both count as no.
void Chat::SendShoutMessage(const String& msg, const String& extras, int64_t tick, const String& token, Func<void(bool)> callback) {
    Service* service = Service::Active();
    if (!service) return callback ? callback(false) : void();
    List<String> all = ChatExtras::Split(extras.View());
    // The mark is added only if the caller hasn't put it there, so it doesn't stand twice.
    if (!all.Contains("shout")) all.push_back("shout");
    service->Ask(ChatEvents::chatShout, [&](JsonWriter& out) {
        out.Name("msg").Text(msg.View()).Name("extras").Text(ChatExtras::Join(all).View());
        out.Name("tick").Int64(tick).Name("token").Text(token.View());
    }, [callback](const Json* result) {
        if (callback) callback(result && (*result)["result"].Bool());
    });
}

// Without a connection the text comes back unchanged.
String Chat::FilterBannedWords(const String& msg) { return IsConnected() ? WordScreen::Filter(msg) : msg; }
// Without a connection this is false for every word, so false alone doesn't mean that a word was
// checked.
bool Chat::IsBannedWord(const String& msg) { return IsConnected() && WordScreen::IsBanned(msg); }

}  // namespace game::SDK
