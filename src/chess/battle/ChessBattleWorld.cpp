/*
 * Runs a duel as a state machine that Advance drives step by step: Pre finds whose turn it is,
 * UseSkill waits for a reserved skill, Post winds up effects and counters, and Resurrection closes
 * the turn and goes back to Pre. A unit that can't act goes from Pre straight to Post. Skills,
 * attacks, damage and healing are queued in the systems and worked off by LoopSkillJobs, so the
 * order of those calls is part of the result. The id of the unit in turn is kept from Pre to
 * Resurrection and ties the steps together.
 */
#include "chess/battle/ChessBattleWorld.h"

#include <algorithm>

namespace game {

using enum ChessBattleWorld::AdvanceResult;

ChessBattleWorld::ChessBattleWorld() {
    // The counter system decides when to strike back; the strike itself needs the other systems,
    // so it comes back here.
    CounterSystem.CounterEvent = [this](int32_t attackerId, int32_t targetId, float coefficient) {
        OnCounter(attackerId, targetId, coefficient);
    };
}

void ChessBattleWorld::Init(int32_t seed) {
    // A second call changes nothing, so the generator can't be reseeded in the middle of a duel.
    if (std::exchange(_inited, true)) return;
    _random.Initialize(seed != -1 ? seed : MersenneTwister::Instance().Next());
}

ChessBattleActor& ChessBattleWorld::CreateBattleActor(int32_t externalId, int32_t clientId, int32_t order, int32_t race, int32_t level,
                                                      ChessAttr attr, bool isLeader, bool isAiTeam) {
    ChessBattleActor& actor = *_actors.emplace_back(std::make_unique<ChessBattleActor>());
    // Taken after the unit is added, so ids start at 1 and FindBattleActorById can use id - 1 as
    // the index. Both ends must create units in the same order to get the same ids.
    const int32_t id = int32_t(_actors.size());
    actor.Init(*this, id, externalId, clientId, order, race, level, attr, isLeader, isAiTeam);
    // Only queued here. It runs in the next AdvancePre, which _actorCreated asks for, so units
    // made together are all present when their Create skills run.
    SkillJobSystem.AddSkillJob(id, id, 0, 0, ChessSkillTrigger::Create, ChessActionType::Normal, 0);
    EventSystem.AddCreateActorEvent(id, clientId, order, race, level, attr, isLeader, actor.Hp());
    _actorCreated = true;
    return actor;
}

void ChessBattleWorld::ReserveUseSkill(int32_t actorId, int32_t skillType, std::vector<int32_t> targetIds) {
    // Uses are taken in the order they came, one for each UseSkill step; one that arrives early
    // stays queued until then.
    _useSkillCtxQueue.push_back({actorId, skillType, std::move(targetIds)});
}

ChessBattleActor* ChessBattleWorld::FindBattleActorByExternalId(int32_t externalId) {
    for (const auto& actor : _actors)
        if (actor->ExternalId() == externalId) return actor.get();
    return nullptr;
}

// ---- a turn ----

ChessBattleWorld::AdvanceResult ChessBattleWorld::Advance() {
    if (_done) return Done;
    try {
        AdvanceResult result = Processing;
        // A bound on one call, since ticks in which nobody's gauge is full are steps too. When it
        // runs out, the result is still Processing and the next call goes on from the same state.
        for (int32_t steps = 100001; steps > 0 && result == Processing; --steps) result = Step();
        return result;
    } catch (...) {
        // Later calls then return Done without touching the half-finished state, and HasFailed
        // tells this end from a regular one.
        _done = _failed = true;  // it stopped in the middle of something
        throw;
    }
}

ChessBattleWorld::AdvanceResult ChessBattleWorld::Step() {
    switch (_processingStep) {
        case ProcessingStep::Pre:
            return AdvancePre();
        case ProcessingStep::UseSkill:
            return AdvanceUseSkill();
        case ProcessingStep::Post:
            return AdvancePost();
        case ProcessingStep::Resurrection:
            return AdvanceResurrection();
    }
    return Done;
}

ChessBattleWorld::AdvanceResult ChessBattleWorld::End() {
    _done = true;
    return Done;
}

/// Fills the gauges. The fastest of those who are through has the turn; nobody, while none is.
ChessBattleActor* ChessBattleWorld::NextInTurn() {
    // A buffer kept between calls to save allocations; it holds nothing of value outside this
    // method.
    _tempActors.clear();
    for (const auto& actor : _actors) {
        if (actor->IsDead()) continue;
        actor->UpdateActionGauge();
        if (actor->ActionGauge() >= 100) _tempActors.push_back(actor.get());
    }
    // The comparison puts the fuller gauge first, so min_element yields the highest: of 104 and
    // 110, the 110. Ties go to the lower ClientId, then the lower Order, which keeps the choice
    // the same on every machine. The loser isn't reset and stays in the running for the next turn.
    const auto first = std::min_element(_tempActors.begin(), _tempActors.end(), [](const ChessBattleActor* a, const ChessBattleActor* b) {
        if (a->ActionGauge() != b->ActionGauge()) return a->ActionGauge() > b->ActionGauge();
        return a->ClientId() != b->ClientId() ? a->ClientId() < b->ClientId() : a->Order() < b->Order();
    });
    return first == _tempActors.end() ? nullptr : *first;
}

ChessBattleWorld::AdvanceResult ChessBattleWorld::AdvancePre() {
    if (_actorCreated) {
        static constexpr ChessSkillTrigger onlyCreate[] = {ChessSkillTrigger::Create};
        EventSystem.AddCreateSkillStartEvent();
        // Restricts this update to Create jobs; the filter has to be cleared again, or the jobs of
        // the turn itself would be held back.
        SkillJobSystem.SetTriggerFilterForUpdate(onlyCreate);
        SkillJobSystem.OnUpdate();
        SkillJobSystem.ClearTriggerFilterForUpdate();
        // What the Create skills changed must be in the abilities before gauges are filled and the
        // first turn is given.
        UpdateAbilities();
        EventSystem.AddCreateSkillEndEvent();
        _actorCreated = false;
    }
    // Catches a duel that has only one side, or that the Create skills have already decided,
    // before anybody gets a turn.
    if (CheckIfDone()) return End();

    ChessBattleActor* actor = NextInTurn();
    if (!actor) {
        // The step stays at Pre, so the next call fills the gauges once more.
        ++_tick;
        return Processing;
    }
    for (const auto& each : _actors) EventSystem.AddActionGaugeSetupEvent(each->Id(), each->ActionGauge());
    const int32_t id = _actorIdInTurn = actor->Id();
    EventSystem.AddTurnStartEvent(id, ++_globalTurn);
    EventSystem.AddPreTurnStartEvent(id);
    SkillJobSystem.OnTurnStart();
    // Comes before the TurnStart skills run, so a change they make to the gauge counts towards the
    // next turn and isn't wiped.
    actor->ResetActionGauge();
    actor->IncreaseTurn();
    SkillJobSystem.AddSkillJob(id, id, 0, 0, ChessSkillTrigger::TurnStart, ChessActionType::Normal, 0);
    LoopSkillJobs();

    const bool wasAsleep = actor->GetEffectKeepTime(ChessEffect::Sleep, 0) > 0;  // pain wakes it too late for this turn
    // May queue damage or healing, hence the second loop, and the unit may be dead after it.
    actor->PreProcessEffects();
    LoopSkillJobs();
    EventSystem.AddPreTurnEndEvent(id);
    UpdateActorSnapshots();

    // Post is the rule, and only a living, unblocked unit with a usable skill gets the UseSkill
    // step. With nothing to use, cooltimes go down here, because AdvanceUseSkill is skipped; a
    // blocked unit's cooltimes stand still.
    _processingStep = ProcessingStep::Post;
    if (actor->IsDead()) return Processing;
    if (wasAsleep || actor->HasCC()) EventSystem.AddActionBlockedEvent();
    else if (actor->HasAnySkillToUse()) {
        EventSystem.AddSelectSkillPrepareEvent(id);
        _processingStep = ProcessingStep::UseSkill;
    } else actor->DecreaseCooltimes();
    return Processing;
}

ChessBattleWorld::AdvanceResult ChessBattleWorld::AdvanceUseSkill() {
    ChessBattleActor* actor = FindBattleActorById(_actorIdInTurn);
    if (!actor) return End();
    // The step isn't changed, so after ReserveUseSkill the next Advance comes back to this point.
    if (_useSkillCtxQueue.empty()) return WaitUseSkill;
    const UseSkillCtx use = std::move(_useSkillCtxQueue.front());
    _useSkillCtxQueue.pop_front();
    if (use.actorId != _actorIdInTurn) return End();

    const int32_t id = actor->Id();
    // A pass, or a use without targets, skips the selection and its jobs and goes on to the
    // cooltimes.
    if (use.skillType > 0 && !use.targetIds.empty()) {
        // Targets of an earlier use would otherwise still be in the selection that
        // ChessSkillTarget::Selected reads.
        actor->ClearSelectTargets();
        for (const int32_t target : use.targetIds) actor->AddSelectTarget(target);
        EventSystem.AddSelectSkillStartEvent(id, actor->GetSelectTargetIds(), use.skillType);
        // Opponents who are aimed at react first: their SelectTargeted jobs are worked off
        // completely before the skill itself is queued. Units on the user's own side don't react.
        for (const int32_t target : use.targetIds) {
            const ChessBattleActor* other = FindBattleActorById(target);
            if (other && other->ClientId() != actor->ClientId())
                SkillJobSystem.AddSkillJob(target, id, 0, use.skillType, ChessSkillTrigger::SelectTargeted, ChessActionType::Normal, 0);
        }
        LoopSkillJobs();
        SkillJobSystem.AddSkillJob(id, id, 0, use.skillType, ChessSkillTrigger::SelectTarget, ChessActionType::Normal, 0);
        LoopSkillJobs();
    }
    actor->DecreaseCooltimes();
    if (use.skillType > 0) EventSystem.AddSelectSkillEndEvent(id, use.skillType);
    _processingStep = ProcessingStep::Post;
    return Processing;
}

// Also runs for a unit that was blocked or has died in this turn.
ChessBattleWorld::AdvanceResult ChessBattleWorld::AdvancePost() {
    ChessBattleActor* actor = FindBattleActorById(_actorIdInTurn);
    if (!actor) return End();
    EventSystem.AddPostTurnStartEvent(actor->Id());
    actor->ClearProcessedSkillActions();
    actor->ClearAtkEnhanceEffects();
    actor->PostProcessEffects();
    actor->UpdateAbilities();
    EventSystem.AddPostTurnEndEvent(actor->Id());

    if (const int32_t counters = CounterSystem.CounterNum(); counters > 0) {
        // With three counters and two of them blocked, the system is updated; with all three
        // blocked it isn't called, so they stay as they are.
        if (CounterSystem.BlockedCounterNum() < counters) {
            EventSystem.AddCounterStartEvent();
            CounterSystem.OnUpdate();
            EventSystem.AddCounterEndEvent();
        } else EventSystem.AddActionBlockedEvent();  // they strike when they can move again
    }
    _processingStep = ProcessingStep::Resurrection;
    return Processing;
}

ChessBattleWorld::AdvanceResult ChessBattleWorld::AdvanceResurrection() {
    // Asked before the resurrections are updated: a side whose units are all dead has lost, even
    // if one of them was due to rise.
    const bool isOver = CheckIfDone();
    if (!isOver) ResurrectionSystem.OnUpdate();
    // Must come before _actorIdInTurn is cleared, as the snapshots mark the unit in turn by it;
    // the same goes for the event below.
    UpdateActorSnapshots();
    EventSystem.AddTurnEndEvent(_actorIdInTurn);
    _processingStep = ProcessingStep::Pre;
    _actorIdInTurn = 0;
    ++_tick;
    // End is left to the last, so the final turn still gets its snapshots and its end event.
    return isOver ? End() : Processing;
}

// ---- what turns are made of ----

/// Skills cause attacks, attacks damage, and damage more skills.
void ChessBattleWorld::LoopSkillJobs() {
    // Runs at least once, so attacks, damage or healing queued without a skill job are worked off
    // too. Abilities are renewed right after the skills, so that attacks in the same round already
    // reckon with the new values.
    do {
        SkillJobSystem.OnUpdate();
        UpdateAbilities();
        AttackSystem.OnUpdate();
        DamageSystem.OnUpdate();
        HealSystem.OnUpdate();
    } while (SkillJobSystem.HasRemainedJob());
}

void ChessBattleWorld::OnCounter(int32_t attackerId, int32_t targetId, float counterCoefficient) {
    ChessBattleActor* attacker = FindBattleActorById(attackerId);
    const int32_t skill = attacker ? attacker->DefaultSkill() : 0;
    // An attacker that can't be found, or one without a default skill, doesn't strike back.
    if (skill == 0) return;
    attacker->ClearSelectTargets();
    attacker->AddSelectTarget(targetId);
    EventSystem.AddSelectSkillStartEvent(attackerId, attacker->GetSelectTargetIds(), skill);
    // Takes the path of an ordinary skill; the CounterAttack type and the coefficient are what set
    // it apart.
    SkillJobSystem.AddSkillJob(attackerId, attackerId, 0, skill, ChessSkillTrigger::SelectTarget, ChessActionType::CounterAttack,
                               counterCoefficient);
    LoopSkillJobs();
    EventSystem.AddSelectSkillEndEvent(attackerId, skill);
}

void ChessBattleWorld::UpdateAbilities() {
    for (const auto& actor : _actors)
        if (!actor->IsDead()) actor->UpdateAbilities();
}

void ChessBattleWorld::UpdateActorSnapshots() {
    for (const auto& actor : _actors) EventSystem.UpdateActorSnapshot(*actor, _tick, actor->Id() == _actorIdInTurn);
}

/// Once a side has nobody left, or there is only one.
bool ChessBattleWorld::CheckIfDone() {
    _tempLiveCnts.clear();
    // The dead are counted in with 0 rather than skipped, because a side that is wiped out must
    // still appear. Two living against none gives 2 and 0, and the duel is over.
    for (const auto& actor : _actors) {
        auto side = std::find_if(_tempLiveCnts.begin(), _tempLiveCnts.end(), [&](const auto& s) { return s.first == actor->ClientId(); });
        // insert returns a fresh iterator; the old one may be invalid once the vector has grown.
        if (side == _tempLiveCnts.end()) side = _tempLiveCnts.insert(side, {actor->ClientId(), 0});
        if (!actor->IsDead()) ++side->second;
    }
    return _tempLiveCnts.size() < 2 || std::any_of(_tempLiveCnts.begin(), _tempLiveCnts.end(), [](const auto& s) { return s.second == 0; });
}

}  // namespace game
