/*
 * Turns what a client asks about those who stand in a world into changes of that world and notices
 * to everybody who looks on. World::Take finds the request's row in a table, and the row's handler
 * decodes the message, checks, where an actor acts, that the sender may speak for him, and then
 * acts. Small factories make most handlers: Reads does the decoding, and Relays, Crosses and
 * AtPoint build on it for messages passed on, places walked into or out of, and spawn points.
 * Since clients report the same event side by side, requests about spawn points and triggers must
 * pass IsFirstToAsk before they do anything.
 */
#include "arena/server/WorldRequests.h"

#include "arena/net/PacketTable.h"
#include "arena/server/Actor.h"
#include "arena/server/LevelPoints.h"
#include "arena/server/SpawnPoint.h"

namespace game::Arena::Virtual {
namespace {

using enum ArenaPacketId;
using Packets = PacketTable<ResultCode(const WorldRequests& asked)>;
using Handler = Func<ResultCode(const WorldRequests& asked)>;

constexpr size_t MaxSaid = 16 << 10;  // bytes at once: most of it is told to everybody
// Phases in which a row may be asked for: Take passes Fought while the world is active and Over
// once it has been deactivated.
constexpr uint32_t Fought = 1, Over = 2, Always = Packets::Always;

/// `act` hears the message.
template <class Message, class Act>
Handler Reads(Act act) {
    // The message lives only as long as the call, so an `act` that wants to keep something of it
    // must copy it.
    return [act](const WorldRequests& asked) {
        Message sent;
        if (!Read(asked.data, sent)) return ResultCode::Decode;
        // An `act` without a result can't fail: the comma runs it first and then answers Ok. One
        // that returns a ResultCode decides the answer itself.
        if constexpr (std::is_void_v<decltype(act(asked, sent))>) return act(asked, sent), ResultCode::Ok;
        else return act(asked, sent);
    };
}
/// The same message under another number, for everybody.
template <class Message>
Handler Relays(ArenaPacketId notice, void (*apply)(Actor&, const Message&) = nullptr) {
    return Reads<Message>([notice, apply](const WorldRequests& asked, const Message& sent) {
        // Nothing is changed or told before the actor is found and the sender may speak for him.
        // Unlike in Crosses, a refusal here reaches the sender as the result.
        Actor* actor = asked.world.FindActor(sent.id());
        if (!actor) return ResultCode::NoControl;
        if (const ResultCode may = asked.commands(*actor); may != ResultCode::Ok) return may;
        // The world takes the change over before others hear of it, so whoever reacts to the
        // notice finds the actor where it says he is.
        if (apply) apply(*actor, sent);
        asked.world.Broadcast(notice, sent);
        return ResultCode::Ok;
    });
}
/// Somebody has walked into something, or out of it.
template <class Message, class Tell>
Handler Crosses(bool isInside, Tell tell) {
    return Reads<Message>([isInside, tell](const WorldRequests& asked, const Message& sent) {
        // An actor who is gone, or whom the sender may not speak for, is passed over in silence:
        // `tell` isn't called, and the answer is still Ok.
        if (Actor* actor = asked.Own(sent.id())) tell(asked.world, *actor, sent, isInside);
    });
}
// For requests that clients send about the same spawn point: the first to ask brings it about, and
// the others get Ok without effect.
template <class Message>
Handler AtPoint(void (*act)(SpawnPoint&, const Message&)) {
    return Reads<Message>([act](const WorldRequests& asked, const Message& sent) {
        bool state = false;
        // Only some of these messages have a state. Where there is one it is part of what is
        // counted, so switching a point's AI on and switching it off are two different things to
        // ask; without one, false stands for all.
        if constexpr (requires { sent.state(); }) state = sent.state();
        SpawnPoint* point = asked.world.FindSpawnPoint(sent.pointid());
        // The point is looked up first, so that a number without a point leaves no entry among
        // what has been asked.
        if (point && asked.IsFirstToAsk(sent.pointid(), state)) act(*point, sent);
    });
}

// The point knows who stands on it before onArea is called, so a listener that looks at the point
// finds it up to date. For a name without a point neither happens.
constexpr auto Capture = [](World& world, Actor& actor, const auto& sent, bool isInside) {
    CapturePoint* point = world.FindCapturePoint(sent.name());
    if (!point) return;
    isInside ? point->Enter(actor) : point->Leave(actor);
    if (world.onArea) world.onArea(actor, sent.name(), isInside);
};
// Leaving sets the side to 0, whatever side the message names; 0 means that he stands on no start
// point.
constexpr auto Home = [](World&, Actor& actor, const auto& sent, bool isInside) {
    WorldRequests::SetHome(actor, isInside ? sent.teamflag() : 0);
};
constexpr auto Area = [](World& world, Actor& actor, const auto& sent, bool isInside) {
    if (world.onArea) world.onArea(actor, sent.name(), isInside);
};

// Built at the first call and kept from then on. The handlers hold nothing of a world, they get it
// with each request, so one table serves every world.
const Packets& Table() {
    static const Packets table{
        {NET_ACTOR_EXEC_CMD, Always, [](const WorldRequests& asked) { return asked.ExecCmd(); }},
        {NET_ACTOR_MOVE_REQUEST, Always,
         Relays<Protocol::MoveMsg>(
             NET_ACTOR_MOVE_NOTIFY,
             [](Actor& actor, const Protocol::MoveMsg& sent) { actor.SetPos({sent.cx(), sent.cz()}, {sent.x(), sent.z()}); })},
        {NET_ACTOR_STOP_REQUEST, Always,
         Relays<Protocol::StopMsg>(NET_ACTOR_STOP_NOTIFY,
                                   [](Actor& actor, const Protocol::StopMsg& sent) { actor.SetPos({sent.x(), sent.z()}); })},
        {NET_ACTOR_SHOW_EMOTICON_REQUEST, Always, Relays<Protocol::ShowEmoticonMsg>(NET_ACTOR_SHOW_EMOTICON_NOTIFY)},
        {NET_ACTOR_SHOW_MEDAL_REQUEST, Always, Relays<Protocol::ShowMedalMsg>(NET_ACTOR_SHOW_MEDAL_NOTIFY)},
        {NET_ACTOR_CHANGE_ANIMATION_STATE_REQUEST, Always,
         Relays<Protocol::ChangeAnimationStateMsg>(NET_ACTOR_CHANGE_ANIMATION_STATE_NOTIFY)},

        {NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, Always, Crosses<Protocol::EnterCapturePointMsg>(true, Capture)},
        {NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST, Always, Crosses<Protocol::LeaveCapturePointMsg>(false, Capture)},
        {NET_ACTOR_ENTER_START_POINT_REQUEST, Always, Crosses<Protocol::EnterStartPointMsg>(true, Home)},
        {NET_ACTOR_LEAVE_START_POINT_REQUEST, Always, Crosses<Protocol::LeaveStartPointMsg>(false, Home)},
        {NET_ACTOR_ENTER_DAMAGE_AREA_REQUEST, Always, Crosses<Protocol::EnterDamageAreaMsg>(true, Area)},
        {NET_ACTOR_LEAVE_DAMAGE_AREA_REQUEST, Always, Crosses<Protocol::LeaveDamageAreaMsg>(false, Area)},

        // Once all is over nobody comes any more; whoever asks for it then hasn't heard yet.
        {NET_ARENA_ACTIVATE_SPAWNPOINT_REQUEST, Fought,
         AtPoint<Protocol::ActivateSpawnPointMsg>([](SpawnPoint& point, const auto& sent) { point.Activate(sent.delay(), true); }),
         ResultCode::Ok},
        {NET_ARENA_DEACTIVATE_SPAWNPOINT_REQUEST, Fought,
         AtPoint<Protocol::DeactivateSpawnPointMsg>([](SpawnPoint& point, const auto&) { point.Deactivate(true); }), ResultCode::Ok},
        {NET_ARENA_SPAWN_REQUEST, Fought,
         AtPoint<Protocol::SpawnMsg>([](SpawnPoint& point, const auto& sent) { point.SpawnManually(sent.delay()); }), ResultCode::Ok},
        {NET_ARENA_SPAWN_AT_POS_REQUEST, Fought, AtPoint<Protocol::SpawnAtPosMsg>([](SpawnPoint& point, const auto& sent) {
        point.SpawnManually(sent.delay(), Vec2{sent.x(), sent.z()}, sent.angle());
    }),
         ResultCode::Ok},
        {NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE, Fought,
         AtPoint<Protocol::ChangeSpawnPointAIEnableMsg>(
             [](SpawnPoint& point, const auto& sent) { point.EnableAi(sent.delay(), sent.state()); }),
         ResultCode::Ok},
        {NET_ARENA_CHANGE_SPAWNPOINT_ENABLE_CANTBETARGET, Fought,
         AtPoint<Protocol::ChangeSpawnPointEnableCantBeTargetMsg>(
             [](SpawnPoint& point, const auto& sent) { point.EnableCantBeTarget(sent.delay(), sent.state()); }),
         ResultCode::Ok},
        {NET_ARENA_SELF_DESTRUCT_SPAWNPOINT_ACTOR, Fought,
         Reads<Protocol::SelfDestructSpawnPointActor>([](const WorldRequests& asked, const auto& sent) {
        SpawnPoint* point = asked.world.FindSpawnPoint(sent.pointid());
        // The order matters: the request is counted as asked even when the world has no triggers
        // or the point sends a boss, so a repetition is judged as a repetition in those cases,
        // too.
        if (point && asked.IsFirstToAsk(sent.pointid()) && !asked.world.Triggers().empty() && point->actorType != NetActorType::Boss)
            point->SelfDestruct(sent.delay());  // else nothing asks for it
    }),
         ResultCode::Ok},
        {NET_ARENA_INVOKE_TRIGGER_REQUEST, Always, Reads<Protocol::InvokeTriggerMsg>([](const WorldRequests& asked, const auto& sent) {
        // Asking for the trigger first keeps unknown numbers out of the count; InvokeTrigger then
        // runs once for what several clients report.
        if (asked.world.FindTrigger(sent.id()) && asked.IsFirstToAsk(sent.id())) asked.world.InvokeTrigger(sent.id());
    })},
        {NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_REQUEST, Always,
         Reads<Protocol::SpawnSetActorAIPointMsg>([](const WorldRequests& asked, const auto& sent) {
        // The id serves only to tell repetitions apart here. The world keeps nothing of the
        // message itself and passes it on as it came.
        if (asked.IsFirstToAsk(sent.id())) asked.world.Broadcast(NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_NOTIFY, sent);
    })},
        {NET_ARENA_USE_POTION_REQUEST, Always, Reads<Protocol::UsePotionMsg>([](const WorldRequests& asked, const auto& sent) {
        // Two numbers of different kinds: actorid is the one who drinks, id is the potion. The
        // sender must be allowed to speak for the drinker.
        if (Actor* actor = asked.Own(sent.actorid())) asked.UsePotion(*actor, sent.id());
    })},
    };
    return table;
}

}  // namespace

void WorldRequests::SetHome(Actor& actor, int32_t teamFlag) { actor.startArea = teamFlag; }
// Works on the two messages that the world keeps for this, so it must not be entered again for the
// same world before it is through: an inner call would overwrite the batch that the outer one
// still reads.
ResultCode WorldRequests::ExecCmd() const {
    auto& [batch, relayed] = *world.messages;
    if (!Read(data, batch)) return ResultCode::Decode;
    Actor* actor = world.FindActor(batch.id());
    if (!actor) return ResultCode::NoActor;
    if (const ResultCode may = commands(*actor); may != ResultCode::Ok) return may;
    // It still holds what the last batch left there. Without this, old commands would go out again
    // with the new ones; clearing a protobuf message keeps its memory for reuse.
    relayed.Clear();
    // What goes out is what the actor puts into `relayed`, not the batch as it was sent.
    actor->ExecCmd(batch, relayed);
    world.Broadcast(NET_ACTOR_EXEC_CMD, relayed);
    return ResultCode::Ok;
}

ResultCode World::Take(IVirtualNetwork& from, ArenaPacketId request, const std::string& data,
                       const Func<ResultCode(const Actor&)>& commands) {
    // Tested before anything is looked up or decoded: 16384 bytes still pass, 16385 are answered
    // with Decode, even for a request that the table doesn't know.
    if (data.size() > MaxSaid) return ResultCode::Decode;
    const Packets::Row* row = Table().Find(request);
    // WorldRequests consists of references to the arguments of this call, so a handler must be
    // done with it when it returns and can't keep it for later.
    return row ? row->Take(_activated ? Fought : Over, WorldRequests{*this, from, request, data, commands}) : ResultCode::NoGame;
}

}  // namespace game::Arena::Virtual
