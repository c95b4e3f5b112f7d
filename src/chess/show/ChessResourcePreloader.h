#pragma once

#include <cstdint>

namespace game {

/// Loads what a piece's skills will show and sound like, so that no blow waits for it.
struct ChessResourcePreloader {
    static void Preload(int32_t race);
};

}  // namespace game
