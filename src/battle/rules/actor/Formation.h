#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace engine {
struct EnumType;
}

namespace game {

class ActorGroup;
class IActor;
struct AIOption;

enum class FormationType : int32_t { None = -1, Triangle, Rect };
const EnumType* EnumNames(const FormationType*);

struct FormationTypeUtil {
    /// None for what names no formation.
    static FormationType Convert(const AIOption* option);
};

/// Where the living members of a group stand, seen from the one who leads. The group's option Group_FormationType names another order.
class Formation {
public:
    struct Unit {
        Ref<IActor> actor;
        Vec3 offset;  // x to the right, z ahead
    };

    explicit Formation(ActorGroup& group) : _group(group) {}
    /// In place of 'warriors ahead, the toughest first'.
    void SetCustomPrioritySorter(Func<bool(const IActor&, const IActor&)> before);
    /// Unless forced, places stay while the same ones live.
    void Invalidate(bool force);

    const std::vector<Unit>& Units() const { return _units; }
    size_t IndexOf(const IActor& actor) const;  // of his place; who has none counts as the first
    IActor* DefaultAnchor() const;
    /// Beside the leader, or as near to it as there is ground. Without a place of his own he stays where he is.
    Vec3 GetPosition(const IActor& actor, bool towardsEnemies) const;
    Vec3 GetPosition(const IActor& actor, Vec3 anchorPos, Quat rotation, Vec3 anchorOffset) const;

private:
    const Unit* Find(const IActor* actor) const;

    ActorGroup& _group;
    std::vector<Unit> _units;
    Func<bool(const IActor&, const IActor&)> _before;
};

}  // namespace game
