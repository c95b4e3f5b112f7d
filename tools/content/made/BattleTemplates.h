#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// A battle's own interface, what flies and hangs over its fighters, and the report after it.
void MakeBattleTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
