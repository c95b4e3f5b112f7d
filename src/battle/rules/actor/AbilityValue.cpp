/*
 * Sums up what buffs add to abilities. Merge packs the buffs of a whole side into one entry for
 * each ability, while DynamicValue keeps a list of units that events add, change and remove. The
 * Update methods report whether a unit changed or went, but the totals stay as they were until
 * Calc sums the units anew. Callers therefore have to run Calc after a change before they read
 * Point and its like.
 */
#include "battle/rules/actor/AbilityValue.h"

#include <algorithm>

#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {

List<int32_t> GlobalBuffUtil::Merge(const List<int32_t>& globalBuffOps) {
    if (globalBuffOps.empty()) return globalBuffOps;
    std::vector<std::pair<ActorAbilityType, float>> sums;
    const auto add = [&sums](ActorAbilityType type, float amount) {
        for (auto& [known, sum] : sums)
            if (known == type) {
                sum += amount;
                return;
            }
        sums.emplace_back(type, amount);
    };
    using enum ActorAbilityType;
    for (const int32_t op : globalBuffOps) {
        const auto type = ActorAbilityType(ExtraBuffOpUtil::GetAbilityType(op));
        const float amount = ExtraBuffOpUtil::GetAbilityAmount(op);
        // Split into the physical and the magical half before summing, so that both meet the
        // single buffs of the same ability and its limits apply to the whole.
        if (type == AllDefRate || type == AllAtkRate) {
            add(type == AllDefRate ? PhyDefRate : PhyAtkRate, amount);
            add(type == AllDefRate ? MagDefRate : MagAtkRate, amount);
        } else {
            add(type, amount);
        }
    }
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    List<int32_t> merged = Empty;
    for (auto [type, sum] : sums) {
        // Sums are limited, not single buffs: 30 and 40 under limits of -50 and 50 give 50. An
        // ability without a row keeps its sum.
        if (const Ptr<Tuple2f>* limit = rules ? rules->abilityValueLimitInGlobalBuff.At(int32_t(type)) : nullptr; limit && *limit)
            sum = sum > (*limit)->y ? (*limit)->y : std::max(sum, (*limit)->x);
        merged.push_back(ExtraBuffOpUtil::MakeOpVal(int32_t(type), sum));
    }
    return merged;
}

float DynamicValue::Unit::WithoutSubtraction() const {
    // With val 10, 2 for each stack and 3 stacks this gives 16. While required stacks are lacking
    // it gives 0, but the unit stays and can count again.
    return reqStackType != 0 && notEnoughReqStack ? 0 : val + valIncByStack * float(curStackCount);
}
float DynamicValue::Unit::Current() const { return reqStackType != 0 && notEnoughReqStack ? 0 : WithoutSubtraction() - subtractVal; }

bool DynamicValue::Add(const Buff& buff, BuffFlag flag) {
    const bool global = UniqueBuffIdUtil::IsGlobalUniqueBuffId(buff.uniqueBuffId);
    Unit* unit = nullptr;
    // Id 0 marks a buff that isn't unique, so each one becomes a unit of its own. Other ids are
    // kept apart by invoker unless they are global.
    if (buff.uniqueBuffId != 0)
        for (Unit& known : units)
            if (known.uniqueBuffId == buff.uniqueBuffId && (global || known.invoker == buff.invoker)) {
                unit = &known;
                break;
            }
    if (unit && flag == BuffFlag::DontRenewUniqueBuff) return false;
    if (!unit) {
        units.push_back({});
        unit = &units.back();
    }
    // Only the Buff part is copied over; subtractVal and curStackCount belong to Unit and stay.
    static_cast<Buff&>(*unit) = buff;  // a renewed one keeps what it has absorbed
    if (global) unit->invoker = nullptr;
    // From milliseconds to seconds, 2500 becoming 2.5. Renewing starts the time again.
    if (buff.keepType == SkillKeepType::OnTime) unit->keepTime = float(buff.keepValue) / 1000;
    return true;
}

template <class Test>
bool DynamicValue::RemoveWhere(Test test) {
    const size_t before = units.size();
    std::erase_if(units, test);
    return units.size() != before;
}

void DynamicValue::Remove(int32_t uniqueBuffId, const IActor* invoker, bool checkInvoker) {
    // Add has cleared the invoker of global buffs, so comparing it would never find them.
    const bool anyInvoker = !checkInvoker || UniqueBuffIdUtil::IsGlobalUniqueBuffId(uniqueBuffId);
    RemoveWhere([&](const Unit& unit) {
        const bool isMeant = uniqueBuffId != 0 ? unit.uniqueBuffId == uniqueBuffId : unit.WithoutSubtraction() > 0;
        return isMeant && (anyInvoker || unit.invoker.Get() == invoker);
    });
}
bool DynamicValue::HasUniqueBuff(int32_t uniqueBuffId) const {
    for (const Unit& unit : units)
        if (unit.uniqueBuffId == uniqueBuffId) return true;
    return false;
}
// Clears the static value and extraVal too, so the next Calc needs the static value given again.
void DynamicValue::Reset() { *this = {}; }

bool DynamicValue::UpdateByTime(float seconds) {
    // Units whose time is 0 from the start are without end and skipped; the others are counted
    // down within the test itself.
    return RemoveWhere(
        [&](Unit& unit) { return unit.keepType == SkillKeepType::OnTime && unit.keepTime > 0 && (unit.keepTime -= seconds) <= 0; });
}
bool DynamicValue::UpdateByEvent(SkillKeepType keepType, int32_t count) {
    // A keepValue of 3 with a count of 1 lasts until the third event; one of 0 or less isn't used
    // up by events.
    return RemoveWhere([&](Unit& unit) { return unit.keepType == keepType && unit.keepValue > 0 && (unit.keepValue -= count) < 1; });
}
bool DynamicValue::UpdateByStack(int32_t stackType, int32_t stackCount) {
    bool changed = false;
    for (Unit& unit : units) {
        if (unit.reqStackType != 0 && unit.reqStackType == stackType) {
            const bool lacked = std::exchange(unit.notEnoughReqStack, stackCount < unit.reqStackCnt);
            changed |= lacked != unit.notEnoughReqStack;
        }
        if (unit.refStackType != 0 && unit.refStackType == stackType) {
            // A maxStackCount of -1 sets no limit; with 5, eight stacks count as five.
            const int32_t counted = unit.maxStackCount != -1 ? std::min(unit.maxStackCount, stackCount) : stackCount;
            changed |= std::exchange(unit.curStackCount, counted) != counted;
        }
    }
    const bool removed = RemoveWhere(
        [&](const Unit& unit) { return unit.keepType == SkillKeepType::OnStackExists && stackCount < 1 && unit.keepValue == stackType; });
    return changed || removed;
}
bool DynamicValue::UpdateByGradationDone(int32_t skillType, int32_t gradationIdx) {
    return RemoveWhere([&](const Unit& unit) {
        // The mask undoes the sign that the shift carries along: a step of 255 makes keepValue
        // negative and would otherwise read as -1. 0x02000064 means step 2 of skill type 100.
        const int32_t step = unit.keepValue >> 24 & 0xFF;
        // An index of -1 ends the units of all steps of the skill; a unit with step 255 goes only
        // then.
        return unit.keepType == SkillKeepType::OnGradation && (unit.keepValue & 0xFFFFFF) == skillType &&
               (gradationIdx == -1 || gradationIdx == (step == 255 ? -1 : step));
    });
}
bool DynamicValue::UpdateBySlaveDied(int32_t summonId) {
    return RemoveWhere([&](const Unit& unit) { return unit.keepType == SkillKeepType::OnSummon && unit.keepValue == summonId; });
}

float DynamicValue::AddSubstractVal(float val, bool simulate) {
    // Units are added at the back, so this starts with the newest. A blow of 35 against an older
    // 30 and a newer 20 takes 20, then 15, and returns 0.
    for (size_t i = units.size(); i-- > 0 && val > 0;) {
        const float holds = units[i].Current(), taken = std::min(val, holds);
        if (!simulate) units[i].subtractVal += taken;
        val -= taken;
    }
    if (!simulate) RemoveWhere([](const Unit& unit) { return unit.Current() <= 0; });
    return val;
}

float DynamicValue::Calc(float value) {
    staticVal = value;
    return Calc();
}
float DynamicValue::Calc() {
    // Built up from nothing each time, so rounding errors don't gather over a long battle.
    dynamicVal = dynamicValNotSubtracted = dynamicValOnlyLimitedTime = 0;
    for (const Unit& unit : units) {
        dynamicVal += unit.Current();
        dynamicValNotSubtracted += unit.WithoutSubtraction();
        if (unit.IsLimited()) dynamicValOnlyLimitedTime += unit.Current();
    }
    // The result includes the static value and extraVal, whereas Point gives the units' share
    // alone.
    return staticVal + dynamicVal + extraVal;
}

}  // namespace game
