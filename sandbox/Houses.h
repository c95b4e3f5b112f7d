#pragma once

#include <map>

#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/RankRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"

namespace game {

class Accounts;

/// Its part in the war of the houses.
struct HouseWarState {
    List<Ptr<GuildWarDailySchema>> days = Empty;  // yesterday's and today's
    int64_t seen = 0;                             // until then those without a player have attacked
    List<String> guards = Empty;                  // who defends tomorrow, as the keyholder wants it
    List<Ptr<RankDataSchema>> scores = Empty;     // of its people, since the season began and until today
    int32_t lastSeasonRank = 0;
    static const RecordType Type;
};

/// All that the servers keep of one house. It stands beside the teams: no team's record has a copy.
struct HouseState {
    Ptr<GuildSchema> guild;
    List<Ptr<GuildSquareSchema>> squares = Empty;
    List<Ptr<ShopSchema>> shops = Empty;
    List<Ptr<MailSchema>> mails = Empty;
    List<Ptr<RankDataSchema>> earned = Empty;  // its players' standing in the week that began then
    int64_t week = 0;
    int64_t lastDay = 0;  // on which those without a player have done theirs
    HouseWarState war;

    static const RecordType Type;

    /// Somebody has won standing for the house.
    void Earn(const String& teamId, int64_t standing, int64_t now);
    int64_t EarnedBy(const GuildMemberSchema& member, int64_t now) const;
    int64_t Standing(int64_t now) const;
    static int64_t WeekOf(int64_t now);  // when it began
    /// What everybody may know of it: not its purse, its letters or its notice.
    Ptr<GuildSchema> Card(const String& reader = Empty) const;  // who has moved out himself finds how long he must wait
};

/// The houses of these servers: those of players, and twelve that stand on the road anyway.
///
/// While a request runs, the caller's house is `Team().guild`, its yards, shelves and letters are the team's, and so the shared rules find
/// them. What is changed in any house is stored together with the team, or not at all.
class Houses {
public:
    explicit Houses(Accounts& accounts) : accounts(accounts) {}

    /// Null: there is none, or it has been given up.
    Ptr<HouseState> Find(const String& id);
    Ptr<HouseState> FindNamed(std::string_view name);
    Ptr<HouseState> FindNamedLike(std::string_view part);  // whatever its capitals
    List<Ptr<HouseState>> All();
    void Add(const Ptr<HouseState>& house);
    /// Where a company without a player lives; null: nowhere.
    Ptr<HouseState> HomeOf(const String& teamId);

    /// What a player has won this week for all the houses he has lived in: it counts for his own deeds.
    int64_t EarnedBy(const String& teamId, int64_t now);
    /// By this week's standing, the best first, with their places.
    List<Ptr<RankDataSchema>> Ranking(int64_t now);

    /// A team that somebody else has put out finds that it has no house any more.
    void Lend(TeamSchema& team);
    void TakeBack(TeamSchema& team);
    /// The same for a copy of the team: what was lent isn't its own.
    static void Strip(TeamSchema& team);
    /// For a team that moves in or out in the middle of a request.
    void Move(TeamSchema& team, const String& guildId);

    void Save();
    void Forget();  // all that hasn't been stored

private:
    struct Kept {
        Ptr<HouseState> house;
        std::string stored;
        bool isLent = false;  // since the last Save: somebody may have changed it
    };
    std::map<String, Kept>& Open();
    static Ptr<HouseState> Lent(Kept& kept);

    Accounts& accounts;
    std::map<String, Kept> houses;
    bool isOpen = false;
};

}  // namespace game
