#pragma once

#include "core/Game.h"
#include "core/crypto/Bytes.h"
#include "engine/base/Ptr.h"
#include "server/ClientInfo.h"

namespace game {

// The records around every request and every answer, and the cipher between. The client and the sandbox share them.

struct GameRequestHeader {
    int32_t clientVer = 0;
    int32_t balanceVer = 0;
    int32_t channel = 0;
    bool useBytesResponse = false;
    static const RecordType Type;
};

struct HttpRequestBody {
    int32_t reqId = 0;
    int64_t reqTime = 0;
    String encodedDataSet;  // {"header": GameRequestHeader, "data": the request's record}, enciphered unless it has NoSecurity
    Ptr<GameRequestAppInfo> appInfo;
    Ptr<GameRequestSysInfo> sysInfo;
    static const RecordType Type;
};

struct HttpResponseData {
    String errMsg;
    String data;
    int64_t timestamp = 0;
    static const RecordType Type;
};

struct ExchangeKeyRequestData {
    String clientPublicKey;
    static const RecordType Type;
};
struct ExchangeKeyResponseData {
    int32_t sessionSid = 0;
    String sessionId;
    String serverPublicKey;
    int64_t timeZoneOffset = 0;  // minutes, positive west of UTC
    static const RecordType Type;
};
struct ValidateKeyRequestData {
    String code;
    static const RecordType Type;
};
struct ValidateKeyResponseData {
    static const RecordType Type;
};

/// The cipher of one session: AES-128 whose key is also its vector, as the servers speak it. It hides, and proves nothing; what must
/// be safe from others on the way needs https below it.
class Crypto {
public:
    /// Base64 of 16 bytes.
    explicit Crypto(std::string_view sharedKey);
    String AESEncrypt(std::string_view input) const;
    /// Throws CryptoError.
    String AESDecrypt(std::string_view input) const;

private:
    Bytes key;
};

/// Both sides make a key pair, tell each other the public half, and hold the same secret. All keys are Base64 texts.
class SharedKeyMaker {
public:
    static void GenerateClientKey(String& clientPrivateKey, String& clientPublicKey);
    static String GenerateClientPrivateKey();
    static String GenerateClientPublicKey(std::string_view clientPrivateKey);
    static String GetSharedKey(std::string_view clientPrivateKey, std::string_view serverPublicKey);
};

}  // namespace game
