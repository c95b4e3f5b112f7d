/*
 * Turns moments and spans into text in the player's language. A moment becomes a DateTime on the
 * server's, the player's or the UTC clock, a span is split into units, and Localizer keys or fixed
 * patterns make the words. Nothing is stored between calls, so a text that has to follow the clock
 * or the language must be asked for again.
 */
#include "text/TimeFormatter.h"

#include <algorithm>
#include <charconv>

#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"

namespace game {

// Minutes are dropped. Hours 0 and 12 have words of their own, 9 is written as it is, and 15
// becomes 3 with the afternoon's key.
String TimeFormatter::GetSpecifiedTimeStringOfClock(int64_t tick) {
    const int hour = TimeUtil::GetServerDateTime(tick).Hour();
    if (hour == 0) return Localizer::LT("code.timeformatter.1");
    if (hour == 12) return Localizer::LT("code.timeformatter.2");
    return hour > 12 ? Format(Localizer::LT("code.timeformatter.3"), hour - 12) : Format(Localizer::LT("code.timeformatter.4"), hour);
}

String TimeFormatter::GetHourHere(int64_t tick) {
    const DateTime here = TimeUtil::ConvertTickToDateTimeLocal(tick);
    if (here.Minute() != 0) return Format("{0:HH:mm}", here);
    // The player's local time is read as if it were the server's, because the function called here
    // converts back with the server's clock. Passing `tick` itself would name the server's hour.
    return GetSpecifiedTimeStringOfClock(TimeUtil::ConvertServerDateTimeToTick(here));
}

String TimeFormatter::GetRemainTimeString(int64_t span) {
    const auto t = TimeUtil::TickToDayAndTime(span);
    if (t.day != 0) return Format(Localizer::LT("code.timeformatter.11"), t.day, t.hour);
    return Format(Localizer::LT("code.timeformatter.5"), Format("{0:00}", t.hour), Format("{0:00}", t.min), Format("{0:00}", t.sec));
}

String TimeFormatter::GetSpecifiedTimeString(int64_t span, int num) {
    const auto t = TimeUtil::TickToDayAndTime(span);
    const struct {
        int64_t count;
        const char* key;
    } units[] = {{t.day, "code.timeformatter.6"},
                 {t.hour, "code.timeformatter.7"},
                 {t.min, "code.timeformatter.8"},
                 {t.sec, "code.timeformatter.9"}};
    String text = Empty;
    for (const auto& unit : units) {
        // A zero unit is skipped without using up `num`: 1 day, 0 hours and 5 minutes with `num` 2
        // gives the day and the minutes. A negative `num` only moves further from 0, so it never
        // stops the list.
        if (unit.count < 1 || num == 0) continue;
        if (!text.empty()) text += ' ';
        text += Format(Localizer::LT(unit.key), unit.count);
        --num;
    }
    return text;
}

String TimeFormatter::GetMinAndSecString(int64_t span) {
    const auto t = TimeUtil::TickToMinAndSec(span);
    return Format("{0:D2}:{1:D2}", t.min, t.sec);
}

String TimeFormatter::GetDateString(int64_t tick) {
    return Format(Localizer::CurLanguage() == SystemLanguageId::English ? "{0:d MMM yyyy}" : "{0:yyyy.M.d}",
                  TimeUtil::ConvertTickToDateTimeLocal(tick));
}

int64_t TimeFormatter::LastDay(int64_t endTime) {
    constexpr int64_t OneDay = 24 * 60 * 60 * 1000;
    // For an end at midnight opening the 18th, days ahead give the start of the 17th, during the
    // 17th it is the present moment, and afterwards the last millisecond of the 17th. Without the
    // -1 it would name the 18th.
    return std::clamp(Now(), endTime - OneDay, endTime - 1);
}
String TimeFormatter::GetRangeDateString(int64_t startTime, int64_t endTime) {
    // A period shorter than a day can have a LastDay before its start: from 18:00 to midnight,
    // asked the day before, it is 00:00. The start is named then.
    return Format(Localizer::LT("code.timeformatter.10"), TimeUtil::GetServerDateTime(startTime),
                  TimeUtil::GetServerDateTime(std::max(startTime, LastDay(endTime))));
}

std::optional<int32_t> TimeFormatter::GetUTCOffsetByTimeZone(std::string_view timezone) {
    size_t sign = timezone.find('+');
    if (sign == std::string_view::npos) sign = timezone.find('-');
    if (sign == std::string_view::npos) return std::nullopt;
    int32_t hours = 0;
    const char* const end = timezone.data() + timezone.size();
    const auto read = std::from_chars(timezone.data() + sign + 1, end, hours);
    // The number must reach the end of the text: "UTC+5:30" stops at the colon and gives nothing,
    // not 5. A sign without digits fails as well.
    if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
    return timezone[sign] == '-' ? -hours : hours;
}

String TimeFormatter::GetServerTimeStringByTimeZone(std::string_view timezone) {
    const std::optional<int32_t> hours = GetUTCOffsetByTimeZone(timezone);
    if (!hours) return Empty;
    const DateTime there = TimeUtil::ConvertTickToDateTimeUtc(TimeUtil::GetCurrentClientTick()).AddMs(*hours * int64_t(3600000));
    // Korean halves of the day are written out and put before the pattern; other languages leave
    // them to the formatter.
    const char* const half = Localizer::CurLanguage() != SystemLanguageId::Korean ? "{0:tt}" : there.Hour() < 12 ? "오전" : "오후";
    return Format(std::string(half) + " {0:hh:mm} ({1})", there, timezone);
}

}  // namespace game
