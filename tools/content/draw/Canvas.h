#pragma once

#include <vector>

#include "engine/base/Pixels.h"
#include "tools/content/draw/Path.h"

namespace content {

/// What a shape is filled with: one colour, or a gradient along a line or out from a centre. Places are in the shape's own units.
struct Paint {
    struct Stop {
        float at;
        Color color;
    };
    std::vector<Stop> stops;  // by `at`; one stop: plain
    Vec2 from, to;            // of a line
    Vec2 center, radius;      // radius 0: a line

    Paint(Color plain) : stops{{0, plain}} {}
    static Paint Line(Vec2 from, Vec2 to, std::vector<Stop> stops);
    static Paint Around(Vec2 center, Vec2 radius, std::vector<Stop> stops);
    Color At(Vec2 place) const;
};

enum class FillRule : uint8_t { NonZero, EvenOdd };

/// A picture to draw on with smooth edges. Premultiplied floats inside, so that many thin layers add up without steps.
class Canvas {
public:
    /// `scale`: pixels in one unit.
    Canvas(int widthPixels, int heightPixels, float scale = 1);

    int Width() const { return width; }
    int Height() const { return height; }
    float Scale() const { return scale; }

    /// Applied to all that is drawn from now on, before the scale.
    Affine transform;
    float alpha = 1;

    void Fill(const Path& path, const Paint& paint, FillRule rule = FillRule::NonZero);
    void Stroke(const Path& path, float strokeWidth, const Paint& paint, bool roundEnds = false);
    /// The shape's blurred shadow; `blur` is the width of its soft edge, half inside and half outside.
    void Shadow(const Path& path, Vec2 offset, float blur, Color color);
    /// A soft spot that fades to nothing at `radius`.
    void Glow(Vec2 center, Vec2 radius, Color color);
    void Draw(const Pixels& picture, const Rect& place, Color tint = {}, const Rect& part = {0, 0, 1, 1});
    /// Blurs all that was drawn so far.
    void Blur(float radius);

    /// One pixel, laid over what is there.
    void Blend(int x, int y, Color color, float coverage) {
        const float a = color.a * coverage * alpha;
        if (a <= 0) return;
        float* p = &data[(size_t(y) * size_t(width) + size_t(x)) * 4];
        p[0] += color.r * a - p[0] * a;
        p[1] += color.g * a - p[1] * a;
        p[2] += color.b * a - p[2] * a;
        p[3] += a - p[3] * a;
    }

    /// Clear pixels take the colour of their neighbours, so that a stretched picture has no dark seam.
    Pixels ToPixels() const;

private:
    struct Mask {  // how much of each pixel a shape covers
        int x = 0, y = 0, width = 0, height = 0;
        std::vector<float> cover;
    };
    Mask Cover(const Path& pixels, FillRule rule, int margin = 0) const;
    static void BlurPlane(float* data, int width, int height, int channels, float radius);

    int width, height;
    float scale;
    std::vector<float> data;
};

}  // namespace content
