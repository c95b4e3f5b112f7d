#pragma once

#include "core/crypto/Bytes.h"

namespace game {

/// The closed form of settings, terms and word lists on the content network: "#xcrypt:", the plain data's MD5 in hexadecimal, cipher
/// text. The key is in every client: this hides from a glance and finds damage, and proves nothing about where a file came from.
struct CdnDecryptor {
    /// Empty when the digest doesn't fit. Throws CryptoError for what doesn't decipher.
    static Bytes Decrypt(ByteView bytes);
    static Bytes Encrypt(ByteView plain);
};

}  // namespace game
