#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// What the operator says: the board in the camp, and the banners over every screen.
void MakeNoticeTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
