/*
 * Plays through the life of rooms, yards, matchings and battles as players would, and checks what
 * they are told. A Player speaks to two servers: Say and Hear go over a line to the live server,
 * Ask puts a request to the game server. After Connect a line leads into the yard with Visit or
 * into a room with Join or Return; Choose, Ready and Enter then lead into battle, and
 * EndArenaBattle fetches the result. The servers work beside the test, so a notice heard or a Say
 * answered is also the point from which something is known to have happened. SyncTick moves the
 * clock, so that waiting lines, battles and patience run out at once.
 */
#include <array>
#include <cmath>
#include <future>
#include <limits>

#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "engine/render/Renderer.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RoadNames.h"
#include "sandbox/live/Rooms.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/DuelRequests.h"
#include "tests/sandbox/LivePlayer.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace Arena;
using enum ArenaPacketId;
using live::Player;

// Adds nothing of its own and gives the tests their name. GoogleTest makes a new one for each
// test; sandbox, home and made, which the tests use, come with the base.
class LiveRoomsTest : public ServerFixture {};

/// Fields with numbers at the end of what there is, with words that mean something here, and sometimes cut off.
std::string Noise(MersenneTwister& luck, const std::vector<String>& words) {
    // Each round of the loop appends one protobuf field, a tag and then a value in the form that
    // its wire type asks for. No round at all is possible too, which gives an empty message. There
    // must be at least one word, or the index into them has no valid range.
    std::string bytes;
    // Copies the bytes as they lie in memory, so the argument's type decides the width: eight for
    // an int64_t, four for an int32_t or a float. Protobuf wants them little-endian, which holds
    // on a little-endian machine.
    const auto fixed = [&bytes](auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    for (int fields = luck.Next(0, 6); fields > 0; --fields) {
        enum Wire { Varint, Fixed64, Text, Fixed32 = 5 };
        // The enum has protobuf's own numbers, among which Fixed32 is 5, so the random number
        // picks from the array and isn't a wire type itself: 3 gives Fixed32.
        const Wire wire = std::array{Varint, Fixed64, Text, Fixed32}[size_t(luck.Next(0, 3))];
        // The field's number stands above the three bits of the wire type. With numbers up to 15
        // the tag stays one byte: 15 << 3 | 5 is 125, and a varint needs a second byte from 128
        // on.
        bytes += char(luck.Next(1, 15) << 3 | wire);
        switch (wire) {
            case Varint:
                // Either 127, the largest varint of one byte, or ten bytes with all 64 bits set:
                // nine times seven ones make 63, and the last byte adds the 64th. Read as a signed
                // number that is -1.
                bytes += luck.Next(0, 1) ? std::string("\x7f") : std::string(9, '\xff') + '\1';
                break;
            case Fixed64:
                fixed(std::array{INT64_MIN, INT64_MAX, int64_t(-1), int64_t(1)}[size_t(luck.Next(0, 3))]);
                break;
            case Fixed32:
                // The same four bytes are a whole number or a float depending on the field that
                // reads them, so extremes of both kinds are drawn, infinity and NaN among them.
                if (luck.Next(0, 1)) fixed(std::array{INT32_MIN, INT32_MAX, -1, 1, 3, 1000}[size_t(luck.Next(0, 5))]);
                else fixed(std::array{std::numeric_limits<float>::infinity(), std::nanf(""), 1e30f, -1e30f}[size_t(luck.Next(0, 3))]);
                break;
            case Text: {
                const std::string word(words[size_t(luck.Next(0, int32_t(words.size()) - 1))].View());
                // The length goes into a single byte, which is right for words of fewer than 128
                // bytes. A char plus a std::string is a string, so the length is put before the
                // text.
                bytes += char(word.size()) + word;
            }
        }
    }
    // One message in four is cut at a random length between nothing and the whole, so it may end
    // within a tag, a number or a word.
    if (luck.Next(0, 3) == 0) bytes.resize(size_t(luck.Next(0, int32_t(bytes.size()))));
    return bytes;
}

}  // namespace

// Leads one raid from its opening to its result, with hired heroes, a broken line and a way back.
// The steps build on one another: a step moved elsewhere would meet another state.
TEST_F(LiveRoomsTest, TwoCompaniesFightSideBySideAndOneComesBack) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    bo.readsKorean = true;
    anna.Connect();
    bo.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    Protocol::CreateCustomGameAckMsg opened;
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid, &opened), ResultCode::Ok);

    // The room was ordered from the yard. She goes into it over a new line, and Return finds the
    // room that is kept for her.
    anna.Connect();
    EXPECT_EQ(anna.Return(), ResultCode::Ok);
    // A refused Join doesn't cost him his line: the next one goes over the same connection.
    EXPECT_EQ(bo.Join("nowhere"), ResultCode::NoGame);
    EXPECT_EQ(bo.Join(opened.token().gameid()), ResultCode::Ok);
    EXPECT_EQ(anna.Choose(), ResultCode::Ok);
    EXPECT_EQ(bo.Choose(), ResultCode::Ok);
    EXPECT_EQ(anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Error) << "she has hired nobody";
    const Ptr<TeamSchema> friendly = Neighbours::All()[0];
    // Whom she hires is settled at the game server first, and the request to the live server then
    // brings him in. The same request was refused just before, when nothing had been settled.
    anna.Ask<GameRequest::SetUserBotActorInfo>({friendly->_id, friendly->actors[0]->_id, 1, false});
    EXPECT_EQ(anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Ok);
    EXPECT_EQ(anna.Hear<Protocol::AddBotNotifyMsg>(NET_ARENA_ADD_BOT_NOTIFY).teamname(), friendly->name);
    // One arrival, told in two languages: bo reads Korean and gets the name from RoadNames, anna
    // gets it as it stands in the schema.
    EXPECT_EQ(bo.Hear<Protocol::AddBotNotifyMsg>(NET_ARENA_ADD_BOT_NOTIFY).teamname(), RoadNames::InKorean(friendly->name));
    const Ptr<ActorSchema> second = sandbox->GetAccounts().Load(anna.teamId)->actors[1];  // the first is her hero's double
    // Her own second hero comes in under a freshly made team id, with true at the end where the
    // neighbour had false.
    anna.Ask<GameRequest::SetUserBotActorInfo>({Global::CreateRandomMyHeroBotTeamId(), second->_id, 1, true});
    EXPECT_EQ(anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Ok);
    EXPECT_EQ(anna.Hear<Protocol::AddBotNotifyMsg>(NET_ARENA_ADD_BOT_NOTIFY).teamname(), "anna") << "no company of strangers";
    EXPECT_EQ(bo.Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
    EXPECT_EQ(anna.Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
    bo.Hear<Protocol::GameReadyNotifyMsg>(NET_ARENA_GAME_READY);
    Protocol::GetWorldInfoAckMsg world;
    EXPECT_EQ(bo.Say(NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &world), ResultCode::Ok);
    // Two players, the hired neighbour and anna's second hero make four. The boss appears when
    // they enter, which is why the same question gives five further down.
    EXPECT_EQ(world.actors_size(), 4);
    // Taken before they enter, so that a token written for the battle is at least this young,
    // while one from the time in the room is older.
    const int64_t entered = Now();
    EXPECT_EQ(anna.Say(NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Say(NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Hear<Protocol::ActorAppearNotifyMsg>(NET_ACTOR_APPEAR_NOTIFY).info().type(), int32_t(NetActorType::Boss));

    // The line breaks in the middle of it. The game server knows where he belongs.
    bo.Hang();
    // Once she has heard this, the live server has noticed the broken line, and the game server
    // can be asked for his way back.
    EXPECT_EQ(anna.Hear<Protocol::PlayerDisconnectNotifyMsg>(NET_ARENA_PLAYER_DISCONNECT).teamid(), bo.teamId);
    // The answer holds the token as a JSON text of its own, hence the second reading. It is a
    // lambda because the loop below asks again until the token is young enough.
    const auto wayBack = [&bo] { return FromJson<Arena_GameToken>(bo.Ask<GameRequest::GetArenaToken>({})->token.View()); };
    auto back = wayBack();
    EXPECT_EQ(back->gameId, opened.token().gameid());
    while (back->createdTime < entered && Now() < entered + 10'000) back = wayBack();  // until the desk has heard that they fight
    EXPECT_GE(back->createdTime, entered) << "he is told how long they fight, and not how long they have waited";
    // He goes to the yard first and asks for a raid that doesn't exist. His place in the running
    // battle must outlast that, as Return and the five actors then show.
    bo.Connect();
    ASSERT_EQ(bo.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg unknown;
    unknown.set_type(GameType::Make(GameCategoryType::Raid, 1, 99));
    EXPECT_EQ(bo.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, unknown), ResultCode::NoGameInfo) << "and costs him nothing";
    bo.Connect();
    EXPECT_EQ(bo.Return(), ResultCode::Ok);
    EXPECT_EQ(bo.Say(NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &world), ResultCode::Ok);
    EXPECT_EQ(world.actors_size(), 5);
    // A command names the actor it is for, and the server has given out the ids, so his is looked
    // up by team. Anna then hears the command with that same id.
    Protocol::ExecCmd walk;
    for (const auto& actor : world.actors())
        if (actor.schema().teamid() == bo.teamId) walk.set_id(actor.id());
    walk.add_move()->set_x(1);
    walk.add_orders(1);
    walk.add_orders(0);
    EXPECT_EQ(bo.Say(NET_ACTOR_EXEC_CMD, walk), ResultCode::Ok);
    EXPECT_EQ(anna.Hear<Protocol::ExecCmd>(NET_ACTOR_EXEC_CMD).id(), walk.id());

    // Both give up. How it ended stands at the game server, for each once.
    EXPECT_EQ(anna.Say(NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Say(NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), int32_t(GameResultState::Defeat));
    // With the battle over there is nothing to lead him back into, so the token is empty.
    EXPECT_EQ(bo.Ask<GameRequest::GetArenaToken>({})->token, "");
    const auto end = bo.Ask<GameRequest::EndArenaBattle>({});
    EXPECT_EQ(end->gameType, raid.type());
    // ASSERT, because the next line reads the first element. The result lists his own hero alone,
    // neither anna's nor the hired ones.
    ASSERT_EQ(end->actors.size(), 1u);
    EXPECT_EQ(end->actors[0]->_id, bo.heroId);
    // The first question has taken the result away, so the second is refused.
    EXPECT_THROW(bo.Ask<GameRequest::EndArenaBattle>({}), Refusal);
}

// Checks that a duel is written down for winner and loser, though bo has hung up before anna hears
// of her victory, and that the day's counts end at the server's midnight while the totals stay.
TEST_F(LiveRoomsTest, ADuelCountsForBothAlsoForWhoeverHasGivenUpAndGone) {
    TimeUtil::SetServerTimeZoneOffset(9 * PlanSchemaUtil::OneHour);
    // Finds a midnight, nine hours east, that still lies ahead. The start of the UTC day plus 39
    // hours is 15:00 UTC on the next day, which is 0:00 there. At 20:00 UTC that is 19 hours away,
    // whereas 15 hours instead of 39 would give a time already past. At least 15 hours remain
    // whatever the time is, so the clock isn't turned back even with the hour taken off next.
    const int64_t midnight = Now() / PlanSchemaUtil::OneDay * PlanSchemaUtil::OneDay + 39 * PlanSchemaUtil::OneHour;
    TimeUtil::SyncTick(midnight - PlanSchemaUtil::OneHour);
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    anna.Connect();
    bo.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg duel;
    duel.set_type(GameType::Duel);
    // Knowing the id isn't enough for a private room: bo's first Join gets the same answer as for
    // a room that doesn't exist, and the second succeeds once he is invited.
    duel.set_isprivate(true);
    Protocol::CreateCustomGameAckMsg opened;
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, duel, &opened), ResultCode::Ok);
    anna.Connect();
    EXPECT_EQ(anna.Return(), ResultCode::Ok);
    EXPECT_EQ(bo.Join(opened.token().gameid()), ResultCode::NoGame) << "nobody has asked him";
    anna.Ask<GameRequest::SendArenaInvitation>({opened.token().gameid(), {bo.teamId}});
    EXPECT_EQ(bo.Join(opened.token().gameid()), ResultCode::Ok);
    for (Player* one : {&bo, &anna}) {
        EXPECT_EQ(one->Choose(), ResultCode::Ok);
        EXPECT_EQ(one->Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
    }
    // A loop of its own, so that both have said they are ready before either enters.
    for (Player* one : {&bo, &anna}) EXPECT_EQ(one->Say(NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Say(NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    bo.Hang();
    EXPECT_EQ(anna.Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), int32_t(GameResultState::Victory));

    // Gives duels won and lost today, then won and lost in all: {1, 0, 1, 0} is a single duel, won
    // today.
    const auto record = [&](const Player& of) {
        const auto told = anna.Ask<GameRequest::GetDuelInfo>({of.teamId});
        return List<int32_t>{told->todayWin, told->todayLose, told->totalWin, told->totalLose};
    };
    EXPECT_EQ(record(anna), List<int32_t>({1, 0, 1, 0}));
    EXPECT_EQ(record(bo), List<int32_t>({0, 1, 0, 1}));
    // The hour that was left passes. Bo's loss of today goes from 1 to 0, and the one in his total
    // remains.
    TimeUtil::SyncTick(midnight);
    EXPECT_EQ(record(bo), List<int32_t>({0, 0, 0, 1}));
    // Signing in hands out the record too, so it must also have gone over to the new day: nothing
    // won today, one duel in all.
    const String signIn =
        sandbox->Ask(GameRequest::LoginTeam::Path, Empty, ToJson(GameRequest::LoginTeam::RequestData{1, "anna", "secret", "", "anna"}));
    const Ptr<DuelSchema> own = FromJson<GameRequest::LoginTeam::ResponseData>(signIn)->duel;
    EXPECT_EQ(List<int32_t>({own->todayWin, own->totalWin}), List<int32_t>({0, 1}));
}

// Takes two players through the waiting line for a ranked game: queue, matching, acceptance, token
// and room.
TEST_F(LiveRoomsTest, WhoeverLooksForAGameFindsSomebodyInTime) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    Protocol::EnterPlazaAckMsg yard;
    Protocol::StartMatchmakingMsg look;
    look.set_gametype(GameType::DominionRank);
    for (Player* one : {&anna, &bo}) {
        one->Connect();
        ASSERT_EQ(one->Visit(yard), ResultCode::Ok);
        EXPECT_EQ(one->Say(NET_LOBBY_ACCEPT_MATCHING_REQUEST), ResultCode::NoMatchingInfo);
        EXPECT_EQ(one->Say(NET_LOBBY_START_MATCH_MAKING_REQUEST, look), ResultCode::Ok);
    }
    // There is no waiting line for duels. The refusal leaves her in the line where she stands, for
    // the matching below still counts two.
    look.set_gametype(GameType::Duel);
    EXPECT_EQ(anna.Say(NET_LOBBY_START_MATCH_MAKING_REQUEST, look), ResultCode::NoWaitingLine);
    // After these 31 seconds the line makes its matching, and nobody has to wait them out.
    TimeUtil::SyncTick(Now() + 31'000);
    for (Player* one : {&anna, &bo}) {
        // Heard before accepting, since an acceptance that comes before the matching gets
        // NoMatchingInfo, as above.
        EXPECT_EQ(one->Hear<Protocol::MatchingCreatedNotifyMsg>(NET_LOBBY_MATCHING_CREATED).info().entries_size(), 2);
        EXPECT_EQ(one->Say(NET_LOBBY_ACCEPT_MATCHING_REQUEST), ResultCode::Ok);
    }
    anna.Hear<Protocol::MatchingSuccessNotifyMsg>(NET_LOBBY_MATCHING_SUCCEED);
    Protocol::GetTokenAckMsg token;
    EXPECT_EQ(anna.Say(NET_LOBBY_GET_TOKEN_REQUEST, Protocol::GetTokenMsg(), &token), ResultCode::Ok);
    EXPECT_EQ(token.token().type(), GameType::DominionRank);
    anna.Connect();
    EXPECT_EQ(anna.Return(), ResultCode::Ok);
}

/// She would keep her lamp by hanging up whenever a game goes badly.
TEST_F(LiveRoomsTest, WhoeverLeavesARankedGameInWhichNobodyElsePlaysHasLostIt) {
    Player anna(*sandbox, "anna");
    anna.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::StartMatchmakingMsg look;
    look.set_gametype(GameType::DominionRank);
    EXPECT_EQ(anna.Say(NET_LOBBY_START_MATCH_MAKING_REQUEST, look), ResultCode::Ok);
    // Nobody else stands in the line, and yet a matching comes after the same 31 seconds. So she
    // can be alone in a ranked game.
    TimeUtil::SyncTick(Now() + 31'000);
    anna.Hear<Protocol::MatchingCreatedNotifyMsg>(NET_LOBBY_MATCHING_CREATED);
    EXPECT_EQ(anna.Say(NET_LOBBY_ACCEPT_MATCHING_REQUEST), ResultCode::Ok);
    anna.Hear<Protocol::MatchingSuccessNotifyMsg>(NET_LOBBY_MATCHING_SUCCEED);
    anna.Connect();
    EXPECT_EQ(anna.Return(), ResultCode::Ok);
    EXPECT_EQ(anna.Choose(), ResultCode::Ok);
    EXPECT_EQ(anna.Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
    anna.Enter();
    // The battle must have begun before she hangs up, for it is the loss of a begun game that is
    // checked here.
    anna.Hear<Protocol::GameStartNotifyMsg>(NET_ARENA_GAME_START);
    anna.Hang();
    // Asks again and again until the condition holds for her room. The look is posted to the live
    // server, to which the room belongs, and not taken from the test's own thread. Waiting for the
    // future keeps alive what the posted call holds by reference.
    const auto waitUntil = [&](auto is) {
        for (bool isSo = false; !isSo;) {
            std::promise<bool> seen;
            sandbox->Live().Post([&] { seen.set_value(is(sandbox->Live().Part<LiveRooms>().FindOf(anna.teamId))); });
            isSo = seen.get_future().get();
        }
    };
    // The room must have noted since when it is empty before the clock moves. Otherwise it would
    // note the later time, and its patience would still lie ahead.
    waitUntil([](const LiveRooms::Room* game) { return game && game->lonelySince != 0; });
    TimeUtil::SyncTick(Now() + LiveRooms::PatienceWithBattles + 1000);
    // Null means that the room is gone. Not until then is the result asked for.
    waitUntil([](const LiveRooms::Room* game) { return !game; });
    EXPECT_EQ(anna.Ask<GameRequest::EndArenaBattle>({.checkLostAndFound = false})->result, int32_t(GameResultState::Defeat));
}

// Fills one channel with forty guests and sends one more, then uses the crowd to check moves
// between channels, who may speak for an actor, and that blows do nothing in the yard.
TEST_F(LiveRoomsTest, AYardHasRoomForFortyAndChannelsForMore) {
    std::vector<std::unique_ptr<Player>> people;
    int32_t own = 0;
    for (int i = 0; i < 41; ++i) {
        people.push_back(std::make_unique<Player>(*sandbox, "guest " + std::to_string(i)));
        people.back()->Connect();
        Protocol::EnterPlazaAckMsg yard;
        ASSERT_EQ(people.back()->Visit(yard), ResultCode::Ok);
        // Guests 0 to 39 come to channel 1; number 40 finds it full and comes to channel 2.
        EXPECT_EQ(yard.plazaid(), i < 40 ? 1 : 2);
        // Whoever arrives stands last in the list he is sent, so those before him were there
        // already.
        const auto& arrived = yard.actors(yard.actors_size() - 1);
        // The distance is asked for with the first five arrivals, against each actor who stands
        // there before them.
        for (int other = 0; i < 5 && other + 1 < yard.actors_size(); ++other)
            EXPECT_GT(std::hypot(arrived.x() - yard.actors(other).x(), arrived.z() - yard.actors(other).z()), 1.2f)
                << "nobody stands in him";
        int guests = 0;  // among those who stroll there
        for (const auto& actor : yard.actors())
            for (const auto& guest : people) {
                if (actor.schema().teamid() != guest->teamId) continue;
                ++guests;
                // Keeps the second guest's actor, as his own list names it, for the medal and the
                // blow further down.
                if (i == 1 && guest == people[1]) own = actor.id();
            }
        // Guest number 7 counts eight, himself included. Number 40 is the first in channel 2 and
        // counts one.
        EXPECT_EQ(guests, i < 40 ? i + 1 : 1);
    }
    Player &first = *people[0], &second = *people[1], &last = *people[40];
    const auto move = [](Player& who, int32_t channel) {
        Protocol::MovePlazaMsg message;
        message.set_plazaid(channel);
        Protocol::EnterPlazaAckMsg yard;
        return who.Say(NET_LOBBY_MOVE_PLAZA_REQUEST, message, &yard);
    };
    // The last guest is in channel 2, so asking for it again is refused, and channel 1 still has
    // its forty.
    EXPECT_EQ(move(last, 2), ResultCode::SamePlaza);
    EXPECT_EQ(move(last, 1), ResultCode::PlazaIsFull);
    // The medal is for the second guest's actor. The first has no say over it; when its owner
    // asks, the first is told of it.
    Protocol::ShowMedalMsg medal;
    medal.set_id(own);
    medal.set_type(67108866);
    EXPECT_EQ(first.Say(NET_ACTOR_SHOW_MEDAL_REQUEST, medal), ResultCode::NoControl);
    EXPECT_EQ(second.Say(NET_ACTOR_SHOW_MEDAL_REQUEST, medal), ResultCode::Ok);
    EXPECT_EQ(first.HearOf<Protocol::ShowMedalNotifyMsg>(own, NET_ACTOR_SHOW_MEDAL_NOTIFY).type(), 67108866);
    Protocol::ExecCmd blow;  // nobody is hurt there
    blow.set_id(own);
    for (const int32_t order : {5, 0, 21, 0}) blow.add_orders(order);
    // add_damage makes the entry, and mutable_damage(0) reaches the same one again to set its
    // target. The command is accepted and passed on, but the first guest receives it without this
    // entry.
    blow.add_damage()->set_hpdmg(1000);
    blow.mutable_damage(0)->set_target(own);
    blow.add_stop();
    EXPECT_EQ(second.Say(NET_ACTOR_EXEC_CMD, blow), ResultCode::Ok);
    EXPECT_EQ(first.HearOf<Protocol::ExecCmd>(own, NET_ACTOR_EXEC_CMD).damage_size(), 0);
    EXPECT_EQ(move(second, 2), ResultCode::Ok);
    EXPECT_EQ(first.HearOf<Protocol::ActorDisappearNotifyMsg>(own, NET_ACTOR_DISAPPEAR_NOTIFY).id(), own);
    // Forty less the one who has just gone leaves a place, so the move that was refused before
    // succeeds now.
    EXPECT_EQ(move(last, 1), ResultCode::Ok);
}

// Comes back over new lines without hanging up the old ones, and checks that the former visits
// don't pile up.
TEST_F(LiveRoomsTest, WhoeverComesByAnotherDeviceStandsInTheYardOnce) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    Protocol::EnterPlazaAckMsg yard;
    anna.Connect();
    // Fifty is more than the forty a channel holds: if former visits kept their places, a later
    // one would be sent to channel 2.
    for (int device = 0; device < 50; ++device) {
        ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
        EXPECT_EQ(yard.plazaid(), 1) << "the channel has its places";
        anna.ConnectAgain();
    }
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    EXPECT_TRUE(anna.HasLeftOthers());
    bo.Connect();
    ASSERT_EQ(bo.Visit(yard), ResultCode::Ok);
    // Counted in bo's list, which shows what others see of her and not what her own line was told.
    EXPECT_EQ(std::ranges::count_if(yard.actors(), [&](const auto& actor) { return actor.schema().teamid() == anna.teamId; }), 1);
}

TEST_F(LiveRoomsTest, WhoeverHasOnlyLookedAtAnotherPageStandsInTheYardWhereHeStood) {
    Player anna(*sandbox, "anna");
    anna.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::StopMsg stop;
    // She has just come in, so the last actor in the list is hers.
    stop.set_id(yard.actors(yard.actors_size() - 1).id());
    stop.set_x(-9);
    stop.set_z(9);
    ASSERT_EQ(anna.Say(NET_ACTOR_STOP_REQUEST, stop), ResultCode::Ok);
    ASSERT_EQ(anna.Say(NET_LOBBY_LEAVE_PLAZA_REQUEST, Protocol::LeavePlazaMsg()), ResultCode::Ok);
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    const auto& back = yard.actors(yard.actors_size() - 1);
    EXPECT_EQ(back.schema().teamid(), anna.teamId);
    // Compared without tolerance, since a float holds -9 and 9 exactly.
    EXPECT_EQ(std::pair(back.x(), back.z()), std::pair(-9.0f, 9.0f));
}

/// The room knows who is there: nobody comes for nothing because he isn't named, and nobody is paid for twice.
TEST_F(LiveRoomsTest, WhoeverIsHiredIsPaidByHisHostOnce) {
    constexpr int32_t Type = GameType::Make(GameCategoryType::Raid, 1, 1);
    using Start = GameRequest::StartArenaBattle;
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    // Enough gold to pay with, so that a refusal below comes from what is named and not from an
    // empty purse.
    sandbox->Change(anna.teamId, [](TeamSchema& team) { team.gold = 1'000'000; });
    const auto gold = [&] { return sandbox->GetAccounts().Load(anna.teamId)->team->gold; };
    // Ask throws when the game server refuses; here that becomes false, so that each case fits on
    // one line. The list holds the hired heroes whom the player declares.
    const auto mayStart = [&](Player& who, const List<Ptr<Start::ActorInfo>>& named) {
        try {
            return who.Ask<Start>({Type, false, false, 1, named}) != nullptr;
        } catch (const Refusal&) {
            return false;
        }
    };
    const String room = anna.Open(Type);
    bo.Connect();
    ASSERT_EQ(bo.Join(room), ResultCode::Ok);
    const Ptr<ActorSchema> hero = Neighbours::All()[0]->actors[0];
    anna.Ask<GameRequest::SetUserBotActorInfo>({Neighbours::All()[0]->_id, hero->_id, 1, false});
    ASSERT_EQ(anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Ok);

    // Filled by position: the hero, his company, his race and two more numbers. The price is
    // checked below against the grade and awkLevel of the neighbour himself, not against these.
    const auto named = std::make_shared<Start::ActorInfo>(Start::ActorInfo{hero->_id, Neighbours::All()[0]->_id, hero->race, 1, 0});
    EXPECT_FALSE(mayStart(anna, Empty)) << "she says nothing of him";
    // He stands in the room once, so naming him twice is refused just as leaving him out is.
    EXPECT_FALSE(mayStart(anna, {named, named}));
    EXPECT_FALSE(mayStart(bo, {named})) << "he isn't the host";
    // Read after the refusals and right before the first start that is allowed, so that the
    // difference is the price of that start.
    const int32_t before = gold();
    ASSERT_TRUE(mayStart(anna, {named}));
    const auto price = ArenaRows().GetUserBotCost(Type, hero->grade, hero->awkLevel, false);
    ASSERT_TRUE(price);
    EXPECT_EQ(before - gold(), price->point) << "as good as he is, whatever she says";
    EXPECT_TRUE(mayStart(anna, Empty)) << "she gets ready once more";
    // The second start named nobody and took nothing more: the difference is still one price.
    EXPECT_EQ(before - gold(), price->point);
    // A guest may start without naming the hired hero, whom the host has answered for.
    EXPECT_TRUE(mayStart(bo, Empty));
}

/// One plays on while his friend's line is down; then both play another.
TEST_F(LiveRoomsTest, EachGameIsPaidToEachOnceWhateverHisLineDid) {
    // Two raids that differ in their last number, so that gameType alone tells which game a result
    // belongs to.
    constexpr int32_t First = GameType::Make(GameCategoryType::Raid, 1, 1), Second = GameType::Make(GameCategoryType::Raid, 1, 2);
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    // Brings both from an open room into a running battle and returns the room's id. It checks
    // with EXPECT, because GoogleTest allows ASSERT only in functions that return nothing.
    const auto begin = [&](int32_t type) {
        const String room = anna.Open(type);
        bo.Connect();
        EXPECT_EQ(bo.Join(room), ResultCode::Ok);
        for (Player* one : {&bo, &anna}) {
            EXPECT_EQ(one->Choose(), ResultCode::Ok);
            one->Ask<GameRequest::StartArenaBattle>({type, false, false, 1, Empty});
            EXPECT_EQ(one->Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
        }
        for (Player* one : {&bo, &anna}) one->Enter();
        anna.Hear<Protocol::GameStartNotifyMsg>(NET_ARENA_GAME_START);
        return room;
    };
    // Moves the clock past the battle's duration, with a minute to spare, and returns the end as
    // anna hears it.
    const auto endByTime = [&] {
        TimeUtil::SyncTick(Now() + ArenaRows().GetRule(First, -1, -1)->gameDuration + 60'000);
        return anna.Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state();
    };
    const String first = begin(First);
    bo.Hang();
    // From here the live server knows that bo is away, so the battle really ends without him.
    anna.Hear<Protocol::PlayerDisconnectNotifyMsg>(NET_ARENA_PLAYER_DISCONNECT);
    const int32_t howItEnded = endByTime();
    bo.Connect();  // he hears of it where he was
    // The battle is over, but its room still stands: he finds his actor in the world and, after
    // entering, hears the same end as anna.
    EXPECT_EQ(bo.Return(), ResultCode::Ok);
    Protocol::GetWorldInfoAckMsg world;
    EXPECT_EQ(bo.Say(NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &world), ResultCode::Ok);
    EXPECT_TRUE(std::ranges::any_of(world.actors(), [&](const auto& actor) { return actor.schema().teamid() == bo.teamId; }));
    bo.Enter();
    EXPECT_EQ(bo.Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), howItEnded);
    // Anna fetches her result of the first raid. Bo leaves his unfetched, and it is the one that
    // must turn up at the very end.
    EXPECT_EQ(anna.Ask<GameRequest::EndArenaBattle>({.checkLostAndFound = false})->gameType, First);

    const String second = begin(Second);
    // Looks for the room by its id and not by player, since both have gone on to the second. As
    // the room belongs to the live server, the look runs there.
    const auto waitUntil = [&](auto is) {  // the first field
        for (bool isSo = false; !isSo;) {
            std::promise<bool> seen;
            sandbox->Live().Post([&] { seen.set_value(is(sandbox->Live().Part<LiveRooms>().Find(first))); });
            isSo = seen.get_future().get();
        }
    };
    // The first room may stand empty or be gone already; either will do. Its patience then runs
    // out while the second game is on, which mustn't cost bo his place there.
    waitUntil([](const LiveRooms::Room* field) { return !field || field->lonelySince != 0; });
    TimeUtil::SyncTick(Now() + LiveRooms::PatienceWithBattles + 1000);
    waitUntil([](const LiveRooms::Room* field) { return !field; });
    bo.Hang();
    anna.Hear<Protocol::PlayerDisconnectNotifyMsg>(NET_ARENA_PLAYER_DISCONNECT);
    // The token is a JSON text, so the room's id is searched for within it.
    EXPECT_NE(bo.Ask<GameRequest::GetArenaToken>({})->token.find(second), String::npos) << "he is led back into the second";
    endByTime();
    // The latest result comes first, although the one of the first raid still waits.
    EXPECT_EQ(bo.Ask<GameRequest::EndArenaBattle>({.checkLostAndFound = false})->gameType, Second) << "that is what he has just played";

    anna.Hang();
    const String boId = bo.teamId;
    // Closed before the next one is made, because that one opens the same state directory. The
    // answers after this come from what was stored there.
    sandbox.reset();  // whatever happens to the servers
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
    // Goes straight to the new sandbox, since anna and bo were made for the old one.
    const auto ask = [&](const String& teamId) {
        return FromJson<GameRequest::EndArenaBattle::ResponseData>(sandbox->Ask(GameRequest::EndArenaBattle::Path, teamId, "{}"))->gameType;
    };
    // Bo had two results and has fetched Second, so First is left and then nothing. Anna hung up
    // before fetching hers.
    EXPECT_EQ(ask(boId), First) << "and that is what he has missed";
    EXPECT_THROW(ask(boId), Refusal) << "once";
    EXPECT_EQ(ask(anna.teamId), Second);
}

/// Guests don't say when they set out for the Ring of Lamps, nor hosts when the clock has begun their duel. A duel that somebody has given
/// up is over for him, and isn't told either.
TEST_F(LiveRoomsTest, WhoeverHasGivenUpADuelHearsHowHisNextGameHasEnded) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    // Plays as far as the start of a battle. Those in whoTell ask for StartArenaBattle; whoever
    // isn't in it goes in without telling the game server.
    const auto begin = [&](int32_t type, std::vector<Player*> whoTell) {
        const String room = anna.Open(type);
        bo.Connect();
        EXPECT_EQ(bo.Join(room), ResultCode::Ok);
        for (Player* one : {&bo, &anna}) EXPECT_EQ(one->Choose(), ResultCode::Ok);
        for (Player* one : whoTell) one->Ask<GameRequest::StartArenaBattle>({type, false, false, 1, Empty});
        for (Player* one : {&bo, &anna}) EXPECT_EQ(one->Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
        for (Player* one : {&bo, &anna}) one->Enter();
        anna.Hear<Protocol::GameStartNotifyMsg>(NET_ARENA_GAME_START);
    };
    // Each round is a duel that bo gives up and then another game whose end both must be told.
    // When that is a duel as well, its type can't tell the two apart; the refusal in between shows
    // that nothing of the first was left for him.
    for (const int32_t next : {GameType::DominionCustom, GameType::Duel}) {
        begin(GameType::Duel, {&bo, &anna});
        EXPECT_EQ(bo.Say(NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
        bo.Hang();
        anna.Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END);
        EXPECT_EQ(anna.Ask<GameRequest::EndArenaBattle>({.checkLostAndFound = false})->gameType, GameType::Duel);
        EXPECT_THROW(bo.Ask<GameRequest::EndArenaBattle>({}), Refusal);

        begin(next, {&anna});
        // A duel ends when one of the two gives up. The other kind is ended by its time, with a
        // minute to spare.
        if (next == GameType::Duel) EXPECT_EQ(anna.Say(NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
        else TimeUtil::SyncTick(Now() + ArenaRows().GetRule(next, -1, -1)->gameDuration + 60'000);
        for (Player* one : {&bo, &anna}) {
            one->Hear<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END);
            // Bo gets his result too, though anna alone told the game server that this game was
            // beginning.
            EXPECT_EQ(one->Ask<GameRequest::EndArenaBattle>({.checkLostAndFound = false})->gameType, next);
        }
    }
}

// Heaps requests on one line and checks that somebody on another is still answered soon.
TEST_F(LiveRoomsTest, ACompanyHoldsOneRoomAndOneLineDoesntKeepTheOthersWaiting) {
    Player anna(*sandbox, "anna"), stranger(*sandbox, "stranger");
    for (Player* one : {&anna, &stranger}) one->Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    ASSERT_EQ(stranger.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    // Shout doesn't wait for an answer, so these 300 and the next 1000 pile up on his line.
    for (int i = 0; i < 300; ++i) stranger.Shout(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid.SerializeAsString());
    for (int i = 0; i < 1000; ++i) stranger.Shout(NET_LOBBY_ENTER_PLAZA_REQUEST, "");
    // Stands behind the whole heap, and on a thread of its own because Say waits for its answer. A
    // deferred launch wouldn't do: wait_for would then report deferred and not timeout. The future
    // goes before the players do, and its destructor waits for the answer.
    auto last = std::async(std::launch::async, [&] { return stranger.Say(NET_LOBBY_GET_TOKEN_REQUEST); });
    EXPECT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid), ResultCode::Ok);
    EXPECT_EQ(last.wait_for(std::chrono::seconds(0)), std::future_status::timeout) << "she is heard before all that he says";
}

// A stranger sends random bytes under each packet number, first from the yard and then from inside
// anna's room. Afterwards her visit, her room and her account must be as they were.
TEST_F(LiveRoomsTest, NobodyNoticesWhatAStrangerShouts) {
    const LogCapture log;
    Player anna(*sandbox, "anna"), stranger(*sandbox, "stranger");
    Protocol::EnterPlazaAckMsg yard;
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    Protocol::CreateCustomGameAckMsg opened;
    anna.Connect();
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid, &opened), ResultCode::Ok);
    // Her whole team as text, so that a change in any field shows in the comparison at the end.
    const std::string before = ToJson(*sandbox->GetAccounts().Load(anna.teamId)->team);

    // A fixed seed, so that each run sends the same messages and a failure can be looked into
    // again.
    MersenneTwister luck(5);
    // Real ids among the words let a message point at a room, a team or a hero that exists, and so
    // get further than the first lookup.
    const std::vector<String> words = {"", anna.teamId, stranger.teamId, stranger.heroId, anna.heroId, opened.token().gameid(), "Lamp"};
    for (const bool isInRoom : {false, true}) {
        stranger.Connect();
        if (isInRoom) ASSERT_EQ(stranger.Join(opened.token().gameid()), ResultCode::Ok);
        else ASSERT_EQ(stranger.Visit(yard), ResultCode::Ok);
        for (int round = 0; round < 40; ++round)
            for (const int32_t packet : {
// Turns the list of packets into its bare numbers, each with a comma, right inside the braces. A
// packet added to ARENA_PACKET_IDS is therefore shouted here too.
#define ARENA_PACKET(name, number) number,
                     ARENA_PACKET_IDS(ARENA_PACKET)
#undef ARENA_PACKET
                 })
                stranger.Shout(ArenaPacketId(packet), Noise(luck, words));
        stranger.Say(NET_LOBBY_GET_TOKEN_REQUEST, Protocol::GetTokenMsg());  // all of it has been heard
    }
    EXPECT_FALSE(log.Has("word to the live server")) << log.Text().substr(0, 2000);
    EXPECT_FALSE(log.Has("step of the live server")) << log.Text().substr(0, 2000);
    // That she can still change channels shows that her line and her visit have come through the
    // noise.
    Protocol::MovePlazaMsg other;
    other.set_plazaid(3);
    EXPECT_EQ(anna.Say(NET_LOBBY_MOVE_PLAZA_REQUEST, other, &yard), ResultCode::Ok);
    EXPECT_EQ(anna.Say(NET_LOBBY_GET_TOKEN_REQUEST, Protocol::GetTokenMsg(), &opened), ResultCode::Ok);
    EXPECT_EQ(opened.token().teamid(), anna.teamId) << "her room still waits for her";
    EXPECT_EQ(ToJson(*sandbox->GetAccounts().Load(anna.teamId)->team), before);
}

// Joins a room that a company of the road keeps open: a host without a player behind him can hold
// a room, but hands it over for the battle.
TEST_F(LiveRoomsTest, TheRoadsCompaniesWaitForGuestsAndFightBesideThem) {
    Player anna(*sandbox, "anna");
    anna.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::GetGameListAckMsg open;
    EXPECT_EQ(anna.Say(NET_LOBBY_GET_GAME_LIST_REQUEST, Protocol::GetGameListMsg(), &open), ResultCode::Ok);
    int32_t raids = 0;
    for (const auto& room : open.list()) {
        // IsRaid adds 0 or 1. Other kinds of room may stand in the list; the check on sourceId
        // lets them pass.
        raids += GameType::IsRaid(room.type());
        const auto info = sandbox->Live().desk.Room(room.id());
        EXPECT_TRUE(!GameType::IsRaid(room.type()) || (info && !info->sourceId.empty())) << "without the host's card nobody is paid";
    }
    EXPECT_EQ(raids, 2);
    ASSERT_GT(open.list_size(), 0);

    anna.Connect();
    Protocol::ArenaLoginAckMsg room;
    ASSERT_EQ(anna.Join(open.list(0).id(), &room), ResultCode::Ok);
    ASSERT_EQ(room.gameinfo().entries_size(), 2);
    // The first of the two entries is the host's: a bot, not on any line, and still master of the
    // room.
    EXPECT_TRUE(room.gameinfo().entries(0).isbot());
    EXPECT_FALSE(room.gameinfo().entries(0).isconnecting());
    EXPECT_EQ(room.gameinfo().master(), open.list(0).creatorid()) << "the room is his until the battle";
    EXPECT_EQ(anna.Choose(), ResultCode::Ok);
    EXPECT_EQ(anna.Say(NET_ARENA_READY_REQUEST), ResultCode::Ok);
    anna.Hear<Protocol::GameReadyNotifyMsg>(NET_ARENA_GAME_READY);
    EXPECT_EQ(anna.Hear<Protocol::ChangeMasterMsg>(NET_ARENA_CHANGE_MASTER).teamid(), anna.teamId) << "his hero needs a machine";
}

// Follows an invitation from its sending to its reading: who may send it, whom it reaches, and
// what the list says when the room changes afterwards.
TEST_F(LiveRoomsTest, WhoIsAskedAlongHearsOfItOrComes) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    anna.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    Protocol::CreateCustomGameAckMsg opened;
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid, &opened), ResultCode::Ok);
    const String gameId = opened.token().gameid();
    anna.Connect();
    ASSERT_EQ(anna.Return(), ResultCode::Ok);

    // Seven names in the end: bo twice, one unknown, anna herself and three companies of the road.
    // Three are invited, which leaves out the repetition, the unknown, anna and one company.
    List<String> wanted = {bo.teamId, bo.teamId, "nobody", anna.teamId};
    for (int i = 0; i < 3; ++i) wanted.push_back(Neighbours::All()[size_t(i)]->_id);
    EXPECT_THROW(bo.Ask<GameRequest::SendArenaInvitation>({gameId, wanted}), Refusal) << "it isn't his room";
    const auto sent = anna.Ask<GameRequest::SendArenaInvitation>({gameId, wanted});
    EXPECT_EQ(sent->invitedTargetIds.size(), 3u) << "bo, and two of three companies of the road";
    // Asks about the next raid and not the one this room is for, since bo could be invited to
    // that.
    const auto people = anna.Ask<GameRequest::GetArenaUserInfos>({GameType::Make(GameCategoryType::Raid, 1, 2), {bo.teamId}});
    EXPECT_TRUE(people->possibleTargetIds.empty()) << "his Night Watch level doesn't let him in there";
    // The last three names are the road's companies, which were added after the other four.
    const auto met = anna.Ask<GameRequest::GetArenaUserInfos>({GameType::Duel, List<String>(wanted.end() - 3, wanted.end())});
    EXPECT_EQ(met->possibleTargetIds.size(), 3u) << "for a duel one asks whom one has met in a yard";
    // Named twice, he still finds one invitation.
    const auto invitations = bo.Ask<GameRequest::GetArenaInvitationList>({})->list;
    ASSERT_EQ(invitations.size(), 1u);
    EXPECT_EQ(invitations[0]->creatorName, "anna");
    EXPECT_TRUE(Global::IsMyHeroBotTeamId(anna.Hear<Protocol::AddBotNotifyMsg>(NET_ARENA_ADD_BOT_NOTIFY).id())) << "nobody pays for him";

    // The demand changes after the invitation has gone out, and bo's list must show the new
    // number, not that of the moment it was sent.
    Protocol::ChangeRequiredBattlePowerMsg stronger;
    stronger.set_val(9000);
    ASSERT_EQ(anna.Say(NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST, stronger), ResultCode::Ok);
    EXPECT_EQ(bo.Ask<GameRequest::GetArenaInvitationList>({})->list[0]->reqBattlePower, 9000) << "he reads it before he comes in vain";
}

// An invitation to a duel disappears when its sender leaves the room.
TEST_F(LiveRoomsTest, NobodyIsSentToADuelThatItsChallengerHasLeft) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    anna.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    Protocol::CreateCustomGameMsg duel;
    duel.set_type(GameType::Duel);
    Protocol::CreateCustomGameAckMsg opened;
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, duel, &opened), ResultCode::Ok);
    const String gameId = opened.token().gameid();
    anna.Connect();
    ASSERT_EQ(anna.Return(), ResultCode::Ok);
    anna.Ask<GameRequest::SendArenaInvitation>({gameId, {bo.teamId}});
    const auto askedToDuel = [&bo] { return bo.Ask<GameRequest::GetArenaInvitationList>({})->list.size(); };
    EXPECT_EQ(askedToDuel(), 1u);

    // Bo goes in so that he can hear her leave. That notice tells when the list may be asked for
    // again.
    bo.Connect();
    ASSERT_EQ(bo.Join(gameId), ResultCode::Ok);
    anna.Hang();
    bo.Hear<Protocol::PlayerDisconnectNotifyMsg>(NET_ARENA_PLAYER_DISCONNECT);
    EXPECT_EQ(askedToDuel(), 0u);
}

// Each opens a room and then follows the other's invitation. They must end up in one room and not
// each in the one that the other has left.
TEST_F(LiveRoomsTest, TwoWhoFollowEachOthersInvitationAtOnceMeet) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    // The cast gives both elements one type, which a braced list in a loop needs.
    for (const int32_t type : {int32_t(GameType::Duel), GameType::Make(GameCategoryType::Raid, 1, 1)}) {
        const String hers = anna.Open(type), his = bo.Open(type);
        Protocol::ArenaLoginAckMsg annas, bos;
        anna.ConnectAgain();
        ASSERT_EQ(anna.Join(his, &annas), ResultCode::Ok);
        bo.ConnectAgain();
        // He asks for her room while she already stands in his, so he is taken there: both answers
        // name the same game, with two entries.
        ASSERT_EQ(bo.Join(hers, &bos), ResultCode::Ok) << "she has left it";
        EXPECT_EQ(bos.gameinfo().id(), annas.gameinfo().id());
        EXPECT_EQ(bos.gameinfo().entries_size(), 2);
        anna.Hang();
        bo.Hang();
    }
}

// An Ok from Join doesn't say which room it led to. With hers full, bo is let in and finds himself
// in his own.
TEST_F(LiveRoomsTest, WhoeverFollowsACallIntoAFullRoomIsBackInHisOwn) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    const int32_t raid = GameType::Make(GameCategoryType::Raid, 1, 1);
    const String hers = anna.Open(raid), his = bo.Open(raid);
    // Hires one neighbour after another until the room takes no more. The choice is set anew
    // before each request, because it says who is to come.
    for (const Ptr<TeamSchema>& hired : Neighbours::All()) {
        anna.Ask<GameRequest::SetUserBotActorInfo>({hired->_id, hired->actors[0]->_id, 1, false});
        if (anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST) == ResultCode::MaxEntryExceed) break;
    }
    bo.ConnectAgain();
    Protocol::ArenaLoginAckMsg bos;
    ASSERT_EQ(bo.Join(hers, &bos), ResultCode::Ok);
    EXPECT_EQ(his, bos.gameinfo().id());
}

// The flag counts as it was at the latest arrival. It goes to true and back again, since a flag
// that could be set but not cleared would pass the first two rounds.
TEST_F(LiveRoomsTest, WhoeverComesBackAsAHelperIsOneFromThenOn) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    const int32_t boss = GameType::Make(GameCategoryType::WorldBoss, ArenaRows().GetLastWorldBossData(Now())->season, 1);
    const String room = anna.Open(boss);
    for (const bool helps : {false, true, false}) {
        // Set before they connect anew, because it is told on arrival.
        anna.isHelper = bo.isHelper = helps;
        bo.ConnectAgain();
        ASSERT_EQ(bo.Join(room), ResultCode::Ok);
        // Bo stays in the room while she is away, which is why Open gives her the same id again.
        anna.Hang();
        ASSERT_EQ(anna.Open(boss), room) << "he waits for her there";
        // Bo hears two arrivals in each round, his own first and then hers.
        for (const Player* one : {&bo, &anna}) {
            const auto came = bo.Hear<Protocol::PlayerConnectNotifyMsg>(NET_ARENA_PLAYER_CONNECT);
            EXPECT_EQ(one->teamId, came.teamid());
            EXPECT_EQ(came.ishelper(), helps) << came.teamid();
        }
    }
}

TEST_F(LiveRoomsTest, NobodyWaitsForAGreatBossWhoseSeasonIsOver) {
    Player anna(*sandbox, "anna");
    const WorldBossData& season = *ArenaRows().GetLastWorldBossData(Now());
    // With the season still open, what happens below comes from its end and not from a room that
    // could not be had in the first place.
    ASSERT_TRUE(season.IsOpen(Now()));
    anna.Open(GameType::Make(GameCategoryType::WorldBoss, season.season, 1));
    // Moves the clock exactly to the end date: that moment already counts as over.
    TimeUtil::SyncTick(season.openPlan->endDate);
    anna.Hear<Protocol::EnterGameMsg>(NET_ARENA_GAME_DESTROY);
}

// Bo looks at the list from the yard while anna's room fills up.
TEST_F(LiveRoomsTest, AFullRoomIsOfferedToNobody) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    bo.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(bo.Visit(yard), ResultCode::Ok);
    const String room = anna.Open(GameType::Make(GameCategoryType::Raid, 1, 1));
    const auto isOffered = [&bo, &room] {
        Protocol::GetGameListAckMsg rooms;
        bo.Say(NET_LOBBY_GET_GAME_LIST_REQUEST, Protocol::GetGameListMsg(), &rooms);
        return std::ranges::any_of(rooms.list(), [&room](const auto& one) { return one.id() == room.View(); });
    };
    // Checked while there is still a place, so that the room's absence later comes from its being
    // full.
    EXPECT_TRUE(isOffered());
    for (const Ptr<TeamSchema>& hired : Neighbours::All()) {
        anna.Ask<GameRequest::SetUserBotActorInfo>({hired->_id, hired->actors[0]->_id, 1, false});
        if (anna.Say(NET_ARENA_ADD_USER_BOT_REQUEST) == ResultCode::MaxEntryExceed) break;
    }
    EXPECT_FALSE(isOffered());
}

// A room just ordered waits for its host while she is still in the yard. Once she has been inside
// and left, it is no longer her place and isn't offered, though she may go in again.
TEST_F(LiveRoomsTest, WhoeverHasLeftHisRoomMayLookForAnother) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    for (Player* one : {&anna, &bo}) one->Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    ASSERT_EQ(bo.Visit(yard), ResultCode::Ok);
    // Goes by type, so it holds as long as nobody else has a room of this type open.
    const auto isOpen = [&bo] {
        Protocol::GetGameListAckMsg rooms;
        bo.Say(NET_LOBBY_GET_GAME_LIST_REQUEST, Protocol::GetGameListMsg(), &rooms);
        return std::ranges::any_of(rooms.list(), [](const auto& room) { return room.type() == GameType::DominionCustom; });
    };
    // A new message at each call, so that has_token speaks for this answer alone.
    const auto hasPlace = [&anna] {
        Protocol::GetTokenAckMsg place;
        anna.Say(NET_LOBBY_GET_TOKEN_REQUEST, Protocol::GetTokenMsg(), &place);
        return place.has_token();
    };
    Protocol::CreateCustomGameMsg wanted;
    wanted.set_type(GameType::DominionCustom);
    Protocol::CreateCustomGameAckMsg opened;
    ASSERT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, wanted, &opened), ResultCode::Ok);
    EXPECT_TRUE(hasPlace());
    EXPECT_TRUE(isOpen());
    // The first new line takes her into the room, the second out of it and back to the yard.
    // Without the visit in between, the room would still be waiting for her.
    anna.Connect();
    ASSERT_EQ(anna.Return(), ResultCode::Ok);
    anna.Connect();
    ASSERT_EQ(anna.Visit(yard), ResultCode::Ok);
    EXPECT_FALSE(hasPlace());
    EXPECT_FALSE(isOpen());
    for (Player* one : {&bo, &anna}) one->Connect();
    EXPECT_EQ(bo.Join(opened.token().gameid()), ResultCode::NoGame) << "with a list from before he would wait there alone";
    EXPECT_EQ(anna.Join(opened.token().gameid()), ResultCode::Ok);
}

// A host who orders the same raid while a guest waits in his old room gets that room again;
// another raid gets a room of its own.
TEST_F(LiveRoomsTest, AHostWhoSetsOutAgainFindsThoseWhoStillWaitForHim) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    const String room = anna.Open(raid.type());
    bo.Connect();
    ASSERT_EQ(bo.Join(room), ResultCode::Ok);
    // Takes the raid by reference, so the type set further down counts at the second call. The id
    // is copied, because the answer it stands in ends with the lambda.
    const auto setOut = [&] {
        anna.Connect();
        Protocol::EnterPlazaAckMsg yard;
        EXPECT_EQ(anna.Visit(yard), ResultCode::Ok);
        Protocol::CreateCustomGameAckMsg opened;
        EXPECT_EQ(anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid, &opened), ResultCode::Ok);
        anna.Connect();
        EXPECT_EQ(anna.Return(), ResultCode::Ok);
        return String(opened.token().gameid());
    };
    EXPECT_EQ(setOut(), room);
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 2));
    EXPECT_NE(setOut(), room) << "it is another raid";
}

// Tells three ways out of a room apart: a broken line keeps the place, hanging up gives it away,
// and being shown out also takes the room off his list.
TEST_F(LiveRoomsTest, WhoeverHasLostHisLineIsAskedBackButNotWhoeverHasLeftOrWasShownOut) {
    Player anna(*sandbox, "anna"), bo(*sandbox, "bo");
    const String room = anna.Open(GameType::Make(GameCategoryType::Raid, 1, 1));
    const auto hasPlace = [&bo] { return bo.Ask<GameRequest::GetArenaToken>({})->token != ""; };
    // Returns nothing, which is what allows ASSERT in it; a failure there ends the lambda and not
    // the whole test. The wait is given up after ten seconds by the clock.
    const auto comeIn = [&] {
        bo.Connect();
        ASSERT_EQ(bo.Join(room), ResultCode::Ok);
        for (const int64_t begun = Now(); !hasPlace() && Now() < begun + 10'000;) continue;  // until the desk has heard that he is there
    };
    for (const bool isLost : {true, false}) {
        comeIn();
        // Anna hears the same notice in both cases. The difference shows in the token that the
        // game server has for him.
        isLost ? bo.LoseLine() : bo.Hang();
        anna.Hear<Protocol::PlayerDisconnectNotifyMsg>(NET_ARENA_PLAYER_DISCONNECT);
        anna.Say(NET_PING);  // by then the desk knows
        EXPECT_EQ(hasPlace(), isLost);
    }
    comeIn();
    Protocol::KickPlayerMsg out;
    out.set_teamid(bo.teamId);
    ASSERT_EQ(anna.Say(NET_ARENA_KICK_PLAYER_REQUEST, out), ResultCode::Ok);
    // He goes back to the yard, from where the list of rooms can be asked for.
    bo.Connect();
    Protocol::EnterPlazaAckMsg yard;
    ASSERT_EQ(bo.Visit(yard), ResultCode::Ok);
    EXPECT_FALSE(hasPlace());
    Protocol::GetGameListAckMsg rooms;
    bo.Say(NET_LOBBY_GET_GAME_LIST_REQUEST, Protocol::GetGameListMsg(), &rooms);
    EXPECT_TRUE(std::ranges::none_of(rooms.list(), [&room](const auto& one) { return one.id() == room.View(); }));
}

}  // namespace game
