#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

inline ByteView BytesOf(std::string_view text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
inline String TextOf(ByteView bytes) { return std::string(bytes.begin(), bytes.end()); }

/// Input that can't be deciphered or decoded. Its message names no key and no content.
class CryptoError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Standard alphabet with padding. Spare bits of the last digit may be set, as some peers write them; anything foreign throws.
String ToBase64(ByteView bytes);
Bytes FromBase64(std::string_view text);

}  // namespace game
