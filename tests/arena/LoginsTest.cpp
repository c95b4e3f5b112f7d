/*
 * Puts logins and yard visits through a live server that fails in a chosen way, and checks that
 * the asker hears one result, that the player sees the expected number of popups and that the
 * input blocker is lifted. Web requests get a scripted answer that names the port of an in-process
 * socket server, and that server's callbacks read the shared fault to decide whether to
 * acknowledge, hang up or keep quiet. A test sets the fault before the step that should fail, then
 * plays frames until a callback or a state shows the outcome. Work queued for the main thread is
 * run ahead of each of those frames.
 */
#include <chrono>
#include <thread>

#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "core/MainThreadWorker.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"
#include "tests/server/GameClientFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

using Arena::ResultCode;
using engine::SocketArg;
using engine::SocketPacket;

enum class Fault { None, HangsUpAtTheDoor, HangsUpWhenAsked, SaysNothing, TalksRubbish, SaysNo };

/// A game server that knows the way, and a live server that lets nobody in.
class Logins : public GameClientTest {
protected:
    Logins() {
        // Without this, results queued for the main thread would wait, and playing frames would
        // not move the client on.
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        const auto team = std::make_shared<TeamSchema>();
        const auto hero = std::make_shared<ActorSchema>();
        team->_id = "me";
        team->actors = {hero};
        // The chained assignment gives both the same id, so the team's representative is found
        // among its actors.
        team->repActorId = hero->_id = "hero";
        Session::Instance().Init(team);
        // The yards are given no address when they connect; this answer leads them to the same
        // server as the room logins, which get the port directly.
        ConnectWith([this](const Sent&, ScriptedTransfer& transfer) {
            transfer.body = Answer(R"({"authKey":"key","ip":"127.0.0.1","port":)" + std::to_string(server.Port()) + "}");
        });
    }
    // The body runs before the members are destroyed, so the server still stands while the lines
    // are shut down. Patience is static and outlives the test, so it gets its former value back.
    ~Logins() override {
        NetworkServiceManager::ShutdownAll();
        Session::End();
        NetworkService::patience = kept;
    }
    // Policy and ping packets are passed over whatever the fault, so the fault strikes the login
    // or command that a test is about.
    void Reply(const std::shared_ptr<engine::SocketPeer>& peer, const SocketPacket& packet) {
        if (packet.name == "policy" || packet.name == ArenaExtensions::ConvertToString(ArenaPacketId::NET_PING)) return;
        if (fault == Fault::None) peer->Acknowledge(packet.id, {SocketArg::Int(int32_t(ResultCode::Ok)), SocketArg::Bytes("")});
        if (fault == Fault::HangsUpWhenAsked) peer->Close();
        // Text stands where the result code belongs, which PacketHelper reads as
        // ResultCode::Error, and the two bytes can't be parsed as a message.
        if (fault == Fault::TalksRubbish) peer->Acknowledge(packet.id, {SocketArg::Text("rubbish"), SocketArg::Bytes("\xff\xff")});
        if (fault == Fault::SaysNo) peer->Acknowledge(packet.id, {SocketArg::Int(int32_t(ResultCode::Auth))});
    }
    template <class Until>
    void WaitFor(Until until) {
        // Gives up quietly after 5000 rounds, so the caller has to check the condition itself.
        for (int i = 0; i < 5000 && !until(); ++i) {
            Frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Three more frames let a second answer or a late popup come out before the test counts
        // them.
        Frames(3);
    }
    /// What the player has been told since the last time.
    static int Messages() {
        int count = 0;
        // Goes over a copy, since closing a popup can change the list it stands in.
        for (const auto& popup : List<Ref<UIPopupBase>>(UIPopupBase::Popups())) {
            if (!popup) continue;
            ++count;
            popup->CloseWithResult(UIPopupResult::Yes);
        }
        return count;
    }

    const GameData data{{"ActorBalanceData", "{}"}, {"ArenaBalanceData", "{}"}};
    const int64_t kept = NetworkService::patience;
    std::atomic<Fault> fault;
    // Declared last, so it is destroyed before the fault that its callbacks read.
    engine::SocketServer server{0, {.opened = [this](const auto& peer) {
        if (fault == Fault::HangsUpAtTheDoor) peer->Close();
    }, .closed = {}, .event = [this](const auto& peer, const SocketPacket& packet) { Reply(peer, packet); }}};
};

// Four logins meet five faults each, twenty cases in all, and in each the result has to be
// something other than Ok.
TEST_F(Logins, HoweverAServerFailsWhoHasAskedHearsItOnceAndThePlayerHasHisHandsBack) {
    using Heard = Func<void(ResultCode)>;
    const struct {
        const char* name;
        int messages;  // most leave it to the screen that has asked, which knows the way back
        void (*begin)(int32_t port, Heard heard);
    } logins[] = {
        {"own room", 0,
         [](int32_t port, Heard heard) {
        NS_Arena::ConnectByToken("127.0.0.1", port, [heard](NS_Arena*, ResultCode result) { heard(result); });
    }},
        {"another's room", 1,
         [](int32_t port, Heard heard) {
        NS_Arena::ConnectByGameId("127.0.0.1", port, "game", false, true, false, [heard](NS_Arena*, ResultCode result) { heard(result); });
    }},
        {"common yard", 0, [](int32_t, Heard heard) { NS_Lobby::Connect([heard](NS_Lobby*, ResultCode result) { heard(result); }); }},
        {"house's yard", 0, [](int32_t, Heard heard) { NS_Guild::Connect(0, [heard](NS_Guild*, ResultCode result) { heard(result); }); }},
    };
    for (const auto& login : logins)
        for (const Fault now : {Fault::HangsUpAtTheDoor, Fault::HangsUpWhenAsked, Fault::SaysNothing, Fault::TalksRubbish, Fault::SaysNo}) {
            SCOPED_TRACE(std::string(login.name) + ", fault " + std::to_string(int(now)));
            fault = now;
            // Silence ends only when patience runs out, so it is cut short for this fault alone.
            // The other faults keep the usual value and have to be noticed by themselves.
            NetworkService::patience = now == Fault::SaysNothing ? 50 : kept;
            // A list rather than a flag, so that a second answer shows up as a size of 2.
            std::vector<ResultCode> heard;
            login.begin(server.Port(), [&heard](ResultCode result) { heard.push_back(result); });
            WaitFor([&heard] { return !heard.empty(); });
            ASSERT_EQ(heard.size(), 1u);
            EXPECT_NE(heard[0], ResultCode::Ok);
            // Counting also closes the popups, so the next case starts with none.
            EXPECT_EQ(Messages(), login.messages);
            EXPECT_FALSE(UIBlockerManager::IsBlocked());
            EXPECT_FALSE(NetworkServiceManager::HasConnection());
        }
}

// Here the login succeeds and the request to enter fails. HangsUpAtTheDoor is left out, because
// with it there would be no line to ask on.
TEST_F(Logins, WhoIsntShownTheYardHearsItOnceAndIsLedHome) {
    const struct {
        const char* name;
        void (*connect)(Func<void(NetworkService*)> then);
        void (*enter)(NetworkService& yard);
    } yards[] = {
        {"common yard", [](auto then) { NS_Lobby::Connect([then](NS_Lobby* yard, ResultCode) { then(yard); }); },
         [](NetworkService& yard) { yard.GetCommand<ArenaNet::EnterPlaza>().Request(false); }},
        {"house's yard", [](auto then) { NS_Guild::Connect(0, [then](NS_Guild* yard, ResultCode) { then(yard); }); },
         [](NetworkService& yard) { yard.GetCommand<ArenaNet::EnterGuildSquare>().Request(false); }},
    };
    for (const auto& yard : yards)
        for (const Fault now : {Fault::HangsUpWhenAsked, Fault::SaysNothing, Fault::TalksRubbish, Fault::SaysNo}) {
            SCOPED_TRACE(std::string(yard.name) + ", fault " + std::to_string(int(now)));
            fault = Fault::None;
            NetworkService* line = nullptr;
            yard.connect([&line](NetworkService* there) { line = there; });
            WaitFor([&line] { return line != nullptr; });
            ASSERT_TRUE(line);
            fault = now;
            NetworkService::patience = now == Fault::SaysNothing ? 50 : kept;
            yard.enter(*line);
            // Both conditions are needed: the line may be gone while the blocker is still up.
            WaitFor([line] { return !line->IsConnected() && !UIBlockerManager::IsBlocked(); });
            EXPECT_EQ(Messages(), 1);
            EXPECT_FALSE(UIBlockerManager::IsBlocked());
            NetworkServiceManager::ShutdownAll();
        }
}

TEST_F(Logins, AYardIsToldOfANewOutfitBeforeTheNextVisit) {
    fault = Fault::None;
    NS_Lobby* yard = nullptr;
    NS_Lobby::Connect([&yard](NS_Lobby* there, ResultCode) { yard = there; });
    WaitFor([&yard] { return yard != nullptr; });
    ASSERT_TRUE(yard);
    // From here the server leaves the visit unanswered, so nothing that would follow an answer can
    // add to the requests counted below.
    fault = Fault::SaysNothing;
    // Counted after the login, which may have sent requests of its own.
    const size_t asked = sent.size();
    yard->GetCommand<ArenaNet::EnterPlaza>().Execute();
    Frames(3);
    EXPECT_EQ(sent.size(), asked);
    // Only the costume differs between the two visits, so the one additional request must come
    // from it.
    Team().actors.front()->costume = 1;
    yard->GetCommand<ArenaNet::EnterPlaza>().Execute();
    Frames(3);
    EXPECT_EQ(sent.size(), asked + 1);
}

}  // namespace
}  // namespace game
