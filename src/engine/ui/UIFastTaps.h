#pragma once

#include "engine/object/Component.h"

namespace engine {

/// Lies on what costs nothing and is touched again and again: each touch counts there, also the second half of a double click that has
/// brought it.
class UIFastTaps : public Component {
    COMPONENT(UIFastTaps, Component)
};

}  // namespace engine
