#pragma once

#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class FeatureType : int32_t { None, ManorDefense, WorldBoss, Tournament, SurvivalPvp, Dominion, GuildWar, Chess };
const EnumType* EnumNames(const FeatureType*);

struct ExpTablePtData;
struct FeatureData;
struct LongExpInflectPt;

struct BalanceData {
    static const RecordType Type;
};

struct FeatureBalanceData : BalanceData {
    List<Ptr<FeatureData>> opened = Empty;

    static const RecordType Type;
};

struct BalanceVersion : BalanceData {
    int32_t version = 0;
    String date;

    static const RecordType Type;
};

struct FeatureData {
    int32_t type = 0;
    bool stable = false;
    bool development = false;

    static const RecordType Type;
};

struct Tuple2f {
    float x = 0;
    float y = 0;

    static const RecordType Type;
};

struct Tuple2 {
    int32_t x = 0;
    int32_t y = 0;

    /// Both ends belong to it.
    bool IsInRange(int32_t value) const { return x <= value && value <= y; }

    static const RecordType Type;
};

struct ExpTableData {
    int32_t initialVal = 0;
    List<Ptr<ExpTablePtData>> pts = Empty;
    bool isZeroBased = false;

    static const RecordType Type;
};

struct AccExpTableData {
    int64_t initialVal = 0;
    List<Ptr<LongExpInflectPt>> inflectPts = Empty;
    bool isZeroBased = false;

    static const RecordType Type;
};

struct AdmobAdUnit {
    String ios;
    String aos;

    static const RecordType Type;
};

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

struct LocalizedMsgSchema {
    String code;
    String title;
    String msg;

    static const RecordType Type;
};

}  // namespace game
