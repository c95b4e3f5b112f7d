// What the story asks of its surroundings, as long as somebody plays.

#include "account/adventure/AdventureMainSystem.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/team/Session.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/SpecialQuestSequences.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/inn/InnViewParam.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Answers the story's requests by passing them to the managers, popups and sequences of the
// screens. The one static object below puts itself into current when it is constructed, and from
// then on calls reach these overrides through the base class. Sequences and popups take callbacks,
// so what follows them belongs in the callback and not after the call.
struct FieldSurroundings : AdventureSurroundings {
    FieldSurroundings() { current = this; }
    void TryToChaseQuest(Quest& quest) override { QuestChaseManager::Instance().TryToChaseQuest(&quest); }
    void TryAutoChaseQuest() override { QuestChaseManager::Instance().TryAutoChaseQuest(); }
    void CompleteAchievement(const Quest& quest, int32_t achievementId, Func<void()> done) override {
        // The sequence's own result is dropped: done runs whichever value it reports, so the
        // caller isn't told how it ended.
        CompleteAchievementSequence::RunById(achievementId, [done = std::move(done)](bool) { done(); },
                                             {.reason = AdventureQuestNameHelper::Instance().GetCommonQuestHead(quest)});
    }
    void ShowRewards(const List<Ptr<GameResourceData>>& rewards, const List<List<Ptr<GameResourceData>>>& gotchaRewards,
                     Func<void()> done) override {
        UIRewardPopupUtil::ShowRewardPopupsInSequence(rewards, gotchaRewards, {}, std::move(done));
    }
    void OfferSpecialQuestPackReward(int32_t packType) override {
        SpecialQuestManager* quests = SpecialQuestManager::Instance();
        if (SpecialQuestRows().GetStoryDataByPackType(packType)) {  // a chapter is over where it was told
            // Completion is passed on only when the sequence reports true. The return below keeps
            // a story pack from also getting the question about the inn.
            CompleteSpecialQuestPackSequence::Run(packType, {quests, [quests, packType](bool done) {
                if (done) quests->PropagateQuestComplete(packType);
            }});
            return;
        }
        const auto words = [](int key) { return Localizer::LT(Format("code.adventuresynccontroller.{0}", key)); };
        // The inn's parameter is made ready before the question is put. The callback shares its
        // ownership, so it is still there when the answer comes; any answer but Yes lets it go
        // unused.
        const auto inn = std::make_shared<InnViewParam>();
        inn->OpenQuests(packType, false);
        UIMessagePopup::Show(Empty, Format(words(1), SpecialQuestDescTool::BuildName(packType)), words(2), words(3),
                             [inn](UIPopupResult result) {
            if (result == UIPopupResult::Yes) ViewLoader::Instance().Push(ViewType::InnView, inn);
        });
    }
    void TellNextErrand() override {
        const Quest* next = SpecialQuestManager::Instance()->NextErrand();
        if (next) UIAlert::Tell("ui.report.nexterrand", AdventureQuestNameHelper::Instance().GetCommonQuestHead(*next));
    }
    bool IsFieldFree(bool exceptExclusiveAction) override {
        const AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext();
        // Without a current field the answer is false, the same as for a suspended one. With
        // exceptExclusiveAction an exclusive action alone doesn't count as a suspension.
        return field && !(exceptExclusiveAction ? field->IsSuspendedByAnyExceptExclusiveAction() : field->IsSuspendedByAny());
    }
} surroundings;

}  // namespace
}  // namespace game
