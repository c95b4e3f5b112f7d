#include <cmath>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {
namespace {

/// The only large light of a battle by night. What it doesn't reach is ink.
///
/// The cart and the watch lamp carry it, and with a third of their life a ring of it is gone. On the stage at night it hangs over the
/// middle.
class NightLight : public ActorSystem {
public:
    void Init(IActor& actor) override {
        World& world = actor.GetWorld();
        const SceneLighting* day = world.Service<SceneSystem>().Lighting();
        if (!day) return;
        SceneLighting& night = world.Create(Name).Add<SceneLighting>();
        night.light = day->light;
        night.lamps = day->lamps;
        night.grade = day->grade;
        night.light.sun = false;
        night.light.color = {1, 0.84f, 0.6f, 1};
        night.light.strength = Strength;
        for (Color* color : {&night.light.high, &night.light.low}) *color = Dim(*color);  // edges keep their light, also before the lamp
        night.light.rim = {2.2f, 2.3f, 3, 1};                                             // soot has nothing but its edges
        night.light.fog = {0.05f, 0.06f, 0.14f, 1};
        // Whoever stands before the light turns his dark side to the player: some of it comes back from there.
        night.lamps.insert(night.lamps.begin(), Lamp{{}, 0, {1.1f, 0.96f, 0.85f, 1}});
        const bool carries = actor.HasTag(EscortTargetActor | DefenseTargetActor);
        const Vec3 middle = actor.Position();
        actor.Events().Update.Add([light = Ref<SceneLighting>(&night), &actor, carries, middle] {
            if (!light) return;
            const float rings = carries ? std::ceil(actor.CurHpRatio() * 3) : 2;
            const float widest = FirstRing + rings * Ring;
            light->light.range += (widest - light->light.range) * 0.05f;  // it shrinks while one looks
            const IActor* winner = Celebrated();
            const Vec3 place = winner ? winner->Position() + winner->Forward() * 2.0f : carries ? actor.Position() : middle;
            light->light.position = place + Vec3{0, Height, 0.6f};
            light->lamps[0].position = place + Vec3{0, 10, 5};
            light->lamps[0].radius = light->light.range + 8;
        });
    }
    static constexpr const char* Name = "NightLight";

private:
    static constexpr float Strength = 1.5f, FirstRing = 4, Ring = 3.5f, Height = 3.4f;
    /// Whoever has won sees the light before him, wherever the cart has gone.
    static const IActor* Celebrated() {
        const ActorGroup* heroes = Stage::PlayerGroup();
        const IActor* first = heroes && Stage::Instance()->Result() == BattleResult::GameClear ? heroes->Anchor() : nullptr;
        return first && first->Object().Layer() == LayerFocus ? first : nullptr;
    }
    static Color Dim(Color color) { return {color.r * 0.52f, color.g * 0.55f, color.b * 0.72f, color.a}; }
};

const FighterPart nightLight([](IActor& actor) {
    const bool isStageAtNight = Stage::CurrentMode().Type == GameModeType::Survival && actor.ActorType == ActorType::Hero;
    if (!actor.HasTag(EscortTargetActor | DefenseTargetActor) && !isStageAtNight) return;
    if (!actor.GetWorld().FindObject(NightLight::Name)) actor.AddSystem<NightLight>();
});

}  // namespace
}  // namespace game
