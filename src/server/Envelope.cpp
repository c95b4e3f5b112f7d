/*
 * Lists the members of the envelope records and does the key work of a session. A private key made
 * here yields the public half that is sent, and together with the other side's public half it
 * yields the shared key from which a Crypto is built.
 */
#include "server/Envelope.h"

#include "core/crypto/Cipher.h"
#include "core/crypto/DiffieHellman.h"
#include "engine/record/Record.h"
#include "server/ServerSettings.h"

namespace game {

RECORD(GameRequestHeader, clientVer, balanceVer, channel, useBytesResponse)
RECORD(HttpRequestBody, reqId, reqTime, encodedDataSet, appInfo, sysInfo)
RECORD(HttpResponseData, errMsg, data, timestamp)
RECORD(ExchangeKeyRequestData, clientPublicKey)
RECORD(ExchangeKeyResponseData, sessionSid, sessionId, serverPublicKey, timeZoneOffset)
RECORD(ValidateKeyRequestData, code)
RECORD(ValidateKeyResponseData, )

Crypto::Crypto(std::string_view sharedKey) : key(FromBase64(sharedKey)) {
    // What GetSharedKey returns fits, since an MD5 digest has 16 bytes.
    if (key.size() != 16) throw CryptoError("a session key has 16 bytes");
}
String Crypto::AESEncrypt(std::string_view input) const { return ToBase64(EncryptAesCbc(key, key, BytesOf(input))); }
String Crypto::AESDecrypt(std::string_view input) const { return TextOf(DecryptAesCbc(key, key, FromBase64(input))); }

// Built anew for each call, so keyModulus must stay the same from the making of a private key
// until the shared key is reckoned from it.
static DiffieHellman Group() { return {7, FromBase64(ServerSettings::Instance().keyModulus)}; }

void SharedKeyMaker::GenerateClientKey(String& clientPrivateKey, String& clientPublicKey) {
    clientPrivateKey = GenerateClientPrivateKey();
    clientPublicKey = GenerateClientPublicKey(clientPrivateKey);
}
String SharedKeyMaker::GenerateClientPrivateKey() { return ToBase64(Group().GeneratePrivateKey()); }
String SharedKeyMaker::GenerateClientPublicKey(std::string_view clientPrivateKey) {
    return ToBase64(Group().GeneratePublicKey(FromBase64(clientPrivateKey)));
}
String SharedKeyMaker::GetSharedKey(std::string_view clientPrivateKey, std::string_view serverPublicKey) {
    // MD5 brings a secret of whatever length to the 16 bytes that Crypto demands.
    return ToBase64(Md5(Group().GenerateSecretKey(FromBase64(clientPrivateKey), FromBase64(serverPublicKey))));
}

}  // namespace game
