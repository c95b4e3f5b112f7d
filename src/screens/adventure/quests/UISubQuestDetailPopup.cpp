/*
 * Shows one quest with its host, lists and rewards, and sends the party to it. Show keeps a
 * pointer to the quest and fills the page, leaving the lists that depend on the quest's state to
 * ShowLists; Go works on that same pointer, so it does nothing before Show or after Hide.
 * WhyNotThere decides both whether the button looks walkable and whether Go refuses, which keeps
 * the two in step. The popup is only a frame around the info page, which the quest book uses as
 * well. The teleport question at the end stands apart and leaves the answer to its callback.
 */
#include "screens/adventure/quests/UISubQuestDetailPopup.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/map/UIStageInfo.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestRewards.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/adventure/quests/UIQuestChasePopup.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UISubQuestDetailInfo, labelTitle, labelDesc, texBackground, host, lamp, objectiveList, unlockConditionList, stateUnlocked,
        labelWhere, rewardList, rewardHeading, btnMoveSwitcher, switcherCanWalk, switherRewardListEmpty)
METHODS(UISubQuestDetailInfo, Move)
MEMBERS(UISubQuestDetailPopup, info)

/// A key; null: he can go. What the inn's list asks for stands nowhere on the road before it is taken there.
static const char* WhyNotThere(Quest& quest) {
    // The order counts: a locked or completed quest gets its own reason, and only for the others
    // is the path finder asked for a place.
    const QuestStateType state = quest.GetState();
    return state == QuestStateType::Locked                    ? "code.uisubquestdetailinfo.1"
           : state == QuestStateType::Completed               ? "code.uisubquestdetailinfo.2"
           : !AdventureAutoPathFinder::WhereTo(quest).Place() ? "code.uiadventuremapobjectmanager.1"
                                                              : nullptr;
}

void UISubQuestDetailInfo::Show(Quest& quest) {
    // Only the address is kept, so the quest has to outlive the page or be replaced by another
    // Show or by Hide.
    _quest = &quest;
    Object().SetActive(true);
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    const bool isMain = quest.Group().Data().type == QuestGroupData_Type::MainQuest;
    if (labelTitle) labelTitle->SetText(isMain ? names.GetCommonQuestDesc(quest) : names.GetCommonQuestHead(quest));
    if (labelDesc) labelDesc->SetText(StoryOfQuest(quest));
    const List<int32_t> areas = names.GetQuestLiveAreaIds(quest);
    // With no live area the picture is that of 1; with 12 as the first it is behind/Foes_12.jpg.
    if (texBackground) texBackground->SetPicture(Format("behind/Foes_{0}.jpg", areas.empty() ? 1 : areas.front()));
    int32_t race = HostRaceOf(quest);
    // A quest with a battle shows the first foe in place of the host. If nobody waits there, the
    // host's race stays. A race of 0 means there is no one to show, and the lamp takes the model's
    // place.
    if (const StageData* battle = BattleOfQuest(quest))
        if (const auto foes = UIStageInfo::WhoWaits(*battle, 1); !foes.empty()) race = foes[0]->raceType;
    if (host) host->Object().SetActive(race != 0);
    if (host && race != 0) host->SetActorRaceType(race, 0).Refresh();
    if (lamp) lamp->SetActive(race == 0);
    const auto rewards = RewardsOfQuest(quest);
    if (rewardList) rewardList->SetSourceList(rewards).Renew();
    const bool isPaidLater = IsPaidByChapter(quest);
    // Qualified, because the member Show hides the free function of that name. The heading also
    // stands over an empty list when the chapter pays.
    game::Show(rewardHeading, !rewards.empty() || isPaidLater);
    switherRewardListEmpty.Switch(isPaidLater);
    ShowLists();
    // The two switches differ for a quest that is completed or has no place: the first is on, the
    // second off.
    btnMoveSwitcher.Switch(quest.GetState() != QuestStateType::Locked);
    switcherCanWalk.Switch(!WhyNotThere(quest));
}

void UISubQuestDetailInfo::ShowLists() {
    const QuestStateType state = _quest->GetState();
    const bool isSpecial = _quest->Group().Data().type == QuestGroupData_Type::SpecialQuest;
    // At most one of three parts is seen: conditions while it waits, objectives once accepted,
    // stateUnlocked otherwise. A locked special quest doesn't count as waiting and so lands in the
    // third. The comparison relies on the order of QuestStateType.
    const bool waits = state == QuestStateType::Locked && !isSpecial, isAccepted = state >= QuestStateType::InProgress;
    if (unlockConditionList) {
        unlockConditionList->Object().SetActive(waits);
        List<Ptr<QuestRequirement>> requirements = Empty;
        // By reference on purpose: the address of the condition goes into the requirement, and
        // that of a loop copy would be dead after each pass.
        for (const AdventureConditionData& condition : _quest->Data().requirements) {
            using enum AdventureConditionData_Type;
            // Conditions that block entering or leaving are left out of the list of what the quest
            // waits for.
            if (condition.type != BlockEnterAll && condition.type != BlockEnterAny && condition.type != BlockLeave)
                requirements.push_back(std::make_shared<QuestRequirement>(QuestRequirement{_quest, &condition}));
        }
        if (waits) unlockConditionList->SetSourceList(requirements).Renew();
    }
    if (objectiveList) {
        objectiveList->Object().SetActive(isAccepted);
        if (isAccepted) objectiveList->SetSourceList(UIQuestObjectiveInfo::LinesOf(*_quest)).Renew();
    }
    game::Show(stateUnlocked, !waits && !isAccepted);
    // Asks for the host anew instead of using the race from Show, so the line names who gives the
    // quest even where the model is a foe.
    const int32_t host = HostRaceOf(*_quest), area = AdventureQuestNameHelper::Instance().GetQuestAreaId(*_quest);
    const String place = area > 0 ? StageDescTool::BuildWorldAreaName(area) : String(Empty);
    Write(labelWhere, host == 0 ? place : Format("{0}, {1}", ActorDescTool::GetActorName(host), place));
}

void UISubQuestDetailInfo::Hide() {
    // From here on Go returns at once, until Show is called again.
    _quest = nullptr;
    Object().SetActive(false);
}

void UISubQuestDetailInfo::Go(const Func<void()>& setOut) {
    if (!_quest) return;
    // Taken as a local reference because closing the popups below may take this page with them;
    // nothing after that reads a member.
    Quest& quest = *_quest;
    // Refuses before setOut is called, so the followed quest doesn't change for one that can't be
    // walked to.
    if (const char* whyNot = WhyNotThere(quest)) return UIAlert::Refuse(whyNot);
    if (setOut) setOut();
    UIPopupBase::CloseSpecifiedPopups<UISubQuestDetailPopup>();
    UIPopupBase::CloseSpecifiedPopups<UIQuestChasePopup>();
    UIAdventureMapContextSwitcher::PutAway();
    // Begins only when both popups and the map have been told to go away.
    QuestLead::Begin(quest);
}

UISubQuestDetailPopup* UISubQuestDetailPopup::Show(Quest& quest, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UISubQuestDetailPopup>("Ui/Popup/SubQuestDetailPopup", std::move(callback));
    // A popup without its info part is still returned, but stays unfilled.
    if (popup && popup->info) popup->info->Show(quest);
    return popup;
}

void QuestBookViewUtil::ShowMoveToWorldQuestDestPopup(const Quest& quest, const Ptr<Entity>& entity, UIPopupCallback callback) {
    if (quest.GetState() == QuestStateType::Locked) return UIAlert::Refuse("code.questbookview.2");
    const auto location = entity ? entity->DesiredLocationData() : nullptr;
    // The entity's own area wins if it is 1 or more. Without an entity, without a location or with
    // an area of 0, the quest's area is named instead.
    const int32_t area = location && location->areaId >= 1 ? location->areaId : AdventureQuestNameHelper::Instance().GetQuestAreaId(quest);
    UIMessagePopup::Show(Localizer::LT("code.questbookviewutil.1"),
                         Format(Localizer::LT("TeleportOverAreaMessage"), StageDescTool::BuildWorldAreaName(area)),
                         Localizer::LT("PopupBtn_Yes"), Localizer::LT("PopupBtn_Cancel"), std::move(callback));
}

}  // namespace game
