/*
 * Makes a small model for each weapon type in the item data, placed so that it can hang on a
 * figure's socket. Make turns the type into a shape and a series, gets the mesh from ItemTable,
 * mirrors it if asked, and lets PartOf copy it once per hand with colours gathered in one shared
 * palette. The checker and the maker at the end both go through Types and Make: one collects
 * faults, the other writes a file per type.
 */
#include "tools/content/model/HeldThings.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <stdexcept>

#include "engine/render/Renderer.h"
#include "engine/scenery/SceneryParts.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/photo/ItemTable.h"

namespace content {

using namespace engine;

namespace {

constexpr int NormalWeapon = 1;  // kind of a row

/// A blade that points away from the figure when one sees its good side.
void Flip(MeshData& mesh) {
    for (Vertex& v : mesh.vertices) v.position.x = -v.position.x, v.normal.x = -v.normal.x;
    // Mirroring turns each triangle's winding round; swapping two corners turns it back, so that
    // the outside stays the outside.
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) std::swap(mesh.indices[i + 1], mesh.indices[i + 2]);
}

/// One part that throws a shadow, in colours of the costume's own palette.
ModelPart PartOf(const MeshData& mesh, std::string_view hand, const Mat4& place, Quat turn, Costume& costume) {
    ModelPart part;
    part.name = hand;
    for (const Vertex& v : mesh.vertices) {
        const Costume::Surface surface{v.color, v.surface};
        auto at = std::ranges::find_if(costume.palette, [&](const Costume::Surface& known) {
            // Colour and surface must both match to share an entry. All hands use the same mesh,
            // so the second one finds everything in the palette and adds nothing.
            return known.color == surface.color && known.surface == surface.surface;
        });
        if (at == costume.palette.end()) at = costume.palette.insert(at, surface);
        const auto share = [](float n) { return int8_t(std::lround(n * 127)); };
        // Turned but not scaled: the size is the same along all axes, so it can't tilt a normal.
        const Vec3 normal = Rotate(turn, v.normal);
        // The model has no bones of its own, so every vertex names number 0.
        part.vertices.push_back(
            {place.Point(v.position), {share(normal.x), share(normal.y), share(normal.z)}, 0, uint32_t(at - costume.palette.begin())});
    }
    part.indices.assign(mesh.indices.begin(), mesh.indices.end());
    return part;
}

}  // namespace

HeldThings::HeldThings(const std::string& source)
    : table(LoadJson(source + "/look/held.json")),
      items(LoadJson(source + "/look/items.json")),
      rows(LoadJson(source + "/data/ItemBalanceData.json")) {}

std::vector<int> HeldThings::Types() const {
    std::vector<int> types;
    for (const Json& row : (*rows)["itemDataMap"])
        if (row["kindType"].Int() == NormalWeapon) types.push_back(row["itemType"].Int());
    return types;
}

Model HeldThings::Make(int itemType) const {
    constexpr int Series = 10, Carved = 4;  // neither dull nor decked out, as pictures are that tell no rarity
    const Json& row = (*rows)["itemDataMap"][std::to_string(itemType)];
    // Shapes count from 1, and the last digit of the type gives the series: 23 leads to index 2,
    // while 20 gives -1 and leaves the variant without one.
    const int shape = row["shapeType"].Int() - 1, series = itemType % Series - 1;
    if (shape < 0 || size_t(shape) >= (*table)["shapes"].size())
        throw std::runtime_error("nobody can hold an item of type " + std::to_string(itemType));
    const Json& way = (*table)["shapes"][size_t(shape)];

    Variant variant;
    // Raises low rarities to 4 and keeps higher ones.
    variant.rarity = std::max(row["minRarity"].Int(), Carved);
    if (series >= 0 && size_t(series) < (*items)["series"].size()) variant.series = (*items)["series"][size_t(series)].Name();
    MeshData mesh = ItemTable(*items).Make(std::string(way.Name()), variant).mesh;
    if (way["flip"].Bool()) Flip(mesh);

    const float size = way["size"].Float(1);
    const Quat turn = Euler(Vec3Of(way["grip"])) * Euler({0, way["roll"].Float(), 0});
    // The point `at` moves to the origin first, so size and turn work around it: it ends at the
    // socket itself. The roll about the long axis comes before the grip.
    const Mat4 place = Mat4::Compose({}, turn, {size, size, size}) * Mat4::Compose(-Vec3Of(way["at"]), {}, {1, 1, 1});
    Model model;
    model.name = std::to_string(itemType);
    Costume& costume = model.costumes.emplace_back();
    for (const Json& hand : way["hands"]) {
        // The number is taken before the part is added, so it points at the new one.
        costume.parts.push_back(uint16_t(model.parts.size()));
        model.parts.push_back(PartOf(mesh, hand.Text(), place, turn, costume));
    }
    model.states.emplace_back().name = "stay1";
    return model;
}

namespace {

const Checker hands("things in hands", [](const std::string& source) {
    std::vector<std::string> faults;
    const HeldThings things(source);
    const auto figures = LoadJson(source + "/look/figures.json");
    for (const int type : things.Types()) {
        const std::string place = "look/held.json: item " + std::to_string(type) + ": ";
        // Caught for each type, so one bad item doesn't hide the faults of the rest.
        try {
            const Model thing = things.Make(type);
            // Writes the model and reads it back, to prove that the format can hold it.
            if (!Model::Read(thing.Write())) faults.push_back(place + "its model can't be read");
            for (const ModelPart& part : thing.parts)
                if (!(*figures)["sockets"].Has(part.name)) faults.push_back(place + "no figure has a socket " + std::string(part.name));
        } catch (const std::exception& fault) {
            faults.push_back(place + fault.what());
        }
    }
    return faults;
});

const Maker held("held", {"look/held.json", "look/items.json", "data/ItemBalanceData.json"},
                 [](const std::string& source, const std::string& output) {
                     const HeldThings things(source);
                     std::filesystem::create_directories(output);
                     // Nothing is caught here: the first type that can't be made ends the run, and
                     // files written before it stay.
                     for (const int type : things.Types())
                         WriteFile(output + "/" + std::to_string(type) + ".model", things.Make(type).Write());
                 });

}  // namespace
}  // namespace content
