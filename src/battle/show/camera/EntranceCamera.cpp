/*
 * Moves a carrier object, a child of the actor's, through a shot of 1.7 seconds. Before fixes the
 * direction and restarts the time; OnLateUpdate works out the pose from the actor's present place,
 * and holds the last framing once the time is up.
 */
#include "battle/show/camera/EntranceCamera.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/show/camera/CameraController.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(EntranceCamera)

GameObject& EntranceCamera::Before(IActor& actor) {
    GameObject* object = actor.Object().Find("EntranceCamera");
    if (!object) object = &actor.GetWorld().Create("EntranceCamera", &actor.Object());
    auto& carrier = object->GetOrAdd<EntranceCamera>();
    carrier.body = &actor;
    carrier.time = 0;
    carrier.way = {0, 0, 1};
    if (const CameraController* camera = CameraController::Instance()) {
        const Vec3 away = camera->Eye().Object().Position() - actor.Position();
        const Vec3 back = Rotate(camera->Eye().Object().Rotation(), {0, 0, 1});
        // The camera's backward axis, flattened to the ground, so its tilt has no say.
        carrier.way = Length(away) > 0 ? Normalized(Vec3{back.x, 0, back.z}) : carrier.way;
    }
    // Gives the caller an object that is already in its pose.
    carrier.OnLateUpdate();
    return *object;
}

void EntranceCamera::OnLateUpdate() {
    constexpr float Seconds = 1.7f;
    constexpr float Near = 1.7f, Far = 2.5f, Low = 0.22f, Feet = 0.1f, Chest = 0.56f, Aside = 0.42f;  // in his heights
    if (!body) return;
    time = std::min(time + GetWorld().Clock().unscaledDelta, Seconds);
    // The minimum of 1 keeps the distance from shrinking to nothing for a tiny figure. At a height
    // of 2 the eye draws back from 3.4 to 5 units.
    const float share = EaseAt(Ease::InOutQuad, time / Seconds), tall = std::max(body->Height(), 1.0f);
    const Vec3 left = Cross({0, 1, 0}, way) * -1.0f, feet = body->Position();
    const Vec3 eye = feet + way * (tall * Lerp(Near, Far, share)) + left * (tall * Aside) + Vec3{0, tall * Low, 0};
    // Shifted aside as far as the eye is, so the view runs parallel to `way` and he stands off the
    // middle.
    const Vec3 seen = feet + left * (tall * Aside) + Vec3{0, tall * Lerp(Feet, Chest, share), 0};
    Object().SetPosition(eye);
    Object().SetRotation(LookRotation(eye - seen));  // it looks along its own -z
}

}  // namespace game
