#pragma once

#include <span>
#include <string>
#include <vector>

#include "content/AssetBundle.h"
#include "engine/base/List.h"

namespace content {

struct PatchBundle {
    engine::String name;
    std::vector<game::AssetBundle::Source> assets;
    engine::List<engine::String> needs = engine::Empty;  // other bundles, indirect ones included
};

/// Writes one patch as a content server hands it out: its list, the manifest and every bundle, all packed. Packing takes a second for
/// some two megabytes, so what hasn't changed since the last time stays.
void WritePatchFolder(const std::string& folder, std::span<const PatchBundle> bundles);

}  // namespace content
