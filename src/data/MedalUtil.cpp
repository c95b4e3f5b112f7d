/*
 * Orders packed medal numbers and works out which medals a set of ranks earns. GetAvailableMedals
 * takes each schema apart, finds the MedalData of its category, lets GetAvailableGrade turn the
 * rank into a grade and packs the result again with MedalUtil::Make. A lower grade number is the
 * better one in Sort, and -1 stands for no grade.
 */
#include "data/MedalUtil.h"

#include "data/AchievementRecords.h"
#include "data/Rows.h"
#include "engine/base/Sort.h"

namespace game {

void MedalUtil::Sort(List<int32_t>& medals, int32_t raceType) {
    const auto category = [](int32_t medal) { return MedalCategoryType(GetCategory(medal)); };
    const auto place = [&](int32_t medal) {
        const bool isHeros = raceType != -1 && category(medal) == MedalCategoryType::ActorRank && GetSubType(medal) == raceType;
        const int kind = category(medal) == MedalCategoryType::FlagPvp ? 0 : category(medal) == MedalCategoryType::SurvivalPvp ? 1 : 2;
        // Three criteria in one number: kind is at most 2 and the hero part 0 or 4, so both stay
        // below the 8 of one grade. In grade 1 the hero's own medal gets 10, a flag medal 12 and a
        // survival medal 13, while the hero's medal of grade 2 gets 18.
        return GetGrade(medal) * 8 + (isHeros ? 0 : 4) + kind;
    };
    engine::Sort(medals, [&](int32_t a, int32_t b) { return place(a) < place(b); });
}

const MedalData* MedalBalanceData::FindData(int32_t category) const { return FindRow(datas, &MedalData::category, category); }

List<int32_t> MedalBalanceData::GetAvailableMedals(int64_t tick, const List<Ptr<MedalSchema>>& schemas,
                                                   const List<int32_t>& excludes) const {
    List<int32_t> medals = Empty;
    for (const Ptr<MedalSchema>& schema : schemas) {
        // A medal still counts at the very tick at which it expires.
        if (!schema || schema->expires < tick || schema->rank < 1) continue;
        const int32_t category = MedalUtil::GetCategory(schema->type);
        const MedalData* data = excludes.Contains(category) ? nullptr : FindData(category);
        const int32_t grade = data ? data->GetAvailableGrade(schema->rank, false) : -1;
        // The grade inside schema->type is not read; the rank decides. A grade of -1 must not
        // reach Make, which would pack it as 255.
        if (grade >= 0) medals.push_back(MedalUtil::Make(category, MedalUtil::GetSubType(schema->type), grade));
    }
    return medals;
}

int32_t MedalData::GetAvailableGrade(int32_t rank, bool includeAll) const {
    const int32_t limit = rank <= 0 ? INT32_MAX : rank;
    // The first row that fits wins, so rows must run from the strictest reqRank to the loosest.
    // With 1, 10 and 100, rank 7 gets the second row's grade and rank 101 gets -1. A row of
    // reqRank -1 takes any rank when includeAll is set, so it belongs last.
    for (const Ptr<MedalGradeData>& row : grades)
        if (row && ((includeAll && row->reqRank == -1) || limit <= row->reqRank)) return row->grade;
    return -1;
}
const MedalGradeData* MedalData::FindGradeData(int32_t grade) const { return FindRow(grades, &MedalGradeData::grade, grade); }

}  // namespace game
