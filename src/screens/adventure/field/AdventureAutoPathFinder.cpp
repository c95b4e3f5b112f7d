/*
 * Leads the party's leader to an entity by itself, if need be through portals of the same field or
 * by changing the area. Quests and entities are first turned into a target entity with a
 * behaviour; TryStartFinding then plans the route and launches a finder object, whose Step runs
 * once a frame along _entities. All finders share currentSession: a launch raises it, and so does
 * stopping the current trip, so an older finder notices that its own number is outdated and ends
 * without disturbing the newer one. A trip to another area ends on arrival there.
 */
#include "screens/adventure/field/AdventureAutoPathFinder.h"

#include <algorithm>
#include <limits>

#include "account/adventure/AdventureCoreUtil.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/TouchManager.h"
#include "engine/app/Application.h"
#include "engine/input/DoubleClick.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/field/AdventureCharacter.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureField.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "screens/adventure/field/PlaceBeside.h"
#include "sound/BackgroundSoundManager.h"

namespace game {

MEMBERS(AdventureAutoPathFinder)

namespace {

using Finder = AdventureAutoPathFinder;
using Somebody = AdventureEntityObject;

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }
// Taken from the play context and not from an actor, so it needs no leader on the stage. The
// height is left at 0.
Vec3 PartyPlace() {
    const PlayContext& party = Story().PlayContext();
    return {party.CurrentPositionX(), 0, party.CurrentPositionZ()};
}

// One slot is enough, as just the first runnable behaviour is wanted. Null if there is none.
const EntityBehaviorData* ActionOf(const Entity& entity) {
    const EntityBehaviorData* buffer[1] = {};
    return entity.GetRunnableBehaviorsWithActionButtonNonAlloc(buffer) > 0 ? buffer[0] : nullptr;
}

// The length of the way on foot, or nothing. A path that gets only part of the way counts as none.
// Corners (0,0,0), (3,0,4) and (3,0,10) give 5 + 6 = 11.
std::optional<float> Walk(Vec3 from, Vec3 to) {
    NavPath path;
    if (!PathFinder::CalculatePath(from, to, path) || path.status != NavPathStatus::Complete) return {};
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); ++i) length += Length(path.corners[i] - path.corners[i - 1]);
    return length;
}

// ---- portals within the field ----

struct Portal {
    int32_t entityId;
    const EntityBehaviorData* behavior;
    // Where the portal itself stands, and where the entity stands that its action refers to.
    Vec3 from, to;
};
// At most one portal for each entity: the first teleport action whose target is found in this
// field. Teleports that lead to something not found here are passed over.
std::vector<Portal> PortalsHere() {
    std::vector<Portal> portals;
    Somebody::ForEachEntityObject([&](const Somebody& object) {
        const Entity& entity = object.Entity();
        if (entity.Data().type == EntityType::SpecialQuest) return;
        for (const EntityBehaviorData& behavior : entity.Data().behaviors)
            for (const EntityActionData& action : behavior.actions) {
                const Somebody* target =
                    action.type == EntityActionType::Teleport ? Somebody::FindEntityObjectById(action.refEntityId) : nullptr;
                if (!target) continue;
                portals.push_back({entity.EntityId(), &behavior, object.Object().Position(), target->Object().Position()});
                // Leaves the lambda, and so goes on with the next entity.
                return;
            }
    });
    return portals;
}

/// The shortest way through portals, each used once.
void Search(const std::vector<Portal>& portals, Vec3 from, Vec3 target, std::vector<const Portal*>& taken, float walked,
            std::optional<Finder::Route>& best) {
    // Going on can't shorten a way, so a branch already as long as the best one is dropped.
    if (best && walked >= best->distance) return;
    // On foot from here to the target. With 4 walked and 5 left, a best of 10 is replaced by 9.
    if (const auto rest = Walk(from, target); rest && (!best || walked + *rest < best->distance)) {
        best = Finder::Route{{}, walked + *rest};
        for (const Portal* portal : taken) best->portals.push_back({portal->entityId, portal->behavior});
    }
    for (const Portal& portal : portals) {
        // Portals are told apart by their address, so the vector must not change during the
        // search.
        if (std::ranges::find(taken, &portal) != taken.end()) continue;
        const auto leg = Walk(from, portal.from);
        if (!leg) continue;
        taken.push_back(&portal);
        // The jump itself costs nothing: the walk goes on from the portal's far end with only the
        // leg to it added. Taking the portal off again afterwards frees it for other branches.
        Search(portals, portal.to, target, taken, walked + *leg, best);
        taken.pop_back();
    }
}

/// Of a place in another field, as one reckons who can't see it.
float DistanceToArea(int32_t area) {
    // Rough figures for comparing targets. From theme 2, local 0, to theme 4, local 1, it is 2 *
    // 10000 + 2500 = 22500. Within one theme it is 5000 between two side areas and 2500 otherwise.
    constexpr float Side = 2500, SideToSide = 5000, Field = 10000;
    using Util = AdventureCoreUtil;
    const int32_t here = Story().PlayContext().CurrentAreaId();
    const bool isSide = Util::GetAreaLocal(area) != 0, isHereSide = Util::GetAreaLocal(here) != 0;
    const int32_t themes = std::abs(Util::GetAreaTheme(area) - Util::GetAreaTheme(here));
    if (themes == 0) return isSide && isHereSide ? SideToSide : Side;
    return float(themes) * Field + Side * float(int(isSide) + int(isHereSide));
}

}  // namespace

bool Finder::HasPortals() { return !PortalsHere().empty(); }

// A direct way on foot wins even where a portal would be shorter, and its route has no portals.
// Nothing comes back if the target can't be reached at all.
std::optional<Finder::Route> Finder::GetRouteEntities(Vec3 source, Vec3 target) {
    // The qualifier is needed, since the member Walk would hide the free function.
    if (const auto length = game::Walk(source, target)) return Route{{}, *length};
    std::optional<Route> best;
    std::vector<const Portal*> taken;
    // The temporary list lives until Search returns, long enough for the pointers in taken; best
    // holds ids and behaviours instead of those pointers.
    Search(PortalsHere(), source, target, taken, 0, best);
    return best;
}

// ---- where quests lead ----

Finder::QuestTarget Finder::GetNearestSubQuestObjectiveTargetContext(game::Quest& quest) {
    // Stays empty when no objective in progress points to a dynamic entity that can be reached.
    QuestTarget nearest;
    float least = std::numeric_limits<float>::max();
    const Vec3 from = PartyPlace();
    quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                [&](const QuestObjectiveTargetContext& context) {
        if (context.targetData->type != QuestObjectiveTargetData_Type::DynamicEntity) return;
        const QuestObjectiveTargetData& place = *context.targetData;
        const bool isHere = place.areaId == Story().PlayContext().CurrentAreaId();
        Somebody* object = isHere ? Somebody::FindEntityObjectById(context.dynamicEntityId) : nullptr;
        const auto route = object ? GetRouteEntities(from, object->Object().Position()) : std::nullopt;
        // An estimate for another area, a straight line where the entity has no object in the
        // field yet, and the real route otherwise.
        const float distance = !isHere   ? DistanceToArea(place.areaId)
                               : !object ? MathHelper::Distance2D(from, {place.x, 0, place.z})
                               : route   ? route->distance
                                         : std::numeric_limits<float>::max();
        // A target without a route has the greatest float as its distance and is dropped here. Of
        // two equally near ones the first stays.
        if (distance >= least) return;
        least = distance;
        nearest = {Story().EntityManager().GetEntityById(context.dynamicEntityId), context, object, nullptr};
    });
    return nearest;
}

Finder::QuestTarget Finder::GetQuestRelatedEntityInfo(game::Quest& quest) {
    if (quest.GetState() == QuestStateType::InProgress) {
        QuestTarget target = GetNearestSubQuestObjectiveTargetContext(quest);
        target.behavior = target.entity ? ActionOf(*target.entity) : nullptr;
        if (target.behavior) return target;
        // The context is kept without an entity, so that Place can still tell where the objective
        // lies, though nothing there can be set off.
        return {nullptr, target.context, nullptr, nullptr};
    }
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest)) {
        const EntityBehaviorData* buffer[1] = {};
        // Takes the first entity whose progressive quest is this very one, with the behaviour that
        // the call wrote to the buffer.
        if (relation.entity->GetProgressiveQuest(true, buffer) == &quest)
            return {relation.entity, {}, Somebody::FindEntityObjectById(relation.entity->EntityId()), buffer[0]};
    }
    return {};
}

// Goes further than GetQuestRelatedEntityInfo for a quest that isn't in progress: an entity also
// counts if one of its runnable behaviours contains the action that ties it to the quest.
Finder::QuestTarget Finder::WhereTo(game::Quest& quest) {
    constexpr size_t Most = 16;  // things that one has on his mind
    QuestTarget next = GetQuestRelatedEntityInfo(quest);
    if (next.entity || quest.GetState() == QuestStateType::InProgress) return next;
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest)) {
        const EntityBehaviorData* waiting[Most] = {};
        const int32_t count = relation.entity->GetRunnableBehaviorsWithActionButtonNonAlloc(waiting);
        // Actions are compared by address. The match shows that the entity matters to the quest;
        // the behaviour handed back is the first runnable one.
        for (int32_t i = 0; i < count; ++i)
            if (std::ranges::any_of(waiting[i]->actions, [&](const EntityActionData& action) { return &action == relation.actionData; }))
                return {relation.entity, {}, Somebody::FindEntityObjectById(relation.entity->EntityId()), waiting[0]};
    }
    return next;
}

Ptr<const EntityLocationData> Finder::QuestTarget::Place() const {
    // An objective's own place goes before that of the entity. Null if there is neither.
    if (!context) return entity ? entity->DesiredLocationData() : nullptr;
    const QuestObjectiveTargetData& wanted = *context->targetData;
    const auto place = std::make_shared<EntityLocationData>();
    place->areaId = wanted.areaId;
    place->x = wanted.x, place->z = wanted.z, place->rot = wanted.rot;
    return place;
}

// A quest that the entity moves on goes first. After that, a repeat entity is judged by its battle
// entry alone and never by its dynamic context.
Finder::QuestOfEntity Finder::GetEntityRelatedQuestInfo(const Entity& entity) {
    const EntityBehaviorData* buffer[1] = {};
    if (game::Quest* quest = entity.GetProgressiveQuest(true, buffer)) return {quest, buffer[0]};
    if (entity.IsRepeat()) {
        const EntityAndQuestRelation* battle = entity.GetRelationWithAction(EntityActionType::ShowAdventureEntryPopup);
        return battle ? QuestOfEntity{battle->quest, ActionOf(entity)} : QuestOfEntity();
    }
    const QuestObjectiveTargetContext* target = entity.DynamicContext();
    // A dynamic target with nothing to set off counts as having no quest.
    const EntityBehaviorData* behavior = target ? ActionOf(entity) : nullptr;
    return behavior ? QuestOfEntity{target->quest, behavior} : QuestOfEntity();
}

// The entity that offers the quest which the target belongs to. Null if the target isn't a dynamic
// one or no entity offers it.
Ptr<Entity> Finder::GetSubQuestHostEntity(const Entity& target) {
    const QuestObjectiveTargetContext* context = target.DynamicContext();
    if (!context) return nullptr;
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(*context->quest))
        if (relation.actionData->type == EntityActionType::ShowQuestAcceptancePopup) return relation.entity;
    return nullptr;
}

// ---- setting out ----

void Finder::StartFindingWithQuest(game::Quest& quest, bool forceMoveArea, Answer started) {
    // For a quest in progress whose nearest target has no runnable behaviour, the entity is null
    // and the answer is false.
    const QuestTarget target = GetQuestRelatedEntityInfo(quest);
    if (target.entity)
        StartFindingWithQuestEx(quest, target.entity, target.entityObject, target.behavior, forceMoveArea, std::move(started));
    else if (started) started(false);
}
void Finder::StartFindingWithQuestEx(game::Quest& quest, const Ptr<Entity>& entity, Somebody* object, const EntityBehaviorData* behavior,
                                     bool forceMoveArea, Answer started) {
    const bool isMain = &quest.Group() == Story().QuestManager().GetMainQuestGroup();
    // The final behaviour is to be started only if the entity has something runnable now;
    // otherwise getting there is enough.
    TryStartFinding(isMain ? TargetType::MainQuest : TargetType::SubQuest, &quest, entity, object, behavior, ActionOf(*entity) != nullptr,
                    forceMoveArea, std::move(started));
}
void Finder::StartFindingWithEntity(const Ptr<Entity>& entity, Somebody* object, bool startBehavior, bool forceMoveArea, Answer started) {
    TryStartFinding(TargetType::Entity, nullptr, entity, object, ActionOf(*entity), startBehavior, forceMoveArea, std::move(started));
}

// The answer tells whether a trip has begun, not whether it gets to its goal. It is false without
// a location or a route, or when the player declines to change the area.
void Finder::TryStartFinding(TargetType type, game::Quest* quest, const Ptr<Entity>& entity, Somebody* object,
                             const EntityBehaviorData* behavior, bool startBehavior, bool forceMoveArea, Answer started) {
    const auto tell = [started](bool found) {
        if (started) started(found);
    };
    Ptr<const EntityLocationData> location = entity->DesiredLocationData();
    if (!location) return tell(false);
    // A dynamic entity is sought at the place of its objective; a repeat entity keeps its own.
    if (const QuestObjectiveTargetContext* target = entity->IsRepeat() ? nullptr : entity->DynamicContext())
        location = location->CloneForObjectiveTargetData(*target->targetData);

    const bool isHere = location->areaId == Story().PlayContext().CurrentAreaId();
    // The object's present position is better than the planned one. For another area the route is
    // left empty, since portals can be looked up only in the field that is shown.
    const auto route =
        isHere ? GetRouteEntities(PartyPlace(), object ? object->Object().Position() : Vec3{location->x, 0, location->z}) : Route();
    if (!route) return tell(false);
    // Captures copies, as the popup may answer after this call has returned.
    const auto launch = [=, kept = Ref<Somebody>(object)] {
        World& world = Application::Instance()->GetWorld();
        GameObject& root = world.Create("~AdventureAutoPathFinder~");
        world.Keep(root);
        Finder& finder = root.Add<Finder>();
        finder._quest = quest;
        for (const RouteEntity& portal : route->portals) {
            finder._entities.push_back(Story().EntityManager().GetEntityById(portal.entityId));
            finder._behaviorDatas.push_back(portal.behavior);
        }
        // The goal comes after the portals, and both lists run in step: with two portals it stands
        // at index 2.
        finder._entities.push_back(entity);
        finder._behaviorDatas.push_back(behavior);
        finder._finalEntityObject = kept;
        finder._startFinalBehavior = startBehavior;
        // Outdates a finder that is still on its way; its next Step sees the difference and stops.
        finder._session = ++*currentSession;
        *findingType = type;
        lastFinder = &finder;
        tell(true);
    };
    if (isHere) return launch();
    const auto goThere = [=](UIPopupResult answer) {
        if (answer != UIPopupResult::Yes) return tell(false);
        *isMovingArea = true;
        // The flag is already set here, so that the new finder's Walk waits instead of stepping
        // through the old field.
        launch();
        MoveToArea(*location, [] {
            *isMovingArea = false;
            // MoveToArea puts the party right before the goal, so the trip ends with success and
            // nothing is left to walk.
            if (lastFinder) lastFinder->Stop(true);
        });
    };
    if (forceMoveArea) goThere(UIPopupResult::Yes);
    else AdventureEntityActionHandler::ShowTeleportPopup(location->areaId, goThere);
}

// ---- on the way ----

AdventureEntityObject* Finder::CurrEntitiyObject() const {
    // After the goal's behaviour has been started the index is past the end, and there is no
    // current object any more.
    if (_entityIndex >= _entities.size()) return nullptr;
    const bool isLast = _entityIndex + 1 == _entities.size();
    // Portals are looked up by id at each call. The goal uses the object given at the start, if
    // there is one.
    return isLast && _finalEntityObject ? _finalEntityObject.Get() : Somebody::FindEntityObjectById(_entities[_entityIndex]->EntityId());
}

bool Finder::HasJustBegun() { return IsFinding() && World::Here().Clock().unscaledTime - *begunAt < DoubleClick; }

void Finder::OnStart() {
    *begunAt = GetWorld().Clock().unscaledTime;
    // A touch ends the trip, except shortly after the start, when it may be the second half of a
    // double click, and except where the field keeps the way going.
    TouchManager::Instance().TouchStart.Add(this, [this](const CustomInput& touch) {
        if (!HasJustBegun() && !AdventureField::KeepsWay(touch.position)) Stop(false);
    });
    GetWorld().Start(*this, Walk());
}

Routine Finder::Walk() {
    co_await Until([] { return !*isMovingArea && AdventureField::Current(); });
    // The trip may have been stopped during the wait, as it is on arrival in another area.
    if (_ended) co_return;
    // Added only after the wait, so behaviours that run during a change of area neither advance
    // nor end the trip.
    Story().OnRunBehaviorActions.Add(this,
                                     [this](const Entity& entity, const EntityBehaviorData& behavior) { OnRunBehavior(entity, behavior); });
    while (Step()) co_await NextFrame();
}

// True asks for another call in the next frame, false means that the trip is over. The loop goes
// round within one frame only after it has set off a behaviour.
bool Finder::Step() {
    constexpr float There = 0.775f;
    AdventureField* field = AdventureField::Current();
    while (!_ended) {
        Somebody* object = CurrEntitiyObject();
        IActor* leader = Stage::PlayerActor();
        // A newer trip, a vanished goal or a missing field or leader ends this one. So does having
        // set off the last behaviour, as there is no current object then.
        if (_session != *currentSession || !object || !field || !leader) break;
        // With nothing to start at the goal, being close is enough; otherwise the goal has to be
        // sensored, so that its button can be used.
        const bool endsHere = _entityIndex + 1 >= _entities.size() && !_startFinalBehavior;
        if (endsHere && (object->IsSensored() || MathHelper::Distance2D(leader->Position(), object->Object().Position()) < There)) {
            Stop(true);
            return false;
        }
        if (!object->IsSensored()) {
            // No new command during the camera walk of a teleport, but the trip goes on.
            if (AdventureEntityActionHandler::IsInTeleportCameraWalk()) return true;
            leader->AISystem().SetEnabled(true);
            // Given again in each frame, so the leader follows a goal that moves.
            leader->ControlSystem().CommandMoveTo(object->Object().Position());
            KeepPace(MathHelper::Distance2D(leader->Position(), object->Object().Position()));
            return true;
        }
        // Within reach but with nothing runnable, a portal or goal can't be used, and the trip
        // fails.
        if (!ActionOf(object->Entity())) break;
        if (_entityIndex + 1 >= _entities.size() && !StandsInSight(*leader, *object)) return true;
        // Raised before the click: if the click runs the behaviour at once, OnRunBehavior sets the
        // index to the same value. Raised afterwards, it would go from 0 to 2 and skip an entity.
        ++_entityIndex;
        field->OnClickActionButtonWithTarget(object);
    }
    Stop(false);
    return false;
}

// Applies to the whole party and not just the leader, so that nobody is left behind. Members that
// aren't AdventureCharacter are passed over.
static void SetPace(float times) {
    if (const ActorGroup* party = Stage::PlayerGroup())
        for (const auto& member : party->Actors())
            if (auto* hero = dynamic_cast<AdventureCharacter*>(member.Get())) hero->SetPace(times);
}
// The distance is that to the next stop, so the party slows down before portals too. Pace falls
// twice as fast as it rises: with a delta of 0.05 the step is 0.1, so 1 rises to 1.1 on the way to
// 1.6, and 2.6 drops to 2.4 on the way to 1.
void Finder::KeepPace(float left) {
    constexpr float Long = 7, Near = 2.5f, Run = 1.6f, Rush = 2.6f, Change = 2;  // of pace in a second
    const float wanted = _hurries && left > Near ? Rush : left > Long ? Run : 1, step = Change * GetWorld().Clock().delta;
    _pace += std::clamp(wanted - _pace, -2 * step, step);
    SetPace(_pace);
}
// Holds for the present trip, as each one has a finder of its own.
void Finder::Hurry() {
    if (lastFinder) lastFinder->_hurries = true;
}

// True when the goal's behaviour may start. While it is false, the leader is being sent to a place
// from which he doesn't hide the goal.
bool Finder::StandsInSight(IActor& leader, const Somebody& goal) {
    constexpr float Near = 0.3f;
    const Vec3 there = goal.Object().Position();
    _patience -= GetWorld().Clock().delta;
    // The time for this is limited, so a place that can't be reached doesn't hold up the trip for
    // good.
    if (_patience <= 0) return true;
    if (!_beside) {
        if (!PlaceBeside::Hides(leader.Position(), there)) return true;
        const auto found = PlaceBeside::Find(there, leader.Position());
        // Chosen once and then kept. If no place is found, it is where the leader stands, and the
        // distance test below passes at once.
        _beside = found ? found->place : leader.Position();
    }
    if (MathHelper::Distance2D(leader.Position(), *_beside) < Near) return true;
    leader.AISystem().SetEnabled(true);
    leader.ControlSystem().CommandMoveTo(*_beside);
    return false;
}

/// The way's own behaviours lead on; whatever else the field waits for ends it.
void Finder::OnRunBehavior(const Entity& entity, const EntityBehaviorData& behavior) {
    // Entity and behaviour must both match by address. Taking the greater index means that the
    // trip never goes back: if the second portal runs while the index is 0, it becomes 2.
    for (size_t i = 0; i < _entities.size(); ++i)
        if (_entities[i].get() == &entity && _behaviorDatas[i] == &behavior) {
            _entityIndex = std::max(_entityIndex, i + 1);
            return;
        }
    if (AdventureCoreUtil::BehaviorContainsExclusiveAction(&behavior)) StopFinding();
}

void Finder::Stop(bool result) {
    // Only the first call has an effect, even if the callback below calls Stop again.
    if (std::exchange(_ended, true)) return;
    // A finder that has been replaced leaves type, pace, leader and field alone, since they now
    // belong to the newer trip.
    const bool wasCurrent = _session == *currentSession;
    if (wasCurrent) {
        ++*currentSession;
        *findingType = TargetType::None;
    }
    if (wasCurrent) SetPace(1);
    if (IActor* leader = wasCurrent ? Stage::PlayerActor() : nullptr) {
        leader->ControlSystem().DeleteAllCommand();
        leader->ActionSystem().Stop();
    }
    // Told after session, type, pace and commands have been set back, so a trip begun from within
    // the callback isn't undone here.
    if (const Answer told = std::exchange(_endCallback, nullptr)) told(result);
    Object().Destroy();
    AdventureField* field = wasCurrent ? AdventureField::Current() : nullptr;
    if (field) field->OnAutoPathFindingStop();
}
void Finder::StopFinding() {
    if (lastFinder) lastFinder->Stop(false);
    *findingType = TargetType::None;
}

// Clears the moving flag too; if it stayed set, later finders would wait in Walk without taking a
// step.
void Finder::EndStory() {
    StopFinding();
    *isMovingArea = false;
}

// ---- into another field ----

Finder::Place Finder::AdjustTeleportPositionAndRotation(Place place) {
    // One unit in front of the place and turned to face it: (5, 2) with rotation 0 becomes (5, 3)
    // with 180. The angle isn't wrapped, so 270 becomes 450.
    const Vec3 ahead = MathHelper::RotateVector({0, 0, 1}, place.rot);
    return {place.x + ahead.x, place.z + ahead.z, place.rot + 180};
}

// Takes the location of the thing to be visited and moves the party in front of it; the other
// overload uses its coordinates as they are.
void Finder::MoveToArea(const EntityLocationData& location, Func<void()> done, List<ViewStackUpdater>* edits) {
    const Place place = AdjustTeleportPositionAndRotation({location.x, location.z, location.rot});
    MoveToArea(location.areaId, place.x, place.z, place.rot, std::move(done), edits);
}

/// From now on the party is there, whatever the scene still shows.
static Ptr<AdventureViewParam> Leave(int32_t areaId, Finder::Place place) {
    if (AdventureField* field = AdventureField::Current()) field->SetContextWasted();
    PlayContext& party = Story().PlayContext();
    party.SetCurrentAreaId(areaId);
    party.SetCurrentPosition(place.x, place.z);
    party.SetCurrentRotation(place.rot);
    BackgroundSoundManager::Instance().BeforeMoveAdventureArea();
    const auto param = std::make_shared<AdventureViewParam>();
    param->isMovingArea = true;
    return param;
}
/// While a view loads, nobody can go anywhere.
static Routine Move(int32_t areaId, Finder::Place place, Func<void()> done) {
    ViewLoader& views = ViewLoader::Instance();
    co_await Until([&views] { return !views.IsLoading(); });
    // Asked after the wait, as the view may have changed meanwhile. If no field is shown any more,
    // the party stays where it was, but done is still called, so that a caller waiting for it can
    // go on.
    if (AdventureField::Current()) views.ChangeCurrent(ViewType::AdventureView, Leave(areaId, place), nullptr, std::move(done));
    else if (done) done();
}
// With edits the play context changes at once, the view change goes into the caller's list and
// done isn't called. Without them both wait until no view is loading.
void Finder::MoveToArea(int32_t areaId, float x, float z, float rot, Func<void()> done, List<ViewStackUpdater>* edits) {
    if (edits) edits->push_back(ViewStackUpdaterCreator::ChangeCurrent(ViewType::AdventureView, Leave(areaId, {x, z, rot})));
    else Application::Instance()->GetWorld().Start(Move(areaId, {x, z, rot}, std::move(done)));
}

}  // namespace game
