/*
 * Lets skills answer what happens in the duel. Other systems queue a job for an actor with a
 * trigger; on update the actor's skill rows are matched against it, targets are sought, conditions
 * and chance are checked, and the row's action is run. Actions change the target directly or queue
 * attacks, damage, heals and revivals, whose results may queue further jobs here. Jobs hold ids
 * instead of pointers, and a job's id travels with its damage and effects, so later steps can tell
 * what came together.
 */
#include <algorithm>
#include <limits>
#include <stdexcept>

#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleSystems.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "chess/battle/ChessBattleWorld.h"
#include "data/BalanceManager.h"
#include "engine/base/Math.h"

namespace game {
namespace {

using ChessBattleFormula::ToRoundInt;
using engine::exact::ToInt;
using enum ChessSkillAction;

/// Also for floats: their smallest difference counts.
template <class T>
bool Compare(T value, T required, ChessOp op) {
    switch (op) {
        case ChessOp::GT:
            return value > required;
        case ChessOp::E:
            return value == required;
        case ChessOp::NE:
            return value != required;
        case ChessOp::LT:
            return value < required;
        case ChessOp::LTE:
            return value <= required;
        case ChessOp::GTE:
            return value >= required;
        default:
            // A row without a comparison has no condition and passes.
            return true;
    }
}

}  // namespace

void ChessBattleSkillJobSystem::AddSkillJob(int32_t ownerId, int32_t invokerId, int32_t casterId, int32_t skillType,
                                            ChessSkillTrigger trigger, ChessActionType actionType, float counterCoefficient) {
    // Damage may trigger a skill that does damage again, and so on. The limit on jobs added ends
    // such a chain with an exception instead of a hang.
    if (++_jobsInTurn > MaxJobsInTurn)
        throw std::runtime_error("skills answer each other without end; the last was " + std::to_string(skillType));
    _skillJobCtxs.push_back({++_idSeed, ownerId, invokerId, casterId, skillType, trigger, actionType, counterCoefficient});
}

// True for a job that may run now, not for one held back. An empty filter lets every job through.
bool ChessBattleSkillJobSystem::IsFilteredJob(const SkillJobCtx& job) const {
    return _triggerFiltersForUpdate.empty() ||
           std::find(_triggerFiltersForUpdate.begin(), _triggerFiltersForUpdate.end(), job.trigger) != _triggerFiltersForUpdate.end();
}
bool ChessBattleSkillJobSystem::HasRemainedJob() const {
    return std::any_of(_skillJobCtxs.begin(), _skillJobCtxs.end(), [this](const SkillJobCtx& job) { return IsFilteredJob(job); });
}

void ChessBattleSkillJobSystem::OnUpdate() {
    for (size_t i = 0; i < _skillJobCtxs.size(); ++i) {
        // A copy, since an action may add jobs and so move the vector. The loop then goes on to
        // the added ones.
        const SkillJobCtx job = _skillJobCtxs[i];
        if (IsFilteredJob(job)) ProcessSkillJob(job);
    }
    // Jobs that the filter holds back stay for a later update. The filter must not change during
    // the loop above, or jobs would be erased here without having run.
    std::erase_if(_skillJobCtxs, [this](const SkillJobCtx& job) { return IsFilteredJob(job); });
}

void ChessBattleSkillJobSystem::ProcessSkillJob(const SkillJobCtx& job) {
    ChessBattleActor* owner = _world.FindBattleActorById(job.ownerId);
    if (!owner) return;
    const bool isNormal = job.actionType == ChessActionType::Normal;
    // A normal job goes through three steps: prepare here, reserve in TryRunAction, and apply once
    // after the last row. Counterattacks leave out all three and the cooldown check, so they
    // neither wait for a cooltime nor start one.
    if (isNormal) owner->PrepareCooltime();
    // Asked once, so an Oblivion that begins or ends during this job doesn't change which skills
    // take part.
    const bool isOblivious = owner->HasEffect(ChessEffect::Oblivion);
    for (const int32_t type : owner->Skills()) {
        const ChessSkillData* skill = ChessRows().FindChessSkillData(type);
        if (!skill || (isOblivious && ChessSkillDataExtensions::IsPassive(*skill))) continue;
        for (int32_t i = 0; i < int32_t(skill->actionDatas.size()); ++i) {
            const ChessSkillActionData& row = *skill->actionDatas[size_t(i)];
            if (!CheckTrigger(job, *skill, row)) continue;
            // A 0 stands for no restriction. A job for skill 12 reaches the plain rows of skill 12
            // only, while global rows of other skills answer it as well.
            const bool isMeant = (job.skillType == 0 || job.skillType == type) && (job.casterId == 0 || job.casterId == owner->Id());
            if (!row.global && !isMeant) continue;
            if (isNormal && owner->IsCooldown(type, row.groupId, job.trigger)) continue;
            // Checked row by row, so a row sees what the rows before it have changed directly.
            // Damage and heals are only queued at this point and don't show yet.
            if (CheckSelfCondition(*owner, row)) ProcessAction(job, *owner, *skill, i);
        }
    }
    if (isNormal) owner->ApplyCooltime();
}

// One CriAttack row is enough to keep the skill's Attack rows silent on a critical hit; a skill
// without such a row answers it with its Attack rows.
bool ChessBattleSkillJobSystem::CheckTrigger(const SkillJobCtx& job, const ChessSkillData& skill, const ChessSkillActionData& row) const {
    // A critical hit is a hit too, for skills that make no difference.
    if (job.trigger == ChessSkillTrigger::CriAttack && row.trigger == ChessSkillTrigger::Attack)
        return std::none_of(skill.actionDatas.begin(), skill.actionDatas.end(),
                            [](const auto& other) { return other->trigger == ChessSkillTrigger::CriAttack; });
    return row.trigger == job.trigger;
}
bool ChessBattleSkillJobSystem::CheckSelfCondition(const ChessBattleActor& owner, const ChessSkillActionData& row) const {
    // Both parts must hold, and a stack of None leaves only the hit points to decide.
    return Compare(owner.HpPercent(), row.cSelfHpRate, row.cSelfHpOp) &&
           (row.cSelfStack == ChessStack::None || Compare(owner.GetStackCount(row.cSelfStack), row.cSelfStackAmt, row.cSelfStackOp));
}
bool ChessBattleSkillJobSystem::CheckTargetCondition(const ChessBattleActor& target, const ChessSkillActionData& row) const {
    return Compare(target.HpPercent(), row.cTargetHpRate, row.cTargetHpOp) && target.CheckTargetEffect(row) &&
           (row.cTargetStack == ChessStack::None ||
            Compare(target.GetStackCount(row.cTargetStack), row.cTargetStackAmt, row.cTargetStackOp));
}

void ChessBattleSkillJobSystem::ProcessAction(const SkillJobCtx& job, ChessBattleActor& owner, const ChessSkillData& skill,
                                              int32_t rowIndex) {
    const ChessSkillActionData& row = *skill.actionDatas[size_t(rowIndex)];
    // This list is a member and is walked below while actions run. That works because new jobs are
    // queued rather than run on the spot, and because stealing effects, which also looks for
    // targets, uses the second list.
    _tempPriTargets.clear();
    ChessBattleTargetFinder::FindActionTargets(_world, owner, _world.FindBattleActorById(job.invokerId), row.target, row.targetFilter,
                                               row.targetSorter, _tempPriTargets);
    // Each target has its own conditions and its own draw, so a row may hit one and miss the next.
    for (ChessBattleActor* target : _tempPriTargets) TryRunAction(job, owner, *target, skill, rowIndex);
}

bool ChessBattleSkillJobSystem::TryRunAction(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target,
                                             const ChessSkillData& skill, int32_t rowIndex) {
    const ChessSkillActionData& row = *skill.actionDatas[size_t(rowIndex)];
    const bool isInTurn = owner.Id() == _world.ActorIdInTurn();
    // In the owner's own turn a row works once on a target, even if several jobs trigger it. Only
    // successes are remembered, so a miss may be tried again.
    if (isInTurn && owner.HasProcessedSkillAction(skill.type, rowIndex, target.Id())) return false;
    if (!CheckTargetCondition(target, row)) return false;
    ChessBattleEventSystem& log = _world.EventSystem;
    // Logged before the chance is known. The matching end event comes only after a hit; a miss
    // leaves the start without an end.
    log.AddSkillActionStartEvent(owner.Id(), target.Id(), skill.type, row.action, row.trigger, row.vEffect);

    // RunAction sets the second flag. It says whether the action starts a cooltime, which isn't
    // the same as success: an action that Immunity stopped still does.
    bool result = false, applyCooldown = false;
    if (CheckChance(owner, target, row)) {
        result = RunAction(job, owner, target, skill, row, applyCooldown);
        // These four may hit the same target again within a turn, so they aren't remembered.
        const bool mayRepeat = row.action == Attack || row.action == VampiricAttack || row.action == Recovery || row.action == Resurrection;
        if (result && isInTurn && !mayRepeat) owner.AddProcessedSkillAction(skill.type, rowIndex, target.Id());
        log.AddSkillActionEndEvent(owner.Id(), target.Id(), skill.type, row.action, row.trigger, result);
    }
    // A skill that was used cools down even if it missed; a reaction only when it came.
    if (job.actionType == ChessActionType::Normal && (job.trigger == ChessSkillTrigger::SelectTarget || applyCooldown) &&
        !owner.ReserveCooltime(skill.type, row))
        throw std::runtime_error("failed to reserve cooltime. type:" + std::to_string(skill.type) +
                                 " group:" + std::to_string(row.groupId));
    return result;
}

bool ChessBattleSkillJobSystem::CheckChance(const ChessBattleActor& owner, const ChessBattleActor& target,
                                            const ChessSkillActionData& row) {
    const ChessSkillActionChanceCalcMethod method = ChessSkillDataExtensions::GetChanceCalcMethod(row);
    // Returns without drawing, so certain actions don't move the random sequence on.
    if (method == ChessSkillActionChanceCalcMethod::Always) return true;
    if (method == ChessSkillActionChanceCalcMethod::Invalid) return false;
    const bool isPure = method == ChessSkillActionChanceCalcMethod::Pure;
    // Pure chances are percentages against 0 to 99. The others are in thousandths after effectHit
    // and effectRes, against 0 to 999.
    const int32_t rate = isPure ? row.chance : ChessBattleFormula::CalcEffectHitRate(owner, target, row.chance);
    const int32_t drawn = _world.Random().Next() % (isPure ? 100 : 1000);
    // A draw equal to the rate still hits: at a rate of 400, 400 hits and 401 misses. A pure
    // chance of 0 or less hits whatever was drawn.
    if (rate < drawn && !(isPure && rate <= 0)) {
        _world.EventSystem.AddMissedEvent(owner.Id(), target.Id(), row.chance, rate, drawn, method);
        return false;
    }
    _world.EventSystem.AddHitEvent(owner.Id(), target.Id(), row.chance, rate, drawn);
    return true;
}

bool ChessBattleSkillJobSystem::RunAction(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target,
                                          const ChessSkillData& skill, const ChessSkillActionData& row, bool& applyCooldown) {
    // The default for all actions; only a Resurrection that is turned down takes it back.
    applyCooldown = true;
    const float value = row.vCoefficient01;
    const int32_t count = ToInt(value), ownerId = owner.Id(), targetId = target.Id();
    switch (row.action) {
        case RemoveRecovery:
            target.RemoveRecovery();
            return true;
        case RemoveGoodEffect:
            target.RemoveGoodEffect(count, nullptr);
            return true;
        case DecGoodEffectKeepTime:
            target.DecGoodEffectKeepTime(count);
            return true;
        case StealGoodEffect:
            RunAction_StealGoodEffect(job, owner, target, row);
            return true;
        case RemoveAllCC:
            target.RemoveAllCCEffect();
            return true;
        case RemoveBadEffect:
            target.RemoveBadEffect(count);
            return true;
        case RemoveSuperEffect:
            target.RemoveSuperEffect(count);
            return true;
        case AddEffect:
            return RunAction_AddEffect(job, owner, target, skill, row);

        case AbsorbActionGauge: {
            if (target.HasEffect(ChessEffect::Immunity)) return false;
            // Worked out once before the gauge changes, so both sides get the same amount: 25
            // percent of 80 takes 20 from the target and gives 20 to the owner.
            const float amount = target.ActionGauge() * value / 100;
            target.DecActionGauge(ownerId, skill.type, amount);
            owner.IncActionGauge(ownerId, skill.type, amount);
            return true;
        }
        case DecActionGauge:
            if (target.HasEffect(ChessEffect::Immunity)) return false;
            target.DecActionGauge(ownerId, skill.type, target.ActionGauge() * value / 100);
            return true;
        case IncActionGauge:
            // The share is of the present gauge, not of a full one: 50 percent lifts 40 to 60, and
            // an empty gauge gains nothing.
            target.IncActionGauge(ownerId, skill.type, target.ActionGauge() * value / 100);
            return true;
        case MaximizeCooltime:
            target.MaximizeCooltime(ownerId);
            return true;
        case IncBadEffectKeepTime:
            target.IncBadEffectKeepTime(count);
            return true;
        case DecCooltime:
            // The second coefficient is passed first here, the first one after it.
            target.DecCooltime(ownerId, ToInt(row.vCoefficient02), count);
            return true;
        case ResetCooltime:
            target.ResetCooltime(ownerId, count);
            return true;
        case IncGoodEffectKeepTime:
            target.IncGoodEffectKeepTime(count);
            return true;

        case AtkEnhance_BreakMaxHp:
        case AtkEnhance_IgnoreDmgReduction:
        case AtkEnhance_IgnoreDeathResist:
        case AtkEnhance_AttrAdvantage:
        case AtkEnhance_Vampiric:
        case AtkEnhance_Critical:
        case AtkEnhance_Silent:
        case AtkEnhance_BlockCounterAttack:
        case AtkEnhance_DecDmgByEnemyGoodEffect:
            // The enhancement goes to the owner, whoever the target is. The type is the action's
            // distance from PriorityD_Begin, so both enums must keep the same order. Attacks are
            // only queued here and ask for enhancements when they are settled.
            owner.AddAtkEnhanceEffect(ChessAtkEnhanceType(int32_t(row.action) - int32_t(PriorityD_Begin)), value);
            return true;

        case Attack:
            _world.AttackSystem.AddAttack(job.actionType, ownerId, targetId, skill.type, value + owner.GetSkillCoefficient(skill.type),
                                          job.counterCoefficient, job.id);
            return true;
        // Goes straight to the damage queue: no draw for a critical, no attribute and no defence.
        // As Normal damage it can still be guarded, reflected and countered. 10 percent of 2000
        // hit points with a BrandFactor of 1 does 200.
        case AttackByTargetMaxHp:
            _world.DamageSystem.AddDamage(ownerId, targetId, ChessDamageType::Normal, skill.type,
                                          ToRoundInt(target.BrandFactor() * (float(target.FinalAbilitySet().hp) * (value / 100))), 0, 0,
                                          job.id);
            return true;
        // Measured by the owner's maximum hit points but the target's BrandFactor. The StealHp
        // flag makes the damage system heal the owner by what gets through, and without Normal
        // there is no guard, reflection or counter.
        case StealHp:
            _world.DamageSystem.AddDamage(ownerId, targetId, ChessDamageType::StealHp, skill.type,
                                          ToRoundInt(target.BrandFactor() * (float(owner.FinalAbilitySet().hp) * (value / 100))), 0, 0,
                                          job.id);
            return true;
        // A share of the target's maximum hit points; ProcessHeal cuts off what is too much.
        case Recovery:
            _world.HealSystem.AddHeal(ownerId, targetId, ChessHealType::Normal, skill.type,
                                      ToInt(value / 100 * float(target.FinalAbilitySet().hp)));
            return true;
        // A living target, or a passive skill on one with Oblivion, refuses the revival, and then
        // no cooltime starts on this account. Otherwise the first coefficient is the percentage of
        // hit points and the second the turns to wait.
        case Resurrection:
            if (!target.IsDead() || (target.HasEffect(ChessEffect::Oblivion) && ChessSkillDataExtensions::IsPassive(skill)))
                return applyCooldown = false;
            _world.ResurrectionSystem.AddResurrection(ownerId, targetId, skill.type, value, ToInt(row.vCoefficient02));
            return true;
        default:
            return false;
    }
}

bool ChessBattleSkillJobSystem::RunAction_AddEffect(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target,
                                                    const ChessSkillData& skill, const ChessSkillActionData& row) {
    ChessEffect kind = row.vEffect;
    if (kind == ChessEffect::None) return false;
    const float value = row.vCoefficient01;
    float v1 = value, v2 = row.vCoefficient02, v3 = row.vCoefficient03;
    // All kinds of shield are stored as Shield, with the amount in v1, the original kind in v2 and
    // the written value in v3. 20 percent of a target's 1000 hit points gives v1 = 200 and v3 =
    // 20.
    const auto shield = [&](float amount) {  // remembers how it was made, for whoever steals it
        v1 = amount;
        v2 = float(int32_t(row.vEffect));
        v3 = value;
        kind = ChessEffect::Shield;
    };
    switch (row.vEffect) {
        case ChessEffect::Bomb:
            // The damage is fixed when the bomb is laid: 150 percent of an attack of 400 is 600,
            // whatever becomes of the attack later.
            v1 = float(ToRoundInt(value / 100 * float(owner.FinalAbilitySet().attack)));
            break;
        case ChessEffect::Guard:  // one can guard only one
            // Must come before AddEffect, or the new guard would be removed along with the old
            // one.
            for (const auto& actor : _world.Actors()) actor->RemoveEffectByInvoker(owner.Id(), {ChessEffect::Guard});
            break;
        case ChessEffect::Shield:
            shield(value);
            break;
        case ChessEffect::ShieldOfTargetHp:
            shield(float(ToRoundInt(value / 100 * float(target.FinalAbilitySet().hp))));
            break;
        case ChessEffect::ShieldOfInvokerHp:
            shield(float(ToRoundInt(value / 100 * float(owner.FinalAbilitySet().hp))));
            break;
        default:
            break;
    }
    // Whose skill it is has applied it, also when somebody else set it off: who taunts his attacker is the one to be attacked.
    const bool isAdded =
        target.AddEffect(kind, {skill.type, v1, v2, v3, row.keepTime, target.Turn(), job.id, owner.Id(), job.invokerId, row.trigger});
    // Asks for the written effect, not for kind, which is Shield by now for each shield variant.
    // The job belongs to the target, since it is the target's skills that answer.
    if (isAdded && ChessEffectExtentions::IsGoodEffect(row.vEffect))
        AddSkillJob(target.Id(), owner.Id(), 0, skill.type, ChessSkillTrigger::AnyGoodEffectAdded, ChessActionType::Normal, 0);
    // Also when AddEffect refused, so the row counts as run and isn't tried on this target again
    // in the owner's turn.
    return true;
}

void ChessBattleSkillJobSystem::RunAction_StealGoodEffect(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target,
                                                          const ChessSkillActionData& row) {
    std::vector<ChessBattleActor::EffectCtx> stolen;
    // The target loses the effects at once, even if nobody below can take them.
    target.RemoveGoodEffect(ToInt(row.vCoefficient01), &stolen);
    _tempSecTargets.clear();
    // A second coefficient other than 0 shares the loot with all friends. Each receiver gets the
    // full set, not a part of it.
    ChessBattleTargetFinder::FindActionTargets(_world, owner, nullptr,
                                               ToInt(row.vCoefficient02) != 0 ? ChessSkillTarget::AllFriend : ChessSkillTarget::Self,
                                               ChessSkillTargetFilter::None, ChessSkillTargetSorter::None, _tempSecTargets);
    for (ChessBattleActor* receiver : _tempSecTargets) {
        if (receiver->HasEffect(ChessEffect::BlockGoodEffects)) continue;
        for (const auto& effect : stolen) {
            // A stolen guard is lost to the target and given to nobody.
            if (effect.type == ChessEffect::Guard) continue;
            float v1 = effect.v1;
            if (effect.type == ChessEffect::Shield) {  // as large as if it had been made here
                // v2 tells how the shield was made, and v3 is its written value. A shield of 20
                // percent of the target's hit points becomes 600 for a receiver with 3000, however
                // much of it was left. For the invoker's kind the thief's hit points count.
                switch (ChessEffect(ToInt(effect.v2))) {
                    case ChessEffect::Shield:
                        v1 = effect.v3;
                        break;
                    case ChessEffect::ShieldOfTargetHp:
                        v1 = float(ToRoundInt(effect.v3 / 100 * float(receiver->FinalAbilitySet().hp)));
                        break;
                    case ChessEffect::ShieldOfInvokerHp:
                        v1 = float(ToRoundInt(effect.v3 / 100 * float(owner.FinalAbilitySet().hp)));
                        break;
                    default:
                        break;
                }
            }
            // The turns left and the skill stay, but the thief becomes the invoker, so the effect
            // is now tied to him. v2 and v3 go along unchanged, so a shield can be sized again if
            // it is stolen once more.
            receiver->AddEffect(effect.type, {effect.skillType, v1, effect.v2, effect.v3, effect.keepTime, receiver->Turn(), job.id,
                                              owner.Id(), owner.Id(), job.trigger});
        }
    }
}

}  // namespace game
