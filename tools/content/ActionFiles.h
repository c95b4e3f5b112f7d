#pragma once

#include "engine/json/Json.h"

namespace content {

/// What somebody's movements bring with them, `actiondata/MODEL.json`. Authors write plain records; the game reads each as a text that
/// begins with its key. Both throw what is wrong with the file.
std::string ActionsForGame(const std::string& path);
/// Null where there is none: most models never fight.
engine::Ptr<const engine::Json> LoadActions(const std::string& path);

}  // namespace content
