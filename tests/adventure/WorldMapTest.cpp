/*
 * Checks the world map's rules: which points are open, how many battles a day leaves, where a jump
 * between areas arrives, which quest represents a hidden one, and what the point panel shows. The
 * fixture builds a small map of three areas, turns it into world data and gives the account its
 * records, which tests change by setting ranks. Whoever changes a point's order must create the
 * world data again. The panel test stands apart from the fixture and sets up a client and a story
 * of its own.
 */
#include <climits>

#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/map/UIWorldPointInfo.h"
#include "tests/adventure/AdventureFixture.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// Area 1 opens in orders 0, 0, 2, then a last point without order; area 2 follows.
class WorldMapTest : public AdventureFixture {
protected:
    WorldMapTest() {
        const auto add = [this](int32_t uid, int32_t area, int32_t order, WorldPointType type = WorldPointType::Field) {
            const auto point = std::make_shared<WorldPointData>();
            point->uid = uid;
            point->areaId = area;
            point->openOrder = order;
            point->pointType = type;
            points.push_back(point);
        };
        add(11, 1, 0);
        add(12, 1, 0);
        add(13, 1, 2);
        add(14, 1, 2, WorldPointType::SubQuest);
        add(21, 2, 0);
        add(30, 3, 1);
        // By position in the list, not by uid: index 4 is point 21 and index 2 is point 13.
        points[4]->reqTeamLevel = 5;
        points[2]->maxDailyBattleCnt = 3;
        account->SetWorldData(WorldProcessor::CreateWorldData(points));
        // Comes after the world data, and gives the account the records that Win and the tests
        // fetch by uid and use without a check for null.
        WorldProcessor::SetupPoints(*account);
    }
    void Win(std::initializer_list<int32_t> uids) {
        for (const int32_t uid : uids) account->GetWorldPoint(uid)->SetRank(1, 0);
    }
    List<Ptr<WorldPointData>> points = Empty;
};

}  // namespace

TEST_F(WorldMapTest, PointsOpenInOrder) {
    TeamSchema team;
    team.level = 5;
    // Lists the points that may be entered, in the order they were added, each followed by a
    // space.
    const auto open = [&] {
        std::string all;
        for (const auto& point : points)
            if (account->CanEnterToPoint(&team, point->uid)) all += std::to_string(point->uid) + " ";
        return all;
    };
    EXPECT_EQ(open(), "11 12 ");  // a point behind an order that nobody has (30) never opens
    Win({11});
    // Point 12 has the same order as 11, and both must be won before order 2 opens.
    EXPECT_EQ(open(), "11 12 ");
    Win({12});
    EXPECT_EQ(open(), "11 12 13 14 ");
    EXPECT_FALSE(account->IsAreaCleared(1));
    Win({13});
    // Point 14 isn't won and doesn't hold the area back, as it is a side quest. Clearing area 1
    // opens point 21, for which the team's level of 5 is just enough.
    EXPECT_TRUE(account->IsAreaCleared(1));
    EXPECT_EQ(open(), "11 12 13 14 21 ");
    team.level = 4;
    EXPECT_EQ(open(), "11 12 13 14 ");
    // Without an order, point 13 depends on the ordered points of its area: it is open while 11
    // and 12 are won, and closes when 12 loses its rank.
    points[2]->openOrder = -1;
    account->SetWorldData(WorldProcessor::CreateWorldData(points));
    EXPECT_TRUE(account->CanEnterToPoint(&team, 13));
    account->GetWorldPoint(12)->SetRank(0, 0);
    EXPECT_FALSE(account->CanEnterToPoint(&team, 13));

    const WorldData& world = *account->GetWorldData();
    // Point 13 has given up order 2, and 14, which still has it, doesn't count as a side quest. So
    // nothing follows order 0, which INT_MAX says, and -1 says that nothing comes before it.
    EXPECT_EQ(world.GetNextOrder(1, 0), INT_MAX);
    EXPECT_EQ(world.GetPrevOrder(1, 0), -1);
    EXPECT_EQ(world.GetAreaIds(), (List<int32_t>{1, 2, 3}));
}

TEST_F(WorldMapTest, BattlesOfADayAreCounted) {
    // One range over the whole day makes the count start again at midnight.
    const GameData data{{"StageBalanceData", R"({"adventureData":{"worldPointResetPlan":
        {"startDate":-1,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}}})"}};
    constexpr int64_t Noon = 1700049600000;  // 12:00 UTC
    WorldPointSchema& point = *account->GetWorldPoint(13);
    // Two of three battles were fought, the last at 11:59, so one is left at noon. A day later the
    // stored 2 is out of date and all three are back. Point 11 has no limit, for which INT_MAX
    // stands.
    point.dailyBattleCnt = 2;
    point.lastBattleTime = Noon - 60000;
    EXPECT_EQ(WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*account, point, Noon), 1);
    EXPECT_EQ(WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*account, point, Noon + 86400000), 3);
    EXPECT_EQ(WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*account, *account->GetWorldPoint(11), Noon), INT_MAX);
}

TEST_F(WorldMapTest, AJumpArrivesAsIfOneHadWalked) {
    // Portals between 1, 2 and 3, and from 3 to its side areas 301 and 302.
    std::string entities;
    int count = 0;
    // Writes one portal as an entity that stands in an area and teleports to its partner. The id
    // is its name as well.
    const auto end = [&](int32_t area, int id, int other) {
        entities += (entities.empty() ? "{\"staticEntityId\":" : ",{\"staticEntityId\":") + std::to_string(id) + ",\"name\":\"" +
                    std::to_string(id) + "\",\"lifetimes\":[{}],\"locations\":[{\"areaId\":" + std::to_string(area) +
                    "}],\"behaviors\":[{\"actions\":[{\"type\":\"Teleport\",\"refEntityId\":" + std::to_string(other) + "}]}]}";
    };
    // Each pair makes two portals that lead to each other, the odd id on the first side and the
    // even one on the second. 3 and 301 get portals 5 and 6.
    for (const auto& [from, to] : {std::pair{1, 2}, {2, 3}, {3, 301}, {3, 302}}) {
        count += 2;
        end(from, count - 1, count);
        end(to, count, count - 1);
    }
    Begin(R"({"entityGroupDatas":[{"entities":[)" + entities + "]}]}");
    // The last number is the area from which a walker would enter the target. From 1 to 301 the
    // way is 1, 2, 3, 301, so the jump must end at the portal that 3 leads to, number 6.
    struct {
        int32_t here, target, from;
    } cases[] = {{1, 301, 3}, {302, 3, 302}, {2, 3, 2}, {3, 1, 2}, {3, 2, 3}, {2, 1, 2}};
    for (const auto& c : cases) {
        system.PlayContext().SetCurrentAreaId(c.here);
        const Ptr<Entity> arrival = AdventureContextHelper::GetAreaJumpTeleportTargetEntity(c.target);
        ASSERT_TRUE(arrival) << c.here << " to " << c.target;
        EXPECT_EQ(arrival, AdventureContextHelper::GetAreaTeleportEntity(c.from, c.target).target) << c.here << " to " << c.target;
    }
}

TEST_F(WorldMapTest, HiddenQuestsAreRepresentedByTheirNeighbours) {
    Begin(
        R"({"questGroupDatas":[{"groupId":1,"name":"G","quests":[{"questId":1,"name":"a"},{"questId":2,"name":"b","ignoreQuestAutoPathFind":true},
        {"questId":3,"name":"c","ignoreQuestAutoPathFind":true},{"questId":4,"name":"d"}]}]})");
    using H = AdventureContextHelper;
    // Quests a and d can be shown, b and c are hidden. A quest that can be shown represents
    // itself, and the 1 asks to search forward first.
    EXPECT_EQ(H::GetRepQuest(&Q(1), 1), &Q(1));
    EXPECT_EQ(H::GetRepQuest(&Q(3), 1), &Q(4));
    EXPECT_EQ(H::GetRepQuest(&Q(2), 1), &Q(1));  // the far end isn't looked at, so the other direction has it
    EXPECT_EQ(H::GetRepQuest(nullptr, 1), nullptr);
}

TEST(WorldPointInfo, OnePanelTellsOfOnePointAfterTheOther) {
    const GameData data{{"StageBalanceData", R"({"stageDataMap": {"10": {"stageId": 10, "rankObjectives": [
        {"condition": 1, "objective": 2}, {"condition": 5, "objective": 2}]}}})"}};
    List<Ptr<WorldPointData>> points = Empty;
    const auto add = [&](int32_t area, WorldPointType type, bool isSubPoint, int32_t stage) {
        const auto point = std::make_shared<WorldPointData>();
        // Uids start at 1 and follow the list, which lets the lookup given to Init find a point at
        // uid - 1.
        point->uid = int32_t(points.size()) + 1;
        point->areaId = area;
        point->pointType = type;
        point->isSubPoint = isSubPoint;
        point->stageId = stage;
        points.push_back(point);
    };
    add(59, WorldPointType::Field, true, 0);
    add(60, WorldPointType::Field, false, 10);
    add(1, WorldPointType::Repeat, false, 0);
    WithClient client;
    AdventureMainSystem& story = AdventureMainSystem::Instance();
    // The lookup refers to the local list, so the system has to be destroyed before the test ends.
    story.Init(std::make_shared<AdventureCoreData>(), std::make_shared<AdventureSchema>(),
               [&](int32_t uid) -> const WorldPointData* { return points[size_t(uid) - 1].get(); });
    auto& panel = client.app.GetWorld().Create("Point").Add<UIWorldPointInfo>();
    using enum UIWorldPointInfo::LabelFormatterConditionType;
    const auto answers = [&](int32_t uid, int32_t rank) {
        const auto point = std::make_shared<WorldPointSchema>();
        point->pointUid = uid;
        point->SetRank(rank, 0);
        // The same panel is given each point in turn, so anything kept from the one before would
        // show in the answers.
        panel.SetSource(point);
        std::string held;
        for (const auto condition : {IfIsNormalPoint, IfIsSubPoint, HasRankObjective, HasStory, NotHasRankObjectiveAndStory,
                                     IfIsRepeatPoint, IfIsSubOrRepeatQuest, IsSpecialQuestStoryPoint, IsSpecialQuestStoryReplayingPoint})
            held += panel.Holds(condition) ? '1' : '0';
        return held;
    };
    // One digit for each condition, in the order of the list above. Point 1 is a sub point with a
    // story, point 2 has rank objectives from stage 10, and point 3 is normal, has neither
    // objectives nor story, and answers to both repeat conditions.
    EXPECT_EQ(answers(1, 0), "010100000");
    EXPECT_EQ(answers(2, 1), "001000000");
    EXPECT_EQ(answers(3, 0), "100011100");
    AdventureMainSystem::DestroySystem();
}

}  // namespace game
