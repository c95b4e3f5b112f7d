#pragma once

#include "tools/content/made/Scenes.h"

namespace content {

/// Each play as a scene of its own, and "battle/Scenes", by which stages know which scene belongs to which lamp.
void MakePlayTemplates(const std::string& source, MadeTemplates& made);

}  // namespace content
