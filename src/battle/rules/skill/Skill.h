#pragma once

#include <vector>

#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/SkillConstraint.h"
#include "data/SkillRecords.h"
#include "engine/object/Event.h"

namespace game {

class ActorCmd;

/// How a hit meets somebody.
struct HitContext {
    int32_t hitType = 0;  // HitTypeDefine
    AnimationStateType targetState = AnimationStateType::None;
    Vec3 origin;     // shoved away from here
    Vec3 direction;  // or along this
    ShoveType shoveType = ShoveType::Absolute;
    ShoveDirectionType shoveDirectionType = ShoveDirectionType::Circular;
    float shoveDistance = 0, shoveDuration = 0;
    Ease shoveEase = Ease::OutQuad;
    float maxDist = 0;                         // the action's reach, for damage that grows with distance
    TargetType targetType = TargetType::None;  // whom it looks for
    int32_t maxTargetNo = -1;                  // how many of them it reaches; below 1: all
};

/// One skill of one actor: whether it is ready, which step of a combo comes next, and what a hit of it does.
class Skill {
public:
    Skill(IActor& body, const SkillData& data, int32_t level);
    Skill(const Skill&) = delete;

    IActor& Body() const { return _body; }
    const SkillData& Data() const { return _data; }
    int32_t Type() const { return _data.type; }
    int32_t Level() const { return _level; }
    bool HasTag(SkillTagType tag) const { return _data.HasTag(int32_t(tag)); }
    bool IsActiveSlot() const;
    bool IsUltimateSlot() const { return HasTag(SkillTagType::UltimateSlot); }
    bool IsInstantSlot() const { return _data.animationTypes.empty(); }

    // ---- animations ----
    AnimationStateType AnimationOf(int32_t gradation) const;
    AnimationStateType FirstAnimation() const { return AnimationOf(0); }
    AnimationStateType NextAnimation() const { return AnimationOf(_gradationReadyIdx + 1); }
    bool Plays(AnimationStateType state) const;
    float GetActionRange() const;

    // ---- readiness ----
    float CoolDownGauge() const { return _cooldown > 0 ? _cooldownElapsed / _cooldown : 1; }
    float CoolDownDelay() const { return std::max(0.0f, _cooldown - _cooldownElapsed); }
    bool CanUse(bool checkRequiredStack = true) const;
    bool CheckRp() const;
    /// Whether it makes sense now, to a mind.
    bool CanUseByAi();
    /// Pays for it, and its cool-down begins.
    void Use();
    void Done();
    void Update(float seconds);
    /// Whether anything about it changes now because time passes.
    bool FeelsTime() const { return _alwaysFeelsTime || _cooldownElapsed < _cooldown || _gradationTimeOut > 0; }
    /// What acts by itself does so here, when all have acted: see SkillAuto.cpp.
    void LateUpdate();
    /// Whether it ever does something there.
    bool ActsUnbidden() const { return _actsByItself || _fillsRage; }
    /// Whether that takes that something has just happened to its owner.
    bool WaitsForEvents() const { return _waitsForEvents; }
    void InvalidateCooldown();
    void ReduceCooldown(float amount);
    /// How far it has loaded, and what it gives by itself: whoever makes its owner anew lets it go on there.
    struct Progress {
        float cooldown = 0, cooldownElapsed = 0;
        std::vector<float> stackCharges;
        std::vector<SkillConstraintDescr> selfCooltimes;
    };
    Progress GetProgress() const { return {_cooldown, _cooldownElapsed, _stackCharges, _autoSkillConstraintDescrs}; }
    void SetProgress(const Progress& former);
    /// While it plays, nobody's push ends it.
    bool HasCCImmuneWhenUse() const;
    bool AutoUseByAi = true;
    Vec3 PreviousSkillDirection;  // as its owner looked when it last began; zero before

    // ---- steps, of which each use plays the next: a combo, or what another skill or a summoning has made ready ----
    int32_t GradationReadyIdx() const { return _gradationReadyIdx; }  // -1: the first one plays next
    int32_t GradationUsedIdx() const { return _gradationUsedIdx; }
    void ReadyGradationIdx(int32_t index);
    /// In the middle of one.
    bool IsGradatingCombo() const;
    /// How much of the time is left in which its next step must come, from 1 to 0. 0 too where nothing runs out.
    float GradationTimeLeft() const;

    // ---- a time in which its owner may break it off ----
    void SetCancelable(AnimationStateType startState, AnimationStateType endState);
    bool IsCancelable() const { return _cancelableStartState != AnimationStateType::None; }
    void Cancel();

    // ---- what its owner's system tells it ----
    void OnAnimationStateChanged(AnimationStateType next);
    void OnStackChanged(ActorStackType type, bool added);

    // ---- hits ----
    /// What its operation does to each of them. Leaves those to whom it was done.
    void ExecuteAll(std::vector<IActor*>& targets, int32_t opIdx, const HitContext& context);
    /// `invoker`: who or what brings it; null: its owner.
    bool Execute(IActor& target, int32_t opIdx, const HitContext& context, IActor* invoker = nullptr);
    /// After a hit that has reached somebody: what comes of that for those around.
    void FollowHit(const HitSuccessInfo& info, Vec3 origin, Vec3 forward);
    /// Whom this use has hit already, by group.
    bool ContainsAppliedActor(int32_t group, const IActor& actor) const;
    void AddAppliedActor(int32_t group, IActor& actor) { _appliedActors.emplace_back(group, &actor); }
    /// Whom its present step is for, as it is aimed.
    TargetType TargetType() const;
    /// Whoever has it: the first thing that it does decides.
    static game::TargetType TargetTypeOf(const SkillData& skill);
    bool HasHealOrShieldOp() const;
    bool HasDefenceBuffOp() const, HasAttackBuffOp() const;
    const SkillOpDataGroup* OpGroup(int32_t opIdx) const;
    /// What comes when a group of its operations summons; null: nobody.
    const SkillSummonOpData* GetSummonOp(int32_t opIdx) const;

    /// What that operation, which acts by itself, still waits for; null: it doesn't.
    const SkillConstraintDescr* FindAutoSkillConstraint(int32_t opIdx) const;

    Event<Skill&> BeforeUse, SkillDone, GradationChanged;

private:
    void AdvanceGradation();
    void EndGradation(int32_t index);
    void ComboIsOver();
    void FollowSlaves();
    void UpdateStackCharges(float seconds);
    void SetReadyTimeStack(bool ready);
    void SetSkillTimeConditions(bool on);

    // ---- what acts by itself ----
    void LearnWhenToAct();
    size_t CheckSkillConstraints(const List<Ptr<SkillConstraint>>& constraints, bool automatic);
    bool Passes(const List<Ptr<SkillConstraint>>& constraints, int32_t opIdx, bool automatic, SkillConstraintCheckResult& result);
    bool MayActNow(const SkillConstraint& constraint) const;
    void UpdateSelfCooltimes(float seconds);
    void UseByItself();
    void RechargeRp();
    SkillConstraintDescr* GetAutoSkillConstraintDescr(int32_t opIdx);

    IActor& _body;
    const SkillData& _data;
    std::vector<AnimationStateType> _animations;  // of each gradation
    int32_t _level;
    float _cooldown = 0, _cooldownElapsed = 0;
    int32_t _gradationReadyIdx = -1, _gradationUsedIdx = -1;
    float _gradationTimeOut = 0;
    bool _addReadyTimeStackOnStart = false;
    std::vector<float> _stackCharges;  // seconds to the next of each
    AnimationStateType _cancelableStartState = AnimationStateType::None, _cancelableEndState = AnimationStateType::None;
    bool _actsByItself = false, _fillsRage = false, _waitsForEvents = false, _alwaysFeelsTime = false, _hasSelfCooltimes = false;
    std::vector<SkillConstraintDescr> _autoSkillConstraintDescrs;
    std::vector<SkillConstraintCheckResult> _constraintCheckResults;  // of the last check, kept for their room
    std::vector<std::pair<int32_t, Ref<IActor>>> _appliedActors;
    std::vector<ActorCmd*> _commands;  // empty; kept for its room
};

}  // namespace game
