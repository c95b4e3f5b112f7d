/*
 * Turns a tree of things into the JSON text of a template, each thing before its children, and
 * makes the JSON of components by joining strings. Components are kept as finished text and go
 * into the template raw, so whoever makes one answers for its syntax.
 */
#include "tools/content/made/Thing.h"

namespace content {

using namespace engine;

static void Write(JsonWriter& json, const Thing& thing) {
    json.BeginObject().Name("name").Text(thing.name);
    if (thing.layer) json.Name("layer").Int(thing.layer);
    const auto write = [&json](const char* name, Vec3 value) {
        json.Name(name).BeginList().Float(value.x).Float(value.y).Float(value.z).EndList();
    };
    // What has its default is left out: a thing at the origin with turn 0 and scale 1 gets no
    // position, rotation or scale.
    if (Length(thing.at) > 0) write("position", thing.at);
    if (thing.turn != 0) write("rotation", {0, thing.turn, 0});
    if (thing.scale != 1) write("scale", {thing.scale, thing.scale, thing.scale});
    json.Name("components").BeginList();
    for (const std::string& component : thing.components) json.Raw(component);
    json.EndList().Name("children").BeginList();
    for (const Thing& child : thing.children) Write(json, child);
    json.EndList().EndObject();
}
std::string Thing::Template() const {
    JsonWriter json(" ");
    Write(json, *this);
    return json.Take();
}

std::string Number(double value) { return JsonWriter().Float(float(value)).Result(); }
// Nothing is escaped here, so `type` must need no escaping.
std::string Component(const std::string& type, const std::string& members) { return "{\"type\":\"" + type + "\"" + members + "}"; }
std::string Box(double width, double height, double depth) {
    return Component("Collider", ",\"size\":[" + Number(width) + "," + Number(height) + "," + Number(depth) + "]");
}
Vec3 Point(const Json& from, float height) { return {from[0].Float(), height, from[1].Float()}; }

}  // namespace content
