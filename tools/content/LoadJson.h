#pragma once

#include "engine/json/Json.h"

namespace content {

/// A file that nothing can be made without: throws what is wrong with it.
engine::Ptr<const engine::Json> LoadJson(const std::string& path);

}  // namespace content
