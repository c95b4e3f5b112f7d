/*
 * Works out experience tables from a starting need and a few points instead of a stored value per
 * level. Grow does the arithmetic for both table types: CalcMaxExp takes its need,
 * CalcAccumulatedExp its total, and the level searches call these again for each level they try.
 * The first level is 0 in a zero-based table and 1 otherwise. Nothing is cached, so a point added
 * later counts from the next call on.
 */
#include "data/ExpRecords.h"

#include "core/Numbers.h"
#include "data/Rows.h"
#include "engine/record/Record.h"

namespace game {

RECORD(ExpTableData, initialVal, pts, isZeroBased)
RECORD(AccExpTableData, initialVal, inflectPts, isZeroBased)
RECORD(ExpTablePtData, absVal, level, weight)
RECORD(LongExpInflectPt, x, y)

namespace {

using Wide = __int128;  // sums over all levels of any table fit

// Holds a sum beyond 64 bits at the nearest bound, where a plain cast would change its value.
int64_t Saturated64(Wide value) { return value < INT64_MIN ? INT64_MIN : value > INT64_MAX ? INT64_MAX : int64_t(value); }

// The shape that both point types are brought to, so that Grow needs one body. `level` is the last
// level a point covers, except for the final point, which goes on without end.
struct Point {
    int32_t level;
    int64_t weight, absVal;
};
// A null entry becomes a point of weight 0 at INT32_MIN: Grow leaves it at the next chance, and
// the need stays flat if it is the final one.
Point At(const List<Ptr<ExpTablePtData>>& points, size_t i) {
    return points[i] ? Point{points[i]->level, points[i]->weight, points[i]->absVal} : Point{INT32_MIN, 0, 0};
}
// These points have no absolute value; 0 makes Grow add the weight instead.
Point At(const List<Ptr<LongExpInflectPt>>& points, size_t i) {
    return points[i] ? Point{points[i]->x, points[i]->y, 0} : Point{INT32_MIN, 0, 0};
}

struct Growth {
    Wide need;   // of the asked level
    Wide total;  // of all levels up to it
};

/// Goes from point to point, not from level to level: lists ask this for every material they show.
template <class Points>
Growth Grow(int64_t initial, const Points& points, int32_t first, int32_t level) {
    // The first level takes `initial` whatever the points say; they count from the level after it.
    Growth at{initial, initial};
    if (level <= first || points.empty()) return {initial, Wide(initial) * (level > first ? level - first + 1 : 1)};
    size_t p = 0;
    Point point = At(points, 0);
    // 64 bits wide, as `next` goes one past `level`, which may be INT32_MAX.
    for (int64_t next = int64_t(first) + 1; next <= level;) {
        const bool hasNext = p + 1 < points.size();
        // With initial 100, first 1 and points (level 3, weight 10) and (level 5, weight 20),
        // levels 1 to 4 take 100, 110, 120 and 140. The second point takes over at 4, as 3 < 4,
        // and the total is 470.
        if (hasNext && point.level < next) {  // one point at most takes over at a level
            point = At(points, ++p);
            at.need = point.absVal > 0 ? Wide(point.absVal) : at.need + point.weight;
            at.total += at.need;
            ++next;
        } else {
            const Wide steps = (hasNext ? std::min(level, point.level) : level) - next + 1;
            // The sum of a run in one go: 2 steps from need 100 with weight 10 add 2 * 100 + 10 *
            // 2 * 3 / 2 = 230, which is 110 + 120. It has to come before `need` moves on.
            at.total += steps * at.need + Wide(point.weight) * steps * (steps + 1) / 2;
            at.need += steps * point.weight;
            next += int64_t(steps);
        }
    }
    return at;
}

}  // namespace

void ExpTableData::AddInflectPt(int32_t level, int32_t weight, int32_t absVal) {
    const auto point = std::make_shared<ExpTablePtData>();
    point->level = level;
    point->weight = weight;
    point->absVal = absVal;
    pts.push_back(point);
}

int32_t ExpTableData::CalcMaxExp(int32_t level) const {
    return Saturated(Saturated64(Grow(initialVal, pts, isZeroBased ? 0 : 1, level).need));
}

// Sums the levels already passed, hence `curLevel - 1`, and adds what was gathered in the current
// one.
int32_t ExpTableData::CalcAccumulatedExp(int32_t curLevel, int32_t curExp) const {
    const int32_t first = isZeroBased ? 0 : 1;
    return curLevel <= first ? curExp : Saturated(Saturated64(Grow(initialVal, pts, first, curLevel - 1).total + curExp));
}

// Pays for one level after another. With a flat need of 100, level 1 with 50 and 200 more ends at
// level 3 with 50 left; with maxLevel 2 it ends there with exp 0 and remainExp 150. At or above
// maxLevel, level and exp come back as they were.
ExpTableData::Result ExpTableData::CalcNewLevelAndExp(int32_t curLevel, int32_t maxLevel, int32_t curExp, int32_t incExp,
                                                      float maxExpRate) const {
    if (curLevel >= maxLevel) return {curLevel, curExp, 0};
    // Added in 64 bits, as two large int32_t values could overflow.
    int64_t exp = int64_t(curExp) + incExp;
    int32_t level = curLevel;
    int32_t lastPoint = 0;
    for (const Ptr<ExpTablePtData>& point : pts)
        if (point) lastPoint = std::max(lastPoint, point->level);
    for (; level < maxLevel; ++level) {
        const int32_t maxExp = CalcMaxExp(level), need = FloatUtil::ToInt(float(maxExp) * maxExpRate);
        if (exp < need) break;
        exp -= need;
        // Spares a walk through a long free tail, where each step would call Grow again. The
        // loop's own ++level then brings it to maxLevel.
        if (need <= 0 && level > lastPoint && CalcMaxExp(level + 1) == maxExp) level = maxLevel - 1;  // all that follow are free too
    }
    if (level < maxLevel) return {level, Saturated(exp), 0};
    return {maxLevel, 0, Saturated(exp)};
}

void AccExpTableData::AddInflectPt(int32_t level, int64_t weight) {
    const auto point = std::make_shared<LongExpInflectPt>();
    point->x = level;
    point->y = weight;
    inflectPts.push_back(point);
}

int64_t AccExpTableData::CalcMaxExp(int32_t level) const {
    return Saturated64(Grow(initialVal, inflectPts, isZeroBased ? 0 : 1, level).need);
}

int64_t AccExpTableData::CalcAccumulatedExp(int32_t curLevel, int64_t curExp) const {
    const int32_t first = isZeroBased ? 0 : 1;
    return curLevel <= first ? curExp : Saturated64(Grow(initialVal, inflectPts, first, curLevel - 1).total + curExp);
}

// Doubles its step until a level is out of reach, then halves the gap. With a flat need of 100
// from level 1, a total of 350 tries 2, 4 and 8, then 6 and 5, and gives level 4 with 50.
AccExpTableData::Result AccExpTableData::CalcLevelAndExpFromAccumulatedExp(int64_t accumExp) const {
    const int32_t first = isZeroBased ? 0 : 1;
    // The highest level whose way there the total covers. One that takes nothing to pass ends the table: there is no last level else.
    const auto covers = [&](int32_t level) { return CalcMaxExp(level) > 0 && CalcAccumulatedExp(level, 0) <= accumExp; };
    int32_t low = first, high = INT32_MAX;
    if (!covers(first + 1)) return {first, accumExp};
    int32_t step = 1;
    // The sum is tested in 64 bits first, so `low + step` can't overflow in the call.
    while (low + int64_t(step) < high && covers(low + step)) {
        low += step;
        step = step > INT32_MAX / 2 ? INT32_MAX / 2 : step * 2;
    }
    if (low + int64_t(step) < high) high = low + step;
    // From here on `low` is covered, and `high` is either not covered or still INT32_MAX, which is
    // never tried.
    while (high - int64_t(low) > 1) {
        const int32_t middle = int32_t((int64_t(low) + high) / 2);
        if (covers(middle)) low = middle;
        else high = middle;
    }
    return {low, accumExp - CalcAccumulatedExp(low, 0)};
}

}  // namespace game
