/*
 * Plays the quest groups of one pack for the player: walks to the next task, answers popups, fills
 * an empty squad and leaves the report after a victory. SpecialQuestWay::Run writes the pack and
 * the group into SpecialQuestManager and then creates the runner, which reads both from there.
 * OnUpdate works on the field, OnAfterStartupView on a change of screen, OnShowPopup on whatever
 * asks in between. Answers come with a delay, so each looks again whether its screen or popup is
 * still there. Stop clears the shared state and destroys the runner. Lead and Tell bring the party
 * to a pack without a run.
 */
#include "screens/adventure/packs/SpecialQuestRunner.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/show/report/ReportViewParam.h"
#include "battle/show/speech/Speech.h"
#include "core/TimeUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/base/Hook.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/SpecialQuestSequences.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/packs/UISpecialQuestPackPopup.h"
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/progress/DeedWays.h"
#include "screens/report/ReportView.h"
#include "screens/team/SquadView.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "server/PlayerVoice.h"
#include "text/Localizer.h"
#include "ui/PopupLayer.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/UITooltipBase.h"
#include "ui/ViewLoader.h"

namespace game {

using Runner = UISpecialQuestAutoRunManager;

MEMBERS(UISpecialQuestAutoRunManager)
MEMBERS(UISpecialQuestAutoRun)
METHODS(UISpecialQuestAutoRun, Stop)

namespace {

constexpr float BeforeAnswer = 1, OnReport = 2;  // seconds: the player sees what is done for him
constexpr int64_t BetweenPages = 700;            // ms
// The numbers are part of the text keys: BagFull is looked up as
// code.uispecialquestautorunmanager.5. Renumbering changes what the player reads.
enum Reason { ByPlayer = 1, ByEvent = 2, ByOther = 3, BagFull = 5, SquadEmpty = 6, Lost = 7 };

PerWorld<Ref<Runner>> instance;

SpecialQuestManager* Inn() { return SpecialQuestManager::Instance(); }
// Lets the battle mode ask whether a run is on. The manager is looked up at each question, since
// it may be missing.
const Fills battles([] { GameMode_BattleContentsManual::questsPlayThemselves = [] { return Inn() && Inn()->IsAutoRunning(); }; });
AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }
String Words(int reason) { return Localizer::LT(Format("code.uispecialquestautorunmanager.{0}", reason)); }
bool IsOnTop(const Ref<UIPopupBase>& popup) { return popup && UIPopupBase::GetLastPopup() == popup.Get(); }

// Answers of ReportView go through its sub-screen.
ReportViewContext* ShownReport() {
    auto* view = dynamic_cast<ReportView*>(ViewLoader::Instance().CurrentView());
    auto* page = view ? view->GetCurrentViewContext<ReportViewContext>() : nullptr;
    // A report whose sequences are still playing counts as not shown, so WatchReport keeps waiting
    // for it.
    return page && page->IsLastSequenceDone() ? page : nullptr;
}

}  // namespace

// ---- from its first to its last step ----

Runner* Runner::Instance() { return instance && !instance->IsDying() ? instance.Get() : nullptr; }

// Pack type and group must be in the manager before this, since OnUpdate stops a run that the
// manager doesn't know of. A second call during a run does nothing.
void Runner::StartAutoRun() {
    if (Instance()) return;
    QuestLead::Forget();  // what he has wanted before would lead the party elsewhere, and end the run
    *DeedWays::fightsAt = 0;
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~UISpecialQuestAutoRunManager");
    world.Keep(object);
    instance = &object.Add<Runner>();
}

// Goes through the pack in its own order and takes the first open group whose quest has an entity
// to go to; failing that, the first open one. If 11 is completed, 12 has no entity and 13 has one,
// the answer is 13; if 13 had none either, 12. 0 means that nothing is open.
int32_t Runner::FindNextQuestGroup(int32_t packType) {
    const Ptr<SpecialQuestPackSchema> own = Inn() ? Inn()->GetQuestPackSchema(packType) : nullptr;
    if (!own) return 0;
    int32_t first = 0;
    for (const int32_t gid : own->gids) {
        const QuestGroup* group = Story().QuestManager().GetQuestGroupByGid(gid);
        // A missing group gives an empty value, so the test below covers it together with a group
        // that has no playing quest.
        const QuestGroup::QuestWithState playing = group ? group->GetPlayingQuestWithState() : QuestGroup::QuestWithState();
        if (!playing.quest || playing.state == QuestStateType::Completed) continue;
        if (AdventureAutoPathFinder::GetQuestRelatedEntityInfo(*playing.quest).entity) return gid;
        if (first == 0) first = gid;  // whoever asks for it has something else on his mind: he asks for one thing at a time
    }
    return first;
}

void Runner::OnStart() {
    Story().EntityManager().RunBehavior.Add(this, [this](Entity::PendingBehaviorInfo& pending) { OnPendingEntityBehavior(pending); });
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase& popup) { OnShowPopup(popup); });
    ViewLoader::Instance().onAfterStartupView.Add(this, [this](ViewBase& view) { OnAfterStartupView(view); });
    PlayerVoice::Refused.Add(this, [this](const String&) { StopAndTell(ByEvent); });  // over it stands why
    if (Inn()) Inn()->AutoRunningQuestCancel.Add(this, [this] { Stop(); });           // the player leads elsewhere
}

void Runner::OnDestroy() {
    // The sign hangs below the popup layer, not below this object, and would stay on the screen
    // after the run.
    if (sign) sign->Destroy();
}

/// Also after a sign-out, when nobody knows of packs any more.
void Runner::Stop() {
    if (SpecialQuestManager* inn = Inn()) {
        inn->SetAutoRunningQuestPackType(0);
        inn->AutoRunningQuestGroupId = 0;
    }
    AdventureAutoPathFinder::StopFinding();
    // The object may be gone after this. What the callers do after Stop must not touch members;
    // they use static functions, their arguments and local copies.
    Object().Destroy();
}
// Stop has to come first: the message is itself a UIMessagePopup, and OnShowPopup would take it
// for a foreign one that ends the run.
void Runner::StopAndTell(int reason) {
    Stop();
    UIMessagePopup::Show(Words(reason), nullptr);
}
void Runner::StopByPlayer() {
    Stop();
    UIAlert::Show(Words(ByPlayer));
}
void Runner::StopByEvent() {
    Stop();
    UIAlert::Show(Words(ByEvent));
}
void UISpecialQuestAutoRun::Stop() {
    // Goes through Instance, so a press after the run has ended does nothing.
    if (Runner* runner = Runner::Instance()) runner->StopByPlayer();
}

QuestGroup* Runner::CurrentQuestGroup() {
    return Inn() && AdventureMainSystem::HasInstance() ? Story().QuestManager().GetQuestGroupByGid(Inn()->AutoRunningQuestGroupId)
                                                       : nullptr;
}
/// 0: all is done.
int32_t Runner::UpdateQuestGroup() {
    if (!Inn() || !Inn()->IsAutoRunning()) return 0;
    const QuestGroup* group = CurrentQuestGroup();
    const Quest* last = group ? group->GetLastQuest() : nullptr;
    // The group changes only when its last quest is completed or the group can't be found. In
    // between the run stays with it, even if another group of the pack has become easier to reach.
    if (!last || last->GetState() == QuestStateType::Completed)
        Inn()->AutoRunningQuestGroupId = FindNextQuestGroup(Inn()->AutoRunningQuestPackType());
    return Inn()->AutoRunningQuestGroupId;
}

// ---- on the road ----

void Runner::OnUpdate() {
    // What ends the run is asked first, here and once more after the group is updated; the other
    // tests merely wait for a later frame. Loading, a battle or an open popup thus pauses the walk
    // without ending the run.
    if (!Inn() || !Inn()->IsAutoRunning() || Tutorials::HasRunningOrDelayedTutorial()) return Stop();
    const ViewLoader& views = ViewLoader::Instance();
    if (views.IsLoading() || !views.CurrentView() || views.CurrentViewType() != ViewType::AdventureView) return;
    if (UpdateQuestGroup() == 0) return Stop();
    if (UIPopupBase::GetLastPopup() || *UIAdventureMapContextSwitcher::isOpen) return;  // he looks at something else
    if (SpeechManager& speech = SpeechManager::Instance(); speech.IsShowing()) {
        const int64_t now = TimeUtil::GetCurrentClientTick();
        // At most one click every 700 ms, so that the pages can be read. While a speech is
        // showing, no path is started.
        if (now - prevSpeechClickTick < BetweenPages) return;
        prevSpeechClickTick = now;
        return speech.CurSpeech()->OnClick();
    }
    const AdventureSyncController* sync = AdventureSyncController::Instance();
    // A finder that is still at work must be left alone: this runs each frame and would otherwise
    // start the same way over and over.
    if ((sync && sync->RunningSyncBlockCount() > 0) || UIBlockerManager::IsBlocked() || AdventureAutoPathFinder::LastFinder()) return;
    // With nothing to chase, nothing happens in this frame and the next one asks again.
    if (const Ptr<UIQuestChaseSource> next = UIQuestChaseSource::FromSpecialQuest(CurrentQuestGroup()))
        UIQuestAutoPathFinder::StartPathFinding(*next, {.checkCondition = false, .forceMoveArea = true});
}

/// What would take the player away from the pack ends the run, and happens once he knows.
void Runner::OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending) {
    const QuestGroup* group = CurrentQuestGroup();
    if (!group) return;
    // Actions that aren't exclusive pass, and so does a teleport within the current area. For
    // other exclusive types the target stays null and the answer is no, as it is for a teleport
    // whose destination can't be found.
    const auto isHarmless = [](const EntityActionData& action) {
        if (!EntityActionTypeExtension::IsExclusiveActionType(action.type)) return true;
        const Ptr<Entity> target =
            action.type == EntityActionType::Teleport ? Story().EntityManager().GetEntityById(action.refEntityId) : nullptr;
        const Ptr<const EntityLocationData> there = target ? target->DesiredLocationData() : nullptr;
        return there && there->areaId == Story().PlayContext().CurrentAreaId();
    };
    // Must stay a reference: further down the addresses of these actions are compared with
    // relation.actionData, and those of a copy would match nothing.
    const List<EntityActionData>& actions = pending.behavior->actions;
    if (std::ranges::all_of(actions, isHarmless)) return;
    const Quest* quest = nullptr;
    // An entity with a dynamic context names its quest directly. For the others the quest is that
    // of the first relation whose action is among the pending ones.
    if (const QuestObjectiveTargetContext* target = pending.entity->DynamicContext()) {
        quest = target->quest;
    } else {
        for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(*pending.entity))
            if (std::ranges::any_of(actions, [&](const EntityActionData& action) { return &action == relation.actionData; })) {
                quest = relation.quest;
                break;
            }
    }
    // What belongs to the group being played may go on. An action for which no quest was found
    // ends the run like one of a foreign quest.
    if (quest && &quest->Group() == group) return;
    pending.consumed = true;
    Stop();
    // The popup closes after this call has returned, so the callback keeps its own copy of the
    // behaviour. It starts whatever the player answers, since the result isn't looked at.
    UIMessagePopup::Show(Words(ByEvent), [later = pending](UIPopupResult) { later.Start(); });
}

// ---- from screen to screen ----

void Runner::OnAfterStartupView(ViewBase& view) {
    const ViewType type = view.ViewType();
    // The report and the squad screen need an answer, battle and field don't. A screen of another
    // type means that the player has been taken elsewhere, and the run ends without moving the
    // sign.
    if (type == ViewType::ReportView) GetWorld().Start(*this, WatchReport());
    else if (type == ViewType::SquadView) GetWorld().GetTweens().After(this, BeforeAnswer, [this] { FillSquad(); });
    else if (type != ViewType::BattleView && type != ViewType::AdventureView) return StopAndTell(ByEvent);
    ShowSign(type);
}

/// Where the page beneath has nothing to read.
void Runner::ShowSign(ViewType page) {
    PopupLayer* layer = PopupLayer::Instance();
    // Loaded once; on later screens the sign that is there already is just moved.
    const Ptr<const Template> prefab = layer && !sign ? UILoader::LoadPrefab("ui/prefab/UISpecialQuestAutoRun") : nullptr;
    if (prefab) sign = &prefab->Instantiate(layer->GetWorld(), &layer->Object());
    const bool isReport = page == ViewType::ReportView, isBattle = page == ViewType::BattleView;
    // On the report it goes to -56, -80, in battle to 0, -80, and elsewhere back to 0, 0.
    if (sign) sign->SetLocalPosition({isReport ? -56.0f : 0, isBattle || isReport ? -80.0f : 0, 0});
}

void Runner::FillSquad() {
    // A second has passed since the screen came up. If the player has left it meanwhile, the cast
    // gives null and nothing is filled.
    auto* view = dynamic_cast<SquadView*>(ViewLoader::Instance().CurrentView());
    // Asked twice, before and after the automatic choice, so it fetches the squad anew each time.
    // squadIdx comes from AnswerEntryPopup, which sent the player here.
    const auto isEmpty = [this] {
        const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
        return !squad || squad->GetActorNum() == 0;
    };
    if (!view || !isEmpty()) return;  // the player has come himself, and chooses
    view->SetAutoAssignSquad();
    // Still empty after the automatic choice: there is nobody to send, and going back would lead
    // to this screen again.
    if (isEmpty()) return StopAndTell(SquadEmpty);
    GetWorld().GetTweens().After(this, BeforeAnswer, [kept = Ref<SquadView>(view)] {
        // Goes back only from the very screen that was filled; if the player has moved on in that
        // second, it would close something else.
        if (kept && ViewLoader::Instance().CurrentView() == kept.Get()) ViewLoader::Instance().BackToPrev();
    });
}

Routine Runner::WatchReport() {
    const auto isThere = [] { return ViewLoader::Instance().CurrentViewType() == ViewType::ReportView; };
    co_await Until([isThere] { return !isThere() || ShownReport(); });
    // Each wait also ends when the report is left, so what follows has to look again which of the
    // two has happened.
    if (!isThere()) co_return;
    const auto* report = ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView);
    if (!report || !report->isWin) {
        StopAndTell(Lost);
        co_return;
    }
    co_await Seconds(OnReport);
    // He reads who did what, or what he has found.
    co_await Until([isThere] { return !isThere() || (!UIPopupBase::GetLastPopup() && !UITooltipBase::IsAnyShown()); });
    // Asked anew, because the page may have gone during the waits; then there is nothing to leave.
    if (ReportViewContext* page = ShownReport()) page->ExitStage();
}

// ---- what asks on the way ----

void Runner::OnShowPopup(UIPopupBase& popup) {
    // Answers after a second, and only if the popup still exists and lies on top. If the player
    // was quicker, or another popup has come over it, nothing is pressed.
    const auto answer = [this, kept = Ref<UIPopupBase>(&popup)](auto act) {
        GetWorld().GetTweens().After(this, BeforeAnswer, [kept, act] {
            if (IsOnTop(kept)) act(*kept);
        });
    };
    if (dynamic_cast<UITeamLevelUpPopup*>(&popup) || dynamic_cast<UIReportChestPopup*>(&popup) || dynamic_cast<UIRewardPopup*>(&popup) ||
        dynamic_cast<UIActorRewardPopup*>(&popup))
        answer([](UIPopupBase& shown) { shown.Close(); });
    else if (dynamic_cast<UIQuestAcceptancePopup*>(&popup)) answer([](UIPopupBase& shown) { shown.Yes(); });
    else if (dynamic_cast<UIAdventureEntryPopup*>(&popup)) answer([this](UIPopupBase&) { AnswerEntryPopup(); });
    else if (dynamic_cast<UIMessagePopup*>(&popup) || dynamic_cast<UINoticePopup*>(&popup)) {
        // Must be asked before Stop, which clears the group. If the pack is done, the popup
        // interrupts nothing and no reason is given.
        const bool isOver = UpdateQuestGroup() == 0;
        Stop();
        if (!isOver) UIAlert::Show(Words(ByOther));
    }
}

void Runner::AnswerEntryPopup() {
    // The cast relies on OnShowPopup, which has checked the type, and on answer, which has checked
    // that this popup is on top. Don't call it from elsewhere without both.
    auto& entry = static_cast<UIAdventureEntryPopup&>(*UIPopupBase::GetLastPopup());
    if (entry.PointData().pointType == WorldPointType::Field) return;  // no list leads to lamps: the player looks at one on the map
    const TeamSchema& team = Team();
    // Kept for FillSquad, which runs on the next screen, when this popup can no longer be asked.
    squadIdx = entry.SquadIdx();
    const Ptr<SquadSchema> squad = team.GetSquad(squadIdx);
    // The order decides what the player hears of: an empty squad first, then missing energy, then
    // a full bag. An empty squad doesn't end the run, as FillSquad takes care of it; the others
    // do.
    if (!squad || squad->GetActorNum() == 0) return entry.MoveToSquadView();
    if (!entry.CanPayEnergy()) {
        Stop();
        return entry.ShowGameResourceLocationInfoPopup();
    }
    if (!entry.TooMuchForTheBag().empty()) return StopAndTell(BagFull);
    if (!entry.CanDoBattle(true)) return Stop();
    entry.DoBattle();
}

// ---- from the inn ----

namespace {

Ptr<const EntityLocationData> PlaceOf(const Ptr<Entity>& entity) { return entity ? entity->DesiredLocationData() : nullptr; }

/// Whoever is in that field already stays where he stands.
void Travel(EntityLocationData place) {
    const PlayContext& party = Story().PlayContext();
    // The place comes by value, so it can be rewritten. In the party's own area it becomes the
    // current position. For another area the entity that AdventureContextHelper names for the jump
    // replaces the given place, if there is one, and the party is put beside it.
    if (place.areaId == party.CurrentAreaId()) {
        place.x = party.CurrentPositionX(), place.z = party.CurrentPositionZ(), place.rot = party.CurrentRotation();
    } else {
        if (const auto gate = PlaceOf(AdventureContextHelper::GetAreaJumpTeleportTargetEntity(place.areaId))) place = *gate;
        const auto beside = AdventureAutoPathFinder::AdjustTeleportPositionAndRotation({place.x, place.z, place.rot});
        place.x = beside.x, place.z = beside.z, place.rot = beside.rot;
    }
    QuestLead::Travel(place.areaId, place.x, place.z, place.rot);
}

/// Whoever wants to hear it has said so: nobody asks him again on the field.
bool LeadIntoChapter(const QuestGroup& chapter) {
    Quest* quest = chapter.GetPlayingQuest();
    // A chapter without an open quest leads nowhere; the caller passes this false on.
    if (!quest || quest->GetState() == QuestStateType::Completed) return false;
    AdventureSyncController* sync = AdventureSyncController::Instance();
    // AcceptQuest stands first because it has to run even without a sync controller; a sync is
    // reserved only if it returned true.
    if (quest->AcceptQuest() && sync) sync->ReserveSync();
    return QuestLead::Begin(*quest);
}

}  // namespace

bool SpecialQuestWay::Lead(int32_t packType) {
    const Ptr<SpecialQuestPackSchema> own = Inn()->GetQuestPackSchema(packType);
    if (!own) return false;
    Ptr<const EntityLocationData> nearest;
    const Quest* first = nullptr;
    int32_t least = 0;
    for (const int32_t gid : own->gids) {
        const QuestGroup* group = Story().QuestManager().GetQuestGroupByGid(gid);
        // A chapter decides at once: the groups after it are not looked at, and a place found
        // before it is dropped.
        if (group && group->IsChapter()) return LeadIntoChapter(*group);
        const EntityAndQuestRelation* relation = group ? AdventureMapUtil::GetSpecialQuestRelation(*group, nullptr) : nullptr;
        if (!relation || !relation->quest || relation->quest->GetState() == QuestStateType::Completed) continue;
        const int32_t area = AdventureMapUtil::GetSpecialQuestAreaId(*group);
        // The smallest area number wins, and the earlier group among equals: of areas 5, 3 and 3,
        // each with a place, the second is taken. least means nothing until nearest is set, so
        // that is tested first.
        if (nearest && area >= least) continue;
        nearest = PlaceOf(relation->entity);
        first = relation->quest;
        least = area;
    }
    if (!nearest) return false;
    Inn()->TakeInHand(*first);
    Travel(*nearest);
    // The map comes up over the field and shows where this pack's tasks are.
    *UIAdventureMapContextSwitcher::isOpen = true;
    AdventureMapGlobalController& map = AdventureMapGlobalController::Instance();
    map.lastContext = UIAdventureMapContextSource::Context::SpecialQuest;
    map.questPackType = packType;
    return true;
}

void SpecialQuestWay::Tell(int32_t packType) {
    const Ptr<SpecialQuestPackSchema> known = Inn()->GetQuestPackSchema(packType);
    // An accepted pack needs no questions and leads off directly. Otherwise it has to be picked
    // and accepted first, and Lead comes at the end of both callbacks.
    if (known && known->IsAccepted()) return static_cast<void>(Lead(packType));
    SpecialQuestManager::EnsureQuestPackPicked(packType, [packType](bool isPicked) {
        // Time has passed since the call, and the manager may be gone by now.
        if (!isPicked || !Inn()) return;
        const SpecialQuestMatrixData* matrix = Inn()->GetBelongingQuestMatrixData(packType);
        const int64_t day = matrix ? matrix->GetTodayPickTime(Now()) : 0;
        AcceptSpecialQuestPackSequence::Run(packType, day, {Inn(), [packType](bool done, bool dateChanged) {
            // If the date changed during the sequence, the acceptance isn't passed on and nobody
            // is led anywhere.
            if (!done || dateChanged) return;
            Inn()->PropagateQuestAccept(packType);
            Lead(packType);
        }});
    });
}

bool SpecialQuestWay::Run(int32_t packType) {
    SpecialQuestManager& inn = *Inn();
    const int32_t gid = Runner::FindNextQuestGroup(packType);
    if (gid == 0) return UIAlert::Refuse("code.uispecialquestpackpopup.16"), false;
    // Taken without null checks because FindNextQuestGroup returns a number other than 0 only for
    // a group that exists and has a playing quest.
    Quest& quest = *Story().QuestManager().GetQuestGroupByGid(gid)->GetPlayingQuest();
    const Ptr<const EntityLocationData> place = AdventureAutoPathFinder::GetQuestRelatedEntityInfo(quest).Place();
    // Possible, since FindNextQuestGroup falls back on a group without an entity. The refusal
    // comes before the manager is told of a run, so there is nothing to undo.
    if (!place) return UIAlert::Refuse("code.uispecialquestpackpopup.17"), false;
    inn.SetAutoRunningQuestPackType(packType);
    inn.AutoRunningQuestGroupId = gid;
    Runner::StartAutoRun();
    // Has to follow StartAutoRun, which calls QuestLead::Forget; a journey begun before that would
    // be at risk of being forgotten.
    Travel(*place);
    return true;
}

}  // namespace game
