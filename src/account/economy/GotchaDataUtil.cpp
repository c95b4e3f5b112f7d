/*
 * Answers questions about a draw from its rows: what it can give at most, whom and what one may
 * choose, and what pet coins cost. UnitsOf flattens one table, GetRewardGensFromGotchaData joins
 * the normal and the guaranteed one, and AddMost turns that into rewards and follows bonus draws.
 * GetMaxGameResources keeps the result in a static cache that lasts until the generation of the
 * rows changes.
 */
#include "account/economy/GotchaDataUtil.h"

#include "account/economy/RewardMaker.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"

namespace game {
namespace {

// Depth first: a draw's own rewards come before those of its bonus draws. known is shared by the
// whole recursion, so a draw reached by two ways is added once.
void AddMost(const GotchaData& gotcha, List<int32_t>& known, GameResources& most) {
    if (known.Contains(gotcha.gotchaId)) return;  // two draws may be each other's bonus
    known.push_back(gotcha.gotchaId);
    for (auto& one : RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(GotchaDataUtil::GetRewardGensFromGotchaData(gotcha)))
        most.push_back(std::move(one));
    if (const auto* bonuses = GotchaRows().FindSpecialGotchaBonusGroupByGotchaId(gotcha.gotchaId))
        for (const auto& bonus : bonuses->bonusDatas)
            if (const GotchaData* more = bonus ? RowOf::Gotcha(bonus->gotchaId) : nullptr) AddMost(*more, known, most);
}

}  // namespace

/// Worked out once for each set of rows: every look at a draw asks whether the bag has room for it.
List<Ptr<GameResourceData>> GotchaDataUtil::GetMaxGameResources(const GotchaData& gotchaData) {
    static Dict<const GotchaData*, GameResources> all;
    static uint32_t generation = 0;
    // The keys are addresses of rows, which tell nothing once the rows are replaced, so the cache
    // has to be emptied before the lookup. Callers get a copy of the list, but its records are
    // shared with the cache and must not be changed.
    if (generation != BalanceManager::Generation()) all.clear();
    generation = BalanceManager::Generation();
    if (const GameResources* own = all.Find(&gotchaData)) return *own;
    List<int32_t> known = Empty;
    GameResources most = Empty;
    AddMost(gotchaData, known, most);
    return all[&gotchaData] = most;
}

List<int32_t> GotchaDataUtil::GetSelectableHeroes(const GotchaData& gotcha) {
    // The draw's own candidates are returned as they stand; the filter below applies only when it
    // names none.
    if (!gotcha.selectableHeroCandidates.empty()) return gotcha.selectableHeroCandidates;
    List<int32_t> races = Empty;
    for (const int32_t race : ActorRows().CachedHeroRaceType())
        if (!(RowOf::Race(race)->contentsFilter & int32_t(RaceContentsFilter::NoAvailable))) races.push_back(race);
    return races;
}

List<Ptr<RewardGenData>> GotchaDataUtil::UnitsOf(const GotchaUnitTableData* table) {
    List<Ptr<RewardGenData>> units = Empty;
    if (!table) return units;
    for (const auto& pack : table->groupPacks)
        for (const auto& group : pack->groups) units.insert(units.end(), group->units.begin(), group->units.end());
    return units;
}
List<Ptr<RewardGenData>> GotchaDataUtil::GetRewardGensFromGotchaData(const GotchaData& gotchaData) {
    List<Ptr<RewardGenData>> units = UnitsOf(gotchaData.table.get());
    const auto* guaranteed = gotchaData.guaranteeChances.empty() ? nullptr : gotchaData.guaranteeTable.get();
    for (const auto& unit : UnitsOf(guaranteed)) units.push_back(unit);
    return units;
}

bool GotchaDataUtil::IsValidItemPickUnits(int32_t gotchaId, const List<Ptr<GotchaItemPickUnitSchema>>& units) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    if (!gotcha) return false;
    Dict<int32_t, int32_t> byRarity;
    List<int32_t> types = Empty;
    for (const auto& unit : units) {
        if (!unit) continue;
        // With an itemPickNum of 2, the third unit of one rarity fails. A unit with a rarity but
        // no item yet still takes a place.
        if (unit->rarity != 0 && ++byRarity[unit->rarity] > gotcha->itemPickNum) return false;
        if (unit->itemType == 0) continue;
        if (types.Contains(unit->itemType)) return false;
        types.push_back(unit->itemType);
    }
    return true;
}

void GotchaDataUtil::EnsurePickUnitsCount(int32_t gotchaId, List<Ptr<GotchaItemPickUnitSchema>>& units) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    // 2 picks for each of 3 rarities make 6 places, so a list of 4 gets 2 more; a longer one isn't
    // cut. An unknown draw adds none. A negative number must become 0 before the cast, or it would
    // turn into a huge size.
    const size_t count = gotcha ? size_t(std::max(0, gotcha->itemPickNum)) * gotcha->itemPickableRarities.size() : 0;
    while (units.size() < count) units.push_back(std::make_shared<GotchaItemPickUnitSchema>());
}

List<Ptr<GameResourceData>> GotchaDataUtil::MakePetCoinCharge(int32_t count) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const PetCoinChargeData* price = items ? items->petCoinChargeData.get() : nullptr;
    if (!price) return nullptr;
    GameResourceDataSet charge;
    // Costs and coins go into one list, so that both are multiplied by the same count.
    charge.Add(price->costs).AddPointReward(GameResourceType::PetCoin, price->chargeAmount);
    return GameResourceDataUtil::GetMultipliedResources(charge.ToList(), count);
}

}  // namespace game
