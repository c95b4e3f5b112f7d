/*
 * Attaches a small record to TeamSchema through TeamPart and checks that it is stored, sent,
 * cloned and compared like the rest of the team.
 */
#include "data/TeamPart.h"

#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

struct TrialLogSchema {
    String title = Empty;
    List<int32_t> lamps = Empty;
    static const RecordType Type;
};

}  // namespace

RECORD(TrialLogSchema, title, lamps)

namespace {

const TeamPart<TrialLogSchema> trialLog("trialLog");

class TeamPartTest : public FlowFixture {};

TEST_F(TeamPartTest, ServersKeepAFeaturesOwnPartOfTheCompanyAndSendIt) {
    // Written before SignIn, so that the client can only have it from the server.
    ASSERT_TRUE(sandbox->Change(teamId, [](TeamSchema& team) { trialLog.Change(team) = {"Home", {7, 12}}; }));
    SignIn();
    TeamSchema& own = Team();
    EXPECT_EQ(trialLog.See(own).title, "Home");
    EXPECT_EQ(trialLog.See(own).lamps, (List<int32_t>{7, 12}));
    EXPECT_EQ(Difference(), "");

    const Ptr<TeamSchema> copy = Clone(own);
    trialLog.Change(*copy).title = "Abroad";
    EXPECT_EQ(trialLog.See(own).title, "Home");
    EXPECT_FALSE(Same(*copy, own));
    // Now the client's team alone changes, so Difference must no longer be empty.
    trialLog.Change(own).title = "Elsewhere";
    EXPECT_NE(Difference().find("trialLog, at the server only"), std::string::npos) << "what every flow is tested by must see parts";
}

TEST(TeamPart, HasANameThatNothingElseOfTheCompanyHas) {
    // Compares addresses, since a lookup by name must end at the part itself and not at a
    // namesake.
    for (const Member& part : TeamParts::Declared().members) EXPECT_EQ(TeamSchema::Type.FindMember(part.name), &part) << part.name;
    // The name alone is enough to clash: the record type is another one here.
    EXPECT_THROW(TeamPart<SquadSchema>("trialLog"), std::logic_error);
    EXPECT_TRUE(trialLog.See(TeamSchema()).lamps.empty());
}

}  // namespace
}  // namespace game
