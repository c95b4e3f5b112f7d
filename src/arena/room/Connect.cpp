#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "arena/room/RoomCommands.h"
#include "data/ArenaGameRecords.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ArenaRequests.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

// Nobody knows a live server's address beforehand: the game server tells it, with a key that counts until the next one.

namespace game {
namespace {

using Arena::ResultCode;

/// Anew for each game. When the game server refuses, it says so itself, and `then` never runs.
void WithNewKey(Func<void()> then) {
    AskServer<GameRequest::GetArenaAuthKey>({}, [then](const auto& answer) {
        Session::Instance().ArenaAuthKey = answer.authKey;
        then();
    });
}

/// Whoever is in a room has left the yard; whoever isn't let in has no line to one.
void Arrive(NS_Arena& service, ResultCode result, const NS_Arena::Callback& callback) {
    if (result != ResultCode::Ok) {
        NetworkServiceManager::Shutdown(service);
        return callback(nullptr, result);
    }
    NetworkServiceManager::Shutdown<NS_Lobby>();
    NetworkServiceManager::Shutdown<NS_Guild>();
    callback(&service, result);
}

String WhyNotLetIn(ResultCode result) {
    switch (result) {
        case ResultCode::NoGame:
            return Localizer::LT("code.networkservicemanager.1");
        case ResultCode::AlreadyStart:
            return Localizer::LT("code.networkservicemanager.2");
        case ResultCode::MaxEntryExceed:
            return Localizer::LT("code.networkservicemanager.3");
        case ResultCode::SameTeamNameInGame:
            return Localizer::LT("code.networkservicemanager.4");
        case ResultCode::Kicked:
            return Localizer::LT("code.networkservicemanager.5");
        case ResultCode::LessThanRequiredBattlePower:
            return Localizer::LT("ui.room.tooweak");
        default:
            return Localizer::LTFormat("code.networkservicemanager.7", ArenaDescTool::BuildErrorMsg(result));
    }
}

/// Both yards are left at once when their line is gone.
void ReturnToCampWhenLost(NetworkService& service) {
    service.DisconnectedEvent.Add([](NetworkService&) {
        if (NetworkService::yardLost) NetworkService::yardLost();
        UIMessagePopup::Show(Localizer::LT("commonstring.msg.returnCamp"), [](auto) {
            ViewLoader::Instance().ProcessQueue(
                {ViewStackUpdaterCreator::BackTo(ViewType::LoginView), ViewStackUpdaterCreator::Push(ViewType::CampView)}, Unasked());
        });
    });
}

/// The two ways into a yard, which differ in what is asked and in what a missing server is called.
template <class Yard, class Request, class Other>
void ConnectToYard(typename Request::RequestData request, ResultCode missing, typename Yard::Callback callback,
                   Func<void(Yard&, const String& ip, int32_t port, Func<void(ResultCode)> then)> logIn) {
    if (Yard* there = NetworkServiceManager::Find<Yard>(); there && there->IsConnected()) return callback(there, ResultCode::Ok);
    AskServer<Request>(std::move(request), [=](const auto& answer) {
        Session::Instance().ArenaAuthKey = answer.authKey;
        if (answer.ip.empty()) return callback(nullptr, missing);
        Yard& yard = NetworkServiceManager::Create<Yard>();
        logIn(yard, answer.ip, answer.port, [&yard, callback](ResultCode result) {
            if (result != ResultCode::Ok) {
                NetworkServiceManager::Shutdown(yard);
                return callback(nullptr, result);
            }
            ReturnToCampWhenLost(yard);
            NetworkServiceManager::Shutdown<Other>();
            callback(&yard, result);
        });
    }, [callback] {
        callback(nullptr, GameClient::Instance().LastErrMsg() == "ContentsLocked" ? ResultCode::ContentsLocked : ResultCode::Error);
        return true;
    });
}

}  // namespace

void NS_Arena::ConnectByGameId(const String& ip, int32_t port, const String& gameId, bool silent, bool auth, bool isHelper,
                               Callback callback) {
    const auto connect = [=] {
        NS_Arena& service = NetworkServiceManager::Create<NS_Arena>();
        service.Silent = silent;
        service.GetCommand<ArenaNet::LoginByGameId>().Request(ip, port, gameId, isHelper, [&service, silent, callback](ResultCode result) {
            if (result == ResultCode::Ok) service.Silent = false;
            Arrive(service, result, callback);
            if (result != ResultCode::Ok && !silent) UIMessagePopup::Show(WhyNotLetIn(result), {});
        });
    };
    auth ? WithNewKey(connect) : connect();
}

/// A line that is lost during the login answers it: whoever waits for the result speaks.
static void LogInByToken(NS_Arena& service, const String& ip, int32_t port, Func<void(ResultCode)> then) {
    service.GetCommand<ArenaNet::LoginByToken>().Request(ip, port, std::move(then));
}
void NS_Arena::ConnectByToken(const String& ip, int32_t port, Callback callback) {
    WithNewKey([=] {
        NS_Arena& service = NetworkServiceManager::Create<NS_Arena>();
        LogInByToken(service, ip, port, [&service, callback](ResultCode result) { Arrive(service, result, callback); });
    });
}
/// Whoever listened to the battle goes on listening, and its rounds are remembered.
void NS_Arena::Reconnect(const String& ip, int32_t port, Callback callback) {
    const NS_Arena* present = NetworkServiceManager::Find<NS_Arena>();
    const auto former = present ? std::const_pointer_cast<NetworkService>(present->shared_from_this()) : nullptr;
    NS_Arena& service = NetworkServiceManager::Create<NS_Arena>();
    if (former) service.TakeHandlersOf(*former);
    service.Silent = true;  // whoever looks for the line says so himself
    const Func<void(ResultCode)> arrive = [&service, former, callback](ResultCode result) {
        service.Silent = false;
        const Arena_GameInfo* before = former ? former->GameInfo() : nullptr;
        Arena_GameInfo* room = service.GameInfo();
        if (result == ResultCode::Ok && room && before && room->id == before->id) {
            room->rounds = before->rounds;
            room->roundStartTime = before->roundStartTime;
            room->roundEndTime = before->roundEndTime;
        }
        // A line that can't be had is asked for again: what the battle has told until now must outlive that.
        if (result == ResultCode::CantConnect && former) {
            service.SetGameInfo(former->GameInfoPtr());
            return callback(nullptr, result);
        }
        Arrive(service, result, callback);
    };
    LogInByToken(service, ip, port, [&service, ip, port, arrive](ResultCode result) {
        if (result != ResultCode::Auth) return arrive(result);
        // The servers have started anew, or somebody has signed in elsewhere: the old key opens nothing any more.
        WithNewKey([&service, ip, port, arrive] {
            if (NetworkServiceManager::Find<NS_Arena>() == &service) LogInByToken(service, ip, port, arrive);
        });
    });
}

void NS_Lobby::Connect(Callback callback) {
    const TeamSaveData* remembered = Session::Instance().TeamSaveData();
    ConnectToYard<NS_Lobby, GameRequest::GetLobbyServerInfo, NS_Guild>(
        {remembered ? remembered->LastLobbyServerName() : String(Empty)}, ResultCode::NoLobbyServer, callback,
        [](NS_Lobby& yard, const String& ip, int32_t port, Func<void(ResultCode)> then) {
        yard.GetCommand<ArenaNet::LoginToLobbyServer>().Request(ip, port, std::move(then));
    });
}
void NS_Guild::Connect(int32_t squareType, Callback callback) {
    ConnectToYard<NS_Guild, GameRequest::GetGuildServerInfo, NS_Lobby>(
        {}, ResultCode::NoGuildServer, callback, [squareType](NS_Guild& yard, const String& ip, int32_t port, Func<void(ResultCode)> then) {
        yard.GetCommand<ArenaNet::LoginToGuildServer>().Request(ip, port, squareType, std::move(then));
    });
}

}  // namespace game
