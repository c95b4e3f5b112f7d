/*
 * Drives the game client frame by frame with scripted transfers in place of a network. What the
 * client sends is recorded in sent, and a script sets the body, status, error or delay of each
 * answer. ConnectWith goes through the key exchange with such a script, after which the tests push
 * requests, run Frames and look at callbacks, popups and the screen blocker. Tests that count
 * requests clear sent after connecting, because the exchange is recorded there too.
 */
#include <ostream>
#include <thread>

#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "core/crypto/Bytes.h"
#include "data/TeamRecords.h"
#include "server/AskServer.h"
#include "server/PlayerVoice.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ArenaRequests.h"
#include "tests/server/GameClientFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {

// Worked out once by hand with another library; a server elsewhere holds the same.
TEST(EnvelopeTest, KeysAndCipherAreThoseOfTheServers) {
    // Private keys are 32 bytes with a fixed first byte, zeros between and a last byte that tells
    // the two sides apart.
    const auto key = [](uint8_t last) {
        Bytes bytes(32, 0);
        bytes[0] = 0x80;
        bytes[31] = last;
        return ToBase64(bytes);
    };
    const String client = key(95), server = key(141);
    EXPECT_EQ(SharedKeyMaker::GenerateClientPublicKey(client), "NxoYGFMFxocv0ic1sMKBd6VLhoQM7Ew107KJVcVQSw==");
    const String shared = SharedKeyMaker::GetSharedKey(client, "M1yYeV/ycswp1B/mZAPjOB7JpSOvnkpGTiaTm3ZsnEk=");
    // Each side combines its own private key with the other's public one and must reach the same
    // secret.
    EXPECT_EQ(shared, SharedKeyMaker::GetSharedKey(server, "NxoYGFMFxocv0ic1sMKBd6VLhoQM7Ew107KJVcVQSw=="));
    const Crypto cipher(shared);
    // An exact result can be expected because the same key and text give the same cipher text each
    // time.
    EXPECT_EQ(cipher.AESEncrypt("{}"), "rApmUhcMes1xndF/5erQVQ==");
    EXPECT_EQ(cipher.AESDecrypt(cipher.AESEncrypt("별 ★ Kai")), "별 ★ Kai");
    // Differs from the cipher text above in one character near its end; damaged input has to throw
    // and not come back as garbage.
    EXPECT_THROW(cipher.AESDecrypt("rApmUhcMes1xndF/5erQVA=="), CryptoError);
}

TEST_F(GameClientTest, AgreesOnAKeyAndSendsInsideTheSession) {
    ConnectWith([this](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer(R"({"result":"ok"})"); });
    EXPECT_EQ(connected, 1);
    EXPECT_EQ(TimeUtil::ServerTimeZoneOffset(), 9 * 3600000);
    EXPECT_EQ(Ask(), 200);
    EXPECT_EQ(client().LastTimestamp(), 1700000000000);
    // Two requests for the exchange and one from Ask. The session part "/7/abc" is missing from
    // the first address, as there is no session before the keys are exchanged.
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0].url, "http://entry:1/ExchangeKey");
    EXPECT_TRUE(sent[0].body->appInfo && sent[0].body->sysInfo);
    EXPECT_EQ(sent[1].url, "http://entry:1/ValidateKey/7/abc");
    EXPECT_EQ(sent[2].url, "http://game:2/VerifyTeamName/7/abc");
    // The numbering runs on from the exchange, so the first request of the game is already the
    // third.
    EXPECT_EQ(sent[2].body->reqId, 3);
    // The whole text is compared, so a change in the order of members or in the header fails here
    // as well.
    EXPECT_EQ(cipher->AESDecrypt(sent[2].body->encodedDataSet),
              R"({"header":{"clientVer":178,"balanceVer":-1,"channel":1,"useBytesResponse":false},"data":{"name":"Kai"}})");
}

// With 3 refusals the fourth attempt gets through and no failure is reported; with 4 all attempts
// are used up and the fail callback runs once.
TEST_F(GameClientTest, AnExchangeThatIsRefusedIsTriedFourTimesInAll) {
    refusals = 3;
    ConnectWith(nullptr);
    EXPECT_EQ(connected, 1);
    EXPECT_EQ(failed, 0);
    client().Init("entry", 1);
    refusals = 4;
    ConnectWith(nullptr);
    EXPECT_EQ(failed, 1);
    EXPECT_FALSE(client().IsConnected());
}

// The envelope can be read and just the key inside it is of no use, so the failure comes up after
// the answer has been accepted. It must leave nothing behind that keeps the next Connect from
// starting.
TEST_F(GameClientTest, AnUnreadableKeyFailsTheConnectionInPlaceOfHangingIt) {
    const LogCapture log;
    script = [](const Sent&, ScriptedTransfer& transfer) {
        transfer.body = Envelope(nullptr, R"({"serverPublicKey":"?","sessionSid":1})");
    };
    client().SetOnConnectionFail([this] { ++failed; }).Connect();
    Frames(5);
    EXPECT_EQ(failed, 1);
    client().Connect();
    Frames(5);
    EXPECT_EQ(failed, 2) << "the next attempt is a whole one";
}

// One error key from the server, the type the callback should get for it, and whether the session
// ends. Keys without a type of their own share SpecifiedError and are told apart by LastErrMsg.
struct ErrorCase {
    const char* key;
    GameResponseType type;
    bool endsSession;  // when the callback leaves it to the client
    friend std::ostream& operator<<(std::ostream& out, const ErrorCase& c) { return out << c.key; }
};
// Takes the parameter from WithParamInterface, because GameClientTest already brings testing::Test
// and TestWithParam would add a second one.
class GameClientErrorTest : public GameClientTest, public testing::WithParamInterface<ErrorCase> {};

TEST_P(GameClientErrorTest, ReachesTheCallbackAsWhatItIs) {
    const ErrorCase& c = GetParam();
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Envelope(c.key, nullptr); });
    EXPECT_EQ(Ask(false), int32_t(c.type));
    EXPECT_EQ(client().LastErrMsg(), c.key);
    ASSERT_EQ(UIPopupBase::Popups().size(), c.endsSession ? 1u : 0u);
    // Connection and popup exist side by side for a while: the client disconnects some frames
    // after the popup is closed, not when the error arrives.
    EXPECT_TRUE(client().IsConnected()) << "until the player has read why";
    if (!c.endsSession) return;
    UIPopupBase::GetLastPopup()->Close();
    Frames(20);
    EXPECT_EQ(disconnected, 1);
    EXPECT_FALSE(client().IsConnected());
}
// UnderMaintenance ends the session although its type is the general one, so the type alone
// doesn't decide.
INSTANTIATE_TEST_SUITE_P(All, GameClientErrorTest,
                         testing::Values(ErrorCase{"Friend_AlreadyFriend", GameResponseType::SpecifiedError, false},
                                         ErrorCase{"Login_BAD_TOKEN", GameResponseType::SpecifiedError, false},  // contains "OK"
                                         ErrorCase{"NotAuthorized", GameResponseType::NotAuthorized, true},
                                         ErrorCase{"UnderMaintenance", GameResponseType::SpecifiedError, true}));

// Goes through the forms of AskServer twice, first with good answers and then with an error. An
// owner that is destroyed before its answer arrives must silence its callbacks, whichever of the
// two would have run.
TEST_F(GameClientTest, WhoAsksHearsAsMuchAsHeWantsAndAScreenThatHasGoneNothing) {
    using Verify = GameRequest::VerifyTeamName;
    // Null makes the script answer well; any other value is sent back as the error key.
    String error = nullptr;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) {
        transfer.body = error.IsNull() ? Answer(R"({"result":"ok"})") : Envelope(error, nullptr);
        // The delay leaves time for gone to be destroyed while its request is under way.
        transfer.frames = 1;
    });
    std::string heard;
    int32_t told = 0;  // by the client
    [[maybe_unused]] const Subscription counts = PlayerVoice::Refused.Add([&](const String&) { ++told; });
    GameObject& here = app.GetWorld().Create("here");
    const auto ask = [&] {
        GameObject& gone = app.GetWorld().Create("gone");
        heard.clear();
        AskServer<Verify>({"Kai"}, [&](const auto& answer) { heard += std::string(answer.result) + " "; });
        AskServer<Verify>({"Kai"}, [&](const Ptr<Verify::ResponseData>& kept) { heard += kept ? "kept " : "lost "; }, Silently());
        AskServer<Verify>(&here, {"Kai"}, [&] { heard += "here "; }, [&] { heard += "refused "; });
        // The comma makes the handler return true after noting that it was called, which must not
        // happen.
        AskServer<Verify>(&gone, {"Kai"}, [&] { heard += "gone "; }, [&](GameResponseType) { return heard += "gone ", true; });
        gone.Destroy();
        Frames(30);
    };
    ask();
    EXPECT_EQ(heard, "ok kept here ");
    error = "Friend_AlreadyFriend";
    ask();
    // Neither of the first two has a handler for refusals, and the second isn't called with a null
    // answer either, or "lost " would be here.
    EXPECT_EQ(heard, "refused ");
    // The request whose owner has gone counts too: its own handlers are silenced, the client's
    // notice is not.
    EXPECT_EQ(told, 3) << "all but the one that wants it silent";
}

// Follows one request through its automatic repetitions, the question to the player and the late
// success, with the server's clock moved on in between.
TEST_F(GameClientTest, TriesAgainByItselfThenAsksAndKeepsTheNumber) {
    const LogCapture log;
    bool works = false;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) {
        if (works) transfer.body = Answer(R"({"result":"ok"})");
        else transfer.status = 0, transfer.error = "no connection";
    });
    sent.clear();
    // Done is the timestamp the scripted servers put into their answers, as LastTimestamp shows in
    // the first test.
    constexpr int64_t Done = 1700000000000, Minute = 60'000;  // the servers did it when they were first asked
    // An ASSERT below can leave this function while the request still waits; shared values stay
    // valid for a callback that runs after that.
    const auto heard = std::make_shared<int32_t>(0);
    const auto heardAt = std::make_shared<int64_t>(0);
    GameRequest::VerifyTeamName::Request({"Kai"}, [heard, heardAt](GameResponseType type, const auto&) {
        *heard = int32_t(type);
        *heardAt = Now();
        return true;
    });
    Frames(500);  // 25 seconds
    // The first attempt and three repetitions, after which the client stops and asks.
    ASSERT_EQ(sent.size(), 4u);
    EXPECT_EQ(sent[2].connect, 20);
    EXPECT_EQ(sent[3].connect, 30);
    ASSERT_EQ(UIPopupBase::Popups().size(), 1u);
    // Takes the popup away without a Yes or No, so the client has to put the question again.
    UIPopupBase::ForceDestroyAllPopup();
    Frames(3);
    ASSERT_EQ(UIPopupBase::Popups().size(), 1u) << "another screen has closed the question, which is no answer";
    works = true;
    // The clock moves on by ten minutes before the repetition succeeds, so the time of the answer
    // and the present differ clearly.
    TimeUtil::SyncTick(Done + 10 * Minute);
    UIPopupBase::GetLastPopup()->Yes();
    Frames(20);
    EXPECT_EQ(*heard, 200);
    // Inside the callback Now() goes by the answer's timestamp, less than 60,000 ms after Done.
    // Back outside it is at least 600,000 ms after Done.
    EXPECT_LT(*heardAt, Done + Minute) << "it counts from when it was done";
    EXPECT_GE(Now(), Done + 10 * Minute) << "and nobody's clock goes back";
    ASSERT_EQ(sent.size(), 5u);
    EXPECT_EQ(sent[4].body->reqId, sent[0].body->reqId) << "the server must be able to tell a repetition";
}

TEST_F(GameClientTest, APageThatLooksByItselfLeavesTheScreenToThePlayer) {
    ConnectWith([this](const Sent&, ScriptedTransfer& transfer) {
        transfer.body = Answer("{}");
        transfer.frames = 3;
    });
    const auto ask = [] { GameRequest::VerifyTeamName::Request({"Kai"}, [](GameResponseType, const auto&) { return true; }); };
    {
        // Its scope covers just the first request, so the second one is an ordinary one that
        // blocks the screen.
        const GameClient::Glance glance;
        ask();
    }
    // Answers take three frames, so after one the first request is still under way and the second
    // has to block in spite of it.
    Frames(1);
    EXPECT_TRUE(client().HasAnyRequest());
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    ask();
    EXPECT_TRUE(UIBlockerManager::IsBlocked()) << "what he does himself comes behind it";
    Frames(20);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
}

TEST_F(GameClientTest, ACallbackMayEndOrRestartTheConnectionThatCalledIt) {
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) {
        transfer.body = Answer("{}");
        transfer.frames = 2;
    });
    // Restarting comes first, because after Disconnect there would be no connection for another
    // round.
    for (const bool restart : {true, false}) {
        sent.clear();
        int later = 0;
        GameRequest::VerifyTeamName::Request({"Kai"}, [&](GameResponseType, const auto&) {
            if (restart) client().Connect();
            else client().Disconnect();
            return true;
        });
        GameRequest::VerifyTeamName::Request({"Mira"}, [&](GameResponseType, const auto&) { return ++later; });
        Frames(20);
        // Restarted, what has queued goes on, each request once and in its order.
        std::vector<std::string> paths;
        for (const Sent& request : sent) paths.emplace_back(request.url.View().substr(request.url.View().find('/', 7)));
        // The request already queued goes out before the new exchange. After Disconnect it is
        // neither sent nor answered.
        EXPECT_EQ(paths, restart ? std::vector<std::string>(
                                       {"/VerifyTeamName/7/abc", "/VerifyTeamName/7/abc", "/ExchangeKey", "/ValidateKey/7/abc"})
                                 : std::vector<std::string>({"/VerifyTeamName/7/abc"}));
        EXPECT_EQ(later, restart ? 1 : 0);
        EXPECT_EQ(client().IsConnected(), restart);
        EXPECT_FALSE(UIBlockerManager::IsBlocked());
    }
    // One from ConnectWith and one from the restart; the single disconnect belongs to the second
    // round.
    EXPECT_EQ(connected, 2);
    EXPECT_EQ(disconnected, 1);
}

TEST_F(GameClientTest, WhatAServerRefusesGoesOutAgainFirstAndNothingHearsOfSkippableOnes) {
    const LogCapture log;
    // Hides the fixture's member of that name, which refuses key exchanges; this one counts
    // refused requests after connecting.
    int refusals = 4;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) {
        if (refusals-- > 0) transfer.status = 503, transfer.error = "busy";
        else transfer.body = Answer("{}");
    });
    sent.clear();
    std::string heard;
    const auto ask = [&](const char* name) {
        GameRequest::VerifyTeamName::Request({name}, [&heard, name](GameResponseType, const auto&) {
            heard += name;
            return true;
        });
    };
    ask("Kai");
    ask("Mira");
    Frames(500);
    ASSERT_EQ(UIPopupBase::Popups().size(), 1u);
    // All four belong to "Kai": "Mira" waits behind it and isn't tried while the first is
    // unanswered.
    EXPECT_EQ(sent.size(), 4u);
    UIPopupBase::GetLastPopup()->Yes();
    Frames(20);
    EXPECT_EQ(heard, "KaiMira");
    // The fifth request is "Kai" again under its old number, ahead of "Mira".
    EXPECT_EQ(sent[4].body->reqId, sent[3].body->reqId);

    refusals = 1;
    sent.clear();
    // Would wipe heard if it were called. The request is refused once, dropped without a
    // repetition or a popup, and "Ash" goes out next.
    GameRequest::SetUserProgress::Request({3}, [&](GameResponseType, const auto&) { return heard.clear(), false; });
    ask("Ash");
    Frames(5);
    EXPECT_EQ(sent.size(), 2u);
    EXPECT_EQ(heard, "KaiMiraAsh");
    EXPECT_TRUE(UIPopupBase::Popups().empty());
}

TEST_F(GameClientTest, ThePlayerReturnsToTheLobbyOfLastTime) {
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer("{}"); });
    const auto team = std::make_shared<TeamSchema>();
    team->_id = "65920080000000000000000A";
    Session::Instance().Init(team);
    Session::Instance().IsOnlineMode = true;
    Session::Instance().TeamSaveData()->SetLastLobbyServerName("Willow");
    GameRequest::GetLobbyServerInfo::Request({});
    Frames(1);
    // The request was given no name, so the client has to fill in the one saved for the team.
    EXPECT_NE(cipher->AESDecrypt(sent.back().body->encodedDataSet).View().find(R"("serverName":"Willow")"), std::string::npos);
    // The session is shared by the whole process, so a team left in it would be found by later
    // tests.
    Session::End();
}

// The text is long enough for its parsing to move to another thread, while the callback must still
// run on the thread that runs the frames.
TEST_F(GameClientTest, LongAnswersAreReadElsewhereAndHeardHere) {
    ConnectWith(
        [&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer(R"({"result":")" + std::string(100000, 'x') + "\"}"); });
    std::thread::id readOn, heardOn;
    const auto request = GameRequestMaker::Make<GameRequest::VerifyTeamName::ResponseData>(
        "VerifyTeamName", GameRequest::VerifyTeamName::RequestData{"Kai"}, GameRequestOption::NoOption, [&](auto type, const auto& answer) {
        EXPECT_EQ(type, GameResponseType::OK);
        EXPECT_EQ(answer->result.size(), 100000u);
        heardOn = std::this_thread::get_id();
        return true;
    });
    // The capture copies the old parser before the assignment replaces it, so the new one can note
    // its thread and then call the old.
    request->parser = [&, parse = request->parser](std::string_view json) {
        readOn = std::this_thread::get_id();
        return parse(json);
    };
    client().PushRequest(request);
    // Another thread needs real time and not just frames, hence the sleep; the bound turns an
    // answer that never comes into a failure. A default id means that nothing has been heard yet.
    for (int i = 0; i < 5000 && heardOn == std::thread::id(); ++i) {
        Frames(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(heardOn, std::this_thread::get_id());
    EXPECT_NE(readOn, heardOn);
}

TEST_F(GameClientTest, AnAnswerThatCantBeReadNeverCountsAsSuccess) {
    const LogCapture log;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer("{\"result\":"); });
    // The envelope is in order and the JSON inside it breaks off, so the transfer's own 200 must
    // not reach the caller.
    EXPECT_EQ(Ask(), 0);
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u);
}

}  // namespace game
