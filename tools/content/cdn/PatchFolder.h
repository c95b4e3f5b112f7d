#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "content/AssetBundle.h"
#include "engine/base/List.h"

namespace content {

struct PatchBundle {
    engine::String name;
    std::vector<game::AssetBundle::Source> assets;
    engine::List<engine::String> needs = engine::Empty;  // other bundles, indirect ones included
};

/// Replaces a file that others fetch: they get the old one or the new one. Everybody may read it, as far as `umask` allows: web servers
/// have users of their own.
void Deliver(const std::string& path, std::string_view bytes);

/// Writes one patch as a content server hands it out: its list, the manifest and every bundle, all packed. Packing takes a second for
/// some two megabytes, so what hasn't changed since the last time stays.
void WritePatchFolder(const std::string& folder, std::span<const PatchBundle> bundles);

}  // namespace content
