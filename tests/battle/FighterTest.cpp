/*
 * Checks rules of single fighters: kills are counted once and by kind, a lethal blow raises its
 * events in a fixed order, and each league order picks the right foe. Characters stand on a plain
 * field and are driven directly, by Dead, by a damage command or by asking a brain, and listeners
 * write down what they hear.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/skill/DamageCmd.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/PlainBattle.h"

namespace game {
namespace {

constexpr int32_t Hero = 3, Monster = 10001;

TEST(Fighter, WhoBeatsOthersCountsThem) {
    const PlainContent content;
    PlainField field(1);
    Character& hero = field.Add(Hero, TeamFlagType::Red, {0, 0, 0}, false);
    Character& rival = field.Add(Hero, TeamFlagType::Blue, {2, 0, 0}, false);
    Character& monster = field.Add(Monster, TeamFlagType::Blue, {4, 0, 0}, false);
    // Set by hand, so that this one counts as a monster while the rival, also Blue, counts as a
    // hero.
    monster.ActorType = ActorType::Npc;
    const auto count = [&](ActorStackType type) { return hero.Parameter().GetStackCount(type); };
    int told = 0;
    // Reads the count inside the event, because a check after Dead couldn't tell whether it was
    // raised before or after the listeners were called.
    monster.Events().Died.Add([&](IActor&, IActor*) { told = count(ActorStackType::MonsterKillStack); });
    monster.Dead(&hero);
    // The second death of the same monster must add nothing; the count is still 1 at the end.
    monster.Dead(&hero);
    EXPECT_EQ(told, 1);  // whoever hears of it finds it counted
    rival.Dead(&hero);
    EXPECT_EQ(count(ActorStackType::MonsterKillStack), 1);
    EXPECT_EQ(count(ActorStackType::HeroKillStack), 1);
}

/// Statistics, skills that act by themselves and the screen each build on this order.
TEST(Fighter, ALethalBlowIsToldInOrder) {
    const PlainContent content;
    PlainField field(1);
    Character& hero = field.Add(Hero, TeamFlagType::Red, {0, 0, 0}, false);
    Character& monster = field.Add(Monster, TeamFlagType::Blue, {2, 0, 0}, false);
    monster.ActorType = ActorType::Npc;
    field.Begin();
    std::string told;
    // Tells a value below zero apart from the corrected one. A lethal blow raises this event
    // twice, first with the raw result and then with the points no longer negative.
    monster.Events().HpChanged.Add([&](IActor& who) { told += who.CurHp() < 0 ? "below " : "hp "; });
    monster.Events().Damaged.Add([&](IActor&, const DamageInfo&) { told += "damaged "; });
    monster.Events().Died.Add([&](IActor&, IActor*) { told += "died "; });
    ActorManager::Instance().ActorDied.Add(&hero, [&](IActor&) { told += "counted "; });
    hero.Events().StackAdded.Add([&](IActor&, ActorStackType, IActor*, int32_t) { told += "stack "; });
    hero.Events().Kill.Add([&](IActor&, IActor&) { told += "kill "; });
    // No space after it, since it is the last word of the expected line.
    hero.Events().Attack.Add([&](IActor&, IActor&, const DamageInfo&) { told += "attack"; });
    hero.Exec(&DamageCmd::Create(&hero, monster, 100000, HitTypeDefine::Melee));
    EXPECT_EQ(told, "below hp damaged stack died counted kill attack");
}

/// Each order of the league names another of the same five.
TEST(Fighter, LeagueOrdersNameWhomToGoFor) {
    const BattleContent content;
    PlainField field(1);
    // Takes whichever hero race comes first for a position, so the test doesn't depend on
    // particular races. If there is none it throws, and the test fails instead of going on with a
    // wrong race.
    const auto find = [](ActorPositionType position) {
        for (const auto& [type, race] : ActorRows().raceDataMap)
            if (race->IsHero() && ActorPositionType(race->positionType) == position) return type;
        throw std::runtime_error("nobody stands there");
    };
    using enum ActorPositionType;
    Character& body = field.Add(find(PureTanker), TeamFlagType::Red, {0, 0, 0}, false);
    const auto add = [&](ActorPositionType position, float away) -> Character& {
        return field.Add(find(position), TeamFlagType::Blue, {away, 0, 0}, false);
    };
    // Each stands one step further away than the last, so a brain that simply took the nearest
    // would pass the first case only.
    Character &nearest = add(PureTanker, 2), &melee = add(MeleeAttacker, 3), &ranged = add(RangedAttacker, 4),
              &support = add(PureSuport, 5), &hunter = add(PureTanker, 6);
    // Same position as the nearest and furthest away of all: only his own order, to go for ranged
    // attackers, makes him the one to intercept.
    hunter.AITargetTactics = int32_t(AITargetTacticsType::FlagPvpRangeDealerAssasination);
    const std::unique_ptr<Brain> brain = BrainCreator::Create(body, "hero");
    const std::pair<AITargetTacticsType, Character*> cases[] = {
        {AITargetTacticsType::FlagPvpFreeRole, &nearest},
        {AITargetTacticsType::FlagPvpInterception, &hunter},
        {AITargetTacticsType::FlagPvpMeleeDealerAssasination, &melee},
        {AITargetTacticsType::FlagPvpRangeDealerAssasination, &ranged},
        {AITargetTacticsType::FlagPvpSupportAssasination, &support},
    };
    // The number of the order is printed on failure, since the loop hides which case it was.
    for (const auto& [tactics, expected] : cases) EXPECT_EQ(brain->GetEnemyByAITargetTactics(tactics), expected) << int32_t(tactics);
}

}  // namespace
}  // namespace game
