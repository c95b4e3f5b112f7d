#pragma once

#include "core/crypto/BigInteger.h"

namespace game {

/// Two sides agree on a secret by telling each other only their public keys. All keys travel as the bytes of BigInteger.
///
/// It proves nobody's identity: the connection below must do that. The modulus is whatever both sides hold, prime or not.
class DiffieHellman {
public:
    DiffieHellman(uint32_t g, ByteView modulusBytes, int privateKeyBits = 256);

    Bytes GeneratePrivateKey() const;
    Bytes GeneratePublicKey(ByteView privateKey) const;
    /// Throws CryptoError for a public key outside 2 to modulus - 2: with such a one anybody would know the secret.
    Bytes GenerateSecretKey(ByteView privateKey, ByteView otherPublicKey) const;

private:
    BigInteger g, modulus;
    int bits;
};

}  // namespace game
