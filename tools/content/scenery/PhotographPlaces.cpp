/*
 * Writes a PNG of each chosen place into a folder and prints its path. One hidden window provides
 * the renderer, and one target of 1280 by 720 is used again for every place. The first picture
 * that can't be written ends the run with an exception.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include "engine/device/Window.h"
#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/PlaceTable.h"

using namespace engine;

namespace content {
namespace {

/// Pictures of places as their camera sees them, to lay beside each other after a change.
int PhotographPlaces(Arguments arguments) {
    if (arguments.size() < 2) throw std::runtime_error("expected the folder of sources and one for the pictures");
    const auto places = LoadPlaces(arguments[0]);
    const auto things = LoadJson(arguments[0] + "/look/figures.json");
    const ModelMaker maker(arguments[0]);
    std::filesystem::create_directories(arguments[1]);
    Renderer& draw = Window::Open({.visible = false}).Draw();
    const Target target = draw.CreateTarget(1280, 720);
    for (const Json& place : *places) {
        const std::string name(place.Name());
        // Arguments from the third on are names of places, compared whole; with only two, every
        // place is taken.
        if (arguments.size() > 2 && std::find(arguments.begin() + 2, arguments.end(), name) == arguments.end()) continue;
        const std::string file = arguments[1] + "/" + name + ".png";
        // The shot lives for this statement only, one for each place. Its aspect has to be that of
        // the target.
        if (!WritePng(PlaceShot(draw, maker, place, *things).Take(target, 1280.0f / 720), file))
            throw std::runtime_error("cannot write " + file);
        std::printf("%s\n", file.c_str());
    }
    return 0;
}

const Command photograph("places", "SOURCE FOLDER [PLACE...]", "photographs places as their camera sees them", PhotographPlaces);

}  // namespace
}  // namespace content
