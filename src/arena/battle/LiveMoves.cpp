/*
 * Carries walks, stops and animation states between this machine and the server. Where the policy
 * has a local lag, an order given here is sent at once but begins only when the lag is over, and a
 * counter in ArenaLink lets a newer order cancel it. The receiving side uses the message's server
 * tick and the same lag to learn how long the walker has been on his way, and picks a speed that
 * brings the copy in together with him. Moves and stops are followed by copies led elsewhere,
 * while animation states are played on whoever bears the number.
 */
#include "arena/battle/LiveMoves.h"

#include "arena/battle/ArenaLink.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/stage/Stage.h"
#include "core/TimeUtil.h"
#include "showcase/Reaction.h"

namespace game {
namespace {

/// Does it once the lag is over, unless another order has come.
template <class Do>
void AfterLag(IActor& actor, ArenaLink& link, int32_t lag, Do act) {
    // Moves and stops share this counter. If a move takes number 5 and a stop takes 6 before the
    // lag is over, the move finds 6 when its time comes and does nothing, while the stop is
    // carried out.
    const int32_t order = ++link.lastOrder;
    if (Stage* stage = Stage::Instance())
        stage->GetTweens().After(&actor, float(lag) / 1000, [&actor, &link, order, act] {
            if (link.lastOrder == order) act(actor);
        });
}

}  // namespace

bool LiveMoves::MoveLater(IActor& actor, Vec3 dest, MoveType type) {
    ArenaLink* link = ArenaLink::Of(actor);
    NetworkService* service = link && actor.HasControlAuthority() ? link->Service() : nullptr;
    if (!service || service->Policy().localLag <= 0) return false;
    // Sent before the wait begins, so that the lag covers the message's way to the others. Follow
    // takes the same lag off again.
    service->GetCommand<ArenaNet::Move>().Request(actor, type, dest, -1);
    AfterLag(actor, *link, service->Policy().localLag, [type, dest](IActor& walker) { MoveTask::Play(walker, type, dest); });
    return true;
}
bool LiveMoves::StopLater(IActor& actor) {
    ArenaLink* link = ArenaLink::Of(actor);
    NetworkService* service = link && actor.HasControlAuthority() ? link->Service() : nullptr;
    if (!service || service->Policy().localLag <= 0) return false;
    const MoveTask* walk = actor.ActionSystem().Task<MoveTask>(false);
    // He stands already, which counts as done: true, with nothing sent.
    if (!walk || !walk->IsActive()) return true;
    service->GetCommand<ArenaNet::Stop>().Request(actor);
    AfterLag(actor, *link, service->Policy().localLag, [](IActor& walker) { walker.ActionSystem().ForceStop(); });
    return true;
}

float LiveMoves::CatchUpSpeed(float distance, float ownSpeed, int64_t elapsed) {
    // The time left is what the whole way takes at his own speed, less what has passed. For 10
    // units at speed 5 with 500 ms gone, that is 10 / (2 - 0.5), about 6.7. With 2500 ms gone it
    // is 10 / -0.5 = -20, and with exactly 2000 ms the division by zero gives infinity, which
    // callers have to catch. A negative `elapsed` makes him slower than his own speed.
    return distance / (distance / ownSpeed + float(elapsed) / -1000);
}

void LiveMoves::TellWhereTheyStand() {
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->NetId == 0 || actor->IsDead() || !actor->HasControlAuthority()) continue;
        const MoveTask* walk = actor->ActionSystem().Task<MoveTask>(false);
        // A task can be found that is no longer active. Its old destination would send him off
        // again, so then the place where he stands is told instead.
        const bool isWalking = walk && walk->IsActive();
        actor->Exec(
            &MoveCmd::Create(*actor, isWalking ? walk->Dest() : actor->Position(), isWalking ? walk->moveType : MoveType::Normal, false));
    }
}

namespace ArenaNet {

namespace Protocol = Arena::Protocol;

const Known<Move> move(Everywhere);
const Known<Stop> stop(Everywhere);
// Animation states are known at lobby and guild alone, whereas moves and stops are known
// everywhere.
const Known<ChangeAnimationState> changeAnimationState(AtLobby | AtGuild);
const Known<OnActorMove> onActorMove(Everywhere);
const Known<OnActorStop> onActorStop(Everywhere);
const Known<OnChangeAnimationState> onChangeAnimationState(AtLobby | AtGuild);

void Move::Request(const IActor& actor, MoveType moveType, Vec3 dest, float overrideMoveSpeed) {
    Protocol::MoveMsg message;
    message.set_id(actor.NetId);
    message.set_type(int32_t(moveType));
    // cx and cz are where he is now, x and z where he is going. No height is sent; receivers put 0
    // for it.
    message.set_cx(actor.Position().x);
    message.set_cz(actor.Position().z);
    message.set_x(dest.x);
    message.set_z(dest.z);
    // Goes out as a server tick, the one clock that sender and receivers share.
    message.set_timestamp(Service().ToServerTick(TimeUtil::GetCurrentClientTick()));
    message.set_overridemovespeed(overrideMoveSpeed);
    Emit(message);
}
void Stop::Request(const IActor& actor) {
    Protocol::StopMsg message;
    message.set_id(actor.NetId);
    message.set_x(actor.Position().x);
    message.set_z(actor.Position().z);
    message.set_angle(actor.Angle());
    message.set_timestamp(Service().ToServerTick(TimeUtil::GetCurrentClientTick()));
    Emit(message);
}
void ChangeAnimationState::Request(const IActor& actor, AnimationStateType state) {
    Protocol::ChangeAnimationStateMsg message;
    message.set_id(actor.NetId);
    message.set_state(int32_t(state));
    Emit(message);
}

/// Whom somebody else leads. The own ones have begun by themselves.
static IActor* FindCopy(int32_t id) {
    IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(id) : nullptr;
    return actor && !actor->HasControlAuthority() ? actor : nullptr;
}
template <class Message>
static void Follow(const NetworkService& service, IActor& actor, const Message& told, Func<void()> arrived) {
    const Vec3 to{told.x(), 0, told.z()};
    const int64_t now = service.ToServerTick(TimeUtil::GetCurrentClientTick());
    // The walker set off one lag after he sent this. Sent at 1000 with a lag of 150 and heard at
    // 1400, he has been walking for 250 ms. Heard before the lag is over, the result is negative
    // and the copy walks more slowly instead of waiting.
    const int64_t elapsed = now - told.timestamp() - service.Policy().localLag;
    const float speed = LiveMoves::CatchUpSpeed(MathHelper::Distance2D(actor.Position(), to), actor.MoveSpeed(), elapsed);
    // The speed is infinite if he should arrive this very moment, and not a number if there is
    // neither way nor time left. Neither can be walked at, so -1 goes in its place.
    MoveTask::Play(actor, MoveType::DeadReckoning, to, std::isfinite(speed) ? speed : -1, std::move(arrived));
}

void OnActorMove::Process(const Protocol::MoveNotifyMsg& told) {
    if (IActor* actor = FindCopy(told.id())) Follow(Service(), *actor, told, nullptr);
}
void OnActorStop::Process(const Protocol::StopNotifyMsg& told) {
    constexpr float There = 0.1f;
    IActor* actor = FindCopy(told.id());
    if (!actor) return;
    // Written as a negation so that a distance that is not a number also halts him, instead of
    // starting a walk towards it.
    if (!(MathHelper::Distance2D(actor->Position(), {told.x(), 0, told.z()}) >= There)) return actor->ActionSystem().ForceStop();
    // Runs on arrival, when the actor may be gone: the Ref is then null, and so is the cast's
    // result. Turning him before the walk would be lost, since he faces where he goes.
    Follow(Service(), *actor, told, [who = Ref<IActor>(actor), angle = told.angle()] {
        if (auto* walker = dynamic_cast<Character*>(who.Get())) walker->SetAngle(angle);
    });
}
void OnChangeAnimationState::Process(const Protocol::ChangeAnimationStateNotifyMsg& told) {
    IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(told.id()) : nullptr;
    if (!actor) return;
    actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    React(*actor, AnimationStateType(told.state()), true);  // once: nobody walks while he cheers
}

}  // namespace ArenaNet
}  // namespace game
