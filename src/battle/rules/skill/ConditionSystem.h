#pragma once

#include <memory>

#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/actor/Condition.h"

namespace game {

/// What an actor suffers from or enjoys: which conditions can join which, how long they stay, and what they do to him.
class ConditionSystem : public IConditionSystem {
public:
    void Init(IActor& actor) override;
    /// A condition that is there already is never renewed: it has to end first.
    bool Add(ActorConditionType type, IActor* invoker, float value, ConditionKeepType keepType, int32_t keepValue, int32_t tag,
             const KillBonusStack* finish) override;
    void RemoveAll() override;
    /// AllCC and AllAbnormal take every one of their kind.
    void Remove(ActorConditionType type, IActor* invoker, int32_t tag) override;
    bool Has(ActorConditionType type) const override;
    IActor* GetInvoker(ActorConditionType type) const override;
    float GetValue(ActorConditionType type) const override;
    bool CantMoveByConditions() const override;
    bool CantCommandActorByConditions() const override;
    bool CantExecuteSkillByConditions() const override;
    void ForEach(const Func<void(const Condition&)>& action) const override;

private:
    Condition* Find(ActorConditionType type) const;
    bool HasAny(std::initializer_list<ActorConditionType> types) const;
    bool HasByBirth(ActorConditionType type) const;
    float TransformConditionValue(const IActor* invoker, ActorConditionType type, float value) const;
    void UpdateByTime(float seconds);
    void OnAdded(IActor* invoker, ActorConditionType type, float duration);
    void OnRemoved(ActorConditionType type);
    void Drop(size_t index);
    void DropEmpty();
    void GiveFinishStacks();
    void RestartMind();

    IActor* _body = nullptr;
    std::vector<std::unique_ptr<Condition>> _conditions;  // in the order of coming
    std::vector<Condition::Tick> _ticks;
    std::vector<Condition::Finished> _finished;
};

}  // namespace game
