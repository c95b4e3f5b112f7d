/*
 * Writes small data tables into a temporary folder, loads them as source rows and compares the
 * faults that the checks report. The checks cover references to things that don't exist, dates
 * that end or don't fit together, and what the rules expect of the data. The last test covers
 * loading itself, where points get their position from the table of places. Most tests go through
 * Read, which expects loading to bring no faults, so that what is found later comes from the check
 * under test.
 */
#include <gtest/gtest.h>

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "account/adventure/AdventureCoreData.h"
#include "data/ArenaRecords.h"
#include "data/LayoutRecords.h"
#include "tools/content/data/SourceRows.h"

using namespace content;

namespace {

/// Rows as a test writes them down; all other containers are empty.
class RowsTest : public testing::Test {
protected:
    // The container is the name of its file without the extension.
    struct Rows {
        const char *container, *json;
    };
    SourceRows Read(std::initializer_list<Rows> written) const {
        std::filesystem::create_directories(folder / "data");
        // Each container first gets an empty object, and the files a test has written then replace
        // theirs.
        for (const game::String& name : game::BalanceManager::GetFileNames())
            std::ofstream(folder / "data" / (name + ".json").c_str()) << "{}";
        for (const Rows& rows : written) std::ofstream(folder / "data" / (std::string(rows.container) + ".json")) << rows.json;
        std::vector<std::string> faults;
        SourceRows rows(folder.string(), faults);
        // The faults are filled in by the constructor above. Something found here fails the test,
        // but the rows are still returned.
        EXPECT_EQ(faults, std::vector<std::string>());
        return rows;
    }
    ~RowsTest() override { std::filesystem::remove_all(folder); }
    // The tests of one process share this path, which works because the destructor empties it
    // after each of them.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("rows-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(RowsTest, NamesWhatPointsNowhere) {
    // Good references stand beside the bad ones: item 10 belongs to race 3, which exists, while
    // its pet race 4 doesn't. In "raceAndCostume" the millions are the costume and the rest is the
    // race, so 2000003 is costume 2 of race 3 and is found, while 1000003 asks for costume 1 and
    // is not. In the skill list it is "y" that names the skill.
    const SourceRows rows = Read({
        {"ActorBalanceData", R"({"raceDataMap": {"3": {"type": 3, "modelName": "kew", "costumeDatas": [{"costumeType": 2}],
            "awkDefaultSkillList": [{"x": 99, "y": 5}]}}})"},
        {"ItemBalanceData", R"({"itemDataMap": {"10": {"itemType": 10, "setBonusTypes": [7], "exclusiveRaceType": 3, "petRaceType": 4}},
            "itemOpChangeData": {"normalOpChangeCostsByItemTypes": {"11": []}},
            "cashShopProductDatas": [{"growRewards": [{"condData": {"condType": 2, "var1": 1, "var2": 12}}]}]})"},
        {"DailyRewardBalanceData",
         R"({"rewards": [{"type": "Costume", "raceAndCostume": 2000003}, {"type": "Costume", "raceAndCostume": 1000003}]})"},
        {"UnlockBalanceData", R"({"unlockDatas": [{"id": 1, "cond": {"questName": "Side_1"}}]})"},
    });
    const game::AdventureCoreData story;
    const std::vector<std::string> faults = CheckReferences(rows, &story);
    for (const char* fault : {"ActorBalanceData.raceDataMap.3.awkDefaultSkillList: there is no skill 5",
                              "ItemBalanceData.itemDataMap.10.setBonusTypes: there is no set bonus 7",
                              "ItemBalanceData.itemDataMap.10.petRaceType: there is no race 4",
                              "ItemBalanceData.itemOpChangeData.normalOpChangeCostsByItemTypes: there is no item 11",
                              "ItemBalanceData.cashShopProductDatas[0].growRewards[0].condData: there is no point 12 in field 1",
                              "DailyRewardBalanceData.rewards[1].raceAndCostume: there is no costume 1000003",
                              "UnlockBalanceData.unlockDatas[0].cond.questName: there is no quest Side_1"})
        EXPECT_TRUE(std::count(faults.begin(), faults.end(), fault)) << fault;
    // With the seven above found, this number rules out complaints about the good references.
    EXPECT_EQ(faults.size(), 7u);
}

TEST_F(RowsTest, TellsWhatEndsForGoodAndWhichDaysDontGoTogether) {
    const SourceRows rows = Read({
        {"PromoBalanceData", R"({"promoDatas": [
            {"id": 1, "plan": {"startDate": "14 October", "endDate": "20 November"}},
            {"id": 2, "plan": {"startDate": "1 May 2027", "endDate": "1 June 2027"}},
            {"id": 3, "plan": {"startDate": "1 April 2027", "endDate": "1 May 2027"}},
            {"id": 4, "plan": {"startDate": 0, "endDate": "1 January 2100"}},
            {"id": 5, "plan": {"startDate": "14 October", "endDate": "20 November 2028"}}]})"},
        {"GuildWarBalanceData", R"({"seasons": [{"season": 1, "seasonOpenPlan": {"startDate": "1 December", "endDate": "1 June"}},
            {"season": 2, "seasonOpenPlan": {"startDate": "1 June", "endDate": "30 November"}}]})"},
    });
    // One line covers the whole list and gives its latest end. Promo 5 ends after 2 and 3, promo 1
    // comes back each year, and the year 2100 of promo 4 doesn't count as an end. The end date
    // itself is no longer part of the plan, so 20 November gives the 19th.
    EXPECT_EQ(LastDays(rows), std::vector<std::string>{"PromoBalanceData.promoDatas.plan: the last day is 19 November 2028"});
    // Promo 5 starts on a day without a year but ends in 2028, and such a mix is a fault. The
    // seasons go round in a circle: season 1 ends on 1 June, when season 2 begins, but season 2
    // ends on 30 November and season 1 begins on 1 December.
    EXPECT_EQ(CheckDays(rows), (std::vector<std::string>{
                                   "PromoBalanceData.promoDatas[4].plan: startDate comes each year, and nothing that goes with it does",
                                   "GuildWarBalanceData.seasons: season 2 doesn't end when the next one begins",
                               }));
}

TEST_F(RowsTest, NamesWhatTheRulesTakeForGranted) {
    // One set of rows holds many separate mistakes, such as a race filed under 3 that calls itself
    // 4, and two upgrades that share a material. The manor's fault comes from two tables: its
    // degree names stage 40, and the rewards are listed there.
    const SourceRows rows = Read({
        {"ActorBalanceData", R"({"raceDataMap": {"3": {"type": 4, "modelName": "Kew"}}, "expTableData": {"initialVal": 100}})"},
        {"ItemBalanceData",
         R"({"itemUpgradeDatas": [{"matItemType": 6001}, {"matItemType": 6001}], "itemSellPriceDatas": [{"sellPriceDatas": [1]}],
             "itemSetBonusMap": {"1": {"buffOps": [{"abilityType": 17}, {"abilityType": 43}, {"abilityType": 67}]}},
             "alchemyDatas": [{"itemType": 5, "rewardGens": [{"item": {"itemType": 5, "numMin": 1, "numMax": 2}}], "amountRange": {"x": 2, "y": 5}}]})"},
        {"MedalBalanceData", R"({"resetPlan": {"repeatType": "Daily"}})"},
        {"AchievementBalanceData", R"({"achievementSetDatas": [{"achievementDatas": [{"aid": 1}]}]})"},
        {"ManorDefenseBalanceData", R"({"manors": [{"type": 1, "degrees": [{"stageId": 40, "life": 10}]}]})"},
        {"StageBalanceData", R"({"stageDataMap": {"40": {"stageId": 40, "rewardGens": [{"type": 301, "point": {"min": 5, "max": 5}}]}}})"},
    });
    const std::vector<std::string> faults = CheckNeeds(rows);
    // These are pieces of the messages, so other faults may be found as well; the nearly empty
    // tables bring some of their own.
    for (const char* fault :
         {"race 3: says that it is 4", "race 3: its model must be written in small letters", "two upgrades for item type 6001",
          "ActorBalanceData.expTableData: a level takes no experience", "ItemBalanceData.itemSellPriceDatas: has 1 rows",
          "kettle recipe for 5: its first reward", "MedalBalanceData.resetPlan: repeats without a time", "there is no country NIL",
          "achievementSetDatas[0].achievementDatas[0]: has no cond", "manor 1, degree 0: promises experience",
          "itemSetBonusMap.1.buffOps[1]: promises RaidAtkRate, which no rule reads",
          "itemSetBonusMap.1.buffOps[2]: promises HpDrain, which hardly any fight keeps"})
        EXPECT_TRUE(std::any_of(faults.begin(), faults.end(), [&](const std::string& found) { return found.find(fault) != found.npos; }))
            << fault;
    // The bonus has three abilities and two are faults, so the first one, 17, has to pass.
    EXPECT_EQ(std::ranges::count_if(faults, [](const std::string& fault) { return fault.find("itemSetBonusMap") != fault.npos; }), 2);
}

/// Where things lie is drawn once; a row only names it.
TEST_F(RowsTest, PointsLieWhereTheirPlaceIsDrawn) {
    // Read isn't used here because it expects loading without faults, and this test is about one
    // that loading reports.
    std::filesystem::create_directories(folder / "look");
    std::filesystem::create_directories(folder / "data");
    // A start or camp is written as x, z and angle. A team has either a list of them, as Red does,
    // or a single one, as Blue does.
    std::ofstream(folder / "look/places.json") << R"({"arena": {"play": {"scene": "Arena", "modes": ["dominion"],
        "starts": {"Red": [[1, 2, 90], [3, 4, -90]], "Blue": [5, 6, 0]}, "camps": {"North": [7, 8, 45]}, "capture": {"Lamp": [9, 10, 3]}}}})";
    std::ofstream(folder / "data/ArenaBalanceData.json") << R"({"levels": [{"name": "Arena", "layouts": [{"modeType": 1000,
        "startPoints": [{"teamFlag": 1, "index": 1}, {"teamFlag": 2, "index": 0}], "capturePoints": [{"name": "Lamp"}],
        "spawnPoints": [{"name": "North", "guid": 3}, {"name": "South", "guid": 4}]}]}]})";
    std::vector<std::string> faults;
    const SourceRows rows(folder.string(), faults);
    // The other tables have no files here, so what is said about them is left out.
    std::erase_if(faults, [](const std::string& fault) { return fault.find("ArenaBalanceData") == std::string::npos; });
    // The row asks for a camp "South", but only "North" is drawn.
    EXPECT_EQ(faults, std::vector<std::string>{"data/ArenaBalanceData.json: levels: Arena: the place has no South"});
    const game::StageLayoutData& layout = *rows.Get<game::ArenaBalanceData>().levels[0]->layouts[0];
    // Team flag 1 is Red, and index 1 is its second point: 3, 4, -90.
    EXPECT_EQ(layout.startPoints[0]->x, 3);
    // Angles are brought into the range of a full turn: -90 becomes 270.
    EXPECT_EQ(layout.startPoints[0]->angle, 270);
    // Blue's single point is found under index 0.
    EXPECT_EQ(layout.startPoints[1]->z, 6);
    EXPECT_EQ(layout.spawnPoints[0]->startAngle, 45);
    EXPECT_EQ(layout.capturePoints[0]->z, 10);
}
