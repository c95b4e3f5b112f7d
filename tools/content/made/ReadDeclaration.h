#pragma once

#include "engine/json/Json.h"
#include "tools/content/made/Plan.h"

namespace content {

/// A declaration written down: for layouts that are tried without a class.
Declaration ReadDeclaration(const engine::Json& from);

}  // namespace content
