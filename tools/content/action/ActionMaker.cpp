#include <filesystem>

#include "tools/content/Command.h"

namespace content {

/// When each blow of each model lands. Battles read the files as they are written.
static const Maker actions("actiondata", {"actiondata"}, 1, [](const std::string& source, const std::string& output) {
    namespace fs = std::filesystem;
    fs::copy(source + "/actiondata", output, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
});

}  // namespace content
