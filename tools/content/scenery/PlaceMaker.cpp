#include <exception>
#include <filesystem>

#include "engine/json/Json.h"
#include "engine/scenery/Scenery.h"
#include "tools/content/Command.h"

using namespace engine;

namespace content {
namespace {

const Maker places("place", {"look/places.json", "look/figures.json"}, [](const std::string& source, const std::string& output) {
    namespace fs = std::filesystem;
    fs::create_directories(output);
    fs::copy_file(source + "/look/places.json", output + "/places.json", fs::copy_options::overwrite_existing);
    fs::copy_file(source + "/look/figures.json", output + "/things.json", fs::copy_options::overwrite_existing);
});

/// Every place can be built: no unknown layer, thing or material.
const Checker check("places", [](const std::string& source) {
    std::vector<std::string> faults;
    const std::string file = source + "/look/places.json";
    String error;
    const auto table = Json::Load(file.c_str(), &error), things = Json::Load((source + "/look/figures.json").c_str(), &error);
    if (!table || !things) return faults = {std::string(error)};
    const auto renderer = MakeNullRenderer();
    for (const Json& place : *table) {
        try {
            Scenery(*renderer, place, *things);
        } catch (const std::exception& fault) {
            faults.push_back(file + ": " + std::string(place.Name()) + ": " + fault.what());
        }
    }
    return faults;
});

}  // namespace
}  // namespace content
