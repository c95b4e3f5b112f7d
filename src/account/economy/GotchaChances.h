#pragma once

#include "data/GotchaRecords.h"

namespace game {

/// The odds of a draw, as the rows tell them: in percent, by the servers' own rules.
struct GotchaChances {
    static constexpr int32_t Money = 20, OtherThings = 30;  // beside the rarities of equipment

    struct Row {
        int32_t type = 0;  // a rarity, Money or OtherThings; a rank of potential; how many stars a bonus has
        float chance = 0;
        int32_t count = 0;  // of rarities: how many different things
    };
    using Rows = List<Row>;  // the best first

    /// The row that tells of it; 0: none does.
    static int32_t TierOf(const RewardGenData& unit);
    static Rows OfTiers(const GotchaUnitTableData& table);
    /// Of the first equipment that it can give; empty without any.
    static Rows OfPotentials(const GotchaUnitTableData& table);
    static Rows OfBonuses(const SpecialGotchaBonusGroupData* group);
};

}  // namespace game
