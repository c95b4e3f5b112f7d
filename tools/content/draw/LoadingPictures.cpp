#include <filesystem>

#include "tools/content/Command.h"

namespace content {

/// What stands behind the lantern while a place is loaded: the hills of every screen without a scene of its own.
static const Maker covers("Ui", {"look/theme.json"}, [](const std::string&, const std::string& output) {
    namespace fs = std::filesystem;
    const fs::path folder = fs::path(output) / "Texture" / "Loading";
    fs::create_directories(folder);
    for (const char* place : {"Camp", "Adventure", "Plaza", "Battle", "Void"})
        fs::copy_file(fs::path(output).parent_path() / "look" / "backdrop.png", folder / place, fs::copy_options::overwrite_existing);
}, "look");

}  // namespace content
