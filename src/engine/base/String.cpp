/*
 * Counts UTF-16 units by UTF-8 lead bytes: two for four-byte characters, otherwise one.
 */
#include "engine/base/String.h"

namespace engine {

size_t String::Length16() const {
    size_t units = 0;
    for (const char c : *this) {
        const auto byte = static_cast<unsigned char>(c);
        if ((byte & 0xC0) != 0x80) units += byte >= 0xF0 ? 2 : 1;
    }
    return units;
}

}  // namespace engine
