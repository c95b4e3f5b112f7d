#pragma once

#include "engine/scenery/Outlines.h"
#include "engine/scenery/SceneryParts.h"

namespace engine {

/// Adds one layer behind a place: hills, sails, a wall with windows ...
///
/// `layer` is [kind, z, height, foot colour, top colour, edge colour, {options}] of the table of places; `pane` is what shines
/// through windows. Throws with the kind's name when there is none such.
void AddBackground(SceneryParts& parts, const Json& layer, Color pane, Chance& chance);

}  // namespace engine
