/*
 * Turns the stages in the table of places into JSON templates, leaving out those that have a
 * picture. Each stage becomes one root that lists its cameras and actor positions by name, with
 * child nodes of the same names that carry the coordinates. Whether a stage requires a level
 * decides both the path it is filed under and whether its root is wrapped as a scene.
 */
#include "tools/content/made/StageTemplates.h"

#include <cmath>

#include "engine/base/Math.h"
#include "engine/json/Json.h"
#include "engine/scene/SceneCamera.h"
#include "showcase/ViewBackgroundManager.h"
#include "tools/content/LoadJson.h"

namespace content {
namespace {

using namespace engine;

void Write(JsonWriter& json, const char* name, Vec3 value) {
    json.Name(name).BeginList();
    for (const float number : {value.x, value.y, value.z}) json.Float(number);
    json.EndList();
}

/// Looks from its eye to its target.
void WriteCamera(JsonWriter& json, const std::string& name, const Json& camera, const Json& place, bool isOn) {
    const auto point = [](const Json& from) { return Vec3{from[0].Float(), from[1].Float(), from[2].Float()}; };
    // The camera looks against its own z axis, so its angles come from the vector that points from
    // target to eye. An eye 10 up and 10 back along z from its target gives a pitch of -45 and a
    // turn of 0; an eye 10 along x gives a turn of 90.
    const Vec3 eye = point(camera[0]), back = eye - point(camera[1]);
    constexpr float Degrees = 180 / Pi;
    json.BeginObject().Name("name").Text(name);
    if (!isOn) json.Name("active").Bool(false);
    Write(json, "position", eye);
    Write(json, "rotation", {-std::atan2(back.y, std::hypot(back.x, back.z)) * Degrees, std::atan2(back.x, back.z) * Degrees, 0});
    json.Name("components").BeginList().BeginObject();
    json.Name("type").Text("SceneCamera").Name("order").Int(1).Name("mask").Int(2097152).Name("usage").Text("ViewBackground");
    json.Name("fieldOfView").Double(camera[2].Double(27)).Name("farthest").Int(200);
    // The clear color is the fog's, without its leading sign, so the text in the table must not be
    // empty.
    json.Name("clearColor").Text(place["fog"][0].Text("#12172f").substr(1));
    json.EndObject().EndList().EndObject();
}

std::string Stage(const std::string& stageName, const Json& stage, const std::string& placeName, const Json& place) {
    const Json& play = place["play"];
    const bool isScene = !game::ViewBackgroundManager::GetRequiredLevelName(stageName).empty();
    JsonWriter json(" ");
    if (isScene) json.BeginObject().Name("roots").BeginList();
    json.BeginObject().Name("name").Text("ViewBackground" + stageName).Name("components").BeginList();
    json.BeginObject().Name("type").Text("ViewBackground").Name("cameras").BeginList();
    // These names must match those of the children written below, since they are the only link
    // between the two.
    for (size_t i = 0; i < stage["cameras"].size(); ++i) json.Text("Camera" + std::to_string(i));
    json.EndList().Name("actorPositions").BeginList();
    for (size_t i = 0; i < stage["places"].size(); ++i) json.Text("Place" + std::to_string(i));
    json.EndList().EndObject();
    json.BeginObject().Name("type").Text("PlaceView").Name("place").Text(placeName).EndObject().EndList();

    json.Name("children").BeginList();
    // A stage lists indices into the place's cameras, while names follow the stage's own order:
    // with [2,0], Camera0 is the place's third camera and Camera1 its first. Only Camera0 starts
    // active.
    for (size_t i = 0; i < stage["cameras"].size(); ++i)
        WriteCamera(json, "Camera" + std::to_string(i), play["cameras"][size_t(stage["cameras"][i].Int())], place, i == 0);
    for (size_t i = 0; i < stage["places"].size(); ++i) {
        // A point is [x, z, turn] and is looked up by name; actors stand at height 0.
        const Json& point = play["points"][stage["places"][i].Text()];
        json.BeginObject().Name("name").Text("Place" + std::to_string(i));
        Write(json, "position", {point[0].Float(), 0, point[1].Float()});
        Write(json, "rotation", {0, point[2].Float(), 0});
        json.EndObject();
    }
    json.EndList().EndObject();
    if (isScene) json.EndList().EndObject();
    return json.Take();
}

}  // namespace

void MakeStageTemplates(const std::string& source, MadeTemplates& made) {
    const Ptr<const Json> places = LoadJson(source + "/look/places.json");
    for (const Json& place : *places)
        for (const Json& stage : place["play"]["stages"]) {
            if (stage.Has("picture")) continue;  // a photograph behind heroes
            const std::string name(stage.Name());
            // Stage asks the same question of the same name, so path and wrapping agree.
            const String scene = game::ViewBackgroundManager::GetRequiredLevelName(name);
            // Of several places under one name the first is the stage; its screen shows the others.
            made.emplace(scene.empty() ? "viewbg/ViewBackground" + name : "scene/" + std::string(scene.View()),
                         Stage(name, stage, std::string(place.Name()), place));
        }
}

}  // namespace content
