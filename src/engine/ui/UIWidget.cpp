/*
 * Keeps the size, pivot, colour and alpha of an interface rectangle, fits it to other objects
 * through anchors and collects quads for drawing. Setters return early when nothing differs;
 * otherwise they raise the version through Changed or mark the drawing order stale. Enabling and
 * disabling keep the lists of UISystem and the object's widget pointer in step. UpdateAnchors
 * works in world space and turns the result back into whole units.
 */
#include "engine/ui/UIWidget.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"

namespace engine {

RECORD_ENUM(Pivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
MEMBERS(UIWidget, width, height, depth, pivot, color)

void UIWidget::SetSize(int newWidth, int newHeight) {
    newWidth = std::max(newWidth, 0);
    newHeight = std::max(newHeight, 0);
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    Changed();
    SizeChanged();
}

void UIWidget::SetDepth(int value) {
    if (depth == value) return;
    depth = value;
    // A disabled widget is not in the system's list, so its depth can't disturb the order.
    if (Enabled()) GetWorld().Service<UISystem>().orderStale = true;
}

void UIWidget::SetColor(Color value) {
    if (color == value) return;
    color = value;
    Changed();
}

void UIWidget::SetPivot(Pivot value) {
    if (pivot == value) return;
    // The object moves by as much as the pivot does within the rectangle. For 100 by 100 from
    // Center to TopLeft, the offsets (0.5, 0.5) and (0, 1) give a shift of (-50, 50) before
    // rotation and scale.
    const Vec2 by = PivotOffset(value) - PivotOffset(pivot);
    pivot = value;
    const Vec3 moved = Rotate(Object().LocalRotation(), {by.x * float(width), by.y * float(height), 0});
    Object().SetLocalPosition(Object().LocalPosition() + moved * Object().LocalScale());
    Changed();
}

Rect UIWidget::LocalRect() const {
    const Vec2 offset = PivotOffset(pivot);
    return {-offset.x * float(width), -offset.y * float(height), float(width), float(height)};
}

void UIWidget::WorldCorners(Vec3 (&corners)[4]) const {
    const Rect r = LocalRect();
    const Mat4& m = Object().WorldMatrix();
    corners[0] = m.Point({r.x, r.y, 0});
    corners[1] = m.Point({r.x, r.y + r.height, 0});
    corners[2] = m.Point({r.x + r.width, r.y + r.height, 0});
    corners[3] = m.Point({r.x + r.width, r.y, 0});
}

UIPanel* UIWidget::Panel() const {
    GetWorld().Service<UISystem>().SortOut();
    return panel;
}

float UIWidget::FinalAlpha() const {
    UISystem& system = GetWorld().Service<UISystem>();
    system.SortOut();
    // Worked out once per frame number; frame 0 is never taken from the cache. A parent's result
    // already holds the panel's alpha, so the panel is multiplied in only at the topmost widget:
    // 0.5 below a parent of 0.5 on a panel of 0.8 gives 0.2.
    if (alphaFrame != system.frame || !system.frame) {
        alphaFrame = system.frame;
        finalAlpha = color.a * (parentWidget ? parentWidget->FinalAlpha() : panel ? panel->Alpha() : 1);
    }
    return finalAlpha;
}

// ---- anchors ----

namespace {

/// A target's rectangle in the world: that of its widget, its panel, or of the whole screen.
bool RectOf(const GameObject& target, Rect& rect) {
    Vec3 c[4];
    if (target.widget) target.widget->WorldCorners(c);
    else if (target.panel) target.panel->WorldCorners(c);
    else if (UICamera* camera = target.GetWorld().Service<UISystem>().CameraOf(target.Layer())) {
        c[0] = camera->ToWorld({0, 1});
        c[2] = camera->ToWorld({1, 0});
    } else return false;
    // Two opposite corners are enough, which is why the screen case fills only those. The minimum
    // and the absolute value keep the size from going negative when a target is mirrored.
    rect = {std::min(c[0].x, c[2].x), std::min(c[0].y, c[2].y), std::abs(c[2].x - c[0].x), std::abs(c[2].y - c[0].y)};
    return true;
}

}  // namespace

void UIWidget::AnchorTo(GameObject* target) {
    Rect theirs;
    if (!target || !RectOf(*target, theirs)) {
        // Without a target, or with one that has no rectangle, all four edges become free and the
        // widget stays where it is.
        left = right = bottom = top = {};
        return;
    }
    Vec3 mine[4];
    WorldCorners(mine);
    const auto units = [](float world) { return int(std::lround(world * UnitsPerWorld)); };
    // Left and bottom count from the target's lower left corner, right and top from its upper
    // right. A widget from 0.5 to 1.5 in a target from 0 to 2 gets left 180 and right -180.
    AnchorTo(target, units(mine[0].x - theirs.x), units(mine[0].y - theirs.y), units(mine[2].x - theirs.x - theirs.width),
             units(mine[2].y - theirs.y - theirs.height));
}

void UIWidget::AnchorTo(GameObject* target, int l, int b, int r, int t) {
    left = {target, 0, float(l)};
    bottom = {target, 0, float(b)};
    right = {target, 1, float(r)};
    top = {target, 1, float(t)};
    UpdateAnchors();
}

void UIWidget::UpdateAnchors() {
    if (!IsAnchored()) return;
    Vec3 corners[4];
    WorldCorners(corners);
    float x0 = corners[0].x, x1 = corners[2].x, y0 = corners[0].y, y1 = corners[2].y;
    // The size before any edge moves, needed below when only one edge of a pair has a target.
    const float w = x1 - x0, h = y1 - y0;
    const auto edge = [](const UIAnchor& anchor, bool horizontal, float& value) {
        Rect r;
        if (!anchor.target || !RectOf(*anchor.target, r)) return false;
        value = (horizontal ? r.x + r.width * anchor.relative : r.y + r.height * anchor.relative) + anchor.absolute / UnitsPerWorld;
        return true;
    };
    const bool hasLeft = edge(left, true, x0), hasRight = edge(right, true, x1);
    const bool hasBottom = edge(bottom, false, y0), hasTop = edge(top, false, y1);
    if (hasLeft && !hasRight) x1 = x0 + w;  // one edge alone moves the widget
    if (hasRight && !hasLeft) x0 = x1 - w;
    if (hasBottom && !hasTop) y1 = y0 + h;
    if (hasTop && !hasBottom) y0 = y1 - h;

    // The scale below which this widget's units lie.
    const Mat4& m = Object().WorldMatrix();
    // The lengths of the matrix's x and y axes are the world scale. A zero scale would make the
    // divisions below meaningless, so such a widget is left alone.
    const float scaleX = Length({m.m[0], m.m[1], m.m[2]}), scaleY = Length({m.m[4], m.m[5], m.m[6]});
    if (scaleX <= 0 || scaleY <= 0) return;
    // At a scale of 1/360, a world width of 1 becomes 360 units. Edges that have crossed give a
    // negative size, which SetSize turns into 0.
    SetSize(int(std::lround((x1 - x0) / scaleX)), int(std::lround((y1 - y0) / scaleY)));
    const Vec2 at = PivotOffset(pivot);
    const Vec3 place{x0 + (x1 - x0) * at.x, y0 + (y1 - y0) * at.y, m.m[14]};
    // Differences up to a quarter of a unit are ignored, so rounding doesn't move the object again
    // and again.
    if (Length(place - Object().Position()) > 0.25f / UnitsPerWorld) Object().SetPosition(place);
}

void UIWidget::OnEnable() {
    UISystem& system = GetWorld().Service<UISystem>();
    system.widgets.push_back(this);
    // The first widget enabled on an object stands for it; later ones leave the pointer alone.
    if (!Object().widget) Object().widget = this;
    Changed();
}

void UIWidget::OnStart() { UpdateAnchors(); }

void UIWidget::OnDisable() {
    UISystem& system = GetWorld().Service<UISystem>();
    std::erase(system.widgets, this);
    // The panel pointer may be stale here, so it is only compared, and the list is reached through
    // the system's live panels.
    for (UIPanel* there : system.panels)  // its own may have gone before it
        if (there == panel) std::erase(there->widgets, this);
    panel = nullptr;
    parentWidget = nullptr;
    if (Object().widget != this) return;
    Object().widget = nullptr;
    // Another active widget on the same object takes over; with several, the last in component
    // order wins.
    for (const auto& c : Object().Components())
        if (auto* other = dynamic_cast<UIWidget*>(c.get()); other && other != this && other->IsActive() && !other->IsDying())
            Object().widget = other;
}

void UIWidget::Draw(UIQuads&) {}

// ---- quads ----

void UIQuads::Count(Texture texture, UiShader shader) {
    // Only neighbouring quads share a run, which keeps the order of drawing: textures A, A, B, A
    // give runs of 8, 4 and 4 vertices.
    if (runs->empty() || !(runs->back().texture == texture) || runs->back().shader != shader) runs->push_back({texture, shader, 0});
    runs->back().count += 4;
}

void UIQuads::Add(Texture texture, const Rect& p, const Rect& uv, Color upper, Color lower, UiShader shader) {
    const uint32_t above = upper.Packed(), below = lower.Packed();
    // Places have y up but the texture has y down, so the upper corners take uv.y and the lower
    // ones uv.y + uv.height.
    vertices->push_back({p.x, p.y + p.height, uv.x, uv.y, above});
    vertices->push_back({p.x + p.width, p.y + p.height, uv.x + uv.width, uv.y, above});
    vertices->push_back({p.x + p.width, p.y, uv.x + uv.width, uv.y + uv.height, below});
    vertices->push_back({p.x, p.y, uv.x, uv.y + uv.height, below});
    Count(texture, shader);
}

void UIQuads::Add(Texture texture, const Vec2 (&corners)[4], const Vec2 (&uvs)[4], Color color, UiShader shader) {
    for (int i = 0; i < 4; ++i) vertices->push_back({corners[i].x, corners[i].y, uvs[i].x, uvs[i].y, color.Packed()});
    Count(texture, shader);
}

void UIQuads::Add(const Vec2 (&corners)[4], const Color (&colors)[4]) {
    for (int i = 0; i < 4; ++i) vertices->push_back({corners[i].x, corners[i].y, 0, 0, colors[i].Packed()});
    Count({}, UiShader::Picture);
}

}  // namespace engine
