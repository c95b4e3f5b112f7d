#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace game {

class ActorGroup;
class IActor;

/// Where the living members of a group stand, seen from the one who leads.
class Formation {
public:
    enum class FormationType : int32_t { Triangle, Rect };
    struct Unit {
        Ref<IActor> actor;
        Vec3 offset;  // x to the right, z ahead
    };

    explicit Formation(ActorGroup& group) : _group(group) {}
    void SetType(FormationType type);
    /// In place of 'warriors ahead, the toughest first'.
    void SetCustomPrioritySorter(Func<bool(const IActor&, const IActor&)> before);
    /// Unless forced, places stay while the same ones live.
    void Invalidate(bool force);

    const std::vector<Unit>& Units() const { return _units; }
    IActor* DefaultAnchor() const;
    /// Beside the leader, or as near to it as there is ground. Without a place of his own he stays where he is.
    Vec3 GetPosition(const IActor& actor, bool towardsEnemies) const;
    Vec3 GetPosition(const IActor& actor, Vec3 anchorPos, Quat rotation, Vec3 anchorOffset) const;

private:
    const Unit* Find(const IActor* actor) const;

    ActorGroup& _group;
    FormationType _type = FormationType::Triangle;
    std::vector<Unit> _units;
    Func<bool(const IActor&, const IActor&)> _before;
};

}  // namespace game
