/*
 * Checks that Instance() gives the newest ArenaTestTool, and that GetBots hands out only the bots
 * of the side asked for.
 */
#include "screens/gallery/ArenaTestTool.h"

#include "data/HeroRecords.h"
#include "engine/object/World.h"
#include "tests/ui/GameFixture.h"

namespace game {

using ArenaTestToolTest = GameFixture;

TEST_F(ArenaTestToolTest, GivesEachSideItsBotsAsStrangers) {
    EXPECT_EQ(ArenaTestTool::Instance(), nullptr);
    World::Here().Create("former").Add<ArenaTestTool>();
    auto& tool = World::Here().Create("latest").Add<ArenaTestTool>();
    ASSERT_EQ(ArenaTestTool::Instance(), &tool);
    // race % 2 is the side: races 1 and 3 go to side 1 and race 2 to side 0, so side 2 has none.
    for (const int32_t race : {1, 2, 3})
        tool.bots.push_back(std::make_shared<ArenaTestTool::BotInfo>(ArenaTestTool::BotInfo{race % 2, race, 10 * race, 5}));
    const List<Ptr<ActorSchema>> bots = tool.GetBots(1);
    ASSERT_EQ(bots.size(), 2u);
    EXPECT_EQ(bots[1]->race, 3);
    EXPECT_EQ(bots[1]->level, 30);
    EXPECT_NE(bots[0]->teamId, bots[1]->teamId);
    EXPECT_TRUE(tool.GetBots(2).empty());
}

}  // namespace game
