/*
 * Converts between bytes and hexadecimal text and wraps AES-CBC so that the cipher text carries
 * its vector. EncryptEx appends the vector and its length; DecryptEx reads them back from the end.
 * The text variants only add Base64 around these two.
 */
#include "core/crypto/BasicCrypto.h"

#include "core/DeviceInfo.h"
#include "core/crypto/Cipher.h"

namespace game {

Bytes BasicCrypto::HexStringToBytes(std::string_view hex) {
    // Setting bit 0x20 turns capitals into small letters, so 'F' and 'f' both give 15. The caller
    // must pass hexadecimal digits only.
    const auto digit = [](char c) { return c >= '0' && c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10; };
    Bytes bytes(hex.size() / 2);
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = uint8_t(digit(hex[2 * i]) << 4 | digit(hex[2 * i + 1]));
    return bytes;
}

String BasicCrypto::BytesToHexString(ByteView bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const uint8_t b : bytes) {
        text += "0123456789abcdef"[b >> 4];
        text += "0123456789abcdef"[b & 15];
    }
    return text;
}

// The 16 bytes of the hash become 32 digits, which EncryptEx reads back as a 128-bit key.
String BasicCrypto::GetDefaultKey() { return BytesToHexString(Md5(BytesOf(DeviceInfo::UniqueIdentifier()))); }

Bytes BasicCrypto::EncryptEx(std::string_view key, ByteView srcBytes) {
    // A fresh vector makes equal texts encrypt differently.
    const Bytes vector = RandomBytes(16);
    Bytes cipher = EncryptAesCbc(HexStringToBytes(key), vector, srcBytes);
    cipher.insert(cipher.end(), vector.begin(), vector.end());
    cipher.push_back(uint8_t(vector.size()));
    return cipher;
}

Bytes BasicCrypto::DecryptEx(std::string_view key, ByteView encBytes) {
    const size_t vectorSize = encBytes.empty() ? 0 : encBytes.back();
    // Checked before the subtraction, which would wrap round below zero. Empty input fails here
    // too.
    if (encBytes.size() < 1 + vectorSize) throw CryptoError("the cipher text is shorter than its vector");
    const size_t size = encBytes.size() - 1 - vectorSize;
    return DecryptAesCbc(HexStringToBytes(key), encBytes.subspan(size, vectorSize), encBytes.first(size));
}

String BasicCrypto::Encrypt(std::string_view key, std::string_view src) { return ToBase64(EncryptEx(key, BytesOf(src))); }
String BasicCrypto::Decrypt(std::string_view key, std::string_view enc) { return TextOf(DecryptEx(key, FromBase64(enc))); }

}  // namespace game
