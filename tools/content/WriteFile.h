#pragma once

#include <string>
#include <string_view>

namespace content {

/// Throws when the disk has no room for all of it: half a file must never be taken for a made one.
void WriteFile(const std::string& path, std::string_view bytes);

}  // namespace content
