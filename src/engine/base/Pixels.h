#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/String.h"

namespace engine {

/// A picture in memory: rows from the top, four bytes a pixel (r, g, b, a; straight alpha).
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> data;

    Pixels() = default;
    Pixels(int w, int h) : width(w), height(h), data(size_t(w) * size_t(h) * 4) {}
    uint8_t* At(int x, int y) { return data.data() + (size_t(y) * size_t(width) + size_t(x)) * 4; }
    const uint8_t* At(int x, int y) const { return data.data() + (size_t(y) * size_t(width) + size_t(x)) * 4; }
};

bool WritePng(const Pixels& picture, const String& path);
std::vector<uint8_t> EncodePng(const Pixels& picture);
/// PNG or JPEG, told apart by their first bytes. An empty picture when the bytes are neither or are damaged.
Pixels DecodePicture(const uint8_t* bytes, size_t size);

}  // namespace engine
