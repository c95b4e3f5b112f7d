#include "data/Almanac.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/PlanRecords.h"
#include "engine/base/DateTime.h"
#include "engine/record/Type.h"
#include "engine/text/WrittenDay.h"

namespace game {
namespace {

/// Two times of a row, and the days that stand there.
struct Window {
    int64_t *start, *end;
    /// What begins anew each day keeps to the servers' days, or its first one would be missing. All else is found again by the moment at
    /// which it began, which mustn't move when the servers go over to summer time: it keeps to days of UTC.
    bool countsDays = false;
    int64_t firstDay = *start, endDay = *end;

    PlanTimeRangeSchema In(int year) const {
        const bool isOverNewYear = endDay <= firstDay;
        const int64_t zone = countsDays ? TimeUtil::ServerTimeZoneOffset() : 0;
        return {WrittenDay::In(year, firstDay) - zone, WrittenDay::In(year + isOverNewYear, endDay) - zone};
    }
    /// The year in which the window begins that holds the tick, or that is the next.
    int YearAt(int64_t tick) const {
        const int thisYear = DateTime::FromWallMs(tick).Year();
        int year = thisYear - 1;
        while (year <= thisYear && In(year).end <= tick) ++year;
        return year;
    }
};

std::mutex lock;
std::vector<Window> windows;                  // under the lock
std::atomic<int64_t> turned = 0, ending = 0;  // between these no window ends
std::atomic<int64_t> turnedZone = 0;          // where the servers stood then

/// Others may be reading the row.
void Put(int64_t* time, int64_t value) { std::atomic_ref(*time).store(value, std::memory_order_relaxed); }

/// Most of the many rows have no time in them, however deep one looks.
bool HasTimes(const Type& type);
bool HasTimes(const RecordType& type) {
    static std::unordered_map<const RecordType*, bool> known;  // under the lock
    const auto [answer, isNew] = known.emplace(&type, true);   // those that hold each other may have some
    if (!isNew) return answer->second;
    return known[&type] = (type.base && HasTimes(*type.base)) ||
                          std::ranges::any_of(type.members, [](const Member& member) { return HasTimes(*member.type); });
}
bool HasTimes(const Type& type) {
    return type.kind == Kind::Int64 || (type.record && HasTimes(*type.record)) || (type.element && HasTimes(*type.element));
}

bool CountsDays(const RecordType& type, const void* record) {
    if (&type == &AchievementSetData::Type) return true;  // who joins the list of a day
    return &type == &PlanSchema::Type && static_cast<const PlanSchema*>(record)->repeatType == int32_t(PlanRepeatType::Daily);
}

void Collect(const Type& type, void* value);
void Collect(const RecordType& type, void* record) {
    if (type.base) Collect(*type.base, record);
    int64_t* start = nullptr;
    for (const Member& member : type.members) {
        void* const value = member.In(record);
        if (member.type->kind != Kind::Int64) {
            Collect(*member.type, value);
            continue;
        }
        auto* const time = static_cast<int64_t*>(value);
        if (!WrittenDay::ComesEachYear(*time)) continue;
        if (start) windows.push_back({start, time, CountsDays(type, record)});
        start = start ? nullptr : time;
    }
}
void Collect(const Type& type, void* value) {
    if (!HasTimes(type)) return;
    if (type.kind == Kind::Record) Collect(*type.record, value);
    if (type.kind == Kind::RecordPtr && type.ptr->get(value)) Collect(*type.record, type.ptr->get(value));
    for (size_t i = 0; type.kind == Kind::List && i < type.list->size(value); ++i) Collect(*type.element, type.list->at(value, i));
    for (size_t i = 0; type.kind == Kind::Dict && i < type.dict->size(value); ++i) Collect(*type.element, type.dict->valueAt(value, i));
}

/// A row for each season that there will be. What doesn't come each year stays as it is.
template <class Season>
void CountOn(List<Ptr<Season>>& seasons, Ptr<PlanSchema> Season::* openPlan) {
    constexpr DateTime Opened(2026, 12, 1), Last(2099, 12, 1);  // the first season began in the month in which the game opened
    const auto comesBack = [&](const Ptr<Season>& season) {
        return season && (*season).*openPlan && WrittenDay::ComesEachYear(((*season).*openPlan)->startDate);
    };
    if (seasons.empty() || !std::ranges::all_of(seasons, comesBack)) return;
    List<Ptr<Season>> all = Empty;
    int32_t number = seasons.front()->season;
    for (int64_t time = Opened.WallMs(); time < Last.WallMs();)
        for (const Ptr<Season>& row : seasons) {
            const auto season = std::make_shared<Season>(*row);
            const auto plan = std::make_shared<PlanSchema>(*((*row).*openPlan));
            const Window days{&plan->startDate, &plan->endDate};
            const PlanTimeRangeSchema window = days.In(days.YearAt(time));
            plan->startDate = window.start;
            plan->endDate = time = window.end;
            (*season).*openPlan = plan;
            season->season = number++;
            all.push_back(season);
        }
    seasons = std::move(all);
}

}  // namespace

void Almanac::Turn(int64_t now) {
    const int64_t zone = TimeUtil::ServerTimeZoneOffset();
    if (turned <= now && now < ending && zone == turnedZone) return;
    const std::lock_guard guard(lock);
    int64_t from = INT64_MIN, until = INT64_MAX;
    for (const Window& window : windows) {
        const int year = window.YearAt(now);
        const auto [start, end] = window.In(year);
        Put(window.start, start);
        Put(window.end, end);
        from = std::max(from, window.In(year - 1).end);
        until = std::min(until, end);
    }
    turned = from;
    ending = until;
    turnedZone = zone;
}

PlanTimeRangeSchema Almanac::WindowBefore(const PlanSchema& plan) {
    const std::lock_guard guard(lock);
    const auto found = std::ranges::find(windows, &plan.startDate, &Window::start);
    return found == windows.end() ? PlanTimeRangeSchema() : found->In(DateTime::FromWallMs(plan.startDate).Year() - 1);
}

void Almanac::Read(const RecordType& type, void* container) {
    if (&type == &ArenaBalanceData::Type) CountOn(static_cast<ArenaBalanceData*>(container)->worldBossDatas, &WorldBossData::openPlan);
    if (&type == &GuildWarBalanceData::Type)
        CountOn(static_cast<GuildWarBalanceData*>(container)->seasons, &GuildWarSeasonData::seasonOpenPlan);
    const std::lock_guard guard(lock);
    Collect(type, container);
    turned = ending = 0;
}

void Almanac::Forget() {
    const std::lock_guard guard(lock);
    windows.clear();
    turned = ending = 0;
}

}  // namespace game
