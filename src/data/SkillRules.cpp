/*
 * Answers questions about the skill tables: finding rows, pricing level raises, choosing awakening
 * categories and testing whether a skill is unlocked. Most methods are const lookups over the
 * containers of SkillBalanceData, and several rest on FindSkillData, for which null means the
 * skill doesn't exist. AddSkillData is the one that changes the table. Failures are reported in
 * different ways, as null, -1 or an exception, so check which one applies before using a result.
 */
#include "data/SkillRecords.h"

#include <stdexcept>

#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"

namespace game {

const SkillData* SkillBalanceData::FindSkillData(int32_t skillType) const { return FindRow(skillDataMap, skillType); }
const HealMarkingData* SkillBalanceData::FindHealMarkingData(int32_t stackType) const { return FindRow(healMarkingDataMap, stackType); }
const DmgAddMarkingData* SkillBalanceData::FindDmgAddMarkingData(int32_t stackType) const {
    return FindRow(dmgAddMarkingDataMap, stackType);
}
const AwkSkillUnlockData* SkillBalanceData::FindAwkSkillUnlockData(int32_t sid) const {
    return FindRow(awkSkillUnlockDatas, &AwkSkillUnlockData::sid, sid);
}

// The race comes through RowOf and not from this record, so the answer depends on the race table
// as well. The -1 has to be told apart from 0, which is a valid answer for a known race.
int32_t SkillBalanceData::GetDefaultSkillLevel(int32_t raceType, int32_t skillType) const {
    const RaceData* race = RowOf::Race(raceType);
    if (!race) return -1;
    const RaceData_SkillData* skill = FindRow(race->actorSkillList, &RaceData_SkillData::skillType, skillType);
    return skill ? skill->level : 0;
}
// The level parameter is unnamed because the price doesn't depend on it: 1000 for each known
// skill.
int32_t SkillBalanceData::CalcUpgradeGold(int32_t skillType, int32_t) const { return FindSkillData(skillType) ? 1000 : -1; }

List<const SkillLevelUpCostData*> SkillBalanceData::FindActorSkillLevelUpCostDatas(int32_t level, int32_t count) const {
    const int64_t rows = int64_t(actorSkillLevelupCostDatas.size());
    // The sum is made in 64 bits, so a huge count can't wrap round to a negative number and pass
    // the test. With 10 rows, level 8 and count 2 give 10 and pass, reading rows 8 and 9; count 3
    // gives 11 and returns null. Level 10 is refused even for a count of 0.
    if (level < 0 || level >= rows || int64_t(level) + count > rows) return nullptr;
    // Starts as Empty and not as null, because null already means that the table is too short. A
    // count of 0 at a valid level thus gives an empty list.
    List<const SkillLevelUpCostData*> found = Empty;
    for (int32_t i = 0; i < count; ++i)
        if (const SkillLevelUpCostData* row = RowAt(actorSkillLevelupCostDatas, level + i)) found.push_back(row);
    return found;
}

const AwkSkillCategoryData* SkillBalanceData::FindAwkCategoryData(int32_t categoryType) const {
    return FindRow(awkSkillCategoryDatas, &AwkSkillCategoryData::type, categoryType);
}
const AwkSkillCategoryData* SkillBalanceData::FindAwkCategoryDataBySkillType(int32_t skillType) const {
    for (const Ptr<AwkSkillCategoryData>& category : awkSkillCategoryDatas)
        if (category->skillTypes.Contains(skillType)) return category.get();
    return nullptr;
}
// A category is kept as soon as one of its skills exists and lacks the Deactivate tag. The result
// keeps the table's order and points to the table's own rows. A category without skills is left
// out.
List<const AwkSkillCategoryData*> SkillBalanceData::MakeActivatedAwkSkillCategoryDatas() const {
    List<const AwkSkillCategoryData*> active = Empty;
    for (const Ptr<AwkSkillCategoryData>& category : awkSkillCategoryDatas) {
        for (const int32_t type : category->skillTypes) {
            const SkillData* skill = FindSkillData(type);
            // Unknown skill types are passed over like switched-off ones, and the search goes on
            // to the category's next skill.
            if (!skill || skill->HasTag(int32_t(SkillTagType::Deactivate))) continue;
            active.push_back(category.get());
            // Without this break, a category with two active skills would be added twice.
            break;
        }
    }
    return active;
}

void SkillBalanceData::AddSkillData(int32_t skillType, Ptr<SkillData> data) {
    // Must come before the move on the next line, after which data no longer holds the row. It
    // overwrites whatever type the row had, and data must not be null.
    data->type = skillType;
    if (!skillDataMap.Add(skillType, std::move(data))) throw std::runtime_error("two skills of type " + std::to_string(skillType));
}

bool SkillData::IsUnlocked(int32_t teamLevel, int32_t actorGrade, int32_t actorLevel) const {
    for (const Ptr<Tuple2>& condition : unlockConditions) {
        if (!condition) continue;
        // x chooses what is compared: 1 team level, 2 actor level, 3 actor grade. Another x gives
        // INT32_MAX, so such a condition doesn't block the skill. With conditions (1, 10) and (3,
        // 4), team level 12 passes the first, but grade 3 is below 4 and the skill stays locked.
        const int32_t has = condition->x == 1 ? teamLevel : condition->x == 2 ? actorLevel : condition->x == 3 ? actorGrade : INT32_MAX;
        if (has < condition->y) return false;
    }
    return true;
}

}  // namespace game
