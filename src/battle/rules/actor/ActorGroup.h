#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/AIOption.h"
#include "battle/rules/actor/Formation.h"
#include "battle/rules/actor/IActor.h"

namespace game {

/// Some who fight and move together: the player's heroes, a wave of monsters, one alone.
class ActorGroup : public std::enable_shared_from_this<ActorGroup>, public Living {
public:
    /// What its members' minds are told. Each at most once.
    enum class AIType : int32_t {
        Attack_Concentrate = 1,
        Attack_Free,
        Assemble = 300,
        FollowControlActor = 1000,
        KeepPoint,
        Idle,
        Wander,
        MoveByAround
    };

    static std::shared_ptr<ActorGroup> Create(bool controllable);

    bool IsControllable() const { return _controllable; }
    const std::vector<Ref<IActor>>& Actors() const { return _actors; }
    int LiveActorCount() const;
    /// Those who live and can be told something from here, and their allies.
    int HearingCount() const;
    TeamFlagType TeamFlag() const;
    float AverageMoveSpeed() const;

    // ---- members ----
    void Add(IActor& actor, bool isControlActor);
    void Remove(IActor& actor);
    /// His place among them, from 0.
    void MoveTo(IActor& member, size_t place);
    bool IsMember(const IActor& actor) const;

    // ---- who leads ----
    /// From now on whoever leads those others leads these, too, for as long as he lives; and who calls them, calls these.
    void Join(ActorGroup& leaders);
    bool HasJoined() const { return bool(_leaders); }
    IActor* ControlActor() const;
    Ref<IActor> InitialControlActor;  // as the squad was set up
    /// Whom the others follow and form up on.
    IActor* Anchor() const;
    IActor* DefaultAnchor() const { return _leaders ? ControlActor() : _formation.DefaultAnchor(); }
    /// He sees to it once a step: its anchor, or the first one where that is somebody else's.
    bool IsKeptBy(const IActor& actor) const;
    /// False: it is nobody who can lead this group.
    bool ChangeControlActor(IActor* actor);
    /// The next one who lives.
    void SwitchControlActor();

    // ---- orders ----
    bool HasGroupAI(AIType type) const;
    void AddGroupAI(AIType type);
    void RemoveGroupAI(AIType type) { std::erase(_groupAITypes, type); }
    void ClearGroupAI() { _groupAITypes.clear(); }
    /// In place of a former one with the same key.
    void AddGroupAIOption(const AIOption& option);
    const AIOption* GetGroupAIOption(AIOptionType key) const;  // null: nobody has said
    void ClearGroupAIOption();
    IActor* ConcentratedTarget() const { return _concentratedTarget.Get(); }
    void ConcentrateAttack(IActor* target);
    void FreeAttack();
    void ToggleAttackType();
    /// They were all on one, and have been told to stop that. Before anybody has said anything they help whoever leads.
    bool TakesTheirOwn() const { return _takesTheirOwn; }
    /// Everybody to one point; to whoever leads without one.
    bool Assemble(std::optional<Vec3> position, bool untilSuccess);
    /// Some are still on their way, or allies are.
    bool IsAssembling() const;
    std::optional<Vec3> AssemblePos;
    bool AssembleUntilSuccess = false;

    // ---- a post, for those with the order KeepPoint ----
    Vec3 GetKeepPos() const;
    float GetKeepRange() const;
    bool IsInKeepRange(Vec3 position) const;
    /// They stand where they are.
    bool DontMoveByKeepPoint() const { return HasGroupAI(AIType::KeepPoint) && GetKeepRange() <= 0; }

    // ---- where each stands ----
    game::Formation& Formation() { return _formation; }
    Vec3 GetFormationPosition(const IActor& actor, bool towardsEnemies) { return _formation.GetPosition(actor, towardsEnemies); }
    size_t GetFormationIdxOfActor(const IActor& actor) const { return _formation.IndexOf(actor); }
    void UpdateByTime() { _formation.Invalidate(false); }

    Event<IActor&> ActorAdded, ActorRemoved, ActorDied, ActorRevived, ActorHpChanged;
    Event<IActor*, IActor*> ControlActorChanged;  // from, to

    explicit ActorGroup(bool controllable) : _controllable(controllable), _formation(*this) {}

private:
    bool _controllable, _takesTheirOwn = false;
    Ref<ActorGroup> _leaders, _allies;
    std::vector<Ref<IActor>> _actors;
    Ref<IActor> _controlActor, _concentratedTarget;
    std::vector<AIType> _groupAITypes{AIType::Attack_Concentrate};
    std::vector<AIOption> _groupAIOptions;
    game::Formation _formation;
};

}  // namespace game
