/*
 * Turns the chess table's entry in places.json into the template "chess/Table". The JSON is
 * written straight through in one pass: first a ChessBattleScene component with the formation and
 * camera numbers, then a child for each start, with its position, its rotation and a SceneCamera
 * that is switched off.
 */
#include "tools/content/made/DuelTemplates.h"

#include "engine/base/Math.h"
#include "engine/json/Json.h"
#include "engine/scene/SceneCamera.h"
#include "tools/content/LoadJson.h"

namespace content {

using namespace engine;

void MakeDuelTemplates(const std::string& source, MadeTemplates& made) {
    // The references below point into this document, so it has to live until the writing is done.
    const Ptr<const Json> places = LoadJson(source + "/look/places.json");
    const Json& play = (*places)["chess-table"]["play"];
    const Json &formation = play["formation"], &camera = play["camera"], &starts = play["starts"];

    JsonWriter json(" ");
    json.BeginObject().Name("name").Text("Table").Name("components").BeginList().BeginObject();
    json.Name("type").Text("ChessBattleScene");
    json.Name("distanceFromOrigin").Double(formation["front"].Double());
    json.Name("frontLineSideSpan").Double(formation["frontSpan"].Double());
    json.Name("backLineSideSpan").Double(formation["backSpan"].Double());
    json.Name("backSpan").Double(formation["back"].Double() - formation["front"].Double());  // from the middle there, from the front here
    json.Name("fov").Double(camera["fov"].Double());
    json.Name("distance").Double(camera["distance"].Double());
    json.Name("height").Double(camera["height"].Double());
    json.Name("startCameras").BeginList();
    // These names must equal those of the children written below, Start0, Start1 and so on.
    for (size_t i = 0; i < starts.size(); ++i) json.Text("Start" + std::to_string(i));
    json.EndList().EndObject().EndList();

    json.Name("children").BeginList();
    for (size_t i = 0; i < starts.size(); ++i) {
        const auto point = [](const Json& from) { return Vec3{from[0].Float(), from[1].Float(), from[2].Float()}; };
        // A start is a list of eye, target and field of view. back points from the target to the
        // eye.
        const Vec3 eye = point(starts[i][0]), back = eye - point(starts[i][1]);
        constexpr float Degrees = 180 / Pi;
        const auto write = [&json](const char* name, Vec3 value) {
            json.Name(name).BeginList().Float(value.x).Float(value.y).Float(value.z).EndList();
        };
        json.BeginObject().Name("name").Text("Start" + std::to_string(i));
        write("position", eye);
        // The camera looks along its negative z axis, so back is turned into pitch and yaw,
        // without roll. An eye at (0, 3, 4) looking at the origin gets a pitch of -atan2(3, 4),
        // about -36.9 degrees, and a yaw of 0.
        write("rotation", {-std::atan2(back.y, std::hypot(back.x, back.z)) * Degrees, std::atan2(back.x, back.z) * Degrees, 0});
        json.Name("components").BeginList().BeginObject().Name("type").Text("SceneCamera").Name("enabled").Bool(false);
        // A start without a third value gets 30.
        json.Name("fieldOfView").Double(starts[i][2].Double(30)).EndObject().EndList().EndObject();
    }
    json.EndList().EndObject();
    made["chess/Table"] = json.Take();
}

}  // namespace content
