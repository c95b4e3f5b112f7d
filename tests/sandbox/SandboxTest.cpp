/*
 * Talks to running servers over a plain session and checks what outlasts lost answers, restarts,
 * long silence and malformed requests. The fixture starts the servers first and connects second.
 * Tests choose the request numbers by hand, because the number decides whether a request is new,
 * repeated or too late. `line.path` carries the session, so a test that keeps the old path and
 * puts it back speaks as the earlier device.
 */
#include "sandbox/Sandbox.h"

#include "core/Clock.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "tests/sandbox/PlainSession.h"
#include "tests/sandbox/SandboxFixture.h"

namespace game {
namespace {

class SandboxTest : public SandboxFixture {
protected:
    SandboxTest() {
        Start();
        Connect();
    }
    void Connect() { EXPECT_TRUE(line.Connect()); }
    Ptr<HttpResponseData> Post(const std::string& path, int32_t number, const String& dataSet) const {
        return line.Post(path, number, dataSet);
    }
    std::string Ask(const std::string& path, int32_t number, const std::string& data) const { return line.Ask(path, number, data); }

    PlainSession line;
};

/// Else a day would be paid twice, or never, after the night in which the clocks change.
TEST_F(SandboxTest, ADayBeginsAtTheSameMomentWheneverServersAreStarted) {
    // Stands one hour ahead of UTC in winter and two from April to October. The loop below visits
    // the months 1, 4, 7 and 10, so the device's offset is one hour once and two hours three
    // times, while the servers have to arrive at one hour in each.
    struct Bergen final : Clock {
        int64_t UtcMs() const override { return DateTime(2027, month, 15, 12).WallMs(); }
        int64_t MonotonicMs() const override { return 0; }
        int64_t LocalOffsetMs(int64_t utc) const override {
            const int there = DateTime::FromWallMs(utc).Month();
            return (there >= 4 && there <= 10 ? 2 : 1) * PlanSchemaUtil::OneHour;
        }
        int month = 1;
    } clock;
    // Kept to be put back at the end: `clock` is a local object and must not stay installed after
    // the test.
    const Clock& device = Clock::Device();
    Clock::StandInForDevice(clock);
    for (clock.month = 1; clock.month <= 12; clock.month += 3) {
        // The old servers are gone before the time is reset, so the offset read below belongs to
        // this start and not to the round before.
        sandbox = nullptr;
        TimeUtil::Reset();
        Start();
        EXPECT_EQ(TimeUtil::ServerTimeZoneOffset(), PlanSchemaUtil::OneHour) << clock.month;
    }
    sandbox = nullptr;
    Clock::StandInForDevice(device);
}

TEST_F(SandboxTest, ARepeatedRequestGetsItsFirstAnswerAndHappensOnce) {
    const std::string guest = R"({"authType":2,"authId":"kai","authToken":"secret"})";
    // The fault cuts off the answer, not the work. The login has happened when "lost" comes back,
    // so the same number must bring the stored answer, which still says `isCreated` is true, and
    // the count stays at 1.
    sandbox->Spoil("LoginTeam", HttpFault::CloseInBody);
    EXPECT_EQ(Ask("LoginTeam", 3, guest), "lost");
    const std::string first = Ask("LoginTeam", 3, guest);
    EXPECT_TRUE(first.starts_with(R"({"isCreated":true,)")) << "what the lost answer said: " << first.substr(0, 100);
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 1);
    EXPECT_TRUE(Ask("LoginTeam", 4, guest).starts_with(R"({"isCreated":false,)")) << "another number is another request";
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 2);
    EXPECT_EQ(Ask("LoginTeam", 3, guest), "BadRequest") << "and an older one comes too late";

    // A new connection has its own path and its own numbers, so 3 is fresh there. Its login to the
    // same account is what shuts out the older path.
    const std::string older = line.path;
    Connect();
    EXPECT_TRUE(Ask("LoginTeam", 3, guest).starts_with(R"({"isCreated":false,)"));
    line.path = older;
    EXPECT_EQ(Ask("LoginTeam", 5, guest), "InvalidatedSession") << "one device at a time";
}

TEST_F(SandboxTest, ABattleThatIsWonWhileTheServersStartAgainIsPaidOnce) {
    constexpr const char* Guest = R"({"authType":2,"authId":"kai","authToken":"secret"})";
    // The line doesn't connect again: account, session and begun battle have to come back from the
    // state directory, which both sandboxes share.
    const auto startAgain = [this] {
        sandbox = nullptr;
        Start();
    };
    // Read from the stored account and not over the line, so it uses up no request number.
    const auto gold = [&] { return sandbox->GetAccounts().Load(sandbox->GetAccounts().TeamOf(2, "kai"))->team->gold; };
    const std::string hero(Json::Parse(Ask("LoginTeam", 3, Guest))->operator[]("actors")[0]["_id"].Text());
    // Starts a battle and returns the body that reports it won. The seed comes from the server's
    // answer, and the text is kept so that the very same report can be sent twice.
    const auto fight = [&](int32_t number) {
        const Ptr<const Json> begun = Json::Parse(Ask("StartMissionBattle", number, R"({"missionType":2,"stageId":300023})"));
        return R"({"battleSeed":)" + std::to_string((*begun)["battleSeed"].Int()) + R"(,"stageRank":7,"actorIds":[")" + hero + "\"]}";
    };

    // First case: the restart falls between the start of the battle and its report.
    const std::string unheard = fight(4);
    int32_t poor = gold();
    startAgain();
    EXPECT_TRUE(Ask("EndMissionBattle", 5, unheard).starts_with('{')) << "who asks again is known";
    int32_t paid = gold();
    EXPECT_GT(paid, poor);

    // Second case: the battle is paid but the answer is lost, then the servers restart. Number 7
    // again brings the stored answer and no gold; the same body under number 8 is a new request
    // and finds no battle.
    const std::string unanswered = fight(6);
    poor = gold();
    sandbox->Spoil("EndMissionBattle", HttpFault::CloseInBody);
    EXPECT_EQ(Ask("EndMissionBattle", 7, unanswered), "lost");
    paid = gold();
    EXPECT_GT(paid, poor);
    startAgain();
    EXPECT_TRUE(Ask("EndMissionBattle", 7, unanswered).starts_with('{')) << "what the lost answer said";
    EXPECT_EQ(gold(), paid);
    EXPECT_EQ(Ask("EndMissionBattle", 8, unanswered), "Mission_NoBattle");

    // Third case: that a session was replaced must outlast a restart as well.
    const std::string older = line.path;
    Connect();
    Ask("LoginTeam", 3, Guest);
    line.path = older;
    startAgain();
    EXPECT_EQ(Ask("VerifyTeamName", 9, R"({"name":"Kai"})"), "InvalidatedSession") << "one device at a time, still";
}

TEST_F(SandboxTest, WhoeverWasSilentForLongTakesNoMemoryAndIsKnownAgain) {
    Ask("LoginTeam", 3, R"({"authType":2,"authId":"kai","authToken":"secret"})");
    const std::string kai = line.path;
    // Connecting gives the line another cipher, so to speak as the earlier session again both the
    // path and a copy of its cipher are needed.
    const std::unique_ptr<Crypto> cipher = std::make_unique<Crypto>(*line.cipher);
    const int64_t now = Now();
    // Eleven minutes later the silent session has left memory, and the count of 1 is the new
    // connection alone. It rises to 2 when the old one asks again.
    TimeUtil::SyncTick(now + 11 * 60'000);
    Connect();
    EXPECT_EQ(sandbox->Sessions(), 1u) << "who has just come";
    line.path = kai;
    *line.cipher = *cipher;
    EXPECT_EQ(Ask("ChangeTeamDesc", 4, R"({"desc":"hello"})"), "{}");
    EXPECT_EQ(sandbox->Sessions(), 2u);
    TimeUtil::SyncTick(now);
}

TEST_F(SandboxTest, WhatIsNoRecordInAListOfRecordsEndsNoServer) {
    Ask("LoginTeam", 3, R"({"authType":2,"authId":"kai","authToken":"secret"})");
    // Null, a number, a string, an empty list and a boolean stand where objects belong. The next
    // request shows that the server is still answering.
    EXPECT_EQ(Ask("SyncAdventure", 4, R"({"syncContext":{"addQuestGroups":[null,7],"addEntities":["x",[],true]}})"), "{}");
    EXPECT_EQ(Ask("VerifyTeamName", 5, R"({"name":"Kai"})"), R"({"result":"ok"})");
}

TEST_F(SandboxTest, ErrorsSayWhatWasWrongAndNoneOfThemSticks) {
    // Post sends the text as it is, without encrypting it. What can't be read doesn't use up its
    // number, so 3 is free for the next request.
    EXPECT_EQ(Post("VerifyTeamName", 3, "no cipher text")->errMsg, "InvalidBody");
    EXPECT_EQ(Ask("VerifyTeamName", 3, R"({"name":"Kai"})"), R"({"result":"ok"})") << "the same number, readable now";
    EXPECT_EQ(Ask("ChangeTeamDesc", 4, R"({"desc":"hello"})"), "NotAuthorized") << "nobody has signed in";
    EXPECT_EQ(Ask("NoSuchRequest", 5, "{}"), "StandIn_Unsupported");
    EXPECT_EQ(Ask("SetupUser", 6, "{}"), "StandIn_Unsupported") << "the entry server's business";
    line.path = "/1/000000000000000000000000";
    EXPECT_EQ(Ask("VerifyTeamName", 7, R"({"name":"Kai"})"), "InvalidatedSession");
}

}  // namespace
}  // namespace game
