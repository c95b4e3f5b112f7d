#include "screens/adventure/quests/UIQuestAcceptancePopup.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestRewards.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "showcase/UIModelViewer.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIQuestAcceptancePopup, labelName, labelDesc, host, rewardsList)

void UIQuestAcceptancePopup::Show(const Quest& quest, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIQuestAcceptancePopup>("Ui/Popup/QuestAcceptancePopup", std::move(callback))) popup->Init(quest);
}

void UIQuestAcceptancePopup::Init(const Quest& quest) {
    Write(labelName, AdventureQuestNameHelper::Instance().GetCommonQuestHead(quest));
    Write(labelDesc, StoryOfQuest(quest));
    if (rewardsList) rewardsList->SetSourceList(RewardsOfQuest(quest)).Renew();
    const int32_t race = HostRaceOf(quest);
    if (host) host->Object().SetActive(race != 0);
    if (host && race != 0) host->SetActorRaceType(race, 0).Refresh();
}

}  // namespace game
