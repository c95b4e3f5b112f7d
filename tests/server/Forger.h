#pragma once

#include <map>

#include "core/TimeUtil.h"
#include "tests/server/GameClientFixture.h"

namespace game {

/// Lies between the present client and its servers: notes what they answer, and gives answers of its own once somebody has laid them down.
class Forger {
public:
    Forger() {
        client.createHttp = [this, usual = client.createHttp](const String& url, std::string body, float connect, float read,
                                                              int64_t longest) -> std::shared_ptr<IGameClientHttpResult> {
            const std::string place(url.View().substr(url.View().find('/', 8) + 1)), path = place.substr(0, place.find('/'));
            const auto own = answers.find(path);
            if (own == answers.end()) return heard[path] = usual(url, std::move(body), connect, read, longest);
            HttpResponseData envelope;
            if (!own->second.empty()) envelope.data = client.Encrypt(own->second);
            envelope.timestamp = Now();
            const auto forged = std::make_shared<ScriptedTransfer>();
            forged->body = ToJson(envelope);
            return forged;
        };
    }
    /// What the servers last answered there; "" for what nobody has asked, and for refusals.
    String Heard(const std::string& path) {
        const Ptr<HttpResponseData> envelope = heard[path] ? FromJson<HttpResponseData>(heard[path]->Body()) : nullptr;
        return envelope && !envelope->data.empty() ? client.Decrypt(envelope->data) : String(Empty);
    }

    std::map<std::string, std::string> answers;  // by path
    std::map<std::string, std::shared_ptr<IGameClientHttpResult>> heard;

private:
    GameClient& client = GameClient::Instance();
};

}  // namespace game
