#pragma once

#include <string_view>

#include "core/Game.h"
#include "engine/base/Ptr.h"

namespace game {

struct TeamSchema;

/// How far a team has come in the adventure. Rules ask Of(team), so that servers and clients decide alike.
class AdventureQuests {
public:
    virtual ~AdventureQuests() = default;
    virtual bool IsQuestCompleted(std::string_view /*questName*/) const { return false; }
    /// Its last quest, that is.
    virtual bool IsQuestGroupCompleted(int /*groupId*/) const { return false; }

    /// Until somebody has said how far the team has come, nothing is completed.
    static const AdventureQuests& Of(const TeamSchema& team);
    /// Of the story that runs here: the signed-in player's.
    static Ptr<const AdventureQuests> OfRunningStory();
};

}  // namespace game
