/*
 * Paints a frame by working out, for each pixel centre, the distance to the frame's outline.
 * DrawFrame goes through the layers in their order, and the layer's kind decides how Outline's
 * distance becomes a coverage, which is blended onto one Canvas. Streak adds grain to fills row by
 * row, and SoftMax eases the joins of notched and cut corners. Distances are in units and negative
 * inside; multiplied by the scale they make edges one pixel soft.
 */
#include "tools/content/draw/Frame.h"

#include <algorithm>

#include "tools/content/draw/Canvas.h"

namespace content {

/// The larger of two distances, with the corner between them softened over `k` units.
static float SoftMax(float a, float b, float k) {
    // h is 1 where the distances are equal and 0 once they differ by k. With k = 2.5 the result is
    // raised by at most 0.625.
    const float h = std::max(k - std::fabs(a - b), 0.0f) / k;
    return std::max(a, b) + h * h * k / 4;
}

namespace {
struct Outline {
    float width, height;
    CornerShape corner;
    float radius;
    bool above, below;

    /// Distance to the edge, negative inside.
    float operator()(float x, float y) const {
        // Folds the four corners into one: px and py are 0 on a side and negative inside. At width
        // 100, x = 10 and x = 90 both give -10.
        const float px = std::fabs(x - width / 2) - width / 2, py = std::fabs(y - height / 2) - height / 2;
        const float box = std::max(px, py);
        // Each half of the height has its own switch; without corners there the plain box is the
        // answer.
        if (y > height / 2 ? !below : !above) return box;
        switch (corner) {
            case CornerShape::Notch:
                // The corner lies at px = py = 0, so this term is positive within `radius` of it
                // and carves out the quarter circle.
                return SoftMax(box, radius - std::sqrt(px * px + py * py), 2.5f);
            case CornerShape::Cut:
                // The factor is one over the root of two, which makes the sum a true distance.
                // With radius 10, the point (-5, -5) lies on the cut.
                return SoftMax(box, (px + py + radius) * 0.70710678f, 2.5f);
            case CornerShape::Round:
                break;
        }
        // Measured from the centre of the corner's arc: the root counts beyond it, the min term
        // deeper inside.
        const float qx = px + radius, qy = py + radius, ox = std::max(qx, 0.0f), oy = std::max(qy, 0.0f);
        return std::sqrt(ox * ox + oy * oy) + std::min(std::max(qx, qy), 0.0f) - radius;
    }
};
}  // namespace

/// Three waves of chance across the boards. Sine by its own series: the picture must be the same from every C library.
static float Streak(float y) {
    const auto chance = [](double n) {
        const double turn = 6.283185307179586;
        double x = n - turn * std::floor(n / turn);  // 0 to 2 pi
        // Folded to between -pi and pi, where the few terms below are enough.
        if (x > turn / 2) x -= turn;
        double term = x, sine = x;
        for (int i = 1; i < 14; ++i) sine += term *= -x * x / ((2 * i) * (2 * i + 1));
        // The large factor magnifies the smallest difference in the sine, so the fraction kept
        // looks random but repeats for the same n.
        const double spread = sine * 43758.5;
        return float(spread - std::floor(spread));
    };
    float value = 0, strength = 1;
    for (const double wave : {0.9, 2.1, 4.7}) {
        const double t = double(y) * wave * 0.35, i = std::floor(t);
        const float u = float(t - i), s = u * u * (3 - 2 * u);
        // Blends the chances of neighbouring steps, so streaks have no hard edges. Strengths 1,
        // 0.6 and 0.36 keep the sum within about 0.98 of zero.
        value += strength * (Lerp(chance(i * 127.1 + wave * 31.7), chance((i + 1) * 127.1 + wave * 31.7), s) - 0.5f);
        strength *= 0.6f;
    }
    return value;
}

Pixels DrawFrame(const Frame& frame, float scale) {
    const float w = frame.size.x, h = frame.size.y;
    // The canvas keeps a scale of 1, because the loops below count pixels and convert to units
    // themselves.
    Canvas canvas(int((w + 2 * frame.bleed) * scale + 0.5f), int((h + 2 * frame.bleed) * scale + 0.5f));
    const auto smooth = [](float t) { return t * t * (3 - 2 * t); };
    for (const FrameLayer& layer : frame.layers) {
        const float shapeHeight = h - layer.cutBottom;
        const Outline shape{w, shapeHeight, frame.corner, frame.cornerRadius, frame.cornersAbove, frame.cornersBelow};
        Outline cast = shape;  // a notch casts the shadow of a round corner; through a deep one there is light
        if (layer.kind == FrameLayer::Kind::Shadow && frame.corner == CornerShape::Notch) {
            constexpr float Deep = 16;
            cast.corner = frame.cornerRadius < Deep ? CornerShape::Round : CornerShape::Cut;
            // A notch of 12 casts a round corner of 15, one of 20 a cut of 30.
            cast.radius *= frame.cornerRadius < Deep ? 1.25f : 1.5f;
        }
        for (int j = 0; j < canvas.Height(); ++j) {
            // Units from the frame's top, so rows in the bleed are negative: with bleed 4 and
            // scale 2 the first is at -3.75.
            const float y = (float(j) + 0.5f) / scale - frame.bleed;
            Color rowColor = layer.color;
            if (layer.kind == FrameLayer::Kind::Fill) {
                rowColor = Lerp(layer.color, layer.to, Clamp01((y - layer.dy - layer.inset) / (shapeHeight - 2 * layer.inset)));
                if (layer.grain > 0) {
                    const float streak = Streak(y) * layer.grain;
                    rowColor = {Clamp01(rowColor.r + streak), Clamp01(rowColor.g + streak * 0.9f), Clamp01(rowColor.b + streak * 0.8f),
                                rowColor.a};
                }
            }
            for (int i = 0; i < canvas.Width(); ++i) {
                const float x = (float(i) + 0.5f) / scale - frame.bleed;
                // Adding the inset raises the distance, which moves the edge inwards.
                const float distance = cast(x - layer.dx, y - layer.dy) + layer.inset;
                const float inside = Clamp01(0.5f - distance * scale);
                float cover = 0;
                switch (layer.kind) {
                    case FrameLayer::Kind::Fill:
                        cover = inside;
                        break;
                    case FrameLayer::Kind::Line:
                        // A band from the edge to `width` inside it, measured from its middle.
                        cover = Clamp01(0.5f - (std::fabs(distance + layer.width / 2) - layer.width / 2) * scale);
                        break;
                    case FrameLayer::Kind::Shadow:
                        // Full at half the blur inside, a half on the edge, nothing at half the
                        // blur outside.
                        cover = smooth(Clamp01(1 - (distance + layer.blur / 2) / layer.blur));
                        if (layer.outsideOnly) cover *= Clamp01(0.5f + distance * scale);
                        break;
                    case FrameLayer::Kind::Inner: {
                        const float t = Clamp01(1 + distance / layer.blur);
                        // Taking the inset off again clips at the outer edge; between it and the
                        // inset edge t stays 1.
                        cover = t * t * Clamp01(0.5f - (distance - layer.inset) * scale);  // a ring around an inset keeps the dark
                        break;
                    }
                    case FrameLayer::Kind::Edge: {
                        // The shape moved by the layer's width: what lies inside the shape but
                        // outside the moved one is the strip along its top or bottom.
                        const float beyond =
                            shape(x - layer.dx, y - layer.dy + (layer.atBottom ? layer.width : -layer.width)) + layer.inset;
                        cover = inside * Clamp01(0.5f + beyond * scale);
                        break;
                    }
                    case FrameLayer::Kind::Mat:
                        cover = Clamp01(0.5f + distance * scale);
                        break;
                    case FrameLayer::Kind::Glow: {
                        const float gx = (x - w * layer.at.x) / (w * layer.radius.x), gy = (y - h * layer.at.y) / (h * layer.radius.y);
                        cover = smooth(Clamp01(1 - std::sqrt(gx * gx + gy * gy))) * inside;
                        break;
                    }
                }
                canvas.Blend(i, j, rowColor, cover);
            }
        }
    }
    return canvas.ToPixels();
}

}  // namespace content
