/*
 * Talks to the server inside this process through an ordinary NetworkClient and checks what comes
 * back and in which order. The fixture writes everything heard into one list: the line's own
 * events, replies as name=code and notices by name alone. Ask sends, Frames lets answers arrive,
 * and Heard returns the list as text and empties it. One test goes from login to the start of
 * play, the other from a lobby without a game to a newly made raid.
 */
#include "account/team/Session.h"
#include "arena.pb.h"
#include "arena/net/NetworkClient.h"
#include "arena/solo/Server.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using namespace Arena;
using enum ArenaPacketId;

/// What the network layer sees of a solo game: a line like any other.
struct SoloGame : GameFixture {
    // The least content the tests need: one race with fixed health, and one raid card whose type
    // and degree are those that the first test asks for.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1,"bornStrWeight":1,"fixedMaxHp":100}}})"},
                        {"ArenaBalanceData", R"({"raidCards":[{"type":1,"maxEntryNum":3,"gameDuration":300000,"startDelay":1100,
                            "degrees":[{"degree":1,"levelSet":[{"name":"den","startPoints":[{"teamFlag":1}]}]}]}]})"}};
    NetworkClient line;
    std::vector<std::string> heard;
    std::string reply;

    SoloGame() {
        const auto team = std::make_shared<TeamSchema>();
        team->_id = "me";
        team->actors.push_back(std::make_shared<ActorSchema>());
        team->actors[0]->_id = "hero";
        team->actors[0]->race = 1;
        team->repActorId = "hero";
        Session::Instance().Init(team);
    }
    ~SoloGame() override {
        // The callbacks write into this fixture, so the line is shut before its members go.
        line.Shutdown();
        Session::End();
    }
    void Open() {
        line.Open("vr", 9999, [this] { heard.push_back("open"); }, [this] { heard.push_back("closed"); },
                  [this] { heard.push_back("failed"); });
    }
    void Ask(ArenaPacketId request, std::string data = {}) {
        const std::string name = ArenaExtensions::ConvertToString(request);
        line.EmitAck(name, [this, name](const engine::SocketPacket& packet) {
            // Keeps the data of the latest reply that had some; a reply without data leaves the
            // earlier one in place. Tests must parse it before asking for something else.
            if (const std::string* data = PacketHelper::GetData(packet)) reply = *data;
            heard.push_back(name + "=" + std::to_string(int32_t(PacketHelper::GetResultCode(&packet))));
        }, {SocketArg::Bytes(std::move(data))});
    }
    std::string Heard() {
        std::string all;
        // The exchange leaves the list empty, so each call tells just what has come since the one
        // before.
        for (const std::string& one : std::exchange(heard, {})) all += one + " ";
        return all;
    }
};

}  // namespace

TEST_F(SoloGame, IsPlayedOverALineThatEndsInThisClient) {
    RaidCardSchema card;
    card.type = card.degree = 1;
    // Must precede the login: without a game the login is answered with NoGame, as the other test
    // shows.
    Virtual::Server::Instance().CreateGame(card, false, [](Virtual::Game* game) { EXPECT_TRUE(game); });
    Open();
    EXPECT_EQ(Heard(), "open ");
    for (const ArenaPacketId notice : {NET_ARENA_PLAYER_CONNECT, NET_ARENA_SELECT_HERO, NET_ARENA_PLAYER_READY, NET_ARENA_GAME_READY,
                                       NET_ARENA_GAME_START, NET_ARENA_GAME_PLAY}) {
        const std::string name = ArenaExtensions::ConvertToString(notice);
        // A notice that arrives without data is logged as "nothing", so the comparisons below also
        // prove that each one carried some.
        line.On(name,
                [this, name](const engine::SocketPacket& packet) { heard.push_back(PacketHelper::GetData(packet) ? name : "nothing"); });
    }

    Ask(NET_ARENA_LOGIN_BY_TOKEN_REQUEST);
    // Even in the same process nothing is answered within the request itself; replies wait for the
    // next frame.
    EXPECT_EQ(Heard(), "");
    Frames(1);
    EXPECT_EQ(Heard(), "200=0 240 ");
    // The id is looked for among the session's heroes, and the team has just "hero".
    EXPECT_FALSE(Virtual::Server::Instance().SetActorInfo("nobody", 1));
    EXPECT_TRUE(Virtual::Server::Instance().SetActorInfo("hero", 1));
    Ask(NET_ARENA_SELECT_HERO_REQUEST);
    Ask(NET_ARENA_READY_REQUEST);
    Ask(NET_ARENA_ENTER_REQUEST);
    Frames(1);
    // One frame answers all three requests in the order they were made. Entries with "=" are
    // replies, the others notices: 221 comes before its request's reply 220=0, while 223 and 210
    // follow 222=0.
    EXPECT_EQ(Heard(), "221 220=0 222=0 223 210 224=0 211 ");
    Frames(2);
    EXPECT_EQ(Heard(), "212 ");

    Ask(NET_ARENA_GET_WORLD_INFO_REQUEST);
    // The request is still unanswered here. After the shutdown neither its reply nor a "closed"
    // may reach the list, however many frames follow.
    line.Shutdown();
    Frames(2);
    EXPECT_EQ(Heard(), "");
}

/// Where no other server opens a yard.
TEST_F(SoloGame, CanBeginInAYardOfThisClient) {
    Open();
    Ask(NET_ARENA_LOGIN_BY_TOKEN_REQUEST);
    Ask(NET_LOBBY_LOGIN_REQUEST);
    Ask(NET_LOBBY_ENTER_PLAZA_REQUEST);
    Frames(1);
    // The login finds no game, yet the line stays usable and the lobby requests after it succeed.
    // The yard's reply comes last, so reply holds its data.
    EXPECT_EQ(Heard(), "open 200=" + std::to_string(int32_t(ResultCode::NoGame)) + " 100=0 112=0 ");
    ::Arena::Protocol::EnterPlazaAckMsg yard;
    ASSERT_TRUE(yard.ParseFromString(reply));
    EXPECT_EQ(yard.plazaid(), 9999);
    ASSERT_EQ(yard.actors_size(), 1);
    EXPECT_EQ(yard.actors(0).schema().race(), 1);

    line.On(ArenaExtensions::ConvertToString(NET_ACTOR_STOP_NOTIFY), [this](const auto&) { heard.push_back("stands"); });
    ::Arena::Protocol::StopMsg stop;
    // The id comes from the yard's own answer, so the stop concerns the hero who stands there.
    stop.set_id(yard.actors(0).id());
    Ask(NET_ACTOR_STOP_REQUEST, stop.SerializeAsString());
    ::Arena::Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    Ask(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid.SerializeAsString());
    Frames(1);
    // The notice of the stop is heard before the reply to it, and the sender gets it too.
    EXPECT_EQ(Heard(), "stands " + ArenaExtensions::ConvertToString(NET_ACTOR_STOP_REQUEST) + "=0 111=0 ");
    ::Arena::Protocol::CreateCustomGameAckMsg made;
    ASSERT_TRUE(made.ParseFromString(reply));
    // The token must lead to the game just made: its id is that of the server's current game, and
    // its address is the one Open was given.
    EXPECT_EQ(made.token().gameid(), Virtual::Server::Instance().CurrentGame()->Info().id);
    EXPECT_EQ(made.token().ip(), "vr");
}

}  // namespace game
