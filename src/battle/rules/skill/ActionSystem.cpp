/*
 * Runs what an actor does: it fires the timed steps of the playing animation, starts attacks and
 * skills, and keeps his warning marks, held behaviors, walks and pushes. Init ties it to the
 * actor's events, after which OnTimeUpdate drives everything that takes time and OnStateChanged
 * resets whatever belongs to one animation. Callers ask CanExecute or CanMove and then order by
 * ExecuteAction or MoveTo. Steps can change the animation while they are being fired, so loops
 * here watch _stateRun or recheck their index.
 */
#include "battle/rules/skill/ActionSystem.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/skill/NullMoveTask.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SkillTasks.h"
#include "battle/rules/skill/WarningInfoUtil.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"

namespace game {

using Utility = AnimationStateUtility;
using State = AnimationStateType;

// Each call adds the handlers to the actor's events, so this belongs once at the start of an
// actor's life.
void ActionSystem::Init(IActor& actor) {
    _body = &actor;
    // It has to be no less than the longest pause in PauseBetweenMoves, which is 0.5.
    _sinceMove = 1;  // long ago: the first order is heeded at once
    _actionData = RuntimeActionData::Of(actor.ModelData().modelName);
    ActorEvents& events = actor.Events();
    events.AnimationStateChanged.Add([this](IActor&, State previous, State next) { OnStateChanged(previous, next); });
    events.TimeUpdate.Add([this](float seconds, bool passes) {
        if (passes || _body->IsDead()) OnTimeUpdate(seconds);  // the fallen have an animation to play to its end
    });
    events.ActionArgExecuted.Add([this](IActor&, const ActionArg::Header& arg) {
        // Only a blow or a shot makes the attack count as done. OnStateChanged reads this to
        // decide whether the attack delay still has to be waited out.
        if (Utility::IsAttackState(arg.State()) &&
            (dynamic_cast<const ActionArg::Hit*>(&arg) || dynamic_cast<const ActionArg::FireProjectile*>(&arg)))
            _attackExecuted = true;
        if (!IsActionExecutedInCurrentState(arg)) _executed.push_back(&arg);
    });
    events.Destroyed.Add([this](IActor&) {
        // The list is emptied before the calls, so anything that an Interrupt sets off finds no
        // behavior left to interrupt twice.
        for (const auto& behavior : std::exchange(_behaviors, {})) behavior->Interrupt();  // nobody stays held by who is gone
    });
    events.Died.Add([this](IActor&, IActor* killer) {
        StopAllTasks();
        if (killer && _body->ModelData().turnSpeed > 0) _body->LookAt(killer->Position(), true);
        // Without a special die state the ordinary change is enough and the animation system stays
        // enabled.
        if (_dieState == State::None) return (void)_body->AnimationSystem().ChangeState(State::Die1);
        // The special state is forced first and the system switched off after it. Revived switches
        // it on under the same condition, so _dieState has to keep its value in between.
        _body->AnimationSystem().ForceChangeState(_dieState);
        _body->AnimationSystem().SetEnabled(false);
    });
    events.Revived.Add([this](IActor&) {
        if (_dieState != State::None) _body->AnimationSystem().SetEnabled(true);
    });
}

/// Marks end in time, or with the skill that they warned of.
template <class Ends>
void ActionSystem::EndWarnings(const Ends& ends) {
    // Going backwards keeps the remaining indices right after an erase. The condition is asked
    // once per mark and may change it, which is how OnTimeUpdate counts durations down.
    for (size_t i = _warningInfos.size(); i-- > 0;) {
        if (!ends(_warningInfos[i])) continue;
        // A copy, because the listeners are told after the mark has left the list.
        const WarningInfo info = _warningInfos[i];
        _warningInfos.erase(_warningInfos.begin() + std::ptrdiff_t(i));
        _body->Events().WarningInfoRemoved(*_body, info);
        // With the last mark gone the actor leaves the world's shared list of owners, which
        // AddWarningInfo entered him in with his first. Owners that no longer exist are dropped on
        // the same occasion.
        if (_warningInfos.empty())
            std::erase_if(_body->GetWorld().Service<WarningMarks>().owners,
                          [this](const auto& owner) { return !owner || owner.Get() == _body; });
    }
}

// ---- the animation that plays ----

void ActionSystem::OnStateChanged(State previous, State next) {
    ActorManager::Instance().EndFocusTime(*_body);
    for (const auto& behavior : std::exchange(_behaviors, {})) behavior->Interrupt();
    if (FlashTask* flash = Task<FlashTask>(false); flash && Utility::Category(next) != Utility::Category(previous)) flash->Stop();
    // Tells a FireSteps that is still running that its animation is over, even if the same state
    // has begun again.
    ++_stateRun;
    _executed.clear();
    _clipTime = 0;
    _roundLength = _body->ModelData().GetRoundLength(next);
    // This judges the animation that ends, so it must come before a new attack sets its own delay.
    // With a delay of 1.5, an attack broken off before its blow may be repeated at once; after the
    // blow, the rest of the 1.5 still has to pass.
    if (!_attackExecuted) _attackDelay = 0;
    if (Utility::IsAttackState(next)) {
        _attackState = next;
        _attackDelay = _wholeAttackDelay = _body->GetAttackDelay(next);
    } else if (Utility::IsSkillState(next)) {
        // A skill wipes out the wait, so an attack may follow it without delay.
        _attackDelay = 0;
        _attackExecuted = false;
    }
}

/// Each step once, at its own time in the clip, however long the frames are; in every round of one that repeats.
void ActionSystem::FireSteps(float seconds) {
    const float before = _clipTime;
    const uint32_t run = _stateRun;
    // The time is moved on before anything fires: a step that begins another animation sets
    // _clipTime to zero, and that must not be overwritten.
    _clipTime += seconds * _body->AnimationSystem().Speed();
    if (_roundLength <= 0 || _clipTime < _roundLength) return FireStepsBetween(before, _clipTime);
    // In a round of 1.0, going from 0.9 by 0.2 gives 1.1 and leaves 0.1: the steps from 0.9 up to
    // 1.0 fire first, then those from 0 up to 0.1.
    _clipTime = std::fmod(_clipTime, _roundLength);
    FireStepsBetween(before, _roundLength);
    if (_stateRun == run) FireStepsBetween(0, _clipTime);
}
void ActionSystem::FireStepsBetween(float from, float to) {
    const State state = _body->AnimationSystem().CurState();
    const uint32_t run = _stateRun;
    // This copy keeps the steps alive through the loop, whatever an executed step does to the
    // member.
    const auto data = _actionData;
    for (const RuntimeActionData::Step& step : data->StepsOf(state)) {
        // The start belongs to the span and the end does not, so a step at 0 fires in the first
        // frame and one on the border of two frames fires just once.
        if (step.time < from || step.time >= to) continue;
        // All holds back everything; any other value but None still lets ChangeState steps
        // through, so the animation can go on to its next state.
        if (Ignores != IgnoreType::None && (Ignores == IgnoreType::All || !dynamic_cast<const ActionArg::ChangeState*>(step.arg.get())))
            continue;
        if (step.arg->CanExecute(*_body)) step.arg->Execute(*_body);
        if (_stateRun != run) return;  // it began another animation
    }
}

void ActionSystem::UpdateAttackDelay(float seconds) {
    if (_attackDelay <= 0) return;
    // Who has become faster since his blow waits for less of what is left.
    const float whole = _body->GetAttackDelay(_attackState);
    // If the whole delay falls from 2.0 to 1.0 with 1.2 left, 0.6 remains. The divisor is not zero
    // here: both values were set together, and a whole of 0 makes the rest 0, which ends the wait
    // below.
    if (whole != _wholeAttackDelay) _attackDelay *= whole / std::exchange(_wholeAttackDelay, whole);
    if ((_attackDelay -= seconds) > 0) return;
    _attackDelay = 0;
    // The blow is paid for, so the next change of state has no delay to keep.
    _attackExecuted = false;
}
void ActionSystem::Ignore(IActor& actor, IgnoreType what) {
    // An actor whose action system is of another class is left as he is.
    if (auto* system = dynamic_cast<ActionSystem*>(&actor.ActionSystem())) system->Ignores = what;
}

void ActionSystem::OnTimeUpdate(float seconds) {
    _sinceMove += seconds;
    UpdateAttackDelay(seconds);
    FireSteps(seconds);
    EndWarnings([seconds](WarningInfo& info) { return (info.duration -= seconds) <= 0; });
    UpdateBehaviors(seconds);
    // A task may add another while it updates. Counting an index down stays valid when the vector
    // grows, and the newcomer waits for the next update.
    for (size_t i = _tasks.size(); i-- > 0;)
        if (_tasks[i].task->IsActive()) _tasks[i].task->Update(*_body, seconds);
}

// ---- blows and skills ----

bool ActionSystem::IsActionExecutedInCurrentState(const ActionArg::Header& arg) const {
    // Steps are told apart by address, which works because they stay in the shared action data
    // while the animation plays.
    return std::find(_executed.begin(), _executed.end(), &arg) != _executed.end();
}
bool ActionSystem::HasValidActionTargetFor(State state) const {
    if (_dontValidateActionTarget || (!Utility::IsAttackState(state) && !Utility::IsSkillState(state))) return true;
    // An attack or skill counts as aimed only if the last action asked of ExecuteAction was of the
    // same category.
    return Utility::Category(_lastActionState) == Utility::Category(state);
}

State ActionSystem::NextDefaultAttackState() const {
    // The blows go round 1, 2, 3 and back to 1; after any other state the first comes next.
    const State next = _attackState == State::Attack1 ? State::Attack2 : _attackState == State::Attack2 ? State::Attack3 : State::Attack1;
    // A model without the next state, or without a skill bound to it, starts over: after Attack2
    // with no Attack3 comes Attack1.
    return _body->HasState(next) && _body->SkillSystem().GetBindingSkill(next) ? next : State::Attack1;
}
float ActionSystem::DefaultAttackRange() const {
    constexpr float Anywhere = 99999;  // a trap strikes where it is, whoever comes
    // The range is that of the blow to come, so it can differ from one blow to the next.
    return _body->IsTrap() ? Anywhere : _actionData->GetMaxActionRange(NextDefaultAttackState());
}

/// Whether the player leaves it to the hero's own mind.
static bool CanUseSkillBySetting(const IActor& actor, const Skill& skill) {
    if (actor.ActorType != ActorType::Hero) return true;
    const BattleRules& mode = IStage::CurrentRules();
    if (mode.GetAutoBattleModeOfActor(actor) == AutoBattleModeType::FullAuto || mode.AiSkillUseMode() == AISkillUseModeType::Full)
        return true;
    // Outside the player's control an ultimate needs the actor's own permission as well.
    if (!const_cast<IActor&>(actor).Group().IsControllable())
        return skill.AutoUseByAi && (!skill.IsUltimateSlot() || actor.AIUseUltimateSkill);
    // Full has been dealt with above, so of the other modes only Manual keeps the hero to skills
    // tagged as default.
    return skill.AutoUseByAi && (skill.HasTag(SkillTagType::DefaultSlot) || mode.AiSkillUseMode() != AISkillUseModeType::Manual);
}

// Only asks and changes nothing. A forced request skips the player's settings and the skill's own
// AI check, but not CanUse, conditions or what the animation allows.
bool ActionSystem::CanExecute(State state, bool byForceRequest) const {
    const IAnimationSystem& animation = _body->AnimationSystem();
    const State current = animation.CurState(), next = animation.NextState();
    const bool isAttack = Utility::IsAttackState(state), isSkill = Utility::IsSkillState(state);
    // A skill that is about to begin is not displaced by anything, and an attack has to wait out
    // its delay.
    if (state == State::None || Utility::IsSkillState(next) || (isAttack && _attackDelay > 0)) return false;
    if (isAttack || isSkill) {
        Skill* skill = _body->SkillSystem().GetBindingSkill(state);
        if (IsInMovingCC() || !skill || !skill->CanUse() ||
            (!byForceRequest && !(CanUseSkillBySetting(*_body, *skill) && skill->CanUseByAi())))
            return false;
        if (isSkill && _body->ConditionSystem().CantExecuteSkillByConditions()) return false;
    }
    if (!animation.CanChangeState(state)) return false;
    if (isAttack) {
        // An attack may replace a flinch that is about to start, whatever is playing now.
        if (next == State::Damage1 || next == State::Damage2) return true;
        // Any other pending state must be one that gives way, or the attack would cut off
        // something already decided.
        if (next != State::None && next != State::Tactics1 && !Utility::IsStayState(next) && !Utility::IsMovingState(next)) return false;
    }
    return Utility::IsStayState(current) || Utility::IsMovingState(current) || Utility::IsAttackState(current) ||
           current == State::Tactics1 || current == State::Damage1 || current == State::Damage2 ||
           _body->ModelData().IsInterruptable(current);
}

bool ActionSystem::ExecuteAction(State state, int64_t time, const game::ActionTarget& target, std::optional<Vec3> reservePosition) {
    // Target, state and time are noted before any refusal. A repeated order for a running attack
    // returns false but still redirects its coming blows, since Hit reads _actionTarget.
    _actionTarget = target;
    _lastActionState = state;
    _lastActionTime = time;
    IAnimationSystem& animation = _body->AnimationSystem();
    if (state == animation.NextState() || state == animation.CurState()) return false;
    Skill* skill = _body->SkillSystem().GetBindingSkill(state);
    // The skill may choose another animation than the state asked for, so the check that follows
    // is made on what will really play.
    const State plays = skill ? skill->NextAnimation() : state;
    if (!animation.CanChangeState(plays)) return false;
    _reservedPosition = reservePosition;
    // The skill is used when the charge begins, not when it is let go; the animation it chose is
    // handed to the charge task as the state to follow. A model without Charge1 goes straight to
    // the skill.
    if (skill && skill->Data().chargeTime > 0 && _body->HasState(State::Charge1)) {
        animation.ChangeState(State::Charge1);
        skill->Use();
        return BeginCharge(plays, skill->Data().chargeTime);
    }
    if (skill) skill->Use();
    return animation.ChangeState(plays);
}

std::optional<Vec3> ActionSystem::GetReservePosition(const ActionArg::ReservePosition& arg) const {
    // The answer whenever no target is found: the full range straight ahead.
    const Vec3 ahead = _body->Position() + _body->Forward() * arg.GetActionRange();
    if (arg.target == TargetType::CurTarget) {
        const IActor* target = _body->AISystem().GetTarget(true);
        return target ? target->Position() : ahead;
    }
    const Vec3 here = _body->Position();
    const auto found =
        ActorFinder::FindActorsInHitAreas({.actor = *_body, .targetType = arg.target}, here, _body->Forward(), arg.targetAreas);
    if (found.empty()) return ahead;
    Vec3 place = found.front()->Position();
    if (arg.useMaxDist) {
        const Vec3 way = (place - here) * Vec3{1, 0, 1};
        // The target gives only the direction: one 2 away with a range of 5 yields a place 5 away
        // on the same line. One standing almost on the actor has no usable direction, so he uses
        // the way he faces.
        place = here + (Length(way) > 0.01f ? Normalized(way) : _body->Forward()) * arg.GetActionRange();
    }
    const std::optional<Vec3> reached = arg.adjustMovablePos ? PathFinder::CalculateNullMove(here, place) : std::nullopt;
    // Only x and z come from the path; the height stays that of the chosen place. If no way is
    // found, the place is kept unadjusted.
    return reached ? Vec3{reached->x, place.y, reached->z} : place;
}

/// The fallen aim at nobody any more, but their end can mean something to those around them.
static std::vector<IActor*> Mourners(const IActor& fallen, const ActionArg::Hit& arg, Vec3 origin) {
    // Takes living characters who may be targeted, stand in the right relation to the fallen and
    // touch at least one hit area. A step without areas finds nobody.
    std::vector<IActor*> found;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->IsDead() && !actor->CantBeTarget && ActorTypeUtil::IsCharacterType(actor->ActorType) &&
            ActorExtensions::CheckTargetType(fallen, *actor, arg.target) && std::ranges::any_of(arg.hitAreas, [&](const auto& area) {
            return HitAreaUtility::IsIntesect(area, origin, fallen.Forward(), *actor);
        }))
            found.push_back(actor.Get());
    return found;
}

void ActionSystem::Hit(const ActionArg::Hit& arg, Vec3 origin) {
    Skill* skill = _body->SkillSystem().GetBindingSkill(arg.State());
    // Without a bound skill nothing happens at all, not even the effects at the end.
    if (!skill) return;
    const bool hostile = arg.target == TargetType::Enemy || arg.target == TargetType::All || arg.target == TargetType::EnemyAndFriend;
    const IActor* meant = _actionTarget.type == ActionTargetType::Actor ? _actionTarget.target.Get() : nullptr;
    // Props and chests are hit only by blows that can strike enemies, so a healing step for
    // friends passes them by.
    ActorFinder::Query query{.actor = *_body,
                             .targetType = arg.target,
                             .flag = hostile ? ActorFinder::IncludeProp | ActorFinder::IncludeChest : ActorFinder::None,
                             .primaryTarget = meant};
    // Steps that share a group number strike an actor once between them: whoever an earlier one
    // recorded is left out. A negative number means no group.
    if (arg.applyGroupId >= 0) query.filter = [&](const IActor& actor) { return !skill->ContainsAppliedActor(arg.applyGroupId, actor); };
    std::vector<IActor*> targets =
        _body->IsDead() ? Mourners(*_body, arg, origin) : ActorFinder::FindActorsInHitAreas(query, origin, _body->Forward(), arg.hitAreas);

    HitContext context;
    // The flags add up: an ultimate played in a skill state carries all three.
    context.hitType = HitTypeDefine::Melee |  // what is shot or thrown meets them by itself
                      (Utility::IsSkillState(arg.State()) ? int32_t(HitTypeDefine::Skill) : 0) |
                      (skill->IsUltimateSlot() ? int32_t(HitTypeDefine::UltimateSkill) : 0);
    context.targetState = arg.targetState;
    context.origin = origin;
    context.direction = _body->Forward();
    context.shoveType = arg.shoveType;
    context.shoveDirectionType = arg.shoveDirectionType;
    context.shoveDistance = arg.shoveDistance;
    context.shoveDuration = arg.shoveDuration;
    if (arg.shoveTweenType) context.shoveEase = Ease(arg.shoveTweenType);
    context.maxDist = HitAreaUtility::GetMaxRange(arg.hitAreas);
    context.targetType = arg.target;
    context.maxTargetNo = arg.maxTargetNo;
    skill->ExecuteAll(targets, arg.opIdx, context);
    // Recorded after the blow; the filter above reads these entries when the next step of the
    // group looks for targets.
    if (arg.applyGroupId >= 0)
        for (IActor* actor : targets) skill->AddAppliedActor(arg.applyGroupId, *actor);
    if (!targets.empty()) skill->FollowHit(arg.hitSuccessInfo, _body->Position(), _body->Forward());
    if (!targets.empty() && arg.shakeDuration > 0)
        _body->Events().Shook(*_body, {.intensity = arg.shakeIntensity, .decay = arg.shakeDecay, .duration = arg.shakeDuration});
    // The effect at the origin shows even when nobody was hit, unlike the follow-up and the
    // shaking above.
    if (!arg.effectPath.empty()) _body->Exec(&ShowEffectCmd::Create(*_body, arg.effectPath, origin, arg.effectScale));
    // With no stack type the actor's own effect needs nothing; otherwise he must hold at least the
    // required number of stacks.
    const bool isStrong = arg.selfEffectReqStackType == ActorStackType::None ||
                          _body->Parameter().GetStackCount(arg.selfEffectReqStackType) >= arg.selfEffectReqStackNum;
    if (!arg.selfEffectPath.empty() && isStrong)
        _body->Exec(&ShowEffectCmd::Create(*_body, arg.selfEffectPath, _body->Position(), arg.selfEffectScale));
}

bool ActionSystem::BeginCharge(State nextState, float maxTime) {
    ChargeTask& charge = *Task<ChargeTask>(true);
    // A charge already under way keeps its own next state and time limit.
    if (!charge.IsActive()) charge.Play(nextState, maxTime);
    return true;
}
/// Several can hold him down; he gets up when all have let go.
void ActionSystem::StartDown() {
    // Of two holds the first lays him down and the second only raises the counter to 2. The dead
    // are not counted, as the test stops before the increment.
    if (_body->IsDead() || _downCounter++ > 0) return;
    _body->AnimationSystem().SetBool("isDown", true);
    _body->AnimationSystem().ResetState(State::Down1, 0);
}
void ActionSystem::StopDown() {
    // Letting go takes the counter from 2 to 1 and nothing happens; from 1 to 0 he rises. A call
    // too many finds 0 and is ignored.
    if (_downCounter == 0 || --_downCounter > 0) return;
    _body->AnimationSystem().SetBool("isDown", false);
    // He is stood up only if he still lies there, so an animation that has taken over since is not
    // cut short.
    if (!_body->IsDead() && _body->AnimationSystem().CurState() == State::Down1) _body->AnimationSystem().ChangeState(State::Stay1);
}
void ActionSystem::Airborne(IActor* attacker, float duration) {
    if (!attacker) return;
    _body->AISystem().Restart();
    Task<AirborneTask>(true)->Play(duration);
}

bool ActionSystem::HasBehavior(const String& key) const {
    // Absorb and Swallow keep their behaviors in one list, so a key in use by either blocks both.
    return std::any_of(_behaviors.begin(), _behaviors.end(), [&](const auto& known) { return known->Key() == key; });
}
void ActionSystem::Absorb(const ActionArg::Absorb& arg) {
    if (HasBehavior(arg.key)) return;
    // Create may decline by returning null, and then nothing is held.
    if (auto made = AbsorbBehavior::Create(*_body, arg)) _behaviors.push_back(std::move(made));
}
void ActionSystem::Swallow(const ActionArg::Swallow& arg) {
    if (HasBehavior(arg.key)) return;
    if (auto made = SwallowBehavior::Create(*_body, arg)) _behaviors.push_back(std::move(made));
}
void ActionSystem::UpdateBehaviors(float seconds) {
    for (size_t i = _behaviors.size(); i-- > 0;) {
        // An Update can change the animation, and OnStateChanged then empties the whole list. The
        // index is therefore tested both before the access and after the call.
        if (i >= _behaviors.size() || _behaviors[i]->Update(seconds) || i >= _behaviors.size()) continue;
        // Taken out of the list before Stop, or a change of state in there would interrupt the
        // very behavior that is stopping.
        const std::unique_ptr<ActorBehavior> ended = std::move(_behaviors[i]);
        _behaviors.erase(_behaviors.begin() + std::ptrdiff_t(i));
        ended->Stop();  // it may begin another animation, which ends the rest
    }
}

// ---- warning marks ----

void ActionSystem::ShowWarningMark(const ActionArg::ShowWarningMark& arg, float addDuration) {
    using Arg = ActionArg::ShowWarningMark;
    // A mark with the same key that is still showing is neither doubled nor prolonged.
    for (const WarningInfo& info : _warningInfos)
        if (info.arg->key == arg.key) return;
    // Without a reserved position the mark starts from the actor himself.
    const Vec3 from = _body->Position(), origin = arg.originType == Arg::Origin::ReservedPosition ? _reservedPosition.value_or(from) : from;
    WarningInfo info;
    info.arg = &arg;
    info.pos = origin + Rotate(_body->Object().Rotation(), arg.offset);
    info.radius = arg.range;
    info.duration = arg.duration + addDuration;
    if (arg.type == Arg::Shape::Line) {
        const Vec3 way = (info.pos - from) * Vec3{1, 0, 1};
        // A line points from the actor to the mark, flat on the ground, and is then turned by rot.
        // If both are in nearly the same place, his facing stands in for the direction.
        info.dir = MathHelper::RotateVector(Length(way) >= 0.01f ? Normalized(way) : _body->Forward(), arg.rot);
        info.length = arg.length;
    }
    _body->Exec(&ShowWarningMarkCmd::Create(*_body, info));
}

void ActionSystem::AddWarningInfo(const WarningInfo& info) {
    // The key, the state and the removal rule are all read through arg later, so a mark without
    // one cannot be kept.
    if (!info.arg) return;
    // Tested before the push, so the actor enters the shared list once, with his first mark.
    if (_warningInfos.empty()) _body->GetWorld().Service<WarningMarks>().owners.push_back(_body);
    _warningInfos.push_back(info);
    Skill* skill = info.arg->dontRemoveOnSkillDone ? nullptr : _body->SkillSystem().GetBindingSkill(info.arg->State());
    // Skills already listened to are remembered; otherwise each new mark would add another handler
    // to the same skill.
    if (skill && std::find(_warningSkills.begin(), _warningSkills.end(), skill) == _warningSkills.end()) {
        _warningSkills.push_back(skill);
        skill->SkillDone.Add([this](Skill& done) {
            const auto isOf = [&](const WarningInfo& mark) { return _body->SkillSystem().GetBindingSkill(mark.arg->State()) == &done; };
            if (std::any_of(_warningInfos.begin(), _warningInfos.end(), isOf))
                EndWarnings([](const WarningInfo& mark) { return !mark.arg->dontRemoveOnSkillDone; });
        });
    }
    _body->Events().WarningInfoAdded(*_body, info);
}

// ---- walks and pushes ----

ActionTask* ActionSystem::FindTask(TaskKind kind, MakeTask make) {
    // There is at most one task of a kind, and it is used again once made. Without a maker, asking
    // creates nothing and may give null.
    for (const KnownTask& known : _tasks)
        if (known.kind == kind) return known.task.get();
    return make ? _tasks.emplace_back(kind, make()).task.get() : nullptr;
}
void ActionSystem::StopAllTasks() {
    // The tasks stay in the list, stopped, ready to be played again.
    for (const KnownTask& known : _tasks) known.task->Stop();
}

static const NullMoveTask* Pushed(const ActionSystem& system) {
    // The cast only gets past a non-const accessor: asking with false adds no task, so the system
    // stays unchanged.
    const auto* task = const_cast<ActionSystem&>(system).Task<NullMoveTask>(false);
    return task && task->IsActive() ? task : nullptr;
}
bool ActionSystem::IsInMovingCC() const {
    const NullMoveTask* push = Pushed(*this);
    // Of the pushes only a shove takes away control; other null moves leave him able to act.
    return (push && push->Kind() == NullMoveType::Shove) || _body->AnimationSystem().CurState() == State::CriDamage1;
}
bool ActionSystem::IsInActionMove() const {
    const auto* move = const_cast<ActionSystem*>(this)->Task<ActionMoveTask>(false);
    return move && move->IsActive();
}
bool ActionSystem::IsMoving() const {
    const auto* walk = const_cast<ActionSystem*>(this)->Task<MoveTask>(false);
    return walk && walk->IsActive();
}
bool ActionSystem::IsOverlapMoveTarget(Vec3 pos, float radius) const {
    constexpr float Margin = 0.2f;
    const auto* walk = const_cast<ActionSystem*>(this)->Task<MoveTask>(false);
    // The place he walks to is tested, not where he is now, so a spot can count as taken before he
    // arrives.
    return walk && walk->IsActive() && MathHelper::OverlapTwoCircles(walk->Dest(), _body->Radius(), pos, radius, Margin);
}
bool ActionSystem::IsAt(Vec3 dest) const { return MathHelper::Distance2D(_body->Position(), dest) <= StoppingDistance; }

bool ActionSystem::IsMovable(State state) const { return _body->ModelData().IsMovable(state); }
bool ActionSystem::CanMove() const {
    if (_body->ActorType == ActorType::Tower || IsInMovingCC() || IsInActionMove() || _body->ConditionSystem().CantMoveByConditions() ||
        (_body->HasGroup() && _body->Group().DontMoveByKeepPoint()))
        return false;
    const State current = _body->AnimationSystem().CurState();
    // A current state that allows walking settles it, whatever comes next.
    if (IsMovable(current) || _body->ModelData().IsInterruptable(current)) return true;
    const auto gives = [](State state) {
        return Utility::IsStayState(state) || Utility::IsMovingState(state) || Utility::IsAttackState(state) || state == State::Damage1 ||
               state == State::Damage2;
    };
    const State next = _body->AnimationSystem().NextState();
    // Otherwise both must give way: during Attack1 he may walk off if nothing is pending, but not
    // if a skill is about to begin.
    return gives(current) && (next == State::None || gives(next));
}

/// From one order to the next where orders travel: minds change theirs in every step, and each would reach everybody.
static float PauseBetweenMoves(const IActor& body, bool userCommand) {
    constexpr float ByHand = 0.2f, Leading = 0.25f, Others = 0.5f;
    const auto leads = [&body] { return body.ActorType == ActorType::Hero || body.ActorName == "$boss" || body.ActorName == "$fakeboss"; };
    // Without a battle server there is no pause and each order is heeded.
    return !BattleServer::Of(body) ? 0 : userCommand ? ByHand : leads() ? Leading : Others;
}

MoveResult ActionSystem::MoveTo(Vec3 dest, MoveType moveType, bool userCommand) {
    if (!CanMove()) return MoveResult::Fail;
    // Formation and follow orders go on even when the place is reached or already being walked to.
    if (moveType != MoveType::Formation && moveType != MoveType::Follow) {
        if (IsAt(dest)) return MoveResult::Arrived;
        if (IsMoving() && MathHelper::Distance2D(Task<MoveTask>(false)->Dest(), dest) < StoppingDistance) return MoveResult::Success;
    }
    // Success here does not mean that the order went out. With a server, a hero ordered by his own
    // mind 0.1 after the last order is under 0.25, so this one is dropped; the caller has to ask
    // again.
    if (_sinceMove < PauseBetweenMoves(*_body, userCommand)) return MoveResult::Success;
    _sinceMove = 0;
    // The server may take the order over for later; if there is none, or it declines, the command
    // runs at once.
    if (BattleServer* server = BattleServer::Of(*_body); !server || !server->MoveLater(*_body, dest, moveType))
        _body->Exec(&MoveCmd::Create(*_body, dest, moveType, userCommand));
    return MoveResult::Success;
}
void ActionSystem::Stop() {
    if (BattleServer* server = BattleServer::Of(*_body); !server || !server->StopLater(*_body)) _body->Exec(&StopCmd::Create(*_body));
}
void ActionSystem::ForceStop() {
    // Acts directly, without the server or a command. A walk that is only about to begin is turned
    // back to standing as well.
    IAnimationSystem& animation = _body->AnimationSystem();
    if (Utility::IsMovingState(animation.CurState()) || Utility::IsMovingState(animation.NextState())) animation.ChangeState(State::Stay1);
    if (MoveTask* walk = Task<MoveTask>(false)) walk->Stop();
}

void ActionSystem::PlayNullMove(IActor* invoker, NullMoveType type, Vec3 targetPos, float duration, Ease ease, State damageState) {
    _body->Exec(&NullMoveCmd::Create(*_body, invoker, type, targetPos, duration, ease, damageState));
}
void ActionSystem::PlayActionMove(const ActionArg::Move& arg, Vec3 targetPos, IActor* target) {
    // Goes straight to the task, whereas PlayNullMove goes through a command.
    Task<ActionMoveTask>(true)->Play(*_body, arg, targetPos, target);
}
void ActionSystem::Shove(IActor* attacker, Vec3 origin, Vec3 dir, float dist, float duration, Ease ease, State damageState) {
    if (!attacker || std::abs(dist) < 1e-4f) return;
    // A zero direction means away from the origin. A given one is used as it stands, so its length
    // scales the distance.
    if (dir == Vec3{}) {
        dir = (_body->Position() - origin) * Vec3{1, 0, 1};
        const float away = Length(dir);
        // A negative distance pulls: at 3 from the origin, -5 becomes -3 and he ends up on it.
        if (dist < 0 && -dist > away) dist = -away;  // nobody is pulled past the one who pulls
        // Too near the origin there is no direction to divide out, so he is pushed backwards from
        // the way he faces.
        dir = away < 0.01f ? _body->Forward() * -1.0f : dir * (1 / away);
    }
    // If the path finder offers no place to land, he is not moved and the damage state is not
    // played from here.
    if (const auto to = PathFinder::CalculateNullMove(_body->Position(), _body->Position() + dir * dist))
        PlayNullMove(attacker, NullMoveType::Shove, *to, duration, ease, damageState);
}

}  // namespace game
