/*
 * Packs data as header, digest and cipher text in one block, and unpacks it again. Both directions
 * rely on the same fixed sizes, so a change to the layout has to be made in both.
 */
#include "content/CdnDecryptor.h"

#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"

namespace game {
namespace {

constexpr std::string_view Header = "#xcrypt:";
// MD5 has 16 bytes, written as two hexadecimal digits each.
constexpr size_t DigestSize = 32;
constexpr std::string_view Key = "zephyrlatticezephyrlatticezephyr";

}  // namespace

Bytes CdnDecryptor::Decrypt(ByteView bytes) {
    // Header and digest take 8 + 32 = 40 bytes; without this check the slices below would reach
    // past the end.
    if (bytes.size() < Header.size() + DigestSize) throw CryptoError("an encrypted file is too short");
    const String digest = TextOf(bytes.subspan(Header.size(), DigestSize));
    Bytes plain = BasicCrypto::DecryptEx(Key, bytes.subspan(Header.size() + DigestSize));
    if (BasicCrypto::BytesToHexString(Md5(plain)) != digest) return {};
    return plain;
}

Bytes CdnDecryptor::Encrypt(ByteView plain) {
    const std::string head = std::string(Header) + BasicCrypto::BytesToHexString(Md5(plain));
    const Bytes cipher = BasicCrypto::EncryptEx(Key, plain);
    Bytes bytes(head.begin(), head.end());
    bytes.insert(bytes.end(), cipher.begin(), cipher.end());
    return bytes;
}

}  // namespace game
