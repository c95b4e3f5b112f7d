#include <filesystem>

#include "tools/content/Command.h"

namespace content {
namespace {

/// Tables that authors write as the game reads them. Those of sounds are made beside the sounds.
const Maker tables("table", {"table"}, [](const std::string& source, const std::string& output) {
    for (const auto& entry : std::filesystem::directory_iterator(source + "/table"))
        if (entry.path().extension() == ".json")
            std::filesystem::copy_file(entry.path(), std::filesystem::path(output) / entry.path().filename());
});

}  // namespace
}  // namespace content
