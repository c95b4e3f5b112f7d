/*
 * Hashes a sequence of texts with SHA-256 and gives the first 16 bytes of the result as 32 hex
 * letters.
 */
#include "tools/content/Digest.h"

#include <cstdio>

#include <openssl/evp.h>

namespace content {

Digest::Digest() : context(EVP_MD_CTX_new()) { EVP_DigestInit_ex(context, EVP_sha256(), nullptr); }
Digest::~Digest() { EVP_MD_CTX_free(context); }

void Digest::Add(std::string_view text) {
    // The length goes in first: otherwise "ab" and "c" would give the same digest as "a" and "bc".
    const uint64_t size = text.size();
    EVP_DigestUpdate(context, &size, sizeof size);
    EVP_DigestUpdate(context, text.data(), text.size());
}

std::string Digest::Finish() {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_DigestFinal_ex(context, bytes, &size);
    std::string text;
    char digits[3];
    for (unsigned i = 0; i < 16; ++i) {
        std::snprintf(digits, sizeof digits, "%02x", bytes[i]);
        text += digits;
    }
    return text;
}

}  // namespace content
