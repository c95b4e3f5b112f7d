#pragma once

#include <map>
#include <mutex>
#include <set>
#include <tuple>
#include <vector>

#include "data/ArenaGameRecords.h"

namespace game {

/// How a game has ended for one team. It stands with the account until the team asks.
struct LiveResult {
    Ptr<Arena_GameInfo> room;  // as it stood at the end, without its heroes
    int32_t state = 0;         // Arena::GameResultState
    int32_t score = 0;
    int64_t playTime = 0;   // ms
    bool isAbsent = false;  // the team had gone before the end
    struct Hero {
        String id;
        int32_t race = 0, kill = 0, death = 0, assist = 0;
        float damageDealt = 0, maxDamageDealt = 0, damageTaken = 0;
        static const RecordType Type;
    };
    List<Ptr<Hero>> heroes = Empty;  // the team's own
    static const RecordType Type;
};

/// A game that a team has paid for. Played alone it is known by this alone. It stands with the account, too.
struct LiveStart {
    static constexpr const char* Posted = "live game";  // with the accounts: the last one of each team
    String gameId = Empty;                              // with others
    int32_t gameType = 0;
    bool isSolo = false, isHelper = false;
    int64_t time = 0;
    int32_t race = 0;  // who leads
    float might = 0;   // of a game played alone: the attack of all who may have fought
    static const RecordType Type;
};

/// Another company's hero whom the host of a game has hired for it.
struct HiredHero {
    String id, teamId;
    int32_t race = 0, grade = 0, awkLevel = 0;
    bool isPaid = false;
};

/// What the live server and the game server tell each other about games. Both reach it from their own threads.
class LiveDesk {
public:
    /// The game in which a team has a place.
    void SetToken(const String& teamId, Ptr<const Arena_GameToken> token);
    /// It has none there any more. Whichever it has found elsewhere meanwhile stays.
    void DropToken(const String& teamId, const String& gameId);
    Ptr<const Arena_GameToken> Token(const String& teamId) const;
    /// Those who have a place in that game.
    std::vector<String> TeamsIn(const String& gameId) const;

    /// A room that people may come into, without its entries. Null: it has closed, or the battle has begun.
    void SetRoom(const String& gameId, Ptr<const Arena_GameInfo> room);
    Ptr<const Arena_GameInfo> Room(const String& gameId) const;
    /// As long as there is the room.
    void Invite(const String& teamId, const String& gameId);
    bool IsInvited(const String& teamId, const String& gameId) const;
    List<Ptr<Arena_GameInfo>> InvitationsOf(const String& teamId) const;
    /// Somebody was invited, didn't come, and can't any more.
    struct CalledOff {
        String teamId, hostId, gameId;
    };
    /// Since the last question. The chat tells them.
    std::vector<CalledOff> TakeCalledOff();

    /// Those who are in the room now. Whoever was paid stays so, as long as there is the game.
    void SetHired(const String& gameId, const String& hostId, std::vector<HiredHero> heroes);
    /// Nobody, if he isn't its host.
    std::vector<HiredHero> HiredBy(const String& teamId, const String& gameId) const;
    void SetPaid(const String& gameId, const std::vector<HiredHero>& heroes);
    void Forget(const String& gameId);

    /// Whether his game still goes on, and he may still get up after so many falls: whoever asks over a slow line may be too late.
    bool SellsTicket(const String& teamId, const String& gameId, int32_t deathCount) const;
    void EndSale(const String& teamId, const String& gameId, int32_t deathCount);
    /// To revive a hero after so many falls.
    void AddTicket(const String& teamId, const String& gameId, int32_t deathCount);
    bool HasTicket(const String& teamId, const String& gameId, int32_t deathCount) const;
    /// False: there is none.
    bool UseTicket(const String& teamId, const String& gameId, int32_t deathCount);

    /// Somebody goes to another company's raid: it counts for his day once that begins.
    void Join(const String& teamId);
    /// False: he doesn't. Once.
    bool TakeJoin(const String& teamId);

private:
    mutable std::mutex lock;
    std::map<String, Ptr<const Arena_GameToken>> tokens;
    std::map<String, Ptr<const Arena_GameInfo>> rooms;
    std::set<std::pair<String, String>> invitations;  // team and game
    std::vector<CalledOff> calledOff;
    struct Company {
        String hostId;
        std::vector<HiredHero> heroes;
        std::set<String> paid;
    };
    std::map<String, Company> hired;                                  // by game
    std::set<std::tuple<String, String, int32_t>> tickets, stayDown;  // team, game and fall
    std::set<String> joined;
};

}  // namespace game
