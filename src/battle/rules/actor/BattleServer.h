#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace engine {
class World;
}

namespace game {

class IActor;
enum class MoveType : int32_t;

/// What stages leave to a server, because everybody must see it.
enum class StageWish : int32_t { Trigger, Activate, Spawn, EnableAI, CantBeTarget, SelfDestruct, SetActorAI };

/// Who decides a battle that several machines play. It keeps everybody's health, draws who dodges a blow, and says who comes, who goes and
/// who has fallen: whatever would change that here is asked of it instead, and done when it says so.
///
/// A battle that is decided on this machine has none.
class BattleServer {
public:
    BattleServer();
    virtual ~BattleServer();
    BattleServer(const BattleServer&) = delete;

    /// Null: it is decided here.
    static BattleServer* Of(World& world);
    /// Null, too, for whom it doesn't know: things that only stand on this machine.
    static BattleServer* Of(const IActor& actor);

    /// `guid`: of a point or trigger of the stage's layout. `delay` in seconds.
    virtual void Ask(StageWish wish, int32_t guid, bool state, float delay) = 0;
    /// Wants everybody to begin his own walks a moment later, and sees to it. False: they are orders like all others.
    virtual bool MoveLater(IActor& /*actor*/, Vec3 /*dest*/, MoveType /*type*/) { return false; }
    virtual bool StopLater(IActor& /*actor*/) { return false; }
};

}  // namespace game
