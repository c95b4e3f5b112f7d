/*
 * Pays out of a team through ApplyAnswer and checks that AccountChanges tells its listeners on the
 * next frame, once for all payments since the last, and that a gold label on an open screen ends
 * up with the account's sum.
 */
#include "account/economy/AccountChanges.h"

#include "account/economy/Deal.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "server/GameRequest.h"
#include "tests/ui/GameFixture.h"

namespace game {

/// A purse on the screen follows the account, whoever has changed it.
class AccountChangesTest : public GameFixture {
protected:
    AccountChangesTest() {
        templates.Add("scene/Purse", R"({"roots":[{"name":"Purse","components":[{"type":"UIMoney","labelGold":"Gold","timerSwitchDelay":0}],
            "children":[{"name":"Gold","components":[{"type":"UILabel"}]}]}]})");
        Open("Purse");
    }
    static void Pay(TeamSchema& team, int32_t gold) {
        ApplyAnswer(team, NoData(), {.costs = {GameResourceDataUtil::MakePointCost(GameResourceType::Gold, gold)}}, 0);
    }
    String Purse() { return app.GetWorld().FindObject("Gold")->Get<UILabel>()->Text(); }
};

TEST_F(AccountChangesTest, AreToldOnceAFrameAndOnlyOfThePlayersOwn) {
    TeamSchema& team = Team();
    int told = 0;
    uint32_t parts = 0;
    AccountChanges::Instance().Told.Add([&](uint32_t changed) {
        ++told;
        parts |= changed;
    });
    team.gold = 500;
    Pay(team, 100);
    Pay(team, 200);
    EXPECT_EQ(told, 0);
    Frames(1);
    // Two payments make one call, and 500 less 100 and 200 leaves the 200 on the label.
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(parts & uint32_t(AccountPart::Points));
    EXPECT_FALSE(parts & uint32_t(AccountPart::Heroes));
    EXPECT_EQ(Purse(), "200");

    // This team is not the session's, so paying from it must not reach the listener, even with a
    // second frame to spare.
    TeamSchema other;
    other.gold = 500;
    Pay(other, 100);
    Frames(2);
    EXPECT_EQ(told, 1);
}

/// Gifts are taken on one screen and spent on another, which had been left before.
TEST_F(AccountChangesTest, APurseCountsWhatCameInWhileItWasOutOfSight) {
    GameObject& purse = *app.GetWorld().FindObject("Purse");
    Pay(Team(), 0);
    Frames(2);
    purse.SetActive(false);
    Team().gold += 50;
    // A payment of 0 leaves the sum alone but still sends an answer through while the purse is
    // hidden. The 50 went straight into the field.
    Pay(Team(), 0);
    Frames(2);
    purse.SetActive(true);
    const String all = std::to_string(Team().gold);
    // The label may take several frames to get there. The limit of 1000 turns one that never does
    // into a failure instead of a hang.
    for (int frame = 0; frame < 1000 && Purse() != all; ++frame) Frames(1);
    EXPECT_EQ(Purse(), all);
}

}  // namespace game
