/*
 * Enciphers, deciphers and digests bytes through OpenSSL's EVP interface. The Triple-DES and CBC
 * functions go through Whole, which starts a context, runs it once and returns the result. Seal
 * and Unseal take the same steps one by one, because the GCM tag is fetched after the run when
 * sealing and must be set before it when unsealing. Fetched ciphers and digests stay in function
 * statics.
 */
#include "core/crypto/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace game {

namespace {

constexpr size_t NonceSize = 12, TagSize = 16;

struct FreeContext {
    void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, FreeContext>;

// Looked up once: the library searches its providers by name each time it is given a plain cipher.
const EVP_CIPHER* Cipher(const char* name) {
    // Nobody frees the result: each caller keeps it in a static for as long as the program runs.
    EVP_CIPHER* found = EVP_CIPHER_fetch(nullptr, name, nullptr);
    if (!found) throw CryptoError(std::string("this system's crypto library has no ") + name);
    return found;
}
const EVP_CIPHER* TripleDes() {
    static const EVP_CIPHER* cipher = Cipher("DES-EDE-ECB");
    return cipher;
}
const EVP_CIPHER* AesCbc(size_t keySize) {
    // The first call fetches all three, whichever size it asks for. If one is missing, the
    // exception leaves the statics unset and the next call tries again.
    static const EVP_CIPHER *aes128 = Cipher("AES-128-CBC"), *aes192 = Cipher("AES-192-CBC"), *aes256 = Cipher("AES-256-CBC");
    switch (keySize) {
        case 16:
            return aes128;
        case 24:
            return aes192;
        case 32:
            return aes256;
    }
    throw CryptoError("an AES key has 16, 24 or 32 bytes, not " + std::to_string(keySize));
}
const EVP_CIPHER* AesGcm() {
    static const EVP_CIPHER* cipher = Cipher("AES-256-GCM");
    return cipher;
}

void Check(int done, const char* what) {
    if (done != 1) throw CryptoError(what);
}

Context Start(const EVP_CIPHER* cipher, ByteView key, const uint8_t* vector, bool encrypt) {
    Context context(EVP_CIPHER_CTX_new());
    // No key length is passed on, so the key must already fit the cipher: AesCbc picks the cipher
    // by key size, CheckSealKey demands 32 bytes, and Digest16 has the 16 of two-key Triple-DES.
    Check(context && EVP_CipherInit_ex2(context.get(), cipher, key.data(), vector, encrypt, nullptr), "the cipher can't start");
    return context;
}

/// Adds the result to `out`.
void Run(EVP_CIPHER_CTX* context, ByteView in, Bytes& out) {
    // OpenSSL takes and returns these lengths as int. The margin leaves room for the block that
    // padding may add.
    if (in.size() > size_t(INT32_MAX) - 64) throw CryptoError("too much for one cipher run");
    const size_t start = out.size();
    // Padding adds at most one block: 16 bytes of plain text become 32 under AES-CBC. The last
    // resize cuts off what wasn't used.
    out.resize(start + in.size() + 16);
    int body = 0, rest = 0;
    Check(EVP_CipherUpdate(context, out.data() + start, &body, in.data(), int(in.size())), "the cipher failed");
    // When deciphering, this step checks the padding in CBC and ECB and compares the tag in GCM.
    // Output written before it must not be used unless it succeeds.
    Check(EVP_CipherFinal_ex(context, out.data() + start + body, &rest), "not deciphered: damaged, or another key");
    out.resize(start + size_t(body + rest));
}

Bytes Whole(const EVP_CIPHER* cipher, ByteView key, const uint8_t* vector, ByteView in, bool encrypt) {
    Bytes out;
    // The temporary context lives to the end of this statement, so its plain pointer stays valid
    // throughout Run.
    Run(Start(cipher, key, vector, encrypt).get(), in, out);
    return out;
}

template <class Digest>
Digest DigestOf(const EVP_MD* kind, ByteView bytes) {
    Digest digest;
    Check(EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, kind, nullptr), "the digest failed");
    return digest;
}

void CheckVector(ByteView vector) {
    if (vector.size() != 16) throw CryptoError("an AES vector has 16 bytes, not " + std::to_string(vector.size()));
}
void CheckSealKey(ByteView key) {
    if (key.size() != 32) throw CryptoError("a sealing key has 32 bytes, not " + std::to_string(key.size()));
}

}  // namespace

Digest16 Md5(ByteView bytes) {
    static const EVP_MD* kind = EVP_MD_fetch(nullptr, "MD5", nullptr);
    return DigestOf<Digest16>(kind, bytes);
}
Digest32 Sha256(ByteView bytes) {
    static const EVP_MD* kind = EVP_MD_fetch(nullptr, "SHA256", nullptr);
    return DigestOf<Digest32>(kind, bytes);
}

Bytes EncryptTripleDes(const Digest16& key, ByteView plain) { return Whole(TripleDes(), key, nullptr, plain, true); }
Bytes DecryptTripleDes(const Digest16& key, ByteView cipher) { return Whole(TripleDes(), key, nullptr, cipher, false); }

Bytes EncryptAesCbc(ByteView key, ByteView vector, ByteView plain) {
    CheckVector(vector);
    return Whole(AesCbc(key.size()), key, vector.data(), plain, true);
}
Bytes DecryptAesCbc(ByteView key, ByteView vector, ByteView cipher) {
    CheckVector(vector);
    return Whole(AesCbc(key.size()), key, vector.data(), cipher, false);
}

Bytes Seal(ByteView key, ByteView plain) {  // nonce, cipher text, tag
    CheckSealKey(key);
    // The result begins as the nonce and Run appends to it: 5 bytes of plain text give 12 + 5 + 16
    // = 33. The nonce must be new for each call, since GCM must not meet the same one twice under
    // one key.
    Bytes sealed = RandomBytes(NonceSize);
    const Context context = Start(AesGcm(), key, sealed.data(), true);
    Run(context.get(), plain, sealed);
    uint8_t tag[TagSize];
    // The tag exists only once Run has finished the cipher.
    Check(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_AEAD_GET_TAG, TagSize, tag), "the cipher gave no tag");
    sealed.insert(sealed.end(), tag, tag + TagSize);
    return sealed;
}

Bytes Unseal(ByteView key, ByteView sealed) {
    CheckSealKey(key);
    // Even empty plain text seals to 12 + 16 = 28 bytes. With fewer, the subtraction for the
    // cipher text below would wrap around.
    if (sealed.size() < NonceSize + TagSize) throw CryptoError("sealed bytes are cut off");
    const Context context = Start(AesGcm(), key, sealed.data(), false);
    Bytes tag(sealed.end() - TagSize, sealed.end());
    // Has to come before Run, whose final step compares this tag with the one it computes.
    Check(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_AEAD_SET_TAG, TagSize, tag.data()), "the cipher takes no tag");
    Bytes plain;
    Run(context.get(), sealed.subspan(NonceSize, sealed.size() - NonceSize - TagSize), plain);
    return plain;
}

void FillRandom(std::span<uint8_t> bytes) {
    Check(RAND_bytes(bytes.data(), int(bytes.size())), "the system gives no secure random numbers");
}

Bytes RandomBytes(size_t count) {
    Bytes bytes(count);
    FillRandom(bytes);
    return bytes;
}

}  // namespace game
