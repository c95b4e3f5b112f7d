/*
 * Keeps the client's chat going from a per-frame update: Connect only notes who is speaking and
 * where, and OnUpdate then looks up a channel, follows the team's guild, revives lost rooms and
 * gives up on late answers. _rooms lists what the player is in, while _nodes holds the line behind
 * each room and outlives it, so waiting times are still known after a room is gone. Nodes report
 * back through the OnNode methods and OnRecv, which change _rooms first or on the way and pass the
 * news to the listeners by Tell. Requests that expect an answer travel over the online channel and
 * wait in _sockRequestInfos under a key. Nearly any callback may lead back into this class, so
 * loops go by index and pointers are copied before a call. Reset has to run before anything uses
 * _rooms[0], the system room.
 */
#include "arena/chat/ChatImpl_Pelworth.h"

#include <algorithm>
#include <chrono>

#include "account/team/Session.h"
#include "core/GlobalSaveData.h"
#include "core/RandomGenerator.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Guard.h"
#include "engine/net/Http.h"
#include "engine/object/Members.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"
#include "server/GameClient.h"
#include "server/ServerSettings.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(ChatImpl_Pelworth)

namespace {

// All in seconds, as Seconds() counts them. A retry waits the base plus a random part, so from 10
// to just under 20.
constexpr double RetryDelayBaseSecs = 10, RetryDelayRandSecs = 10, PingInterval = 180, AnswerPatience = 10;

// `type` is a prefix, not a whole name, and only a view: the text given to NoticeWords must live
// as long as the program uses the list.
struct NoticeKind {
    std::string_view type;
    ChatImpl_Pelworth::NoticeWords::Words words;
};
// A static inside the function is built on first use, so a NoticeWords constructed during static
// initialisation of another source file still finds the list ready.
std::vector<NoticeKind>& NoticeKinds() {
    static std::vector<NoticeKind> kinds;
    return kinds;
}

/// What a reader's own client says about a notice; null keeps the words that came.
String WordsOf(std::string_view type, const List<String>& extras, const String& nickname) {
    String words;
    // The loop doesn't stop at a match: when two registered prefixes fit, the one registered later
    // decides, even if it answers null.
    for (const NoticeKind& kind : NoticeKinds())
        if (type.starts_with(kind.type)) Guarded("words of a notice", [&] { words = kind.words(extras, nickname); });
    return words;
}

// Finds the member or adds one, so the caller has somebody to show even for a user whose entering
// was never seen.
Ptr<ChatMember> MemberOf(ChatRoom& room, const ChatUserData& user) {
    Ptr<ChatMember> member = room.GetMemberByTeamId(user.user.View());
    if (!member) {
        member = std::make_shared<ChatMember>();
        member->teamId = user.user;
        room.members.push_back(member);
    }
    // An event without a nickname leaves the known one in place.
    if (!user.nick.empty()) member->nickname = user.nick;
    return member;
}

}  // namespace

ChatImpl_Pelworth::NoticeWords::NoticeWords(const char* type, Words words) { NoticeKinds().push_back({type, words}); }

// The steady clock ignores changes of the system time, so waits can't jump; its values mean
// nothing outside this run and mustn't be mixed with Now() or client ticks.
double ChatImpl_Pelworth::Seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
double ChatImpl_Pelworth::NewDelay() {
    static std::atomic<uint32_t> state = uint32_t(std::chrono::steady_clock::now().time_since_epoch().count());
    const uint32_t drawn = state = state * 1664525u + 1013904223u;
    // The upper 24 bits divided by 2^24 give a fraction from 0 to below 1. If `drawn` is
    // 0x80000000, the shift leaves 8388608, the fraction is 0.5 and the delay 10 + 5 = 15 seconds.
    return RetryDelayBaseSecs + RetryDelayRandSecs * (drawn >> 8) / double(1 << 24);
}

// Null both when there is no instance and when the chat isn't connected, so one check is enough
// for the caller.
ChatImpl_Pelworth* ChatImpl_Pelworth::Active() {
    if (!HasInstance()) return nullptr;
    ChatImpl_Pelworth& service = Instance();
    return service._active ? &service : nullptr;
}

void ChatImpl_Pelworth::Reset() {
    // Comes first, while _nodes and _sockRequestInfos are still filled: the lines are cancelled
    // and waiting callbacks get their null before the lists are emptied.
    Disconnect();
    _host = _lobbyUrl = nullptr;
    _self = {};
    _nodes.clear();
    _rooms.clear();
    _listeners.clear();
    _gameNotices = Empty;
    _sockRequestInfos.clear();
    _selectedChannel = 0;
    _rejectedGlobally = false;
    // The system room must stay the first entry, because SendSelfSystemMessage takes _rooms[0]. It
    // has no node, which is why LeaveFromRoom and DoAutoReconnect check for null.
    const auto system = std::make_shared<ChatRoom>();
    system->roomId = "system";
    _rooms.push_back({system, nullptr, RoomKeepType::None});
}

void ChatImpl_Pelworth::OnDestroy() {
    // The listeners go before the lines are cut, so none of them is told about rooms closing
    // during destruction. Callbacks still waiting do get their null.
    _listeners.clear();
    Disconnect();
}

// Takes effect at the next Connect, since the lobby's URL is put together there. An empty host
// brings back both host and port of ServerSettings.
void ChatImpl_Pelworth::SetHostAddress(const String& host, int32_t port) {
    _host = host;
    _port = port;
}

void ChatImpl_Pelworth::Connect(const String& userId, const String& nickname) {
    if (_active) Disconnect();
    // Without this a first Connect would leave _rooms without its system room.
    if (_rooms.empty()) Reset();
    const ServerSettings& servers = ServerSettings::Instance();
    const String host = _host.empty() ? servers.chatHost : _host;
    // Host and port come from the same source: _port counts only together with a _host of our own.
    // A host that already names a scheme keeps it, any other gets plain http.
    _lobbyUrl =
        Format("{0}{1}:{2}", host.find("://") == std::string::npos ? "http://" : "", host, _host.empty() ? servers.chatPort : _port);
    _self = {userId, nickname};
    _active = true;
    _channelAnswered = -100;  // the first look-up goes out at once
    _channelDelay = 0;
}

void ChatImpl_Pelworth::Disconnect() {
    if (!_active) return;
    // Cancelling may lead to a listener that asks for another room and so lengthens _nodes. The
    // index survives that, and the copied pointer keeps the node alive until Cancel returns.
    for (size_t i = 0; i < _nodes.size(); ++i) NodePtr(_nodes[i])->Cancel();
    if (const auto request = std::exchange(_channelRequest, nullptr)) request->Abort();
    _active = false;
    // The list is emptied before the first callback runs, so a callback that asks again can't
    // disturb the loop. _active is already false by then, and Active() answers null to it.
    for (const SockRequestInfo& left : std::exchange(_sockRequestInfos, {})) left.callback(nullptr);
}

void ChatImpl_Pelworth::Nick(const String& nickname) {
    if (nickname == _self.nick) return;
    _self.nick = nickname;
    // Only online nodes are told. The room is named by node->room, not by the topic that this
    // class searches with.
    for (const NodePtr& node : _nodes) {
        if (!node->IsOnline()) continue;
        JsonWriter out;
        _self.Write(out, node->room.View());
        node->Emit(ChatEvents::chatNick, out.Take());
    }
}

// ---- listeners ----

void ChatImpl_Pelworth::AddListener(IChatEventListener* listener) { _listeners.push_back(listener); }
// During a Tell the entry is only set to null, because erasing would shift the rest and make the
// loop skip one; Tell sweeps the nulls out later. Somebody who was added twice loses one entry per
// call.
void ChatImpl_Pelworth::RemoveListener(IChatEventListener* listener) {
    const auto found = std::find(_listeners.begin(), _listeners.end(), listener);
    if (found == _listeners.end()) return;
    if (_telling) *found = nullptr;
    else _listeners.erase(found);
}
// _telling counts nested calls, and only the outermost one sweeps. `count` is taken at the start,
// so a listener added on the way first hears the next event; the size is checked again because
// Reset may clear the list. With A, B, C, where A removes B, the list becomes A, null, C and C is
// still reached at index 2.
template <class... Args, class... Given>
void ChatImpl_Pelworth::Tell(void (IChatEventListener::*what)(Args...), const Given&... given) {
    ++_telling;
    for (size_t i = 0, count = _listeners.size(); i < count && i < _listeners.size(); ++i)
        if (IChatEventListener* listener = _listeners[i]) Guarded("listener of the chat", [&] { (listener->*what)(given...); });
    if (--_telling == 0) std::erase(_listeners, nullptr);
}

// ---- rooms ----

ChatImpl_Pelworth::Room* ChatImpl_Pelworth::Find(ChatRoomType type, const String& topic) {
    // The result points into _rooms and may dangle once a room is added or removed, so callers
    // copy the room or node out of it before they call anything else.
    for (Room& each : _rooms)
        if (each.room->roomType == type && each.room->roomId == topic) return &each;
    return nullptr;
}

// One node for each pair of type and topic, made on demand. Making it doesn't connect; that begins
// with Lobby or OnLobby.
ChatImpl_Pelworth::NodePtr ChatImpl_Pelworth::GetRoomNode(ChatRoomType type, const String& topic) {
    for (const NodePtr& node : _nodes)
        if (node->type == type && node->topic == topic) return node;
    _nodes.push_back(std::make_shared<RoomNode>(*this, type, topic));
    return _nodes.back();
}

// A known room comes back with its `keep` unchanged, a new one starts with None. The reference
// holds only until _rooms changes.
ChatImpl_Pelworth::Room& ChatImpl_Pelworth::Register(ChatRoomType type, const String& topic) {
    if (Room* known = Find(type, topic)) return *known;
    const auto room = std::make_shared<ChatRoom>();
    room->roomType = type;
    room->roomId = topic;
    // A topic "12" gives room number 12. Text without a leading number gives 0, which OnRecv
    // doesn't take for a channel to return to.
    if (type == ChatRoomType::Channel) room->roomNo = std::atoi(topic.c_str());
    _rooms.push_back({room, GetRoomNode(type, topic), RoomKeepType::None});
    return _rooms.back();
}

void ChatImpl_Pelworth::Join(ChatRoomType type, const String& roomId, bool isOnly, RoomKeepType keep) {
    if (roomId.empty()) return;
    if (isOnly) LeaveFromRoomOfType(type, roomId);
    const NodePtr node = GetRoomNode(type, roomId);
    if (IsRejected(*node)) return;
    // The latest Join decides about `keep`, also for a room that was registered before.
    Register(type, roomId).keep = keep;
    node->Lobby(false);
}

void ChatImpl_Pelworth::JoinToPrivateRoom(const String& roomId, const String& opponentNick, bool explicitCreate) {
    if (!ChatPrivateRoom::IsOf(roomId, _self.user)) return;  // whatever others invite to
    const NodePtr node = GetRoomNode(ChatRoomType::Private, roomId);
    if (IsRejected(*node)) return;
    Room& room = Register(ChatRoomType::Private, roomId);
    // Set before the check of the step, so a room that is already connecting or online will also
    // be revived from now on.
    room.keep = RoomKeepType::Auto;
    if (node->GetStep() != RoomNode::Step::Offline) return;
    // The opponent is entered at once, so the room can show a name before the other side has come
    // in.
    MemberOf(*room.room, {ChatPrivateRoom::OtherOf(roomId, _self.user), opponentNick});
    node->Lobby(explicitCreate);
}

void ChatImpl_Pelworth::JoinToReceivedPrivateRooms(const Json& rooms) {
    for (const Json& each : rooms) {
        const String topic = each["topic"].Text();
        if (!ChatPrivateRoom::IsOf(topic, _self.user)) continue;
        // Has to be asked before joining, which registers the room. Rooms already listed are
        // joined again if offline, but not announced a second time.
        const bool isNew = !Find(ChatRoomType::Private, topic);
        JoinToPrivateRoom(topic, each["nick"].Text(), false);
        if (isNew) Tell(&IChatEventListener::OnPrivateInvitation, topic);
    }
}

// `keep` is cleared before Cancel, so OnNodeDisconnected removes the room instead of holding it
// for a reconnect. The node is copied because `known` may dangle afterwards, and the last line
// removes a room whose line was already down and reported nothing.
void ChatImpl_Pelworth::LeaveFromRoom(ChatRoomType type, const String& roomId) {
    Room* known = Find(type, roomId);
    if (!known || !known->node) return;
    known->keep = RoomKeepType::None;
    const NodePtr node = known->node;
    node->Cancel();
    std::erase_if(_rooms, [&](const Room& each) { return each.node == node; });
}

void ChatImpl_Pelworth::LeaveFromRoomOfType(ChatRoomType type, const String& except) {
    // Runs backwards since each leaving shortens the list. A listener may remove further rooms
    // meanwhile, hence the second check of the index; the id is copied because its room may be
    // destroyed during the call.
    for (size_t i = _rooms.size(); i-- > 0;) {
        if (i >= _rooms.size() || _rooms[i].room->roomType != type || _rooms[i].room->roomId == except) continue;
        LeaveFromRoom(type, String(_rooms[i].room->roomId));
    }
}

// Only notes the wish and leaves the present channel; DoAutoConnectChannel enters the new one in a
// later update. With 0 or less nothing is chosen, and the desk is asked for a channel.
void ChatImpl_Pelworth::ChangeChannel(int32_t channel) {
    if (channel == _selectedChannel) return;
    _selectedChannel = channel;
    LeaveFromRoomOfType(ChatRoomType::Channel);
    if (channel > 0) GetRoomNode(ChatRoomType::Channel, Format("{0}", channel))->reconnectDelay = 0;  // also if he has just left it
}

// ---- each frame ----

void ChatImpl_Pelworth::OnUpdate() {
    constexpr int64_t Slept = 60'000;
    const int64_t now = TimeUtil::GetCurrentClientTick();
    const bool hasSlept = now > _lastUpdate && now - _lastUpdate > Slept;
    // Noted also while the chat is inactive, so time spent disconnected isn't taken for sleep
    // after the next Connect.
    _lastUpdate = now;
    if (!_active) return;
    if (hasSlept)  // lines from before may be dead, and nobody says so for most of a minute: what is written meanwhile would be lost
        for (size_t i = 0; i < _nodes.size(); ++i) NodePtr(_nodes[i])->Cancel();
    // An update may reach a listener that disconnects or adds rooms: _active is checked before
    // each node, and the copy keeps the current one alive.
    for (size_t i = 0; i < _nodes.size() && _active; ++i) {
        const NodePtr node = _nodes[i];
        node->Update();
    }
    if (!_active) return;
    if (Session::Instance().IsOnlineMode) {
        DoAutoConnectChannel();
        DoAutoConnectGuild();
    }
    DoPing();
    DoAutoReconnect();
    AnswerLate();
}

// Starts the transfer and hands it back at once; DoAutoConnectChannel looks at IsDone in each
// frame.
std::shared_ptr<engine::HttpTransfer> ChatImpl_Pelworth::Get(const String& path) const {
    engine::HttpRequest request;
    request.url = _lobbyUrl + path;
    request.connectTimeout = request.readTimeout = 30;  // a silent desk is given up after a minute at most
    const GameClient& client = GameClient::Instance();
    request.headers = {{ChatEnvelope::SessionHeader, Format("{0}/{1}", client.GetSessionSid(), client.GetSessionId())}};
    return engine::SendHttp(std::move(request));
}

// Each call takes at most one step: finish a running look-up, else do nothing while a channel is
// busy or online, else try the chosen channel, else ask the desk.
void ChatImpl_Pelworth::DoAutoConnectChannel() {
    if (_channelRequest) {
        if (!_channelRequest->IsDone()) return;
        // Taken out of the member first, so a new look-up is possible whatever OnChannel does. A
        // failed transfer or a status other than 200 becomes null, which OnChannel ignores.
        const auto done = std::exchange(_channelRequest, nullptr);
        const Ptr<const Json> result =
            done->Failure() == engine::HttpFailure::None && done->Status() == 200 ? Json::Parse(done->Body()) : nullptr;
        // The delay runs from the answer, not from the question: asked at 100, answered at 112
        // with a delay of 14, the desk is asked again from 126 on.
        _channelAnswered = Seconds();
        return OnChannel(result.get());
    }
    // Set by a local rejection and cleared only by Reset; a mere Disconnect and Connect doesn't
    // lift it.
    if (_rejectedGlobally) return;
    for (const Room& each : _rooms)
        if (each.room->roomType == ChatRoomType::Channel && each.node->GetStep() != RoomNode::Step::Offline) return;
    if (_selectedChannel > 0) {
        const String topic = Format("{0}", _selectedChannel);
        const NodePtr node = GetRoomNode(ChatRoomType::Channel, topic);
        if (Seconds() - node->offlineTime < node->reconnectDelay) return;
        node->reconnectDelay = NewDelay();
        // A chosen channel gets one attempt. If the line to channel 5 is lost, 5 is tried once
        // after its delay; if that fails, the choice is already 0 and the desk names a channel.
        _selectedChannel = 0;  // his own entering chooses it again
        if (IsRejected(*node)) return;
        LeaveFromRoomOfType(ChatRoomType::Channel, topic);
        Register(ChatRoomType::Channel, topic);
        return node->Lobby(false);
    }
    if (Seconds() - _channelAnswered < _channelDelay) return;
    _channelDelay = NewDelay();
    LeaveFromRoomOfType(ChatRoomType::Channel);
    _channelRequest = Get(Format("/desk/channel/{0}/0", _self.user));
}

// The desk's answer carries the same room information as the lobby's, so it goes straight into the
// node's OnLobby without a second request.
void ChatImpl_Pelworth::OnChannel(const Json* result) {
    if (!result || !(*result)["result"].Bool() || _selectedChannel > 0) return;  // he has chosen another meanwhile
    const String topic = (*result)["roomInfo"]["topic"].Text();
    if (std::atoi(topic.c_str()) <= 0) return LogWarning("the chat has named a channel without a number");
    const NodePtr node = GetRoomNode(ChatRoomType::Channel, topic);
    if (IsRejected(*node)) return;
    Register(ChatRoomType::Channel, topic);
    node->OnLobby(result);
}

// One ping through the first online channel is enough. While none is online the time isn't
// touched. The ping carries the mark of the notices we have, and OnNotices ignores a list that
// comes with this same mark.
void ChatImpl_Pelworth::DoPing() {
    if (Seconds() - _lastPingTime < PingInterval) return;
    for (const Room& each : _rooms) {
        if (each.room->roomType != ChatRoomType::Channel || !each.node->IsOnline()) continue;
        _lastPingTime = Seconds();
        each.node->Emit(ChatEvents::chatPing, JsonWriter().BeginObject().Name("noticeSync").Text(_noticeSync.View()).EndObject().Take());
        return;
    }
}

void ChatImpl_Pelworth::DoAutoConnectGuild() {
    static const String nowhere;  // in each frame: nothing is copied
    const bool hasGuild = !Team().guildId.empty() && Team().guildId != NilId;
    const String& guild = hasGuild ? Team().guildId : nowhere;
    // Runs before the check for a guild, so a team that has left or changed its guild also leaves
    // the old room. NilId counts as no guild.
    LeaveFromRoomOfType(ChatRoomType::Guild, guild);
    if (!hasGuild) return;
    const NodePtr node = GetRoomNode(ChatRoomType::Guild, guild);
    if (node->GetStep() != RoomNode::Step::Offline || Seconds() - node->offlineTime < node->reconnectDelay) return;
    node->reconnectDelay = NewDelay();
    Join(ChatRoomType::Guild, guild, true, RoomKeepType::Auto);
}

void ChatImpl_Pelworth::DoAutoReconnect() {
    for (size_t i = 0; i < _rooms.size(); ++i) {
        const NodePtr node = _rooms[i].node;
        // Guild rooms are kept as Auto too, but DoAutoConnectGuild revives them, as it also knows
        // whether the team still belongs there.
        if (!node || _rooms[i].keep != RoomKeepType::Auto || node->GetStep() != RoomNode::Step::Offline ||
            node->type == ChatRoomType::Guild)
            continue;
        if (Seconds() - node->offlineTime < node->reconnectDelay || IsRejected(*node)) continue;
        // Drawn before the attempt, so a failure is followed by a fresh random wait and clients
        // that lost the same server don't all return in step.
        node->reconnectDelay = NewDelay();
        node->Lobby(false);
    }
}

// ---- saying ----

void ChatImpl_Pelworth::SendSelfSystemMessage(const String& msg, const List<ChatRoomType>& targetCategories) {
    const auto message = std::make_shared<ChatMessage>();
    message->type = ChatMessage::Type::System;
    // Needs Reset to have run. The message goes to the listeners only and is never sent.
    message->room = _rooms[0].room;
    message->nickname = "System";
    message->message = msg;
    message->targetCategories = targetCategories;
    message->timestamp = Now();
    Tell(&IChatEventListener::OnMessage, message);
}

// The player's setting silences notices alone; ordinary messages don't pass through here.
void ChatImpl_Pelworth::OnNotificationMessage(const Ptr<ChatMessage>& message) {
    if (GlobalSaveData::Instance().EnableChatNotification()) Tell(&IChatEventListener::OnMessage, message);
}

// Sends a request through the first online channel. A given callback gets null at once if there is
// no such channel or Emit fails; otherwise the request waits for Answer, AnswerLate or the loss of
// the line. Without a callback nothing is stored, and a reply finds no taker.
void ChatImpl_Pelworth::Ask(const char* eventName, const Func<void(JsonWriter&)>& write, Answered answered) {
    for (const Room& each : _rooms) {
        if (each.room->roomType != ChatRoomType::Channel || !each.node->IsOnline()) continue;
        // Keeps keys unique and rising even within one tick or after the clock was set back: with
        // a last key of 1000 and Now() also 1000, the next is 1001.
        _sockRequestTick = std::max(_sockRequestTick + 1, Now());
        const String key = Format("{0}", _sockRequestTick);
        JsonWriter out;
        out.BeginObject().Name("requestKey").Text(key.View()).Name("room").Text(each.node->room.View());
        out.Name("user").Text(_self.user.View()).Name("nick").Text(_self.nick.View());
        // The object is still open here: `write` adds just its own fields and must leave closing
        // to the line below.
        write(out);
        if (!each.node->Emit(eventName, out.EndObject().Take())) break;
        if (answered) _sockRequestInfos.push_back({key, std::move(answered), Seconds()});
        return;
    }
    if (answered) answered(nullptr);
}

void ChatImpl_Pelworth::AnswerLate() {
    // Requests are stored in the order of asking, so the first is the oldest and the loop may stop
    // at one that is still young. It is copied and erased before its callback, which may ask again
    // or disconnect.
    while (!_sockRequestInfos.empty() && Seconds() - _sockRequestInfos[0].since > AnswerPatience) {
        const SockRequestInfo late = _sockRequestInfos[0];
        _sockRequestInfos.erase(_sockRequestInfos.begin());
        late.callback(nullptr);
    }
}

// An unknown key is ignored, as with a reply that comes after AnswerLate has given up. A known one
// is erased before the callback runs, so nobody is answered twice.
void ChatImpl_Pelworth::Answer(const Json& data, const char* name) {
    const auto found = std::find_if(_sockRequestInfos.begin(), _sockRequestInfos.end(),
                                    [&](const SockRequestInfo& each) { return each.requestKey == data["requestKey"].Text(); });
    if (found == _sockRequestInfos.end()) return;
    const SockRequestInfo asked = *found;
    _sockRequestInfos.erase(found);
    asked.callback(data[name].IsObject() ? &data[name] : nullptr);
}

// ---- what the nodes tell ----

void ChatImpl_Pelworth::OnNodeConnected(RoomNode& node) {
    if (node.type != ChatRoomType::Channel) return;
    // With the old mark forgotten, the first list on the new line is taken even if it is the one
    // we had before.
    _noticeSync = Empty;
    _gameNotices = Empty;
    _lastPingTime = Seconds();
    Tell(&IChatEventListener::OnConnected);
}

void ChatImpl_Pelworth::OnNodeDisconnected(RoomNode& node) {
    const Room* known = Find(node.type, node.topic);
    if (!known) return;
    const Ptr<ChatRoom> room = known->room;
    // A room kept as Auto stays listed for DoAutoReconnect, although listeners hear that it was
    // left. `room` was copied above because `known` is no longer good after the erasing.
    if (known->keep != RoomKeepType::Auto) std::erase_if(_rooms, [&](const Room& each) { return each.room == room; });
    Tell(&IChatEventListener::OnLeaveRoom, room);
    if (node.type != ChatRoomType::Channel) return;
    for (const SockRequestInfo& left : std::exchange(_sockRequestInfos, {})) left.callback(nullptr);  // nobody will answer them
}

void ChatImpl_Pelworth::OnNodeRejected(RoomNode& node) {
    if (node.GetRejectType() == RoomNode::RejectType::Local) _rejectedGlobally = true;
    if (Room* known = Find(node.type, node.topic)) known->keep = RoomKeepType::None;
}

// Events for a room that isn't listed any more are dropped, which covers what still arrives after
// leaving. The room is held by its own pointer, since a handler may change _rooms.
void ChatImpl_Pelworth::OnRecv(RoomNode& node, const std::string& event, const Json& data) {
    const Room* known = Find(node.type, node.topic);
    if (!known) return;
    const Ptr<ChatRoom> room = known->room;
    const ChatUserData user = ChatUserData::Read(data);
    const bool isOwn = user.user == _self.user;
    if (event == ChatEvents::chatBmsg) return OnBroadcast(room, data, false);
    if (event == ChatEvents::chatLogs) return OnLogs(room, data["logs"]);
    if (event == ChatEvents::chatNotices) return OnNotices(data);
    if (event == ChatEvents::chatDirectCb || event == ChatEvents::chatUserinfosCb) return Answer(data, "eachResults");
    if (event == ChatEvents::chatShoutCb) return Answer(data, "shoutResult");
    if (event == ChatEvents::chatEnter) {
        const Ptr<ChatMember> member = MemberOf(*room, user);
        // Another's entering is news about a member; our own means that the room is ready for use.
        if (!isOwn) return Tell(&IChatEventListener::OnOtherMemberJoinedToRoom, room, member);
        if (room->roomNo > 0) _selectedChannel = room->roomNo;  // a lost line leads back here
        Tell(&IChatEventListener::OnJoinedToRoom, room);
    } else if (event == ChatEvents::chatLeave) {
        // The member is told about before being erased, so listeners can still find the name in
        // the room. Our own leaving isn't announced here; OnNodeDisconnected does that.
        const Ptr<ChatMember> member = MemberOf(*room, user);
        if (!isOwn) Tell(&IChatEventListener::OnOtherMemberLeftFromRoom, room, member);
        std::erase(room->members, member);
    } else if (event == ChatEvents::chatUsers) {
        // Adds and renames only: members missing from this list stay until their chatLeave.
        for (const Json& each : data["users"]) MemberOf(*room, ChatUserData::Read(each));
    } else if (event == ChatEvents::chatNick) {
        if (isOwn) _self.nick = user.nick;
        MemberOf(*room, user);
    } else if (event == ChatEvents::chatTyping) {
        const Ptr<ChatMember> member = MemberOf(*room, user);
        member->typingStatus = data["status"].Text() == "Typing" ? TypingStatus::Typing : TypingStatus::None;
        const ChatTyping typing{room, user.user, user.nick, member->typingStatus, TimeUtil::GetCurrentClientTick()};
        Tell(&IChatEventListener::OnTyping, typing);
    } else if (event == ChatEvents::chatWmsg || event == ChatEvents::chatDirect) {
        const auto message = std::make_shared<ChatMessage>();
        message->type = event == ChatEvents::chatDirect ? ChatMessage::Type::Direct : ChatMessage::Type::Whisper;
        message->room = room;
        message->userId = user.user;
        message->nickname = user.nick;
        message->message = data["msg"].Text();
        message->timestamp = data["tick"].Int64();
        if (!message->timestamp) message->timestamp = Now();
        Tell(&IChatEventListener::OnMessage, message);
    } else if (event == ChatEvents::chatInvite) {
        const String topic = data["roomInfo"]["topic"].Text();
        if (!ChatPrivateRoom::IsOf(topic, _self.user)) return;
        JoinToPrivateRoom(topic, user.nick, false);
        Tell(&IChatEventListener::OnPrivateInvitation, topic);
    } else if (event == ChatEvents::chatPvpRankTops) {
        const int32_t type = data["type"].Int();
        OnRankTop(room, type == 1 ? "code.chatimpl_pelworth.2" : "code.chatimpl_pelworth.3", Format("onPvpRankTop{0}", type), data);
    } else if (event == ChatEvents::chatSurvivalPvpRankTops) {
        OnRankTop(room, "code.chatimpl_pelworth.7", "onSurvivalPvpRankTop", data);
    }
}

// Serves live messages and those from OnLogs alike; the extra "history" lets listeners tell them
// apart.
void ChatImpl_Pelworth::OnBroadcast(const Ptr<ChatRoom>& room, const Json& said, bool isHistory) {
    const auto message = std::make_shared<ChatMessage>();
    message->room = room;
    message->userId = said["user"].Text();
    message->nickname = said["nick"].Text();
    message->message = said["msg"].Text();
    message->timestamp = said["tick"].Int64();
    if (!message->timestamp) message->timestamp = Now();
    message->extras = ChatExtras::Split(said["extras"].Text());
    if (isHistory) message->extras.push_back("history");
    if (!message->HasExtra("notification")) return Tell(&IChatEventListener::OnMessage, message);

    // Only what this client has worded may colour itself: another's text may not.
    std::string_view type;
    for (const String& extra : message->extras)
        if (extra.starts_with("notificationType=")) {
            // 17 is the length of "notificationType=", so "notificationType=onPvpRankTop1" leaves
            // "onPvpRankTop1". The view points into message->extras, which mustn't change before
            // WordsOf is done. The first such extra counts.
            type = extra.View().substr(17);
            break;
        }
    const String words = WordsOf(type, message->extras, message->nickname);
    message->message = words.empty() ? EscapeMarkup(message->message.View()) : words;
    // A notice with no words left, or with nothing but a pair of brackets, isn't shown.
    if (!message->message.empty() && message->message != "()") OnNotificationMessage(message);
}

// Each entry is a string holding JSON of its own, hence the second parsing.
void ChatImpl_Pelworth::OnLogs(const Ptr<ChatRoom>& room, const Json& logs) {
    List<Ptr<const Json>> lines;
    for (const Json& each : logs) {
        const Ptr<const Json> line = Json::Parse(each.Text());
        if (line && line->IsObject() && line->size()) lines.push_back(line);  // a damaged one leaves the others alone
    }
    // Oldest first, as the listeners would have heard them live. The stable sort leaves lines of
    // the same tick in the order in which they came.
    std::stable_sort(lines.begin(), lines.end(), [](const auto& a, const auto& b) { return (*a)["tick"].Int64() < (*b)["tick"].Int64(); });
    for (const Ptr<const Json>& line : lines) OnBroadcast(room, *line, true);
}

void ChatImpl_Pelworth::OnNotices(const Json& data) {
    const String sync = data["noticeSync"].Text();
    // The mark is stored only once a proper list is there, so a reply without one doesn't block a
    // later list under the same mark.
    if (sync == _noticeSync || !data["notices"].IsList()) return;
    _noticeSync = sync;
    _gameNotices = Empty;
    for (const Json& each : data["notices"])
        Guarded("notice of the operator", [&] {
            const auto notice = std::make_shared<SDK::GameNotice>();
            ReadJson(each, SDK::GameNotice::Type, notice.get());
            if (!notice->_id.empty() && !notice->msg.empty()) _gameNotices.push_back(notice);
        });
    // Told even when the list is empty, so listeners can take down notices that no longer apply.
    Tell(&IChatEventListener::OnGameNotices, _gameNotices);
}

void ChatImpl_Pelworth::OnRankTop(const Ptr<ChatRoom>& room, const char* key, const String& type, const Json& data) {
    const auto message = std::make_shared<ChatMessage>();
    message->room = room;
    message->userId = data["m"].Text();
    message->nickname = data["teamName"].Text();
    // Worded here and not by WordsOf, since the event brings only a team and no text. The nickname
    // is escaped so that it can't bring markup into the localized line.
    message->message = Localizer::LTFormat(key, EscapeMarkup(message->nickname.View()));
    message->timestamp = Now();
    message->extras = {"notification", "notificationType=" + type};
    OnNotificationMessage(message);
}

}  // namespace game
