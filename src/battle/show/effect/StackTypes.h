#pragma once

#include "battle/rules/actor/IActor.h"
#include "engine/record/Type.h"

namespace game {

/// Each kind of mark or charge that `hero` has laid on somebody.
template <class Visit>
void ForEachStackBy(const IActor& hero, const IActor& target, const Visit& visit) {
    const ActorStacks& stacks = target.Parameter().Stacks;
    for (const auto& kind : EnumNames(static_cast<const ActorStackType*>(nullptr))->names)
        if (stacks.CountBy(ActorStackType(kind.value), &hero) > 0) visit(ActorStackType(kind.value));
}

}  // namespace game
