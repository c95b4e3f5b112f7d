/*
 * Plays arena games through LiveGame and checks what people hear, what their requests return and
 * how the actors stand afterwards. Most tests open a Raid or a Beast, bring it into battle with
 * Play, send requests and turn the clock with Run. Between two Runs the clock stands still unless
 * a test moves it, so deadlines can be checked from both sides, a few tenths of a second before
 * and after. The figures expected come from Rows, which each test makes first, so that its data
 * outlives its game.
 */
#include "arena/server/LevelPoints.h"
#include "arena/server/SpawnPoint.h"
#include "battle/rules/actor/ActorCmd.h"
#include "tests/arena/LiveGame.h"

#include "core/MersenneTwister.h"

namespace game::Arena::Virtual {
namespace {

// The raid tests name their boss in Open, while the beast's first spawn point names 901 itself.
constexpr int32_t Raid = GameType::Make(GameCategoryType::Raid, 1, 1), Beast = GameType::Make(GameCategoryType::WorldBoss, 1, 1);

/// Heroes 1 to 4 have 100 health, the boss 901 has 1000, its slaves 11 have 50. Hero 3 and they strike with 1, the others with 101.
GameData Rows() {
    // Many checks stand on these figures. Both games take 3 people and last 300 s. A raid begins 3
    // s after loading, gives the dead 10 s and one revival, and its boss has marks at 0.6 and 0.3
    // of his health. Heroes 1 and 4 share role 1, which matters where a beast forbids equal roles.
    // The beast's point 2, called Left, isn't active on start; it has two slaves to give and a
    // bonus of 50.
    return {{"BattleBalanceData", R"({"hpPerStamina":1})"},
            {"ActorBalanceData",
             R"({"raceDataMap":{"1":{"type":1,"bornStrWeight":1,"fixedMaxHp":100,"skillAtkPhyDefFactor":100,"roleType":1},
                "2":{"type":2,"bornStrWeight":1,"fixedMaxHp":100,"skillAtkPhyDefFactor":100,"roleType":2},
                "3":{"type":3,"bornStrWeight":1,"fixedMaxHp":100,"roleType":4},
                "4":{"type":4,"bornStrWeight":1,"fixedMaxHp":100,"skillAtkPhyDefFactor":100,"roleType":1},"11":{"type":11,"bornStrWeight":1,"fixedMaxHp":50},
                "901":{"type":901,"bornStrWeight":1,"fixedMaxHp":1000,"skillAtkPhyDefFactor":100}}})"},
            {"ArenaBalanceData",
             R"({"raidCards":[{"type":1,"maxEntryNum":3,"gameDuration":300000,"startDelay":3000,"reviveType":2,"reviveDuration":10000,
                "botAutoReviveDelay":5000,"freeReviveCount":1,"maxReviveCount":1,"degrees":[{"degree":1,"bossLevel":1,"slaveLevel":1,
                "slaveSpawnCount":2,"bossSet":[{"raceType":901}],"slaveSet":[{"raceType":11}],"midBossSet":[{"raceType":11}],
                "spawnPhaseSet":[[0.3,0.6]],"levelSet":[{"name":"den","startPoints":[{"teamFlag":1,"x":1,"z":2}],"spawnPoints":[
                    {"guid":1,"spawnType":2,"spawnMethod":3,"teamFlag":2,"activeOnStart":true,"spawnCount":1},
                    {"guid":2,"spawnType":1001,"spawnMethod":2,"teamFlag":2}]}]}]}],
                "worldBossDatas":[{"season":1,"maxEntryNum":3,"gameDuration":300000,"startDelay":1000,"reviveType":1,"allowSameHero":false,"allowSameRole":false,
                "difficulties":[{"type":1,"remainTimeBonusScoreFactor":2,"clearScorePerStep":[1000],
                "bonusScores":[{"id":1,"conditionType":1,"conditionValueStr":"Left","score":50}],"steps":[{"enemyLevel":{"x":1,"y":1},
                "startPoints":[{"teamFlag":1}],"spawnPoints":[
                    {"guid":1,"spawnType":2,"spawnMethod":3,"teamFlag":2,"activeOnStart":true,"spawnUnits":[{"raceType":901}]},
                    {"guid":2,"name":"Left","spawnMethod":2,"teamFlag":2,"spawnUnits":[{"raceType":11}],"spawnCount":2}]}]}]}]})"}};
}

}  // namespace

// The marks at 0.6 and 0.3 of 1000 health are 600 and 300. A blow can't carry the boss past the
// next mark, and there he can't be struck until the slaves who came to help him are gone.
TEST(LiveGame, ABossStopsAtEachPhaseUntilItsHelpHasGone) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Raid, "anna", 901);
    live.Play({&anna});
    Actor& hero = live.HeroActor("anna");
    Actor& boss = *live.Boss();
    EXPECT_EQ(boss.MaxHp(), 1000);

    // 1000 - 900 would leave 100, but the blow ends at the first mark. The second one finds him
    // out of reach and changes nothing.
    live.Hit(anna, hero, boss, 900);
    EXPECT_EQ(boss.Hp(), 600);
    EXPECT_TRUE(anna.Last<Protocol::ChangCantBeTargetNotifyMsg>(NET_ACTOR_CHANGE_CANTBETARGET_NOTIFY).state());
    live.Hit(anna, hero, boss, 900);
    EXPECT_EQ(boss.Hp(), 600);

    const auto slaves = live.game->GetWorld().GetAliveSlaveActors(boss.Id());
    // The loop and back() below need at least one slave, so the test stops here without any.
    ASSERT_FALSE(slaves.empty());
    // All but the last: 50 is a slave's whole health, so each blow fells one, and a single
    // survivor still shields the boss.
    for (size_t i = 0; i + 1 < slaves.size(); ++i) live.Hit(anna, hero, *slaves[i], 50);
    EXPECT_TRUE(boss.CantBeTarget());
    slaves.back()->Despawn();  // whoever leaves helps no more than whoever has fallen
    EXPECT_FALSE(boss.CantBeTarget());
    // 600 - 900 would kill him; the second mark holds him at 300.
    live.Hit(anna, hero, boss, 900);
    EXPECT_EQ(boss.Hp(), 300);
}

// Two requests make things fall by themselves: one names a spawn point, the other an actor. Anna
// leads the monsters here, so lack of control over the boss can't be what keeps him standing. The
// answers to her requests are left open; only the outcome counts.
TEST(LiveGame, NobodyWinsByAskingTheBossToFall) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Raid, "anna", 901);
    live.Play({&anna});
    for (const auto& point : live.game->GetWorld().SpawnPoints()) {
        Protocol::SelfDestructSpawnPointActor message;
        message.set_pointid(point->Id());
        live.Ask(anna, NET_ARENA_SELF_DESTRUCT_SPAWNPOINT_ACTOR, message);
    }
    Protocol::ExecCmd batch;
    batch.set_id(live.Boss()->Id());
    batch.add_selfdestruct();
    batch.add_orders(int32_t(CmdArgType::SelfDestruct));
    batch.add_orders(0);
    live.Ask(anna, NET_ACTOR_EXEC_CMD, batch);
    // A second of steps, so that a fall carried out only in a later step would show, too.
    live.Run(1);
    EXPECT_FALSE(live.Boss()->IsDead());
}

// Clients say how hard they strike, so the server holds them to an allowance that depends on the
// hero's strength. The liar is third in Play and gets hero 3, who strikes with 1: he may do 200 at
// once, and about 20 more for each second that passes.
TEST(LiveGame, NobodyStrikesHarderThanHeCan) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo"), liar("liar");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo, &liar});
    const Actor &weak = live.HeroActor("liar"), &boss = *live.Boss();
    live.Hit(liar, weak, boss, 1e9f);
    EXPECT_EQ(boss.Hp(), 800) << "two hundred times what he strikes with";
    // The first blow has used up the allowance and the clock stands still, so even blows of 1 do
    // nothing.
    for (int i = 0; i < 100; ++i) live.Hit(liar, weak, boss, 1);
    EXPECT_EQ(boss.Hp(), 800) << "nor does he strike without end";
    live.Run(1);
    // One second has given back about 20, and 800 - 20 = 780, whatever the message claims.
    live.Hit(liar, weak, boss, 1e9f);
    EXPECT_NEAR(boss.Hp(), 780, 1);

    Protocol::ExecCmd poisoned;
    poisoned.set_id(weak.Id());
    poisoned.add_orders(int32_t(CmdArgType::AddBuff));
    poisoned.add_orders(0);
    auto& gift = *poisoned.add_addbuff();
    gift.set_target(boss.Id());
    gift.add_buffs()->set_abilitytype(int32_t(ActorAbilityType::Hp));
    gift.mutable_buffs(0)->set_fixamount(-100'000);
    // The batch is answered with Ok, yet the buff in it, which would take 100,000 from the boss's
    // health, leaves his maximum as it was.
    EXPECT_EQ(live.Ask(liar, NET_ACTOR_EXEC_CMD, poisoned), ResultCode::Ok);
    EXPECT_EQ(boss.MaxHp(), 1000);
}

/// Clients show that nothing hurts him: then nothing may be missing afterwards.
TEST(LiveGame, WhoeverCantBeHurtLosesNothingUntilThatEnds) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Raid, "anna", 901);
    live.Play({&anna});
    Actor &hero = live.HeroActor("anna"), &boss = *live.Boss();
    // The hero puts the condition on himself, by a request such as his client would send.
    const auto guard = [&](float seconds) {
        Protocol::ExecCmd batch;
        batch.set_id(hero.Id());
        batch.add_orders(int32_t(CmdArgType::AddCondition));
        batch.add_orders(0);
        auto& condition = *batch.add_addcondition();
        condition.set_target(hero.Id());
        condition.set_type(int32_t(ActorConditionType::Invulnerable));
        condition.set_keeptime(seconds);
        EXPECT_EQ(live.Ask(anna, NET_ACTOR_EXEC_CMD, batch), ResultCode::Ok);
    };
    // Anna may strike with the boss because she leads him. A blow that lands costs the hero 1 of
    // his 100, so this can be asked several times without killing him.
    const auto isHurt = [&] {
        const float before = hero.Hp();
        live.Hit(anna, boss, hero, 1);
        return hero.Hp() < before;
    };
    // 1.4 s lies within the 1.5 s of the guard, and 1.4 + 0.2 = 1.6 s beyond it.
    guard(1.5f);
    live.Run(1.4f);
    EXPECT_FALSE(isHurt());
    live.Run(0.2f);
    EXPECT_TRUE(isHurt());
    guard(1e9f);  // as long as a skill goes on
    EXPECT_FALSE(isHurt());
    // Death ends the condition. Otherwise he would get up and stay beyond harm for the rest of a
    // billion seconds.
    hero.SelfDestruct();
    hero.Revive();
    EXPECT_TRUE(isHurt());
}

// A batch has one list for each kind of command, and orders gives the sequence across them in
// pairs of kind and index. The game walks through the pairs and relays those it has accepted, in
// the same order, to the sender as well as to the others.
TEST(LiveGame, ABatchGoesToAllInItsOwnOrder) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    const int32_t self = live.HeroActor("anna").Id(), boss = live.Boss()->Id();
    const auto sent = [&](const std::vector<int32_t>& orders) {
        Protocol::ExecCmd batch;
        batch.set_id(self);
        batch.add_stop();
        batch.add_move()->set_cx(7);
        batch.add_damage()->set_target(boss);
        batch.add_heal()->set_target(self);
        // Each batch carries the same four entries; the cases differ only in the orders that point
        // to them.
        batch.mutable_orders()->Add(orders.begin(), orders.end());
        EXPECT_EQ(live.Ask(anna, NET_ACTOR_EXEC_CMD, batch), ResultCode::Ok);
        const auto heard = bo.Last<Protocol::ExecCmd>(NET_ACTOR_EXEC_CMD).orders();
        EXPECT_EQ(anna.heard.back(), bo.heard.back());
        return std::vector<int32_t>(heard.begin(), heard.end());
    };
    // 5, 1 asks for a second damage entry where only one was sent, so the 21, 0 behind it is lost,
    // too. In the last case 21 has no index after it, and only the whole pair before it goes out.
    const struct {
        std::vector<int32_t> orders, relayed;
    } cases[] = {
        {{21, 0, 1, 0, 5, 0, 13, 0}, {21, 0, 1, 0, 5, 0, 13, 0}},
        {{1, 0, 99, 0, 21, 0}, {1, 0, 21, 0}},  // what nobody knows is skipped
        {{1, 0, 5, 1, 21, 0}, {1, 0}},          // what isn't there ends the batch
        {{1, 0, 21}, {1, 0}},
    };
    for (const auto& c : cases) EXPECT_EQ(sent(c.orders), c.relayed);
    // Each case contains the pair 1, 0, so the move has been carried out each time, and cx has
    // become his position.
    EXPECT_EQ(live.HeroActor("anna").Pos().x, 7);
}

/// Whoever comes is told of all that stands there, by a line that takes 16 MB at once.
TEST(LiveGame, NobodyFillsAFieldUntilTheOthersLinesBreak) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    // add has to append exactly one entry to the list of its kind, since the pair number i points
    // at index i.
    const auto say = [&](int32_t who, CmdArgType kind, int count, auto add) {
        Protocol::ExecCmd batch;
        batch.set_id(who);
        for (int i = 0; i < count; ++i) {
            batch.add_orders(int32_t(kind));
            batch.add_orders(i);
            add(batch);
        }
        return live.Ask(anna, NET_ACTOR_EXEC_CMD, batch);
    };
    // letters is the length of the area's name; rbegin reaches the entry that the line before has
    // added.
    const auto area = [&](int32_t who, size_t letters, int count) {
        return say(who, CmdArgType::CreateAoe, count, [letters](auto& batch) {
            batch.add_createaoe()->set_argkey(std::string(letters, 'x'));
            batch.mutable_createaoe()->rbegin()->set_duration(100);
        });
    };
    const int32_t self = live.HeroActor("anna").Id();
    // A name of 4 MiB gets the whole request refused. With 1000 letters the batch is accepted, but
    // its area is left out of what the others hear.
    EXPECT_NE(area(self, 4 << 20, 1), ResultCode::Ok);
    EXPECT_EQ(area(self, 1000, 1), ResultCode::Ok);
    EXPECT_EQ(bo.Last<Protocol::ExecCmd>(NET_ACTOR_EXEC_CMD).createaoe_size(), 0) << "no area has such a name";
    // This asks for 50 * 20 = 1000 helpers. More than 100 must really stand there, else the reply
    // at the end would be small only because the field is nearly empty.
    for (int i = 0; i < 50; ++i)
        say(self, CmdArgType::Summon, 1, [](auto& batch) {
            auto& summon = *batch.add_summon();
            summon.set_racetype(11);
            for (int one = 0; one < 20; ++one) summon.add_poslist();
        });
    // The ids are gathered first, so that no request is handled while the list of actors is being
    // walked.
    std::vector<int32_t> own;
    for (const auto& actor : live.game->GetWorld().Actors())
        if (actor->TeamId() == anna.teamId) own.push_back(actor->Id());
    EXPECT_GT(own.size(), 100u);
    // Had all 1000 helpers come and kept each area, the names alone would make 1000 * 100 * 64 =
    // 6.4 million bytes, more than the 4,194,304 allowed below.
    for (const int32_t one : own) area(one, 64, 100);
    std::string told;
    EXPECT_EQ(live.Ask(bo, NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &told), ResultCode::Ok);
    EXPECT_LT(told.size(), 4u << 20);
}

/// However often somebody casts it, a side has each of his gifts once, and only as long as he stands. All who come hear the same list.
TEST(LiveGame, WhatSomebodyGivesASideCountsOnceAndEndsWithHim) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    const Actor &giver = live.HeroActor("anna"), &other = live.HeroActor("bo");
    // As a target, 0 is the giver's own side and 1 the other one. The lists in the replies go by
    // teamFlag instead: 1 for the heroes, 2 for the monsters.
    constexpr int32_t Own = 0, Others = 1, Speed = 5, Slowness = 7;
    const auto give = [&](Listener& from, const Actor& who, int32_t target, int32_t value) {
        Protocol::ExecCmd batch;
        batch.set_id(who.Id());
        batch.add_orders(35);
        batch.add_orders(0);
        auto& buff = *batch.add_addglobalbuff()->add_buffs();
        buff.set_target(target);
        buff.set_value(value);
        EXPECT_EQ(live.Ask(from, NET_ACTOR_EXEC_CMD, batch), ResultCode::Ok);
    };
    using Gifts = std::vector<std::pair<int32_t, int32_t>>;  // giver and value
    // Keeps the order in which the gifts are told, so the comparisons below check that order as
    // well.
    const auto read = [](const auto& lists, int32_t side) {
        Gifts all;
        for (const auto& buff : lists[side].buffs()) all.emplace_back(buff.invoker(), buff.value());
        return all;
    };
    // Bo asks anew each time, so this is what somebody who comes at that moment would be told.
    const auto world = [&](int32_t side) {
        std::string reply;
        live.Ask(bo, NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &reply);
        Protocol::GetWorldInfoAckMsg told;
        EXPECT_TRUE(told.ParseFromString(reply));
        return read(told.globalbuffs(), side);
    };
    // Anna's three casts must leave one entry, while bo's gift of the same value stays beside it:
    // gifts are told apart by their giver, not by value alone.
    for (int i = 0; i < 3; ++i) give(anna, giver, Own, Speed);
    give(bo, other, Own, Speed);
    give(anna, giver, Others, Slowness);
    const Gifts both{{giver.Id(), Speed}, {other.Id(), Speed}};
    // The last batch gave something to the monsters only, yet its result carries the heroes' list
    // as well, and whole.
    EXPECT_EQ(read(bo.Last<Protocol::ExecCmd>(NET_ACTOR_EXEC_CMD).addglobalbuff(0).result(), 1), both);
    EXPECT_EQ(world(1), both);
    EXPECT_EQ(world(2), (Gifts{{giver.Id(), Slowness}}));
    Protocol::ActorInfo comer;
    // The description of a single actor has the gifts of his side, too: the boss bears anna's
    // Slowness and none of the heroes' Speed.
    live.Boss()->FillInfo(comer);
    EXPECT_EQ(std::vector<int32_t>(comer.globalbuffops().begin(), comer.globalbuffops().end()), std::vector<int32_t>{Slowness});

    // The boss kills the giver, who has only 100 health. Both gifts of that hero go, on either
    // side, and bo's stays.
    live.Hit(anna, *live.Boss(), giver, 1000);
    ASSERT_TRUE(giver.IsDead());
    EXPECT_EQ(world(1), (Gifts{{other.Id(), Speed}}));
    EXPECT_TRUE(world(2).empty());
}

// Two games: in one the hero lives on, in the other he falls right after the boss. The end comes
// five seconds after the boss's death in both, but it is a victory only if somebody stands then.
TEST(LiveGame, TheEndFollowsTheBossByFiveSecondsAndNeedsSomebodyOnHisFeet) {
    const GameData data = Rows();
    for (const bool isAlive : {true, false}) {
        LiveGame live;
        Listener anna("anna");
        live.Open(Raid, "anna", 901);
        live.Play({&anna});
        Actor& hero = live.HeroActor("anna");
        Actor& boss = *live.Boss();
        // Each round brings the boss to his next mark and clears away the slaves who shield him:
        // 1000 to 600, to 300, to 0. No step runs meanwhile, so the clock still shows the moment
        // of his death when endtime is compared with it.
        while (!boss.IsDead()) {
            live.Hit(anna, hero, boss, 1000);
            for (Actor* slave : live.game->GetWorld().GetAliveSlaveActors(boss.Id())) live.Hit(anna, hero, *slave, 50);
        }
        const auto killed = anna.Last<Protocol::KillBossNotifyMsg>(NET_ARENA_KILL_BOSS_NOTIFY);
        EXPECT_EQ(killed.endtime(), live.now);
        EXPECT_EQ(killed.delay(), 5000);
        EXPECT_LT(anna.Place(NET_ACTOR_DIE_NOTIFY), anna.Place(NET_ACTOR_EXEC_CMD));  // first that he falls, then the blow
        // A raid's dead have 10 s to be revived and nobody asks for a ticket, so he still lies
        // there when the end comes.
        if (!isAlive) hero.SelfDestruct();
        // 4.9 s is just before the end, 4.9 + 0.2 = 5.1 s just after it.
        live.Run(4.9f);
        EXPECT_EQ(anna.Count(NET_ARENA_GAME_END), 0);
        live.Run(0.2f);
        const auto end = anna.Last<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END);
        EXPECT_EQ(end.state(), isAlive);
        ASSERT_EQ(end.record().players_size(), 1);
        EXPECT_GE(end.record().players(0).damagedealt(), 1000);
        // As long as a whole raid may last: the time limit passes, and it mustn't end a second
        // time what is over already.
        live.Run(300);
        EXPECT_EQ(live.ended, 1);
        EXPECT_EQ(anna.Count(NET_ARENA_GAME_END), 1);
    }
}

// Bo and cleo both leave before the boss falls, but only bo has said that he gives up. The game
// keeps an entry for each of them, so the result of somebody who is gone can still be asked for.
TEST(LiveGame, WhoeverGivesUpHasLostAlsoWhenHisFriendsWin) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo"), cleo("cleo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo, &cleo});
    EXPECT_EQ(live.Ask(bo, NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    live.game->Leave(bo);
    live.game->Leave(cleo);  // whose line has broken
    Actor& boss = *live.Boss();
    while (!boss.IsDead()) {
        live.Hit(anna, live.HeroActor("anna"), boss, 1000);
        for (Actor* slave : live.game->GetWorld().GetAliveSlaveActors(boss.Id())) live.Hit(anna, live.HeroActor("anna"), *slave, 50);
    }
    const auto isWon = [&live](const Listener& one) {
        return live.game->ResultFor(*ArenaExtensions::FindEntry(&live.game->Info(), one.teamId)) == GameResultState::Victory;
    };
    // The first round looks between the boss's death and the end, where the results must be known
    // already. Run(6) then passes the five seconds, and the second round finds the game over with
    // the same results.
    for (const bool isOver : {false, true}) {  // servers may end between the boss's death and the end
        EXPECT_EQ(live.game->IsOver(), isOver);
        EXPECT_TRUE(isWon(anna) && isWon(cleo) && !isWon(bo)) << isOver;
        live.Run(6);
    }
}

/// On a slow line he leaves a battle that he sees going on.
TEST(LiveGame, WhoeverGivesUpBeforeHeHearsThatTheBossHasFallenHasWon) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Raid, "anna", 901);
    live.Play({&anna});
    // Called on the server itself, this fells the boss at once, past his marks. No step runs
    // before anna retires, so she does it within the five seconds before the end, when the battle
    // is already won.
    live.Boss()->SelfDestruct();
    EXPECT_EQ(live.Ask(anna, NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    live.Run(6);
    EXPECT_EQ(anna.Last<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), int32_t(GameResultState::Victory));
}

// A beast's score is twice the seconds left, plus 1000 for the step, plus the bonuses. The boss's
// death fixes it: the six seconds run afterwards take nothing away.
TEST(LiveGame, AClearIsWorthItsTimeAndItsBonuses) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    Game& game = live.Open(Beast, "anna");
    live.Play({&anna});
    // Point 2 isn't active on start, so its slave comes only when somebody asks. The bonus of 50
    // goes by the point's name, Left.
    Protocol::SpawnMsg spawn;
    spawn.set_pointid(2);
    live.Ask(anna, NET_ARENA_SPAWN_REQUEST, spawn);
    live.Hit(anna, live.HeroActor("anna"), *live.Find([](const Actor& actor) { return actor.RaceType() == 11; }), 50);
    EXPECT_EQ(anna.Last<Protocol::GainKillBonusScoreNotifyMsg>(NET_ARENA_GAIN_KILL_BONUS_SCORE_NOTIFY).score(), 50);

    // The clock is set, not run, so no step sees the time between. 120 s after the start 180 of
    // the 300 are left, worth 360 points.
    live.now = game.Info().startTime + 120000;
    live.Hit(anna, live.HeroActor("anna"), *live.Boss(), 1000);
    EXPECT_EQ(game.CalcGameScore("anna"), 1410) << "as good as won";  // 2 * (300 - 120) + 1000 + 50
    live.Run(6);
    EXPECT_EQ(game.CalcGameScore("anna"), 1410);
    EXPECT_EQ(game.CalcGameScore("bo"), 0);
}

// Even where heroes rise at once, it takes a later step and doesn't happen within the death
// itself. Otherwise the news of his revival could go out before that of his death, and whoever
// hears them in turn would take him for dead.
TEST(LiveGame, WhoeverComesBackDoesSoAfterHisDeath) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Beast, "anna");  // heroes rise at once there
    live.Play({&anna});
    live.HeroActor("anna").SelfDestruct();
    EXPECT_EQ(anna.Count(NET_ACTOR_REVIVE_NOTIFY), 0);
    live.Run(0.1f);
    // Place gives -1 for what was never heard, so this also fails if he doesn't rise at all.
    EXPECT_LT(anna.Place(NET_ACTOR_DIE_NOTIFY), anna.Place(NET_ACTOR_REVIVE_NOTIFY));
}

/// All others have seen him walk there since: he, too, finds him at the end of it.
TEST(LiveGame, WhoeverComesBackSeesTheOthersWhereTheirLastWalkEnds) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bert("bert");
    live.Open(Beast, "anna");
    live.Play({&anna, &bert});
    Protocol::MoveMsg walk;
    // cx is where he stands when he sets out, x and z are where the walk ends.
    walk.set_id(live.HeroActor("anna").Id());
    walk.set_cx(1);
    walk.set_x(13);
    walk.set_z(5);
    ASSERT_EQ(live.Ask(anna, NET_ACTOR_MOVE_REQUEST, walk), ResultCode::Ok);
    // No step runs between the walk and the question, so the reply can't owe the end of the walk
    // to time that has passed.
    std::string reply;
    ASSERT_EQ(live.Ask(bert, NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::EnterGameMsg(), &reply), ResultCode::Ok);
    Protocol::GetWorldInfoAckMsg told;
    ASSERT_TRUE(told.ParseFromString(reply));
    const auto she = std::ranges::find(told.actors(), walk.id(), &Protocol::ActorInfo::id);
    // she is dereferenced next, so the test must stop here if the reply lacks anna's hero.
    ASSERT_NE(she, told.actors().end());
    EXPECT_EQ(std::pair(she->x(), she->z()), std::pair(13.0f, 5.0f));
}

// Anna sends no request for a ticket. The game itself asks its host for a late one when the 10 s
// are up, before it counts her as lost; as she is alone, the raid would end there.
TEST(LiveGame, WhoeverHasPaidInTimeGetsUpHoweverSlowHisLineIs) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna");
    live.Open(Raid, "anna", 901);
    live.Play({&anna});
    Actor& hero = live.HeroActor("anna");
    live.hasLateTickets = true;
    hero.SelfDestruct();
    // 9.8 s is too early for that, and 9.8 + 0.4 = 10.2 s is past it.
    live.Run(9.8f);
    EXPECT_TRUE(hero.IsDead());
    live.Run(0.4f);
    EXPECT_FALSE(hero.IsDead() || live.game->IsOver());
}

// Goes through the refusals first, then through the one revival that a raid allows. Being refused
// for lack of tickets doesn't use it up, as the Ok right afterwards shows.
TEST(LiveGame, ATicketRevivesWhileThereAreSome) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    Actor& hero = live.HeroActor("anna");
    const auto ask = [&](Listener& from, int32_t id) {
        Protocol::UseReviveTicketMsg message;
        message.set_id(id);
        return live.Ask(from, NET_ARENA_USE_REVIVE_TICKET_REQUEST, message);
    };
    // There is no actor 999, and a hero who stands needs no ticket. Bo is refused below because
    // the fallen hero isn't his.
    EXPECT_EQ(ask(anna, 999), ResultCode::Error);
    EXPECT_EQ(ask(anna, hero.Id()), ResultCode::ActorIsNotDead);
    hero.SelfDestruct();
    EXPECT_EQ(ask(bo, hero.Id()), ResultCode::Error);
    live.hasTickets = false;
    EXPECT_EQ(ask(anna, hero.Id()), ResultCode::NoReviveTicket);
    live.hasTickets = true;
    EXPECT_EQ(ask(anna, hero.Id()), ResultCode::Ok);
    EXPECT_FALSE(hero.IsDead());

    hero.SelfDestruct();  // a second time is once too often
    live.Run(0.1f);
    EXPECT_EQ(ask(anna, hero.Id()), ResultCode::Retired);
    EXPECT_FALSE(live.game->IsOver());
    // Bo has his revival still before him, so the raid waits for him although anna is out of it.
    // His 10 s count from his own death: at 9.8 s it goes on, at 10.2 s it is lost.
    live.HeroActor("bo").SelfDestruct();
    live.Run(9.8f);
    EXPECT_FALSE(live.game->IsOver());  // so long he may decide
    live.Run(0.4f);
    EXPECT_EQ(bo.Last<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), 0);
}

// Both fall at once, and after 10 s without a revival the raid is lost. At 11 + 7 = 18 s they
// still lie there, by 22 s they stand again.
TEST(LiveGame, AfterADefeatAllGetUpAndWhoeverGoesHomeTakesHisHeroAlong) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    // Far from the raid's start point at 1, 2, so that rising there instead of where he fell would
    // show.
    live.HeroActor("anna").SetPos({60, 0});
    for (const char* who : {"anna", "bo"}) live.HeroActor(who).SelfDestruct();
    live.Run(11);
    ASSERT_TRUE(live.game->IsOver());
    live.Run(7);
    EXPECT_TRUE(live.HeroActor("anna").IsDead());  // nobody rises in a beam of light before he has heard that all was lost
    live.Run(4);
    EXPECT_FALSE(live.HeroActor("anna").IsDead());
    EXPECT_EQ(live.HeroActor("anna").Pos().x, 60) << "where the others stand, too";
    // Read before bo leaves, since HeroActor would find nobody afterwards.
    const int32_t his = live.HeroActor("bo").Id();
    live.game->Leave(bo);
    // This holds once the game is over. In battle the hero of somebody who leaves stays, and
    // another leads him.
    EXPECT_EQ(anna.Last<Protocol::ActorDisappearNotifyMsg>(NET_ACTOR_DISAPPEAR_NOTIFY).id(), his);
}

// Takes one room with three places through its refusals. The order counts: each step needs the
// state that the ones before have left.
TEST(LiveGame, RoomsRefuseWhoDoesntFit) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo"), cleo("cleo"), dan("dan"), other("other");
    Game& game = live.Open(Raid, "anna", 901);
    const auto kick = [&](Listener& from, const Listener& whom) {
        Protocol::KickPlayerMsg message;
        message.set_teamid(whom.teamId);
        return live.Ask(from, NET_ARENA_KICK_PLAYER_REQUEST, message);
    };
    EXPECT_EQ(live.Ask(anna, NET_ARENA_READY_REQUEST), ResultCode::Auth);  // first one logs in
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    // The name in the message is compared, not the listener's own, so a second bo is turned away.
    Protocol::ArenaLoginByGameIdMsg twin;
    twin.set_teamname("bo");
    EXPECT_EQ(live.Ask(other, NET_ARENA_LOGIN_BY_GAMEID_REQUEST, twin), ResultCode::SameTeamNameInGame);
    EXPECT_EQ(live.Join(cleo), ResultCode::Ok);
    // The three places are taken. The kick frees one again, so dan's later refusals must have
    // other reasons than a full room.
    EXPECT_EQ(live.Join(dan), ResultCode::MaxEntryExceed);
    EXPECT_EQ(kick(bo, cleo), ResultCode::Error);
    EXPECT_EQ(kick(anna, cleo), ResultCode::Ok);
    EXPECT_EQ(live.Join(cleo), ResultCode::Kicked);
    EXPECT_EQ(live.Ask(cleo, NET_ARENA_READY_REQUEST), ResultCode::Auth);

    EXPECT_EQ(live.Ask(bo, NET_ARENA_READY_REQUEST), ResultCode::NoActorSelect);
    live.heroes["anna"] = LiveGame::Hero("a", "anna", 1);
    live.heroes["bo"] = LiveGame::Hero("b", "bo", 1);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);
    EXPECT_EQ(live.Ask(bo, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);  // raids allow the same hero
    // Join claims a battle power of 100, one less than this.
    game.Info().reqBattlePower = 101;
    EXPECT_EQ(live.Join(dan), ResultCode::LessThanRequiredBattlePower);
    // Anna, the host, hears that somebody isn't ready yet: bo has chosen his hero but hasn't said
    // so.
    EXPECT_EQ(live.Ask(anna, NET_ARENA_PRE_READY_REQUEST), ResultCode::OtherEntryIsNotReady);
    EXPECT_EQ(live.Ask(bo, NET_ARENA_READY_REQUEST), ResultCode::Ok);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_READY_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Count(NET_ARENA_GAME_READY), 1);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_READY_REQUEST), ResultCode::NotPreparing);
    // Dan's battle power is still too low, but that the game has begun is what he is told.
    EXPECT_EQ(live.Join(dan), ResultCode::AlreadyStart);
}

// When the host leaves, bo leads the room, and when she comes back it is hers again. Whoever takes
// over has to say once more that he is ready, while the word of the others stands.
TEST(LiveGame, WhoeverIsLeftInTheRoomSetsOutWhenHeLikes) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo"), cleo("cleo");
    Game& game = live.Open(Raid, "anna", 901);
    for (Listener* one : {&anna, &bo, &cleo}) {
        live.heroes[one->teamId] = LiveGame::Hero(one->teamId, one->teamId, 1);
        EXPECT_EQ(live.Join(*one), ResultCode::Ok);
        EXPECT_EQ(live.Ask(*one, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);
    }
    for (Listener* one : {&bo, &cleo}) EXPECT_EQ(live.Ask(*one, NET_ARENA_READY_REQUEST), ResultCode::Ok);
    game.Leave(anna);
    EXPECT_EQ(game.Info().master, "bo");
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(game.Info().master, "anna") << "else each of them would wait for the other";
    game.Leave(anna);
    // Both who remain had said that they were ready, yet the room doesn't set out by itself when
    // the host goes.
    EXPECT_EQ(bo.Count(NET_ARENA_GAME_READY), 0) << "he had said it to anna";
    EXPECT_EQ(live.Ask(bo, NET_ARENA_READY_REQUEST), ResultCode::Ok);
    EXPECT_EQ(bo.Count(NET_ARENA_GAME_READY), 1) << "nobody else has to say it again";
    for (Listener* one : {&bo, &cleo}) EXPECT_EQ(live.Ask(*one, NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
    // Twice the 30 s after which people are asked whether they go on without a host who has
    // vanished from a battle.
    live.Run(60);
    EXPECT_EQ(bo.Count(NET_ARENA_CREATOR_DISCONNECT), 0) << "nobody has lost a line: she had left before it began";
}

// A bot is a hero hired from another team. If the owner comes herself, the bot has to go first:
// otherwise she would be refused for want of a place or stand there twice.
TEST(LiveGame, WhoeverComesWhereHisHeroHasBeenHiredTakesThatPlace) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo"), cleo("cleo");
    Game& game = live.Open(Raid, "anna", 901);
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    // Anna hires him, so he is filed under her, but his teamId says that he is cleo's.
    live.bots["anna"] = LiveGame::Hero("hired", "cleo", 3);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Ok);
    EXPECT_EQ(live.Join(cleo), ResultCode::Ok) << "the room is full, but for her own place";
    EXPECT_EQ(anna.Last<Protocol::KickPlayerNotifyMsg>(NET_ARENA_KICK_PLAYER_NOTIFY).teamid(), "cleo");
    // Both notices are about cleo. In the other order, people would add her and then strike her
    // out again.
    EXPECT_LT(anna.Place(NET_ARENA_KICK_PLAYER_NOTIFY), anna.Place(NET_ARENA_PLAYER_CONNECT));
    ASSERT_EQ(game.Info().entries.size(), 3u);
    // She starts afresh in her entry, neither marked as a bot nor ready before she has chosen.
    EXPECT_FALSE(game.Info().entries.back()->isBot || game.Info().entries.back()->isReady);
    live.heroes["cleo"] = LiveGame::Hero("c", "cleo", 2);
    EXPECT_EQ(live.Ask(cleo, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);
}

// Places are counted by heroes, and whoever has logged in without choosing counts for one: anna's
// two and bo make 2 + 1 = 3.
TEST(LiveGame, TheHostsOwnHeroesTakeNobodysPlace) {
    const GameData data = Rows();  // for three
    LiveGame live;
    Listener anna("anna"), bo("bo"), cleo("cleo");
    Game& game = live.Open(Raid, "anna", 901);
    // No earlier hero is named in the message, so each choice adds one instead of replacing it.
    // HeroOf gives one hero for each team, so the map has to change before the request.
    const auto add = [&](const char* hero) {
        live.heroes["anna"] = LiveGame::Hero(hero, "anna", 1);
        Protocol::SelectHeroMsg message;
        message.set_actorid(hero);
        return live.Ask(anna, NET_ARENA_SELECT_HERO_REQUEST, message);
    };
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    EXPECT_EQ(add("first"), ResultCode::Ok);
    EXPECT_EQ(add("second"), ResultCode::Ok);
    EXPECT_EQ(add("third"), ResultCode::MaxEntryExceed) << "bo hasn't chosen yet, but he is there";
    EXPECT_EQ(live.Join(cleo), ResultCode::MaxEntryExceed);

    game.Leave(anna);
    // Cleo fits in while anna is away. On her return two of the three places are taken, so only
    // one of her two heroes still has room.
    EXPECT_EQ(live.Join(cleo), ResultCode::Ok);
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(ArenaExtensions::GetActorCount(*ArenaExtensions::FindEntry(&game.Info(), "anna")), 1) << "cleo has come meanwhile";
}

// The beast's row forbids equal heroes and equal roles: beside anna's race 1, bo is refused race 1
// as the same hero and race 4 because it shares role 1.
TEST(LiveGame, GreatBeastsAreHuntedByDifferentHeroes) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Beast, "anna");
    const auto choose = [&](Listener& who, int32_t race) {
        live.heroes[who.teamId] = LiveGame::Hero(who.teamId + std::to_string(race), who.teamId, race);
        Protocol::SelectHeroMsg message;
        // Naming the earlier hero turns a choice into an exchange. Looking at the last entry is
        // enough, since bo came last and is the one who chooses again.
        if (const auto& own = live.game->Info().entries.back()->actorInfo; own && own->teamId == who.teamId)
            message.set_prevactorid(own->_id);
        return live.Ask(who, NET_ARENA_SELECT_HERO_REQUEST, message);
    };
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    EXPECT_EQ(choose(anna, 1), ResultCode::Ok);
    EXPECT_EQ(choose(bo, 1), ResultCode::SameHeroSelected);
    EXPECT_EQ(choose(bo, 4), ResultCode::SameRoleSelected);
    EXPECT_EQ(choose(bo, 2), ResultCode::Ok);
    EXPECT_EQ(choose(bo, 3), ResultCode::Ok);  // in place of the one before
    EXPECT_EQ(choose(bo, 2), ResultCode::Ok);
    // Race 3 is free only because bo has gone back to 2. If the heroes he has exchanged still
    // counted, this bot would be refused.
    live.bots["anna"] = LiveGame::Hero("hired", "friend", 3);
    EXPECT_EQ(live.Ask(bo, NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Error);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_ADD_USER_BOT_REQUEST), ResultCode::Ok);
    // The notice gives the team that owns the bot, not the hero's own id, which is hired.
    EXPECT_EQ(bo.Last<Protocol::AddBotNotifyMsg>(NET_ARENA_ADD_BOT_NOTIFY).id(), "friend");
}

// Anna has loaded and bo hasn't. At 29 s the game still waits; then it starts at once when bo
// comes, or without him at 30.2 s.
TEST(LiveGame, WhoeverWaitsForALoaderWaitsThirtySeconds) {
    const GameData data = Rows();
    for (const bool isSlow : {false, true}) {
        LiveGame live;
        Listener anna("anna"), bo("bo");
        Game& game = live.Open(Raid, "anna", 901);
        live.Load({&anna, &bo});
        live.Ask(anna, NET_ARENA_ENTER_REQUEST);
        live.Run(29);
        EXPECT_EQ(game.State(), GameState::Ready);
        if (isSlow) live.Run(1.2f);
        else live.Ask(bo, NET_ARENA_ENTER_REQUEST);
        // Start and not yet Play, for the raid's delay of 3 s has only begun. The notice must give
        // the same moment as the game's own record.
        EXPECT_EQ(game.State(), GameState::Start);
        EXPECT_EQ(anna.Last<Protocol::GameStartNotifyMsg>(NET_ARENA_GAME_START).starttime(), game.Info().startTime);
    }
}

// The master leads the monsters, and each player his own hero. When the master leaves, the
// monsters and the hero left behind both pass to bo; when she comes back, she gets only the hero.
TEST(LiveGame, MonstersAreLedByWhoeverIsLeft) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    Game& game = live.Open(Raid, "anna", 901);
    live.Play({&anna, &bo});
    Actor& hero = live.HeroActor("anna");
    Actor& boss = *live.Boss();
    EXPECT_EQ(live.Hit(bo, boss, hero, 1), ResultCode::NoControl);
    EXPECT_EQ(live.Hit(bo, hero, boss, 1), ResultCode::NoControl);
    EXPECT_EQ(live.Hit(anna, boss, hero, 1), ResultCode::Ok);

    game.Leave(anna);
    EXPECT_LT(bo.Place(NET_ARENA_PLAYER_DISCONNECT), bo.Place(NET_ARENA_CHANGE_MASTER));
    EXPECT_EQ(bo.Last<Protocol::ChangeMasterMsg>(NET_ARENA_CHANGE_MASTER).teamid(), "bo");
    EXPECT_EQ(live.Hit(bo, boss, hero, 1), ResultCode::Ok);
    EXPECT_EQ(live.Hit(bo, hero, boss, 1), ResultCode::Ok);

    // She comes back to the world as it is, on a new line, and leads her own hero again.
    Listener again("anna");
    std::string reply;
    // The message is empty, so it is by the teamId of the new line that the game knows her.
    EXPECT_EQ(live.Ask(again, NET_ARENA_LOGIN_BY_TOKEN_REQUEST, Protocol::ArenaLoginByTokenMsg()), ResultCode::Ok);
    EXPECT_EQ(live.Ask(again, NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &reply), ResultCode::Ok);
    Protocol::GetWorldInfoAckMsg world;
    ASSERT_TRUE(world.ParseFromString(reply));
    // Two heroes and the boss. He has lost so little that he is far above his mark at 600, so no
    // slaves have come.
    ASSERT_EQ(world.actors_size(), 3);
    EXPECT_EQ(world.actors(0).hp(), hero.Hp());
    EXPECT_EQ(live.Hit(bo, hero, boss, 1), ResultCode::Error);  // not for good: she may leave again
    EXPECT_EQ(live.Hit(again, hero, boss, 1), ResultCode::Ok);
    EXPECT_EQ(live.Hit(bo, boss, hero, 1), ResultCode::Ok);  // the master stays
}

// A master is replaced once his line has been silent for about 4 s: 3900 is still too short, 4100
// is enough. This holds in battle only, and only if there is somebody who can be heard.
TEST(LiveGame, WhoeverLeadsMonstersAndFallsSilentIsReplacedAndMayLeadAgain) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    Game& game = live.Open(Raid, "anna", 901);
    const auto leader = [&] { return game.Info().master; };
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    anna.silentFor = 20'000;
    live.Run(1);
    EXPECT_EQ(leader(), "anna") << "before the battle the room is hers";
    anna.silentFor = 0;
    // Both join once more here, which is Ok for those who are already in the room.
    live.Play({&anna, &bo});
    Actor &boss = *live.Boss(), &hero = live.HeroActor("bo");

    anna.silentFor = bo.silentFor = 20'000;
    live.Run(1);
    EXPECT_EQ(leader(), "anna") << "nobody is heard";
    anna.silentFor = 3900, bo.silentFor = 1000;
    live.Run(1);
    EXPECT_EQ(leader(), "anna") << "her line is only slow";
    // In the third round anna is replaced again, which is possible only because she got the lead
    // back in the second. The three minutes this takes stay below the 300 s of a raid, so the game
    // isn't over before the last blow.
    for (Listener* silent : {&anna, &bo, &anna}) {
        Listener& other = silent == &anna ? bo : anna;
        silent->silentFor = 4100, other.silentFor = 0;
        live.Run(0.1f);
        EXPECT_EQ(other.Last<Protocol::ChangeMasterMsg>(NET_ARENA_CHANGE_MASTER).teamid(), other.teamId);
        EXPECT_EQ(live.Hit(other, boss, hero, 1), ResultCode::Ok);
        live.Run(60);
        EXPECT_EQ(live.Hit(*silent, boss, hero, 1), ResultCode::Error) << "what the line has kept for a minute";
    }
}

// Anna opened the room and would be its master, but she doesn't enter. After 30 s the battle
// begins without her, and the lead goes to bo, who is there.
TEST(LiveGame, WhoeverStillLoadsLeadsNobody) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    const Game& game = live.Open(Raid, "anna", 901);
    live.Load({&anna, &bo});
    live.Ask(bo, NET_ARENA_ENTER_REQUEST);
    live.Run(31);
    EXPECT_EQ(game.Info().master, "bo");
}

// The question comes after 30 s without the host, and each loss of the line begins a new wait.
TEST(LiveGame, FriendsAreAskedWhetherTheyGoOnOnceTheirHostStaysAway) {
    const GameData data = Rows();
    enum Host { StaysAway, ComesBack, LosesHisLineAgain };
    for (const Host host : {StaysAway, ComesBack, LosesHisLineAgain}) {
        LiveGame live;
        // Each look at the clock now takes 1 ms, so two looks within one step differ, as they may
        // on a real clock.
        live.passes = 1;
        Listener anna("anna"), bo("bo"), again("anna");
        Game& game = live.Open(Raid, "anna", 901);
        live.Play({&anna, &bo});
        game.Leave(anna);
        live.Run(29);
        // Anna comes back at 29 s, just before the question. If she goes again at once, only 2 s
        // have passed at the first check and 31 s at the second, so bo is asked by then and not
        // before.
        if (host != StaysAway) live.Ask(again, NET_ARENA_LOGIN_BY_TOKEN_REQUEST, Protocol::ArenaLoginByTokenMsg());
        if (host == LosesHisLineAgain) game.Leave(again);
        live.Run(2);
        EXPECT_EQ(bo.Count(NET_ARENA_CREATOR_DISCONNECT), host == StaysAway);
        // For a host who stays away the count is still 1 after another 29 s: nobody is asked twice
        // about the same loss.
        live.Run(29);
        EXPECT_EQ(bo.Count(NET_ARENA_CREATOR_DISCONNECT), host != ComesBack);
    }
}

// While the room is open, the place of somebody who left is kept for him. The start gives it up,
// and from then on he can't come in again.
TEST(LiveGame, WhoeverLeftTheRoomIsFreeOnceHisFriendsBeginWithoutHim) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    Game& game = live.Open(Raid, "anna", 901);
    EXPECT_EQ(live.Join(anna), ResultCode::Ok);
    EXPECT_EQ(live.Join(bo), ResultCode::Ok);
    game.Leave(anna);
    EXPECT_TRUE(game.HasPlace("anna"));
    // Bo joins a second time in here. With anna gone, his word alone starts the game.
    live.Play({&bo});
    EXPECT_GT(game.State(), GameState::Prepare);
    EXPECT_FALSE(game.HasPlace("anna"));
    EXPECT_EQ(live.Join(anna), ResultCode::AlreadyStart) << "she would stand there without a hero";
}

// Each client runs the same level and asks for the same monster, so anna's first request and bo's
// first count as one. Her second request is a new wish and brings the second of the point's two
// slaves; bo's second adds nothing to it.
TEST(LiveGame, WhatEveryClientAsksForHappensOnce) {
    const GameData data = Rows();
    LiveGame live;
    Listener anna("anna"), bo("bo");
    live.Open(Beast, "anna");
    live.Play({&anna, &bo});
    Protocol::SpawnMsg spawn;
    spawn.set_pointid(2);
    // Heroes and the boss have appeared before this, so only the difference is compared.
    const int before = anna.Count(NET_ACTOR_APPEAR_NOTIFY);
    for (const int expected : {1, 2}) {
        live.Ask(anna, NET_ARENA_SPAWN_REQUEST, spawn);
        live.Ask(bo, NET_ARENA_SPAWN_REQUEST, spawn);
        EXPECT_EQ(anna.Count(NET_ACTOR_APPEAR_NOTIFY) - before, expected);
    }
}

// A World stands here on its own: live serves only as its host, and no game is opened. The test
// therefore decides itself, by the function it hands to Take, whether the sender may move the
// walker.
TEST(LiveGame, ALampKnowsWhoStandsThere) {
    const GameData data = Rows();
    LiveGame live;
    World world(live, 1);
    const auto rule = std::make_shared<ArenaRule>();
    const auto lamp = std::make_shared<CapturePointData>();
    lamp->name = "Lamp";
    rule->capturePoints = {lamp};
    world.LoadRule(rule, 0);
    Listener anna("anna");
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = hero->level = 1;
    Actor& walker = world.AddActor(std::make_shared<Actor>(world, ActorTraits(), hero, 100), false);
    std::vector<std::string> told;
    world.onArea = [&told](Actor&, const String& name, bool isInside) {
        told.push_back(std::string(name.View()) + (isInside ? "+" : "-"));
    };
    // Gives back how many stand at the lamp after the request, so each check below shows the
    // effect and not the answer.
    const auto step = [&](ArenaPacketId packet, const char* name, bool isHis = true) {
        Protocol::EnterCapturePointMsg message;
        message.set_id(walker.Id());
        message.set_name(name);
        world.Take(anna, packet, message.SerializeAsString(),
                   [isHis](const Actor&) { return isHis ? ResultCode::Ok : ResultCode::NoControl; });
        return world.FindCapturePoint("Lamp")->Actors().size();
    };
    EXPECT_EQ(step(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, "Lamp", false), 0u) << "he is somebody else's";
    EXPECT_EQ(step(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, "Moon"), 0u);
    EXPECT_EQ(step(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, "Lamp"), 1u);
    // Entering twice doesn't put him there twice, but onArea is called again, hence two pluses in
    // a row in the list at the end.
    EXPECT_EQ(step(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, "Lamp"), 1u);
    EXPECT_EQ(step(NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST, "Lamp"), 0u);
    EXPECT_EQ(step(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, "Lamp"), 1u);
    world.RemoveActor(walker, false);
    // Removing him empties the lamp without a call to onArea, so the list ends with a plus and has
    // no second minus.
    EXPECT_TRUE(world.FindCapturePoint("Lamp")->Actors().empty()) << "whoever is gone takes nothing";
    EXPECT_EQ(told, (std::vector<std::string>{"Lamp+", "Lamp+", "Lamp-", "Lamp+"}));
}

/// A game that is told the same at the same times tells the same. And whatever strangers send, it neither falls nor listens.
TEST(LiveGame, TheSameSeedTellsTheSameWhateverStrangersSend) {
    const GameData data = Rows();
    std::vector<Listener::Notice> told[2];
    // Both runs have the same game seed 7, the same noise seed 3 and the same turns of the clock,
    // so a difference could come only from the game itself.
    for (auto& heard : told) {
        LiveGame live;
        Listener anna("anna"), bo("bo");
        live.Open(Raid, "anna", 901, 7);
        live.Play({&anna, &bo});
        MersenneTwister noise(3);
        Protocol::ExecCmd batch;
        batch.set_id(live.HeroActor("bo").Id());
        batch.add_orders(5);
        batch.add_orders(0);
        batch.add_damage()->set_target(live.Boss()->Id());
        batch.mutable_damage(0)->set_evadechance(500);
        batch.mutable_damage(0)->set_hpdmg(3);
        const std::string sound = batch.SerializeAsString();
        std::string reply;
        for (int i = 0; i < 20000; ++i) {
            // A sound blow by bo's hero is cut at some length, and up to three of its bytes are
            // replaced. What is sent thus ranges from nothing at all to a message that is still
            // whole.
            std::string bytes = sound.substr(0, size_t(noise.Next(0, int32_t(sound.size()))));
            for (int changes = noise.Next(0, 3); changes > 0 && !bytes.empty(); --changes)
                bytes[size_t(noise.Next(0, int32_t(bytes.size()) - 1))] = char(noise.Next(0, 255));
            const auto request = ArenaPacketId(noise.Next(0, 1) ? 1000 : noise.Next(200, 262) + 1000 * noise.Next(0, 1));
            // Giving up needs no content, so this request could take effect whatever its bytes are
            // and end bo's part in the battle.
            if (request != NET_ARENA_RETIRE_REQUEST) live.game->Take(bo, request, bytes, reply);
            // 200 times 0.1 s: the game goes on for 20 s between the noise, well within its 300.
            if (i % 100 == 0) live.Run(0.1f);
        }
        // However the noise was understood, nobody may end with less than no health or more than
        // his maximum, and anna must still get her answer.
        for (const auto& actor : live.game->GetWorld().Actors()) EXPECT_TRUE(actor->Hp() >= 0 && actor->Hp() <= actor->MaxHp());
        EXPECT_EQ(live.Ask(anna, NET_ARENA_GET_WORLD_INFO_REQUEST), ResultCode::Ok);
        heard = anna.heard;
    }
    EXPECT_TRUE(told[0] == told[1]);
    // Two empty recordings would be equal, too, so there has to be enough in them for the
    // comparison to mean something.
    EXPECT_GT(told[0].size(), 300u);
}

}  // namespace game::Arena::Virtual
