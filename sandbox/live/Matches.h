#pragma once

#include "sandbox/live/LiveServer.h"

namespace game {

/// Brings together those who look for a game: proposes one, and opens its room when all have agreed.
class LiveMatches final : public LivePart {
public:
    explicit LiveMatches(LiveServer& server) : server(server) {}

    Arena::ResultCode Wait(const LivePeerPtr& peer, int32_t gameType);
    /// False: he wasn't waiting.
    bool StopWaiting(const LivePeerPtr& peer);
    /// To the proposal that he has.
    Arena::ResultCode Answer(const LivePeerPtr& peer, bool accepts);
    int32_t CountWaiting(int32_t gameType) const;  // 0: for any
    void Step(int64_t now) override;
    void OnLeft(const LivePeerPtr& peer) override;

private:
    struct Waiting {
        LivePeerPtr peer;
        int32_t gameType;
        int64_t since;
    };
    struct Match {
        String id;
        int32_t gameType;
        int64_t end;
        std::vector<std::pair<LivePeerPtr, bool>> people;  // and who has agreed
    };

    void Propose(int32_t gameType, size_t count, int64_t now);
    void Cancel(Match& match);

    LiveServer& server;
    std::vector<Waiting> line;
    std::vector<Match> matches;
};

}  // namespace game
