/*
 * Speaks with the servers of the two yards, the lobby's plazas and the guild's square. A login
 * first tells the game server which hero comes, then opens the line, and only then sends the login
 * itself with the key kept in the session. Entering compares the hero's present look with the one
 * last told and tells it again if it has changed. Replies are read here and handed on through the
 * hooks in Yards, each of which is checked before use because it may be unset.
 */
#include "arena/room/LobbyCommands.h"

#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "server/AskServer.h"
#include "server/requests/ArenaRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game::ArenaNet {

using Arena::ResultCode;
namespace Protocol = Arena::Protocol;

const Known<LoginToLobbyServer> loginToLobbyServer(AtLobby);
const Known<LoginToGuildServer> loginToGuildServer(AtGuild);
const Known<EnterPlaza> enterPlaza(AtLobby);
const Known<MovePlaza> movePlaza(AtLobby);
const Known<LeavePlaza> leavePlaza(AtLobby);
const Known<EnterGuildSquare> enterGuildSquare(AtGuild);
const Known<LeaveGuildSquare> leaveGuildSquare(AtGuild);
const Known<GetGameList> getGameList(AtLobby);
const Known<OnEventUpdateNotify> onEventUpdateNotify(AtLobby);

namespace {

constexpr int32_t YardOutfit = 2;  // of a hero's sets of equipment

/// Who stands for the player in yards, and how he looks.
struct Look {
    // What others can see of the player. Two looks are equal only if all four fields are, so
    // another weapon or pet alone is enough to have the look told again.
    String hero;
    int32_t costume = 0, weapon = 0;
    String pet;
    bool operator==(const Look&) const = default;

    static Look Own() {
        const Ptr<ActorSchema> hero = Team().FindActor(Team().repActorId);
        const auto held = [&hero](int32_t outfit) {
            return hero ? hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::NormalWeapon), outfit) : nullptr;
        };
        // The yard outfit's weapon comes first, then the default outfit's; with neither, or
        // without a hero, the weapon's type stays 0.
        const Ptr<ItemSchema> own = held(YardOutfit), weapon = own ? own : held(int32_t(EquipPresetIdx::Default));
        return {Team().repActorId, hero ? hero->costume : 0, weapon ? weapon->type : 0, Team().repPetId};
    }
};
// The look that the game server last accepted, shared by both yards; Arrive measures the present
// one against it.
PerWorld<Look> told;

/// Whom others will see there. When the game server refuses, it says so itself, and `then` never runs.
void TellWhoComes(Func<void()> then) {
    // The look is taken when the question is sent, not when the answer comes. If the player
    // changes his weapon in between, the old one is noted as told, and the next Arrive sees the
    // difference.
    AskServer<GameRequest::SetActorInfo>({Team().repActorId, YardOutfit}, [then, own = Look::Own()](const auto&) {
        *told = own;
        then();
    });
}

/// The way into both: the hero, the line, the login. Whoever wants to go there says why he isn't let in, and knows the way back.
void LogIn(NetworkService& service, const String& ip, int32_t port, Func<void(ResultCode)> callback,
           Func<void(Func<void(ResultCode)> answered)> ask) {
    // Without a representative hero nobody could be shown, so this is answered before either
    // server is asked.
    if (!Team().FindActor(Team().repActorId)) return callback(ResultCode::ClientError);
    // Holds the service only weakly while the game server thinks: if it has been shut down by
    // then, no line is opened and the callback doesn't run.
    TellWhoComes([kept = service.weak_from_this(), ip, port, callback, ask] {
        const auto line = kept.lock();
        if (line)
            line->Connect(ip, port, [callback, ask](bool isConnected) { isConnected ? ask(callback) : callback(ResultCode::CantConnect); });
    });
}

// An unchanged look enters at once with false. A changed one goes to the game server first, and
// only after its answer does the yard's server get true, which asks it to update the hero.
template <class Enter>
void Arrive(Enter& enter) {
    if (*told == Look::Own()) return enter.Request(false);
    TellWhoComes([&enter] { enter.Request(true); });
}

/// Nobody can stand in a yard that he hasn't been shown: it is as if its line were lost, and the player is led home.
template <class Yard>
bool Reads(NetworkService& service, ResultCode result, const std::string& reply, Yard& yard) {
    // The reply is read only after Ok; a refusal and an unreadable reply end the same way.
    if (result == ResultCode::Ok && Read(reply, yard)) return true;
    // A line that is already gone isn't closed a second time.
    if (service.IsConnected()) service.Disconnect();
    return false;
}

void Show(NetworkService& service, const Protocol::EnterPlazaAckMsg& yard) {
    if (Yards::showPeople) Yards::showPeople(service, yard.actors());
    service.ChannelId = yard.plazaid();
    service.ServerName = yard.servername();
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) {
        save->SetLastLobbyServerName(service.ServerName);
        save->SetLastPlazaId(service.ChannelId);
    }
    // Comes last, so that whoever listens finds the channel, the server's name and the people
    // already in place.
    service.OnPlazaEntered(service);
}

}  // namespace

void LoginToLobbyServer::Request(const String& ip, int32_t port, Func<void(ResultCode)> callback) {
    LogIn(Service(), ip, port, std::move(callback), [this](Func<void(ResultCode)> answered) {
        const TeamSaveData* save = Session::Instance().TeamSaveData();
        Protocol::LobbyLoginMsg message;
        // The message is filled only once the line stands, so the key has to be in the session by
        // then.
        message.set_teamid(std::string(Team()._id.View()));
        message.set_authkey(std::string(Session::Instance().ArenaAuthKey.View()));
        message.set_ver(BalanceManager::Version());
        // Without a save no plaza is asked for by number, and 0 is sent.
        message.set_plazaid(save ? save->LastPlazaId() : 0);
        EmitAck(&message, Answer([answered](ResultCode result, const std::string& reply) {
            Protocol::LobbyLoginAckMsg answer;
            // An Ok whose reply can't be read counts as a failed login, so the caller never takes
            // it for a success.
            if (result == ResultCode::Ok && !Read(reply, answer)) result = ResultCode::Error;
            // The events are handed over before the caller hears of his success, so they are known
            // when he goes on to enter.
            if (result == ResultCode::Ok && Yards::setEvents) {
                Protocol::EventInfoList events;
                *events.mutable_ctx() = answer.events();
                Yards::setEvents(events);
            }
            answered(result);
        }));
    });
}

void LoginToGuildServer::Request(const String& ip, int32_t port, int32_t squareType, Func<void(ResultCode)> callback) {
    LogIn(Service(), ip, port, std::move(callback), [this, squareType](Func<void(ResultCode)> answered) {
        Protocol::GuildLoginMsg message;
        message.set_teamid(std::string(Team()._id.View()));
        message.set_authkey(std::string(Session::Instance().ArenaAuthKey.View()));
        message.set_ver(BalanceManager::Version());
        message.set_guildid(std::string(Team().guildId.View()));
        message.set_squaretype(squareType);
        // No reply is read here, unlike at the lobby: the bare result goes straight to the caller.
        EmitAck(&message, answered);
    });
}

void EnterPlaza::Execute() { Arrive(*this); }
void EnterPlaza::Request(bool updateActor) {
    Protocol::EnterPlazaMsg message;
    message.set_updateactor(updateActor);
    EmitAck(&message, Answer([this](ResultCode result, const std::string& reply) {
        if (Protocol::EnterPlazaAckMsg yard; Reads(Service(), result, reply, yard)) Show(Service(), yard);
    }));
}

// Changes the plaza over the line that is already open. Unlike entering, a refusal here doesn't
// close that line: the player gets an alert, and what Show has set for the former plaza stays.
void MovePlaza::Request(int32_t channel) {
    Protocol::MovePlazaMsg message;
    message.set_plazaid(channel);
    EmitAck(&message, Answer([this](ResultCode result, const std::string& reply) {
        Protocol::EnterPlazaAckMsg yard;
        // A lost line gets no alert from here.
        if (result == ResultCode::CantConnect) return;
        if (result == ResultCode::Ok && Read(reply, yard)) return Show(Service(), yard);
        UIAlert::Refuse("code.moveplaza.3", ArenaDescTool::BuildErrorMsg(result));
    }));
}
// Sent without waiting for an answer, so nothing here tells whether it arrived.
void LeavePlaza::Request() { Emit(Protocol::LeavePlazaMsg()); }

void EnterGuildSquare::Execute() { Arrive(*this); }
void EnterGuildSquare::Request(bool updateActor) {
    Protocol::EnterGuildSquareMsg message;
    message.set_updateactor(updateActor);
    EmitAck(&message, Answer([this](ResultCode result, const std::string& reply) {
        Protocol::EnterGuildSquareAckMsg yard;
        // Reads stands first on purpose: it must close the line after a bad reply even when nobody
        // has set showPeople.
        if (Reads(Service(), result, reply, yard) && Yards::showPeople) Yards::showPeople(Service(), yard.actors());
    }));
}

void LeaveGuildSquare::Request() { Emit(Protocol::LeaveGuildSqureMsg()); }

static OpenRoom ToRoom(const Protocol::GameListInfo& told) {
    return {.id = String(told.id()),
            .sourceId = String(told.sourceid()),
            .type = told.type(),
            .randSeed = told.randseed(),
            .randBoss = told.randboss(),
            .ip = String(told.ip()),
            .port = told.port(),
            .creatorId = String(told.creatorid()),
            .creatorName = String(told.creatorname()),
            .creatorGuildName = String(told.creatorguildname()),
            .creatorRaceType = told.creatorracetype(),
            .creatorCostume = told.creatorcostume(),
            .creatorLevel = told.creatorlevel(),
            .creatorGuildMark = told.creatorguildmark(),
            .reqBattlePower = told.reqbattlepower(),
            .createdTime = told.createdtime(),
            .endTime = told.endtime(),
            .lobbyServerName = String(told.lobbyservername()),
            .plazaId = told.plazaid()};
}
// Null means that the list couldn't be had, an empty list that no room is open. The list lives
// only until the callback returns, so whoever wants to keep it must copy it.
void GetGameList::Request(Func<void(const std::vector<OpenRoom>*)> callback) {
    EmitAck(nullptr, Answer([callback](ResultCode result, const std::string& reply) {
        Protocol::GetGameListAckMsg told;
        if (result != ResultCode::Ok || !Read(reply, told)) return callback(nullptr);
        std::vector<OpenRoom> rooms;
        for (const auto& room : told.list()) rooms.push_back(ToRoom(room));
        callback(&rooms);
    }));
}
// Takes the same way as the events that come with the lobby login, so both reach one receiver.
void OnEventUpdateNotify::Process(const Protocol::EventInfoList& told) {
    if (Yards::setEvents) Yards::setEvents(told);
}

}  // namespace game::ArenaNet
