/*
 * Shows rewards that may be won and puts them in order. DoFilter lowers the chance of rewards that
 * compete within a group, and OnRefresh reads that chance when it draws a reward and decides on
 * its marks. The sorter works apart from both: it compares rewards by one tuple of keys.
 */
#include "ui/resource/UIRewardGenInfo.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "engine/object/MayLack.h"
#include "engine/record/Copy.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIRewardGenInfo, specialRankObjectiveObj, limitedRaidRewardObj, perhaps)
MAY_LACK(UIRewardGenInfo, perhaps)
MEMBERS(UIRewardGenListElem)
MEMBERS(UIRewardGenList)

static constexpr int32_t Always = 1000;

void UIRewardGenInfo::OnRefresh() {
    // Without a source the widgets keep what they showed last.
    if (!Source()) return;
    Draw(ResourceLook::Of(*Source()), *ResourceLook::ExampleOf(*Source()));
    const auto tag = GameResourceTag(Source()->tag);
    Show(specialRankObjectiveObj, tag == GameResourceTag::PerfectRank);
    Show(limitedRaidRewardObj, tag == GameResourceTag::LimitedRaidReward);
    Show(perhaps, Source()->chance > 0 && Source()->chance < Always);
}

List<UIRewardGenList::Value> UIRewardGenList::DoFilter(const List<Value>& rewards) {
    std::map<int32_t, int32_t> sizes;
    for (const auto& reward : rewards)
        if (reward && reward->getGroupId() > 0) ++sizes[reward->getGroupId()];
    if (sizes.empty()) return rewards;
    List<Value> shown = rewards;
    for (auto& reward : shown) {
        // A null reward or one without a group gets 0 here and passes unchanged, since only ids
        // above 0 were counted.
        const int32_t size = reward ? sizes[reward->getGroupId()] : 0;
        if (size == 0 || size <= reward->getGroupCount()) continue;
        reward = Clone(*reward);  // the row itself stays as it is
        // If 1 of 4 comes, a chance of 1000 becomes min(1000, 1000 * 1 / 4) = 250, and OnRefresh
        // shows `perhaps`. A chance that is lower already, such as 100, stays.
        reward->chance = std::min(reward->chance, Always * reward->getGroupCount() / size);
    }
    return shown;
}

namespace {

int32_t PlaceOfType(GameResourceType type) {
    using enum GameResourceType;
    switch (type) {
        case Gold:
            return 1;
        case Crystal:
            return 2;
        case Honor:
            return 3;
        case RaidCoin:
            return 4;
        case GuildCoin:
        case GCoin:
            return 5;
        case GloryCoin:
            return 6;
        default:
            return int32_t(type);
    }
}
int32_t PlaceOfItem(int32_t itemType) {
    return itemType == ItemTypeUtil::ActorCard_Wildcard ? 0
           : ItemTypeUtil::IsActorCard(itemType)        ? 1
           : ItemTypeUtil::IsMaterial(itemType)         ? 2
                                                        : 3;
}

auto PlaceOf(const RewardGenData& reward) {
    const ItemRewardGenData* item = reward.item.get();
    const bool isEquip = item && ItemTypeUtil::IsEquipment(item->itemType);
    const ItemData* data = isEquip ? RowOf::Item(item->itemType) : nullptr;
    // Tuples compare from the left, and false comes before true: hence the minus wherever the
    // higher number shall come first. The last three keys tell only equipment apart.
    return std::tuple((reward.tag & int32_t(GameResourceTag::PerfectRank)) == 0, -reward.tag, PlaceOfType(GameResourceType(reward.type)),
                      item ? PlaceOfItem(item->itemType) : -1, isEquip, !data || data->exclusiveBonusType == 0,
                      data ? -item->GetMaxRarity(true) : 0, data ? item->itemType : 0);
}

}  // namespace

void UIRewardGenListSorter::DefaultSorter(List<Ptr<RewardGenData>>& rewards) {
    // Equal keys keep the order in which they came. No entry may be null here, unlike in DoFilter.
    std::ranges::stable_sort(rewards, {}, [](const auto& reward) { return PlaceOf(*reward); });
}

}  // namespace game
