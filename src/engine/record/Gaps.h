#pragma once

#include <string>

#include "engine/record/Type.h"

namespace engine {

/// Where a list or dictionary of records lacks one, ".sets[2].missions[0] is absent"; "" when all are there. Lists that HOLDS_NULL names
/// may lack some.
std::string FindGap(const RecordType& type, const void* record);

}  // namespace engine
