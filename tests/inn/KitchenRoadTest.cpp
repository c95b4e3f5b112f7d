#include "data/TeamRecords.h"
#include "screens/inn/InnViewParam.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

class KitchenRoadTest : public RoadFixture {
protected:
    /// As the menu does.
    void GoToTheKettles() {
        const auto param = std::make_shared<InnViewParam>();
        param->startupMode = "Alchemy";
        ViewLoader::Instance().Push(ViewType::InnView, param);
        EXPECT_EQ(Do("wait InnView\n sleep 1"), "");
    }
};

}  // namespace

/// History drops the inn as soon as somebody goes further than to the place itself. The recipe waits all the same, once.
TEST_F(KitchenRoadTest, WhoLeftForButterFindsTheRecipeOpenWhenHeComesInAgain) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    Team().level = 40;
    GoToTheKettles();
    ASSERT_EQ(Do(R"(
        tap "Kitchen"
        tap "Yard Plum Loaf"
        wait "In the bag"
        tap 882 200
        wait "Where to find it"
        tap "Garden list"
        wait "What is to be done"
        open HeroView)"),
              "");
    ViewLoader::Instance().BackTo(ViewType::CampView);
    ASSERT_TRUE(IsInCamp());
    GoToTheKettles();
    EXPECT_EQ(Do("wait \"In the bag\"\n key escape\n gone \"In the bag\"\n key escape"), "");
    ASSERT_TRUE(IsInCamp());
    GoToTheKettles();
    EXPECT_EQ(Do("wait \"Kettle level\""), "") << "it doesn't open again and again";
}

}  // namespace game
