/*
 * Instantiates a small stage from JSON and asks its layout for markers, for places worked out from
 * spawn points and for a path along way points. The fixture builds the scene before it initialises
 * the stage, because the stage and its layouts are components of that scene. The tests then read
 * the layout through the stage singleton, and what they expect can be traced back to the scene
 * text.
 */
#include "battle/rules/stage/StageLayout.h"

#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"
#include "data/StageRecords.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "tests/battle/PlainBattle.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// Start and Cart share an id, Late and Spent a guid, Lamp and Lantern both key and id, so a lookup
// by the wrong rule returns another name. Other stands first with modeType 77: Astray turns up if
// the layout isn't chosen by mode.
constexpr const char* Scene = R"({"name":"Field","components":[{"type":"Stage"}],"children":[
    {"name":"Other","components":[{"type":"StageLayout","modeType":77}],"children":[{"name":"Astray","components":[{"type":"StartPoint"}]}]},
    {"name":"Layout","components":[{"type":"StageLayout"}],"children":[
        {"name":"Off","active":false,"components":[{"type":"StartPoint","id":7}]},
        {"name":"Start","components":[{"type":"StartPoint","id":1,"teamFlag":"Red"}]},
        {"name":"Cart","components":[{"type":"StartPoint","id":1,"teamFlag":"Blue","startType":"EscortTarget"}]},
        {"name":"Late","position":[9,0,9],"components":[{"type":"SpawnPoint","groupId":3,"guid":5,"constraints":[{"type":"SpawnSetId","intValue":1}]}]},
        {"name":"Spent","position":[50,0,0],"components":[{"type":"SpawnPoint","groupId":1,"guid":5,"constraints":[{"type":"SpawnSetId","intValue":99}]}]},
        {"name":"Near","components":[{"type":"SpawnPoint","groupId":2,"constraints":[{"type":"SpawnSetId","intValue":1}]}]},
        {"name":"Far","position":[4,0,2],"components":[{"type":"SpawnPoint","groupId":2,"constraints":[{"type":"SpawnSetId","intValue":1}]}]},
        {"name":"Lamp","components":[{"type":"DummyPoint","key":"Light","id":5}]},
        {"name":"Lantern","components":[{"type":"DummyPoint","key":"Light","id":5}]},
        {"name":"Hill","position":[0,20,3],"components":[{"type":"CapturePoint"}]},
        {"name":"Dale","position":[0,0,-3],"components":[{"type":"CapturePoint"}]},
        {"name":"Square","components":[{"type":"GuildSquarePoint","id":2},{"type":"CameraPoint"},{"type":"SetActorAIPoint","guid":8}]},
        {"name":"Way0","components":[{"type":"WayPoint","keepPointMode":true}]},
        {"name":"Way1","position":[10,0,0],"components":[{"type":"WayPoint","wayType":"FriendCommon"}]},
        {"name":"Way2","position":[10,0,10],"components":[{"type":"WayPoint"}]}]}]})";

class StageLayoutTest : public GameFixture {
protected:
    // Set 1 is known to the stage, though it has no units, so Late, Near and Far count as spawn
    // points. Set 99 isn't, which leaves Spent out.
    StageLayoutTest() {
        app.GetWorld().AddScene("Field");
        Template::Read(Json::Parse(Scene), "Field")->Instantiate(app.GetWorld());
        data->spawnSets.push_back(std::make_shared<SpawnSetData>());
        data->spawnSets.front()->setId = 1;
        Stage::Instance()->Init(GameModeType::Normal, 0, data);
    }
    const StageLayout& Layout() const { return *Stage::Instance()->Layout(); }

    const PlainContent content;
    const Ptr<StageData> data = std::make_shared<StageData>();
};

TEST_F(StageLayoutTest, MarkersAreFoundByWhatTheyAreAskedFor) {
    const StageLayout& layout = Layout();
    // Hill is 3 away on the ground but 20 up, Dale is 3 away with no height. Hill is expected, so
    // height doesn't count and the first of two equals wins.
    struct {
        const char* name;  // null: there is none
        const Component* found;
    } cases[] = {
        {"Start", layout.GetFirstStartPoint()},
        {"Start", layout.GetStartPointWithId(1)},
        {nullptr, layout.GetStartPointWithId(7)},
        {"Cart", layout.GetStartPointWithTeamFlag(TeamFlagType::Blue, 1)},
        {"Cart", layout.GetStartPointWithType(StartPointType::EscortTarget)},
        {"Late", layout.FindSpawnPoint(5)},
        {nullptr, layout.FindSpawnPoint(0)},
        {"Lamp", layout.GetDummyPointWithId(5)},
        {"Lantern", layout.GetDummyPointWithKey("Light", 5)},
        {nullptr, layout.GetDummyPointWithKey("light", 5)},
        {"Hill", layout.GetNearestCapturePoint({})},
        {"Square", layout.GetGuildSquarePoint(2)},
        {"Square", layout.GetCameraPoint(0)},
        {nullptr, layout.GetCameraPoint(1)},
        {"Square", layout.FindSetActorAIPoint(8)},
        {nullptr, layout.FindTrigger(8)},
        {nullptr, layout.GetEnemyCommonDefensePoint()},
        {"Way1", layout.GetFriendCommonDefensePoint()},
    };
    for (const auto& c : cases) {
        const auto at = &c - cases;
        // After this check both are null or neither is, so the next line needs to test only one of
        // them.
        ASSERT_EQ(c.found != nullptr, c.name != nullptr) << at;
        if (c.found) EXPECT_EQ(c.found->Object().Name(), c.name) << at;
    }
    EXPECT_TRUE(layout.HasKeepPointMode());
    // Only Start is Red. With 3 there is no result at all, with 2 there is a list of one, so a
    // caller must test the result and can't take the number for the size.
    EXPECT_FALSE(layout.GetRandomStartPointsWithTeamFlag(TeamFlagType::Red, 3));
    EXPECT_EQ(layout.GetRandomStartPointsWithTeamFlag(TeamFlagType::Red, 2)->size(), 1u);
}

TEST_F(StageLayoutTest, PlacesFollowFromSpawnPointsInTheirGroups) {
    // Late is in group 3, the highest. The next group is 2, not 1, because Spent has no set: Near
    // at (0, 0, 0) and Far at (4, 0, 2) have their middle at (2, 0, 1).
    EXPECT_EQ(Layout().GetCeremonyPosition(), Vec3(9, 0, 9));
    EXPECT_EQ(Layout().GetNextCenterOfSpawnPoints(), Vec3(2, 0, 1));
    for (const auto& point : Layout().SpawnPoints()) point->Activate();  // the set is empty: nobody comes, and that was it
    EXPECT_FALSE(Layout().HasSpawnPoint());
    EXPECT_FALSE(Layout().GetNextCenterOfSpawnPoints());
}

/// From (0, 0) through (10, 0) to (10, 10).
TEST_F(StageLayoutTest, TheWayLeadsOnFromTheNearestPoint) {
    // The first step is the smaller of 3 and a third of the distance to the last point: 3 of 14.5,
    // but 2.333 of 7. It changes z only, while x is that of the way point. Nearest to the last
    // point nothing is left to walk, which still counts as success.
    struct {
        Vec3 source;
        std::vector<Vec3> path;
    } cases[] = {
        {{0, 0, -0.5f}, {{10, 0, 1.672f}, {10, 0, 10}}},  // 3 of the 14.5 to the last point: 2.172 along z
        {{10, 0, 3}, {{10, 0, 5.333f}, {10, 0, 10}}},     // a third of the 7
        {{10, 0, 9.5f}, {}},
    };
    for (const auto& c : cases) {
        // The old entry must be gone afterwards, even where the path found is empty.
        std::vector<Vec3> path = {{7, 7, 7}};
        EXPECT_TRUE(Layout().FindWayPointPath(c.source, path));
        ASSERT_EQ(path.size(), c.path.size()) << c.source.z;
        for (size_t i = 0; i < path.size(); ++i) EXPECT_LT(Length(path[i] - c.path[i]), 0.01f) << c.source.z << ": " << path[i].z;
    }
    // Without way points the call fails and leaves the caller's path as it was.
    std::vector<Vec3> path = {{7, 7, 7}};
    EXPECT_FALSE(StageLayout::FindWayPointPath({}, {}, path));
    EXPECT_EQ(path.size(), 1u);
}

}  // namespace
}  // namespace game
