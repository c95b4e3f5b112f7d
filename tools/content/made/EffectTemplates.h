#pragma once

#include "tools/content/made/Scenes.h"

namespace content {

/// Every effect that action data and tables name, from the recipes of look/effects.json.
void MakeEffectTemplates(const std::string& source, MadeTemplates& made);

}  // namespace content
