#pragma once

namespace engine {
class GameObject;
}

namespace game {

/// A widget trembles for a moment and stands where it stood. One that trembles already isn't disturbed.
void Shake(engine::GameObject& object);

}  // namespace game
