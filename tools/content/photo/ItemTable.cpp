/*
 * Builds the mesh and pose of a named thing from a JSON table. Make looks the thing up, lays the
 * palettes over each other and hands its shapes to Add, which adds geometry or, for a shape with
 * "use", goes through AddUsed to another entry's shapes and so back into Add. Placements multiply
 * on the way down, and a used piece works on its own copy of the palette, so its colours don't
 * leak back to its user. Unknown things, series and materials end in an exception.
 */
#include "tools/content/photo/ItemTable.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scenery/SceneryParts.h"
#include "engine/shapes/Shape.h"

namespace content {

using namespace engine;

namespace {

/// Whether one of "a|b|c" is the name, ignoring case.
bool IsOneOf(std::string_view list, std::string name) {
    // Only the name is lowered, so the list itself must be in lower case: "Yard" is found in
    // "yard|lamp", but not in "Yard|lamp".
    std::transform(name.begin(), name.end(), name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    for (size_t from = 0; from <= list.size();) {
        // The last entry has no bar behind it, so the end of the list stands in. For "a|b" the
        // second round gives to = 3, from becomes 4 and the loop ends.
        const size_t to = std::min(list.find('|', from), list.size());
        if (list.substr(from, to - from) == name) return true;
        from = to + 1;
    }
    return false;
}

// First mixes in a fixed grayish brown by `dull`, then scales each channel's distance from the
// gray of equal brightness. With gray 0.5 and strength 1.5, a channel of 0.6 becomes 0.65;
// strength 1 changes nothing.
Color Richer(Color c, float dull, float strength) {
    c = Lerp(c, Color::Rgb(0x756A66), dull);
    const float gray = 0.3f * c.r + 0.59f * c.g + 0.11f * c.b;
    const auto part = [&](float v) { return Clamp01((v - gray) * strength + gray); };
    return {part(c.r), part(c.g), part(c.b), 1};
}

uint8_t Share(float v) { return uint8_t(Clamp01(v) * 255 + 0.5f); }

}  // namespace

void ItemTable::Palette::Take(const Json& named) {
    // A colour that is there already is replaced, so the order of the calls decides which source
    // wins.
    for (const Json& color : named) colors[std::string(color.Name())] = ColorOf(color.Text());
}

const Json& ItemTable::Find(const std::string& name) const {
    // An item hides a piece of the same name.
    const Json& item = table["items"][name];
    const Json& found = item.IsNull() ? table["pieces"][name] : item;
    if (found.IsNull()) throw std::runtime_error("no thing is called " + name);
    return found;
}

std::vector<std::string> ItemTable::Names(std::string_view group) const {
    std::vector<std::string> names;
    for (const Json& item : table["items"])
        if (item["group"].Text() == group) names.emplace_back(item.Name());
    return names;
}

std::vector<std::string> ItemTable::NamesWithout(std::string_view group) const {
    std::vector<std::string> names;
    for (const Json& item : table["items"])
        if (item["group"].Text() != group) names.emplace_back(item.Name());
    return names;
}

ItemTable::Item ItemTable::Make(const std::string& name, const Variant& variant) const {
    const Json& thing = Find(name);
    const Json& series = table["series"][variant.series];
    if (series.IsNull() && !variant.series.empty()) throw std::runtime_error("no series is called " + variant.series);

    Palette palette;
    // From weakest to strongest: the table's colours, the thing's, the series', the variant's.
    // Rarity comes after them all and so changes the variant's colours too.
    palette.Take(table["palette"]);
    palette.Take(thing["pal"]);
    palette.Take(series["pal"]);
    for (const auto& [color, value] : variant.colors) palette.colors[color] = value;
    if (variant.rarity > 0) {
        const Json& rarity = table["rarities"][variant.rarity - 1];
        for (const char* color : {"main", "second", "grip", "blade", "metal"})
            palette.colors[color] = Richer(palette.colors[color], rarity["dull"].Float(), rarity["colour"].Float(1));
        // Set after the loop, so that the rarity's own metal stays as written instead of being
        // dulled with the rest.
        if (rarity["metal"].IsText()) palette.colors["metal"] = ColorOf(rarity["metal"].Text());
        palette.grain = rarity["grain"].Float(1);
    }

    Item item;
    for (const Json& shape : thing["shapes"]) Add(item, shape, {}, palette, variant);
    if (!series.IsNull()) AddPiece(item, thing, "sign", std::string(series["sign"].Text()), palette, variant);
    else if (!variant.sign.empty()) AddPiece(item, thing, "sign", variant.sign, palette, variant);
    item.pose.fitted = item.mesh.vertices.size();  // what rarity adds changes nothing about the size in the tile
    const int rarity = variant.rarity;
    // Decorations pile up: rarity 5 has carving and band, 7 has carving, band, gem and strip.
    // Rarity 8 drops the carving and takes the star gem.
    if (rarity >= 4 && rarity < 8) AddPiece(item, thing, "mark", "carving", palette, variant);
    if (rarity >= 5) AddPiece(item, thing, "band", "band", palette, variant);
    if (rarity >= 6) AddPiece(item, thing, "gem", rarity >= 8 ? "star gem" : "gem", palette, variant);
    if (rarity >= 7) AddPiece(item, thing, "tag", "playbill strip", palette, variant);

    if (thing["tilt"].IsList()) item.pose.tilt = Vec3Of(thing["tilt"]);
    item.pose.scale = thing["scale"].Float(1);
    return item;
}

void ItemTable::AddPiece(Item& item, const Json& thing, const char* socket, const std::string& piece, const Palette& palette,
                         const Variant& variant) const {
    static const Json nothing{};
    for (const Json& place : thing["sockets"][socket]) AddUsed(item, piece, nothing, ShapePlace(place), palette, variant);
}

void ItemTable::AddUsed(Item& item, const std::string& name, const Json& with, const Mat4& place, const Palette& palette,
                        const Variant& variant) const {
    const Json& piece = Find(name);
    Palette own = palette;
    own.Take(piece["pal"]);
    for (const Json& color : with) {
        const std::string_view value = color.Text();
        // "$main" is looked up in the user's palette, not in `own`, where the piece's colours may
        // already have replaced it.
        const auto from = value.starts_with('$') ? palette.colors.find(std::string(value.substr(1))) : palette.colors.end();
        own.colors[std::string(color.Name())] = from != palette.colors.end() ? from->second : ColorOf(value);
    }
    for (const Json& shape : piece["shapes"]) Add(item, shape, place, own, variant);
}

void ItemTable::Add(Item& item, const Json& shape, const Mat4& place, const Palette& palette, const Variant& variant) const {
    // A thing without a series counts as "none", so a shape can list "none" to appear on plain
    // things.
    if (shape["series"].IsText() && !IsOneOf(shape["series"].Text(), variant.series.empty() ? "none" : variant.series)) return;
    // Both ends belong to the range: "from" 3 and "upto" 5 show the shape at 3, 4 and 5.
    if (variant.rarity < shape["from"].Int(0) || variant.rarity > shape["upto"].Int(99)) return;
    const auto add = [&](const Mat4& own) {
        if (shape["use"].IsText()) {
            std::string used(shape["use"].Text());
            // The garnish "onion" turns the piece "garnish" into "onion bits"; without one, the
            // piece "garnish" itself is used.
            if (used == "garnish" && !variant.garnish.empty()) used = variant.garnish + " bits";
            AddUsed(item, used, shape["with"], place * own, palette, variant);
            return;
        }
        AddShape(item.mesh, shape, place * own, [&](std::string_view name) {
            const Json& material = table["materials"][name];
            const std::string_view color = material["colour"].Text();
            const auto named = color.starts_with('$') ? palette.colors.find(std::string(color.substr(1))) : palette.colors.end();
            if (material.IsNull() || (color.starts_with('$') && named == palette.colors.end()))
                throw std::runtime_error("no material or colour is called " + std::string(name));
            const auto own = variant.colors.find(std::string(name));
            // A palette colour wins; a variant's colour under the material's own name counts only
            // where the material doesn't refer to the palette with "$".
            Color c = named != palette.colors.end() ? named->second : own != variant.colors.end() ? own->second : ColorOf(color);
            const float darker = material["mul"].Float(1);
            c = {c.r * darker, c.g * darker, c.b * darker, 1};
            // Glow, grain, shine: Shade in Photographer.cpp reads the bytes in this order.
            return ShapeSurface{c.Packed(),
                                {Share(material["glow"].Float()), Share(material["grain"].Float(0.4f) * palette.grain),
                                 Share(material["shine"].Float()), 0}};
        });
    };
    add(ShapePlace(shape));
    if (shape["mirror"].Bool()) add(Mirrored(ShapePlace(shape)));
}

}  // namespace content
