/*
 * Takes one skill of one actor through its life: CanUse tests it, Use pays, moves the combo on and
 * starts the cool-down, Done closes it, and Update lets time pass. _gradationReadyIdx ties these
 * together: it picks the next animation and tells InvalidateCooldown whether a combo is under way,
 * so it must be set before that call. Hits come in through Execute, ExecuteAll or FollowHit, which
 * turn a group of operations into commands run on the owner. Readiness can also show as a stack on
 * the owner, added and removed as the cool-down ends and begins.
 */
#include "battle/rules/skill/Skill.h"

#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/SkillOperations.h"
#include "battle/rules/skill/SkillSystem.h"
#include "battle/rules/skill/SkillTasks.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/tables/BattleTables.h"

namespace game {

Skill::Skill(IActor& body, const SkillData& data, int32_t level) : _body(body), _data(data), _level(level) {
    for (const String& name : data.animationTypes) _animations.push_back(AnimationStateUtility::Parse(name.View()));
    // A skill that starts cooling has no ready stack yet. Otherwise the stack is due at once, but
    // waits for the first Update, which gives it and clears the flag.
    if (HasTag(SkillTagType::StartWithCooltime)) InvalidateCooldown();
    else _addReadyTimeStackOnStart = data.readyTimeStackType != 0;
    // Each begins with a whole interval to wait. Their order must stay that of stackChargeOp,
    // because UpdateStackCharges pairs the two by index.
    for (const auto& charge : data.passiveOpGroup->stackChargeOp) _stackCharges.push_back(charge->interval);
    if (HasTag(SkillTagType::Auto))
        for (const auto& constraint : data.autoUseConstraints) _autoSkillConstraintDescrs.emplace_back(*constraint);
    LearnWhenToAct();
}

bool Skill::IsActiveSlot() const {
    return !HasTag(SkillTagType::DefaultSlot) && !HasTag(SkillTagType::PassiveSlot) && !HasTag(SkillTagType::SpecialSlot);
}

// ---- animations ----

AnimationStateType Skill::AnimationOf(int32_t gradation) const {
    // Steps beyond the list wrap round, and negative ones count as the first: with 3 animations,
    // step 4 plays number 1 and step -1 plays number 0.
    return _animations.empty() ? AnimationStateType::None : _animations[size_t(std::max(0, gradation)) % _animations.size()];
}
bool Skill::Plays(AnimationStateType state) const { return std::find(_animations.begin(), _animations.end(), state) != _animations.end(); }
float Skill::GetActionRange() const {
    const RuntimeActionData* data = _body.ActionSystem().ActionData();
    return data ? data->GetMaxActionRange(NextAnimation()) : 0;
}

// ---- readiness ----

bool Skill::CheckRp() const {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    // Skills without the Rage tag cost none, and without balance data nothing is asked for.
    return !rules || !HasTag(SkillTagType::Rage) || _body.CurRp() >= float(rules->rpCostForRage);
}

static bool HasEnoughStacks(const IActor& body, const SkillData& data) {
    // The order gives the numbers that requireStackCheckOp uses, so it must not change. A number
    // outside the list is taken as AtLeast.
    enum { AtLeast, Less, AtMost, More, Equal, NotEqual };
    const int32_t count = body.Parameter().GetStackCount(ActorStackType(data.requireStackType)), with = data.requireStackCount;
    switch (data.requireStackCheckOp) {
        case Less:
            return count < with;
        case AtMost:
            return count <= with;
        case More:
            return count > with;
        case Equal:
            return count == with;
        case NotEqual:
            return count != with;
        default:
            return count >= with;
    }
}

bool Skill::CanUse(bool checkRequiredStack) const {
    constexpr float Half = 0.5f;
    if (_body.IsDead() || _level < 1 || _body.CurMp() < _data.mpCost || !CheckRp()) return false;
    if (checkRequiredStack && _data.requireStackType != 0 && !HasEnoughStacks(_body, _data)) return false;
    // The gauge is 1 when there is no cool-down. With AIHalfCoolDown half is enough: 5 of 10
    // seconds give 0.5, which passes.
    return CoolDownGauge() >= (_body.AIHalfCoolDown ? Half : 1);
}

bool Skill::HasCCImmuneWhenUse() const {
    return std::any_of(_data.skillTimeConditions.begin(), _data.skillTimeConditions.end(), [](ActorConditionType type) {
        return type == ActorConditionType::CCImmune || type == ActorConditionType::MovingCCImmune;
    });
}

void Skill::InvalidateCooldown() {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const float most = rules ? rules->maxCooltimeReductionRate : 0;
    const float shorter = Clamp(_body.Parameter().GetFinalAbility(ActorAbilityType::CooltimeReductionRate), 0, most);
    // In mid-combo there is no wait, so the next step can follow at once. Special slots ignore the
    // reduction. Otherwise it counts in percent, up to the balance limit: 10 seconds with a
    // reduction of 30 become 10 * 70 / 100 = 7. At least 1 percent remains, even if the limit is
    // 100 or more.
    _cooldown = IsGradatingCombo()                  ? 0
                : HasTag(SkillTagType::SpecialSlot) ? _data.cooldown
                                                    : _data.cooldown * std::max(1.0f, 100 - shorter) / 100;
    _cooldownElapsed = 0;
    SetReadyTimeStack(false);
}

void Skill::ReduceCooldown(float amount) {
    const bool wasCooling = _cooldownElapsed < _cooldown;
    // Shortens the whole and leaves the elapsed time alone: with 4 of 10 seconds gone, an amount
    // of 7 leaves 3, and 4 >= 3 means ready. The stack is given just on that crossing, so a skill
    // that was ready before doesn't add it again.
    _cooldown = std::max(0.0f, _cooldown - amount);
    if (wasCooling && _cooldownElapsed >= _cooldown) SetReadyTimeStack(true);
}

void Skill::SetProgress(const Progress& former) {
    _cooldown = former.cooldown;
    _cooldownElapsed = former.cooldownElapsed;
    // Must come from a skill with the same data, since UpdateStackCharges uses each index of this
    // list on stackChargeOp.
    _stackCharges = former.stackCharges;
    _autoSkillConstraintDescrs = former.selfCooltimes;
    _addReadyTimeStackOnStart = false;  // that stack is among those which its owner gets back
    SetSkillTimeConditions(false);      // others saw it begin, and not how it ended
}

// Doesn't ask CanUse itself; the caller does. Mana and rage stop at 0 if there is too little.
void Skill::Use() {
    BeforeUse(*this);
    PreviousSkillDirection = _body.Forward();
    _body.SetCurMp(std::max(0.0f, _body.CurMp() - _data.mpCost));
    if (const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData(); rules && HasTag(SkillTagType::Rage))
        _body.SetCurRp(std::max(0.0f, _body.CurRp() - float(rules->rpCostForRage)));
    // Has to come before InvalidateCooldown, which reads the new step to decide whether the combo
    // goes on without a wait.
    if (_data.maxGradation > 1) AdvanceGradation();
    InvalidateCooldown();
    // Whom a use has hit counts for that use alone, so the list starts empty each time.
    _appliedActors.clear();
    if (AnimationStateUtility::IsSkillState(FirstAnimation()))
        if (ChargeTask* other = _body.ActionSystem().Task<ChargeTask>(false)) other->Stop();
    // These conditions hold until Done takes them off again.
    SetSkillTimeConditions(true);
    _body.Events().SkillUse(_body, *this);
    // Without animations there is nothing whose end could call Done later, so it follows at once.
    if (IsInstantSlot()) Done();
}

void Skill::Done() {
    SetSkillTimeConditions(false);
    SkillDone(*this);
    _body.Events().SkillDone(_body, *this);
    // After the last step, what lasts for the whole skill ends too: with 3 steps that is at index
    // 2. Earlier steps leave it in place for the rest of the combo.
    if (_data.maxGradation > 1 && _gradationReadyIdx >= _data.maxGradation - 1) EndGradation(-1);
}

void Skill::Update(float seconds) {
    FollowSlaves();
    if (std::exchange(_addReadyTimeStackOnStart, false)) SetReadyTimeStack(true);
    if (_cooldownElapsed < _cooldown) {
        // Stops exactly at the cool-down, so the branch isn't entered again and the ready stack is
        // given once.
        _cooldownElapsed = std::min(_cooldown, _cooldownElapsed + seconds);
        if (_cooldownElapsed >= _cooldown) SetReadyTimeStack(true);
    }
    UpdateStackCharges(seconds);
    UpdateSelfCooltimes(seconds);
    // The second half also counts the time down. It isn't reached when no time limit runs, so the
    // value doesn't sink below 0 by itself.
    if (_gradationTimeOut <= 0 || (_gradationTimeOut -= seconds) > 0) return;
    // A combo that nobody went on with begins again, and has to be waited for.
    _gradationTimeOut = 0;
    // Back to -1 before ComboIsOver, or InvalidateCooldown would still see a combo and set the
    // cool-down to 0.
    _gradationReadyIdx = _gradationUsedIdx = -1;
    EndGradation(-1);
    GradationChanged(*this);
    const AnimationStateType playing = _body.AnimationSystem().CurState();
    const bool isItsOwn = AnimationStateUtility::Category(playing) == AnimationStateUtility::Category(FirstAnimation());
    // Somebody still standing in an animation of this skill's category is sent back to Stay1, but
    // just if that animation may be interrupted. An animation of another category is left to play.
    if (isItsOwn && _body.ModelData().IsInterruptable(playing)) _body.AnimationSystem().ChangeState(AnimationStateType::Stay1);
    ComboIsOver();
}

/// Nobody waits for its next step any more, and it cools down whole.
void Skill::ComboIsOver() {
    if (auto* all = _body.FindSystem<SkillSystem>()) all->ComboEnded(*this);
    InvalidateCooldown();
}

/// Others can ask by a stack whether it is ready.
void Skill::SetReadyTimeStack(bool ready) {
    const auto type = ActorStackType(_data.readyTimeStackType);
    if (type == ActorStackType::None) return;
    const int32_t count = _data.readyTimeStackCount;
    // The count is passed as the most as well, so being ready twice doesn't pile the stacks up.
    // Taking them off is skipped when the owner has none.
    if (ready) _body.Exec(&AddStackCmd::Create(_body, _body, type, ActorStackTag::None, count, count, AddStackCmd::Endless));
    else if (_body.Parameter().GetStackCount(type) > 0) _body.Exec(&RemoveStackCmd::Create(_body, _body, type, count));
}

void Skill::UpdateStackCharges(float seconds) {
    for (size_t i = 0; i < _stackCharges.size(); ++i) {
        const SkillPassiveOpDataStackCharge& op = *_data.passiveOpGroup->stackChargeOp[i];
        // Below level 1 the time isn't even counted, because the first test ends the line.
        if (_level < 1 || (_stackCharges[i] -= seconds) > 0) continue;
        // Starts a whole interval and drops what went beyond: with 0.25 seconds left and a step of
        // 0.5, an interval of 5 begins at 5, not 4.75. So one call gives at most one charge of
        // each kind.
        _stackCharges[i] = op.interval;
        _body.Exec(&AddStackCmd::Create(_body, _body, ActorStackType(op.type), ActorStackTag::None, op.addCount, op.maxCount, op.duration));
    }
}

void Skill::SetSkillTimeConditions(bool on) {
    constexpr int32_t OfSkill = 1;
    for (const ActorConditionType type : _data.skillTimeConditions) {
        AddConditionCmd::Param param;
        param.type = type;
        // Giving and taking off use the same tag, so that the removal names the conditions given
        // by a skill's use.
        param.tag = OfSkill;
        if (on) _body.Exec(AddConditionCmd::Create(_body, &_body, _body, Type(), param));
        else _body.Exec(&RemoveConditionCmd::Create(_body, _body, type, OfSkill));
    }
}

// ---- steps ----

bool Skill::IsGradatingCombo() const {
    const auto type = SkillGradationType(_data.gradationType);
    const bool isCombo = type == SkillGradationType::Combo || type == SkillGradationType::StackRepeatCombo ||
                         type == SkillGradationType::StackRepeatComboWithMaxCombo;
    // With 3 steps, index 0 and 1 are in the middle. -1 means not begun, and 2 is the last step,
    // after which the skill cools down.
    return isCombo && _data.maxGradation > 0 && _gradationReadyIdx >= 0 && _gradationReadyIdx < _data.maxGradation - 1;
}

float Skill::GradationTimeLeft() const {
    if (_gradationTimeOut <= 0 || _gradationReadyIdx < 0 || _data.gradationTimeOut.empty()) return 0;
    // Divides by the same entry that ReadyGradationIdx started from; a list shorter than the combo
    // repeats its last. With {3, 2} and index 4, half a second left gives 0.5 / 2 = 0.25.
    return _gradationTimeOut / _data.gradationTimeOut[std::min(size_t(_gradationReadyIdx), _data.gradationTimeOut.size() - 1)];
}

/// What lasts for a step ends; -1: for the whole skill.
void Skill::EndGradation(int32_t index) {
    _body.Events().SkillGradationDone(_body, *this, index);
    _body.ChangeParameter().UpdateByGradationDone(Type(), index);
}

void Skill::ReadyGradationIdx(int32_t index) {
    _gradationReadyIdx = index;
    // The last step has no next one to wait for, so it gets no time limit; 0 also stops one that
    // still runs.
    const bool hasTimeOut = index >= 0 && index < _data.maxGradation - 1 && !_data.gradationTimeOut.empty();
    _gradationTimeOut = hasTimeOut ? _data.gradationTimeOut[std::min(size_t(index), _data.gradationTimeOut.size() - 1)] : 0;
    // In a plain combo each new step ends what the step before it gave. The first has none before
    // it.
    if (index > 0 && SkillGradationType(_data.gradationType) == SkillGradationType::Combo) EndGradation(index - 1);
    GradationChanged(*this);
}

void Skill::AdvanceGradation() {
    // Counts from the last step played: with 3 steps, -1 goes to 0, then 1, 2 and back to 0.
    const int32_t next = _gradationReadyIdx + 1, wrapped = next >= _data.maxGradation ? 0 : next;
    switch (SkillGradationType(_data.gradationType)) {
        case SkillGradationType::Default:
        case SkillGradationType::Combo:
            ReadyGradationIdx(wrapped);
            _gradationUsedIdx = wrapped;
            break;
        case SkillGradationType::Slave:  // whether they live decides what is ready
            _gradationUsedIdx = next;
            break;
        case SkillGradationType::StackRepeatCombo:
        case SkillGradationType::StackRepeatComboWithMaxCombo:  // the first step again and again, while there is something to spend
            // With 2 or more stacks the index stays at 0 or above, and while that is short of the
            // last step InvalidateCooldown sets no wait. With fewer it falls to -1, so the whole
            // cool-down follows.
            if (_body.Parameter().GetStackCount(ActorStackType(_data.requireStackType)) >= 2)
                ReadyGradationIdx(std::max(0, _gradationReadyIdx));
            else ReadyGradationIdx(-1);
            _gradationUsedIdx = next;
            break;
        default:
            // For these kinds the used step is noted, and the ready one stays as it is until
            // something else calls ReadyGradationIdx.
            if (_data.gradationType > int32_t(SkillGradationType::FollowSkillId_Start)) _gradationUsedIdx = wrapped;
    }
}

void Skill::FollowSlaves() {
    if (SkillGradationType(_data.gradationType) != SkillGradationType::Slave) return;
    const int32_t wanted = _body.SummonMaster().HasAnySlaveAlive() ? 0 : -1;
    // Compared first, because ReadyGradationIdx raises GradationChanged each time and this runs at
    // every Update.
    if (wanted != _gradationReadyIdx) ReadyGradationIdx(wanted);
}
void Skill::OnStackChanged(ActorStackType type, bool added) {
    if (SkillGradationType(_data.gradationType) != SkillGradationType::StackRepeatComboWithMaxCombo ||
        type != ActorStackType(_data.requireStackType))
        return;
    // Reaching the full count readies index 1, so the animation after it plays next. Losing a
    // stack below the full count takes that back to -1, but leaves any other index alone.
    const bool isFull = _body.Parameter().GetStackCount(type) >= _data.requireStackMaxCount;
    if (added && isFull) ReadyGradationIdx(1);
    else if (!added && !isFull && _gradationReadyIdx == 1) ReadyGradationIdx(-1);
}

void Skill::SetCancelable(AnimationStateType startState, AnimationStateType endState) {
    _cancelableStartState = startState;
    _cancelableEndState = endState;
}
void Skill::Cancel() {
    // The change of state is what closes the window: OnAnimationStateChanged clears both states
    // when it is told of the end state.
    if (IsCancelable()) _body.AnimationSystem().ChangeState(_cancelableEndState);
}
void Skill::OnAnimationStateChanged(AnimationStateType next) {
    using Utility = AnimationStateUtility;
    // The time to break off also ends when an animation of another category begins, since there is
    // nothing of the start state left to cancel.
    if (IsCancelable() && (next == _cancelableEndState || Utility::Category(next) != Utility::Category(_cancelableStartState)))
        SetCancelable(AnimationStateType::None, AnimationStateType::None);
    if (!_data.exclusiveGradation || !IsGradatingCombo() || Utility::Category(next) == Utility::Category(FirstAnimation())) return;
    // An exclusive combo doesn't outlive a change to another kind of animation. The index goes
    // first, so that the cool-down which follows is a whole one.
    ReadyGradationIdx(-1);
    ComboIsOver();
}

// ---- hits ----

/// Whether it raises one of these abilities.
static bool HasBuffOp(const SkillData& data, std::initializer_list<ActorAbilityType> abilities) {
    for (const auto& group : data.opGroups)
        for (const auto& op : group->addBuffOp)
            if (std::ranges::find(abilities, ActorAbilityType(op->abilityType)) != abilities.end()) return true;
    return false;
}
bool Skill::HasHealOrShieldOp() const {
    using enum ActorAbilityType;
    return std::ranges::any_of(_data.opGroups, [](const auto& group) { return group && !group->healOp.empty(); }) ||
           HasBuffOp(_data, {UsableShield, Shield});
}
bool Skill::HasDefenceBuffOp() const {
    using enum ActorAbilityType;
    return HasBuffOp(
        _data, {MagDef, PhyDef, AllDef, MagDefRate, PhyDefRate, AllDefRate, SkillDefRate, UltimateSkillDefRate, DefaultAttackDefRate});
}
bool Skill::HasAttackBuffOp() const {
    using enum ActorAbilityType;
    return HasBuffOp(_data, {MagAtk, PhyAtk, AllAtk, MagAtkRate, PhyAtkRate, AllAtkRate, AtkSpdRate, SkillAtkRate, DefPiercing,
                             UltimateSkillAtkRate, DefaultAttackAtkRate});
}
TargetType Skill::TargetType() const {
    // A record for this model and the next animation goes before what the operations say, so the
    // answer can differ from step to step.
    const SkillControlData* control = SkillControlDataTable::Instance().GetSkillControlData(_body.ModelData().modelName.View(),
                                                                                            AnimationStateUtility::Str(NextAnimation()));
    return control ? control->targetType : TargetTypeOf(_data);
}
TargetType Skill::TargetTypeOf(const SkillData& skill) {
    for (const auto& group : skill.opGroups) {
        // Within a group damage decides before healing, and healing before buffs. Each loop
        // returns at its first entry, and a group with none of the three passes the question on to
        // the next group.
        if (!group->damageOp.empty()) return game::TargetType::Enemy;
        for (const auto& op : group->healOp) return game::TargetType(op->requireTargetType);
        for (const auto& op : group->addBuffOp) return game::TargetType(op->requireTargetType);
    }
    return game::TargetType::Enemy;
}

bool Skill::ContainsAppliedActor(int32_t group, const IActor& actor) const {
    // Compares the actor itself, within the same group only: somebody hit under group 0 is still
    // new to group 1.
    return std::any_of(_appliedActors.begin(), _appliedActors.end(),
                       [&](const auto& known) { return known.first == group && known.second.Get() == &actor; });
}

const SkillOpDataGroup* Skill::OpGroup(int32_t opIdx) const {
    // An index of -1 or past the end gives null, which callers take as nothing to do.
    return opIdx >= 0 && size_t(opIdx) < _data.opGroups.size() ? _data.opGroups[size_t(opIdx)].get() : nullptr;
}
const SkillSummonOpData* Skill::GetSummonOp(int32_t opIdx) const {
    const SkillOpDataGroup* group = OpGroup(opIdx);
    return group && !group->summonOp.empty() ? group->summonOp.front().get() : nullptr;
}

/// A push that carries its target to a distance from the one who pushes, not by one.
static HitContext WithoutRelativeShove(HitContext context, const IActor& invoker, const IActor& target) {
    // Height is left out, so a target above or below is measured along the ground.
    const Vec3 way = (target.Position() - context.origin) * Vec3{1, 0, 1};
    const float away = context.shoveDirectionType == ShoveDirectionType::Circular ? Length(way) : Dot(invoker.Forward(), way);
    const float wanted = std::abs(context.shoveDistance);
    float distance = 0;
    if (context.shoveDistance > 0) {
        // A ranged hit other than an explosion also takes less time the less way is left: a
        // distance of 5 with the target 3 away turns 0.4 seconds into 0.4 * 2 / 5 = 0.16. `wanted`
        // is above 0 here, so the division holds.
        if ((context.hitType & HitTypeDefine::Range) && !(context.hitType & HitTypeDefine::ProjExplosion))
            context.shoveDuration = std::max(0.0f, context.shoveDuration * (wanted - away) / wanted);
        // With a distance of 5, a target 3 away and a radius of 0.5, it is pushed 2.5. One that is
        // 6 away would give -0.5 and stays where it is, because a push must not turn into a pull.
        distance = std::max(wanted - away + target.Radius(), 0.0f);
    } else {
        // A pull is negative: -2 with the target 6 away and a radius of 0.5 gives 2 - 6 - 0.5 =
        // -4.5. A target already near enough gives 0.
        distance = std::min(wanted - away - target.Radius(), 0.0f);
    }
    context.shoveDistance = distance;
    // The distance is now worked out for this one target, so whoever takes the context must not
    // measure it again.
    context.shoveType = ShoveType::Absolute;
    return context;
}

bool Skill::Execute(IActor& target, int32_t opIdx, const HitContext& context, IActor* invoker) {
    const SkillOpDataGroup* group = OpGroup(opIdx);
    if (!group || !_body.HasControlAuthority() || target.IsDead() || target.IsTrap()) return false;
    if (!invoker) invoker = &_body;
    // The list is moved out of the member before use. If a command leads back into Execute on this
    // skill, that call finds an empty list of its own instead of changing the one being walked
    // through.
    std::vector<ActorCmd*> commands = std::exchange(_commands, {});
    const bool isRelative = context.shoveType == ShoveType::Relative && context.shoveDistance != 0;
    // All commands are made before the first one runs, so what they do to the target can't change
    // how the others are built.
    MakeCommands({*this, invoker, target, isRelative ? WithoutRelativeShove(context, *invoker, target) : context, commands}, *group);
    for (ActorCmd* command : commands) _body.Exec(command);
    commands.clear();
    _commands = std::move(commands);
    // True means that the target was accepted, even if the group gave no commands. ExecuteAll
    // counts by it.
    return true;
}

void Skill::FollowHit(const HitSuccessInfo& info, Vec3 origin, Vec3 forward) {
    if (!info.useHitSuccessInfo) return;
    std::vector<IActor*> targets =
        ActorFinder::FindActorsInHitAreas({.actor = _body, .targetType = info.target}, origin, forward, info.targetAreas);
    HitContext context;
    context.origin = origin;
    context.maxDist = HitAreaUtility::GetMaxRange(info.targetAreas);
    context.targetType = info.target;
    context.maxTargetNo = info.maxTargetNo;
    ExecuteAll(targets, info.opIdx, context);
    if (info.applyGroupId >= 0)
        for (IActor* actor : targets) AddAppliedActor(info.applyGroupId, *actor);
}

void Skill::ExecuteAll(std::vector<IActor*>& targets, int32_t opIdx, const HitContext& context) {
    size_t reached = 0;
    for (IActor* target : targets) {
        // Those refused don't use up the limit: with a limit of 2 and a trap first among four, the
        // second and third are reached and the fourth isn't tried.
        if (context.maxTargetNo >= 1 && reached >= size_t(context.maxTargetNo)) break;
        // Those reached move to the front of the same list. `reached` can't overtake the loop, so
        // no target is overwritten before its turn, and the resize drops the rest.
        if (Execute(*target, opIdx, context)) targets[reached++] = target;
    }
    targets.resize(reached);
}

}  // namespace game
