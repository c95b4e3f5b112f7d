/*
 * Checks whether a costume's condition is met by a team, its quests and its achievements. One team
 * is held against a table of conditions, each parsed from JSON and passed with the race it is
 * asked for.
 */
#include "account/hero/CostumeManager.h"

#include "account/adventure/AdventureQuests.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(CostumeManager, AskTheHeroTheStoryAndAchievements) {
    const GameData data{
        {"AchievementBalanceData", R"({"achievementSetDatas":[{"type":1,"achievementDatas":[{"aid":7,"cond":{"count":3}}]}]})"}};
    // Stands in for the real quest log, so that "done" is the one finished quest.
    struct Story : AdventureQuests {
        bool IsQuestCompleted(std::string_view name) const override { return name == "done"; }
    };
    const auto team = FromJson<TeamSchema>(R"({"actors":[{"race":3,"grade":5,"awkLevel":1}]})");
    team->quests = std::make_shared<Story>();
    // Race 4 is not in the team, so even grade 1 fails for it, while a quest is judged without
    // regard to race. Achievement 7 wants a count of 3 and has no progress; 8 has no data, and 9
    // is no known kind of condition. All three are refused.
    const struct {
        const char* cond;
        int32_t race;
        bool holds;
    } cases[] = {{R"({"condType":"Grade","grade":5})", 3, true},
                 {R"({"condType":"Grade","grade":6})", 3, false},
                 {R"({"condType":"Grade","grade":1})", 4, false},
                 {R"({"condType":"AwkLevel","awkLevel":1})", 3, true},
                 {R"({"condType":"AwkLevel","awkLevel":2})", 3, false},
                 {R"({"condType":"Quest","questName":"done"})", 4, true},
                 {R"({"condType":"Quest","questName":"begun"})", 4, false},
                 {R"({"condType":"Achievement","aid":7})", 3, false},
                 {R"({"condType":"Achievement","aid":8})", 3, false},
                 {R"({"condType":9})", 3, false}};
    for (const auto& c : cases)
        EXPECT_EQ(CostumeManager::IsSatisfied(*FromJson<RaceData_CostumeCondData>(c.cond), c.race, *team), c.holds) << c.cond;
}

}  // namespace game
