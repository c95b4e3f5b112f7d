#include "core/MersenneTwister.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"

// Small components for those who build scenes and effects by hand. Each works alone.

namespace game {

/// Marks a scene that is only there to try others in.
class CutsceneTester : public Component {
    COMPONENT(CutsceneTester, Component)
};
MEMBERS(CutsceneTester)

/// Turns to whoever looks, and from there by `euler`.
class FaceToCamera : public Component {
    COMPONENT(FaceToCamera, Component)
protected:
    void OnLateUpdate() override {
        if (!targetCamera) targetCamera = GetWorld().Service<SceneSystem>().CameraFor("");
        if (!targetCamera) return;
        const GameObject& eye = targetCamera->Object();
        const Vec3 away = Object().Position() - eye.Position();
        if (Length(away) > 0) Object().SetRotation(LookRotation(away, Rotate(eye.Rotation(), {0, 1, 0})) * Euler(euler));
    }

private:
    Ref<SceneCamera> targetCamera;  // none: the scene's first
    Vec3 euler;                     // degrees
};
MEMBERS(FaceToCamera, targetCamera, euler)

/// No two of them stand alike.
class RandomRotation : public Component {
    COMPONENT(RandomRotation, Component)
public:
    enum class Axis : int32_t { Up, Forward, Right };

protected:
    void OnStart() override {
        const Vec3 around = axis == Axis::Up ? Vec3{0, 1, 0} : axis == Axis::Forward ? Vec3{0, 0, 1} : Vec3{1, 0, 0};
        const Quat turn = AxisAngle(around, MersenneTwister::Instance().NextFloat() * 360);
        if (useLocalSpace) Object().SetLocalRotation(turn);
        else Object().SetRotation(turn);
    }

private:
    Axis axis = Axis::Up;
    bool useLocalSpace = false;
};
const EnumType* EnumNames(const RandomRotation::Axis*);
RECORD_ENUM_NAMED(RandomRotation::Axis, "RandomRotation.Axis", Up, Forward, Right)
MEMBERS(RandomRotation, axis, useLocalSpace)

/// Puts all that stands below it on one layer.
class SetLayerForce : public Component {
    COMPONENT(SetLayerForce, Component)
protected:
    void OnStart() override {
        if (Object().Layer() != layer) VantorHelper::SetLayer(Object(), layer);
    }

private:
    int32_t layer = 0;
};
MEMBERS(SetLayerForce, layer)

}  // namespace game
