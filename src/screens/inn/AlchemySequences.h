#pragma once

#include "screens/parts/flow/RequestSequence.h"
#include "server/requests/AdventureRequests.h"

namespace game {

// What players do with the inn's kettles. The callback hears whether it was done.

struct ChangeAlchemyRecipeSequence {
    static void Run(int32_t slotIdx, int32_t gameResourceType, int32_t itemType, RequestSequence::ResultCallback callback);
};
struct RemoveAlchemyRecipeSequence {
    static void Run(int32_t slotIdx, RequestSequence::ResultCallback callback);
};
/// Puts a hero to a kettle, from wherever he stood; NilId: frees the place. `checkMaxTimeBonus`: warns when he would add nothing.
struct ChangeAlchemyActorSlotSequence {
    static void Run(int32_t slotIdx, int32_t actorSlotIdx, const String& actorId, bool checkMaxTimeBonus,
                    RequestSequence::ResultCallback callback);
};
/// All of them or none. `checkEmptyActorSlot`: asks when more heroes would make more. `moveView` hears when the player goes off to get what
/// he lacks.
struct StartAlchemySequence {
    using Units = List<Ptr<GameRequest::StartAlchemy::RequestUnit>>;
    static void Run(const Units& units, bool checkEmptyActorSlot, Func<void()> moveView, RequestSequence::ResultCallback callback);
};
/// `costPoint`: the Amber that the player was told.
struct ImmediateAlchemySequence {
    static void Run(int32_t slotIdx, int32_t costPoint, RequestSequence::ResultCallback callback);
};
/// `show` gets what came.
struct GetAlchemyRewardSequence {
    using Units = List<Ptr<GameRequest::GetAlchemyReward::RequestUnit>>;
    static void Run(const Units& units, Func<void(const GameResources&)> show, RequestSequence::ResultCallback callback);
};

}  // namespace game
