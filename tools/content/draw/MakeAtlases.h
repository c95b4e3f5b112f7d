#pragma once

#include "engine/base/String.h"

namespace content {

/// Draws the interface's pictures, two pixels to a unit:
/// - atlas "look": every frame by its name, the signs as "sign-<name>" (24 units) and "sign-<name>-large" (48), the marks of rarity
///   "mark-diamond" and "mark-star" (16), "pin" for the strings of a sheet, the soft "spot" for lights, and "white" for plain areas;
/// - atlas "logo", 940 units wide with its strings;
/// - backdrop.png and stage.png: what lies behind screens, and behind heroes and things in their pictures.
///
/// Reads frames.json, signs.json, logo.svg and theme.json from `sourceFolder`, and copies the theme to the output, where the client
/// reads it. The same sources give the same bytes. Throws with the file and the place of a fault.
void MakeAtlases(const engine::String& sourceFolder, const engine::String& outputFolder);

}  // namespace content
