#pragma once

#include "account/adventure/Quest.h"

namespace game {

struct RewardGenData;
struct StageData;

/// The battle at its lamp; null: it has none.
const StageData* BattleOfQuest(const Quest& quest);

/// What may be won with a quest, whoever pays for it: a battle, an achievement, or the pack of special quests that it belongs to.
List<Ptr<RewardGenData>> RewardsOfQuest(const Quest& quest);
/// A step of a hero's story that pays nothing by itself: the chapter does. Whoever is told it again gets nothing more.
bool IsPaidByChapter(const Quest& quest);

}  // namespace game
