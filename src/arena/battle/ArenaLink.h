#pragma once

#include <optional>
#include <vector>

#include "battle/rules/actor/ActorCmd.h"

namespace game {

class NetworkService;

/// Ties one fighter to the line by which everybody hears what he does: his commands go out together once a step, and are done when they
/// come back, here as everywhere.
class ArenaLink : public ActorSystem, public BattleLink {
public:
    void Init(IActor& actor) override;
    void Bind(NetworkService& to);
    /// Null once that line has ended.
    NetworkService* Service() const { return service.lock().get(); }

    /// Null for somebody who is this machine's alone.
    static ArenaLink* Of(const IActor& actor) { return actor.NetId != 0 ? actor.FindSystem<ArenaLink>() : nullptr; }
    static NetworkService* ServiceOf(const IActor& actor);
    /// The signed-in player's, and not merely led by his machine.
    static bool IsOwned(const IActor& actor);
    /// A side's heroes, the player's own first. Whoever gets up is made anew, and still has his place.
    static std::vector<IActor*> HeroesOf(int32_t teamFlag);

    bool HasControl(const IActor& actor) const override;
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override;
    /// The server hasn't taken what he did: he begins anew. `forGood`: another machine leads him, or nobody does.
    void Refused(bool forGood);

    int32_t lastOrder = 0;           // counts what he was told to do; walks that wait for their moment heed only the last (LiveMoves)
    int64_t lastTold = 0;            // when his leader did what was heard last; the server's time
    std::optional<Vec3> placeAtEnd;  // where he stood when the battle was over

private:
    bool Commands() const;

    IActor* body = nullptr;
    std::weak_ptr<NetworkService> service;
    bool noControl = false;
    mutable uint64_t checkedFrame = ~uint64_t(0);
    mutable bool hasControl = false;
};

}  // namespace game
