/*
 * Checks that the power shown for heroes counts the outfit meant for the place where it is shown.
 * Wear changes an outfit through the hero page, and After reads a number out of the words on the
 * current page. The raid part compares the boss page before and after the change and then with
 * what a solo fight shows; the stage part compares the words on the page with a power calculated
 * directly.
 */
#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "data/ItemTypeUtil.h"
#include "tests/battle/BattleSources.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

class PowersTest : public PagesFixture {
protected:
    /// The first number after these words.
    std::string After(const std::string& words) {
        const std::string all = Words(), digits = "0123456789";
        // The number need not follow at once: the search takes the first digit anywhere after the
        // words, even on a later line.
        const size_t at = all.find(words), begin = at == all.npos ? at : all.find_first_of(digits, at + words.size());
        EXPECT_NE(begin, all.npos) << words << " in " << all;
        if (begin == all.npos) return "";
        const std::string number = all.substr(begin, all.find_first_not_of(digits + ",", begin) - begin);
        // Commas are taken along as part of a number, so "12,345, rank 3" first gives "12,345,"
        // and loses the last comma here.
        return number.substr(0, number.find_last_of(digits) + 1);
    }
    /// The strongest heroes put on what they find, for that alone.
    void Wear(const std::string& outfit, int heroes) {
        BeginAnew();
        std::string steps = "open BagView\nopen HeroView\nsleep 1\ntap Gear\nsleep 1";
        // The first hero is already open, so Next is tapped only from the second on.
        for (int i = 0; i < heroes; ++i)
            steps += (i ? "\ntap Next\nsleep 1" : "") + ("\ntap \"" + outfit + "\"\nsleep 1\ntap Best\nsleep 2");
        // A failed ASSERT leaves only this method; the test that called it goes on.
        ASSERT_EQ(Take(steps), "");
    }

    BattleSources sources;
};

/// Heroes have gear of their own for great bosses and for the stage. Whatever counts their power there counts that.
TEST_F(PowersTest, CountTheGearOfThePlace) {
    ComeIn();
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    ASSERT_EQ(Take("open WorldBossView\nsleep 2"), "");
    const std::string before = After("Yours: ");
    Wear("For raids", 1);
    ASSERT_EQ(Take("open CampView\nsparetry\nopen WorldBossView\nsleep 2"), "");
    const std::string own = After("Yours: ");
    // If the outfit changed nothing, equal numbers in the fight would not show that it was
    // counted.
    EXPECT_NE(own, before);
    ASSERT_EQ(Take("tap FaceHim\nsleep 1\nmaybe No\nsleep 1\ntap Solo\nsleep 5"), "");
    EXPECT_EQ(After("   Power "), own);

    Wear("For the stage", 4);
    ASSERT_EQ(Take("open FlagPvpView\nsleep 2\ntap FirstSquads\nsleep 2\ntap Fill\nsleep 1\ntap Def\nsleep 1\ntap Fill\nsleep 1\n"
                   "tap Ready\nsleep 3\ntap Lamp\nsleep 4\ntap \"On we go\"\nsleep 3\ntap \"Your squad\"\nsleep 3"),
              "");
    EXPECT_TRUE(IsIn(ViewType::FlagPvpSquadView)) << Words();

    // Who looks at a hero before the battle sees what he will fight with.
    ASSERT_EQ(Take("open CampView\nopen FlagPvpView\nsleep 2\ntap \"Fight\"\nsleep 3\ntap \"Tactics\"\nsleep 1\ntap FlagPvpTacticsRow\n"
                   "sleep 1"),
              "");
    const Ptr<ActorSchema> first = Team().FindActor(Team().GetSquad(SquadSchema::FlagPvpAtk1SquadIdx)->slots[0]->actorId);
    const auto power = [&first](EquipPresetIdx outfit) {
        return "Power " + std::string(Format("{0:N0}", ActorSchemaUtil::CalcBattlePower(*first, int32_t(outfit), 15)).View());
    };
    // The two outfits must differ in power, or finding the number on the page would not tell which
    // of them was counted.
    ASSERT_NE(power(EquipPresetIdx::Pvp), power(EquipPresetIdx::Default));
    EXPECT_NE(Words().find(power(EquipPresetIdx::Pvp)), std::string::npos) << Words();
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

}  // namespace
}  // namespace game
