#pragma once

#include "core/RecordBasics.h"

namespace game {

struct PlanTimeRangeSchema;

/// A shop that gives more for a while.
struct ShopEventSchema {
    int32_t shopType = 0;
    String bannerUrl = Empty;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t eventBonusRate = 0;
    int32_t maxEventBuyCnt = 0;
    static const RecordType Type;
};

/// When an event takes place, by the operator's calendar.
struct EventInfoSchema {
    int32_t type = 0;
    int32_t subType = 0;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t repeatType = 0;
    List<Ptr<PlanTimeRangeSchema>> timeRanges = Empty;
    static const RecordType Type;
};

}  // namespace game
