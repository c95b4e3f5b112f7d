#pragma once

#include <functional>
#include <map>
#include <string>

#include "tools/content/made/Brush.h"

namespace content {

/// Finished templates by path, as JSON.
using MadeTemplates = std::map<std::string, std::string>;

/// The scenes that replace each other: a place, who stands in it, and the interface's root with its cameras.
///
/// A night that goes its own way is a file of `source`/template/night, First.json, on top of a battle's ground: it gets a scene,
/// Battle_FirstNight, which its lamp's row names.
void MakeScenes(const std::string& source, MadeTemplates& made);

}  // namespace content
