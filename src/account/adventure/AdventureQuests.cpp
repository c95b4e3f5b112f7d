/*
 * Answers whether quests and quest groups are completed, either from what a team carries or from
 * the story running in this process. RunningQuests keeps no state and asks the main system at each
 * call, so its answers follow the story and are false while there is no main system.
 */
#include "account/adventure/AdventureQuests.h"

#include "account/adventure/AdventureMainSystem.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

const AdventureQuests notBegun;

class RunningQuests : public AdventureQuests {
public:
    bool IsQuestCompleted(std::string_view questName) const override {
        return AdventureMainSystem::HasInstance() && IsCompleted(AdventureMainSystem::Instance().QuestManager().GetQuestByName(questName));
    }
    bool IsQuestGroupCompleted(int groupId) const override {
        if (!AdventureMainSystem::HasInstance()) return false;
        const QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(groupId);
        // An unknown group and a group without a last quest both count as not completed.
        return group && IsCompleted(group->GetLastQuest());
    }

private:
    static bool IsCompleted(const Quest* quest) { return quest && quest->GetState() == QuestStateType::Completed; }
};

}  // namespace

// The reference lives no longer than team.quests does.
const AdventureQuests& AdventureQuests::Of(const TeamSchema& team) { return team.quests ? *team.quests : notBegun; }
Ptr<const AdventureQuests> AdventureQuests::OfRunningStory() { return std::make_shared<RunningQuests>(); }

}  // namespace game
