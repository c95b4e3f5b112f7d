#pragma once

#include "tools/content/made/Everyday.h"

namespace content {

/// Who speaks, and what points the way: the box of words, balloons, marks on buttons, and the guide of the introductory battle.
void MakeSpeechTemplates(const Brush& brush, MadeTemplates& made);

}  // namespace content
