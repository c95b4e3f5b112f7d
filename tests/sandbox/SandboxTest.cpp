#include "sandbox/Sandbox.h"

#include "engine/net/Http.h"
#include "engine/record/RecordJson.h"
#include "server/Envelope.h"
#include "tests/sandbox/SandboxFixture.h"

namespace game {
namespace {

/// Speaks to the servers as they are spoken to, one message at a time.
class SandboxTest : public SandboxFixture {
protected:
    SandboxTest() {
        Start();
        Connect();
    }
    void Connect() {
        session.clear();
        String secret;
        ExchangeKeyRequestData own;
        SharedKeyMaker::GenerateClientKey(secret, own.clientPublicKey);
        const auto agreed = FromJson<ExchangeKeyResponseData>(Post("ExchangeKey", 1, DataSet(ToJson(own)))->data);
        cipher = std::make_unique<Crypto>(SharedKeyMaker::GetSharedKey(secret, agreed->serverPublicKey));
        session = "/" + std::to_string(agreed->sessionSid) + "/" + std::string(agreed->sessionId.View());
        EXPECT_EQ(Ask("ValidateKey", 2, R"({"code":")" + std::string(ServerSettings::Instance().validationCode.View()) + "\"}"), "{}");
    }

    static std::string DataSet(const std::string& data) { return R"({"header":{},"data":)" + data + "}"; }
    /// Null when no whole answer came.
    Ptr<HttpResponseData> Post(const std::string& path, int32_t number, const String& dataSet) const {
        const ServerSettings& servers = ServerSettings::Instance();
        const bool entry = path == "ExchangeKey" || path == "ValidateKey";
        HttpRequestBody body;
        body.reqId = number;
        body.encodedDataSet = dataSet;
        HttpRequest request;
        request.method = HttpRequest::Method::Post;
        request.url = "http://127.0.0.1:" + std::to_string(entry ? servers.entryPort : servers.gamePort) + "/" + path + session;
        request.body = ToJson(body);
        const std::shared_ptr<HttpTransfer> transfer = SendHttp(std::move(request));
        while (!transfer->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return transfer->Failure() == HttpFailure::None ? FromJson<HttpResponseData>(transfer->Body()) : nullptr;
    }
    /// The answer's data, or the key of its error; "lost" without an answer.
    std::string Ask(const std::string& path, int32_t number, const std::string& data) const {
        const Ptr<HttpResponseData> answer = Post(path, number, cipher->AESEncrypt(DataSet(data)));
        if (!answer) return "lost";
        return std::string((answer->errMsg.empty() ? cipher->AESDecrypt(answer->data) : answer->errMsg).View());
    }

    std::unique_ptr<Crypto> cipher;
    std::string session;
};

TEST_F(SandboxTest, ARepeatedRequestGetsItsFirstAnswerAndHappensOnce) {
    const std::string guest = R"({"authType":2,"authId":"kai","authToken":"secret"})";
    sandbox->Spoil("LoginTeam", HttpFault::CloseInBody);
    EXPECT_EQ(Ask("LoginTeam", 3, guest), "lost");
    const std::string first = Ask("LoginTeam", 3, guest);
    EXPECT_TRUE(first.starts_with(R"({"isCreated":true,)")) << "what the lost answer said: " << first.substr(0, 100);
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 1);
    EXPECT_TRUE(Ask("LoginTeam", 4, guest).starts_with(R"({"isCreated":false,)")) << "another number is another request";
    EXPECT_EQ(sandbox->TimesExecuted("LoginTeam"), 2);
    EXPECT_EQ(Ask("LoginTeam", 3, guest), "BadRequest") << "and an older one comes too late";

    const std::string older = session;
    Connect();
    EXPECT_TRUE(Ask("LoginTeam", 3, guest).starts_with(R"({"isCreated":false,)"));
    session = older;
    EXPECT_EQ(Ask("LoginTeam", 5, guest), "InvalidatedSession") << "one device at a time";
}

TEST_F(SandboxTest, ABattleThatIsWonWhileTheServersStartAgainIsPaidOnce) {
    constexpr const char* Guest = R"({"authType":2,"authId":"kai","authToken":"secret"})";
    const auto startAgain = [this] {
        sandbox = nullptr;
        Start();
    };
    const auto gold = [&] { return sandbox->GetAccounts().Load(sandbox->GetAccounts().TeamOf(2, "kai"))->team->gold; };
    const std::string hero(Json::Parse(Ask("LoginTeam", 3, Guest))->operator[]("actors")[0]["_id"].Text());
    const auto fight = [&](int32_t number) {
        const Ptr<const Json> begun = Json::Parse(Ask("StartMissionBattle", number, R"({"missionType":2,"stageId":300023})"));
        return R"({"battleSeed":)" + std::to_string((*begun)["battleSeed"].Int()) + R"(,"stageRank":7,"actorIds":[")" + hero + "\"]}";
    };

    const std::string unheard = fight(4);
    int32_t poor = gold();
    startAgain();
    EXPECT_TRUE(Ask("EndMissionBattle", 5, unheard).starts_with('{')) << "who asks again is known";
    int32_t paid = gold();
    EXPECT_GT(paid, poor);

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

    const std::string older = session;
    Connect();
    Ask("LoginTeam", 3, Guest);
    session = older;
    startAgain();
    EXPECT_EQ(Ask("VerifyTeamName", 9, R"({"name":"Kai"})"), "InvalidatedSession") << "one device at a time, still";
}

TEST_F(SandboxTest, WhatIsNoRecordInAListOfRecordsEndsNoServer) {
    Ask("LoginTeam", 3, R"({"authType":2,"authId":"kai","authToken":"secret"})");
    EXPECT_EQ(Ask("SyncAdventure", 4, R"({"syncContext":{"addQuestGroups":[null,7],"addEntities":["x",[],true]}})"), "{}");
    EXPECT_EQ(Ask("VerifyTeamName", 5, R"({"name":"Kai"})"), R"({"result":"ok"})");
}

TEST_F(SandboxTest, ErrorsSayWhatWasWrongAndNoneOfThemSticks) {
    EXPECT_EQ(Post("VerifyTeamName", 3, "no cipher text")->errMsg, "InvalidBody");
    EXPECT_EQ(Ask("VerifyTeamName", 3, R"({"name":"Kai"})"), R"({"result":"ok"})") << "the same number, readable now";
    EXPECT_EQ(Ask("ChangeTeamDesc", 4, R"({"desc":"hello"})"), "NotAuthorized") << "nobody has signed in";
    EXPECT_EQ(Ask("NoSuchRequest", 5, "{}"), "StandIn_Unsupported");
    EXPECT_EQ(Ask("SetupUser", 6, "{}"), "StandIn_Unsupported") << "the entry server's business";
    session = "/1/000000000000000000000000";
    EXPECT_EQ(Ask("VerifyTeamName", 7, R"({"name":"Kai"})"), "InvalidatedSession");
}

}  // namespace
}  // namespace game
