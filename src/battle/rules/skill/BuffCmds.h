#pragma once

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/skill/SkillOperations.h"
#include "data/SkillRecords.h"

namespace game {

// What changes an actor for a while: abilities, conditions, stacks, cool-downs. Most of it comes from a skill's operations
// (SkillOperations.h).

/// Raises or lowers abilities: all that one group of a skill's operations gives one target.
class AddBuffCmd : public PooledCmd<AddBuffCmd, CmdArgType::AddBuff> {
public:
    static AddBuffCmd& Create(const SkillUse& use);
    void Add(const SkillAddBuffOpData& op) { _buffs.push_back(op); }
    void Travel(CmdArchive& archive) override;
    void Clear() {
        auto room = std::move(_buffs);
        PooledCmd::Clear();
        room.clear();
        _buffs = std::move(room);
    }

protected:
    void OnRun() override;

private:
    void RaiseMaxHp();

    Ref<IActor> _target;
    TargetType _targetType = TargetType::None;
    int32_t _skillType = 0, _skillLevel = 1, _maxTargetNo = -1;
    std::vector<SkillAddBuffOpData> _buffs;
    float _targetHp = 0, _targetMaxHp = 0;  // afterwards, by the server that decides; 0: this machine works them out
};

class RemoveBuffCmd : public PooledCmd<RemoveBuffCmd, CmdArgType::RemoveBuff> {
public:
    static RemoveBuffCmd& Create(const SkillUse& use);
    void Add(const SkillRemoveBuffOpData& op) { _buffs.push_back({op.abilityType, op.uniqueBuffId, op.checkInvoker}); }
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    struct Buff {
        int32_t abilityType = -1, uniqueBuffId = 0;
        bool checkInvoker = true;
    };
    Ref<IActor> _target;
    std::vector<Buff> _buffs;
};

class AddConditionCmd : public PooledCmd<AddConditionCmd, CmdArgType::AddCondition> {
public:
    struct Param {
        ActorConditionType type = ActorConditionType::None;
        float value = 1;
        ConditionKeepType keepType = ConditionKeepType::OnTime;
        float keepTime = std::numeric_limits<float>::max();  // seconds
        int32_t keepGradationIdx = -1;
        int32_t tag = -1;       // who takes it away names it
        KillBonusStack finish;  // what he gets when it ends
    };
    /// Null when the target shrugs it off, and then he is told so.
    static AddConditionCmd* Create(IActor& actor, IActor* invoker, IActor& target, int32_t skillType, const Param& param);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    int32_t KeepValue() const;

    Ref<IActor> _invoker, _target;
    int32_t _skillType = 0;
    Param _param;
};

class RemoveConditionCmd : public PooledCmd<RemoveConditionCmd, CmdArgType::RemoveCondition> {
public:
    static RemoveConditionCmd& Create(IActor& actor, IActor& target, ActorConditionType type, int32_t tag);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    ActorConditionType _type = ActorConditionType::None;
    int32_t _tag = -1;
};

/// Tells that somebody has shrugged a condition off.
class IgnoreConditionCmd : public PooledCmd<IgnoreConditionCmd, CmdArgType::IgnoreCondition> {
public:
    static IgnoreConditionCmd& Create(IActor& invoker, IActor& target, ActorConditionType type);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    ActorConditionType _type = ActorConditionType::None;
};

class ReduceCooldownCmd : public PooledCmd<ReduceCooldownCmd, CmdArgType::ReduceCooldown> {
public:
    /// Skill 0: all that have a button.
    static ReduceCooldownCmd& Create(IActor& actor, IActor& target, int32_t skillType, float amount);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    int32_t _skillType = 0;
    float _amount = 0;
};

/// Helps or weakens a whole side for as long as its giver lives.
class AddGlobalBuffCmd : public PooledCmd<AddGlobalBuffCmd, CmdArgType::AddGlobalBuff> {
public:
    static AddGlobalBuffCmd& Create(const SkillUse& use);
    void Add(const SkillAddGlobalBuffOpData& op);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    struct Buff {
        int32_t target = 0, value = 0;
    };
    /// All that a side has, by the server that decides.
    struct Side {
        struct Given {
            int32_t invoker = 0, value = 0;  // by the server's number; 0: whoever has cast this
        };
        int32_t teamFlag = 0;
        std::vector<Given> buffs;
    };
    std::vector<Buff> _buffs;
    std::vector<Side> _result;  // none: this machine works it out
};

}  // namespace game
