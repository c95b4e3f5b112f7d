#pragma once

#include "tools/content/made/Scenes.h"

namespace content {

/// The grounds of battles, as `battle/<name>`, from what `play` says of them in the table of places: where one can walk, what stands in the
/// way, and a layout for each way to fight there.
void MakeBattleTemplates(const std::string& source, MadeTemplates& made);

}  // namespace content
