#pragma once

#include "core/Singleton.h"

namespace game {

class AdventureCharacter;
class Entity;
class IActor;

/// Decides who walks in the party, as the story or the player's squad wants it, and hands them to him.
class AdventureMemberBuilder : public Component, public Singleton<AdventureMemberBuilder> {
    COMPONENT(AdventureMemberBuilder, Component)
public:
    static constexpr const char* ObjectName = "~AdventureMemberBuilder";
    static constexpr bool DiesWithItsScene = true;

    enum class SpawnEffectType : int32_t { None, Spawn, Dissolve };
    /// Who stays keeps his place; the others come or go with that effect.
    void Invalidate(SpawnEffectType effect);
    /// Nobody is there twice: one of the party stands by the road only while a quest is his, and then he doesn't walk along.
    static bool WalksAlong(const Entity& entity);
    /// A quest has begun or ended.
    void FollowTheStory();
    /// Until it is taken back nobody is there.
    static inline PerWorld<bool> IsHideMembers;

protected:
    void OnCreate() override;

private:
    static void Leave(IActor& actor, SpawnEffectType effect);
    static AdventureCharacter* CreateActor(int32_t raceCostume, int place);
};

}  // namespace game
