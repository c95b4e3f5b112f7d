/*
 * Works out who is where from the hour and from each company's place among Neighbours::All;
 * nothing is stored, so calls within one hour agree. The channels draw from companies that have
 * time, and a house shows only members whom no channel holds. A change to the draw for the
 * channels therefore changes the houses, too.
 */
#include "sandbox/Whereabouts.h"

#include <algorithm>
#include <vector>

#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/GuildRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"

namespace game {

static constexpr int32_t LastChannel = 5;  // in which there are any
static int64_t HourOf(int64_t now) { return now / PlanSchemaUtil::OneHour; }
/// Of the company at that place among all.
static bool HasTimeAt(int64_t place, int64_t hour) { return (place + hour + hour / 24) % 3 != 0; }  // nobody is away each evening

/// In the first channel twelve, in the next four three each. Nobody is in two of them.
List<String> Whereabouts::InChannel(int32_t channel, int64_t now) {
    constexpr int32_t First = 12, Others = 3;
    const auto& companies = Neighbours::All();
    const int64_t hour = HourOf(now);
    List<String> there = Empty;
    if (channel < 1 || channel > LastChannel) return there;
    std::vector<size_t> free;
    // In hour 24, place 2 gives 2 + 24 + 1 = 27 and is left out, while places 0 and 1 stay.
    for (size_t place = 0; place < companies.size(); ++place)
        if (HasTimeAt(int64_t(place), hour)) free.push_back(place);
    // Channel 1 takes 0 to 11, channel 2 takes 12 to 14, channel 5 takes 21 to 23. They stay apart
    // as long as at least 24 companies are free.
    const int32_t from = channel == 1 ? 0 : First + (channel - 2) * Others, count = channel == 1 ? First : Others;
    // Each hour moves the window on by seven, and the remainder wraps it round.
    for (int32_t i = 0; i < count; ++i) there.push_back(companies[free[size_t(hour * 7 + from + i) % free.size()]]->_id);
    return there;
}
bool Whereabouts::IsInChannel(const String& teamId, int64_t now) {
    for (int32_t channel = 1; channel <= LastChannel; ++channel)
        if (InChannel(channel, now).Contains(teamId)) return true;
    return false;
}

List<String> Whereabouts::InHouse(const GuildSchema& guild, int64_t now) {
    List<String> there = Empty;
    for (const auto& member : guild.members)
        if (Neighbours::Find(member->teamId) && !IsInChannel(member->teamId, now)) there.push_back(member->teamId);
    // Seeded by the hour, so that a house looks the same until the next one.
    MersenneTwister random{int32_t(HourOf(now))};
    for (size_t i = there.size(); i > 1; --i) std::swap(there[i - 1], there[size_t(random.Next()) % i]);
    // Stable, so that the shuffled order survives within both groups.
    std::ranges::stable_partition(there, [now](const String& id) { return HasTime(*Neighbours::Find(id), now); });
    // Three to six.
    const size_t some = 3 + size_t(random.Next()) % 4;
    if (there.size() > some) there.resize(some);
    return there;
}

bool Whereabouts::HasTime(const TeamSchema& company, int64_t now) {
    const auto& all = Neighbours::All();
    const auto place = std::ranges::find(all, company._id, &TeamSchema::_id) - all.begin();
    // A company that isn't on the list has the place after the last and so has no time.
    return place < std::ssize(all) && HasTimeAt(place, HourOf(now));
}

bool Whereabouts::CanCome(const TeamSchema& company, int32_t gameType, int64_t now) {
    if (company.isAI) return GameType::IsDuel(gameType) || HasTime(company, now);
    // A player without a raid record is judged by a blank one.
    return !GameType::IsRaid(gameType) || (company.raid ? *company.raid : RaidSchema()).CanPlay(gameType, company);
}

}  // namespace game
