/*
 * Implements the lookups over the draw rows, the checks for adding a draw, and the translation
 * between draw ids and names. A lookup by draw id asks Index(), which goes through the four lists
 * once and files raw row pointers under the ids; two lookups scan their list directly instead.
 * AddGotchaData checks a new draw first, then appends it and drops the index, so that the next
 * lookup builds a fresh one that includes it. The id helpers also supply the names used in the
 * error messages.
 */
#include <stdexcept>

#include "data/GotchaIDUtil.h"
#include "data/GotchaRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "engine/record/Type.h"

namespace game {

struct GotchaIndex {
    // The pointers are borrowed from the lists in GotchaBalanceData, which keep the rows alive.
    Dict<int32_t, const GotchaData*> byId;
    Dict<int32_t, List<const GotchaData*>> bySet;
    Dict<int32_t, const GotchaBoostData*> boosts;
    Dict<int32_t, const SpecialGotchaGroupData*> groups;
    Dict<int32_t, const SpecialGotchaBonusGroupData*> bonuses;
};

namespace {

// Add reports false for a key that is already there, which makes a duplicate an error instead of
// letting one row silently hide the other. The message reads like "boosts twice for" and the
// draw's name.
template <class T>
void AddOnce(Dict<int32_t, const T*>& index, int32_t gotchaId, const Ptr<T>& row, const char* what) {
    if (!index.Add(gotchaId, row.get())) throw std::runtime_error(std::string(what) + " twice for " + GotchaIDUtil::ToString(gotchaId));
}

// Looks at the first pack only: it has to exist, be non-null and have at least one group. Later
// packs are not examined.
bool IsFilled(const GotchaUnitTableData& table) {
    return !table.groupPacks.empty() && table.groupPacks[0] && !table.groupPacks[0]->groups.empty();
}

// The null pointer is there for its type alone, which selects the EnumNames overload for GotchaID.
const EnumType& Names() { return *EnumNames(static_cast<const GotchaID*>(nullptr)); }

}  // namespace

String GotchaIDUtil::ToString(int32_t gotchaId) {
    const char* name = Names().NameOf(gotchaId);
    return name ? String(name) : String(std::to_string(gotchaId));
}
int32_t GotchaIDUtil::FromString(std::string_view name) {
    int32_t gotchaId = 0;
    if (!Names().Parse(name, gotchaId)) throw std::invalid_argument("there is no draw called " + std::string(name));
    return gotchaId;
}
int32_t GotchaIDUtil::GetItemPickId(int32_t gotchaId) {
    return gotchaId == int32_t(GotchaID::DestinyGotcha_Renewal_10) ? int32_t(GotchaID::DestinyGotcha_Renewal_1) : gotchaId;
}
int32_t GotchaIDUtil::GetSetId(int32_t gotchaId) {
    // A page ends where the next one's number begins; the last one has no end, and none belongs to it.
    return gotchaId < int32_t(GotchaID::Etc_GotchaShopSet) ? int32_t(GotchaID::Equip_GotchaShopSet) : 0;
}

// The builder runs when there is no index yet or the last one was dropped.
const GotchaIndex& GotchaBalanceData::Index() const {
    return index.Get([this] {
        GotchaIndex made;
        for (const Ptr<GotchaData>& gotcha : gotchas) {
            AddOnce(made.byId, gotcha->gotchaId, gotcha, "draws");
            // Rows are appended in list order, so a set keeps the order of gotchas.
            if (gotcha->gotchaSetId != 0) made.bySet[gotcha->gotchaSetId].push_back(gotcha.get());
        }
        for (const Ptr<GotchaBoostData>& boost : gotchaBoosts)
            if (boost->gotchaData) AddOnce(made.boosts, boost->gotchaData->gotchaId, boost, "boosts");
        // A group is filed under every draw it names, so an id that appears in two groups, or
        // twice in one, throws.
        for (const Ptr<SpecialGotchaGroupData>& group : specialGotchaGroups)
            for (const int32_t id : group->gotchaIds) AddOnce(made.groups, id, group, "special groups");
        for (const Ptr<SpecialGotchaBonusGroupData>& bonus : specialGotchaBonusGroups)
            AddOnce(made.bonuses, bonus->gotchaId, bonus, "bonus groups");
        return made;
    });
}

const GotchaData* GotchaBalanceData::FindGotchaData(int32_t gotchaId) const { return Index().byId.ValueOf(gotchaId); }
const List<const GotchaData*>* GotchaBalanceData::FindGotchaSetByName(int32_t setName) const { return Index().bySet.Find(setName); }

// Goes through the draws in list order and returns the first with a matching cost, so if two draws
// take the same item, the earlier one wins. Null costs and costs that are not items are passed
// over.
const GotchaData* GotchaBalanceData::FindEventGotchaByCostItemType(int32_t itemType) const {
    for (const Ptr<GotchaData>& gotcha : gotchas)
        for (const Ptr<GameResourceData>& cost : gotcha->costs)
            if (cost && cost->type == int32_t(GameResourceType::Item) && cost->item && cost->item->type == itemType) return gotcha.get();
    return nullptr;
}

const GotchaBoostData* GotchaBalanceData::FindGotchaBoostDataByGotchaIdInTime(int32_t gotchaId, int64_t timestamp,
                                                                              bool applyExtendDuration) const {
    const GotchaBoostData* boost = Index().boosts.ValueOf(gotchaId);
    if (!boost) return nullptr;
    // With startDate 100, endDate 200 and an extension of 50, time 200 is outside without the
    // extension but inside with it, and 250 is outside either way.
    const int64_t end = boost->endDate + (applyExtendDuration ? boostExtendDuration : 0);
    return boost->startDate <= timestamp && timestamp < end ? boost : nullptr;
}

// Searches by the group's own id, which the index does not hold; its groups are keyed by draw id.
const SpecialGotchaGroupData* GotchaBalanceData::FindSpecialGotchaGroupData(int32_t groupId) const {
    return FindRow(specialGotchaGroups, &SpecialGotchaGroupData::groupId, groupId);
}
const SpecialGotchaGroupData* GotchaBalanceData::FindSpecialGotchaGroupByGotchaId(int32_t gotchaId) const {
    return Index().groups.ValueOf(gotchaId);
}
const SpecialGotchaBonusGroupData* GotchaBalanceData::FindSpecialGotchaBonusGroupByGotchaId(int32_t gotchaId) const {
    return Index().bonuses.ValueOf(gotchaId);
}

// All checks come before the list is touched, so a throw leaves the draws and the index as they
// were. The argument itself must not be null.
void GotchaBalanceData::AddGotchaData(Ptr<GotchaData> data) {
    const String name = GotchaIDUtil::ToString(data->gotchaId);
    // Compares ids, although the message speaks of a draw with the same name.
    if (FindRow(gotchas, &GotchaData::gotchaId, data->gotchaId))
        throw std::runtime_error("동일한 이름의 갓챠가 이미 있음! 갓챠 밸런스데이터를 확인하십시오. 갓챠 이름:" + name);
    if (!data->table || !IsFilled(*data->table)) throw std::runtime_error("갓챠 일반 보상 테이블이 비어있음! 갓챠 이름: " + name);
    // Guaranteed rewards are optional, so a missing table passes and an empty one is refused.
    if (data->guaranteeTable && !IsFilled(*data->guaranteeTable))
        throw std::runtime_error("갓챠 확정 보상 테이블이 비어있음! 갓챠 이름: " + name);
    gotchas.push_back(std::move(data));
    // Without this, lookups would go on using an index that does not know the new draw.
    index.Drop();
}

}  // namespace game
