#include "battle/rules/skill/Skill.h"

#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/HealCmd.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {

Skill::Skill(IActor& body, const SkillData& data, int32_t level) : _body(body), _data(data), _level(level) {
    for (const String& name : data.animationTypes) _animations.push_back(AnimationStateUtility::Parse(name.View()));
    if (HasTag(SkillTagType::StartWithCooltime)) InvalidateCooldown();
}

bool Skill::IsActiveSlot() const {
    return !HasTag(SkillTagType::DefaultSlot) && !HasTag(SkillTagType::PassiveSlot) && !HasTag(SkillTagType::SpecialSlot);
}

// ---- animations ----

AnimationStateType Skill::AnimationOf(int32_t gradation) const {
    return _animations.empty() ? AnimationStateType::None : _animations[size_t(std::max(0, gradation)) % _animations.size()];
}
bool Skill::Plays(AnimationStateType state) const { return std::find(_animations.begin(), _animations.end(), state) != _animations.end(); }
float Skill::GetActionRange() const {
    const RuntimeActionData* data = _body.ActionSystem().ActionData();
    return data ? data->GetMaxActionRange(NextAnimation()) : 0;
}

// ---- readiness ----

bool Skill::CanUse() const {
    constexpr float Half = 0.5f;
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    if (_body.IsDead() || _level < 1 || _body.CurMp() < _data.mpCost) return false;
    if (rules && HasTag(SkillTagType::Rage) && _body.CurRp() < float(rules->rpCostForRage)) return false;
    return CoolDownGauge() >= (_body.AIHalfCoolDown ? Half : 1);
}

void Skill::InvalidateCooldown() {
    _cooldownElapsed = 0;
    const bool isMidCombo = _data.maxGradation > 1 && _gradationReadyIdx >= 0 && _gradationReadyIdx < _data.maxGradation - 1 &&
                            _data.gradationType == int32_t(SkillGradationType::Combo);
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const float most = rules ? rules->maxCooltimeReductionRate : 0;
    const float shorter = Clamp(_body.Parameter().GetFinalAbility(ActorAbilityType::CooltimeReductionRate), 0, most);
    _cooldown = isMidCombo ? 0 : HasTag(SkillTagType::SpecialSlot) ? _data.cooldown : _data.cooldown * std::max(1.0f, 100 - shorter) / 100;
}

void Skill::Use() {
    PreviousSkillDirection = _body.Forward();
    _body.SetCurMp(std::max(0.0f, _body.CurMp() - _data.mpCost));
    if (const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData(); rules && HasTag(SkillTagType::Rage))
        _body.SetCurRp(std::max(0.0f, _body.CurRp() - float(rules->rpCostForRage)));
    if (_data.maxGradation > 1) {
        _gradationUsedIdx = _gradationReadyIdx = (_gradationReadyIdx + 1) % _data.maxGradation;
        const bool isLast = _gradationReadyIdx == _data.maxGradation - 1;
        _gradationTimeOut =
            isLast || size_t(_gradationReadyIdx) >= _data.gradationTimeOut.size() ? 0 : _data.gradationTimeOut[size_t(_gradationReadyIdx)];
        GradationChanged(*this);
    }
    InvalidateCooldown();
    _appliedActors.clear();
    _body.Events().SkillUse(_body, *this);
    if (IsInstantSlot()) Done();
}

void Skill::Done() {
    SkillDone(*this);
    if (_data.maxGradation > 1 && _gradationReadyIdx >= _data.maxGradation - 1) _body.Events().SkillGradationDone(_body, *this, -1);
}

void Skill::Update(float seconds) {
    if (_cooldownElapsed < _cooldown) _cooldownElapsed = std::min(_cooldown, _cooldownElapsed + seconds);
    if (_gradationTimeOut <= 0 || (_gradationTimeOut -= seconds) > 0) return;
    // A combo that nobody went on with begins again, and has to be waited for.
    _gradationTimeOut = 0;
    _gradationReadyIdx = _gradationUsedIdx = -1;
    _body.Events().SkillGradationDone(_body, *this, -1);
    GradationChanged(*this);
    InvalidateCooldown();
}

// ---- hits ----

bool Skill::Heals() const {
    return std::any_of(_data.opGroups.begin(), _data.opGroups.end(), [](const auto& group) { return group && !group->healOp.empty(); });
}
TargetType Skill::TargetType() const {
    for (const auto& group : _data.opGroups) {
        if (!group) continue;
        if (!group->damageOp.empty()) return game::TargetType::Enemy;
        for (const auto& op : group->healOp) return game::TargetType(op->requireTargetType);
        for (const auto& op : group->addBuffOp) return game::TargetType(op->requireTargetType);
    }
    return game::TargetType::Enemy;
}

bool Skill::ContainsAppliedActor(int32_t group, const IActor& actor) const {
    return std::any_of(_appliedActors.begin(), _appliedActors.end(),
                       [&](const auto& known) { return known.first == group && known.second.Get() == &actor; });
}

bool Skill::CheckRequirements(const SkillOpData& op, const IActor& target) const {
    if (target.IsDead() || !ActorExtensions::CheckTargetType(_body, target, game::TargetType(op.requireTargetType))) return false;
    const int32_t step = std::max(0, _gradationUsedIdx);
    return op.gradationIdx < 0 || op.gradationIdx == step;
}

bool Skill::Execute(IActor& target, int32_t opIdx, const HitContext& context) {
    if (opIdx < 0 || size_t(opIdx) >= _data.opGroups.size() || !_data.opGroups[size_t(opIdx)] || target.IsDead() || target.IsTrap())
        return false;
    const SkillOpDataGroup& group = *_data.opGroups[size_t(opIdx)];
    std::vector<ActorCmd*> commands;  // all are worked out before the first one changes anything
    for (const auto& op : group.damageOp)
        if (op && CheckRequirements(*op, target)) DamageCmd::Create(commands, *this, target, *op, context);
    for (const auto& op : group.healOp)
        if (op && CheckRequirements(*op, target)) HealCmd::Create(commands, *this, target, *op);
    for (const auto& op : group.addBuffOp)
        if (op && CheckRequirements(*op, target)) AddBuffCmd::Create(commands, *this, target, *op);
    for (ActorCmd* command : commands) _body.Exec(command);
    return true;
}

std::vector<IActor*> Skill::ExecuteAll(const std::vector<IActor*>& targets, int32_t opIdx, int32_t maxTargetNo, const HitContext& context) {
    std::vector<IActor*> reached;
    for (IActor* target : targets) {
        if (maxTargetNo >= 1 && reached.size() >= size_t(maxTargetNo)) break;
        if (Execute(*target, opIdx, context)) reached.push_back(target);
    }
    return reached;
}

}  // namespace game
