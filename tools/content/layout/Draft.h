#pragma once

#include <string>

#include "tools/content/layout/Value.h"

namespace content {

/// Puts members of the screen's class that the layout doesn't name in the place of its `{"rest": true}`, so that a class may grow before
/// its layout does.
void WriteRest(Value& layout);

}  // namespace content
