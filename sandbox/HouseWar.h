#pragma once

#include <utility>

#include "account/guild/GuildWarHours.h"
#include "sandbox/Houses.h"
#include "sandbox/WarForts.h"

namespace game {

class Caller;

/// The war of the houses: who meets whom, what comes of an attack, and who stands where. Making one brings all houses to this hour.
///
/// Whoever has no player attacks, too. When, and how well, follows from the day and the company: every question has the same answer.
class HouseWar {
public:
    explicit HouseWar(Caller& caller);

    const GuildWarHours hours;
    const WarForts forts;

    /// A house's day of war; null: it wasn't there.
    static Ptr<GuildWarDailySchema> FindDay(const HouseState& house, const GuildWarHours& day);
    /// The same for a day that has begun, without rivals when nobody has guarded the house.
    static GuildWarDailySchema& DayOf(HouseState& house, const GuildWarHours& day);
    GuildWarDailySchema& Today(HouseState& house) const { return DayOf(house, hours); }
    /// The first of its rivals today; null: it has none.
    Ptr<HouseState> RivalOf(HouseState& house) const;

    /// Who holds its forts tomorrow, in the order of the forts.
    List<String> GuardsOf(const HouseState& house) const;

    /// A fort of today's rival has fallen, and the caller hasn't had his share.
    bool OwesSomething() const;
    static bool Owes(const GuildWarOffenseFortressSchema& fort, const String& teamId) {
        return fort.hp <= 0 && !fort.rewarded.Contains(teamId);
    }
    /// Whoever hasn't fetched his share by night, or before he moves out, finds it in his letters.
    void PayWhatIsOwed(HouseState& house, const GuildWarHours& day, const String& teamId) const;
    /// A company's place among all that have attacked a fort, and how many they are; 0 and 0 for others.
    static std::pair<int32_t, int32_t> PlaceAt(const GuildWarOffenseFortressSchema& fort, const String& teamId);

    /// An attack is over.
    void Count(const GuildWarDailySchema& day, GuildWarOffenseFortressSchema& fortress, const String& teamId, int32_t score,
               int64_t time) const;
    /// For a client that knows none yet: what has come to its company day by day is one letter of each kind.
    static void JoinLetters(TeamSchema& team);
    /// What somebody has won for his house on a day that is over.
    static void Earn(HouseState& house, const String& teamId, int64_t score);
    /// What each company has won for a house this season, until now.
    List<Ptr<RankDataSchema>> ScoresOf(const HouseState& house) const;
    /// The houses by what all of theirs have won. Those that have won nothing have no place.
    List<Ptr<RankDataSchema>> Ranking() const;

private:
    void Begin(const GuildWarHours& day) const;
    void End(const GuildWarHours& day, bool tells) const;
    void EndSeason() const;
    void Fight(HouseState& house, const GuildWarHours& day, int64_t until) const;

    Caller& caller;
};

}  // namespace game
