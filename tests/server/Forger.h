#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "core/TimeUtil.h"
#include "tests/server/GameClientFixture.h"

namespace game {

/// Lies between the present client and its servers: notes what both say, and gives answers of its own once somebody has laid them down.
class Forger {
public:
    Forger() {
        client.createHttp = [this](const String& url, std::string body, float connect, float read,
                                   int64_t longest) -> std::shared_ptr<IGameClientHttpResult> {
            const std::string place(url.View().substr(url.View().find('/', 8) + 1)), path = place.substr(0, place.find('/'));
            sent.push_back({path, DataOf(body)});
            const auto own = answers.find(path);
            const bool isRefused = refuses && refuses(path);
            if (own == answers.end() && !isRefused) return heard[path] = usual(url, std::move(body), connect, read, longest);
            HttpResponseData envelope;
            if (isRefused) envelope.errMsg = "Shop_Changed";
            else if (!own->second.empty()) envelope.data = client.Encrypt(own->second);
            envelope.timestamp = Now();
            const auto forged = std::make_shared<ScriptedTransfer>();
            forged->body = ToJson(envelope);
            return forged;
        };
    }
    ~Forger() { client.createHttp = usual; }

    struct Request {
        std::string path, data;  // as the servers read it
    };
    /// What the client has last said there; "" when it hasn't.
    std::string Said(std::string_view path) const {
        const auto last = std::ranges::find(sent.rbegin(), sent.rend(), path, &Request::path);
        return last == sent.rend() ? "" : last->data;
    }
    /// What the servers last answered there; "" for what nobody has asked, and for refusals.
    String Heard(const std::string& path) {
        const Ptr<HttpResponseData> envelope = heard[path] ? FromJson<HttpResponseData>(heard[path]->Body()) : nullptr;
        return envelope && !envelope->data.empty() ? client.Decrypt(envelope->data) : String(Empty);
    }

    std::map<std::string, std::string> answers;   // by path
    Func<bool(const std::string& path)> refuses;  // null: nothing
    std::vector<Request> sent;                    // in the order of asking
    std::map<std::string, std::shared_ptr<IGameClientHttpResult>> heard;

private:
    std::string DataOf(const std::string& body) const {
        constexpr std::string_view Data = "\"data\":";
        const String whole = FromJson<HttpRequestBody>(body)->encodedDataSet;
        const std::string plain((whole.starts_with("{") ? whole : client.Decrypt(whole)).View());
        const size_t at = plain.find(Data) + Data.size();
        return plain.substr(at, plain.size() - at - 1);
    }

    GameClient& client = GameClient::Instance();
    const decltype(GameClient::createHttp) usual = client.createHttp;
};

}  // namespace game
