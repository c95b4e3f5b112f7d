/*
 * Opens the popup in which a quest is offered and fills it. Show creates it with the caller's
 * callback, has Init write everything, and lays the touch shield over it last. Init takes its
 * contents from the shared quest helpers and skips the lists and the host viewer when the layout
 * lacks them.
 */
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"

#include "account/modes/StageDescTool.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestRewards.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "showcase/UIModelViewer.h"
#include "ui/OptionalParts.h"
#include "ui/TouchShield.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIQuestAcceptancePopup, labelName, labelDesc, labelPlace, host, objectiveList, rewardsList, rewardHeading, switcherRewardListEmpty)

void UIQuestAcceptancePopup::Show(Quest& quest, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIQuestAcceptancePopup>("Ui/Popup/QuestAcceptancePopup", std::move(callback));
    if (!popup) return;
    popup->Init(quest);
    TouchShield::Cover(*popup);  // whoever taps through a talk hasn't answered yet
}

void UIQuestAcceptancePopup::Init(Quest& quest) {
    Write(labelName, AdventureQuestNameHelper::Instance().GetCommonQuestHead(quest));
    Write(labelDesc, StoryOfQuest(quest));
    const int32_t area = AdventureQuestNameHelper::Instance().GetQuestAreaId(quest);
    Write(labelPlace, area > 0 ? StageDescTool::BuildWorldAreaName(area) : String(Empty));
    if (objectiveList) {
        auto tasks = UIQuestObjectiveInfo::LinesOf(quest);
        // The closing line has another step id and stays. A quest without steps has only the line
        // that is removed, so its list ends up empty.
        std::erase_if(tasks, [](const auto& task) { return task->stepId == 0; });  // he is being asked just now
        objectiveList->SetSourceList(tasks).Renew();
    }
    const auto rewards = RewardsOfQuest(quest);
    const bool isPaidLater = IsPaidByChapter(quest);
    if (rewardsList) rewardsList->SetSourceList(rewards).Renew();
    // The heading stays over an empty list when the chapter pays, because the switcher below then
    // explains it. The namespace is needed, since the class's own Show hides the free function.
    game::Show(rewardHeading, !rewards.empty() || isPaidLater);
    switcherRewardListEmpty.Switch(isPaidLater);
    const int32_t race = HostRaceOf(quest);
    // The viewer is switched on before it gets its race; with race 0 it is only hidden.
    if (host) host->Object().SetActive(race != 0);
    if (host && race != 0) host->SetActorRaceType(race, 0).Refresh();
}

}  // namespace game
