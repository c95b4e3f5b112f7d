#include "hero/ActorPower.h"

#include "data/StageRecords.h"

namespace game {

int32_t ActorPower::SuggestTeamBattlePower(int32_t, const StageData& stage) const { return stage.suggestedBattlePower; }

static const ActorPower unknown;
const ActorPower* ActorPower::current = &unknown;

}  // namespace game
