#pragma once

#include <string>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "engine/base/Dict.h"

namespace game {
struct SpecialQuestBalanceData;
}

namespace content {

/// The story from its authors' text (data/AdventureCoreData.json). Null when it can't be read; otherwise what doesn't fit is left out and
/// named in `faults`.
engine::Ptr<game::AdventureCoreData> ReadStory(const std::string& source, std::vector<std::string>& faults);

/// What players' records call groups, quests, steps, entities and points: "quest MainQuest_1_1" and its number.
using StoryIds = engine::Dict<engine::String, int32_t>;
StoryIds IdsOf(const game::AdventureCoreData& story);
/// Writes down those that are new.
void RememberStoryIds(const std::string& source);

/// Everything that would stop the game or lose progress without a word. `kept` are the numbers that players have already.
std::vector<std::string> CheckStory(const game::AdventureCoreData& story, const StoryIds& kept, const game::SpecialQuestBalanceData* packs);

/// Plays the story from its beginning to the last quest, and each special quest as if it had been accepted, by the game's own rules: every
/// battle is won, every talk ends. Names the quests that nobody can bring to their end.
std::vector<std::string> PlayStory(const engine::Ptr<game::AdventureCoreData>& story);

}  // namespace content
