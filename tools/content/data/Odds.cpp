// What players are told of their luck, beside what comes of it.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <set>

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaChances.h"
#include "account/economy/GotchaSelector.h"
#include "core/MersenneTwister.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/data/SourceRows.h"

namespace content {
namespace {

using namespace game;

// The least number of units counted for one row. A single selection can give several, so the sum
// may go beyond it, and shares are taken of the real sum.
constexpr int64_t Draws = 100'000;

/// Gives how far a line is off, in percent.
double Compare(const GotchaData& row) {
    // The change is made to a copy, because the row belongs to the registered data that later
    // draws read.
    GotchaData plain = row;  // what is certain is promised beside the odds
    plain.guaranteeTable = nullptr;
    plain.guaranteeChances = Empty;
    // One object for all selections of this row, and a new one for the next row, so nothing
    // carries over between decks.
    DistributedTables tables;
    Dict<int32_t, int64_t> came;
    int64_t all = 0;
    while (all < Draws)
        for (const auto& unit : GotchaSelector::Select(MersenneTwister::Instance(), plain, {}, &tables)) {
            ++came[GotchaChances::TierOf(*unit)];
            ++all;
        }
    double worst = 0;
    // The difference is in percentage points: a tier told as 5 % that came 4,800 times in 100,000
    // has a share of 4.8 and is off by 0.2.
    for (const GotchaChances::Row& odds : GotchaChances::OfTiers(*row.table)) {
        const double share = double(came.ValueOf(odds.type)) * 100 / double(all);
        std::printf("%6d  %3d  %6.2f %%  %6.2f %%\n", row.gotchaId, odds.type, double(odds.chance), share);
        worst = std::max(worst, std::abs(share - double(odds.chance)));
    }
    return worst;
}

const Command odds("odds", "[SOURCE]", "draws 100,000 times from every deck and box, and lays what came beside what players are told",
                   [](Arguments arguments) {
                       std::vector<std::string> faults;
                       const SourceRows rows(arguments.empty() ? "content" : arguments[0], faults);
                       String wrong;
                       // Registration is tried only when the rows were read without faults. It
                       // must come before GotchaRows is walked below.
                       if (!faults.empty() || !BalanceManager::RegisterBalanceDatas(rows.Containers(), wrong)) {
                           std::fprintf(stderr, "%s\n", faults.empty() ? std::string(wrong).c_str() : faults[0].c_str());
                           return 1;
                       }
                       std::puts("  draw  tier      told      came   (tiers: rarities, 20 money, 30 other things)");
                       double worst = 0;
                       // Rows that show no chances, or have no table, promise nothing that could
                       // be compared.
                       for (const auto& gotcha : GotchaRows().gotchas)
                           if (gotcha->shouldShowChanceInfo && gotcha->table) worst = std::max(worst, Compare(*gotcha));
                       BalanceManager::Reset();
                       // For independent draws, a share of 50 % scatters by about 0.16 points at
                       // 100,000, so 1 leaves ample room for chance.
                       constexpr double Tolerance = 1;  // percent: chance is off by less
                       std::printf("furthest off: %.2f %%\n", worst);
                       return worst < Tolerance ? 0 : 1;
                   });

/// What draws give is told by grades, and each row counts for the grade where it begins.
const Checker grades("grades", [](const std::string& source) {
    String error;
    const Ptr<const Json> items = Json::Load(source + "/data/ItemBalanceData.json", &error);
    if (!items) return std::vector<std::string>{error};
    // Takes the first rank whose rate, times ten, lies above the value, so ranks must stand in
    // rising order. With rates 30 and 60 for ranks 1 and 2, 299 gives 1 and 300 gives 2. Beyond
    // the last rate the last rank holds.
    const auto gradeOf = [&](int thousandths) {
        int grade = 0;
        for (const Json& row : (*items)["itemBuffOpPotentialRankDatas"]) {
            grade = row["rank"].Int();
            if (row["rate"].Int() * 10 > thousandths) break;
        }
        return grade;
    };
    constexpr int OfDraws = 0;
    // A set, so that a range used by several tables is reported once. With the rates above, 250 to
    // 350 would be such a range.
    std::set<std::string> faults;
    for (const Json& table : (*items)["itemPotentialTableDatas"])
        for (const Json& row : table["chanceDatas"])
            if (const Json& range = row["range"]; table["type"].Int() == OfDraws && gradeOf(range["x"].Int()) != gradeOf(range["y"].Int()))
                faults.insert("data/ItemBalanceData.json: potentials from " + std::to_string(range["x"].Int()) + " to " +
                              std::to_string(range["y"].Int()) + " are of several grades, and players would be told wrong odds");
    return std::vector<std::string>(faults.begin(), faults.end());
});

}  // namespace
}  // namespace content
