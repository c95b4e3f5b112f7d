/*
 * Writes the duel's log and its snapshots. Events get the current tick as they are added. A
 * snapshot copies an actor's state by value, so later changes to the actor don't reach it, and
 * there is one for an actor and tick: the newer replaces the older.
 */
#include "chess/battle/ChessBattleSystems.h"
#include "chess/battle/ChessBattleWorld.h"

namespace game {

void ChessBattleEventSystem::Add(ChessBattleEvent event) {
    event.tick = _world.Tick();
    _evts.push_back(std::move(event));
}

void ChessBattleEventSystem::UpdateActorSnapshot(const ChessBattleActor& actor, int32_t tick, bool isTurnOwner) {
    // Ticks only grow: what this one replaces is among the last.
    for (size_t i = _actorSnapshots.size(); i-- > 0 && _actorSnapshots[i].tick >= tick;) {
        // The client id is compared too. Going backwards ends at the first smaller tick, and one
        // match is enough, as this method leaves no second.
        if (_actorSnapshots[i].clientId != actor.ClientId() || _actorSnapshots[i].actorId != actor.Id()) continue;
        _actorSnapshots.erase(_actorSnapshots.begin() + ptrdiff_t(i));
        break;
    }
    ChessBattleActorSnapshot& shot = _actorSnapshots.emplace_back();
    shot.clientId = actor.ClientId();
    shot.actorId = actor.Id();
    shot.tick = tick;
    shot.turn = actor.Turn();
    shot.isTurnOwner = isTurnOwner;
    shot.actionGauge = actor.ActionGauge();
    shot.curHp = actor.Hp();
    shot.finalAbilitySet = actor.FinalAbilitySet();
    shot.shield = actor.GetShieldAmount();
    shot.cooltimes.reserve(actor.SkillCooltimeCtxs().size());
    for (const auto& ctx : actor.SkillCooltimeCtxs())
        shot.cooltimes.push_back({ctx.type, ctx.groupId, ctx.cooltime, ctx.appliedTurn, ctx.maxCooltime});
    shot.effects.reserve(actor.EffectCtxs().size());
    for (const auto& effect : actor.EffectCtxs()) shot.effects.push_back({effect.id, effect.type, effect.v1, effect.keepTime});
}

}  // namespace game
