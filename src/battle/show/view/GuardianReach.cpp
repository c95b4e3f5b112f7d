/*
 * Draws a half clear red disc just above the ground around a living guardian, with his default
 * attack range as its radius. The fighter part gives him a separate object for it, which reads his
 * position and range anew at each Collect.
 */
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/view/GroundSheet.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {
namespace {

/// A red disc goes with a guardian: he strikes whoever steps on it.
class ActorAttackRangeVisualizer : public Drawable {
    COMPONENT(ActorAttackRangeVisualizer, Drawable)
public:
    void Follow(IActor& actor) { _actor = &actor; }
    void Collect(SceneItems& items) override {
        constexpr float Above = 0.1f;
        constexpr Color Red{0.5f, 0, 0, 0.5f};
        if (!_actor || _actor->IsDead()) return;
        GroundSheet(items).Sector(_actor->Position() + Vec3{0, Above, 0}, _actor->ActionSystem().DefaultAttackRange(), 360, 0, Red, Red);
    }

protected:
    void OnLateUpdate() override {
        // The disc has an object of its own, so it must take itself away once he is gone.
        if (!_actor) Object().Destroy();
    }

private:
    Ref<IActor> _actor;
};
MEMBERS(ActorAttackRangeVisualizer)

const FighterPart reach([](IActor& actor) {
    if (actor.ActorType != ActorType::Guardian) return;
    GameObject& object = actor.GetWorld().Create("~ActorAttackRangeVisualizer");
    object.SetLayer(LayerActor);
    object.Add<ActorAttackRangeVisualizer>().Follow(actor);
});

}  // namespace
}  // namespace game
