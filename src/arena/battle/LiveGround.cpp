/*
 * Reports to the server when fighters led by this machine step on or off start points, capture
 * points and damaging ground, and shows what the server decides about such places. Start and
 * capture points are polled from the layout with a distance test, and a list kept for each place
 * turns that into single Enter and Leave requests. Damage areas get their changes from a
 * StageVolume over their own collider instead. In the other direction, notifies convert the end of
 * a capture to client ticks, keep the owning side and open warp points, while lamps are rebuilt
 * for whoever holds the capture points.
 */
#include "arena/battle/LiveGround.h"

#include <algorithm>

#include "arena/battle/ArenaLink.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"
#include "battle/rules/stage/StageTrigger.h"
#include "battle/show/effect/EffectLoader.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_ENUM_NAMED(WarpPoint::ConfigType, "WarpPoint.ConfigType", Active, Deactive, Exit)
RECORD_IN(WarpPoint, Config, type, obj)
MEMBERS(ArenaDamageArea, areaName, activeOnStart)
MEMBERS(WarpPoint, id, configs)

namespace ArenaNet {
namespace {

namespace Protocol = Arena::Protocol;

/// A fighter has stepped on some ground, or left it.
#define STEP_BY_NAME(Name, Packet)                               \
    struct Name : Command<ArenaPacketId::Packet> {               \
        void Request(const IActor& actor, const String& place) { \
            Protocol::Name##Msg message;                         \
            message.set_id(actor.NetId);                         \
            message.set_name(std::string(place.View()));         \
            Emit(message);                                       \
        }                                                        \
    };                                                           \
    const Known<Name> known##Name(AtArena);
// Start points are named to the server by their side's flag, sent as an int32, where the other
// places go by a string.
#define STEP_BY_SIDE(Name, Packet)                                 \
    struct Name : Command<ArenaPacketId::Packet> {                 \
        void Request(const IActor& actor, TeamFlagType teamFlag) { \
            Protocol::Name##Msg message;                           \
            message.set_id(actor.NetId);                           \
            message.set_teamflag(int32_t(teamFlag));               \
            Emit(message);                                         \
        }                                                          \
    };                                                             \
    const Known<Name> known##Name(AtArena);
// The first argument also builds the message's class and the constant's name: EnterCapturePoint
// needs Protocol::EnterCapturePointMsg and gives knownEnterCapturePoint. A new step therefore has
// to be spelled just as its message is.
STEP_BY_NAME(EnterCapturePoint, NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST)
STEP_BY_NAME(LeaveCapturePoint, NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST)
STEP_BY_SIDE(EnterStartPoint, NET_ACTOR_ENTER_START_POINT_REQUEST)
STEP_BY_SIDE(LeaveStartPoint, NET_ACTOR_LEAVE_START_POINT_REQUEST)
STEP_BY_NAME(EnterDamageArea, NET_ACTOR_ENTER_DAMAGE_AREA_REQUEST)
STEP_BY_NAME(LeaveDamageArea, NET_ACTOR_LEAVE_DAMAGE_AREA_REQUEST)
#undef STEP_BY_NAME
#undef STEP_BY_SIDE

const Known<OnStartCapture> onStartCapture(AtArena);
const Known<OnChangeCaptureState> onChangeCaptureState(AtArena);
const Known<OnActivatePortal> onActivatePortal(AtArena);

}  // namespace

void OnStartCapture::Process(const Protocol::StartCaptureNotifyMsg& told) {
    // This object's own; nobody has heard of it yet.
    const_cast<Protocol::StartCaptureNotifyMsg&>(told).set_completetime(Service().ToClientTick(told.completetime()));
}
void OnChangeCaptureState::Process(const Protocol::ChangeCaptureStateNotifyMsg& told) { owner = told.teamflag(); }
void OnActivatePortal::Process(const Protocol::ActivatePortalNotifyMsg& told) {
    const Stage* stage = Stage::Instance();
    if (!stage) return;
    std::vector<WarpPoint*> points;  // those of other kinds of games stand in layouts that are asleep
    // One list gathers the warp points below every root of every scene, since the notify brings an
    // id and not the scene it belongs to.
    for (const auto& scene : stage->GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(points);
    // The first point with this id is opened. An id that no point has ends here, so the player
    // gets no alert about a way he couldn't find.
    const auto point = std::ranges::find(points, told.id(), &WarpPoint::id);
    if (point == points.end()) return;
    (*point)->Activate(true);
    UIAlert::Tell("code.onactivateportal.1");
}

}  // namespace ArenaNet

using namespace ArenaNet;

// ---- places of the layout ----

bool LiveGround::IsOn(const Component& place, float range, const IActor& actor) {
    // The fighter's own radius widens the place, and the edge counts as on it: with a range of 3
    // and a radius of 0.5, he is on it at a distance of 3.5 and off it at 3.6.
    return MathHelper::Distance2D(place.Object().Position(), actor.Position()) <= range + actor.Radius();
}

/// `Enter` and `Leave` are only told of whom this machine leads. Who comes under its lead here has stepped on it then.
template <class Enter, class Leave>
static void Watch(std::vector<Ref<IActor>>& inside, const Component& point, float range, const auto& place) {
    // Refs whose actor is gone read as null. They are dropped without a Leave, as there is no
    // NetId left to send.
    std::erase_if(inside, [](const auto& actor) { return !actor; });
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->NetId == 0) continue;
        const bool isHere = LiveGround::IsOn(point, range, *actor);
        const auto known = std::ranges::find(inside, actor.Get(), &Ref<IActor>::Get);
        // Here and listed, or away and unlisted, means that nothing has changed. So a led fighter
        // who stands on a place through a hundred updates sends one Enter.
        if (isHere == (known != inside.end())) continue;
        // Someone led elsewhere who stands here gets past the check above on each update and stays
        // unlisted. The first update that finds him led by this machine lists him and sends his
        // Enter.
        const bool isLed = actor->HasControlAuthority();
        // `known` is no longer valid after either of these two lines; what follows goes by
        // `isHere` alone.
        if (!isHere) inside.erase(known);
        else if (isLed) inside.push_back(actor);
        NetworkService* service = isLed ? ArenaLink::ServiceOf(*actor) : nullptr;
        if (service && isHere) service->GetCommand<Enter>().Request(*actor, place);
        else if (service) service->GetCommand<Leave>().Request(*actor, place);
    }
}

// A place met for the first time gets an empty list, so whoever is led here and already stands on
// it is told as entering. The key is the component's address, which start and capture points can
// share one map by.
void LiveGround::Update(const StageLayout& layout) {
    for (const auto& point : layout.All<StartPoint>())
        if (point) Watch<EnterStartPoint, LeaveStartPoint>(inside[point.Get()], *point, point->range, point->teamFlag);
    for (const auto& point : layout.All<CapturePoint>())
        if (point) Watch<EnterCapturePoint, LeaveCapturePoint>(inside[point.Get()], *point, point->range, point->pointName);
}

LiveGround::~LiveGround() {
    for (const auto& lamp : lamps)
        if (lamp) EffectLoader::Despawn(lamp.Get());
}
// Each call clears the old lamps and lights new ones, even if the owner is the same as before.
void LiveGround::ShowOwner(const StageLayout& layout, Owner owner) {
    for (const auto& lamp : std::exchange(lamps, {}))
        if (lamp) EffectLoader::Despawn(lamp.Get());
    // Adds one effect at each capture point to `lamps`. A point that is gone, or an effect that
    // can't be spawned, is passed over.
    const auto light = [&](const char* path) {
        for (const auto& point : layout.All<CapturePoint>()) {
            GameObject* lamp = point ? EffectLoader::SpawnNormalEffectByPath(path) : nullptr;
            if (!lamp) continue;
            lamp->SetPosition(point->Object().Position());
            lamps.emplace_back(lamp);
        }
    };
    light(owner == Owner::None ? "Effect/Arena/LampNone" : owner == Owner::We ? "Effect/Arena/LampBlue" : "Effect/Arena/LampRed");
    // A side's lamps get a second effect on top: with two capture points and Owner::We, `lamps`
    // ends up with two of LampBlue and two of LampTurnsBlue. For None it holds just two of
    // LampNone.
    if (owner != Owner::None) light(owner == Owner::We ? "Effect/Arena/LampTurnsBlue" : "Effect/Arena/LampTurnsRed");
}

// ---- places with an object of their own ----

void ArenaDamageArea::Show(bool on) {
    // Only what stands below is switched. The object itself stays as it is, because its collider
    // and this component's OnUpdate are needed whether or not the ground is shown.
    for (const auto& part : Object().Children()) part->SetActive(on);
}
void ArenaDamageArea::OnUpdate() {
    const Collider* ground = Object().Get<Collider>();
    if (!ground || !ActorManager::HasInstance()) return;
    // Has to run before the two loops, which read the changes it finds.
    volume.Update(*ground);
    for (const auto& actor : volume.Entered())
        if (NetworkService* service = ArenaLink::ServiceOf(*actor); service && actor->HasControlAuthority())
            service->GetCommand<EnterDamageArea>().Request(*actor, areaName);
    for (const auto& actor : volume.Left())
        if (NetworkService* service = ArenaLink::ServiceOf(*actor); service && actor->HasControlAuthority())
            service->GetCommand<LeaveDamageArea>().Request(*actor, areaName);
}
void WarpPoint::Activate(bool on) {
    // Active and Exit objects are seen while the way is open, Deactive ones while it is closed.
    // Activate(true) gives on, on and off for the three types in their order, Activate(false) the
    // reverse. OnCreate calls it with false, so each way starts closed.
    for (const Config& config : configs)
        if (config.obj) config.obj->SetActive(on ? config.type != ConfigType::Deactive : config.type == ConfigType::Deactive);
}

// The method is a template argument, so each use is a plain function without state, as the
// trigger's table takes it. An action whose object isn't a damage area does nothing.
template <auto method>
static void Switch(StageTrigger&, const StageTrigger::TriggerAction& action) {
    if (auto* area = action.GetObject<ArenaDamageArea>()) (area->*method)();
}
// Nobody uses these two by name: constructing them is what ties the action types to the methods.
const TriggerActionKind activateDamageArea(StageTrigger::ActionType::ActivateDamageArea, Switch<&ArenaDamageArea::Activate>),
    deactivateDamageArea(StageTrigger::ActionType::DeactivateDamageArea, Switch<&ArenaDamageArea::Deactivate>);

}  // namespace game
