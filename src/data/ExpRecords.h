#pragma once

#include "data/CommonRecords.h"

namespace game {

struct ExpTablePtData {
    int32_t absVal = 0;
    int32_t level = 0;
    int32_t weight = 0;

    static const RecordType Type;
};

struct LongExpInflectPt {
    int32_t x = 0;
    int64_t y = 0;

    static const RecordType Type;
};

struct ExpTableData {
    int32_t initialVal = 0;
    List<Ptr<ExpTablePtData>> pts = Empty;
    bool isZeroBased = false;

    static const RecordType Type;

    struct Result {
        int32_t level, exp;
        int32_t remainExp;  // what the highest level has no use for
    };

    /// The need of a level grows by the weight of the point that covers it; a point with `absVal` sets it anew where it takes over.
    void AddInflectPt(int32_t level, int32_t weight, int32_t absVal = 0);
    /// What it takes to pass `level`.
    int32_t CalcMaxExp(int32_t level) const;
    Result CalcNewLevelAndExp(int32_t curLevel, int32_t maxLevel, int32_t curExp, int32_t incExp, float maxExpRate = 1) const;
    /// From the first level to `maxLevel`.
    int32_t CalcTotalExp(int32_t maxLevel) const { return CalcAccumulatedExp(maxLevel, 0); }
    int32_t CalcAccumulatedExp(int32_t curLevel, int32_t curExp) const;
};

struct AccExpTableData {
    int64_t initialVal = 0;
    List<Ptr<LongExpInflectPt>> inflectPts = Empty;
    bool isZeroBased = false;

    static const RecordType Type;

    struct Result {
        int32_t level;
        int64_t exp;
    };

    void AddInflectPt(int32_t level, int64_t weight);
    int64_t CalcMaxExp(int32_t level) const;
    int64_t CalcAccumulatedExp(int32_t curLevel, int64_t curExp) const;
    Result CalcLevelAndExpFromAccumulatedExp(int64_t accumExp) const;
};

}  // namespace game
