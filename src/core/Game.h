#pragma once

/// All game code sees the engine's names as its own.
namespace engine {}
namespace game {
using namespace engine;
}
