#pragma once

namespace engine {
class GameObject;
}

namespace game {

/// The tabs that are shown stand together, from the left on.
void CloseRanks(const engine::GameObject& row);

}  // namespace game
