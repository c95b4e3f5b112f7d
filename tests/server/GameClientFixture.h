/*
 * Runs the one GameClient against a script instead of a network. The constructor replaces
 * createHttp, so each request is noted in sent and answered by script through a ScriptedTransfer.
 * ConnectWith plays the server's side of the key agreement and passes later requests to the test's
 * own function. Answer encrypts with the key agreed there, so it can be used only after that
 * exchange; Ask sends a sample request and reports what its callback heard.
 */
#pragma once

#include <unistd.h>

#include <filesystem>

#include "account/team/Session.h"
#include "core/AppPath.h"
#include "core/crypto/DiffieHellman.h"
#include "engine/record/RecordJson.h"
#include "server/Envelope.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "tests/ui/GameFixture.h"

namespace game {

/// What a server would have answered, in the order of asking.
struct ScriptedTransfer : IGameClientHttpResult {
    int32_t status = 200;
    String error;
    std::string body;
    mutable int frames = 0;  // until it is done
    void Dispose() override {}
    int64_t Downloaded() const override { return int64_t(body.size()); }
    int64_t DownloadLength() const override { return int64_t(body.size()); }
    // Each question counts down one: with frames at 2 it says no twice and then yes, with 0 it is
    // done at once.
    bool IsDone() const override { return frames-- <= 0; }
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
        AppPath::SetHome(home.string());
        templates.Add("_Prefab/LoginMessagePopup", Popup);
        templates.Add("_Prefab/LoginNoticePopup", Notice);
        templates.Add("scene/Camp", SceneText("NoView"));
        Open("Camp");
        client().createHttp = [this](const String& url, std::string body, float connect, float read, int64_t) {
            sent.push_back({url, FromJson<HttpRequestBody>(body), connect, read});
            const auto transfer = std::make_shared<ScriptedTransfer>();
            // The script gets the noted request and fills in the transfer before the client sees
            // it. Without a script the answer is status 200 with an empty body.
            if (script) script(sent.back(), *transfer);
            return transfer;
        };
        client().Init("entry", 1);
        client().SetGameServerHost("game", 2);
    }
    ~GameClientTest() override {
        std::error_code busy;  // settings may still be on their way to the disk
        do std::filesystem::remove_all(home, busy);
        while (busy);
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
                // The server makes a key pair of its own and joins its secret half with the
                // client's open half. The client does the same with the open half sent back below,
                // so both hold the same key.
                cipher = std::make_unique<Crypto>(SharedKeyMaker::GetSharedKey(secret, (*data)["data"]["clientPublicKey"].Text()));
                ExchangeKeyResponseData answer;
                answer.sessionSid = 7;
                answer.sessionId = "abc";
                answer.serverPublicKey = open;
                answer.timeZoneOffset = -540;
                // This answer goes out unencrypted, because the client can't have the shared key
                // before it has read serverPublicKey.
                transfer.body = Envelope(nullptr, ToJson(answer));
            } else if (request.url.find("ValidateKey") != request.url.npos && refusals > 0) {
                // Set before ConnectWith, this is the number of checks that fail first: with 2,
                // two are refused and the third is answered properly.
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
        // Shared with the callback because an answer may come after the ten frames, when this
        // function has returned and a local variable would be gone.
        const auto heard = std::make_shared<int32_t>(0);
        GameRequest::VerifyTeamName::Request({"Kai"}, [heard, handled](GameResponseType type, const auto&) {
            *heard = int32_t(type);
            return handled;
        });
        Frames(10);
        return *heard;
    }

    // The process id keeps test runs that go on at the same time out of each other's folder, which
    // the destructor removes whole.
    const std::filesystem::path home = std::filesystem::temp_directory_path() / ("lantern-client-" + std::to_string(getpid()));
    Func<void(const Sent&, ScriptedTransfer&)> script;
    std::vector<Sent> sent;
    std::unique_ptr<Crypto> cipher;
    int refusals = 0, connected = 0, failed = 0, disconnected = 0;
};

}  // namespace game
