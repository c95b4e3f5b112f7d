#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// Beside a button that shines: the key Enter presses it while nobody writes. Whatever pays, sends, leaves or can't be taken back has none.
/// Beside a field: one begins to write by it.
class UIEnterButton : public Component {
    COMPONENT(UIEnterButton, Component)
public:
    /// What a finger would reach on `page`. False: there is none.
    static bool Press(GameObject& page);
    /// What a finger in its middle does, for a key that stands for one. False: something lies over it, or it may not be touched now.
    static bool Touch(const GameObject& button);
};

}  // namespace game
