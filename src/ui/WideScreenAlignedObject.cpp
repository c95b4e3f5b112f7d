/*
 * Fits an object to the window's shape by the width that the picture has beyond the 1280 of the
 * layout. Position and size are remembered at creation, and each later change is worked out from
 * those, so repeated resizing doesn't add up. The camera's size is looked at in every update, but
 * the object is touched only when the extra width has changed.
 */
#include "ui/WideScreenAlignedObject.h"

#include <cmath>

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"

namespace game {

RECORD_ENUM_NAMED(WideScreenAlignedObject::Side, "Side", LeftSafe, RightSafe, StretchWidgetMax, StretchWidgetSafe, StretchRotatedWidgetMax,
                  StretchRotatedWidgetSafe, LeftMax, RightMax)
MEMBERS(WideScreenAlignedObject, side)

namespace {

using Side = WideScreenAlignedObject::Side;
constexpr float Width = 1280, Height = 720;
constexpr float SafeAspect = 1440 / Height, MaxAspect = 1570 / Height, Threshold = 0.01f;

bool IsPosition(Side side) { return side == Side::LeftSafe || side == Side::RightSafe || side == Side::LeftMax || side == Side::RightMax; }
bool IsLeft(Side side) { return side == Side::LeftSafe || side == Side::LeftMax; }
bool IsSafe(Side side) {
    return side == Side::LeftSafe || side == Side::RightSafe || side == Side::StretchWidgetSafe || side == Side::StretchRotatedWidgetSafe;
}
bool IsRotated(Side side) { return side == Side::StretchRotatedWidgetMax || side == Side::StretchRotatedWidgetSafe; }

}  // namespace

// The height counts as 720 whatever the window has, so only the shape matters. A picture of 1600
// by 720 has an aspect of 2.22: safe sides stop at 2, which gives 1440 - 1280 = 160, the others at
// 1570 / 720, which gives 290. At 4 to 3 it is 960 - 1280 = -320.
float WideScreenAlignedObject::ExtraWidth(Side side, Vec2 cameraSize) {
    // Without a height there is nothing to divide by; the layout's own shape then gives 0.
    const float aspect = cameraSize.y > 0 ? cameraSize.x / cameraSize.y : Width / Height;
    if (std::abs(aspect - Width / Height) < Threshold) return 0;
    return std::min(aspect, IsSafe(side) ? SafeAspect : MaxAspect) * Height - Width;
}

void WideScreenAlignedObject::OnCreate() {
    _cam = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    _startLocalPosition = Object().LocalPosition();
    // A rotated widget runs across the screen with its height, so that is what counts as its
    // width. Sides that only move never read it.
    if (const UIWidget* widget = Object().Get<UIWidget>()) _startWidth = IsRotated(side) ? widget->Height() : widget->Width();
    else if (const UIPanel* panel = Object().Get<UIPanel>()) _startWidth = int(IsRotated(side) ? panel->ClipSize().y : panel->ClipSize().x);
    Invalidate(true);
}

void WideScreenAlignedObject::OnUpdate() { Invalidate(false); }

void WideScreenAlignedObject::Invalidate(bool force) {
    const float extra = _cam ? ExtraWidth(side, _cam->Size()) : 0;
    if (!force && extra == _lastExtra) return;
    _lastExtra = extra;
    if (IsPosition(side)) {
        // Half of the extra width lies on either side of the middle: with 160 a left object moves
        // by -80 and a right one by 80.
        Object().SetLocalPosition(_startLocalPosition + Vec3{(IsLeft(side) ? -extra : extra) / 2, 0, 0});
        return;
    }
    // Rounded up, so that a fraction doesn't leave a gap at the edge.
    const int size = int(std::ceil(extra + float(_startWidth)));
    if (UIWidget* widget = Object().Get<UIWidget>()) {
        if (IsRotated(side)) widget->SetHeight(size);
        else widget->SetWidth(size);
    } else if (UIPanel* panel = Object().Get<UIPanel>()) {
        const Vec2 now = panel->ClipSize();
        panel->SetClip(panel->ClipCenter(), IsRotated(side) ? Vec2{now.x, float(size)} : Vec2{float(size), now.y});
    }
}

}  // namespace game
