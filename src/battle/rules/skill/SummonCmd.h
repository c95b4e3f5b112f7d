#pragma once

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/skill/ActionArg.h"
#include "engine/base/Hook.h"

namespace game {

class Character;

/// Brings others who fight for whoever calls them, for a while: who, how many and how strong stands in an operation of the skill.
class SummonCmd : public PooledCmd<SummonCmd, CmdArgType::Summon> {
public:
    struct Param {
        int32_t opIdx = 0;
        int32_t selfOpIdx = -1;  // done to the master for each who comes
        Vec3 pos;
        std::optional<float> range;  // they stand on a circle of that radius
        bool allowOverlap = false;
        const ActionArg::Header* refArg = nullptr;  // of which action
    };
    /// Null when the skill summons nobody there.
    static SummonCmd* Create(IActor& actor, const Skill& skill, const Param& param);
    void Travel(CmdArchive& archive) override;
    void Clear();

    /// Makes one who fights for a master, for so many seconds. Null when there is no model for him.
    static inline Hook<Character*(IActor& master, int32_t raceType, int32_t costumeType, int32_t level, float duration, Vec3 pos,
                                  Vec3 lookPos, AnimationStateType startState, const List<int32_t>& extraBuffOps)>
        createSlave{"SummonCmd::createSlave", "whoever makes fighters"};

protected:
    void OnRun() override;

private:
    /// How those look who come, as the action has it.
    struct Arrival {
        AnimationStateType startState = AnimationStateType::Appear1;
        String effectPath = Empty;
        int32_t rimType = 0;
        float rimDuration = 0;
        Color rimColor{0, 0, 0, 0};
        void Show(IActor& slave) const;
    };
    Arrival ArrivalOf(const IActor& master) const;
    /// What the skill lends them. A server that has brought them has counted their health already.
    List<int32_t> BuffsFor(const Skill& skill, bool withHealth) const;

    void WorkOutHealth(const Skill& skill);
    void BindSlaves(IActor& master, Skill& skill, const Arrival& arrival, int32_t summonId) const;
    static void ServeSelf(IActor& master, Skill& skill, int32_t opIdx);
    Vec3 FreePlace(const IActor& master, Vec3 wanted, bool allowOverlap) const;

    String _argKey = Empty;
    int32_t _skillType = 0, _opIdx = 0, _selfOpIdx = -1;
    int32_t _raceType = 0, _level = 1, _maxSummonCount = 0, _costume = 0;
    int32_t _grade = 1, _maxHp = 0, _maxMp = 0;
    float _duration = 0;
    std::vector<Vec3> _posList, _dirList;
    std::vector<Ref<IActor>> _slaves;  // whom a server has brought in their place
};

/// Sends one of them away.
class UnsummonCmd : public PooledCmd<UnsummonCmd, CmdArgType::Unsummon> {
public:
    static UnsummonCmd& Create(IActor& actor, IActor& target);
    void Travel(CmdArchive& archive) override { archive.Field("target", _target); }

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
};

}  // namespace game
