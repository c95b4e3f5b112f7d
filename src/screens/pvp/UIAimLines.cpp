/*
 * Draws dotted arcs with a pointed end from one place in the world to another, on the UI's own
 * layer. Show takes the lines and the camera that sees them; Prepare finds the UI camera and asks
 * for a redraw when the first start has moved on the screen, and Draw turns both ends into local
 * points through Seen.
 */
#include "screens/pvp/UIAimLines.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(UIAimLines)

namespace {

constexpr Color Rim{0.06f, 0.07f, 0.16f, 0.85f};

// A quad with two corners at the end makes a triangle, as long as it is wide.
void AddTip(UIQuads& quads, Vec2 end, Vec2 along, float size, Color color) {
    const Vec2 side{-along.y, along.x}, base = end - along * size;
    quads.Add({base + side * (size * 0.5f), end, end, base - side * (size * 0.5f)}, {color, color, color, color});
}

}  // namespace

/// Eight corners are round enough for a dot.
void UIAimLines::AddDot(UIQuads& quads, Vec2 middle, float radius, Color color) {
    // Cosine and sine of 22.5 degrees, which put the eight corners evenly on the circle; three
    // stacked quads fill it.
    const float far = radius * 0.924f, near = radius * 0.383f;
    const auto at = [middle](float x, float y) { return Vec2{middle.x + x, middle.y + y}; };
    quads.Add({at(-near, far), at(near, far), at(far, near), at(-far, near)}, {color, color, color, color});
    quads.Add({at(-far, near), at(far, near), at(far, -near), at(-far, -near)}, {color, color, color, color});
    quads.Add({at(-far, -near), at(far, -near), at(near, -far), at(-near, -far)}, {color, color, color, color});
}

void UIAimLines::Show(std::vector<Line> shown, SceneCamera* seenBy) {
    if (shown == lines && gameCamera == seenBy) return;
    lines = std::move(shown);
    gameCamera = seenBy;
    Changed();
}

// From the world to a share of the game's viewport, from there to a share of the UI camera's, then
// back through the world into this widget's space. Both cameras must be set.
Vec2 UIAimLines::Seen(Vec3 place) const {
    const Vec2 share = gameCamera->FromWorld(place);
    const Rect from = gameCamera->viewport, to = uiCamera->Place();
    const Vec3 world =
        uiCamera->ToWorld({(from.x + share.x * from.width - to.x) / to.width, (from.y + share.y * from.height - to.y) / to.height});
    const Vec3 local = Object().WorldMatrix().Inverted().Point(world);
    return {local.x, local.y};
}

void UIAimLines::Prepare() {
    if (!uiCamera) uiCamera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (lines.empty() || !gameCamera || !uiCamera) return;
    const Vec2 at = Seen(lines[0].from);
    // Shifts below half a unit aren't worth a redraw.
    if (std::abs(at.x - drawnAt.x) + std::abs(at.y - drawnAt.y) < 0.5f) return;
    drawnAt = at;
    Changed();
}

void UIAimLines::Draw(UIQuads& quads) {
    if (!gameCamera || !uiCamera) return;
    constexpr float Step = 24, Rise = 0.16f, RimWidth = 1.6f;
    for (const Line& line : lines) {
        const Vec2 from = Seen(line.from), to = Seen(line.to);
        const float length = Length(to - from), size = line.isLarge ? 7 : 5, tip = size * 4.4f;
        // Under 48 units there is no room for dots, and a length of 0 would be divided by below.
        if (length < Step * 2) continue;
        // They rise and fall like a thrown ball.
        const auto at = [&](float t) { return from + (to - from) * t + Vec2{0, 4 * t * (1 - t) * (length * Rise + 20)}; };
        const Vec2 end = at(1 - size / length);
        const Vec2 before = at(1 - (size + tip) / length);
        const Vec2 along = (end - before) * (1 / std::max(Length(end - before), 0.001f));
        // With length 240 and size 5 the tip takes 22, so 213 / 24 gives 8, and dots 2 to 8 are
        // drawn.
        const int dots = int((length - tip - size) / Step);
        for (int i = 2; i <= dots; ++i) {  // the first lie over whoever aims
            const Vec2 middle = at(float(i) * Step / length);
            AddDot(quads, middle, size + RimWidth, Rim);
            AddDot(quads, middle, size, line.color);
        }
        // The rim goes in first, longer and 3 units ahead, so that it shows around the coloured
        // tip.
        AddTip(quads, end + along * 3, along, tip + 5, Rim);
        AddTip(quads, end, along, tip, line.color);
    }
}

}  // namespace game
