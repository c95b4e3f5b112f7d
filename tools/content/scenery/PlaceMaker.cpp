/*
 * Writes the table of places to the output folder, with a second, recoloured copy of those that
 * list pairs of colours, and puts the figures beside it as things.json. The checker at the end
 * reads the same sources but writes nothing: it builds each place once and gathers what goes
 * wrong.
 */
#include <exception>
#include <filesystem>
#include <stdexcept>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Scenery.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"
#include "tools/content/scenery/CopyJson.h"
#include "tools/content/scenery/PlaceTable.h"

using namespace engine;

namespace content {
namespace {

/// Each of two colours in place of the other.
std::string Exchanged(std::string place, const Json& pairs) {
    constexpr size_t Length = std::string_view("#rrggbb").size();
    // The step goes over the whole colour, also one just written, so a swapped colour isn't
    // swapped back. This needs replacements of seven characters too.
    for (size_t at = 0; (at = place.find('#', at)) != std::string::npos; at += Length)
        for (const Json& pair : pairs) {
            const std::string_view color = std::string_view(place).substr(at, Length);
            const bool isFirst = color == pair[0].Text();
            if (!isFirst && color != pair[1].Text()) continue;
            place.replace(at, Length, pair[isFirst ? 1 : 0].Text());
            break;
        }
    return place;
}

/// A place with "exchanged" colours is there a second time, as "NAME-exchanged": so each of two sides begins at its own end.
const Maker places("place", {"look/places.json", "look/figures.json"}, [](const std::string& source, const std::string& output) {
    namespace fs = std::filesystem;
    fs::create_directories(output);
    const auto table = LoadPlaces(source);
    JsonWriter places;
    places.BeginObject();
    for (const Json& place : *table) {
        JsonWriter copy;
        CopyJson(copy, place);
        places.Name(place.Name()).Raw(copy.Result());
        // The copied text holds the pairs as well, and they are turned round with the rest: a
        // single pair of red and blue becomes blue and red.
        const Json& colors = place["exchanged"];
        if (colors.size() > 0) places.Name(std::string(place.Name()) + "-exchanged").Raw(Exchanged(copy.Result(), colors));
    }
    places.EndObject();
    WriteFile(output + "/places.json", places.Result());
    // Without leave to overwrite, copy_file would fail as soon as the output is made a second
    // time.
    fs::copy_file(source + "/look/figures.json", output + "/things.json", fs::copy_options::overwrite_existing);
});

/// Every place can be built: no unknown layer, thing or material.
const Checker check("places", [](const std::string& source) {
    std::vector<std::string> faults;
    const std::string file = source + "/look/places.json";
    String error;
    const auto table = LoadPlaces(source), things = Json::Load((source + "/look/figures.json").c_str(), &error);
    // Without the figures no place can be built, so this is the only fault told.
    if (!things) return faults = {std::string(error)};
    const auto renderer = MakeNullRenderer();
    for (const Json& place : *table) {
        try {
            // The scenery is built and dropped at once: what counts is whether its constructor
            // throws. Catching that inside the loop lets the remaining places be tried too.
            Scenery(*renderer, place, *things);
        } catch (const std::exception& fault) {
            faults.push_back(file + ": " + std::string(place.Name()) + ": " + fault.what());
        }
    }
    return faults;
});

}  // namespace
}  // namespace content
