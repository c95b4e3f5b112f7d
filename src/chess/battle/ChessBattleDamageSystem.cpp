/*
 * Turns queued attacks into damage, takes the damage off hit points, and keeps the strikes that
 * come back. An attack becomes a pair of numbers, what hurts and what defence kept away, and goes
 * on to the damage queue. There a hit passes blocking, guarding, reductions and shields in that
 * order before it reaches the hit points, and what happened leaves as skill jobs, heals, log
 * events and counters. Entries name actors by id and look them up when they are processed. The
 * queues are read by index and emptied at the end, so damage that a hit causes, such as a
 * guardian's share, is settled in the same update.
 */
#include <algorithm>

#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleSystems.h"
#include "chess/battle/ChessBattleWorld.h"
#include "data/BalanceManager.h"
#include "engine/base/Math.h"

// From an attack to what it does, and who strikes back.

namespace game {

using ChessBattleFormula::ToRoundInt;
using engine::exact::ToInt;
using Enhance = ChessAtkEnhanceType;

// ---- attacks ----

void ChessBattleAttackSystem::OnUpdate() {
    // ProcessAttack gets a copy, so its reference stays good even if the vector grows meanwhile.
    for (size_t i = 0; i < _attackCtxs.size(); ++i) ProcessAttack(AttackCtx(_attackCtxs[i]));
    _attackCtxs.clear();
}

void ChessBattleAttackSystem::ProcessAttack(const AttackCtx& ctx) {
    const ChessBattleActor* attacker = _world.FindBattleActorById(ctx.attackerId);
    const ChessBattleActor* target = _world.FindBattleActorById(ctx.targetId);
    if (!attacker || !target) return;
    const ChessBalanceData& data = ChessRows();

    int32_t dmgType = ctx.type == ChessActionType::CounterAttack ? ChessDamageType::Counter : ChessDamageType::Normal;
    const int32_t criticalRate = ChessBattleFormula::CalcCriticalHitRate(*attacker, *target);
    // The draw comes before the enhancement is asked, so a certain critical uses up a random
    // number too and later draws stay in step. An attack whose attacker or target can't be found
    // returned above without drawing. With a rate of 150, the remainders 0 to 149 are critical.
    const bool isDrawn = _world.Random().Next() % 1000 < criticalRate;  // drawn for every attack
    const bool isCritical = isDrawn || attacker->HasAtkEnhanceEffect(Enhance::Critical);
    if (isCritical) dmgType |= ChessDamageType::Critical;

    // The enhancement gives the strong coefficient whatever the two attributes are. The sign also
    // picks the flag below, and 0 sets neither.
    const float attribute = attacker->HasAtkEnhanceEffect(Enhance::AttrAdvantage)
                                ? data.counterStrongAttr
                                : ChessBattleFormula::GetAttrCounterCoefficient(attacker->Attr(), target->Attr());
    if (attribute > 0) dmgType |= ChessDamageType::StrongAttrDamage;
    if (attribute < 0) dmgType |= ChessDamageType::WeakAttrDamage;

    int32_t defense = target->FinalAbilitySet().defense;
    // Here the defence is put together anew from three sets, so whatever else FinalAbilitySet
    // holds doesn't help the target.
    if (attacker->HasAtkEnhanceEffect(Enhance::IgnoreDmgReduction))
        defense = target->BaseAbilitySet().defense + target->PassiveAbilitySet().defense + target->DecEnhanceAbilitySet().defense;
    float coefficient = ctx.coefficient + attacker->GetSkillCoefficient(ctx.skillType);
    // A plain multiplier by now: a Counter effect of 70 arrived as 0.7, so a coefficient of 100
    // strikes with 70.
    if (ctx.type == ChessActionType::CounterAttack) coefficient *= ctx.counterCoefficient;
    // Critical damage is in thousandths, brand in hundredths: 500 + 250 gives 0.75, a brand of 20
    // gives 0.2.
    const float critical = isCritical ? float(data.defaultCriticalDmg + attacker->FinalAbilitySet().criticalDmg) / 1000 : 0;
    const int32_t brandAmount = target->GetEffectAmount(ChessEffect::Brand, 0);
    const float brand = brandAmount >= 1 ? float(brandAmount) / 100 : 0;

    // The extra rates are added to each other, not multiplied, and CalcDamage adds the 1: 0.25 for
    // the attribute, 0.75 for the critical and 0.2 for the brand make 2.2 times the raw damage.
    // The brackets fix the order of the float additions, which can change the last digit.
    const auto [finalDmg, defDmg] =
        ChessBattleFormula::CalcDamage(attacker->FinalAbilitySet().attack, coefficient, attribute + (critical + brand), defense);
    _world.DamageSystem.AddDamage(ctx.attackerId, ctx.targetId, dmgType, ctx.skillType, finalDmg, defDmg, 0, ctx.jobId);
}

// ---- damage ----

void ChessBattleDamageSystem::OnUpdate() {
    for (size_t i = 0; i < _damageCtxs.size(); ++i) {
        // The copy is needed: guarding and reflecting append to this same queue, which may move
        // its entries. What they append is reached by this loop.
        const DamageCtx ctx = _damageCtxs[i];
        ChessBattleActor* attacker = _world.FindBattleActorById(ctx.attackerId);
        ChessBattleActor* target = _world.FindBattleActorById(ctx.targetId);
        // Death is asked for when the entry's turn comes, so a second hit on a target that the
        // first one killed is dropped. A dead attacker's hits still land.
        if (attacker && target && !target->IsDead()) ProcessDamageCtx(ctx, *attacker, *target);
    }
    _damageCtxs.clear();
}

// Takes the context by value, since each step rewrites damage and defDamage for the next one.
void ChessBattleDamageSystem::ProcessDamageCtx(DamageCtx ctx, ChessBattleActor& attacker, ChessBattleActor& target) {
    // Taken before the hit can remove or shorten effects: whether the target may strike back
    // depends on its state when it was hit.
    const bool targetHadCC = target.HasCC();
    // SuperInvincibility stops everything, Invincibility gives way to IgnoreDmgReduction, and
    // CRImmune stops critical hits only. A blocked hit isn't left here: it goes on with 0 damage,
    // so it still triggers skills and is logged.
    const bool isBlocked =
        target.HasEffect(ChessEffect::SuperInvincibility) ||
        (target.HasEffect(ChessEffect::Invincibility) && !attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::IgnoreDmgReduction)) ||
        ((ctx.dmgType & ChessDamageType::Critical) && target.HasEffect(ChessEffect::CRImmune));
    if (isBlocked) {
        ctx.defDamage = ctx.damage;
        ctx.damage = 0;
    }
    // After a successful guard the damage is 0, so the reductions, the shield and the hit points
    // below are left alone.
    const bool isGuarded = ctx.damage >= 1 && ProcessGuard(ctx, attacker, target, targetHadCC);

    if (ctx.damage >= 1) {
        // The three amounts are worked out from the same damage, not one from what the other left.
        // Of 1000 damage, 300 and 200 take away 500. ProcessReflect also queues the damage that
        // goes back.
        const int32_t reduced =
            ProcessDecDmgByGoodEffect(ctx, attacker, target) + ProcessThreat(ctx, target) + ProcessReflect(ctx, attacker, target);
        if (reduced >= 1) {
            // The maximum keeps the result from falling below 0: 1000 with 1100 taken off gives 0.
            ctx.damage = std::max(ctx.damage, reduced) - reduced;
            ctx.defDamage += reduced;
        }
    }
    // The shield comes after the reductions, so it is worn down only by what they left.
    const int32_t decShieldAmt = ProcessShield(ctx, attacker, target);
    if (ctx.damage >= 1) {
        const bool endures =
            target.HasEffect(ChessEffect::Endure) && !attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::IgnoreDeathResist);
        // With 50 hit points, 80 damage leaves 0, or 1 with Endure. Endure isn't used up here.
        target.SetHp(std::max(target.Hp() - ctx.damage, endures ? 1 : 0));
        // The steal is reckoned from the full remaining damage, even where the target had fewer
        // hit points than that.
        ProcessVampiricAndStealHp(ctx, attacker);
    }

    ChessBattleSkillJobSystem& jobs = _world.SkillJobSystem;
    const bool isCritical = ctx.dmgType & ChessDamageType::Critical;
    const auto react = [&](const ChessBattleActor& owner, const ChessBattleActor& invoker, ChessSkillTrigger trigger) {
        jobs.AddSkillJob(owner.Id(), invoker.Id(), 0, ctx.skillType, trigger, ChessActionType::Normal, 0);
    };
    // Sent even when no damage got through. The target's jobs are queued before the attacker's,
    // and the attacker gets one trigger, not both: CheckTrigger lets a critical hit reach Attack
    // rows as well.
    react(target, attacker, ChessSkillTrigger::Damage);
    if (isCritical) react(target, attacker, ChessSkillTrigger::CriDamage);
    react(attacker, target, isCritical ? ChessSkillTrigger::CriAttack : ChessSkillTrigger::Attack);
    _world.EventSystem.AddDamagedEvent(ctx.attackerId, ctx.targetId, ctx.skillType, ctx.damage, ctx.defDamage, decShieldAmt, ctx.dmgType,
                                       target.Hp(), target.GetShieldAmount());

    // A value of 10 on 500 damage adds 50. It stands before the death check, so a killing blow
    // breaks maximum hit points too.
    if (ctx.damage >= 1 && attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::BreakMaxHp))
        target.MaxHpBreakAmt += ToInt(attacker.GetAtkEnhanceEffectValue(Enhance::BreakMaxHp) / 100 * float(ctx.damage));
    // The dead keep out of the rest: no waking up, no shortened effects and no counter.
    if (target.IsDead()) return ProcessAfterDie(ctx, target);

    // A sleep that came with the same skill goes on.
    if (!attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::Silent)) target.RemoveEffectIfJobIdIsDifferent(ChessEffect::Sleep, ctx.jobId);
    target.DecreaseEffectKeepTimeAfterDamaged(ctx.dmgType, HitsMany(ctx.skillType) ? ChessEffect::Threat : ChessEffect::None);
    // Only Normal damage is answered. A counterattack's own damage carries Counter in its place,
    // and so do reflected hits with Reflect, which keeps two actors from striking back at each
    // other without end.
    if (!targetHadCC && !isGuarded && (ctx.dmgType & ChessDamageType::Normal) && target.HasEffect(ChessEffect::Counter) &&
        !attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::BlockCounterAttack))
        _world.CounterSystem.AddCounter(ctx.targetId, ctx.attackerId, float(target.GetEffectAmount(ChessEffect::Counter, 0)) / 100);
}

/// True when somebody else takes the damage.
bool ChessBattleDamageSystem::ProcessGuard(DamageCtx& ctx, const ChessBattleActor& attacker, const ChessBattleActor& target,
                                           bool targetHadCC) {
    // A hit that was handed on isn't handed on again. The guardian's counter is queued before the
    // hit is settled; should it kill him, ProcessAfterDie removes the counter.
    if (ctx.dmgType & ChessDamageType::Guard) {  // that somebody else
        if (!targetHadCC && !attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::BlockCounterAttack))
            _world.CounterSystem.AddCounter(ctx.targetId, ctx.attackerId, ctx.counterCoefficient);
        return false;
    }
    // Whoever has Threat takes his hits himself, even with a guardian.
    if (!(ctx.dmgType & ChessDamageType::Normal) || target.HasEffect(ChessEffect::Threat) || !target.HasEffect(ChessEffect::Guard) ||
        attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::IgnoreDmgReduction))
        return false;
    const ChessBattleActor* guardian = _world.FindBattleActorById(target.GetEffectInvokerId(ChessEffect::Guard));
    if (!guardian) return false;
    // The product is made in 64 bits, as damage times a percentage may not fit into 32. With 1000
    // damage, 200 defDamage and an amount of 60, the guardian takes 600, and the other 600 of the
    // 1200 go on as his defDamage. Nothing is left with the target.
    const int32_t share = ToRoundInt(float(int64_t(ctx.damage) * target.GetEffectAmount(ChessEffect::Guard, 0)) / 100);
    const int32_t total = ctx.damage + ctx.defDamage;
    ctx.damage = ctx.defDamage = 0;
    // The job id is passed on, so a sleep from the same job isn't ended by the hit. The second
    // amount becomes the counter coefficient that the branch above uses.
    AddDamage(ctx.attackerId, guardian->Id(), ctx.dmgType | ChessDamageType::Guard, 0, share, total - share,
              float(target.GetEffectAmount2(ChessEffect::Guard, 0)) / 100, ctx.jobId);
    return true;
}

// The value is a percentage for each good effect: 10 with three effects takes 300 off 1000 damage.
// From ten effects on, the limit of 1 takes off the whole damage.
int32_t ChessBattleDamageSystem::ProcessDecDmgByGoodEffect(const DamageCtx& ctx, const ChessBattleActor& attacker,
                                                           const ChessBattleActor& target) const {
    const float value = attacker.GetAtkEnhanceEffectValue(Enhance::DecDmgByEnemyGoodEffect);
    const int32_t count = target.GetGoodEffectCount();
    return value > 0 && count >= 1 ? ToInt(std::min(1.0f, value * float(count) / 100) * float(ctx.damage)) : 0;
}

int32_t ChessBattleDamageSystem::ProcessThreat(const DamageCtx& ctx, const ChessBattleActor& target) const {
    // Skills that hit many aren't weakened, nor are kinds such as Counter or Reflect that come
    // without Normal or StealHp.
    if (HitsMany(ctx.skillType) || !(ctx.dmgType & (ChessDamageType::Normal | ChessDamageType::StealHp))) return 0;
    const int32_t amount = target.GetEffectAmount(ChessEffect::Threat, 0);
    return amount >= 1 ? ToInt(float(int64_t(ctx.damage) * amount) / 100) : 0;
}

// The same amount is taken off the target's damage and sent back to the attacker. As it is the
// attacker who will be hurt, his BrandFactor counts: 30 percent of 1000 with a factor of 1.2 gives
// 360. It returns without the Normal flag, so it can't be reflected again.
int32_t ChessBattleDamageSystem::ProcessReflect(const DamageCtx& ctx, const ChessBattleActor& attacker, const ChessBattleActor& target) {
    if (!target.HasEffect(ChessEffect::Reflect) || !attacker.CanReflectByAtkEnhanceEffect(ctx.dmgType) ||
        !(ctx.dmgType & ChessDamageType::Normal))
        return 0;
    const float share = float(target.GetEffectAmount(ChessEffect::Reflect, 0)) / 100 * float(ctx.damage);
    const int32_t reflected = ToRoundInt(attacker.BrandFactor() * share);
    AddDamage(ctx.targetId, ctx.attackerId, ChessDamageType::Reflect, 0, reflected, 0, 0, ctx.jobId);
    return reflected;
}

// A hit of 500 on a shield of 200 leaves 300 damage, adds 200 to defDamage and returns 200. A hit
// of 200 on a shield of 500 leaves 0, and the absorbed part shows in the returned number alone.
int32_t ChessBattleDamageSystem::ProcessShield(DamageCtx& ctx, const ChessBattleActor& attacker, ChessBattleActor& target) {
    const int32_t shield = target.GetShieldAmount();
    if (ctx.damage < 1 || shield < 1 || attacker.HasAtkEnhanceEffect(ctx.dmgType, Enhance::IgnoreDmgReduction)) return 0;
    const int32_t absorbed = std::min(ctx.damage, shield);
    if (ctx.damage > shield) ctx.defDamage += shield;
    ctx.damage -= absorbed;
    target.RemoveShield(absorbed);
    return absorbed;
}

void ChessBattleDamageSystem::ProcessVampiricAndStealHp(const DamageCtx& ctx, const ChessBattleActor& attacker) {
    // The roles turn round: the one who was hit is entered as healer, the attacker as the one
    // healed.
    const auto steal = [&](ChessHealType type, int32_t amount) {
        _world.HealSystem.AddHeal(ctx.targetId, ctx.attackerId, type, ctx.skillType, amount);
    };
    if (ctx.dmgType & ChessDamageType::Normal) {
        const int32_t effect = attacker.GetEffectAmount(ChessEffect::Vampiric, 0);
        const float enhancement = attacker.GetAtkEnhanceEffectValue(Enhance::Vampiric);
        // The effect and the enhancement are separate heals, so with both the log gets two
        // entries.
        if (effect >= 1) steal(ChessHealType::Vampiric, ToInt(float(ctx.damage) * float(effect) / 100));
        if (enhancement > 0) steal(ChessHealType::Vampiric, ToInt(float(ctx.damage) * enhancement / 100));
    }
    if (ctx.dmgType & ChessDamageType::StealHp) steal(ChessHealType::Steal, ctx.damage);
}

void ChessBattleDamageSystem::ProcessAfterDie(const DamageCtx& ctx, ChessBattleActor& dead) {
    using enum ChessSkillTrigger;
    ChessBattleSkillJobSystem& jobs = _world.SkillJobSystem;
    jobs.AddSkillJob(dead.Id(), ctx.attackerId, 0, ctx.skillType, Die, ChessActionType::Normal, 0);
    // The dead actor is left out by address, and a leader doesn't count as a follower. With two
    // followers, the death of the second one sets this.
    const bool wasLastFollower = !dead.IsLeader() && std::none_of(_world.Actors().begin(), _world.Actors().end(), [&](const auto& other) {
        return other.get() != &dead && other->ClientId() == dead.ClientId() && !other->IsLeader() && !other->IsDead();
    });
    for (const auto& other : _world.Actors()) {
        if (other.get() == &dead) continue;
        // Taunts and guards that came from the dead end now; otherwise others would stay bound to
        // somebody who can't act.
        other->RemoveEffectByInvoker(dead.Id(), {ChessEffect::Taunt, ChessEffect::Guard});
        const bool isAlly = other->ClientId() == dead.ClientId();
        const auto react = [&](ChessSkillTrigger ally, ChessSkillTrigger enemy) {
            // The killer is entered as caster. In ProcessSkillJob a row that isn't global
            // therefore answers for the killer alone; the others need a global row.
            jobs.AddSkillJob(other->Id(), dead.Id(), ctx.attackerId, ctx.skillType, isAlly ? ally : enemy, ChessActionType::Normal, 0);
        };
        react(AllyDie, EnemyDie);
        if (dead.IsLeader()) react(AllyLeaderDie, EnemyLeaderDie);
        else react(AllyNonLeaderDie, EnemyNonLeaderDie);
        if (wasLastFollower) react(AllyAllNonLeaderDie, EnemyAllNonLeaderDie);
    }
    // This also drops a counter that the killing blow itself had just queued for a guardian.
    _world.CounterSystem.RemoveAllCountersOf(dead.Id());
    dead.RemoveAllEffectsWithoutBuff();
    _world.EventSystem.AddDiedEvent(ctx.attackerId, dead.Id());
}

bool ChessBattleDamageSystem::HitsMany(int32_t skillType) {
    const ChessSkillData* skill = ChessRows().FindChessSkillData(skillType);
    // A skill type without a row counts as single.
    return skill && !ChessSkillDataExtensions::IsSingle(skill->target);
}

// ---- striking back ----

void ChessBattleCounterSystem::AddCounter(int32_t attackerId, int32_t targetId, float counterCoefficient) {
    // One attacker has at most one counter waiting. A newer hit replaces it and moves it to the
    // end: if actor 7 is hit by 3 and then by 4, only 4 is struck back.
    const auto old =
        std::find_if(_counterCtxs.begin(), _counterCtxs.end(), [&](const CounterCtx& ctx) { return ctx.attackerId == attackerId; });
    if (old != _counterCtxs.end()) _counterCtxs.erase(old);
    _counterCtxs.push_back({attackerId, targetId, counterCoefficient});
}
void ChessBattleCounterSystem::RemoveAllCountersOf(int32_t attackerId) {
    std::erase_if(_counterCtxs, [&](const CounterCtx& ctx) { return ctx.attackerId == attackerId; });
}
// Counts what OnUpdate would pass over at this moment.
int32_t ChessBattleCounterSystem::BlockedCounterNum() const {
    return int32_t(std::count_if(_counterCtxs.begin(), _counterCtxs.end(), [this](const CounterCtx& ctx) {
        const ChessBattleActor* attacker = _world.FindBattleActorById(ctx.attackerId);
        return attacker && attacker->HasCC();
    }));
}
void ChessBattleCounterSystem::OnUpdate() {
    for (size_t i = 0; i < _counterCtxs.size(); ++i) {  // grows and shifts when counters are countered
        const CounterCtx ctx = _counterCtxs[i];
        const ChessBattleActor* attacker = _world.FindBattleActorById(ctx.attackerId);
        // A counter whose owner is under CC isn't kept for later; the clear below drops it.
        if (attacker && !attacker->HasCC()) CounterEvent(ctx.attackerId, ctx.targetId, ctx.counterCoefficient);
    }
    _counterCtxs.clear();
}

}  // namespace game
