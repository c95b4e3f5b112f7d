#pragma once

#include "account/adventure/Quest.h"

namespace game {

struct RewardGenData;

/// What may be won with a quest, whoever pays for it: an achievement, or the pack of special quests that it belongs to.
List<Ptr<RewardGenData>> RewardsOfQuest(const Quest& quest);

}  // namespace game
