#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/json/Json.h"
#include "engine/object/Event.h"

namespace game {

/// What the content tool has built, by path ("model/akarel.model"), wherever it lies: in the tool's own folder, or in bundles of the
/// content network, one for each folder of files or several for a large one.
struct ContentFiles {
    /// Nothing when there is no such file. Downloaded files go before built-in ones.
    static std::optional<std::string> Read(const String& path);
    /// Null when there is no such file, or, with the reason logged, when it is damaged.
    static Ptr<const Json> ReadJson(const String& path);
    /// The built-in file and then the downloaded one, as far as they are there: for what the later adds to the earlier.
    static List<std::string> ReadBoth(const String& path);
    static bool Exists(const String& path);

    /// The folders at the top, and the paths of the files right in one of them, by name.
    static List<String> Folders();
    static List<String> Files(const String& folder);

    /// Other files may be there than before. Whoever keeps what he has read looks again.
    static void Changed() {
        ++version;
        whenChanged();
    }
    static inline uint32_t version = 1;
    static inline Event<> whenChanged;

    static inline String folder = "build/content";
    /// "template/scene/Camp.json" lies in the bundle "template/scene".
    static String BundleOf(std::string_view path);
};

}  // namespace game
