/*
 * Collects geometry by material and later turns it into renderer objects in small steps. While
 * gathering, a texture is only a number in the list of pictures, so no renderer is needed.
 * MakeNext then makes one thing a call: first the pictures, then the swarms, then the gathered
 * meshes. It swaps picture numbers for real textures on the way, and the sizes of the scenery's
 * own lists tell it how far it has come.
 */
#include "engine/scenery/SceneryParts.h"

#include <algorithm>
#include <charconv>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Scenery.h"

namespace engine {
namespace {

/// Things move in front of this depth; light behind it can be kept with what stands.
constexpr float BehindAll = -3;

Pixels GlowPicture() {
    constexpr int Side = 128;
    Pixels picture(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            // Pixel centres are mapped to -1..1, so `far` is about 0 in the middle and 1 at the
            // rim. In the corners it exceeds 1, and without the clamp a negative number would be
            // raised to a broken power.
            const float far = Length(Vec2{float(x) + 0.5f, float(y) + 0.5f} * (2.0f / Side) - Vec2{1, 1});
            uint8_t* to = picture.At(x, y);
            to[0] = to[1] = to[2] = 255;
            to[3] = uint8_t(255 * exact::Pow(std::max(1 - far, 0.0f), 2.2f) + 0.5f);
        }
    return picture;
}

Pixels MistPicture() {
    constexpr int Width = 128, Height = 64;
    Pixels picture(Width, Height);
    for (int y = 0; y < Height; ++y)
        for (int x = 0; x < Width; ++x) {
            const float u = float(x) / (Width - 1), v = float(y) / (Height - 1);
            uint8_t* to = picture.At(x, y);
            to[0] = to[1] = to[2] = 255;
            // The sine fades the bank at top and bottom, and the last factor fades a fifth of the
            // width at each side: u = 0.1 gives half. At v = 1 rounding can push the sine just
            // below 0, hence the clamp before the power.
            to[3] = uint8_t(255 * exact::Pow(std::max(exact::Sin(Pi * v), 0.0f), 1.6f) * std::min(1.0f, std::min(u, 1 - u) * 5) + 0.5f);
        }
    return picture;
}

Color With(Color color, float alpha) { return {color.r, color.g, color.b, alpha}; }

}  // namespace

Color ColorOf(std::string_view text) {
    uint32_t value = 0xFFFFFF;
    if (text.size() == 7 && text[0] == '#') std::from_chars(text.data() + 1, text.data() + 7, value, 16);
    return Color::Rgb(value);
}

Vec3 Vec3Of(const Json& list) { return {list[0].Float(), list[1].Float(), list[2].Float()}; }

// The edge may fall back on `top` because members are set in the order of their declaration, and
// top comes before edge.
PaperColors::PaperColors(const Json& list, size_t first)
    : foot(ColorOf(list[first].Text())),
      top(ColorOf(list[first + 1].Text())),
      edge(list[first + 2].IsText() ? ColorOf(list[first + 2].Text()) : top) {}

SceneryParts::SceneryParts() : glowPicture(Keep(GlowPicture())), mistPicture(Keep(MistPicture())) {}

Texture SceneryParts::Keep(Picture picture) {
    pictures.push_back(std::move(picture));
    // Numbers start at 1: the glow gets 1, the mist 2, and MakeNext subtracts 1 to find the
    // picture.
    return {uint32_t(pictures.size())};
}

// The reference outlives later additions, as a deque does not move its elements when it grows at
// the end. Light and solid sheets never mix, since the whole material has to match, and so does
// the current tree.
MeshData& SceneryParts::Into(const Material& material, bool still) {
    for (Part& part : parts)
        if (!part.apart && part.still == still && part.tree == tree && part.material == material) return part.mesh;
    return parts.emplace_back(Part{material, {}, still, false, tree}).mesh;
}

// Each step away from Near takes something off: Backdrop loses its shadow, Far also its rim and
// the shadows on it, and Shining the fog as well, whatever `fog` says.
void SceneryParts::Add(PaperSheet sheet, const PaperColors& colors, const Mat4& place, Paper paper, float fog) {
    sheet.foot = colors.foot;
    sheet.top = colors.top;
    sheet.edge = colors.edge;
    Material material;
    material.fog = fog;
    material.rimShare = 0.35f;
    if (paper != Paper::Near) material.castsShadow = false;
    if (paper == Paper::Far || paper == Paper::Shining) {
        material.rimShare = 0;
        material.takesShadow = false;
    }
    if (paper == Paper::Shining) {
        material.fog = 0;
        sheet.glow = std::max(sheet.glow, 0.92f);
    }
    AddSheet(Into(material), sheet, place);
}

void SceneryParts::Mist(Vec3 foot, Vec2 size, Color color, float alpha) {
    Material material;
    material.texture = mistPicture;
    material.queue = Queue::Glass;
    material.lit = false;
    material.twoSided = true;
    material.fog = 0;
    // Mist belongs to no tree, even while one is set, so it never fades with it. A bank at z = -5
    // counts as still, one at -3 does not.
    Part& part = parts.emplace_back(Part{material, {}, foot.z < BehindAll, true, NoTree});
    AddQuad(part.mesh, size, With(color, alpha), Mat4::Compose({foot.x, foot.y + size.y / 2, foot.z}, {}, {1, 1, 1}));
}

static Material Light(Texture picture) {
    Material material;
    material.texture = picture;
    material.queue = Queue::Overlay;
    material.lit = false;
    material.additive = true;
    material.fog = 0;
    return material;
}

Material SceneryParts::SpotMaterial(bool shines) const {
    Material material = Light(glowPicture);
    material.faceCamera = true;
    material.additive = shines;
    return material;
}

void SceneryParts::Glow(Vec3 place, float size, Color color, float alpha) {
    AddSpot(Into(SpotMaterial(true), place.z < BehindAll), place, {size, size}, With(color, alpha));
}

void SceneryParts::Pool(Vec3 place, Vec2 size, Color color, float alpha) {
    AddQuad(Into(Light(glowPicture)), size, With(color, alpha), Mat4::Compose(place, AxisAngle({1, 0, 0}, -90), {1, 1, 1}));
}

bool SceneryParts::MakeNext(Scenery& scenery, Renderer& renderer) {
    // Textures have to be complete before the first mesh, because `add` below looks them up by
    // number.
    if (const size_t next = scenery.textures.size(); next < pictures.size()) {
        Picture& picture = pictures[next];
        if (auto* painting = std::get_if<Painter::Painting>(&picture)) {
            scenery.textures.push_back(renderer.PaintTexture(std::move(painting->list), painting->width, painting->height));
        } else scenery.textures.push_back(renderer.CreateTexture(std::get<Pixels>(picture)));
        picture = {};  // a painted ground is large
        return true;
    }
    const auto add = [&](Material material, const MeshData& mesh, bool still) -> Material& {
        if (material.texture) material.texture = scenery.textures[material.texture.id - 1];
        // Items and trees keep pointers to this copy. They stay good because the scenery's
        // materials are a deque that only grows at its end.
        Material& kept = scenery.materials.emplace_back(material);
        scenery.items.push_back({renderer.CreateMesh(mesh), {}, &kept, {}, still});
        return kept;
    };
    // Swarms come first, so that the scenery finds their meshes again.
    if (const size_t next = scenery.items.size(); next < scenery.swarms.size()) {
        Swarm& swarm = scenery.swarms[next];
        add(SpotMaterial(swarm.shines), swarm.At(0), false);
        return true;
    }
    while (!parts.empty() && parts.front().mesh.indices.empty()) parts.pop_front();
    if (parts.empty()) return false;
    // `part` refers to the front of the queue, so it is removed only after its mesh is made and
    // its material is noted with the tree.
    const Part& part = parts.front();
    Material& material = add(part.material, part.mesh, part.still);
    if (part.tree != NoTree) scenery.trees[size_t(part.tree)].materials.push_back(&material);
    parts.pop_front();
    return true;
}

}  // namespace engine
