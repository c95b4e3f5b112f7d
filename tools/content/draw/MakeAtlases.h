#pragma once

#include "engine/base/String.h"

namespace content {

/// Draws the interface's pictures at two pixels a unit: atlas "look" with every frame, the signs as "sign-<name>" (24 units) and
/// "sign-<name>-large" (48 units), the marks of rarity and "white"; and atlas "logo".
///
/// Reads frames.json, signs.json and logo.svg from `sourceFolder`; copies theme.json to the output, where the client reads it.
/// The same sources give the same bytes. Throws with the file and the place of a fault.
void MakeAtlases(const engine::String& sourceFolder, const engine::String& outputFolder);

}  // namespace content
