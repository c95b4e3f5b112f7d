/*
 * Holds the effects on a unit: it answers questions about them, admits or refuses new ones, ages
 * them, and turns some into heals and damage through the world's systems. Removals end in
 * RemoveAt, which erases first and reports afterwards, so that the event carries the shield that
 * is left. Loops that may remove run from the back, because an erase then only moves entries
 * already seen. The bits from GetProcess decide whether an effect ages in PreProcessEffects, in
 * PostProcessEffects or on being damaged. Nothing here calls UpdateAbilities, so a changed list
 * reaches the abilities only once that runs.
 */
#include <algorithm>

#include "chess/battle/ChessBattleActor.h"
#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleWorld.h"
#include "engine/base/Math.h"

// What is on a unit: buffs, debuffs, shields, bombs.

namespace game {

using engine::exact::ToInt;
using namespace ChessEffectExtentions;
using ChessBattleFormula::ToRoundInt;

// The id and the job are left out on purpose: AddEffect asks for a new id each time, so with it no
// repeat would ever be recognised.
bool ChessBattleActor::EffectCtx::CheckIfSameEffect(const EffectCtx& other) const {
    return type == other.type && turn == other.turn && invokerId == other.invokerId && causerId == other.causerId &&
           keepTime == other.keepTime && v1 == other.v1 && v2 == other.v2 && v3 == other.v3 && skillType == other.skillType;
}

// ---- questions ----

const ChessBattleActor::EffectCtx* ChessBattleActor::FindEffect(ChessEffect type, int32_t excludeJobId) const {
    // An exclusion of 0 or less excludes nothing. The pointer leads into the vector, so it must
    // not be used after an effect is added or removed.
    for (const EffectCtx& effect : _effectCtxs)
        if (effect.type == type && (excludeJobId <= 0 || effect.jobId != excludeJobId)) return &effect;
    return nullptr;
}
bool ChessBattleActor::HasEffect(ChessEffect type) const {
    // AnyGood and AnyBad are questions about a whole class of effects, so they are answered by
    // counting.
    if (type == ChessEffect::AnyGood) return GetGoodEffectCount() > 0;
    if (type == ChessEffect::AnyBad) return GetBadEffectCount() > 0;
    return FindEffect(type) != nullptr;
}
bool ChessBattleActor::HasCC() const {
    return std::any_of(_effectCtxs.begin(), _effectCtxs.end(), [](const EffectCtx& e) { return IsCC(e.type); });
}
int32_t ChessBattleActor::GetEffectInvokerId(ChessEffect type) const {
    const EffectCtx* effect = FindEffect(type);
    return effect ? effect->invokerId : 0;
}
int32_t ChessBattleActor::GetGoodEffectCount() const {
    return int32_t(std::count_if(_effectCtxs.begin(), _effectCtxs.end(), [](const EffectCtx& e) { return IsGoodEffect(e.type); }));
}
int32_t ChessBattleActor::GetBadEffectCount() const {
    return int32_t(std::count_if(_effectCtxs.begin(), _effectCtxs.end(), [](const EffectCtx& e) { return IsBadEffect(e.type); }));
}
int32_t ChessBattleActor::GetEffectKeepTime(ChessEffect type, int32_t excludeJobId) const {
    const EffectCtx* effect = FindEffect(type, excludeJobId);
    // An absent effect gives 0, an endless one gives Endless, which is -1.
    return effect ? effect->keepTime : 0;
}
int32_t ChessBattleActor::GetEffectAmount(ChessEffect type, int32_t excludeJobId) const {
    const EffectCtx* effect = FindEffect(type, excludeJobId);
    return effect ? ToInt(effect->v1) : 0;
}
int32_t ChessBattleActor::GetEffectAmount2(ChessEffect type, int32_t excludeJobId) const {
    const EffectCtx* effect = FindEffect(type, excludeJobId);
    return effect ? ToInt(effect->v2) : 0;
}
int32_t ChessBattleActor::GetShieldAmount() const {
    // Only the earliest shield is told. It is rounded just as RemoveShield does it, so the two
    // agree on what a shield holds.
    for (const EffectCtx& effect : _effectCtxs)
        if (IsShield(effect.type)) return ToRoundInt(effect.v1);
    return 0;
}
bool ChessBattleActor::CheckTargetEffect(const ChessSkillActionData& actionData) const {
    // An action without a condition fits any target.
    return actionData.cTargetEffect == ChessEffect::None || FindEffect(actionData.cTargetEffect);
}
float ChessBattleActor::BrandFactor() const {
    const int32_t brand = GetEffectAmount(ChessEffect::Brand, 0);
    // A brand of 30 gives 1.3; without one the factor is 1 and damage stays as it is.
    return brand < 1 ? 1 : float(brand) / 100 + 1;
}

// ---- coming and going ----

bool ChessBattleActor::AddEffect(ChessEffect type, const EffectParam& p) {
    // The dead take no effects, not even good ones.
    if (_hp <= 0) return false;
    // Each row pairs a test on the new effect with the effect that keeps it off. One match is
    // enough, so the order of the rows doesn't matter; a stun, for one, can be stopped by
    // StunImmune and by the broader immunities that cover it.
    struct {
        bool comes;
        ChessEffect refusedBy;
    } const refusals[] = {
        {type == ChessEffect::Guard, ChessEffect::Threat},
        {type == ChessEffect::Stun, ChessEffect::StunImmune},
        {type == ChessEffect::Freeze, ChessEffect::FreezeImmune},
        {type == ChessEffect::Sleep, ChessEffect::SleepImmune},
        {IsCC(type), ChessEffect::CCImmune},
        {IsBadEffect(type), ChessEffect::Immunity},
        {IsBadEffect(type), ChessEffect::BadEffectImmune},
        {IsGoodEffect(type), ChessEffect::BlockGoodEffects},
    };
    for (const auto& refusal : refusals)
        if (refusal.comes && FindEffect(refusal.refusedBy)) return false;

    // The values go in by position and several are plain integers, so reordering the fields of
    // EffectCtx could still compile and quietly mix them up.
    const EffectCtx made{_world->NextEffectId(), p.jobId, type, p.turn, p.invokerId, p.causerId, p.keepTime, p.v1, p.v2, p.v3, p.skillType};
    // Together with the refusal of Guard under Threat, this keeps the two from standing side by
    // side. It must come before the search below, since an erase would move what that finds.
    if (type == ChessEffect::Threat) RemoveEffect(ChessEffect::Guard);
    if (const EffectCtx* old = FindEffect(type)) {
        // An exact repeat changes nothing, sends no event and counts as not added.
        if (old->CheckIfSameEffect(made)) return false;
        // Anything else of the same kind is replaced, even by something weaker or shorter, which
        // keeps at most one of a kind. The removal is reported under this unit's id, not the old
        // invoker's.
        RemoveAt(size_t(old - _effectCtxs.data()), _id);
    }
    // It has to be in the list before the event is made, or a new shield would be missing from the
    // reported amount.
    _effectCtxs.push_back(made);
    _world->EventSystem.AddEffectAddedEvent(p.invokerId, _id, p.trigger, p.skillType, type, made.id, p.keepTime, p.v1, p.v2, p.v3,
                                            GetShieldAmount());
    return true;
}

void ChessBattleActor::RemoveAt(size_t index) { RemoveAt(index, _effectCtxs[index].invokerId); }
void ChessBattleActor::RemoveAt(size_t index, int32_t reportedInvokerId) {
    // A copy, because the event needs the type and id after the entry is erased.
    const EffectCtx gone = _effectCtxs[index];
    _effectCtxs.erase(_effectCtxs.begin() + ptrdiff_t(index));
    _world->EventSystem.AddEffectRemovedEvent(reportedInvokerId, _id, gone.type, gone.id, GetShieldAmount());
}
void ChessBattleActor::ReportChanged(const EffectCtx& e) {
    _world->EventSystem.AddEffectChangedEvent(e.invokerId, _id, e.type, e.id, e.keepTime, e.v1, e.v2, e.v3, GetShieldAmount());
}

template <class Is>
int32_t ChessBattleActor::RemoveAllOf(Is is, std::vector<EffectCtx>* removed) {
    int32_t count = 0;
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        if (!is(_effectCtxs[i])) continue;
        // Copied before RemoveAt erases it; the caller gets the latest effects first.
        if (removed) removed->push_back(_effectCtxs[i]);
        RemoveAt(i);
        ++count;
    }
    return count;
}

template <class Is>
int32_t ChessBattleActor::RemoveSome(int32_t removeCount, Is is, std::vector<EffectCtx>* removed) {
    const auto isOne = [&](const EffectCtx& effect) { return is(effect.type); };
    // Removing all of them needs no choice, so nothing is drawn from the random source.
    if (removeCount < 1) return RemoveAllOf(isOne, removed);
    std::vector<EffectCtx> shuffled = _effectCtxs;  // all of them: the draws don't depend on what is wanted
    Shuffle(_world->Random(), shuffled);
    int32_t count = 0;
    for (const EffectCtx& effect : shuffled) {
        if (count == removeCount) break;
        if (!isOne(effect)) continue;
        // By id, since positions in the shuffled copy say nothing about the real list. If fewer
        // match than were asked for, all of those go and the smaller count is returned.
        RemoveEffectById(effect.id);
        if (removed) removed->push_back(effect);
        ++count;
    }
    return count;
}

bool ChessBattleActor::RemoveEffect(ChessEffect type) {
    const EffectCtx* effect = FindEffect(type);
    if (effect) RemoveAt(size_t(effect - _effectCtxs.data()));
    // After the removal the pointer no longer stands for this effect; only whether it was null is
    // used.
    return effect;
}
bool ChessBattleActor::RemoveEffectById(int32_t id) {
    for (size_t i = 0; i < _effectCtxs.size(); ++i) {
        if (_effectCtxs[i].id != id) continue;
        RemoveAt(i);
        return true;
    }
    return false;
}
int32_t ChessBattleActor::RemoveEffectByInvoker(int32_t invokerId, std::initializer_list<ChessEffect> types) {
    return RemoveAllOf(
        [&](const EffectCtx& e) { return e.invokerId == invokerId && std::find(types.begin(), types.end(), e.type) != types.end(); });
}
// Spares what the given job has put on itself and takes the first of the kind from another job.
bool ChessBattleActor::RemoveEffectIfJobIdIsDifferent(ChessEffect type, int32_t jobId) {
    for (size_t i = 0; i < _effectCtxs.size(); ++i) {
        if (_effectCtxs[i].type != type || _effectCtxs[i].jobId == jobId) continue;
        RemoveAt(i);
        return true;
    }
    return false;
}
int32_t ChessBattleActor::RemoveGoodEffect(int32_t removeCount, std::vector<EffectCtx>* removedEffects) {
    return RemoveSome(removeCount, IsGoodEffect, removedEffects);
}
int32_t ChessBattleActor::RemoveBadEffect(int32_t removeCount) { return RemoveSome(removeCount, IsBadEffect); }
int32_t ChessBattleActor::RemoveSuperEffect(int32_t removeCount) { return RemoveSome(removeCount, IsSuperEffect); }
int32_t ChessBattleActor::RemoveAllEffectsWithoutBuff() {
    return RemoveAllOf([](const EffectCtx& e) { return !IsBuffEffect(e.type); });
}
int32_t ChessBattleActor::RemoveAllCCEffect() {
    return RemoveAllOf([](const EffectCtx& e) { return IsCC(e.type); });
}
int32_t ChessBattleActor::RemoveRecovery() {
    return RemoveAllOf([](const EffectCtx& e) { return e.type == ChessEffect::Recovery; });
}
int32_t ChessBattleActor::RemoveAllEnhnaceEffect() {
    return RemoveAllOf([](const EffectCtx& e) { return IsEnhanceEffect(e.type); });
}

// ---- time ----

void ChessBattleActor::IncGoodEffectKeepTime(int32_t n) {
    for (EffectCtx& effect : _effectCtxs) {
        // Endless is stored as -1, so adding to it would turn it into an ordinary limited time.
        if (!IsGoodEffect(effect.type) || effect.keepTime == Endless) continue;
        effect.keepTime += n;
        ReportChanged(effect);
    }
}
void ChessBattleActor::DecGoodEffectKeepTime(int32_t n) {
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        if (!IsGoodEffect(_effectCtxs[i].type)) continue;
        // With 2 turns left, taking 2 removes the effect, and only the removal is reported; taking
        // 1 reports the change.
        if ((_effectCtxs[i].keepTime -= n) < 1) RemoveAt(i);
        else ReportChanged(_effectCtxs[i]);
    }
}
void ChessBattleActor::IncBadEffectKeepTime(int32_t n) {
    // Immunity also keeps bad effects already on the unit from getting worse.
    if (HasEffect(ChessEffect::Immunity)) return;
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        EffectCtx& effect = _effectCtxs[i];
        if (!IsBadEffect(effect.type) || effect.keepTime == Endless) continue;
        const bool isBomb = effect.type == ChessEffect::Bomb;
        // A bomb with 2 turns left and n of 2 goes off at once, while another bad effect with 2
        // would last 4.
        effect.keepTime += isBomb ? -n : n;  // worse for its bearer either way
        if (effect.keepTime >= 1) {
            ReportChanged(effect);
            continue;
        }
        // The reference points into the list and is no good after RemoveAt, but the bomb's values
        // are still needed for its damage.
        const EffectCtx gone = effect;
        RemoveAt(i);
        if (isBomb) ExplodeBomb(gone);
    }
}
int32_t ChessBattleActor::DecreaseEffectKeepTimeAfterDamaged(int32_t dmgType, ChessEffect excludeEffect) {
    // Damage of neither kind leaves the mask at 0, and then no effect is touched.
    const int32_t wanted = (dmgType & ChessDamageType::Normal ? int32_t(Process::NormalDamaged) : 0) |
                           (dmgType & ChessDamageType::StealHp ? int32_t(Process::StealHpDamaged) : 0);
    int32_t count = 0;
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        EffectCtx& effect = _effectCtxs[i];
        if (effect.type == excludeEffect || !(GetProcess(effect.type) & wanted)) continue;
        // Counts what was shortened, not just what ended.
        ++count;
        if (--effect.keepTime < 1) RemoveAt(i, _id);
        else ReportChanged(effect);
    }
    return count;
}
// The latest shield is used up first. With 50 to take, a latest shield of 30 goes and leaves 20,
// and an earlier one of 40 stays with 20. Whatever the shields can't cover is dropped without
// notice to the caller.
void ChessBattleActor::RemoveShield(int32_t amt) {
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        EffectCtx& effect = _effectCtxs[i];
        if (!IsShield(effect.type)) continue;
        const int32_t has = ToRoundInt(effect.v1);
        if (amt < has) {
            effect.v1 -= float(amt);
            if (effect.v1 > 0) return ReportChanged(effect);
            amt = 0;
        } else {
            effect.v1 = 0;
            amt -= has;
        }
        RemoveAt(i);
        if (amt < 1) return;
    }
}

// Works in three passes: effects act and age, the spent ones are removed, and last the exploded
// bombs may stun. The bombs are kept as copies, because their entries may be gone by then.
void ChessBattleActor::PreProcessEffects() {
    std::vector<EffectCtx> exploded;
    for (EffectCtx& effect : _effectCtxs) {
        if (!(GetProcess(effect.type) & Process::Pre)) continue;
        if (effect.type == ChessEffect::Recovery) ProcessEffect_Recovery(effect);
        if (effect.type == ChessEffect::ContinuousDamage) ProcessEffect_ContinuousDamage(effect);
        if (effect.type == ChessEffect::Bomb && ProcessEffect_Bomb(effect)) exploded.push_back(effect);
        // Comes after the effect has acted, so one with a single turn left still heals, hurts or
        // explodes.
        --effect.keepTime;
    }
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        // Ageing and removing are separate bits: an effect may grow older in the pass above and
        // yet not be removed here.
        if (!(GetProcess(_effectCtxs[i].type) & Process::RemoveAtPre)) continue;
        if (_effectCtxs[i].keepTime < 1) RemoveAt(i);
        else ReportChanged(_effectCtxs[i]);
    }
    // A stun is added to the list, which could move the entries under the references of the loops
    // above, so it waits until they are done.
    for (const EffectCtx& bomb : exploded) CheckAndAddBombStun(bomb);
}

void ChessBattleActor::PostProcessEffects() {
    for (EffectCtx& effect : _effectCtxs) {
        if (!(GetProcess(effect.type) & Process::Post) || effect.keepTime == Endless) continue;
        // What a unit does to itself counts from its next turn on.
        if (effect.keepTime < 1 || effect.causerId != _id || effect.turn != _turn) --effect.keepTime;
    }
    for (size_t i = _effectCtxs.size(); i-- > 0;) {
        if (!(GetProcess(_effectCtxs[i].type) & Process::RemoveAtPost) || _effectCtxs[i].keepTime == Endless) continue;
        // What was spared above is reported as well, with its time unchanged.
        if (_effectCtxs[i].keepTime < 1) RemoveAt(i);
        else ReportChanged(_effectCtxs[i]);
    }
}

void ChessBattleActor::ProcessEffect_Recovery(const EffectCtx& e) {
    // A share of the current maximum, not of the health left: 5 on a maximum of 2000 heals 100.
    _world->HealSystem.AddHeal(e.invokerId, _id, ChessHealType::Continuous, e.skillType, ToInt(e.v1 / 100 * float(_finalAbilitySet.hp)));
}
void ChessBattleActor::ProcessEffect_ContinuousDamage(const EffectCtx& e) {
    // The brand of the bearer raises this too: 10 percent of 2000 is 200, and with a brand of 30
    // it is 260.
    const int32_t damage = ToRoundInt(BrandFactor() * (float(_finalAbilitySet.hp) * (e.v1 / 100)));
    _world->DamageSystem.AddDamage(e.invokerId, _id, ChessDamageType::Continuous, e.skillType, damage, 0, 0, 0);
}
bool ChessBattleActor::ProcessEffect_Bomb(const EffectCtx& e) {
    // The caller lowers the time only afterwards, so 1 here means that this is the bomb's last
    // turn.
    if (e.keepTime > 1) return false;
    ExplodeBomb(e);
    return true;
}
void ChessBattleActor::ExplodeBomb(const EffectCtx& e) {
    // For a bomb v1 is the damage itself, not a percentage of health; v2 is kept for the chance of
    // a stun.
    _world->DamageSystem.AddDamage(e.invokerId, _id, ChessDamageType::Bomb, e.skillType, ToInt(BrandFactor() * e.v1), 0, 0, 0);
}
void ChessBattleActor::CheckAndAddBombStun(const EffectCtx& bomb) {
    // Drawn before the invoker is looked up, so the random source moves on equally whether or not
    // one is found.
    const int32_t drawn = _world->Random().Next() % 1000;
    const ChessBattleActor* invoker = _world->FindBattleActorById(bomb.invokerId);
    // The rate counts in thousandths: at 250, a draw of 249 stuns and one of 250 doesn't.
    if (!invoker || drawn >= ChessBattleFormula::CalcEffectHitRate(*invoker, *this, ToInt(bomb.v2))) return;
    // The bomb's invoker matters only for the rate; the stun itself names its bearer as invoker
    // and causer. AddEffect may still refuse it, as for a unit that is dead or immune.
    AddEffect(ChessEffect::Stun, {.skillType = bomb.skillType, .turn = _turn, .invokerId = _id, .causerId = _id});
}

}  // namespace game
