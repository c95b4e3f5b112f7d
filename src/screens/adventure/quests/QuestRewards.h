#pragma once

#include "account/adventure/Quest.h"

namespace game {

struct RewardGenData;
struct StageData;

/// The battle at its lamp; null: it has none.
const StageData* BattleOfQuest(const Quest& quest);

/// What may be won with a quest, whoever pays for it: a battle, an achievement, or the pack of special quests that it belongs to.
List<Ptr<RewardGenData>> RewardsOfQuest(const Quest& quest);

}  // namespace game
