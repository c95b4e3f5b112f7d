#pragma once

#include <string_view>

#include "core/Game.h"

namespace game {

/// How far the player has come in the adventure. The adventure sets `current` once it runs; until then nothing is completed.
class AdventureQuests {
public:
    virtual ~AdventureQuests() = default;
    virtual bool IsQuestCompleted(std::string_view /*questName*/) const { return false; }
    /// Its last quest, that is.
    virtual bool IsQuestGroupCompleted(int /*groupId*/) const { return false; }

    static const AdventureQuests* current;
};

}  // namespace game
