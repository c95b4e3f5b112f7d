#pragma once

#include "engine/base/Triangulate.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Outlines.h"

namespace engine {

/// Paints a picture with soft-edged brush strokes and sheets of torn paper: the ground of a place, a sky with stars.
/// The renderer's own triangles do the work, so a large picture takes a moment and no artist's file; until then no renderer is needed.
class Painter {
public:
    /// Shows the given part of the plane, y down; `pixels` along its longer side.
    Painter(const Rect& area, int pixels);

    void Fill(std::span<const Vec2> outline, Color color);
    void Gradient(std::span<const std::pair<float, Color>> stops);  // from top 0 to bottom 1, over everything
    /// A line with round ends. Where `within` is given, only pieces inside of it are painted.
    void Stroke(std::span<const Vec2> line, float width, Color color, const Outline* within = nullptr);
    /// A soft dark border around an outline, fading over `reach`.
    void Shadow(std::span<const Vec2> outline, Vec2 offset, float reach, Color color);

    /// Many short strokes across the box: the grain of grass, sand and earth. Counts are for the whole box.
    struct Strokes {
        int count = 0;
        std::vector<Color> colors;
        float alpha = 0.5f, length = 0.7f, width = 0.1f, angle = 0;
    };
    void Scatter(Chance& chance, const Rect& box, const Strokes& strokes, const Outline* within = nullptr);
    /// Small angular scraps with a shadow: stones, leaves.
    void Crumbs(Chance& chance, const Rect& box, int count, std::span<const Color> colors, float size, const Outline* within = nullptr);
    /// A sheet of torn paper: its edge shows a little below the fill. Gives the fill's outline for what is painted on it.
    Outline TornSheet(Chance& chance, std::span<const Vec2> outline, Color fill, Color edge, float torn);

    struct Painting {
        UiList list;
        int width = 0, height = 0;
    };
    /// What was painted, for Renderer::PaintTexture. The painter is empty afterwards.
    Painting Finish();

private:
    void Quad(const Vec2 (&corners)[4], const uint32_t (&colors)[4]);
    void Border(std::span<const Vec2> outline, float from, float to, Color inner, Color outer);

    Rect area;
    int pixels;
    float pixel;  // in units
    UiList list;
};

}  // namespace engine
