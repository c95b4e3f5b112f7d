/*
 * Gives an entity its body on the field: height, prefab, animation, timer, the turning towards
 * somebody and the mark over its head. Init enters the object in a shared list that is searched by
 * entity id, and a second list holds the ids of those whose sensor was entered; an object has to
 * leave both when it goes. Sensor and action button pass events to the entity, and the object
 * counts as busy while the behaviour they start is running. When one object replaces another of
 * the same entity, TakeOver carries the state across.
 */
#include "screens/adventure/field/AdventureEntityObject.h"

#include <algorithm>
#include <limits>

#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "content/PrefabLoader.h"
#include "core/MersenneTwister.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureEntitySensor.h"
#include "screens/adventure/field/AdventureEntitySound.h"
#include "screens/adventure/field/AdventureGlobalController.h"
#include "screens/adventure/field/UIHeadMark.h"

namespace game {

MEMBERS(AdventureEntityObject)
MEMBERS(AdventureEntityPrefab, height, burns)

// ---- all of them ----

AdventureEntityObject* AdventureEntityObject::FindEntityObjectById(int32_t entityId) {
    // The list may hold references whose object is gone, hence the check before the id is read.
    for (const auto& object : *objects)
        if (object && object->EntityId() == entityId) return object.Get();
    return nullptr;
}

// Ids without a present object are passed over, and so is whoever the filter rejects. Of two at
// the same distance the one earlier in the list wins, for an equal distance doesn't replace it.
// Null when nobody is left.
AdventureEntityObject* AdventureEntityObject::GetNearestSensoredEntityObjectFrom(Vec3 origin,
                                                                                 bool (*filter)(const AdventureEntityObject&)) {
    AdventureEntityObject* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const int32_t id : *sensoredList) {
        AdventureEntityObject* object = FindEntityObjectById(id);
        if (!object || !filter(*object)) continue;
        const float distance = MathHelper::Distance2D(origin, object->Object().Position());
        if (distance >= least) continue;
        least = distance;
        nearest = object;
    }
    return nearest;
}

void AdventureEntityObject::Init(const Ptr<game::Entity>& entity, const EntityAppearanceData& appearance) {
    _entity = entity;
    _appearanceData = &appearance;
    // Throws out dead references and the former object of the same entity, so that a search by id
    // finds this one and not its predecessor.
    std::erase_if(*objects, [&](const auto& other) { return !other || other->EntityId() == EntityId(); });
    objects->push_back(this);
    // 0 means that no scale was given. The factor multiplies the present scale, so a second Init
    // on the same object would scale it once more.
    if (appearance.scale != 0) Object().SetLocalScale(Object().LocalScale() * appearance.scale);
    UpdateHeight();
}

void AdventureEntityObject::Detach() {
    // The list of touched ids knows entities and not objects. An old object that erased the id now
    // would take its successor out of the player's reach.
    if (!IsRegistered()) return;  // a successor has taken its place
    std::erase_if(*objects, [this](const auto& object) { return object.Get() == this; });
    std::erase(*sensoredList, EntityId());
}

IActor* AdventureEntityObject::GetActor() const { return Object().Get<IActor>(); }
AdventureEntitySensor* AdventureEntityObject::GetSensor() const { return _sensor.Get(); }
void AdventureEntityObject::SetSensor(AdventureEntitySensor* sensor) { _sensor = sensor; }

// ---- how it stands ----

float AdventureEntityObject::GetActorHeight(const IActor* actor) {
    constexpr float Unknown = 2, Over = 0.2f, Lying = 0.25f, Down = 0.8f;
    if (!actor) return Unknown;
    const float height = actor->Height() + Over;
    const IAnimationSystem& animation = actor->AnimationSystem();
    // A state that is about to begin counts before the present one, so the height fits the pose
    // the actor is going into. A height of 1.8 gives 2.0 upright, 1.6 in Down1 and 0.5 in Die1.
    const AnimationStateType next = animation.NextState(), state = next == AnimationStateType::None ? animation.CurState() : next;
    return state == AnimationStateType::Die1 ? height * Lying : state == AnimationStateType::Down1 ? height * Down : height;
}

bool AdventureEntityObject::HasRealBody() const { return _appearanceData->type != EntityAppearanceData_Type::Empty || _prefab; }

bool AdventureEntityObject::Burns() const { return _prefab && _prefab->burns; }

// Later sources override earlier ones: the kind of appearance, times its scale, then the prefab's
// height, then a height in the data. A MissionSpot of scale 1.5 has 3; a prefab of 1.2 makes that
// 1.2, unscaled; a height of 2.5 in the data beats both.
void AdventureEntityObject::UpdateHeight() {
    using enum EntityAppearanceData_Type;
    _height = AdventureCoreExtension::IsCharacterBased(_appearanceData->type) ? GetActorHeight(GetActor())
              : _appearanceData->type == MissionSpot                          ? 2
                                                                              : 0.5f;
    if (_appearanceData->scale != 0) _height *= _appearanceData->scale;
    // Must run before _prefab is read, for it may exchange the prefab or take it away.
    AttachPrefab();
    if (_prefab) _height = _prefab->height;
    // A height of about 0 means none was given, and the value found so far stays.
    if (std::abs(_appearanceData->height) > 0.00001f) _height = _appearanceData->height;
}

void AdventureEntityObject::AttachPrefab() {
    const EntityAppearanceData* wanted = _entity->DesiredAppearanceData();
    const String name = wanted ? wanted->prefabName : String();
    // The made object bears the full wanted name, part included. An unchanged wish therefore ends
    // here, and a change of part alone builds the prefab anew.
    if (_prefab && _prefab->Object().Name() == name) return;
    if (_prefab) _prefab->Object().Destroy();
    _prefab = nullptr;
    if (name.empty()) return;
    // What follows the last dot names a part: "Camp.Fire" loads "Prefab/Adventure/Camp" and shows
    // its child "Fire". Without a dot the whole name is the path and no part is asked for.
    const std::string_view text = name.View(), kind = text.substr(0, text.rfind('.'));
    const Ptr<const Template> prefab = PrefabLoader::Load("Prefab/Adventure/" + String(kind));
    GameObject* made = prefab ? &prefab->Instantiate(GetWorld()) : nullptr;
    if (!made) return;
    made->SetParent(&Object(), true);
    made->SetName(name);
    _prefab = made->Get<AdventureEntityPrefab>();
    // A template that lacks the component is of no use here. The copy is destroyed and _prefab
    // stays null, so the next call tries again.
    if (!_prefab) return made->Destroy();
    _prefab->ShowPart(kind.size() < text.size() ? text.substr(kind.size() + 1) : "");
}

void AdventureEntityPrefab::ShowPart(std::string_view name) {
    const auto& parts = Object().Children();
    const bool isKnown = std::ranges::any_of(parts, [&](const auto& part) { return part->Name() == name; });
    // With fewer than two children there is nothing to choose between, and the front() below needs
    // at least one. A name that no child bears shows the first child.
    if (parts.size() < 2) return;
    for (const auto& part : parts) part->SetActive(isKnown ? part->Name() == name : part == parts.front());
}

void AdventureEntityObject::SetAnimationData(const EntityAnimationData* data) {
    if (_animationData == data) return;
    // The listener of a forced loop holds the old state and would drag the actor back to it, so it
    // goes before the new data is played. The height is measured afresh at the end, since a lying
    // pose is lower.
    if (IActor* actor = GetActor()) actor->Events().AnimationStateChanged.RemoveAllOf(this);
    _animationData = data;
    PlayAnimation();
    UpdateHeight();
}
void AdventureEntityObject::PlayAnimation() {
    IActor* actor = GetActor();
    if (!actor || !_animationData || _animationData->animName.empty()) return;
    IAnimationSystem& animation = actor->AnimationSystem();
    AnimationStateType state = AnimationStateUtility::Parse(_animationData->animName.View());
    // A figure that lacks the wanted state falls back to NStay1, or else to Stay1. The choice of
    // normal or battle stance below goes by the state that was found, not by the one in the data.
    if (!actor->HasState(state))
        state = actor->HasState(AnimationStateType::NStay1) ? AnimationStateType::NStay1 : AnimationStateType::Stay1;
    animation.SetNormalState(AnimationStateUtility::IsNormalState(state) ? AnimationNormalState::Normal : AnimationNormalState::Battle);
    animation.SetBool("isDown", state == AnimationStateType::Down1);
    animation.ResetState(state, _animationData->animTime);
    // A speed of 0 or less leaves the multiplier as it was.
    if (_animationData->animSpeed > 0) animation.SetSpeedMultiplier(_animationData->animSpeed);
    if (!_animationData->forceLoop) return;
    actor->Events().AnimationStateChanged.RemoveAllOf(this);
    // Whenever the actor turns to another state it is sent back to this one from the start. The
    // comparison is needed because the reset changes the state itself: without it each reset could
    // call for the next.
    actor->Events().AnimationStateChanged.Add(this, [state](IActor& who, AnimationStateType, AnimationStateType next) {
        if (next != state) who.AnimationSystem().ResetState(state, 0);
    });
}

// With delays of 3 and 7, a random number of 0.5 gives 5 seconds. No timer gives 0, which OnUpdate
// takes as not running.
static float Draw(const EntityTimerData* timer) {
    return timer ? timer->minDelay + MersenneTwister::Instance().NextFloat() * (timer->maxDelay - timer->minDelay) : 0;
}
void AdventureEntityObject::SetTimerData(const EntityTimerData* data) {
    // The same data given again doesn't start the wait anew.
    if (_timerData == data) return;
    _timerData = data;
    _timerRemained = Draw(data);
}

// ---- the party beside it ----

/// The entity's present object: another one may have taken the place of the one that was touched.
static void SetBusy(int32_t entityId, bool busy) {
    if (AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(entityId)) object->SetIsBusy(busy);
}

void AdventureEntityObject::TryRunBehaviorWithEntityEvent(AdventureEventType type) {
    const int32_t id = EntityId();
    // The callback keeps the id and not the object, because the object may be replaced or gone by
    // the time the behaviour ends.
    auto pending = _entity->RunBehaviorWithEntityEvent(type, [id](IEntityActionHandlerResult) { SetBusy(id, false); }, false);
    if (!pending) return;
    // The entity is held here, as the behaviour may start within the call below and cost this
    // object its life. After that call no member may be touched.
    const Ptr<game::Entity> entity = _entity;
    // Set before the behaviour is handed over. It may end within that call, and a flag set
    // afterwards would never be cleared.
    SetBusy(id, true);
    entity->Manager().OnPendingEntityBehavior(*pending);
    // Refused: nobody will call back.
    if (!pending->consumed && entity->CurrentBehaviorData() != pending->behavior) SetBusy(id, false);
}

void AdventureEntityObject::OnEnterEntitySensor() {
    _isSensored = true;
    // Erased before it is added, so an id stands in the list once, and whoever was entered last
    // stands at the end.
    std::erase(*sensoredList, EntityId());
    sensoredList->push_back(EntityId());
    ProcessLookAt(0, true, false);
    TryRunBehaviorWithEntityEvent(AdventureEventType::OnEnterEntitySensor);
}
void AdventureEntityObject::OnClickEntitySensor() {
    // A click on one that is already touched repeats the event of entering, as if the party had
    // just stepped up to it.
    if (!_isSensored) return;
    ProcessLookAt(0, true, false);
    TryRunBehaviorWithEntityEvent(AdventureEventType::OnEnterEntitySensor);
}
void AdventureEntityObject::OnLeaveEntitySensor() {
    // Cleared before ProcessLookAt, for ReleaseLook doesn't let go of a look while the object
    // still counts as sensored.
    _isSensored = false;
    std::erase(*sensoredList, EntityId());
    ProcessLookAt(0, false, false);
    TryRunBehaviorWithEntityEvent(AdventureEventType::OnLeaveEntitySensor);
}
void AdventureEntityObject::OnClickActionButton() {
    ProcessLookAt(0, true, false);
    TryRunBehaviorWithEntityEvent(AdventureEventType::OnClickActionButton);
}
// Both gathering events go without a callback, so they don't mark the object as busy.
void AdventureEntityObject::OnBeginGathering() { _entity->RunBehaviorWithEntityEvent(AdventureEventType::OnBeginGathering, nullptr, true); }
void AdventureEntityObject::OnEndGathering() { _entity->RunBehaviorWithEntityEvent(AdventureEventType::OnEndGathering, nullptr, true); }

void AdventureEntityObject::TakeOver(const AdventureEntityObject& before) {
    _lookOwnerEntities = before._lookOwnerEntities;
    _isBusy = before._isBusy;
    // Look owners and the busy flag pass over in any case, but being touched needs a sensor.
    // SetSensor and Init must therefore come first.
    if (!before._isSensored || !_sensor) return;
    _isSensored = true;
    std::erase(*sensoredList, EntityId());
    sensoredList->push_back(EntityId());
    _sensor->HintRevivedSensoredObject();
    // The look is taken up again through ProcessLookAt, so the new object's own location data
    // decides whether it may turn.
    if (before._isLooking) ProcessLookAt(before._lookTargetEntityId, true, false);
}

void AdventureEntityObject::FireSoundEvent(AdventureEventForSound evt) const {
    std::vector<AdventureEntitySound*> cues;
    Object().GetAllInChildren(cues);
    for (const AdventureEntitySound* cue : cues)
        if (cue->evt == evt) cue->Launch();
}

// ---- looking at somebody ----

void AdventureEntityObject::LookAt(int32_t targetEntityId, bool activate) {
    // Id 0 stands for the party's leader. If another id has no object, nothing happens; it doesn't
    // turn to the leader instead.
    const AdventureEntityObject* target = targetEntityId ? FindEntityObjectById(targetEntityId) : nullptr;
    const IActor* leader = Stage::PlayerActor();
    IActor* actor = GetActor();
    if (!actor || (targetEntityId ? !target : !leader)) return;
    if (activate) {
        // AI and running action are stopped first, or they could turn the figure away again.
        actor->AISystem().SetEnabled(false);
        actor->ActionSystem().Stop();
        actor->LookAt(target ? target->Object().Position() : leader->Position(), false);
        _isLooking = true;
        _lookTargetEntityId = targetEntityId;
        // Stops the countdown of an earlier look, which would otherwise end this one halfway.
        _lookAtReleaseTimer = 0;
        return;
    }
    // A patrol, or a figure without a location, gets its AI back and goes its own way. The others
    // turn back to the rotation they were placed with; at 0 they look along z.
    if (!_locationData || _locationData->type == EntityLocationData_Type::Patrol) return actor->AISystem().SetEnabled(true);
    actor->LookAt(actor->Position() + MathHelper::RotateVector({0, 0, 1}, _locationData->rot), false);
}

void AdventureEntityObject::ReleaseLook() {
    constexpr float LooksOnFor = 5;
    // Letting go doesn't turn it back at once. OnUpdate counts the 5 seconds down and then calls
    // LookAt(0, false), unless a new look has begun by then.
    if (!_isLooking || IsSensoredByAny()) return;
    _isLooking = false;
    _lookAtReleaseTimer = LooksOnFor;
}

void AdventureEntityObject::ProcessLookAt(int32_t targetEntityId, bool entering, bool byEntityBehaviorAction) {
    // A behaviour's action may turn even a figure with locked rotation, while a touch of the
    // sensor may not.
    const bool mayTurn = byEntityBehaviorAction || (_locationData && !_locationData->lockRot && IsSensoredByAny());
    if (!entering) ReleaseLook();
    else if (mayTurn) LookAt(targetEntityId, true);
    if (!_locationData) return;
    // The companions turn even if this one may not, and their own lock isn't asked. They don't
    // pass the look on, so two that name each other can't call each other without end.
    for (const int32_t id : _locationData->lookAtSyncEntities)
        if (AdventureEntityObject* other = FindEntityObjectById(id)) other->LookSyncOnEntity(EntityId(), targetEntityId, entering);
}
void AdventureEntityObject::LookSyncOnEntity(int32_t ownerEntityId, int32_t targetEntityId, bool entering) {
    // Erased in both cases, so an owner that enters twice is listed once.
    std::erase(_lookOwnerEntities, ownerEntityId);
    if (!entering) return ReleaseLook();
    _lookOwnerEntities.push_back(ownerEntityId);
    LookAt(targetEntityId, true);
}

// ---- the mark over its head ----

AdventureEntityObject::Mark AdventureEntityObject::OwnMark() const {
    // The first that fits wins: the quest's group, a raid boss, the target of an objective, then a
    // talk. For a repeating entity the quest isn't looked up and the buffer stays null, which
    // leaves it neither quest mark nor speech mark.
    const EntityBehaviorData* buffer[1] = {};
    game::Quest* quest = _entity->IsRepeat() ? nullptr : _entity->GetProgressiveQuest(true, buffer);
    // A set of bits, one for each kind of mark to hide. A hidden quest mark doesn't end the
    // search: the cases below still get their turn.
    const int32_t hidden = quest ? quest->Data().hideHeadMarks : 0;
    const auto shows = [hidden](HeadMarkFlag flag) { return (hidden & int32_t(flag)) == 0; };
    if (quest) {
        static constexpr struct {
            HeadMark mark;
            HeadMarkFlag flag;
        } ByGroup[] = {{HeadMark::MainQuest, HeadMarkFlag::MainQuest},
                       {HeadMark::SubQuest, HeadMarkFlag::SubQuest},
                       {HeadMark::ArealQuest, HeadMarkFlag::ArealQuest},
                       {HeadMark::SpecialQuest, HeadMarkFlag::SpecialQuest}};
        // The group's type is the index, so the rows must stand in the order of its values, and a
        // new type needs a row of its own.
        const auto& own = ByGroup[size_t(quest->Group().Data().type)];
        if (shows(own.flag)) return {own.mark, quest};
    }
    if (_appearanceData->type == EntityAppearanceData_Type::RaidBoss) return {HeadMark::RaidBoss, nullptr};
    if (const QuestObjectiveTargetContext* target = _entity->DynamicContext()) {
        const QuestData& data = target->quest->Data();
        const SpecialQuestManager* inn = SpecialQuestManager::Instance();
        const SpecialQuestPackData* pack =
            inn ? inn->GetRunningQuestPackDataWithQuestGroup(target->quest->Group().Data().groupId) : nullptr;
        // Some packs want the player to find the target by himself, so a mark would give it away.
        const bool mustSearch = pack && pack->questPackTrait & int32_t(SpecialQuestPackTrait::NoAutoPathFindTarget);
        const bool isHidden =
            mustSearch || data.hideObjectiveTargetHeadMark || (data.hideHeadMarks & int32_t(HeadMarkFlag::SubQuestTarget));
        // A hidden target ends the search with an empty mark. It doesn't fall through to the
        // speech mark, which would show the place after all.
        return isHidden ? Mark() : Mark{HeadMark::Target, target->quest, target->objectiveData->type};
    }
    if (!buffer[0] || !shows(HeadMarkFlag::Speech)) return {};
    using enum EntityActionSpeechData_PortraitType;
    // One speech with the model, or with neither portrait nor model, is enough. Talks that have
    // just other portrait types get no mark.
    for (const EntityActionData& action : buffer[0]->actions)
        if (action.type == EntityActionType::Speech)
            for (const EntityActionSpeechData& speech : action.speechDatas)
                if (speech.portraitType == Model || speech.portraitType == NoPortraitAndModel) return {HeadMark::Speech, nullptr};
    return {};
}

void AdventureEntityObject::ShowMark(Mark mark) {
    // A late update must not bring back the mark that BeginDestroying has removed.
    if (_inDestroyBehavior) return;
    // The shown mark is built anew only when it changes, but its visibility is set each time,
    // since the busy flag may have changed in between.
    if (mark != _mark) {
        _mark = mark;
        UIHeadMark::Remove(_markShown.Get());
        _markShown = UIHeadMark::Show(*this, mark);
    }
    if (_markShown) _markShown->SetShown(!_isBusy);
}
void AdventureEntityObject::SetIsBusy(bool busy) {
    _isBusy = busy;
    if (_markShown) _markShown->SetShown(!busy);
}

// ---- the frame, and the end ----

void AdventureEntityObject::OnUpdate() {
    const float seconds = GetWorld().Clock().delta;
    // The subtraction stands last in the condition, so the timer rests during an exclusive action
    // and goes on afterwards with what was left. With 0.1 left and a frame of 0.25 it fires, and
    // the 0.15 too much is dropped.
    if (_timerData && _timerRemained > 0 && !AdventureGlobalController::Instance().IsInExclusiveAction() &&
        (_timerRemained -= seconds) <= 0) {
        // Drawn before the event runs, so that the behaviour may set another timer without having
        // its wait overwritten.
        _timerRemained = Draw(_timerData);
        _entity->RunBehaviorWithEntitySelfTimerEvent(AdventureEventType::OnEntityTimer, _timerData->timerId);
    }
    if (!_isLooking && _lookAtReleaseTimer > 0 && (_lookAtReleaseTimer -= seconds) <= 0) {
        _lookAtReleaseTimer = 0;
        LookAt(0, false);
    }
}

// The body stays while its last behaviour runs and can still be found by id, but it leaves the
// touched ones, so the player can't pick it any more.
void AdventureEntityObject::BeginDestroying() {
    _inDestroyBehavior = true;
    if (IsRegistered()) std::erase(*sensoredList, EntityId());
    UIHeadMark::Remove(_markShown.Get());
    _markShown = nullptr;
}
void AdventureEntityObject::DestroyEntityObject() {
    // Cleans up at once, so that lookups stop finding the object no matter when the world removes
    // it.
    OnDestroy();
    GetWorld().Destroy(*this);
}
void AdventureEntityObject::OnDestroy() {
    // Without an entity Init has not run: there is no id to take out of the lists.
    if (!_entity) return;
    UIHeadMark::Remove(_markShown.Get());
    _markShown = nullptr;
    Detach();
}

}  // namespace game
