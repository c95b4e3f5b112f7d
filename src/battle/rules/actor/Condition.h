#pragma once

#include <vector>

#include "data/Enums.h"
#include "data/SkillRecords.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

struct ActorConditionTypeUtil {
    /// Takes the control over oneself away.
    static constexpr bool IsCC(ActorConditionType type) {
        return IsRemovableCC(type) || type == ActorConditionType::Limiting || type == ActorConditionType::Airborne;
    }
    static constexpr bool IsPureCC(ActorConditionType type) {
        using enum ActorConditionType;
        return type == Frozen || type == Down || type == Charm || type == Fear;
    }
    static constexpr bool IsRemovableCC(ActorConditionType type) {
        return IsPureCC(type) || type == ActorConditionType::Hold || type == ActorConditionType::Taunt;
    }
    static constexpr bool IsAbnormal(ActorConditionType type) {
        using enum ActorConditionType;
        return type == Silence || type == Blind || type == Bleeding || type == Poisoning;
    }
};

struct ActorConditionUtility {
    /// -1: in none. Only one condition of each of the first three categories can be there at a time.
    static constexpr int32_t GetCategoryNo(ActorConditionType type) {
        using enum ActorConditionType;
        if (type > Category1Begin && type < Category1End) return 1;
        if (type > Category2Begin && type < Category2End) return 2;
        if (type > Category3Begin && type < Category3End) return 3;
        return type > Category4Begin && type < Category4End ? 4 : -1;
    }
    static constexpr bool IsSameCategory(ActorConditionType a, ActorConditionType b) { return GetCategoryNo(a) == GetCategoryNo(b); }
};

/// One kind of condition on one actor: frozen, poisoned, hidden. Each who gave it has a unit of his own.
class Condition {
public:
    struct Unit {
        Ref<IActor> invoker;
        ConditionKeepType keepType = ConditionKeepType::OnTime;
        int32_t keepValue = 0;  // milliseconds, a skill's type with its step in the upper 8 bits, or a summoning's id
        float keepTime = 0;     // seconds left
        float value = 0;        // of damage over time: what each tick does
        float accumTime = 0;    // since the last tick
        bool infiniteLife = false;
        int32_t tag = 0;  // who takes it away names it
        KillBonusStack finish;
    };
    /// Damage that is due.
    struct Tick {
        ActorConditionType type;
        Ref<IActor> invoker;
        float value;
    };

    /// What its actor gets because one has run out.
    struct Finished {
        Ref<IActor> invoker;
        KillBonusStack stack;
    };

    explicit Condition(ActorConditionType type) : _type(type) {}
    ActorConditionType Type() const { return _type; }
    const Unit& Add(IActor* invoker, ConditionKeepType keepType, int32_t keepValue, float value, int32_t tag,
                    const KillBonusStack* finish = nullptr);
    /// Of that invoker, or with null of anybody.
    void Remove(const IActor* invoker, int32_t tag);

    // Each ends the units whose time has come.
    void Update(float seconds, std::vector<Tick>& ticks, std::vector<Finished>& finished);
    void UpdateByGradationDone(int32_t skillType, int32_t gradationIdx, std::vector<Finished>& finished);
    void UpdateBySlaveDied(int32_t summonId, std::vector<Finished>& finished);

    IActor* GetInvoker() const { return _units.empty() ? nullptr : _units.front().invoker.Get(); }
    float GetValue() const;
    bool IsInvoker(const IActor* invoker) const;
    int GetUnitCount() const { return int(_units.size()); }
    float GetKeepTime() const;  // the longest; -1 without units

private:
    template <class Ends>
    void EndUnits(std::vector<Finished>& finished, Ends ends);

    ActorConditionType _type;
    std::vector<Unit> _units;  // the strongest first
};

}  // namespace game
