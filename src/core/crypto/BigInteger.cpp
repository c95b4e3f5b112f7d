/*
 * Wraps OpenSSL's big numbers in objects that each own one, and turns failed calls into
 * CryptoError. Arithmetic leaves its operands alone and returns a new object.
 */
#include "core/crypto/BigInteger.h"

#include <openssl/bn.h>

#include <memory>
#include <utility>

namespace game {

namespace {

constexpr int MaxBits = 1600;

struct FreeContext {
    void operator()(BN_CTX* context) const { BN_CTX_free(context); }
};
using Context = std::unique_ptr<BN_CTX, FreeContext>;
Context NewContext() { return Context(BN_CTX_secure_new()); }

void Check(bool done) {
    if (!done) throw CryptoError("arithmetic with large numbers failed");
}

}  // namespace

// Takes ownership, and refuses the null of a failed allocation. The other constructors delegate
// here first, so the destructor frees the number even if they throw afterwards.
BigInteger::BigInteger(bignum_st* taken) : digits(taken) { Check(digits); }
BigInteger::BigInteger(uint32_t value) : BigInteger(BN_new()) { Check(BN_set_word(digits, value)); }
BigInteger::BigInteger(ByteView bytes) : BigInteger(BN_new()) {
    // The limit is 1600 / 8 = 200 bytes, leading zeros included.
    if (bytes.size() > MaxBits / 8) throw CryptoError("Byte overflow in constructor.");
    Check(BN_bin2bn(bytes.data(), int(bytes.size()), digits));
}
// The source is left with null and may then only be destroyed or assigned to.
BigInteger::BigInteger(BigInteger&& other) noexcept : digits(std::exchange(other.digits, nullptr)) {}
BigInteger& BigInteger::operator=(BigInteger&& other) noexcept {
    // The old number passes to the other object and is freed with it.
    std::swap(digits, other.digits);
    return *this;
}
BigInteger::~BigInteger() { BN_clear_free(digits); }

Bytes BigInteger::GetBytes() const {
    // Big-endian without leading zeros, so zero gives no bytes at all; whoever needs a fixed
    // length must pad.
    Bytes bytes(size_t(BN_num_bytes(digits)));
    BN_bn2bin(digits, bytes.data());
    return bytes;
}
int BigInteger::BitCount() const { return BN_num_bits(digits); }
int BigInteger::Compare(const BigInteger& other) const { return BN_cmp(digits, other.digits); }

BigInteger BigInteger::ModPow(const BigInteger& exponent, const BigInteger& modulus) const {
    BigInteger result(0u);
    Check(BN_mod_exp(result.digits, digits, exponent.digits, modulus.digits, NewContext().get()));
    return result;
}

BigInteger BigInteger::operator-(uint32_t value) const {
    BigInteger result(BN_dup(digits));
    // The result may be negative, and GetBytes drops the sign: 3 - 5 gives the byte 2.
    Check(BN_sub_word(result.digits, value));
    return result;
}

BigInteger BigInteger::GenPseudoPrime(int bits) {
    if (bits > MaxBits) throw CryptoError("Number of required bits > maxLength.");
    if (bits < 2) throw CryptoError("a prime has at least 2 bits");
    BigInteger candidate(0u);
    // The top bit is set for the exact length, the lowest because an even number above 2 is never
    // prime.
    do Check(BN_priv_rand(candidate.digits, bits, BN_RAND_TOP_ONE, BN_RAND_BOTTOM_ODD));
    while (!candidate.IsProbablePrime());
    return candidate;
}

bool BigInteger::IsProbablePrime() const {
    const int answer = BN_check_prime(digits, NewContext().get(), nullptr);
    // A negative answer is an error; taken for "not prime", it would keep GenPseudoPrime looping.
    Check(answer >= 0);
    return answer == 1;
}

}  // namespace game
