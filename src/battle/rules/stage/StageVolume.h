#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/object/Ref.h"

namespace engine {
class Collider;
}

namespace game {

class IActor;

/// Which fighters stand within a box of the stage, at any height, from one step to the next. In the order of their coming.
class StageVolume {
public:
    void Update(const Collider& box);

    const std::vector<Ref<IActor>>& Entered() const { return _entered; }
    const std::vector<Ref<IActor>>& Left() const { return _left; }
    /// Everybody, also who has just come. Who was destroyed is gone.
    const std::vector<Ref<IActor>>& Inside() const { return _inside; }

private:
    std::vector<Ref<IActor>> _inside, _before, _entered, _left;
};

}  // namespace game
