#pragma once

#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {

/// On a panel's object: what is turned or lifted out of the plane there is seen as by an eye before the middle of the panel. Without it a
/// turning card only gets narrow.
class UIPerspective : public Component {
    COMPONENT(UIPerspective, Component)
public:
    float distance = 900;  // of the eye, in units

    /// Where a place of the world is seen, in the plane of the panel.
    Vec3 See(Vec3 place) const;
};

}  // namespace engine
