/*
 * Finds the quest named by `GivenBy` in the story and changes a team's state in memory as if that
 * quest were completed; saving it is left to the caller.
 */
#pragma once

#include <string_view>

#include "account/adventure/AdventureCoreData.h"
#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// The story gives the cat its snow coat.
struct SnowCoat {
    static constexpr int32_t Cat = 25036, Costume = 1;
    static constexpr std::string_view GivenBy = "MainQuest_3_15";

    static void PlayToIt(const AdventureCoreData& story, TeamState& state) {
        for (const QuestGroupData& group : story.questGroupDatas)
            for (const QuestData& quest : group.quests)
                if (quest.name == GivenBy) {
                    const auto played = std::make_shared<QuestGroupSchema>();
                    played->gid = group.groupId;
                    played->curQid = played->propagatedQid = quest.questId;
                    played->curStepId = QuestGroupSchema::StepIdAsCompleted;
                    // Takes the place of the whole adventure, so any earlier progress is gone. If
                    // no quest has the name, the state stays as it was.
                    state.adventure = std::make_shared<AdventureSchema>();
                    state.adventure->teamId = state.team->_id;
                    state.adventure->questGroups = {played};
                }
    }
};

}  // namespace game
