#pragma once

#include "tools/content/draw/Canvas.h"

namespace content {

/// Draws a whole SVG file with its upper left corner at 0, 0. Throws when it can't be read.
void DrawSvg(Canvas& canvas, std::string_view svg);
/// Its width and height in units, from the view box.
Vec2 SvgSize(std::string_view svg);

}  // namespace content
