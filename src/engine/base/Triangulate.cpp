#include "engine/base/Triangulate.h"

#include <algorithm>

#include "engine/base/Sort.h"

namespace engine {
namespace {

float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }
bool Inside(Vec2 a, Vec2 b, Vec2 c, Vec2 p) { return Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0; }

struct Corner {
    Vec2 place;
    uint32_t index;
};
using Ring = std::vector<Corner>;

Ring MakeRing(std::span<const Vec2> points, uint32_t first, bool counterClockwise) {
    Ring ring;
    for (size_t i = 0; i < points.size(); ++i) ring.push_back({points[i], first + uint32_t(i)});
    if (SignedArea(points) > 0 != counterClockwise) std::reverse(ring.begin(), ring.end());
    return ring;
}

/// Opens the area along a line from the hole's rightmost point to a point of the ring that it can see.
void JoinHole(Ring& ring, const Ring& hole) {
    const size_t from =
        size_t(std::max_element(hole.begin(), hole.end(), [](auto& a, auto& b) { return a.place.x < b.place.x; }) - hole.begin());
    const Vec2 p = hole[from].place;
    // The nearest edge to the right ...
    size_t best = ring.size();
    float nearest = 0;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vec2 a = ring[i].place, b = ring[(i + 1) % ring.size()].place;
        if (a.y > p.y || b.y < p.y || a.y == b.y) continue;  // only edges with the area on their left side
        const float x = a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x);
        if (x < p.x || (best < ring.size() && x >= nearest)) continue;
        nearest = x;
        best = a.x > b.x ? i : (i + 1) % ring.size();
    }
    if (best == ring.size()) return;  // the hole lies outside
    // ... whose end may be hidden by a corner in between: then the one at the flattest angle is seen.
    const Vec2 seen{nearest, p.y}, end = ring[best].place;
    const Vec2 low = end.y < p.y ? end : seen, high = end.y < p.y ? seen : end;
    float flattest = -1;
    const size_t first = best;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vec2 q = ring[i].place;
        if (i == first || q.x <= p.x || !Inside(p, low, high, q)) continue;
        if (Turn(ring[(i + ring.size() - 1) % ring.size()].place, q, ring[(i + 1) % ring.size()].place) >= 0) continue;
        const float slope = std::abs(q.y - p.y) / (q.x - p.x);
        if (flattest >= 0 && slope >= flattest) continue;
        flattest = slope;
        best = i;
    }
    // Earlier holes may have doubled that corner: only one of them opens towards this hole.
    const Vec2 chosen = ring[best].place;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vec2 a = ring[(i + ring.size() - 1) % ring.size()].place, c = ring[(i + 1) % ring.size()].place;
        if (!(ring[i].place == chosen)) continue;
        const bool left = Turn(a, chosen, p) >= 0, right = Turn(chosen, c, p) >= 0;
        if (Turn(a, chosen, c) > 0 ? left && right : left || right) best = i;
    }
    Ring bridge{ring[best]};
    for (size_t i = 0; i <= hole.size(); ++i) bridge.push_back(hole[(from + i) % hole.size()]);
    ring.insert(ring.begin() + std::ptrdiff_t(best), bridge.begin(), bridge.end());
}

}  // namespace

float SignedArea(std::span<const Vec2> points) {
    float sum = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % points.size()];
        sum += a.x * b.y - b.x * a.y;
    }
    return sum;
}

std::vector<uint32_t> Triangulate(std::span<const Vec2> outline, std::span<const Outline> holes) {
    std::vector<uint32_t> triangles;
    if (outline.size() < 3) return triangles;
    Ring ring = MakeRing(outline, 0, true);
    std::vector<Ring> inner;
    uint32_t first = uint32_t(outline.size());
    for (const Outline& hole : holes) {
        if (hole.size() >= 3) inner.push_back(MakeRing(hole, first, false));
        first += uint32_t(hole.size());
    }
    const auto right = [](const Ring& r) {
        float x = r[0].place.x;
        for (const Corner& c : r) x = std::max(x, c.place.x);
        return x;
    };
    Sort(inner, [&](const Ring& a, const Ring& b) { return right(a) > right(b); });
    for (const Ring& hole : inner) JoinHole(ring, hole);

    // Cut off ears: corners whose triangle holds no other corner.
    std::vector<size_t> next(ring.size()), before(ring.size());
    for (size_t i = 0; i < ring.size(); ++i) {
        next[i] = (i + 1) % ring.size();
        before[i] = (i + ring.size() - 1) % ring.size();
    }
    const auto isEar = [&](size_t i) {
        const Vec2 a = ring[before[i]].place, b = ring[i].place, c = ring[next[i]].place;
        if (Turn(a, b, c) <= 0) return false;
        for (size_t k = next[next[i]]; k != before[i]; k = next[k]) {
            const Vec2 p = ring[k].place;
            if (p == a || p == b || p == c || Turn(ring[before[k]].place, p, ring[next[k]].place) > 0) continue;
            if (Inside(a, b, c, p)) return false;
        }
        return true;
    };
    size_t at = 0, tried = 0;
    for (size_t left = ring.size(); left > 2;) {
        const float turn = Turn(ring[before[at]].place, ring[at].place, ring[next[at]].place);
        // Straight corners go without a triangle. No ear left: the outline crosses itself; go on with any corner.
        if (turn == 0 || isEar(at) || tried > left) {
            if (turn > 0) triangles.insert(triangles.end(), {ring[before[at]].index, ring[at].index, ring[next[at]].index});
            next[before[at]] = next[at];
            before[next[at]] = before[at];
            --left;
            tried = 0;
            at = next[next[at]];  // not the neighbour: long thin triangles come from going round in a fan
            continue;
        }
        at = next[at];
        ++tried;
    }
    return triangles;
}

}  // namespace engine
