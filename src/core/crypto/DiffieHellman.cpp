/*
 * Draws private keys as random probable primes and derives public and secret keys from them by
 * modular powers.
 */
#include "core/crypto/DiffieHellman.h"

namespace game {

DiffieHellman::DiffieHellman(uint32_t g, ByteView modulusBytes, int privateKeyBits) : g(g), modulus(modulusBytes), bits(privateKeyBits) {
    if (modulus < BigInteger(5)) throw CryptoError("the modulus of the key agreement is too small");
}

Bytes DiffieHellman::GeneratePrivateKey() const { return BigInteger::GenPseudoPrime(bits).GetBytes(); }

Bytes DiffieHellman::GeneratePublicKey(ByteView privateKey) const { return g.ModPow(BigInteger(privateKey), modulus).GetBytes(); }

Bytes DiffieHellman::GenerateSecretKey(ByteView privateKey, ByteView otherPublicKey) const {
    const BigInteger other(otherPublicKey);
    // With modulus 23, keys 2 to 21 pass. Powers of 0, 1 and 22 are only ever 0, 1 or 22, whatever
    // the private key.
    if (other < BigInteger(2) || modulus - 2 < other) throw CryptoError("the other side's public key gives no secret");
    return other.ModPow(BigInteger(privateKey), modulus).GetBytes();
}

}  // namespace game
