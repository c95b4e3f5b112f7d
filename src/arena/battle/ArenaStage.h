#pragma once

#include "arena/net/ArenaNet.h"
#include "battle/rules/actor/BattleServer.h"

namespace Arena::Protocol {
class ActivateSpawnPointNotifyMsg;
class ChangeAIEnableStateNotifyMsg;
class ChangeSpawnPointAIEnableStateNotifyMsg;
class DeactivateSpawnPointNotifyMsg;
class InvokeTriggerNotifyMsg;
class SpawnSetActorAIPointNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

/// The server of the present arena game, as the rules of battles know it. Without a line nothing is asked, and nothing happens.
class ArenaStage final : public BattleServer {
public:
    void Ask(StageWish wish, int32_t guid, bool state, float delay) override;
    bool MoveLater(IActor& actor, Vec3 dest, MoveType type) override;
    bool StopLater(IActor& actor) override;
};

namespace ArenaNet {

/// Something that a stage wants: every client asks, the server does it once. `guid` of a point or a trigger.
#define STAGE_WISH(Name, Packet)                             \
    struct Name : Command<ArenaPacketId::Packet> {           \
        void Request(int32_t guid, bool state, float delay); \
    };
STAGE_WISH(InvokeTrigger, NET_ARENA_INVOKE_TRIGGER_REQUEST)
STAGE_WISH(ActivateSpawnPoint, NET_ARENA_ACTIVATE_SPAWNPOINT_REQUEST)
STAGE_WISH(Spawn, NET_ARENA_SPAWN_REQUEST)
STAGE_WISH(ChangeSpawnPointAIEnableState, NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE)
STAGE_WISH(ChangeSpawnPointCantBeTargetState, NET_ARENA_CHANGE_SPAWNPOINT_ENABLE_CANTBETARGET)
STAGE_WISH(SelfDestructSpawnPointActor, NET_ARENA_SELF_DESTRUCT_SPAWNPOINT_ACTOR)
STAGE_WISH(SpawnSetActorAIPoint, NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_REQUEST)
#undef STAGE_WISH
/// Where another one stands, whose place he takes.
struct SpawnAtPos : Command<ArenaPacketId::NET_ARENA_SPAWN_AT_POS_REQUEST> {
    void Request(int32_t guid, float x, float z, float angle, float delay);
};

#define STAGE_NOTICE(Name, Packet, Message)                                       \
    struct Name : ResponseEx<ArenaPacketId::Packet, ::Arena::Protocol::Message> { \
        void Process(const ::Arena::Protocol::Message& told) override;            \
    };
STAGE_NOTICE(OnActivateSpawnPoint, NET_ARENA_ACTIVATE_SPAWNPOINT_NOTIFY, ActivateSpawnPointNotifyMsg)
STAGE_NOTICE(OnDeactivateSpawnPoint, NET_ARENA_DEACTIVATE_SPAWNPOINT_NOTIFY, DeactivateSpawnPointNotifyMsg)
STAGE_NOTICE(OnChangeSpawnPointAIEnableStateNotify, NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE_NOTIFY,
             ChangeSpawnPointAIEnableStateNotifyMsg)
STAGE_NOTICE(OnChangeAIEnableStateNotify, NET_ARENA_CHANGE_AI_ENABLE_STATE_NOTIFY, ChangeAIEnableStateNotifyMsg)
STAGE_NOTICE(OnInvokeTrigger, NET_ARENA_INVOKE_TRIGGER_NOTIFY, InvokeTriggerNotifyMsg)
STAGE_NOTICE(OnSpawnSetActorAIPoint, NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_NOTIFY, SpawnSetActorAIPointNotifyMsg)
#undef STAGE_NOTICE

}  // namespace ArenaNet
}  // namespace game
