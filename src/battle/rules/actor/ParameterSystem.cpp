/*
 * Pays out health and mana to one actor through recovery commands. Time steps feed two timers, one
 * for each; whenever one passes a second, the amount is worked out from the actor's abilities and
 * executed as a command. Kills pay at once, without the timers.
 */
#include "battle/rules/actor/ParameterSystem.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/RecoveryCmd.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {

void ParameterSystem::Init(IActor& actor) {
    _body = &actor;
    actor.Events().TimeUpdate.Add([this](float seconds, bool passes) {
        if (passes && seconds > 0 && !_body->HasTag(ShownActor)) OnTimeUpdate(seconds);
    });
    actor.Events().Kill.Add([this](IActor&, IActor&) {
        if (_body->CurHp() > 0) OnKill();
    });
}

/// Once a step at most; what is left over counts for the next second.
bool ParameterSystem::Timer::Passes(float rate, float step) {
    // A rate of 0 resets the timer, so a later rate starts from zero. Steps of 0.4 pass at the
    // third, 1.2, and keep 0.2; a step of 2.5 passes once and leaves 1.5 for the next steps.
    if (rate == 0) {
        seconds = -1;
        return false;
    }
    seconds = std::max(seconds, 0.0f) + step;
    if (seconds < 1) return false;
    seconds -= 1;
    return true;
}

void ParameterSystem::OnTimeUpdate(float seconds) {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const auto rateOf = [this](ActorAbilityType type) { return _body->Parameter().GetFinalAbility(type); };
    const float mpRate = rateOf(ActorAbilityType::MpRecoverPerSec), hpRate = rateOf(ActorAbilityType::HpRecoverPerSec);
    // Passes stands first, so the timer runs on even when mana is full.
    if (_mp.Passes(mpRate, seconds) && rules && _body->CurMp() < _body->MaxMp()) {
        // With 2 per second, 1 percent of 250 and no rest, 4.5 is due: 4 are paid and 0.5 stays,
        // so the next second pays 5.
        const float due = _restOfMp + float(rules->mpRecoveryPerSec) + mpRate / 100 * _body->MaxMp(), amount = std::floor(due);
        _restOfMp = due - amount;
        // Create would raise 0 to 1.
        if (amount > 0) _body->Exec(&RecoveryMpCmd::Create(*_body, amount));
    }
    if (_hp.Passes(hpRate, seconds) && _body->CurHp() < _body->MaxHp() && hpRate > 0)
        _body->Exec(&RecoveryHpCmd::Create(*_body, WithHealing(std::trunc(hpRate / 100 * _body->MaxHp()))));
    // Buffs run out after the recovery, which thus still counts them for this step.
    _body->ChangeParameter().UpdateByTime(seconds);
    _body->ChangeParameter().Stacks.Update(seconds);
}

void ParameterSystem::OnKill() {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const float mpRate = _body->Parameter().GetFinalAbility(ActorAbilityType::MpRecoverPerKill);
    const float hpRate = _body->Parameter().GetFinalAbility(ActorAbilityType::HpRecoverPerKill);
    const float mp = rules ? float(rules->mpKillRecovery) : 0;
    if (mp > 0 || mpRate > 0) _body->Exec(&RecoveryMpCmd::Create(*_body, mp + mpRate * _body->MaxMp() / 100));
    if (hpRate > 0) _body->Exec(&RecoveryHpCmd::Create(*_body, WithHealing(hpRate * _body->MaxHp() / 100)));
}

float ParameterSystem::WithHealing(float amount) const {
    const ActorParameterBase& parameter = _body->Parameter();
    // He gives and receives at once, so both bonuses add up: 10 and 20 turn 100 into 130.
    const float more = parameter.GetFinalAbility(ActorAbilityType::GiveHeal) + parameter.GetFinalAbility(ActorAbilityType::RecvHeal);
    return amount + amount * more / 100;
}

}  // namespace game
