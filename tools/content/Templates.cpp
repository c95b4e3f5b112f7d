#include <filesystem>

#include "tools/content/Command.h"

namespace content {

// Hand-made templates and scenes are read as they are.
static const Maker templates("template", {"template"}, 1, [](const std::string& source, const std::string& output) {
    std::filesystem::copy(source + "/template", output,
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
});

}  // namespace content
