#pragma once

namespace engine {
class GameObject;
}

namespace game {

/// Two buttons there, which change a number by one: each is pale where it can't go on.
void ShowEnds(const engine::GameObject& around, bool hasLess, bool hasMore, const char* less = "Less", const char* more = "More");

}  // namespace game
