/*
 * Runs client and server ticks on from a monotonic clock and turns them into dates and countdown
 * parts. One shared State keeps the readings taken at the start, the distance to the server that
 * SyncTick measures, and the zone offset. The last two are accessed atomically because other
 * threads read them; the clock and start readings are plain, so Reset must not overlap with other
 * use.
 */
#include "core/TimeUtil.h"

#include <atomic>

namespace game {

namespace {

// Zero can't mark a missing offset, since it is the valid one of UTC.
constexpr int64_t Unset = INT64_MIN;

struct State {
    const Clock* clock;
    int64_t startUtc, startMonotonic;
    int64_t ahead = 0;           // the server's tick before the client's, by the last answer. Other threads read it, too
    int64_t zoneOffset = Unset;  // so do they this

    explicit State(const Clock& c) : clock(&c), startUtc(c.UtcMs()), startMonotonic(c.MonotonicMs()) {}
};

State& Current() {
    static State state(Clock::Device());
    return state;
}

std::atomic_ref<int64_t> ZoneOffset() { return std::atomic_ref(Current().zoneOffset); }
int64_t Ahead() { return std::atomic_ref(Current().ahead).load(std::memory_order_relaxed); }

// Only a positive remainder rounds up: 1001 gives 2, 1000 gives 1, and -1500 gives -1.
int64_t CeilSeconds(int64_t span) { return span / 1000 + (span % 1000 > 0); }

int64_t Shift(int64_t tick, int64_t by) {
    if (tick == TimeUtil::Never) return tick;
    int64_t shifted;
    // An overflow ends at the limit on its side instead of wrapping round, so a far future tick
    // can't turn into a past one.
    if (__builtin_add_overflow(tick, by, &shifted)) return by > 0 ? TimeUtil::Never : 0;
    return shifted < 0 ? 0 : shifted;
}

}  // namespace

void TimeUtil::Reset(const Clock& clock) { Current() = State(clock); }

int64_t TimeUtil::GetCurrentClientTick() {
    const State& s = Current();
    return s.startUtc + s.clock->MonotonicMs() - s.startMonotonic;
}

void TimeUtil::SyncTick(int64_t tick) {
    if (tick <= 0) return;
    // If the server says 10500 while the client's tick is 10000, 500 is stored. Relaxed order is
    // enough, as no other data is published with the number.
    std::atomic_ref(Current().ahead).store(tick - GetCurrentClientTick(), std::memory_order_relaxed);
}

int64_t TimeUtil::ConvertClientToServerTick(int64_t clientTick) { return Shift(clientTick, Ahead()); }
int64_t TimeUtil::ConvertServerToClientTick(int64_t serverTick) { return Shift(serverTick, -Ahead()); }

int64_t TimeUtil::ServerTimeZoneOffset() {
    const Clock& clock = *Current().clock;
    int64_t offset = ZoneOffset().load(std::memory_order_relaxed);
    // The device is asked once; the answer then stays until an offset is set or cleared.
    if (offset == Unset) ZoneOffset().store(offset = clock.LocalOffsetMs(clock.UtcMs()), std::memory_order_relaxed);
    return offset;
}
void TimeUtil::SetServerTimeZoneOffset(int64_t offsetMs) { ZoneOffset().store(offsetMs, std::memory_order_relaxed); }
void TimeUtil::ClearServerTimeZoneOffset() { SetServerTimeZoneOffset(Unset); }

DateTime TimeUtil::GetServerDateTime(int64_t tick) { return DateTime::FromWallMs(tick).AddMs(tick == Never ? 0 : ServerTimeZoneOffset()); }

DateTime TimeUtil::ConvertTickToDateTimeLocal(int64_t tick) {
    return DateTime::FromWallMs(tick).AddMs(tick == Never ? 0 : Current().clock->LocalOffsetMs(tick));
}

int64_t TimeUtil::ConvertLocalDateTimeToTick(DateTime localTime) {
    const Clock& clock = *Current().clock;
    const int64_t wall = localTime.WallMs();
    // The offset belongs to a UTC time, but only the wall time is known. The first guess treats
    // the wall time as UTC; the second lookup uses the guess. One hour ahead of UTC, 12:00 leads
    // to 11:00, whose offset then decides.
    const int64_t near = wall - clock.LocalOffsetMs(wall);  // right but for the hours around a change of summer time
    return wall - clock.LocalOffsetMs(near);
}

int64_t TimeUtil::CalcRemainedTime(int64_t startTime, int64_t duration) {
    int64_t end;
    // A duration of Never overflows with any positive start; with a start of 0 the sum is Never
    // itself, which the next line catches.
    if (__builtin_add_overflow(startTime, duration, &end)) return Never;
    return end == Never ? Never : end - GetCurrentServerTick();
}

TimeUtil::DayAndTime TimeUtil::TickToDayAndTime(int64_t span) {
    // Rounding comes before splitting, so that it carries: 59001 ms become 60 s and thus 1 min 0
    // s, not 60 s.
    const int64_t s = CeilSeconds(span);
    return {s / 86400, s / 3600 % 24, s / 60 % 60, s % 60};
}
TimeUtil::DayAndHour TimeUtil::TickToDayAndHour(int64_t span) {
    // 61 minutes give 2 hours, but 60 minutes and 59 seconds give 1.
    const int64_t h = span / 3600000 + (span / 60000 % 60 > 0);
    return {h / 24, h % 24};
}
TimeUtil::HourAndMin TimeUtil::TickToHourAndMin(int64_t span) {
    // Here milliseconds alone don't count: 60999 gives 1 minute, 61000 gives 2.
    const int64_t m = span / 60000 + (span / 1000 % 60 > 0);
    return {m / 60, m % 60};
}
TimeUtil::MinAndSec TimeUtil::TickToMinAndSec(int64_t span) {
    const int64_t s = CeilSeconds(span);
    return {s / 60, s % 60};
}

}  // namespace game
