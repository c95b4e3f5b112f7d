/*
 * Changes health and mana by command: heals, drains, potions and self-destruction. Create fills a
 * pooled command, Travel passes its fields through an archive, and OnRun changes the values before
 * it raises events, so listeners find the new state. A drain may also carry finished results,
 * which are then set instead of being worked out.
 */
#include "battle/rules/skill/HealCmd.h"

#include <algorithm>
#include <cmath>

namespace game {

HealCmd& HealCmd::Create(IActor& invoker, IActor& target, float amount, int32_t flag) {
    // Both abilities are percentages and are added before use: 20 and 10 turn 55 into 71.5, which
    // is cut to 71. However far they reduce the heal, 1 remains.
    const float more =
        invoker.Parameter().GetFinalAbility(ActorAbilityType::GiveHeal) + target.Parameter().GetFinalAbility(ActorAbilityType::RecvHeal);
    HealCmd& command = Pop(&invoker);
    command._target = &target;
    command._amount = std::max(1.0f, std::trunc(amount + amount * more / 100));
    command._flag = flag;
    return command;
}
void HealCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("amount", _amount);
    archive.Field("flag", _flag);
}
void HealCmd::OnRun() {
    if (!_target) return;
    // Listeners get what IncreaseHp returns, not the amount asked for. The healer may be gone by
    // now; the target is healed all the same, with null in his place.
    const HealInfo info{_actor.Get(), std::trunc(_target->IncreaseHp(_amount)), false, _flag};
    _target->Events().Healed(*_target, info);
    if (_actor) _actor->Events().Heal(*_actor, *_target, info);
}

DrainCmd& DrainCmd::Create(IActor& body, IActor& target, SkillDrainType type, float amount) {
    DrainCmd& command = Pop(&body);
    command._target = &target;
    command._type = type;
    command._amount = amount;
    return command;
}
void DrainCmd::Travel(CmdArchive& archive) {
    archive.Field("type", _type);
    archive.Field("target", _target);
    archive.Field("amount", _amount);
    archive.Each("results", _results, [&](Result& one) {
        archive.Field("type", one.side);
        archive.Field("id", one.actor);
        archive.Field("result", one.left);
    });
}
void DrainCmd::ApplyResults(IActor* body) {
    for (const Result& one : _results) {
        // Whoever is gone is passed over, and the other results still count.
        IActor* actor = one.actor.Get();
        if (!actor) continue;
        // The value is what is left, not a difference, so it replaces whatever this machine had.
        // The events still tell the amount of the drain.
        actor->SetCurHp(float(one.left));
        if (actor->CurHp() <= 0) actor->Dead(body);
        (one.side == 0 ? actor->Events().HpDrained : actor->Events().HpLosed)(*actor, _amount);
    }
}
void DrainCmd::OnRun() {
    IActor *body = _actor.Get(), *target = _target.Get();
    // Results go first and need no `_target`, as they name their own actors.
    if (!_results.empty()) return ApplyResults(body);
    if (!target) return;
    // A dead or missing body gains nothing and raises no event, but the target loses just the
    // same.
    const bool gains = body && !body->IsDead();
    if (_type == SkillDrainType::Mp) {
        if (gains) body->IncreaseMp(_amount);
        // The loss stops at 0, the gain is not cut to match: with 30 left and a drain of 50 the
        // target ends at 0, and the body is still given 50.
        target->SetCurMp(std::max(0.0f, target->CurMp() - _amount));
        if (gains) body->Events().MpDrained(*body, _amount);
        target->Events().MpLosed(*target, _amount);
        return;
    }
    if (gains) body->IncreaseHp(_amount);
    target->SetCurHp(std::max(0.0f, target->CurHp() - _amount));
    // Death comes before the events, so their listeners meet a target already declared dead.
    if (target->CurHp() <= 0) target->Dead(body);
    if (gains) body->Events().HpDrained(*body, _amount);
    target->Events().HpLosed(*target, _amount);
}

UsePotionCmd& UsePotionCmd::Create(IActor& actor, float amount) {
    UsePotionCmd& command = Pop(&actor);
    command._amount = amount;
    return command;
}
void UsePotionCmd::Travel(CmdArchive& archive) { archive.Field("amount", _amount); }
void UsePotionCmd::OnRun() {
    // The `true` marks a potion; HealCmd passes false there.
    if (_actor) _actor->Events().Healed(*_actor, {_actor.Get(), _actor->IncreaseHp(_amount), true});
}

SelfDestructCmd& SelfDestructCmd::Create(IActor& actor, bool noEffectOnDie) {
    SelfDestructCmd& command = Pop(&actor);
    command._noEffectOnDie = noEffectOnDie;
    return command;
}
void SelfDestructCmd::Travel(CmdArchive& archive) { archive.Field("noEffectOnDie", _noEffectOnDie); }
void SelfDestructCmd::OnRun() {
    if (!_actor) return;
    _actor->SetCurHp(0);
    // Has to be set before Dead, so that the death already finds it. He is named as his own
    // killer.
    _actor->EffectSystem().SetNoEffectOnDie(_noEffectOnDie);
    _actor->Dead(_actor.Get());
}

}  // namespace game
