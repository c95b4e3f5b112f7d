/*
 * Builds meshes from shapes described in JSON. FacesOf picks a maker by kind, which returns faces
 * of three or four corners in the shape's own space, each with smooth normals and perhaps a
 * material. AddShape then sways them, places them, mixes smooth and flat normals and appends
 * vertices and indices to the mesh. The makers need not care about winding, but their normals must
 * point outwards: AddShape turns the triangles by them.
 */
#include "engine/shapes/Shape.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Triangulate.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Outlines.h"

namespace engine {
namespace {

constexpr float Degree = Pi / 180;

// A triangle or a quad. Add does not check for room, so a face takes at most four corners.
struct Face {
    Vec3 points[4], normals[4];  // the normals of the smooth body
    int corners = 0;
    std::string_view material;  // empty: the shape's

    void Add(Vec3 point, Vec3 normal) {
        points[corners] = point;
        normals[corners++] = normal;
    }
};
using Faces = std::vector<Face>;

Vec3 ReadVec3(const Json& list) { return {list[0].Float(), list[1].Float(), list[2].Float()}; }

// The first three points fix the normal, so they must run counter-clockwise seen from outside and
// not lie on one line.
Face Flat(std::initializer_list<Vec3> points, std::string_view material) {
    const Vec3* p = points.begin();
    const Vec3 normal = Normalized(Cross(p[1] - p[0], p[2] - p[0]));
    Face face;
    for (const Vec3& point : points) face.Add(point, normal);
    face.material = material;
    return face;
}

/// A box with one bevel along every edge. Its corners lie on the faces, "round" away from the other two.
Faces Box(const Json& shape) {
    const Vec3 size = ReadVec3(shape["size"]) * 0.5f;
    const float half[3] = {size.x, size.y, size.z};
    // A bevel wider than the smallest half size would push the inner corners past the middle and
    // turn faces inside out.
    const float round = std::min({shape["round"].Float(0.02f), size.x, size.y, size.z});
    const float taperX = shape["taper"][0].Float(1), taperZ = shape["taper"][1].Float(1);
    struct Corner {
        int sides[3];
        int face;  // the axis of the face on which the point lies
    };
    Faces faces;
    const auto add = [&](std::initializer_list<Corner> corners) {
        Face& face = faces.emplace_back();
        for (const Corner& corner : corners) {
            float p[3], n[3] = {};
            // Full distance along the face's own axis, less the bevel along the other two. With
            // half sizes of 1 and round = 0.1, the corner {1, 1, 1} on face 0 lies at (1, 0.9,
            // 0.9).
            for (int i = 0; i < 3; ++i) p[i] = float(corner.sides[i]) * (i == corner.face ? half[i] : half[i] - round);
            n[corner.face] = float(corner.sides[corner.face]);
            // 0 at the bottom and 1 at the top: a taper of 0.5 leaves the bottom as it is and
            // halves the width at the top.
            const float up = (p[1] / half[1] + 1) / 2;
            face.Add({p[0] * (1 + (taperX - 1) * up), p[1], p[2] * (1 + (taperZ - 1) * up)}, {n[0], n[1], n[2]});
        }
    };
    for (int a = 0; a < 3; ++a) {
        const int b = (a + 1) % 3, c = (a + 2) % 3;
        const auto corner = [&](int alongA, int alongB, int alongC, int face) {
            Corner made{{}, face};
            made.sides[a] = alongA;
            made.sides[b] = alongB;
            made.sides[c] = alongC;
            return made;
        };
        for (const int side : {-1, 1})
            add({corner(side, -1, -1, a), corner(side, 1, -1, a), corner(side, 1, 1, a), corner(side, -1, 1, a)});
        if (round <= 0) continue;
        // The four edges that run along axis a. Each strip joins a face across b to one across c
        // and borrows their normals, so the light runs round the edge.
        for (const int u : {-1, 1})
            for (const int v : {-1, 1}) add({corner(-1, u, v, b), corner(1, u, v, b), corner(1, u, v, c), corner(-1, u, v, c)});
    }
    // Where three bevels meet, a small triangle closes each of the eight corners.
    if (round > 0)
        for (const int x : {-1, 1})
            for (const int y : {-1, 1})
                for (const int z : {-1, 1}) add({{{x, y, z}, 0}, {{x, y, z}, 1}, {{x, y, z}, 2}});
    return faces;
}

/// A ball, or crumpled paper: every point moves in or out by chance.
Faces Sphere(const Json& shape) {
    // Unlike a box, a ball takes its size as radii: nothing is halved here. None of them may be 0,
    // as the normals divide by them.
    const Vec3 size = ReadVec3(shape["size"]);
    const int around = std::max(shape["sides"].Int(10), 3), rings = std::max(4, int(float(around) * 0.6f + 0.5f));
    const float crumple = shape["crumple"].Float();
    Chance chance(uint32_t(shape["seed"].Int(7)));
    struct Point {
        Vec3 at, normal;
    };
    std::vector<Point> grid;
    for (int i = 0; i <= rings; ++i)
        for (int j = 0; j < around; ++j) {
            const float up = float(i) / float(rings) * Pi;
            // Crumpled paper shifts every second ring by half a step, so that its triangles don't
            // line up in columns.
            const float turn = (float(j) + (crumple > 0 && i % 2 ? 0.5f : 0)) / float(around) * 2 * Pi;
            const Vec3 way{exact::Sin(up) * exact::Sin(turn), -exact::Cos(up), exact::Sin(up) * exact::Cos(turn)};
            const float out = 1 + (chance() - 0.5f) * 2 * crumple;
            // On a squeezed ball the normal leans towards the short axis, so the direction is
            // divided by the radii where the point is multiplied by them.
            grid.push_back({way * size * out, Normalized({way.x / size.x, way.y / size.y, way.z / size.z})});
            // All points of a pole become its first one. Each would otherwise have moved by its
            // own chance, and the tip would gape.
            if ((i == 0 || i == rings) && j > 0) grid.back() = grid[size_t(i * around)];
        }
    Faces faces;
    for (int i = 0; i < rings; ++i)
        for (int j = 0; j < around; ++j) {
            const int next = (j + 1) % around;
            const Point& a = grid[size_t(i * around + j)];
            const Point& b = grid[size_t(i * around + next)];
            const Point& c = grid[size_t((i + 1) * around + next)];
            const Point& d = grid[size_t((i + 1) * around + j)];
            const auto add = [&](std::initializer_list<const Point*> corners) {
                Face& face = faces.emplace_back();
                for (const Point* point : corners) face.Add(point->at, point->normal);
            };
            if (crumple == 0 && i > 0 && i < rings - 1) {  // flat: one face is enough
                add({&a, &b, &c, &d});
                continue;
            }
            // At the lower pole a and b are the same point, at the upper one c and d, so each
            // keeps just the triangle that has an area.
            if (i > 0) add({&a, &b, &c});
            if (i < rings - 1) add({&a, &c, &d});
        }
    return faces;
}

struct Ring {
    float radius, height;
    std::string_view material;  // from here to the next ring
};

/// What a lathe turns: a profile from below to above, around the upright axis.
Faces Turned(const Json& shape, const std::vector<Ring>& profile) {
    const int sides = std::max(shape["sides"].Int(10), 3);
    const Json& arc = shape["arc"];
    const float from = arc[0].Float(0), to = arc[1].Float(360);
    const float squash = shape["squash"].Float(1), zigzag = shape["zig"].Float();

    // Some profiles run from above to below: then the body lies on the other side.
    float area = 0;
    // Twice the signed area between the profile and the axis. From (1, 0) up to (1, 2) it is 2,
    // the other way round -2; the sign then turns `across` outwards in both cases.
    for (size_t i = 0; i + 1 < profile.size(); ++i)
        area += profile[i].radius * profile[i + 1].height - profile[i + 1].radius * profile[i].height;
    const float side = area < 0 ? -1.0f : 1.0f;
    std::vector<Vec2> across;  // of each piece of the profile: out and up
    for (size_t i = 0; i + 1 < profile.size(); ++i) {
        const Vec2 way{profile[i + 1].radius - profile[i].radius, profile[i + 1].height - profile[i].height};
        const float length = std::max(Length(way), 1e-9f) * side;
        across.push_back({way.y / length, -way.x / length});
    }
    // Where two pieces meet at a blunt angle the surface runs on; else there is an edge.
    const auto normal = [&](size_t ring, size_t piece) {
        const Vec2 own = across[piece];
        const size_t other = ring == piece ? piece - 1 : piece + 1;
        // For the first piece, piece - 1 wraps round to a huge number and so fails the range check
        // like a neighbour past the end. Above 0.6 the two directions are less than about 53
        // degrees apart.
        if (other >= across.size() || Dot(own, across[other]) <= 0.6f) return own;
        const Vec2 sum = own + across[other];
        return sum * (1 / Length(sum));
    };

    Faces faces;
    for (size_t i = 0; i + 1 < profile.size(); ++i)
        for (int j = 0; j < sides; ++j) {
            Face face;
            face.material = profile[i].material;
            const auto add = [&](size_t ring, int side) {
                const float angle = (from + (to - from) * float(side) / float(sides)) * Degree;
                const float x = exact::Sin(angle), z = exact::Cos(angle);
                // The zigzag lifts every second corner of the profile's first ring only.
                const float up = profile[ring].height + (ring == 0 && side % 2 ? zigzag : 0);
                const Vec2 n = normal(ring, i);
                // Squash scales z, so the normal's z is divided by it to stay upright on the
                // surface; squash must not be 0.
                face.Add({x * profile[ring].radius, up, z * profile[ring].radius * squash}, Normalized({x * n.x, n.y, z * n.x / squash}));
            };
            const bool below = profile[i].radius > 1e-5f, above = profile[i + 1].radius > 1e-5f;
            // A ring on the axis is a single point: the piece next to it becomes a triangle, and a
            // piece that runs along the axis has no surface at all.
            if (!below && !above) continue;
            add(i, j);
            if (below) add(i, j + 1);
            if (above) add(i + 1, j + 1);
            add(i + 1, j);
            faces.push_back(face);
        }

    // One can look into what is open.
    const Ring &first = profile.front(), &last = profile.back();
    // A profile that ends where it began, as for a hoop, is closed although neither end touches
    // the axis.
    const bool ring = first.radius == last.radius && first.height == last.height;
    const bool open = std::abs(to - from) < 360 || (!ring && (first.radius > 1e-5f || last.radius > 1e-5f));
    if (open)
        for (size_t i = 0, count = faces.size(); i < count; ++i) {
            Face inside = faces[i];
            std::reverse(inside.points, inside.points + inside.corners);
            std::reverse(inside.normals, inside.normals + inside.corners);
            for (Vec3& n : inside.normals) n = -n;
            faces.push_back(inside);
        }
    return faces;
}

Faces Lathe(const Json& shape) {
    std::vector<Ring> profile;
    for (const Json& ring : shape["profile"]) profile.push_back({ring[0].Float(), ring[1].Float(), ring[2].Text()});
    // One ring alone makes no piece, and Turned reads the first and last ring without asking.
    if (profile.size() < 2) throw std::runtime_error("a lathe needs a profile of two rings");
    return Turned(shape, profile);
}

Faces Cylinder(const Json& shape, bool pointed) {
    const Json& size = shape["size"];
    // The first number is a radius, the second the full height. Without a third, a cylinder is as
    // wide above as below.
    const float radius = size[0].Float(), half = size[1].Float() / 2, top = pointed ? 0 : size[2].Float(radius);
    // Keeps the bevel smaller than the body: with a radius of 0.02 the default of 0.012 shrinks to
    // 0.008.
    const float edge = std::min({shape["round"].Float(0.012f), radius * 0.4f, half * 0.6f});
    // The profile starts and ends on the axis, so a full turn counts as closed and gets no inner
    // faces.
    std::vector<Ring> profile{{0, -half, {}}, {radius - edge, -half, {}}, {radius, edge - half, {}}};
    if (top > 0) {
        const float above = std::min(edge, top * 0.4f);
        profile.push_back({top, half - above, {}});
        profile.push_back({top - above, half, {}});
    }
    profile.push_back({0, half, {}});
    return Turned(shape, profile);
}

/// A cut sheet; with "peak" its front rises to a point, like a cut stone.
Faces Plate(const Json& shape) {
    Outline outline;
    for (const Json& point : shape["points"]) outline.push_back({point[0].Float(), point[1].Float()});
    if (outline.size() < 3) throw std::runtime_error("a plate needs three points");
    // Counter-clockwise from here on: the front's normals and the rim's outward normals below both
    // depend on it.
    if (SignedArea(outline) < 0) std::reverse(outline.begin(), outline.end());
    const float half = shape["thick"].Float(0.02f) / 2, bend = shape["bend"].Float(), curl = shape["curl"].Float();
    // Bends by the square of the distance from the middle line: bend = 0.5 moves a point at x =
    // 0.4 by 0.08 along z.
    const auto at = [&](Vec2 p, float z) { return Vec3{p.x, p.y, z + bend * p.x * p.x + curl * p.y * p.y}; };
    const std::string_view back = shape["back"].Text(), edge = shape["edge"].Text();

    Faces faces;
    const float peak = shape["peak"].Float();
    if (peak != 0) {
        // The front becomes a fan from every edge to this point, and the flat front below is left
        // out. "heart" says where the point lies in x and y.
        const Vec3 top{shape["heart"][0].Float(), shape["heart"][1].Float(), half + peak};
        for (size_t i = 0; i < outline.size(); ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            faces.push_back(Flat({{a.x, a.y, half}, {b.x, b.y, half}, top}, {}));
        }
    }
    const std::vector<uint32_t> triangles = Triangulate(outline);
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Vec2 a = outline[triangles[i]], b = outline[triangles[i + 1]], c = outline[triangles[i + 2]];
        if (peak == 0) faces.push_back(Flat({at(a, half), at(b, half), at(c, half)}, {}));
        // The corners run the other way round, so that Flat's normal points to the back.
        faces.push_back(Flat({at(c, -half), at(b, -half), at(a, -half)}, back));
    }
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        const Vec3 normal = Normalized({b.y - a.y, a.x - b.x, 0});
        Face& face = faces.emplace_back();
        for (const Vec3& p : {at(a, -half), at(b, -half), at(b, half), at(a, half)}) face.Add(p, normal);
        face.material = edge;
    }
    return faces;
}

Faces FacesOf(const Json& shape) {
    const std::string_view kind = shape["kind"].Text();
    if (kind == "box") return Box(shape);
    if (kind == "sphere") return Sphere(shape);
    if (kind == "lathe") return Lathe(shape);
    if (kind == "cylinder") return Cylinder(shape, false);
    if (kind == "cone") return Cylinder(shape, true);
    if (kind == "plate") return Plate(shape);
    throw std::runtime_error("no shape is called \"" + std::string(kind) + '"');
}

/// Turns normals as the place turns surfaces, also when it squeezes or mirrors them.
class NormalPlace {
public:
    // The cross products of the turned axes do what the inverse transpose does, up to length, and
    // need no division. Stretching x by 2 gives toX = (1, 0, 0) and toY = (0, 2, 0), so the normal
    // (1, 1, 0) becomes (1, 2, 0) before it is scaled to length 1. A mirror flips all three
    // products, and `side` flips them back.
    explicit NormalPlace(const Mat4& place) {
        const Vec3 x = place.Direction({1, 0, 0}), y = place.Direction({0, 1, 0}), z = place.Direction({0, 0, 1});
        const float side = Dot(Cross(x, y), z) < 0 ? -1.0f : 1.0f;
        toX = Cross(y, z) * side;
        toY = Cross(z, x) * side;
        toZ = Cross(x, y) * side;
    }
    Vec3 operator()(Vec3 n) const {
        const Vec3 turned = toX * n.x + toY * n.y + toZ * n.z;
        const float length = Length(turned);  // tiny for tiny things, and still a direction
        return length > 0 ? turned * (1 / length) : n;
    }

private:
    Vec3 toX, toY, toZ;
};

// Zero stays zero instead of becoming not-a-number, as for a face without area.
Vec3 Direction(Vec3 v) {
    const float length = Length(v);
    return length > 0 ? v * (1 / length) : Vec3();
}

}  // namespace

// "scale" is a list for each axis on its own or one number for all three, 1 when it is missing.
Mat4 ShapePlace(const Json& shape) {
    const Json& scale = shape["scale"];
    const float all = scale.Float(1);
    return Mat4::Compose(ReadVec3(shape["at"]), Euler(ReadVec3(shape["rot"])), scale.IsList() ? ReadVec3(scale) : Vec3{all, all, all});
}

Mat4 Mirrored(const Mat4& place) {
    Mat4 other = place;
    // These four make up the row that yields x, so the mirror acts after the whole place, across
    // the plane x = 0. Surfaces change their handedness by it, which NormalPlace and the winding
    // in AddShape both allow for.
    for (const int x : {0, 4, 8, 12}) other.m[x] = -other.m[x];
    return other;
}

void AddShape(MeshData& mesh, const Json& shape, const Mat4& place, const ShapeSurfaces& surfaces, uint8_t bone) {
    const float facet = shape["facet"].Float(0.45f), sway = shape["sway"].Float();
    const std::string_view own = shape["mat"].Text();
    const NormalPlace turn(place);
    std::string_view material;
    ShapeSurface surface;
    for (const Face& face : FacesOf(shape)) {
        const std::string_view wanted = face.material.empty() ? own : face.material;
        // Asks for a surface only when the material changes. An empty name also marks that none
        // was fetched yet, so faces without any name ask each time.
        if (material.empty() || wanted != material) {
            surface = surfaces(wanted);
            material = wanted;
        }
        Vec3 points[4], normals[4], sum;
        for (int i = 0; i < face.corners; ++i) {
            Vec3 p = face.points[i], n = face.normals[i];
            if (sway != 0) {  // the higher, the further to the side
                // The normal follows the slope of the sway, 2 · sway · y. With sway = 0.5 at y = 1
                // the point moves 0.5 aside, and the normal (1, 0, 0) tips down to (1, -1, 0)
                // before scaling.
                n = Direction({n.x, n.y - 2 * sway * p.y * n.x, n.z});
                p.x += sway * p.y * p.y;
            }
            points[i] = place.Point(p);
            normals[i] = turn(n);
            sum += normals[i];
        }
        Vec3 flat = Direction(Cross(points[1] - points[0], points[2] - points[0]));
        // The summed normals tell the outer side. If the corners run against them, through a
        // mirror or the maker's own order, both the flat normal and the triangles are turned.
        const bool turned = Dot(flat, sum) < 0;
        if (turned) flat = -flat;
        const auto first = uint32_t(mesh.vertices.size());
        for (int i = 0; i < face.corners; ++i) {
            Vertex& vertex = mesh.vertices.emplace_back();
            vertex.position = points[i];
            // A facet of 0 shades smoothly, 1 gives each face one flat tone; the default lies a
            // little nearer to smooth.
            vertex.normal = Direction(Lerp(normals[i], flat, facet));
            vertex.color = surface.color;
            vertex.surface = surface.surface;
            vertex.bones[0] = bone;
        }
        // A fan from the first corner: a quad gives 0, 1, 2 and 0, 2, 3, or 0, 2, 1 and 0, 3, 2
        // when turned.
        for (uint32_t i = 1; i + 1 < uint32_t(face.corners); ++i)
            for (const uint32_t corner : {0u, turned ? i + 1 : i, turned ? i : i + 1}) mesh.indices.push_back(first + corner);
    }
}

}  // namespace engine
