/*
 * Runs the field while the player walks in it. OnEnter takes over what the view's parameters bring
 * from a battle, a cutscene or a lamp, sets up stage and party, and lets the story catch up;
 * OnUpdate then records where the leader stands, works out what holds the player up, and shows or
 * hides the controls by it. Story events mostly just mark things as outdated, and the next frame
 * does the work. OnExit takes back the handlers that Listen added, and OnCleanup removes the
 * party's actors.
 */
#include "screens/adventure/field/AdventureViewContextNew.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/screen/KeyFingers.h"
#include "battle/show/screen/TouchManager.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureGlobalController.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/field/AdventureMemberBuilder.h"
#include "screens/adventure/field/ControllableSceneObjectManager.h"
#include "screens/adventure/field/FieldLight.h"
#include "screens/adventure/field/PlaceBeside.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/field/UIAdventureGatheringState.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/progress/DeedWays.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIBlockerManager.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(AdventureViewContextNew, rootActionButton, rootMarks, rootJoystick, switcherActionButton, gatheringState, autoPathFinders, mapView,
        trackers, beyondStory, exclusiveHidingSlides)
METHODS(AdventureViewContextNew, OnClickActionButton, GoOnward, ShowQuickMenu, ShowMap, OnClickQuestChase, GoBack)

namespace {

constexpr int32_t AdventureStarted = 180;  // how far the company has come, for the operator
const String CutsceneBlock = "ShowCutscene:";

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

void PrepareStage() {
    Stage* stage = Stage::Instance();
    // A stage that is in this mode already is kept as it is, for instance when a way leads to
    // another place of the same field.
    if (stage && stage->Mode().Type != GameModeType::AdventureField) stage->Init(GameModeType::AdventureField, 0, nullptr);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::Adventure, false);
    ActorManager::Instance().Playable = true;
    ControllableSceneObjectManager::Instance();
    FieldLight::Instance();
    if (AdventureEntityActionHandler* handler = AdventureEntityActionHandler::GetInstance()) handler->OnFieldEntered();
}

void StandByTheLamp(const WorldPointData& point) {
    PlayContext& party = Story().PlayContext();
    // A lamp in another area, or one with no room beside it, leaves the party where the story has
    // it.
    const auto beside = point.areaId == party.CurrentAreaId() ? PlaceBeside::Find({point.x, 0, point.y}) : std::nullopt;
    if (!beside) return;
    party.SetCurrentPosition(beside->place.x, beside->place.z);
    // The angle itself has no side, so the sign comes from x: looking along +x is a quarter turn,
    // looking along -x the same quarter turn negated. This goes into the play context, not to an
    // actor, and so OnEnter does it before the party is set up.
    party.SetCurrentRotation(MathHelper::Angle({0, 0, 1}, beside->ahead) * (beside->ahead.x < 0 ? -1.0f : 1.0f));
}

/// Who closed the game over a report comes back to the lamp itself: the servers keep no place beside it.
const WorldPointData* LampInTheWay() {
    const PlayContext& party = Story().PlayContext();
    const AdventureSchema* road = Team().adventure.get();
    const WorldPointData* found = nullptr;
    if (!road || !road->GetWorldData()) return nullptr;
    road->GetWorldData()->ForEachWorldPointData([&](const WorldPointData& point) {
        const bool isLamp = point.pointType == WorldPointType::Field && !point.isSubPoint && point.areaId == party.CurrentAreaId();
        // Should several lamps cover the spot, the last one visited is taken.
        if (isLamp && PlaceBeside::Hides({party.CurrentPositionX(), 0, party.CurrentPositionZ()}, {point.x, 0, point.y})) found = &point;
    });
    return found;
}

/// Two cutscenes in a row, or a way that led elsewhere, may have left more than one.
void LeaveCutsceneBlocks(AdventureSyncController& sync) {
    using enum AdventureSyncController::StringMatchType;
    // The loop ends when no such block is left, so it counts on each leave removing the block just
    // found. The name is made into a String of its own before that block goes.
    while (const auto* block = sync.GetCustomSyncBlockInfoWithString(CutsceneBlock.View(), StartsWith))
        sync.OnLeaveCustomSyncBlock(String(block->custom));
}

}  // namespace

AdventureViewContextNew* AdventureViewContextNew::GetCurrentContext() {
    // Null while another kind of view is current, and also when there is no loader yet or any
    // more.
    if (!ViewLoader::HasInstance() || ViewLoader::Instance().CurrentViewType() != ViewType::AdventureView) return nullptr;
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    return view ? view->GetCurrentViewContext<AdventureViewContextNew>() : nullptr;
}

AdventureField* AdventureField::Current() { return AdventureViewContextNew::GetCurrentContext(); }
GameObject* AdventureField::MarkRoot() {
    // Goes by who has entered, not by the loader's current view: it holds from OnEnter until
    // OnExit.
    const auto& field = AdventureViewContextNew::entered;
    return field ? field->rootMarks.Get() : nullptr;
}
bool AdventureField::KeepsWay(Vec2 touch) {
    // True means that this touch is not for walking: the map is open, a view is loading, or the
    // finger is on one of the quest strips.
    if (*UIAdventureMapContextSwitcher::isOpen || ViewLoader::Instance().IsLoading()) return true;
    const AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext();
    const UICollider* touched = field ? field->GetWorld().Service<UISystem>().Pick(touch) : nullptr;
    return touched && std::ranges::any_of(field->autoPathFinders,
                                          [touched](const auto& strip) { return strip && touched->Object().IsBelow(strip->Object()); });
}

void AdventureViewContextNew::ResetPrivateVariables() {
    _nearestSensoredEntityObject = _adventurePickingStartObject = nullptr;
    _adventurePickingFilters.clear();
    _autoCompleteQuestsByNoCompletionEntity.clear();
    _isAdventurePicking = _isControlActorMoving = _isContextWasted = false;
    _pendingFixPlayerPosition = _pendingRefreshAutoPathFinder = _requestedEnterMainViews = false;
    _inGatheringAction = _inExclusiveAction = _lastInQuickMenu = _inMapView = _inSuspendMode = false;
    // Neither shown nor hidden, so that the next UpdateGuards finds a difference whichever way it
    // decides, and sets slides, arrows and marks once.
    _shownControls = std::nullopt;
}

// ---- the field opens ----

/// Whoever went on to another field stands there now.
void AdventureViewContextNew::ReadArea() {
    PlayContext& party = Story().PlayContext();
    for (const String& scene : ViewSceneSelector::LoadedSceneNames()) {
        const AdventureAreaData* area = StageRows().FindAdventureAreaDataBySceneName(scene);
        // Only a loaded scene of another area moves the party; in its own area it keeps its exact
        // place instead of the default one.
        if (!area || area->areaId == party.CurrentAreaId()) continue;
        party.SetCurrentAreaIdWithDefaultPosition(area->areaId);
        return;
    }
}

void AdventureViewContextNew::OnEnter() {
    entered = this;
    _isContextWasted = false;
    GameRequest::SetTeamProgress::Request({AdventureStarted}, nullptr);
    // What the parameters bring is taken out as it is read, so that entering again doesn't end the
    // same errand or finish the same cutscene twice.
    const auto output = std::exchange(Param()->battleViewOutput, nullptr);
    const auto cutscene = std::exchange(Param()->playingCutsceneInfo, nullptr);
    Param()->isMovingArea = false;
    // The flag is cleared while the field opens, and ShowWhatWaits gets the old value to bring the
    // map back.
    const bool hadMap = std::exchange(*UIAdventureMapContextSwitcher::isOpen, false);
    // The area has to be right before the lamps are looked at, because both lamp helpers compare
    // with the party's current area.
    ReadArea();
    if (output) EndErrand(output->outWasCleared);
    PrepareStage();
    const WorldPointData* lit = Story().GetWorldPointData(std::exchange(Param()->litLamp, 0));
    // A lamp just lit goes before one that merely stands in the way.
    if (const WorldPointData* lamp = lit ? lit : LampInTheWay()) StandByTheLamp(*lamp);
    Listen();
    _pendingFixPlayerPosition = _pendingRefreshAutoPathFinder = true;
    GoOnWithTheStory(cutscene ? cutscene->completeQuestAfterPlayingCutscene : 0, output != nullptr);
    ShowWhatWaits(hadMap);
    UpdateInternal(false);
}

void AdventureViewContextNew::Listen() {
    // Whatever is added here under this object's name has to be taken off again in OnExit; a new
    // event needs a line in both places.
    Story().AddEventHandler(*this);
    TouchManager& touches = TouchManager::Instance();
    touches.TouchStart.Add(this, [this](const CustomInput& touch) { OnTouchStart(touch); });
    touches.Drag.Add(this, [this](const CustomInput& touch) { OnDrag(touch); });
    touches.TouchEnd.Add(this, [this](const CustomInput& touch) { OnTouchEnd(touch); });
    if (SpecialQuestManager* quests = SpecialQuestManager::Instance())
        for (auto* changed : {&quests->QuestAccept, &quests->QuestComplete, &quests->QuestCancel})
            changed->Add(this, [](int32_t) { AdventureLayoutBuilder::Invalidate(); });
    for (const auto& strip : autoPathFinders)
        if (strip) strip->Init();
    Object().GetOrAdd<KeyFingers>();
    const auto showStick = [this](PlayerControllerType) { Show(rootJoystick, GameOptionManager::Instance().IsJoystickMode()); };
    // The handler ignores its argument, so an empty one will do to set the stick for the first
    // time.
    showStick({});
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, showStick);
}

/// First what has happened meanwhile, then everybody takes his place.
void AdventureViewContextNew::GoOnWithTheStory(int32_t questThatEnds, bool wasInBattle) {
    AdventureSyncController* sync = AdventureSyncController::Instance();
    if (sync) LeaveCutsceneBlocks(*sync);
    std::vector<Quest*> completed;
    if (Quest* quest = questThatEnds ? Story().QuestManager().GetQuestById(questThatEnds) : nullptr) completed.push_back(quest);
    // This only puts the quests on a list; UpdateInternal, at the end of OnEnter, completes them.
    // No quest ends while the quests are being walked through.
    Story().QuestManager().ForEachQuest([this](Quest& quest) { CompleteWhatNobodyCan(quest); });
    const Quest* fought = nullptr;
    if (wasInBattle) {
        // Read once and set to 0, so that a later entry doesn't take this quest for one just
        // fought for.
        Quest* quest = Story().QuestManager().GetQuestById(std::exchange(Param()->foughtForQuest, 0));
        fought = quest;
        // Still in progress after the battle means that the fight has not fulfilled it.
        if (quest && quest->GetState() == QuestStateType::InProgress) LayDownErrand(*quest);  // it was too hard
        QuestChaseManager::Instance().TryToChaseQuest(quest);
        QuestChaseManager::Instance().TryAutoChaseQuest();
    }
    AdventureQuestProcessor::ProcessWhileAdventure(completed, 0);
    const SpecialQuestManager* stories = SpecialQuestManager::Instance();
    // Only for a quest that belongs to a story pack and whose state has gone beyond InProgress,
    // which ProcessWhileAdventure above may just have changed further.
    if (fought && fought->GetState() > QuestStateType::InProgress && stories && stories->GetStoryQuestPackTypeByQuest(fought) != 0)
        QuestLead::BeginNextOf(*fought);  // a hero's chapter goes on after its fight

    AdventureLayoutBuilder::Init();
    AdventureMemberBuilder::Instance().Invalidate(AdventureMemberBuilder::SpawnEffectType::None);
    AdventureGlobalController::Instance().Release();
    // Missed events are put in line first, so that the call after it delivers them together with
    // those that were waiting already.
    AdventureQuestProcessor::ReserveMissedOnCompleteQuestEvent();
    AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents();
    if (sync) sync->ReserveSync();
}

/// A lesson comes before the map or the menu that was open, and before what greets the player.
void AdventureViewContextNew::ShowWhatWaits(bool hadMap) {
    _mapWaits = false;
    // Rewards are looked for only when no lesson runs or waits. In this branch
    // _requestedEnterMainViews is left alone, and OnUpdate makes up for the greeting and the map
    // once the lessons are over.
    if (Tutorials::HasRunningOrDelayedTutorial() || Tutorials::TryRecoveryTutorialRewards(Team())) {
        _mapWaits = hadMap;
        UIQuickMenu::ResetAutoOpenFlag();
        if (UISpecialQuestAutoRunManager* runner = UISpecialQuestAutoRunManager::Instance()) runner->StopByEvent();
    } else {
        // One thing opens at most: while a special quest runs by itself neither map nor menu does,
        // then the map goes before the menu that the parameters name.
        const auto menu = Param()->GetMetaData<UIQuickMenu::QuickMenuType>("openQuickMenuType");
        if (UISpecialQuestAutoRunManager::Instance()) UIQuickMenu::ResetAutoOpenFlag();
        else if (hadMap) ShowMap();
        else if (menu != UIQuickMenu::QuickMenuType::None) UIQuickMenu::Show(menu, true);
        _requestedEnterMainViews = true;
        EnterMainViewsUtil::RequestEnterMainViews(false);
    }
}

void AdventureViewContextNew::OnExit() {
    UIQuickMenu::Hide(true);
    // Runs while the story's handlers are still in place: in this mode no position is written and
    // no quest completed, but the guards switch to suspended and the controls slide away.
    UpdateInternal(true);
    if (SpeechBalloonManager::HasInstance()) SpeechBalloonManager::Instance().RemoveAllBalloons();
    if (AdventureMainSystem::HasInstance()) {
        // Whoever is in the middle of a behavior is stopped now, before the story loses this
        // handler.
        Story().EntityManager().ForEachEntity([](Entity& entity) {
            if (entity.CurrentBehaviorData()) entity.EndBehaviorActions(nullptr, nullptr, IEntityActionHandlerResult::Stop, true);
        });
        Story().RemoveEventHandler(*this);
    }
    AdventureGlobalController::Instance().IncExclusiveAction();
    TouchManager& touches = TouchManager::Instance();
    for (auto* event : {&touches.TouchStart, &touches.Drag, &touches.TouchEnd}) event->RemoveAllOf(this);
    GameOptionManager::Instance().PlayerControllerChanged.RemoveAllOf(this);
    if (SpecialQuestManager* quests = SpecialQuestManager::Instance())
        for (auto* changed : {&quests->QuestAccept, &quests->QuestComplete, &quests->QuestCancel}) changed->RemoveAllOf(this);
    ActorManager::Instance().Playable = false;
    // From here on OnUpdate returns at once, and MarkRoot has nothing to give.
    entered = nullptr;
}
void AdventureViewContextNew::OnCleanup() {
    CancelUiActions(true);
    // A way may lead to another place of the same field, and that scene stays: they come anew there.
    const Stage* stage = Stage::Instance();
    // Walks over a copy of the list, because destroying an actor may take him out of the party's
    // own.
    if (const auto party = stage ? stage->ControlGroup() : nullptr)
        for (const auto& actor : std::vector(party->Actors()))
            if (actor) actor->DestroyActor(0);
    _inSuspendMode = true;
}

// ---- the frame ----

int32_t AdventureViewContextNew::GetGuardFlags() const {
    // One bit for each thing that holds the player up, and several may be set together; 0 means
    // that he is free. The controls, the quest strips and QuestLead wait for that 0.
    return (_inGatheringAction ? GatheringAction : 0) | (_lastInQuickMenu ? QuickMenu : 0) | (_inMapView ? MapView : 0) |
           (_inSuspendMode ? SuspendMode : 0) | (_inExclusiveAction ? ExclusiveAction : 0);
}
/// What follows a quest's end is told without holding anybody up; its words have the lower edge to themselves all the same.
bool AdventureViewContextNew::ShowsControls() const {
    return GetGuardFlags() == 0 && !(SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing());
}
void AdventureViewContextNew::OnExclusiveActionEnterLeave(bool entering) { _inExclusiveAction = entering; }

void AdventureViewContextNew::OnUpdate() {
    if (ViewLoader::Instance().IsLoading() || !entered) return;
    UpdateInternal(false);
    // The order of the two tests matters: while a lesson runs, the flag is not touched. The first
    // frame without one finds false, sets it to true and opens what has waited, and later frames
    // find true.
    if (!Tutorials::HasRunningOrDelayedTutorial() && !std::exchange(_requestedEnterMainViews, true)) {
        if (std::exchange(_mapWaits, false)) ShowMap();
        EnterMainViewsUtil::RequestEnterMainViews(true);
    }
    const bool isFree = GetGuardFlags() == 0 && !UIPopupBase::GetLastPopup() && !Tutorials::HasRunningOrDelayedTutorial();
    if (isFree) QuestLead::GoOn();
    // The wish for a fight stays in fightsAt until the player is free, and GoOn then clears it.
    if (*DeedWays::fightsAt != 0 && isFree) GoOn();
}

/// Where any fight counts for a deed, it is a lamp beside the story while the story's next one is too much. To a certain lamp that is still
/// far the story leads.
void AdventureViewContextNew::GoOn() {
    // Taken out first, so that one wish is tried once, even if no way is found.
    const int32_t wanted = std::exchange(*DeedWays::fightsAt, 0);
    const WorldPointData* beside = wanted == DeedWays::AnyLamp ? DarkLamp::FindBesideTheStory() : nullptr;
    // If any lamp will do but none lies beside the story, the wanted value itself is passed on.
    // Only when that begins nothing does the main quest's strip lead the way.
    if (QuestLead::BeginAt(beside ? beside->uid : wanted)) return;
    for (const auto& strip : autoPathFinders)
        if (strip && strip->IsMainQuest() && !AdventureAutoPathFinder::IsFinding()) strip->TogglePathFinding();
}

void AdventureViewContextNew::UpdateInternal(bool exiting) {
    if (!AdventureMainSystem::HasInstance()) return;
    const IActor* leader = Stage::PlayerActor();
    if (!exiting) {
        UpdateActionButton();
        // Once the context is wasted the party is leaving, and the place recorded last is to stay.
        if (leader && !_isContextWasted) {
            Story().PlayContext().SetCurrentPosition(leader->Position().x, leader->Position().z);
            Story().PlayContext().SetCurrentRotation(leader->Angle());
        }
        CheckControlActorMoving();
    }
    // Guards before trackers: the strips slide and go on by the flags that are set here.
    UpdateGuards(exiting);
    UpdateTrackers(exiting);
    if (exiting) return;
    if (!_autoCompleteQuestsByNoCompletionEntity.empty())
        AdventureQuestProcessor::ProcessWhileAdventure(std::exchange(_autoCompleteQuestsByNoCompletionEntity, {}), 0);
    AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents();
    if (!AdventureContextHelper::CanRunLightActions(true) && SpeechBalloonManager::HasInstance())
        SpeechBalloonManager::Instance().RemoveAllBalloons();
    // The layout can ask for this too, after things in the field have changed. The flag is cleared
    // as it is read, so one request gives one check.
    if (AdventureLayoutBuilder::IsPendingFixPlayerPosition()) _pendingFixPlayerPosition = true;
    if (std::exchange(_pendingFixPlayerPosition, false)) FixPlayerPosition();
}

void AdventureViewContextNew::UpdateGuards(bool exiting) {
    const UIQuickMenu* menu = UIQuickMenu::Instance();
    // Done before the menu's state is read, so that the flags below already know it as closed.
    if (menu && menu->Visible() && UISpecialQuestAutoRunManager::Instance()) UIQuickMenu::Hide(true);
    const bool inMenu = menu && menu->Visible(), inMap = mapView && mapView->Visible();
    if (std::exchange(_lastInQuickMenu, inMenu) != inMenu) CancelUiActions(true);
    // Opening the map stops a search for the way, closing it doesn't. With the menu, just above,
    // both do.
    if (std::exchange(_inMapView, inMap) != inMap) CancelUiActions(inMap);
    _inSuspendMode = exiting || ViewLoader::Instance().CurrentViewType() != ViewType::AdventureView;
    // Gathering has no event here for its end: the first frame in which it no longer progresses
    // clears the flag and lets go of the blocker.
    if (_inGatheringAction && !(gatheringState && gatheringState->IsProgressing())) {
        _inGatheringAction = false;
        UIBlockerManager::ReleaseFor(*this);
    }
    const bool shows = ShowsControls();
    // The rest runs only on a change. Without this the marks and arrows would be set anew in each
    // frame.
    if (std::exchange(_shownControls, shows) == shows) return;
    for (const auto& slide : exclusiveHidingSlides)
        if (slide && slide->SlideIn() != shows) slide->BeginSlide(shows);
    if (OffScreenIndicatorManager* arrows = OffScreenIndicatorManager::Instance()) arrows->SetActive(shows);
    Show(rootMarks, shows);
}

void AdventureViewContextNew::UpdateTrackers(bool exiting) {
    const bool refreshes = std::exchange(_pendingRefreshAutoPathFinder, false);
    for (const auto& strip : autoPathFinders) {
        if (!strip) continue;
        // On the way out the strips are no longer given a quest, but they still slide away below,
        // since the suspended mode hides the controls.
        if ((refreshes || strip->IsOutdated()) && !exiting) strip->InvalidateCurrentQuest(true);
        UISlide* slide = strip->Object().Get<UISlide>();
        const bool shows = ShowsControls() && strip->IsAvailable();
        if (slide && slide->SlideIn() != shows) slide->BeginSlide(shows);
        if (!exiting) strip->GoOn(GetGuardFlags() == 0);
    }
    // Stands in for the strips when none of them has anything to show.
    Show(beyondStory, std::ranges::none_of(autoPathFinders, [](const auto& strip) { return strip && strip->IsAvailable(); }));
    StackTrackers();
}

/// Each takes the first place that nobody above needs.
void AdventureViewContextNew::StackTrackers() {
    constexpr float Pace = 12;  // of the way that is left, a second
    // The places are read once, before any tracker has moved; later their positions are no longer
    // those of the layout.
    if (_trackerPlaces.empty())
        for (const auto& tracker : trackers) _trackerPlaces.push_back(tracker->LocalPosition().y);
    size_t place = beyondStory && beyondStory->IsActive() ? 1 : 0;
    for (size_t i = 0; i < trackers.size(); ++i) {
        Vec3 at = trackers[i]->LocalPosition();
        const float way = _trackerPlaces[place] - at.y;
        if (way != 0) {
            // At 60 frames a second a step is 12/60, a fifth of what is left: 100 units shrink to
            // 80, then to 64. Below half a unit it jumps to the end, and the cap of 1 keeps a long
            // frame from shooting past the place.
            at.y += std::abs(way) < 0.5f ? way : way * std::min(1.0f, Pace * GetWorld().Clock().unscaledDelta);
            trackers[i]->SetLocalPosition(at);
        }
        // A strip with nothing to show uses up no place: if the first has no quest, the second
        // moves up to the first place. A tracker without a strip of its own counts as shown.
        if (i >= autoPathFinders.size() || !autoPathFinders[i] || autoPathFinders[i]->IsAvailable()) ++place;
    }
}

void AdventureViewContextNew::CancelUiActions(bool cancelAutoPathFinding) {
    if (gatheringState) gatheringState->Cancel();
    // Does nothing to the search once the context is wasted, which is why CheckWhenBack calls this
    // before it sets that mark.
    if (cancelAutoPathFinding && !_isContextWasted) AdventureAutoPathFinder::StopFinding();
}
// Merely marks the strips; UpdateTrackers refreshes them when it next runs.
void AdventureViewContextNew::OnAutoPathFindingStop() { _pendingRefreshAutoPathFinder = true; }

/// Something may have come up around the party: it must always be able to get to somebody.
void AdventureViewContextNew::FixPlayerPosition() {
    IActor* leader = Stage::PlayerActor();
    if (!leader) return;
    static constexpr AdventureEventType events[] = {AdventureEventType::OnClickActionButton, AdventureEventType::OnEnterEntitySensor,
                                                    AdventureEventType::OnLeaveEntitySensor};
    // One place on each island of the ground is enough to know it.
    std::vector<Vec3> goals;
    bool isThere = false;
    AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) {
        // Room for one is enough: the question is whether the entity has any behavior that the
        // player could set off, not which.
        const EntityBehaviorData* buffer[1];
        if (isThere || object.Entity().GetRunnableBehaviorsByEventTypesNonAlloc(buffer, events) == 0) return;
        const Vec3 place = object.Object().Position();
        isThere = PathFinder::CanMove(leader->Position(), place);
        // A place that can be reached from a known goal lies on the same island and adds nothing.
        // Two people in one village and one across a gap leave two goals.
        if (std::ranges::none_of(goals, [&](Vec3 known) { return PathFinder::CanMove(known, place); })) goals.push_back(place);
    });
    // Nothing to mend if the leader can reach somebody, and nowhere to put him if there is nobody.
    if (isThere || goals.empty()) return;
    const Vec3 start = leader->Position();
    const Vec3 nearest = *std::ranges::min_element(goals, {}, [&](Vec3 goal) { return Length(goal - start); });
    constexpr int Samples = 256;
    Vec3 found = nearest;
    float least = Length(nearest - start);
    for (int i = 0; i < Samples; ++i) {
        // The search widens from 0.25 units to about 32: try 0 looks within 0.25 to each side, try
        // 128 within 16.25. Near places thus come first, and the first that fits is taken.
        const float reach = 0.25f + 32 * float(i) / Samples;
        const auto aside = [reach] { return (MersenneTwister::Instance().NextFloat() * 2 - 1) * reach; };
        NavHit hit;
        if (!PathFinder::SamplePosition(start + Vec3{aside(), 0, aside()}, hit, 2)) continue;
        const float distance = Length(hit.position - start);
        // It must be nearer than the nearest goal and lead to at least one of them. If no try
        // does, the leader is put at that goal itself.
        if (distance >= least || std::ranges::none_of(goals, [&](Vec3 goal) { return PathFinder::CanMove(hit.position, goal); })) continue;
        least = distance;
        found = hit.position;
        break;
    }
    leader->SetPosition(found);
    // Written at once as well, because this frame's position was recorded before the leader was
    // moved.
    Story().PlayContext().SetCurrentPosition(found.x, found.z);
}

bool AdventureViewContextNew::CanShowChatNotifictaion() const { return !_lastInQuickMenu && !_inSuspendMode; }

// ---- back ----

void AdventureViewContextNew::GoBack() { ViewLoader::Instance().BackToPrev(); }

void AdventureViewContextNew::CheckWhenBack(Func<void(bool)> callback) {
    if (_isContextWasted) return callback(true);
    // The usual way back is refused, since the field handles it here: an exclusive action lets
    // nothing happen, an open map is closed, and otherwise the road is left for the camp. Only a
    // context already wasted answers true.
    callback(false);
    if (_inExclusiveAction) return;
    if (mapView && mapView->Visible()) return mapView->Hide();
    CancelUiActions(true);
    // Before the change of view, so that frames still to come don't write the leader's position
    // any more.
    SetContextWasted();
    ViewLoader::Instance().BackTo(ViewType::CampView);
}

// ---- what the story tells ----

void AdventureViewContextNew::OnEnityEvent(AdventureEventType, int32_t) { AdventureLayoutBuilder::Invalidate(); }
void AdventureViewContextNew::OnEnityFlagEvent(AdventureEventType, int32_t, int32_t) { AdventureLayoutBuilder::Invalidate(); }
void AdventureViewContextNew::OnRaidEvent(AdventureEventType, int32_t, bool) { AdventureLayoutBuilder::Invalidate(); }
// The quest as a whole began or ended, so no other is picked for the player; steps and objectives
// below do let the chase choose the next.
void AdventureViewContextNew::OnQuestEvent(AdventureEventType, int32_t questId) { OnQuestChanged(questId, false); }
void AdventureViewContextNew::OnQuestStepEvent(AdventureEventType, int32_t questId, int32_t) {
    OnQuestChanged(questId, true);
    // Comes after the change has been handled, and only lists the quest: completing it here would
    // happen in the middle of the story's own event.
    if (Quest* quest = Story().QuestManager().GetQuestById(questId)) CompleteWhatNobodyCan(*quest);
}
void AdventureViewContextNew::OnQuestObjectiveEvent(AdventureEventType, int32_t questId, int32_t, int32_t) {
    OnQuestChanged(questId, true);
}

/// Whoever has begun to hear a hero's own story stays with it, into whichever field it leads.
static bool IsOwnStory(const Quest& quest) { return quest.Group().IsChapter() && quest.GetState() > QuestStateType::Ready; }

void AdventureViewContextNew::OnQuestChanged(int32_t questId, bool choosesNext) {
    // The way being walked may lead to a target that this change has just made void.
    AdventureAutoPathFinder::StopFinding();
    AdventureLayoutBuilder::Invalidate();
    Quest* quest = Story().QuestManager().GetQuestById(questId);
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance(); inn && quest) inn->TakeInHand(*quest);
    QuestChaseManager::Instance().TryToChaseQuest(quest);
    // A chapter that has begun is taken up at any change. A side quest is so only when the quest
    // event itself comes: accepted here with its target in this area, yes; at its later steps, no.
    if (quest && (IsOwnStory(*quest) || (!choosesNext && IsToBeDoneHere(*quest)))) TakeInHand(*quest);
    if (choosesNext) QuestChaseManager::Instance().TryAutoChaseQuest();
    _pendingRefreshAutoPathFinder = true;
    if (AdventureSyncController* sync = AdventureSyncController::Instance()) sync->ReserveSync();
}

/// He has said yes to it, and what it asks for lies here.
bool AdventureViewContextNew::IsToBeDoneHere(Quest& quest) {
    if (quest.Group().Data().type != QuestGroupData_Type::SubQuest || quest.GetState() != QuestStateType::InProgress) return false;
    // The nearest target stands for the whole quest; a quest without one is not to be done here.
    const auto next = AdventureAutoPathFinder::GetNearestSubQuestObjectiveTargetContext(quest).context;
    return next && next->targetData->areaId == Story().PlayContext().CurrentAreaId();
}

/// A quest whose work is done, and whom nobody takes it off, is over by itself.
void AdventureViewContextNew::CompleteWhatNobodyCan(Quest& quest) {
    if (quest.GetState() != QuestStateType::WaitComplete) return;
    // One entity with an action that completes this very quest is enough to leave it to him; a
    // negative index means that he has none.
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest))
        if (AdventureCoreUtil::EntityBehaviorAndActionIndexOfActionTypeWithQuestId(relation.entity->Data().behaviors,
                                                                                   EntityActionType::CompleteQuest, quest.Data().questId)
                .behavior >= 0)
            return;
    auto& waiting = _autoCompleteQuestsByNoCompletionEntity;
    // The quest may be reported on entering and again by a step before the list is worked off, and
    // it must not be completed twice.
    if (std::ranges::find(waiting, &quest) == waiting.end()) waiting.push_back(&quest);
}

}  // namespace game
