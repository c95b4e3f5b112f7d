/*
 * Lays a ground mark where a blow will land, sized to its shape, and later fades it out. Play
 * places, turns and scales the object; Stop starts a routine that fades the shapes and then stops
 * the pooled effect.
 */
#include "battle/show/effect/WarningMarkEffect.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/show/effect/PoolingEffect.h"
#include "data/tables/BattleTables.h"
#include "engine/effects/GrowingShape.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(WarningMarkEffect)

static constexpr float FadeTime = 1;

/// A blow finds whoever's body it touches: what is drawn reaches as far as it would find the middle of a hero, for by that one sees where
/// he stands.
static constexpr float Body = 0.5f;

void WarningMarkEffect::Play(const IActor& actor, const WarningInfo& info) {
    if (PoolingEffect* effect = Object().Get<PoolingEffect>()) {
        effect->SetLoop(true);
        effect->SetForceLayer(actor.Object().Layer());
    }
    const ActionArg::ShowWarningMark& arg = *info.arg;
    const auto* offsets = BattleEffectTable::Instance().GetWarningMarkEffect(WarningMarkEffectType::Default);
    if (arg.type == ActionArg::ShowWarningMark::Shape::Circle) {
        Object().SetPosition(info.pos + (offsets ? offsets->circle.offset : Vec3()));
        // The body is added to the radius before doubling: a range of 2 gives 2 * (2 + 0.5) = 5.
        const float across = 2 * (arg.range + Body);
        Object().SetLocalScale(Vec3{across, 1, across});
        return;
    }
    const Quat turn = LookRotation(info.dir);
    Vec3 place = info.pos + (offsets ? offsets->line.offset : Vec3());
    // Half the length back against the direction: with a length of 4 the place moves back by 2.
    if (arg.centerAligned) place += Rotate(turn, {0, 0, -0.5f * arg.length});
    Object().SetPosition(place);
    Object().SetRotation(turn);
    // A range of 1 and a length of 4 give the scale 1.5 by 2.25.
    Object().SetLocalScale(Vec3{arg.range + Body, 1, 0.5f * (arg.length + Body)});
}

void WarningMarkEffect::Stop() { GetWorld().Start(*this, FadeOut()); }

Routine WarningMarkEffect::FadeOut() {
    std::vector<GrowingShape*> shapes;
    Object().GetAllInChildren(shapes, true);
    for (GrowingShape* shape : shapes) shape->FadeOut(FadeTime);
    // The effect stops only after the fade, or the shapes would be gone before it is seen.
    co_await Seconds(FadeTime);
    if (PoolingEffect* effect = Object().Get<PoolingEffect>()) effect->Stop(true);
}

}  // namespace game
