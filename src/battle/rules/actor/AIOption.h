#pragma once

#include <variant>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
}

namespace game {

/// What a stage asks of somebody's mind, or of a whole group's.
enum class AIOptionType : int32_t {
    HalfCoolDown,
    NoDead,
    UseUltimateSkill,
    DefaultAttackTime,
    IdleTime,
    MoveAroundTime,
    ChangeTeamFlag,
    ForbidTargetingFromFriendSkill,
    Group_FollowControlActor_FrontAdvance = 1000,
    Group_KeepPoint_CenterPos,
    Group_KeepPoint_Range,
    Group_FormationType
};
const EnumType* EnumNames(const AIOptionType*);

struct AIOption {
    AIOptionType key = AIOptionType::HalfCoolDown;
    std::variant<std::monostate, bool, float, String, Vec2, Vec3> value;

    /// The type's own nothing when it is of another kind.
    template <class T>
    T As() const {
        const T* known = std::get_if<T>(&value);
        return known ? *known : T();
    }
    /// As authors write it: "true", "2.5", "1, 3" for a range, or a name.
    static AIOption Read(AIOptionType key, std::string_view text);
};

}  // namespace game
