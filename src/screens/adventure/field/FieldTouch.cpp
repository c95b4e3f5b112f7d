/*
 * Turns touches and the action button into walking, talking, gathering and path finding.
 * UpdateActionButton looks for the nearest object with a button and, where that leaves room, for
 * the quest to go on with; GoOnward then follows the stored quest. A touch is remembered in
 * OnTouchStart and decided in OnTouchEnd: it becomes a walk to the ground or, if it began and
 * ended on the same object and the filters agree, a GoTo. The errand in hand is kept per story and
 * decides which quest is offered first.
 */
#include <algorithm>
#include <limits>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureQuestDescTool.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/screen/TouchManager.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISystem.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/field/PlaceBeside.h"
#include "screens/adventure/field/UIAdventureGatheringState.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/packs/SpecialQuestRunner.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/PerStory.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UIQuestChasePopup.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/menu/UIQuickMenu.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"

// What the player does on the field: the one button, and fingers on whoever stands there.

namespace game {
namespace {

// The buffer has room for one, so the first behaviour that the entity reports stands for the
// object everywhere here. Null means that nothing can be run now.
const EntityBehaviorData* ActionOf(const AdventureEntityObject& object) {
    const EntityBehaviorData* buffer[1] = {};
    return object.Entity().GetRunnableBehaviorsWithActionButtonNonAlloc(buffer) > 0 ? buffer[0] : nullptr;
}
bool HasAction(const AdventureEntityObject& object) { return ActionOf(object) != nullptr; }

/// A lamp whose night hasn't come answers nothing: whoever touches it says so himself. That needs no button.
bool IsOwnThought(const EntityActionData& action) {
    // A line without targets, or a balloon without lines, also passes, since all_of is true for an
    // empty range.
    return action.type == EntityActionType::BalloonText && std::ranges::all_of(action.speechDatas, [](const EntityActionSpeechData& line) {
        return std::ranges::all_of(line.targets, [](const EntityActionSpeechTargetData& target) {
            return target.type == EntityActionSpeechTargetData_Type::ControlActor;
        });
    });
}
// Stricter than HasAction: a single action that isn't an own thought is enough for a button.
// Picking uses HasAction instead, so a lamp without a button can still be touched.
bool HasButton(const AdventureEntityObject& object) {
    const EntityBehaviorData* behavior = ActionOf(object);
    return behavior && !std::ranges::all_of(behavior->actions, IsOwnThought);
}

}  // namespace

// ---- the button ----

/// What a quest wants of its target.
AdventureViewContextNew::ActionButtonType AdventureViewContextNew::ActionFor(QuestObjectiveData_Type objective) {
    using enum ActionButtonType;
    switch (objective) {
        case QuestObjectiveData_Type::Speech:
            return Speech;
        case QuestObjectiveData_Type::Gathering:
            return Gathering;
        case QuestObjectiveData_Type::Search:
            return Search;
        case QuestObjectiveData_Type::Delivery:
            return Delivery;
        default:
            return Battle;
    }
}

/// What it will do: its picture and its word.
AdventureViewContextNew::ActionButtonType AdventureViewContextNew::GetActionButton(const AdventureEntityObject& object) const {
    // A quest's target is judged by its objective before its behaviours are looked at, so it keeps
    // its button even when none of them can run.
    if (const QuestObjectiveTargetContext* target = object.Entity().DynamicContext()) return ActionFor(target->objectiveData->type);
    const EntityBehaviorData* behavior = ActionOf(object);
    if (!behavior) return ActionButtonType::None;
    using enum EntityActionType;
    const auto does = [behavior](std::initializer_list<EntityActionType> types) {
        return AdventureCoreUtil::EntityActionIndexOfActionTypes(behavior->actions, {types.begin(), types.size()}) >= 0;
    };
    // The order of these checks is the precedence. A behaviour that both talks and teleports shows
    // Move, and one that talks and opens a fight shows the fight.
    if (does({Teleport})) return ActionButtonType::Move;
    // A lamp that burns can be fought for again, but it isn't what comes next.
    if (does({ShowAdventureEntryPopup, OpenRaid})) return object.Burns() ? ActionButtonType::Again : ActionButtonType::Battle;
    if (does({BalloonText, BalloonSprite, Speech, Narration, ShowQuestAcceptancePopup, ShowCutscene})) {
        // Text without an actor behind it is something to read, such as a thing that shows a
        // balloon.
        if (!object.GetActor() && does({BalloonText})) return ActionButtonType::Read;
        const HeadMark mark = object.OwnMark().kind;
        // Chat leaves room for the way onward in UpdateActionButton, Speech doesn't. Any mark
        // other than None or Speech therefore keeps the talk itself on the button.
        return mark == HeadMark::None || mark == HeadMark::Speech ? ActionButtonType::Chat : ActionButtonType::Speech;
    }
    return ActionButtonType::Custom;
}

// Looks from a lamp's fight to the next dark lamp, then to the quest its group is playing. An
// empty result means that the lamp has no fight, no dark lamp follows, or the way there can't be
// found automatically.
AdventureViewContextNew::Onward AdventureViewContextNew::FindOnward(const AdventureEntityObject& lamp) {
    const EntityBehaviorData* behavior = ActionOf(lamp);
    const int32_t fight =
        behavior ? AdventureCoreUtil::EntityActionIndexOfActionType(behavior->actions, EntityActionType::ShowAdventureEntryPopup) : -1;
    if (fight < 0) return {};
    const NextLamp dark = NextLamp::Find(behavior->actions[size_t(fight)].refWorldPointUid);
    if (!dark.quest) return {};
    // Before the next lamp there may be something else to do.
    const Ptr<UIQuestChaseSource> next = UIQuestChaseSource::FromQuest(dark.quest->Group().GetPlayingQuest());
    if (!next || !next->IsAvailableInAutoPathFind()) return {};
    // The second value is true when the playing quest is the dark lamp's own. If the lamp belongs
    // to quest 14 but the group still plays 12, the result is {12, false}, and the button leads to
    // 12 without promising the next night.
    return {next->TargetQuest()->Data().questId, next->TargetQuest() == dark.quest};
}
/// The last one, and its field. Whoever looks into another screen goes on with it afterwards.
struct ErrandInHand {
    // Group 0 stands for no errand. The area is where it was taken up, which limits errands that
    // aren't chapters to that field.
    int32_t group = 0, areaId = 0;
    int32_t lostAreaId = 0;  // the field in which the last fight was lost
};
static PerStory<ErrandInHand> errandInHand;

static int32_t CurrentArea() { return AdventureMainSystem::Instance().PlayContext().CurrentAreaId(); }

// Replaces the whole record, so a field noted as lost is forgotten as soon as something new is
// taken in hand.
void AdventureViewContextNew::TakeInHand(const Quest& quest) { errandInHand.Get() = {quest.Group().Data().groupId, CurrentArea()}; }
void AdventureViewContextNew::LayDownErrand(const Quest& fight) {
    // Only the group is cleared; a defeat noted for this field stays and still holds back the side
    // path.
    errandInHand.Get().group = 0;
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->Decline(fight);
}
// Winning clears everything, losing keeps just the current field. NextOnSidePath reads that, so
// whoever was beaten here isn't sent straight back.
void AdventureViewContextNew::EndErrand(bool hasWon) { errandInHand.Get() = {.lostAreaId = hasWon ? 0 : CurrentArea()}; }

/// A favour is done, and whoever asked for it waits in this field.
static bool WaitsHereForThanks(Quest& quest) {
    // Only a SubQuest in WaitComplete counts, and only if the path finder knows a place for it.
    // Without a place it is treated as not being here.
    if (quest.Group().Data().type != QuestGroupData_Type::SubQuest || quest.GetState() != QuestStateType::WaitComplete) return false;
    const auto place = AdventureAutoPathFinder::WhereTo(quest).Place();
    return place && place->areaId == CurrentArea();
}

/// The rest of a side path for whoever has taken it. Null: he is on the road, all its lamps burn, or one was too hard for him.
static const Quest* NextOnSidePath() {
    const int32_t area = CurrentArea();
    // The local part of the area number must be above 0 for a side path. After a defeat in this
    // same field the path is left out, until a win or a new errand clears the note.
    const bool isSidePath = AdventureCoreUtil::GetAreaLocal(area) > 0 && errandInHand.Get().lostAreaId != area;
    const QuestGroup* path = isSidePath ? AdventureContextHelper::GetArealQuestGroup(area) : nullptr;
    const Quest* next = path ? path->GetPlayingQuest() : nullptr;
    return next && UIQuestChaseSource::CheckQuestAccessibility(*next, true) ? next : nullptr;
}

// Picks the quest that takes precedence over the story, or 0. The strips are searched in their
// order, for the errand in hand or a favour whose giver waits here; the inn's next errand comes
// after them.
int32_t AdventureViewContextNew::QuestInHand() const {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const ErrandInHand& errand = errandInHand.Get();
    for (const auto& strip : autoPathFinders) {
        if (!strip || !strip->IsAvailable()) continue;
        Quest& quest = *strip->Source()->TargetQuest();
        // A chapter stays in hand across fields, any other group only where it was taken up.
        // Whoever took a favour in area 3 and walks to area 4 isn't led by it there, but is again
        // once back in 3.
        const bool isInHand = quest.Group().Data().groupId == errand.group && (quest.Group().IsChapter() || errand.areaId == CurrentArea());
        if (isInHand || WaitsHereForThanks(quest)) return quest.Data().questId;
    }
    const Quest* next = inn ? inn->NextErrand() : nullptr;
    return next ? next->Data().questId : 0;
}

// Tries the quest in hand, then the rest of a side path, then the available strips. There a main
// quest wins at once, even if a quest taken on stands before it.
AdventureViewContextNew::Onward AdventureViewContextNew::FollowStory() const {
    if (const int32_t inHand = QuestInHand()) return {inHand};
    if (const Quest* aside = NextOnSidePath()) return {aside->Data().questId};
    Onward elsewhere;  // where the story has ended, what he has taken on in other fields
    for (const auto& strip : autoPathFinders) {
        if (!strip || !strip->IsAvailable()) continue;
        const Onward next{strip->Source()->TargetQuest()->Data().questId};
        if (strip->IsMainQuest()) return next;
        // Later strips overwrite earlier ones, so without a main quest the last one taken on is
        // returned. If there is none either, the quest stays 0.
        if (strip->Source()->IsTakenOn()) elsewhere = next;
    }
    return elsewhere;
}
void AdventureViewContextNew::GoOnward() {
    // Only the id was stored, so the quest is looked up afresh at the press. If no chase source
    // comes of it, nothing happens.
    const auto next = UIQuestChaseSource::FromQuest(AdventureMainSystem::Instance().QuestManager().GetQuestById(_onward.quest));
    if (next) UIQuestAutoPathFinder::StartPathFinding(*next, {.checkCondition = false, .forceMoveArea = true});
}

void AdventureViewContextNew::UpdateActionButton() {
    static constexpr const char* Names[] = {"None",      "Speech", "Battle",   "Move", "Custom", "Again",
                                            "Gathering", "Search", "Delivery", "Chat", "Read"};
    const IActor* leader = Stage::PlayerActor();
    AdventureEntityObject* nearest =
        leader ? AdventureEntityObject::GetNearestSensoredEntityObjectFrom(leader->Position(), HasButton) : nullptr;
    // Null when there is no leader or nobody in reach has a button. The type is then None, which
    // is what lets the road ahead take the button.
    _nearestSensoredEntityObject = nearest;
    const ActionButtonType type = nearest ? GetActionButton(*nearest) : ActionButtonType::None;
    // The exchange stands on the left so that the new type is stored even while a refresh is
    // pending. Swapped, the && could skip it and the next call would compare with an old type.
    const bool isShown = std::exchange(_shownButton, type) == type && !_pendingRefreshAutoPathFinder;  // else the story may have gone on
    // Where nothing waits, the road goes on: from a lamp that burns, after a talk, between two errands, and away from the gate by which one
    // has come.
    const bool isAside = type == ActionButtonType::Chat || type == ActionButtonType::Read || type == ActionButtonType::Move;
    const bool isFree = type == ActionButtonType::None || isAside;
    const bool isAgain = type == ActionButtonType::Again;
    // A lamp that burns asks the story only when the button changes. The free types ask in every
    // call, except while a path is being followed, when the button shouldn't offer another.
    const bool isAsked = isAgain ? !isShown : isFree && !AdventureAutoPathFinder::IsFinding();
    Onward onward;
    // While Again stays shown, the stored way is kept and not searched for anew. On a change the
    // next lamp comes first, but not before an errand in hand: then onward stays empty and
    // FollowStory returns that errand.
    if (isAgain && isShown) onward = _onward;
    else if (isAgain && QuestInHand() == 0) onward = FindOnward(*nearest);
    if (isAsked && onward.quest == 0) onward = FollowStory();
    if ((isShown && onward == _onward) || !rootActionButton) return;
    _onward = onward;
    const bool leadsNowhere = type == ActionButtonType::None && _onward.quest == 0;
    // The button vanishes only if there is neither an object nor a quest. An object without a way
    // onward keeps the button under its own name.
    rootActionButton->SetActive(!leadsNowhere);
    if (leadsNowhere) return;
    // With a quest to go to, None gives "Ahead", Chat gives "AheadOrChat" and Again gives
    // "Onward", or "NextNight" if the next dark lamp itself is meant. Without one the plain name
    // is used, such as "Speech". The switcher must know each of these words.
    const String leads = type == ActionButtonType::None ? "Ahead" : isAside ? "AheadOr" + String(Names[size_t(type)]) : "Onward";
    switcherActionButton.Switch(_onward.quest == 0 ? Names[size_t(type)] : _onward.isNight ? "NextNight" : leads);
}

bool AdventureViewContextNew::OnClickActionButtonWithTarget(AdventureEntityObject* target) {
    IActor* leader = Stage::PlayerActor();
    if (!target || !leader) return false;
    // Old commands and the running action end before he turns, so that a walk still in progress
    // doesn't carry him on past the target.
    leader->ControlSystem().DeleteAllCommand();
    leader->ActionSystem().Stop();
    leader->LookAt(target->Object().Position(), false);
    // Search and gathering goals go first, because they take time and run the target's behaviour
    // only on success.
    if (const auto* goal = AdventureContextHelper::GetEntityQuestObjectiveTargetContextForSearchOrGathering(target->Entity()))
        return BeginGathering(*target, *goal);
    const EntityBehaviorData* behavior = ActionOf(*target);
    if (!behavior) return false;
    // The behaviour is started through the event it waits for. One that isn't bound to the button
    // is run as a touch on the sensor.
    if (behavior->evt.type == AdventureEventType::OnClickActionButton) target->OnClickActionButton();
    else target->OnClickEntitySensor();
    return true;
}

bool AdventureViewContextNew::BeginGathering(AdventureEntityObject& target, const QuestObjectiveTargetContext& goal) {
    constexpr float Takes = 1.5f;
    const Entity& entity = target.Entity();
    const EntityBehaviorData* wanted =
        AdventureContextHelper::GetEntityRunnableBehaviorByEventType(entity, AdventureEventType::OnClickActionButton, entity.EntityId());
    const EntityBehaviorData* running = entity.CurrentBehaviorData();
    // A running behaviour of equal or higher priority refuses the gathering: with 5 running, a
    // wanted 5 is turned away and a 6 goes on. If either is missing, priority doesn't matter.
    if (!gatheringState || (wanted && running && running->priority >= wanted->priority)) return false;
    const QuestData& quest = goal.quest->Data();
    const bool isSpecial = goal.quest->Group().Data().type == QuestGroupData_Type::SpecialQuest;
    const String text = isSpecial
                            ? Localizer::LT(AdventureQuestNameHelper::GetSpecialQuestLocalKeyCode(*goal.quest, goal.objectiveData->code))
                            : AdventureQuestDescTool::BuildQuestCode(quest.rewardAchievementId, goal.objectiveData->code);
    // The end comes later, when the target may have left the field. So the callback keeps its id
    // and not a reference, and EndGathering looks it up again.
    const int32_t id = target.EntityId();
    const auto end = [this, id, errand = goal.quest](bool success) {
        // Taken in hand before EndGathering runs the target's behaviour, so whatever that starts
        // already finds this errand.
        if (success) TakeInHand(*errand);
        EndGathering(id, success);
    };
    // Everything below changes the leader, the target or the blocker, so it must wait until the
    // state has accepted. A refusal then leaves nothing to undo.
    if (!gatheringState->Begin(text, Takes, end)) return false;
    if (IActor* leader = Stage::PlayerActor()) leader->AnimationSystem().ForceChangeState(AnimationStateType::Collect1);
    target.OnBeginGathering();
    _inGatheringAction = true;
    UIBlockerManager::HoldFor(*this);
    return true;
}

void AdventureViewContextNew::EndGathering(int32_t entityId, bool success) {
    // He goes back to standing before the target is looked up, so that he doesn't keep gathering
    // when it has gone or the attempt failed.
    if (IActor* leader = Stage::PlayerActor()) leader->AnimationSystem().ForceChangeState(AnimationStateType::Stay1);
    AdventureEntityObject* target = AdventureEntityObject::FindEntityObjectById(entityId);
    if (!target) return;
    // Answers OnBeginGathering on success and failure alike; the behaviour and the sound below
    // need success.
    target->OnEndGathering();
    if (!success) return;
    target->OnClickActionButton();
    UISoundTable::PlaySound(UISoundType::CollectingSuccess);
}

// ---- fingers ----

/// A lamp that burns is only as wide as a finger: whoever touches the ground in its light wants to walk there.
static bool IsBesideLitLamp(const AdventureEntityObject& object, const SceneCamera& camera, Vec2 point) {
    constexpr float Finger = 40;
    const UICamera* window = object.GetWorld().Service<UISystem>().CameraOf(LayerUi);
    if (!window || !object.Burns()) return false;
    // Camera positions and the touch are shares of the window. Multiplied by its size they become
    // interface units, in which Finger is the same width in both directions.
    const auto inUnits = [size = window->Size()](Vec2 place) { return Vec2{place.x * size.x, place.y * size.y}; };
    const Vec3 foot = object.Object().Position();
    const Vec2 from = inUnits(camera.FromWorld(foot)), touched = inUnits(point) - from;
    const Vec2 post = inUnits(camera.FromWorld(foot + Vec3{0, object.Height(), 0})) - from;
    // Finds the nearest point on the line from foot to top, clamped to its ends. With a post of
    // (0, 100) and a touch at (50, 30) from the foot, along is 3000 / 10000 = 0.3; the distance to
    // (0, 30) is 50, more than 40, so the touch is beside it. The lower bound of 1 keeps a post
    // without length from dividing by zero.
    const float along = std::clamp(Dot(touched, post) / std::max(Dot(post, post), 1.0f), 0.0f, 1.0f);
    return Length(touched - post * along) > Finger;
}

/// Who can do something comes first, then who is nearest to the finger.
AdventureEntityObject* AdventureViewContextNew::PickAdventureObject(Vec2 point) const {
    // Floor and ground are cast against as well, so that they can end the search. Without them in
    // the mask, someone behind a wall or hill of those layers could be picked.
    constexpr uint32_t Bodies = 1 << 0 | 1 << LayerActor | 1 << LayerPicking, Hiding = 1 << LayerFloor | 1 << LayerGround;
    const SceneCamera* camera = GetWorld().Service<SceneSystem>().CameraFor("Battle");
    if (!camera || GetWorld().Service<UISystem>().IsOverWidget(point)) return nullptr;
    Vec3 from, direction;
    camera->Ray(point, from, direction);
    CollisionHit hits[32];
    const size_t count = GetWorld().Service<Collisions>().Raycast(from, direction, 100, Bodies | Hiding, std::span(hits));
    AdventureEntityObject* best = nullptr;
    std::pair<bool, float> bestRank;
    for (const CollisionHit& hit : std::span(hits, count)) {
        // This relies on hits sorted from near to far: what comes after the first floor or ground
        // is hidden by it.
        if (Hiding >> hit.collider->Object().Layer() & 1) break;
        auto* object = hit.collider->Object().GetInParent<AdventureEntityObject>();
        const bool isSensor = hit.collider->Object().Name() == "Sensor";
        if (!object || !object->GetSensor() || (isSensor && object->GetActor())) continue;  // people are touched by their bodies
        if (IsBesideLitLamp(*object, *camera, point)) continue;
        const Vec2 middle = camera->FromWorld(object->Object().Position() + Vec3{0, object->Height() / 2, 0});
        // Pairs compare the action first and the distance second, negated so that nearer is
        // greater. {true, -0.3} beats {false, -0.01}, and {true, -0.1} beats both. On a tie the
        // earlier hit stays.
        const std::pair rank{HasAction(*object), -Length(middle - point)};
        if (best && rank <= bestRank) continue;
        best = object;
        bestRank = rank;
    }
    return best;
}

// Asked at the start, during a drag and at the end, since a guard, a disabled leader or a widget
// can come between while the finger is down.
bool AdventureViewContextNew::CanPick(Vec2 point) const {
    const IActor* leader = Stage::PlayerActor();
    return !GetGuardFlags() && leader && leader->AISystem().Enabled() && !GetWorld().Service<UISystem>().IsOverWidget(point);
}
void AdventureViewContextNew::CancelPicking() {
    _isAdventurePicking = false;
    _adventurePickingStartObject = nullptr;
}
void AdventureViewContextNew::AddPickingAdventureEntityObjectFilter(Func<bool(const AdventureEntityObject&)> filter) {
    _adventurePickingFilters.push_back(std::move(filter));
}

void AdventureViewContextNew::OnTouchStart(const CustomInput& touch) {
    // A path that has just begun owns this touch. Both memories are cleared, or lifting the finger
    // would give a second order.
    if (AdventureAutoPathFinder::HasJustBegun()) {
        _groundTouchStart = std::nullopt;
        return CancelPicking();
    }
    _adventurePickingStartObject = CanPick(touch.position) ? PickAdventureObject(touch.position) : nullptr;
    _isAdventurePicking = bool(_adventurePickingStartObject);
    // Ground is remembered only if no object was hit, so one touch never leads both to a walk and
    // to a pick.
    _groundTouchStart = CanPick(touch.position) && !_isAdventurePicking ? std::optional(touch.screenPosition) : std::nullopt;
}
void AdventureViewContextNew::OnDrag(const CustomInput& touch) {
    if (_isAdventurePicking && !CanPick(touch.position)) CancelPicking();
}

/// A finger that hasn't been drawn aside means the spot itself.
void AdventureViewContextNew::WalkTo(const CustomInput& touch) {
    constexpr float Still = 10;
    // Taken out at once, whatever the checks below decide, so a start serves one lifting of the
    // finger. A shift of (3, 4) is 5 and still walks; (8, 8) is about 11.3 and doesn't.
    const std::optional<Vec2> start = std::exchange(_groundTouchStart, std::nullopt);
    IActor* leader = Stage::PlayerActor();
    if (!start || !leader || Length(touch.screenPosition - *start) > Still || !CanPick(touch.position)) return;
    const auto picked = PickingHelper::ProcessPicking(touch.position, [leader](const IActor& actor) { return &actor != leader; }, true);
    // The effect follows only an accepted command: ground that he can't be sent to shows no sign
    // of a walk.
    if (!picked || !picked->groundPos || !leader->ControlSystem().CommandMoveTo(*picked->groundPos)) return;
    BattleEffectUtil::ShowTouchEffect(*picked->groundPos);
}

void AdventureViewContextNew::OnTouchEnd(const CustomInput& touch) {
    WalkTo(touch);
    const Ref<AdventureEntityObject> started = _adventurePickingStartObject;
    // The finger must be lifted over the object it came down on. The exchange clears the flag even
    // when that fails, so nothing is left over for the next touch.
    if (!std::exchange(_isAdventurePicking, false) || !started || PickAdventureObject(touch.position) != started.Get()) return;
    while (!_adventurePickingFilters.empty()) {
        // Filters are asked in the order they were added. A refusal ends the pick and keeps that
        // filter for the next one; a consent removes it, so each filter lets through one pick.
        if (!_adventurePickingFilters.front()(*started)) return;
        _adventurePickingFilters.erase(_adventurePickingFilters.begin());
    }
    GoTo(*started);
}

void AdventureViewContextNew::GoTo(AdventureEntityObject& somebody) {
    // Makes the next UpdateActionButton look for the way onward again, even if the button's type
    // stays the same.
    _pendingRefreshAutoPathFinder = true;
    const Ptr<Entity> entity = somebody.Entity().shared_from_this();
    const auto [quest, behavior] = AdventureAutoPathFinder::GetEntityRelatedQuestInfo(*entity);
    UISpecialQuestAutoRunManager* runner = UISpecialQuestAutoRunManager::Instance();
    if (runner && SpecialQuestManager::Instance()->LeadsAwayFromAutoRun(quest)) runner->StopByPlayer();
    const IActor* leader = Stage::PlayerActor();
    // Someone in reach is dealt with on the spot, unless PlaceBeside reports him hidden from where
    // the leader stands. In that case, or out of reach, path finding leads there first.
    if (somebody.IsSensored() && !(leader && PlaceBeside::Hides(leader->Position(), somebody.Object().Position()))) {
        OnClickActionButtonWithTarget(&somebody);
        return;
    }
    if (!quest) return AdventureAutoPathFinder::StartFindingWithEntity(entity, &somebody, HasAction(somebody), false, nullptr);
    // The chase is tried when the path finder calls back, whatever result it passes. The lambda
    // copies the quest's pointer, since the local names are gone by then.
    AdventureAutoPathFinder::StartFindingWithQuestEx(*quest, entity, &somebody, behavior, false,
                                                     [quest = quest](bool) { QuestChaseManager::Instance().TryToChaseQuest(quest); });
}

/// Whoever walks off has thought better of it.
void AdventureViewContextNew::CheckControlActorMoving() {
    const IActor* leader = Stage::PlayerActor();
    const bool moves = leader && leader->AnimationSystem().IsMoving();
    // Acts only on the step from standing to moving. The exchange records the new state in every
    // call, so a walk already under way doesn't cancel a pick or a gathering again and again.
    if (std::exchange(_isControlActorMoving, moves) || !moves) return;
    CancelPicking();
    if (gatheringState) gatheringState->Cancel();
}

// ---- the other buttons ----

void AdventureViewContextNew::ShowQuickMenu() {
    if (UISpecialQuestAutoRunManager::Instance()) return UIAlert::Refuse("ui.field.listruns");  // it leads away from the list
    UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, false);
}
void AdventureViewContextNew::ShowMap() {
    if (mapView) mapView->Show();
}
void AdventureViewContextNew::OnClickQuestChase() { UIQuestChasePopup::Show(); }

}  // namespace game
