#pragma once

#include "tools/content/made/Scenes.h"

namespace content {

/// The stages behind screens, from what `play` says of them in the table of places: who stands where, and which cameras look on.
void MakeStageTemplates(const std::string& source, MadeTemplates& made);

}  // namespace content
