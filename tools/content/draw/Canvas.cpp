/*
 * Draws shapes with smooth edges into an image of floats and turns it into bytes at the end. Fill,
 * Shadow and Draw share one path: the shape is brought from units to pixels, Cover measures how
 * much of each pixel it takes, and Blend lays a colour on by that share; Stroke and Glow end in
 * Fill. The colours in `data` are multiplied by their alpha, which lets Blur average them directly
 * and makes ToPixels divide. Masks may reach beyond the image, so the loops over them cut to it.
 */
#include "tools/content/draw/Canvas.h"

#include <algorithm>

namespace content {

Paint Paint::Line(Vec2 from, Vec2 to, std::vector<Stop> stops) {
    Paint paint{Color()};
    paint.stops = std::move(stops);
    paint.from = from, paint.to = to;
    return paint;
}

Paint Paint::Around(Vec2 center, Vec2 radius, std::vector<Stop> stops) {
    Paint paint{Color()};
    paint.stops = std::move(stops);
    paint.center = center, paint.radius = radius;
    return paint;
}

Color Paint::At(Vec2 place) const {
    // One stop is a plain colour and needs no geometry.
    if (stops.size() == 1) return stops[0].color;
    float t;
    // A radius above 0 is what tells Around from Line. Distance is measured in radii, so t is 1 on
    // the rim of the ellipse.
    if (radius.x > 0) {
        t = Length(Vec2{(place.x - center.x) / radius.x, (place.y - center.y) / radius.y});
    } else {
        const Vec2 along = to - from;
        // How far `place` has come along the line, whatever its distance to the side: from y 10 to
        // y 30, a place at y 15 gives 0.25.
        t = Dot(place - from, along) / Dot(along, along);
    }
    if (t <= stops[0].at) return stops[0].color;
    // The stops must be in rising order. Two at the same place make a hard edge: t is never below
    // the second once it has passed the first, so nothing is divided by zero.
    for (size_t i = 1; i < stops.size(); ++i) {
        const Stop &a = stops[i - 1], &b = stops[i];
        if (t < b.at) return Lerp(a.color, b.color, (t - a.at) / (b.at - a.at));
    }
    return stops.back().color;
}

Canvas::Canvas(int widthPixels, int heightPixels, float scale)
    : width(widthPixels), height(heightPixels), scale(scale), data(size_t(widthPixels) * size_t(heightPixels) * 4) {}

/// Each row of pixels is crossed by 16 lines; along a line the covered length is exact.
Canvas::Mask Canvas::Cover(const Path& path, FillRule rule, int margin) const {
    constexpr int Lines = 16;
    const Rect box = path.Bounds();
    Mask mask;
    // The box is cut to the image widened by `margin`, then widened by it once more. So a shape
    // just outside can still blur into the image, and a huge one doesn't ask for a huge mask.
    mask.x = std::max(-margin, int(std::floor(box.x))) - margin;
    mask.y = std::max(-margin, int(std::floor(box.y))) - margin;
    mask.width = std::min(width + margin, int(std::ceil(box.x + box.width))) + margin - mask.x;
    mask.height = std::min(height + margin, int(std::ceil(box.y + box.height))) + margin - mask.y;
    // A path without area, or too far outside, gives an empty mask.
    if (box.width <= 0 || box.height <= 0 || mask.width <= 0 || mask.height <= 0) return {};
    mask.cover.resize(size_t(mask.width) * size_t(mask.height));

    struct Crossing {
        int line;
        float x;
        int turn;
    };
    std::vector<Crossing> crossings;
    const int lineCount = mask.height * Lines;
    for (const Path::Contour& contour : path.Contours()) {
        const size_t count = contour.points.size();
        for (size_t i = 0; i < count; ++i) {
            // The last point is joined to the first, so open contours are filled as if closed.
            Vec2 a = contour.points[i], b = contour.points[(i + 1) % count];
            if (a.y == b.y) continue;
            const int turn = a.y < b.y ? 1 : -1;
            if (turn < 0) std::swap(a, b);
            // Line n runs at y = (n + 0.5) / Lines below the mask's upper edge.
            const float top = (a.y - float(mask.y)) * Lines - 0.5f, bottom = (b.y - float(mask.y)) * Lines - 0.5f;
            const int first = std::max(0, int(std::ceil(std::max(top, -1.0f))));
            const int last = std::min(lineCount, int(std::ceil(std::min(bottom, float(lineCount)))));
            const float slope = (b.x - a.x) / (b.y - a.y);
            for (int line = first; line < last; ++line)
                crossings.push_back({line, a.x + ((float(line) + 0.5f) / Lines + float(mask.y) - a.y) * slope - float(mask.x), turn});
        }
    }
    // By line and then from left to right, so that neighbours in the list enclose the spans filled
    // below.
    std::sort(crossings.begin(), crossings.end(), [](const Crossing& a, const Crossing& b) {
        return a.line != b.line ? a.line < b.line : a.x != b.x ? a.x < b.x : a.turn < b.turn;
    });

    int winding = 0;
    for (size_t i = 0; i + 1 < crossings.size(); ++i) {
        const Crossing &here = crossings[i], &next = crossings[i + 1];
        // Counts the edges passed so far on this line, +1 for those running down and -1 for those
        // running up. It tells whether the span between `here` and `next` is inside.
        winding += here.turn;
        if (here.line != next.line) {
            winding = 0;
            continue;
        }
        if (rule == FillRule::NonZero ? winding == 0 : (winding & 1) == 0) continue;
        // A span wholly beside the mask shrinks to nothing here and is skipped.
        const float x0 = Clamp(here.x, 0, float(mask.width)), x1 = Clamp(next.x, 0, float(mask.width));
        if (x0 >= x1) continue;
        float* row = &mask.cover[size_t(here.line / Lines) * size_t(mask.width)];
        // A span from 2.25 to 4.5 adds 0.75, 1 and 0.5 sixteenths to pixels 2, 3 and 4. One that
        // ends at the mask's right edge has to stay in the last pixel, hence the limit. Sixteen
        // full lines add up to 1, though overlaps of rounding may go slightly over, so callers cap
        // it.
        const int p0 = int(x0), p1 = std::min(int(x1), mask.width - 1);
        if (p0 == p1) {
            row[p0] += (x1 - x0) / Lines;
            continue;
        }
        row[p0] += (float(p0 + 1) - x0) / Lines;
        for (int x = p0 + 1; x < p1; ++x) row[x] += 1.0f / Lines;
        row[p1] += (x1 - float(p1)) / Lines;
    }
    return mask;
}

void Canvas::Fill(const Path& path, const Paint& paint, FillRule rule) {
    // `transform` acts first, then the scale. The way back is needed because a paint is given in
    // units and asked at each pixel's middle.
    const Affine toPixels = Affine::Scale(scale, scale) * transform, toUnits = toPixels.Inverse();
    const Mask mask = Cover(path.Transformed(toPixels), rule);
    for (int j = std::max(0, -mask.y); j < mask.height && mask.y + j < height; ++j) {
        const float* row = &mask.cover[size_t(j) * size_t(mask.width)];
        for (int i = std::max(0, -mask.x); i < mask.width && mask.x + i < width; ++i) {
            if (row[i] <= 0) continue;
            const int x = mask.x + i, y = mask.y + j;
            Blend(x, y, paint.At(toUnits({float(x) + 0.5f, float(y) + 0.5f})), std::min(row[i], 1.0f));
        }
    }
}

void Canvas::Stroke(const Path& path, float strokeWidth, const Paint& paint, bool roundEnds) {
    // Widened before it is transformed, so the width is in units and grows with the drawing.
    Fill(path.Stroked(strokeWidth, roundEnds), paint);
}

void Canvas::Shadow(const Path& path, Vec2 offset, float blur, Color color) {
    const float radius = blur * scale / 2;
    // The offset comes after `transform`, so a turned shape still throws its shadow to the same
    // side. The margin leaves room for the three averages of BlurPlane: a blur of 16 at scale 1
    // has radius 8, each average reaches 4 pixels, 12 together, and the margin is 14.
    Mask mask = Cover(path.Transformed(Affine::Scale(scale, scale) * Affine::Move(offset.x, offset.y) * transform), FillRule::NonZero,
                      int(radius * 1.5f) + 2);
    if (mask.cover.empty()) return;
    BlurPlane(mask.cover.data(), mask.width, mask.height, 1, radius);
    for (int j = std::max(0, -mask.y); j < mask.height && mask.y + j < height; ++j)
        for (int i = std::max(0, -mask.x); i < mask.width && mask.x + i < width; ++i)
            Blend(mask.x + i, mask.y + j, color, std::min(mask.cover[size_t(j) * size_t(mask.width) + size_t(i)], 1.0f));
}

void Canvas::Glow(Vec2 center, Vec2 radius, Color color) {
    // A smooth step from the middle to the rim, in pieces.
    std::vector<Paint::Stop> stops;
    for (int i = 0; i <= 16; ++i) {
        const float t = 1 - float(i) / 16;
        // The alpha is full in the middle, half at half the radius and 0 on the rim, so the
        // ellipse shows no edge.
        stops.push_back({float(i) / 16, {color.r, color.g, color.b, color.a * t * t * (3 - 2 * t)}});
    }
    Fill(Path::Ellipse(center, radius), Paint::Around(center, radius, std::move(stops)));
}

void Canvas::Draw(const Pixels& picture, const Rect& place, Color tint, const Rect& part) {
    const Affine toPixels = Affine::Scale(scale, scale) * transform, toUnits = toPixels.Inverse();
    const Mask mask = Cover(Path::Box(place).Transformed(toPixels), FillRule::NonZero);
    // `part` is in shares of the picture, from 0 to 1; from here on it is in the picture's pixels.
    const float px = part.x * float(picture.width), py = part.y * float(picture.height);
    const float pw = part.width * float(picture.width), ph = part.height * float(picture.height);
    // A picture that is made smaller is averaged over all that falls into one pixel.
    const float stepX = pw / place.width * Length(Vec2{toUnits.a, toUnits.b}),
                stepY = ph / place.height * Length(Vec2{toUnits.c, toUnits.d});
    // Samples per pixel in each direction: 200 pixels shown on 100 take two. The 0.01 keeps a
    // rounding error just above 1 from doubling the work and softening the picture.
    const int nx = std::max(1, int(std::ceil(stepX - 0.01f))), ny = std::max(1, int(std::ceil(stepY - 0.01f)));
    const auto texel = [&](int x, int y, float weight, float(&sum)[4]) {
        const uint8_t* p =
            picture.At(std::clamp(x, int(px), int(std::ceil(px + pw)) - 1), std::clamp(y, int(py), int(std::ceil(py + ph)) - 1));
        // Colours count by their alpha, otherwise the hidden colour of clear pixels would tint the
        // edges.
        const float a = float(p[3]) / 255 * weight;
        for (int k = 0; k < 3; ++k) sum[k] += float(p[k]) / 255 * a;
        sum[3] += a;
    };
    for (int j = std::max(0, -mask.y); j < mask.height && mask.y + j < height; ++j) {
        for (int i = std::max(0, -mask.x); i < mask.width && mask.x + i < width; ++i) {
            const float cover = mask.cover[size_t(j) * size_t(mask.width) + size_t(i)];
            if (cover <= 0) continue;
            float sum[4] = {};
            for (int sy = 0; sy < ny; ++sy) {
                for (int sx = 0; sx < nx; ++sx) {
                    const Vec2 at =
                        toUnits({float(mask.x + i) + (float(sx) + 0.5f) / float(nx), float(mask.y + j) + (float(sy) + 0.5f) / float(ny)});
                    // Pixel middles lie at halves, hence the 0.5. With u = 3.25, pixel 3 weighs
                    // 0.75 and pixel 4 weighs 0.25.
                    const float u = px + (at.x - place.x) / place.width * pw - 0.5f, v = py + (at.y - place.y) / place.height * ph - 0.5f;
                    const int x = int(std::floor(u)), y = int(std::floor(v));
                    const float fx = u - float(x), fy = v - float(y);
                    texel(x, y, (1 - fx) * (1 - fy), sum);
                    texel(x + 1, y, fx * (1 - fy), sum);
                    texel(x, y + 1, (1 - fx) * fy, sum);
                    texel(x + 1, y + 1, fx * fy, sum);
                }
            }
            if (sum[3] <= 0) continue;
            // Colour is divided by the gathered alpha, which undoes the weighting; alpha is
            // divided by the number of samples, as the weights of each sample add up to 1.
            const Color color{sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3], sum[3] / float(nx * ny)};
            Blend(mask.x + i, mask.y + j, color * tint, std::min(cover, 1.0f));
        }
    }
}

void Canvas::Blur(float radius) { BlurPlane(data.data(), width, height, 4, radius * scale); }

/// Three running averages along rows and columns come close to a bell curve. Beyond the edge the last pixel goes on.
void Canvas::BlurPlane(float* data, int width, int height, int channels, float radius) {
    // Each average spans 2 * reach + 1 pixels: radius 8 gives reach 4 and 9 pixels. A radius below
    // 1 changes nothing.
    const int reach = int(radius * 0.5f + 0.5f);
    if (reach < 1) return;
    std::vector<float> line;
    // Works on rows and columns alike: `step` is the distance in floats from one value to the
    // next.
    const auto run = [&](float* first, int count, size_t step) {
        line.resize(size_t(count));
        for (int pass = 0; pass < 3; ++pass) {
            const auto value = [&](int i) { return first[size_t(std::clamp(i, 0, count - 1)) * step]; };
            // One value enters and one leaves at each pixel, so the cost doesn't grow with the
            // radius. Double keeps the errors of this long sum small.
            double sum = 0;
            for (int i = -reach; i <= reach; ++i) sum += value(i);
            for (int i = 0; i < count; ++i) {
                line[size_t(i)] = float(sum / (2 * reach + 1));
                sum += value(i + reach + 1) - value(i - reach);
            }
            // Copied back only after the pass, because the sum still reads old values behind the
            // current pixel.
            for (int i = 0; i < count; ++i) first[size_t(i) * step] = line[size_t(i)];
        }
    };
    const size_t rowStep = size_t(width) * size_t(channels);
    for (int c = 0; c < channels; ++c) {
        for (int y = 0; y < height; ++y) run(data + size_t(y) * rowStep + size_t(c), width, size_t(channels));
        for (int x = 0; x < width; ++x) run(data + size_t(x) * size_t(channels) + size_t(c), height, rowStep);
    }
}

Pixels Canvas::ToPixels() const {
    Pixels out(width, height);
    const auto byte = [](float v) { return uint8_t(v <= 0 ? 0 : v >= 1 ? 255 : int(v * 255 + 0.5f)); };
    for (size_t i = 0; i < data.size(); i += 4) {
        const float a = data[i + 3];
        if (a <= 0) continue;
        // Bytes hold the plain colour, so the multiplication by alpha is undone.
        for (size_t k = 0; k < 3; ++k) out.data[i + k] = byte(data[i + k] / a);
        out.data[i + 3] = byte(a);
    }
    // Two rounds reach as far as smoothing and one halving of the picture look.
    std::vector<uint8_t> known(size_t(width) * size_t(height));
    // Clear pixels get the mean colour of their neighbours while their alpha stays 0. Otherwise
    // smoothing would mix their own unset colour into the edges.
    for (size_t i = 0; i < known.size(); ++i) known[i] = data[i * 4 + 3] > 0;
    for (int round = 0; round < 2; ++round) {
        // Neighbours are judged by the state before the round, so colour spreads exactly one pixel
        // each time and not along the direction of the loops.
        const std::vector<uint8_t> before = known;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                if (before[size_t(y) * size_t(width) + size_t(x)]) continue;
                int sum[3] = {}, count = 0;
                for (int dy = -1; dy <= 1; ++dy) {
                    for (int dx = -1; dx <= 1; ++dx) {
                        const int nx = x + dx, ny = y + dy;
                        if (nx < 0 || ny < 0 || nx >= width || ny >= height || !before[size_t(ny) * size_t(width) + size_t(nx)]) continue;
                        for (int k = 0; k < 3; ++k) sum[k] += out.At(nx, ny)[k];
                        ++count;
                    }
                }
                // Too far from anything drawn for this round; the next may reach it.
                if (!count) continue;
                for (int k = 0; k < 3; ++k) out.At(x, y)[k] = uint8_t(sum[k] / count);
                known[size_t(y) * size_t(width) + size_t(x)] = 1;
            }
        }
    }
    return out;
}

}  // namespace content
