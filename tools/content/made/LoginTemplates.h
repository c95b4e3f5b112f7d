#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// The login screen and all that can open over it before any content is there.
void MakeLoginTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
