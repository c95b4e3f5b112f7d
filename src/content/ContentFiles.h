#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What the content tool has built, by path ("model/akarel.model"), wherever it lies: in the tool's own folder, or in bundles of the
/// content network, one for each folder of files.
struct ContentFiles {
    /// Nothing when there is no such file. Downloaded files go before built-in ones.
    static std::optional<std::string> Read(const String& path);
    static bool Exists(const String& path);

    static inline String folder = "build/content";
    /// "template/scene/Camp.json" lies in the bundle "template/scene".
    static String BundleOf(std::string_view path);
};

}  // namespace game
