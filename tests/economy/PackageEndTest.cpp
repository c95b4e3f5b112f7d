/*
 * Checks which day a package in the shop names as its last, along the whole path from record to
 * screen. The fixture's members install the texts and balance data first, then its constructor
 * opens a scene in which a formatter writes the end time into a label. SaysOf sets a new time and
 * reads that label back.
 */
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class PackageEndTest : public GameFixture {
protected:
    PackageEndTest() {
        templates["scene/S"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"}],"children":[
            {"name":"Package","components":[{"type":"UICashShopProductInfo",
              "labelFormatters":[{"label":"Package/Until","fmt":"{0}","args":["ProductBanner1_EndTime"]}]}],
             "children":[{"name":"Until","components":[{"type":"UILabel"}]}]}]}]})";
        Open("S");
        const auto team = std::make_shared<TeamSchema>();
        team->_id = "one";
        Session::Instance().Init(team);
    }
    ~PackageEndTest() override { Session::End(); }
    String SaysOf(int64_t endTime) {
        package.endTime = endTime;
        app.GetWorld().Find<UICashShopProductInfo>()->SetSource(&package);
        return app.GetWorld().Find<UILabel>()->Text();
    }

    const GameTexts texts{R"({"ProductBanner1_EndTime": "{0}-{1}-{2}"})"};
    CashShopProductData package;
    const GameData data{{"ItemBalanceData", "{}"}};
};

}  // namespace

TEST_F(PackageEndTest, SaysTheLastDayOnWhichItIsSold) {
    constexpr int64_t NewYear = 1798761600000;
    // 1798761600000 is 1 January 2027, 00:00 UTC. The end is exclusive, so at exactly that moment
    // the last day is still 31 December 2026; one millisecond more gives 2027-1-1, without leading
    // zeros.
    EXPECT_EQ(SaysOf(NewYear), "2026-12-31") << "gone at midnight";
    EXPECT_EQ(SaysOf(NewYear + 1), "2027-1-1");
    EXPECT_EQ(SaysOf(0), "") << "always on the shelf";
}

}  // namespace game
