/*
 * Plays the game server inside the client, with at most one game and one yard at a time. Ask only
 * queues a request; OnUpdate takes it up in a later frame, and Answer makes a game, opens the yard
 * or passes the request to the place where its sender is. After the answers, game and yard move on
 * by the frame's time. Server is also the host that gives out the time, the hero, the hired bot
 * and the hunt score, so SetActorInfo and SetUserBotInfo store what HeroOf and BotOf return.
 */
#include "arena/solo/Server.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/net/Messages.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "server/AskServer.h"
#include "server/requests/WorldBossRequests.h"
#include "text/Localizer.h"

namespace game::Arena::Virtual {

MEMBERS(Server)

// ---- its game ----

void Server::CreateGame(int32_t type, bool isPrivate, bool isHelper, const String& sourceId, Func<void(Game*)> callback) {
    // Other types are made at once, and the callback runs before this returns. A world boss needs
    // its hunt score from the online server first, so there the callback may come later, and it
    // gets null when offline or when the request fails.
    if (!GameType::IsWorldBoss(type)) return callback(&_CreateGame(type, isPrivate, isHelper, 0, -1, -1, sourceId));
    if (!Session::Instance().IsOnlineMode) return callback(nullptr);  // nobody would answer
    AskServer<GameRequest::GetWorldBossHuntScore>({GameType::GetSubType(type)}, [=](const auto& answer) {
        // The answer may come after this call has long returned, so it turns to the instance of
        // that moment rather than to a kept pointer.
        callback(&Instance()._CreateGame(type, isPrivate, isHelper, answer.score, -1, -1, sourceId));
    }, [callback] { callback(nullptr); });
}
void Server::CreateGame(const RaidCardSchema& card, bool isPrivate, Func<void(Game*)> callback) {
    // The card settles the whole game: its type and degree make the game type, and its boss and
    // seed go in place of the -1 that other games pass.
    const int32_t type = GameType::Make(GameCategoryType::Raid, card.type, card.degree);
    callback(&_CreateGame(type, isPrivate, false, 0, card.bossType, card.randSeed, card.id));
}

Game& Server::_CreateGame(int32_t type, bool isPrivate, bool isHelper, int32_t huntScore, int32_t randBoss, int32_t randSeed,
                          const String& sourceId) {
    // The old game ends before anything of the new one is built, so pointers to it that callers
    // have kept are invalid from here on.
    DestroyGame();
    const TeamSchema& team = Team();
    const auto entry = std::make_shared<Arena_GameEntryInfo>();
    entry->id = team._id;
    entry->teamName = team.name;
    entry->teamFlag = int32_t(TeamFlagType::Red);
    entry->isHelper = isHelper;
    entry->guildId = team.guildId;
    entry->guildName = team.guild ? team.guild->name : Empty;
    entry->guildMark = team.guild ? team.guild->mark : 0;

    const auto room = std::make_shared<Arena_GameInfo>();
    room->id = GameId;
    room->type = type;
    room->creatorId = room->master = team._id;
    room->creatorName = team.name;
    room->createdTime = Now();
    room->isPrivate = isPrivate;
    room->arenaServerIp = "vr";
    room->arenaServerPort = 9999;
    room->sourceId = sourceId;
    room->randBoss = randBoss;
    room->randSeed = randSeed;
    room->entries = {entry};
    _huntScore = huntScore;
    // A luckSeed other than 0 gives every game the same luck, so that its course can be repeated;
    // with 0 each game draws a new seed.
    _game = Game::Make(*this, room, luckSeed != 0 ? luckSeed : MersenneTwister::Instance().Next());
    return *_game;
}

void Server::DestroyGame() { _game = nullptr; }

// ---- who plays ----

bool Server::SetActorInfo(const String& actorId, int32_t equipPresetIdx) {
    const Ptr<ActorSchema> hero = Team().FindActor(actorId);
    // For an unknown hero the one chosen before stays.
    if (hero) _actorInfo = ActorInfo::Create(*hero, equipPresetIdx);
    return hero != nullptr;
}
void Server::SetActorInfo(const Ptr<ActorSchema>& hero) { _actorInfo = ActorInfo::Create(hero); }

bool Server::SetUserBotInfo(const String& teamId, const String& actorId) {
    for (const auto& team : _userBots) {
        // The list may hold empty places. The first team with this id decides: if it lacks the
        // hero, the search ends with false and the bot chosen before stays.
        if (!team || team->_id != teamId) continue;
        const Ptr<ActorSchema> hero = team->FindActor(actorId);
        if (!hero) return false;
        _userBotInfo = ActorInfo::Create(hero, team->name);
        _userBotInfo->guildId = "temp";  // shown as one of the hired
        _userBotInfo->guildName = Localizer::LT("code.server.1");
        _userBotInfo->guildMark = -1;
        return true;
    }
    return false;
}

int64_t Server::Now() const { return TimeUtil::GetCurrentServerTick(); }
// There is one player and one hired bot here, so the team that is asked about makes no difference.
Ptr<ActorInfo> Server::HeroOf(const String&) { return _actorInfo; }
Ptr<ActorInfo> Server::BotOf(const String&) { return _userBotInfo; }
int32_t Server::HuntScoreOf(const Arena_GameInfo&) { return _huntScore; }

// ---- the yard ----

void Server::CreateGame(const Request& request) {
    Protocol::CreateCustomGameMsg sent;
    if (!ArenaNet::Read(request.data, sent)) return request.answered(ResultCode::Decode, {});
    const String sourceId = String(sent.sourceid());
    // Takes `answered` by value, because for a world boss it runs after the request itself is
    // gone. A null game becomes Error with an empty reply.
    const Func<void(Game*)> made = [answered = request.answered](const Game* game) {
        if (!game) return answered(ResultCode::Error, {});
        const Arena_GameInfo& room = game->Info();
        Protocol::CreateCustomGameAckMsg answer;
        Protocol::GameToken& token = *answer.mutable_token();
        token.set_gameid(room.id);
        token.set_type(room.type);
        token.set_teamflag(int32_t(TeamFlagType::Red));
        token.set_ip(room.arenaServerIp);
        token.set_port(room.arenaServerPort);
        answered(ResultCode::Ok, answer.SerializeAsString());
    };
    if (GameType::IsWorldBoss(sent.type())) return CreateGame(sent.type(), sent.isprivate(), sent.ishelper(), sourceId, made);
    // Unlike the other ways in, this one takes boss and seed from the message, and the game exists
    // at once, so `made` is called directly.
    made(&_CreateGame(sent.type(), sent.isprivate(), sent.ishelper(), 0, sent.randboss(), sent.randseed(), sourceId));
}

/// Whoever walks there has left his game.
ResultCode Server::EnterYard(IVirtualNetwork& from, std::string& reply) {
    constexpr int32_t Outfit = 2, Channel = 9999;
    DestroyGame();
    const TeamSchema& team = Team();
    // The game is over by now even if this fails; a yard that is already there stays as it was.
    if (!SetActorInfo(team.repActorId, Outfit)) return ResultCode::NoActor;
    const Ptr<ItemSchema> pet = team.FindItemById(team.repPetId);
    const ItemData* petData = pet ? pet->CachedItemData() : nullptr;
    ActorTraits traits;
    traits.teamFlag = int32_t(TeamFlagType::Red);
    traits.name = team.name;
    traits.petRace = petData ? petData->petRaceType : 0;
    // The actor below is built from this same schema, so the id must be in it before he is.
    _actorInfo->schema->teamId = team._id;
    // No rule is loaded, so this is a world without a battle. A yard from before ends here,
    // together with its list of those who looked on.
    _yard = std::make_unique<World>(static_cast<GameHost&>(*this), 1);
    // He is added without a notice and before the sender joins: the sender learns of him from the
    // list of actors in the reply.
    _yard->AddActor(std::make_shared<Actor>(*_yard, std::move(traits), _actorInfo->schema), false);
    _yard->Join(from);

    Protocol::EnterPlazaAckMsg answer;
    answer.set_servername("vr");
    answer.set_plazaid(Channel);
    for (const auto& actor : _yard->Actors()) actor->FillInfo(*answer.add_actors());
    answer.SerializeToString(&reply);
    return ResultCode::Ok;
}

// ---- what is asked ----

void Server::Ask(IVirtualNetwork& from, ArenaPacketId request, std::string data, Answered answered) {
    // Nothing is answered within the call. The frame is noted so that OnUpdate can tell requests
    // of earlier frames from those of the present one.
    requests.push_back({GetWorld().Clock().frame, &from, request, std::move(data), std::move(answered)});
}
void Server::Forget(IVirtualNetwork& from) {
    // Must happen before the connection ends, since queued requests hold a bare pointer to it.
    // Their callbacks are dropped uncalled.
    std::erase_if(requests, [&from](const Request& request) { return request.from == &from; });
    if (_game) _game->Leave(from);
    if (_yard) _yard->Leave(from);
    // A yard ends with the last who looks on, while a game stays after its player has left.
    if (_yard && _yard->Networks().empty()) _yard = nullptr;
}

void Server::Answer(const Request& request) {
    using enum ArenaPacketId;
    std::string reply;
    ResultCode result = ResultCode::Ok;
    switch (request.id) {
        case NET_LOBBY_LOGIN_REQUEST:      // nobody else's company comes here
        case NET_LOBBY_GET_TOKEN_REQUEST:  // and no game waits for it
            break;
        case NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST:
            // Returns past the common answer below, because CreateGame answers by itself, perhaps
            // later; otherwise the sender would be answered twice.
            return CreateGame(request);
        case NET_LOBBY_ENTER_PLAZA_REQUEST:
            result = EnterYard(*request.from, reply);
            break;
        default: {
            // Whoever looks on at the yard is answered there, where he may speak for any actor.
            // Others are sent to the game, and without one they hear NoGame.
            if (_yard && std::ranges::count(_yard->Networks(), request.from))
                result = _yard->Take(*request.from, request.id, request.data, [](const Actor&) { return ResultCode::Ok; });
            else result = _game ? _game->Take(*request.from, request.id, request.data, reply) : ResultCode::NoGame;
        }
    }
    if (request.answered) request.answered(result, reply);
}

void Server::OnUpdate() {
    const uint64_t frame = GetWorld().Clock().frame;
    // A request made in frame 10 is answered in frame 11 at the earliest, so what is asked while
    // answering waits for the next frame and the loop can't run on without end. New ones join at
    // the back, so looking at the front is enough.
    while (!requests.empty() && requests.front().frame < frame) {
        // Taken out of the queue before it is answered: answering may add requests or, through
        // Forget, erase some, which would invalidate a reference into the vector.
        const Request request = std::move(requests.front());
        requests.erase(requests.begin());
        Answer(request);
        // Looked up anew each time, since the answer may have made a game or ended it.
        if (_game) _game->Answered();
    }
    // Comes after the answers, so the step already counts in what was asked. A deserted game
    // stands still but isn't destroyed.
    if (_game && !_game->IsDeserted()) _game->Step(GetWorld().Clock().delta);
    if (_yard) _yard->Update(GetWorld().Clock().delta);
}

}  // namespace game::Arena::Virtual
