#pragma once

#include <functional>
#include <map>
#include <string>

#include "tools/content/made/Brush.h"

namespace content {

/// Finished templates by path, as JSON.
using MadeTemplates = std::map<std::string, std::string>;

/// The scenes that replace each other: a place, who stands in it, and the interface's root with its cameras.
void MakeScenes(MadeTemplates& made);

}  // namespace content
