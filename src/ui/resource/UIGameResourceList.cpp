/*
 * Sorts lists of rewards and goods for the screens that show them. Small comparisons each judge
 * one trait and return a number below, at or above zero; SorterOf chains them into a sorter that
 * is built once and handed out by reference. Comparisons of goods look up the product in its shop
 * by the resource's tag. Costumes have a sorter of their own, which ranks each of them before it
 * sorts.
 */
#include "ui/resource/UIGameResourceList.h"

#include "account/hero/CostumeManager.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "engine/base/Sort.h"

namespace game {

MEMBERS(UIGameResourceListElem)
MEMBERS(UIGameResourceList)

namespace {

using Data = GameResourceData;

// ---- what was won ----

/// What is extra comes last: for a perfect battle, then from a companion.
int CompareGameResourceTag(const Data& a, const Data& b) {
    const auto rank = [](const Data& r) {
        const auto tag = GameResourceTag(r.tag);
        return tag == GameResourceTag::PerfectRank ? 1 : tag == GameResourceTag::RozoBonusReward ? 2 : 0;
    };
    // Within the same rank the lower tag number comes first: tags 3 and 5 of no special meaning
    // give -2. In the report's order the later comparisons therefore only decide between equal
    // tags.
    return rank(a) != rank(b) ? rank(a) - rank(b) : a.tag - b.tag;
}

// Listed money gets a rank from 1 to 6, and every other type is weighed by its own number. Gold
// against RaidCoin gives 1 - 5 = -4, so gold comes first. GuildCoin and GCoin tie and are left to
// the next comparison.
int CompareResourceType(const Data& a, const Data& b) {
    const auto rank = [](const Data& r) {
        switch (GameResourceType(r.type)) {
            case GameResourceType::Gold:
                return 1;
            case GameResourceType::Crystal:
                return 2;
            case GameResourceType::GloryCoin:
                return 3;
            case GameResourceType::Honor:
                return 4;
            case GameResourceType::RaidCoin:
                return 5;
            case GameResourceType::GuildCoin:
            case GameResourceType::GCoin:
                return 6;
            default:
                return r.type;
        }
    };
    return rank(a) - rank(b);
}

int CompareNormalItem(const Data& a, const Data& b) {
    // What has no item comes before what has one: 0 - 1 = -1. Two without items are equal, and
    // below this line both pointers may be used.
    if (!a.item || !b.item) return int(a.item != nullptr) - int(b.item != nullptr);
    const auto rank = [](const Data& r) {
        return ItemTypeUtil::IsActorCard(r.item->type) ? 0 : ItemTypeUtil::IsMaterial(r.item->type) ? 1 : 2;
    };
    return rank(a) - rank(b);
}

int CompareEquipItem(const Data& a, const Data& b) {
    const auto isEquipment = [](const Data& r) { return r.item && ItemTypeUtil::IsEquipment(r.item->type); };
    // Equipment comes after everything else, and two things that aren't equipment tie.
    if (!isEquipment(a) || !isEquipment(b)) return int(isEquipment(a)) - int(isEquipment(b));
    const ItemData *first = a.item->CachedItemData(), *second = b.item->CachedItemData();
    if (!first || !second) return 0;
    // Items with an exclusive bonus lead. After that the higher rarity wins, as 5 against 3 gives
    // 3 - 5 = -2, and then the lower type number.
    if ((first->exclusiveBonusType != 0) != (second->exclusiveBonusType != 0)) return first->exclusiveBonusType != 0 ? -1 : 1;
    return a.item->rarity != b.item->rarity ? b.item->rarity - a.item->rarity : a.item->type - b.item->type;
}

// ---- goods ----

const ShopData* Shop(ShopType type) { return RowOf::Shop(int32_t(type)); }

// The shop is a template argument because a Comparison is a plain function pointer and can't carry
// a shop with it.
template <ShopType Type>
int CompareDispPriority(const Data& a, const Data& b) {
    const ShopData* shop = Shop(Type);
    if (!shop) return 0;
    const auto priority = [shop](const Data& r) {
        const ShopRewardGroupData* group = shop->FindGroupDataByProductId(r.tag);
        return group ? group->dispPriority : 0;
    };
    // The higher priority comes first: 10 against 4 gives 4 - 10 = -6. A product without a group
    // counts as 0, and equal priorities fall back to the lower product id.
    return priority(a) != priority(b) ? priority(b) - priority(a) : a.tag - b.tag;
}

template <ShopType Type>
int CompareValidTimeRange(const Data& a, const Data& b) {
    const ShopData* shop = Shop(Type);
    if (!shop) return 0;
    const int64_t now = Now();
    // What is on sale now comes first: if only `a` is, the result is 0 - 1 = -1.
    return int(shop->IsValidTimeRange(b.tag, now)) - int(shop->IsValidTimeRange(a.tag, now));
}

template <UIGameResourceListSorter::Comparison... Comparisons>
const UIGameResourceListSorter::Sorter& SorterOf() {
    // Static, so the sorter below can use the list without a capture and the span given to Compare
    // stays valid after this function returns. Each different chain of comparisons gets its own
    // pair of statics.
    static constexpr UIGameResourceListSorter::Comparison all[] = {Comparisons...};
    static const UIGameResourceListSorter::Sorter sorter = [](GameResources& resources) {
        Sort(resources, [](const auto& a, const auto& b) { return UIGameResourceListSorter::Compare(*a, *b, all) < 0; });
    };
    return sorter;
}

}  // namespace

int UIGameResourceListSorter::Compare(const Data& a, const Data& b, std::span<const Comparison> comparisons) {
    for (const Comparison compare : comparisons)
        if (const int order = compare(a, b)) return order;
    // Equal by every question, or no question was given.
    return 0;
}

const UIGameResourceListSorter::Sorter& UIGameResourceListSorter::ReportViewRewardSorter() {
    return SorterOf<CompareGameResourceTag, CompareResourceType, CompareNormalItem, CompareEquipItem>();
}
const UIGameResourceListSorter::Sorter& UIGameResourceListSorter::ShopCostumeProductSorter() {
    // How the company stands with a costume takes a search: once for each, not at every comparison.
    static const Sorter sorter = [](GameResources& costumes) {
        struct Ranked {
            int32_t rank;
            Ptr<GameResourceData> costume;
        };
        std::vector<Ranked> all;
        all.reserve(costumes.size());
        for (const auto& costume : costumes) all.push_back({GetCostumeShopSortPriority(*costume), costume});
        Sort(all, [](const Ranked& a, const Ranked& b) {
            return a.rank != b.rank ? a.rank < b.rank : CompareDispPriority<ShopType::Costume>(*a.costume, *b.costume) < 0;
        });
        // `all` has exactly one entry for each costume, so every slot is written again and the
        // list keeps its length.
        for (size_t i = 0; i < all.size(); ++i) costumes[i] = std::move(all[i].costume);
    };
    return sorter;
}
const UIGameResourceListSorter::Sorter& UIGameResourceListSorter::ShopMileageProductSorter() {
    return SorterOf<CompareValidTimeRange<ShopType::Mileage>, CompareDispPriority<ShopType::Mileage>>();
}
const UIGameResourceListSorter::Sorter& UIGameResourceListSorter::ShopGuildPubProductSorter() {
    return SorterOf<CompareValidTimeRange<ShopType::GuildPub>, CompareDispPriority<ShopType::GuildPub>>();
}

// The order of the tests matters. An owned costume gets 3 even while it is discounted, and a
// running discount gives 0 before the sale period is looked at. What is left gets 4 outside its
// period, 1 if it has both a start and an end, and 2 if it is sold without such limits.
int32_t UIGameResourceListSorter::GetCostumeShopSortPriority(const Data& costume) {
    const ShopData* shop = Shop(ShopType::Costume);
    const ShopRewardGroupData* group = shop ? shop->FindGroupDataByProductId(costume.tag) : nullptr;
    // An unknown product ranks with the discounted ones. Past this line the shop is known too,
    // since a group is only found through it.
    if (!group) return 0;
    if (CostumeManager::HasCostume(Team(), costume.raceAndCostume)) return 3;
    const int64_t now = Now();
    if (shop->IsValidDiscountTimeRange(costume.tag, now)) return 0;
    if (!shop->IsValidTimeRange(costume.tag, now)) return 4;
    return group->startTime != 0 && group->endTime != 0 ? 1 : 2;
}

}  // namespace game
