// What the story asks of its surroundings, as long as somebody plays.

#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/progress/UIRewardPopup.h"
#include "screens/startup/LoginSteps.h"

namespace game {
namespace {

struct FieldSurroundings : AdventureSurroundings {
    FieldSurroundings() { current = this; }
    void TryToChaseQuest(Quest& quest) override { QuestChaseManager::Instance().TryToChaseQuest(&quest); }
    void TryAutoChaseQuest() override { QuestChaseManager::Instance().TryAutoChaseQuest(); }
    void CompleteAchievement(int32_t achievementId, Func<void()> done) override {
        CompleteAchievementSequence::RunById(achievementId, [done = std::move(done)](bool) { done(); }, {});
    }
    void ShowRewards(const List<Ptr<GameResourceData>>& rewards, const List<List<Ptr<GameResourceData>>>& gotchaRewards,
                     Func<void()> done) override {
        UIRewardPopupUtil::ShowRewardPopupsInSequence(rewards, gotchaRewards, {}, std::move(done));
    }
    bool IsFieldFree(bool exceptExclusiveAction) override {
        const AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext();
        return field && !(exceptExclusiveAction ? field->IsSuspendedByAnyExceptExclusiveAction() : field->IsSuspendedByAny());
    }
} surroundings;

}  // namespace
}  // namespace game
