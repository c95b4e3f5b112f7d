/*
 * Runs the client's flows against the sandbox servers and checks that the account in memory still
 * equals the stored one. Each row of a table prepares an account and starts one flow, and a shared
 * test takes it through a refusal, a success and a repeated request. Two further tests confirm
 * several letters at once. Prepare has to come before SignIn, because the client works on the
 * account it got at login.
 */
#include <algorithm>
#include <map>

#include "account/economy/RewardGenDataUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/MissionRecords.h"
#include "data/Purses.h"
#include "screens/adventure/PickQuestsInSpecialQuestPackSequence.h"
#include "screens/mission/ChargeMissionBattleCntSequence.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/progress/ReceiveDailyRewardSequence.h"
#include "screens/social/ConfirmMailSequence.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/server/Forger.h"

namespace game {
namespace {

constexpr int32_t Escort = 1, InnPack = 1;

// Sent in one letter with gold, so that ConfirmMail has to add a hero as well as raise a purse on
// both sides.
Ptr<RewardGenData> Tallo() {
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = 4;
    hero->grade = 3;
    hero->level = 1;
    return RewardGenDataUtil::CreateActor(1000, hero);
}
// The _id is the same for each letter made here, so a test that stores several has to give them
// ids of their own.
Ptr<MailSchema> Letter(const TeamState& state, List<Ptr<RewardGenData>> rewards) {
    const auto mail = std::make_shared<MailSchema>();
    mail->_id = "65f000000000000000000001";
    mail->teamId = state.team->_id;
    mail->rewardGens = std::move(rewards);
    return mail;
}
/// A hero's level, which nothing else changes meanwhile.
const AchievementData& Reachable() {
    // Takes the first match in table order, so a row's prepare and run, which both ask here, get
    // the same achievement.
    for (const auto& set : AchievementRows().achievementSetDatas)
        for (const auto& data : set->achievementDatas)
            if (AchievementType(data->type) == AchievementType::ActorLevel) return *data;
    throw std::runtime_error("no achievement for a hero's level");
}

const FlowCase flows[] = {
    {"PickQuestsInSpecialQuestPack", [](TeamState&) {}, [](auto report) { PickQuestsInSpecialQuestPackSequence::Run(InnPack, 0, report); }},
    {"ChargeMissionBattleCnt",
     [](TeamState& state) {
    state.team->crystal = 1000;
    // The flow looks the mission up by this type after signing in, so it has to be stored under
    // Escort beforehand.
    state.missions = {std::make_shared<MissionSchema>(
        MissionSchema{.type = Escort, .teamId = state.team->_id, .battleCnt = 6, .battleCntResetTime = Now()})};
}, [](auto report) { ChargeMissionBattleCntSequence::Run(Team().GetMission(Escort), report); }},
    {"ConfirmMail",
     [](TeamState& state) { state.team->mails = {Letter(state, {RewardGenDataUtil::CreatePoint(GameResourceType::Gold, 500), Tallo()})}; },
     [](auto report) { ConfirmMailSequence::Run(Team().mails[0], report); }},
    {"CompleteAchievement",
     [](TeamState& state) {
    const AchievementData& data = Reachable();
    const auto cont = std::make_shared<AchievementContSchema>();
    cont->type = data.type;
    cont->teamId = state.team->_id;
    // Two entries belong together: the key made from set type and aid, then the progress. The
    // progress is the target itself, so the achievement can be completed at once.
    cont->achieves = {AchievementContSchemaUtil::MakeHighInt(data.GetAchievementSetData()->type, data.aid), data.GetTargetProgress()};
    state.achievementConts = {cont};
},
     [](auto report) {
    const AchievementData& data = Reachable();
    CompleteAchievementSequence::Run(AchievementContSchemaUtil::MakeAchievementValue(0, data.aid, data.GetTargetProgress()), report);
}},
    {"ReceiveDailyReward", [](TeamState& state) { state.team->dailyRewardCnt = 6; },  // with a draw in it
     [](auto report) { ReceiveDailyRewardSequence::Run(report); }, false, [](TeamState&) {}},
};

/// What a company has of each thing: money, goods, heroes, letters.
std::map<std::string, int64_t> Holdings(const TeamState& state) {
    std::map<std::string, int64_t> all;
    // The amount is a pointer to a member of the team, so a new entry in Purses is counted here
    // without further code.
    for (const Purse& purse : Purses) all[Format("purse {0}", int32_t(purse.type))] = (*state.team).*purse.amount;
    // Things of one type add up, and a count below 1 is taken as one piece: records with counts 0,
    // 0 and 5 make 7.
    for (const auto& item : state.items) all[Format("thing {0}", item->type)] += std::max(item->count, 1);
    // Noted as present, not added up, so a change of level doesn't show among the holdings.
    for (const auto& hero : state.actors) all[Format("hero {0}", hero->race)] = 1;
    for (const int32_t costume : state.team->costumes) all[Format("costume {0}", costume)] = 1;
    if (state.chess)
        for (const auto& piece : state.chess->actors) all[Format("piece {0}", piece->race)] = piece->cardNum;
    all["letters"] = int64_t(state.team->mails.size());
    return all;
}

/// Whoever sends the same once more is refused, or pays once more. What he has got for nothing; the account is as before.
std::string GiftForAskingAgain(Sandbox& servers, const String& teamId, const char* request, std::string_view sent) {
    servers.Rest();
    // Serves twice: as the state to compare with and as the one to put back at the end.
    const Ptr<TeamState> kept = servers.GetAccounts().Load(teamId);
    try {
        servers.Ask(request, teamId, sent);
    } catch (const Refusal&) {
        return "";
    }
    const auto before = Holdings(*kept), after = Holdings(*servers.GetAccounts().Load(teamId));
    std::string gains;
    bool isPaid = false;
    // What is missing from a map counts as 0, so a thing got for the first time is a gain of its
    // whole amount.
    const auto amount = [](const auto& holdings, const std::string& what) {
        const auto found = holdings.find(what);
        return found == holdings.end() ? 0 : found->second;
    };
    for (const auto& [what, many] : after)
        if (many > amount(before, what)) gains += Format(" {0} +{1}", what, many - amount(before, what));
    // Goes through the earlier holdings, because a thing that is used up may be missing from the
    // later ones. One loss is enough to count as payment, and the gains are then not reported.
    for (const auto& [what, many] : before) isPaid |= amount(after, what) < many;
    // Undoes the repeated request, so that the test goes on with the account as the single success
    // left it.
    servers.GetAccounts().Save(*kept);
    return isPaid ? "" : gains;
}

TEST_P(FlowsTest, LeavesOneAccountOnBothSides) {
    const FlowCase& flow = GetParam();
    Prepare(flow.prepare);
    SignIn();
    // Both sides must agree before the flow runs, else a later difference could not be laid to the
    // flow.
    ASSERT_EQ(Difference(), "");
    // Has to exist before the flow runs, since it is asked afterwards what the flow sent.
    Forger forger;

    if (flow.asks) {
        EXPECT_FALSE(Run(flow, UIPopupResult::No));
        EXPECT_EQ(sandbox->TimesExecuted(flow.request), 0);
    }
    sandbox->Refuse(flow.request, "Shop_Changed");
    EXPECT_FALSE(Run(flow));
    EXPECT_EQ(sandbox->TimesExecuted(flow.request), 0);

    SignIn();  // some flows are tried once only
    EXPECT_TRUE(Run(flow));
    // Exactly 1 shows that the refused try wasn't counted and that the flow sent its request once.
    ASSERT_EQ(sandbox->TimesExecuted(flow.request), 1);
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(GiftForAskingAgain(*sandbox, teamId, flow.request, forger.Said(flow.request)), "");

    // An empty forbid is not the same as null: for ReceiveDailyReward it changes nothing, and the
    // reward just taken is reason enough for the flow to refuse.
    if (flow.forbid) {
        // Counted anew, because asking again above may have executed the request a second time.
        const auto before = sandbox->TimesExecuted(flow.request);
        Prepare(flow.forbid);
        SignIn();
        EXPECT_FALSE(Run(flow, UIPopupResult::No));
        EXPECT_EQ(sandbox->TimesExecuted(flow.request), before);
    }
    // A refusal has to be reported by the flow; it must not cost the player his connection.
    EXPECT_EQ(timesLedBack, 0);
}
// The request becomes part of the test's name, so it must be unique within the table and made of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(All, FlowsTest, testing::ValuesIn(flows), FlowsTest::Name);

class LettersTest : public FlowFixture {};
TEST_F(LettersTest, OneThatIsRefusedHoldsUpNoneOfTheOthers) {
    Prepare([](TeamState& state) {
        // Each choice among 100, 200 and 400 has a sum of its own, so the 500 gained below can
        // come from the first and third letters alone.
        for (const int32_t gold : {100, 200, 400}) {
            state.team->mails.push_back(Letter(state, {RewardGenDataUtil::CreatePoint(GameResourceType::Gold, gold)}));
            state.team->mails.back()->_id = Format("65f000000000000000000{0}", gold);
        }
    });
    SignIn();
    TeamSchema& team = Team();
    const int32_t before = team.gold;
    team.mails[1]->_id = "65f000000000000000000999";  // the servers have it no more
    // One refused letter makes the whole report false, although the rewards of the others are
    // booked.
    EXPECT_FALSE(Run({"ConfirmMail", nullptr, [](auto report) { ConfirmMailSequence::Run(Team().mails, report); }}));
    EXPECT_EQ(team.gold, before + 500);
    ASSERT_EQ(team.mails.size(), 1u);
    EXPECT_EQ(team.mails[0]->_id, "65f000000000000000000999");
}
TEST_F(LettersTest, ADrawIsOpenedByItself) {
    constexpr int32_t Draw = 50011;
    Prepare([](TeamState& state) {
        state.team->mails = {Letter(state, {RewardGenDataUtil::CreateGotcha(GotchaShowType::Straight, 1000, Draw)}),
                             Letter(state, {RewardGenDataUtil::CreatePoint(GameResourceType::Gold, 100)})};
        state.team->mails[1]->_id = "65f000000000000000000002";
    });
    SignIn();
    const TeamSchema& team = Team();
    const int32_t before = team.gold;
    // Confirming the list takes the gold and passes over the letter with the draw, yet reports
    // success.
    EXPECT_TRUE(Run({"ConfirmMail", nullptr, [](auto report) { ConfirmMailSequence::Run(Team().mails, report); }}));
    EXPECT_EQ(team.gold, before + 100);
    ASSERT_EQ(team.mails.size(), 1u);
    // With just the draw left there is nothing the list can take, so the report is false and the
    // letter stays. Confirmed singly, as below, it is opened.
    EXPECT_FALSE(Run({"ConfirmMail", nullptr, [](auto report) { ConfirmMailSequence::Run(Team().mails, report); }}));
    ASSERT_EQ(team.mails.size(), 1u);
    EXPECT_TRUE(Run({"ConfirmMail", nullptr, [](auto report) { ConfirmMailSequence::Run(Team().mails[0], report); }}));
    EXPECT_TRUE(team.mails.empty());
}

}  // namespace
}  // namespace game
