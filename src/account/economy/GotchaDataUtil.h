#pragma once

#include "data/GotchaRecords.h"
#include "data/RewardRecords.h"

namespace game {

/// What follows from the rows of draws alone.
class GotchaDataUtil {
public:
    /// Under which a draw stands in the account's list of free draws.
    static constexpr int32_t GetHashCodeFromGotchaId(int32_t gotchaId) { return gotchaId; }

    /// All that it can give, at its most, with the draws that come as a bonus.
    static List<Ptr<GameResourceData>> GetMaxGameResources(const GotchaData& gotchaData);
    /// Guaranteed units follow, if there is a chance for them. Bonus draws aren't among them.
    static List<Ptr<RewardGenData>> GetRewardGensFromGotchaData(const GotchaData& gotchaData);
    /// The same of one of its tables. Null has none.
    static List<Ptr<RewardGenData>> UnitsOf(const GotchaUnitTableData* table);

    /// For whom one may choose something, where a draw asks that.
    static List<int32_t> GetSelectableHeroes(const GotchaData& gotcha);

    /// What pet coins cost, and the coins. Null when none are sold.
    static List<Ptr<GameResourceData>> MakePetCoinCharge(int32_t count);

    /// No item twice, and of no rarity more than the draw allows. Empty units don't count.
    static bool IsValidItemPickUnits(int32_t gotchaId, const List<Ptr<GotchaItemPickUnitSchema>>& units);
    /// Fills the list up with empty units, until every place for a wish has one.
    static void EnsurePickUnitsCount(int32_t gotchaId, List<Ptr<GotchaItemPickUnitSchema>>& units);
};

}  // namespace game
