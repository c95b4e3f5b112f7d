#include <chrono>
#include <thread>

#include "account/team/Session.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "core/MainThreadWorker.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

using Arena::ResultCode;
using engine::SocketArg;
using engine::SocketPacket;

enum class Fault { HangsUpAtTheDoor, HangsUpWhenAsked, SaysNothing, TalksRubbish, SaysNo };

/// A live server that lets nobody in.
class Logins : public GameFixture {
protected:
    Logins() {
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        const auto team = std::make_shared<TeamSchema>();
        team->_id = "me";
        Session::Instance().Init(team);
    }
    ~Logins() override {
        NetworkServiceManager::ShutdownAll();
        Session::End();
        NetworkService::patience = kept;
    }
    void Answer(const std::shared_ptr<engine::SocketPeer>& peer, const SocketPacket& packet) const {
        if (packet.name == "policy" || packet.name == ArenaExtensions::ConvertToString(ArenaPacketId::NET_PING)) return;
        if (fault == Fault::HangsUpWhenAsked) peer->Close();
        if (fault == Fault::TalksRubbish) peer->Acknowledge(packet.id, {SocketArg::Text("rubbish"), SocketArg::Bytes("\xff\xff")});
        if (fault == Fault::SaysNo) peer->Acknowledge(packet.id, {SocketArg::Int(int32_t(ResultCode::Auth))});
    }

    const GameData data{{"ActorBalanceData", "{}"}, {"ArenaBalanceData", "{}"}};
    const int64_t kept = NetworkService::patience;
    std::atomic<Fault> fault;
    engine::SocketServer server{0,
                                {.opened =
                                     [this](const auto& peer) {
                                         if (fault == Fault::HangsUpAtTheDoor) peer->Close();
                                     },
                                 .closed = {},
                                 .event = [this](const auto& peer, const SocketPacket& packet) { Answer(peer, packet); }}};
};

TEST_F(Logins, HowEverAServerFailsThePlayerHearsItOnceAndHasHisHandsBack) {
    using Heard = Func<void(ResultCode)>;
    const struct {
        const char* name;
        void (*begin)(int32_t port, Heard heard);
    } logins[] = {
        {"own room",
         [](int32_t port, Heard heard) {
             NetworkServiceManager::Create<NS_Arena>().GetCommand<ArenaNet::LoginByToken>().Request("127.0.0.1", port, heard);
         }},
        {"another's room",
         [](int32_t port, Heard heard) {
             NetworkServiceManager::Create<NS_Arena>().GetCommand<ArenaNet::LoginByGameId>().Request("127.0.0.1", port, "game", false,
                                                                                                     heard);
         }},
    };
    for (const auto& login : logins)
        for (const Fault now : {Fault::HangsUpAtTheDoor, Fault::HangsUpWhenAsked, Fault::SaysNothing, Fault::TalksRubbish, Fault::SaysNo}) {
            SCOPED_TRACE(std::string(login.name) + ", fault " + std::to_string(int(now)));
            fault = now;
            NetworkService::patience = now == Fault::SaysNothing ? 50 : kept;
            std::vector<ResultCode> heard;
            login.begin(server.Port(), [&heard](ResultCode result) { heard.push_back(result); });
            for (int i = 0; i < 5000 && heard.empty(); ++i) {
                Frames(1);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
            Frames(3);
            ASSERT_EQ(heard.size(), 1u);
            EXPECT_NE(heard[0], ResultCode::Ok);
            EXPECT_FALSE(UIBlockerManager::IsBlocked());
            NetworkServiceManager::ShutdownAll();
        }
}

}  // namespace
}  // namespace game
