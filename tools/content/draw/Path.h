#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace content {
using namespace engine;

/// Moves, turns and scales points: x' = a x + c y + e, y' = b x + d y + f.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
    static Affine Move(float x, float y) { return {1, 0, 0, 1, x, y}; }
    static Affine Scale(float x, float y) { return {x, 0, 0, y, 0, 0}; }
    static Affine Turn(float degrees, Vec2 around = {});
    Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    Affine Inverse() const;
};
/// First `right`, then `left`.
Affine operator*(const Affine& left, const Affine& right);

/// An outline of straight pieces; curves are cut into them as they are added, finely enough to be drawn eight times as large.
class Path {
public:
    Path& Move(Vec2 to);
    Path& Line(Vec2 to);
    Path& Quad(Vec2 control, Vec2 to);
    Path& Cubic(Vec2 control1, Vec2 control2, Vec2 to);
    /// Part of an ellipse, as SVG files give it: the larger or smaller way round, with or against the clock.
    Path& Arc(Vec2 radius, float turn, bool larger, bool clockwise, Vec2 to);
    Path& Close();

    /// From the form that signs and SVG files use: M L H V C S Q T A Z, large or small. Throws on anything else.
    static Path FromSvg(std::string_view text);
    static Path Circle(Vec2 center, float radius) { return Ellipse(center, {radius, radius}); }
    static Path Ellipse(Vec2 center, Vec2 radius);
    static Path Box(const Rect& box, float radius = 0);
    static Path Polygon(std::initializer_list<Vec2> points);

    /// What a pen of this width leaves, with round joins; open ends are cut straight or rounded. Fill it by the non-zero rule.
    Path Stroked(float width, bool roundEnds = false) const;
    Path Transformed(const Affine& by) const;
    Path& Add(const Path& other);

    struct Contour {
        std::vector<Vec2> points;
        bool closed = false;
    };
    const std::vector<Contour>& Contours() const { return contours; }
    Rect Bounds() const;
    Vec2 End() const {
        return contours.empty() ? Vec2() : contours.back().closed ? contours.back().points[0] : contours.back().points.back();
    }

private:
    std::vector<Contour> contours;
};

}  // namespace content
