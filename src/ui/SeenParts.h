#pragma once

#include "core/Game.h"
#include "engine/ui/UIBounds.h"

namespace engine {
class UILabel;
}

namespace game {

/// Where a label's letters stand within it, in its own units.
Rect PrintedPlace(const UILabel& label);

/// Where words and pictures really are, in objects whose places are made for the longest.
struct SeenParts : UIBounds {
    float alpha = 0;  // of the clearest words; 0 where nothing is said

    /// All below `group`, in its own units, but for one object.
    static SeenParts In(const GameObject& group, const GameObject* except = nullptr);
};

}  // namespace game
