#pragma once

#include <vector>

#include "core/RecordBasics.h"
#include "sandbox/live/LiveServer.h"

namespace game {

struct Arena_GameInfo;
namespace Arena::Virtual {
struct ActorInfo;
}

/// The road's companies in rooms. While somebody is in the yard, two raids and a great boss wait there for people who come along; and
/// whoever is asked into another's room comes a little later.
class Companions final : public LivePart {
public:
    explicit Companions(LiveServer& server) : server(server) {}

    /// Those heroes of a company who may come, the strongest first, dressed for that game. Under the accounts' lock.
    static List<Ptr<Arena::Virtual::ActorInfo>> HeroesFor(const TeamSchema& company, int32_t gameType, int32_t count);
    /// A room as one of them opens it, with its own heroes in it. Under the accounts' lock.
    static Ptr<Arena_GameInfo> RoomOf(const LiveServer& server, const TeamSchema& company, int32_t gameType);

    /// The first of them for whom there is a place comes in a few seconds.
    void Invite(const String& gameId, List<Ptr<Arena::Virtual::ActorInfo>> heroes);
    void Open(const Ptr<Arena_GameInfo>& room) { Open(room, Call); }
    /// Somebody has come to the yard: there must be rooms already when he asks for them.
    void Welcome() { OpenMissing(server.Now()); }
    void Step(int64_t now) override;

private:
    enum Kind { FirstRaid, HardRaid, GreatBoss, Call };
    struct Hosted {
        String gameId, teamId;
        Kind kind;
        int64_t begins = 0;  // when the host gets ready, too; 0: he waits for his guests
    };
    struct Coming {
        String gameId;
        List<Ptr<Arena::Virtual::ActorInfo>> heroes;
        int64_t arrives;
    };
    void Open(const Ptr<Arena_GameInfo>& room, Kind kind);
    void OpenMissing(int64_t now);
    void OpenAnother(Kind kind, int64_t now);
    bool SeeTo(Hosted& hosted, int64_t now);

    LiveServer& server;
    std::vector<Hosted> rooms;
    std::vector<Coming> coming;
    String lastHosts[Call];
    int64_t nextLook = 0;
};

}  // namespace game
