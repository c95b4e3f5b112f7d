/*
 * Leads the player to the target of the current quest and goes on by itself through a chapter.
 * InvalidateCurrentQuest picks the source, RefreshUI draws it, and a touch enters through
 * TogglePathFinding. From there StartPathFinding keeps the errand, while StartPathFindingWithQuest
 * finds the goal and starts the walk, in two legs if it lies in another area. GoOn is meant to be
 * called repeatedly: it compares the stored errand with the quest's present progress and touches
 * again for the player when something has moved.
 */
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "data/AdventureRecords.h"
#include "engine/app/Application.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/quests/PerStory.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIQuestAutoPathFinder, root, questChaseInfo, isMainQuest)
METHODS(UIQuestAutoPathFinder, TogglePathFinding)

namespace {

/// The chapter into which the last touch led: it is told to its end. Errands are the player's own, who touches for each part of them. It
/// outlives the strip, which a new field makes anew.
struct Errand {
    // Null while no chapter is being led.
    const Quest* quest = nullptr;
    // The sum from DoneOf when the walk was started.
    int32_t done = 0;
    // Unscaled clock time from which GoOn measures its patience.
    double waitsSince = 0;
};
PerStory<Errand> errands;  // its quest goes with the story

// A sum that is compared only for being different: one more lamp cleaned takes a progress from 1
// to 2 and the sum up by one. The number means nothing by itself.
int32_t DoneOf(const Quest& quest) {
    int32_t done = int32_t(quest.GetState());
    for (const QuestStepData& step : quest.Data().steps)
        for (const QuestObjectiveData& objective : step.objectives)
            done += quest.GetObjectiveProgress(step.id, objective.id) + int32_t(quest.GetObjectiveState(step.id, objective.id));
    return done;
}

}  // namespace

static AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

void UIQuestAutoPathFinder::Init() {
    InvalidateCurrentQuest(false);
    // RefreshUI shows the root but doesn't hide it, so it has to start hidden here.
    Show(root, false);
}

bool UIQuestAutoPathFinder::IsAvailable() const { return _source && _source->IsAvailableInAutoPathFind(); }

Ptr<UIQuestChaseSource> UIQuestAutoPathFinder::NextOnTheRoad() {
    const Ptr<UIQuestChaseSource> main = UIQuestChaseSource::FromQuest(Story().QuestManager().GetPlayingMainQuest());
    if (main && main->IsAvailableInAutoPathFind()) return main;
    const AreaManager& areas = Story().AreaManager();
    // Goes through the areas from the last to the first: with three of them, 2, 1, 0.
    for (int32_t i = areas.GetAreaCount(); i-- > 0;) {
        const int32_t area = areas.GetAreaAt(i)->areaId;
        const QuestGroup* group = AdventureCoreUtil::GetAreaLocal(area) > 0 ? AdventureContextHelper::GetArealQuestGroup(area) : nullptr;
        const auto areal = group ? UIQuestChaseSource::FromQuest(group->GetPlayingQuest()) : nullptr;
        if (areal && areal->IsAvailableInAutoPathFind()) return areal;
    }
    // Nothing can be walked to, so the main quest is returned even though it is unavailable; it
    // may be null.
    return main;
}

void UIQuestAutoPathFinder::InvalidateCurrentQuest(bool refreshUi) {
    if (isMainQuest) {
        _source = NextOnTheRoad();
    } else {
        // This has to run before the source is read, since it may choose a new one.
        QuestChaseManager::Instance().TryAutoChaseQuest();
        _source = QuestChaseManager::Instance().Source();
    }
    if (questChaseInfo) questChaseInfo->SetSourceOnly(_source);
    if (refreshUi) RefreshUI();
}

void UIQuestAutoPathFinder::RefreshUI() {
    if (!IsAvailable()) return;
    Show(root, true);
    if (questChaseInfo) questChaseInfo->Refresh();
}

// ---- walking there ----

void UIQuestAutoPathFinder::TogglePathFinding() {
    if (!IsAvailable()) return;
    // A touch during the walk hurries it and does not start it again.
    if (_source->IsChaseRunning()) return AdventureAutoPathFinder::Hurry();
    StartPathFinding(*_source, {.forceMoveArea = true});
    RefreshUI();
}
void UIQuestAutoPathFinder::GoOn(bool isIdle) {
    constexpr double Patience = 1.5;  // the servers may still be telling what was done
    Errand& errand = errands.Get();
    if (isMainQuest || !errand.quest) return;
    const Quest* quest = IsAvailable() ? _source->TargetQuest() : nullptr;
    const double now = GetWorld().Clock().unscaledTime;
    // Being busy or walking restarts the clock, so only idle time counts. Idle since 10.0, the
    // errand still waits at 11.4 and is dropped at 11.6.
    if (!isIdle || AdventureAutoPathFinder::IsFinding()) errand.waitsSince = now;
    else if (now - errand.waitsSince > Patience) errand = {};
    else if (quest && (quest == errand.quest ? DoneOf(*quest) != errand.done
                                             : quest->Group().IsChapter() && &quest->Group() == &errand.quest->Group()))
        TogglePathFinding();
}

bool UIQuestAutoPathFinder::StartPathFinding(const UIQuestChaseSource& source, PathFindOption option) {
    if ((option.checkCondition && !source.IsAvailableInAutoPathFind()) || source.IsChaseRunning()) return false;
    Quest* quest = source.TargetQuest();
    SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (inn && quest && inn->LeadsAwayFromAutoRun(quest)) inn->SetAutoRunningQuestPackType(0);  // he leads now
    Errand& errand = errands.Get();
    // Emptied first, so that a successful start outside a chapter ends the old errand; a failed
    // start puts it back.
    const Errand before = std::exchange(errand, {});
    if (!quest || !StartPathFindingWithQuest(*quest, option, true)) {
        errand = before;  // whoever is next may only be on his way to his place
        return false;
    }
    if (inn) inn->TakeInHand(*quest);
    if (quest->Group().IsChapter()) errand = {quest, DoneOf(*quest), Application::Instance()->GetWorld().Clock().unscaledTime};
    return true;
}

bool UIQuestAutoPathFinder::StartPathFindingWithQuest(Quest& quest, PathFindOption option, bool stopPreviousFinding) {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const SpecialQuestPackData* pack = inn ? inn->GetRunningQuestPackDataWithQuestGroup(quest.Group().Data().groupId) : nullptr;
    // The trait blocks the way only while the quest is in progress; in its other states it can
    // still be led to.
    if (pack && quest.GetState() == QuestStateType::InProgress &&
        pack->questPackTrait & int32_t(SpecialQuestPackTrait::NoAutoPathFindTarget)) {
        UIAlert::Refuse("code.uiquestautopathfinder.2");
        return false;
    }
    AdventureAutoPathFinder::QuestTarget goal = AdventureAutoPathFinder::WhereTo(quest);
    if (!goal.entity) return false;
    // What a quest puts somewhere stands where the quest says.
    const int32_t area = goal.context && goal.context->targetData->type == QuestObjectiveTargetData_Type::DynamicEntity
                             ? goal.context->targetData->areaId
                             : AdventureCoreUtil::GetMajorAreaFromLocationDataArray(goal.entity->Data().locations, 0);
    const bool isElsewhere = area != Story().PlayContext().CurrentAreaId();
    if (isElsewhere) {
        // The object and behavior of the real target must not be passed on with the teleport. With
        // the target in area 3 and the party in area 1, the first leg goes to the teleport for 3,
        // and the second finds the target anew.
        goal = {};
        goal.entity = AdventureContextHelper::GetAreaJumpTeleportTargetEntity(area);
        if (!goal.entity) return false;
    }
    // The old walk is stopped only now, so a failure above leaves it running.
    if (stopPreviousFinding) AdventureAutoPathFinder::StopFinding();
    const auto goOn = [&quest, option, life = Story().Life()](bool) {
        // The quest is captured by reference and goes with the story, so the story's life is
        // tested before it is used. The second leg doesn't stop the previous finding, as it may be
        // called from that finder's end.
        if (!life.expired()) StartPathFindingWithQuest(quest, option, false);
    };
    AdventureAutoPathFinder::StartFindingWithQuestEx(quest, goal.entity, goal.entityObject, goal.behavior, option.forceMoveArea,
                                                     [isElsewhere, goOn](bool began) {
        if (!began || !isElsewhere) return;
        // A finder still under way gets the second leg as its end callback; if none is, the second
        // leg starts at once.
        AdventureAutoPathFinder* finder = AdventureAutoPathFinder::IsFinding() ? AdventureAutoPathFinder::LastFinder() : nullptr;
        if (finder) finder->SetEndCallback(goOn);
        else goOn(true);
    });
    return true;
}

}  // namespace game
