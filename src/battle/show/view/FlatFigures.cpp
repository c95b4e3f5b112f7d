#include <cmath>

#include "battle/rules/stage/GameCharacterMaker.h"
#include "engine/model/Figure.h"
#include "engine/model/Pose.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

// Whoever is cut out of paper can't be made out from the side, and that is how most fights are seen. So he is drawn half turned to us.

namespace game {
namespace {

/// Much wider than deep, as he stands there.
bool IsFlat(const Model& model) {
    constexpr float Flat = 0.5f;
    if (model.bones.empty() || model.costumes.empty()) return false;
    double wide = 0, deep = 0;
    EachStandingPoint(model, model.costumes.front(), [&](const ModelPart&, Vec3 at) {
        wide += double(at.x * at.x);
        deep += double(at.z * at.z);
    });
    return std::sqrt(deep) < Flat * std::sqrt(wide);
}

float Between180(float degrees) { return std::remainder(degrees, 360.0f); }

void TurnToUs(const IActor& actor, Figure& figure, float seconds) {
    constexpr float Share = 0.65f, Quick = 9;
    const auto& cameras = actor.GetWorld().Service<SceneSystem>().Cameras();
    if (cameras.empty() || !cameras.front()) return;
    const Vec3 away = cameras.front()->Object().Position() - actor.Position();
    const float ours = std::atan2(away.x, away.z) * 180 / Pi, his = actor.Object().LocalAngles().y;
    figure.turn += (Between180(ours - his) * Share - figure.turn) * std::min(1.0f, seconds * Quick);
}

const FighterPart flatFigures([](IActor& actor) {
    Figure* figure = actor.ActorType == ActorType::Hero ? nullptr : actor.Object().Get<Figure>();
    if (!figure || !figure->GetModel() || !IsFlat(*figure->GetModel())) {
        if (figure) figure->turn = 0;
        return;
    }
    actor.Events().TimeUpdate.Add([&actor, figure](float seconds, bool) { TurnToUs(actor, *figure, seconds); });
});

}  // namespace
}  // namespace game
