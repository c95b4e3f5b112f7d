#include <filesystem>

#include "tools/content/Command.h"

namespace content {
namespace {

namespace fs = std::filesystem;

/// What the game reads as it was written.
void Copy(const std::string& source, const std::string& output, const char* folder) {
    for (const auto& file : fs::directory_iterator(source + "/" + folder))
        fs::copy_file(file.path(), fs::path(output) / file.path().filename(), fs::copy_options::overwrite_existing);
}

const Maker actions("actiondata", {"actiondata"}, 1,
                    [](const std::string& source, const std::string& output) { Copy(source, output, "actiondata"); });
const Maker trees("tree", {"tree"}, 1, [](const std::string& source, const std::string& output) { Copy(source, output, "tree"); });

}  // namespace
}  // namespace content
