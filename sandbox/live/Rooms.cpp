#include "sandbox/live/Rooms.h"

#include <algorithm>

#include "account/modes/ArenaRule.h"
#include "arena/net/Messages.h"
#include "arena/net/RoomRights.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/GuildRecords.h"
#include "data/Rows.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/base/Sort.h"
#include "engine/record/RecordJson.h"
#include "sandbox/GreatBosses.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/answers/Dominion.h"
#include "sandbox/live/Yards.h"

namespace game {
namespace {

using namespace Arena;
using Virtual::Game;

constexpr int64_t Afterglow = 10 * 60'000;  // ms for which people may walk over the field when it is over
constexpr int64_t MaxRooms = 200;

/// For which time something has been so; `since` remembers when it began.
int64_t HowLong(int64_t& since, bool is, int64_t now) {
    if (!is) since = 0;
    else if (since == 0) since = now;
    return is ? now - since : 0;
}

/// They were brought together, and whoever leaves doesn't find others at once.
bool IsRanked(const Game& game) { return !game.Info().isCustom && game.Rule().escapePenaltyDuration > 0; }

/// They still choose their heroes, and his season is over.
bool HasMissedBoss(const Game& game, int64_t now) {
    const int32_t type = game.Info().type;
    const WorldBossData* season = game.State() <= GameState::Prepare && GameType::IsWorldBoss(type)
                                      ? ArenaRows().FindWorldBossData(GameType::GetSubType(type))
                                      : nullptr;
    return season && !season->IsOpen(now);
}

}  // namespace

// ---- opening and closing ----

ResultCode LiveRooms::Open(const String& teamId, const Protocol::CreateCustomGameMsg& wanted, int32_t channel, Arena_GameToken& token) {
    // Whoever has gone out for a moment finds those who still wait for him there. A duel may be meant for somebody else now.
    for (const auto& own : rooms) {
        const Arena_GameInfo& info = own->game->Info();
        if (info.creatorId != teamId || info.type != wanted.type() || info.sourceId != wanted.sourceid() || GameType::IsDuel(info.type) ||
            own->game->State() > GameState::Prepare || own->game->IsDeserted() || !own->game->HasPlace(teamId))
            continue;
        own->game->ComeAgain(teamId, wanted.ishelper());
        const Ptr<const Arena_GameToken> place = TokenFor(*own, teamId);
        server.desk.SetToken(teamId, place);
        token = *place;
        return ResultCode::Ok;
    }
    Arena_GameEntryInfo* left = nullptr;  // his place in a battle, to which he may come back until he has the new room
    if (Room* old = FindOf(teamId)) {
        if (old->game->State() > GameState::Prepare) {
            // Friends go on without him; only those who were brought together have a right to him.
            Arena_GameEntryInfo* own = ArenaExtensions::FindEntry(&old->game->Info(), teamId);
            if (!old->game->Info().isCustom || !own || own->isConnecting) return ResultCode::HasToken;
            left = own;
        } else if (old->game->Info().creatorId == teamId) {
            old->game->Destroy();
        }
    }
    for (const auto& other : rooms)  // a company has one: what it has left empty behind it goes
        if (other->game->Info().creatorId == teamId && other->game->IsDeserted()) other->game->Destroy();
    if (IsFull()) return ResultCode::NoArenaServer;
    const auto room = std::make_shared<Arena_GameInfo>();
    room->type = wanted.type();
    room->isCustom = true;
    room->isPrivate = wanted.isprivate();
    room->reqBattlePower = std::max(0, wanted.reqbattlepower());
    room->sourceId = wanted.sourceid();
    room->randBoss = wanted.randboss();
    room->randSeed = wanted.randseed();
    room->creatorId = room->master = teamId;
    room->plazaId = channel;

    // A raid is fought as its card says. Without a card it can be fought, too; only nothing comes of it.
    bool isKnown = true;
    if (GameType::IsRaid(room->type) && room->randBoss <= 0) room->randBoss = AnyBoss(room->type);
    server.See(teamId, [&](const TeamSchema& team) {
        room->creatorName = team.name;
        room->creatorLevel = team.level;
        const Ptr<ActorSchema> shown = team.FindActor(team.repActorId);
        room->creatorRaceType = shown ? shown->race : 0;
        if (!GameType::IsRaid(room->type) || room->sourceId.empty()) return;
        const Ptr<RaidCardSchema> card = team.raid ? team.raid->FindCard(room->sourceId) : nullptr;
        isKnown = card != nullptr;
        if (!card) return;
        room->type = GameType::Make(GameCategoryType::Raid, card->type, card->degree);
        room->randBoss = card->bossType;
        room->randSeed = card->randSeed;
    });
    const auto rule = ArenaRows().GetRule(room->type, room->randBoss, room->randSeed);
    if (!isKnown || !rule || rule->levelName.empty()) return ResultCode::NoGameInfo;

    const auto entry = std::make_shared<Arena_GameEntryInfo>();
    entry->id = teamId;
    entry->teamFlag = int32_t(TeamFlagType::Red);
    entry->isHelper = wanted.ishelper();
    Introduce(*entry);
    room->creatorGuildId = entry->guildId;
    room->creatorGuildName = entry->guildName;
    room->creatorGuildMark = entry->guildMark;
    room->entries = {entry};

    if (left) left->isRetired = true;
    token = *TokenFor(Add(room), teamId);
    return ResultCode::Ok;
}

bool LiveRooms::IsFull() const {
    return std::ranges::count_if(rooms, [](const auto& room) { return room->game->State() != GameState::Destroy; }) >= MaxRooms;
}

int32_t LiveRooms::AnyBoss(int32_t gameType) {
    const RaidCardData* card = ArenaRows().FindRaidCardData(GameType::GetSubType(gameType));
    const RaidCardDegreeData* degree = card ? card->GetDegreeData(GameType::GetDifficulty(gameType)) : nullptr;
    const SpawnUnitData* boss = degree ? RowAt(degree->bossSet, MersenneTwister::Range(0, int32_t(degree->bossSet.size()) - 1)) : nullptr;
    return boss ? boss->raceType : 0;
}

bool LiveRooms::OpenMatched(int32_t gameType, const List<String>& teams) {
    const auto room = std::make_shared<Arena_GameInfo>();
    room->type = gameType;
    room->randBoss = room->randSeed = -1;
    const auto rule = ArenaRows().GetRule(gameType, -1, -1);
    if (!rule || rule->levelName.empty() || IsFull() || teams.empty()) return false;
    for (const String& teamId : teams) {
        const auto entry = std::make_shared<Arena_GameEntryInfo>();
        entry->id = teamId;
        Introduce(*entry);
        room->entries.push_back(entry);
    }
    // The best on one side, the two next on the other, and so on: both are about as strong.
    Sort(room->entries, [](const auto& a, const auto& b) { return a->mmr > b->mmr; });
    for (size_t i = 0; i < room->entries.size(); ++i)
        room->entries[i]->teamFlag = int32_t((i + 1) / 2 % 2 == 0 ? TeamFlagType::Red : TeamFlagType::Blue);
    room->master = room->entries[0]->id;
    Add(room);
    return true;
}

LiveRooms::Room& LiveRooms::Add(Ptr<Arena_GameInfo> room) {
    if (room->id.empty()) room->id = Global::CreateObjectId();
    room->state = int32_t(GameState::Prepare);
    room->createdTime = server.Now();
    room->lobbyServerName = LiveYards::ServerName;
    room->arenaServerIp = "127.0.0.1";
    room->arenaServerPort = server.Port();
    Room& made = *rooms.emplace_back(std::make_unique<Room>());
    made.owner = this;
    made.game = Game::Make(*this, std::move(room), NewSeed());
    TellDesk(made);
    return made;
}

/// Whoever leaves before the battle may come again, but nobody asks him whether he wants to, unless he has only lost his line. Nor is
/// anybody sent any more to a duel that its challenger has left, or to a room without people: he would wait there alone.
void LiveRooms::Room::Leave(LiveSeat& from) {
    const Arena_GameInfo& info = game->Info();
    const auto& networks = game->GetWorld().Networks();
    if (std::ranges::find(networks, &from) == networks.end()) {  // he was shown out, or has come in again by another line
        if (!ArenaExtensions::FindEntry(&info, from.teamId)) owner->server.desk.DropToken(from.teamId, info.id);
        return;
    }
    if (GameType::IsDuel(info.type) && info.creatorId == from.teamId) owner->server.desk.SetRoom(info.id, nullptr);
    game->Leave(from);
    if (info.entries.empty()) owner->server.desk.SetRoom(info.id, nullptr);
    else if (game->State() <= Arena::GameState::Prepare && !GameType::IsDuel(info.type)) owner->TellDesk(*this);  // who may invite now
    const bool isAwaited = !from.peer->HasSaidGoodbye() && !info.entries.empty();
    if (!isAwaited && !ArenaExtensions::FindEntry(&info, from.teamId)) owner->server.desk.DropToken(from.teamId, info.id);
}

LiveRooms::Room* LiveRooms::Find(const String& gameId) {
    for (const auto& room : rooms)
        if (room->game->Info().id == gameId && room->game->State() != GameState::Destroy) return room.get();
    return nullptr;
}
/// Where he was last, if he may come back there.
LiveRooms::Room* LiveRooms::FindOf(const String& teamId) {
    const auto last = server.desk.Token(teamId);
    Room* other = nullptr;
    for (const auto& room : rooms) {
        const Game& game = *room->game;
        const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(&game.Info(), teamId);
        if (game.State() == GameState::Destroy || game.IsOver() || !game.HasPlace(teamId) || (entry && entry->isRetired)) continue;
        if (last && last->gameId == game.Info().id) return room.get();
        if (!other) other = room.get();
    }
    return other;
}
LiveRooms::Room* LiveRooms::FindOver(const String& teamId) {
    const auto found = std::find_if(rooms.rbegin(), rooms.rend(), [&teamId](const auto& room) {
        return room->game->IsOver() && room->game->State() != GameState::Destroy && room->game->HasPlace(teamId);
    });
    return found == rooms.rend() ? nullptr : found->get();
}

void LiveRooms::Step(int64_t now) {
    const float seconds = float(std::clamp<int64_t>(now - std::exchange(lastStep, now), 0, 250)) / 1000;
    for (size_t i = 0; i < rooms.size(); ++i) {
        Room& room = *rooms[i];
        Game& game = *room.game;
        const auto tellState = [&] {
            const GameState before = room.told;
            if (game.State() <= GameState::Prepare || (room.told = game.State()) == before) return;
            TellDesk(room);
            if (before <= GameState::Prepare && game.State() < GameState::Destroy) ForgetStarts(game);
        };
        tellState();  // a game that has begun is told before it can end: whoever hears of its end may ask at once
        game.Step(seconds);
        const int64_t patience = game.State() > GameState::Prepare ? PatienceWithBattles : room.patience;
        const bool isLeft = HowLong(room.lonelySince, game.IsDeserted(), now) > patience;
        if (isLeft && IsRanked(game)) game.Abandon();
        if (isLeft || HowLong(room.overSince, game.IsOver(), now) > Afterglow || HasMissedBoss(game, now)) game.Destroy();
        tellState();
        if (game.State() != GameState::Destroy) continue;
        TellDesk(room);
        server.desk.Forget(game.Info().id);
        if (game.IsOver()) server.Part<LiveSeats>().SendHome(room);
        server.Part<LiveSeats>().Clear(room);
        rooms.erase(rooms.begin() + int64_t(i--));
    }
}

/// Nobody but a host tells the game server that he has set out for the Ring of Lamps, and not even he does for a duel that the clock has
/// begun. Whatever they have begun before, and left, would be taken for what ends there.
void LiveRooms::ForgetStarts(const Game& game) const {
    if (!GameType::IsDominion(game.Info().type) && !GameType::IsDuel(game.Info().type)) return;
    server.Servers().Do([&](Caller& caller) {
        for (const auto& entry : game.Info().entries)
            if (!entry->isBot) caller.GetAccounts().Post(LiveStart::Posted, entry->id, Empty);
    });
}

Ptr<const Arena_GameToken> LiveRooms::TokenFor(const Room& room, const String& teamId) const {
    const Arena_GameInfo& info = room.game->Info();
    const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(&info, teamId);
    const auto token = std::make_shared<Arena_GameToken>();
    token->type = info.type;
    token->teamFlag = entry ? entry->teamFlag : int32_t(TeamFlagType::Red);
    token->gameId = info.id;
    token->teamId = teamId;
    token->ip = info.arenaServerIp;
    token->port = info.arenaServerPort;
    token->createdTime = info.startTime > 0 ? info.startTime : info.createdTime;  // who comes back is told how long they have fought
    token->randBoss = info.randBoss;
    token->randSeed = info.randSeed;
    return token;
}
void LiveRooms::TellWhoIsHired(const Room& room) const {
    const Arena_GameInfo& info = room.game->Info();
    std::vector<HiredHero> heroes;
    for (const auto& entry : info.entries) {
        if (!entry->isBot || Global::IsMyHeroBotTeamId(entry->id)) continue;  // those come for nothing
        for (const auto& hero : ArenaExtensions::GetAllActors(*entry))
            heroes.push_back({hero->_id, hero->teamId, hero->race, hero->grade, hero->awkLevel});
    }
    server.desk.SetHired(info.id, info.creatorId, std::move(heroes));
}
void LiveRooms::TellDesk(const Room& room) const {
    const Game& game = *room.game;
    const bool isOpen = game.State() != GameState::Destroy && !game.IsOver();
    const auto shown = game.State() <= GameState::Prepare ? std::make_shared<Arena_GameInfo>(game.Info()) : nullptr;
    if (shown) shown->entries.clear();  // those change here
    server.desk.SetRoom(game.Info().id, shown);
    for (const auto& entry : game.Info().entries) {
        if (entry->isBot) continue;
        const auto present = server.desk.Token(entry->id);
        if (!isOpen || entry->isRetired) server.desk.DropToken(entry->id, game.Info().id);
        else if (!present || present->gameId == game.Info().id) server.desk.SetToken(entry->id, TokenFor(room, entry->id));
    }
    for (const String& teamId : server.desk.TeamsIn(game.Info().id))  // they have set out without him whom they awaited
        if (!game.HasPlace(teamId)) server.desk.DropToken(teamId, game.Info().id);
}

// ---- what games ask ----

void LiveRooms::Introduce(Arena_GameEntryInfo& entry) {
    server.See(entry.id, [&entry](const TeamSchema& team) {
        entry.teamName = team.name;
        entry.guildId = team.guildId;
        entry.guildName = team.guild ? team.guild->name : Empty;
        entry.guildMark = team.guild ? team.guild->mark : 0;
        entry.mmr = team.dominion->mmr;
        entry.tier = team.dominion->tier;
    });
}
String LiveRooms::NameOfBot(const Game& game) {
    const auto& all = Neighbours::All();
    const auto isThere = [&game](const String& name) {
        return FindRow(game.Info().entries, &Arena_GameEntryInfo::teamName, name) != nullptr;
    };
    const size_t first = size_t(MersenneTwister::Range(0, int32_t(all.size()) - 1));
    for (size_t i = 0; i < all.size(); ++i)
        if (const String& name = all[(first + i) % all.size()]->name; !isThere(name)) return name;
    return Empty;
}
Ptr<Virtual::ActorInfo> LiveRooms::HeroOf(const String& teamId) { return server.Part<ChosenHeroes>().heroes.ValueOf(teamId); }
Ptr<Virtual::ActorInfo> LiveRooms::BotOf(const String& teamId) { return server.Part<ChosenHeroes>().hired.ValueOf(teamId); }
int32_t LiveRooms::HuntScoreOf(const Arena_GameInfo& room) {
    int32_t score = 0;
    if (GameType::IsWorldBoss(room.type))
        server.See(room.creatorId, [&](const TeamSchema& team) {
            const Accounts& accounts = server.Servers().GetAccounts();
            score = GreatBosses::ScoresOf(accounts, team._id, GameType::GetSubType(room.type))->GetScore(Now());
        });
    return score;
}
bool LiveRooms::UseReviveTicket(const Game& game, const Virtual::Actor& fallen) {
    return server.desk.UseTicket(fallen.TeamId(), game.Info().id, fallen.TotalDeath());
}

bool LiveRooms::UseLateReviveTicket(const Game& game, const Virtual::Actor& fallen) {
    if (UseReviveTicket(game, fallen)) return true;
    server.desk.EndSale(fallen.TeamId(), game.Info().id, fallen.TotalDeath());
    return false;
}

/// Unless he comes back in time.
void LiveRooms::SetPenalty(const Game& game, const String& teamId, int64_t until) const {
    if (IsRanked(game)) server.With(teamId, [until](TeamSchema& team) { team.dominion->escapePenaltyTime = until; });
}
void LiveRooms::OnLeave(const Game& game, const String& teamId) {
    if (!game.IsOver()) SetPenalty(game, teamId, Now() + game.Rule().escapePenaltyDuration);
}

void LiveRooms::OnEnd(const Game& game) {
    KeepResults(game, false);
    for (const auto& entry : game.Info().entries) {
        if (entry->isBot) continue;
        if (!game.WasAbsent(entry->id)) SetPenalty(game, entry->id, 0);
        if (GameType::IsDuel(game.Info().type))
            server.With(entry->id, [&](TeamSchema& team) {
                Accounts& accounts = server.Servers().GetAccounts();
                CountDuel(accounts, Now(), team, game.ResultFor(*entry));
                for (const auto& other : game.Info().entries) {
                    const auto neighbour = std::ranges::find(Neighbours::All(), other->teamName, &TeamSchema::name);
                    if (other->isBot && neighbour != Neighbours::All().end())  // who plays under another number than his own
                        CountDuelOfNeighbour(accounts, Now(), (*neighbour)->_id, game.ResultFor(*other));
                }
            });
        server.desk.DropToken(entry->id, game.Info().id);
    }
}

/// On the disk, for all of them together: whatever happens to these servers, each is paid once.
void LiveRooms::KeepResults(const Game& game, bool isPending) const {
    const auto info = std::make_shared<Arena_GameInfo>(game.Info());
    std::vector<std::pair<String, std::string>> results;
    for (auto& entry : info->entries) {
        entry = std::make_shared<Arena_GameEntryInfo>(*entry);
        entry->actorInfo = nullptr;
        entry->subActorInfos = Empty;
    }
    for (const auto& entry : info->entries) {
        if (entry->isBot) continue;
        const bool knows = game.HasGivenUp(entry->id) && !entry->isConnecting;  // he has gone, and how it has ended for him
        if (knows && !GameType::IsDominion(info->type)) continue;               // what his lamp has lost he is still told
        LiveResult result;
        result.room = info;
        result.isAbsent = game.WasAbsent(entry->id);
        result.state = int32_t(game.ResultFor(*entry));
        result.score = game.CalcGameScore(entry->id);
        const int64_t end = info->bossKillTime > 0 ? info->bossKillTime : Now();
        result.playTime = std::max<int64_t>(0, info->startTime > 0 ? end - info->startTime : 0);  // all may have left while they loaded
        for (const auto& actor : game.GetWorld().Actors()) {
            if (!actor->IsHero() || actor->TeamId() != entry->id) continue;
            const auto& tally = actor->tally;
            result.heroes.push_back(std::make_shared<LiveResult::Hero>(LiveResult::Hero{actor->Schema()._id, actor->RaceType(), tally.kill,
                                                                                        tally.death, tally.assist, tally.damageDealt,
                                                                                        tally.maxDamageDealt, tally.damageTaken}));
        }
        results.emplace_back(entry->id, ToJson(result));
    }
    server.Servers().Do([&](Caller& caller) {
        for (const auto& [teamId, result] : results) caller.GetAccounts().KeepResult(teamId, info->id, result, isPending);
    });
}

// ---- what people ask ----

namespace {

ResultCode Enter(const LiveCaller& caller, LiveRooms::Room& room, ArenaPacketId request, const std::string& data) {
    const LiveRooms& rooms = caller.server.Part<LiveRooms>();
    LiveSeat& seat = caller.server.Part<LiveSeats>().Sit(caller.peer, room);
    std::string reply;
    const ResultCode result = room.game->Take(seat, request, data, reply);
    caller.Answer(result, reply);
    room.game->Answered();
    if (result != ResultCode::Ok) return caller.server.Part<LiveSeats>().Leave(caller.peer), result;
    caller.server.Part<LiveSeats>().EndOthers(seat);
    if (!room.game->IsOver()) caller.server.desk.SetToken(caller.TeamId(), rooms.TokenFor(room, caller.TeamId()));
    rooms.TellDesk(room);
    return result;
}

const LiveAnswers<Protocol::ArenaLoginByTokenMsg> byToken(ArenaPacketId::NET_ARENA_LOGIN_BY_TOKEN_REQUEST,
                                                          [](const LiveCaller& caller, const auto& sent) {
                                                              if (!caller.server.LogIn(caller, sent.teamid(), sent.authkey()))
                                                                  return caller.Answer(ResultCode::Auth);
                                                              LiveRooms& rooms = caller.server.Part<LiveRooms>();
                                                              LiveRooms::Room* room = rooms.FindOf(caller.TeamId());
                                                              if (!room) room = rooms.FindOver(caller.TeamId());
                                                              if (!room) return caller.Answer(ResultCode::NoGame);
                                                              Enter(caller, *room, ArenaPacketId::NET_ARENA_LOGIN_BY_TOKEN_REQUEST,
                                                                    sent.SerializeAsString());
                                                          }, true);

/// Not where he would wait alone, as whoever had a list from before might, nor where only those who are invited may come.
bool LetsIn(const LiveCaller& caller, const Game& game) {
    const Arena_GameInfo& info = game.Info();
    if (game.HasPlace(caller.TeamId())) return true;
    const bool isHostGone = !ArenaExtensions::FindEntry(&info, info.creatorId);  // companies of the road are there without a line
    if (isHostGone && (game.IsDeserted() || (GameType::IsDuel(info.type) && info.isCustom))) return false;
    return !info.isPrivate || caller.server.desk.IsInvited(caller.TeamId(), info.id);
}

/// Whoever was asked there may come after others, or after they have set out.
bool HasRoomFor(const LiveCaller& caller, const Game& game) {
    const Arena_GameInfo& info = game.Info();
    if (game.HasPlace(caller.TeamId()) || ArenaExtensions::FindEntry(&info, caller.TeamId())) return true;  // his lent hero makes room
    return game.State() == GameState::Prepare && RoomRights::FreePlaces(info, game.Rule()) > 0;
}

/// Two who have asked each other along may set out to each other at once: whoever can't come in there is back in his own room.
LiveRooms::Room* FindForGuest(const LiveCaller& caller, const String& gameId) {
    LiveRooms& rooms = caller.server.Part<LiveRooms>();
    LiveRooms::Room* wanted = rooms.Find(gameId);
    const bool isLetIn = wanted && LetsIn(caller, *wanted->game);
    if (isLetIn && HasRoomFor(caller, *wanted->game)) return wanted;
    for (const auto& own : rooms.All()) {
        const Arena_GameInfo& info = own->game->Info();
        if (info.creatorId != caller.TeamId() || own->game->State() != GameState::Prepare) continue;
        if (wanted || std::ranges::any_of(info.entries, [&](const auto& entry) { return entry->id != caller.TeamId(); })) return own.get();
    }
    return isLetIn ? wanted : nullptr;  // it says itself why not
}

const LiveAnswers<Protocol::ArenaLoginByGameIdMsg> byGameId(
    ArenaPacketId::NET_ARENA_LOGIN_BY_GAMEID_REQUEST, [](const LiveCaller& caller, const auto& sent) {
        if (!caller.server.LogIn(caller, sent.teamid(), sent.authkey())) return caller.Answer(ResultCode::Auth);
        LiveRooms::Room* room = FindForGuest(caller, sent.gameid());
        if (!room) return caller.Answer(ResultCode::NoGame);
        if (room->game->Info().id != sent.gameid()) caller.server.desk.TakeJoin(caller.TeamId());  // a host pays for nobody else's raid
        Enter(caller, *room, ArenaPacketId::NET_ARENA_LOGIN_BY_GAMEID_REQUEST, sent.SerializeAsString());
    }, true);

}  // namespace
}  // namespace game
