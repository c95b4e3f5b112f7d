#pragma once

#include "tools/content/draw/Canvas.h"

namespace content {

/// Draws the part of SVG that our pictures use: paths, circles, groups, transforms, plain colours and gradients, fills and strokes.
/// Throws on an element it does not know, so that nothing is left out silently.
void DrawSvg(Canvas& canvas, std::string_view svg);
/// Its width and height in units, from the view box.
Vec2 SvgSize(std::string_view svg);

}  // namespace content
