// Skills that act by themselves, and those that fill the owner's rage: each asks, when all have acted, what has happened. See Skill.h.
#include <algorithm>
#include <limits>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SummonCmd.h"
#include "engine/base/Sort.h"

namespace game {
namespace {

using Extension = SkillConstraintExtension;

/// Calls with everybody whom a constraint looks at, in the order of coming. Most look only at the owner.
template <class Visit>
void ForCondTargets(IActor& body, const SkillConstraint& constraint, int32_t flag, Visit visit) {
    // For Self the condRange and the flag play no part: a living owner with the right tag is
    // visited once, a dead one not at all, so his constraint finds nobody.
    if (constraint.condTarget == TargetType::Self) {
        if (!body.IsDead() && ActorExtensions::CheckTargetTagType(body, constraint.condTargetTag)) visit(body);
        return;
    }
    const Vec3 from = body.Position();
    // A condRange of 0 or less means no limit.
    const float range = constraint.condRange > 0 ? constraint.condRange : std::numeric_limits<float>::max();
    const ActorFinder::Query query{.actor = body, .targetType = constraint.condTarget, .flag = flag};
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->HasTag(DefenseTargetActor | EscortTargetActor) &&
            ActorExtensions::CheckTargetTagType(*actor, constraint.condTargetTag) &&
            MathHelper::ActorDistanceWithRadius(from, *actor) <= range && ActorFinder::IsValidTarget(query, *actor))
            visit(*actor);
}

}  // namespace

/// Most skills wait most of the time, and are left alone meanwhile.
void Skill::LearnWhenToAct() {
    // Depends on WaitsForEvent, so a new kind of condition has to be sorted there before this
    // result can be relied on.
    const auto waits = [](const auto& constraint) { return Extension::WaitsForEvent(*constraint); };
    _hasSelfCooltimes = std::ranges::any_of(_autoSkillConstraintDescrs, [](const auto& own) { return own.cooltime > 0; });
    // Self cooltimes are one of the reasons to feel time, so _hasSelfCooltimes must be worked out
    // first.
    _alwaysFeelsTime = _hasSelfCooltimes || !_stackCharges.empty() || _data.readyTimeStackType != 0 ||
                       SkillGradationType(_data.gradationType) == SkillGradationType::Slave;
    _actsByItself = _level >= 1 && !_autoSkillConstraintDescrs.empty() && !HasTag(SkillTagType::PassiveSlot);
    _fillsRage = _level >= 1 && _data.rpRechargeAmount > 0;
    // Both uses of the skill have to wait for events. One HpRate constraint among the automatic
    // ones makes this false, because health can meet it without any event. A skill that neither
    // acts by itself nor fills rage gets true, since there is nothing to ask.
    _waitsForEvents =
        (!_actsByItself || std::ranges::all_of(_data.autoUseConstraints, waits)) && (!_fillsRage || waits(_data.rpRechargeConstraint));
}

/// Before any search.
bool Skill::MayActNow(const SkillConstraint& constraint) const {
    // A gauge below 1 means the skill is still cooling down; dontCheckCooltime lifts that check
    // but not the one for rage.
    if (!CheckRp() || (!constraint.dontCheckCooltime && CoolDownGauge() < 1)) return false;
    const SkillConstraintDescr* own =
        constraint.useSelfCooltime ? const_cast<Skill*>(this)->GetAutoSkillConstraintDescr(constraint.opIdx) : nullptr;
    // An operation without a descriptor has no waiting time of its own and passes.
    return !own || own->cooltimeElapsed >= own->cooltime;
}

// Constraints with the same opIdx must all hold, and the last one that applies decides whom to
// hit. The result is a reused slot, so its fields are set anew here before anything is judged.
// With automatic false, rage and cooldowns are not asked about.
bool Skill::Passes(const List<Ptr<SkillConstraint>>& constraints, int32_t opIdx, bool automatic, SkillConstraintCheckResult& result) {
    constexpr int32_t Flag = ActorFinder::RecognizableOnly | ActorFinder::RecognizeSpawnState;
    result.opIdx = opIdx;
    result.loopCnt = -1;
    result.dontCheckCooltime = false;
    result.targets.clear();
    const SkillConstraint* deciding = nullptr;
    bool isNamed = false;
    for (const auto& constraint : constraints) {
        if (constraint->opIdx != opIdx) continue;
        isNamed = true;
        // A negative gradationIdx applies in every step. Otherwise the constraint applies only to
        // the step about to come: after step 0 was used, the one with gradationIdx 1 is checked
        // and the others are passed over.
        if (constraint->gradationIdx >= 0 && constraint->gradationIdx != _gradationUsedIdx + 1) continue;
        if (automatic && !MayActNow(*constraint)) return false;
        if (constraint->reqSelfStackType != 0 &&
            _body.Parameter().GetStackCount(ActorStackType(constraint->reqSelfStackType)) < constraint->reqSelfStackCount)
            return false;
        // Emptied for each constraint, so in the end condTargets holds those who met the last one
        // checked, not those who met all of them.
        result.condTargets.clear();
        int32_t count = 0;
        ForCondTargets(_body, *constraint, Flag, [&](IActor& actor) {
            const Extension::Found found = Extension::CheckSkillConstraintCond(*constraint, actor);
            // Counts are added up even for actors who then fail the operator. The sum matters only
            // with useLoop: three kills found give three runs, while a condition that reports no
            // count, such as HpRate, gives none.
            count += found.count;
            if (Extension::CheckSkillConstraintOp(*constraint, found.value)) result.condTargets.push_back(&actor);
        });
        if (result.condTargets.empty()) return false;
        if (constraint->useLoop) result.loopCnt = count;
        deciding = constraint.get();
    }
    // Nothing applied. If the operation has constraints, but all for other steps, it passes
    // without targets; an opIdx that no constraint names is a gap in the numbering and fails.
    if (!deciding) return isNamed;
    result.dontCheckCooltime = deciding->dontCheckCooltime;
    // Without useHit the operation passes with an empty target list, which UseByItself still runs.
    if (!deciding->useHit) return true;

    result.targetType = deciding->hitTarget;
    if (HasTag(SkillTagType::PassiveSlot)) {  // its owner has it already
        if (result.targetType == TargetType::Self) return false;
        if (result.targetType == TargetType::FriendAndSelf) result.targetType = TargetType::Friend;
    }
    if (deciding->useCondTargetsToHit) {
        const auto distance = [from = _body.Position()](const IActor* actor) { return MathHelper::Distance2D(from, actor->Position()); };
        result.targets = result.condTargets;
        // Nearest first, because ProcessHitTargets leaves the order alone for Nearest and may then
        // cut the list from the end.
        Sort(result.targets, [distance](const IActor* a, const IActor* b) { return distance(a) < distance(b); });
    } else if (result.targetType == TargetType::Self) {
        result.targets.push_back(&_body);
    } else {
        const float range = deciding->hitRange > 0 ? deciding->hitRange : std::numeric_limits<float>::max();
        result.targets =
            ActorFinder::FindActorsInRange({.actor = _body, .targetType = result.targetType, .flag = Flag}, _body.Position(), range);
        std::erase_if(result.targets,
                      [&](const IActor* actor) { return !ActorExtensions::CheckTargetTagType(*actor, deciding->hitTargetTag); });
    }
    Extension::ProcessHitTargets(*deciding, _body, result.targets);
    // An operation that should hit somebody fails when filtering leaves nobody.
    return !result.targets.empty();
}

// Packs the passed operations at the front of _constraintCheckResults and returns how many there
// are. A failed one leaves its slot to the next: if operation 0 fails and 1 passes, slot 0 holds
// opIdx 1. Slots from the returned number on hold leftovers and must not be read.
size_t Skill::CheckSkillConstraints(const List<Ptr<SkillConstraint>>& constraints, bool automatic) {
    // Stays -1 for an empty list, so the loop below doesn't run and 0 is returned.
    int32_t last = -1;
    for (const auto& constraint : constraints) last = std::max(last, constraint->opIdx);
    size_t passed = 0;
    for (int32_t opIdx = 0; opIdx <= last; ++opIdx) {
        if (passed == _constraintCheckResults.size()) _constraintCheckResults.emplace_back();
        if (Passes(constraints, opIdx, automatic, _constraintCheckResults[passed])) ++passed;
    }
    return passed;
}

// No constraints means the AI is free to use the skill. Asking overwrites the same result slots
// that the automatic use reads.
bool Skill::CanUseByAi() { return _data.aiUseConstraints.empty() || CheckSkillConstraints(_data.aiUseConstraints, false) > 0; }

const SkillConstraintDescr* Skill::FindAutoSkillConstraint(int32_t opIdx) const {
    for (const SkillConstraintDescr& known : _autoSkillConstraintDescrs)
        if (known.opIdx == opIdx) return &known;
    return nullptr;
}
SkillConstraintDescr* Skill::GetAutoSkillConstraintDescr(int32_t opIdx) {
    return const_cast<SkillConstraintDescr*>(FindAutoSkillConstraint(opIdx));
}

// Moves the operations' own waiting times on, each held back by its own condition. The elapsed
// time is not capped at the cooltime; MayActNow asks only whether it has been reached.
void Skill::UpdateSelfCooltimes(float seconds) {
    using Cond = SkillConstraint_SelfCooltimeUpdateCondType;
    if (!_hasSelfCooltimes || !IStage::CurrentRules().EnableAutoSkillUse()) return;
    const auto holds = [this](ActorStackType type) { return _body.Parameter().GetStackCount(type) > 0; };
    for (SkillConstraintDescr& own : _autoSkillConstraintDescrs) {
        if (own.cooltime <= 0) continue;
        const auto stack = ActorStackType(own.condValue);
        const bool isGrit = stack == ActorStackType::CommonGritInvokeStack || stack == ActorStackType::CommonGritMaintainStack;
        bool passes = true;
        if (own.condType == Cond::IfHasNotCondition) {
            passes = !_body.ConditionSystem().Has(ActorConditionType(own.condValue));
        } else if (own.condType == Cond::IfHasNotStack && isGrit) {
            // Either grit stack blocks, whichever of the two the row names, and the wait starts
            // from zero again. With a cooltime of 10 and 8 elapsed, the whole 10 are due once both
            // stacks are gone. A blocking condition, by contrast, merely pauses the time.
            if (holds(ActorStackType::CommonGritInvokeStack) || holds(ActorStackType::CommonGritMaintainStack)) {
                own.cooltimeElapsed = 0;
                passes = false;
            }
        } else if (own.condType == Cond::IfHasNotStack) {
            passes = holds(stack);  // the time runs while he has them
        }
        if (passes) own.cooltimeElapsed += seconds;
    }
}

void Skill::LateUpdate() {
    if (_actsByItself && !_body.IsDead()) UseByItself();
    // Death is asked about again, so an owner who dies while his skill acts gains no rage from it.
    if (_fillsRage && !_body.IsDead()) RechargeRp();
}

void Skill::UseByItself() {
    if (!_body.SkillSystem().CanUseAutoSkill(*this)) return;
    // Forced skills go ahead in spite of crowd control, hindering conditions or another skill's
    // animation; CanUseAutoSkill above binds them too.
    if (!HasTag(SkillTagType::Forced) && (_body.ActionSystem().IsInMovingCC() || _body.ConditionSystem().CantExecuteSkillByConditions() ||
                                          AnimationStateUtility::IsSkillState(_body.AnimationSystem().CurState())))
        return;
    // All operations are judged before the first one runs, so what one does cannot change whether
    // a later one passes in this round.
    const size_t passed = CheckSkillConstraints(_data.autoUseConstraints, true);
    if (passed == 0) return;

    HitContext context;
    context.origin = _body.Position();
    context.maxDist = std::numeric_limits<float>::max();
    bool isUsed = false;
    for (size_t i = 0; i < passed; ++i) {
        SkillConstraintCheckResult& result = _constraintCheckResults[i];
        context.targetType = result.targetType;
        // A loopCnt of -1 means one run, and 0 means none.
        for (int32_t runs = result.loopCnt == -1 ? 1 : result.loopCnt; runs > 0; --runs) {
            if (GetSummonOp(result.opIdx)) {
                Vec3 center;
                // Adds up each target's share of the average: two targets at x 2 and x 6 give 1 +
                // 3 = 4. With no targets the loop is skipped, and the summoning takes place at the
                // owner's position.
                for (const IActor* target : result.targets) center = center + target->Position() * (1 / float(result.targets.size()));
                _body.Exec(SummonCmd::Create(
                    _body, *this,
                    {.opIdx = result.opIdx, .pos = result.targets.empty() ? _body.Position() : center, .range = _body.Radius()}));
            } else {
                ExecuteAll(result.targets, result.opIdx, context);
            }
        }
        // One passed operation that heeds the cooldown is enough for Use to be called, once for
        // the whole round. If all of them ignore it, only the event below is sent.
        isUsed |= !result.dontCheckCooltime;
        // Only a wait that has run out starts anew. An operation that passed without
        // useSelfCooltime may still be waiting, and keeps the time it has gathered.
        if (SkillConstraintDescr* own = GetAutoSkillConstraintDescr(result.opIdx);
            own && own->cooltime != 0 && own->cooltimeElapsed >= own->cooltime)
            own->cooltimeElapsed = 0;
    }
    if (isUsed) Use();
    _body.Events().AutoSkillUsed(_body, *this);
}

// Needs rpRechargeConstraint to be set whenever rpRechargeAmount is above 0, as LearnWhenToAct
// does too.
void Skill::RechargeRp() {
    if (CoolDownGauge() < 1) return;
    const SkillConstraint& constraint = *_data.rpRechargeConstraint;
    int32_t total = 0;
    ForCondTargets(_body, constraint, ActorFinder::RecognizableOnly, [&](IActor& actor) {
        const Extension::Found found = Extension::CheckSkillConstraintCond(constraint, actor);
        // Here, unlike in Passes, only actors who meet the operator add their count. Two kills
        // with an amount of 50 and a rate of 1 give 100 rage. Conditions that report no count,
        // such as Always or HpRate, give none.
        if (Extension::CheckSkillConstraintOp(constraint, found.value)) total += found.count;
    });
    if (total > 0) _body.IncreaseRp(float(total) * _data.rpRechargeAmount * IStage::CurrentRules().RpRechargeRate());
}

}  // namespace game
