/*
 * Checks over a real socket that the live server hears a connection only once it has logged in
 * with a team's current key. One file-scope handler logs in and the other writes to the team; the
 * client sends serialized messages and blocks on each ResultCode. The write is tried before the
 * login and again after it.
 */
#include "sandbox/live/LiveServer.h"

#include <future>

#include "arena/net/Messages.h"
#include "arena/net/NetworkClient.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using Arena::ResultCode;
using engine::SocketArg;
using engine::SocketPacket;

// Packets that only servers exchange among themselves stand in for a feature's own.
const LiveAnswers<Arena::Protocol::LobbyLoginMsg> enter(ArenaPacketId::SERVER_PING, [](const LiveCaller& caller, const auto& sent) {
    caller.Answer(caller.server.LogIn(caller, String(sent.teamid()), sent.authkey()) ? ResultCode::Ok : ResultCode::Auth);
}, true);
// This handler can only answer Ok, so the Auth and Decode results expected for its packet have to
// come from the server before it runs.
const LiveAnswers<Arena::Protocol::ChangeMasterMsg> rename(ArenaPacketId::SERVER_HEARTBEAT, [](const LiveCaller& caller, const auto& sent) {
    caller.server.With(caller.TeamId(), [&](TeamSchema& team) { team.desc = String(sent.teamid()); });
    caller.Answer(ResultCode::Ok);
});

class LiveServerTest : public ServerFixture {
protected:
    LiveServerTest() {
        std::promise<void> opened;
        client.Open("127.0.0.1", sandbox->Live().Port(), [&] { opened.set_value(); }, {}, {});
        opened.get_future().wait();
    }
    ~LiveServerTest() override { client.Shutdown(); }
    // Turns the acknowledgement into a return value. The lambda writes to a local promise, so the
    // blocking get must finish before this returns.
    ResultCode Say(ArenaPacketId packet, const std::string& data) {
        std::promise<ResultCode> answer;
        client.EmitAck(ArenaExtensions::ConvertToString(packet),
                       [&](const SocketPacket& heard) { answer.set_value(PacketHelper::GetResultCode(&heard)); }, {SocketArg::Bytes(data)});
        return answer.get_future().get();
    }
    ResultCode LogIn(const String& team, const String& key) {
        Arena::Protocol::LobbyLoginMsg login;
        login.set_teamid(std::string(team.View()));
        login.set_authkey(std::string(key.View()));
        return Say(ArenaPacketId::SERVER_PING, login.SerializeAsString());
    }
    NetworkClient client;
};

TEST_F(LiveServerTest, HearsOnlyWhomItsKeyLetsIn) {
    Arena::Protocol::ChangeMasterMsg word;
    word.set_teamid("We carve.");
    const std::string data = word.SerializeAsString();
    EXPECT_EQ(Say(ArenaPacketId::SERVER_HEARTBEAT, data), ResultCode::Auth);
    // The second NewKey replaces the first, so old must fail although it was made for this very
    // team.
    const String old = sandbox->Live().NewKey(teamId), key = sandbox->Live().NewKey(teamId);
    EXPECT_EQ(LogIn(teamId, old), ResultCode::Auth) << "a key counts until the next";
    EXPECT_EQ(LogIn("somebody", key), ResultCode::Auth);
    EXPECT_EQ(LogIn("somebody", ""), ResultCode::Auth);
    EXPECT_EQ(LogIn(teamId, key), ResultCode::Ok);
    // A lone 0xff is the start of a protobuf tag that never ends, so the message cannot be parsed.
    EXPECT_EQ(Say(ArenaPacketId::SERVER_HEARTBEAT, "\xff"), ResultCode::Decode);
    EXPECT_EQ(Say(ArenaPacketId::SERVER_HEARTBEAT, data), ResultCode::Ok);
    EXPECT_EQ(Account()->team->desc, "We carve.");
    EXPECT_EQ(Say(ArenaPacketId::SERVER_HEAP_DUMP, ""), ResultCode::Error) << "nobody answers that";
}

}  // namespace
}  // namespace game
