#pragma once

#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/mind/Brain.h"

namespace game {

/// Thinks for one actor: a brain that knows whom to fight, and a tree that knows what to do about it.
class AISystem : public IAISystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override;
    float RunningTime() const override { return _runningTime; }
    void Restart() override;
    game::BehaviorTree* BehaviorTree() const override { return _tree.get(); }
    game::Brain* Brain() const override { return _brain.get(); }
    void ChangeAIType(int32_t type) override;
    void ChangeBehaviorTree(const String& name) override;

    IActor* GetTarget(bool includeLockOnTarget) const override { return _brain ? _brain->GetTarget(includeLockOnTarget) : nullptr; }
    IActor* GetNearestTarget(Vec3 from) const override { return _brain ? _brain->GetNearestTarget(from) : nullptr; }
    IActor* GetLockOnTarget() const override { return _brain ? _brain->GetLockOnTarget() : nullptr; }
    bool SetLockOnTarget(IActor* target) override { return _brain && _brain->SetLockOnTarget(target); }
    void ResetTarget(bool includeLockOnTarget) override;
    int32_t TargetFlag() const override { return _brain ? _brain->TargetFlag : 0; }
    void SetTargetFlag(int32_t flags) override {
        if (_brain) _brain->TargetFlag = flags;
    }
    IActor* GetAggroTarget() const override { return _brain ? _brain->GetAggroTarget() : nullptr; }
    int TargeterCount() const override { return _brain ? int(_brain->Targeters().size()) : 0; }
    int MeleeTargeterCount() const override { return _brain ? _brain->MeleeTargeterCount() : 0; }
    void AddTargeter(IActor& actor) override;
    void RemoveTargeter(IActor& actor) override;
    int GetAggroPoint(const IActor& actor) const override { return _brain ? _brain->GetAggroPoint(actor) : 0; }
    void ClearAllAggros() override {
        if (_brain) _brain->ClearAllAggros();
    }
    int GetFriendCount() const override { return _brain ? _brain->GetFriendCount() : 0; }
    void SetForbidTargeting(float seconds) override {
        if (_brain) _brain->SetForbidTargeting(seconds);
    }
    bool ForbidTargeting() const override { return _brain && _brain->ForbidTargeting(); }
    bool CanFallback() const override { return _brain && _brain->CanFallback(); }
    void SetFallbackDelay() override {
        if (_brain) _brain->SetFallbackDelay();
    }
    Vec3 GetFormationPosition(bool towardsEnemies) const override;

    /// What it will do as soon as it can. A second one waits for the first.
    void ReserveAction(AnimationStateType state, const ActionTarget& target) override;
    void CancelReservedAction(bool current, bool next) override;
    bool HasReservedAction(bool current, bool next) const override;
    struct Reserved {
        AnimationStateType state = AnimationStateType::None;
        ActionTarget target;
    };
    Reserved& CurrentReserved() { return _reserved; }
    /// The present one is done, or can't be.
    void EndReserved() { _reserved = std::exchange(_nextReserved, {}); }

private:
    void Update(float seconds);

    IActor* _body = nullptr;
    std::unique_ptr<game::Brain> _brain;
    std::unique_ptr<game::BehaviorTree> _tree, _nextTree;
    Reserved _reserved, _nextReserved;
    float _runningTime = 0;
    bool _enabled = true, _isThinking = false, _restarts = false;
};

}  // namespace game
