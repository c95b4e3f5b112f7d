/*
 * Passes the suggested team power on to its calculator and gives `current` an object from the
 * start.
 */
#include "hero/ActorPower.h"

#include "team/SuggestedTeamBattlePowerCalculator.h"

namespace game {

int32_t ActorPower::SuggestTeamBattlePower(int32_t squadIdx, const StageData& stage) {
    return SuggestedTeamBattlePowerCalculator::Calc(squadIdx, stage);
}

// A default object, so that `current` isn't null before another is set.
static const ActorPower unknown;
const ActorPower* ActorPower::current = &unknown;

}  // namespace game
