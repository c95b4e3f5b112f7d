/*
 * Keeps one looping effect on a fighter for each kind of stack that the led hero has on him.
 * Events of the fighter and a change of the led hero call Refresh, which compares the list of
 * marks with the stacks, ends what is over and starts what is new. Clear takes all marks away at
 * once, on death for example. The last line registers the system as a part of fighters.
 */
#include <algorithm>

#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/effect/StackTypes.h"
#include "battle/show/screen/PlayerController.h"

namespace game {
namespace {

/// What the hero whom the player leads has laid on others is marked on them, by kind: he knows then whom to strike.
class StackMarks : public ActorSystem {
public:
    void Init(IActor& actor) override {
        body = &actor;
        ActorEvents& events = actor.Events();
        events.StackAdded.Add([this](IActor&, ActorStackType, IActor*, int32_t) { Refresh(); });
        events.StackRemoved.Add([this](IActor&, ActorStackType, IActor*, int32_t) { Refresh(); });
        events.ConditionAdded.Add([this](IActor&, IActor*, ActorConditionType type) {
            // Whoever is in stealth but still shown to the player keeps his marks.
            if (type == ActorConditionType::Stealth && !FogOfWar::VisibleManager::ShowsToPlayer(*body)) Clear();
        });
        events.ConditionRemoved.Add([this](IActor&, ActorConditionType type) {
            if (type == ActorConditionType::Stealth) Refresh();
        });
        events.Died.Add([this](IActor&, IActor*) { Clear(); });
        events.LayerChanged.Add([this](IActor&, int layer) {  // in the light, or in the dark, with him
            for (const Mark& mark : marks)
                if (mark.effect) mark.effect->SetForceLayer(layer);
        });
        events.Destroyed.Add([this](IActor&) { Clear(); });
        if (PlayerController::HasInstance())
            PlayerController::Instance().ControlActorChanged.Add(&actor, [this](IActor*) {
                // Clearing first drops the former hero's marks quietly; Refresh alone would play
                // the end effect for each kind that the new one has not laid.
                Clear();
                Refresh();
            });
    }

private:
    struct Mark {
        ActorStackType type;
        Ref<PoolingEffect> effect;
    };
    const IActor* Leader() const {
        // Null for the led hero himself, too, so what he lays on himself is not marked.
        const IActor* leader = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
        return leader == body ? nullptr : leader;
    }

    void Refresh() {
        const IActor* leader = Leader();
        // Without a leader it still goes on while marks are left, so that the next step can remove
        // them.
        if (body->IsDead() || (!leader && marks.empty())) return;
        const ActorStacks& stacks = body->Parameter().Stacks;
        std::erase_if(marks, [&](Mark& mark) {
            if (leader && stacks.CountBy(mark.type, leader) > 0) return false;
            if (mark.effect) mark.effect->Stop(true);
            BattleEffectUtil::Spawn(BattleEffectTable::Instance().GetStackEffect(mark.type).endEffect, *body);
            return true;
        });
        // Asked only after the removal: on somebody hidden, marks that are over still go, but no
        // new ones come.
        if (!leader || !FogOfWar::VisibleManager::ShowsToPlayer(*body)) return;
        ForEachStackBy(*leader, *body, [&](ActorStackType type) {
            if (std::ranges::find(marks, type, &Mark::type) != marks.end()) return;
            PoolingEffect* effect = BattleEffectUtil::Spawn(BattleEffectTable::Instance().GetStackEffect(type).loopingEffect, *body);
            // Nothing is noted, so the next Refresh tries this kind again.
            if (!effect) return;
            effect->SetLoop(true);
            effect->SetForceLayer(body->Object().Layer());
            marks.push_back({type, effect});
        });
    }
    void Clear() {
        // The list is emptied before the effects stop, and no end effect is spawned as in Refresh.
        for (const Mark& mark : std::exchange(marks, {}))
            if (mark.effect) mark.effect->Stop(true);
    }

    IActor* body = nullptr;
    std::vector<Mark> marks;
};

const FighterPart stackMarks([](IActor& actor) { actor.AddSystem<StackMarks>(); });

}  // namespace
}  // namespace game
