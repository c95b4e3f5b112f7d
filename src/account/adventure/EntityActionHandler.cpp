/*
 * Builds the log label of an action; a type without a known name is printed as its number.
 */
#include "account/adventure/EntityActionHandler.h"

#include "account/adventure/Entity.h"
#include "engine/record/Type.h"

namespace game {

std::string EntityActionHandlerContext::Describe() const {
    const auto name = [](auto type) {
        const char* known = EnumNames(&type)->NameOf(int32_t(type));
        return known ? std::string(known) : std::to_string(int32_t(type));
    };
    // The behaviour's number is its distance from the start of the owner's list, so it must point
    // into that list.
    return std::to_string(owner->EntityId()) + "(" + owner->Data().name + ").행동" +
           std::to_string(behavior - owner->Data().behaviors.data() + 1) + "(" + behavior->name + "@" + name(behavior->evt.type) +
           ").액션" + std::to_string(curActionIdx + 1) + "(" + name(curAction->type) + ")";
}

}  // namespace game
