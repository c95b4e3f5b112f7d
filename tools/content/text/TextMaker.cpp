#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/json/Json.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace engine;
namespace fs = std::filesystem;

/// The languages that texts are written in, with the codes by which the game asks for them.
constexpr struct {
    const char* member;
    const char* code;
} Languages[] = {{"en", "en"}, {"ko", "kr"}};

std::vector<fs::path> Sources(const std::string& source) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(source + "/text"))
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

/// One table for each language, from all lists of texts.
const Maker texts("text", {"text"}, 2, [](const std::string& source, const std::string& output) {
    std::vector<JsonWriter> tables(std::size(Languages));
    for (JsonWriter& table : tables) table.BeginList();
    for (const fs::path& file : Sources(source)) {
        String error;
        const Ptr<const Json> json = Json::Load(file.string(), &error);
        if (!json) throw std::runtime_error(error);
        const auto add = [&](std::string_view key, const Json& text) {
            for (size_t i = 0; i < tables.size(); ++i)
                if (const Json& words = text[Languages[i].member]; words.IsText())
                    tables[i].BeginObject().Name("key").Text(key).Name("value").Text(words.Text()).EndObject();
        };
        for (const Json& text : (*json)["texts"]) add(text["key"].Text(), text);
        // Files of one text each are also built in, under their names: terms can be read without the content network.
        for (const Json& text : (*json)["files"]) add(fs::path(std::string(text["file"].Text())).stem().string(), text);
    }
    for (size_t i = 0; i < tables.size(); ++i) {
        tables[i].EndList();
        std::ofstream(output + "/localization_" + Languages[i].code + ".json", std::ios::binary) << tables[i].Result();
    }
});

}  // namespace
}  // namespace content
