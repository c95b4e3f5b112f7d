#pragma once

#include "battle/actor/IActor.h"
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
    /// All, or those that pass.
    void DestroyAll(const Func<bool(const IActor&)>& filter = nullptr);

    /// Off: nobody is hurt, thinks or uses a skill.
    bool Playable = true;

    Event<IActor&> ActorAdded, ActorDied, ActorRevived;

    /// Somebody whom this one would have to beat.
    bool HasEnemy(const IActor& actor) const;
    bool HasEnemyByTeamFlag(TeamFlagType teamFlag, bool includeNeutralActor) const;

    /// The three rounds after everybody has acted.
    static void LateUpdate(const std::vector<Ref<IActor>>& actors);

protected:
    void OnLateUpdate() override;

private:
    List<Ref<IActor>> _actors = Empty;
    std::vector<Ref<IActor>> _tempActors;
};

}  // namespace game
