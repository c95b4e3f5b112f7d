/*
 * Registers a component that has no members; being there is all it tells.
 */
#include "engine/ui/UIFastTaps.h"

#include "engine/object/Members.h"

namespace engine {

MEMBERS(UIFastTaps)

}  // namespace engine
