/*
 * Works out chess league points, tiers, season ends and free coins from the rows of
 * ChessBalanceData. The methods are const and return new values; storing them is up to the caller.
 * Tier lookups walk leagueTierDatas in its stored order, where a tier may have several rows, one
 * for each degree, and they count on upLp rising from row to row.
 */
#include <algorithm>

#include "core/Numbers.h"
#include "data/ChessRecords.h"
#include "data/Rows.h"

namespace game {
namespace {

// The first row whose bound lies above lp, so bounds must rise. With bounds 1000 and 2000, lp 1000
// belongs to the second row and lp 2000 to none.
const ChessLpFormulaData* BracketOf(const ChessBalanceData& data, int32_t lp) {
    for (const Ptr<ChessLpFormulaData>& row : data.lpFormulaDatas)
        if (row && lp < row->belowLp) return row.get();
    return nullptr;
}

}  // namespace

ChessBalanceData::LpResult ChessBalanceData::CalcLpInc(int32_t winTeamLp, int32_t loseTeamLp) const {
    const ChessLpFormulaData *winner = BracketOf(*this, winTeamLp), *loser = BracketOf(*this, loseTeamLp);
    // A winner above the last bracket has no formula, so neither side's points change.
    if (!winner) return {winTeamLp, loseTeamLp};
    // From 0 to 1 with the loser's lead: it pays to beat the stronger.
    const int64_t lead = int64_t(winTeamLp) - loseTeamLp + winner->minDeltaLp, span = int64_t(winner->minDeltaLp) - winner->maxDeltaLp;
    // Without a span nothing can be divided, and the least amounts apply.
    const float share = span == 0 ? 0 : Clamp01(float(lead) / float(span));
    const auto between = [&](int32_t least, int32_t most) {
        // From 10 to 30 with share 0.5 gives 20. Halves go to the even number: 0 to 5 gives 2, not
        // 3.
        return int64_t(least) + RoundHalfToEven(share * float(int64_t(most) - least));
    };
    const int64_t gain = between(winner->minWinLp, winner->maxWinLp);
    int64_t loss = between(winner->minLoseLp, winner->maxLoseLp);
    // The weight is a percentage from the loser's own bracket: a loss of 20 at weight 50 becomes
    // 10. Without a bracket he loses the full amount.
    if (loser) loss = loss * loser->loseLpWeight / 100;
    return {Saturated(winTeamLp + gain), Saturated(std::max<int64_t>(0, loseTeamLp - loss))};
}

// The tier of the last row whose upLp is reached, or 0 below the first.
int32_t ChessBalanceData::GetLeagueTierFromLp(int32_t lp) const {
    int32_t tier = 0;
    for (const Ptr<ChessLeagueTierData>& row : leagueTierDatas) {
        if (!row) continue;
        if (row->upLp > lp) break;
        tier = row->leagueTier;
    }
    return tier;
}
int32_t ChessBalanceData::GetLeagueTierMinimumUpLp(int32_t leagueTier) const {
    const ChessLeagueTierData* row = FindRow(leagueTierDatas, &ChessLeagueTierData::leagueTier, leagueTier);
    return row ? row->upLp : 0;
}
int32_t ChessBalanceData::GetLeagueTierDnLp(int32_t leagueTier) const {
    const ChessLeagueTierData* row = FindRow(leagueTierDatas, &ChessLeagueTierData::leagueTier, leagueTier);
    return row ? row->dnLp : 0;
}
// Dropping is slower than rising. With upLp 1000 and dnLp 900, a player of that tier keeps it at
// 950; at 899 he gets the tier that his points give.
int32_t ChessBalanceData::GetLeagueTierByLpChange(int32_t curLeagueTier, int32_t newLp) const {
    const int32_t tier = GetLeagueTierFromLp(newLp);
    return tier < curLeagueTier && newLp >= GetLeagueTierDnLp(curLeagueTier) ? curLeagueTier : tier;
}

// With rows of upLp 1000 and 1200 that reset to 800 and 1000, lp 1100 gives 800 and lp 1300 gives
// 1000. Points below the tier's first row still get that row's 800.
int32_t ChessBalanceData::GetLeagueTierResetLp(int32_t leagueTier, int32_t lp) const {
    int32_t reset = 0;
    for (const Ptr<ChessLeagueTierData>& row : leagueTierDatas) {
        if (!row || row->leagueTier != leagueTier) continue;
        if (lp < row->upLp) return reset != 0 ? reset : row->resetLp;
        reset = row->resetLp;
    }
    return reset;
}
// Begins with the first row's degree, so points kept below upLp still have one. An unknown tier
// gives 0, which the callers take as none.
int32_t ChessBalanceData::GetLeagueTierDegree(int32_t leagueTier, int32_t lp) const {
    const ChessLeagueTierData* first = FindRow(leagueTierDatas, &ChessLeagueTierData::leagueTier, leagueTier);
    int32_t degree = first ? first->degree : 0;
    for (const Ptr<ChessLeagueTierData>& row : leagueTierDatas) {
        if (!row || row->leagueTier != leagueTier) continue;
        if (lp < row->upLp) break;
        degree = row->degree;
    }
    return degree;
}

const ChessLeagueTierData* ChessBalanceData::FindLeagueTierData(int32_t curLeagueTier, int32_t lp) const {
    const int32_t degree = GetLeagueTierDegree(curLeagueTier, lp);
    if (degree > 0)
        for (const Ptr<ChessLeagueTierData>& row : leagueTierDatas)
            if (row && row->leagueTier == curLeagueTier && row->degree == degree) return row.get();
    return nullptr;
}
// Next by position in the list, so after a tier's last degree comes the following tier. Null for
// the last row.
const ChessLeagueTierData* ChessBalanceData::FindNextLeagueTierData(int32_t curLeagueTier, int32_t lp) const {
    const ChessLeagueTierData* row = FindLeagueTierData(curLeagueTier, lp);
    for (size_t i = 0; row && i + 1 < leagueTierDatas.size(); ++i)
        if (leagueTierDatas[i].get() == row) return leagueTierDatas[i + 1].get();
    return nullptr;
}
const ChessLeagueTierData* ChessBalanceData::GetLastLeagueTierData() const { return RowNear(leagueTierDatas, INT32_MAX); }

ChessBalanceData::TierAndLp ChessBalanceData::GetNewLeagueTierAndLpWhenSeasonEnd(int32_t leagueTier, int32_t lp, int32_t battleCnt,
                                                                                 int32_t winCnt) const {
    TierAndLp next{leagueTier, 0};
    // A season without a battle costs the tier. This also keeps the division by battleCnt below
    // from meeting 0.
    bool keepsTier = battleCnt >= 1, keepsLp = false;
    if (keepsTier) {
        for (const Ptr<ChessSeasonLeagueTierDownData>& rule : seasonLeagueTierDownDatas) {
            // The first rule that lists the tier decides. Without one the tier stays, but the
            // points are reset.
            if (!rule->leagueTiers.Contains(leagueTier)) continue;
            // 0 in a rule means no such demand. The win rate is cut to whole percents: 7 wins in
            // 15 battles count as 46.
            keepsTier = (rule->battleCnt == 0 || battleCnt >= rule->battleCnt) &&
                        (rule->winRate == 0 || int64_t(winCnt) * 100 / battleCnt >= rule->winRate);
            keepsLp = keepsTier && rule->keepLp;
            break;
        }
    }
    if (!keepsTier) next.leagueTier = leagueTier > 0 ? leagueTier - 1 : 0;
    // A demoted player is looked up with 0 points, so his old score can't earn him a higher
    // degree's reset in the lower tier.
    next.lp = keepsLp ? lp : GetLeagueTierResetLp(next.leagueTier, keepsTier ? lp : 0);
    // The minimum holds for kept points as well as for reset ones.
    next.lp = std::max(next.lp, seasonLeagueTierDownMinimumLp);
    return next;
}

List<Ptr<RewardGenData>> ChessBalanceData::MakeSeasonRewards(int32_t leagueTier, int32_t lp, int32_t rank) const {
    const int32_t degree = GetLeagueTierDegree(leagueTier, lp);
    if (degree > 0)
        for (const Ptr<ChessSeasonRewardData>& row : seasonRewardDatas)
            if (row->leagueTier == leagueTier && row->degree == degree &&
                (row->upperRank < 1 || (row->upperRank <= rank && rank <= row->lowerRank)))
                return row->rewardGens;
    return Empty;
}

ChessBalanceData::FreeCoins ChessBalanceData::CalcFreeCoinRewardAmount(int64_t serverTick, int64_t lastChargeTime, int32_t charged,
                                                                       int32_t win) const {
    FreeCoins coins{lastChargeTime, charged, 0};
    // Only full periods count, and a clock behind the last charge gives none.
    const int64_t periods = freeCoinChargeInterval > 0 ? std::max<int64_t>(0, serverTick - lastChargeTime) / freeCoinChargeInterval : 0;
    if (periods >= 1) {
        const double all = charged + double(periods) * freeCoinChargeAmountPerInterval;  // periods of a lifetime don't fit 64 bits
        if (all < maxFreeCoinChargeAmount) {
            coins.charged = int32_t(all);
            // Moves on by whole periods, so the rest isn't lost: with interval 100, last charge
            // 1000 and tick 1350, three periods are paid and 1300 is kept.
            coins.lastChargeTime += periods * freeCoinChargeInterval;
        } else {
            coins.charged = maxFreeCoinChargeAmount;
            // At the limit the time begins anew, so waiting with a full store saves nothing up.
            coins.lastChargeTime = serverTick;
        }
    }
    // 1 is a win and -1 a loss; any other value only charges.
    const int32_t size = win == 1 ? freeCoinRewardByWin : win == -1 ? freeCoinRewardByLose : 0;
    if (size >= 1) {
        // Pays no more than is there: 3 charged coins and a reward of 5 give 3 and leave 0.
        coins.reward = std::min(coins.charged, size);
        coins.charged -= coins.reward;
    }
    return coins;
}

}  // namespace game
