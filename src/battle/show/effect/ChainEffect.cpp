/*
 * Moves an effect's object from a source to a goal, both of which may move meanwhile. Play stores
 * the two and the way, and OnUpdate then draws the object towards PathPoint frame by frame. End
 * clears the flag and starts Stop, which ends the PoolingEffect on the same object.
 */
#include "battle/show/effect/ChainEffect.h"

#include <algorithm>

#include "battle/show/effect/PoolingEffect.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(ChainEffect)

void ChainEffect::Play(GameObject& from, GameObject& to, Way how) {
    way = std::move(how);
    source = &from;
    goal = &to;
    elapsed = 0;
    plays = true;
    Object().SetPosition(from.Position());
}

/// Where it would be if it went straight to its place on the way.
Vec3 ChainEffect::PathPoint() const {
    const Vec3 from = source->Position(), ahead = goal->Position() - from;
    // Ten units at a pathSpeed of 5 take 2 seconds, so after 1 second the share is 0.5. A
    // pathSpeed of 0 puts the point at the goal at once.
    const float seconds = way.pathSpeed > 0 ? Length(ahead) / way.pathSpeed : 0;
    if (elapsed >= seconds) return goal->Position();  // also when both are in one place
    const float share = elapsed / seconds;
    const auto at = [share](const Curve& curve) { return curve.keys.empty() ? 0 : curve.At(share); };
    return from + ahead * share + Rotate(LookRotation(ahead), {at(way.aside), at(way.up), 0});
}

void ChainEffect::OnUpdate() {
    constexpr float Arrived = 0.1f;
    if (!plays) return;
    if (!source || !goal) return End();
    const float seconds = GetWorld().Clock().delta;
    elapsed += seconds;
    const Vec3 missing = PathPoint() - Object().Position();
    // A frame of 0.02 s at a followSpeed of 5 closes a tenth of the gap; the cap of 1 keeps a long
    // frame from overshooting.
    Object().SetPosition(Object().Position() + missing * std::min(1.0f, seconds * way.followSpeed));
    if (way.duration > 0 ? elapsed >= way.duration : Length(goal->Position() - Object().Position()) < Arrived) End();
}

void ChainEffect::End() {
    plays = false;
    GetWorld().Start(*this, Stop());
}
Routine ChainEffect::Stop() {
    constexpr float LastGlow = 0.5f;
    if (way.duration <= 0) co_await Seconds(LastGlow);
    if (PoolingEffect* effect = Object().Get<PoolingEffect>()) effect->StopForcefully();
}

}  // namespace game
