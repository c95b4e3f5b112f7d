/*
 * Sends the player's wishes about a room: opening it, logging in, choosing heroes, getting ready,
 * and entering and playing the battle. Requests with a price or a choice that the game server must
 * know go there first through AskServer, and to the arena's line afterwards. Since that first
 * answer can come late, such methods keep a weak pointer to the service and look at it before they
 * use the line. Solo rooms are created by the server inside the client instead. Replies are read
 * here, stored in the service where it needs them, and then passed to the callback.
 */
#include "arena/room/RoomCommands.h"

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaDeals.h"
#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/IActor.h"
#include "data/ArenaRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/record/Record.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/RaidRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game::ArenaNet {

using Arena::ResultCode;
namespace Protocol = Arena::Protocol;

// A room is asked for on the lobby's or the guild's line, before there is a line to the arena; the
// commands below it belong to the arena's own.
const Known<CreateCustomGame> createCustomGame(AtLobby | AtGuild);
const Known<LoginByToken> loginByToken(AtArena);
const Known<LoginByGameId> loginByGameId(AtArena);
const Known<SelectHero> selectHero(AtArena);
const Known<UnSelectHero> unSelectHero(AtArena);
const Known<SelectRotationHero> selectRotationHero(AtArena);
const Known<PreReady> preReady(AtArena);
const Known<Ready> ready(AtArena);
const Known<ChangeTeam> changeTeam(AtArena);
const Known<AddUserBot> addUserBot(AtArena);
const Known<KickPlayer> kickPlayer(AtArena);
const Known<ChangeGameVisibility> changeGameVisibility(AtArena);
const Known<ChangeGameRequiredBattlePower> changeGameRequiredBattlePower(AtArena);
const Known<UpdateLoadingProgress> updateLoadingProgress(AtArena);
const Known<EnterGame> enterGame(AtArena);
const Known<GetRecord> getRecord(AtArena);
const Known<Retire> retire(AtArena);
const Known<Revive> revive(AtArena);

namespace {

std::string Text(const String& text) { return std::string(text.View()); }

/// To the game that the server inside this client has just begun.
Ptr<Arena_GameToken> SoloToken(int32_t gameType) {
    // Has the fields that a token from a real server would bring, so the callback gets the same
    // kind of answer for a solo room. The team is the player's own, and the game id is the one the
    // local server uses.
    const auto token = std::make_shared<Arena_GameToken>();
    token->type = gameType;
    token->gameId = Arena::Virtual::Server::GameId;
    token->teamId = Team()._id;
    token->ip = "vr";
    token->port = 9999;
    return token;
}

void TakeToken(const CreateCustomGame::Callback& callback, ResultCode result, const std::string& reply) {
    Protocol::CreateCustomGameAckMsg answer;
    // A failure keeps its own code. An Ok whose reply can't be read, has no token or has an empty
    // game id becomes NoGameToken, so the callback needn't look into the token to learn that there
    // is no game.
    if (result != ResultCode::Ok) return callback(result, nullptr);
    if (!Read(reply, answer) || !answer.has_token() || answer.token().gameid().empty()) return callback(ResultCode::NoGameToken, nullptr);
    callback(ResultCode::Ok, ArenaProtocolConverter::ConvertTo(answer.token()));
}

/// Both logins answer with the room.
void TakeRoom(NetworkService& service, const ResultCallback& callback, ResultCode result, const std::string& reply) {
    Protocol::ArenaLoginAckMsg answer;
    // An Ok with an unreadable reply is turned into Error before the next line, so the service's
    // room isn't overwritten with an empty one. On success the room is stored before the callback
    // runs, which may therefore read it.
    if (result == ResultCode::Ok && !Read(reply, answer)) result = ResultCode::Error;
    if (result == ResultCode::Ok) service.SetGameInfo(ArenaProtocolConverter::ConvertTo(answer.gameinfo()));
    callback(result);
}

void BackToPrev() { ViewLoader::Instance().BackToPrev(Unasked()); }

}  // namespace

// ---- into a room ----

void CreateCustomGame::Request(const RaidCardSchema& card, bool isPrivate, int32_t reqBattlePower, bool isSolo, Callback callback) {
    // A copy, because the game server answers after this method has returned and the caller's card
    // may be gone by then.
    const auto kept = std::make_shared<RaidCardSchema>(card);
    const auto self = Service().weak_from_this();
    AskServer<GameRequest::CreateRaid>({card.id}, [=, this](const auto&) {
        const int32_t gameType = GameType::Make(GameCategoryType::Raid, kept->type, kept->degree);
        // The solo branch needs no line to the lobby, so it comes before the check that the
        // service still exists.
        if (isSolo) {
            Arena::Virtual::Server::Instance().CreateGame(*kept, isPrivate,
                                                          [&](Arena::Virtual::Game*) { callback(ResultCode::Ok, SoloToken(gameType)); });
            return;
        }
        if (!self.lock()) return;  // the line is gone; whoever asked went with it
        Protocol::CreateCustomGameMsg message;
        message.set_type(gameType);
        message.set_isprivate(isPrivate);
        message.set_reqbattlepower(reqBattlePower);
        // Boss and seed come from the card and aren't chosen anew, so the room is told the same
        // ones that the card holds. The card's id goes along as the source.
        message.set_randboss(kept->bossType);
        message.set_randseed(kept->randSeed);
        message.set_sourceid(Text(kept->id));
        EmitAck(&message, Answer([callback](ResultCode result, const std::string& reply) { TakeToken(callback, result, reply); }));
    });
}

// Without a card there is nothing to ask the game server first: a solo game is made at once,
// otherwise the message goes straight to the line. If the local server hands back no game, the
// callback gets Error and a null token.
void CreateCustomGame::Request(int32_t gameType, bool isPrivate, int32_t reqBattlePower, bool isHelper, bool isSolo, Callback callback) {
    if (isSolo) {
        return Arena::Virtual::Server::Instance().CreateGame(gameType, isPrivate, isHelper, Empty, [=](Arena::Virtual::Game* game) {
            game ? callback(ResultCode::Ok, SoloToken(gameType)) : callback(ResultCode::Error, nullptr);
        });
    }
    Protocol::CreateCustomGameMsg message;
    message.set_type(gameType);
    message.set_isprivate(isPrivate);
    message.set_reqbattlepower(reqBattlePower);
    message.set_ishelper(isHelper);
    EmitAck(&message, Answer([callback](ResultCode result, const std::string& reply) { TakeToken(callback, result, reply); }));
}

void LoginByToken::Request(const String& ip, int32_t port, ResultCallback callback) {
    // The login is sent from within Connect's callback, because there is no line to send it on
    // before. When connecting fails, the caller hears CantConnect and no login goes out. The
    // message itself names the team and its key, not a game.
    Service().Connect(ip, port, [this, callback](bool isConnected) {
        if (!isConnected) return callback(ResultCode::CantConnect);
        Protocol::ArenaLoginByTokenMsg message;
        message.set_teamid(Text(Team()._id));
        message.set_teamname(Text(Team().name));
        message.set_authkey(Text(Session::Instance().ArenaAuthKey));
        EmitAck(&message,
                Answer([this, callback](ResultCode result, const std::string& reply) { TakeRoom(Service(), callback, result, reply); }));
    });
}

void LoginByGameId::Request(const String& ip, int32_t port, const String& gameId, bool isHelper, ResultCallback callback) {
    Service().Connect(ip, port, [=, this](bool isConnected) {
        if (!isConnected) return callback(ResultCode::CantConnect);
        constexpr int32_t All = 15;
        int32_t power = 0;
        // The strongest single hero counts, not the sum: with heroes of 900, 1200 and 1100 the
        // message says 1200. A team without heroes reports 0.
        for (const auto& hero : Team().actors) power = std::max(power, ActorSchemaUtil::CalcBattlePower(*hero, 0, All));
        Protocol::ArenaLoginByGameIdMsg message;
        message.set_gameid(Text(gameId));
        message.set_teamid(Text(Team()._id));
        message.set_teamname(Text(Team().name));
        message.set_authkey(Text(Session::Instance().ArenaAuthKey));
        message.set_highestbattlepower(power);
        message.set_ishelper(isHelper);
        EmitAck(&message,
                Answer([this, callback](ResultCode result, const std::string& reply) { TakeRoom(Service(), callback, result, reply); }));
    });
}

// ---- before the battle ----

void SelectHero::Request(const String& actorId, const String& prevActorId, int32_t equipPresetIdx, ResultCallback callback) {
    const auto self = Service().weak_from_this();
    AskServer<GameRequest::SetActorInfo>({actorId, equipPresetIdx}, [=, this](const auto&) {
        if (!self.lock()) return;
        // In a solo room the server inside the client needs the hero and preset as well, and is
        // told before the selection is sent to it.
        if (Service().IsSolo()) Arena::Virtual::Server::Instance().SetActorInfo(actorId, equipPresetIdx);
        Send(actorId, prevActorId, callback);
    });
}
void SelectHero::Send(const String& actorId, const String& prevActorId, ResultCallback callback) {
    Protocol::SelectHeroMsg message;
    message.set_actorid(Text(actorId));
    message.set_prevactorid(Text(prevActorId));
    EmitAck(&message, std::move(callback));
}

void UnSelectHero::Request(const String& actorId, ResultCallback callback) {
    Protocol::UnSelectHeroMsg message;
    message.set_actorid(Text(actorId));
    EmitAck(&message, std::move(callback));
}

void SelectRotationHero::Request(int32_t gameType, int32_t raceType, ResultCallback callback) {
    const Ptr<ActorSchema> own = Team().FindActorByRaceType(raceType);
    const auto self = Service().weak_from_this();
    // The race and the costume go to the game server here; the message on the arena's line
    // afterwards has no body and just says that the choice has been made. When the team has no
    // hero of that race, the costume is 0.
    AskServer<GameRequest::SetRotationActorInfo>({gameType, raceType, own ? own->costume : 0, Empty}, [=, this](const auto&) {
        if (self.lock()) EmitAck(nullptr, callback);
    });
}

// Goes from the cheap checks to the paid step. Missing heroes, people who have left and players
// who aren't ready are looked for before the game server is asked, so that nothing is paid for a
// battle that plainly can't begin.
void Ready::Execute(const List<String>& others) {
    const Arena_GameInfo* room = Service().GameInfo();
    const Arena_GameEntryInfo* own = Service().FindEntry(Team()._id);
    if (!own) return;
    if (!own->actorInfo) return UIAlert::Refuse("code.ready.3");
    // Guests just say that they are ready. What follows, payment included, concerns the team that
    // created the room.
    if (room->creatorId != Team()._id) return Request();
    const auto hasLeft = [this](const String& teamId) { return !Service().FindEntry(teamId); };
    // Looked at twice, here and again after the game server has answered, because somebody may
    // leave in between. Here it spares the payment; there it holds back the ready message.
    if (std::ranges::any_of(others, hasLeft)) return;
    // Holds for custom rooms. The host's own entry is passed over, since he is just getting ready,
    // and bots don't hold him up because OnAddBot enters them as ready.
    for (const auto& entry : room->entries)
        if (room->isCustom && entry.get() != own && !entry->isReady) return UIAlert::Refuse("code.ready.4");

    GameRequest::StartArenaBattle::RequestData start{room->type, own->isHelper, Service().IsSolo(), own->actorInfo->race, Empty};
    List<ArenaDeals::Hired> companions;
    for (const auto& bot : ArenaExtensions::GetBotEntryList(room))
        for (const auto& hero : ArenaExtensions::GetAllActors(*bot)) {
            // Heroes paid for in an earlier attempt are left out of both lists. The two grow
            // together, so the request to the game server and the deal worked out below speak of
            // the same heroes.
            if (paid.Contains(hero->_id)) continue;
            const bool isFriend = Team().FindFriend(hero->teamId) != nullptr;
            start.userBots.push_back(std::make_shared<GameRequest::StartArenaBattle::ActorInfo>(
                GameRequest::StartArenaBattle::ActorInfo{hero->_id, hero->teamId, hero->race, hero->grade, hero->awkLevel, isFriend}));
            companions.push_back({hero->teamId, hero->grade, hero->awkLevel, isFriend});
        }
    const Deal deal = ArenaDeals::Start(room->type, own->isHelper, companions);
    const auto self = Service().weak_from_this();
    AskServer<GameRequest::StartArenaBattle>(start, [this, self, deal, bots = start.userBots, others, hasLeft](const auto& answer) {
        // Comes before the check for the line: the game server has already agreed, so the team's
        // account must follow even when the room is gone.
        ApplyAnswer(answer, deal);
        // The time of last use is noted for hired heroes. One who belongs to the player's own team
        // gives a null `save` here and is skipped, as is everything when there is no save data.
        for (const auto& bot : bots)
            if (TeamSaveData* save = Team().FindActor(bot->_id) ? nullptr : Session::Instance().TeamSaveData())
                save->SetLastArenaUserBotUsedTime(bot->_id, GameClient::Instance().LastTimestamp());
        if (!self.lock()) return;
        // Noted before the last look at the others. Say bot X is paid for and a guest leaves while
        // the game server answers: no ready message goes out, but X is in `paid`, and the next
        // Execute doesn't charge for him again.
        for (const auto& bot : bots) paid.push_back(bot->_id);
        if (std::ranges::none_of(others, hasLeft)) Request();
    });
}

void Ready::Request() {
    EmitAck(nullptr, [](ResultCode result) {
        if (result == ResultCode::Ok || result == ResultCode::CantConnect) return;  // whoever handles the loss speaks
        // A missing receipt has a text of its own; other failures share one text with the error's
        // description put in.
        if (result == ResultCode::NoReceipt) UIMessagePopup::Show(Localizer::LT("code.ready.1"), {});
        else UIMessagePopup::Show(Localizer::LTFormat("code.ready.2", ArenaDescTool::BuildErrorMsg(result)), {});
    });
}

void ChangeTeam::Request(int32_t flag, ResultCallback callback) {
    Protocol::ChangeTeamMsg message;
    message.set_flag(flag);
    EmitAck(&message, std::move(callback));
}
void KickPlayer::Request(const String& teamId) {
    Protocol::KickPlayerMsg message;
    message.set_teamid(Text(teamId));
    // No callback: the caller learns of it when OnKickPlayer arrives and takes the entry out of
    // the room.
    EmitAck(&message, ResultCallback());
}
void ChangeGameVisibility::Request(bool isPrivate, ResultCallback callback) {
    Protocol::ChangeGameVisibilityMsg message;
    message.set_val(isPrivate);
    EmitAck(&message, std::move(callback));
}
void ChangeGameRequiredBattlePower::Request(int32_t power, ResultCallback callback) {
    Protocol::ChangeRequiredBattlePowerMsg message;
    message.set_val(power);
    EmitAck(&message, std::move(callback));
}

// ---- the battle ----

void UpdateLoadingProgress::Request(int32_t percent) {
    Protocol::UpdateLoadingProgressMsg message;
    message.set_progress(float(percent));
    // Sent without waiting for an answer, unlike the requests around it. A lost step does little
    // harm, as the next percentage replaces it.
    Emit(message);
}

void EnterGame::Request(ResultCallback callback) {
    EmitAck(nullptr, Answer([this, callback](ResultCode result, const std::string& reply) {
        Protocol::EnterGameAckMsg answer;
        // An unreadable reply counts as a failure, so the player gets the message and the way back
        // instead of a battle with an empty record. The way back is taken when the message is
        // closed, while the callback hears at once.
        if (result == ResultCode::Ok && !Read(reply, answer)) result = ResultCode::Error;
        if (result != ResultCode::Ok) {
            UIMessagePopup::Show(Localizer::LTFormat("code.entergame.2", ArenaDescTool::BuildErrorMsg(result)), [](auto) { BackToPrev(); });
            return callback(result);
        }
        Service().SetRecord(answer.record());
        // The list is replaced whole, not added to, so somebody who enters again doesn't count
        // earlier rounds twice. Record and rounds are in place before the callback runs.
        if (Arena_GameInfo* room = Service().GameInfo()) room->rounds = List<int32_t>(answer.rounds().begin(), answer.rounds().end());
        callback(result);
    }));
}

void GetRecord::Request(Func<void(const Protocol::GameRecord*)> callback) {
    EmitAck(nullptr, Answer([callback](ResultCode result, const std::string& reply) {
        Protocol::GetRecordAckMsg answer;
        // The pointer leads into `answer`, which lives until this lambda ends. Whoever wants the
        // record for longer must copy it during the callback.
        callback(result == ResultCode::Ok && Read(reply, answer) ? &answer.record() : nullptr);
    }));
}

void Revive::Request(const IActor& actor, int32_t deadCount) {
    const int32_t gameType = Service().GameType();
    const auto self = Service().weak_from_this();
    // Type and NetId are taken now and carried by value, because the actor may no longer exist
    // when the answer comes. Without a room the id is sent empty.
    AskServer<GameRequest::CreateArenaReviveTicket>({Service().GameInfo() ? Service().GameInfo()->id : Empty, gameType, deadCount},
                                                    [this, self, gameType, id = actor.NetId](const auto& answer) {
        // The price is applied when the game server says that it was charged, and before the check
        // for the line, so that the account is right even if the battle is gone.
        if (answer.useCost) ApplyAnswer(answer, ArenaDeals::Revive(gameType));
        if (!self.lock()) return;
        Protocol::UseReviveTicketMsg message;
        message.set_id(id);
        EmitAck(&message, [this](ResultCode result) {
            // On a slow line he may have got up by then, or be reading the report.
            const bool isPast = result == ResultCode::ActorIsNotDead || Service().ExGameState() != Arena::ExGameState::None;
            // CantConnect is passed over, as in Ready::Request. A refusal is shown by the name of
            // its code.
            if (result != ResultCode::Ok && result != ResultCode::CantConnect && !isPast)
                UIMessagePopup::Show(Localizer::LTFormat("code.revive.1", String(EnumNames(&result)->NameOf(int32_t(result)))), {});
        });
    });
}

}  // namespace game::ArenaNet
