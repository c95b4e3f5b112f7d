#include "battle/show/camera/ClearView.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/show/camera/CameraContext.h"
#include "engine/object/GameObject.h"
#include "engine/scene/SceneCamera.h"

namespace game {

/// Whoever hides isn't given away by a picture that turns to him.
static bool IsToBeSeen(const IActor& actor) {
    return !actor.IsDead() && actor.Enabled() && !actor.CantBeTarget && !ActorTypeUtil::IsNonCharacterType(actor.ActorType) &&
           FogOfWar::VisibleManager::ShowsToPlayer(actor);
}

void ClearView::Update(const SceneCamera& eye, const IActor& middle, float seconds) {
    constexpr float Near = 9, Fades = 1.5f;  // whoever leaves lets go by and by
    constexpr float Eagerness = 4, Most = 3.5f, Speed = 1.5f, Haste = 25, Widest = 1.35f;
    constexpr float Time = 1.5f, TimeWide = 0.75f, TimeBack = 8;  // it doesn't swing after each who comes and goes
    if (!wayIntoSight) return;
    const IActor* named = CameraContext::NamedFoeOf(middle);  // counts from afar, too
    Vec2 least, most;
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors()) {
        const float near = !actor ? 0 : actor.Get() == named ? 1 : (Near - Length(actor->Position() - middle.Position())) / Fades;
        if (near <= 0 || !IsToBeSeen(*actor)) continue;
        const float shown = actor.Get() == named ? 0.9f : 0.5f;  // his face, which would hide behind his own life
        const Vec2 way = wayIntoSight(actor->Position() + Vec3{0, actor->Height() * shown, 0}) * std::min(near, 1.0f);
        least = {std::min(least.x, way.x), std::min(least.y, way.y)};
        most = {std::max(most.x, way.x), std::max(most.y, way.y)};
    }
    const float half = eye.fieldOfView * Pi / 360;
    const float high = 2 * Length(eye.Object().Position() - middle.Position()) * exact::Sin(half) / exact::Cos(half);
    const Vec3 right = Rotate(eye.Object().Rotation(), {1, 0, 0}), back = Rotate(eye.Object().Rotation(), {0, 0, 1});
    const auto lean = [&](float& now, float way) {
        const float wanted = std::clamp(way * Eagerness, -Most, Most);
        const float pace = (wanted - now) / (std::abs(wanted) > std::abs(now) ? Time : TimeBack);
        now += std::clamp(pace, -Speed, Speed) * std::min(seconds, Time);
    };
    // What is to go left in the picture has whoever looks go right.
    lean(_right, -(least.x + most.x) * high * eye.Aspect());
    lean(_nearer, (least.y + most.y) * high / std::max(back.y, 0.3f));
    // It shows more at once, and less again only by and by.
    const float wide = std::min(1 + std::max({-least.x, most.x, -least.y, most.y}) * Haste, Widest);
    _wide += (wide - _wide) / (wide > _wide ? TimeWide : TimeBack) * std::min(seconds, TimeWide);
    _aside = Normalized(right * Vec3{1, 0, 1}) * _right + Normalized(back * Vec3{1, 0, 1}) * _nearer;
}

}  // namespace game
