#include <cmath>

#include "battle/rules/stage/GameCharacterMaker.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

// Whoever falls towards us, or away, lies as if he stood upright or hung head down. So a fallen hero is drawn lying across the picture.

namespace game {
namespace {

void LieAcross(IActor& fallen, Figure& figure) {
    constexpr float Seconds = 0.4f, Quarter = 90;
    const auto& cameras = fallen.GetWorld().Service<SceneSystem>().Cameras();
    if (cameras.empty() || !cameras.front()) return;
    const Vec3 away = cameras.front()->Object().Position() - fallen.Position();
    const float ours = std::atan2(away.x, away.z) * 180 / Pi;
    const float seen = std::remainder(fallen.Object().LocalAngles().y - ours, 360.0f);  // 0: his face is to us
    const float wanted = (seen < 0 ? -Quarter : Quarter) - seen;
    TweenOptions options;
    options.seconds = Seconds;
    fallen.GetWorld().GetTweens().Run(&fallen, 0, wanted, options, [&figure](float turn) { figure.turn = turn; });
}

const FighterPart fallenFigures([](IActor& actor) {
    Figure* figure = actor.ActorType == ActorType::Hero ? actor.Object().Get<Figure>() : nullptr;
    if (!figure) return;
    figure->turn = 0;
    actor.Events().Died.Add([figure](IActor& fallen, IActor*) { LieAcross(fallen, *figure); });
    actor.Events().Revived.Add([figure](IActor&) { figure->turn = 0; });
});

}  // namespace
}  // namespace game
