#include "data/AdventureRecords.h"
#include "data/MissionRecords.h"
#include "screens/adventure/PickQuestsInSpecialQuestPackSequence.h"
#include "screens/mission/ChargeMissionBattleCntSequence.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

constexpr int32_t Escort = 1, InnPack = 1;

const FlowCase flows[] = {
    {"PickQuestsInSpecialQuestPack", [](TeamState&) {},
     [](auto report) { PickQuestsInSpecialQuestPackSequence::Run(InnPack, 1797768000000, report); }},
    {"ChargeMissionBattleCnt",
     [](TeamState& state) {
         state.team->crystal = 1000;
         state.missions = {std::make_shared<MissionSchema>(MissionSchema{.type = Escort, .teamId = state.team->_id, .battleCnt = 6})};
     },
     [](auto report) { ChargeMissionBattleCntSequence::Run(Session::Instance().Team().GetMission(Escort), report); }},
};

TEST_P(FlowsTest, LeavesOneAccountOnBothSides) {
    const FlowCase& flow = GetParam();
    Prepare(flow.prepare);
    SignIn();
    ASSERT_EQ(Difference(), "");

    if (flow.asks) {
        EXPECT_FALSE(Run(flow, UIPopupResult::No));
        EXPECT_EQ(sandbox->TimesExecuted(flow.request), 0);
    }
    sandbox->Refuse(flow.request, "Shop_Changed");
    EXPECT_FALSE(Run(flow));
    EXPECT_EQ(sandbox->TimesExecuted(flow.request), 0);

    SignIn();  // some flows are tried once only
    EXPECT_TRUE(Run(flow));
    EXPECT_EQ(sandbox->TimesExecuted(flow.request), 1);
    EXPECT_EQ(Difference(), "");

    if (flow.forbid) {
        Prepare(flow.forbid);
        SignIn();
        EXPECT_FALSE(Run(flow, UIPopupResult::No));
        EXPECT_EQ(sandbox->TimesExecuted(flow.request), 1);
    }
    EXPECT_EQ(timesLedBack, 0);
}
INSTANTIATE_TEST_SUITE_P(All, FlowsTest, testing::ValuesIn(flows), FlowsTest::Name);

}  // namespace
}  // namespace game
