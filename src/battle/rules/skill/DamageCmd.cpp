/*
 * Works out what a blow does, packs the result into commands, and applies them when they run. The
 * Create that takes a skill makes the draws, lets a protector and a reflection take their parts,
 * and appends everything to the caller's list, with side effects before the blow itself. OnRun
 * does not calculate damage again: it asks about dodge and immunity, applies the stored parts,
 * tells the listeners, and then either kills the target or lets it react. Bleeding, poisoning,
 * burning and reflected damage share a shorter way through Suffer, without dodge, reaction or kill
 * bonus.
 */
#include "battle/rules/skill/DamageCmd.h"

#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/RecoveryCmd.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/SkillOperations.h"
#include "battle/rules/skill/SkillTasks.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

/// Which condition makes a hit of that kind harmless.
std::optional<ActorConditionType> Immunity(const IActor& target, int32_t damageType) {
    using enum ActorConditionType;
    const IConditionSystem& conditions = target.ConditionSystem();
    // Asked first because it stops every kind of damage. A hit with both the physical and the
    // magic bit is stopped by either of the two immunities.
    if (conditions.Has(Invulnerable)) return Invulnerable;
    if ((damageType & int32_t(DamageType::Physical)) && conditions.Has(PhyDmgImmune)) return PhyDmgImmune;
    if ((damageType & int32_t(DamageType::Magic)) && conditions.Has(MagDmgImmune)) return MagDmgImmune;
    return {};
}

/// Of 1000, for a server that draws in this machine's place.
int32_t EvadeChance(const IActor& attacker, const IActor& target) {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (!rules || ActorTypeUtil::IsNonCharacterType(target.ActorType)) return 0;
    const bool isBlind = attacker.ConditionSystem().Has(ActorConditionType::Blind);
    // The rates are in percent, so 12.5 becomes 125. A blind attacker faces the highest rate there
    // is, whatever the abilities of the two say.
    return exact::ToInt((isBlind ? float(rules->maxEvdRate) : rules->CalcEvadeChance(attacker.Parameter(), target.Parameter())) * 10);
}

/// A whole number, and something if it was anything.
float Whole(float amount) { return amount > 0 ? std::max(1.0f, std::trunc(amount)) : amount; }

/// A fighter's hits on one enemy in a row: each leaves a mark, and the last of them is worth more. True for that one.
bool CompletesHits(std::vector<ActorCmd*>& commands, IActor& attacker, IActor& target, ActorStackType mark, int32_t hits, float duration) {
    // With hits at 3, the first two calls find 0 and 1 marks and add one each, up to 2; the third
    // finds 2, takes the marks away and returns true. Marks of other attackers do not count. They
    // change only when the commands run, not here.
    if (target.Parameter().Stacks.CountBy(mark, &attacker) + 1 < hits) {
        commands.push_back(&AddStackCmd::Create(attacker, target, mark, ActorStackTag::UniqueByInvoker, 1, hits - 1, duration));
        return false;
    }
    commands.push_back(&RemoveStackCmd::Create(attacker, target, mark, -1));
    return true;
}

/// Whoever protects the target takes a part upon himself, and always survives it.
void Sacrifice(std::vector<ActorCmd*>& commands, IActor& attacker, const IActor& target, int32_t damageType, int32_t& damage) {
    const float share = target.ConditionSystem().GetValue(ActorConditionType::Sacrifice);
    IActor* protector = share > 0 ? target.ConditionSystem().GetInvoker(ActorConditionType::Sacrifice) : nullptr;
    // A protector with 1 health or less has nothing to give, so the target bears the whole blow.
    if (!protector || protector->CurHp() <= 1) return;
    // A share of 30 from 200 damage is 60, which leaves 140 for the target. If the protector has
    // only 41 health, he takes 40 and 160 remain.
    const int32_t taken = exact::ToInt(std::min(std::min(share, 100.0f) * float(damage) / 100, protector->CurHp() - 1));
    if (taken < 1) return;
    damage -= taken;
    // This Create does not look for a protector, so a sacrifice is never passed on to a third
    // actor.
    commands.push_back(&DamageCmd::Create(&attacker, *protector, taken, HitTypeDefine::Sacrifice, damageType));
}

/// The target returns a part, of which nobody dies.
void Reflect(std::vector<ActorCmd*>& commands, IActor& attacker, IActor& target, int32_t damageType, int32_t& damage,
             const BattleBalanceData& rules) {
    using enum ActorAbilityType;
    if (attacker.IsFixture() || attacker.CantBeTarget || attacker.CurHp() <= 1) return;
    const auto ability = [&](ActorAbilityType type) { return target.Parameter().GetFinalAbility(type); };
    // The general rate adds to the one for the kind of damage. A hit that is both physical and
    // magic uses the physical rate only.
    float rate = ability(ReflectAllDmgRate);
    if (damageType & int32_t(DamageType::Physical)) rate += ability(ReflectPhyDmgRate);
    else if (damageType & int32_t(DamageType::Magic)) rate += ability(ReflectMagDmgRate);
    if (rate <= 0) return;
    // A rate of 20 returns 20 of 100 damage. With defRateOfReflect at 0.5 the target is spared 10
    // of them and still takes 90. An attacker with 11 health gets 10 back at most.
    const float back = std::min(std::min(rate, 100.0f) * float(damage) / 100, attacker.CurHp() - 1);
    damage -= exact::ToInt(back * rules.defRateOfReflect);
    commands.push_back(&ReflectDmgCmd::Create(attacker, target, damageType, exact::ToInt(back)));
}

/// Of all his life, in percent, that one blow may take; 0: as much as it likes. He has one of his own, or one that his side gives him, or
/// both: then the lower counts, as nobody's protection may hurt him.
float MostFromOneBlow(const ActorParameter& of) {
    using enum ActorAbilityType;
    const bool isGritty =
        of.GetStackCount(ActorStackType::CommonGritInvokeStack) > 0 || of.GetStackCount(ActorStackType::CommonGritMaintainStack) > 0;
    // Under either grit stack this limit replaces the ordinary ones, but only if it is above 0;
    // otherwise they still count.
    if (const float most = isGritty ? of.GetFinalAbility(LimitDamageByMaxHp2) : 0; most > 0) return most;
    const float own = of.GetStaticAbility(LimitDamageByMaxHp), given = of.GetDynamicAndExtraAbility(LimitDamageByMaxHp);
    // With 30 of his own and 20 given, 20 counts. If one of them is 0 the other counts, as 0
    // stands for no limit and must not win as the lower one.
    return own > 0 && given > 0 ? std::min(own, given) : std::max({own, given, 0.0f});
}

}  // namespace

DamageParts DamageParts::Of(const IActor& target, float amount) {
    if (amount < 1) return {};
    // What gets past the shield goes to health, and the rest to the shield: 100 with 30 getting
    // through gives 70 and 30. The split is settled when the command is made, and OnRun hands on
    // the same two numbers.
    const float through = const_cast<IActor&>(target).ChangeParameter().DecreaseShield(amount, true);
    // Each part is cut to a whole number by itself, but a part between 0 and 1 counts as 1. So
    // 99.6 getting through out of 100 gives 1 for the shield and 99 for health.
    return {Whole(amount - through), Whole(through)};
}
void DamageParts::Travel(CmdArchive& archive) {
    archive.Field("shieldDmg", shieldDmg);
    archive.Field("hpDmg", hpDmg);
}

// ---- made ----

/// Three draws a hit, in this order: whether it is dodged, how hard it is, whether it is critical.
void DamageCmd::Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillDamageOpData& op,
                       const HitContext& context) {
    using enum ActorAbilityType;
    using Gathered = ActorStackType;
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    if (!rules) return;
    IActor& attacker = skill.Body();
    const ActorParameter &from = attacker.Parameter(), &to = target.Parameter();
    const bool isNormal = AnimationStateUtility::IsAttackState(skill.FirstAnimation());
    const bool isTower = attacker.ActorType == ActorType::Tower;
    const bool isServed = BattleServer::Of(target) != nullptr;
    // A served target is not asked here; its chance goes along in the command instead. A dodged
    // hit is still worked out to the end, so the later draws do not depend on the dodge.
    const bool isEvaded = !isServed && target.ApplyEvade(attacker);
    bool isCritical = false;
    // An op without damage keeps these values. Its command is made all the same, since the context
    // can still shove the target or change its animation.
    int32_t damage = 0, defended = 0, damageType = int32_t(DamageType::All);
    if (op.damageType != int32_t(DamageType::None)) {
        const SkillDamage raw = CalcDamage(skill, target, op, context);
        damage = raw.damage;
        damageType = raw.damageType;
        // Damage by maximum health skips the spread, the defence, the critical draw and the tags.
        // The limit for one blow and the sharing further down still apply to it.
        if (DamageCalcType(op.damageCalcType) != DamageCalcType::PerMaxHp) {
            // From the least that the rules allow for this damage up to the damage itself.
            damage = BattleRandom::Range(rules->CalcMinDamage(damage), damage + 1);
            const BattleRules& mode = IStage::CurrentRules();
            BattleBalanceData::Blow blow{.dmgType = damageType,
                                         .hitType = context.hitType,
                                         .battleType = int32_t(mode.BattleKind()),
                                         .isAttackerElite = attacker.HasTag(EliteActor),
                                         .isDefenderElite = target.HasTag(EliteActor),
                                         .attackerHpRatio = attacker.CurHpRatio(),
                                         .modeWeight = mode.DamageWeight()};
            // A reference into blow: the bonuses below add up in it, so each has to come before
            // CalcDmgByAtkDef reads it.
            float& more = blow.extraDmgAddRate;
            if (!isTower && to.GetStackCount(Gathered::DmgAddMarking) > 0)
                if (const DmgAddMarkingData* marking = skills->FindDmgAddMarkingData(int32_t(Gathered::DmgAddMarking)))
                    more += marking->dmgAddRate;
            if (isNormal && !target.IsFixture()) {
                // The rate is asked before CompletesHits, because that call already queues marks,
                // and a fighter without the ability must leave none.
                if (const float rate = from.GetFinalAbility(FocusedNormalHitAtkRate);
                    rate > 0 &&
                    CompletesHits(commands, attacker, target, Gathered::FocusedNormalHitAtkRateMarking,
                                  rules->buff_focusedNormalHitAtkRate_hitStackCount, rules->buff_focusedNormalHitAtkRate_stackDuration))
                    more += rate;
                // This one has marks of its own and pays in plain damage instead of a rate. It is
                // added before defence, which therefore works on it too.
                if (const float rate = from.GetFinalAbility(FocusedNormalHitHpToAtkRate);
                    rate > 0 && CompletesHits(commands, attacker, target, Gathered::FocusedNormalHitHpToAtkRateMarking,
                                              rules->buff_focusedNormalHitHpToAtkRate_hitStackCount,
                                              rules->buff_focusedNormalHitHpToAtkRate_stackDuration))
                    damage += exact::ToInt(CalcDamagePerHp(from, to, AmountType::PERCENT, rate));
            }
            // The ratio runs to 1 and buff_lowHpRate to 100, so 30 means at or below 0.3. Both
            // bonuses can count in one blow, and a negative ability adds nothing.
            if (target.CurHpRatio() <= rules->buff_lowHpRate / 100) more += std::max(0.0f, from.GetFinalAbility(LowHpEnemyAtkRate));
            if (attacker.CurHpRatio() <= rules->buff_lowHpRate / 100) more += std::max(0.0f, from.GetFinalAbility(LowHpMeAtkRate));
            const BattleBalanceData::Hurt hurt = rules->CalcDmgByAtkDef(from, to, damage, blow);
            damage = hurt.damage;
            defended = hurt.stopped;
            // A chance of 25 percent becomes 250, and a draw below that is critical. Without
            // applyCritical nothing is drawn at all.
            if (op.applyCritical && BattleRandom::Range(0, 1000) < exact::ToInt(rules->CalcCriticalChance(from, to) * 10)) {
                damage = rules->CalcCriticalDamage(from, to, damage, context.hitType, mode.DamageWeight());
                isCritical = true;
            }
            // Comes after the critical, so the tags work on the raised damage.
            damage = rules->CalcStrongWeakTagDamage(from, to, damage);
        }
    }

    // With a limit of 20 and 500 maximum health no more than 100 is left. It comes before the
    // sharing, so protector and attacker get their parts of the limited blow.
    if (const float most = MostFromOneBlow(to); most > 0) damage = std::min(damage, exact::ToInt(most * target.MaxHp() / 100));

    // Nothing is shared, returned or healed for a blow that is harmless now. OnRun asks once more,
    // because conditions can change until the command runs.
    if (!Immunity(target, damageType)) {
        // Sacrifice lowers the damage first, so Reflect returns a part only of what the target
        // still has to bear.
        Sacrifice(commands, attacker, target, damageType, damage);
        Reflect(commands, attacker, target, damageType, damage, *rules);
        // Striking a marked target heals the attacker by a percentage of his own maximum health: a
        // healRate of 2 at 1500 gives 30. Towers get nothing from it.
        if (!isTower && to.GetStackCount(Gathered::HealMarking) > 0)
            if (const HealMarkingData* marking = skills->FindHealMarkingData(int32_t(Gathered::HealMarking));
                marking && marking->healRate > 0)
                commands.push_back(
                    &HealCmd::Create(attacker, attacker, marking->healRate * attacker.MaxHp() / 100, HealCmdFlag::ByHealMarking));
        const int32_t kind = damageType & int32_t(DamageType::Physical) ? 1 : damageType & int32_t(DamageType::Magic) ? 2 : 0;
        if (const float rate = to.GetFinalAbility(ReflectNormalHitByDefToAtk); rate > 0 && isNormal && kind && !attacker.IsFixture()) {
            // A percentage of the target's defence against this kind of damage, not of the blow:
            // 50 percent of 80 returns 40. At least 1 always comes back.
            const int32_t back = exact::ToInt(rate * float(rules->CalcDefense(to, kind, false, true)) / 100);
            commands.push_back(&ReflectDmgCmd::Create(attacker, target, to.CachedRaceData() ? to.DamageType() : 1, std::max(1, back)));
        }
    }

    DamageCmd& command = Pop(&attacker);
    command._target = &target;
    command._skillType = skill.Type();
    command._context = context;
    command._damageType = damageType;
    command._isEvaded = isEvaded;
    command._evadeChance = isServed ? EvadeChance(attacker, target) : 0;
    // A critical that has been limited or shared down to nothing is not shown as one.
    command._isCritical = isCritical && damage >= 1;
    command._parts = DamageParts::Of(target, float(damage));
    // All that was kept from health by defence and shield: 40 stopped and 25 on the shield are
    // told as 65.
    command._defDmg = float(defended) + command._parts.shieldDmg;
    const float exploit = attacker.ConditionSystem().GetValue(ActorConditionType::Exploit);
    if (command._parts.hpDmg > 0 && exploit > 0) {
        const RaceData* race = from.CachedRaceData();
        // Only damage to health feeds the attacker. At 200 damage and an exploit of 10 the gain is
        // 20, and a RecvHeal of 50 makes it 30.
        const float gain = command._parts.hpDmg * exploit / 100, all = gain + gain * from.GetFinalAbility(RecvHeal) / 100;
        const float* share = race ? rules->maxExploitHpRate.Find(race->positionType) : nullptr;
        // The cap is a fraction of the attacker's maximum health: 0.05 of 1000 allows 50. With no
        // race data or no entry for its position the cap is 0, and so is the gain.
        command._exploitAmt = Whole(std::min(all > 0 ? all : 1, (share ? *share : 0) * attacker.MaxHp()));
    }
    // Copied, so that the command does not depend on the op when it runs later.
    for (const auto& bonus : op.killBonusStacks) command._killBonusStacks.push_back(*bonus);
    for (const auto& bonus : op.killBonusDrains) command._killBonusDrains.push_back(*bonus);
    commands.push_back(&command);
    // Queued behind the blow. The condition is spent even if the blow is dodged or takes no
    // health.
    if (attacker.ConditionSystem().Has(ActorConditionType::Exploit))
        commands.push_back(&RemoveConditionCmd::Create(attacker, attacker, ActorConditionType::Exploit, -1));  // one blow's worth
}

// For an amount that is settled already: no draw, no defence, no limit and no sharing. Only the
// shield still takes its part.
DamageCmd& DamageCmd::Create(IActor* attacker, IActor& target, int32_t amount, int32_t hitType, int32_t damageType) {
    DamageCmd& command = Pop(attacker);
    command._target = &target;
    command._context.hitType = hitType;
    command._damageType = damageType;
    command._defDmg = float(amount);
    command._parts = DamageParts::Of(target, float(amount));
    return command;
}

void DamageCmd::Clear() {
    // The two lists are moved out and back around the reset, so they come back empty but keep
    // their memory for the next use of the command.
    auto stacks = std::move(_killBonusStacks);
    auto drains = std::move(_killBonusDrains);
    *this = DamageCmd();
    stacks.clear();
    drains.clear();
    _killBonusStacks = std::move(stacks);
    _killBonusDrains = std::move(drains);
}

void DamageCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("skillType", _skillType);
    _parts.Travel(archive);
    archive.Field("defDmg", _defDmg);
    archive.Field("hitType", _context.hitType);
    archive.Field("isEvaded", _isEvaded);
    archive.Field("isCritical", _isCritical);
    archive.Field("damageStateType", _context.targetState);
    archive.Field("damageType", _damageType);
    archive.Field("exploitAmt", _exploitAmt);
    archive.Field("evadeChance", _evadeChance);
    // Neither Create fills _hpRet or _attackerHpRet; OnRun hands them to ApplyDamage and
    // IncreaseHp.
    archive.Field("hpRet", _hpRet);
    archive.Field("life", _life);
    archive.Field("attackerHpRetAfterExploit", _attackerHpRet);
    // The shove goes as a list of one entry or none, depending on the distance, so a blow without
    // a shove carries none of these fields.
    if (archive.Count("shove", _context.shoveDistance != 0 ? 1 : 0)) {
        archive.Enter("shove", 0);
        archive.Field("type", _context.shoveType);
        archive.Field("dirType", _context.shoveDirectionType);
        archive.Point("originX", "originZ", _context.origin);
        archive.Point("dirX", "dirZ", _context.direction);
        archive.Field("dist", _context.shoveDistance);
        archive.Field("duration", _context.shoveDuration);
        archive.Field("tween", _context.shoveEase);
        archive.Leave();
    }
    archive.Each("killBonusStacks", _killBonusStacks, [&](KillBonusStack& bonus) {
        archive.Field("stackType", bonus.stackType);
        archive.Field("duration", bonus.duration);
        archive.Field("addCount", bonus.addCount);
        archive.Field("maxCount", bonus.maxCount);
    });
    archive.Each("killBonusDrains", _killBonusDrains, [&](KillBonusDrain& bonus) {
        archive.Field("drainType", bonus.drainType);
        archive.Field("amountType", bonus.amountType);
        archive.Field("amount", bonus.amount);
    });
}

// ---- felt ----

DamageInfo DamageCmd::Info(float dealt) const {
    return {_actor.Get(), _skillType, _context.hitType, exact::ToInt(dealt), _isCritical, _damageType, exact::ToInt(_defDmg)};
}

// The order of events matters to listeners: Damaged comes before death or reaction, and the
// attacker's Attack after them, so there the target may be dead already.
void DamageCmd::OnRun() {
    IActor* target = _target.Get();
    IActor* attacker = _actor.Get();
    // A server announces who has fallen before it tells the blow, which must be seen all the same.
    if (!target || (target->IsDead() && !BattleServer::Of(*target))) return;
    ActorEvents& events = target->Events();
    // A dodge goes before immunity, so such a hit is told as evaded even if a condition would have
    // stopped it.
    if (_isEvaded) {
        events.Evaded(*target, attacker, _context.hitType);
        events.DamageIgnored(*target, Info(0));
        return;
    }
    if (const auto immunity = Immunity(*target, _damageType)) {
        events.NoDamagedByCondition(*target, Info(0), *immunity);
        events.DamageIgnored(*target, Info(0));
        return;
    }
    // What was really dealt, as ApplyDamage returns it, goes into the events instead of the
    // planned parts.
    const float dealt = target->ApplyDamage(_parts.shieldDmg, _parts.hpDmg, _hpRet);
    target->ChangeParameter().UpdateByEvent(SkillKeepType::OnDamaged, 1);
    events.Damaged(*target, Info(dealt));
    if (attacker) ActorManager::Instance().AddFocusTimeTarget(*attacker, *target);
    if (target->CurHp() <= 0) target->Dead(attacker);
    else React(*target);
    // The attacker may be missing; the target has had its share by now, and all that follows is
    // his.
    if (!attacker) return;
    // Announced only if his health really rose, so an exploit that IncreaseHp turns into nothing
    // stays silent.
    if (const float gained = _exploitAmt > 0 ? attacker->IncreaseHp(_exploitAmt, _attackerHpRet) : 0; gained > 0)
        attacker->Events().HpExploited(*attacker, gained);
    attacker->ChangeParameter().UpdateByEvent(SkillKeepType::OnAttack, 1);
    attacker->Events().Attack(*attacker, *target, Info(dealt));
    // Comes last, when the death is certain. Fixtures and targets that are no characters give no
    // bonus.
    if (target->IsDead() && ActorTypeUtil::IsCharacterType(target->ActorType) && !target->IsFixture()) ApplyKillBonus(*attacker, *target);
}

void DamageCmd::ApplyKillBonus(IActor& attacker, const IActor& target) const {
    for (const KillBonusStack& bonus : _killBonusStacks)
        attacker.Exec(
            &AddStackCmd::Create(attacker, attacker, ActorStackType(bonus.stackType), 0, bonus.addCount, bonus.maxCount, bonus.duration));
    for (const KillBonusDrain& bonus : _killBonusDrains) {
        const bool isMana = SkillDrainType(bonus.drainType) == SkillDrainType::Mp;
        // The percentage is taken from the victim's maximum, not the killer's: 10 percent of a
        // victim with 800 health restores 80. Any other amount type is used as it stands.
        const float amount = AmountType(bonus.amountType) == AmountType::PERCENT
                                 ? bonus.amount / 100 * (isMana ? target.MaxMp() : target.MaxHp())
                                 : bonus.amount;
        if (isMana) attacker.Exec(&RecoveryMpCmd::Create(attacker, amount));
        else attacker.Exec(&RecoveryHpCmd::Create(attacker, amount));
    }
}

/// What all have in common that nobody strikes for.
static void Suffer(IActor* victim, IActor* invoker, const DamageParts& parts, float hpRet, int32_t hitType, int32_t damageType) {
    if (!victim || (victim->IsDead() && !BattleServer::Of(*victim))) return;
    // Reflected damage is no strike of the invoker: he gets no Attack event for it, and a death by
    // it is put down to the victim himself.
    const bool isReflected = hitType == HitTypeDefine::Reflect;
    // The amount stays 0 until the damage has been applied, so an immune victim's listeners hear
    // of none.
    DamageInfo info{invoker, 0, hitType, 0, false, damageType, exact::ToInt(parts.Sum())};
    if (const auto immunity = Immunity(*victim, damageType)) {
        victim->Events().NoDamagedByCondition(*victim, info, *immunity);
        victim->Events().DamageIgnored(*victim, info);
        return;
    }
    info.amount = exact::ToInt(victim->ApplyDamage(parts.shieldDmg, parts.hpDmg, hpRet));
    victim->ChangeParameter().UpdateByEvent(SkillKeepType::OnDamaged, 1);
    victim->Events().Damaged(*victim, info);
    if (victim->CurHp() <= 0) victim->Dead(isReflected ? victim : invoker);
    if (invoker && !isReflected) invoker->Events().Attack(*invoker, *victim, info);
}

// The kind given here decides which immunity helps: PhyDmgImmune stops bleeding, and MagDmgImmune
// stops poisoning and burning.
void BleedingCmd::OnRun() { Suffer(_actor.Get(), _invoker.Get(), _parts, _hpRet, HitTypeDefine::Bleeding, int32_t(DamageType::Physical)); }
void PoisoningCmd::OnRun() { Suffer(_actor.Get(), _invoker.Get(), _parts, _hpRet, HitTypeDefine::Poisoning, int32_t(DamageType::Magic)); }
void BurningCmd::OnRun() { Suffer(_actor.Get(), _invoker.Get(), _parts, _hpRet, HitTypeDefine::Burning, int32_t(DamageType::Magic)); }

ReflectDmgCmd& ReflectDmgCmd::Create(IActor& attacker, IActor& invoker, int32_t damageType, int32_t amount) {
    // The attacker becomes the one who suffers, and the invoker is the target that returned the
    // blow.
    ReflectDmgCmd& command = SufferCmd::Create(attacker, &invoker, amount);
    command._dmgType = damageType;
    return command;
}
void ReflectDmgCmd::Travel(CmdArchive& archive) {
    SufferCmd::Travel(archive);
    // Bleeding, poisoning and burning name their kind in OnRun, but a reflection takes over that
    // of the blow, so it has to travel.
    archive.Field("dmgType", _dmgType);
}
void ReflectDmgCmd::OnRun() { Suffer(_actor.Get(), _invoker.Get(), _parts, _hpRet, HitTypeDefine::Reflect, _dmgType); }

// ---- how the target takes it ----

bool DamageCmd::IsShoved(const IActor& target) const {
    // A target already in a moving CC is not shoved again. The distance counts if it is not 0, so
    // a negative one shoves too.
    return _context.shoveDistance != 0 && !NullMoveCmd::HoldsOut(target) && !NullMoveCmd::IsImmune(target) &&
           !target.ActionSystem().IsInMovingCC();
}

/// None: it goes on with what it does.
AnimationStateType DamageCmd::Reaction(const IActor& target, bool isShoved) const {
    using enum AnimationStateType;
    using Utility = AnimationStateUtility;
    const IAnimationSystem& animation = target.AnimationSystem();
    AnimationStateType state = _context.targetState;
    // A model without the second damage animation plays the first one.
    if (state == Damage2 && !target.HasState(Damage2)) state = Damage1;
    if (state == None || !animation.CanChangeState(state)) return None;
    if (NullMoveCmd::HoldsOut(target)) return None;
    // A shove or a critical reaction may break into whatever the target is doing. The milder ones
    // further down need a target that stands still with no next state waiting.
    if (isShoved || state == CriDamage1) return state;
    const RaceData* race = target.Parameter().CachedRaceData();
    if ((race && race->ignoreDamageAnim) || target.ActionSystem().IsInMovingCC()) return None;
    return Utility::IsStayState(animation.CurState()) && animation.NextState() == None ? state : None;
}

void DamageCmd::React(IActor& target) {
    // A charge is a move task that shoves. If the attacker began at 3 and the target at 4, the
    // target is neither shoved nor animated; the other way round it reacts as usual. The damage
    // has been dealt in both cases.
    const auto charges = [](const IActor& actor) {
        const auto* move = actor.ActionSystem().Task<ActionMoveTask>(false);
        return move && move->HasShoving();
    };
    // Of two who charge at each other, the later one has the better of it.
    if (_actor && charges(*_actor) && charges(target) && _actor->ActionSystem().LastActionTime() <= target.ActionSystem().LastActionTime())
        return;
    const bool isShoved = IsShoved(target);
    // Worked out even for a shove, which takes the state along; None there means a shove without a
    // new animation.
    const AnimationStateType state = Reaction(target, isShoved);
    if (isShoved) {
        // Only a linear shove has a direction of its own; for the others it is zero, and Shove has
        // the origin to go by.
        const bool along = _context.shoveDirectionType == ShoveDirectionType::Linear;
        target.ActionSystem().Shove(_actor.Get(), _context.origin, along ? _context.direction : Vec3{}, _context.shoveDistance,
                                    _context.shoveDuration, _context.shoveEase, state);
    } else if (state != AnimationStateType::None) {
        // Without a shove, a critical reaction first turns the target to its attacker, if he is
        // still there. Switches keep their facing.
        if (state == AnimationStateType::CriDamage1 && _actor && !target.IsSwitch()) target.LookAt(_actor->Position(), true);
        target.AnimationSystem().ResetState(state, 0);
    }
}

}  // namespace game
