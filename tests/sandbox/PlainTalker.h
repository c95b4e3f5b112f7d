#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "arena/chat/ChatProtocol.h"
#include "core/crypto/Cipher.h"
#include "data/TeamRecords.h"
#include "engine/net/Http.h"
#include "engine/net/SocketIo.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"
#include "sandbox/chat/ChatServer.h"
#include "server/Envelope.h"
#include "server/requests/TeamRequests.h"

namespace game {

/// Somebody who speaks to the chat message by message, with a company and a session of his own.
class PlainTalker {
public:
    /// Signs in by that name, or founds the company.
    PlainTalker(Sandbox& servers, const String& name) : servers(servers), id(name) {
        using Login = GameRequest::LoginTeam;
        const Login::RequestData who{1, name, "secret", "", name};
        teamId = FromJson<Login::ResponseData>(servers.Ask(Login::Path, Empty, ToJson(who)))->team->_id;
        static std::atomic<int32_t> last = 1000;
        sid = ++last;
        const String key = ToBase64(RandomBytes(16));
        cipher = std::make_unique<Crypto>(key);
        servers.GetAccounts().Keep({.sid = sid, .id = id, .key = key, .language = "en", .teamId = teamId});
    }
    ~PlainTalker() { Leave(); }
    /// Nothing is told afterwards: whoever listens with what he owns himself leaves before it goes.
    void Leave() {
        if (socket) socket->Close();
    }

    // Where the desk is asked for a room.
    String Channel() const { return Format("channel/{0}/0", teamId); }
    String Room(ChatRoomType type, const String& topic) const { return Format("room/{0}/{1}/{2}/0/1", int32_t(type), topic, teamId); }
    /// What the desk says. `session`: who asks; his own, if nothing else is said.
    Ptr<const Json> Look(const String& way, const String& session) const {
        HttpRequest ask;
        ask.url = Format("http://127.0.0.1:{0}/desk/{1}", servers.Chat().Port(), way);
        ask.headers = {{ChatEnvelope::SessionHeader, session}};
        const auto answer = SendHttp(std::move(ask));
        while (!answer->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Json::Parse(answer->Body());
    }
    Ptr<const Json> Look(const String& way) const { return Look(way, Format("{0}/{1}", sid, id)); }

    /// Into that room; `hear` is told its events, on the network's thread.
    void Enter(const String& way, Func<void(const SocketPacket&)> hear) {
        const Ptr<const Json> desk = Look(way);
        const Json& info = (*desk)["roomInfo"];
        room = std::make_unique<Crypto>(info["digest"].Text());
        socket = ConnectSocket("http://" + std::string(info["addr"].Text()) + "/socket.io/",
                               {.opened = {}, .closed = {}, .failed = {}, .event = std::move(hear)});
        while (!socket->IsOpen()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        socket->Emit(ChatEvents::chatEnter, {{Entering(info["_id"].Text())}});
    }
    /// What he says first in a room, whatever his line is.
    std::string Entering(std::string_view roomId) const {
        JsonWriter entering, envelope;
        ChatUserData{teamId, id}.Write(entering, roomId);
        envelope.BeginObject().Name("body").Text(cipher->AESEncrypt(entering.Take()).View());
        return envelope.Name("sessionSid").Int(sid).Name("sessionId").Text(id.View()).EndObject().Take();
    }
    bool IsIn() const { return socket && socket->IsOpen(); }
    void Say(std::string_view words) { Tell(ChatEvents::chatBmsg, JsonWriter().BeginObject().Name("msg").Text(words).EndObject().Take()); }
    void Tell(const char* event, const std::string& payload) { socket->Emit(event, {{Closed(payload)}}); }
    /// As it goes over the wire.
    std::string Closed(const std::string& payload) const {
        return JsonWriter().BeginObject().Name("body").Text(cipher->AESEncrypt(payload).View()).EndObject().Take();
    }
    /// What the server has said there.
    Ptr<const Json> Read(const SocketPacket& packet) const { return ChatEnvelope::Open(*room, packet.Arg(0)); }

    String teamId;

private:
    Sandbox& servers;
    const String id;
    int32_t sid = 0;
    std::unique_ptr<Crypto> cipher, room;  // of what he says, and of what he hears
    std::shared_ptr<SocketPeer> socket;
};

}  // namespace game
