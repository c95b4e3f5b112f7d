/*
 * Holds the units of one condition and ends them by time, with their invoker, with a skill's step
 * or with a summoning. The update methods only report: damage due goes into ticks and the stacks
 * of ended units into finished, for the caller to apply. They share EndUnits for this, while
 * Remove drops units without reporting a stack.
 */
#include "battle/rules/actor/Condition.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {
namespace {

/// Seconds between two ticks of damage; below 0: it does none.
float TermOf(ActorConditionType type, const BattleBalanceData& rules) {
    switch (type) {
        case ActorConditionType::Bleeding:
            return rules.bleedingTerm;
        case ActorConditionType::Poisoning:
            return rules.poisoningTerm;
        case ActorConditionType::Burning:
            return rules.burningTerm;
        default:
            return -1;
    }
}

}  // namespace

const Condition::Unit& Condition::Add(IActor* invoker, ConditionKeepType keepType, int32_t keepValue, float value, int32_t tag,
                                      const KillBonusStack* finish) {
    Unit unit{.invoker = invoker, .keepType = keepType, .keepValue = keepValue, .value = value, .tag = tag};
    // 2500 becomes 2.5 s. A negative value gives a negative time, which marks the unit as endless
    // below.
    if (keepType == ConditionKeepType::OnTime) unit.keepTime = float(keepValue) / 1000;
    if (finish) unit.finish = *finish;
    unit.infiniteLife = unit.keepTime < 0;
    // A new 5 among 5 and 3 goes between them: behind its equal, before the first weaker one.
    const auto weaker = std::find_if(_units.begin(), _units.end(), [value](const Unit& other) { return other.value < value; });
    // The reference holds only until _units changes again.
    return *_units.insert(weaker, unit);
}
void Condition::Remove(const IActor* invoker, int32_t tag) {
    std::erase_if(_units, [=](const Unit& unit) { return unit.tag == tag && (!invoker || unit.invoker.Get() == invoker); });
}

template <class Ends>
void Condition::EndUnits(std::vector<Finished>& finished, Ends ends) {
    std::erase_if(_units, [&](Unit& unit) {
        if (!ends(unit)) return false;
        if (unit.finish.stackType != 0) finished.push_back({unit.invoker, unit.finish});
        return true;
    });
}

void Condition::Update(float seconds, std::vector<Tick>& ticks, std::vector<Finished>& finished) {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const float term = rules ? TermOf(_type, *rules) : -1;
    constexpr float Nearly = 0.001f;  // many small steps may fall short of a whole second: what is due at the end comes all the same
    EndUnits(finished, [&](Unit& unit) {
        bool ends = false;
        if (unit.keepType == ConditionKeepType::OnTime) {
            // Only units kept by time gather it, so with a term above 0 the others bring no ticks.
            unit.accumTime += seconds;
            if (!unit.infiniteLife) ends = (unit.keepTime -= seconds) <= 0;
        } else if (unit.keepType == ConditionKeepType::OnInvokerAlive) {
            // An invoker who no longer exists counts as dead.
            ends = !unit.invoker || unit.invoker->IsDead();
        }
        // With a term of 1 s and a life of 3 s, the third tick is due just as the unit ends; at
        // 0.9995 s gathered it still comes.
        if (term >= 0 && unit.accumTime >= (ends ? term - Nearly : term)) {  // one tick at most; the rest of the time counts for the next
            unit.accumTime -= term;
            ticks.push_back({_type, unit.invoker, unit.value});
            // Raised after the tick is reported: 100 with an increase of 0.1 does 100, then 110,
            // then 121. A term of 0 or more implies that rules isn't null.
            if (_type == ActorConditionType::Bleeding) unit.value += unit.value * rules->bleedingInc;
        }
        return ends;
    });
}
void Condition::UpdateByGradationDone(int32_t skillType, int32_t gradationIdx, std::vector<Finished>& finished) {
    constexpr int32_t SkillBits = 0xFFFFFF;
    EndUnits(finished, [=](const Unit& unit) {
        if (unit.keepType != ConditionKeepType::OnGradation || (unit.keepValue & SkillBits) != skillType) return false;
        // A keepValue of 0x02000064 means skill 100, step 2. The unsigned shift keeps 255 from
        // turning into -1. A gradationIdx of -1 ends the skill's units whatever their step.
        return gradationIdx == -1 || int32_t(uint32_t(unit.keepValue) >> 24) == gradationIdx;  // 255, any step, ends with the skill
    });
}
void Condition::UpdateBySlaveDied(int32_t summonId, std::vector<Finished>& finished) {
    EndUnits(finished, [=](const Unit& unit) { return unit.keepType == ConditionKeepType::OnSummon && unit.keepValue == summonId; });
}

float Condition::GetValue() const {
    float sum = 0;
    for (const Unit& unit : _units) sum += unit.value;
    return sum;
}
bool Condition::IsInvoker(const IActor* invoker) const {
    return std::any_of(_units.begin(), _units.end(), [=](const Unit& unit) { return unit.invoker.Get() == invoker; });
}
float Condition::GetKeepTime() const {
    // Units not kept by time count as 0 here.
    float longest = -1;
    for (const Unit& unit : _units) longest = std::max(longest, unit.keepTime);
    return longest;
}

}  // namespace game
