#include "battle/rules/skill/DamageCmd.h"

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/skill/HitType.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

constexpr int32_t PerMaxHp = 1;

/// Which condition makes a hit of that kind harmless.
std::optional<ActorConditionType> Immunity(const IActor& target, int32_t damageType) {
    using enum ActorConditionType;
    const IConditionSystem& conditions = target.ConditionSystem();
    if (conditions.Has(Invulnerable)) return Invulnerable;
    if ((damageType & int32_t(DamageType::Physical)) && conditions.Has(PhyDmgImmune)) return PhyDmgImmune;
    if ((damageType & int32_t(DamageType::Magic)) && conditions.Has(MagDmgImmune)) return MagDmgImmune;
    return {};
}

/// What a hit does before chance and defence have their say.
int32_t Raw(const Skill& skill, const IActor& target, const SkillDamageOpData& op, int32_t hitType, const BattleBalanceData& rules) {
    if (op.damageCalcType == PerMaxHp) return exact::ToInt(target.MaxHp() * op.damageWeight / 100);
    float amount = float(rules.CalcAttack(skill.Body().Parameter(), op.damageType, false, true, true, hitType, &target.Parameter()));
    if (op.damageWeight > 0) amount = amount * (float(skill.Level() - 1) * op.damageInc + op.damageWeight) / 100;
    return exact::ToInt(amount);
}

}  // namespace

void DamageCmd::Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillDamageOpData& op,
                       const HitContext& context) {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (!rules) return;
    IActor& attacker = skill.Body();
    DamageCmd& command = Pop(&attacker);
    command._target = &target;
    command._skillType = skill.Type();
    command._context = context;
    command._damageType = op.damageType == int32_t(DamageType::None) ? int32_t(DamageType::All) : op.damageType;
    // Three draws a hit, in this order: whether it is dodged, how hard it is, whether it is critical.
    command._isEvaded = target.ApplyEvade(attacker);
    int32_t damage = 0;
    if (op.damageType != int32_t(DamageType::None)) {
        damage = Raw(skill, target, op, context.hitType, *rules);
        if (op.damageCalcType != PerMaxHp) {
            damage = BattleRandom::Range(rules->CalcMinDamage(damage), damage + 1);
            const GameMode& mode = Stage::CurrentMode();
            const BattleBalanceData::Blow blow{.dmgType = op.damageType,
                                               .hitType = context.hitType,
                                               .battleType = int32_t(mode.BattleKind()),
                                               .isAttackerElite = attacker.HasTag(EliteActor),
                                               .isDefenderElite = target.HasTag(EliteActor),
                                               .attackerHpRatio = attacker.CurHpRatio(),
                                               .modeWeight = mode.DamageWeight()};
            const BattleBalanceData::Hurt hurt = rules->CalcDmgByAtkDef(attacker.Parameter(), target.Parameter(), damage, blow);
            damage = hurt.damage;
            command._defDmg = float(hurt.stopped);
            if (op.applyCritical &&
                BattleRandom::Range(0, 1000) < exact::ToInt(rules->CalcCriticalChance(attacker.Parameter(), target.Parameter()) * 10)) {
                damage = rules->CalcCriticalDamage(attacker.Parameter(), target.Parameter(), damage, context.hitType, mode.DamageWeight());
                command._isCritical = true;
            }
            damage = rules->CalcStrongWeakTagDamage(attacker.Parameter(), target.Parameter(), damage);
        }
        if (const float most = target.Parameter().GetFinalAbility(ActorAbilityType::LimitDamageByMaxHp); most > 0)
            damage = std::min(damage, exact::ToInt(most * target.MaxHp() / 100));
    }
    if (damage < 1) command._isCritical = false;
    command.Split(float(damage));
    commands.push_back(&command);
}

DamageCmd& DamageCmd::Create(IActor* attacker, IActor& target, int32_t amount, int32_t hitType) {
    DamageCmd& command = Pop(attacker);
    command._target = &target;
    command._context.hitType = hitType;
    command._defDmg = float(amount);
    command.Split(float(amount));
    return command;
}

void DamageCmd::Split(float amount) {
    if (amount < 1) return;
    _hpDmg = _target->ChangeParameter().DecreaseShield(amount, true);
    _shieldDmg = amount - _hpDmg;
    _defDmg += _shieldDmg;
}

DamageInfo DamageCmd::Info(float dealt) const {
    return {_actor.Get(), _skillType, _context.hitType, exact::ToInt(dealt), _isCritical, _damageType, exact::ToInt(_defDmg)};
}

void DamageCmd::OnRun() {
    IActor* target = _target.Get();
    IActor* attacker = _actor.Get();
    if (!target || target->IsDead()) return;
    ActorEvents& events = target->Events();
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
    const float dealt = target->ApplyDamage(_shieldDmg, _hpDmg);
    target->ChangeParameter().UpdateByEvent(SkillKeepType::OnDamaged, 1);
    events.Damaged(*target, Info(dealt));
    if (attacker) ActorManager::Instance().AddFocusTimeTarget(*attacker, *target);
    if (target->CurHp() <= 0) target->Dead(attacker);
    else React(*target);
    if (attacker) attacker->Events().Attack(*attacker, *target, Info(dealt));
}

bool DamageCmd::IsShoved(const IActor& target) const {
    return _context.shoveDistance != 0 && !target.ConditionSystem().Has(ActorConditionType::CCImmune) &&
           !target.ConditionSystem().Has(ActorConditionType::MovingCCImmune) && !target.ActionSystem().IsInMovingCC();
}

/// None: it goes on with what it does.
AnimationStateType DamageCmd::Reaction(const IActor& target, bool isShoved) const {
    using enum AnimationStateType;
    using Utility = AnimationStateUtility;
    const IAnimationSystem& animation = target.AnimationSystem();
    AnimationStateType state = _context.targetState;
    if (state == Damage2 && !target.HasState(Damage2)) state = Damage1;
    if (state == None || !animation.CanChangeState(state)) return None;
    const AnimationStateType current = animation.CurState();
    if (Utility::IsAttackState(current) || Utility::IsSkillState(current)) {
        if (isShoved) return state;
    } else if (isShoved) {
        return state;
    }
    if (state == CriDamage1) return state;
    const RaceData* race = target.Parameter().CachedRaceData();
    if ((race && race->ignoreDamageAnim) || target.ActionSystem().IsInMovingCC()) return None;
    return Utility::IsStayState(current) && animation.NextState() == None ? state : None;
}

void DamageCmd::React(IActor& target) {
    const bool isShoved = IsShoved(target);
    const AnimationStateType state = Reaction(target, isShoved);
    if (isShoved) {
        const bool along = _context.shoveDirectionType == ShoveDirectionType::Linear;
        target.ActionSystem().Shove(_actor.Get(), _context.origin, along ? _context.direction : Vec3{}, _context.shoveDistance,
                                    _context.shoveDuration, _context.shoveEase, state);
    } else if (state != AnimationStateType::None) {
        if (state == AnimationStateType::CriDamage1 && _actor && !target.IsSwitch()) target.LookAt(_actor->Position(), true);
        target.AnimationSystem().ResetState(state, 0);
    }
}

}  // namespace game
