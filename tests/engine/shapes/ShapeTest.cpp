#include "engine/shapes/Shape.h"

#include <gtest/gtest.h>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"

using namespace engine;

namespace {

MeshData Make(const char* json, bool mirrored = false) {
    const auto shape = Json::Parse(json);
    MeshData mesh;
    const Mat4 place = ShapePlace(*shape);
    AddShape(mesh, *shape, mirrored ? Mirrored(place) : place, [](std::string_view) { return ShapeSurface(); });
    return mesh;
}

/// What the triangles enclose: right only when all of them are there and look outwards.
float Volume(const MeshData& mesh) {
    float sum = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vec3 a = mesh.vertices[mesh.indices[i]].position, b = mesh.vertices[mesh.indices[i + 1]].position,
                   c = mesh.vertices[mesh.indices[i + 2]].position;
        sum += Dot(a, Cross(b, c)) / 6;
    }
    return sum;
}

}  // namespace

TEST(Shape, BodiesAreClosedAndLookOutwards) {
    struct {
        const char* json;
        float volume;
    } cases[] = {
        {R"({"kind":"box","size":[2,3,1],"round":0,"at":[5,1,2],"rot":[20,70,10]})", 6},
        {R"({"kind":"box","size":[1,1,1],"round":0,"taper":[0,1]})", 0.5f},
        // Along every edge a bevel takes 0.1 * 0.1 / 2, which at the corners would be counted twice: 1 - 12 * 0.004 - 8 * 0.000833.
        {R"({"kind":"box","size":[1,1,1],"round":0.1})", 0.945333f},
        // A square pyramid and prism: a circle of four sides with radius 1 has the area 2.
        {R"({"kind":"lathe","profile":[[0,0],[1,0],[0,3]],"sides":4})", 2},
        {R"({"kind":"lathe","profile":[[0,3],[1,0],[0,0]],"sides":4})", 2},  // the same, told from above
        {R"({"kind":"lathe","profile":[[0,0],[1,0],[1,1],[0,1]],"sides":4,"squash":0.5})", 1},
        {R"({"kind":"cylinder","size":[1,2],"round":0,"sides":4})", 4},
        {R"({"kind":"plate","points":[[0,0],[0,2],[1,2],[1,1],[2,1],[2,0]],"thick":0.5})", 1.5f},  // clockwise
        {R"({"kind":"plate","points":[[0,0],[2,0],[2,2],[0,2]],"thick":0.5,"bend":0.3,"scale":2})", 16},
        {R"({"kind":"plate","points":[[0,0],[1,0],[1,1],[0,1]],"thick":1,"peak":3,"heart":[0.5,0.5]})", 2},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(Volume(Make(c.json)), c.volume, 1e-4f) << c.json;
        EXPECT_NEAR(Volume(Make(c.json, true)), c.volume, 1e-4f) << "mirrored " << c.json;
    }
}

TEST(Shape, OneCanLookIntoWhatIsOpen) {
    const char* open = R"({"kind":"lathe","profile":[[1,0],[1,1]],"sides":6,"facet":1})";
    const MeshData mesh = Make(open);
    EXPECT_EQ(mesh.indices.size(), 6u * 2 * 2 * 3);  // every side has two triangles, inside and outside
    EXPECT_NEAR(Volume(mesh), 0, 1e-5f);
}

TEST(Shape, UnknownKindsAreNamed) {
    EXPECT_THROW(Make(R"({"kind":"donut"})"), std::runtime_error);
    EXPECT_THROW(Make(R"({"kind":"lathe"})"), std::runtime_error);
    EXPECT_THROW(Make(R"({"kind":"plate","points":[[0,0],[1,1]]})"), std::runtime_error);
}
