#pragma once

#include <span>

#include "data/Enums.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/SkillRecords.h"
#include "engine/base/List.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

struct UniqueBuffIdUtil {
    /// One for each ability, whoever gives it.
    static constexpr bool IsGlobalUniqueBuffId(int32_t id) { return id > 999999 || id < -999999; }
};

struct GlobalBuffUtil {
    /// Buffs of a whole side summed by ability, each within its limits.
    static List<int32_t> Merge(const List<int32_t>& globalBuffOps);
};

/// What equipment, skills or food give, worked out once.
struct StaticValue {
    float point = 0, percent = 0;
};

/// What buffs give during a battle, on top of an ability's static value.
class DynamicValue {
public:
    struct Buff {
        int32_t reqStackType = 0, reqStackCnt = 0;  // counts only while there are so many stacks
        int32_t uniqueBuffId = 0;
        float val = 0, valIncByStack = 0;
        int32_t refStackType = 0, maxStackCount = -1;  // whose stacks raise it, and how many of them count
        /// How long it lasts. What keepValue says differs: milliseconds (0 or less: without end), attacks, hits taken, a skill's type in 24
        /// bits with its step above them, a summoning's id, or a type of stacks.
        SkillKeepType keepType = SkillKeepType::OnTime;
        int32_t keepValue = 0;
        Ref<const IActor> invoker = nullptr;
        bool notEnoughReqStack = false;
    };
    /// False when the buff is there already and isn't to be renewed. Calc comes next.
    bool Add(const Buff& buff, BuffFlag flag);
    /// Id 0 removes all that helps, or all of that invoker; what hinders stays with whoever has it.
    void Remove(int32_t uniqueBuffId, const IActor* invoker, bool checkInvoker);
    bool HasUniqueBuff(int32_t uniqueBuffId) const;
    void Reset();
    bool HasBuffs() const { return !units.empty(); }

    // Each true when the value may have changed.
    bool UpdateByTime(float seconds);
    bool UpdateByEvent(SkillKeepType keepType, int32_t count);
    bool UpdateByStack(int32_t stackType, int32_t stackCount);
    bool UpdateByGradationDone(int32_t skillType, int32_t gradationIdx);
    bool UpdateBySlaveDied(int32_t summonId);

    /// Shields take a blow, the newest first; gives what went through. With `simulate` nothing changes.
    float AddSubstractVal(float val, bool simulate);

    float Calc(float staticVal);
    float Calc();  // with the last static value
    float Point() const { return dynamicVal; }
    float PointNotSubtracted() const { return dynamicValNotSubtracted; }
    float PointOnlyLimitedTime() const { return dynamicValOnlyLimitedTime; }

    float extraVal = 0;  // from packed buffs

private:
    struct Unit : Buff {
        float keepTime = 0, subtractVal = 0;
        int32_t curStackCount = 0;
        float WithoutSubtraction() const;
        float Current() const;
        bool IsLimited() const { return keepType != SkillKeepType::OnTime || keepTime > 0; }
    };
    template <class Test>
    bool RemoveWhere(Test test);

    List<Unit> units = Empty;
    float staticVal = 0;
    float dynamicVal = 0, dynamicValNotSubtracted = 0, dynamicValOnlyLimitedTime = 0;
};

}  // namespace game
