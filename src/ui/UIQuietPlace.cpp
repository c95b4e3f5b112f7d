#include "ui/UIQuietPlace.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"
#include "ui/WideScreenAlignedObject.h"

namespace game {

MEMBERS(UIQuietPlace, places)

static PerWorld<std::vector<UIQuietPlace*>> shown;  // in the order in which they came

void UIQuietPlace::OnCreate() { widget = Object().Get<UIWidget>(); }
void UIQuietPlace::OnEnable() {
    sinceLook = INFINITY;
    shown->push_back(this);
}
void UIQuietPlace::OnDisable() { std::erase(*shown, this); }
void UIQuietPlace::OnLateUpdate() {
    constexpr float LookEvery = 0.25f;
    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!camera || !widget || places.empty()) return;
    sinceLook += GetWorld().Clock().unscaledDelta;
    if (sinceLook >= LookEvery) Settle(*camera);
    const Vec2 window = camera->Size();
    const Vec3 place = camera->ToWorld({settled.x / window.x, settled.y / window.y});
    Object().SetPosition({place.x, place.y, Object().Position().z});
}

Vec2 UIQuietPlace::MiddleOf(Vec2 place, Vec2 window) const {
    constexpr Vec2 Layout{1280, 720};
    constexpr float NearLeft = 200;
    const float aside = place.x < NearLeft ? WideScreenAlignedObject::ExtraWidth(WideScreenAlignedObject::Side::LeftSafe, window) : 0;
    return {place.x + (float(widget->Width()) + window.x - Layout.x - aside) / 2,
            place.y + (float(widget->Height()) + window.y - Layout.y) / 2};
}

bool UIQuietPlace::IsTaken(Vec2 middle) const {
    return std::any_of(shown->begin(), std::ranges::find(*shown, this), [&](const UIQuietPlace* other) {
        const Vec2 apart = other->settled - middle;
        return other->widget && 2 * std::abs(apart.x) < float(widget->Width() + other->widget->Width()) &&
               2 * std::abs(apart.y) < float(widget->Height() + other->widget->Height());
    });
}

/// At how many points of a grid.
int UIQuietPlace::CoveredButtons(Vec2 middle, const UICamera& camera) const {
    constexpr float Smallest = 24, Grazed = 3;  // of all buttons; of one that is only touched by the edge
    const Vec2 window = camera.Size(), size{float(widget->Width()) - 2 * Grazed, float(widget->Height()) - 2 * Grazed};
    const Rect view = camera.Place();
    const int columns = int(std::ceil(size.x / Smallest)), rows = int(std::ceil(size.y / Smallest));
    int covered = 0;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float x = middle.x + size.x * (float(column) / float(columns) - 0.5f);
            const float y = middle.y + size.y * (float(row) / float(rows) - 0.5f);
            const UICollider* touched =
                GetWorld().Service<UISystem>().Pick({view.x + x / window.x * view.width, view.y + y / window.y * view.height});
            const Rect place = touched ? touched->LocalRect() : Rect();
            covered += touched && place.width * place.height < window.x * window.y / 4;  // larger ones turn the scene, or shield it
        }
    return covered;
}

void UIQuietPlace::Settle(const UICamera& camera) {
    constexpr int Taken = 1000;  // worse than any button
    sinceLook = 0;
    int least = INT32_MAX;
    for (const Vec2 place : places) {
        const Vec2 middle = MiddleOf(place, camera.Size());
        const int covered = IsTaken(middle) ? Taken : CoveredButtons(middle, camera);
        if (covered < least) settled = middle;
        least = std::min(least, covered);
        if (least == 0) return;
    }
}

}  // namespace game
