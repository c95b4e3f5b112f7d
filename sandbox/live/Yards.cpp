/*
 * Keeps the places where people only walk about, one world for each, and answers the lobby's and
 * the house's requests about them. A login notes the wished channel on the peer. A later request
 * to enter finds or makes the yard, and Enter then seats the caller, picks a spot and adds his
 * hero, before the answer lists everybody there. Leave notes where he stood, and Enter reads that
 * when he returns. Step moves all yards on and drops those without a connection, so a reference to
 * a yard that nobody has joined mustn't be kept beyond the next Step. The last handlers open games
 * and list those that can still be joined.
 */
#include "sandbox/live/Yards.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/Messages.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/live/Companions.h"
#include "sandbox/live/Rooms.h"

namespace game {
namespace {

using namespace Arena;
using enum ArenaPacketId;
using Virtual::Actor;

constexpr size_t MostPeople = 40;  // in a channel, beside those who stroll there
constexpr float Around = 5;        // metres from the middle within which people arrive

/// Where somebody arrives: beside the others, not in them, and as far in front as there is room, for he wants to see them.
Vec2 FreeSpot(Virtual::World& world) {
    // The best of forty random tries is taken, so the work is bounded however crowded the yard is.
    // Even when no try has full room, the roomiest comes back.
    constexpr int Tries = 40;
    Vec2 best;
    std::pair<float, float> most{-1, 0};
    for (int i = 0; i < Tries; ++i) {
        // The square root spreads the spots evenly over the disc; without it they would crowd at
        // the middle. A draw of 0.25 gives 2.5 of the 5 metres, so a quarter of the spots fall
        // within half the radius, which is a quarter of the area.
        const float angle = world.Luck().NextFloat() * 6.2831853f, distance = Around * std::sqrt(world.Luck().NextFloat());
        const Vec2 spot{std::cos(angle) * distance, std::sin(angle) * distance};
        // Pairs compare by room first and by `y` only when the room is equal. The cap makes all
        // spots with enough room equal, so that `y` decides among them: were it 2, a spot with
        // room 3 and y 1 would lose to one with room 2 and y 4.
        const std::pair worth{std::min(Strollers::RoomAt(world, spot), Strollers::Room), spot.y};
        if (worth <= most) continue;
        most = worth;
        best = spot;
    }
    return best;
}

}  // namespace

// ---- the places ----

LiveYards::Yard::Yard(LiveYards& yards, int32_t channel, const String& guildId)
    : yards(yards),
      channel(channel),
      guildId(guildId),
      world(yards, 1),
      strollers(world, channel > 0 ? Strollers::InCommonYard : Strollers::InHouse, [this, &server = yards.server](int64_t now) {
          // `this->` is needed, since the bare name would mean the constructor's parameter, which
          // isn't captured. A channel asks for its own people. A square goes by the house of the
          // first connected team, and takes over the house's name and square on the way, so
          // changes of either show while people are there. With nobody connected the list is
          // empty.
          if (this->channel > 0) return Whereabouts::InChannel(this->channel, now);
          List<String> people = Empty;
          if (!world.Networks().empty())
              server.See(world.Networks()[0]->teamId, [&](const TeamSchema& team) {
                  if (!team.guild) return;
                  people = Whereabouts::InHouse(*team.guild, now);
                  strollers.houseName = team.guild->name;
                  strollers.ComeTo(team.guild->square);
              });
          return people;
      }) {}

// Both parts make the key: channels have an empty house id, squares have channel 0 and the id of
// their house. Null means that the place isn't open now, not that it can't exist.
LiveYards::Yard* LiveYards::Find(int32_t channel, const String& guildId) const {
    for (const auto& yard : yards)
        if (yard->channel == channel && yard->guildId == guildId) return yard.get();
    return nullptr;
}
LiveYards::Yard& LiveYards::Make(int32_t channel, const String& guildId) {
    if (Yard* yard = Find(channel, guildId)) return *yard;
    // Yards are held by pointer because the strollers' callback keeps `this` and seats refer to
    // their place: when the vector grows, only the pointers move.
    return *yards.emplace_back(std::make_unique<Yard>(*this, channel, guildId));
}
// Counts connections, not figures, so strollers take nobody's place. A channel that isn't open has
// room.
bool LiveYards::IsFull(int32_t channel) const {
    const Yard* yard = Find(channel, Empty);
    return yard && yard->world.Networks().size() >= MostPeople;
}
List<String> LiveYards::People() const {
    List<String> people = Empty;
    for (const auto& yard : yards)
        if (yard->channel > 0)
            for (const auto* network : yard->world.Networks()) people.push_back(network->teamId);
    return people;
}
LiveYards::Yard& LiveYards::Channel(int32_t wanted) {
    // A number out of range becomes 1 instead of an error; whoever wants it refused must ask
    // IsChannel first, as movePlaza does.
    if (!IsChannel(wanted)) wanted = 1;
    int32_t channel = wanted;
    // The wished channel is tried first, then all from 1 up. With 7 and 1 full and 2 free,
    // `channel` goes from 7 to 1 to 2 and stops there.
    for (int32_t i = 1; IsFull(channel) && i <= ChannelCount; ++i) channel = i;
    return Make(channel, Empty);
}
LiveYards::Yard& LiveYards::Square(const String& guildId) { return Make(0, guildId); }

void LiveYards::Step(int64_t now) {
    // The exchange stores `now` and yields the time of the step before. The gap is held between 0
    // and 250 ms: after a pause of 1000 ms the worlds move on by 0.25 s, and a clock set back
    // moves them by nothing. The strollers get the clock's time itself.
    const float seconds = float(std::clamp<int64_t>(now - std::exchange(lastStep, now), 0, 250)) / 1000;
    for (const auto& yard : yards) {
        yard->strollers.Step(now);
        yard->world.Update(seconds);
    }
    // Done after the loop, as erasing within it would upset the iteration. The strollers of an
    // empty yard go with it, and the next visitor gets a new one. Remembered spots live on in
    // `stood`, outside the yards.
    std::erase_if(yards, [](const auto& yard) { return yard->world.Networks().empty(); });
}

Ptr<Virtual::ActorInfo> LiveYards::HeroOf(const String& teamId) { return server.Part<ChosenHeroes>().heroes.ValueOf(teamId); }

// ---- people ----

bool LiveYards::Enter(const LiveCaller& caller, Yard& yard) {
    // Asked before anything is changed, so whoever has no hero keeps the seat that he has.
    const Ptr<Virtual::ActorInfo> hero = HeroOf(caller.TeamId());
    if (!hero) return false;
    Virtual::ActorTraits traits;
    traits.teamFlag = int32_t(TeamFlagType::Red);
    // The key under which a spot is remembered. Channel 3 gives "3 ", and a house g1 on square 5
    // gives "0 g1 5". Once that house has moved to square 6 the keys differ, and the old spot no
    // longer counts.
    String here = Format("{0} {1}", yard.channel, yard.guildId);
    server.See(caller.TeamId(), [&](const TeamSchema& team) {
        if (team.guild && yard.channel == 0) here += Format(" {0}", team.guild->square);  // houses move
        traits.name = team.name;
        traits.guildName = team.guild ? team.guild->name : Empty;
        const Ptr<ItemSchema> pet = team.FindItemById(team.repPetId);
        const ItemData* data = pet ? pet->CachedItemData() : nullptr;
        traits.petRace = data ? data->petRaceType : 0;
    });
    // The team's id is written into a copy, so the chosen hero's own record stays as it is.
    const auto schema = hero->schema->Clone();
    schema->teamId = caller.TeamId();
    // The seats are settled before `stood` is read, so a spot that Yard::Leave notes meanwhile
    // already counts below.
    LiveSeat& seat = server.Part<LiveSeats>().Sit(caller.peer, yard);
    server.Part<LiveSeats>().EndOthers(seat);
    constexpr float Least = 1;  // somebody else may stand there now
    Stood& last = stood[caller.TeamId()];
    // He gets his old spot only in the same place, before the time is up, and with a metre free
    // around it. A team that is here for the first time has an empty key and time 0, and so gets a
    // free spot.
    const bool isBack = last.yard == here && server.Now() < last.until && Strollers::RoomAt(yard.world, last.spot) >= Least;
    traits.startPos = isBack ? last.spot : FreeSpot(yard.world);
    last.yard = here;
    // While he is here the old spot has run out; only Leave gives it a new time.
    last.until = 0;
    // The figure is added before he joins, so the news goes to those already there. He himself
    // learns of everybody, his own hero included, from the list in the answer.
    yard.world.AddActor(std::make_shared<Actor>(yard.world, std::move(traits), schema), true);  // the others hear it
    yard.world.Join(seat);
    return true;
}

void LiveYards::Yard::Leave(LiveSeat& from) {
    world.Leave(from);
    constexpr int64_t Kept = 600'000;  // ms
    // Walks over a copy, because RemoveActor changes the world's own list.
    for (const auto& actor : std::vector(world.Actors())) {
        if (actor->TeamId() != from.teamId) continue;
        Stood& last = yards.stood[from.teamId];
        // The position has to be read before the actor is removed. The key stays as Enter wrote
        // it. Whoever leaves at 1,000,000 ms finds his spot kept until 1,600,000, which is ten
        // minutes.
        last.spot = actor->Pos();
        last.until = yards.Now() + Kept;
        world.RemoveActor(*actor, true);
    }
}

/// What people may do there: walk, and show something.
ResultCode LiveYards::Yard::Take(LiveSeat& from, ArenaPacketId request, const std::string& data, std::string&) {
    // Only the requests named here reach the world; whatever else a battle would take is an Error.
    // The check passed along lets a team command its own figures alone: for another's the result
    // is NoControl.
    switch (request) {
        case NET_ACTOR_EXEC_CMD:
        case NET_ACTOR_MOVE_REQUEST:
        case NET_ACTOR_STOP_REQUEST:
        case NET_ACTOR_SHOW_EMOTICON_REQUEST:
        case NET_ACTOR_SHOW_MEDAL_REQUEST:
        case NET_ACTOR_CHANGE_ANIMATION_STATE_REQUEST:
            return world.Take(from, request, data, [&from](const Actor& actor) {
                return actor.TeamId() == from.teamId ? ResultCode::Ok : ResultCode::NoControl;
            });
        default:
            return ResultCode::Error;
    }
}

// ---- what is asked at the gate ----

namespace {

/// 0 for whoever is in none.
int32_t ChannelOf(const LiveCaller& caller) {
    const LiveSeat* seat = caller.server.Part<LiveSeats>().Find(caller.peer);
    // The cast of a pointer yields null, not an exception, when the seat is in some other kind of
    // place, such as a room. A house's square gives 0 as well, since that is its channel.
    const auto* yard = seat ? dynamic_cast<const LiveYards::Yard*>(&seat->place) : nullptr;
    return yard ? yard->channel : 0;
}

/// The key fits, and both sides go by the same rules: else nothing that he asks on this line is answered.
template <class Login>
ResultCode Opens(const LiveCaller& caller, const Login& sent) {
    // The version is compared first, so whoever has other rules hears of that even if his key is
    // wrong, and isn't logged in.
    if (sent.ver() != BalanceManager::Version()) return ResultCode::BalanceVersion;
    return caller.server.LogIn(caller, sent.teamid(), sent.authkey()) ? ResultCode::Ok : ResultCode::Auth;
}

const LiveAnswers<Protocol::LobbyLoginMsg> enterLobby(NET_LOBBY_LOGIN_REQUEST, [](const LiveCaller& caller, const auto& sent) {
    // Only noted here; enterPlaza reads it later. A number out of range leaves the peer's channel
    // as it was.
    if (LiveYards::IsChannel(sent.plazaid())) caller.peer->channel = sent.plazaid();
    caller.Answer(Opens(caller, sent), Protocol::LobbyLoginAckMsg());
}, true);
const LiveAnswers<Protocol::GuildLoginMsg> enterGuild(NET_GUILD_LOGIN_REQUEST, [](const LiveCaller& caller, const auto& sent) {
    bool isMember = false;
    if (const ResultCode result = Opens(caller, sent); result != ResultCode::Ok) return caller.Answer(result);
    // Membership is read from the team's own record, and the id that was sent must match it. If no
    // record is seen, `isMember` stays false and the answer is Auth.
    caller.server.See(caller.TeamId(), [&](const TeamSchema& team) { isMember = !team.guildId.empty() && team.guildId == sent.guildid(); });
    caller.Answer(isMember ? ResultCode::Ok : ResultCode::Auth, Protocol::GuildLoginAckMsg());
}, true);

void AnswerWithYard(const LiveCaller& caller, LiveYards::Yard& yard) {
    if (!caller.server.Part<LiveYards>().Enter(caller, yard)) return caller.Answer(ResultCode::NoActor);
    caller.server.Part<Companions>().Welcome();
    // Noted after entering, as Channel may have chosen another than the wished one. Games that he
    // creates later carry this number.
    caller.peer->channel = yard.channel;
    Protocol::EnterPlazaAckMsg answer;
    answer.set_servername(LiveYards::ServerName);
    answer.set_plazaid(yard.channel);
    for (const auto& actor : yard.world.Actors()) actor->FillInfo(*answer.add_actors());
    caller.Answer(ResultCode::Ok, answer);
}
const LiveAnswers<Protocol::EnterPlazaMsg> enterPlaza(NET_LOBBY_ENTER_PLAZA_REQUEST, [](const LiveCaller& caller, const auto&) {
    AnswerWithYard(caller, caller.server.Part<LiveYards>().Channel(caller.peer->channel));
});
const LiveAnswers<Protocol::MovePlazaMsg> movePlaza(NET_LOBBY_MOVE_PLAZA_REQUEST, [](const LiveCaller& caller, const auto& sent) {
    LiveYards& yards = caller.server.Part<LiveYards>();
    // The range has to be checked first: ChannelOf gives 0 to whoever is in no channel, so a sent
    // 0 would otherwise be taken for the same plaza. A full channel is refused here, whereas
    // enterPlaza leads on to another.
    if (!LiveYards::IsChannel(sent.plazaid())) return caller.Answer(ResultCode::Error);
    if (ChannelOf(caller) == sent.plazaid()) return caller.Answer(ResultCode::SamePlaza);
    if (yards.IsFull(sent.plazaid())) return caller.Answer(ResultCode::PlazaIsFull);
    AnswerWithYard(caller, yards.Channel(sent.plazaid()));
});
const LiveAnswers<Protocol::LeavePlazaMsg> leavePlaza(NET_LOBBY_LEAVE_PLAZA_REQUEST, [](const LiveCaller& caller, const auto&) {
    caller.server.Part<LiveSeats>().Leave(caller.peer);
    caller.Answer(ResultCode::Ok);
});

const LiveAnswers<Protocol::EnterGuildSquareMsg> enterSquare(NET_GUILD_ENTER_SQUARE_REQUEST, [](const LiveCaller& caller, const auto&) {
    String guildId;
    caller.server.See(caller.TeamId(), [&guildId](const TeamSchema& team) { guildId = team.guildId; });
    // Covers a team without a house in both spellings, and one whose record wasn't seen. Without
    // this, all of them would meet in one square under the same id.
    if (guildId.empty() || guildId == NilId) return caller.Answer(ResultCode::Auth);
    LiveYards::Yard& yard = caller.server.Part<LiveYards>().Square(guildId);
    if (!caller.server.Part<LiveYards>().Enter(caller, yard)) return caller.Answer(ResultCode::NoActor);
    // The peer's channel is left alone here, so enterPlaza afterwards leads back to the channel
    // that he came from.
    Protocol::EnterGuildSquareAckMsg answer;
    answer.set_servername(LiveYards::ServerName);
    for (const auto& actor : yard.world.Actors()) actor->FillInfo(*answer.add_actors());
    caller.Answer(ResultCode::Ok, answer);
});
const LiveAnswers<Protocol::LeaveGuildSqureMsg> leaveSquare(NET_GUILD_LEAVE_SQUARE_REQUEST, [](const LiveCaller& caller, const auto&) {
    caller.server.Part<LiveSeats>().Leave(caller.peer);
    caller.Answer(ResultCode::Ok);
});

// ---- games, as the lobby knows them ----

/// Whoever has left a room before its battle isn't sent back there: he may look for another.
const LiveAnswers<Protocol::GetTokenMsg> getToken(NET_LOBBY_GET_TOKEN_REQUEST, [](const LiveCaller& caller, const auto&) {
    Protocol::GetTokenAckMsg answer;
    LiveRooms& rooms = caller.server.Part<LiveRooms>();
    // A token is sent only if he is in a room and the desk has one for him too. Otherwise the
    // answer is still Ok, and the missing token says that no game waits.
    if (const LiveRooms::Room* room = rooms.FindOf(caller.TeamId()); room && caller.server.desk.Token(caller.TeamId()))
        ArenaProtocolConverter::ConvertToPb(*rooms.TokenFor(*room, caller.TeamId()), *answer.mutable_token());
    caller.Answer(ResultCode::Ok, answer);
});
void CreateGame(const LiveCaller& caller, const Protocol::CreateCustomGameMsg& sent) {
    Arena_GameToken token;
    // `token` is filled by Open and is read only after Ok; any other result goes to the caller as
    // it is.
    const ResultCode result = caller.server.Part<LiveRooms>().Open(caller.TeamId(), sent, caller.peer->channel, token);
    if (result != ResultCode::Ok) return caller.Answer(result);
    Protocol::CreateCustomGameAckMsg answer;
    ArenaProtocolConverter::ConvertToPb(token, *answer.mutable_token());
    caller.Answer(result, answer);
}
const LiveAnswers<Protocol::CreateCustomGameMsg> createGame(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, CreateGame);
const LiveAnswers<Protocol::GetGameListMsg> getGames(NET_LOBBY_GET_GAME_LIST_REQUEST, [](const LiveCaller& caller, const auto&) {
    Protocol::GetGameListAckMsg answer;
    for (const auto& room : caller.server.Part<LiveRooms>().All()) {
        const Arena_GameInfo& info = room->game->Info();
        const bool isFull = int32_t(info.entries.size()) >= room->game->Rule().maxEntryNum;
        const bool isKeptOut = info.kickList.Contains(caller.TeamId());
        // Listed is only what this caller could join now: open to all, with a free place, still
        // preparing, with somebody in it, and not one that he was kicked from.
        if (info.isPrivate || isFull || isKeptOut || room->game->State() != GameState::Prepare || info.entries.empty()) continue;
        auto& one = *answer.add_list();
        one.set_id(info.id);
        one.set_type(info.type);
        one.set_creatorid(info.creatorId);
        one.set_creatorname(info.creatorName);
        one.set_creatorlevel(info.creatorLevel);
        one.set_creatorracetype(info.creatorRaceType);
        // The costume comes from the creator's own entry, and only while his hero is of the race
        // that the room was announced with. If he has left or changed heroes, the field stays
        // unset.
        for (const auto& entry : info.entries)
            if (entry->id == info.creatorId && entry->actorInfo && entry->actorInfo->race == info.creatorRaceType)
                one.set_creatorcostume(entry->actorInfo->costume);
        one.set_creatorguildname(info.creatorGuildName);
        one.set_creatorguildmark(info.creatorGuildMark);
        one.set_lobbyservername(info.lobbyServerName);
        one.set_plazaid(info.plazaId);
        one.set_ip(info.arenaServerIp);
        one.set_port(info.arenaServerPort);
        one.set_createdtime(info.createdTime);
        one.set_reqbattlepower(info.reqBattlePower);
        one.set_randseed(info.randSeed);
        one.set_randboss(info.randBoss);
        one.set_sourceid(info.sourceId);
    }
    caller.Answer(ResultCode::Ok, answer);
});

}  // namespace
}  // namespace game
