/*
 * Registers itself through a static object, whose constructor sets the hook that adds HitEffects
 * to an actor. From then on the actor's damage event starts a flash and its time event lets it
 * fade.
 */
#include "battle/view/HitEffects.h"

#include "battle/actor/GameCharacterMaker.h"
#include "battle/actor/ModelData.h"
#include "battle/camera/CameraController.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"

namespace game {
namespace {

constexpr float FlashSeconds = 0.16f, FlashFade = 0.1f;
constexpr float FlashStrength = 2.5f;  // above 1 the whole body lights up, not only its edges: it is seen from above

struct Effects {
    Effects() {
        GameCharacterMaker::addEffects = [](IActor& actor) { actor.AddSystem<HitEffects>(); };
    }
} const effects;

}  // namespace

void HitEffects::Init(IActor& actor) {
    _figure = actor.Object().Get<Figure>();
    // Blows that take nothing cause neither flash nor shaking.
    actor.Events().Damaged.Add([this](IActor&, const DamageInfo& blow) {
        if (blow.amount > 0) Strike(blow);
    });
    actor.Events().TimeUpdate.Add([this](float seconds, bool) { Step(seconds); });
}

void HitEffects::Strike(const DamageInfo& blow) {
    _flash = FlashSeconds;
    if (_figure) {
        _figure->look.flash = Color::Rgb(0xffedbd);
        _figure->look.flash.a = FlashStrength;
    }

    CameraController* camera = CameraController::Instance();
    if (blow.isCritical && camera) camera->Shake(0.07f, 0.3f, 0.22f);
}

// Full strength holds until 0.1 seconds are left, then falls evenly: with 0.05 left it is 1.25.
// The clamp makes the last step end at exactly 0.
void HitEffects::Step(float seconds) {
    if (_flash <= 0) return;
    _flash -= seconds;
    if (_figure) _figure->look.flash.a = FlashStrength * Clamp01(_flash / FlashFade);
}

}  // namespace game
