/*
 * Counts the conditions still to be met and, once enough of them are, carries out a list of
 * actions. Conditions come in on two paths: the volume is checked in each stage step and leads
 * through OnEntered, OnStay or OnLeft to TryInvoke, while events such as the group's health lead
 * to Meet. Both end in Invoke, which checks the remaining rules, marks the trigger and runs the
 * actions, or asks the battle server, in which case InvokeByServer runs them. Init has to come
 * before LateInitOnStartBattle, since it sets the count that Meet lowers.
 */
#include "battle/rules/stage/StageTrigger.h"

#include <algorithm>
#include <cstdlib>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/Stage.h"
#include "engine/base/Log.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"

namespace game {

using Trigger = StageTrigger;
using ConditionType = Trigger::ConditionType;

RECORD_ENUM_NAMED(Trigger::ConditionOpType, "StageTrigger.ConditionOpType", All, Any)
RECORD_ENUM_NAMED(Trigger::ConditionType, "StageTrigger.ConditionType", Enter, SpawnPointClear, SpawnPointGroupClear, WaveStart, Exit,
                  CreateActorPointClear, CutsceneBegin, CutsceneEnd, CreateActorPointHp, EnterAI, SpawnPointHp, PlayerGroupHp,
                  TriggerInvoke)
RECORD_ENUM_NAMED(Trigger::ActionType, "StageTrigger.ActionType", None, Animation, Reserved_01, ActivateSpawnPoint, Deactivate,
                  SpawnManually, CutsceneEvent, CreateActor, Activate, DeactivateSpawnPoint, Reserved_02, SetActorAI, MakeVictory,
                  MakeDefeat, DisableVictoryObjective, DisableDefeatObjective, EnableAI, DisableAI, SelfDestruct, SetForcedCameraTarget,
                  SetTintColor, PlayEffectAtTargetPosition, ExpiresSpawnPoint, ActivateDamageArea, DeactivateDamageArea, EnableCantBeTarget,
                  DisableCantBeTarget, ActivateMovingPlatform, DeactivateMovingPlatform, PlayAnimator, PlayMusic, PlayEmissionAnimation)
RECORD_IN(StageTrigger, TriggerCondition, type, boolParameter, objParameter, intParameter, floatParameter, strParameter)
MAY_LACK(StageTrigger.TriggerCondition, objParameter)
RECORD_IN(StageTrigger, TriggerAction, type, delay, objParameter, floatParameter, intParameter, strParameter, boolParameter, boolParameter2,
          colorParameter)
MAY_LACK(StageTrigger.TriggerAction, objParameter)
MEMBERS(StageTrigger, guid, prerequisiteTriggers, op, conditions, actions, cooltimeActions, useRequiredHeroCount, requiredHeroCount,
        cooltime)

// ---- conditions ----

void StageTrigger::Init() {
    if (std::exchange(_isInited, true)) return;
    if (!Object().Get<Collider>())
        return LogWarning("the trigger " + std::string(Object().Name().View()) + " has no collider: it never fires");
    _conditionPendingCount = int32_t(conditions.size());
    // A trigger without conditions keeps its volume up to date as well, so its heroes can still be
    // counted.
    bool hasVolume = conditions.empty(), lacks = false;
    for (TriggerCondition& condition : conditions) {
        const auto watch = TriggerConditionKind::Find(condition.type);
        hasVolume |= TriggerConditionKind::IsOfVolume(condition.type);
        // One failed watch switches the whole trigger off, even if `op` is Any and other
        // conditions could be met.
        lacks |= watch && !watch(*this, condition);
    }
    if (lacks) return Deactivate();
    if (Stage* stage = Stage::Instance(); hasVolume && stage) stage->Stepped.Add(this, [this](float) { UpdateVolume(); });
}

void StageTrigger::LateInitOnStartBattle() {
    if (std::exchange(_isLateInited, true)) return;
    const Stage* stage = Stage::Instance();
    const std::shared_ptr<ActorGroup> heroes = stage ? stage->ControlGroup() : nullptr;
    if (!heroes) return;
    for (TriggerCondition& condition : conditions) {
        if (condition.type != ConditionType::PlayerGroupHp) continue;
        // The lambda holds a reference into `conditions`, so that list must not grow or be
        // replaced afterwards. The plain group pointer isn't used beyond the group's life, as the
        // event belongs to that very group.
        heroes->ActorHpChanged.Add(this, [this, &condition, group = heroes.get()](IActor&) {
            if (condition.isOver) return;
            const auto isHurt = [&](const Ref<IActor>& hero) {
                if (!hero) return false;
                return condition.floatParameter > 0 ? hero->CurHpRatio() <= condition.floatParameter : hero->CurHp() == 0 || hero->IsDead();
            };
            const auto hurt = size_t(std::ranges::count_if(group->Actors(), isHurt));
            // With boolParameter the whole group has to be hurt, otherwise one hero is enough: for
            // four heroes and a threshold of 0.3, either all four or just one must be at 30% or
            // less.
            if (hurt < (condition.boolParameter ? group->Actors().size() : 1)) return;
            // Set before Meet, because health goes on changing and the same condition must not
            // lower the count twice.
            condition.isOver = true;
            Meet();
        });
    }
}

// Unlike TryInvoke, this doesn't take the count back when Invoke refuses: what has happened stays
// met until the trigger fires and the count starts over.
void StageTrigger::Meet() {
    --_conditionPendingCount;
    Invoke();
}

// ---- who stands there ----

/// Whoever leads by hand decides when it goes on: friends who run ahead wait for him.
static bool HasToWait(const IActor& actor) {
    const IActor* leader = IStage::PlayerActor();
    return leader && leader != &actor && !leader->IsDead() && !BattleServer::Of(actor) &&
           IStage::CurrentRules().AutoBattleMode() != AutoBattleModeType::FullAuto;
}
/// Whom a filter means: a group of the stage by its number, the leader, somebody by his key, or without one whoever sets off triggers.
static bool CanInvokeTrigger(const IActor& actor, const String& filter) {
    constexpr std::string_view Layer = "Layer";
    // Comes before the filters, so no key or group number lets such an actor through.
    if (actor.HasTag(BreakIntoActor)) return false;
    if (filter.empty()) return actor.CanInvokeTrigger();
    if (filter == "Leader") return actor.CanInvokeTrigger() && !HasToWait(actor);
    if (filter.View().starts_with(Layer)) {
        const Stage* stage = Stage::Instance();
        // "Layer12" means group 12; without digits the number is 0.
        const ActorGroup* group = stage ? stage->FindAIGroup(std::atoi(filter.c_str() + Layer.size())) : nullptr;
        return group && group->IsMember(actor);
    }
    // A key match doesn't ask for actor.CanInvokeTrigger(), and it ignores case, which the words
    // above don't.
    return EqualsAnyCase(actor.AIActorKey.View(), filter.View());
}

int StageTrigger::GetHeroCountInArea() const {
    return int(std::ranges::count_if(_volume.Inside(),
                                     [](const auto& actor) { return actor && actor->ActorType == ActorType::Hero && !actor->IsDead(); }));
}

void StageTrigger::UpdateVolume() {
    const Collider* box = Object().IsActive() ? Object().Get<Collider>() : nullptr;
    if (!box) return;
    _volume.Update(*box);
    // Leaving is handled first, and even when nobody remains. If it arms the trigger, one who is
    // still inside can set it off in this same update.
    for (const auto& actor : _volume.Left())
        if (actor) OnLeft(*actor);
    if (_volume.Inside().empty()) return;
    const auto& entered = _volume.Entered();
    for (const auto& actor : _volume.Inside()) {
        if (!actor) continue;
        // Newcomers are passed on even after the trigger has fired, since coming in may arm it
        // anew. Those who stay matter only while it hasn't.
        if (std::ranges::find(entered, actor) != entered.end()) OnEntered(*actor);
        else if (!_isTriggered) OnStay(*actor);
    }
}
// The first Enter condition ends the search. An Exit condition with boolParameter that stands
// before it arms the trigger again when a fitting actor comes in.
void StageTrigger::OnEntered(const IActor& actor) {
    for (const TriggerCondition& condition : conditions) {
        if (condition.type == ConditionType::Enter) return TryInvoke(actor, condition);
        if (condition.type != ConditionType::Exit || !condition.boolParameter || !CanInvokeTrigger(actor, condition.strParameter)) continue;
        _isTriggered = false;
        return;
    }
}
// Tries again in each step for those already inside, because an earlier attempt may have been
// refused: a prerequisite was open, actions were held or the number of heroes was wrong.
void StageTrigger::OnStay(const IActor& actor) {
    for (const TriggerCondition& condition : conditions) {
        if (condition.type == ConditionType::Exit && !condition.boolParameter) return;  // one that arms it anew has done so before
        if (condition.type == ConditionType::Enter) TryInvoke(actor, condition);
    }
}
// The mirror of OnEntered: here Exit fires, and an Enter condition with boolParameter arms the
// trigger again.
void StageTrigger::OnLeft(const IActor& actor) {
    for (const TriggerCondition& condition : conditions) {
        if (condition.type == ConditionType::Exit) return TryInvoke(actor, condition);
        if (condition.type != ConditionType::Enter || !condition.boolParameter || !CanInvokeTrigger(actor, condition.strParameter))
            continue;
        _isTriggered = false;
        return;
    }
}
void StageTrigger::TryInvoke(const IActor& actor, const TriggerCondition& condition) {
    if (_isTriggered || ActorManager::Instance().HoldsActions || !CanInvokeTrigger(actor, condition.strParameter)) return;
    // Lowered on trial and restored on refusal, or somebody standing there would lower it in each
    // step. Take op All with Enter and one event: entering makes 2 into 1, which is refused and
    // goes back to 2. The event then leaves it at 1 for good, and the next step reaches 0 and
    // fires.
    --_conditionPendingCount;
    if (!Invoke()) ++_conditionPendingCount;
}

// ---- what comes of it ----

bool StageTrigger::Invoke() {
    const auto waits = [](const Ref<StageTrigger>& other) { return other && !other->IsTriggered(); };
    if (Stage::CurrentMode().IsEnded() || std::ranges::any_of(prerequisiteTriggers, waits)) return false;
    // The number has to match exactly; one hero too many refuses as well.
    if (useRequiredHeroCount && GetHeroCountInArea() != requiredHeroCount) return false;
    const auto count = int32_t(conditions.size());
    // All needs the count down to 0, while Any needs it below the number of conditions: with three
    // of them, 2 is enough.
    if (op == ConditionOpType::All ? _conditionPendingCount >= 1 : _conditionPendingCount >= count) return false;
    // Set before the actions run, so that a trigger which has this one as a prerequisite already
    // finds it triggered.
    _isTriggered = true;
    _conditionPendingCount = count;
    ++_triggeredCount;
    if (BattleServer* server = BattleServer::Of(GetWorld())) {
        // With a server, neither the actions nor the cooldown start here; InvokeByServer starts
        // both.
        server->Ask(StageWish::Trigger, guid, true, 0);
    } else {
        Execute(actions);
        ArmAgain(cooltime);
    }
    Invoked(*this);
    return true;
}
void StageTrigger::ArmAgain(float seconds) {
    // Tests the member and not `seconds`, which may be just the rest of it. Without a cooltime the
    // trigger stays triggered until an Enter or Exit condition arms it anew.
    if (Stage* stage = Stage::Instance(); cooltime > 0 && stage)
        stage->GetTweens().After(this, seconds, [this] {
            _isTriggered = false;
            Execute(cooltimeActions);
        });
}

void StageTrigger::InvokeByServer() {
    _isTriggered = true;
    Execute(actions);
    ArmAgain(cooltime);
}
void StageTrigger::SyncWithServer(bool triggered, float ago) {
    // With a cooltime of 10, a trigger that fired 4 seconds ago is still on and is armed again in
    // 6; one that fired 12 seconds ago is over.
    _isTriggered = triggered && (cooltime <= 0 || ago < cooltime);
    if (!_isTriggered) return;  // it is over, and what ended it has been told by others
    ArmAgain(cooltime - ago);
    // Besides SetActorAI, only kinds that last are run again, at once and whatever their delay.
    for (size_t i = actions.size(); i-- > 0;) {
        const TriggerAction& action = actions[i];
        auto* minds = action.type == ActionType::SetActorAI ? action.GetObject<SetActorAIPoint>() : nullptr;
        if (minds) minds->Spawn(false);  // the others have changed already
        else if (const auto run = TriggerActionKind::Find(action.type); run && TriggerActionKind::Lasts(action.type)) run(*this, action);
    }
}

void StageTrigger::Execute(const List<TriggerAction>& list) {
    Stage* stage = Stage::Instance();
    const bool isServed = BattleServer::Of(GetWorld()) != nullptr;
    // Goes from the last action to the first, so with equal delays the end of the list takes
    // effect first.
    for (size_t i = list.size(); i-- > 0;) {
        const TriggerAction& action = list[i];
        const TriggerActionKind::Run run = TriggerActionKind::Find(action.type);
        if (!run) {
            if (action.type != ActionType::None)
                LogWarning("nobody has built what the trigger " + std::string(Object().Name().View()) +
                           " does: " + std::to_string(int32_t(action.type)));
        } else if (action.delay <= 0 || !stage || (isServed && TriggerActionKind::IsAskedFor(action.type))) {
            // Runs at once when there is no delay or no stage to measure it, and with a server
            // also for kinds that are asked for, whose delay is not waited out here.
            run(*this, action);
        } else {  // also when its object is hidden by then, but not after the battle
            // `action` refers into a list of the trigger, so the test of `self` guards both.
            stage->GetTweens().After(stage, action.delay, [self = Ref<StageTrigger>(this), run, &action] {
                if (self) run(*self, action);
            });
        }
    }
}

// Also hides the objects that four kinds of action point to, so they don't stand there for a
// trigger that will no longer deal with them.
void StageTrigger::Deactivate() {
    for (const TriggerAction& action : actions) {
        const bool hides = action.type == ActionType::Animation || action.type == ActionType::ActivateSpawnPoint ||
                           action.type == ActionType::SpawnManually || action.type == ActionType::Deactivate;
        if (hides && action.objParameter) action.objParameter->SetActive(false);
    }
    if (Stage* stage = Stage::Instance()) stage->Stepped.RemoveAllOf(this);
    Object().SetActive(false);
}

}  // namespace game
