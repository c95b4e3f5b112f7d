#pragma once

#include "core/crypto/Bytes.h"

struct bignum_st;

namespace game {

/// A whole number of up to 1600 bits, for the key agreement. Its bytes stand most significant first, without leading zeros.
class BigInteger {
public:
    explicit BigInteger(uint32_t value);
    explicit BigInteger(ByteView bytes);
    BigInteger(BigInteger&&) noexcept;
    BigInteger& operator=(BigInteger&&) noexcept;
    ~BigInteger();  // wipes the digits

    Bytes GetBytes() const;
    int BitCount() const;
    /// This to the power of `exponent`, modulo `modulus`, which may be even.
    BigInteger ModPow(const BigInteger& exponent, const BigInteger& modulus) const;
    BigInteger operator-(uint32_t value) const;

    /// A random number of exactly so many bits that is almost certainly prime. Bits from 2 to 1600.
    static BigInteger GenPseudoPrime(int bits);
    bool IsProbablePrime() const;

    friend bool operator==(const BigInteger& a, const BigInteger& b) { return a.Compare(b) == 0; }
    friend bool operator<(const BigInteger& a, const BigInteger& b) { return a.Compare(b) < 0; }

private:
    explicit BigInteger(bignum_st* taken);
    int Compare(const BigInteger& other) const;

    bignum_st* digits;
};

}  // namespace game
