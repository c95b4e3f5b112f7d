/*
 * Holds the stage data against a table of what a company is worth on a given evening. Modes()
 * gathers the power that each step of the missions, manors and great bosses asks for, and the
 * first test looks in these lists for a step close to the company's own strength. The second test
 * goes through the same missions step by step and compares what they pay. Both make a GameData
 * first and keep it until the last row is read.
 */
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// What a company has (docs/pace.md).
constexpr struct {
    // The rows are samples: evenings between them aren't tested, and a mode counts from the first
    // row that isn't before its opening. Great bosses open on evening 9, so 10 is their first row.
    int evening, power;
} Line[] = {{3, 9300}, {5, 12000}, {7, 13000}, {10, 16000}, {12, 18000}, {15, 19500}, {20, 23000}, {30, 26500}, {60, 28000}};

struct Mode {
    std::string name;
    int opens;                  // on that evening
    float share;                // of a company's power, that those have who go there
    std::vector<int32_t> asks;  // step by step
};

std::vector<Mode> Modes() {
    using Calculator = SuggestedTeamBattlePowerCalculator;
    constexpr int Guests = 3, Manors = 7, GreatBosses = 9;
    constexpr float Alone = 0.3f, Eight = 1.5f;
    std::vector<Mode> modes;
    for (const auto& set : StageRows().missionSetDatas)
        for (const auto& mission : set->missionDatas) {
            const bool isSolo = mission->missionType == int32_t(MissionType::Solo);
            // The reference stays good because modes doesn't grow again before this mission's
            // steps are in; another emplace_back could move the elements.
            Mode& mode = modes.emplace_back(Mode{"mission " + std::to_string(mission->missionType),
                                                 MissionSetType(set->setType) == MissionSetType::Advent ? Guests : 1,
                                                 isSolo ? Alone : 1,
                                                 {}});
            for (int32_t degree = 0; degree < std::ssize(mission->stageIdsByDegree); ++degree) {
                // The mission's own figure goes first; only where it is zero or less is the power
                // worked out from the stage.
                const int32_t own = mission->GetBattlePower(degree);
                mode.asks.push_back(own > 0 ? own : Calculator::Calc(0, *RowOf::Stage(mission->GetStageIdByDegree(degree))));
            }
        }
    Mode manors{"manors", Manors, 1, {}};
    for (const auto& manor : ManorDefenseRows().manors)
        for (const auto& degree : manor->degrees) manors.asks.push_back(Calculator::Calc(0, *RowOf::Stage(degree->stageId)));
    modes.push_back(manors);
    Mode bosses{"great bosses", GreatBosses, Eight, {}};
    for (const auto& candle : ArenaRows().worldBossDatas.front()->difficulties)
        bosses.asks.push_back(
            ArenaRows().CalcSuggestedBattlePower(GameType::Make(GameCategoryType::WorldBoss, 1, candle->type), -1, false));
    modes.push_back(bosses);
    return modes;
}

TEST(Pace, EachEveningHasAFightInEachModeThatOneCanLose) {
    const GameData world = GameData::World();
    constexpr float Least = 0.85f, Most = 1.15f;
    for (const Mode& mode : Modes())
        for (const auto& [evening, power] : Line)
            if (evening >= mode.opens)
                EXPECT_TRUE(std::ranges::any_of(mode.asks,
                                                [own = float(power) * mode.share](int32_t asked) {
                    // For a solo mission on evening 3, own is 9300 * 0.3 = 2790, so some step has
                    // to ask between 2371.5 and 3208.5. A mode without steps fails on each evening
                    // it is open.
                    return own * Least <= float(asked) && float(asked) <= own * Most;
                })) << mode.name
                    << " has nothing for evening " << evening << ", with " << float(power) * mode.share;
}

TEST(Pace, AHarderStepPaysNoFewerButtons) {
    const GameData world = GameData::World();
    for (const auto& set : StageRows().missionSetDatas)
        for (const auto& mission : set->missionDatas) {
            int32_t before = 0;
            for (const int32_t stage : mission->stageIdsByDegree) {
                int32_t buttons = 0;  // twice what comes on average
                for (const auto& reward : RowOf::Stage(stage)->rewardGens)
                    if (GameResourceType(reward->type) == GameResourceType::Gold) buttons += reward->point->min + reward->point->max;
                // Equal pay passes. Adding minimum and maximum keeps whole numbers: 10 to 15
                // counts as 25. As before starts at 0 for each mission, missions aren't compared
                // with each other.
                EXPECT_GE(buttons, before) << "mission " << mission->missionType << ", stage " << stage;
                before = buttons;
            }
        }
}

}  // namespace
}  // namespace game
