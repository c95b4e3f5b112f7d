#pragma once

#include <algorithm>

#include "battle/rules/actor/IActor.h"

namespace game {

/// The mind of somebody on show: it wants nothing, and only remembers whom it was told to look at and who looks at it.
class CampCharacterAISystem : public IAISystem {
public:
    IActor* GetTarget(bool includeLockOnTarget) const override { return includeLockOnTarget ? GetLockOnTarget() : nullptr; }
    IActor* GetLockOnTarget() const override { return lockOnTarget.Get(); }
    bool SetLockOnTarget(IActor* actor) override {
        lockOnTarget = actor;
        return true;
    }

    int TargeterCount() const override { return int(targeters.size()); }
    int MeleeTargeterCount() const override {
        constexpr float MeleeRange = 3;
        return int(std::ranges::count_if(
            targeters, [](const Ref<IActor>& actor) { return actor && actor->ActionSystem().DefaultAttackRange() <= MeleeRange; }));
    }
    void AddTargeter(IActor& actor) override {
        if (!targeters.Contains(Ref<IActor>(&actor))) targeters.push_back(&actor);
    }
    void RemoveTargeter(IActor& actor) override { std::erase(targeters, Ref<IActor>(&actor)); }
    void ClearTargeter() override { targeters.clear(); }

private:
    Ref<IActor> lockOnTarget;
    List<Ref<IActor>> targeters;
};

}  // namespace game
