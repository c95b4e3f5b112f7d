/*
 * Decides which pages of a notebook a battle completes. The battle's results arrive in one
 * HuntersNotebookCheckParam; each condition picks a value from it by type, compares it with its
 * own number, and a page is complete when none of its conditions fails. A value of -1 stands for
 * something that is not counted and fails the condition whatever the comparison.
 */
#include "data/HuntersNotebook.h"

#include "data/Rows.h"

namespace game {

// The three types with counts per key, KillCount, ConditionCount and AttackedCount, look up
// `condition` in their dictionaries; the other types ignore it. KillCount therefore doesn't read
// the single killCount field.
int32_t HuntersNotebookCheckParam::GetValue(HuntersNotebookConditionType type, int32_t condition) const {
    using enum HuntersNotebookConditionType;
    switch (type) {
        case Difficulty:
            // Only the low byte of gameType is the difficulty: 0x0203 gives 3.
            return gameType & 0xFF;
        case WarriorCount:
            return warriorCount;
        case SupporterCount:
            return supporterCount;
        case SpecialistCount:
            return specialistCount;
        case AssassinCount:
            return assassinCount;
        case MaleCount:
            return maleCount;
        case FemaleCount:
            return femaleCount;
        case MercenaryCount:
            return mercenaryCount;
        case ClearCount:
            return clearCount;
        case HelpCount:
            return helpCount;
        case BonusScore:
            return bonusScore;
        case ClearTime:
            return clearTime;
        case TotalHealedCount:
            return totalHealedCount;
        case TotalAttackedCount:
            return totalAttackedCount;
        case TotalEvadeCount:
            return totalEvadeCount;
        case TotalCriticalCount:
            return totalCriticalCount;
        case TotalShoveCount:
            return totalShoveCount;
        case TotalDownCount:
            return totalDownCount;
        case TotalDamageDealt:
            return totalDamageDealt;
        case TotalDamageTaken:
            return totalDamageTaken;
        case TotalHeal:
            return totalHeal;
        case KillCount:
            return killCounts.ValueOf(condition);
        case ConditionCount:
            return conditionCounts.ValueOf(condition);
        case AttackedCount:
            return attackedCounts.ValueOf(condition);
        case MaxDamageDealt:
            return maxDamageDealt;
        default:
            return -1;
    }
}

bool HuntersNotebookConditionData::Check(const HuntersNotebookCheckParam& param) const {
    const int32_t value = param.GetValue(HuntersNotebookConditionType(type), condition);
    // Has to come before the comparison. Otherwise an uncounted value of -1 would pass tests such
    // as "less than 5" or "not equal to 0".
    if (value < 0) return false;
    switch (HuntersNotebookConditionData_Operation(op)) {
        using enum HuntersNotebookConditionData_Operation;
        case EqualTo:
            return value == compareTo;
        case NotEqualTo:
            return value != compareTo;
        case LessThan:
            return value < compareTo;
        case LessThanOrEqualTo:
            return value <= compareTo;
        case GreaterThanOrEqualTo:
            return value >= compareTo;
        case GreaterThan:
            return value > compareTo;
    }
    // Reached when op is none of the listed operations, so an unknown operation fails the
    // condition.
    return false;
}

// Stops at the first condition that fails. Null conditions are skipped, and a page without
// conditions can be completed by any battle.
bool HuntersNotebookPageData::CanComplete(const HuntersNotebookCheckParam& param) const {
    for (const Ptr<HuntersNotebookConditionData>& condition : conditions)
        if (condition && !condition->Check(param)) return false;
    return true;
}

const HuntersNotebookData* HuntersNotebookBalanceData::Find(int32_t type) const { return FindRow(list, &HuntersNotebookData::type, type); }
const HuntersNotebookPageData* HuntersNotebookData::Find(int32_t page) const {
    return FindRow(pages, &HuntersNotebookPageData::page, page);
}
// Returns page numbers, not positions in the list, in the order in which the pages are stored.
// Find(page) takes the same numbers.
List<int32_t> HuntersNotebookData::GetPagesThatCanBeComplete(const HuntersNotebookCheckParam& param) const {
    List<int32_t> numbers = Empty;
    for (const Ptr<HuntersNotebookPageData>& page : pages)
        if (page->CanComplete(param)) numbers.push_back(page->page);
    return numbers;
}

}  // namespace game
