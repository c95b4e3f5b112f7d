/*
 * Drives a guild service against an in-process socket server and checks what the game sees of its
 * line: answers and notices in order, the server's time, the input blocker, and what happens when
 * the line breaks, the device sleeps or the service is replaced. The fixture creates the service,
 * and each test opens its line through Connect() before asking anything. The server's callbacks
 * share the silence flag and the current peer with the test, while results reach the game in the
 * frames that Wait() plays.
 */
#include "arena/net/NetworkService.h"

#include <chrono>
#include <cmath>
#include <thread>

#include "arena/battle/ActorNotices.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "core/MainThreadWorker.h"
#include "core/TimeUtil.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

using Arena::ResultCode;
using engine::SocketArg;
using engine::SocketPacket;

// At a house's server nobody asks or tells these in the game itself.
struct AskForHero : ArenaNet::Command<ArenaPacketId::SERVER_HEAP_DUMP> {
    void Request(Func<void(ResultCode)> callback) { EmitAck(nullptr, std::move(callback)); }
};
// Keeps what it hears itself, besides telling registered listeners, so a test can see that a
// broken message has reached neither.
struct OnMaster : ArenaNet::ResponseEx<ArenaPacketId::SERVER_EVENT_UPDATE, Arena::Protocol::ChangeMasterMsg> {
    void Process(const Arena::Protocol::ChangeMasterMsg& told) override { heard.push_back(told.teamid()); }
    std::vector<std::string> heard;
};
// These two objects make the command and the notice known for a guild's line, so GetCommand and
// GetResponse find them. Standing at namespace scope, they do it before a test runs.
const ArenaNet::Known<AskForHero> askForHero(ArenaNet::AtGuild);
const ArenaNet::Known<OnMaster> onMaster(ArenaNet::AtGuild);

std::string Master(const char* team) {
    Arena::Protocol::ChangeMasterMsg message;
    message.set_teamid(team);
    return message.SerializeAsString();
}

std::string Health(float hp) {
    Arena::Protocol::IncHpNotifyMsg message;
    message.set_hp(hp);
    return message.SerializeAsString();
}

class NetworkServiceTest : public GameFixture {
protected:
    NetworkServiceTest() {
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        NetworkServiceManager::Create<NS_Guild>();
    }
    ~NetworkServiceTest() override { NetworkServiceManager::ShutdownAll(); }
    // Looked up on each call, because a test may create the service anew and a kept reference
    // would then be stale.
    static NS_Guild& Service() { return *NetworkServiceManager::Find<NS_Guild>(); }

    template <class Condition>
    bool Wait(Condition condition) {
        for (int i = 0; i < 5000 && !condition(); ++i) {
            Frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Asked once more after the loop, so a condition that comes true in the last round still
        // counts. It has to bear being asked repeatedly.
        return condition();
    }
    void Connect() {
        bool stands = false;
        // Named through the base class, because NS_Guild has a Connect of its own that takes other
        // arguments.
        Service().NetworkService::Connect("127.0.0.1", server.Port(), [&](bool opened) { stands = opened; });
        // The blocker is up before a single frame has been played, and has to be gone once the
        // line stands.
        EXPECT_TRUE(UIBlockerManager::IsBlocked());
        ASSERT_TRUE(Wait([&] { return stands; }));
        ASSERT_FALSE(UIBlockerManager::IsBlocked());
    }

    std::atomic<bool> isSilent{false};
    // Guards the peer, which the server's callback writes and the test reads.
    std::mutex lock;
    std::shared_ptr<engine::SocketPeer> client;
    engine::SocketServer server{0, {.opened = [this](const auto& peer) {
        const std::lock_guard guard(lock);
        client = peer;
    }, .closed = {}, .event = [this](const auto& peer, const SocketPacket& packet) {
        // The policy and the time are answered even when the server is silent, so only the test's
        // own command is left hanging.
        if (packet.name == "policy") peer->Acknowledge(packet.id, {SocketArg::Text(R"({"localLag":100})")});
        if (packet.name == "10000") peer->Acknowledge(packet.id, {SocketArg::Int(400'000)});
        if (packet.name != "13" || isSilent) return;
        peer->Emit("12", {SocketArg::Bytes(Master("anna"))});
        // Five notices go out ahead of the answer, and two may come through: the one that names
        // anna and the health of 5. Bytes that don't parse, NAN and INFINITY must be dropped on
        // the way.
        peer->Emit("12", {SocketArg::Bytes("\xff\xff rubbish")});
        const std::string healed = ArenaExtensions::ConvertToString(ArenaNet::OnActorIncHp::PacketId);
        for (const float hp : {NAN, INFINITY, 5.0f}) peer->Emit(healed, {SocketArg::Bytes(Health(hp))});
        peer->Acknowledge(packet.id, {SocketArg::Int(0)});
    }}};
};

TEST_F(NetworkServiceTest, AsksIsToldAndKeepsTheServersTime) {
    Connect();
    std::vector<std::string> order;
    Service().GetResponse<OnMaster>().Register([&](const auto& told) { order.push_back("told " + told.teamid()); });
    Service().GetResponse<ArenaNet::OnActorIncHp>().Register([&](const auto& told) { order.push_back(std::to_string(int(told.hp()))); });
    Service().GetCommand<AskForHero>().Register([&] { order.push_back("done"); });
    Service().GetCommand<AskForHero>().Request([&](ResultCode result) { order.push_back("answer " + std::to_string(int(result))); });
    EXPECT_TRUE(UIBlockerManager::IsBlocked());
    ASSERT_TRUE(Wait([&] { return order.size() == 4; }));
    // Notices sent before the acknowledgement are heard before it, and the command's own listeners
    // come after the callback of the request.
    EXPECT_EQ(order, (std::vector<std::string>{"told anna", "5", "answer 0", "done"}));
    EXPECT_EQ(Service().GetResponse<OnMaster>().heard, (std::vector<std::string>{"anna"}));
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    EXPECT_TRUE(Wait([&] { return Service().Policy().localLag == 100; }));
    // The server's answer was 400,000, and the client's clock has run on since then; the tolerance
    // leaves room for that.
    EXPECT_TRUE(Wait([&] { return std::abs(Service().ToServerTick(TimeUtil::GetCurrentClientTick()) - 400'000) < 5000; }));

    // 51 / 2 is 25 in whole numbers. The server's 400,000 is taken to belong 25 before the
    // client's 1,000,000, so it turns back into 999,975.
    Service().SyncTick(1'000'000, 400'000, 51 / 2);
    EXPECT_EQ(Service().ToClientTick(400'000), 999'975);
}

TEST_F(NetworkServiceTest, ALostLineAnswersEverybodyOnceAndGivesTheHandsBack) {
    Connect();
    isSilent = true;
    std::vector<ResultCode> answers;
    int lost = 0;
    Service().DisconnectedEvent.Add([&](NetworkService&) { ++lost; });
    // Two questions are open at once, so both need an answer, and the blocker must not stay up for
    // one of them.
    for (int i = 0; i < 2; ++i) Service().GetCommand<AskForHero>().Request([&](ResultCode result) { answers.push_back(result); });
    Frames(3);
    EXPECT_TRUE(UIBlockerManager::IsBlocked());
    {
        const std::lock_guard guard(lock);
        client->Close();
    }
    ASSERT_TRUE(Wait([&] { return lost == 1; }));
    EXPECT_EQ(answers, (std::vector{ResultCode::CantConnect, ResultCode::CantConnect}));
    EXPECT_FALSE(UIBlockerManager::IsBlocked());

    // A question on a dead line is answered as well, but in a later frame, so the caller can
    // finish its own work first.
    Service().GetCommand<AskForHero>().Request([&](ResultCode result) { answers.push_back(result); });
    EXPECT_EQ(answers.size(), 2u) << "never within the question";
    Frames(2);
    EXPECT_EQ(answers.size(), 3u);
}

TEST_F(NetworkServiceTest, ALineFromBeforeTheDeviceSleptIsLostAtOnce) {
    // The device's clock with an offset: raising the offset makes time leap while the process runs
    // on, as it seems after a sleep.
    struct SleepingClock final : Clock {
        int64_t MonotonicMs() const override { return Clock::Device().MonotonicMs() + slept; }
        int64_t UtcMs() const override { return Clock::Device().UtcMs() + slept; }
        int64_t LocalOffsetMs(int64_t utcMs) const override { return Clock::Device().LocalOffsetMs(utcMs); }
        int64_t slept = 0;
    } clock;
    // Set before connecting, so the times that the line notes come from this clock as well.
    TimeUtil::Reset(clock);
    Connect();
    int lost = 0;
    Service().DisconnectedEvent.Add([&](NetworkService&) { ++lost; });
    // Frames without a leap come first, to show that the replaced clock alone doesn't break the
    // line.
    Frames(3);
    EXPECT_TRUE(Service().IsConnected());
    clock.slept += 8 * 3'600'000;
    EXPECT_TRUE(Wait([&] { return lost == 1; }));
    // The clock is a local, so the default has to be back before it goes out of scope.
    TimeUtil::Reset();
}

TEST_F(NetworkServiceTest, NothingComesOfALineThatWasShutDown) {
    const LogCapture log;
    Connect();
    int heard = 0;
    Service().GetResponse<OnMaster>().Register([&](const auto&) { ++heard; });
    Service().GetCommand<AskForHero>().Request([&](ResultCode) { ++heard; });
    while (!log.Has("rubbish")) std::this_thread::yield();  // what came before it is here, but no frame has seen it
    // Replaces the service while its notices are still queued. The frames that follow would
    // deliver them if they weren't dropped with the old line.
    NetworkServiceManager::Create<NS_Guild>();
    Frames(5);
    EXPECT_EQ(heard, 0);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
}

}  // namespace
}  // namespace game
