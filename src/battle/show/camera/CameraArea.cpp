/*
 * Decides which area's framing the battle's camera uses, and how far what it looks at may stray.
 * Areas register themselves per world, and in each late update compare their box with whoever is
 * followed. Entering is remembered for every layout but applied only for the active one, so that
 * switching layouts can apply the right area at once. Constraints are a separate list, asked by
 * camera type.
 */
#include "battle/show/camera/CameraArea.h"

#include <limits>

#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/screen/ModeLook.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(CameraArea, config, extents)
MEMBERS(CameraAreaConstraint, cameraType, extents)

namespace {

struct Areas {
    std::vector<CameraArea*> all, starts;
    Dict<int32_t, CameraArea*> entered;  // by layout, where the followed one went in last
    CameraLayoutId active = CameraLayoutId::None;
};
PerWorld<Areas> areas;

PerWorld<std::vector<CameraAreaConstraint*>> constraints;

/// A place in an object's own axes.
Vec3 Into(const GameObject& box, Vec3 p) { return box.WorldMatrix().Inverted().Point(p); }

}  // namespace

void CameraArea::OnEnable() { (config.isStartCamera ? areas->starts : areas->all).push_back(this); }
// Taken out of both lists, so it works whatever isStartCamera says by now. The entry in `entered`
// goes only if it is this area's own; a later area of the layout may have replaced it.
void CameraArea::OnDisable() {
    std::erase(areas->all, this);
    std::erase(areas->starts, this);
    if (areas->entered.ValueOf(config.layoutId) == this) areas->entered.Remove(config.layoutId);
    inside = nullptr;
    if (areas->all.empty()) areas->active = CameraLayoutId::None;  // the next scene chooses anew
}

CameraArea* CameraArea::StartCameraArea() { return areas->starts.empty() ? nullptr : areas->starts.back(); }
CameraLayoutId CameraArea::ActiveLayout() { return areas->active; }
CameraArea* CameraArea::FindCameraAreaByLayoutId(CameraLayoutId layoutId) {
    for (CameraArea* area : areas->all)
        if (area->config.layoutId == int32_t(layoutId)) return area;
    return nullptr;
}

// Tested in the box's own axes, so a turned area works as well. Height is ignored: extents of 20
// and 20 cover a square of 40 by 40 at any level.
bool CameraArea::Contains(Vec3 position) const {
    const Vec3 at = Into(Object(), position);
    return std::abs(at.x) <= extents.x && std::abs(at.z) <= extents.z;
}

void CameraArea::OnLateUpdate() {
    if (config.isStartCamera) return;
    CameraController* camera = CameraController::Instance();
    const CameraTarget* leader = camera ? camera->Context().Followed() : nullptr;
    // Where nobody leads, whoever is watched: also a battle that one only looks at begins.
    const GameObject* followed = leader ? &leader->Object() : camera ? camera->ForcedCameraTarget.Get() : nullptr;
    // Leaving forgets only `inside`, not the entry in `entered`, so the last framing stays in
    // force between areas. Coming back counts as entering again, and so does a change of whom is
    // followed.
    if (!followed || !Contains(followed->Position())) {
        inside = nullptr;
    } else if (inside != followed) {
        inside = followed;
        OnEnteredToCameraArea(*this);
    }
}

void CameraArea::Apply(bool canPlayStartAnim) {
    if (CameraController* camera = CameraController::Instance()) camera->ChangeCameraArea(config, Object().Position(), canPlayStartAnim);
}

void CameraArea::OnEnteredToCameraArea(CameraArea& area) {
    areas->entered[area.config.layoutId] = &area;
    if (area.config.layoutId == int32_t(areas->active)) area.Apply(ModeLook::Current().canPlayStartCameraAnim);
}

// A layout without areas falls back to BattleManual; if that has none either, the active layout
// stays as it was. Start areas don't count in this search.
void CameraArea::ActivateCameraAreaLayout(CameraLayoutId layoutId, bool canPlayStartAnim) {
    if (!FindCameraAreaByLayoutId(layoutId)) {
        if (layoutId != CameraLayoutId::BattleManual) ActivateCameraAreaLayout(CameraLayoutId::BattleManual, canPlayStartAnim);
        return;
    }
    // Set even when nobody has entered an area of this layout yet: the first entry then applies
    // itself.
    areas->active = layoutId;
    if (CameraArea* entered = areas->entered.ValueOf(int32_t(layoutId))) entered->Apply(canPlayStartAnim);
}

void CameraAreaConstraint::OnEnable() { constraints->push_back(this); }
void CameraAreaConstraint::OnDisable() { std::erase(*constraints, this); }

// Inside any box of this type the position stays as it is. Otherwise it is drawn towards the
// nearest edge: 1 unit outside becomes 0.5, 3 units become 0.75. Without a box of this type
// nothing changes.
Vec3 CameraAreaConstraint::MakePositionInContraints(Vec3 position, int32_t cameraType) {
    float best = std::numeric_limits<float>::max();
    Vec3 nearest = position;
    for (const CameraAreaConstraint* box : *constraints) {
        if (box->cameraType != cameraType) continue;
        Vec3 at = Into(box->Object(), position);
        if (std::abs(at.x) <= box->extents.x && std::abs(at.z) <= box->extents.z) return position;
        // Only x and z are limited; the height in the box's axes is kept.
        at.x = std::clamp(at.x, -box->extents.x, box->extents.x);
        at.z = std::clamp(at.z, -box->extents.z, box->extents.z);
        const Vec3 edge = box->Object().WorldMatrix().Point(at);
        const float distance = Length(position - edge);
        if (distance >= best) continue;
        best = distance;
        nearest = edge;
    }
    if (nearest == position) return position;
    // Like a spring: never more than 1 outside.
    return nearest + Normalized(position - nearest) * (1 - 1 / (best + 1));
}

}  // namespace game
