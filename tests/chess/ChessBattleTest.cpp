/*
 * Plays small duels on hand-made rows and checks the rules by the event log, the health left and
 * the computer's choices. Rows writes the JSON, Duel loads it and sets up the units, and
 * Duel::Turn plays one turn and hands back the events which that turn added. The last two tests
 * take the rows of GameData::World and play with DuelRunner, to show that a seed and its skills
 * settle the whole log.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "tests/chess/DuelRunner.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Event = ChessBattleEventType;
using enum ChessBattleWorld::AdvanceResult;

/// Units of 1,000 health and 100 attack, without defence; unit 1 is the fastest. Unit N has the skills N1 (a plain blow), N2 and N3, as far
/// as they are given.
std::string Rows(const std::string& skills) {
    // The units name their skills N2 and N3 even if no row describes them, so a test adds only the
    // ones it is about.
    std::string rows = R"({"actionGuageFactor": 10, "maxEffectHitRate": 1000, "maxCriticalHitRate": 1000, "defRateFormula1": 1000,
        "defRateFormula2": 1000, "defRateFormula3": 1, "maxDefRate": 0.8, "maxHpBreakableRate": 30, "counterStrongAttr": 0.3,
        "counterWeakAttr": -0.3, "abilityDistsByLevel": [100, 150], "raceDatas": [)";
    std::string blows;
    for (int i = 1; i <= 4; ++i) {
        const std::string n = std::to_string(i);
        // Attack speeds are 130, 120, 110 and 100 for units 1 to 4, which makes the order of turns
        // known to the tests.
        rows += (i > 1 ? "," : "") + std::string(R"({"race": )") + n + R"(, "hp": 1000, "attack": 100, "attackSpeed": )" +
                std::to_string(140 - 10 * i) + R"(, "skill1": )" + n + R"(1, "skill2": )" + n + R"(2, "skill3": )" + n + "3}";
        blows += (i > 1 ? "," : "") + std::string(R"({"type": )") + n + R"(1, "target": "Enemy", "actionDatas": [
            {"groupId": 1, "trigger": "SelectTarget", "target": "Selected", "action": "Attack", "vCoefficient01": 100}]})";
    }
    // The comma is written only if there are skills to follow, since JSON allows none before the
    // closing bracket.
    return rows + R"(], "skillDatas": [)" + blows + (skills.empty() ? "" : ",") + skills + "]}";
}

/// One or two units a side, who use their plain blow on the other side's first unless told otherwise.
struct Duel {
    // The order of these members matters: data is filled from rows, and world is made after the
    // data is loaded and destroyed before it goes.
    std::string rows;
    GameData data;
    ChessBattleWorld world;

    explicit Duel(const std::string& skills, std::initializer_list<int> mine = {1}, std::initializer_list<int> theirs = {2})
        : rows(Rows(skills)), data{{"ChessBalanceData", rows}} {
        world.Init(1);
        const auto join = [&](int32_t side, std::initializer_list<int> races) {
            int32_t order = 0;
            for (const int race : races) {
                // The race is also the external id by which Unit finds its unit, so a race can
                // join a duel only once.
                world.CreateBattleActor(race, side, order, race, 1, ChessAttr::None, order == 0, false);
                ++order;
            }
        };
        join(1, mine);
        join(2, theirs);
    }
    ChessBattleActor& Unit(int32_t race) { return *world.FindBattleActorByExternalId(race); }

    /// Runs the next turn: `skill` 0 is the plain blow.
    std::vector<ChessBattleEvent> Turn(int32_t skill = 0, std::vector<int32_t> races = {}) {
        // The log grows through the whole duel; its length before the turn marks where the turn's
        // own events begin.
        const size_t before = world.Events().size();
        if (world.Advance() == WaitUseSkill) {
            ChessBattleActor& actor = *world.FindBattleActorById(world.ActorIdInTurn());
            std::vector<int32_t> targets;
            for (const int32_t race : races) targets.push_back(Unit(race).Id());
            // targets.empty() is asked again for each actor, so only the first living opponent is
            // added, and nobody at all if the test has named its targets.
            for (const auto& other : world.Actors())
                if (targets.empty() && other->ClientId() != actor.ClientId() && !other->IsDead()) targets.push_back(other->Id());
            world.ReserveUseSkill(actor.Id(), skill ? skill : actor.DefaultSkill(), targets);
            // The first Advance stopped to wait for a skill; this one carries out what has just
            // been reserved.
            world.Advance();
        }
        return {world.Events().begin() + ptrdiff_t(before), world.Events().end()};
    }
    static std::vector<ChessBattleEvent> Only(const std::vector<ChessBattleEvent>& events, Event type) {
        std::vector<ChessBattleEvent> found;
        std::copy_if(events.begin(), events.end(), std::back_inserter(found), [&](const auto& e) { return e.type == type; });
        return found;
    }
};

// The type decides who owns the skill: 22 is the second skill of unit 2, and 32 that of unit 3.
std::string Skill(int type, const char* target, const std::string& actions) {
    return R"({"type": )" + std::to_string(type) + R"(, "target": ")" + target + R"(", "actionDatas": [)" + actions + "]}";
}

TEST(ChessBattleFormula, RoundsHalvesToEven) {
    struct {
        float value;
        int32_t rounded;
    } cases[] = {{0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {-0.5f, 0}, {-1.5f, -2}, {-2.5f, -2}, {0.49f, 0}, {1.6f, 2}, {-1.6f, -2}};
    for (const auto& c : cases) EXPECT_EQ(ChessBattleFormula::ToRoundInt(c.value), c.rounded) << c.value;
    // 3e9 is beyond the largest int32_t, 2,147,483,647, and must throw instead of turning into
    // some other number.
    EXPECT_THROW(ChessBattleFormula::ToRoundInt(3e9f), std::overflow_error);
}

TEST(ChessBattleFormula, DefenceTakesItsShareOfTheRoundedWhole) {
    GameData data{{"ChessBalanceData", Rows("")}};
    // The whole is 150 each time: 100 attack at 100 percent, and half as much again. A defence of
    // 1000 takes half of it, 75. A negative one counts as none. A huge one stops at maxDefRate,
    // 0.8, which takes 120 and leaves 30.
    struct {
        int32_t defense, finalDmg, defDmg;
    } cases[] = {{0, 150, 0}, {1000, 75, 75}, {-500, 150, 0}, {1000000, 30, 120}};
    for (const auto& c : cases) {
        const auto result = ChessBattleFormula::CalcDamage(100, 100, 0.5f, c.defense);
        EXPECT_EQ(result.finalDmg, c.finalDmg) << c.defense;
        EXPECT_EQ(result.defDmg, c.defDmg) << c.defense;
    }
    // Level 2 raises the attack to 150 percent, but the speed of unit 1 stays at 130. A race
    // without a row has 0 instead of failing.
    EXPECT_EQ(ChessBattleFormula::CalcAbility(ChessAbilityType::Attack, 1, 2), 150);
    EXPECT_EQ(ChessBattleFormula::CalcAbility(ChessAbilityType::AttackSpeed, 1, 2), 130);
    EXPECT_EQ(ChessBattleFormula::CalcAbility(ChessAbilityType::Hp, 99, 1), 0);
}

TEST(ChessBattle, TheFasterUnitStrikesFirstAndTheDuelEndsWithTheLastDeath) {
    Duel duel("");
    std::vector<int32_t> order;
    // The limit of 100 strikes ends the loop even if nobody ever dies.
    while (duel.world.Advance() != Done && order.size() < 100) {
        const auto turn = duel.Turn();
        for (const auto& e : Duel::Only(turn, Event::SelectSkillStart)) order.push_back(e.invokerId);
    }
    ASSERT_EQ(order.size(), 19u);  // ten blows kill, and the first to strike is the first to have struck ten times
    EXPECT_EQ(order[0], 1);
    EXPECT_TRUE(duel.Unit(2).IsDead());
    // Unit 2 has struck nine times before its death, and nine blows of 100 leave 100 of the 1,000.
    EXPECT_EQ(duel.Unit(1).Hp(), 100);
    EXPECT_EQ(duel.world.Events().back().type, Event::TurnEnd);
    EXPECT_EQ(duel.world.Advance(), Done);
}

TEST(ChessBattle, SomebodyElsesTurnEndsIt) {
    Duel duel("");
    ASSERT_EQ(duel.world.Advance(), WaitUseSkill);
    // Unit 1 is the fastest and so in turn, but the use is reserved for 2. The duel ends as Done,
    // which is not the same as having failed.
    duel.world.ReserveUseSkill(2, 21, {1});
    EXPECT_EQ(duel.world.Advance(), Done);
    EXPECT_FALSE(duel.world.HasFailed());
}

/// What a blow of 100 does to a unit with one effect, which it gets when it is made.
TEST(ChessBattle, EffectsChangeWhatABlowDoes) {
    // With Reflect 40, the target loses 60 and the attacker 40, hence 940 and 960. With Counter 50
    // the blow lands in full and 50 come back. ShieldOfInvokerHp 10 is a tenth of 1,000, just
    // enough for the blow. A shield that isn't used up reports 0 as defended, whereas one of 30
    // that breaks reports its 30.
    struct {
        const char* effect;
        float v1;
        int32_t damage, defDamage, targetHp, attackerHp;
    } cases[] = {
        {"None", 0, 100, 0, 900, 1000},    {"Invincibility", 0, 0, 100, 1000, 1000}, {"SuperInvincibility", 0, 0, 100, 1000, 1000},
        {"Shield", 30, 70, 30, 930, 1000}, {"Shield", 500, 0, 0, 1000, 1000},        {"ShieldOfInvokerHp", 10, 0, 0, 1000, 1000},
        {"Reflect", 40, 60, 40, 940, 960}, {"Threat", 25, 75, 25, 925, 1000},        {"Brand", 50, 150, 0, 850, 1000},
        {"Counter", 50, 100, 0, 900, 950},
    };
    for (const auto& c : cases) {
        // The Create trigger fires while the Duel is being built, so unit 2 has its effect before
        // the first blow.
        Duel duel(Skill(22, "None",
                        R"({"trigger": "Create", "target": "Self", "chance": 100, "action": "AddEffect", "keepTime": 9, "vEffect": ")" +
                            std::string(c.effect) + R"(", "vCoefficient01": )" + std::to_string(c.v1) + "}"));
        // The first hit is the blow itself; what comes back to the attacker is seen by his health
        // below.
        const auto hits = Duel::Only(duel.Turn(), Event::Damaged);
        ASSERT_FALSE(hits.empty()) << c.effect;
        EXPECT_EQ(hits[0].damage, c.damage) << c.effect << c.v1;
        EXPECT_EQ(hits[0].defDamage, c.defDamage) << c.effect << c.v1;
        EXPECT_EQ(duel.Unit(2).Hp(), c.targetHp) << c.effect << c.v1;
        EXPECT_EQ(duel.Unit(1).Hp(), c.attackerHp) << c.effect << c.v1;
    }
}

TEST(ChessBattle, AGuardTakesHisShareAndStrikesBack) {
    Duel duel(Skill(32, "Friend", R"({"trigger": "TurnStart", "target": "Friend", "action": "AddEffect", "vEffect": "Guard", "keepTime": 9,
        "vCoefficient01": 60, "vCoefficient02": 200})"),
              {1}, {2, 3});
    for (int i = 0; i < 3; ++i) duel.Turn();  // each once; unit 3 now guards unit 2
    // The three turns have already cost health, so the next blow is measured against what is left
    // and not against 1,000.
    const int32_t guarded = duel.Unit(2).Hp(), guardian = duel.Unit(3).Hp(), attacker = duel.Unit(1).Hp();
    const auto turn = duel.Turn(0, {2});
    EXPECT_EQ(duel.Unit(2).Hp(), guarded);
    // The guard takes 60 percent of the blow of 100. The other 40 reach nobody, as unit 2 has lost
    // nothing. The second coefficient, 200, is what he strikes back with.
    EXPECT_EQ(duel.Unit(3).Hp(), guardian - 60);
    EXPECT_EQ(duel.Unit(1).Hp(), attacker - 200);
    EXPECT_EQ(Duel::Only(turn, Event::CounterStart).size(), 1u);
}

TEST(ChessBattle, WhoIsTauntedByAReactionMustAttackTheTaunter) {
    Duel duel(
        Skill(
            32, "None",
            R"({"global": true, "trigger": "Damage", "target": "TriggerInvoker", "action": "AddEffect", "vEffect": "Taunt", "keepTime": 1, "chance": 100})"),
        {1}, {2, 3});
    duel.Turn(0, {3});
    ASSERT_TRUE(duel.Unit(1).HasEffect(ChessEffect::Taunt));
    ChessBattleTargetFinder::Targets targets;
    // 11 is the plain blow of unit 1, which could hit either opponent if it weren't for the taunt.
    const ChessSkillData& blow = *BalanceManager::Get<ChessBalanceData>()->FindChessSkillData(11);
    ChessBattleTargetFinder::FindPossibleTargets(duel.world, duel.Unit(1), blow, targets);
    EXPECT_THAT(targets, testing::ElementsAre(&duel.Unit(3)));
    // Units 2 and 3 take these two turns. The taunt came in the middle of unit 1's turn, and its
    // keepTime of 1 means his next turn: neither the current one nor those of the others may use
    // it up.
    for (int i = 0; i < 2; ++i) duel.Turn();
    EXPECT_TRUE(duel.Unit(1).HasEffect(ChessEffect::Taunt)) << "it ended before the taunted unit had a turn";
    duel.Turn(0, {2});
    EXPECT_FALSE(duel.Unit(1).HasEffect(ChessEffect::Taunt));
}

TEST(ChessBattle, ALowerMaximumKillsNobody) {
    Duel duel(Skill(
        22, "None",
        R"({"trigger": "Create", "target": "Self", "action": "AddEffect", "vEffect": "MaxHP", "keepTime": 1, "vCoefficient01": 100})"));
    duel.Turn();
    EXPECT_EQ(duel.Unit(2).FinalAbilitySet().hp, 2000);
    // With 101 health, unit 2 can take one blow of 100 and still have 1, so it is close to death
    // when its maximum falls from 2,000 back to 1,000.
    duel.Unit(2).SetHp(101);
    while (duel.Unit(2).FinalAbilitySet().hp == 2000 && !duel.Unit(2).IsDead()) duel.Turn();
    duel.Unit(2).SetHp(1);
    EXPECT_FALSE(duel.Unit(2).IsDead());
    // The whole log is searched, because the loop above doesn't keep the events of its turns.
    const auto changed = Duel::Only(duel.world.Events(), Event::MaxHpChanged);
    EXPECT_GE(changed.back().hp, 1);
}

TEST(ChessBattle, TheDeadReturnAfterTheirTurns) {
    Duel duel(Skill(32, "None",
                    R"({"global": true, "trigger": "AllyDie", "target": "TriggerInvoker", "targetFilter": "Died", "action": "Resurrection",
        "vCoefficient01": 50, "vCoefficient02": 2})"),
              {1}, {2, 3});
    // Low enough for one blow to kill. Unit 3 has the skill and answers the death of its ally; the
    // Died filter lets it aim at a dead unit.
    duel.Unit(2).SetHp(10);
    ASSERT_EQ(Duel::Only(duel.Turn(0, {2}), Event::Died).size(), 1u);
    // The second coefficient is a wait of 2 turns: the first turn after the death only logs the
    // change, and the second brings unit 2 back with 50 percent of 1,000, which is 500.
    EXPECT_EQ(Duel::Only(duel.Turn(), Event::ResurrectionChanged).size(), 1u);
    const auto back = Duel::Only(duel.Turn(), Event::Resurrected);
    ASSERT_EQ(back.size(), 1u);
    EXPECT_EQ(back[0].hp, 500);
}

TEST(ChessBattle, AHelpForOthersIsSpentOnWhoeverNeedsIt) {
    Duel duel(Skill(22, "Friend", R"({"groupId": 1, "cooltime": 3, "trigger": "SelectTarget", "target": "Selected",
        "targetFilter": "ExcludeSelf", "action": "Recovery", "vCoefficient01": 40})"),
              {1}, {2, 3});
    // Unit 2 may not heal itself. So it helps unit 3 even if that one lacks only 100, but strikes
    // unit 1 if its friend is in full health or dead, however weak it is itself.
    struct {
        int32_t ownHp, friendsHp, skill, target;
    } cases[] = {{100, 300, 22, 3}, {1000, 900, 22, 3}, {100, 1000, 21, 1}, {100, 0, 21, 1}};
    for (const auto& c : cases) {
        duel.Unit(2).SetHp(c.ownHp);
        duel.Unit(3).SetHp(c.friendsHp);
        // The selector is asked without playing a turn, so the cases can share one duel.
        const auto choice = ChessBattleSkillSelector::SelectSkill(duel.world, duel.Unit(2));
        EXPECT_EQ(choice.skillType, c.skill) << c.ownHp << " and " << c.friendsHp;
        EXPECT_THAT(choice.targetIds, testing::ElementsAre(duel.Unit(c.target).Id())) << c.ownHp << " and " << c.friendsHp;
    }
    // The last case left unit 3 dead, and it must live again to be offered. Unit 2 has only 100
    // health but still isn't offered to itself.
    duel.Unit(3).SetHp(300);
    ChessBattleTargetFinder::Targets offered;
    ChessBattleTargetFinder::FindPossibleTargets(duel.world, duel.Unit(2), *ChessRows().FindChessSkillData(22), offered);
    EXPECT_THAT(offered, testing::ElementsAre(&duel.Unit(3)));
}

TEST(ChessBattle, SkillsThatAnswerEachOtherForEverFailTheDuel) {
    // The recovery at TurnStart sets off the one on Heal, which is a heal too and sets off itself.
    // The world must give up with an exception, and from then on answer Done.
    Duel duel(Skill(22, "None", R"({"trigger": "Heal", "target": "Self", "action": "Recovery", "vCoefficient01": 1},
                                   {"trigger": "TurnStart", "target": "Self", "action": "Recovery", "vCoefficient01": 1})"));
    EXPECT_THROW(duel.Turn(), std::runtime_error);
    EXPECT_TRUE(duel.world.HasFailed());
    EXPECT_EQ(duel.world.Advance(), Done);
}

TEST(ChessBattle, TheSameSeedAndSkillsGiveTheSameLogAlsoInOneGo) {
    const GameData data = GameData::World();
    DuelRunner played(7);
    played.Play();
    // A duel of a few turns would say little about being repeatable.
    ASSERT_GT(played.uses.size(), 10u);

    DuelRunner again(7);
    // All uses are reserved before the first Advance, so the world has to find the right one for
    // each turn. The ids fit because both runners are built from the same seed.
    for (const auto& use : played.uses) again.world.ReserveUseSkill(use.actorId, use.choice.skillType, use.choice.targetIds);
    while (again.world.Advance() == Processing) {
    }
    EXPECT_EQ(again.world.Events(), played.world.Events());
    EXPECT_EQ(again.world.ActorSnapshots(), played.world.ActorSnapshots());
}

// Every machine and every build must come to this number, or two players see two duels. It changes with the rows and the rules only.
TEST(ChessBattle, AThousandDuelsGoAsEverywhere) {
    const GameData data = GameData::World();
    uint64_t hash = 0;
    int ended = 0;
    for (int32_t seed = 1; seed <= 1000; ++seed) {
        DuelRunner duel(seed);
        duel.Play();
        // A failed duel also answers Done, so HasFailed has to be asked as well.
        ended += duel.world.Advance() == Done && !duel.world.HasFailed();
        // Multiplying by 31 makes the order of the duels count. The sum wraps around at 64 bits,
        // which is well defined for unsigned numbers.
        hash = hash * 31 + duel.Hash();
    }
    EXPECT_EQ(ended, 1000);
    EXPECT_EQ(hash, 10718082890162263248u);
}

}  // namespace
}  // namespace game
