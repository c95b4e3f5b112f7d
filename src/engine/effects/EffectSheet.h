#pragma once

#include "engine/record/Type.h"
#include "engine/render/Renderer.h"

namespace engine {

class World;

/// White shapes that effects are made of; colours come at run time.
enum class EffectShape : int32_t {
    Glow,
    Spark,
    Ring,
    Crescent,
    Star,
    Smoke,
    Flame,
    Shard,
    Plus,
    Arrow,
    Rune,
    Disc,
    Bar,
    Leaf,
    Bubble,
    Beam
};
const EnumType* EnumNames(const EffectShape*);

/// All shapes in one picture, drawn from formulas, so that a hundred effects take a few draw calls.
class EffectSheet {
public:
    explicit EffectSheet(World&) {}
    EffectSheet(const EffectSheet&) = delete;
    ~EffectSheet();

    Texture Get(Renderer& renderer);
    static Rect PartOf(EffectShape shape);  // shares of the picture
    static Pixels Draw();

private:
    Renderer* _renderer = nullptr;
    Texture _texture;
};

/// What effects are drawn with, by how they lie and shine. Things of one kind share a mesh.
struct EffectLook {
    bool shines = false;  // adds light; else covers like paper
    bool lies = false;    // in its own plane; else it faces the camera
};

class SceneItems;

/// Adds single shapes to a frame's picture.
class EffectBrush {
public:
    EffectBrush(SceneItems& items, World& world, EffectLook look);
    /// Facing the camera. `turn` is in radians.
    void Add(EffectShape shape, Vec3 place, Vec2 size, Color color, float turn = 0);
    /// In the plane of `right` and `up`, which are as long as half of the shape.
    void Add(EffectShape shape, Vec3 place, Vec3 right, Vec3 up, Color color);
    /// A piece of a ribbon, without a shape of its own.
    void AddBand(const Vec3 (&corners)[4], const Color (&colors)[4]);

private:
    void AddCorners(const Rect& part, const Vec3 (&places)[4], const Vec3 (&offsets)[4], const uint32_t (&colors)[4]);
    MeshData& _mesh;
};

}  // namespace engine
