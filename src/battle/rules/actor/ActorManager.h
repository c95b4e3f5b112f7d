#pragma once

#include "battle/rules/actor/IActor.h"
#include "core/Singleton.h"

namespace game {

/// Everybody on the stage, in the order of coming; the order decides between equals.
class ActorManager : public Component, public Singleton<ActorManager> {
    COMPONENT(ActorManager, Component)
public:
    static constexpr const char* ObjectName = "~ActorManager";

    const List<Ref<IActor>>& Actors() const { return _actors; }
    void Add(IActor& actor);
    /// Makes no manager when there is none.
    static void RemoveActor(IActor& actor);

    IActor* FindActorByFilter(const Func<bool(const IActor&)>& filter) const;
    IActor* FindActorByNetId(int32_t netId) const;  // 0 is nobody
    IActor* FindActorByActorId(std::string_view actorId) const;
    IActor* FindActorByRaceType(int32_t raceType) const;
    IActor* FindActorByTag(int32_t bits) const;
    /// All, or those that pass.
    void DestroyAll(const Func<bool(const IActor&)>& filter = nullptr);

    /// Off: nobody is hurt, thinks or uses a skill.
    bool Playable = true;

    Event<IActor&> ActorAdded, ActorDied, ActorRevived;
    Event<> ActorDestroyed;  // one less is listed

    /// Somebody whom this one would have to beat.
    bool HasEnemy(const IActor& actor) const;
    bool HasEnemyByTeamFlag(TeamFlagType teamFlag, bool includeNeutralActor) const;

    // ---- focus time: the great moment of one, whom all see and for whom his companions may wait ----

    /// False where there is none: the mode or the player doesn't want it, or he is too far away.
    bool BeginFocusTime(IActor& actor);
    void EndFocusTime(IActor& actor);
    /// The state alone, without light and shadow. A forced one stops everybody else.
    void AddFocusTimeState(IActor& actor, bool forced);
    void RemoveFocusTimeState(IActor& actor);
    /// Whom he strikes is seen with him.
    void AddFocusTimeTarget(IActor& invoker, IActor& target);
    bool IsInFocusTime(const IActor& actor) const;
    bool IsInFocusTimeAsTarget(const IActor& target) const;
    size_t FocusTimeStateCount() const { return _focusTimeStates.size(); }
    bool IsFocusTimeForced() const;
    bool ShouldStopByFocusTime(const IActor& actor) const;
    /// For whoever looks; where nobody does there are no such moments.
    static inline Event<IActor&> FocusTimeBegan, FocusTimeEnded;
    static inline Event<bool> Darkened;  // around those who are seen, and light again

    /// While a story tells something else, whatever fighters have fired or laid stands still.
    bool HoldsActions = false;
    bool HoldsActionsOf(const IActor& actor) const {
        return (HoldsActions && !actor.HasTag(CutsceneActor)) || ShouldStopByFocusTime(actor);
    }

    /// The three rounds after everybody has acted.
    static void LateUpdate(const std::vector<Ref<IActor>>& actors);

protected:
    void OnLateUpdate() override;

private:
    struct FocusTimeState {
        Ref<IActor> invoker;
        std::vector<Ref<IActor>> targets;
        bool forced = false;
    };
    void LightEverybody();

    List<Ref<IActor>> _actors = Empty;
    std::vector<FocusTimeState> _focusTimeStates;
    std::vector<Ref<IActor>> _tempActors;
};

}  // namespace game
