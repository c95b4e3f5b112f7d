#pragma once

#include "arena/net/ArenaNet.h"
#include "engine/base/Math.h"

namespace Arena::Protocol {
class ChangeAnimationStateNotifyMsg;
class MoveNotifyMsg;
class StopNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

class IActor;
class NetworkService;
enum class AnimationStateType : int32_t;
enum class MoveType : int32_t;

/// Where a server wants everybody to begin his own moves a moment later (NetworkPolicy::localLag), they travel by themselves: whoever
/// hears of one knows how long the walker has been on his way, and makes his copy arrive with him.
struct LiveMoves {
    /// False: moves travel with all other orders there.
    static bool MoveLater(IActor& actor, engine::Vec3 dest, MoveType type);
    static bool StopLater(IActor& actor);
    /// Those whom this machine leads. Somebody has just come in, or is heard again, maybe this player: servers know only where walks lead,
    /// not where a blow has ended them.
    static void TellWhereTheyStand();
    /// Of a copy that has `distance` to go, while the walker has gone for so many ms already. Below 0: he must be there by now.
    static float CatchUpSpeed(float distance, float ownSpeed, int64_t elapsed);
};

namespace ArenaNet {

struct Move : Command<ArenaPacketId::NET_ACTOR_MOVE_REQUEST> {
    void Request(const IActor& actor, MoveType moveType, engine::Vec3 dest, float overrideMoveSpeed);
};
struct Stop : Command<ArenaPacketId::NET_ACTOR_STOP_REQUEST> {
    void Request(const IActor& actor);
};
/// What people do in yards to be seen. The own hero does it, too, when it comes back.
struct ChangeAnimationState : Command<ArenaPacketId::NET_ACTOR_CHANGE_ANIMATION_STATE_REQUEST> {
    void Request(const IActor& actor, AnimationStateType state);
};
struct OnActorMove : ResponseEx<ArenaPacketId::NET_ACTOR_MOVE_NOTIFY, ::Arena::Protocol::MoveNotifyMsg> {
    void Process(const ::Arena::Protocol::MoveNotifyMsg& told) override;
};
struct OnActorStop : ResponseEx<ArenaPacketId::NET_ACTOR_STOP_NOTIFY, ::Arena::Protocol::StopNotifyMsg> {
    void Process(const ::Arena::Protocol::StopNotifyMsg& told) override;
};
struct OnChangeAnimationState
    : ResponseEx<ArenaPacketId::NET_ACTOR_CHANGE_ANIMATION_STATE_NOTIFY, ::Arena::Protocol::ChangeAnimationStateNotifyMsg> {
    void Process(const ::Arena::Protocol::ChangeAnimationStateNotifyMsg& told) override;
};

}  // namespace ArenaNet
}  // namespace game
