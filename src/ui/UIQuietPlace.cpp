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

void UIQuietPlace::OnCreate() { widget = Object().Get<UIWidget>(); }
void UIQuietPlace::OnEnable() { sinceLook = INFINITY; }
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

bool UIQuietPlace::IsQuiet(Vec2 middle, const UICamera& camera) const {
    constexpr float Smallest = 24, Grazed = 3;  // of all buttons; of one that is only touched by the edge
    const Vec2 window = camera.Size(), size{float(widget->Width()) - 2 * Grazed, float(widget->Height()) - 2 * Grazed};
    const Rect view = camera.Place();
    const int columns = int(std::ceil(size.x / Smallest)), rows = int(std::ceil(size.y / Smallest));
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float x = middle.x + size.x * (float(column) / float(columns) - 0.5f);
            const float y = middle.y + size.y * (float(row) / float(rows) - 0.5f);
            const UICollider* touched =
                GetWorld().Service<UISystem>().Pick({view.x + x / window.x * view.width, view.y + y / window.y * view.height});
            const Rect place = touched ? touched->LocalRect() : Rect();
            if (touched && place.width * place.height < window.x * window.y / 4) return false;  // larger ones turn the scene, or shield it
        }
    return true;
}

void UIQuietPlace::Settle(const UICamera& camera) {
    sinceLook = 0;
    const auto isQuiet = [&](Vec2 place) { return IsQuiet(MiddleOf(place, camera.Size()), camera); };
    const auto quiet = std::ranges::find_if(places, isQuiet);
    settled = MiddleOf(quiet == places.end() ? places.front() : *quiet, camera.Size());
}

}  // namespace game
