/*
 * Checks three parts of the hero pages: the preview of a hero's growth, the dots on a skill disc,
 * and the time range of a costume discount. The first two run in the fixture's world with small
 * JSON tables, and the disc is built from a template in the test. The discount check is a plain
 * function that needs neither.
 */
#include "data/HeroRecords.h"
#include "data/ShopRecords.h"
#include "screens/hero/CollectionViewContextHeroInfo.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {

class HeroPagesTest : public GameFixture {};

TEST_F(HeroPagesTest, AHeroWhoIsTriedOutKeepsToWhatHeCouldBecome) {
    // The row of enchantDatas follows the grade, so grade 6 may be refined to 10 and grade 5 to 8.
    // The level cap follows the awakening level: 60 at 0 and 70 at 1.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3}},"maxLevelByAwkLevel":[60,70],"maxAwakeningLevel":1,
        "enchantDatas":[{"maxEnchantLevel":5},{"maxEnchantLevel":5},{"maxEnchantLevel":5},{"maxEnchantLevel":5},{"maxEnchantLevel":8},{"maxEnchantLevel":10}]})"}};
    auto& page = app.GetWorld().Create("Page").Add<CollectionViewContextHeroInfo>();
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = 3;
    hero->grade = 6;
    hero->encLevel = 10;
    hero->level = 60;
    // The page changes this very hero, which is why the test can read each result from its own
    // pointer. The steps below build on each other, so their order matters.
    page.OnSelectedActor(hero);
    page.NextLevel();
    EXPECT_EQ(hero->level, 60) << "only waking leads further";
    page.NextEnchantAndAwakeningLev();
    EXPECT_EQ(hero->awkLevel, 1) << "refined to the full, he wakes";
    // Twenty steps from 60 would lead to 80, so this also shows that the level stops at 70.
    for (int i = 0; i < 20; ++i) page.NextLevel();
    EXPECT_EQ(hero->level, 70);
    // Going down a grade takes the awakening back too, which lowers the cap to 60 while the hero
    // still has level 70.
    page.PreGrade();
    EXPECT_EQ(hero->awkLevel, 0);
    EXPECT_EQ(hero->encLevel, 8) << "as fine as five stars allow";
    page.PreLevel();
    EXPECT_EQ(hero->level, 60) << "from above his cap down to it";
}

TEST_F(HeroPagesTest, OnlyAnOpenPlaceWithoutASkillHasADot) {
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3}}})"},
                        {"SkillBalanceData", R"({"awkSkillUnlockDatas":[{"sid":101,"reqAwkLevel":1},{"sid":102,"reqAwkLevel":3}],
                                                 "skillDataMap":{"7":{"type":7}}})"}};
    // The two notifiers and the label are found by the names of the child objects, so these have
    // to match the names in the component's fields.
    templates["Disc"] = R"({"name":"Disc","components":[{"type":"UISkillListElem","skillNotifier":"Grows","awkSkillNotifier":"IsFree",
        "labelFormatters":[{"label":"Name","fmt":"{0}","args":["Name"]}]}],
        "children":[{"name":"Name","components":[{"type":"UILabel"}]},{"name":"Grows","components":[{"type":"UIActorSkillContextNotifier"}]},
                    {"name":"IsFree","components":[{"type":"UIActorContextNotifier"}]}]})";
    auto& disc = *LoadAsset<const Template>("Disc")->Instantiate(app.GetWorld()).Get<UISkillListElem>();
    const auto about = std::make_shared<UISkillInfoParam>();
    about->actorSchema = std::make_shared<ActorSchema>();
    about->actorSchema->race = 3;
    about->actorSchema->awkLevel = 1;
    // The hero has awakening level 1, which opens place 101 but not 102, as that one requires 3.
    // Type 0 means that the place holds no skill.
    const struct {
        int32_t sid, type;
        bool isFree;
    } cases[] = {{101, 0, true}, {101, 7, false}, {102, 0, false}};
    for (const auto& c : cases) {
        const auto skill = std::make_shared<AwkSkillSchema>();
        skill->sid = c.sid;
        skill->type = c.type;
        // The same disc is filled again for each case, so the last one proves that the name of
        // skill 7 is cleared.
        disc.SetSource(UnifiedSkillSchemaUtil::ToUnified(skill), about);
        EXPECT_EQ(disc.Object().Find("IsFree")->ActiveSelf(), c.isFree) << c.sid << " " << c.type;
        EXPECT_FALSE(disc.Object().Find("Grows")->ActiveSelf());
        EXPECT_EQ(disc.Object().Find("Name")->Get<engine::UILabel>()->Text().empty(), c.type == 0) << "the name of what was there before";
    }
}

TEST(Costumes, ADiscountWithoutBothEndsHoldsAtAnyTime) {
    const struct {
        int32_t rate;
        int64_t start, end, now;
        bool holds;
    } cases[] = {{15, 10, 20, 10, true}, {15, 10, 20, 20, false}, {15, 10, 0, 5, true}, {15, 0, 0, 5, true}, {0, 0, 0, 5, false}};
    // The start belongs to the range and the end doesn't: 10 holds and 20 no longer does. With an
    // end of 0 the start isn't looked at either, so 5 holds although the start is 10. A rate of 0
    // is no discount at any time.
    for (const auto& c : cases) {
        ShopRewardGroupData group;
        group.discountRate = c.rate;
        group.discountStartTime = c.start;
        group.discountEndTime = c.end;
        EXPECT_EQ(UIActorCostumeInfo::IsValidDiscountTimeRange(&group, c.now), c.holds) << c.start << " " << c.end << " " << c.now;
    }
}

}  // namespace game
