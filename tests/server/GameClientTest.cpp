#include "server/GameClient.h"

#include <filesystem>
#include <ostream>
#include <thread>

#include "core/TimeUtil.h"
#include "core/crypto/Bytes.h"
#include "core/crypto/DiffieHellman.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "server/Envelope.h"
#include "server/ServerSettings.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/TeamRequests.h"
#include "team/Session.h"
#include "tests/ui/GameFixture.h"
#include "text/Localizer.h"

namespace game {

/// What a server would have answered, in the order of asking.
struct ScriptedTransfer : IGameClientHttpResult {
    int32_t status = 200;
    String error;
    std::string body;
    bool done = true;
    void Dispose() override {}
    int64_t Downloaded() const override { return int64_t(body.size()); }
    int64_t DownloadLength() const override { return int64_t(body.size()); }
    bool IsDone() const override { return done; }
    int32_t StatusCode() const override { return status; }
    String Error() const override { return error; }
    const std::string& Body() const override { return body; }
};

/// A client whose network is a script, already past the key agreement unless a test begins before it.
class GameClientTest : public GameFixture {
protected:
    static constexpr const char* Popup = R"({"roots":[{"name":"P","components":[{"type":"UIPanel"},{"type":"UIMessagePopup"}]}]})";
    static constexpr const char* Notice = R"({"roots":[{"name":"N","components":[{"type":"UIPanel"},{"type":"UINoticePopup"}]}]})";

    GameClientTest() {
        templates.Add("_Prefab/LoginMessagePopup", Popup);
        templates.Add("_Prefab/LoginNoticePopup", Notice);
        templates.Add("scene/Camp", SceneText("NoView"));
        Open("Camp");
        client().createHttp = [this](const String& url, std::string body, float connect, float read) {
            sent.push_back({url, FromJson<HttpRequestBody>(body), connect, read});
            const auto transfer = std::make_shared<ScriptedTransfer>();
            if (script) script(sent.back(), *transfer);
            return transfer;
        };
        client().Init("entry", 1);
        client().SetGameServerHost("game", 2);
    }
    static GameClient& client() { return GameClient::Instance(); }

    struct Sent {
        String url;
        Ptr<HttpRequestBody> body;
        float connect, read;
    };

    /// Agrees on a key as a server does; the rest goes to `game`.
    void ConnectWith(Func<void(const Sent&, ScriptedTransfer&)> game) {
        script = [this, game](const Sent& request, ScriptedTransfer& transfer) {
            if (request.url.find("ExchangeKey") != request.url.npos) {
                const Ptr<const Json> data = Json::Parse(request.body->encodedDataSet);
                String secret, open;
                SharedKeyMaker::GenerateClientKey(secret, open);
                cipher = std::make_unique<Crypto>(SharedKeyMaker::GetSharedKey(secret, (*data)["data"]["clientPublicKey"].Text()));
                ExchangeKeyResponseData answer;
                answer.sessionSid = 7;
                answer.sessionId = "abc";
                answer.serverPublicKey = open;
                answer.timeZoneOffset = -540;
                transfer.body = Envelope(nullptr, ToJson(answer));
            } else if (request.url.find("ValidateKey") != request.url.npos && refusals > 0) {
                --refusals;
                transfer.body = Envelope("NotAuthorized", nullptr);
            } else if (request.url.find("ValidateKey") != request.url.npos) {
                transfer.body = Answer("{}");
            } else {
                game(request, transfer);
            }
        };
        client().SetOnConnectionSuccess([this] { ++connected; }).SetOnConnectionFail([this] { ++failed; }).SetOnDisconnected([this] {
            ++disconnected;
        });
        client().Connect();
        Frames(20);
        Session::Instance().IsOnlineMode = true;
    }
    static std::string Envelope(const String& error, const String& data) {
        HttpResponseData envelope;
        envelope.errMsg = error;
        envelope.data = data;
        envelope.timestamp = 1700000000000;
        return ToJson(envelope);
    }
    std::string Answer(const std::string& data) const { return Envelope(nullptr, cipher->AESEncrypt(data)); }

    /// Sends one request; gives what its callback heard, 0 when nothing.
    int32_t Ask(bool handled = true) {
        const auto heard = std::make_shared<int32_t>(0);
        GameRequest::VerifyTeamName::Request({"Kai"}, [heard, handled](GameResponseType type, const auto&) {
            *heard = int32_t(type);
            return handled;
        });
        Frames(10);
        return *heard;
    }

    Func<void(const Sent&, ScriptedTransfer&)> script;
    std::vector<Sent> sent;
    std::unique_ptr<Crypto> cipher;
    int refusals = 0, connected = 0, failed = 0, disconnected = 0;
};

// Worked out once by hand with another library; a server elsewhere holds the same.
TEST(EnvelopeTest, KeysAndCipherAreThoseOfTheServers) {
    const auto key = [](uint8_t last) {
        Bytes bytes(32, 0);
        bytes[0] = 0x80;
        bytes[31] = last;
        return ToBase64(bytes);
    };
    const String client = key(95), server = key(141);
    EXPECT_EQ(SharedKeyMaker::GenerateClientPublicKey(client), "NxoYGFMFxocv0ic1sMKBd6VLhoQM7Ew107KJVcVQSw==");
    const String shared = SharedKeyMaker::GetSharedKey(client, "M1yYeV/ycswp1B/mZAPjOB7JpSOvnkpGTiaTm3ZsnEk=");
    EXPECT_EQ(shared, SharedKeyMaker::GetSharedKey(server, "NxoYGFMFxocv0ic1sMKBd6VLhoQM7Ew107KJVcVQSw=="));
    const Crypto cipher(shared);
    EXPECT_EQ(cipher.AESEncrypt("{}"), "rApmUhcMes1xndF/5erQVQ==");
    EXPECT_EQ(cipher.AESDecrypt(cipher.AESEncrypt("별 ★ Kai")), "별 ★ Kai");
    EXPECT_THROW(cipher.AESDecrypt("rApmUhcMes1xndF/5erQVA=="), CryptoError);
}

TEST_F(GameClientTest, AgreesOnAKeyAndSendsInsideTheSession) {
    ConnectWith([this](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer(R"({"result":"ok"})"); });
    EXPECT_EQ(connected, 1);
    EXPECT_EQ(TimeUtil::ServerTimeZoneOffset(), 9 * 3600000);
    EXPECT_EQ(Ask(), 200);
    EXPECT_EQ(client().LastTimestamp(), 1700000000000);
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0].url, "http://entry:1/ExchangeKey");
    EXPECT_TRUE(sent[0].body->appInfo && sent[0].body->sysInfo);
    EXPECT_EQ(sent[1].url, "http://entry:1/ValidateKey/7/abc");
    EXPECT_EQ(sent[2].url, "http://game:2/VerifyTeamName/7/abc");
    EXPECT_EQ(sent[2].body->reqId, 3);
    EXPECT_EQ(cipher->AESDecrypt(sent[2].body->encodedDataSet),
              R"({"header":{"clientVer":178,"balanceVer":-1,"channel":1,"useBytesResponse":false},"data":{"name":"Kai"}})");
}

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

struct ErrorCase {
    const char* key;
    GameResponseType type;
    bool endsSession;  // when the callback leaves it to the client
    friend std::ostream& operator<<(std::ostream& out, const ErrorCase& c) { return out << c.key; }
};
class GameClientErrorTest : public GameClientTest, public testing::WithParamInterface<ErrorCase> {};

TEST_P(GameClientErrorTest, ReachesTheCallbackAsWhatItIs) {
    const ErrorCase& c = GetParam();
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Envelope(c.key, nullptr); });
    EXPECT_EQ(Ask(false), int32_t(c.type));
    EXPECT_EQ(client().LastErrMsg(), c.key);
    ASSERT_EQ(UIPopupBase::Popups().size(), c.endsSession ? 1u : 0u);
    EXPECT_TRUE(client().IsConnected()) << "until the player has read why";
    if (!c.endsSession) return;
    UIPopupBase::GetLastPopup()->Close();
    Frames(20);
    EXPECT_EQ(disconnected, 1);
    EXPECT_FALSE(client().IsConnected());
}
INSTANTIATE_TEST_SUITE_P(All, GameClientErrorTest,
                         testing::Values(ErrorCase{"Friend_AlreadyFriend", GameResponseType::SpecifiedError, false},
                                         ErrorCase{"Login_BAD_TOKEN", GameResponseType::SpecifiedError, false},  // contains "OK"
                                         ErrorCase{"NotAuthorized", GameResponseType::NotAuthorized, true},
                                         ErrorCase{"UnderMaintenance", GameResponseType::SpecifiedError, true}));

TEST_F(GameClientTest, TriesAgainByItselfThenAsksAndKeepsTheNumber) {
    const LogCapture log;
    bool works = false;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) {
        if (works) transfer.body = Answer(R"({"result":"ok"})");
        else transfer.status = 0, transfer.error = "no connection";
    });
    sent.clear();
    const auto heard = std::make_shared<int32_t>(0);
    GameRequest::VerifyTeamName::Request({"Kai"}, [heard](GameResponseType type, const auto&) {
        *heard = int32_t(type);
        return true;
    });
    Frames(500);  // 25 seconds
    ASSERT_EQ(sent.size(), 4u);
    EXPECT_EQ(sent[2].connect, 20);
    EXPECT_EQ(sent[3].connect, 30);
    ASSERT_EQ(UIPopupBase::Popups().size(), 1u);
    works = true;
    UIPopupBase::GetLastPopup()->Yes();
    Frames(20);
    EXPECT_EQ(*heard, 200);
    ASSERT_EQ(sent.size(), 5u);
    EXPECT_EQ(sent[4].body->reqId, sent[0].body->reqId) << "the server must be able to tell a repetition";
}

TEST_F(GameClientTest, AnAnswerThatCantBeReadNeverCountsAsSuccess) {
    const LogCapture log;
    ConnectWith([&](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer("{\"result\":"); });
    EXPECT_EQ(Ask(), 0);
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u);
}

}  // namespace game
