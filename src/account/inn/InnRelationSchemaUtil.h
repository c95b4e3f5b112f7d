#pragma once

#include "data/Global.h"

namespace game {

/// What was done with a hero at the inn, in two numbers: its kind and how often above, the second of the last time below.
class InnRelationSchemaUtil {
public:
    static constexpr int32_t MakeHighInt(int32_t type, int32_t cnt) { return int32_t(uint32_t(type) << 16 | (uint32_t(cnt) & 0xFFFF)); }
    static constexpr int32_t MakeLowInt(int64_t lastTimeSec) { return int32_t(uint32_t(lastTimeSec)); }
    static constexpr int64_t MakeInteractionValue(int32_t highInt, int32_t lowInt) { return Global::MakeLong(highInt, lowInt); }

    static constexpr int32_t GetTypeFromHighInt(int32_t highInt) { return int32_t(uint32_t(highInt) >> 16); }
    static constexpr int32_t GetCntFromHighInt(int32_t highInt) { return highInt & 0xFFFF; }
    static constexpr int64_t GetLastTimeSecFromLowInt(int32_t lowInt) { return uint32_t(lowInt); }
    static constexpr int32_t GetType(int64_t value) { return GetTypeFromHighInt(Global::GetHighInt(value)); }
    static constexpr int32_t GetCnt(int64_t value) { return GetCntFromHighInt(Global::GetHighInt(value)); }
    static constexpr int64_t GetLastTimeSec(int64_t value) { return GetLastTimeSecFromLowInt(Global::GetLowInt(value)); }
};

}  // namespace game
