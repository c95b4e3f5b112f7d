#pragma once

#include <cstdint>

#include "core/Clock.h"
#include "engine/base/DateTime.h"

namespace game {

/// The game server's clock as the client knows it. All schedules, cool-downs and creation times are server times.
///
/// A tick counts milliseconds since 1970 UTC. Every answer of the server sets the clock right; between answers it runs
/// on a clock that nobody can set, so turning the device's clock opens no shop early.
class TimeUtil {
public:
    /// The tick that never comes.
    static constexpr int64_t Never = INT64_MAX;

    /// The device's UTC time when the game started, run on from there without jumps.
    static int64_t GetCurrentClientTick();
    static int64_t GetCurrentServerTick() { return ConvertClientToServerTick(GetCurrentClientTick()); }
    /// The server has just said that it is `tick`. What is no time (0 or less) is ignored.
    static void SyncTick(int64_t tick);
    static int64_t ConvertClientToServerTick(int64_t clientTick);  // not below 0
    static int64_t ConvertServerToClientTick(int64_t serverTick);  // not below 0

    /// How far the server's wall clock is ahead of UTC. The device's own offset until the server has told its.
    static int64_t ServerTimeZoneOffset();
    static void SetServerTimeZoneOffset(int64_t offsetMs);
    static void ClearServerTimeZoneOffset();

    static DateTime GetServerDateTime(int64_t tick);
    static DateTime GetCurrentServerDateTime() { return GetServerDateTime(GetCurrentServerTick()); }
    static DateTime ConvertTickToDateTimeUtc(int64_t tick) { return DateTime::FromWallMs(tick); }
    static DateTime ConvertTickToDateTimeLocal(int64_t tick);
    static int64_t ConvertServerDateTimeToTick(DateTime serverTime) { return serverTime.WallMs() - ServerTimeZoneOffset(); }
    static int64_t ConvertLocalDateTimeToTick(DateTime localTime);

    /// Negative once it has passed; Never for what has no end.
    static int64_t CalcRemainedTime(int64_t startTime, int64_t duration);

    // Parts of a span. What has begun counts as whole, so that no countdown shows zero too early.
    struct DayAndTime {
        int64_t day, hour, min, sec;
    };
    struct DayAndHour {
        int64_t day, hour;
    };
    struct HourAndMin {
        int64_t hour, min;  // hours run on beyond 24
    };
    struct MinAndSec {
        int64_t min, sec;  // minutes run on beyond 60
    };
    static DayAndTime TickToDayAndTime(int64_t span);
    static DayAndHour TickToDayAndHour(int64_t span);  // minutes that have begun count; seconds alone don't
    static HourAndMin TickToHourAndMin(int64_t span);
    static MinAndSec TickToMinAndSec(int64_t span);

    /// For tests: forgets what the server said, and reads another clock from now on. It must outlive its use.
    static void Reset(const Clock& clock = Clock::Device());
};

/// The server's time, as everything of an account counts it.
inline int64_t Now() { return TimeUtil::GetCurrentServerTick(); }

}  // namespace game
