/*
 * Photographs posters and writes each as a JPEG. A poster names a ground, the two are merged into
 * one place, and that place is shot together with large models of items. The maker and the command
 * share TakePosters: the maker passes no names and gets the posters that aren't waiting, the
 * command can ask for posters by name. All drawing happens inside InStudio, with one target used
 * for one poster after the other.
 */
#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/draw/Colors.h"
#include "tools/content/media/MediaFile.h"
#include "tools/content/photo/ItemTable.h"
#include "tools/content/scenery/PlaceShot.h"
#include "tools/content/scenery/Studio.h"

using namespace engine;

namespace content {
namespace {

// Copies a parsed value to the writer, calling itself for what lists and objects contain. A
// member's name has to be written before its value, which is why the recursion gets the writer
// that Name returns. What is left for the default are numbers, all written as doubles.
void Put(JsonWriter& out, const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::List:
            out.BeginList();
            for (const Json& element : value) Put(out, element);
            out.EndList();
            break;
        case Json::Kind::Object:
            out.BeginObject();
            for (const Json& member : value) Put(out.Name(member.Name()), member);
            out.EndObject();
            break;
        case Json::Kind::Text:
            out.Text(value.Text());
            break;
        case Json::Kind::Bool:
            out.Bool(value.Bool());
            break;
        case Json::Kind::Null:
            out.Null();
            break;
        default:
            out.Double(value.Double());
    }
}

/// A poster laid over its ground: what stands there stays, every other member is the poster's. The ground's own cast goes home.
Ptr<const Json> Over(const Json& ground, const Json& poster) {
    // Members under these names are joined, the ground's elements before the poster's. Under other
    // names the poster's value replaces the ground's.
    constexpr std::string_view Together[] = {"props", "items", "glow", "lamps", "pools", "hang", "near", "mists", "motes"};
    const auto isAdded = [&](std::string_view name) { return std::ranges::find(Together, name) != std::end(Together); };
    JsonWriter out;
    out.BeginObject();
    for (const std::string_view name : Together) {
        // A name that neither side has is left out, rather than written as an empty list.
        if (!ground.Has(name) && !poster.Has(name)) continue;
        // Single values can't be joined, so the poster's wins: 40 on the ground and 10 on the
        // poster give 10.
        if (!ground[name].IsList() && !poster[name].IsList()) {  // a single number of motes
            Put(out.Name(name), poster.Has(name) ? poster[name] : ground[name]);
            continue;
        }
        out.Name(name).BeginList();
        for (const Json* list : {&ground[name], &poster[name]})
            for (const Json& element : *list) Put(out, element);
        out.EndList();
    }
    // Skips what the poster has, because the next loop writes that. Each name is thus written
    // once. A cast can only come from the poster.
    for (const Json& member : ground)
        if (!isAdded(member.Name()) && !poster.Has(member.Name()) && member.Name() != "cast") Put(out.Name(member.Name()), member);
    for (const Json& member : poster)
        if (!isAdded(member.Name())) Put(out.Name(member.Name()), member);
    return Json::Parse(out.EndObject().Result());
}

/// Things of the bag as large as people: [name, x, y, z, size, [pitch, yaw, roll], {colours, series, rarity}].
class Things {
public:
    // Makes one mesh per entry. In the seventh element, series and rarity are set apart and every
    // other member is taken as the name of a part with its colour. The angles are stored as pitch,
    // yaw, roll but multiplied as yaw, pitch, roll, hence the indices 1, 0, 2.
    Things(Renderer& draw, const ItemTable& table, const Json& list) : draw(draw) {
        for (const Json& entry : list) {
            Variant variant;
            for (const Json& look : entry[6])
                if (look.Name() == "series") variant.series = std::string(look.Text());
                else if (look.Name() == "rarity") variant.rarity = look.Int();
                else variant.colors[std::string(look.Name())] = ColorOf(look.Text());
            const ItemTable::Item item = table.Make(std::string(entry[0].Text()), variant);
            const Json& turn = entry[5];
            const Quat side =
                AxisAngle({0, 1, 0}, turn[1].Float()) * AxisAngle({1, 0, 0}, turn[0].Float()) * AxisAngle({0, 0, 1}, turn[2].Float());
            const float size = entry[4].Float();
            items.push_back({draw.CreateMesh(item.mesh),
                             Mat4::Compose({entry[1].Float(), entry[2].Float(), entry[3].Float()}, side, {size, size, size}),
                             nullptr,
                             {},
                             false});
        }
    }
    // The meshes belong to this object, so it has to live until the picture is taken.
    ~Things() {
        for (const DrawItem& item : items) draw.Release(item.mesh);
    }
    // A copy would release the same meshes a second time.
    Things(const Things&) = delete;

    Renderer& draw;
    std::vector<DrawItem> items;
};

void TakePosters(const std::string& source, const std::string& output, Arguments only) {
    constexpr int Width = 1280, Height = 720, Quality = 3;  // 1 is the best
    const auto book = LoadJson(source + "/look/posters.json"), places = LoadJson(source + "/look/places.json"),
               shapes = LoadJson(source + "/look/figures.json"), items = LoadJson(source + "/look/items.json");
    const ItemTable table(*items);
    const ModelMaker models(source);
    InStudio([&](Renderer& draw) {
        const Target target = draw.CreateTarget(Width, Height);
        for (const Json& poster : (*book)["posters"]) {
            const std::string name(poster.Name());
            // Without names, a poster is left out if its name starts with one of the texts in
            // "waits". A poster asked for by name is made even if it waits.
            const bool isWanted =
                only.empty() ? std::ranges::none_of((*book)["waits"], [&](const Json& series) { return name.starts_with(series.Text()); })
                             : std::ranges::find(only, name) != only.end();
            if (!isWanted) continue;
            if (poster.Has("size")) continue;  // backs of cards are drawn with their decks
            const std::string_view on = poster["on"].Text();
            // A ground in the poster book goes before a place of the same name.
            const Json& ground = (*book)["grounds"].Has(on) ? (*book)["grounds"][on] : (*places)[on];
            if (!ground.IsObject()) throw std::runtime_error("look/posters.json: there is no ground " + std::string(on));
            const auto place = Over(ground, poster);
            // This may run twice, first with a renderer that only records and then with the real
            // one. Meshes made by one mean nothing to the other, so things and shot are built anew
            // from the renderer passed in. That parameter hides the ground's name, which is also
            // called on.
            const Pixels picture = Photographed(draw, [&](Renderer& on) {
                const Things things(on, table, (*place)["items"]);
                // The cast to float matters: 1280 / 720 in whole numbers would be 1 instead of
                // about 1.78.
                return PlaceShot(on, models, *place, *shapes).Take(target, float(Width) / Height, {}, things.items);
            });
            MediaFile file(output + "/" + name + ".jpg", "mjpeg");
            const int track = file.AddPictures("mjpeg", Quality, Width, Height, 1);
            file.Begin();
            file.Write(track, picture);
            file.End();
        }
        draw.Release(target);
    });
}

const Maker posters("poster",
                    {"look/posters.json", "look/places.json", "look/figures.json", "look/items.json", "look/poses.json",
                     "data/models.json"},
                    [](const std::string& source, const std::string& output) { TakePosters(source, output, {}); });

// Names after the two folders choose posters; with none, the choice is the same as the maker's.
const Command photograph("posters", "SOURCE FOLDER [POSTER...]", "photographs posters, to look at them after a change",
                         [](Arguments given) {
                             if (given.size() < 2) throw std::runtime_error("expected the folder of sources and one for the pictures");
                             std::filesystem::create_directories(given[1]);
                             TakePosters(given[0], given[1], given.subspan(2));
                             return 0;
                         });

}  // namespace
}  // namespace content
