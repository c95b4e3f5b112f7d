#pragma once

#include "engine/base/Pixels.h"

namespace engine {

/// Of a quality from 0 to 100; at 90 nobody sees a difference. Empty when the picture is too large for the format. DecodePicture reads it.
std::vector<uint8_t> EncodeWebp(const Pixels& picture, float quality);

}  // namespace engine
