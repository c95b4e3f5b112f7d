#include "engine/physics/Shape.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr float Near = 1e-4f;  // what is closer touches
constexpr int MostRounds = 32;

/// The corner of the box, without its rounding, that lies furthest that way.
Vec3 Furthest(const Shape& s, Vec3 way) {
    const auto side = [&](Vec3 axis, float half) { return axis * (Dot(way, axis) < 0 ? -half : half); };
    return s.center + side(s.x, s.half.x) + side(s.y, s.half.y) + side(s.z, s.half.z);
}

/// A difference of two points, and the second of them.
struct Corner {
    Vec3 at, on;
};
Corner operator+(const Corner& a, const Corner& b) { return {a.at + b.at, a.on + b.on}; }
Corner operator*(const Corner& a, float s) { return {a.at * s, a.on * s}; }

/// A point, line, triangle or tetrahedron, brought down to the part that is nearest to the origin.
struct Simplex {
    Corner corners[4];
    int count = 0;

    Corner Keep(Corner a) {
        corners[0] = a;
        count = 1;
        return a;
    }
    Corner Line(Corner a, Corner b) {
        const Vec3 ab = b.at - a.at;
        const float along = -Dot(a.at, ab), whole = Dot(ab, ab);
        if (along <= 0 || whole <= 0) return Keep(a);
        if (along >= whole) return Keep(b);
        corners[0] = a;
        corners[1] = b;
        count = 2;
        return a * (1 - along / whole) + b * (along / whole);
    }
    Corner Triangle(Corner a, Corner b, Corner c) {
        const Vec3 ab = b.at - a.at, ac = c.at - a.at;
        const float d1 = -Dot(ab, a.at), d2 = -Dot(ac, a.at);
        if (d1 <= 0 && d2 <= 0) return Keep(a);
        const float d3 = -Dot(ab, b.at), d4 = -Dot(ac, b.at);
        if (d3 >= 0 && d4 <= d3) return Keep(b);
        const float d5 = -Dot(ab, c.at), d6 = -Dot(ac, c.at);
        if (d6 >= 0 && d5 <= d6) return Keep(c);
        const float va = d3 * d6 - d5 * d4, vb = d5 * d2 - d1 * d6, vc = d1 * d4 - d3 * d2, whole = va + vb + vc;
        if (vc <= 0 && d1 >= 0 && d3 <= 0) return Line(a, b);
        if (vb <= 0 && d2 >= 0 && d6 <= 0) return Line(a, c);
        if ((va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0) || whole <= 0) return Line(b, c);
        corners[0] = a;
        corners[1] = b;
        corners[2] = c;
        count = 3;
        return a * (va / whole) + b * (vb / whole) + c * (vc / whole);
    }
    /// False when the origin lies inside.
    bool Tetrahedron(Corner& nearest) {
        const Corner p[4] = {corners[0], corners[1], corners[2], corners[3]};
        constexpr int Faces[4][4] = {{0, 1, 2, 3}, {0, 2, 3, 1}, {0, 3, 1, 2}, {1, 3, 2, 0}};
        float best = std::numeric_limits<float>::max();
        Simplex found;
        for (const auto& [i, j, k, l] : Faces) {
            const Vec3 normal = Cross(p[j].at - p[i].at, p[k].at - p[i].at);
            const float origin = -Dot(p[i].at, normal), other = Dot(p[l].at - p[i].at, normal);
            const bool isFlat = other * other <= Near * Near * Dot(normal, normal);
            if (!isFlat && origin * other > 0) continue;  // on the inner side
            Simplex face;
            const Corner at = face.Triangle(p[i], p[j], p[k]);
            if (Dot(at.at, at.at) >= best) continue;
            best = Dot(at.at, at.at);
            found = face;
            nearest = at;
        }
        if (best == std::numeric_limits<float>::max()) return false;
        *this = found;
        return true;
    }
    bool Nearest(Corner& nearest) {
        if (count == 4) return Tetrahedron(nearest);
        nearest = count == 1 ? corners[0] : count == 2 ? Line(corners[0], corners[1]) : Triangle(corners[0], corners[1], corners[2]);
        return true;
    }
};

/// The shortest way from the box of `b` to that of `a`, both without their rounding, and where on `b` it begins. Zero when they overlap.
Corner Between(const Shape& a, const Shape& b) {
    // All differences of two of their points form a convex body, whose point nearest to the origin is looked for.
    Simplex simplex;
    Corner nearest{a.center - b.center, b.center};
    for (int round = 0; round < MostRounds; ++round) {
        const float square = Dot(nearest.at, nearest.at);
        if (square < Near * Near) return {{}, nearest.on};
        const Vec3 on = Furthest(b, nearest.at), next = Furthest(a, -nearest.at) - on;
        if (square - Dot(nearest.at, next) <= 1e-6f * square) break;  // nothing lies nearer
        for (int i = 0; i < simplex.count; ++i)
            if (simplex.corners[i].at == next) return nearest;
        simplex.corners[simplex.count++] = {next, on};
        const Corner before = nearest;
        if (!simplex.Nearest(nearest)) return {{}, before.on};
        if (round > 0 && Dot(nearest.at, nearest.at) >= square) return before;  // as exact as the numbers allow
    }
    return nearest;
}

/// Into the axes of a shape.
Vec3 Into(const Shape& s, Vec3 v) { return {Dot(v, s.x), Dot(v, s.y), Dot(v, s.z)}; }
Vec3 OutOf(const Shape& s, Vec3 v) { return s.x * v.x + s.y * v.y + s.z * v.z; }

bool RayOnBox(Vec3 from, Vec3 way, Vec3 half, float& distance, Vec3& normal) {
    float enter = -std::numeric_limits<float>::max(), leave = std::numeric_limits<float>::max();
    const float f[] = {from.x, from.y, from.z}, w[] = {way.x, way.y, way.z}, h[] = {half.x, half.y, half.z};
    for (int i = 0; i < 3; ++i) {
        if (w[i] == 0) {
            if (std::abs(f[i]) > h[i]) return false;
            continue;
        }
        const float a = (-h[i] - f[i]) / w[i], b = (h[i] - f[i]) / w[i];
        if (std::min(a, b) > enter) {
            enter = std::min(a, b);
            const float side = w[i] > 0 ? -1.0f : 1.0f;
            normal = {i == 0 ? side : 0, i == 1 ? side : 0, i == 2 ? side : 0};
        }
        leave = std::min(leave, std::max(a, b));
    }
    distance = enter;
    return enter >= 0 && enter <= leave;
}

bool RayOnCapsule(Vec3 from, Vec3 way, float half, float radius, float& distance, Vec3& normal) {
    // Its wall, then the ball at the end that is passed first.
    const float a = way.x * way.x + way.z * way.z, b = from.x * way.x + from.z * way.z,
                c = from.x * from.x + from.z * from.z - radius * radius;
    const float root = b * b - a * c;
    if (root < 0 || (a <= 0 && c > 0)) return false;
    float end = way.y > 0 ? -half : half;
    if (a > 0) {
        distance = (-b - std::sqrt(root)) / a;
        const float height = from.y + way.y * distance;
        if (std::abs(height) <= half) {
            normal = Normalized({from.x + way.x * distance, 0, from.z + way.z * distance});
            return distance >= 0;
        }
        end = height > 0 ? half : -half;
    }
    const Vec3 away = from - Vec3{0, end, 0};
    const float along = Dot(away, way), under = along * along - Dot(away, away) + radius * radius;
    if (under < 0) return false;
    distance = -along - std::sqrt(under);
    normal = Normalized(away + way * distance);
    return distance >= 0;
}

}  // namespace

Vec3 Shape::Reach() const {
    const auto along = [&](float a, float b, float c) {
        return std::abs(a) * half.x + std::abs(b) * half.y + std::abs(c) * half.z + radius;
    };
    return {along(x.x, y.x, z.x), along(x.y, y.y, z.y), along(x.z, y.z, z.z)};
}

bool Overlap(const Shape& a, const Shape& b) { return Length(Between(a, b).at) <= a.radius + b.radius + Near; }

bool Raycast(Vec3 from, Vec3 direction, float distance, const Shape& shape, Touch& touch) {
    const bool isCapsule = shape.half.x == 0 && shape.half.z == 0;
    if (shape.radius > 0 && !isCapsule) return Sweep(Shape::Sphere(from, 0), direction, distance, shape, touch) && touch.distance > 0;
    const Vec3 at = Into(shape, from - shape.center), way = Into(shape, direction);
    Vec3 normal;
    const bool met = isCapsule ? RayOnCapsule(at, way, shape.half.y, shape.radius, touch.distance, normal)
                               : RayOnBox(at, way, shape.half, touch.distance, normal);
    if (!met || touch.distance > distance) return false;
    touch.point = from + direction * touch.distance;
    touch.normal = OutOf(shape, normal);
    return true;
}

bool Sweep(const Shape& moving, Vec3 direction, float distance, const Shape& shape, Touch& touch) {
    // As far as both are apart it can go without touching. A few such steps end where they touch.
    Shape at = moving;
    touch = {0, moving.center, -direction};
    for (int round = 0; round < MostRounds; ++round) {
        const auto [way, on] = Between(at, shape);
        const float length = Length(way);
        if (length > 0) touch.normal = way * (1 / length);
        touch.point = on + touch.normal * shape.radius;
        // What surely lies between them that way, also when the shortest one isn't quite exact.
        const float gap = Dot(touch.normal, Furthest(at, -touch.normal) - Furthest(shape, touch.normal)) - moving.radius - shape.radius;
        if (gap <= Near || length <= 0) return true;
        const float speed = -Dot(direction, touch.normal);
        if (speed <= 0) return false;
        touch.distance += gap / speed;
        if (!(touch.distance <= distance)) return false;
        at.center = moving.center + direction * touch.distance;
    }
    return true;
}

}  // namespace engine
