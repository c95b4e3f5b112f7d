/*
 * Makes one JPEG for each picture described in look/behind.json. Photograph finds the place that a
 * picture is taken "on", Changed merges the two descriptions into a new one, PlaceShot takes it,
 * and Soft blurs the result if the picture asks for that. One render target serves the whole run
 * and is released after the last picture. The maker at the end runs it all inside InStudio, which
 * lends the renderer.
 */
#include <filesystem>
#include <stdexcept>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/media/MediaFile.h"
#include "tools/content/scenery/CopyJson.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/PlaceTable.h"
#include "tools/content/scenery/Studio.h"

using namespace engine;

namespace content {
namespace {

// As wide as the widest window, 13 to 6.
constexpr int Width = 1560, Height = 720;

/// The place as it is, apart from what the picture wants otherwise. An "unlit" field is seen as before its lamps burn.
Ptr<const Json> Changed(const Json& place, const Json& picture) {
    // What the picture says goes before the dark variant, and that before the place, so a name
    // found in two of them is written once. Unless the picture is "unlit", `light` is the picture
    // itself, and the second test below then repeats the first.
    const Json& light = picture["unlit"].Bool() ? place["play"]["dark"] : picture;
    JsonWriter json;
    json.BeginObject();
    // The place's own cast stays away: figures come in only if the picture or the dark variant
    // names some.
    for (const Json& member : place)
        if (!picture.Has(member.Name()) && !light.Has(member.Name()) && member.Name() != "cast") CopyJson(json.Name(member.Name()), member);
    if (&light != &picture)
        for (const Json& member : light)
            if (!picture.Has(member.Name())) CopyJson(json.Name(member.Name()), member);
    for (const Json& member : picture)
        if (member.Name() != "recolor") CopyJson(json.Name(member.Name()), member);
    json.EndObject();
    // Recolouring comes last, on the finished text, so it is given what came from all three.
    return Json::Parse(Recolored(std::string(json.Result()), picture["recolor"]));
}

Pixels Soft(const Pixels& sharp, float radius) {
    Canvas canvas(sharp.width, sharp.height);
    // A radius of 4 gives 12 pixels on each side: 1560 by 720 is stretched to 1584 by 744, and the
    // rim falls outside the canvas.
    const float over = radius * 3;  // past the edges, where there is nothing to blur with
    canvas.Draw(sharp, {-over, -over, float(sharp.width) + 2 * over, float(sharp.height) + 2 * over});
    canvas.Blur(radius);
    return canvas.ToPixels();
}

void Photograph(Renderer& draw, const std::string& source, const std::string& output) {
    const auto pictures = LoadJson(source + "/look/behind.json"), places = LoadJson(source + "/look/places.json");
    const auto things = LoadJson(source + "/look/figures.json");
    const ModelMaker models(source);
    const Target target = draw.CreateTarget(Width, Height);
    std::filesystem::create_directories(output);
    for (const Json& picture : *pictures) {
        if (!picture.IsObject()) continue;
        const Json& place = (*places)[picture["on"].Text()];
        if (!place.IsObject()) throw std::runtime_error("look/behind.json: " + std::string(picture.Name()) + ": no such place");
        const Ptr<const Json> changed = Changed(place, picture);
        Pixels taken =
            Photographed(draw, [&](Renderer& on) { return PlaceShot(on, models, *changed, *things).Take(target, float(Width) / Height); });
        if (const float soft = picture["soft"].Float(); soft > 0) taken = Soft(taken, soft);
        constexpr int Quality = 3;  // 1 is the best
        MediaFile file(output + "/" + std::string(picture.Name()) + ".jpg", "mjpeg");
        const int frame = file.AddPictures("mjpeg", Quality, Width, Height, 1);
        file.Begin();
        file.Write(frame, taken);
        file.End();
    }
    draw.Release(target);
}

const Maker behind("behind",
                   {"look/behind.json", "look/places.json", "look/figures.json", "look/poses.json", "data/models.json", "actiondata"},
                   [](const std::string& source, const std::string& output) {
                       InStudio([&](Renderer& draw) { Photograph(draw, source, output); });
                   });

}  // namespace
}  // namespace content
