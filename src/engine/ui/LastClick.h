#pragma once

#include "engine/ui/UICollider.h"

namespace engine {

/// Of a world. Whoever puts something else in its place says so: the second half of a double click isn't meant for that.
struct LastClick {
    explicit LastClick(World&) {}
    Ref<UICollider> what;
    bool isGone = false;
};

}  // namespace engine
