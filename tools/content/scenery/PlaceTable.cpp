/*
 * Loads the table of places and writes out in full those that lie on another one. Independent
 * places are copied as they are; for the others, the base place is recoloured and merged with what
 * the place says itself.
 */
#include "tools/content/scenery/PlaceTable.h"

#include <stdexcept>

#include "tools/content/LoadJson.h"
#include "tools/content/scenery/CopyJson.h"

using namespace engine;

namespace content {
namespace {

void CopyOthers(JsonWriter& json, const Json& from, const Json& replaced) {
    for (const Json& member : from)
        if (!replaced.Has(member.Name())) CopyJson(json.Name(member.Name()), member);
}

// What the place says itself is left out before recolouring and joined afterwards, so its own
// colours stay untouched and no name occurs twice.
std::string Whole(const Json& place, const Json& other) {
    JsonWriter json;
    json.BeginObject();
    CopyOthers(json, other, place);
    json.EndObject();
    const Ptr<const Json> taken = Json::Parse(Recolored(std::string(json.Result()), place["recolor"]));
    JsonWriter whole;
    whole.BeginObject();
    CopyOthers(whole, *taken, Json());
    CopyOthers(whole, place, Json());
    whole.EndObject();
    return std::string(whole.Result());
}

}  // namespace

std::string Recolored(std::string place, const Json& colors) {
    // Pairs work one after another: with a to b and then b to c, an a ends as c. The search goes
    // on behind the inserted text, so a colour that contains its own name is not replaced forever.
    for (const Json& color : colors)
        for (size_t at = 0; (at = place.find(color.Name(), at)) != std::string::npos; at += color.Text().size())
            place.replace(at, color.Name().size(), color.Text());
    return place;
}

Ptr<const Json> LoadPlaces(const std::string& source) {
    const std::string file = source + "/look/places.json";
    const Ptr<const Json> table = LoadJson(file);
    JsonWriter json;
    json.BeginObject();
    for (const Json& place : *table) {
        json.Name(place.Name());
        if (!place.Has("on")) {
            CopyJson(json, place);
            continue;
        }
        const Json& other = (*table)[place["on"].Text()];
        // Only one level is resolved: the other place is taken straight from the table, so it must
        // be complete there.
        if (!other.IsObject() || other.Has("on"))
            throw std::runtime_error(file + ": " + std::string(place.Name()) + ": \"on\" names no place of its own");
        json.Raw(Whole(place, other));
    }
    json.EndObject();
    return Json::Parse(json.Result());
}

}  // namespace content
