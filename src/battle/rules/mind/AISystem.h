/*
 * Answers every question about one actor's mind and passes most of them on to its brain. Without a
 * brain the answers are null, false or 0 and orders do nothing, so callers needn't ask first
 * whether somebody thinks. Patterns are handled likewise through an optional AIPatternState.
 * Reservations and way points live here instead, and so outlast a change of brain or tree. Init
 * has to run before the rest, as it sets the actor that the others use.
 */
#pragma once

#include "battle/rules/mind/AIPatternState.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/mind/Brain.h"

namespace game {

// Numbers come from race data as plain integers, so they must stay: Agares is 10002, EscortTarget
// 10004. From Emberfiend on, the name is also that of the tree.
enum class ActorAIType : int32_t { None, Hero, Npc, Emberfiend = 10001, Agares, SurvivalPvp_Npc, EscortTarget, CustomEnd = 20000 };
const EnumType* EnumNames(const ActorAIType*);

/// Thinks for one actor: a brain that knows whom to fight, and a tree that knows what to do about it.
class AISystem : public IAISystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override;
    float RunningTime() const override { return _runningTime; }
    // Lets the tree begin again from the top; asked for during a tick, it waits until the tick is
    // over.
    void Restart() override;
    game::BehaviorTree* BehaviorTree() const override { return _tree.get(); }
    game::Brain* Brain() const override { return _brain.get(); }
    /// A kind of mind: which rules it has.
    void ChangeAIType(int32_t type) override;
    // An empty or unknown name leaves the actor without tree and brain. The brain changes at once,
    // the tree only after a running tick.
    void ChangeBehaviorTree(const String& name) override;
    // False if the tree has no number of that name; nothing is added then.
    bool SetVariable(std::string_view name, float value) override;

    // ---- an order of tricks ----
    bool UseAIPattern() const override { return true; }
    // Settled in Init: later changes of the tree neither make nor remove a pattern.
    bool HasAIPattern() const override { return _pattern != nullptr; }
    AIPatternStateType GetCurrentAIPatternStateType() const override {
        return _pattern ? _pattern->GetCurrentPatternStateData().type : AIPatternStateType::None;
    }
    const RaceData_AIPatternStateData* GetCurrentAIPatternStateData() const override {
        return _pattern ? &_pattern->GetCurrentPatternStateData() : nullptr;
    }
    // May be called while an entry is just being chosen; that one is then given up for the next.
    void ChangeToNextAIPattern() override {
        if (_pattern) _pattern->ChangeToNextPattern();
    }
    // 0 also while a pattern hasn't begun. Keep the number and compare it later to learn whether
    // the same entry still holds.
    uint32_t PatternTurn() const { return _pattern ? _pattern->Turn() : 0; }

    // ---- whom it means ----
    IActor* GetTarget(bool includeLockOnTarget) const override { return _brain ? _brain->GetTarget(includeLockOnTarget) : nullptr; }
    IActor* GetNearestTarget(Vec3 from) const override { return _brain ? _brain->GetNearestTarget(from) : nullptr; }
    IActor* GetLockOnTarget() const override { return _brain ? _brain->GetLockOnTarget() : nullptr; }
    // Also false without a brain.
    bool SetLockOnTarget(IActor* target) override { return _brain && _brain->SetLockOnTarget(target); }
    void ResetTarget(bool includeLockOnTarget) override {
        if (_brain) _brain->ResetTarget(includeLockOnTarget);
    }
    int32_t TargetFlag() const override { return _brain ? _brain->TargetFlag : 0; }
    void SetTargetFlag(int32_t flags) override {
        if (_brain) _brain->TargetFlag = flags;
    }
    int GetEnemyCount() const override { return _brain ? _brain->GetEnemyCount() : 0; }
    int GetFriendCount() const override { return _brain ? _brain->GetFriendCount() : 0; }
    void SetForbidTargeting(float seconds) override {
        if (_brain) _brain->SetForbidTargeting(seconds);
    }
    bool ForbidTargeting() const override { return _brain && _brain->ForbidTargeting(); }

    // ---- who means it, and who hurt it ----
    int TargeterCount() const override { return _brain ? int(_brain->Targeters().size()) : 0; }
    int TargeterCountWithoutSlave() const override { return _brain ? _brain->TargeterCountWithoutSlave() : 0; }
    int MeleeTargeterCount() const override { return _brain ? _brain->MeleeTargeterCount() : 0; }
    int MaxTargeterCount() const override { return _brain ? _brain->MaxTargeterCount : 0; }
    void SetMaxTargeterCount(int count) override {
        if (_brain) _brain->MaxTargeterCount = count;
    }
    void AddTargeter(IActor& actor) override {
        if (_brain) _brain->AddTargeter(actor);
    }
    void RemoveTargeter(IActor& actor) override {
        if (_brain) _brain->RemoveTargeter(actor);
    }
    IActor* GetAggroTarget() const override { return _brain ? _brain->GetAggroTarget() : nullptr; }
    int GetAggroPoint(const IActor& actor) const override { return _brain ? _brain->GetAggroPoint(actor) : 0; }
    // Tells whether there is a brain to remember the points, not whether they changed anything.
    bool AddAggroPoint(IActor& actor, int points) override {
        if (_brain) _brain->AddAggroPoint(actor, points);
        return _brain != nullptr;
    }
    void ClearAllAggros() override {
        if (_brain) _brain->ClearAllAggros();
    }

    bool CanFallback() const override { return _brain && _brain->CanFallback(); }
    void SetFallbackDelay() override {
        if (_brain) _brain->SetFallbackDelay();
    }
    // Its own position if it has no group.
    Vec3 GetFormationPosition(bool towardsEnemies) const override;
    Vec3 GetAdventureFormationPosition() const override;
    void SetSpeech(const AISpeech& speech) override {
        if (_brain) _brain->SetSpeech(speech);
    }
    void ClearSpeech() override { SetSpeech({}); }

    // ---- what it will do as soon as it can: the present one is the rules' business, a next one waits until it can be done ----
    void ReserveAction(AnimationStateType state, const ActionTarget& target) override;
    // Each flag empties one place, and the waiting action doesn't move up by itself here.
    void CancelReservedAction(bool current, bool next) override;
    // True if either of the places asked for is filled.
    bool HasReservedAction(bool current, bool next) const override;
    // State None means that the place is empty, whatever the target says.
    struct Reserved {
        AnimationStateType state = AnimationStateType::None;
        ActionTarget target;
    };
    const Reserved& CurrentReserved() const { return _reserved; }
    const Reserved& NextReserved() const { return _nextReserved; }

    // ---- its way: from the first point on, noticing only who comes near it ----
    bool HasWayPoints() const override { return !_way.empty(); }
    // The points are moved to where one can walk, and the first counts as reached already.
    void SetWayPoints(const std::vector<Vec3>& wayPoints, float activityRange) override;
    /// Where to go on to; false at the end of the way.
    bool UpdateWayPoint(Vec3& pos) override;
    // Only looks, whereas UpdateWayPoint also moves on once a point is reached.
    std::optional<Vec3> GetCurWayPoint() const override { return IsOnItsWay() ? std::optional(_way[_wayIndex]) : std::nullopt; }
    float GetWayPointActivityRange() const override { return _activityRange; }
    // Without a way, or at its end, everybody is noticed.
    bool IsInSight(const IActor& target) const override;
    void SetKeepPoint(Vec3 pos, float range) override;

private:
    void Update(float seconds);
    void ProcessNextReservedAction();
    // SetWayPoints starts at 1, so while this is true there is a point before the present one,
    // which IsInSight relies on.
    bool IsOnItsWay() const { return _wayIndex < _way.size(); }

    IActor* _body = nullptr;
    std::unique_ptr<game::Brain> _brain;
    std::unique_ptr<game::BehaviorTree> _tree;  // null: it doesn't think, like a chest
    // Three cases: no value is no change, null is a change to no tree, and otherwise it is the
    // tree to come.
    std::optional<std::unique_ptr<game::BehaviorTree>> _nextTree;
    std::unique_ptr<AIPatternState> _pattern;
    // The second moves up only when the first is empty and its action can be carried out.
    Reserved _reserved, _nextReserved;
    std::vector<Vec3> _way;
    size_t _wayIndex = 0;
    float _activityRange = 0;
    float _runningTime = 0;
    // The last two belong together: while a tick runs, a restart is only noted and is made up for
    // after it.
    bool _enabled = true, _isThinking = false, _restarts = false;
};

}  // namespace game
