#include "battle/show/view/HitEffects.h"

#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/show/camera/CameraController.h"
#include "data/tables/BattleTables.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"

namespace game {
namespace {

constexpr float FlashFade = 0.1f;

const FighterPart effects([](IActor& actor) { actor.AddSystem<HitEffects>(); });

}  // namespace

void HitEffects::Init(IActor& actor) {
    _figure = actor.Object().Get<Figure>();
    actor.Events().Damaged.Add([this](IActor&, const DamageInfo& blow) {
        if (blow.amount <= 0) return;
        Flash(ShaderConfigTable::Instance().hitRim);
        CameraController* camera = CameraController::Instance();
        if (blow.isCritical && camera) camera->Shake(0.07f, 0.3f, 0.22f);
    });
    actor.Events().Healed.Add([this](IActor&, const HealInfo&) { Flash(ShaderConfigTable::Instance().healRim); });
    actor.Events().TimeUpdate.Add([this](float seconds, bool) { Step(seconds); });
}

void HitEffects::Flash(const RimConfig& light) {
    if (!_figure || light.duration <= 0) return;
    _seconds = light.duration;
    _strength = light.color.a;
    _figure->look.flash = light.color;
}

void HitEffects::Step(float seconds) {
    if (_seconds <= 0) return;
    _seconds -= seconds;
    if (_figure) _figure->look.flash.a = _strength * Clamp01(_seconds / FlashFade);
}

}  // namespace game
