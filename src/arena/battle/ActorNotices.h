/*
 * Declares one response type for each notice a live server sends about fighters or the battle as a
 * whole. One macro ties a packet id to its message class and leaves a single method, Process, to
 * be written in ActorNotices.cpp. There the same names are listed once more, sorted by whether
 * they hold everywhere or only at arenas, so the two lists have to be changed together.
 */
#pragma once

#include "arena/net/ArenaNet.h"

namespace Arena::Protocol {
// Names are enough here, because Process takes its message by reference. Code that reads a message
// needs the full class from arena/net/Messages.h.
class ActorAppearNotifyMsg;
class ActorChangeImmortalNotifyMsg;
class ActorDisappearNotifyMsg;
class ActorGainExpNotifyMsg;
class ActorLevelUpNotifyMsg;
class AddBuffNotifyMsg;
class ChangCantBeTargetNotifyMsg;
class ChangeScoreNotifyMsg;
class ChangeStateNotifyMsg;
class DecHpNotifyMsg;
class DespawnNotifyMsg;
class DieNotifyMsg;
class EnterPortalNotifyMsg;
class ExitPortalNotifyMsg;
class GainKillBonusScoreNotifyMsg;
class IncHpNotifyMsg;
class KillBossNotifyMsg;
class RecoveryNotifyMsg;
class ResetTargetNotifyMsg;
class ReviveNotifyMsg;
class WarpNotifyMsg;
}  // namespace Arena::Protocol

namespace game::ArenaNet {

// What a live server decides about fighters. Each changes the one whom it means, whoever leads him; somebody who isn't here is left out.
#define ACTOR_NOTICE(Name, Packet, Message)                                       \
    struct Name : ResponseEx<ArenaPacketId::Packet, ::Arena::Protocol::Message> { \
        void Process(const ::Arena::Protocol::Message& told) override;            \
    };

// This line becomes struct OnActorDie, derived from ResponseEx with NET_ACTOR_DIE_NOTIFY and
// DieNotifyMsg. Process is only declared by it, and as it overrides a virtual method, a new line
// here without a body in ActorNotices.cpp doesn't link.
ACTOR_NOTICE(OnActorDie, NET_ACTOR_DIE_NOTIFY, DieNotifyMsg)
ACTOR_NOTICE(OnActorRevive, NET_ACTOR_REVIVE_NOTIFY, ReviveNotifyMsg)
ACTOR_NOTICE(OnActorIncHp, NET_ACTOR_INC_HP_NOTIFY, IncHpNotifyMsg)
ACTOR_NOTICE(OnActorDecHp, NET_ACTOR_DEC_HP_NOTIFY, DecHpNotifyMsg)
ACTOR_NOTICE(OnActorAppear, NET_ACTOR_APPEAR_NOTIFY, ActorAppearNotifyMsg)
ACTOR_NOTICE(OnActorDisappear, NET_ACTOR_DISAPPEAR_NOTIFY, ActorDisappearNotifyMsg)
ACTOR_NOTICE(OnActorAddBuff, NET_ACTOR_ADD_BUFF_NOTIFY, AddBuffNotifyMsg)
ACTOR_NOTICE(OnActorRecovery, NET_ACTOR_RECOVERY_NOTIFY, RecoveryNotifyMsg)
ACTOR_NOTICE(OnActorDespawn, NET_ACTOR_DESPAWN_NOTIFY, DespawnNotifyMsg)  // leaves without dying
ACTOR_NOTICE(OnActorChangeState, NET_ACTOR_CHANGE_STATE_NOTIFY, ChangeStateNotifyMsg)
ACTOR_NOTICE(OnActorEnterPortal, NET_ACTOR_ENTER_PORTAL_NOTIFY, EnterPortalNotifyMsg)
ACTOR_NOTICE(OnActorExitPortal, NET_ACTOR_EXIT_PORTAL_NOTIFY, ExitPortalNotifyMsg)
ACTOR_NOTICE(OnActorWarp, NET_ACTOR_WARP_NOTIFY, WarpNotifyMsg)
ACTOR_NOTICE(OnResetTarget, NET_ACTOR_RESET_TARGET, ResetTargetNotifyMsg)
ACTOR_NOTICE(OnActorLevelUp, NET_ACTOR_LEVELUP_NOTIFY, ActorLevelUpNotifyMsg)
ACTOR_NOTICE(OnActorGainExp, NET_ACTOR_GAIN_EXP_NOTIFY, ActorGainExpNotifyMsg)
ACTOR_NOTICE(OnActorChangeImmortal, NET_ACTOR_CHANGE_IMMORTAL_NOTIFY, ActorChangeImmortalNotifyMsg)
ACTOR_NOTICE(OnActorChangeCantBeTargetState, NET_ACTOR_CHANGE_CANTBETARGET_NOTIFY, ChangCantBeTargetNotifyMsg)

// And about the whole battle.
ACTOR_NOTICE(OnChangeScore, NET_ARENA_CHANGE_SCORE, ChangeScoreNotifyMsg)
ACTOR_NOTICE(OnGainKillBonusScore, NET_ARENA_GAIN_KILL_BONUS_SCORE_NOTIFY, GainKillBonusScoreNotifyMsg)  // for whoever shows it
ACTOR_NOTICE(OnKillBoss, NET_ARENA_KILL_BOSS_NOTIFY, KillBossNotifyMsg)                                  // it ends soon; only people go on

#undef ACTOR_NOTICE

}  // namespace game::ArenaNet
