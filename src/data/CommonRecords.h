/*
 * Declares small value records shared by the game data, each with a static Type that describes it
 * to the record system.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Enums.h"

namespace game {

struct BalanceData {
    static const RecordType Type;
};

// Its own Type hides the one of BalanceData, and a static member isn't virtual, so the static type
// decides which is used.
struct BalanceVersion : BalanceData {
    int32_t version = 0;
    String date;

    static const RecordType Type;
};

struct Tuple2f {
    float x = 0;
    float y = 0;

    static const RecordType Type;
};

// With x 3 and y 5, IsInRange accepts 3, 4 and 5; with x above y it accepts nothing.
struct Tuple2 {
    int32_t x = 0;
    int32_t y = 0;

    /// Both ends belong to it.
    bool IsInRange(int32_t value) const { return x <= value && value <= y; }

    static const RecordType Type;
};

struct AdmobAdUnit {
    String ios;
    String aos;

    static const RecordType Type;
};

struct LocalizedMsgSchema {
    String code;
    String title;
    String msg;

    static const RecordType Type;
};

}  // namespace game
