/*
 * Turns bytes into Base64 text and back, three bytes for four characters. Both directions gather
 * up to 24 bits in one integer and share the alphabet, from which the reverse table is built at
 * compile time. A short last group is handled after the main loop.
 */
#include "core/crypto/Bytes.h"

#include <array>

namespace game {

namespace {

constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// One more than the highest digit value, 63, so it can't be mistaken for a digit.
constexpr uint8_t Foreign = 64;

constexpr auto values = [] {
    std::array<uint8_t, 256> table{};
    table.fill(Foreign);
    for (uint8_t i = 0; i < 64; ++i) table[uint8_t(digits[i])] = i;
    return table;
}();

}  // namespace

String ToBase64(ByteView bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    size_t i = 0;
    for (; i + 2 < bytes.size(); i += 3) {
        const uint32_t v = uint32_t(bytes[i]) << 16 | uint32_t(bytes[i + 1]) << 8 | bytes[i + 2];
        const char four[] = {digits[v >> 18], digits[v >> 12 & 63], digits[v >> 6 & 63], digits[v & 63]};
        text.append(four, 4);
    }
    if (const size_t left = bytes.size() - i) {
        const uint32_t v = uint32_t(bytes[i]) << 16 | (left == 2 ? uint32_t(bytes[i + 1]) << 8 : 0);
        const char four[] = {digits[v >> 18], digits[v >> 12 & 63], left == 2 ? digits[v >> 6 & 63] : '=', '='};
        text.append(four, 4);
    }
    return text;
}

Bytes FromBase64(std::string_view text) {
    if (text.size() % 4) throw CryptoError("Base64 text of " + std::to_string(text.size()) + " characters, which is no multiple of 4");
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    const size_t count = text.size() - padding;

    // QQ== gives 4 / 4 * 3 - 2 = 1 byte; empty text gives none.
    Bytes bytes(text.size() / 4 * 3 - padding);
    uint8_t* to = bytes.data();
    uint32_t group = 0;
    for (size_t i = 0; i < count; ++i) {
        const uint8_t value = values[uint8_t(text[i])];
        if (value == Foreign) throw CryptoError("character " + std::to_string(i) + " is no Base64 digit");
        group = group << 6 | value;
        if (i % 4 != 3) continue;
        *to++ = uint8_t(group >> 16);
        *to++ = uint8_t(group >> 8);
        *to++ = uint8_t(group);
    }
    // Two digits leave 12 bits, whose upper 8 are the byte: QQ is 16 << 6 | 16 = 1040, and 1040 >>
    // 4 = 65, the letter A. The cast drops bits of earlier groups.
    if (padding == 2) *to = uint8_t(group >> 4);
    if (padding == 1) {
        *to++ = uint8_t(group >> 10);
        *to = uint8_t(group >> 2);
    }
    return bytes;
}

}  // namespace game
