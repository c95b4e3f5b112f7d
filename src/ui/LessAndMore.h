#pragma once

namespace engine {
class GameObject;
}

namespace game {

/// The buttons "Less" and "More" there, which change a number by one: each is pale where it can't go on.
void ShowEnds(const engine::GameObject& around, bool hasLess, bool hasMore);

}  // namespace game
