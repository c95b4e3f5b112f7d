/*
 * Splits the work of a duel into queues for skill reactions, attacks, damage, counters, heals and
 * returns from death. The Add methods of these parts take ids and numbers, and the queued entries
 * wait for OnUpdate, the one entry point that all parts share. Entries name units by id rather
 * than by pointer, so a unit has to be looked up when its entry is worked on. All parts refer to
 * the same world. The event log is the exception: it has no work to do in OnUpdate and gathers
 * events and snapshots for others to read.
 */
#pragma once

#include <span>
#include <vector>

#include "chess/battle/ChessBattleActor.h"
#include "engine/base/Func.h"

namespace game {

/// A part of the duel with a queue of its own. What is added while the queue is worked through is worked through in the same pass.
class ChessBattleSystemBase {
public:
    // Only a reference is kept, so the world must outlive each of its systems.
    explicit ChessBattleSystemBase(ChessBattleWorld& world) : _world(world) {}
    virtual ~ChessBattleSystemBase() = default;
    // This rules out moving as well, since a declared copy constructor suppresses the implicit
    // move. Systems therefore can't be held by value in a container that relocates its elements.
    ChessBattleSystemBase(const ChessBattleSystemBase&) = delete;
    virtual void OnUpdate() = 0;

protected:
    ChessBattleWorld& _world;
};

/// Whenever something happens that skills react to, a job asks one unit's skills for their reactions.
class ChessBattleSkillJobSystem : public ChessBattleSystemBase {
public:
    // An ownerId and an invokerId say who reacts to whom, while casterId and skillType narrow the
    // job down. With both left at 0, neither of them limits which of the owner's skills may react.
    struct SkillJobCtx {
        int32_t id = 0;
        int32_t ownerId = 0;    // whose skills react
        int32_t invokerId = 0;  // who caused it
        int32_t casterId = 0;   // above 0: only if the owner is that unit
        int32_t skillType = 0;  // above 0: only that skill
        ChessSkillTrigger trigger = ChessSkillTrigger::None;
        ChessActionType actionType = ChessActionType::Normal;
        float counterCoefficient = 0;
    };
    /// More jobs in one turn mean that skills answer each other without end.
    static constexpr int32_t MaxJobsInTurn = 10000;

    using ChessBattleSystemBase::ChessBattleSystemBase;
    void AddSkillJob(int32_t ownerId, int32_t invokerId, int32_t casterId, int32_t skillType, ChessSkillTrigger trigger,
                     ChessActionType actionType, float counterCoefficient);
    // Only a view of the triggers is stored, not a copy. The array behind it must stay alive until
    // ClearTriggerFilterForUpdate is called, so a temporary list must not be passed if the filter
    // is to be used later.
    void SetTriggerFilterForUpdate(std::span<const ChessSkillTrigger> triggers) { _triggerFiltersForUpdate = triggers; }
    // Jobs held back by the filter can run again from here on, because an empty span means no
    // filter.
    void ClearTriggerFilterForUpdate() { _triggerFiltersForUpdate = {}; }
    bool HasRemainedJob() const;
    // Has to be called for each turn, or the jobs of earlier turns would count towards
    // MaxJobsInTurn too. Waiting jobs and the id seed are left as they are.
    void OnTurnStart() { _jobsInTurn = 0; }
    void OnUpdate() override;

private:
    bool IsFilteredJob(const SkillJobCtx& job) const;
    void ProcessSkillJob(const SkillJobCtx& job);
    // The checks are split by what they look at: the job and its trigger, the owner, the target,
    // and last the chance. The first three are const and leave the system's own members alone.
    bool CheckTrigger(const SkillJobCtx& job, const ChessSkillData& skill, const ChessSkillActionData& row) const;
    bool CheckSelfCondition(const ChessBattleActor& owner, const ChessSkillActionData& row) const;
    bool CheckTargetCondition(const ChessBattleActor& target, const ChessSkillActionData& row) const;
    bool CheckChance(const ChessBattleActor& owner, const ChessBattleActor& target, const ChessSkillActionData& row);
    // Works on a row by its index within the skill, not by the row itself. TryRunAction passes the
    // index on in the same way, and RunAction is the first to receive the row.
    void ProcessAction(const SkillJobCtx& job, ChessBattleActor& owner, const ChessSkillData& skill, int32_t rowIndex);
    bool TryRunAction(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target, const ChessSkillData& skill,
                      int32_t rowIndex);
    // Two answers come back: the return value, and applyCooldown, which is written through the
    // reference. The caller has to give applyCooldown a value before the call, in case a path
    // leaves it untouched.
    bool RunAction(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target, const ChessSkillData& skill,
                   const ChessSkillActionData& row, bool& applyCooldown);
    bool RunAction_AddEffect(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target, const ChessSkillData& skill,
                             const ChessSkillActionData& row);
    void RunAction_StealGoodEffect(const SkillJobCtx& job, ChessBattleActor& owner, ChessBattleActor& target,
                                   const ChessSkillActionData& row);

    // Only _jobsInTurn starts again at 0 each turn. _idSeed isn't reset with it, so ids don't
    // start over at a turn's beginning.
    int32_t _idSeed = 0, _jobsInTurn = 0;
    std::vector<SkillJobCtx> _skillJobCtxs;
    std::span<const ChessSkillTrigger> _triggerFiltersForUpdate;  // empty: every job runs
    // Kept as members so that their memory can be used again. They hold plain pointers that keep
    // no unit alive, so their contents are good only for the action being worked on.
    std::vector<ChessBattleActor*> _tempPriTargets, _tempSecTargets;
};

/// Turns attacks into amounts of damage.
class ChessBattleAttackSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    // Nothing is calculated yet: the attack is only noted, and the units are those that the ids
    // name when the queue is worked through.
    void AddAttack(ChessActionType type, int32_t attackerId, int32_t targetId, int32_t skillType, float coefficient,
                   float counterCoefficient, int32_t jobId) {
        // The values are matched by position with AttackCtx. The three ids are all int32_t, so a
        // swapped pair would still compile; keep both orders in step.
        _attackCtxs.push_back({type, attackerId, targetId, skillType, coefficient, counterCoefficient, jobId});
    }
    void OnUpdate() override;

private:
    struct AttackCtx {
        ChessActionType type;
        int32_t attackerId, targetId, skillType;
        float coefficient, counterCoefficient;
        int32_t jobId;
    };
    // ctx must not refer to an element of _attackCtxs if the call can lead to AddAttack: push_back
    // may move the elements and leave the reference dangling.
    void ProcessAttack(const AttackCtx& ctx);
    std::vector<AttackCtx> _attackCtxs;
};

/// Takes damage from whom it hits, after everything that blocks, shares, softens or returns it.
class ChessBattleDamageSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    void AddDamage(int32_t attackerId, int32_t targetId, int32_t dmgType, int32_t skillType, int32_t damage, int32_t defDamage,
                   float counterCoefficient, int32_t jobId) {
        // Six int32_t values in a row are matched by position with DamageCtx, so a field added or
        // moved there has to be added or moved here too.
        _damageCtxs.push_back({attackerId, targetId, dmgType, skillType, damage, defDamage, counterCoefficient, jobId});
    }
    void OnUpdate() override;

private:
    // The amount and the defended part travel separately, along with the counter coefficient and
    // job id that came with the attack.
    struct DamageCtx {
        int32_t attackerId, targetId, dmgType, skillType, damage, defDamage;
        float counterCoefficient;
        int32_t jobId;
    };
    // Takes its own copy of the entry. The steps below can change the amounts as they go, and
    // damage added meanwhile may make the queue reallocate without harming it.
    void ProcessDamageCtx(DamageCtx ctx, ChessBattleActor& attacker, ChessBattleActor& target);
    // ctx isn't const here, so a guard can alter the hit that the later steps see. targetHadCC is
    // passed in because the target's state may have changed since it was read.
    bool ProcessGuard(DamageCtx& ctx, const ChessBattleActor& attacker, const ChessBattleActor& target, bool targetHadCC);
    // This and ProcessThreat are const and take ctx as const: they hand back an amount, and it is
    // up to the caller to apply it.
    int32_t ProcessDecDmgByGoodEffect(const DamageCtx& ctx, const ChessBattleActor& attacker, const ChessBattleActor& target) const;
    int32_t ProcessThreat(const DamageCtx& ctx, const ChessBattleActor& target) const;
    int32_t ProcessReflect(const DamageCtx& ctx, const ChessBattleActor& attacker, const ChessBattleActor& target);
    // Unlike the steps before it, this one gets the target as non-const, because the shield that
    // absorbs damage belongs to the target. ctx can be changed too, so what is left of the hit
    // goes on from there.
    int32_t ProcessShield(DamageCtx& ctx, const ChessBattleActor& attacker, ChessBattleActor& target);
    void ProcessVampiricAndStealHp(const DamageCtx& ctx, const ChessBattleActor& attacker);
    void ProcessAfterDie(const DamageCtx& ctx, ChessBattleActor& dead);
    static bool HitsMany(int32_t skillType);
    std::vector<DamageCtx> _damageCtxs;
};

/// Who strikes back at the end of the turn: each unit once at most.
class ChessBattleCounterSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    // The strike itself is left to whoever listens. No result comes back, and the ids are passed
    // by value, so a listener doesn't depend on the queue entry staying where it is.
    Func<void(int32_t attackerId, int32_t targetId, float counterCoefficient)> CounterEvent;

    // attackerId is the unit that strikes back, not the one whose attack caused it.
    // RemoveAllCountersOf goes by the same id.
    void AddCounter(int32_t attackerId, int32_t targetId, float counterCoefficient);
    void RemoveAllCountersOf(int32_t attackerId);
    // Counts the blocked ones as well: with 3 waiting and a BlockedCounterNum of 1, 2 can still
    // strike.
    int32_t CounterNum() const { return int32_t(_counterCtxs.size()); }
    int32_t BlockedCounterNum() const;  // of those who can't move
    void OnUpdate() override;

private:
    struct CounterCtx {
        int32_t attackerId, targetId;
        float counterCoefficient;
    };
    std::vector<CounterCtx> _counterCtxs;
};

// Collects healing and gives it out in OnUpdate, so that a heal takes its place in the queue
// instead of changing health in the middle of another action.
class ChessBattleHealSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    void AddHeal(int32_t healerId, int32_t targetId, ChessHealType healType, int32_t skillType, int32_t amt) {
        // HealCtx has skillType before the heal type, the other way round from the parameters. A
        // number doesn't convert to an enum by itself, so mixing up these two fails to compile,
        // but swapping the ids does not.
        _healCtxs.push_back({healerId, targetId, skillType, healType, amt});
    }
    void OnUpdate() override;

private:
    struct HealCtx {
        int32_t healerId, targetId, skillType;
        ChessHealType type;
        int32_t amt;
    };
    void ProcessHeal(const HealCtx& ctx);
    std::vector<HealCtx> _healCtxs;
};

/// The dead who are to return after some turns.
class ChessBattleResurrectionSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    // healRate is a percentage, not a fraction: 30 stands for 600 health out of a maximum of 2000.
    void AddResurrection(int32_t invokerId, int32_t targetId, int32_t skillType, float healRate, int32_t remainTurn);
    bool HasResurrection(int32_t targetId) const;
    void OnUpdate() override;

private:
    struct ResurrectionCtx {
        int32_t invokerId, targetId, skillType;
        float healRate;  // percent of the maximum
        int32_t remainTurn, invokeTurn;
    };
    // The entry is passed as non-const, so its turns can be updated in place and carried over to
    // the next pass.
    bool ProcessResurrectionCtx(ChessBattleActor& target, ResurrectionCtx& ctx);
    std::vector<ResurrectionCtx> _resurrectionCtxs;
};

/// How a unit stood at a tick, for whoever compares two players' duels.
struct ChessBattleActorSnapshot {
    struct SkillCooltime {
        int32_t type = 0, groupId = 0, cooltime = 0, appliedTurn = 0, maxCooltime = 0;
        // Compares member by member, so a field added later takes part without any change here.
        friend bool operator==(const SkillCooltime&, const SkillCooltime&) = default;
    };
    struct Effect {
        int32_t id = 0;
        ChessEffect type = ChessEffect::None;
        // Compared exactly, without tolerance. Both sides have to calculate it with the same steps
        // in the same order, since even a difference in rounding makes two snapshots unequal.
        float v1 = 0;
        int32_t keepTime = 0;
        friend bool operator==(const Effect&, const Effect&) = default;
    };
    // The tick and turn are part of the comparison, so snapshots match only when taken at the same
    // moment of the duel, even if the unit hasn't changed in between.
    int32_t clientId = 0, actorId = 0, tick = 0, turn = 0;
    bool isTurnOwner = false;
    float actionGauge = 0;
    int32_t curHp = 0;
    ChessBattleAbilitySet finalAbilitySet;
    int32_t shield = 0;
    // Vectors are compared in order: the same cooldowns or effects listed in a different order
    // count as a difference.
    std::vector<SkillCooltime> cooltimes;
    std::vector<Effect> effects;

    // This needs ChessBattleAbilitySet to be comparable as well. Otherwise the defaulted operator
    // is deleted, and the error shows up only where two snapshots are compared.
    friend bool operator==(const ChessBattleActorSnapshot&, const ChessBattleActorSnapshot&) = default;
};

/// The log: everything that is shown of a duel is told here, in the order in which it happened.
class ChessBattleEventSystem : public ChessBattleSystemBase {
public:
    using ChessBattleSystemBase::ChessBattleSystemBase;
    // Refers to the live list, which grows as the duel goes on. Iterators and references to single
    // events may dangle after the next one is added, so a reader who comes back later should keep
    // an index.
    const std::vector<ChessBattleEvent>& Events() const { return _evts; }
    const std::vector<ChessBattleActorSnapshot>& ActorSnapshots() const { return _actorSnapshots; }
    void UpdateActorSnapshot(const ChessBattleActor& actor, int32_t tick, bool isTurnOwner);
    // No event waits for a pass, but the base class demands an override, and without one this
    // class couldn't be created.
    void OnUpdate() override {}

    using Event = ChessBattleEventType;
    void AddCreateActorEvent(int32_t invokerId, int32_t clientId, int32_t order, int32_t race, int32_t level, ChessAttr attr, bool isLeader,
                             int32_t hp) {
        // Designated initializers must follow the order in which ChessBattleEvent declares its
        // fields, which is why some events list them differently from their parameters. Fields
        // that are left out keep their defaults.
        Add({.type = Event::ActorCreated,
             .invokerId = invokerId,
             .clientId = clientId,
             .order = order,
             .race = race,
             .level = level,
             .attr = attr,
             .isLeader = isLeader,
             .hp = hp});
    }
    void AddActionGaugeSetupEvent(int32_t invokerId, float actionGauge) {
        Add({.type = Event::ActionGaugeSetup, .invokerId = invokerId, .actionGauge = actionGauge});
    }
    void AddTurnStartEvent(int32_t invokerId, int32_t globalTurn) {
        Add({.type = Event::TurnStart, .invokerId = invokerId, .globalTurn = globalTurn});
    }
    void AddTurnEndEvent(int32_t invokerId) { Add({.type = Event::TurnEnd, .invokerId = invokerId}); }
    void AddPreTurnStartEvent(int32_t invokerId) { Add({.type = Event::PreTurnStart, .invokerId = invokerId}); }
    void AddPreTurnEndEvent(int32_t invokerId) { Add({.type = Event::PreTurnEnd, .invokerId = invokerId}); }
    void AddPostTurnStartEvent(int32_t invokerId) { Add({.type = Event::PostTurnStart, .invokerId = invokerId}); }
    void AddPostTurnEndEvent(int32_t invokerId) { Add({.type = Event::PostTurnEnd, .invokerId = invokerId}); }
    // This event and the next three name no unit, so their place among the other events is what
    // gives them meaning.
    void AddCreateSkillStartEvent() { Add({.type = Event::CreateSkillStart}); }
    void AddCreateSkillEndEvent() { Add({.type = Event::CreateSkillEnd}); }
    void AddCounterStartEvent() { Add({.type = Event::CounterStart}); }
    void AddCounterEndEvent() { Add({.type = Event::CounterEnd}); }
    void AddSelectSkillPrepareEvent(int32_t invokerId) { Add({.type = Event::SelectSkillPrepare, .invokerId = invokerId}); }
    // The list is taken by value and moved on: a caller that is done with its own can move it in
    // and save a copy.
    void AddSelectSkillStartEvent(int32_t invokerId, std::vector<int32_t> targetIds, int32_t skillType) {
        Add({.type = Event::SelectSkillStart, .invokerId = invokerId, .targetIds = std::move(targetIds), .skillType = skillType});
    }
    // The targets aren't repeated here. A reader who needs them has to remember them from the
    // start event.
    void AddSelectSkillEndEvent(int32_t invokerId, int32_t skillType) {
        Add({.type = Event::SelectSkillEnd, .invokerId = invokerId, .skillType = skillType});
    }
    void AddSkillActionStartEvent(int32_t invokerId, int32_t targetId, int32_t skillType, ChessSkillAction action,
                                  ChessSkillTrigger trigger, ChessEffect effectType) {
        Add({.type = Event::SkillActionStart,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .effectType = effectType,
             .action = action,
             .trigger = trigger});
    }
    // Carries the result, which isn't known at the start, but not the effect type, which only the
    // start event has.
    void AddSkillActionEndEvent(int32_t invokerId, int32_t targetId, int32_t skillType, ChessSkillAction action, ChessSkillTrigger trigger,
                                bool result) {
        Add({.type = Event::SkillActionEnd,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .action = action,
             .trigger = trigger,
             .result = result});
    }
    void AddEffectAddedEvent(int32_t invokerId, int32_t targetId, ChessSkillTrigger trigger, int32_t skillType, ChessEffect effectType,
                             int32_t effectId, int32_t keepTime, float v1, float v2, float v3, int32_t shield) {
        Add({.type = Event::EffectAdded,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .effectType = effectType,
             .effectId = effectId,
             .trigger = trigger,
             .keepTime = keepTime,
             .shield = shield,
             .v1 = v1,
             .v2 = v2,
             .v3 = v3});
    }
    // The skill and trigger are missing here: effectId is what ties a change or removal to the
    // effect that was added.
    void AddEffectChangedEvent(int32_t invokerId, int32_t targetId, ChessEffect effectType, int32_t effectId, int32_t keepTime, float v1,
                               float v2, float v3, int32_t shield) {
        Add({.type = Event::EffectChanged,
             .invokerId = invokerId,
             .targetId = targetId,
             .effectType = effectType,
             .effectId = effectId,
             .keepTime = keepTime,
             .shield = shield,
             .v1 = v1,
             .v2 = v2,
             .v3 = v3});
    }
    void AddEffectRemovedEvent(int32_t invokerId, int32_t targetId, ChessEffect effectType, int32_t effectId, int32_t shield) {
        Add({.type = Event::EffectRemoved,
             .invokerId = invokerId,
             .targetId = targetId,
             .effectType = effectType,
             .effectId = effectId,
             .shield = shield});
    }
    void AddActionGaugeIncreasedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, float actionGauge, float amt) {
        // The amount and the gauge are both floats and stand in the opposite order from the
        // parameters. The field names keep them apart here, but a caller who swaps them gets no
        // error.
        Add({.type = Event::ActionGaugeIncreased,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .amt = amt,
             .actionGauge = actionGauge});
    }
    void AddActionGaugeDecreasedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, float actionGauge, float amt) {
        Add({.type = Event::ActionGaugeDecreased,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .amt = amt,
             .actionGauge = actionGauge});
    }
    // The three cooldown events differ only in their type. Their turns go into keepTime, the same
    // field that effects use, so a reader must look at the type first.
    void AddCooltimeDecreasedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, int32_t groupId, int32_t keepTime) {
        AddCooltime(Event::CooltimeDecreased, invokerId, targetId, skillType, groupId, keepTime);
    }
    void AddCooltimeResetEvent(int32_t invokerId, int32_t targetId, int32_t skillType, int32_t groupId, int32_t keepTime) {
        AddCooltime(Event::CooltimeReset, invokerId, targetId, skillType, groupId, keepTime);
    }
    void AddCooltimeMaximizedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, int32_t groupId, int32_t keepTime) {
        AddCooltime(Event::CooltimeMaximized, invokerId, targetId, skillType, groupId, keepTime);
    }
    void AddActionBlockedEvent() { Add({.type = Event::ActionBlocked}); }
    void AddHitEvent(int32_t invokerId, int32_t targetId, int32_t chance, int32_t actionHitRate, int32_t rand) {
        // The roll is logged together with the numbers it was held against, so the outcome can be
        // followed from the log alone.
        Add({.type = Event::Hit,
             .invokerId = invokerId,
             .targetId = targetId,
             .chance = chance,
             .actionHitRate = actionHitRate,
             .rand = rand});
    }
    // Has the same numbers as a hit, plus the method by which the chance was worked out.
    void AddMissedEvent(int32_t invokerId, int32_t targetId, int32_t chance, int32_t actionHitRate, int32_t rand,
                        ChessSkillActionChanceCalcMethod method) {
        Add({.type = Event::Missed,
             .invokerId = invokerId,
             .targetId = targetId,
             .chance = chance,
             .actionHitRate = actionHitRate,
             .rand = rand,
             .chanceCalcMethod = method});
    }
    void AddDamagedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, int32_t damage, int32_t defDamage, int32_t decShieldAmt,
                         int32_t damageType, int32_t hp, int32_t shield) {
        // The damage type comes before the amounts here but after them in the parameters. All are
        // int32_t, so callers have to watch the order themselves.
        Add({.type = Event::Damaged,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .damageType = damageType,
             .damage = damage,
             .defDamage = defDamage,
             .decShieldAmt = decShieldAmt,
             .hp = hp,
             .shield = shield});
    }
    void AddHealedEvent(int32_t invokerId, int32_t targetId, int32_t skillType, int32_t amt, int32_t hp, ChessHealType healType) {
        // The amount shares a float field with the gauge events, and within braces the conversion
        // has to be written out. Whole numbers are exact up to 16777216; 16777217 would be stored
        // as 16777216.
        Add({.type = Event::Healed,
             .invokerId = invokerId,
             .targetId = targetId,
             .skillType = skillType,
             .amt = float(amt),
             .hp = hp,
             .healType = healType});
    }
    void AddDiedEvent(int32_t invokerId, int32_t targetId) { Add({.type = Event::Died, .invokerId = invokerId, .targetId = targetId}); }
    void AddResurrectionAddedEvent(int32_t invokerId, int32_t targetId, int32_t keepTime) {
        Add({.type = Event::ResurrectionAdded, .invokerId = invokerId, .targetId = targetId, .keepTime = keepTime});
    }
    void AddResurrectionChangedEvent(int32_t invokerId, int32_t targetId, int32_t keepTime) {
        Add({.type = Event::ResurrectionChanged, .invokerId = invokerId, .targetId = targetId, .keepTime = keepTime});
    }
    void AddResurrectedEvent(int32_t invokerId, int32_t targetId, int32_t hp) {
        Add({.type = Event::Resurrected, .invokerId = invokerId, .targetId = targetId, .hp = hp});
    }
    // There is no target in this event, so the unit concerned is read from invokerId.
    void AddMaxHpChangedEvent(int32_t invokerId, int32_t hp, int32_t maxHp, int32_t orgMaxHp) {
        Add({.type = Event::MaxHpChanged, .invokerId = invokerId, .hp = hp, .maxHp = maxHp, .orgMaxHp = orgMaxHp});
    }

private:
    // Takes the event by value so that the tick can be filled in on its own copy. The methods
    // above leave the tick out for that reason, and a new one should go through here too.
    void Add(ChessBattleEvent event);  // with the tick
    void AddCooltime(ChessBattleEventType type, int32_t invokerId, int32_t targetId, int32_t skillType, int32_t groupId, int32_t keepTime) {
        // keepTime stands before groupId, as the event declares them, though the parameters come
        // the other way round.
        Add({.type = type, .invokerId = invokerId, .targetId = targetId, .skillType = skillType, .keepTime = keepTime, .groupId = groupId});
    }
    std::vector<ChessBattleEvent> _evts;
    std::vector<ChessBattleActorSnapshot> _actorSnapshots;
};

}  // namespace game
