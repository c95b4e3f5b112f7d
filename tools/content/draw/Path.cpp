/*
 * Builds outlines as lists of points and reads SVG path text into them. Curves and arcs are cut
 * into straight pieces as they are added, so Stroked, Transformed and Bounds deal with points
 * alone. The drawing calls go on from End(), where the last contour stopped; after Close, the next
 * Line starts a new contour at the closed one's first point. FromSvg, Ellipse and Box work through
 * these calls, while Polygon and Stroked put closed contours in directly.
 */
#include "tools/content/draw/Path.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace content {

Affine Affine::Turn(float degrees, Vec2 around) {
    const float radians = degrees * Pi / 180, c = exact::Cos(radians), s = exact::Sin(radians);
    // Read from right to left: the centre goes to 0, 0, the turn happens there, and the centre
    // goes back. Turn(90, {1, 0}) takes (2, 0) to (1, 0), then (0, 1), then (1, 1).
    return Move(around.x, around.y) * Affine{c, s, -s, c, 0, 0} * Move(-around.x, -around.y);
}

Affine Affine::Inverse() const {
    const float determinant = a * d - b * c;
    // A map that flattens the plane, such as a scale by 0, has no inverse. The identity comes back
    // instead, which leaves points where they are.
    if (determinant == 0) return {};
    const float k = 1 / determinant;
    return {d * k, -b * k, -c * k, a * k, (c * f - d * e) * k, (b * e - a * f) * k};
}

Affine operator*(const Affine& l, const Affine& r) {
    return {l.a * r.a + l.c * r.b, l.b * r.a + l.d * r.b,       l.a * r.c + l.c * r.d,
            l.b * r.c + l.d * r.d, l.a * r.e + l.c * r.f + l.e, l.b * r.e + l.d * r.f + l.f};
}

Path& Path::Move(Vec2 to) {
    contours.push_back({{to}, false});
    return *this;
}

Path& Path::Line(Vec2 to) {
    // A closed contour takes no more points, so the line opens a new one where that one began, or
    // at 0, 0 in an empty path.
    if (contours.empty() || contours.back().closed) Move(End());
    // Repeated points are dropped, so drawing calls leave no pieces without length.
    if (!(contours.back().points.back() == to)) contours.back().points.push_back(to);
    return *this;
}

/// Pieces that keep a curve within 1/100 of a unit: its second differences tell how far it strays from a straight line.
static int Pieces(float bend) {
    // A piece of a curve strays from its chord by at most bend / (8 * count * count); for 1/100
    // that gives count = sqrt(bend * 12.5). The cast rounds down, hence the 1 more.
    const int count = int(std::sqrt(bend * 12.5f)) + 1;
    return count > 64 ? 64 : count;
}

Path& Path::Quad(Vec2 control, Vec2 to) {
    const Vec2 from = End();
    // Twice this length is the curve's second derivative. From (0, 0) by (10, 10) to (20, 0) it is
    // 40, and sqrt(500) = 22.4 gives 23 pieces.
    const int count = Pieces(2 * Length(from - control * 2 + to));
    for (int i = 1; i < count; ++i) {
        const float t = float(i) / float(count), s = 1 - t;
        Line(from * (s * s) + control * (2 * s * t) + to * (t * t));
    }
    // The end is given as it is and not computed, so rounding can't keep a contour from meeting
    // its start.
    return Line(to);
}

Path& Path::Cubic(Vec2 c1, Vec2 c2, Vec2 to) {
    const Vec2 from = End();
    const float first = Length(from - c1 * 2 + c2), second = Length(c1 - c2 * 2 + to);
    // A cubic's second derivative runs evenly between these two values times 6, so the larger one
    // bounds it.
    const int count = Pieces(6 * (first > second ? first : second));
    for (int i = 1; i < count; ++i) {
        const float t = float(i) / float(count), s = 1 - t;
        Line(from * (s * s * s) + c1 * (3 * s * s * t) + c2 * (3 * s * t * t) + to * (t * t * t));
    }
    return Line(to);
}

Path& Path::Arc(Vec2 radius, float turn, bool larger, bool clockwise, Vec2 to) {
    const Vec2 from = End();
    // Without a radius there is no ellipse, and equal ends would make the distance below 0, by
    // which it divides.
    if (radius.x == 0 || radius.y == 0 || from == to) return Line(to);
    // In a frame where the ellipse is a unit circle, its centre lies on the middle line between both ends.
    const Affine toEllipse = Affine::Turn(turn) * Affine::Scale(radius.x, radius.y), toCircle = toEllipse.Inverse();
    const Vec2 a = toCircle(from), b = toCircle(to), middle = (a + b) * 0.5f, half = (b - a) * 0.5f;
    const float distance = Length(half), stretch = distance > 1 ? distance : 1;  // too small a radius grows until it reaches
    // The centre's offset as a multiple of half the chord: nothing when the radius had to grow,
    // since the centre is then the middle. The two flags choose the side.
    const float away =
        std::sqrt(std::fmax(0.0f, stretch * stretch - distance * distance)) / distance * (larger == clockwise ? 1.0f : -1.0f);
    const Vec2 center = middle + Vec2{half.y, -half.x} * away, start = a - center, end = b - center;
    // The signed angle between both radii, from -Pi to Pi. The next two lines move it to the side
    // that the direction asks for, so a quarter turn against the clock can become three quarters
    // with it.
    float angle = exact::Atan2(start.x * end.y - start.y * end.x, Dot(start, end));
    if (clockwise && angle < 0) angle += 2 * Pi;
    if (!clockwise && angle > 0) angle -= 2 * Pi;
    // For a circle, radius times the squared angle is the second derivative that Pieces wants. A
    // quarter of radius 10 gives 24.7, so 18 pieces and 1 more.
    const int count = Pieces(std::fmax(radius.x, radius.y) * stretch * angle * angle) + 1;
    for (int i = 1; i < count; ++i) Line(toEllipse(center + Affine::Turn(angle * float(i) / float(count) * 180 / Pi)(start)));
    return Line(to);
}

Path& Path::Close() {
    if (contours.empty()) return *this;
    Contour& last = contours.back();
    // The closing piece is implied, so a last point equal to the first would make it one without
    // length.
    if (last.points.size() > 1 && last.points.back() == last.points[0]) last.points.pop_back();
    last.closed = true;
    return *this;
}

Path Path::FromSvg(std::string_view text) {
    Path path;
    const char* at = text.data();
    const char* const end = at + text.size();
    const auto skip = [&] {
        while (at < end && (*at == ' ' || *at == ',' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
    };
    const auto number = [&] {
        skip();
        float value = 0;
        const auto [next, error] = std::from_chars(at, end, value);
        if (error != std::errc())
            throw std::runtime_error("path: expected a number at \"" + std::string(at, size_t(end - at > 20 ? 20 : end - at)) + "\"");
        at = next;
        return value;
    };
    char command = 0;
    Vec2 here, bend;  // bend: the last control point, for S and T
    char previous = 0;
    for (skip(); at < end; skip()) {
        // Without a new letter the last command repeats with further numbers.
        if ((*at >= 'A' && *at <= 'Z') || (*at >= 'a' && *at <= 'z')) command = *at++;
        const bool relative = command >= 'a';
        const char kind = relative ? char(command - 32) : command;
        // Fixed for the whole command: a relative curve's points all count from where it started,
        // though here changes on the way.
        const Vec2 base = relative ? here : Vec2();
        const auto point = [&] {
            const float x = number();
            return base + Vec2{x, number()};
        };
        switch (kind) {
            case 'M':
                path.Move(here = point());
                command = relative ? 'l' : 'L';  // further pairs are lines
                break;
            case 'L':
                path.Line(here = point());
                break;
            case 'H':
                path.Line(here = {base.x + number(), here.y});
                break;
            case 'V':
                path.Line(here = {here.x, base.y + number()});
                break;
            case 'C': {
                const Vec2 control = point();
                bend = point();
                here = point();
                path.Cubic(control, bend, here);
                break;
            }
            case 'S': {
                // The last control point mirrored at here, which makes the join smooth: here (10,
                // 0) and bend (8, 3) give (12, -3). After other commands it is here itself.
                const Vec2 control = previous == 'C' || previous == 'S' ? here * 2 - bend : here;
                bend = point();
                here = point();
                path.Cubic(control, bend, here);
                break;
            }
            case 'Q':
                bend = point();
                here = point();
                path.Quad(bend, here);
                break;
            case 'T':
                bend = previous == 'Q' || previous == 'T' ? here * 2 - bend : here;
                here = point();
                path.Quad(bend, here);
                break;
            case 'A': {
                const float rx = number(), ry = number(), turn = number();
                const bool larger = number() != 0, clockwise = number() != 0;
                here = point();
                path.Arc({rx, ry}, turn, larger, clockwise, here);
                break;
            }
            case 'Z':
                path.Close();
                // Close moves the pen back to the contour's start, from which a relative command
                // then counts.
                here = path.End();
                // Numbers can't follow Z: with no command to repeat, the default case below throws
                // and shows the character found.
                command = 0;
                break;
            default:
                throw std::runtime_error(std::string("path: unknown command '") + (command ? command : *at) + "'");
        }
        previous = kind;
    }
    return path;
}

Path Path::Ellipse(Vec2 center, Vec2 radius) {
    constexpr float k = 0.5522848f;  // where the control points of a quarter circle stand
    const auto at = [&](float x, float y) { return center + Vec2{x * radius.x, y * radius.y}; };
    Path path;
    path.Move(at(1, 0)).Cubic(at(1, k), at(k, 1), at(0, 1)).Cubic(at(-k, 1), at(-1, k), at(-1, 0));
    path.Cubic(at(-1, -k), at(-k, -1), at(0, -1)).Cubic(at(k, -1), at(1, -k), at(1, 0)).Close();
    return path;
}

Path Path::Box(const Rect& r, float radius) {
    // k is the distance of a control point from the corner, 1 - 0.5522848 of the radius, the same
    // quarter circle as in Ellipse.
    const float x0 = r.x, y0 = r.y, x1 = r.x + r.width, y1 = r.y + r.height, k = radius * 0.4477152f;
    if (radius <= 0) return Polygon({{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}});
    Path path;
    path.Move({x0 + radius, y0}).Line({x1 - radius, y0}).Cubic({x1 - k, y0}, {x1, y0 + k}, {x1, y0 + radius});
    path.Line({x1, y1 - radius}).Cubic({x1, y1 - k}, {x1 - k, y1}, {x1 - radius, y1});
    path.Line({x0 + radius, y1}).Cubic({x0 + k, y1}, {x0, y1 - k}, {x0, y1 - radius});
    path.Line({x0, y0 + radius}).Cubic({x0, y0 + k}, {x0 + k, y0}, {x0 + radius, y0}).Close();
    return path;
}

Path Path::Polygon(std::initializer_list<Vec2> points) {
    Path path;
    path.contours.push_back({points, true});
    return path;
}

Path Path::Stroked(float width, bool roundEnds) const {
    // One box a piece and one disc a joint, all turning the same way: the non-zero rule makes one shape of them.
    const float radius = width / 2;
    Path out;
    for (const Contour& contour : contours) {
        const std::vector<Vec2>& p = contour.points;
        const size_t count = p.size();
        // An open contour has one piece fewer than points; a closed one has another from the last
        // point to the first. Adding on the left keeps an empty contour from wrapping below 0.
        for (size_t i = 0; i + (contour.closed ? 0 : 1) < count; ++i) {
            const Vec2 from = p[i], to = p[(i + 1) % count], along = to - from;
            const float length = Length(along);
            // Polygon keeps repeated points, and a piece without length has no direction to divide
            // by.
            if (length == 0) continue;
            // Square to the piece and half the width long: from (0, 0) to (10, 0) at width 2 it is
            // (0, 1), and the box runs from y = -1 to 1.
            const Vec2 side{-along.y / length * radius, along.x / length * radius};
            out.contours.push_back({{from - side, to - side, to + side, from + side}, true});
        }
        for (size_t i = 0; i < count; ++i) {
            // Open ends get a disc only when they are to be round; without one the box's edge cuts
            // them straight.
            const bool isEnd = !contour.closed && (i == 0 || i + 1 == count);
            if (!isEnd || roundEnds) out.Add(Circle(p[i], radius));
        }
    }
    return out;
}

Path Path::Transformed(const Affine& by) const {
    Path out = *this;
    // Curves are cut already, so enlarging adds no pieces.
    for (Contour& contour : out.contours)
        for (Vec2& point : contour.points) point = by(point);
    return out;
}

Path& Path::Add(const Path& other) {
    contours.insert(contours.end(), other.contours.begin(), other.contours.end());
    return *this;
}

Rect Path::Bounds() const {
    float x0 = 1e30f, y0 = 1e30f, x1 = -1e30f, y1 = -1e30f;
    for (const Contour& contour : contours) {
        for (const Vec2 p : contour.points) {
            x0 = p.x < x0 ? p.x : x0, x1 = p.x > x1 ? p.x : x1;
            y0 = p.y < y0 ? p.y : y0, y1 = p.y > y1 ? p.y : y1;
        }
    }
    // The limits start the wrong way round and stay so when there is no point; the result is then
    // an empty Rect.
    return x0 > x1 ? Rect() : Rect{x0, y0, x1 - x0, y1 - y0};
}

}  // namespace content
