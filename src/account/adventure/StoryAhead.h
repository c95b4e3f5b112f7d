#pragma once

#include <cstdint>

namespace game {

class Quest;
class QuestManager;
struct TeamSchema;

/// A quest is done as soon as its lamp burns, but only the road completes it, once it is seen again.
struct StoryAhead {
    /// The road completes a quest whose lamp that is.
    static bool IsLit(const TeamSchema& team, int32_t worldPointUid);
    /// The main quest that comes next, for whoever is told of it away from the road. After the last lamp, its own.
    static Quest* Find(const QuestManager& quests, const TeamSchema& team);
};

}  // namespace game
