#include <cstdlib>
#include <stdexcept>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/FreeCameraStrategy.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/hud/UITargetIcon.h"
#include "battle/show/screen/BattleActorSelector.h"
#include "battle/show/screen/BriefIndicators.h"
#include "core/ResourceManager.h"
#include "engine/app/Driver.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {
namespace {

CameraController& Camera() {
    CameraController* camera = CameraController::Instance();
    if (!camera) throw std::runtime_error("nobody fights here");
    return *camera;
}

/// Who stands nearest to the leader, on the other side. Null while nobody has come.
IActor* NearestFoe() {
    constexpr float Anywhere = 100;
    const IActor* leader = Stage::PlayerActor();
    return leader ? ActorFinder::FindNearestActorInRange({.actor = *leader}, leader->Position(), Anywhere) : nullptr;
}

/// A viewpoint to choose, in a scene that brings none.
FreeCamera& Viewpoint(World& world) {
    if (FreeCamera* selected = FreeCameraManager::SelectedFreeCamera()) return *selected;
    GameObject& object = world.Create("Viewpoint");
    object.Add<SceneCamera>();
    FreeCamera& made = object.Add<FreeCamera>();
    world.Create("Viewpoints").Add<FreeCameraManager>().descs.push_back({.camera = &made});
    return made;
}

/// free X Y Z: the camera stands so far from the leader, looks at him, and stays there.
const DriverStep free("free", [](const std::vector<std::string>& words) {
    constexpr Vec3 Chest = {0, 1, 0};
    const IActor* leader = Stage::PlayerActor();
    if (!leader) return false;
    CameraController& camera = Camera();
    const auto number = [&](size_t i) { return float(std::atof(words.at(i).c_str())); };
    const Vec3 away = {number(1), number(2), number(3)};
    GameObject& viewpoint = Viewpoint(camera.GetWorld()).Object();
    viewpoint.SetPosition(leader->Position() + away);
    viewpoint.SetRotation(LookRotation(away - Chest));
    camera.ChangeType(CameraType::Free);
    return true;
});

/// slide: the camera goes to the nearest foe, as in a cutscene, and the script waits until it is there.
const DriverStep slide("slide", [](const std::vector<std::string>&) {
    static bool slides = false, arrived = false;
    if (slides) {
        if (arrived) slides = false;
        return arrived;
    }
    IActor* target = NearestFoe();
    if (!target) return false;
    CameraController& camera = Camera();
    camera.ChangeType(CameraType::Cutscene);
    ICameraStrategy& strategy = *camera.CurrentStrategy();
    strategy.SetMoveEndCallback([] { arrived = true; });
    strategy.SetTarget(&target->Object());
    strategy.Invalidate();
    slides = true;
    arrived = false;
    return false;
});

/// follow: the camera follows the leader again.
const DriverStep follow("follow", [](const std::vector<std::string>&) {
    Camera().ChangeType(CameraType::Game);
    return true;
});

/// range: how far the leader's blows reach, for a moment.
const DriverStep range("range", [](const std::vector<std::string>&) {
    IActor* leader = Stage::PlayerActor();
    if (leader) AttackRangeIndicator::Show(*leader, leader->ActionSystem().DefaultAttackRange());
    return leader != nullptr;
});

/// lasttarget: marks the nearest foe for a moment.
const DriverStep lastTarget("lasttarget", [](const std::vector<std::string>&) {
    IActor* target = NearestFoe();
    if (target) LastTargetIndicator::Show(*target);
    return target != nullptr;
});

/// icons: the nearest foe is pointed out, and has the sign of somebody to strike; the leader that of somebody to go to.
const DriverStep icons("icons", [](const std::vector<std::string>&) {
    IActor* foe = NearestFoe();
    if (!foe || !HudRoot::Instance()) return false;
    UITargetIcon::Show(UIAttackTargetIcon::Path, *foe);
    UITargetIcon::Show(UIMoveTargetIcon::Path, *Stage::PlayerActor());
    ActorServiceLocator::ActorSelector().Select(ActorSelectorType::Targeting, foe);
    return true;
});

}  // namespace
}  // namespace game
