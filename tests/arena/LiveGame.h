/*
 * Plays a whole arena game inside one process, with recorded messages in place of connections and
 * a clock that is turned by hand. LiveGame is the host whom the Game asks for the time, heroes,
 * bots and revive tickets; a test changes those answers by setting its fields. Requests go from a
 * Listener through Ask into Game::Take as bytes, and what the game tells people piles up in each
 * Listener's heard. Open must come first, since Ask, Run and the finders use the game it makes;
 * Load and Play then bring it from an open room into battle.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "account/modes/ArenaRule.h"
#include "arena.pb.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/Game.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game::Arena::Virtual {

using enum ArenaPacketId;

/// Somebody who has nothing but messages: he writes down what he hears.
struct Listener : IVirtualNetwork {
    struct Notice {
        ArenaPacketId id;
        std::string data;
        friend bool operator==(const Notice&, const Notice&) = default;
    };
    std::vector<Notice> heard;
    // Set by hand: neither Run nor Send changes it.
    int64_t silentFor = 0;

    explicit Listener(const String& team) { teamId = team; }
    void Send(ArenaPacketId notice, const std::string& data) override { heard.push_back({notice, data}); }
    int64_t SilentFor() const override { return silentFor; }

    int Count(ArenaPacketId id) const {
        return int(std::count_if(heard.begin(), heard.end(), [id](const Notice& notice) { return notice.id == id; }));
    }
    /// Where the last of them stands; -1: nowhere.
    int Place(ArenaPacketId id) const {
        for (int i = int(heard.size()) - 1; i >= 0; --i)
            if (heard[size_t(i)].id == id) return i;
        return -1;
    }
    template <class Message>
    Message Last(ArenaPacketId id) const {
        // Whatever was never heard fails the test but still yields an empty message, since EXPECT
        // goes on. The second check keeps -1 from becoming an index.
        Message message;
        const int place = Place(id);
        EXPECT_GE(place, 0) << "never heard " << int(id);
        if (place >= 0) EXPECT_TRUE(message.ParseFromString(heard[size_t(place)].data));
        return message;
    }
};

/// A game, a clock that one turns by hand, and heroes without a past.
struct LiveGame : GameHost {
    mutable int64_t now = 1'000'000'000;
    int64_t passes = 0;  // ms between two looks at the clock
    // Keyed by the team that asks: a hired bot stands under its hirer, while its own teamId names
    // its owner. A missing key gives null.
    std::map<String, Ptr<ActorInfo>> heroes, bots;
    bool hasTickets = true, hasLateTickets = false;
    int ended = 0;
    // Last member, so it is destroyed first, while its host's maps still exist.
    std::unique_ptr<Game> game;

    int64_t Now() const override { return now += passes; }
    Ptr<ActorInfo> HeroOf(const String& teamId) override { return heroes[teamId]; }
    Ptr<ActorInfo> BotOf(const String& teamId) override { return bots[teamId]; }
    bool UseReviveTicket(const Game&, const Actor&) override { return hasTickets; }
    bool UseLateReviveTicket(const Game&, const Actor&) override { return hasLateTickets; }
    void OnEnd(const Game&) override { ++ended; }

    static Ptr<ActorInfo> Hero(const String& id, const String& teamId, int32_t race) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = id;
        hero->teamId = teamId;
        hero->race = race;
        hero->grade = hero->level = 1;
        return ActorInfo::Create(hero);
    }

    /// `creator` has a place; others come by its id.
    Game& Open(int32_t type, const String& creator, int32_t boss = -1, int32_t seed = 1, bool isCustom = true) {
        // The creator has his entry before he logs in, but still has to Join. A second call
        // destroys the earlier game, and references into it dangle.
        const auto room = std::make_shared<Arena_GameInfo>();
        room->id = "room";
        room->type = type;
        room->randBoss = boss;
        room->randSeed = seed;
        room->state = int32_t(GameState::Prepare);
        room->isCustom = isCustom;
        room->creatorId = room->master = creator;
        const auto entry = std::make_shared<Arena_GameEntryInfo>();
        entry->id = entry->teamName = creator;
        entry->teamFlag = 1;
        room->entries = {entry};
        game = Game::Make(*this, room, seed);
        return *game;
    }

    template <class Message = Protocol::EnterGameMsg>
    ResultCode Ask(IVirtualNetwork& from, ArenaPacketId request, const Message& message = {}, std::string* reply = nullptr) {
        std::string answer;
        const ResultCode result = game->Take(from, request, message.SerializeAsString(), answer);
        game->Answered();
        if (reply) *reply = answer;
        return result;
    }
    ResultCode Join(IVirtualNetwork& from) {
        Protocol::ArenaLoginByGameIdMsg message;
        message.set_teamname(from.teamId);
        message.set_highestbattlepower(100);
        return Ask(from, NET_ARENA_LOGIN_BY_GAMEID_REQUEST, message);
    }
    /// In steps of a thirtieth of a second.
    void Run(float seconds) {
        for (int steps = int(seconds * 30 + 0.5f); steps > 0; --steps) {
            // The remainder 2 alone adds 1: Run(0.1f) counts 3, 2, 1 and moves the clock by 33 +
            // 34 + 33. It moves first, so the step sees the new time.
            now += 33 + steps % 3 / 2;  // 100 ms in three steps
            game->Step(1.0f / 30);
        }
    }
    /// They come into the open room, choose and get ready: now everybody loads.
    void Load(std::initializer_list<Listener*> people) {
        for (Listener* one : people) EXPECT_EQ(Join(*one), ResultCode::Ok);
        int32_t race = 1;
        for (Listener* one : people) {
            // Races follow the order of the list, so no two heroes are alike, and the third person
            // gets race 3.
            heroes[one->teamId] = Hero("hero of " + one->teamId, one->teamId, race++);
            EXPECT_EQ(Ask(*one, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);
        }
        // The first in the list, mostly the host, gets ready last: the game begins on his word
        // once the others have given theirs.
        for (auto one = std::rbegin(people); one != std::rend(people); ++one)
            EXPECT_EQ(Ask(**one, NET_ARENA_READY_REQUEST), ResultCode::Ok);
    }
    /// All that lies between an open room and the battle.
    void Play(std::initializer_list<Listener*> people) {
        Load(people);
        for (Listener* one : people) EXPECT_EQ(Ask(*one, NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
        // Longer than the start delays in the rows, 3 s for a raid and 1 s for a beast.
        Run(5);
        EXPECT_EQ(game->State(), GameState::Play);
    }

    Actor* Find(const Func<bool(const Actor&)>& is) {
        for (const auto& actor : game->GetWorld().Actors())
            if (is(*actor)) return actor.get();
        return nullptr;
    }
    // The team must have a hero in the world, for a null from Find would be dereferenced.
    Actor& HeroActor(const String& teamId) {
        return *Find([&teamId](const Actor& actor) { return actor.IsHero() && actor.TeamId() == teamId; });
    }
    Actor* Boss() {
        return Find([](const Actor& actor) { return actor.Type() == NetActorType::Boss; });
    }
    // Orders are pairs of a kind and an index into that kind's list: 5, 0 is the first damage
    // entry. The damage is what the sender claims; the game may take off less.
    ResultCode Hit(IVirtualNetwork& from, const Actor& attacker, const Actor& target, float damage, int64_t struckAt = 0) {
        Protocol::ExecCmd batch;
        batch.set_id(attacker.Id());
        batch.set_timestamp(struckAt);
        batch.add_orders(5);
        batch.add_orders(0);
        auto& hit = *batch.add_damage();
        hit.set_target(target.Id());
        hit.set_hpdmg(damage);
        hit.set_damagetype(1);
        return Ask(from, NET_ACTOR_EXEC_CMD, batch);
    }
};

}  // namespace game::Arena::Virtual
