#pragma once

#include "tools/content/made/Scenes.h"

namespace content {

/// The table at which pieces fight: where they stand, and from where the camera comes to them, as places.json says.
void MakeDuelTemplates(const std::string& source, MadeTemplates& made);

}  // namespace content
