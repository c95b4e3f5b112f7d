#include "sandbox/Payment.h"

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/WorldMap.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/SeasonPassUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/MessageRecords.h"
#include "data/TeamRecords.h"

namespace game {

WholeTeam::WholeTeam(Caller& caller) : state(caller.State()) {
    if (state.adventure && !state.adventure->GetWorldData())
        state.adventure->SetWorldData(WorldProcessor::CreateWorldData(caller.Story().pointDatas));
    Swap();
}
void WholeTeam::Swap() {
    std::swap(state.team->actors, state.actors);
    std::swap(state.team->items, state.items);
    std::swap(state.team->achievementConts, state.achievementConts);
    std::swap(state.team->cashShopProducts, state.cashShopProducts);
    std::swap(state.team->adventure, state.adventure);
}

Ptr<GameResourceApplyParam> Pay(Caller& caller, AnalyticsActionType cause, const GameResources& resources, const List<String>& actorIds,
                                const List<String>& itemIds) {
    using GameRequest::GameRequestUtil;
    const WholeTeam team(caller);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    if (!GameResourceDataUtil::CanPayCosts(GameResourceDataUtil::GetCosts(resources), *team, now)) throw Refusal("NotEnoughResource");
    const auto param = std::make_shared<GameResourceApplyParam>(GameRequestUtil::MakeApplyParam(resources, *team, now));
    const GameResourceApplyResult applied =
        GameRequestUtil::ApplyGameResources(cause, resources, *team, now, actorIds, itemIds, param.get());
    if (!applied.isApplied) throw Refusal("InvalidResources");
    AchievementProgressUpdater::UpdateCmds(*team, AchievementProgressUpdater::FromSteps(applied.achievementSteps),
                                           AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(*team, now));
    if (param->usedEnergy > 0)
        SeasonPassUtil::ProcessDailyAction(caller.State().seasonPasses, SeasonPassDailyActionType::EnergyCost, param->usedEnergy, now);
    caller.Changed();
    return param;
}

List<GameResources> DrawGotchas(const GameResources& rewards, int32_t chosenRace) {
    const List<int32_t> heroes{chosenRace};
    MersenneTwister random;
    return GameRequest::GameRequestUtil::MakeGotchaRewardsList(rewards, random.Next(), nullptr, chosenRace != 0 ? &heroes : nullptr);
}

}  // namespace game
