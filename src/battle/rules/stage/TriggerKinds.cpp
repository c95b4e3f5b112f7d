/*
 * Holds two tables that connect the script of a stage to the battle: one watch function per
 * condition type and one run function per action type. A watch subscribes the trigger to an event,
 * whose handler later calls Meet; a run function looks up a component on the action's target and
 * either acts on it or asks the battle server. The actions register themselves through static
 * objects while the program starts, and other files can add or replace entries in the same way.
 */
#include <algorithm>

#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/MovingPlatform.h"
#include "battle/rules/stage/Prop.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"

// What triggers of stages listen to, and what they do. Kinds that only show stand in battle/show.

namespace game {
namespace {

using Condition = StageTrigger::TriggerCondition;
using Action = StageTrigger::TriggerAction;

// ---- conditions ----

/// boolParameter: whoever leaves (or comes, for Exit) arms it anew. strParameter: whom it means.
bool WatchVolume(StageTrigger&, Condition&) { return true; }

/// objParameter: the point.
bool WatchSpawnPointClear(StageTrigger& trigger, Condition& condition) {
    SpawnPoint* point = condition.objParameter ? condition.objParameter->Get<SpawnPoint>() : nullptr;
    if (point) point->ClearEvent.Add(&trigger, [&trigger](SpawnPoint&) { trigger.Meet(); });
    return point != nullptr;
}
/// intParameter: the group. Those found before the trigger count.
bool WatchSpawnPointGroupClear(StageTrigger& trigger, Condition& condition) {
    const Stage* stage = Stage::Instance();
    if (!stage || !stage->Layout()) return false;
    for (const auto& point : stage->Layout()->SpawnPoints()) {
        // The handlers below keep a reference to the condition itself, so the trigger's list of
        // conditions must not be reallocated once it is being watched.
        if (!point || point->groupId != condition.intParameter) continue;
        ++condition.checkSpawnPointCount;
        point->ClearEvent.Add(&trigger, [&trigger, &condition](SpawnPoint&) {
            // A group of three counts 3, 2, 1, 0, and the third clear meets the condition. The
            // count is added to and not reset here, so watching the same condition twice would
            // count each point double.
            if (--condition.checkSpawnPointCount <= 0) trigger.Meet();
        });
    }
    return condition.checkSpawnPointCount > 0;
}
/// intParameter: the wave, from 1; boolParameter: any.
bool WatchWaveStart(StageTrigger& trigger, Condition& condition) {
    Stage* stage = Stage::Instance();
    if (!stage || !stage->Mode().HasWave()) return false;
    // isOver is not touched, so every matching wave meets the condition again. Without
    // boolParameter, a wave number of 0 or less matches nothing.
    stage->WaveStartedEvent.Add(&trigger, [&trigger, &condition](int wave) {
        if (condition.boolParameter || (condition.intParameter > 0 && condition.intParameter == wave)) trigger.Meet();
    });
    return true;
}
bool WatchCreateActorPointClear(StageTrigger& trigger, Condition& condition) {
    CreateActorPoint* point = condition.objParameter ? condition.objParameter->Get<CreateActorPoint>() : nullptr;
    if (point) point->ClearEvent.Add(&trigger, [&trigger](CreateActorPoint&) { trigger.Meet(); });
    return point != nullptr;
}
/// floatParameter: the share of health that is left. It saves the last one's life.
template <class Point>
bool WatchHp(StageTrigger& trigger, Condition& condition) {
    Point* point = condition.objParameter ? condition.objParameter->template Get<Point>() : nullptr;
    if (!point) return false;
    point->HpChangedEvent.Add(&trigger, [&trigger, &condition](IActor& actor) {
        const float rounded = BattleServer::Of(actor) ? 0.001f : 0.0f;  // a server that stops him there counts for itself
        // With 0.5 as the share, a server's actor meets it at 0.501 already, any other only at 0.5
        // or below.
        if (condition.isOver || actor.CurHpRatio() > condition.floatParameter + rounded) return;
        // Set before the health is changed, so that if SetCurHp raises this event again, the
        // nested call returns at once.
        condition.isOver = true;
        // Only the blow that first crosses the threshold is softened: if it also killed, health
        // goes back to 1. Later blows return above and can kill.
        if (actor.CurHp() <= 0 && !BattleServer::Of(actor)) actor.SetCurHp(1);
        trigger.Meet();
    });
    return true;
}
/// floatParameter: the share of health, or 0: fallen; boolParameter: all of them. The heroes come later: StageTrigger listens itself.
bool WatchPlayerGroupHp(StageTrigger&, Condition&) { return true; }
bool WatchTriggerInvoke(StageTrigger& trigger, Condition& condition) {
    StageTrigger* other = condition.objParameter ? condition.objParameter->Get<StageTrigger>() : nullptr;
    if (!other) return false;
    other->Invoked.Add(&trigger, [&trigger, &condition](StageTrigger&) {
        // Marks and tests in one step: only the first firing of the other trigger counts, however
        // often it fires again.
        if (std::exchange(condition.isOver, true)) return;
        trigger.Meet();
    });
    return true;
}
// Keeps the place of the cutscene types in the table below. Its false says that there is nothing
// to listen to until a TriggerConditionKind replaces the entry.
bool WatchNothing(StageTrigger&, Condition&) { return false; }

/// Those of scenes come from where scenes are played.
constinit TriggerConditionKind::Watch Watches[] = {
    WatchVolume,       WatchSpawnPointClear, WatchSpawnPointGroupClear, WatchWaveStart, WatchVolume,         WatchCreateActorPointClear,
    WatchNothing,      WatchNothing,         WatchHp<CreateActorPoint>, WatchVolume,    WatchHp<SpawnPoint>, WatchPlayerGroupHp,
    WatchTriggerInvoke};

TriggerActionKind::Run& Runs(StageTrigger::ActionType type) {
    // Local to the function so that it is built on first use; registrations run from static
    // objects of several files, whose order among each other is not fixed.
    static Dict<int32_t, TriggerActionKind::Run> runs;
    return runs[int32_t(type)];
}

// ---- actions: objParameter is whom they are about ----

using enum StageTrigger::ActionType;

template <class T, auto method>
void Call(StageTrigger&, const Action& action) {
    // The component type and its method are fixed at compile time. A target that lacks the
    // component is passed over silently.
    if (T* target = action.template GetObject<T>()) (target->*method)();
}
/// What everybody must see: a server is asked for it, or it is done.
template <StageWish wish, bool state, auto method>
void AskOrCall(StageTrigger&, const Action& action) {
    auto* point = action.template GetObject<SpawnPoint>();
    if (!point) return;
    // The delay goes along because the server does the waiting for these kinds. The state tells
    // apart two actions that share one wish, as EnableAI and DisableAI do.
    if (BattleServer* server = BattleServer::Of(point->GetWorld())) server->Ask(wish, point->guid, state, action.delay);
    else (point->*method)();
}
template <BattleResult result>
void Decide(StageTrigger&, const Action&) {
    if (Stage* stage = Stage::Instance()) stage->Decide(result);
}
/// floatParameter: seconds from now.
template <bool on>
void SetActive(StageTrigger& trigger, const Action& action) {
    if (!action.objParameter) return;
    // Holds its own copy of the reference, since the action may be out of reach when the delay
    // ends, and tests it again then.
    const auto set = [object = action.objParameter] {
        if (object) object->SetActive(on);
    };
    Stage* stage = Stage::Instance();
    // Without a stage there is nothing to keep the time, so the change happens at once despite a
    // delay.
    if (action.floatParameter > 0 && stage) stage->GetTweens().After(&trigger, action.floatParameter, set);
    else set();
}
/// floatParameter: its speed; 0: as it is.
void Animate(StageTrigger&, const Action& action) {
    if (Prop* prop = action.GetObject<Prop>()) prop->PlayAnimation(action.strParameter, action.floatParameter ? action.floatParameter : 1);
}
void Tint(StageTrigger&, const Action& action) {
    if (Prop* prop = action.GetObject<Prop>()) prop->SetTintColor(action.colorParameter);
}
template <bool cant>
void SetCantBeTarget(StageTrigger&, const Action& action) {
    auto* point = action.GetObject<SpawnPoint>();
    BattleServer* server = point ? BattleServer::Of(point->GetWorld()) : nullptr;
    // Not an AskOrCall, because the point's method takes the flag as an argument.
    if (server) server->Ask(StageWish::CantBeTarget, point->guid, cant, action.delay);
    else if (point) point->SetCantBeTarget(cant);
}

// Deactivating and expiring a point use Call and so act directly even where a server decides; the
// AskOrCall kinds leave the deed to the server.
const TriggerActionKind activateSpawnPoint(ActivateSpawnPoint, AskOrCall<StageWish::Activate, true, &SpawnPoint::Activate>),
    deactivateSpawnPoint(DeactivateSpawnPoint, Call<SpawnPoint, &SpawnPoint::Deactivate>),
    expiresSpawnPoint(ExpiresSpawnPoint, Call<SpawnPoint, &SpawnPoint::Expires>),
    enableAI(EnableAI, AskOrCall<StageWish::EnableAI, true, &SpawnPoint::EnableAI>),
    disableAI(DisableAI, AskOrCall<StageWish::EnableAI, false, &SpawnPoint::DisableAI>),
    selfDestruct(SelfDestruct, AskOrCall<StageWish::SelfDestruct, true, &SpawnPoint::SelfDestruct>),
    enableCantBeTarget(EnableCantBeTarget, SetCantBeTarget<true>), disableCantBeTarget(DisableCantBeTarget, SetCantBeTarget<false>),
    spawnManually(SpawnManually,
                  [](StageTrigger&, const Action& action) {
                      // A point that is not active yet is activated instead of being made to
                      // spawn, with a server as well as without one.
                      SpawnPoint* point = action.GetObject<SpawnPoint>();
                      if (!point) return;
                      if (BattleServer* server = BattleServer::Of(point->GetWorld()))
                          server->Ask(point->IsActive() ? StageWish::Spawn : StageWish::Activate, point->guid, true, action.delay);
                      else if (point->IsActive()) point->TrySpawn();
                      else point->Activate();
                  }),
    createActor(CreateActor, Call<CreateActorPoint, &CreateActorPoint::Spawn>),
    setActorAI(SetActorAI, [](StageTrigger&, const Action& action) {
        auto* point = action.GetObject<SetActorAIPoint>();
        BattleServer* server = point ? BattleServer::Of(point->GetWorld()) : nullptr;
        // The delay is sent as 0: this kind is not in IsAskedFor, so the server is not the one to
        // wait.
        if (server) server->Ask(StageWish::SetActorAI, point->guid, true, 0);
        else if (point) point->Spawn(false);
    });
const TriggerActionKind animation(Animation, Animate), tint(SetTintColor, Tint),
    activatePlatform(ActivateMovingPlatform, Call<MovingPlatform, &MovingPlatform::Activate>),
    deactivatePlatform(DeactivateMovingPlatform, Call<MovingPlatform, &MovingPlatform::Deactivate>);
// These switch the whole game object on or off, unlike ActivateSpawnPoint and its counterpart,
// which act on the component. The two objective flags are only ever set here, not taken back.
const TriggerActionKind activate(Activate, SetActive<true>), deactivate(Deactivate, SetActive<false>),
    makeVictory(MakeVictory, Decide<BattleResult::GameClear>), makeDefeat(MakeDefeat, Decide<BattleResult::GameOver>),
    disableVictory(DisableVictoryObjective,
                   [](StageTrigger&, const Action&) { GameObjectiveManager::Instance().DisableVictoryObjectives = true; }),
    disableDefeat(DisableDefeatObjective,
                  [](StageTrigger&, const Action&) { GameObjectiveManager::Instance().DisableDefeatObjectives = true; });

}  // namespace

// A second registration for the same type replaces the first.
TriggerActionKind::TriggerActionKind(StageTrigger::ActionType type, Run run) { Runs(type) = run; }
TriggerActionKind::Run TriggerActionKind::Find(StageTrigger::ActionType type) { return Runs(type); }
bool TriggerActionKind::IsAskedFor(StageTrigger::ActionType type) {
    // Must list exactly the kinds that pass action.delay to the server. Whoever adds such an
    // action has to add it here too, or the delay may be waited for on both sides.
    return type == ActivateSpawnPoint || type == SpawnManually || type == EnableAI || type == DisableAI || type == SelfDestruct ||
           type == EnableCantBeTarget || type == DisableCantBeTarget;
}

bool TriggerActionKind::Lasts(StageTrigger::ActionType type) {
    // Some of these kinds are registered elsewhere, such as the damage areas. ActivateSpawnPoint
    // is left out, so a latecomer's trigger does not activate the point again.
    constexpr StageTrigger::ActionType Lasting[] = {Animation,
                                                    Deactivate,
                                                    Activate,
                                                    SetTintColor,
                                                    ExpiresSpawnPoint,
                                                    ActivateDamageArea,
                                                    DeactivateDamageArea,
                                                    ActivateMovingPlatform,
                                                    DeactivateMovingPlatform,
                                                    PlayEmissionAnimation};
    return std::ranges::find(Lasting, type) != std::end(Lasting);
}

// The table is constinit and thus complete before any static object runs, so a registration from
// another file cannot be overwritten by it. The type indexes directly and must be one of the
// enum's values; the table's order has to follow the enum.
TriggerConditionKind::TriggerConditionKind(StageTrigger::ConditionType type, Watch watch) { Watches[size_t(type)] = watch; }
TriggerConditionKind::Watch TriggerConditionKind::Find(StageTrigger::ConditionType type) {
    // A negative type turns huge as size_t and gives null like one past the end.
    return size_t(type) < std::size(Watches) ? Watches[size_t(type)] : nullptr;
}

}  // namespace game
