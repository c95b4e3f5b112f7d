/*
 * Carries what a stage wants to the arena server, and carries out what the server tells back. Ask
 * picks the command for a wish, and that command's Request packs a protobuf message and hands it
 * to Emit; the stage itself isn't changed on the way out. The Process methods are the way back:
 * they look up a point, trigger or actor by the id in the notice and act on it, and an id that
 * isn't found changes nothing. Moves and stops take another road, through LiveMoves.
 */
#include "arena/battle/ArenaStage.h"

#include "arena/battle/ArenaSystem.h"
#include "arena/battle/LiveMoves.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"
#include "engine/base/Log.h"

namespace game {

bool ArenaStage::MoveLater(IActor& actor, Vec3 dest, MoveType type) { return LiveMoves::MoveLater(actor, dest, type); }
bool ArenaStage::StopLater(IActor& actor) { return LiveMoves::StopLater(actor); }

namespace ArenaNet {

namespace Protocol = Arena::Protocol;

// Makes one constant at namespace scope, so it is constructed during static initialisation. Each
// command and notice that the header declares has its line here.
#define KNOWN(Name) const Known<Name> known##Name(AtArena);
KNOWN(InvokeTrigger)
KNOWN(ActivateSpawnPoint)
KNOWN(Spawn)
KNOWN(SpawnAtPos)
KNOWN(ChangeSpawnPointAIEnableState)
KNOWN(ChangeSpawnPointCantBeTargetState)
KNOWN(SelfDestructSpawnPointActor)
KNOWN(SpawnSetActorAIPoint)
KNOWN(OnActivateSpawnPoint)
KNOWN(OnDeactivateSpawnPoint)
KNOWN(OnChangeSpawnPointAIEnableStateNotify)
KNOWN(OnChangeAIEnableStateNotify)
KNOWN(OnInvokeTrigger)
KNOWN(OnSpawnSetActorAIPoint)
#undef KNOWN

// ---- asked ----

/// Those that are about a spawn point differ in whether they switch something.
template <class Message>
static Message AboutPoint(int32_t guid, float delay) {
    Message message;
    message.set_pointid(guid);
    message.set_delay(delay);
    return message;
}
template <class Message>
static Message SwitchPoint(int32_t guid, bool state, float delay) {
    Message message = AboutPoint<Message>(guid, delay);
    message.set_state(state);
    return message;
}
template <class Message>
static Message About(int32_t guid) {
    Message message;
    message.set_id(guid);
    return message;
}

// A trigger goes by its id alone: Request(7, true, 2) sends only 7. The unnamed parameters keep
// the signature that STAGE_WISH declares for all wishes.
void InvokeTrigger::Request(int32_t guid, bool, float) { Emit(About<Protocol::InvokeTriggerMsg>(guid)); }
void SpawnSetActorAIPoint::Request(int32_t guid, bool, float) { Emit(About<Protocol::SpawnSetActorAIPointMsg>(guid)); }
void ActivateSpawnPoint::Request(int32_t guid, bool, float delay) { Emit(AboutPoint<Protocol::ActivateSpawnPointMsg>(guid, delay)); }
void Spawn::Request(int32_t guid, bool, float delay) { Emit(AboutPoint<Protocol::SpawnMsg>(guid, delay)); }
void SelfDestructSpawnPointActor::Request(int32_t guid, bool, float delay) {
    Emit(AboutPoint<Protocol::SelfDestructSpawnPointActor>(guid, delay));
}
void ChangeSpawnPointAIEnableState::Request(int32_t guid, bool state, float delay) {
    Emit(SwitchPoint<Protocol::ChangeSpawnPointAIEnableMsg>(guid, state, delay));
}
void ChangeSpawnPointCantBeTargetState::Request(int32_t guid, bool state, float delay) {
    Emit(SwitchPoint<Protocol::ChangeSpawnPointEnableCantBeTargetMsg>(guid, state, delay));
}
// No height is sent, only x, z and the angle.
void SpawnAtPos::Request(int32_t guid, float x, float z, float angle, float delay) {
    Protocol::SpawnAtPosMsg message = AboutPoint<Protocol::SpawnAtPosMsg>(guid, delay);
    message.set_x(x);
    message.set_z(z);
    message.set_angle(angle);
    Emit(message);
}

// ---- told ----

static SpawnPoint* FindPoint(int32_t guid) {
    // Without a stage the answer is a quiet null; with one, a missing layout is logged just as an
    // unknown id is. Callers have to test for null.
    const Stage* stage = Stage::Instance();
    SpawnPoint* point = stage && stage->Layout() ? stage->Layout()->FindSpawnPoint(guid) : nullptr;
    if (stage && !point) LogWarning("the layout has no spawn point " + std::to_string(guid));
    return point;
}

void OnActivateSpawnPoint::Process(const Protocol::ActivateSpawnPointNotifyMsg& told) {
    SpawnPoint* point = FindPoint(told.pointid());
    // A notice starts only points whose method is OnManual; for others it is dropped without a
    // log. Deactivation makes no such difference.
    if (point && point->spawnMethod == SpawnMethod::OnManual) point->Activate();
}
void OnDeactivateSpawnPoint::Process(const Protocol::DeactivateSpawnPointNotifyMsg& told) {
    if (SpawnPoint* point = FindPoint(told.pointid())) point->Deactivate();
}
void OnChangeSpawnPointAIEnableStateNotify::Process(const Protocol::ChangeSpawnPointAIEnableStateNotifyMsg& told) {
    SpawnPoint* point = FindPoint(told.pointid());
    if (!point) return;
    // The list may hold empty entries, and Of gives null for an actor whose NetId is 0, so both
    // are tested before the flag is set.
    for (const auto& actor : point->Actors())
        if (ArenaSystem* system = actor ? ArenaSystem::Of(*actor) : nullptr) system->EnableAI = told.state();
    told.state() ? point->EnableAI() : point->DisableAI();
}
void OnChangeAIEnableStateNotify::Process(const Protocol::ChangeAIEnableStateNotifyMsg& told) {
    IActor* actor = ActorManager::Instance().FindActorByNetId(told.actorid());
    if (!actor) return LogWarning("nobody here is " + std::to_string(told.actorid()) + ", whose mind is switched");
    // Two switches are kept in step: the flag in ArenaSystem, if the actor has one, and his AI
    // system, which is switched in either case.
    if (ArenaSystem* system = ArenaSystem::Of(*actor)) system->EnableAI = told.state();
    actor->AISystem().SetEnabled(told.state());
}
void OnInvokeTrigger::Process(const Protocol::InvokeTriggerNotifyMsg& told) {
    const Stage* stage = Stage::Instance();
    // An unknown trigger is passed over without a warning, unlike an unknown point.
    if (StageTrigger* trigger = stage && stage->Layout() ? stage->Layout()->FindTrigger(told.id()) : nullptr) trigger->InvokeByServer();
}
void OnSpawnSetActorAIPoint::Process(const Protocol::SpawnSetActorAIPointNotifyMsg& told) {
    const Stage* stage = Stage::Instance();
    SetActorAIPoint* point = stage && stage->Layout() ? stage->Layout()->FindSetActorAIPoint(told.id()) : nullptr;
    if (point) point->Spawn(false);
    else LogWarning("the layout has no point " + std::to_string(told.id()) + " that changes minds");
}

}  // namespace ArenaNet

/// A boss takes the place of whoever has pretended to be him.
static const IActor* FakeBossFor(int32_t guid) {
    const Stage* stage = Stage::Instance();
    const SpawnPoint* point = stage && stage->Layout() ? stage->Layout()->FindSpawnPoint(guid) : nullptr;
    // Only a boss point looks for a pretender. For other points, an unknown id or no layout the
    // answer is null, and Ask then sends a plain Spawn.
    if (!point || point->spawnType != SpawnType::Boss) return nullptr;
    return ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.ActorName == "$fakeboss"; });
}

void ArenaStage::Ask(StageWish wish, int32_t guid, bool state, float delay) {
    using namespace ArenaNet;
    // Without an arena service the wish is dropped, neither kept nor logged. The switch has no
    // default, so a wish without a case sends nothing either.
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (!arena) return;
    switch (wish) {
        case StageWish::Trigger:
            return arena->GetCommand<InvokeTrigger>().Request(guid, state, delay);
        case StageWish::Activate:
            return arena->GetCommand<ActivateSpawnPoint>().Request(guid, state, delay);
        case StageWish::Spawn:
            // For boss point 12 and a fake at x 3, z 8, angle 90 this sends SpawnAtPos with 12, 3,
            // 8, 90 and the delay. Without a fake, Spawn goes out with 12 and the delay.
            if (const IActor* fake = FakeBossFor(guid))
                return arena->GetCommand<SpawnAtPos>().Request(guid, fake->Position().x, fake->Position().z, fake->Angle(), delay);
            return arena->GetCommand<Spawn>().Request(guid, state, delay);
        case StageWish::EnableAI:
            return arena->GetCommand<ChangeSpawnPointAIEnableState>().Request(guid, state, delay);
        case StageWish::CantBeTarget:
            return arena->GetCommand<ChangeSpawnPointCantBeTargetState>().Request(guid, state, delay);
        case StageWish::SelfDestruct:
            return arena->GetCommand<SelfDestructSpawnPointActor>().Request(guid, state, delay);
        case StageWish::SetActorAI:
            return arena->GetCommand<SpawnSetActorAIPoint>().Request(guid, state, delay);
    }
}

}  // namespace game
