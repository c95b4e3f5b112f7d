#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "tools/content/Command.h"
#include "tools/content/made/Everyday.h"
#include "tools/content/made/LoginTemplates.h"

namespace content {
namespace {

namespace fs = std::filesystem;

Brush BrushFrom(const std::string& source) {
    engine::Ptr<engine::Theme> theme = engine::Theme::Load(source + "/look/theme.json");
    if (!theme) throw std::runtime_error("no theme below " + source);
    return Brush(std::move(theme));
}

/// Hand-made templates and scenes are taken as they are; those that nobody has made by hand yet are made from their classes.
const Maker templates("template", {"template", "look/theme.json"}, 4, [](const std::string& source, const std::string& output) {
    MadeTemplates made;
    MakeEverydayTemplates(BrushFrom(source), made);
    MakeLoginTemplates(BrushFrom(source), made);
    for (const auto& [path, json] : made) {
        const fs::path file = output + "/" + path + ".json";
        fs::create_directories(file.parent_path());
        if (!(std::ofstream(file, std::ios::binary) << json).flush()) throw std::runtime_error(file.string() + ": can't be written");
    }
    fs::copy(source + "/template", output, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
});

}  // namespace
}  // namespace content
