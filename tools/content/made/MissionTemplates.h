#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// The everyday missions: all of them, and one with its steps.
void MakeMissionTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
