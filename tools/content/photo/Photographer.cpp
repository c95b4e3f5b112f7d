/*
 * Draws a mesh on the CPU as a small picture with alpha. Shot turns and frames the mesh, finds the
 * triangle seen at each sample, makes a depth picture from the light, and then shades and averages
 * the samples. Draw lays that result over an outline and a soft shadow, both made from its alpha
 * by Silhouette. Photograph is the way in: it digests everything the picture depends on and hands
 * the digest to TakenPictures together with a function that draws.
 */
#include "tools/content/photo/Photographer.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Renderer.h"
#include "tools/content/photo/TakenPictures.h"

namespace content {

using namespace engine;

namespace {

// A pixel has 4 by 4 samples of what is seen, and 2 by 2 of light: edges are fine, and the work stays small.
constexpr int Samples = 4, Block = 2;

// Light and colours stand still while things turn, so that all pictures fit together.
const Vec3 Light = Normalized({-0.5f, 0.78f, 0.62f});
// Not a light that falls on surfaces: Shade compares it with the mirrored view to place the bright
// bands on shiny materials.
const Vec3 Window = Normalized({-0.45f, 0.62f, 0.64f});
// The camera stands at positive z, so a negative z puts this light behind the thing, where it
// catches only the edges.
const Vec3 RimFrom = Normalized({0.75f, 0.35f, -0.5f});
// Key is the direct light that shadows take away. High and Low are the surrounding light from
// above and below, mixed by how far a surface faces up. Rim colours the edges.
constexpr Vec3 Key{0.70f, 0.63f, 0.50f}, High{0.56f, 0.55f, 0.64f}, Low{0.38f, 0.31f, 0.40f}, Rim{0.42f, 0.50f, 0.85f};

// Runs from 0 at `from` to 1 at `to`, flat at both ends. The two must differ, as their distance is
// the divisor. Smooth(0.08, 0.14, 0.11) is halfway and gives 0.5.
float Smooth(float from, float to, float v) {
    const float t = Clamp01((v - from) / (to - from));
    return t * t * (3 - 2 * t);
}

// Also right below zero, where a cast to int would not be: -0.25 gives 0.75.
float Fraction(float v) { return v - std::floor(v); }

/// A steady random number for a point of a grid.
float Scatter(float x, float y, float z) {
    // The result depends on nothing but the point, so the same thing gets the same grain each
    // time. Without the 0.1, a coordinate of 0 would make the whole product 0 and leave a flat
    // plane in the noise.
    x = Fraction(x * 0.3183099f + 0.1f) * 17;
    y = Fraction(y * 0.3183099f + 0.1f) * 17;
    z = Fraction(z * 0.3183099f + 0.1f) * 17;
    return Fraction(x * y * z * (x + y + z));
}

/// Soft noise: the grain of wood and paper.
float Noise(Vec3 p) {
    // Blends the random numbers of the eight grid points around p, first along x, then y, then z.
    // The easing makes the slope zero at the grid planes, so the cells don't show as creases.
    const Vec3 i{std::floor(p.x), std::floor(p.y), std::floor(p.z)};
    const auto ease = [](float f) { return f * f * (3 - 2 * f); };
    const Vec3 f{ease(p.x - i.x), ease(p.y - i.y), ease(p.z - i.z)};
    const auto along = [&](float y, float z) { return Lerp(Scatter(i.x, y, z), Scatter(i.x + 1, y, z), f.x); };
    return Lerp(Lerp(along(i.y, i.z), along(i.y + 1, i.z), f.y), Lerp(along(i.y, i.z + 1), along(i.y + 1, i.z + 1), f.y), f.z);
}

/// Which triangle is seen where, and how far away it is.
class Sight {
public:
    struct Corner {
        float x, y;           // in samples, y down
        float depth;          // 0 near, 1 far: runs evenly over the picture
        float closeness = 1;  // 1 / distance along the view, for what runs evenly over the surface
    };

    // All samples start at depth 1, the farthest, and with ~0u for "no triangle", which AddBlock
    // tests for.
    explicit Sight(int side) : side(side), depths(size_t(side) * size_t(side), 1.0f), seen(depths.size(), ~0u) {}

    enum class Sides { Front, Both };

    void Draw(const Corner (&c)[3], uint32_t triangle, Sides sides) {
        const float area = (c[1].x - c[0].x) * (c[2].y - c[0].y) - (c[1].y - c[0].y) * (c[2].x - c[0].x);
        // Corners (0,0), (1,0), (0,1) run clockwise on the screen and give +1, a back side. An
        // area of 0 has to go in any case, because it is a divisor below.
        if (area == 0 || (sides == Sides::Front && area > 0)) return;  // y runs down
        const auto range = [&](float a, float b, float d, int& from, int& to) {
            // Clamping cuts a triangle off at the picture's border; one that is wholly outside
            // gets an empty range.
            from = std::clamp(int(std::floor(std::min({a, b, d}) - 0.5f)), 0, side);
            to = std::clamp(int(std::ceil(std::max({a, b, d}) + 0.5f)), 0, side);
        };
        int left, right, top, bottom;
        range(c[0].x, c[1].x, c[2].x, left, right);
        range(c[0].y, c[1].y, c[2].y, top, bottom);
        const float dx1 = (c[2].y - c[0].y) / area, dx2 = -(c[1].y - c[0].y) / area;
        for (int y = top; y < bottom; ++y) {
            const float py = float(y) + 0.5f - c[0].y;
            for (int x = left; x < right; ++x) {
                const float px = float(x) + 0.5f - c[0].x;
                // The shares of corners 1 and 2 at the middle of the sample; corner 0 has the
                // rest. Dividing by the signed area makes them positive inside for either
                // direction of the corners.
                const float s1 = px * dx1 - py * (c[2].x - c[0].x) / area, s2 = px * dx2 + py * (c[1].x - c[0].x) / area;
                // Samples right on an edge count as inside, so neighbours leave no gap between
                // them. Where both cover a sample at equal depth, the one drawn first keeps it.
                if (s1 < 0 || s2 < 0 || s1 + s2 > 1) continue;
                const float depth = c[0].depth + s1 * (c[1].depth - c[0].depth) + s2 * (c[2].depth - c[0].depth);
                const size_t at = size_t(y) * size_t(side) + size_t(x);
                if (depth >= depths[at]) continue;
                depths[at] = depth;
                seen[at] = triangle;
            }
        }
    }

    float Depth(int x, int y) const {
        // Outside the picture everything is as far as can be, so Folded and Lit may ask beyond the
        // border. Seen has no such check and needs a place inside.
        return x < 0 || y < 0 || x >= side || y >= side ? 1.0f : depths[size_t(y) * size_t(side) + size_t(x)];
    }
    uint32_t Seen(int x, int y) const { return seen[size_t(y) * size_t(side) + size_t(x)]; }

private:
    int side;
    std::vector<float> depths;
    std::vector<uint32_t> seen;
};

class Shot {
public:
    // The mesh is kept by reference and must outlive the Shot. The vertices are turned rather than
    // the camera, so the light stays fixed to the view.
    Shot(const MeshData& mesh, const Pose& pose, int pixels) : mesh(mesh), side(pixels * Samples), sight(side) {
        const Mat4 turn = Mat4::Compose(
            {}, AxisAngle({0, 0, 1}, pose.tilt.z) * AxisAngle({1, 0, 0}, pose.tilt.x) * AxisAngle({0, 1, 0}, pose.tilt.y), {1, 1, 1});
        for (const Vertex& v : mesh.vertices) {
            places.push_back(turn.Point(v.position));
            normals.push_back(turn.Direction(v.normal));
        }
        // The order matters: Frame sets the centre, sizes and eye, Look needs them for the
        // corners, and CastShadows needs the centre and size. Develop reads what all three leave
        // behind.
        Frame(pose, turn);
        Look();
        CastShadows();
    }

    /// The picture, folds darkened. Colours count by how much they cover.
    std::vector<Color> Develop() const {
        const int pixels = side / Samples;
        std::vector<Color> picture(size_t(pixels) * size_t(pixels), Color{0, 0, 0, 0});
        // Steps by blocks; with 4 samples a side and blocks of 2, four blocks add to each pixel.
        for (int y = 0; y < side; y += Block)
            for (int x = 0; x < side; x += Block) AddBlock(x, y, picture[size_t(y / Samples) * size_t(pixels) + size_t(x / Samples)]);
        // AddBlock leaves sums weighted by samples, with their number in a. A pixel with 8 of 16
        // samples covered gets its colour divided by 8 and an alpha of 0.5, so empty samples don't
        // darken it.
        for (Color& c : picture)
            if (c.a > 0) c = {c.r / c.a, c.g / c.a, c.b / c.a, c.a / (Samples * Samples)};
        return picture;
    }

private:
    static constexpr int ShadowSide = 512;
    static constexpr float Far = 9;  // distance of the camera, of half the picture's side

    void Frame(const Pose& pose, const Mat4& turn) {
        // Only the first `fitted` vertices count for the framing, or all when it is 0. ItemTable
        // sets it before adding rarity pieces, so these can reach past the frame without shrinking
        // the thing.
        const size_t count = pose.fitted ? std::min(pose.fitted, places.size()) : places.size();
        Vec3 low{1e9f, 1e9f, 1e9f}, high = -low;
        for (size_t i = 0; i < count; ++i) {
            const Vec3 p = places[i];
            low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
        }
        center = (low + high) * 0.5f;
        size = std::max(high.x - low.x, high.y - low.y) / 2;
        // At scale 1 the longer side fills 0.8 of the picture: a size of 2 gives a half of 2.5.
        // Depth along the view plays no part.
        half = size / (0.8f * pose.scale);
        // A pose with its own half replaces the measured frame. Its centre is given before the
        // turn, and size follows so that shadows and grain keep their proportions.
        if (pose.half > 0) {
            center = turn.Point(pose.center);
            half = pose.half;
            size = half * 0.8f;
        }
        eye = center + Vec3{0, 0, half * Far};
    }

    void Look() {
        const float from = half * (Far - 2.2f), to = half * (Far + 2.2f);
        for (const Vec3& p : places) {
            // Holds points near or behind the eye at a positive distance; without it the division
            // below could fail or flip them over.
            const float away = std::max(eye.z - p.z, from * 0.5f);
            // At the distance of the centre, 9 halves, this comes to side / (2 * half), so half a
            // picture in space fills half a picture in samples. The depth below is 0 at `from` and
            // 1 at `to`.
            const float scale = Far / away * float(side) / 2;
            corners.push_back({float(side) / 2 + (p.x - center.x) * scale, float(side) / 2 - (p.y - center.y) * scale,
                               to / (to - from) * (1 - from / away), 1 / away});
        }
        for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
            const uint32_t* t = &mesh.indices[i];
            // The number kept is the place of the first corner in mesh.indices, not a count of
            // triangles; Shade uses it as that.
            sight.Draw({corners[t[0]], corners[t[1]], corners[t[2]]}, uint32_t(i), Sight::Sides::Front);
        }
    }

    void CastShadows() {
        const Vec3 right = Normalized(Cross({0, 1, 0}, Light)), up = Cross(Light, right);
        // The light's picture covers 1.9 sizes to each side of the centre. What lies outside it
        // counts as lit.
        reach = size * 1.9f;
        const auto place = [&](Vec3 p) {
            const Vec3 d = p - center;
            // A projection without perspective, with smaller depths closer to the light. Lit
            // repeats this formula, so the two must change together.
            return Sight::Corner{(Dot(d, right) / reach * 0.5f + 0.5f) * ShadowSide, (0.5f - Dot(d, up) / reach * 0.5f) * ShadowSide,
                                 0.5f - Dot(d, Light) / (reach * 6)};
        };
        sun = {right, up};
        for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
            const uint32_t* t = &mesh.indices[i];
            // Both sides are drawn, so that thin or open shapes throw a shadow whichever way their
            // triangles face.
            shadows.Draw({place(places[t[0]]), place(places[t[1]]), place(places[t[2]])}, uint32_t(i), Sight::Sides::Both);
        }
    }

    // Shades each triangle seen in the block once, at the mean place of its samples, and weighs it
    // by their number. If one has three samples and another has one, that makes two calls of
    // Shade, and the alpha sum grows by 4.
    void AddBlock(int left, int top, Color& sum) const {
        uint32_t done[Block * Block];
        int count = 0;
        for (int i = 0; i < Block * Block; ++i) {
            const uint32_t triangle = sight.Seen(left + i % Block, top + i / Block);
            if (triangle == ~0u || std::find(done, done + count, triangle) != done + count) continue;
            done[count++] = triangle;
            float x = 0, y = 0, covered = 0;
            // Can start at i: had an earlier sample shown this triangle, it would be in `done`
            // already.
            for (int k = i; k < Block * Block; ++k) {
                if (sight.Seen(left + k % Block, top + k / Block) != triangle) continue;
                x += float(left + k % Block) + 0.5f;
                y += float(top + k / Block) + 0.5f;
                ++covered;
            }
            const float fold = std::min(0.62f, Folded(left + i % Block, top + i / Block) * 1.15f);
            // Green loses most and blue least, so folds turn purplish rather than gray. The
            // deepest, 0.62, leaves 0.44 of red, 0.38 of green and 0.50 of blue.
            const Vec3 c = Shade(triangle, x / covered, y / covered) * Vec3{1 - fold * 0.9f, 1 - fold, 1 - fold * 0.8f};
            const float gray = Dot(c, {0.3f, 0.59f, 0.11f});
            const Vec3 result = Lerp({gray, gray, gray}, c, 1.04f);
            // Clamped before it is added, so that one very bright triangle can't drown the others
            // that share its pixel.
            sum.r += Clamp01(result.x) * covered;
            sum.g += Clamp01(result.y) * covered;
            sum.b += Clamp01(result.z) * covered;
            sum.a += covered;
        }
    }

    float Lit(Vec3 p) const {
        const Vec3 d = p - center;
        const float x = (Dot(d, sun[0]) / reach * 0.5f + 0.5f) * ShadowSide, y = (0.5f - Dot(d, sun[1]) / reach * 0.5f) * ShadowSide;
        // The 0.006 brings the point a little towards the light. Without it, a surface would
        // shadow itself in spots because of the coarse depth picture.
        const float depth = 0.5f - Dot(d, Light) / (reach * 6) - 0.006f;
        float lit = 0;
        // Four places around the point give a quarter each, so the edge of a shadow has steps
        // between 0 and 1 instead of being jagged.
        for (const float ox : {-0.7f, 0.7f})
            for (const float oy : {-0.7f, 0.7f}) lit += depth > shadows.Depth(int(std::floor(x + ox)), int(std::floor(y + oy))) ? 0 : 0.25f;
        return lit;
    }

    Vec3 Shade(uint32_t triangle, float x, float y) const {
        const uint32_t* t = &mesh.indices[triangle];
        const Sight::Corner &a = corners[t[0]], &b = corners[t[1]], &c = corners[t[2]];
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        const float s1 = ((x - a.x) * (c.y - a.y) - (y - a.y) * (c.x - a.x)) / area;
        const float s2 = ((b.x - a.x) * (y - a.y) - (b.y - a.y) * (x - a.x)) / area;
        // Shares on the screen are not shares on the surface under perspective. Weighing by 1 /
        // distance corrects that: halfway between corners at distances 1 and 3, the weights 0.5
        // and 0.167 become 0.75 and 0.25.
        float w[3] = {(1 - s1 - s2) * a.closeness, s1 * b.closeness, s2 * c.closeness};
        const float sum = w[0] + w[1] + w[2];
        for (float& share : w) share /= sum;

        const Vertex &va = mesh.vertices[t[0]], &vb = mesh.vertices[t[1]], &vc = mesh.vertices[t[2]];
        const Vec3 place = places[t[0]] * w[0] + places[t[1]] * w[1] + places[t[2]] * w[2];
        // The place before the turn, so that the grain sticks to the material however the thing is
        // tilted.
        const Vec3 local = va.position * w[0] + vb.position * w[1] + vc.position * w[2];
        const Vec3 n = Normalized(normals[t[0]] * w[0] + normals[t[1]] * w[1] + normals[t[2]] * w[2]);
        const Vec3 toEye = Normalized(eye - place);
        // Colour and surface come from the first corner alone, so a triangle is of one material
        // throughout.
        const auto part = [&](int shift) { return float(va.color >> shift & 255) / 255; };
        const Vec3 base{part(0), part(8), part(16)};
        const float glow = float(va.surface[0]) / 255, grain = float(va.surface[1]) / 255, shine = float(va.surface[2]) / 255;

        Vec3 albedo = base;
        if (grain > 0) {
            const float k = 1 / size;
            // The pattern runs about ten times slower along y, which draws it out into fibres.
            // Full grain changes the brightness by at most 13 percent either way, and dividing by
            // size keeps the pattern alike on large and small things.
            albedo *= 1 + grain * (Noise({local.x * 34 * k, local.y * 3.2f * k, local.z * 34 * k}) - 0.5f) * 0.26f;
        }
        const float facing = Dot(n, Light), lit = Lit(place + n * (0.012f * size));
        const float form = 0.8f + 0.2f * Smooth(0.1f, 1, facing);
        // Direct light goes from none to full within a narrow range of angles, which gives a drawn
        // look with a clear border; `form` adds a mild change across the lit part.
        Vec3 color = albedo * (Lerp(Low, High, n.y * 0.5f + 0.5f) + Key * (Smooth(0.08f, 0.14f, facing) * lit * form));
        if (shine > 0) {  // a window's reflection: two hard bands; metal also takes a dark floor
            const Vec3 mirrored = n * (2 * Dot(n, toEye)) - toEye;
            const float way = Dot(mirrored, Window);
            // A direction of 0.9 gives the full band, 0.65 the weaker one of 0.55, and 0.8 falls
            // in the gap between them.
            const float band = Smooth(0.86f, 0.885f, way) + 0.55f * (Smooth(0.60f, 0.62f, way) - Smooth(0.70f, 0.72f, way));
            color *= 1 - 0.3f * shine * Smooth(0, 0.3f, -mirrored.y);
            color += (albedo * 0.45f + Vec3{0.5f, 0.46f, 0.38f}) * (band * shine * (0.35f + 0.65f * lit));
        }
        // Starts only where the surface turns well away from the eye, so flat fronts get no rim
        // light.
        const float edge = Smooth(0.5f, 0.78f, 1 - std::max(0.0f, Dot(n, toEye)));
        color += Rim * (edge * std::max(0.0f, Dot(n, RimFrom) * 0.7f + 0.3f)) * (Vec3{0.3f, 0.3f, 0.3f} + albedo);
        // A full glow shows the bare colour, untouched by light, shadow, shine and rim.
        return Lerp(color, base, glow);
    }

    /// How much nearer things around a place hide it: the darkness behind an edge, which keeps parts apart in small pictures.
    float Folded(int x, int y) const {
        static const auto around = [] {
            std::array<Vec2, 12> ways;
            for (size_t i = 0; i < 12; ++i) ways[i] = {exact::Cos(float(i) * Pi / 6), exact::Sin(float(i) * Pi / 6)};
            return ways;
        }();
        // For a picture of 100 pixels, side is 400 and the reach 12 samples, which is 3 pixels.
        const float depth = sight.Depth(x, y), reachOut = 0.03f * float(side);
        float sum = 0;
        for (const Vec2 way : around)
            for (const float share : {1.0f, 0.45f}) {
                const float other =
                    sight.Depth(x + int(std::lround(way.x * reachOut * share)), y + int(std::lround(way.y * reachOut * share)));
                // Neighbours nearer by less than 0.012 count for nothing, which spares gentle
                // slopes; from 0.05 they count fully. Empty background has depth 1 and so hides
                // nothing.
                sum += Smooth(0.012f, 0.05f, depth - other);
            }
        return sum / 24;
    }

    const MeshData& mesh;
    int side;
    // Must stay below `side`: members are made in this order, and `sight` takes its size from it.
    Sight sight, shadows{ShadowSide};
    std::vector<Vec3> places, normals;
    std::vector<Sight::Corner> corners;
    Vec3 center, eye;
    float size = 1, half = 1, reach = 1;
    std::array<Vec3, 2> sun;  // right and up in the light's picture
};

/// The silhouette, reaching out by `radius` pixels, or blurred by it.
class Silhouette {
public:
    Silhouette(const std::vector<Color>& picture, int side) : side(side), cover(picture.size()) {
        for (size_t i = 0; i < cover.size(); ++i) cover[i] = picture[i].a;
    }

    float At(float x, float y) const {  // between pixels
        const int ix = int(std::floor(x)), iy = int(std::floor(y));
        const float fx = x - float(ix), fy = y - float(iy);
        // Blends the four pixels around the place. Get gives 0 outside, so shapes fade out at the
        // border.
        return Lerp(Lerp(Get(ix, iy), Get(ix + 1, iy), fx), Lerp(Get(ix, iy + 1), Get(ix + 1, iy + 1), fx), fy);
    }

    Silhouette Grown(float radius) const {
        Silhouette grown = *this;
        constexpr int Ways = 28;
        for (int i = 0; i < Ways; ++i) {
            const float angle = float(i) / Ways * 2 * Pi, dx = exact::Cos(angle) * radius, dy = exact::Sin(angle) * radius;
            for (int y = 0; y < side; ++y)
                for (int x = 0; x < side; ++x) {
                    float& to = grown.cover[size_t(y) * size_t(side) + size_t(x)];
                    // Reads from the unchanged original, so the shape grows by one radius and not
                    // by a further one each way. Two covers of 0.5 join to 0.75 and can't pass 1.
                    if (to < 1) to += (1 - to) * At(float(x) - dx, float(y) - dy);  // laid over each other
                }
        }
        return grown;
    }

    // A bell-shaped blur, done along the rows and then along the columns, which takes far fewer
    // steps than a full square. The radius must be above 0, because it is a divisor.
    Silhouette Blurred(float radius) const {
        const int reach = int(std::ceil(radius * 2.5f));
        std::vector<float> weights;
        float sum = 0;
        for (int i = -reach; i <= reach; ++i) sum += weights.emplace_back(exact::Exp(-float(i * i) / (2 * radius * radius)));
        Silhouette result = *this;
        for (const bool upright : {false, true}) {
            // Each pass reads a copy, as writing into the picture it reads would smear pixels that
            // are already blurred.
            const Silhouette from = result;
            for (int y = 0; y < side; ++y)
                for (int x = 0; x < side; ++x) {
                    float value = 0;
                    for (int i = -reach; i <= reach; ++i)
                        value += weights[size_t(i + reach)] * (upright ? from.Get(x, y + i) : from.Get(x + i, y));
                    result.cover[size_t(y) * size_t(side) + size_t(x)] = value / sum;
                }
        }
        return result;
    }

private:
    float Get(int x, int y) const { return x < 0 || y < 0 || x >= side || y >= side ? 0 : cover[size_t(y) * size_t(side) + size_t(x)]; }

    int side;
    std::vector<float> cover;
};

}  // namespace

static Pixels Draw(const MeshData& mesh, const Pose& pose, int pixels) {
    const std::vector<Color> thing = Shot(mesh, pose, pixels).Develop();
    Pixels picture(pixels, pixels);
    // The outline and shadow are measured for a picture 84 pixels wide; this scales them, to about
    // 1.19 at 100 pixels.
    const float unit = float(pixels) / 84;
    const Color ink = Color::Rgb(0x1A1430);
    const Silhouette shape(thing, pixels);
    const Silhouette grown = pose.outline > 0 ? shape.Grown(pose.outline * unit) : shape;
    const Silhouette soft = pose.outline > 0 ? shape.Blurred(2.2f * unit) : shape;
    for (int y = 0; y < pixels; ++y)
        for (int x = 0; x < pixels; ++x) {
            const Color& top = thing[size_t(y) * size_t(pixels) + size_t(x)];
            float below = 0;
            if (pose.outline > 0) {
                // Looks 3.2 units higher in the blurred shape, which makes the shadow fall below
                // the thing.
                const float line = grown.At(float(x), float(y)), shadow = 0.55f * soft.At(float(x), float(y) - 3.2f * unit);
                below = line + shadow * (1 - line);
            }
            const float alpha = top.a + below * (1 - top.a);
            // Nothing to draw, and alpha is the divisor of the next line.
            if (alpha <= 0) continue;
            const float share = top.a / alpha;
            // The colour is mixed by the thing's part of the alpha, not darkened by transparency.
            // With 0.5 of the thing over a full outline, alpha is 1 and the colour lies halfway to
            // the ink.
            const Color mixed{Lerp(ink.r, top.r, share), Lerp(ink.g, top.g, share), Lerp(ink.b, top.b, share), alpha};
            const uint32_t packed = mixed.Packed();
            for (int i = 0; i < 4; ++i) picture.At(x, y)[i] = uint8_t(packed >> (i * 8));
        }
    return picture;
}

Pixels Photograph(const MeshData& mesh, const Pose& pose, int pixels) {
    // Everything that Draw reads belongs in the digest. A new field of Pose that changes the
    // picture must be added here, or two different subjects would look the same to TakenPictures.
    Digest subject;
    subject.AddValues(mesh.vertices);
    subject.AddValues(mesh.indices);
    subject.AddValue(pose.tilt);
    subject.AddValue(pose.scale);
    subject.AddValue(pose.fitted);
    subject.AddValue(pose.center);
    subject.AddValue(pose.half);
    subject.AddValue(pose.outline);
    subject.AddValue(pixels);
    return TakenPictures::Take(subject, [&] { return Draw(mesh, pose, pixels); });
}

}  // namespace content
