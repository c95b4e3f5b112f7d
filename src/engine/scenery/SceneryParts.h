#pragma once

#include <deque>
#include <string_view>
#include <variant>

#include "engine/base/Pixels.h"
#include "engine/scenery/Painter.h"
#include "engine/scenery/PaperSheet.h"

namespace engine {

class Json;
class Scenery;

Color ColorOf(std::string_view rrggbb);  // "#rrggbb"; white when it is none
Vec3 Vec3Of(const Json& list);

struct PaperColors {
    Color foot, top, edge;
    PaperColors() = default;
    PaperColors(Color foot, Color top, Color edge) : foot(foot), top(top), edge(edge) {}
    explicit PaperColors(Color all) : PaperColors(all, all, all) {}
    /// ["#foot", "#top", "#edge"]; without an edge the top's colour.
    explicit PaperColors(const Json& list, size_t first = 0);
};

/// How a sheet takes part in the scene's light.
enum class Paper : uint8_t {
    Near,
    Backdrop,  // near, but out of the light's way: throws no shadow
    Far,       // cards of the background keep their colour and take no shadow
    Shining,   // panes, moon and sun
};

/// Gathers sheets, glows and mist, and makes few meshes of them: all that share a material become one.
///
/// Gathering needs no renderer and happens on a thread of its own; the drawing thread then makes piece after piece.
class SceneryParts {
public:
    SceneryParts();

    void Add(PaperSheet sheet, const PaperColors& colors, const Mat4& place, Paper paper = Paper::Near, float fog = 1);
    /// A bank of mist, nothing where it meets the ground.
    void Mist(Vec3 foot, Vec2 size, Color color, float alpha);
    /// A spot of light in the air.
    void Glow(Vec3 place, float size, Color color, float alpha);
    /// For spots that face the camera; one that doesn't shine hides a little, like snow.
    Material SpotMaterial(bool shines) const;
    /// Light that lies on the ground.
    void Pool(Vec3 place, Vec2 size, Color color, float alpha);

    /// The mesh that gathers everything of this material.
    MeshData& Into(const Material& material, bool still = true);
    using Picture = std::variant<Pixels, Painter::Painting>;
    /// For materials of these parts; the renderer's own texture takes its place when it is made.
    Texture Keep(Picture picture);

    /// What is added from now on belongs to a tree of the scenery, by its number; none: to nobody.
    static constexpr int NoTree = -1;
    void SetTree(int number) { tree = number; }

    /// Makes the next picture or mesh of what was gathered. False: there is nothing left.
    bool MakeNext(Scenery& scenery, Renderer& renderer);

private:
    struct Part {
        Material material;
        MeshData mesh;
        bool still, apart;  // apart: mist is sorted by depth, so each bank stays a mesh of its own
        int tree;
    };

    std::deque<Part> parts;
    int tree = NoTree;
    std::vector<Picture> pictures;
    Texture glowPicture, mistPicture;
};

}  // namespace engine
