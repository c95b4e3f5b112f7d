/*
 * Lets the balance data generate opponents from a seeded random number generator. Each result is
 * written out as a text, so that runs with equal and different seeds can be compared, and then one
 * team is checked in detail.
 */
#include "account/team/TeamGenerator.h"

#include "core/MersenneTwister.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(TeamGenerator, TheSameSeedMakesTheSameOpponents) {
    // Just three heroes are fit to be opponents: 1, 2 and 3 share the 2048 in their filter (2064
    // is 2048 + 16), 4 lacks it and 5 has a tag. Each team needs all three.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1,"contentsFilter":2048},"2":{"type":2,"contentsFilter":2048},
            "3":{"type":3,"contentsFilter":2064},"4":{"type":4,"contentsFilter":16},"5":{"type":5,"contentsFilter":2048,"tag":1073741824}}})"},
                        {"TeamGeneratorBalanceData", R"({"survivalPvpTeamDatas":[
            {"levelRange":{"x":10,"y":20},"hunterLvRange":{"x":3,"y":3},"actorDegreeRange":{"x":9,"y":9}},
            {"levelRange":{"x":10,"y":20},"hunterLvRange":{"x":1,"y":9},"actorDegreeRange":{"x":0,"y":0}}],
            "degreeDatas":[{"grade":1,"levelRange":{"x":5,"y":5}},{"grade":4,"levelRange":{"x":30,"y":40},"skillLevels":[{"x":1,"y":6}]}]})"}};
    const auto tell = [](int32_t seed) {
        MersenneTwister random(seed);
        std::string text;
        for (const auto& team : BalanceManager::Get<TeamGeneratorBalanceData>()->CreateSurvivalPvpAiTeams(random)) {
            text += std::to_string(team->level) + "/" + std::to_string(team->exp) + ":";
            for (const auto& hero : team->actors) text += " " + std::to_string(hero->race) + "." + std::to_string(hero->level);
            EXPECT_EQ(team->actors.size(), 3u);  // no more may take part
            text += "; ";
        }
        return text;
    };
    EXPECT_EQ(tell(1), tell(1));
    EXPECT_NE(tell(1), tell(2));
    MersenneTwister random(1);
    const auto strong = BalanceManager::Get<TeamGeneratorBalanceData>()->CreateSurvivalPvpAiTeams(random)[0];
    // The range from 3 to 3 leaves no choice and ends up in exp. Degree 9 lies beyond the two
    // degreeDatas, so the last of them applies, with grade 4 and level 6 for skill 1.
    EXPECT_EQ(strong->exp, 3);
    EXPECT_EQ(strong->actors[0]->grade, 4);
    EXPECT_EQ(strong->actors[0]->teamId, strong->_id);
    EXPECT_EQ(strong->actors[0]->FindSkillById(1)->level, 6);
}

}  // namespace game
