#include "sandbox/Payment.h"

#include "core/TimeUtil.h"
#include "data/MessageRecords.h"
#include "data/TeamRecords.h"

namespace game {

void WholeTeam::Swap() {
    std::swap(state.team->actors, state.actors);
    std::swap(state.team->items, state.items);
}

Ptr<GameResourceApplyParam> Pay(Caller& caller, AnalyticsActionType cause, const GameResources& resources, const List<String>& actorIds,
                                const List<String>& itemIds) {
    using GameRequest::GameRequestUtil;
    const WholeTeam team(caller);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    if (!GameResourceDataUtil::CanPayCosts(GameResourceDataUtil::GetCosts(resources), *team, now)) throw Refusal("NotEnoughResource");
    const auto param = std::make_shared<GameResourceApplyParam>(GameRequestUtil::MakeApplyParam(resources, *team, now));
    if (!GameRequestUtil::ApplyGameResources(cause, resources, *team, now, actorIds, itemIds, param.get()).isApplied)
        throw Refusal("InvalidResources");
    caller.Changed();
    return param;
}

}  // namespace game
