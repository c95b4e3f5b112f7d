/*
 * Settles queued heals and counts down to revivals. Heals are applied and dropped within one
 * update, while a resurrection entry stays over several until its turns have run out or its target
 * lives again. Both change hit points through SetHp and log the outcome.
 */
#include <algorithm>

#include "chess/battle/ChessBattleSystems.h"
#include "chess/battle/ChessBattleWorld.h"
#include "engine/base/Math.h"

// Healing, and the way back from death.

namespace game {

void ChessBattleHealSystem::OnUpdate() {
    for (size_t i = 0; i < _healCtxs.size(); ++i) ProcessHeal(HealCtx(_healCtxs[i]));
    _healCtxs.clear();
}

void ChessBattleHealSystem::ProcessHeal(const HealCtx& ctx) {
    ChessBattleActor* target = _world.FindBattleActorById(ctx.targetId);
    // The healer must exist but may be dead; a dead target needs a resurrection instead.
    if (!_world.FindBattleActorById(ctx.healerId) || !target || target->IsDead() || target->HasEffect(ChessEffect::Unrecoverable)) return;
    // Added in 64 bits and cut to the maximum. The event below still reports the full amount: 950
    // of 1000 healed by 100 ends at 1000, logged as 100.
    target->SetHp(int32_t(std::min(int64_t(target->Hp()) + ctx.amt, int64_t(target->FinalAbilitySet().hp))));
    _world.SkillJobSystem.AddSkillJob(ctx.targetId, ctx.healerId, 0, 0, ChessSkillTrigger::Heal, ChessActionType::Normal, 0);
    _world.EventSystem.AddHealedEvent(ctx.healerId, ctx.targetId, ctx.skillType, ctx.amt, target->Hp(), ctx.type);
}

void ChessBattleResurrectionSystem::AddResurrection(int32_t invokerId, int32_t targetId, int32_t skillType, float healRate,
                                                    int32_t remainTurn) {
    _resurrectionCtxs.push_back({invokerId, targetId, skillType, healRate, remainTurn, _world.GlobalTurn()});
    _world.EventSystem.AddResurrectionAddedEvent(invokerId, targetId, remainTurn);
}

bool ChessBattleResurrectionSystem::HasResurrection(int32_t targetId) const {
    return std::any_of(_resurrectionCtxs.begin(), _resurrectionCtxs.end(),
                       [&](const ResurrectionCtx& ctx) { return ctx.targetId == targetId; });
}

void ChessBattleResurrectionSystem::OnUpdate() {
    // Backwards, so erasing an entry doesn't make the loop skip one.
    for (size_t i = _resurrectionCtxs.size(); i-- > 0;) {
        ResurrectionCtx& ctx = _resurrectionCtxs[i];
        ChessBattleActor* target = _world.FindBattleActorById(ctx.targetId);
        if (target && _world.FindBattleActorById(ctx.invokerId) && ProcessResurrectionCtx(*target, ctx))
            _resurrectionCtxs.erase(_resurrectionCtxs.begin() + ptrdiff_t(i));
    }
}

/// True when the entry is done with.
bool ChessBattleResurrectionSystem::ProcessResurrectionCtx(ChessBattleActor& target, ResurrectionCtx& ctx) {
    // The target was revived some other way, such as by another entry, so nothing is left to do.
    if (!target.IsDead()) return true;
    // The turn in which the entry was made doesn't count.
    if (_world.GlobalTurn() == ctx.invokeTurn) return false;
    // With 2 turns, the first counted update leaves 1 and logs it, the next one revives.
    if (--ctx.remainTurn >= 1) {
        _world.EventSystem.AddResurrectionChangedEvent(ctx.invokerId, ctx.targetId, ctx.remainTurn);
        return false;
    }
    // Enhancements go first, so the share is taken of the abilities that remain: 30 percent of
    // 1000 is 300.
    target.RemoveAllEnhnaceEffect();
    target.SetHp(engine::exact::ToInt(float(target.FinalAbilitySet().hp) * ctx.healRate / 100));
    target.ResetActionGauge();
    _world.EventSystem.AddResurrectedEvent(ctx.invokerId, ctx.targetId, target.Hp());
    return true;
}

}  // namespace game
