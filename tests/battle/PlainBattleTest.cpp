/*
 * Fights small battles on an empty field and checks damage, animation states and battle statistics
 * against sums that can be done by hand. The tests make a PlainContent before the PlainField,
 * because the field needs the plain rows, and as locals the two go in the opposite order. Some
 * tests begin the field and step it until a result comes; others hand commands straight to a
 * figure through Exec. What happened is then read from BattleStatManager, BattleStatUtil or the
 * Stage, not from the field, which tells no more than the result.
 */
#include "tests/battle/PlainBattle.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/RecoveryCmd.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/model/Model.h"
#include "engine/object/Asset.h"

namespace game {
namespace {

/// Health 400 * 0.25 * 10 and 30 * 2 * 10; a blow loses what its strength's share of the defence keeps away.
TEST(PlainBattle, BlowsAreWhatTheRowsSay) {
    const PlainContent content;
    PlainField field(1);
    const auto make = [&](int32_t race) -> const ActorParameterBase& { return field.Add(race, TeamFlagType::Red, {}).Parameter(); };
    const ActorParameterBase &hero = make(3), &enemy = make(10001), &strong = make(10002);
    EXPECT_EQ(hero.MaxHp(), 1000);
    EXPECT_EQ(enemy.MaxHp(), 600);
    EXPECT_EQ(strong.MaxHp(), 10000);
    // What is lost depends here on who is struck: a blow on a hero loses 25 (200 to 175, 50 to 25,
    // 5000 to 4975), one on the enemy loses 50 (200 to 150).
    struct {
        const ActorParameterBase &by, &on;
        int32_t attack, damage;
    } cases[] = {{hero, enemy, 200, 150}, {enemy, hero, 50, 25}, {strong, hero, 5000, 4975}, {hero, hero, 200, 175}};
    const BattleBalanceData& rules = BattleRows();
    for (const auto& c : cases) {
        EXPECT_EQ(rules.CalcAttack(c.by, 1, false, true, true, 0, &c.on), c.attack);
        // The damage is reckoned from the attack in the table, not from the one just calculated,
        // so a fault in one sum does not spoil the other.
        EXPECT_EQ(rules.CalcDmgByAtkDef(c.by, c.on, c.attack, {.dmgType = 1}).damage, c.damage) << c.attack;
    }
}

/// Skill1 may be broken off, Skill2 may not; both play at half their speed.
TEST(PlainBattle, StatesSayWhatMayBeDoneInThem) {
    const PlainContent content;
    // A copy of the plain model, so that the states added below do not get into the loaded asset.
    const auto model = std::make_shared<Model>(*LoadAsset<const Model>("plain"));
    for (const char* name : {"Skill1", "Skill2"}) {
        ModelState& state = model->states.emplace_back();
        state.name = name;
        state.length = 5;
        state.speed = 0.5f;
        // The string_view makes this compare letters; two bare char pointers would be compared by
        // address.
        state.interruptable = std::string_view(name) == "Skill1";
    }
    // Must be in place before the figures are added: whatever model name they ask for, they get
    // this one. The lambda holds its own share of the model.
    AssetLoader<const Model>::load = [model](const String&) { return model; };
    PlainField field(1);
    Character& hero = field.Add(3, TeamFlagType::Red, {}, false);
    field.Add(10001, TeamFlagType::Blue, {0, 0, 1}, false);
    field.Begin();
    for (const auto& [state, gives] : {std::pair(AnimationStateType::Skill1, true), {AnimationStateType::Skill2, false}}) {
        hero.AnimationSystem().ResetState(state, 0);
        field.Step();
        EXPECT_EQ(hero.ActionSystem().CanMove(), gives);
        EXPECT_EQ(hero.ActionSystem().CanExecute(AnimationStateType::Attack1, true), gives);
        EXPECT_EQ(hero.AnimationSystem().Speed(), 0.5f);
    }
}

/// Two against one: four blows of 150.
TEST(PlainBattle, StatisticsAgreeWithTheBlows) {
    const PlainContent content;
    PlainField field(1);
    field.Add(3, TeamFlagType::Red, {0, 0, 0});
    field.Add(4, TeamFlagType::Red, {1, 0, 0});
    field.Add(10001, TeamFlagType::Blue, {0, 0, 3});
    field.Begin();
    // The bound of 2000 steps turns a battle that never ends into a failed assertion instead of a
    // test that hangs.
    for (int i = 0; i < 2000 && field.Result() == BattleResult::None; ++i) field.Step();
    ASSERT_EQ(field.Result(), BattleResult::GameClear);

    const auto& stats = BattleStatManager::Instance().BattleStats();
    ASSERT_EQ(stats.size(), 3u);
    // The statistics stand in the order in which the figures were added. The size is asserted
    // first, since three entries are reached by index.
    const BattleStat &one = *stats[0], &other = *stats[1], &enemy = *stats[2];
    EXPECT_EQ(enemy.damageTaken, 600);
    EXPECT_EQ(one.damageDealt + other.damageDealt, 600);
    EXPECT_EQ(one.physicalDamageDealt, one.damageDealt);
    // Blows do not vary, so the greatest is 150 for whoever struck at all. Who strikes how often
    // is left open: 450 and 150 are as good as 600 and 0.
    EXPECT_EQ(one.maxDamageDealt, one.damageDealt ? 150 : 0);
    EXPECT_EQ(one.kills + other.kills, 1);
    // Whoever struck without felling has the assist, so there is one if both took part and none if
    // one of them dealt all 600.
    EXPECT_EQ(one.assists + other.assists, one.damageDealt && other.damageDealt ? 1 : 0);
    EXPECT_EQ(enemy.deaths, 1);
    EXPECT_EQ(enemy.damageDealt, one.damageTaken + other.damageTaken);
}

// 100 health and 30, 20 and 10 more make 160. The gift of 30 counts as heal for the giver; the one
// who is hurt has healed 50, which is the gift and his recovery without the potion.
TEST(PlainBattle, WhoeverRecoversOrDrinksHasHealedNobody) {
    const PlainContent content;
    PlainField field(1);
    Character& healer = field.Add(3, TeamFlagType::Red, {0, 0, -9}, false);
    Character& hurt = field.Add(4, TeamFlagType::Red, {0, 0, -9}, false);
    hurt.SetCurHp(100);
    healer.Exec(&HealCmd::Create(healer, hurt, 30, 0));
    hurt.Exec(&RecoveryHpCmd::Create(hurt, 20));
    hurt.Exec(&UsePotionCmd::Create(hurt, 10));
    ASSERT_EQ(hurt.CurHp(), 160);

    const auto& stats = BattleStatManager::Instance().BattleStats();
    EXPECT_EQ(stats[0]->heal, 30);
    EXPECT_EQ(stats[1]->heal, 0);
    EXPECT_EQ(stats[1]->healed, 50);
}

// The blow sent back is 9,999 against the hero's 1,000 health, so it surely fells him. His
// statistics come first because he was added first.
TEST(PlainBattle, WhoeverFallsByWhatCameBackToHimHasFelledNobody) {
    const PlainContent content;
    PlainField field(1);
    Character& hero = field.Add(3, TeamFlagType::Red, {0, 0, -9}, false);
    Character& thorny = field.Add(10001, TeamFlagType::Blue, {0, 0, 3}, false);
    hero.Exec(&ReflectDmgCmd::Create(hero, thorny, int32_t(DamageType::Physical), 9999));
    ASSERT_TRUE(hero.IsDead());

    const BattleStat& stat = *BattleStatManager::Instance().BattleStats()[0];
    EXPECT_EQ(stat.deaths, 1);
    EXPECT_EQ(stat.kills, 0);
}

// Two elites and three others fall to the hero and make two entries. An elite felled by an Npc, a
// foe who falls by nobody's hand and a chest must not raise either count.
TEST(PlainBattle, KillsOfHeroesAreCountedByRaceElitesApart) {
    const PlainContent content;
    PlainField field(1);
    Character& hero = field.Add(3, TeamFlagType::Red, {0, 0, -9}, false);
    Character& helper = field.Add(4, TeamFlagType::Red, {0, 0, -9}, false);
    helper.ActorType = ActorType::Npc;
    // The tag has to be set before Dead, so that the foe is already an elite when his fall is
    // counted.
    const auto fell = [&](bool isElite, IActor* killer) {
        Character& foe = field.Add(10001, TeamFlagType::Blue, {0, 0, 3}, false);
        if (isElite) foe.SetTag(EliteActor);
        foe.Dead(killer);
    };
    for (const bool isElite : {true, false, false, true, false}) fell(isElite, &hero);
    fell(true, &helper);
    fell(false, nullptr);
    Character& chest = field.Add(20003, TeamFlagType::Blue, {0, 0, 3}, false);
    chest.ActorType = ActorType::Chest;
    chest.Dead(&hero);
    const auto kills = Stage::Instance()->Outcome().kills;
    ASSERT_EQ(kills.size(), 2u);
    EXPECT_TRUE(kills[0]->isElite);
    EXPECT_EQ(kills[0]->count, 2);
    EXPECT_EQ(kills[1]->count, 3);
}

/// He himself only looks on.
TEST(PlainBattle, WhatASummonedOneStrikesIsHisMastersDeed) {
    const PlainContent content;
    PlainField field(1);
    Character& master = field.Add(3, TeamFlagType::Red, {0, 0, -15}, false);
    field.Add(10001, TeamFlagType::Blue, {0, 0, 3});
    field.Begin();
    // He is summoned after Begin and is of race 4, yet the deeds are looked for under the master's
    // id and must show the master's race 3.
    ASSERT_TRUE(GameCharacterMaker::CreateSlave(master, 4, 0, 1, 1000, {0, 0, 1}, {0, 0, 3}, AnimationStateType::None, {}));
    for (int i = 0; i < 2000 && field.Result() == BattleResult::None; ++i) field.Step();
    ASSERT_EQ(field.Result(), BattleResult::GameClear);

    const auto deeds = BattleStatManager::Instance().CollectBattleStats(master.Parameter().Schema()->teamId);
    const auto own = std::ranges::find(deeds, master.Parameter().ActorId(), [](const auto& stat) { return stat->actorId; });
    ASSERT_NE(own, deeds.end());
    EXPECT_EQ((*own)->race, 3);
    EXPECT_EQ((*own)->damageDealt, 600);
    EXPECT_EQ((*own)->kills, 1);
}

/// A helper's blows are his master's deeds, and nobody is proud of having felled one.
TEST(PlainBattle, WhoeverWasSummonedCountsForHisMaster) {
    const PlainContent content;
    PlainField field(1);
    Character &master = field.Add(3, TeamFlagType::Red, {0, 0, 0}, false), &enemy = field.Add(10002, TeamFlagType::Blue, {0, 0, 3}, false);
    const auto summon = [&] {
        return GameCharacterMaker::CreateSlave(master, 10001, 0, 1, 60, {1, 0, 0}, {1, 0, 1}, AnimationStateType::None, Empty);
    };
    // Both come from the same master: one will strike for him, the other is there to be felled.
    Character &helper = *summon(), &victim = *summon();
    field.Begin();
    enemy.Exec(&DamageCmd::Create(&master, enemy, 100, 0));
    enemy.Exec(&DamageCmd::Create(&helper, enemy, 30, 0));
    victim.Exec(&DamageCmd::Create(&enemy, victim, 1000000, 0));
    // The order matters. The master's 100 would earn him an assist if a stranger struck the last
    // blow; as his own helper does, he gets the kill alone. The victim has to fall before this,
    // while the enemy still lives to strike him.
    enemy.Exec(&DamageCmd::Create(&helper, enemy, 1000000, 0));

    const String id = master.Parameter().ActorId(), foe = enemy.Parameter().ActorId();
    const auto of = [](const String& actorId, const char* what) { return BattleStatUtil::GetBattleStatValue(actorId, what); };
    EXPECT_EQ(of(id, "Kill"), 1);
    EXPECT_EQ(of(id, "Assist"), 0) << "for his own helper's blow";
    // The smallest of 100, 30 and the last blow, so the helper's 30 has gone into the master's
    // record.
    EXPECT_EQ(of(id, "MinDamageDealt"), 30);
    EXPECT_EQ(of(id, "DamageDealt"), of(foe, "DamageTaken"));
    EXPECT_EQ(of(id, "Death"), 0);
    EXPECT_EQ(of(foe, "Kill"), 0);
    EXPECT_EQ(of(foe, "Death"), 1);
    EXPECT_EQ(of(id, "Courage"), 0);
    // The sum over the Red heroes equals the master's own value, so the helpers' blows are not
    // counted a second time.
    EXPECT_EQ(BattleStatUtil::CalcTotalStat("DamageDealt", TeamFlagType::Red, ActorType::Hero), of(id, "DamageDealt"));
}

}  // namespace
}  // namespace game
