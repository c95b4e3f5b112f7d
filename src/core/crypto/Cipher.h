#pragma once

#include <array>

#include "core/crypto/Bytes.h"

namespace game {

// The ciphers and digests of stored files and of messages. All padding is PKCS7. Whatever doesn't decipher throws CryptoError.

using Digest16 = std::array<uint8_t, 16>;
using Digest32 = std::array<uint8_t, 32>;

/// For formats that already use it; it protects nothing.
Digest16 Md5(ByteView bytes);
Digest32 Sha256(ByteView bytes);

/// Two-key Triple-DES, block by block: the form of stored settings. Hides them from a glance, no more.
Bytes EncryptTripleDes(const Digest16& key, ByteView plain);
Bytes DecryptTripleDes(const Digest16& key, ByteView cipher);

/// AES-CBC; the key has 16, 24 or 32 bytes, the vector 16. Nothing tells whether the text was changed on its way.
Bytes EncryptAesCbc(ByteView key, ByteView vector, ByteView plain);
Bytes DecryptAesCbc(ByteView key, ByteView vector, ByteView cipher);

/// For every new secret: AES-256-GCM under a random key of 32 bytes. A changed byte, or another key, is noticed.
Bytes Seal(ByteView key, ByteView plain);
Bytes Unseal(ByteView key, ByteView sealed);

/// From the system's secure source.
void FillRandom(std::span<uint8_t> bytes);
Bytes RandomBytes(size_t count);

}  // namespace game
