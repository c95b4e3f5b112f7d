/*
 * Tests the encodings, ciphers and key agreement against fixed results, and by undoing what was
 * done. Published vectors cover the digests and AES, while the agreement is traced with two fixed
 * private keys from public keys through the shared secret and its MD5 to an encrypted message.
 * Input that is malformed, altered or out of range must end in CryptoError.
 */
#include <gtest/gtest.h>

#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "core/crypto/DiffieHellman.h"

using namespace game;

namespace {

const char* const modulus = "bR4OdEy41UJx6WXrYMdr7F+nWx4ZBBbPDk5P55JlOOK=";  // its spare bits are set

String Hex(ByteView bytes) { return BasicCrypto::BytesToHexString(bytes); }
Bytes FromHex(const char* text) { return BasicCrypto::HexStringToBytes(text); }

/// 2^255 + low, as private keys.
Bytes PrivateKey(uint8_t low) {
    // The bytes are big-endian: 0x80 in front is bit 255, and the last byte adds low, so 95 gives
    // 2^255 + 95.
    Bytes bytes(32);
    bytes.front() = 0x80;
    bytes.back() = low;
    return bytes;
}

}  // namespace

TEST(Base64, IgnoresSpareBitsAndRefusesAnythingForeign) {
    // In "AB==" the B is 1, whose only set bit lies among the four that one byte leaves over, so
    // the result is still 00. "//9=" differs from "//8=" in the same way.
    const struct {
        const char *text, *hex;
    } cases[] = {{"", ""},         {"AA==", "00"},     {"AB==", "00"},          {"//8=", "ffff"},
                 {"//9=", "ffff"}, {"+/8A", "fbff00"}, {"TWFuTQ==", "4d616e4d"}};
    for (const auto& c : cases) EXPECT_EQ(Hex(FromBase64(c.text)), c.hex) << c.text;
    EXPECT_EQ(FromBase64(modulus).size(), 32u);
    // Encoding again clears the two spare bits: the final K, 10 or 001010, turns into I, 8 or
    // 001000.
    EXPECT_TRUE(ToBase64(FromBase64(modulus)).ends_with("OOI="));
    // Covers wrong lengths, padding in the wrong place or too long, white space, and the URL
    // alphabet's "-" and "_".
    for (const char* bad : {"A", "AAA", "AA=A", "====", "AA A", "AA\n=", "AA-_", "A==="}) EXPECT_THROW(FromBase64(bad), CryptoError) << bad;
    for (size_t size = 0; size < 50; ++size) {
        const Bytes bytes = RandomBytes(size);
        EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
    }
}

TEST(Ciphers, GiveTheirStandardsResults) {
    EXPECT_EQ(Hex(Md5(BytesOf("abc"))), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Hex(Sha256(BytesOf("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    const Bytes aes = EncryptAesCbc(FromHex("2b7e151628aed2a6abf7158809cf4f3c"), FromHex("000102030405060708090a0b0c0d0e0f"),
                                    FromHex("6bc1bee22e409f96e93d7e117393172a"));
    // Only the first block is compared with the published result; the second holds just the
    // padding that this function adds.
    EXPECT_EQ(Hex(aes).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
    EXPECT_EQ(aes.size(), 32u);  // a whole block of padding
}

TEST(Ciphers, ContentTextsBringTheirVectorAlong) {
    const char* const key = "00112233445566778899AABBCCDDEEFF";
    const String once = BasicCrypto::Encrypt(key, ""), twice = BasicCrypto::Encrypt(key, "");
    // 44 characters stand for 31 to 33 bytes, more than the 16 of an empty text's padded block:
    // the vector travels with it. It is fresh each time, so equal texts encrypt differently.
    EXPECT_EQ(once.size(), 44u);
    EXPECT_NE(once, twice);
    EXPECT_EQ(BasicCrypto::Decrypt(key, once), "");
    // The key's hex digits may be in either case, and text outside ASCII survives.
    EXPECT_EQ(BasicCrypto::Decrypt("00112233445566778899aabbccddeeff", BasicCrypto::Encrypt(key, "Löwe")), "Löwe");

    // Either overwritten last byte and an empty message must be refused, and a key of two bytes
    // fails already when encrypting.
    Bytes bytes = BasicCrypto::EncryptEx(key, BytesOf("text"));
    bytes.back() = 200;
    EXPECT_THROW(BasicCrypto::DecryptEx(key, bytes), CryptoError);
    bytes.back() = 3;
    EXPECT_THROW(BasicCrypto::DecryptEx(key, bytes), CryptoError);
    EXPECT_THROW(BasicCrypto::DecryptEx(key, {}), CryptoError);
    EXPECT_THROW(BasicCrypto::EncryptEx("0011", BytesOf("text")), CryptoError);

    EXPECT_EQ(FromHex("0aFf"), (Bytes{10, 255}));
    // An odd last digit is dropped: "abc" gives only 0xab, which is 171.
    EXPECT_EQ(FromHex("abc"), Bytes{171});
}

TEST(Ciphers, ASealedSecretNoticesEveryChange) {
    const Bytes key = RandomBytes(32);
    const Bytes sealed = Seal(key, BytesOf("guest token"));
    EXPECT_EQ(TextOf(Unseal(key, sealed)), "guest token");
    EXPECT_EQ(Unseal(key, Seal(key, {})), Bytes());
    // Flips one bit in each byte in turn, so no part of the sealed form may go unchecked.
    for (size_t i = 0; i < sealed.size(); ++i) {
        Bytes changed = sealed;
        changed[i] ^= 1;
        EXPECT_THROW(Unseal(key, changed), CryptoError) << i;
    }
    EXPECT_THROW(Unseal(RandomBytes(32), sealed), CryptoError);
    EXPECT_THROW(Unseal(key, ByteView(sealed).first(27)), CryptoError);
}

TEST(KeyAgreement, GivesThePeersKeys) {
    const DiffieHellman group(7, FromBase64(modulus));
    EXPECT_EQ(Hex(group.GeneratePublicKey(Bytes{3})), "0157");  // 343, without leading zeros

    // Fixed private keys make every later value repeatable.
    const Bytes client = PrivateKey(95), server = PrivateKey(141);
    const Bytes clientPublic = group.GeneratePublicKey(client), serverPublic = group.GeneratePublicKey(server);
    EXPECT_EQ(ToBase64(clientPublic), "NxoYGFMFxocv0ic1sMKBd6VLhoQM7Ew107KJVcVQSw==");  // 31 bytes
    EXPECT_EQ(ToBase64(serverPublic), "M1yYeV/ycswp1B/mZAPjOB7JpSOvnkpGTiaTm3ZsnEk=");
    const Bytes secret = group.GenerateSecretKey(client, serverPublic);
    // The secret has 31 bytes as well, its leading zero left out. The digest below is taken over
    // just these bytes; padding them to 32 would give another key, and the two sides would no
    // longer understand each other.
    EXPECT_EQ(Hex(secret), "fa094965909bdda4eaf70be89a4816d724f184db5f53c74c8723d675f0df4b");
    EXPECT_EQ(group.GenerateSecretKey(server, clientPublic), secret);

    const Digest16 key = Md5(secret);  // key and vector of the session
    EXPECT_EQ(Hex(key), "b3c9f34c765182695048bdea20986ad8");
    const char* const plain =
        R"({"header":{"clientVer":178,"balanceVer":-1,"channel":1,"useBytesResponse":false},"data":{"code":"standin1"}})";
    EXPECT_EQ(ToBase64(EncryptAesCbc(key, key, BytesOf(plain))),
              "ifZQfBYjri6hH0bPEb8xuuwmWNSNCOLnl2DxmHXfnt9ZWMeYOqlEBJvyxAo+HmSrw8FqlKko6nQ0VXKKnLE/foggrLW/"
              "WjjobmyDoSRhxioZIQxPhBW86VjGZaYbBAPVywK4ueaAVLwbW2+KIXEQAQ==");
    EXPECT_EQ(TextOf(DecryptAesCbc(key, key, FromBase64("rApmUhcMes1xndF/5erQVQ=="))), "{}");
}

TEST(KeyAgreement, RefusesKeysThatEverybodyCouldGuess) {
    const Bytes bytes = FromBase64(modulus);
    const DiffieHellman group(7, bytes);
    const BigInteger p(bytes);
    const Bytes mine = group.GeneratePrivateKey();
    // Zero, one and the modulus itself give a secret of 0 or 1 whatever the private key is, and p
    // - 1 gives only 1 or p - 1. The last entry is longer than the modulus. What remains is 2 to p
    // - 2, whose two ends are accepted below.
    for (const Bytes& bad : {Bytes{}, Bytes{0}, Bytes{1}, (p - 1).GetBytes(), bytes, Bytes(33, 0xFF)})
        EXPECT_THROW(group.GenerateSecretKey(mine, bad), CryptoError) << Hex(bad);
    EXPECT_NO_THROW(group.GenerateSecretKey(mine, Bytes{2}));
    EXPECT_NO_THROW(group.GenerateSecretKey(mine, (p - 2).GetBytes()));
}

TEST(KeyAgreement, PrivateKeysAreFreshPrimesOfFullLength) {
    const DiffieHellman group(7, FromBase64(modulus));
    const BigInteger a(group.GeneratePrivateKey()), b(group.GeneratePrivateKey());
    // Exactly 256 bits means that the top bit is always set.
    EXPECT_EQ(a.BitCount(), 256);
    EXPECT_TRUE(a.IsProbablePrime());
    EXPECT_FALSE(a == b);
    EXPECT_FALSE(BigInteger(ByteView(FromBase64(modulus))).IsProbablePrime());
    // 1601 bits and, below, 201 bytes or 1608 bits are both more than a BigInteger takes.
    EXPECT_THROW(BigInteger::GenPseudoPrime(1601), CryptoError);
    EXPECT_THROW(BigInteger(Bytes(201)), CryptoError);
    // Zero bytes in front are dropped, those inside the number stay.
    EXPECT_EQ(Hex(BigInteger(FromHex("0000120034560000000001")).GetBytes()), "120034560000000001");
}
