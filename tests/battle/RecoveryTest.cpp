/*
 * Checks how a fighter's mana and health come back with time and after a victory. The fixture
 * gives him plain rows and a ParameterSystem, tests add recovery through Give, and UpdateByTime or
 * a Kill event sets it going.
 */
#include "battle/rules/actor/ParameterSystem.h"
#include "data/HeroRecords.h"
#include "tests/battle/Fighter.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class RecoveryTest : public GameFixture {
protected:
    RecoveryTest() {
        const auto parameter = std::make_shared<ActorParameter>();
        const auto schema = std::make_shared<ActorSchema>();
        schema->race = 3;
        parameter->Setup(schema, {});
        fighter.SetParameter(parameter);
        fighter.FixedMaxHp = fighter.FixedMaxMp = 100;
        fighter.SetCurHp(50);
        fighter.AddSystem<ParameterSystem>();
    }
    void Give(ActorAbilityType type, float value) { fighter.ChangeParameter().AddBuffDebuff(type, {.val = value}, BuffFlag::None); }

    // Declared before the fighter, so the rows are there when he is made.
    const GameData data{{"BattleBalanceData", R"({"mpRecoveryPerSec": 1, "mpKillRecovery": 3})"},
                        {"ActorBalanceData", R"({"baseValPerGrade": [1, 1, 1, 1, 1], "raceDataMap": {"3": {"type": 3}}})"}};
    Fighter& fighter = app.GetWorld().Create("Fighter").Add<Fighter>();
};

// A share of mana is the row's 1 and his own 2. The 2.5 seconds leave at least 1.5 over, so a
// hundredth more brings the next share.
TEST_F(RecoveryTest, ManaAndHealthComeBackOnceASecond) {
    fighter.UpdateByTime(5);
    EXPECT_EQ(fighter.CurMp(), 0) << "who has no recovery gets none";
    Give(ActorAbilityType::MpRecoverPerSec, 2);
    Give(ActorAbilityType::HpRecoverPerSec, 10);
    fighter.UpdateByTime(2.5f);  // a long step brings one share, and the rest of its time counts for the next
    EXPECT_EQ(fighter.CurMp(), 3);
    EXPECT_EQ(fighter.CurHp(), 60);
    fighter.UpdateByTime(0.01f);
    EXPECT_EQ(fighter.CurMp(), 6);
    EXPECT_EQ(fighter.CurHp(), 70);
}

// A share is 3.5: first 3 are given, then 7 in all, so the half is kept and not lost.
TEST_F(RecoveryTest, HalfAManaASecondIsOneInTwo) {
    Give(ActorAbilityType::MpRecoverPerSec, 2.5f);
    fighter.UpdateByTime(1);
    EXPECT_EQ(fighter.CurMp(), 3);
    fighter.UpdateByTime(1);
    EXPECT_EQ(fighter.CurMp(), 7);
}

// A kill brings the row's 3, but nothing once his health is 0.
TEST_F(RecoveryTest, AVictoryBringsManaToWhoLives) {
    Fighter& enemy = app.GetWorld().Create("Enemy").Add<Fighter>();
    fighter.Events().Kill(fighter, enemy);
    EXPECT_EQ(fighter.CurMp(), 3);
    fighter.SetCurHp(0);
    fighter.Events().Kill(fighter, enemy);
    EXPECT_EQ(fighter.CurMp(), 3);
}

}  // namespace
}  // namespace game
