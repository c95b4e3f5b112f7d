/*
 * Answers look-ups of units and skills by id and works out what levelling up costs. PostProcess
 * prepares the data first: it cleans and sorts the actions of each skill, then rebuilds the index
 * that the look-ups by race, skill and tier share. The searches for actions start from the indexed
 * skill and walk its sorted list. The level costs need no index; they come from adding up entries
 * of the tables by level in 64 bits and narrowing the result at the end.
 */
#include <algorithm>
#include <stdexcept>

#include "core/Numbers.h"
#include "data/ChessRecords.h"
#include "data/ChessSkillDataExtensions.h"
#include "data/Rows.h"
#include "engine/base/Sort.h"

// The duel's units, skills and levels. The league has a file of its own.

namespace game {

// Holds plain pointers to rows owned by the balance data, so it is valid only while those rows
// are.
struct ChessIndex {
    Dict<int32_t, const ChessRaceData*> races;
    Dict<int32_t, const ChessSkillData*> skills;
    Dict<int32_t, List<int32_t>> racesByTier;
};

const ChessIndex& ChessBalanceData::Index() const {
    return index.Get([this] {
        ChessIndex made;
        for (const Ptr<ChessRaceData>& race : raceDatas) {
            if (!race) continue;
            // Add reports whether the id was still free. The tier list is filled only after that
            // test, so a race appears in it once.
            if (!made.races.Add(race->race, race.get())) throw std::runtime_error("two chess units " + std::to_string(race->race));
            made.racesByTier[race->tier].push_back(race->race);
        }
        for (const Ptr<ChessSkillData>& skill : skillDatas) {
            if (!made.skills.Add(skill->type, skill.get())) throw std::runtime_error("two chess skills " + std::to_string(skill->type));
        }
        return made;
    });
}
void ChessBalanceData::PostProcess() {
    for (const Ptr<ChessSkillData>& skill : skillDatas) {
        // Nulls must go before the sort, since the comparison dereferences both rows, and the
        // later searches do the same.
        std::erase(skill->actionDatas, nullptr);
        // Both players' clients must come to the same order, so it is stable.
        Sort(skill->actionDatas, [](const auto& a, const auto& b) {
            return ChessSkillDataExtensions::GetPriority(*a) < ChessSkillDataExtensions::GetPriority(*b);
        });
    }
    // A look-up made before this call may already have built the index from older rows, so it is
    // dropped first.
    index.Drop();
    // The result is not used. Building it now makes a duplicate id throw while the data is being
    // prepared and not at some later look-up.
    Index();
}

const ChessRaceData* ChessBalanceData::FindChessRaceData(int32_t race) const { return Index().races.ValueOf(race); }
const ChessSkillData* ChessBalanceData::FindChessSkillData(int32_t skillType) const { return Index().skills.ValueOf(skillType); }
const List<int32_t>* ChessBalanceData::GetRacesByTier(int32_t tier) const { return Index().racesByTier.Find(tier); }
const List<Ptr<ChessSkillActionData>>* ChessBalanceData::FindChessSkillActionDataList(int32_t skillType) const {
    const ChessSkillData* skill = FindChessSkillData(skillType);
    return skill ? &skill->actionDatas : nullptr;
}

const ChessSkillActionData* ChessBalanceData::FindChessSkillActionData(int32_t skillType, ChessSkillTrigger trigger) const {
    const auto* actions = FindChessSkillActionDataList(skillType);
    return actions ? FindRow(*actions, &ChessSkillActionData::trigger, trigger) : nullptr;
}
// Trigger and action must match in the same row. A skill with Attack on TurnStart and AddEffect on
// Die does not contain AddEffect on TurnStart.
bool ChessBalanceData::ContainsAction(int32_t skillType, ChessSkillTrigger trigger, ChessSkillAction action) const {
    const auto* actions = FindChessSkillActionDataList(skillType);
    return actions &&
           std::any_of(actions->begin(), actions->end(), [&](const auto& a) { return a->trigger == trigger && a->action == action; });
}
// Rows with AddEffect share one priority and the sort is stable, so the first match is also the
// first in the data. The test by range lets super effects through as well, but no buffs or
// immunities.
const ChessSkillActionData* ChessBalanceData::GetPrimaryEnhanceActionData(int32_t skillType, ChessSkillTrigger trigger) const {
    if (const auto* actions = FindChessSkillActionDataList(skillType))
        for (const Ptr<ChessSkillActionData>& action : *actions)
            if (action->trigger == trigger && action->action == ChessSkillAction::AddEffect &&
                ChessEffectExtentions::IsEnhanceEffect(action->vEffect))
                return action.get();
    return nullptr;
}

const ChessSkillActionData* ChessSkillData::FindActionDataById(int32_t id) const {
    return FindRow(actionDatas, &ChessSkillActionData::id, id);
}

const ChessGotchaData* ChessBalanceData::FindChessGotchaData(int32_t id) const { return FindRow(gotchaDatas, &ChessGotchaData::id, id); }
const ChessActorRewardTicketData* ChessBalanceData::FindChessActorRewardTicketData(int32_t itemType) const {
    return FindRow(actorRewardTicketDatas, &ChessActorRewardTicketData::costItemType, itemType);
}

// ---- levels ----

int32_t ChessBalanceData::GetReqCardNumByLevel(int32_t level) const { return ValueNear(reqCardNumByLevel, int64_t(level) - 1); }
// Level 1 is entry 0. The level is widened before the subtraction, so even the lowest int32_t does
// not overflow.
int32_t ChessBalanceData::GetReqChessTokenByLevel(int32_t level) const { return ValueNear(reqChessTokenByLevel, int64_t(level) - 1); }
int32_t ChessBalanceData::GetAbilityDistByLevel(int32_t level) const { return ValueNear(abilityDistsByLevel, int64_t(level) - 1); }

namespace {

/// Levels outside the table cost what its ends do, however many they are.
int64_t SumOfLevels(const List<int32_t>& byLevel, int64_t from, int64_t count) {
    int64_t sum = 0;
    const int64_t size = int64_t(byLevel.size());
    // An empty table has no ends to repeat, and front() and back() must not be called on it.
    if (size == 0 || count <= 0) return 0;
    // Splits the levels into those below 1, those past the table and the rest. With the table {2,
    // 4, 8}, from 2 and count 4, the levels are 2 to 5: below is 0, above is 2, and the sum is 2 *
    // 8 + 4 + 8 = 28.
    const int64_t below = std::clamp<int64_t>(1 - from, 0, count), above = std::clamp<int64_t>(from + count - 1 - size, 0, count);
    sum = below * byLevel.front() + above * byLevel.back();
    // Only levels inside the table are walked, so a huge count costs no more steps than the table
    // has entries.
    for (int64_t level = std::max<int64_t>(from, 1); level < from + count && level <= size; ++level) sum += byLevel[size_t(level - 1)];
    return sum;
}

}  // namespace

int32_t ChessBalanceData::GetReqCardNumForMaxLevel(int32_t curLevel) const {
    // Takes the levels from curLevel up to the one before the maximum: from 7 with a maximum of 10
    // it adds the entries of 7, 8 and 9.
    return Saturated(SumOfLevels(reqCardNumByLevel, curLevel, int64_t(maxChessActorLevel) - curLevel));
}
bool ChessBalanceData::HasEnoughCardNumForMaxLevel(int32_t curLevel, int32_t curCardNum) const {
    // The level is tested first, so a unit at the maximum passes whatever its card count.
    return curLevel >= maxChessActorLevel || GetReqCardNumForMaxLevel(curLevel) <= curCardNum;
}
ChessBalanceData::LevelUpCosts ChessBalanceData::CalcLevelUpChessActorCosts(int32_t curLevel, int32_t incLevel) const {
    // Both sums cover the same levels. An incLevel of 0 or less costs nothing.
    return {Saturated(SumOfLevels(reqCardNumByLevel, curLevel, incLevel)),
            Saturated(SumOfLevels(reqChessTokenByLevel, curLevel, incLevel))};
}

int32_t ChessBalanceData::GetMaxPickNum() const {
    int64_t sum = 0;
    for (const int32_t picks : pickNumByOrder) sum += picks;
    // Half of all picks is one player's share: {1, 2, 2, 1} gives 6 / 2 = 3. An odd sum is rounded
    // down.
    return Saturated(sum / 2);
}

}  // namespace game
