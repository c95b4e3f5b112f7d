#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "engine/net/Http.h"
#include "engine/record/RecordJson.h"
#include "server/Envelope.h"
#include "server/ServerSettings.h"

namespace game {

/// Speaks to the servers as they are spoken to, one message at a time.
class PlainSession {
public:
    /// False when they don't agree on a key.
    bool Connect() {
        path.clear();
        String secret;
        ExchangeKeyRequestData own;
        SharedKeyMaker::GenerateClientKey(secret, own.clientPublicKey);
        const Ptr<HttpResponseData> answer = Post("ExchangeKey", 1, DataSet(ToJson(own)));
        const auto agreed = answer ? FromJson<ExchangeKeyResponseData>(answer->data) : nullptr;
        if (!agreed) return false;
        cipher = std::make_unique<Crypto>(SharedKeyMaker::GetSharedKey(secret, agreed->serverPublicKey));
        path = "/" + std::to_string(agreed->sessionSid) + "/" + std::string(agreed->sessionId.View());
        return Ask("ValidateKey", 2, R"({"code":")" + std::string(ServerSettings::Instance().validationCode.View()) + "\"}") == "{}";
    }

    static std::string DataSet(const std::string& data) { return R"({"header":{},"data":)" + data + "}"; }
    /// Null when no whole answer came.
    Ptr<HttpResponseData> Post(const std::string& request, int32_t number, const String& dataSet) const {
        HttpRequestBody body;
        body.reqId = number;
        body.encodedDataSet = dataSet;
        HttpRequest sent;
        sent.method = HttpRequest::Method::Post;
        const ServerSettings& servers = ServerSettings::Instance();
        const bool toEntry = request == "ExchangeKey" || request == "ValidateKey";
        sent.url = "http://127.0.0.1:" + std::to_string(toEntry ? servers.entryPort : servers.gamePort) + "/" + request + path;
        sent.body = ToJson(body);
        sent.maxLength = 0;
        const std::shared_ptr<HttpTransfer> transfer = SendHttp(std::move(sent));
        while (!transfer->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return transfer->Failure() == HttpFailure::None ? FromJson<HttpResponseData>(transfer->Body()) : nullptr;
    }
    /// The answer's data, or the key of its error; "lost" without an answer.
    std::string Ask(const std::string& request, int32_t number, const std::string& data) const {
        const Ptr<HttpResponseData> answer = Post(request, number, cipher->AESEncrypt(DataSet(data)));
        if (!answer) return "lost";
        return std::string((answer->errMsg.empty() ? cipher->AESDecrypt(answer->data) : answer->errMsg).View());
    }

    std::unique_ptr<Crypto> cipher;
    std::string path;  // by which the servers know it
};

}  // namespace game
