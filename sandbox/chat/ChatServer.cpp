/*
 * Runs the chat: a desk over HTTP that tells clients the way to a room, a socket server on which
 * they talk, and a thread that lets time pass. A client first asks LookUp for a room's id, port
 * and key, then connects and sends chatEnter, and only after that does Hear pass its other events
 * on to their handlers. Desk, sockets and thread share the guests and rooms, so each of them takes
 * the one lock before it touches them. The guests map owns the connections, while rooms hold plain
 * pointers to them; Left is what takes a guest out of both.
 */
#include "sandbox/chat/ChatServer.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "account/social/ShoutDeals.h"
#include "account/social/ShownItem.h"
#include "arena/net/PacketTable.h"
#include "core/FileUtil.h"
#include "core/TimeUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Guard.h"
#include "engine/text/Format.h"
#include "sandbox/Calendar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/PublicWords.h"
#include "sandbox/Refusals.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/chat/NeighbourTalk.h"
#include "sandbox/chat/ShownThings.h"
#include "sandbox/live/LiveServer.h"

namespace game {
namespace {

using engine::SocketPacket;

constexpr int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute;
constexpr size_t MostLetters = 38, MostExtras = 512, MostDirect = 2048;
constexpr size_t MostSent = 64 << 10;  // bytes of a call, or of a packet

int64_t Tick() { return Now(); }
// Both ends can come up, thanks to the + 1: from 4 to 12 there are 9 possible values.
int64_t Between(int64_t least, int64_t most) { return least + NewSeed() % (most - least + 1); }

/// A path's part as it was before it was written into an address.
std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t code = 0;
        // Only a percent sign followed by two hex digits is turned back, so "a%2Fb" becomes "a/b".
        // Anything else, such as "%4" at the end, stays as it was written.
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(&text[i + 1], &text[i + 3], code, 16).ptr == &text[i + 3]) {
            plain += char(code);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

// The path is cut at its slashes before the parts are unescaped, so an escaped slash stays within
// its part: "/desk/x%2Fy" gives "desk" and "x/y". The first character of each round is dropped
// unseen, so the path has to begin with a slash.
std::vector<std::string> Parts(std::string_view path) {
    std::vector<std::string> parts;
    while (!path.empty()) {
        path.remove_prefix(1);
        const size_t end = std::min(path.find('/'), path.size());
        parts.push_back(Unescaped(path.substr(0, end)));
        path.remove_prefix(end);
    }
    return parts;
}

bool IsChannel(std::string_view topic) {
    int number = 0;
    const auto read = std::from_chars(topic.data(), topic.data() + topic.size(), number);
    // The whole topic must be a number from 1 to 999. A leading zero is refused because "07" would
    // be a second room for channel 7, as rooms are found by their text. An empty topic leaves the
    // number at 0 and fails before its first letter is looked at.
    return read.ptr == topic.data() + topic.size() && number >= 1 && number <= 999 && topic[0] != '0';
}

/// Whom something that was said is for: each once, and no more than anybody knows.
std::vector<std::string_view> Targets(const Json& said) {
    constexpr size_t Most = 200;
    std::vector<std::string_view> all;
    // Beyond 200 different targets the rest are left out without an error.
    for (const Json& one : said["tarUserIds"])
        if (all.size() < Most && std::ranges::find(all, one.Text()) == all.end()) all.push_back(one.Text());
    return all;
}

/// Answers a question by its key: {"requestKey": ..., "eachResults": {TEAM: {"nick": ..., "result": ...}}}
class EachResults {
public:
    // The constructor leaves two objects open, and Take closes them. Add therefore belongs between
    // the two, and Take can be called only once. The name of the result is kept as a pointer, so
    // it has to outlive this object; the callers pass literals.
    EachResults(const Json& asked, const char* what) : what(what) {
        out.BeginObject().Name("requestKey").Text(asked["requestKey"].Text()).Name("eachResults").BeginObject();
    }
    void Add(std::string_view teamId, const String& nick, bool result) {
        out.Name(teamId).BeginObject().Name("nick").Text(nick.View()).Name(what).Bool(result).EndObject();
    }
    std::string Take() { return out.EndObject().EndObject().Take(); }

private:
    const char* what;
    JsonWriter out;
};

}  // namespace

// The parts start in the order in which they need each other: the rooms are loaded and cleared of
// old lines, then come the sockets, then the desk, which tells their port, and last the thread.
ChatServer::ChatServer(Sandbox& sandbox, int port) : sandbox(sandbox), rooms(sandbox.GetOptions().state + "/chat.json") {
    rooms.Forget(Tick());
    ChatRoomState& first = *rooms.Find(ChatRoomType::Channel, "1", true);
    // Ten lines are laid out 6 minutes apart, from an hour ago to 6 minutes ago. They are added
    // oldest first, since Add never gives a line an earlier time than the one before it.
    if (first.lines.empty())  // whoever comes finds a road on which people talk
        for (int64_t i = 10; i > 0; --i)
            rooms.Add(first, NeighbourTalk::Next(ChatLine::Kind::AnyTime, size_t(i * 7), Tick()), Tick() - i * 6 * Minute);
    // Port 0 lets the system choose a free one. Clients learn it from LookUp, so only the desk
    // needs a port that is known beforehand.
    sockets = std::make_unique<engine::SocketServer>(0,
                                                     engine::SocketServer::Handlers{
                                                         .opened = {},
                                                         .closed =
                                                             [this](const SocketPtr& socket) {
        const std::lock_guard guard(lock);
        Left(socket.get());
    },
                                                         .event =
                                                             [this](const SocketPtr& socket, const SocketPacket& packet) {
        const std::lock_guard guard(lock);
        Guarded("word to the chat", [&] { Hear(socket, packet); });
    },
                                                     },
                                                     MostSent, LiveServer::patience);
    desk = std::make_unique<HttpServer>(port, [this](const HttpCall& call) { return LookUp(call); }, HttpServer::Limits{.body = MostSent});
    thread = std::thread([this] { Run(); });
}
ChatServer::~ChatServer() {
    {
        // The flag is set under the lock so that Run can't test it and begin to wait just in
        // between, and miss the call. The lock is given up again before the join, because Run
        // needs it to wake and finish.
        const std::lock_guard guard(lock);
        isEnding = true;
    }
    ended.notify_one();
    thread.join();
    // The desk goes before the sockets, whose port it reads. The lock isn't held here, as the
    // handler for a closed socket takes it.
    desk = nullptr;
    sockets = nullptr;
    // Saved last, when neither the thread nor a connection can add another line.
    rooms.Save();
}

size_t ChatServer::Connections() const {
    const std::lock_guard guard(lock);
    return guests.size();
}
size_t ChatServer::Rooms() const {
    const std::lock_guard guard(lock);
    return rooms.Count();
}

// ---- the desk ----

HttpAnswer ChatServer::LookUp(const HttpCall& call) {
    const std::lock_guard guard(lock);
    // What follows a question mark isn't part of the way; without one, substr takes the whole
    // path.
    return LookUp(std::string_view(call.path).substr(0, call.path.find('?')), call.Header(ChatEnvelope::SessionHeader));
}

// Expects the lock to be held. The path names either the channel, as in "/desk/channel/TEAM/...",
// or a room by type, topic and team in its third, fourth and fifth part.
HttpAnswer ChatServer::LookUp(std::string_view path, std::string_view session) {
    const std::vector<std::string> parts = Parts(path);
    // A refusal is still status 200 with a result of false. Only a path that isn't the desk's at
    // all gets 404.
    const auto refused = [&path](const char* answer) {
        Refusals::Tell("a way to the chat: " + std::string(path));
        return HttpAnswer{200, answer};
    };
    if (parts.size() < 4 || parts[0] != "desk") return {404, "", "text/plain"};
    const bool isChannel = parts[1] == "channel";
    if (!isChannel && parts.size() < 6) return refused(R"({"result":false})");
    const ChatRoomType type = isChannel ? ChatRoomType::Channel : ChatRoomType(std::atoi(parts[2].c_str()));
    // The way by "channel" leads to channel 1, the room that the constructor has made sure of.
    const std::string topic = isChannel ? "1" : parts[3];
    const String teamId = isChannel ? parts[2] : parts[4];
    const bool isPrivate = type == ChatRoomType::Private;
    // The session has the form "12/abc", which is number 12 with the id "abc". It must belong to
    // the very team that the path names. Without a slash the id is empty.
    if (sandbox.GetOptions().forStrangers) {  // who asks for somebody's rooms, and with whom he exchanges notes
        const size_t slash = std::min(session.find('/'), session.size());
        const auto player =
            sandbox.PlayerOf(std::atoi(std::string(session.substr(0, slash)).c_str()), session.substr(std::min(slash + 1, session.size())));
        if (!player || player->teamId != teamId) return refused(R"({"result":false})");
    }
    // The type comes from the path as a bare number, so it has to be held within the known range
    // before it is used as a key.
    if (type <= ChatRoomType::System || type > ChatRoomType::Custom || topic.empty() || topic.size() > 200)
        return refused(R"({"result":false})");
    if (type == ChatRoomType::Channel && !IsChannel(topic)) return refused(R"({"result":false})");
    if (isPrivate && !ChatPrivateRoom::IsOf(topic, teamId)) return refused(R"({"result":false,"reject":true})");
    constexpr size_t MostRooms = 5000;
    // A private room is created only if the seventh part of the path is "1"; otherwise it is found
    // or refused. At 5000 rooms no new ones are made, but those that exist can still be reached.
    const bool mayBeNew = (!isPrivate || (parts.size() > 6 && parts[6] == "1")) && rooms.Count() < MostRooms;
    // Looked up first without creating, so that coming back to an existing room uses up nothing of
    // what MayOpen grants.
    ChatRoomState* room = rooms.Find(type, topic, false);
    if (!room && mayBeNew && MayOpen(teamId)) room = rooms.Find(type, topic, true);
    if (!room) return refused(R"({"result":false,"reject":true})");
    // Without this, Forget could erase a new, empty room at the next step, before the client has
    // entered it.
    room->askedAt = Tick();

    JsonWriter out;
    out.BeginObject().Name("result").Bool(true).Name("roomInfo").BeginObject();
    out.Name("_id").Text(room->id.View()).Name("topic").Text(room->topic.View()).Name("name").Text(room->topic.View());
    // The digest is the text from which the room's key was made. The client needs it to read
    // whatever Send closes with that key.
    out.Name("addr").Text("127.0.0.1:" + std::to_string(sockets->Port())).Name("digest").Text(room->digest.View()).EndObject();
    out.Name("privateRooms").BeginList();
    // Along with the way to a channel, the player is told which private rooms wait for him. Rooms
    // whose lines have all expired are left out.
    if (type == ChatRoomType::Channel) {
        rooms.ForEach([&](const ChatRoomState& waiting) {
            const bool isKnown = waiting.type == ChatRoomType::Private && !waiting.lines.empty();
            if (!isKnown || !waiting.awaits.contains(std::string(teamId.View()))) return;
            const String other = ChatPrivateRoom::OtherOf(waiting.topic, teamId);
            String nick = Empty;
            if (const Ptr<TeamSchema> neighbour = Neighbours::Find(other.View())) nick = NeighbourTalk::NickOf(*neighbour);
            else nick = sandbox.NickOf(other);
            out.BeginObject().Name("topic").Text(waiting.topic.View()).Name("nick").Text(nick.View()).EndObject();
        });
    }
    out.EndList().EndObject();
    return {200, out.Take()};
}

// ---- a connection ----

void ChatServer::Send(const ChatGuest& to, const char* event, const std::string& words) {
    // The room's key closes everything that is sent, whoever it is for, so the guest must have his
    // room before the first call.
    const std::string payload = to.readsKorean ? RoadNames::JsonInKorean(words) : words;
    to.socket->Emit(
        event, {{JsonWriter().BeginObject().Name("body").Text(ChatEnvelope::Close(*to.room->key, payload).View()).EndObject().Take()}});
}
void ChatServer::SendToAll(const ChatRoomState& room, const char* event, const std::string& payload) {
    for (const ChatGuest* guest : room.guests) Send(*guest, event, payload);
}
void ChatServer::Tell(const ChatRoomState& room, const ChatLine& line) {
    // The words are made for each guest anew, since a line may read differently in Korean.
    for (const ChatGuest* guest : room.guests) Send(*guest, ChatEvents::chatBmsg, line.Payload(guest->readsKorean));
}

// chatEnter is the one event that an unknown socket may send. All others are opened with the
// guest's own key, not with the room's, and are dropped if they can't be read.
void ChatServer::Hear(const SocketPtr& socket, const SocketPacket& packet) {
    if (packet.Count() < 1) return;
    if (packet.name == ChatEvents::chatEnter) return Enter(socket, packet.Arg(0));
    const auto found = guests.find(socket.get());
    if (found == guests.end()) return;
    ChatGuest& guest = *found->second;
    const Ptr<const Json> said = ChatEnvelope::Open(*guest.key, packet.Arg(0));
    if (!said) return;
    using Server = ChatServer;
    // Wraps a member function so that the server is handed over with each call. The table is
    // static and built once, so it must not hold on to a particular server.
    const auto by = [](void (Server::*answer)(ChatGuest&, const Json&)) {
        return [answer](Server& server, ChatGuest& speaker, const Json& words) { (server.*answer)(speaker, words); };
    };
    constexpr uint32_t Anywhere = ~0u;
    static const PacketTable<void(Server&, ChatGuest&, const Json&), std::string_view> table{
        {ChatEvents::chatBmsg, Anywhere, by(&Server::Say)},
        {ChatEvents::chatWmsg, Anywhere, by(&Server::Whisper)},
        {ChatEvents::chatShout, Anywhere, by(&Server::Shout)},
        {ChatEvents::chatDirect, Anywhere, by(&Server::Direct)},
        {ChatEvents::chatUserinfos, Anywhere, by(&Server::TellUserInfos)},
        {ChatEvents::chatPing, Anywhere, by(&Server::Ping)},
        {ChatEvents::chatTyping, Anywhere, by(&Server::Type)},
        {ChatEvents::chatNick, Anywhere, by(&Server::ChangeNick)},
    };
    if (const auto* row = table.Find(packet.name)) row->handler(*this, guest, *said);
}

void ChatServer::Ping(ChatGuest& guest, const Json& said) { TellNotices(guest, said["noticeSync"].Text()); }
void ChatServer::Type(ChatGuest& guest, const Json& said) {
    JsonWriter out;
    out.BeginObject().Name("user").Text(guest.teamId.View()).Name("nick").Text(guest.nick.View());
    // Any status other than "Typing" goes out as "None", so no text of the client's choosing
    // reaches the others this way.
    out.Name("status").Text(said["status"].Text() == "Typing" ? "Typing" : "None").EndObject();
    SendToAll(*guest.room, ChatEvents::chatTyping, out.Take());
}
/// As the account has it now, whatever he says.
void ChatServer::ChangeNick(ChatGuest& guest, const Json&) {
    // The account is asked again, and the nick gets the form "Name#12". If the session is no
    // longer known, the old nick stays.
    if (const auto player = sandbox.PlayerOf(guest.sid, guest.id.View())) guest.nick = Format("{0}#{1}", player->name, player->nameNo);
    JsonWriter out;
    ChatUserData{guest.teamId, guest.nick}.Write(out, guest.room->id.View());
    SendToAll(*guest.room, ChatEvents::chatNick, out.Take());
}

// The session stands outside the closed part of the envelope, because it is needed to find the
// player whose key opens the rest. Only then can the room be read and the right to enter it be
// checked. Nothing is registered before all of this has succeeded, so a refusal leaves nothing to
// undo.
void ChatServer::Enter(const SocketPtr& socket, const Json& envelope) {
    if (guests.contains(socket.get())) return;
    // The envelope may come as an object or as JSON written into a text; both are read alike.
    const Ptr<const Json> text = envelope.IsText() ? Json::Parse(envelope.Text()) : nullptr;
    const Json& outside = text ? *text : envelope;
    auto guest = std::make_unique<ChatGuest>();
    const auto refuse = [&] {
        Refusals::Tell("a room of the chat to " + std::string(guest->teamId.View()));
        socket->Emit(ChatEvents::chatReject, {{R"({"rejectType":"LocalOnce"})"}});
    };
    guest->socket = socket;
    guest->sid = outside["sessionSid"].Int();
    guest->id = outside["sessionId"].Text();
    const auto player = sandbox.PlayerOf(guest->sid, guest->id.View());
    if (!player) return refuse();
    guest->teamId = player->teamId;
    guest->nick = Format("{0}#{1}", player->name, player->nameNo);
    guest->guildId = player->guildId;
    guest->readsKorean = player->language == "kr" || player->language == "ko";
    guest->key = std::make_unique<Crypto>(player->key);
    const Ptr<const Json> said = ChatEnvelope::Open(*guest->key, envelope);
    ChatRoomState* room = said ? rooms.WithId((*said)["room"].Text()) : nullptr;
    if (!room || !MayEnter(*guest, *room)) return refuse();
    socket->LetIn();

    // The loop runs over a copy, because Left takes guests out of the room's own list.
    for (ChatGuest* other : std::vector(room->guests)) {
        if (other->teamId != guest->teamId) continue;  // he has come anew: what is left of his old connection goes
        // Left destroys the guest, and his pointer to the socket with him, so the socket is held
        // here until it has been closed.
        const SocketPtr old = other->socket;
        Left(old.get());
        old->Close();
    }
    // The room gets the plain pointer while the guests map takes over ownership a little later.
    // Moving the unique_ptr leaves the guest where he is, so the pointer stays good.
    guest->room = room;
    room->guests.push_back(guest.get());
    // Set only once, at the first guest the room has: the neighbours first speak 3 to 8 minutes
    // after he comes in.
    if (!room->speaksAt) room->speaksAt = Tick() + Between(3 * Minute, 8 * Minute);
    const ChatGuest& newcomer = *(guests[socket.get()] = std::move(guest));

    JsonWriter users, entered;
    users.BeginObject().Name("users").BeginObject();
    for (const ChatGuest* each : room->guests)
        ChatUserData{each->teamId, each->nick}.Write(users.Name(each->teamId.View()), room->id.View());
    users.EndObject().EndObject();
    ChatUserData{newcomer.teamId, newcomer.nick}.Write(entered, room->id.View());
    // All in the room, the newcomer included, hear of him first. Then he alone gets the list of
    // guests and the earlier lines.
    SendToAll(*room, ChatEvents::chatEnter, entered.Take());
    Send(newcomer, ChatEvents::chatUsers, users.Take());
    TellLogs(*guests[socket.get()]);
    // An empty mark never equals the server's, so whoever enters a channel always gets the
    // notices.
    if (room->type == ChatRoomType::Channel) TellNotices(*guests[socket.get()], "");
}

// A private room is open to the two whom its topic names, and a guild's room to its members. An
// empty guild id is refused outright, so it can't match an empty topic. Any other room lets
// everybody in.
bool ChatServer::MayEnter(const ChatGuest& guest, const ChatRoomState& room) const {
    if (room.type == ChatRoomType::Private) return ChatPrivateRoom::IsOf(room.topic, guest.teamId);
    return room.type != ChatRoomType::Guild || (!guest.guildId.empty() && guest.guildId == room.topic);
}
bool ChatServer::MayStay(const ChatGuest& guest) const {
    // This asks for the player as he is now, while guildId in the guest is what he had on
    // entering. A session that has ended counts as a no.
    const auto player = sandbox.PlayerOf(guest.sid, guest.id.View());
    return player && (guest.room->type != ChatRoomType::Guild || player->guildId == guest.room->topic);
}
void ChatServer::PutOut(const std::vector<SocketPtr>& lines) {
    for (const SocketPtr& socket : lines) {
        Left(socket.get());
        socket->Close();
    }
}
// Each line moves freeToSpeak on by a second, and speaking is allowed while it lies at most 5
// seconds ahead. Somebody who has been quiet can thus say 6 lines at once; the 7th has to wait
// until a second has passed. A refused line costs nothing.
bool ChatServer::MaySpeak(ChatGuest& guest, bool hasWords) const {
    constexpr int64_t Reserve = 5 * Second;
    const int64_t now = Tick();
    const auto player = guest.freeToSpeak <= now + Reserve ? sandbox.PlayerOf(guest.sid, guest.id.View()) : std::nullopt;
    // A silenced player is stopped only where his words would be heard. Direct passes false for
    // hasWords and so still works for him.
    if (!player || (player->isSilenced && hasWords)) {
        Refusals::Tell("a line of the chat to " + std::string(guest.teamId.View()));
        return false;
    }
    guest.freeToSpeak = std::max(guest.freeToSpeak, now) + Second;
    return true;
}

// Works like MaySpeak, with 6 seconds for each new room and a minute in reserve: after a pause 11
// rooms can be opened at once, and then one every 6 seconds.
bool ChatServer::MayOpen(const String& teamId) {
    constexpr int64_t Each = 6 * Second, Reserve = Minute;
    const int64_t now = Tick();
    // Entries whose time has passed would allow everything anyway. Dropping them keeps the map
    // down to those who have opened rooms lately.
    std::erase_if(freeToOpen, [now](const auto& one) { return one.second <= now; });
    if (sandbox.NickOf(teamId).empty()) return false;  // made up
    // A team seen for the first time starts at 0, which the max below turns into now. The name was
    // checked before this, so invented ids leave no entry behind.
    int64_t& free = freeToOpen[std::string(teamId.View())];
    if (free > now + Reserve) return false;
    free = std::max(free, now) + Each;
    return true;
}

/// The last lines, as many as a client reads at once.
void ChatServer::TellLogs(ChatGuest& guest) {
    constexpr size_t MostBytes = 100'000;
    std::vector<std::string> logs;
    size_t size = 0;
    // Goes back from the newest line until 100,000 bytes are exceeded and drops the line that did
    // it, so it is the oldest that are missing. They are then written in the order in which they
    // were said.
    for (auto line = guest.room->lines.rbegin(); line != guest.room->lines.rend(); ++line) {
        logs.push_back(line->Payload(guest.readsKorean));
        if ((size += logs.back().size()) > MostBytes) {
            logs.pop_back();
            break;
        }
    }
    JsonWriter out;
    out.BeginObject().Name("logs").BeginList();
    for (const std::string& line : logs | std::views::reverse) out.Text(line);
    Send(guest, ChatEvents::chatLogs, out.EndList().EndObject().Take());
}

// The file is read at every call, so new notices reach the guests at their next ping without a
// restart. The hash of the text serves as the mark by which a client says what it has.
void ChatServer::TellNotices(ChatGuest& guest, std::string_view known) {
    const std::string text = ReadFile(sandbox.GetOptions().state + "/broadcasts.json").value_or("[]");
    if (text != notices || noticeSync.empty()) {
        const Ptr<const Json> list = Json::Parse(text);
        if (list && list->IsList()) {  // a slip of the pen leaves the old ones up
            notices = text;
            noticeSync = BasicCrypto::BytesToHexString(Md5(BytesOf(text)));
        } else if (noticeSync.empty()) {
            // If the very first text can't be read, an empty list goes out under a mark of its
            // own, so noticeSync is never empty from here on.
            notices = "[]";
            noticeSync = "none";
        }
    }
    // A client that already has these notices gets no answer at all.
    if (known == noticeSync) return;
    // The list goes in raw: it is JSON already, and was parsed before it was accepted.
    Send(guest, ChatEvents::chatNotices,
         JsonWriter().BeginObject().Name("noticeSync").Text(noticeSync).Name("notices").Raw(notices).EndObject().Take());
}

// May be called twice for one socket, as happens when the server lets a guest go and the closed
// handler follows; the second call finds nobody and returns.
void ChatServer::Left(const engine::SocketPeer* socket) {
    const auto found = guests.find(socket);
    if (found == guests.end()) return;
    // Ownership is taken out of the map first, so the guest lives until the end of this function.
    // He leaves the room's list before the farewell is sent, so that only the others get it.
    const std::unique_ptr<ChatGuest> guest = std::move(found->second);
    guests.erase(found);
    ChatRoomState& room = *guest->room;
    std::erase(room.guests, guest.get());
    JsonWriter out;
    ChatUserData{guest->teamId, guest->nick}.Write(out, room.id.View());
    SendToAll(room, ChatEvents::chatLeave, out.Take());
    // Only noted here. Step decides a second later whether he has really left or merely lost his
    // connection.
    if (room.type == ChatRoomType::Private) guest->room->leftAt[std::string(guest->teamId.View())] = Tick();
}

// Goes through all connections, as one player can have several in different rooms. Null means that
// he isn't in a channel, even if he sits in a private room.
ChatGuest* ChatServer::InChannel(std::string_view teamId) {
    for (const auto& [socket, guest] : guests)
        if (guest->teamId == teamId && guest->room->type == ChatRoomType::Channel) return guest.get();
    return nullptr;
}

// ---- what is said ----

/// Gear in a line is the speaker's own; from then on everybody may look at it.
bool ChatServer::MayShow(const ChatGuest& guest, const List<String>& extras) {
    // A single piece that isn't the speaker's refuses the whole line. The 9 cut off below is the
    // length of "equip-id=", and isOwn stays false unless the team was seen and has the item.
    for (const String& extra : extras) {
        if (!extra.starts_with("equip-id=")) continue;
        const String itemId = extra.View().substr(9);
        bool isOwn = false;
        sandbox.See(guest.teamId, [&](const TeamSchema& team) { isOwn = team.FindItemById(itemId.View()) != nullptr; });
        if (!isOwn) return false;
        ShownThings::Remember(itemId, guest.teamId);
    }
    return true;
}

void ChatServer::Say(ChatGuest& guest, const Json& said) {
    if (guest.room->type == ChatRoomType::Guild) {  // whoever has moved out doesn't hear it, nor speak
        std::vector<SocketPtr> gone;
        // Gathered first and put out afterwards, because PutOut changes the list that this loop
        // goes through.
        for (const ChatGuest* each : guest.room->guests)
            if (!MayStay(*each)) gone.push_back(each->socket);
        // This must be known before PutOut, which destroys the speaker's own guest if he is among
        // them. After that `guest` may not be touched.
        const bool isGone = std::ranges::find(gone, guest.socket) != gone.end();
        PutOut(gone);
        if (isGone) return;
    }
    ChatLine line{guest.teamId, guest.nick, PublicWords::Cleaned(said["msg"].Text()), Empty, said["extras"].Text()};
    List<String> extras = ChatExtras::Split(line.extras.View());
    std::erase_if(extras, [](const String& extra) { return extra == "shout" || extra == "history"; });  // not his to say
    const bool isNotification = extras.Contains("notification");
    if (isNotification) line.text = "()";  // its readers find the words
    line.extras = ChatExtras::Join(extras);
    // These checks come before MaySpeak, so a line that is empty or too long uses up none of the
    // speaker's time.
    if (line.text.empty() || line.text.Length16() > MostLetters || line.extras.size() > MostExtras) return;
    if (!MaySpeak(guest) || !MayShow(guest, extras)) return;
    ChatRoomState& room = *guest.room;
    const int64_t now = Tick();
    Tell(room, rooms.Add(room, std::move(line), now));
    if (isNotification) return;

    if (room.type == ChatRoomType::Channel) {
        // Somebody alone in a channel gets an answer after 4 to 12 seconds, unless one is already
        // on its way or came within the last minute.
        if (room.guests.size() < 2 && now > room.hasAnsweredAt + Minute && !room.answersAt)
            room.answersAt = now + Between(4 * Second, 12 * Second);
    } else if (room.type == ChatRoomType::Private) {
        const String other = ChatPrivateRoom::OtherOf(room.topic, guest.teamId);
        // The file gets this too, because Add has just marked the rooms as changed.
        room.awaits.insert(std::string(guest.teamId.View()));
        if (const Ptr<TeamSchema> neighbour = Neighbours::Find(other.View())) {
            // A neighbour answers at most 3 notes a day in one room; the count starts again once
            // the last answer was on another day.
            if (DayOf(now) != DayOf(room.hasAnsweredAt)) room.notesAnswered = 0;
            if (Whereabouts::HasTime(*neighbour, now) && room.notesAnswered < 3 && !room.answersAt)
                room.answersAt = now + Between(4 * Second, 12 * Second);
            return;
        }
        // The other one is entered as well, even if he has never been here, so that LookUp tells
        // him of the room when he next asks for a channel.
        room.awaits.insert(std::string(other.View()));
        for (const ChatGuest* there : room.guests)
            if (there->teamId == other) return;
        // He gets an invitation only if he isn't in the room already and can be reached in a
        // channel.
        if (const ChatGuest* invited = InChannel(other.View())) {
            JsonWriter out;
            out.BeginObject().Name("nick").Text(guest.nick.View()).Name("roomInfo").BeginObject();
            out.Name("topic").Text(room.topic.View()).Name("nick").Text(guest.nick.View()).EndObject().EndObject();
            Send(*invited, ChatEvents::chatInvite, out.Take());
        }
    }
}

void ChatServer::Whisper(ChatGuest& guest, const Json& said) {
    // A whisper isn't kept in the room, so it doesn't pass through Add and has to be given its
    // time here.
    ChatLine line{guest.teamId, guest.nick, PublicWords::Cleaned(said["msg"].Text()), Empty, Empty, Tick()};
    if (line.text.empty() || line.text.Length16() > MostLetters || !MaySpeak(guest)) return;
    // It goes to the target's connections in this room and back to the speaker. If the target
    // isn't here, only the speaker sees it.
    for (const ChatGuest* each : guest.room->guests)
        if (each == &guest || each->teamId == said["target"].Text()) Send(*each, ChatEvents::chatWmsg, line.Payload(false));
}

/// Free as long as the company has tickets. It pays at the moment that the player has sent, as his own client does.
void ChatServer::Shout(ChatGuest& guest, const Json& said) {
    const int64_t tick = said["tick"].Int64(), now = Tick();
    ChatLine line{guest.teamId, guest.nick, PublicWords::Cleaned(said["msg"].Text()), Empty, Empty};
    List<String> extras = ChatExtras::Split(said["extras"].Text());
    if (!extras.Contains("shout")) extras.push_back("shout");
    if (extras.Contains("notification")) line.text = "()";
    line.extras = ChatExtras::Join(extras);
    const std::string_view token = said["token"].Text();
    bool isPaid = false;
    // Everything about the line is checked before the account is changed, so no ticket is spent on
    // a shout that won't go out. The moment that the client names may differ from the server's by
    // a minute at most.
    if (MaySpeak(guest) && MayShow(guest, extras) && !line.text.empty() && line.text.Length16() <= MostLetters &&
        line.extras.size() <= MostExtras && tick >= now - Minute && tick <= now + Minute)
        sandbox.Change(guest.teamId, [&](TeamSchema& team) {
            if (!team.chat) return;
            // Without a token the shout takes a free ticket. With one it has to fit the step that
            // the company's paid shout has reached, and that step is then moved on, so the payment
            // is marked as used.
            isPaid = token.empty() ? team.chat->GetFreeShoutTicket(tick) > 0 : ShoutDeals::Opens(*team.chat, token);
            if (!isPaid) return;
            if (token.empty()) team.chat->UseFreeShoutTicket(tick);
            else team.chat->paidShoutStep = ShoutDeals::Shouted;
        });
    JsonWriter out;
    out.BeginObject().Name("requestKey").Text(said["requestKey"].Text()).Name("shoutResult").BeginObject();
    // The answer goes out in either case, with the client's requestKey, so that it learns of a
    // refusal too.
    Send(guest, ChatEvents::chatShoutCb, out.Name("result").Bool(isPaid).EndObject().EndObject().Take());
    if (!isPaid) return;
    rooms.ForEach([&](ChatRoomState& room) {
        // Each channel gets its own copy of the line, and its time there depends on what was last
        // said in that room.
        if (room.type == ChatRoomType::Channel) Tell(room, rooms.Add(room, line, now));
    });
}

void ChatServer::Direct(ChatGuest& guest, const Json& said) {
    EachResults results(said, "result");
    JsonWriter out;
    out.BeginObject().Name("user").Text(guest.teamId.View()).Name("nick").Text(guest.nick.View());
    const std::string payload = out.Name("msg").Text(said["msg"].Text()).EndObject().Take();
    // The finished payload is measured, not the message alone. If it is too long or comes too soon
    // nobody receives it, but the sender still gets a result for each target.
    const bool isHeard = payload.size() <= MostDirect && MaySpeak(guest, false);
    for (const std::string_view target : Targets(said)) {
        const ChatGuest* reached = isHeard ? InChannel(target) : nullptr;
        if (reached) Send(*reached, ChatEvents::chatDirect, payload);
        // Which of the road's companies can come to a game was asked when it was opened to them.
        results.Add(target, reached ? reached->nick : String(Empty), reached || Neighbours::Find(target));
    }
    Send(guest, ChatEvents::chatDirectCb, results.Take());
}

void ChatServer::TellUserInfos(ChatGuest& guest, const Json& said) {
    EachResults results(said, "online");
    for (const std::string_view teamId : Targets(said)) {
        // Asked in this order: somebody in a channel is online, a neighbour is if he has time now,
        // and any other known player is told as offline. Ids that nobody knows are missing from
        // the answer.
        if (const ChatGuest* here = InChannel(teamId)) results.Add(teamId, here->nick, true);
        else if (const Ptr<TeamSchema> neighbour = Neighbours::Find(teamId))
            results.Add(teamId, NeighbourTalk::NickOf(*neighbour), Whereabouts::HasTime(*neighbour, Tick()));
        else if (const String nick = sandbox.NickOf(String(teamId)); !nick.empty()) results.Add(teamId, nick, false);
    }
    Send(guest, ChatEvents::chatUserinfosCb, results.Take());
}

// ---- time passes ----

void ChatServer::Run() {
    std::unique_lock guard(lock);
    // The wait gives up the lock, which lets the desk and the sockets work in between, and takes
    // it again before each step. It returns true once the server is ending.
    while (!ended.wait_for(guard, std::chrono::seconds(1), [this] { return isEnding; })) {
        std::vector<SocketPtr> over;
        Guarded("step of the chat", [&] { Step(Tick(), over); });
        guard.unlock();  // a line that is just being heard waits for the lock, and its end for the line
        for (const SocketPtr& socket : over) socket->Close();
        guard.lock();
        for (const SocketPtr& socket : over) Left(socket.get());  // who came in again just before his line was closed
    }
}

void ChatServer::NeighbourSpeaks(ChatRoomState& room, ChatLine::Kind kind, int64_t now) {
    ChatLine line = NeighbourTalk::Next(kind, size_t(NewSeed()), now);
    // Which half of the topic is the neighbour isn't known here, so both are tried: asking for the
    // other of nobody gives one half, and the other of that gives the second.
    if (room.type == ChatRoomType::Private)  // whoever got the note
        for (const String& half :
             {ChatPrivateRoom::OtherOf(room.topic, ""), ChatPrivateRoom::OtherOf(room.topic, ChatPrivateRoom::OtherOf(room.topic, ""))})
            if (const Ptr<TeamSchema> neighbour = Neighbours::Find(half.View())) {
                line.user = neighbour->_id;
                line.nick = NeighbourTalk::NickOf(*neighbour);
            }
    Tell(room, rooms.Add(room, std::move(line), now));
}

// Needs somebody in the room, as it reads the first guest; Step returns before this for an empty
// one. The next time is set at once, so a neighbour without gear to show also waits the hour, and
// his ordinary line is said instead.
void ChatServer::NeighbourShowsGear(ChatRoomState& room, int64_t now) {
    room.showsGearAt = now + Hour;
    ChatLine line = NeighbourTalk::Next(ChatLine::Kind::AnyTime, size_t(NewSeed()), now);
    sandbox.See(room.guests[0]->teamId, [&](const TeamSchema&) {
        const Ptr<ItemSchema> gear = NeighbourTalk::GearOf(*Neighbours::Find(line.user.View()));
        if (!gear) return;
        List<String> extras = ShownItem::ExtrasOf(*gear);
        for (const char* extra : {"user-style", "notification", "notificationType=exposeEquip"}) extras.push_back(extra);
        line.text = "()";  // its readers find the words
        line.korean = Empty;
        line.extras = ChatExtras::Join(extras);
        ShownThings::Remember(gear->_id, line.user);
    });
    Tell(room, rooms.Add(room, std::move(line), now));
}

/// In the host's name, to whoever still has the invitation.
void ChatServer::TellCalledOff() {
    for (const auto& [teamId, hostId, gameId] : sandbox.Live().desk.TakeCalledOff()) {
        const ChatGuest* invited = InChannel(teamId.View());
        if (!invited) continue;
        JsonWriter told, out;
        // The client gets JSON within JSON: this inner object is written out and then put as a
        // text into the message.
        told.BeginObject().Name("msgType").Text("GameCalledOff").Name("gameId").Text(gameId.View());
        out.BeginObject().Name("user").Text(hostId.View()).Name("msg").Text(told.EndObject().Take());
        Send(*invited, ChatEvents::chatDirect, out.EndObject().Take());
    }
}

void ChatServer::Step(int64_t now, std::vector<SocketPtr>& over) {
    TellCalledOff();
    // Those who must go are collected first, since Left changes the map. Here they only leave
    // their rooms; Run closes the sockets once it has given up the lock.
    for (const auto& [socket, guest] : guests)
        if (!MayStay(*guest)) over.push_back(guest->socket);
    for (const SocketPtr& socket : over) Left(socket.get());
    rooms.ForEach([&](ChatRoomState& room) {
        // Whoever is still in the channel has left the room, and not lost his line.
        std::erase_if(room.leftAt, [&](const auto& left) {
            // A second is allowed for coming back, as a new connection replaces the old one. After
            // that the entry is judged once and dropped, whatever the outcome.
            if (now < left.second + Second) return false;
            const bool isBack =
                std::any_of(room.guests.begin(), room.guests.end(), [&](const ChatGuest* each) { return each->teamId == left.first; });
            if (!isBack && InChannel(left.first) && room.awaits.erase(left.first)) rooms.hasChanged = true;
            return true;
        });
        if (room.answersAt && now >= room.answersAt) {
            // Back to 0 before the answer is given, which allows Say to arrange the next one.
            room.answersAt = 0;
            room.hasAnsweredAt = now;
            const bool isNote = room.type == ChatRoomType::Private;
            room.notesAnswered += isNote;
            NeighbourSpeaks(room, isNote ? ChatLine::Kind::Note : ChatLine::Kind::Answer, now);
        }
        if (room.type != ChatRoomType::Channel || room.guests.empty() || now < room.speaksAt) return;
        room.speaksAt = now + Between(3 * Minute, 8 * Minute);
        // The first gear comes a quarter of an hour after the first talk that falls due here, and
        // from then on at least an hour apart.
        if (room.showsGearAt == 0) room.showsGearAt = now + Hour / 4;  // who comes home finds words first
        if (now >= room.showsGearAt) NeighbourShowsGear(room, now);
        else NeighbourSpeaks(room, ChatLine::Kind::AnyTime, now);
    });
    // Only after the loop, because Forget erases rooms, which would pull them from under ForEach.
    // Save comes last and writes only if something has changed.
    rooms.Forget(now);
    rooms.Save();
}

}  // namespace game
