/*
 * Answers an actor's battle events with light, trembling and a shaken camera. Damaged and Healed
 * set the colour and the timers, and TimeUpdate runs the timers down in Step, which writes the
 * fading light and the sway to the figure. A new flash replaces the one before it, colour and all.
 */
#include "battle/show/view/HitEffects.h"

#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/camera/CameraController.h"
#include "core/MersenneTwister.h"
#include "data/tables/BattleTables.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"

namespace game {
namespace {

constexpr float FlashFade = 0.1f, TrembleSeconds = 0.16f;

const FighterPart effects([](IActor& actor) { actor.AddSystem<HitEffects>(); });

/// From -1 to 1. What only shows draws from no battle's random numbers.
float Either() { return MersenneTwister::Instance().NextFloat() * 2 - 1; }

}  // namespace

void HitEffects::Init(IActor& actor) {
    _figure = actor.Object().Get<Figure>();
    actor.Events().Damaged.Add([this](IActor& struck, const DamageInfo& blow) {
        if (blow.amount <= 0) return;
        Flash(ShaderConfigTable::Instance().hitRim);
        Tremble(struck, blow);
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

/// Only the picture of him: where he stands, the battle decides. Whom the player leads stays still, or steering would feel wrong.
void HitEffects::Tremble(const IActor& actor, const DamageInfo& blow) {
    if ((blow.hitType & HitTypeDefine::Melee) && actor.ModelData().shakeOnHited && !actor.IsControlled() &&
        !actor.AnimationSystem().IsMoving() && !actor.ActionSystem().IsInActionMove())
        _trembles = TrembleSeconds;
}

void HitEffects::Step(float seconds) {
    constexpr float Reach = 0.1f;
    if (_trembles > 0 && _figure) {
        _trembles = std::max(0.0f, _trembles - seconds);
        // The reach shrinks with the time left: at 0.08 of 0.16 seconds it is 0.05 each way. The
        // last step has 0 left and so puts him back in his place.
        _figure->sway = Vec3{Either(), 0, Either()} * (Reach * _trembles / TrembleSeconds);
    }
    if (_seconds <= 0) return;
    _seconds -= seconds;
    // Full strength until the last 0.1 seconds; with 0.05 left it is half. Clamp01 makes 0 of a
    // negative rest, so the last step puts the light out.
    if (_figure) _figure->look.flash.a = _strength * Clamp01(_seconds / FlashFade);
}

}  // namespace game
