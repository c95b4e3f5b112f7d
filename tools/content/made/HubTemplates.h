#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// What stands around every screen: the camp's buttons, the top bar, and the menus that lead everywhere.
void MakeHubTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
