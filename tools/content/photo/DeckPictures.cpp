// Backs of the cards that players draw, and the tables that say which draw has which.

#include <stdexcept>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/draw/Colors.h"
#include "tools/content/photo/ItemTable.h"

namespace content {
namespace {

using namespace engine;

constexpr int ThingSide = 300;

// Unlike the names of model files, these keep a mark between words: "big box" becomes "big-box".
std::string FileName(std::string_view name) {
    std::string file(name);
    for (char& c : file)
        if (c == ' ') c = '-';
    return file;
}

// A t of 0 gives a and 1 gives b. The result is opaque, whatever the alpha of the two.
Color Mixed(Color a, Color b, float t) { return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, 1}; }

/// A star with four points.
Path Star(Vec2 at, float radius) {
    // The outline goes in turn from a tip to an inner corner. With a radius of 11 the inner
    // corners lie 2.64 from the middle in both directions, which makes the points slender.
    const float waist = radius * 0.24f;
    return Path::Polygon({{at.x, at.y - radius},
                          {at.x + waist, at.y - waist},
                          {at.x + radius, at.y},
                          {at.x + waist, at.y + waist},
                          {at.x, at.y + radius},
                          {at.x - waist, at.y + waist},
                          {at.x - radius, at.y},
                          {at.x - waist, at.y - waist}});
}

// Paints from back to front, as each layer covers the middle of the one before: gold rim, dark
// line, field in the deck's colour, glow, stars and at last the thing itself.
Pixels Draw(const Json& deck, Vec2 size, const ItemTable& things) {
    // Everything below is measured in the card's own units, while the canvas has twice as many
    // pixels each way.
    constexpr float Scale = 2;
    Canvas canvas(int(size.x * Scale), int(size.y * Scale), Scale);
    const Color own = ColorOf(deck["colour"].Text()), gold = ColorOf("#c99a54"), dark = ColorOf("#12142c");
    const auto box = [size](float inset, float radius) {
        return Path::Box({inset, inset, size.x - 2 * inset, size.y - 2 * inset}, radius);
    };
    canvas.Fill(box(0, 11), Paint::Line({0, 0}, {0, size.y}, {{0, Mixed(gold, {1, 1, 1, 1}, 0.22f)}, {1, Mixed(gold, dark, 0.3f)}}));
    canvas.Fill(box(8, 6), Mixed(own, dark, 0.55f));
    canvas.Fill(box(11, 5), Paint::Line({0, 0}, {0, size.y}, {{0, own}, {1, Mixed(own, dark, 0.35f)}}));
    canvas.Glow({size.x / 2, size.y / 2}, {size.x * 0.5f, size.y * 0.42f}, Color{1, 0.86f, 0.6f, 0.28f});
    // Mirrors one star into all four corners. Its tips reach 11 from its middle, so at 26 from the
    // side it stays 4 inside the coloured field.
    for (const float x : {26.0f, size.x - 26})
        for (const float y : {28.0f, size.y - 28}) canvas.Fill(Star({x, y}, 11), gold);
    Variant variant;
    variant.series = std::string(deck["series"].Text());
    const ItemTable::Item item = things.Make(std::string(deck["thing"].Text()), variant);
    // A square fitted to the width and centred: on a card 200 wide it measures 172 and starts at
    // 14.
    const float side = size.x * 0.86f;
    canvas.Draw(Photograph(item.mesh, item.pose, ThingSide), {(size.x - side) / 2, (size.y - side) / 2, side, side});
    return canvas.ToPixels();
}

const Maker decks("deck", {"look/decks.json", "look/items.json"}, [](const std::string& source, const std::string& output) {
    const Ptr<const Json> table = LoadJson(source + "/look/decks.json"), items = LoadJson(source + "/look/items.json");
    const ItemTable things(*items);
    const Vec2 size{(*table)["size"][0].Float(), (*table)["size"][1].Float()};

    JsonWriter backs("\n"), icons("\n");
    backs.BeginObject().Name("defaultTexturePath").Text("deck/others.png").Name("datas").BeginList();
    icons.BeginObject().Name("defaultSpriteName").Text("parcel").Name("datas").BeginList();
    // Serves decks and the rows under "icons" alike, with one entry for each draw. A thing "big
    // box" that has sockets gets "big-box-yard-4", otherwise "big-box".
    const auto icon = [&](const Json& row) {
        const std::string_view thing = row["thing"].Text();
        const bool hasForms = (*items)["items"][thing]["sockets"].IsObject();  // then there is no plain picture of it
        for (const Json& draw : row["draws"])
            icons.BeginObject()
                .Name("type")
                .Int(draw.Int())
                .Name("spriteName")
                .Text(FileName(thing) + (hasForms ? "-yard-4" : ""))
                .EndObject();
    };
    for (const Json& deck : (*table)["decks"]) {
        const std::string file = std::string(deck["name"].Text()) + ".png";
        // A picture that can't be written stops everything before the tables are written, so no
        // new table names a back that failed.
        if (!WritePng(Draw(deck, size, things), output + "/" + file)) throw std::runtime_error(file + ": can't be written");
        // Several draws can share one back, so the picture is made once and named in a row for
        // each of them.
        for (const Json& draw : deck["draws"])
            backs.BeginObject().Name("type").Int(draw.Int()).Name("texturePath").Text("deck/" + file).EndObject();
        icon(deck);
    }
    // These draws get an icon but no row among the backs.
    for (const Json& row : (*table)["icons"]) icon(row);
    backs.EndList().EndObject();
    icons.EndList().EndObject();
    WriteFile(output + "/GotchaAskPopupTextureTable.json", backs.Result());
    WriteFile(output + "/GotchaIconTable.json", icons.Result());
});

}  // namespace
}  // namespace content
