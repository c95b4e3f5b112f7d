/*
 * Tests how the rewards of an arena are summed up: how many pieces of gear come, for which heroes,
 * and with what chance each row is listed. Rewards are made by hand, from JSON or as records, and
 * given to a UI component built from a template. The labels or the filtered list are then
 * compared. The rules for groups are common to both tests: a group number with a count of how many
 * of its rows come.
 */
#include "account/hero/ActorDescTool.h"
#include "data/RewardRecords.h"
#include "engine/object/Members.h"
#include "engine/record/RecordJson.h"
#include "engine/ui/UILabel.h"
#include "screens/raid/UIArenaRewardInfo.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {
namespace {

// Hands the UI whatever list a case has put into it, in place of a real source.
struct Lying : UIArenaRewardInfoSource {
    List<Ptr<RewardGenData>> GetRewards() const override { return rewards; }
    List<Ptr<RewardGenData>> rewards = Empty;
};

class ArenaRewardInfoTest : public GameFixture {
protected:
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"1":{"itemType":1,"kindType":1},"50003":{"itemType":50003}}})"},
                        {"ActorBalanceData", "{}"}};
    const GameTexts texts = GameTexts::World();
};

}  // namespace

TEST_F(ArenaRewardInfoTest, SaysHowMuchOfTheGearComesAndForWhom) {
    // Gear, sure or not, of a group of which so many come; a plain thing; gear in a box; gear that nobody knows any more.
    const auto gear = [](int chance, int group, int count, const char* heroes = "[]", int type = 1) {
        return Format(R"({{"type":400,"chance":{0},"groupInfo":{1},"item":{{"itemType":{2},"fixedHeroes":{3}}}}})", chance,
                      group * 65536 + count, type, heroes);
    };
    String names;
    for (int32_t race = 1; race <= 4; ++race) names = names + (race > 1 ? "," : "") + ActorDescTool::GetActorName(race);
    // In the first case two rows are sure and one has a chance of 500, hence 2 to 3. In the
    // second, three rows share a group of which one comes, so they count as 1. In the third only
    // the row with a chance of 300 is unsure, which makes the gap between 2 and 3. In the last,
    // hero 3 is in both lists but counts once: of six heroes four are named and 2 remain.
    const struct {
        std::vector<String> rewards;
        const char* number;
        String heroes;
    } cases[] = {
        {{gear(1000, 0, 0), gear(1000, 0, 0), gear(500, 0, 0)}, "Gear, 2 to 3 of these", "For anyone"},
        {{gear(1000, 1, 1), gear(1000, 1, 1), gear(1000, 1, 1)}, "Gear, 1 of these", "For anyone"},
        {{gear(1000, 1, 2), gear(300, 2, 1), gear(1000, 0, 0, "[]", 50003), gear(1000, 0, 0, "[]", 9)},
         "Gear, 2 to 3 of these",
         "For anyone"},
        {{gear(1000, 0, 0, "[1,2,3]"), gear(1000, 0, 0, "[3,4,5,6]")}, "Gear, 2 of these", names + ", and 2 more"},
    };
    templates["Info"] = R"({"name":"Info","components":[{"type":"UIArenaRewardInfo","labelEquipNumRange":"Number","labelHeroOps":"Heroes"}],
        "children":[{"name":"Number","components":[{"type":"UILabel"}]},{"name":"Heroes","components":[{"type":"UILabel"}]}]})";
    GameObject& object = LoadAsset<const Template>("Info")->Instantiate(App().GetWorld(), nullptr);
    // The same object serves all cases, so SetSource has to replace both texts completely.
    for (const auto& c : cases) {
        const auto lying = std::make_shared<Lying>();
        for (const String& reward : c.rewards) lying->rewards.push_back(FromJson<RewardGenData>(reward.View()));
        object.Get<UIArenaRewardInfo>()->SetSource(lying);
        EXPECT_EQ(object.Find("Number")->Get<UILabel>()->Text(), c.number);
        EXPECT_EQ(object.Find("Heroes")->Get<UILabel>()->Text(), c.heroes);
    }
}

TEST_F(ArenaRewardInfoTest, OfAGroupThatDoesntComeWholeNothingIsSure) {
    templates["List"] = R"({"name":"List","components":[{"type":"UIRewardGenList"}]})";
    auto& list = *LoadAsset<const Template>("List")->Instantiate(App().GetWorld(), nullptr).Get<UIRewardGenList>();
    List<Ptr<RewardGenData>> rewards = Empty;
    // Two rows share the one place of group 1, so each comes out as 1000 * 1 / 2 = 500. Group 2
    // also has one place but only one row, which therefore stays at 1000.
    for (const int32_t group : {0, 1 << 16 | 1, 1 << 16 | 1, 2 << 16 | 1}) {  // the second and third share one place
        rewards.push_back(std::make_shared<RewardGenData>());
        rewards.back()->chance = 1000;
        rewards.back()->groupInfo = group;
    }
    list.SetSourceList(rewards).Renew();
    List<int32_t> chances = Empty;
    for (const auto& reward : list.FilteredSources()) chances.push_back(reward->chance);
    EXPECT_EQ(chances, (List<int32_t>{1000, 500, 500, 1000}));
    // The list has to lower the chance on a copy. The records are shared pointers, so a change
    // made in place would show up here.
    EXPECT_EQ(rewards[1]->chance, 1000) << "the row itself";
}

}  // namespace game
