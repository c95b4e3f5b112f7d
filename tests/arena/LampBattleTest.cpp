/*
 * Lets the battle minds fight on a Dominion ground and checks that a match comes to an end and
 * that a guardian keeps to his reach. Both tests first play until the line reports Play and the
 * player's hero exists, since what follows needs both. From there the first only watches for the
 * result, while the second drives one mind by hand.
 */
#include <gtest/gtest.h>

#include "battle/rules/mind/AISystem.h"
#include "data/GameType.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

/// Six minds at the Ring of Lamps.
struct LampBattle : SoloBattle {
    LampBattle()
        : SoloBattle(1, 30, [](Arena::Virtual::Server& server) {
              server.CreateGame(GameType::Make(GameCategoryType::Dominion, 2, 0), true, false, Empty, [](auto*) {});
          }) {}
    static float Score(int32_t flag) { return Server().CurrentGame()->GetWorld().GetScore(flag); }
};

TEST(LampBattle, SixMindsFightForTheLampAndOneSideWins) {
    const BattleContent content;
    LampBattle battle;
    ASSERT_TRUE(battle.Play(20, [] { return LampBattle::Line()->GameState() == Arena::GameState::Play && LampBattle::Hero(); }));
    // Nobody gives the player's hero orders here, so the mode has to play him too.
    dynamic_cast<GameMode_Arena&>(Stage::CurrentMode()).playsItself = true;
    EXPECT_EQ(
        std::ranges::count_if(ActorManager::Instance().Actors(), [](const auto& actor) { return actor->ActorType == ActorType::Hero; }), 6);
    float seconds = 0;
    EXPECT_TRUE(battle.Play(600,
                            [&seconds] {
        // The condition runs once a frame, so it can also count the time for the message below.
        seconds += LampBattle::Frame;
        return LampBattle::Result() != BattleResult::None;
    })) << LampBattle::Score(1)
        << " to " << LampBattle::Score(2);
    EXPECT_GT(LampBattle::Score(1) + LampBattle::Score(2), 0) << "after " << seconds << " s";
}

TEST(LampBattle, AGuardianStrikesOnlyWhoComesWithinHisReach) {
    const BattleContent content;
    LampBattle battle;
    ASSERT_TRUE(battle.Play(20, [] { return LampBattle::Line()->GameState() == Arena::GameState::Play && LampBattle::Hero(); }));
    IActor& hero = *LampBattle::Hero();
    IActor* guardian = ActorManager::Instance().FindActorByFilter(
        [&hero](const IActor& one) { return one.ActorType == ActorType::Hero && hero.IsEnemyOf(one); });
    ASSERT_TRUE(guardian);
    guardian->ActorType = ActorType::Guardian;
    guardian->AISystem().ChangeAIType(int32_t(ActorAIType::Npc));
    const float reach = guardian->ActionSystem().DefaultAttackRange();
    // Puts the guardian at a distance along one axis, lets his mind think and returns whom it
    // chose. The far distance is tried first, before the near one has given him a target.
    const auto meant = [&](float away) {
        guardian->SetPosition(hero.Position() + Vec3{0, 0, away});
        guardian->AISystem().Brain()->UpdateByTime(2);
        return guardian->AISystem().GetTarget(true);
    };
    EXPECT_EQ(meant(reach + 1), nullptr);
    EXPECT_EQ(meant(reach - 0.1f), &hero);
}

}  // namespace
}  // namespace game
