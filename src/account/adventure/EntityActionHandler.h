#pragma once

#include <vector>

#include "account/adventure/EntityData.h"
#include "engine/base/Func.h"

namespace game {

class Entity;

enum class IEntityActionHandlerResult { Ok, Stop };
using IEntityActionHandlerCallback = Func<void(IEntityActionHandlerResult)>;

/// The action to do now, and where it stands in its behaviour.
struct EntityActionHandlerContext {
    Ptr<Entity> owner;
    const EntityBehaviorData* behavior = nullptr;
    const EntityActionData* curAction = nullptr;
    int32_t curActionIdx = 0;
    int32_t maxActionIdx = 0;
    // Places in the behaviour, rising.
    std::vector<int32_t> indicesShowCutscene;
    std::vector<int32_t> indicesTeleport;
    std::vector<int32_t> indicesCompleteQuest;
    bool isTeleportToDifferentArea = false;

    const List<EntityActionData>& Actions() const { return behavior->actions; }
    /// For logs.
    std::string Describe() const;
};

/// Does what entities do, on the screen. The field has one.
class IEntityActionHandler {
public:
    virtual ~IEntityActionHandler() = default;
    /// Before the first action. False: not now, and the behaviour ends.
    virtual bool OnBeginEntityBehavior(Entity& entity, const EntityBehaviorData& behavior) = 0;
    /// Once for each behaviour that ends, however it ends; also for those that were never begun.
    virtual void OnEndEntityBehavior(Entity& entity, const EntityBehaviorData& behavior, bool stopped) = 0;
    /// Calls back once, now or later. The next action runs inside that call.
    virtual void OnEntityAction(const EntityActionHandlerContext& context, const IEntityActionHandlerCallback& callback) = 0;
};

}  // namespace game
