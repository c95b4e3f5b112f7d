/*
 * Finds the data and cache folders and creates them. A choice made by SetHome in the current world
 * comes first, then one made outside the worlds, then the system's folders, which are worked out
 * once and kept.
 */
#include "core/AppPath.h"

#include <cstdlib>
#include <filesystem>

#include "engine/base/PerWorld.h"

namespace game {

namespace {

namespace fs = std::filesystem;

struct Folders {
    String data, cache;
};

Folders Make(const fs::path& data, const fs::path& cache) {
    fs::create_directories(data);
    fs::create_directories(cache);
    return {data.string(), cache.string()};
}

// A variable that is set but empty counts as missing. Without it the folder lies below HOME, and
// without HOME in the temporary directory.
fs::path SystemFolder(const char* variable, const char* belowHome) {
    const char* const given = std::getenv(variable);
    if (given && *given) return fs::path(given) / "lantern-road";
    const char* const home = std::getenv("HOME");
    return (home && *home ? fs::path(home) / belowHome : fs::temp_directory_path()) / "lantern-road";
}

PerWorld<Folders> chosen;

const Folders& Current() {
    if (const Folders* own = chosen.Find()) return *own;
    // With no world in scope, Find sees the value that was set outside them.
    const WorldValues::Scope outside(nullptr);
    if (const Folders* common = chosen.Find()) return *common;
    static const Folders& folders =  // for good: threads that read files may outlive main
        *new Folders(Make(SystemFolder("XDG_DATA_HOME", ".local/share"), SystemFolder("XDG_CACHE_HOME", ".cache")));
    return folders;
}

}  // namespace

const String& AppPath::persistentDataPath() { return Current().data; }
const String& AppPath::temporaryCachePath() { return Current().cache; }
// The path is made absolute at once, so a later change of the working directory doesn't move the
// folders.
void AppPath::SetHome(const String& folder) {
    const fs::path home = fs::absolute(fs::path(folder.View()));
    *chosen = Make(home / "data", home / "cache");
}

}  // namespace game
