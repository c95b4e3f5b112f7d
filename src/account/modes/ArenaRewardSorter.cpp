/*
 * Ranks rewards by a small number, lower meaning dearer, so that lists can be shown with the best
 * first. Both comparisons turn their record into that number and subtract, and the sorted list
 * puts boss coins ahead before it falls back on the same ranking.
 */
#include "account/modes/ArenaRewardSorter.h"

#include "data/Enums.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "engine/base/Sort.h"

namespace game {

int32_t ArenaRewardSorter::GetSortPriority(int32_t type, int32_t itemType) {
    using enum GameResourceType;
    constexpr struct {
        GameResourceType type;
        int32_t priority;
    } points[] = {{Crystal, 0},    {Gold, 1},     {Honor, 2}, {RaidCoin, 3}, {UI_GuildScore, 4}, {UI_GainableGuildScore, 4},
                  {GuildScore, 4}, {HuntScore, 5}};
    constexpr struct {
        bool (*is)(int32_t itemType);
        int32_t priority;
    } items[] = {{ItemTypeUtil::IsEquipment, 10},      {ItemTypeUtil::IsActorCard, 11},      {ItemTypeUtil::IsEvolutionMaterial, 12},
                 {ItemTypeUtil::IsAttrMaterial, 13},   {ItemTypeUtil::IsAwakenMaterial, 14}, {ItemTypeUtil::IsCookMaterial, 15},
                 {ItemTypeUtil::IsAlchemyMaterial, 16}};
    for (const auto& row : points)
        if (type == int32_t(row.type)) return row.priority;
    // The item type counts only for Item. Other resources are settled by their own type, and one
    // that is not in the table goes last with 100.
    if (type != int32_t(Item)) return 100;
    for (const auto& row : items)
        if (row.is(itemType)) return row.priority;
    return 20;
}

int32_t ArenaRewardSorter::Compare(const RewardGenData& a, const RewardGenData& b) {
    // A reward without an item record is ranked with item type 0. The difference cannot overflow,
    // as priorities stay between 0 and 100.
    const auto of = [](const RewardGenData& one) { return GetSortPriority(one.type, one.item ? one.item->itemType : 0); };
    return of(a) - of(b);
}
int32_t ArenaRewardSorter::Compare(const GameResourceData& a, const GameResourceData& b) {
    const auto of = [](const GameResourceData& one) { return GetSortPriority(one.type, one.item ? one.item->type : 0); };
    return of(a) - of(b);
}

List<Ptr<RewardGenData>> ArenaRewardSorter::DearestFirst(List<Ptr<RewardGenData>> rewards) {
    engine::Sort(rewards, [](const auto& a, const auto& b) {
        // By priority alone boss coins would rank 100, so they are lifted here. Two of them
        // compare as equal, which keeps the order strict.
        const bool isSeal = a->type == int32_t(GameResourceType::BossCoin), isOtherSeal = b->type == int32_t(GameResourceType::BossCoin);
        return isSeal != isOtherSeal ? isSeal : Compare(*a, *b) < 0;
    });
    return rewards;
}

}  // namespace game
