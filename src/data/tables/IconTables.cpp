/*
 * Finds sprite names by number. The general tables go through an index by type or by type and
 * subtype, with a default name as fallback, while medals are matched row by row on category and
 * grade.
 */
#include "data/tables/IconTables.h"

#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/MedalUtil.h"
#include "engine/record/Record.h"

namespace game {

RECORD(IconConfig, type, subType, spriteName)
RECORD(IconTableBase, defaultSpriteName, datas)

const IconTableBase::Index& IconTableBase::GetIndex() const {
    return index.Get([this] {
        Index made;
        for (size_t i = 0; i < datas.size(); ++i) {
            made.byType.Add(datas[i].type, int32_t(i));
            // Packs both numbers into one key, type in the upper 32 bits: type 2 with subtype 3
            // gives 8589934595. The cast to uint32_t keeps a negative subtype from spreading its
            // sign over the type. GetSpriteName must pack the same way.
            made.byBoth.Add(int64_t(datas[i].type) << 32 | uint32_t(datas[i].subType), int32_t(i));
        }
        return made;
    });
}
const String& IconTableBase::Name(const int32_t* row) const {
    return row && !datas[size_t(*row)].spriteName.empty() ? datas[size_t(*row)].spriteName : defaultSpriteName;
}
const String& IconTableBase::GetSpriteName(int32_t type) const { return Name(GetIndex().byType.Find(type)); }
const String& IconTableBase::GetSpriteName(int32_t type, int32_t subType) const {
    return Name(GetIndex().byBoth.Find(int64_t(type) << 32 | uint32_t(subType)));
}

RECORD(MedalIconConfig, category, grade, spriteName)
RECORD(MedalIconTable, configs)

String MedalIconTable::GetSpriteName(int32_t medalType) const {
    for (const MedalIconConfig& row : configs)
        if (row.category == MedalUtil::GetCategory(medalType) && row.grade == MedalUtil::GetGrade(medalType)) return row.spriteName;
    return nullptr;
}
String MedalIconTable::GetSpriteNameByActorRank(int32_t rank) const {
    constexpr int32_t category = int32_t(MedalCategoryType::ActorRank);
    const MedalBalanceData* medals = BalanceManager::GetMedalBalanceData();
    const MedalData* rule = medals ? medals->FindData(category) : nullptr;
    // Without medal data or a rule for this category the name is empty.
    return rule ? GetSpriteName(MedalUtil::Make(category, 0, rule->GetAvailableGrade(rank, true))) : String();
}

}  // namespace game
