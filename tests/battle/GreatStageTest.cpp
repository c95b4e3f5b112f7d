/*
 * Plays flag battles between two generated companies and checks what may decide them and what may
 * not. Company makes one side, Meet joins two sides and a seed into the parameters of a battle,
 * and a runner plays it by steps or by drawn frames. FirstTargets works without a battle: it is
 * given both squads, reckons, and then names a target for each fighter, which is compared with
 * what the fighters really choose. Since companies and battles have seeds of their own, a test can
 * change one and keep the other.
 */
#include <gtest/gtest.h>

#include <optional>

#include "account/team/TeamGenerator.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/league/FirstTargets.h"
#include "battle/rules/league/GameMode_FlagPvp.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// A company of that strength, its first heroes in the first column.
FlagPvpBattle::Side Company(int32_t seed, int32_t degree, int32_t rounds = 1, size_t reserves = 0) {
    constexpr size_t Places = 5;
    MersenneTwister random(seed);
    FlagPvpBattle::Side side;
    side.team = TeamGenerator::Generate({.degree = degree,
                                         .actorNum = int32_t(Places) * rounds + int32_t(reserves),
                                         .raceContentsFilter = int32_t(RaceContentsFilter::FlagPvp)},
                                        random);
    // Runs through the whole company, so nobody is given out twice. With 2 rounds and 3 reserves
    // 13 heroes are made: 0 to 4 and 5 to 9 go to the squads, 10 to 12 to the reserves.
    size_t next = 0;
    for (int32_t round = 0; round < rounds; ++round) {
        const auto squad = std::make_shared<SquadSchema>();
        for (size_t i = 0; i < Places; ++i) {
            const auto slot = std::make_shared<SquadSlotSchema>();
            slot->actorId = side.team->actors[next++]->_id;
            slot->isControlActor = i == 0;
            // Column 0 and a row of his own for each, so no two share a cell.
            slot->SetGridXY(0, int32_t(i));
            squad->slots.push_back(slot);
        }
        side.squads.push_back(squad);
    }
    // All reserves belong to the first squad, which is also where Meet looks for them. There must
    // be at least one round for that.
    for (size_t i = 0; i < reserves; ++i) side.squads[0]->breakIntoSlots.push_back(side.team->actors[next++]->_id);
    return side;
}
Ptr<BattleViewParam> Meet(int32_t seed, FlagPvpBattle::Side red, FlagPvpBattle::Side blue, FlagPvpType type = FlagPvpType::Normal) {
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->type = type;
    battle->red = std::move(red);
    battle->blue = std::move(blue);
    // Asks battle->red because red itself has been moved from. The reserves of red's first squad
    // decide for the whole battle.
    battle->usesReserves = !battle->red.squads[0]->breakIntoSlots.empty();
    const Ptr<BattleViewParam> param = FlagPvpBattle::ParamOf(battle);
    param->battleSeed = seed;
    return param;
}

class GreatStageTest : public testing::Test {
protected:
    BattleContent content;
};

TEST_F(GreatStageTest, BothSidesStandOnTheirCellsAndTheSameSeedPlaysTheSameBattle) {
    uint64_t hashes[3];
    BattleResult results[3];
    for (int i = 0; i < 3; ++i) {
        // The companies are the same in all three runs. The first two also share the battle seed
        // 7, the third has 8, so a different hash there comes from the battle seed.
        BattleRunner battle(Meet(i < 2 ? 7 : 8, Company(1, 4), Company(2, 4)), "FlagPvp");
        const auto& fighters = Stage::CurrentMode().As<GameMode_FlagPvpBase>()->Fighters();
        ASSERT_EQ(fighters.size(), 10u);
        constexpr float Near = 0.03f;  // the ground is a little uneven
        // Fighters 0 and 5 are the first slots of red and blue. They stand 16 apart in x, and each
        // looks towards the other side: red along x, blue against it.
        EXPECT_LT(Length(fighters[0]->Position() - Vec3{-42, 0, -3.68f}), Near);
        EXPECT_LT(Length(fighters[5]->Position() - Vec3{-26, 0, 6.32f}), Near);
        EXPECT_GT(fighters[0]->Forward().x, 0.9f);
        EXPECT_LT(fighters[5]->Forward().x, -0.9f);
        while (battle.Result() == BattleResult::None && battle.Seconds() < 100) battle.Step();
        results[i] = battle.Result();
        hashes[i] = battle.Hash();
        EXPECT_NE(results[i], BattleResult::None);
        // A battle that ended at once would have equal hashes too, but would prove little.
        EXPECT_GT(battle.Seconds(), 5);
    }
    EXPECT_EQ(hashes[0], hashes[1]);
    EXPECT_NE(hashes[0], hashes[2]);
}

/// Neither the machine nor the chosen speed decides who wins.
TEST_F(GreatStageTest, HowOftenItIsDrawnAndHowFastItGoesChangesNothing) {
    struct {
        float frame;  // 0: undrawn
        int speed;    // usual, double, half
    } ways[] = {{0, 0}, {1 / 30.0f, 0}, {1 / 144.0f, 1}, {1 / 30.0f, 2}};
    // Empty until the first way, played by bare steps, has set the measure for the three that
    // follow.
    std::optional<BattleResult> winner;
    float seconds = 0;
    for (const auto& [frame, speed] : ways) {
        BattleRunner battle(Meet(7, Company(1, 4), Company(2, 4)), "FlagPvp");
        BattleManualUpdator::Instance().Speed = speed;
        while (battle.Result() == BattleResult::None && battle.Seconds() < 100) frame > 0 ? battle.Frame(frame) : battle.Step();
        if (!winner) {
            winner = battle.Result();
            seconds = battle.Seconds();
        }
        EXPECT_NE(battle.Result(), BattleResult::None);
        EXPECT_EQ(battle.Result(), *winner) << frame << " " << speed;
        // The result is looked at between frames, so a drawn battle may seem to end slightly later
        // than one looked at after each step.
        EXPECT_NEAR(battle.Seconds(), seconds, 0.2f) << frame << " " << speed;
    }
}

/// The board before a battle promises it.
TEST_F(GreatStageTest, EverybodyGoesFirstForWhomTheBoardHasNamed) {
    for (int32_t seed = 1; seed <= 20; ++seed) {
        MersenneTwister random(seed);
        // Seed 1 takes companies 2 and 3, seed 20 takes 40 and 41, so no company is met twice.
        FlagPvpBattle::Side sides[] = {Company(seed * 2, 4), Company(seed * 2 + 1, 4)};
        FirstTargets expected;
        for (auto& side : sides) {
            for (const auto& slot : side.squads[0]->slots) {
                // The column is drawn but the row is kept. The five rows of a squad differ, so two
                // fighters cannot land on one cell. These slots are shared with the battle made
                // below, which therefore sees the same places and tactics as the forecast.
                slot->SetGridXY(random.Next(0, FlagPvpGrid::NumX - 1), slot->GridY());
                slot->aiTargetTactics = int32_t(AITargetTacticsType::FlagPvpFreeRole) + random.Next(0, 4);
            }
            expected.SetSide(&side == sides ? TeamFlagType::Red : TeamFlagType::Blue, *side.team, *side.squads[0]);
        }
        expected.Reckon();
        BattleRunner battle(Meet(seed, sides[0], sides[1]), "FlagPvp");
        const auto& fighters = Stage::CurrentMode().As<GameMode_FlagPvpBase>()->Fighters();
        const auto knowsWhom = [](const auto& fighter) { return fighter->AISystem().GetTarget(true) != nullptr; };
        while (!std::ranges::any_of(fighters, knowsWhom) && battle.Seconds() < 10) battle.Step();
        for (const auto& fighter : fighters) {
            const IActor* target = fighter->AISystem().GetTarget(true);
            ASSERT_TRUE(target) << seed;
            EXPECT_EQ(target->Parameter().ActorId(), expected.TargetOf(fighter->Parameter().ActorId())) << seed;
        }
    }
}

TEST_F(GreatStageTest, NobodyGoesForWhomAnotherSquadHasReplaced) {
    const FlagPvpBattle::Side ours = Company(1, 4), theirs = Company(2, 4), next = Company(3, 4);
    FirstTargets targets;
    targets.SetSide(TeamFlagType::Red, *ours.team, *ours.squads[0]);
    targets.SetSide(TeamFlagType::Blue, *theirs.team, *theirs.squads[0]);
    targets.Reckon();
    const String rival = theirs.squads[0]->slots[0]->actorId;
    // The rival is blue, so his target is one of the red squad that is replaced next.
    EXPECT_FALSE(targets.TargetOf(rival).empty());
    // Changing red also empties the answers for blue, though blue is as before: its targets would
    // be people who are no longer there. The next Reckon gives it new ones.
    targets.SetSide(TeamFlagType::Red, *next.team, *next.squads[0]);
    EXPECT_TRUE(targets.TargetOf(rival).empty());
    targets.Reckon();
    EXPECT_TRUE(next.team->FindActor(targets.TargetOf(rival)));
}

}  // namespace
}  // namespace game
